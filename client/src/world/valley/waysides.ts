/**
 * What makes a road out of a strip of earth: two ruts, and every so often a small thing that
 * somebody left or set up. Nothing here stands in anybody's way.
 */
import {
  BufferGeometry,
  Float32BufferAttribute,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  RepeatWrapping,
  type Texture,
} from "three";
import { smoothstep } from "../../base/numbers";
import { makeRng, type Rng } from "../../base/random";
import { CityBatcher } from "../../render/city/city-batcher";
import { flagsOf } from "../../render/flags";
import { boxes, cylinder } from "../../render/geometry/round-shapes";
import { tiledValueNoise } from "../../render/textures/noise";
import { dataTexture } from "../../render/textures/texture-kinds";
import type { Quality } from "../../render/types";
import { cartBed, cartWheel, coldFire, type SpotAt, sack, spotsRound } from "../stories/pieces";
import { heightAt } from "../terrain/space";
import { AREAS, VALLEY_ROADS, zoneDist } from "../terrain/valley";
import type { Circle, GroundPoint, World } from "../types";

/** A source of its own: a single draw from the valley's would move its whole forest. */
const SEED = 55_021;

const { PI } = Math;

// ---------------------------------------------------------------- what was left there

type Build = (at: SpotAt, rnd: Rng) => void;

/** Each is built beside a road that runs along x, and looks toward it: −z. */
const THINGS: readonly Build[] = [
  function brokenCart(at) {
    const cart = at(0, 0.5, 0.4);
    cart(cartBed(), "wood", 0, 0.42, 0, [0.05, 0, 0.3]);
    cartWheel(cart, "darkwood", 0.5, 0.5, 0.76, [0.08, 0, 0]);
    cartWheel(at(-1.6, -0.4), "darkwood", 0, 0.1, 0, [PI / 2 - 0.12, 0, 0]);
  },
  function felledTree(at) {
    const trunk = at(0, 0.4, 0.25);
    trunk(cylinder(0.2, 0.3, 4.2, 8, { tile: 1 }), "bark", 0.6, 0.24, 0, [0, 0, PI / 2]);
    for (const [x, turn] of [
      [1.4, 0.7],
      [2.2, -0.6],
    ] as const)
      trunk(cylinder(0.04, 0.08, 1.2, 5, { tile: 1 }), "bark", x, 0.6, 0.2 * turn, [turn, 0, -0.5]);
    at(-2.4, 0.6)(cylinder(0.3, 0.4, 0.5, 9, { tile: 1 }), "bark", 0, 0.18, 0);
  },
  function restingPlace(at, rnd) {
    at(0, 0.7, 0.1)(cylinder(0.22, 0.25, 2, 8, { tile: 1 }), "bark", 0, 0.2, 0, [0, 0, PI / 2]);
    coldFire(at(0, -0.5), 0, 0, rnd);
  },
  function fingerpost(at) {
    const post = at(0, 0);
    post(cylinder(0.07, 0.1, 2.5, 7, { tile: 1 }), "wood", 0, 1.15, 0, [0.03, 0, 0.05]);
    post(boxes(1, [0.95, 0.2, 0.05, 0.4, 0, 0]), "wood", 0, 2, -0.08, [0, 0.15, 0.04]);
    post(boxes(1, [0.8, 0.18, 0.05, -0.34, 0, 0]), "wood", 0, 1.68, -0.08, [0, -0.2, -0.05]);
  },
  function lostLoad(at) {
    const load = at(0, 0.2, 0.5);
    sack(load, 0, 0, 0.4);
    sack(load, 0.62, 0.2, 2);
    load(boxes(1, [0.6, 0.5, 0.6, 0, 0.25, 0]), "wood", -0.8, -0.04, 0.1, [0.12, 0.3, 0.05]);
  },
];

// ---------------------------------------------------------------- where it stands

/** A point of a road: its middle, and the direction in which it runs. */
interface RoadPoint extends GroundPoint {
  dx: number;
  dz: number;
  /** Metres from the road's beginning. */
  way: number;
}

/** The stretches of road outside the town, short of the gates and of the graves, in steps of so many metres. */
function* walkRoads(step: number): Generator<RoadPoint & { road: number }> {
  for (const [road, [x0, z0, x1, z1]] of VALLEY_ROADS.entries()) {
    const length = Math.hypot(x1 - x0, z1 - z0);
    const [dx, dz] = [(x1 - x0) / length, (z1 - z0) / length];
    for (let way = 0; way < length - 8; way += step) {
      const point = { x: x0 + dx * way, z: z0 + dz * way, dx, dz, way, road };
      if (zoneDist(point.x, point.z, AREAS.town) < AREAS.town.r + 5) continue;
      if (zoneDist(point.x, point.z, AREAS.graveyard) < AREAS.graveyard.r) continue;
      if (zoneDist(point.x, point.z, AREAS.orccamp) < AREAS.orccamp.r) continue;
      yield point;
    }
  }
}

/** Metres between two things, from the road's middle to one, and from one place that is tried to the next. */
const NEXT = [25, 40] as const;
const BESIDE = [3.6, 4.8] as const;
const STEP = 3;
/** Height over the sea at which nothing gets wet, metres. */
const DRY = 0.4;
/** Pieces of so many metres are seen and left out together. */
const STRETCH = 44;

const between = ([least, most]: readonly [number, number], rnd: Rng): number => least + (most - least) * rnd();

export function buildWaysides(parent: Object3D, world: World, quality: Quality): void {
  const { M, grid } = world;
  const rnd = makeRng(SEED);
  const batcher = new CityBatcher();
  const covered: Circle[] = [];
  let due = 10;
  let last = -1;
  let next = Math.floor(rnd() * THINGS.length);
  for (const { x, z, dx, dz, way, road } of walkRoads(STEP)) {
    batcher.zone(`${road}:${Math.floor(way / STRETCH)}`);
    if (last !== road) due = way + between(NEXT, rnd) / 2;
    last = road;
    if (way < due) continue;
    // On the free side of the way; where there is none, a little farther on.
    const out = between(BESIDE, rnd);
    const side = [1, -1].find((s) => {
      const [px, pz] = [x - dz * out * s, z + dx * out * s];
      return heightAt(px, pz) > DRY && !grid.any(px, pz, 1.8);
    });
    if (side === undefined) continue;
    const at = spotsRound(batcher, heightAt, x - dz * out * side, z + dx * out * side);
    covered.push({ x: x - dz * out * side, z: z + dx * out * side, r: 0.9 });
    const yaw = Math.atan2(-dz, dx) + (side > 0 ? 0 : PI);
    const [c, s] = [Math.cos(yaw), Math.sin(yaw)];
    // Its own x runs along the road, its −z to the road.
    THINGS[next]!((px, pz, turn = 0) => at(px * c + pz * s, -px * s + pz * c, yaw + turn), rnd);
    next = (next + 1 + Math.floor(3 * rnd())) % THINGS.length;
    due = way + between(NEXT, rnd);
  }
  grid.cover("waysides", covered);
  batcher.flush(parent, M, { shadows: quality !== "baixo", name: "caminhos" });
}

// ---------------------------------------------------------------- ruts

/** Half the width of the worn strip, metres, and the length of road that one repeat of its picture covers. */
const HALF = 1.9;
const REPEAT = 6;
const PIXELS = 512;

const RUT = [96, 74, 50] as const;

/** Two ruts that the wheels have pressed, deep where the ground was soft. Both are shaded from the strip's first side. */
function rutsTexture(): Texture {
  const data = new Uint8Array(PIXELS * PIXELS * 4);
  for (let j = 0; j < PIXELS; j++) {
    const v = j / PIXELS;
    for (let i = 0; i < PIXELS; i++) {
      const u = i / PIXELS;
      const across = 2 * u - 1;
      const out = Math.abs(across);
      const soft = smoothstep(0.3, 0.6, tiledValueNoise(out, 4 * v, 4, 5));
      const clod = tiledValueNoise(40 * u, 60 * v, 20, 6) - 0.5;
      // Wheels do not run straight; the picture repeats all the same. From the rut's middle, which is 0, to its walls.
      const off = (Math.sign(across) * (out - 0.42 - 0.02 * Math.sin(2 * PI * v))) / (0.1 + 0.03 * soft) + 0.3 * clod;
      const floor = smoothstep(1, 0.5, Math.abs(off));
      const wall = smoothstep(-1.05, -0.85, off) * smoothstep(0.1, -0.7, off);
      const at = 4 * (j * PIXELS + i);
      for (let k = 0; k < 3; k++) data[at + k] = RUT[k]! * (1 + 0.3 * clod - 0.3 * wall);
      data[at + 3] = 255 * (0.35 + 0.65 * soft) * Math.max(0.5 * floor, 0.72 * wall);
    }
  }
  const texture = dataTexture(data, PIXELS);
  texture.wrapS = texture.wrapT = RepeatWrapping;
  return texture;
}

/** Lays the worn strips over the roads. `drawn` answers the ground as it is drawn. */
export function buildRuts(parent: Object3D, drawn: (x: number, z: number) => number): void {
  const material = new MeshStandardMaterial({ name: "ruts", map: rutsTexture(), roughness: 1, transparent: true });
  material.depthWrite = false;
  material.vertexColors = true;
  Object.assign(material, { polygonOffset: true, polygonOffsetFactor: -2, polygonOffsetUnits: -40 });
  flagsOf(material).noShadow = true;
  let strip: RoadPoint[] = [];
  let begins = true;
  /** Ruts fade in and out, but not where one mesh follows the other. */
  const lay = (ends = true): void => {
    const light = (i: number): number => Math.min(1, begins ? i / FADE : 1, ends ? (strip.length - 1 - i) / FADE : 1);
    if (strip.length > 1) parent.add(stripMesh(strip, material, drawn, light));
    strip = [];
    begins = ends;
  };
  let before: (RoadPoint & { road: number }) | null = null;
  for (const point of walkRoads(1)) {
    const follows = before !== null && before.road === point.road && point.way - before.way < 1.5;
    const dry = drawn(point.x, point.z) > 0.35;
    if (!follows || !dry) lay();
    if (dry) strip.push(point);
    if (strip.length > STRETCH) {
      lay(false);
      strip.push(point);
    }
    before = point;
  }
  lay();
}

/** Metres. */
const FADE = 5;
/** Points across the strip, as shares of its half width. */
const ACROSS = [-1, -0.5, 0, 0.5, 1] as const;

function stripMesh(
  points: readonly RoadPoint[],
  material: MeshStandardMaterial,
  drawn: (x: number, z: number) => number,
  light: (i: number) => number,
) {
  const color: number[] = [];
  const position: number[] = [];
  const uv: number[] = [];
  const faces: number[] = [];
  const wide = ACROSS.length;
  // The wall toward the noon sun is the one in shade.
  const { dx: east, dz: south } = points[points.length >> 1]!;
  const turned = 0.8 * east > 0.6 * south ? -1 : 1;
  for (const [i, { x, z, dx, dz, way }] of points.entries()) {
    for (const share of ACROSS) {
      const [px, pz] = [x - dz * HALF * share, z + dx * HALF * share];
      position.push(px, drawn(px, pz) + 0.03, pz);
      uv.push((turned * share + 1) / 2, way / REPEAT);
      color.push(1, 1, 1, light(i));
    }
    if (i === 0) continue;
    for (let k = 0; k < wide - 1; k++) {
      const a = (i - 1) * wide + k;
      faces.push(a, a + 1, a + wide, a + 1, a + wide + 1, a + wide);
    }
  }
  const shape = new BufferGeometry();
  shape.setAttribute("position", new Float32BufferAttribute(position, 3));
  shape.setAttribute("uv", new Float32BufferAttribute(uv, 2));
  shape.setAttribute("color", new Float32BufferAttribute(color, 4));
  shape.setIndex(faces);
  shape.computeVertexNormals();
  const mesh = new Mesh(shape, material);
  mesh.name = "ruts";
  mesh.receiveShadow = true;
  flagsOf(mesh).noAO = true;
  return mesh;
}
