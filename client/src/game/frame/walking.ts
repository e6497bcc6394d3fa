/*
 * Turns the stick, or a goal set for the hero, into movement, and carries his blow to its end.
 * `walkInput` writes direction and push into the frame, `walkSpeed` adds speed and excess weight,
 * and `walk` uses all of them, so the three must keep this order. `footing` sets the height once
 * the other steps have finished moving him. `swing` runs on its own clock in `game.anim`.
 */
import { feature } from "../../base/feature";
import { turnBetween } from "../../base/numbers";
import { SEA_LEVEL } from "../../world/terrain/bands";
import type { Game } from "../game";
import { slipPast } from "../places/movement";
import type { Frame, FrameSteps } from "./frame";

/** The player's own movement, and the blow that it may carry. */

/** A stick pushed less than this rests. */
export const STICK_DEAD = 0.15;

/** The living wade up to the chest, and float where it is deeper. Ghosts walk on the water. Metres. */
const SINKS = 0.8;
const GHOST_SINKS = 0.3;

export const walkingFields = feature({
  /** Metres sneaked since the last test of stealth. */
  stepAcc: 0,
});

export const walkingSteps = {
  walkInput(game, frame) {
    frame.jx = game.input.jx;
    frame.jz = game.input.jz;
    frame.stick = Math.sqrt(frame.jx * frame.jx + frame.jz * frame.jz);
    // A real push takes command: it drops the goal, the action and the taming.
    if (frame.stick > STICK_DEAD) {
      game.autoMove = null;
      if (game.action) game.cancelAction();
      if (game.status.taming) {
        game.status.taming = null;
        game.ui.setProgress(null);
      }
      return;
    }
    frame.jx = 0;
    frame.jz = 0;
    frame.stick = 0;
    if (!game.autoMove) return;
    const dx = game.autoMove.x - game.pos.x;
    const dz = game.autoMove.z - game.pos.z;
    const far = Math.hypot(dx, dz);
    // The goal lasts only while attack is held.
    if (!game.input.attack) game.autoMove = null;
    else if (far > 1e-6) {
      frame.jx = dx / far;
      frame.jz = dz / far;
      frame.stick = 1;
    }
  },
  walkSpeed(game, frame) {
    frame.excess = 0;
    frame.speed = 8;
    if (!game.state.ghost) walkSpeed(game, frame);
  },
  walk(game, frame) {
    walk(game, frame);
    game.anim.moving = frame.moved;
  },
  bodies(game) {
    if (!game.state.ghost && !(game.dyingT > 0)) game.bodyBlock();
  },
  newcomer(game) {
    if (game.young && game.net?.connected) game.youngGuard();
  },
  footing(game) {
    const sinks = game.state.ghost ? GHOST_SINKS : SINKS;
    // Whichever is higher, the ground or the floating depth, so deep water carries him.
    game.pos.y = Math.max(SEA_LEVEL - sinks, game.world.heightAt(game.pos.x, game.pos.z));
  },
  swing(game, { dt }) {
    const anim = game.anim;
    // A negative value means no swing; a running one goes from 0 to 1.
    if (anim.attack < 0) return;
    anim.attack += dt / (anim.attackDur || 0.5);
    const pending = game.hitPending;
    if (pending) {
      pending.t -= dt;
      if (pending.t <= 0) {
        // Cleared first, so that a new blow set while this one is resolved is not lost.
        game.hitPending = null;
        game.resolvePlayerHit(pending.tgt);
      }
    }
    if (anim.attack >= 1) {
      anim.attack = -1;
      anim.forceClip = null;
    }
  },
} satisfies FrameSteps;

function walkSpeed(game: Game, frame: Frame): void {
  const { state, status, mount } = game;
  frame.speed = 6.2;
  if (mount) frame.speed *= mount.def.mount ?? 1;
  frame.excess = game.overweight();
  if (frame.excess > 0) {
    // The factors multiply: an overloaded walker gets 6.2 × 0.55 = 3.41, and 1.36 once his stamina
    // is spent.
    frame.speed *= mount ? 0.7 : 0.55;
    // `anim.moving` is still last frame's here, as `walk` comes later. An excess of 10 costs 3
    // stamina a second.
    if (game.anim.moving) state.stam = Math.max(0, state.stam - (2 + frame.excess / 10) * frame.dt);
    if (state.stam <= 0) frame.speed *= 0.4;
  }
  if (game.hidden) frame.speed *= 0.5;
  if ((status.para ?? 0) > 0) frame.speed = 0;
  for (const buff of status.buffs) if (buff.stat === "dex" && buff.amt < 0) frame.speed *= 0.85;
}

function walk(game: Game, frame: Frame): void {
  const { dt } = frame;
  frame.moved = false;
  if (game.dyingT > 0) frame.stick = frame.jx = frame.jz = 0;
  const dash = game.dash;
  if (dash) {
    // A dash ignores stick, speed and paralysis, and ends the step here.
    dash.t -= dt;
    const step = (dash.v ?? 35) * dt;
    game.tryMove(dash.dx * step, dash.dz * step);
    frame.moved = true;
    if (dash.t <= 0) game.dash = null;
    return;
  }
  if (frame.stick <= STICK_DEAD || frame.speed <= 0) return;

  const push = Math.min(1, frame.stick);
  // Dividing by the stick's length leaves only its direction. A stick of (1, 1) is 1.41 long but
  // pushes 1, so diagonals are no faster; a push of 0.5 gives half the speed.
  const step = (frame.speed * push * dt) / frame.stick;
  const { x, z } = game.pos;
  game.tryMove(frame.jx * step, frame.jz * step);
  slipPast(game, x, z, frame.jx * step, frame.jz * step);
  frame.moved = true;

  // Closes a share of the gap each frame, about 0.23 at 60 frames a second. The cap of 1 keeps a
  // long frame from turning him too far.
  game.rotY += turnBetween(game.rotY, Math.atan2(frame.jx, frame.jz)) * Math.min(1, dt * 14);
  game.anim.speedK = push * (game.state.ghost ? 1.2 : 1) * (frame.excess > 0 ? 0.7 : 1);
  if (game.hidden) {
    // Measures the way really covered, so pushing against a wall does not bring the next stealth
    // test closer.
    game.stepAcc += Math.hypot(game.pos.x - x, game.pos.z - z);
    if (game.stepAcc > 2) {
      game.stepAcc = 0;
      game.stealthStep();
    }
  }
}
