/**
 * What stands where the stories of the valley lead. It is there from the first day: whoever finds it earlier remembers
 * it. The middle of each place stays free, for the player who arrives and the chest that rises.
 */
import { type BufferGeometry, FrontSide, type Object3D } from "three";
import { makeRng, type Rng } from "../../base/random";
import { CHAINS, stepPlace } from "../../game/rules/aims/stories";
import { CityBatcher } from "../../render/city/city-batcher";
import { mergeGeos } from "../../render/geometry/merge";
import { boxes, cone, cylinder, sphere } from "../../render/geometry/round-shapes";
import { beamGeometry, triangleGeometry } from "../../render/geometry/shapes";
import type { MaterialSet, Quality } from "../../render/types";
import { carved } from "../regions/carved";
import { menhir, onMenhir } from "../regions/standing-stones";
import type { World } from "../types";
import { cartBed, cartWheel, coldFire, horn, type SpotAt, sack, spotsRound } from "./pieces";

/** A source of its own: a single draw from the valley's would move its whole forest. */
const SEED = 40_417;

const { PI } = Math;

/** A split stone with the goblins' mark, and small feet in the mud that go east. */
function markedStone(at: SpotAt): void {
  const stone = at(0, -3, 0.2);
  const high = 2.5;
  const place = [-0.25, -0.2, 0, [-0.06, 0, 0.05], [1.15, 1, 1.15]] as const;
  stone(menhir(high, 4).deleteAttribute("color"), "stone", ...place);
  stone(menhir(1.7, 2).deleteAttribute("color"), "stone", 0.86, -0.25, 0.1, [0.08, 0.5, -0.34]);
  // The mark: an eye under two fangs. Red has dried in it.
  const { edge, fill } = carved([
    ...[-0.2, 0.2].flatMap((x) => [
      [x - 0.15, 1.78, x, 1.26, 0.026] as const,
      [x + 0.14, 1.74, x, 1.28, 0.024] as const,
    ]),
    ...[0.2, -0.2].flatMap((up) => [
      [-0.36, 0.96, 0.02, 0.96 + up, 0.024] as const,
      [0, 0.96 + up, 0.36, 0.96, 0.024] as const,
    ]),
    [0, 1.14, 0.01, 0.78, 0.035],
  ]);
  stone(onMenhir(edge, high), "bark", ...place);
  stone(onMenhir(fill, high), "clothRed", ...place);
  for (let i = 0; i < 7; i++) {
    const foot = at(1.7 + 0.55 * i, -1.5 + 0.1 * i + 0.16 * (i % 2 ? 1 : -1), -PI / 2);
    foot(cylinder(0.07, 0.07, 0.03, 7), "bark", 0, 0.01, 0, [0, 0, 0], [1, 1, 1.7]);
  }
}

/** Sacks under branches, and a cold fire. The hill rises behind: the posts there reach into it. */
function hideout(at: SpotAt, rnd: Rng): void {
  const shelter = at(-0.6, -3.3);
  for (const side of [-1.45, 1.45])
    for (const [z, top] of [
      [0.75, 1.45],
      [-0.85, 1.75],
    ] as const)
      shelter(cylinder(0.06, 0.09, 2.4, 6, { tile: 1 }), "bark", side, top - 1.2, z, [0, 0, 0.03 * side]);
  const slope = 0.18;
  shelter(boxes(1, [3.1, 0.04, 1.9, 0, 0, 0]), "clothTan", 0, 1.6, -0.05, [slope, 0, 0.02]);
  for (let i = 0; i < 11; i++) {
    const branch = cylinder(0.04, 0.075, 2.1 + 0.4 * rnd(), 5, { tile: 1 });
    shelter(branch, "bark", -1.5 + 0.3 * i, 1.68, -0.05, [PI / 2 + slope, 0, 0.3 * (rnd() - 0.5)]);
  }
  for (const [x, z, yaw] of [
    [-0.95, 0.95, 0.3],
    [-0.25, 1.1, 1.2],
    [0.5, 0.95, 2],
  ] as const)
    sack(shelter, x, z, yaw);
  coldFire(at(3, 0.4), 0, 0, rnd);
}

/** What is left of the salt caravan. */
function burntCart(at: SpotAt): void {
  const cart = at(-0.4, -3.2, 0.35);
  cart(cartBed(), "darkwood", 0, 0.5, 0, [0.34, 0, 0.06]);
  cartWheel(cart, "darkwood", -0.2, 0.52, -0.86, [0.1, 0, 0]);
  cartWheel(at(2.5, -1.4), "darkwood", 0, 0.15, 0, [PI / 2 - 0.08, 0, 0]);
  // Charred ribs where the canvas was.
  for (const x of [-0.9, 0.1])
    cart(cylinder(0.035, 0.045, 1.2, 5, { tile: 1 }), "darkwood", x, 1.1, -0.45, [-0.35, 0, 0.25 * (x + 0.4)]);
  const salt = at(1.1, -2.5);
  for (const [x, z, r] of [
    [0, 0, 0.62],
    [0.65, 0.35, 0.4],
    [-0.6, 0.45, 0.33],
    [0.35, -0.5, 0.36],
    [1.1, -0.1, 0.24],
  ] as const)
    salt(cone(r, 0.3 * r, 9), "bone", x, 0.1 * r, z);
  sack(salt, -0.25, -0.45, 0.4);
}

/** A trunk, roughly hewn: the grain runs along eight edges. */
const log = (width: number, length: number): BufferGeometry =>
  mergeGeos([0, PI / 4].map((turn) => beamGeometry(width, length, width).rotateY(turn)))!;

/** A log to sit on, with a view over the orcs' camp. */
function lookout(at: SpotAt): void {
  const seat = at(-0.3, -2.7, 0.5);
  seat(log(0.48, 2.2), "darkwood", 0, 0.26, 0, [0, 0, PI / 2]);
  const stump = at(1.5, -2.9, 0.8);
  stump(log(0.52, 0.5), "darkwood", 0, 0.22, 0);
  stump(horn(), "bone", 0, 0.44, 0);
  const pole = at(-2.5, -1.7);
  pole(beamGeometry(0.09, 2.7, 0.09), "darkwood", 0, 1.25, 0, [0.05, 0, -0.06]);
  // The flag has two sides.
  for (const [turn, tilt] of [
    [0, PI / 2 + 0.3],
    [PI, -PI / 2 - 0.3],
  ] as const)
    pole(triangleGeometry(0.55, 0.9, 1), "clothRed", 0.34, 2.35, 0, [0, turn, tilt]);
  pole(sphere(0.16, 8, 6), "bone", 0.07, 2.66, 0.02, [0, 0, 0], [1, 1.15, 1.1]);
}

/** By the step of a story that leads there, with what nobody walks through: metres from the middle, and a radius. */
const PLACES: readonly {
  story: string;
  step: number;
  build: (at: SpotAt, rnd: Rng) => void;
  solid: readonly [dx: number, dz: number, r: number];
}[] = [
  { story: "colheita", step: 2, build: markedStone, solid: [-0.1, -3, 0.9] },
  { story: "colheita", step: 3, build: hideout, solid: [-0.6, -3.4, 1.4] },
  { story: "quebra_ossos", step: 0, build: burntCart, solid: [-0.4, -3.2, 1.2] },
  { story: "quebra_ossos", step: 2, build: lookout, solid: [-0.3, -2.7, 0.6] },
];

/**
 * Cloth, bone, paint and sticks are one weave in four dyes, and closed bodies all: so they are drawn together, and a place
 * costs two meshes, one shadow and one body for the hollows.
 */
const DYES = { clothTan: 0x9a8562, clothRed: 0x7a1c16, bone: 0xd2c6ac, bark: 0x5c4333 } as const;

function dyed(M: MaterialSet): MaterialSet {
  const all = { ...M };
  for (const key of ["clothTan", "clothRed", "bone", "bark"] as const) {
    const material = M.clothTan.clone();
    material.name = `${key} stories`;
    material.side = FrontSide;
    material.color.set(DYES[key]);
    all[key] = material;
  }
  return all;
}

export function buildStoryPlaces(parent: Object3D, { M, heightAt, grid }: World, quality: Quality): void {
  const rnd = makeRng(SEED);
  // The two places of a story lie so near each other that one view may hold both: they are one district.
  const batcher = new CityBatcher();
  for (const { story, step, build, solid } of PLACES) {
    const place = stepPlace(CHAINS[story]?.steps[step] ?? null);
    if (!place) continue;
    batcher.zone(story);
    build(spotsRound(batcher, heightAt, place.x, place.z), rnd);
    grid.add(place.x + solid[0], place.z + solid[1], solid[2], "prop");
  }
  batcher.flush(parent, dyed(M), { shadows: quality !== "baixo", name: "historias" });
}
