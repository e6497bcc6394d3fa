import { isRecord } from "../client/src/base/loose";
import { finite } from "../client/src/base/numbers";
import { YOUNG_LIMITS } from "../client/src/net/rules/young-limits";
import { heroOf, show } from "./lookups";
import { truth } from "./records";
import type { Handlers, Hero, Line } from "./types";
import type { GameServer } from "./world";

/** Newcomers neither attack players nor are attacked, for their first hours. */

function skillSum(hero: Hero): number {
  const { skills } = truth(hero);
  return isRecord(skills) ? Object.values(skills).reduce((sum: number, value) => sum + finite(value, 0), 0) : 0;
}

const endOf = (hero: Hero): "tempo" | "skills" | null =>
  hero.play >= YOUNG_LIMITS.hours * 3600 ? "tempo" : skillSum(hero) >= YOUNG_LIMITS.skills ? "skills" : null;

export const youngHandlers: Handlers = {
  young_off(world, line, { why = "opt" }) {
    const hero = heroOf(line);
    if (hero && !hero.grown) grow(world, line, hero, why);
  },
};

/** Looks whether the status still holds. On arrival it is told in any case. */
export function checkYoung(world: GameServer, line: Line, arrival = false): void {
  const hero = heroOf(line);
  const { player } = line;
  if (!hero || !player) return;
  const why = hero.grown ? null : endOf(hero);
  if (why) {
    grow(world, line, hero, why);
    return;
  }
  const young = !hero.grown;
  if (player.young === young && !arrival) return;
  player.young = young;
  show(player, { yg: young ? 1 : 0 });
  if (young) world.say(line, { t: "young", on: true });
}

function grow(world: GameServer, line: Line, hero: Hero, why: string): void {
  hero.grown = true;
  world.touch();
  const { player } = line;
  const was = player?.young;
  if (player) {
    player.young = false;
    show(player, { yg: 0 });
  }
  if (was) world.say(line, { t: "young", on: false, why });
}
