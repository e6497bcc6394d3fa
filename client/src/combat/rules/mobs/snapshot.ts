import { flatLength } from "../../../base/distance";
import type { GroundPoint } from "../../../base/points";
import { MONSTERS } from "../../../data/index";
import { canLoot, isSkinned } from "./corpses";
import { SpatialHash } from "./spatial-hash";
import type { Mob, MobCorpseSnapshot, MobPlayer, MobSnapshot } from "./types";
import type { MobWorld } from "./world";

/** What a player sees of the creatures around him. */

export const MOB_VIEW_R = 60;
/** Seconds that a dead one without a corpse is still seen. */
const FADES = 6;
/** Speed that counts as 1 in a snapshot. */
const PACE = 4;

const round2 = (value: number): number => Math.round(value * 100) / 100;

export function nearMobs(world: MobWorld, point: GroundPoint, r = MOB_VIEW_R): Mob[] {
  world.nearby ??= new SpatialHash(MOB_VIEW_R, world.mobs.values());
  const found: Mob[] = [];
  world.nearby.each(point.x, point.z, r, (mob) => {
    if (!(flatLength(mob.x - point.x, mob.z - point.z) < r) || !world.mobs.has(mob.id)) return;
    if (mob.st === "dead" && mob.dead > FADES && (mob.corpse === null || !world.corpses.has(mob.corpse))) return;
    found.push(mob);
  });
  return found.sort((a, b) => a.id - b.id);
}

export function netEntry(mob: Mob): MobSnapshot {
  const entry: MobSnapshot = {
    id: mob.id,
    ty: mob.type,
    x: round2(mob.x),
    z: round2(mob.z),
    r: round2(mob.r),
    hp: Math.max(0, Math.round(mob.hp)),
    st: mob.st === "dead" ? "d" : mob.moving ? "m" : "i",
    k: mob.atkN,
    sp: mob.moving ? round2(mob.spd / PACE) : 0,
    tg: mob.tgt,
  };
  if (mob.mhp !== MONSTERS[mob.type]?.hp) entry.mh = mob.mhp;
  if (mob.ev) entry.ev = mob.ev;
  if (mob.mk) entry.mk = 1;
  return entry;
}

export function view(
  world: MobWorld,
  player: MobPlayer,
  r = MOB_VIEW_R,
  corpsesOnly = false,
): { mobs: MobSnapshot[]; corpses: MobCorpseSnapshot[] } {
  const corpses: MobCorpseSnapshot[] = [];
  for (const corpse of world.corpses.values())
    if (flatLength(corpse.x - player.x, corpse.z - player.z) < r)
      corpses.push({
        id: corpse.id,
        mob: corpse.mob,
        ty: corpse.type,
        ...(corpse.name !== undefined && { nm: corpse.name }),
        x: round2(corpse.x),
        z: round2(corpse.z),
        items: corpse.items,
        gold: corpse.gold,
        mine: canLoot(world, corpse, player),
        sk: isSkinned(corpse),
      });
  return { mobs: corpsesOnly ? [] : nearMobs(world, player, r).map(netEntry), corpses };
}
