import { Vector3 } from "three";
import { hitMaterial, voiceRate } from "../../audio/rules/creature-sounds";
import { nowSeconds } from "../../base/clock";
import { hitDir } from "../../base/distance";
import { ITEMS } from "../../data/index";
import { bloodColor } from "../rules/blood";
import { FLEE_S, respawnDelay } from "../rules/creature-rules";
import type { CombatTarget, Creature, CreatureStatus, HitOptions } from "../types";

/** What a blow does to a creature: numbers, blood, anger, death. */

const FLASH_SECONDS = 0.12;
/** A struck body gives way so long and so far, in metres; a large one less. Only its picture moves. */
const RECOIL_SECONDS = 0.22;
const RECOIL = 0.3;
const ICE = "elemental_gelo";
const ICE_CHIPS = 0xbfe4ff;
const EMBER = 0xff7a2a;

const NO_OPTIONS: HitOptions = {};

const _head = new Vector3();

export function takeDamage(
  creature: Creature,
  amount: number,
  source: CombatTarget | null | undefined,
  options: HitOptions = NO_OPTIONS,
): number {
  // A late arrow or spark may find a creature that was taken away with its land.
  if (!creature.alive || creature.gone || !Number.isFinite(amount)) return 0;
  const damage = Math.max(1, Math.round(amount));
  if (creature.net !== null) return reportHit(creature, damage, source, options);
  creature.hp -= damage;
  showHit(creature, damage, source, options);
  if (source?.alive) react(creature, source);
  if (creature.hp <= 0) creature.die(source);
  return damage;
}

function showHit(
  creature: Creature,
  damage: number,
  source: CombatTarget | null | undefined,
  { crit = false, color, dot, kind }: HitOptions,
): void {
  const { game, model, pos, type } = creature;
  const plain = creature.isPet ? "#ffb070" : crit ? "#ffdd33" : "#ffffff";
  game.ui.floatText(creature.headPos(_head), `${damage}${crit ? "!" : ""}`, color ?? plain, crit);
  game.bodies.flash(model, true);
  creature.flashT = FLASH_SECONDS;

  const y = pos.y + (model.height || 1.5) * 0.55;
  const material = hitMaterial(creature);
  if (dot) {
    if (material === "flesh") game.fx.blood(pos.x, y, pos.z, 4, bloodColor(creature.type));
    return;
  }
  const spray = type === ICE ? ICE_CHIPS : bloodColor(creature.type);
  const dir = hitDir(source?.pos, pos);
  if (dir) {
    creature.recoilT = RECOIL_SECONDS;
    creature.recoilX = dir.x;
    creature.recoilZ = dir.z;
  }
  game.fx.impact?.(pos.x, y, pos.z, material, { crit, dir, color: spray });
  if (kind === "fire") game.fx.sparks(pos.x, y, pos.z, 3, EMBER);
  game.sound.hit(material, { at: pos, crit, rate: type === ICE ? 1.4 : 1 });
}

/** Moves a body's picture off its place while it gives way to a blow. */
export function recoil(creature: Creature, dt: number): void {
  if (creature.recoilT <= 0) return;
  creature.recoilT -= dt;
  const share = Math.max(0, creature.recoilT / RECOIL_SECONDS);
  const far = (RECOIL * Math.sin(Math.PI * share ** 2)) / Math.max(1, 1.6 * creature.radius);
  const { position } = creature.model.root;
  position.x += creature.recoilX * far;
  position.z += creature.recoilZ * far;
}

/** Runs away or strikes back. A source that it does not fight is dropped again by its next update. */
function react(creature: Creature, source: CombatTarget): void {
  const { isPet, def } = creature;
  if (!creature.target && !isPet && !def.flee) creature.cry();
  if (!isPet && def.flee) {
    creature.state = "flee";
    creature.fleeT = FLEE_S;
    creature.fleeFrom = source;
  } else if (!(isPet && (creature.command === "ficar" || creature.offDuty))) {
    creature.aggressive = true;
    creature.target = source;
    creature.state = "chase";
  }
}

const SHARED_DOTS = ["bleed", "poison"] as const;
const SHARED_HOLDS = ["para", "stun", "mortal", "disarm"] as const;

/** A mirrored creature lives on the server, which decides what a blow does. The states go along with it. */
function reportHit(
  creature: Creature,
  damage: number,
  source: CombatTarget | null | undefined,
  { kind, spell, dot, aoe, crit = false }: HitOptions,
): number {
  if (!source?.isPlayer && !source?.isPet) return 0;
  const { game, status } = creature;
  const ranged = ITEMS[game.state.equip.weapon?.id ?? ""]?.ranged;
  const k = kind || spell || dot ? "spell" : aoe ? "aoe" : ranged ? "ranged" : "melee";
  const fx = statesOf(status);
  const shown: Record<string, number> = { ...creature.vstat };
  for (const [name, state] of Object.entries(status)) {
    const left = typeof state === "number" ? state : ((state as { t?: number } | null)?.t ?? 0);
    if (left > 0) shown[name] = Math.max(left, shown[name] ?? 0);
  }
  creature.vstat = shown;
  creature.status = {};
  game.net?.send({ t: "matk", id: creature.net, dmg: damage, k, crit: !!crit, ...(fx && { fx }) });
  return damage;
}

function statesOf(status: CreatureStatus): Record<string, unknown> | null {
  const fx: Record<string, unknown> = {};
  for (const name of SHARED_DOTS) {
    const state = status[name];
    if (state) fx[name] = { t: state.t, dps: state.dps };
  }
  for (const name of SHARED_HOLDS) {
    const left = status[name];
    if (left && left > 0) fx[name] = left;
  }
  return Object.keys(fx).length ? fx : null;
}

/** It lies down dead. Whoever mirrors a server's creature does no more: rewards and loot come with messages. */
export function fall(creature: Creature): void {
  creature.state = "dead";
  creature.deadT = 0;
  creature.hp = 0;
  creature.anim.attack = -1;
}

export function die(creature: Creature, killer?: CombatTarget | null): void {
  if (!creature.alive) return;
  if (killer) creature.deathFeedback();
  fall(creature);
  creature.status = {};
  creature.respawnAt = nowSeconds() + respawnDelay(creature.zone, creature.def);
  // What a spell made leaves nothing behind that could be woken.
  if (creature.summoned || creature.def.summoned) creature.gone = true;
  creature.game.onCreatureDied(creature, killer ?? null);
}

export function deathFeedback(creature: Creature): void {
  const { game, pos, def } = creature;
  if (creature.decor || (def.summoned && !creature.isPet)) return;
  game.sound.play("fall", { at: pos, rate: Math.max(0.7, voiceRate(creature)) });
  if (!def.boss) creature.cry(true);
  game.fx.deathFx?.(pos.x, pos.z, hitMaterial(creature), bloodColor(creature.type));
}
