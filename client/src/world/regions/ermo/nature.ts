/** What the storm left: dead trunks, black stone under drifts, a frozen lake, and the veins that people die for. */
import { MeshBasicMaterial, MeshStandardMaterial } from "three";
import { makeRng } from "../../../base/random";
import { assemble, setDown } from "../../../render/geometry/assembly";
import { cylinder, sphere } from "../../../render/geometry/round-shapes";
import type { MaterialSet } from "../../../render/types";
import { mergeByCell } from "../../areas/merge";
import { iceMaterial, makeBlizzard, placeTileCentred, tickErmoSnow } from "../../frost";
import { ERMO, ERMO_PLACES, ermoHeight } from "../../terrain/regions/ermo";
import { placeHerbs } from "../../vegetation/place-herbs";
import { placeOreRocks } from "../../vegetation/place-rocks";
import { plantTrees } from "../../vegetation/plant-trees";
import { makeWaterPlane } from "../../water";
import { growCrystals } from "../ice/crystals";
import { peakMaterials } from "../ice/nature";
import type { Site } from "../site";
import { dropSnowRocks, type SnowRock } from "../snow-rocks";
import { scatterDeadWood, scatterErmoBones, scatterErmoHerbs, scatterErmoOres, scatterErmoRocks } from "./scatter";

const HERB_TURNS = 58532;
const TREE_SHAPES = 58533;
const ORE_SHAPES = 58534;

/** Ash-grey snow, black stone and dead wood. Only torches and ice have a colour. */
export function wasteMaterials(materials: MaterialSet): MaterialSet {
  const own = peakMaterials(materials);
  const stone = (name: string, color: number): void => {
    const material = materials.stone.clone();
    material.name = name;
    material.color.set(color);
    own[name === "ermo_pedra" ? "pedra" : "pedraEsc"] = material;
  };
  stone("ermo_pedra", 0xb4bcc6);
  stone("ermo_pedra_esc", 0x767e88);
  const darken = (key: string, r: number, g: number, b: number): void => {
    const { color } = own[key] as MeshStandardMaterial;
    color.setRGB(color.r * r, color.g * g, color.b * b);
  };
  darken("snow rock", 0.5, 0.5, 0.52);
  darken("stone outdoors", 0.55, 0.55, 0.58);
  darken("bark outdoors", 0.62, 0.66, 0.72);
  darken("snow", 0.63, 0.63, 0.65);
  own["gelo"] = iceMaterial(0.7);
  own["dark"] = new MeshBasicMaterial({ name: "dark", color: 0x020304 });
  own["charred"] = new MeshStandardMaterial({ name: "charred", color: 0x1c1a1a, roughness: 0.95 });
  own["frozen"] = new MeshStandardMaterial({ name: "frozen", color: 0x6a8296, roughness: 0.3 });
  return own;
}

export function buildDeadLake({ grp, M, quality, batcher, rng }: Site): void {
  const { lake } = ERMO_PLACES;
  const squares = quality === "baixo" ? 26 : 40;
  const side = 2.4 * lake.r;
  const water = makeWaterPlane(M, ERMO, ermoHeight, {
    ...{ x: lake.x, z: lake.z, width: side, depth: side, segments: [squares, squares] },
    ...{ deep: 0x0a1016, shallow: 0x3a4650 },
  });
  grp.add(water);
  const floe = cylinder(1, 0.97, 0.14, 9);
  for (let k = 0; k < 26; k++) {
    const [a, far] = [6.28 * rng(), lake.r * (0.72 + 0.3 * rng())];
    const [x, z] = [lake.x + far * Math.cos(a), lake.z + far * Math.sin(a)];
    if (ermoHeight(x, z) > 0.05) continue;
    batcher.put(floe, "gelo", ERMO.cx + x, 0.03, z, 6 * rng(), 1.2 + 2.2 * rng(), 1, 0.8 + 1.6 * rng());
  }
}

export function buildWasteNature(region: Site): void {
  const { world, grp, M, rng, quality, kits } = region;
  const ice = kits["ice"]?.["rocha_neve_a"] ? kits["ice"] : null;

  const trees = scatterDeadWood(quality);
  plantTrees(grp, M, trees, makeRng(TREE_SHAPES));
  for (const { x, z, s } of trees) world.grid.add(x, z, 0.38 * s, "tree");

  const ores = scatterErmoOres();
  const herbs = scatterErmoHerbs(ores);
  const [veins, stones] = [ores.filter(({ mat }) => mat === "valorita"), ores.filter(({ mat }) => mat !== "valorita")];
  growCrystals(region, ice?.["cristais_gelo"] ? ice : null, veins, makeRng(ORE_SHAPES + 1));
  placeOreRocks(grp, M, stones, [], makeRng(ORE_SHAPES));
  for (const ore of ores) ore.col = world.grid.add(ore.x, ore.z, ore.mat === "valorita" ? 0.9 : 1.1, "rock");
  placeHerbs(grp, M, herbs, makeRng(HERB_TURNS));
  world.nodes.push(...ores, ...herbs);

  const rocks = scatterErmoRocks(rng).map((rock): SnowRock => {
    if (rock.s > 2.2) return { ...rock, shape: "rocha_neve_a" };
    const [first, second] =
      rock.s > 1.3 ? (["monte_neve", "rocha_neve_b"] as const) : (["rocha_neve_b", "rocha_neve_c"] as const);
    return { ...rock, shape: rng() < 0.5 ? first : second };
  });
  dropSnowRocks(region, rocks, 90);
  layBones(
    region,
    scatterErmoBones(rng, quality).map(({ x, z, r, s }) => [x, z, r, s]),
  );
}

const heap = assemble((parts) => {
  for (let k = 0; k < 4; k++)
    parts.put(
      cylinder(0.035, 0.05, 0.75, 5),
      "bone",
      0.22 * k - 0.3,
      0.06,
      0.1 * (k % 2),
      0.7 * k,
      1,
      1,
      1,
      Math.PI / 2,
    );
  for (const side of [-1, 0, 1])
    parts.put(cylinder(0.018, 0.035, 0.55, 5), "bone", 0.5 + 0.16 * side, 0.2, -0.35, 0.3, 1, 1, 1, -0.6);
  parts.put(sphere(0.15, 8, 6), "bone", -0.35, 0.14, -0.3, 0.5, 1, 0.9, 1.15);
  for (const side of [-1, 1]) parts.put(sphere(0.035, 5, 4), "dark", -0.35 + 0.06 * side, 0.17, -0.16);
});

/** Heaps of bones at world points, with a turn and a size each. They are low: nobody stops at them. */
export function layBones(
  region: Site,
  heaps: readonly (readonly [x: number, z: number, yaw: number, scale: number])[],
): void {
  const { kits, grp, batcher, drawn } = region;
  const model = kits["crypt"]?.["parede_reta"] && kits["crypt"]["ossos"];
  if (model) {
    const copies = heaps.map(([x, z, yaw, scale]) => placeTileCentred(model, x, drawn(x, z) - 0.05, z, yaw, scale));
    mergeByCell(grp, copies, 64, false);
    return;
  }
  for (const [x, z, yaw, scale] of heaps) setDown(batcher, heap, { x, y: drawn(x, z), z }, yaw, scale);
}

/** The widest picture holds 26 m of ground: snow that falls beyond is never seen. */
const STORM = 26;

export function buildStorm({ world, grp, quality }: Site): void {
  const low = quality === "baixo";
  world.ermoSnow = makeBlizzard(grp, low ? 1000 : 1900, STORM, low ? 0.13 : 0.095, 0xe8f0f8, ERMO);
  world.ticks?.push((dt, time) => tickErmoSnow(world, dt, time));
}
