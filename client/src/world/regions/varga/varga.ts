/** Estepe de Varga: grass to the knee, a walled town with a market, and a wind that one sees coming. */
import { Color, type Material, type MeshStandardMaterial } from "three";
import { fbm } from "../../../base/noise";
import { lerp, smoothstep, TAU } from "../../../base/numbers";
import { makeRng } from "../../../base/random";
import type { MaterialSet } from "../../../render/types";
import { addOres, blockBoulders, treeNode } from "../../gathering-spots";
import { hillShade, mapDisc, mapPixel, paintGround } from "../../minimap";
import { distTo } from "../../terrain/regions/shared";
import {
  inVargaCity,
  VARGA,
  VARGA_PLACES,
  VARGA_WALL_R,
  vargaHeight,
  vargaRoadDist,
} from "../../terrain/regions/varga";
import { strewBoulders } from "../../vegetation/fieldstones";
import { outdoors } from "../../vegetation/outdoors";
import { placeGroundCover } from "../../vegetation/place-cover";
import { placeHerbs } from "../../vegetation/place-herbs";
import { placeOreRocks } from "../../vegetation/place-rocks";
import { plantTrees } from "../../vegetation/plant-trees";
import { makeWaterPlane } from "../../water";
import { banksRound } from "../banks";
import { SEA_TONES } from "../coast/afloat";
import { type LakeThings, lakeThings } from "../lake-things";
import { type Placed, standInTheWay } from "../near-things";
import { defineRegion, type Site } from "../site";
import { standThrees } from "../threes";
import { buildGarlands } from "./city/garlands";
import { buildHouses } from "./city/houses";
import { buildMarket } from "./city/market";
import { buildBank, buildHearth, buildMill, buildShrine, buildSmithy, buildStable, buildWagon } from "./city/trades";
import { buildWall } from "./city/wall";
import { placeSteppeGrass } from "./grass";
import { vargaMaterials } from "./materials";
import { buildMound } from "./mound";
import { buildHill, buildRaiders, buildShore, buildWestGate, buildWheat } from "./places";
import {
  HERB_TURNS,
  scatterBushes,
  scatterVargaBoulders,
  scatterVargaHerbs,
  scatterVargaOres,
  scatterVargaTrees,
} from "./scatter";
import { yardScenes } from "./scenes";
import { buildSigns } from "./signs";
import { Steppe } from "./site";
import { STANDARDS } from "./standards";

const { post, lago, trigal, kurgan } = VARGA_PLACES;

/**
 * `furnish` asks the grid what already stands, so it comes after `buildVarga`, which fills it.
 */
export const varga = defineRegion({
  frame: VARGA,
  segments: { alto: 200, medio: 160, baixo: 110 },
  materials,
  steps: [buildLake, buildVarga, furnish],
  map: paintMap,
});

function materials(context: Pick<Site, "M" | "P" | "kits">): MaterialSet {
  const own = vargaMaterials(context);
  // The clone keeps the tint away from the material it is taken from, which others may wear.
  // Factors multiply channel by channel and may exceed 1: a red of 0.4 times 1.55 becomes 0.62.
  const twin = (name: string, from: Material, r: number, g: number, b: number): void => {
    const material = from.clone() as MeshStandardMaterial;
    material.name = `${name} steppe`;
    material.color.multiply(new Color().setRGB(r, g, b));
    own[name] = material;
  };
  const { M } = context;
  // Straw: the sap is out of the meadow's green.
  twin("grass", M.grass, 1.02, 0.58, 0.78);
  twin("grass outdoors", outdoors(M, "grass"), 1.02, 0.58, 0.78);
  twin("khanstone", outdoors(M, "stone"), 0.95, 0.95, 1.02);
  twin("leaf outdoors", outdoors(M, "leaf"), 1.55, 0.98, 0.7);
  twin("stone outdoors", outdoors(M, "stone"), 0.9, 0.88, 0.85);
  return own;
}

/**
 * `buildLake` takes the marks from this and `furnish` the things. Sharing the call keeps their
 * arguments equal. The places are local, so `furnish` adds `VARGA.cx`.
 */
const inLake = (): LakeThings => lakeThings(vargaHeight, lago, 2.4 * lago.r);

/** Behind the city's houses people tan, mend and train. Metres from its middle, and between two of their places. */
const [YARDS, YARD] = [42.5, 9];

function inYards({ world: { grid } }: Site): Placed[] {
  const scenes = yardScenes();
  const placed: Placed[] = [];
  // A circle of 42.5 metres is about 267 round, which at 9 metres each gives 30 places.
  const count = Math.round((TAU * YARDS) / YARD);
  for (let k = 0; k < count; k++) {
    // The half step puts the places at 6°, 18° and so on. Those at 6° lie only 4.4 metres off the
    // street's line and are skipped below; those at 18° lie 13.1 off and stay. Four of the 30 fall
    // away so.
    const a = (TAU * (k + 0.5)) / count;
    const [x, z] = [VARGA.cx + post.x + YARDS * Math.cos(a), post.z + YARDS * Math.sin(a)];
    // The street runs from gate to gate.
    if (Math.abs(z - post.z) < 9) continue;
    // Scenes take turns by `k`, and a skipped place still uses up its turn.
    const things = scenes[k % scenes.length]!.map(
      ([form, east, south, s = 1, r = 0]): Placed => ({ x: x + east, z: z + south, r, s, form }),
    );
    // Each thing is tested alone, so a scene may lose some of its parts. The grid gets the new
    // things only after the loop; members of one scene thus never push each other out.
    placed.push(...things.filter((one) => !grid.any(one.x, one.z, 0.8 + one.form.reach)));
  }
  standInTheWay(grid, placed);
  return placed;
}

/** What stands on the steppe, and what floats in its lake, is drawn as one. */
function furnish(site: Site): void {
  const { things, solid } = inLake();
  for (const { x, z, r } of solid) site.world.grid.add(VARGA.cx + x, z, r, "rock");
  // Over the lake's bed the ground counts as 0.12, just above the water: a bed at -1.5 gives 0.12,
  // a bank at 2 stays 2.
  const afloat = (x: number, z: number): number => Math.max(site.drawn(x, z), 0.12);
  // Where both sets name a tone, the steppe's wins because it is spread last.
  const look = { ...STANDARDS, tones: { ...SEA_TONES, ...STANDARDS.tones } };
  standThrees({ ...site, drawn: afloat }, look, [
    ...things.map((one) => ({ ...one, x: VARGA.cx + one.x })),
    ...inYards(site),
    ...banksRound({ x: VARGA.cx + post.x, z: post.z, r: VARGA_WALL_R }, 91, "earth", [0, Math.PI]),
  ]);
}

function buildLake({ grp, M, quality }: Site): void {
  const size = 3.6 * lago.r;
  // Weak devices get 484 cells of water instead of 1156.
  const n = quality === "baixo" ? 22 : 34;
  const lake = { width: size, depth: size, x: lago.x, z: lago.z, segments: [n, n] as const };
  const { marks } = inLake();
  grp.add(makeWaterPlane(M, VARGA, vargaHeight, { ...lake, marks, alive: true, deep: 0x0f3f52, shallow: 0x5a9a8a }));
}

/** All that is built goes into one batcher with its districts and places. */
function buildVarga(region: Site): void {
  const { grp, M, world } = region;
  const steppe = new Steppe(region);
  // The builders share the region's random numbers through `steppe`, so changing their order can
  // move what later ones place.
  for (const step of [
    ...[buildHouses, buildWall, buildMarket, buildBank, buildMill, buildSmithy, buildStable, buildWagon],
    ...[buildHearth, buildShrine, buildGarlands],
  ])
    step(steppe);
  const { x, y, z } = region.at(post);
  world.posts?.push({ region: VARGA.key, x, y, z, r: post.r + 2 });
  for (const step of [buildWestGate, buildWheat, buildRaiders, buildMound, buildShore, buildNature, buildSigns])
    step(steppe);
  // The flush comes last because it turns what the batcher has gathered into meshes; a piece put
  // in afterwards would miss them.
  world.vargaCidade = steppe.batcher.flush(grp, M, { shadows: steppe.high, name: "varga" }).zones;
}

function buildNature(steppe: Steppe): void {
  const { grp, M, world, rng, quality } = steppe.region;
  // Each kind is scattered with the earlier ones in hand: boulders and trees know the ores, herbs
  // know trees and ores.
  const ores = scatterVargaOres();
  const boulders = scatterVargaBoulders(rng, ores, quality);
  placeOreRocks(grp, M, ores, [], rng);
  steppe.region.near.push(...strewBoulders(boulders, rng));
  blockBoulders(world, boulders, VARGA.key);
  addOres(world, ores);
  buildHill(steppe);

  const growing = scatterVargaTrees(ores);
  const trees = growing.map(({ tree }) => tree);
  plantTrees(grp, M, trees, rng);
  for (const { tree, wood, poi } of growing) {
    // The collider grows with the tree: at scale 1.5 its radius is 0.63.
    world.grid.add(tree.x, tree.z, 0.42 * tree.s, "tree");
    world.nodes.push({ ...treeNode(tree, wood), ...(poi && { poi }) });
  }
  const herbs = scatterVargaHerbs(trees, ores);
  // The herbs turn by a generator of their own, which leaves the region's sequence untouched.
  placeHerbs(grp, M, herbs, makeRng(HERB_TURNS));
  world.nodes.push(...herbs);
  const growGrass = placeSteppeGrass(steppe.region);
  // The tick is registered before any hero exists, so it does nothing until `world.game` is set.
  world.ticks?.push(() => {
    if (world.game) growGrass(world.game.pos);
  });
  // Weak devices get neither the bushes nor their colliders, so nobody bumps into a bush that is
  // not drawn.
  if (!steppe.high) return;
  // `STANDARDS.taken` works out the bushes again from the tree nodes pushed above, at every
  // quality. A change to those nodes also shifts where standards may stand.
  const bushes = scatterBushes(trees);
  placeGroundCover(grp, M, bushes, quality, rng);
  for (const bush of bushes) world.grid.add(bush.x, bush.z, 0.35, "bush");
}

function paintMap(context: CanvasRenderingContext2D, size: number): void {
  const { cx, half } = VARGA;
  // `x` is a world coordinate, while places, roads and the city are measured from `cx`, hence
  // `lx`.
  paintGround(context, size, VARGA, (heights) => (i, j, x, z, h, out) => {
    const lx = x - cx;
    if (h < 0) {
      // Water is darkest from 2.2 metres down; at 1.1 the colour is halfway, 55, 52, 36. It
      // returns early and so gets no hill shade.
      const deep = Math.min(1, -h / 2.2);
      out.set([70 - 30 * deep, 66 - 28 * deep, 46 - 20 * deep]);
      return;
    }
    const dry = smoothstep(0.35, 0.7, fbm(0.012 * lx + 3, 0.012 * z - 5, 2));
    // Height brightens the grass: 0.9 at 10 metres, capped at 1.2 from about 27 on.
    const light = Math.min(1.2, 0.72 + 0.018 * h);
    let color = [lerp(96, 132, dry) * light, lerp(104, 112, dry) * light, lerp(62, 58, dry) * light];
    // Later lines win: the wheat field covers the city's colour, and the city covers the road's.
    if (vargaRoadDist(lx, z) < 2.2) color = [116, 96, 70];
    if (inVargaCity(lx, z)) color = [110, 100, 86];
    if (distTo(lx, z, trigal) < 30) color = [168, 140, 70];
    const shade = hillShade(heights, size, (2 * half) / size, i, j);
    for (let k = 0; k < 3; k++) out[k] = Math.min(255, color[k]! * shade);
  });
  const pixel = mapPixel(size, half);
  context.strokeStyle = "#5a4630";
  context.lineWidth = 2;
  context.beginPath();
  // Metres become pixels here: with a `half` of 200 and 256 pixels, a wall 50 metres out would get
  // a radius of 32.
  context.arc(pixel(post.x), pixel(post.z), (VARGA_WALL_R / half) * (size / 2), 0, 2 * Math.PI);
  context.stroke();
  mapDisc(context, pixel, post, 3, "#8a6a44");
  mapDisc(context, pixel, kurgan, 3, "#4a4a4a");
}
