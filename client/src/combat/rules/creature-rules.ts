import { type Rng, randBetween } from "../../base/random";
import type { CreatureDef } from "../../data/types";

/** What holds for every creature, whoever runs it. Metres and seconds. */

/** How far a chase leads from home. */
export const leashOf = (def: Pick<CreatureDef, "boss">): number => (def.boss ? 22 : 32);

/** It looks so long for a player who hid, and finds him within this distance. */
export const SEARCH_S = 4;
export const searchRadius = (def: Pick<CreatureDef, "aggro">): number => Math.max(def.aggro, 12);

export const FLEE_S = 3;

/** Who is still not home after so many seconds is set down there, when no player is near enough to see it. */
export const HOMING_S = 20;
export const UNSEEN = 25;

/** After a stun, after a paralysis. */
const STUN_IMMUNE_S = 3;
const PARA_IMMUNE_S = 6;

/** Until a dead creature comes back: its zone's time, else its own. 0 counts as absent. */
export const respawnDelay = (zone: { readonly respawn?: number } | null | undefined, def: CreatureDef): number =>
  zone?.respawn || def.respawn || 60;

/** Metres of water in which it still finds its feet. */
export const wadesTo = (type?: string): number => (type === "caranguejo" ? 0.8 : 0.4);

/** Damage of one blow before armour. */
export const strikeDamage = (
  def: Pick<CreatureDef, "dmg" | "undead">,
  night: boolean,
  rnd: Rng = Math.random,
): number => randBetween(...def.dmg, rnd) * (def.undead && night ? 1.2 : 1);

/** What is left of its blows while it is disarmed. */
export const armFactor = ({ status, def }: { status: Holds; def: Pick<CreatureDef, "boss"> }): number =>
  status.disarm ? (def.boss ? 0.75 : 0.6) : 1;

/** Girth of the long-bodied models, against 0.5 m of the others. */
const GIRTH: { readonly [model: string]: number | undefined } = {
  buffalo: 1.7,
  boar: 1.15,
  horse: 1.4,
  warhorse: 1.4,
  raptor: 1.4,
  ema: 1.4,
  nightmare: 1.4,
  bear: 1.4,
  llama: 1.4,
  deer: 1.4,
};

export const bodyRadius = (def: Pick<CreatureDef, "model" | "scale">): number =>
  0.5 * (def.scale || 1) * (GIRTH[def.model] ?? 1);

/** What holds or weakens a creature for some seconds, and how long it is safe from the same again. */
const HOLDS = ["para", "mortal", "disarm", "stun", "stunImm", "paraImm", "slow"] as const;

type Holds = { [name in (typeof HOLDS)[number]]?: number };

/** Nearly everybody is: one look at names that the engine knows spares the walk through the list. */
const isFree = ({ para, mortal, disarm, stun, stunImm, paraImm, slow }: Holds): boolean =>
  !(para || mortal || disarm || stun || stunImm || paraImm || slow);

/** Lets time pass over them. Whoever comes to himself is safe for a while. */
export function countHolds(status: Holds, dt: number): void {
  if (isFree(status)) return;
  const stunned = (status.stun ?? 0) > 0;
  const paralysed = (status.para ?? 0) > 0;
  for (const name of HOLDS) {
    const left = status[name];
    if (left && left > 0) status[name] = Math.max(0, left - dt);
  }
  if (stunned && !status.stun) status.stunImm = STUN_IMMUNE_S;
  if (paralysed && !status.para) status.paraImm = PARA_IMMUNE_S;
}
