import { clamp, finite } from "../../../base/numbers";
import type { Rng } from "../../../base/random";
import type { CreatureDef } from "../../../data/types";
import { strikeDamage } from "../creature-rules";
import { hitChance, throughPlate } from "../formulas";
import type { MobPlayer, StrikeResult } from "./types";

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
  if (rnd() > hitChance(def.level, level)) return { res: "miss", dmg: 0 };
  let dmg = strikeDamage(def, night, rnd) * factor;
  const parried = rnd() < parry;
  if (parried) dmg *= 0.3;
  dmg *= throughPlate(armour);
  const poisoned = !!def.poison && rnd() < def.poison.chance;
  return { res: parried ? "parry" : "hit", dmg: Math.max(1, Math.round(dmg)), ...(poisoned && { pz: 1 as const }) };
}
