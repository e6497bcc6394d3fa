import { groundDist } from "../../base/distance";
import type { GroundPoint } from "../../base/points";
import { randBetween, randInt } from "../../base/random";
import { spellsOf } from "../../combat/rules/loot";
import { ITEMS, powerPool, TREASURE } from "../../data/index";
import type { ItemPiece, ItemStack, TreasureDef } from "../../data/types";
import { riskAtPoint } from "../../world/rules/law";
import { REGIONS } from "../../world/terrain/frames";
import { ASH_LAYOUT } from "../../world/terrain/regions/ash";
import { AREAS } from "../../world/terrain/valley";

/** Where treasure lies, and what is in it. The order of the draws is part of the rule. */

const TRIES = 300;

/** Reach of the chests of the valley, and how far from its centre they stay, m. */
const VALLEY_HALF = 190;
const VALLEY_MIDDLE = 50;

/** Of a region's half width; beyond it are cliffs. */
const REGION_PART = 0.75;
const LAVA_MARGIN = 3;

/** The spot of a deciphered map. Null for one that is not, and for a mark without a place. */
export const mapSpot = ({ decoded, x, z }: ItemPiece): GroundPoint | null =>
  decoded && Number.isFinite(x) && Number.isFinite(z) ? { x: x as number, z: z as number } : null;

type HeightAt = (x: number, z: number) => number;

/** Lava is asked of the region's plan: the heath itself may not stand while its map is read. */
const inLava = (x: number, z: number): boolean =>
  ASH_LAYOUT.pools.some(([px, pz, r]) => Math.hypot(x - px, z - pz) < r + LAVA_MARGIN);

/** A dry, lawful place to dig, in the valley or in a region. */
export function treasureSpot(region: string | null, heightAt: HeightAt): GroundPoint {
  const frame = region === null ? undefined : REGIONS[region];
  const at = { x: 0, z: 0 };
  for (let i = 0; i < TRIES; i++) {
    if (frame) {
      const reach = frame.half * REGION_PART;
      at.x = frame.cx + randBetween(-1, 1) * reach;
      at.z = frame.cz + randBetween(-1, 1) * reach;
      const height = heightAt(at.x, at.z);
      if (height <= -0.6 || height >= 16 || riskAtPoint(at.x, at.z) === "protegida") continue;
      if (frame.key === "ash" && inLava(at.x - frame.cx, at.z - frame.cz)) continue;
      break;
    }
    at.x = randBetween(-VALLEY_HALF, VALLEY_HALF);
    at.z = randBetween(-VALLEY_HALF, VALLEY_HALF);
    const height = heightAt(at.x, at.z);
    const inTown = groundDist(at, AREAS.town) < AREAS.town.r;
    if (height > 0.6 && height < 18 && !inTown && Math.hypot(at.x, at.z) > VALLEY_MIDDLE) break;
  }
  return at;
}

const pick = <T>(list: readonly T[]): T => list[randInt(0, list.length - 1)] as T;

const weapons = Object.keys(ITEMS).filter((id) => ITEMS[id]?.type === "weapon" && !ITEMS[id]?.rare && id !== "punhos");

/** The goods of a chest; its gold is drawn last, by whoever sets it down. */
export function treasureGoods(def: TreasureDef, level: number): ItemStack[] {
  const items: ItemStack[] = [];
  const spells = spellsOf(def.scrolls);
  for (let n = randInt(2, 3 + level); n > 0; n--) items.push({ id: `perg_${pick(spells)}`, qty: 1 });
  items.push({ id: `lingote_${pick(def.mats)}`, qty: randInt(4, 6 + 3 * level) });
  items.push({ id: "perola", qty: randInt(...def.gems) });
  for (let n = Math.ceil(level / 2); n > 0; n--) items.push({ id: pick(weapons), qty: 1, mat: pick(def.mats) });
  if (def.power && Math.random() < def.power)
    items.push({ id: pick(powerPool(Math.random() < 0.5 ? "combate" : "coleta")), qty: 1 });
  if (TREASURE[level + 1] && Math.random() < 0.15) items.push({ id: `mapa_${level + 1}`, qty: 1 });
  return items;
}
