import { clamp, finite } from "../../../base/numbers";
import { type Rng, randBetween } from "../../../base/random";
import type { CreatureDef } from "../../../data/types";
import { DISARM_DMG, DISARM_DMG_BOSS } from "../creature-rules";
import type { Mob, MobPlayer, StrikeResult } from "./types";

type Striker = Pick<CreatureDef, "level" | "dmg" | "undead" | "poison">;

/** One blow of a creature at a player. The draws: whether it hits, how hard, whether he parries, the poison. */
export function resolveMobStrike(
  def: Striker,
  player: Partial<MobPlayer>,
  night = false,
  rnd: Rng = Math.random,
  factor = 1,
): StrikeResult {
  if (player.rp) return { res: "riposte", dmg: 0 };
  const level = clamp(finite(player.lv, 0), 0, 120);
  const armour = clamp(finite(player.ar, 0), 0, 80);
  const parry = clamp(finite(player.pr, 0), 0, 0.5);
  const chance = clamp((def.level + 20) / ((level + 20) * 2), 0.05, 0.98);
  if (rnd() > chance) return { res: "miss", dmg: 0 };
  let dmg = randBetween(def.dmg[0], def.dmg[1], rnd) * (def.undead && night ? 1.2 : 1) * factor;
  const parried = rnd() < parry;
  if (parried) dmg *= 0.3;
  dmg *= 1 - Math.min(0.65, armour / 100);
  const poisoned = !!def.poison && rnd() < def.poison.chance;
  return { res: parried ? "parry" : "hit", dmg: Math.max(1, Math.round(dmg)), ...(poisoned && { pz: 1 as const }) };
}

/** What a disarmed creature's blows are worth. */
export const armFactor = ({ status, def }: Mob): number =>
  (status.disarm ?? 0) > 0 ? (def.boss ? DISARM_DMG_BOSS : DISARM_DMG) : 1;
