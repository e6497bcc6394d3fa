/**
 * The swamp's still water. It fills what lies low, and stands in pools on higher ground, where it reaches to the knees.
 * Wherever two waters touch they are one, with one shore.
 */
import { BufferAttribute, BufferGeometry, Color, Mesh, Sphere, Vector3 } from "three";
import { fbm } from "../../../base/noise";
import { smoothstep, TAU } from "../../../base/numbers";
import { makeRng } from "../../../base/random";
import { bakeWaterDepth } from "../../../render/materials/water";
import type { Quality } from "../../../render/types";
import { within } from "../../gathering-spots";
import { distTo, trackDist } from "../../terrain/regions/shared";
import { SWAMP, SWAMP_PLACES, swampHeight } from "../../terrain/regions/swamp";
import type { Circle } from "../../types";
import { type Disc, stemsOf } from "../footprint";
import { type Placed, spread, type Upright } from "../near-things";
import type { Site } from "../site";
import { KNEE } from "./scatter";
import { AFLOAT, AFLOAT_AT, fallenTrunks } from "./scenes";
import { signedWays } from "./signs";
import { causeways } from "./stilts";

const SEED = 23047;

const { post, crypt, lair, gate, exit } = SWAMP_PLACES;

/** Local metres. Those that the places need; whatever the swamp has besides comes from chance. */
const PLACED: readonly Circle[] = [
  { x: post.x + 9, z: post.z - 8, r: 5 },
  { x: post.x - 9, z: post.z + 9, r: 3.6 },
  { x: post.x + 6, z: post.z + 13, r: 3.2 },
  { x: 100, z: 32, r: 6.5 },
  { x: 89, z: 48, r: 4.2 },
  { x: 107, z: 47, r: 3.8 },
  { x: crypt.x, z: crypt.z - 1, r: 6 },
  { x: crypt.x + 8, z: crypt.z + 7, r: 3.4 },
  { x: lair.x - 5, z: lair.z - 8, r: 5 },
  { x: lair.x + 10, z: lair.z + 4, r: 4 },
  { x: gate.x + 12, z: -5, r: 3.6 },
  { x: gate.x + 17, z: 6, r: 4.4 },
  { x: exit.x - 15, z: exit.z + 6, r: 4 },
];

const slope = (x: number, z: number, r: number): number => {
  const heights = [0, 1, 2, 3].map((k) =>
    swampHeight(x + r * Math.cos((k * TAU) / 4), z + r * Math.sin((k * TAU) / 4)),
  );
  return (Math.max(...heights) - Math.min(...heights)) / r;
};

function scatterPools(needed: readonly Circle[]): Circle[] {
  const rng = makeRng(SEED);
  const pools = [...PLACED, ...needed];
  for (let tries = 0; tries < 9000 && pools.length < 340; tries++) {
    const [x, z, r] = [within(rng, 142), within(rng, 142), 2.4 + 4.6 * rng() ** 1.5];
    const h = swampHeight(x, z);
    if (h < 0.1 || h > 3 || slope(x, z, r) > 0.16) continue;
    if ([causeways, signedWays].some((ways) => trackDist(ways, x, z) < 1.3 * r + 1.5)) continue;
    if (pools.some((other) => distTo(x, z, other) < r + other.r + 0.5)) continue;
    pools.push({ x, z, r });
  }
  return pools;
}

/** Squares along each side of the drawn ground. */
export const SEGMENTS: Readonly<Record<Quality, number>> = { alto: 180, medio: 140, baixo: 140 };

/** How many times less deep than far from its shore the water is said to be. */
const MURK = 4;
/** Square metres. Smaller water is a puddle in which nobody could wade: none is left there. */
const PUDDLE = 28;
/** Pools so many metres apart reach out for each other. */
const JOIN = 2.2;
/** The water's pieces along each side of the land. */
const PIECES = 4;

/** The higher of two, without an edge between them. */
function joined(a: number, b: number): number {
  const near = Math.max(0, 1 - Math.abs(a - b) / JOIN);
  return Math.max(a, b) + 0.25 * JOIN * near * near;
}

/** Rounds the corners that a square grid gives to its shores. */
function smoothed(field: Float32Array, side: number): void {
  for (let n = 0; n < 3; n++)
    for (const step of [1, side]) {
      const from = field.slice();
      for (let i = step; i < field.length - step; i++)
        field[i] = 0.5 * from[i]! + 0.25 * (from[i - step]! + from[i + step]!);
    }
}

/** Takes away each water that is too small to be one. */
function dried(inside: Float32Array, side: number, least: number): void {
  const seen = new Uint8Array(inside.length);
  for (let first = 0; first < inside.length; first++) {
    if (seen[first] || inside[first]! < 0.35) continue;
    const pool = [first];
    seen[first] = 1;
    for (const at of pool)
      for (const next of [at - 1, at + 1, at - side, at + side])
        if (!seen[next] && inside[next]! >= 0.35) {
          seen[next] = 1;
          pool.push(next);
        }
    if (pool.length < least) for (const at of pool) inside[at] = -0.2;
  }
}

/** One sheet over the drawn ground, whose squares it halves. Pools in local metres. Nobody is stopped by it. */
function layWater(
  { world, grp, M, quality, drawn }: Site,
  pools: readonly Circle[],
  stems: readonly Circle[],
  logs: readonly Placed[],
  boats: readonly Placed[],
): void {
  const squares = 2 * SEGMENTS[quality];
  const side = squares + 1;
  const step = (2 * SWAMP.half) / squares;
  const [x0, z0] = [SWAMP.cx - SWAMP.half, SWAMP.cz - SWAMP.half];
  const ground = Float32Array.from({ length: side * side }, (_, i) =>
    drawn(x0 + step * (i % side), z0 + step * Math.floor(i / side)),
  );
  /** Metres from the shore to each corner, as the ground's fall tells them; below 0 on land. */
  const inside = ground.map((h) => 0.65 - 7 * h);
  const cornersNear = (at: number, reach: number): readonly [number, number] => [
    Math.max(0, Math.ceil((at - reach + SWAMP.half) / step)),
    Math.min(squares, Math.floor((at + reach + SWAMP.half) / step)),
  ];
  for (const pool of pools) {
    const reach = 1.7 * pool.r + JOIN;
    const [i0, i1] = cornersNear(pool.x, reach);
    const [j0, j1] = cornersNear(pool.z, reach);
    for (let j = j0; j <= j1; j++)
      for (let i = i0; i <= i1; i++) {
        const [x, z] = [step * i - SWAMP.half, step * j - SWAMP.half];
        const r = pool.r * (1.2 + 1.5 * (fbm(0.22 * x, 0.22 * z, 2) - 0.5));
        inside[j * side + i] = joined(inside[j * side + i]!, r - distTo(x, z, pool));
      }
  }

  smoothed(inside, side);
  dried(inside, side, PUDDLE / step ** 2);

  const material = M.water.clone();
  material.uniforms.uDeep.value = new Color(0x1a1f12);
  material.uniforms.uShallow.value = new Color(0x3a3a22);
  material.uniforms.uRefl.value = 0.25;
  material.uniforms.uSurf.value = -1;
  const cornerOf = (x: number, z: number): number => Math.round((z - z0) / step) * side + Math.round((x - x0) / step);
  const [left, far, wide] = [x0 - step / 2, z0 - step / 2, side * step];
  bakeWaterDepth(material, (x, z) => -inside[cornerOf(x, z)]! / MURK, left, far, wide, wide, 0, MURK, side);

  // Nothing grows in it, and sedge on its banks. The rules of what grows know of the low ground.
  const wet = Array.from(inside.keys()).filter((i) => inside[i]! > 0.6 && (ground[i]! > -0.3 || inside[i]! < 3));
  const corner = (i: number): Circle => ({
    x: x0 + step * (i % side),
    z: z0 + step * Math.floor(i / side),
    r: 0.6 * step,
  });
  world.grid.cover("pools", wet.map(corner));

  const surface = ground.map((h, i) => Math.max(h, -KNEE) + 0.03 + KNEE * smoothstep(0.1, 1.3, inside[i]!));
  const waterAt = (x: number, z: number): number => {
    if (Math.abs(x - SWAMP.cx) >= SWAMP.half || Math.abs(z - SWAMP.cz) >= SWAMP.half) return -Infinity;
    const i = cornerOf(x, z);
    return inside[i]! > 0 ? surface[i]! : -Infinity;
  };
  if (world.drawnLand) world.drawnLand.waterAt = waterAt;
  for (const log of logs)
    log.up = Math.max(0, surface[cornerOf(log.x, log.z)]! - Math.max(drawn(log.x, log.z), -KNEE) - 0.24);

  // Where the causeway leaves no room for water they lie on the mud.
  for (const boat of boats) if (inside[cornerOf(boat.x, boat.z)]! < 0.3) boat.up = -0.8 * AFLOAT_AT * boat.s;

  const soaked = stems.filter(({ x, z }) => inside[cornerOf(x, z)]! > 0.3);
  const count = side * side + 4 * soaked.length;
  const position = new Float32Array(3 * count);
  const mark = new Float32Array(4 * count);
  for (let i = 0; i < side * side; i++) {
    position.set([x0 + step * (i % side), surface[i]!, z0 + step * Math.floor(i / side)], 3 * i);
  }
  // Over it lies what the water makes of each stem that stands in it: its mirror image falls to the south.
  soaked.forEach(({ x, z, r }, n) => {
    for (const [k, east, south] of [
      [0, -1, -1],
      [1, -1, 1],
      [2, 1, 1],
      [3, 1, -1],
    ] as const) {
      const i = side * side + 4 * n + k;
      const [u, v] = [east * (r + 0.2), south < 0 ? -r - 0.2 : 1.2 + 4 * r];
      position.set([x + u, surface[cornerOf(x, z)]! + 0.02, z + v], 3 * i);
      mark.set([u, v, 1, r], 4 * i);
    }
  });
  const corners = new BufferAttribute(position, 3);
  const marks = new BufferAttribute(mark, 4);
  const long = squares / PIECES;
  for (let piece = 0; piece < PIECES * PIECES; piece++) {
    const [left, top] = [long * (piece % PIECES), long * Math.floor(piece / PIECES)];
    const index: number[] = [];
    for (let j = top; j < top + long; j++)
      for (let i = left; i < left + long; i++) {
        const a = j * side + i;
        const [b, c, d] = [a + 1, a + side, a + side + 1];
        if (Math.max(inside[a]!, inside[b]!, inside[c]!, inside[d]!) > 0) index.push(a, c, b, b, c, d);
      }
    if (!index.length) continue;
    soaked.forEach(({ x, z }, n) => {
      const [i, j] = [(x - x0) / step, (z - z0) / step];
      const a = side * side + 4 * n;
      if (i >= left && i < left + long && j >= top && j < top + long) index.push(a, a + 1, a + 2, a, a + 2, a + 3);
    });
    const geometry = new BufferGeometry().setAttribute("position", corners).setAttribute("mark", marks);
    geometry.setIndex(index);
    const middle = new Vector3(x0 + step * (left + long / 2), 1, z0 + step * (top + long / 2));
    geometry.boundingSphere = new Sphere(middle, 0.75 * long * step);
    const water = new Mesh(geometry, material);
    water.renderOrder = -3; // before what stands in it, which shows how it goes down
    grp.add(water);
    world.swampWater ??= water;
  }
}

/** What lies in water has some wherever chance has set it down, and enough of it that it is no puddle. */
export function buildSwampWater(site: Site, things: readonly Placed[]): void {
  const boats = things.filter(({ form }) => AFLOAT.has(form));
  const pools = scatterPools(boats.map(({ x, z, s }) => ({ x: x - site.frame.cx, z: z + 0.3, r: 3.7 * s })));
  const feet = new Map<Upright, readonly Disc[]>();
  const stems = things.flatMap((one) => {
    const { form } = one;
    if (!feet.has(form))
      feet.set(
        form,
        // The image of what gives way as a whole would stay behind.
        form.needles || form.bulk?.high
          ? []
          : form.pieces.flatMap(([shape]) => stemsOf(shape, KNEE + (form.sunk ?? 0.12))),
      );
    return [...spread(feet.get(form)!, one)];
  });
  const logs = things.filter(({ form }) => form === fallenTrunks[0]);
  layWater(site, pools, stems, logs, boats);
}
