import { groundDist } from "../../base/distance";
import { clamp } from "../../base/numbers";
import { mobReach } from "../../data/index";
import { holdStill } from "../../render/skinned/hold-still";
import { countHolds } from "../rules/creature-rules";
import type { Creature, CreatureContext, HitOptions } from "../types";
import { recoil } from "./damage";
import { roundCorner, sees } from "./finding-ways";
import { obey } from "./following";
import { playerUnseen, search, WILD_STATES } from "./states";
import { goOnSwinging, STRIKES_AT } from "./swing";
import { giveWay, headFor, intent, keepApart, stepOut, turn, walk } from "./walking";

/** The life of one creature between two frames. */

/** Metres to the player: drawn and posed within the first, asleep beyond the second. */
export const NEAR = 48;
const SLEEP = 110;
/** Whose body is made before he comes into sight, and how many seconds pass from one to the next. */
const SOON = 75;
const PAUSE = 0.1;
/** Nobody comes back to life before the player's eyes. */
const RESPAWN_FAR = 25;
/** `deadT` while a corpse lies there, when the body sinks, and when it is gone. */
const LIES = 2.9;
const SINKS = 3;
/** Seconds that a body lying in sight is still posed. */
const SETTLED = 2;
export const SUNK = 5;

export function updateCreature(creature: Creature, dt: number, context: CreatureContext): void {
  const { game } = creature;
  if (creature.alive && creature.figure) game.fx.statusFx(creature, dt);
  if (creature.net !== null) {
    creature.netUpdate(dt);
    return;
  }
  intent.far = creature.pos.distanceTo(game.pos);
  if (creature.flashT > 0) {
    creature.flashT -= dt;
    if (creature.flashT <= 0) game.bodies.flash(creature.model, false);
  }
  if (creature.alive) stir(creature);
  else if (!lieDead(creature, dt, context)) return;
  if (creature.mounted) return;
  if (intent.far < NEAR || creature.figure) creature.model.root.visible = intent.far < NEAR;
  else if (intent.far < SOON) prepare(creature, context.T);
  if (intent.far <= SLEEP || creature.isPet || creature.ev) live(creature, dt, context);
}

/** Page-clock second of the last body that was made ahead. */
let preparedAt = 0;

/** A herd that came into sight all at once would hold up the picture. */
function prepare(creature: Creature, T: number): void {
  if (Math.abs(T - preparedAt) < PAUSE) return;
  preparedAt = T;
  creature.embody();
}

/** What those do who are awake. Most creatures sleep: their way through the frame is short. */
function live(creature: Creature, dt: number, context: CreatureContext): void {
  const near = intent.far < NEAR;
  if (creature.summonT > 0 && fadeSummon(creature, dt)) return;
  countHolds(creature.status, dt);
  if (!burn(creature, dt)) return;
  regenerate(creature, dt);
  const held = countAttacks(creature, dt);
  intent.on = false;
  chooseFight(creature);
  if (creature.isPet) obey(creature);
  else WILD_STATES[creature.state]?.(creature, dt, context);
  if (creature.state === "chase" && creature.target) fight(creature, held);
  swing(creature, dt, held);
  if (!creature.alive) return;

  if (held || creature.anim.attack >= 0) intent.on = false;
  else if ((creature.status.slow ?? 0) > 0) intent.speed *= 0.5;
  walk(creature, dt);
  if (near) keepApart(creature, context.all, dt);
  giveWay(creature);
  if (near) stepOut(creature, dt);
  settle(creature, dt);
  if (near) show(creature, dt, held);
}

/** The body falls, lies and sinks. True when the creature has just come back to life. */
function lieDead(creature: Creature, dt: number, { T }: CreatureContext): boolean {
  const { anim, game, model, def, corpse } = creature;
  const { far } = intent;
  creature.deadT += dt;
  anim.dead = creature.deadT;
  if (corpse && !corpse.gone) {
    // It may have died out of sight, and the player comes to see.
    if (far < NEAR && !model.root.visible) model.root.position.copy(creature.pos);
    model.root.visible = far < NEAR;
    creature.deadT = Math.min(creature.deadT, LIES);
    lie(creature, dt);
    return false;
  }
  // A fallen companion waits for whoever can wake it.
  if (creature.isPet && !creature.summoned && !def.summoned) {
    creature.deadT = Math.min(creature.deadT, LIES);
    model.root.visible = far < NEAR;
    lie(creature, dt);
    return false;
  }
  stir(creature);
  if (corpse) {
    creature.corpse = null;
    creature.respawnAt = Math.max(creature.respawnAt, T + 10);
  }
  if (creature.deadT > SINKS) model.root.position.y -= 0.6 * dt;
  if (creature.deadT > SUNK) model.root.visible = false;
  const wild = !creature.isPet && !def.summoned;
  if (wild && creature.zone && T >= creature.respawnAt && far > RESPAWN_FAR) {
    creature.spawn();
    return true;
  }
  // Nothing brings back a creature without a zone.
  if (wild && !creature.zone && !creature.ev && creature.deadT > SUNK) creature.gone = true;
  if (model.root.visible) game.bodies.animate(model, anim, dt);
  return false;
}

/** A fallen body is posed until it has come to rest. From then on a frame only draws it. */
function lie(creature: Creature, dt: number): void {
  const { anim, game, model } = creature;
  if (!model.root.visible || creature.laidT >= SETTLED) return;
  game.bodies.animate(model, anim, dt);
  if (creature.deadT < LIES) return;
  creature.laidT += dt;
  if (creature.laidT >= SETTLED) holdStill(model.root, true);
}

/** It rises again, or sinks. */
function stir(creature: Creature): void {
  if (!creature.laidT) return;
  creature.laidT = 0;
  holdStill(creature.model.root, false);
}

/** True when a summoned creature's time has run out. */
function fadeSummon(creature: Creature, dt: number): boolean {
  creature.summonT -= dt;
  if (creature.summonT > 0) return false;
  creature.summonT = 0;
  const { x, y, z } = creature.pos;
  creature.game.fx.emit(x, y + 1, z, 30, 0xb08aff, { speed: 2, up: 2 });
  creature.die(null);
  creature.gone = true;
  return true;
}

/** Damage over time, in the order in which it is dealt. */
const DOTS = ["bleed", "poison", "burn"] as const;
const DOT_HIT: { readonly [name in (typeof DOTS)[number]]: HitOptions } = {
  bleed: { dot: true, color: "#ff5a5a" },
  poison: { dot: true, color: "#7aff5a" },
  burn: { dot: true, color: "#ff9a3a" },
};

/** False when it died of it. */
function burn(creature: Creature, dt: number): boolean {
  for (const name of DOTS) {
    const dot = creature.status[name];
    if (!dot) continue;
    dot.t -= dt;
    dot.acc = (dot.acc || 0) + dt;
    if (dot.acc >= 1) {
      dot.acc = 0;
      creature.takeDamage(dot.dps, dot.src, DOT_HIT[name]);
      if (!creature.alive) return false;
    }
    if (!(dot.t > 0)) creature.status[name] = null;
  }
  return true;
}

function regenerate(creature: Creature, dt: number): void {
  const { maxHp, status, def } = creature;
  if (creature.hp >= maxHp || (status.mortal ?? 0) > 0) return;
  const rate = (creature.isPet ? maxHp * 0.01 : 0) + (def.regen ?? 0);
  creature.hp = Math.min(maxHp, creature.hp + rate * dt);
}

/** Counts the attack timers, and answers whether the creature is held in place. */
function countAttacks(creature: Creature, dt: number): boolean {
  const { status, game, pos } = creature;
  const frozen = (status.para ?? 0) > 0 || (status.stun ?? 0) > 0;
  if (!frozen) creature.atkCD -= dt;
  creature.slamCD -= dt;
  creature.castCD -= dt;
  creature.breathCD -= dt;
  if (game.status.taming?.c !== creature) return frozen;
  creature.rotTo = Math.atan2(game.pos.x - pos.x, game.pos.z - pos.z);
  if (creature.state === "flee") creature.state = "idle";
  creature.wander = null;
  return true;
}

/** Loses a player who hid, and lets go of whom it does not fight. */
function chooseFight(creature: Creature): void {
  const { target, game } = creature;
  if (!target) return;
  const lost = target === game.me && playerUnseen(creature);
  if (lost && !creature.isPet && creature.state === "chase" && target.alive) search(creature);
  if (lost || !creature.hostileTo(target)) creature.target = null;
}

/** Closes in on the target, and uses whatever is ready against it. */
function fight(creature: Creature, held: boolean): void {
  const { target, def, pos, anim, game } = creature;
  if (!target) return;
  const d = groundDist(pos, target.pos);
  if (!held && sees(creature, target.pos)) {
    if (def.boss && creature.slamCD <= 0 && d < 7 && !creature.slamming) creature.bossSlam();
    const { breath, magic } = def;
    if (breath && creature.breathCD <= 0 && d > 2 && d < breath.range && !creature.slamming) creature.breathAttack();
    if (magic && creature.castCD <= 0 && d > 2.5 && d < 14 && !creature.slamming) {
      creature.castCD = 4 + Math.random() * 3;
      const spells = typeof magic === "string" ? [magic] : magic;
      const spell = spells[Math.floor(Math.random() * spells.length)];
      if (spell) game.creatureCast(creature, target, spell);
    }
  }
  if (creature.slamming) return;
  if (d > mobReach(def, target.radius || 0.45) - 0.2) headFor(creature, target.pos);
  else if (creature.atkCD <= 0 && !held) {
    creature.atkCD = def.atk;
    anim.attack = 0;
    creature.hitDone = false;
    creature.attackSound();
  }
  creature.rotTo =
    intent.on && roundCorner(creature)
      ? Math.atan2(intent.dx, intent.dz)
      : Math.atan2(target.pos.x - pos.x, target.pos.z - pos.z);
}

function swing(creature: Creature, dt: number, held: boolean): void {
  const { anim, target } = creature;
  if (anim.attack < 0) return;
  goOnSwinging(creature, dt);
  if (anim.attack > STRIKES_AT && !creature.hitDone) {
    creature.hitDone = true;
    if (target && !held) creature.game.creatureStrike(creature, target);
  }
  if (anim.attack >= 1) anim.attack = -1;
}

/** By itself so short that the engine builds the question for the ground into it, and makes no objects for its numbers. */
function stand({ pos, game }: Creature): void {
  pos.y = game.world.heightAt(pos.x, pos.z);
}

function settle(creature: Creature, dt: number): void {
  const { pos, pen } = creature;
  if (pen) {
    pos.x = clamp(pos.x, pen.x0, pen.x1);
    pos.z = clamp(pos.z, pen.z0, pen.z1);
  }
  if (pos.x !== creature.footX || pos.z !== creature.footZ) {
    creature.footX = pos.x;
    creature.footZ = pos.z;
    stand(creature);
  }
  turn(creature, dt);
}

function show(creature: Creature, dt: number, held: boolean): void {
  const { anim, model, pos, game } = creature;
  smoulder(creature, dt);
  if (anim.cast && anim.cast > 0) anim.cast -= dt;
  anim.t = (anim.t ?? 0) + dt;
  anim.tack = !!creature.owner;
  model.root.position.copy(pos);
  recoil(creature, dt);
  model.root.rotation.y = creature.rotY;
  game.bodies.animate(model, anim, held ? 0 : dt);
}

/** Embers of those who burn. */
function smoulder({ def, game, pos }: Creature, dt: number): void {
  const { x, y, z } = pos;
  if (def.model === "fire_elemental" && Math.random() < dt * 30)
    game.fx.emit(
      x + Math.random() * 0.8 - 0.4,
      y + 0.5 + Math.random() * 1.7,
      z + Math.random() * 0.8 - 0.4,
      1,
      0xff6a1a,
      {
        speed: 0.5,
        up: 2,
        gravity: -1,
        life: 0.6,
        size: 0.35,
        hdr: 3,
      },
    );
  else if (def.model === "nightmare" && Math.random() < dt * 8)
    game.fx.emit(x, y + 1.6, z, 1, 0xff4a10, { speed: 0.4, up: 1.2, gravity: -0.5, life: 0.5, size: 0.2, hdr: 3 });
}
