import { groundDist } from "../../base/distance";
import { turnBetween } from "../../base/numbers";
import type { Creature } from "../types";
import { fall, recoil } from "./damage";
import { goOnSwinging } from "./swing";

/** Creatures that a server runs. They show what it says of them, and never think for themselves. */

const EASE = 8;
const SEEN = 60;
/** The blow and the snapshot that counts it tell of one swing. */
const SAME_SWING_S = 0.3;
/** Seconds that it runs on along its heading after a snapshot, and the metres a second of pace 1. */
const RUNS_ON_S = 0.2;
const PACE = 4;
/** `deadT` while its corpse can be looted, when the body sinks, and when it is gone. */
const LIES = 2.9;
const SINKS = 3;
const SUNK = 6;

/** What a server tells of one creature. */
export interface MirrorEntry {
  x: number;
  z: number;
  r: number;
  hp: number;
  mh?: number | null;
  st?: string;
  tg?: unknown;
  sp?: number;
  k?: number;
  ev?: string | null;
  mk?: unknown;
}

export function netApply(creature: Creature, entry: MirrorEntry): void {
  const { anim, model } = creature;
  const first = creature.netK === undefined;
  if (!!entry.mk !== creature.marked) creature.setMarked(!!entry.mk);
  creature.netPos = { x: entry.x, z: entry.z };
  creature.netRot = entry.r;
  creature.netAge = 0;
  creature.hp = entry.hp;
  creature.maxHp = entry.mh || creature.def.hp;
  creature.ev = entry.ev ?? null;

  if (entry.st === "d") {
    if (creature.alive && !first) creature.deathFeedback();
    if (creature.alive) fall(creature);
  } else if (!creature.alive) {
    creature.place(entry.x, entry.z, entry.hp);
    model.root.position.copy(creature.pos);
  } else {
    const hunts = entry.tg !== null && entry.tg !== undefined;
    if (hunts && creature.state === "idle" && !first) creature.cry();
    creature.state = hunts ? "chase" : "idle";
  }
  anim.moving = entry.st === "m";
  anim.speedK = entry.sp || 1;
  const k = entry.k ?? 0;
  if (k === creature.netK) return;
  if (!first && k > (creature.netK ?? 0)) netSwing(creature);
  creature.netK = k;
}

export function netSwing(creature: Creature): void {
  if (creature.swingAge < SAME_SWING_S) return;
  creature.swingAge = 0;
  creature.anim.attack = 0;
  creature.attackSound();
}

export function netUpdate(creature: Creature, dt: number): void {
  const { game, pos, anim, model, netPos } = creature;
  const far = groundDist(pos, game.pos);
  if (creature.flashT > 0) {
    creature.flashT -= dt;
    if (creature.flashT <= 0) game.bodies.flash(model, false);
  }
  creature.netAge += dt;
  creature.swingAge += dt;
  const ease = Math.min(1, EASE * dt);
  const heading = creature.netRot ?? creature.rotY;
  if (creature.alive && netPos) {
    // Toward where it should be by now: the last report is old already.
    const on = anim.moving ? PACE * (anim.speedK ?? 1) * Math.min(RUNS_ON_S, creature.netAge) : 0;
    pos.x += (netPos.x + Math.sin(heading) * on - pos.x) * ease;
    pos.z += (netPos.z + Math.cos(heading) * on - pos.z) * ease;
    pos.y = game.world.heightAt(pos.x, pos.z);
  }
  creature.rotY += turnBetween(creature.rotY, heading) * ease;
  if (!creature.alive) lie(creature, dt);
  if (anim.attack >= 0) {
    goOnSwinging(creature, dt);
    if (anim.attack >= 1) anim.attack = -1;
  }
  anim.t = (anim.t ?? 0) + dt;
  model.root.visible = far < SEEN && creature.deadT < SUNK;
  if (!model.root.visible) return;
  const { y } = model.root.position;
  model.root.position.copy(pos);
  recoil(creature, dt);
  if (creature.deadT > SINKS) model.root.position.y = y;
  model.root.rotation.y = creature.rotY;
  game.bodies.animate(model, anim, dt);
}

function lie(creature: Creature, dt: number): void {
  const { game, model, anim } = creature;
  creature.deadT += dt;
  const kept = game.corpses.some((corpse) => corpse.net != null && corpse.mob === creature.net);
  if (kept) creature.deadT = Math.min(creature.deadT, LIES);
  else if (creature.deadT > SINKS) model.root.position.y -= 0.6 * dt;
  anim.dead = creature.deadT;
}
