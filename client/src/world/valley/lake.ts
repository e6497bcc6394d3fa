/** The water of the Lago Espelhado. */
import { type BufferGeometry, Mesh, PlaneGeometry, type Scene } from "three";
import { makeRng } from "../../base/random";
import { bakeWaterDepth } from "../../render/materials/water";
import type { WaterMaterial } from "../../render/types";
import { type LakeThings, lakeThings } from "../regions/lake-things";
import type { Upright } from "../regions/near-things";
import { SEA_LEVEL } from "../terrain/bands";
import { heightAt } from "../terrain/space";
import type { GroundPoint } from "../types";
import { lakeLife, surfaceOf, type WaterMark } from "../water";
import { fishTraps, heron, reedBed, rowingBoat } from "./farm-things";

/** Metres a side, and squares a side. */
const TILE = 50;
const SEGMENTS = 20;
/** Middle of the first tile, and how many there are along each axis. */
const FIRST = { x: -205, z: -40 };
const TILES = { x: 4, z: 3 };

/** One tile in world metres: the waves read a vertex's own place, so a tile moved by its matrix would gape at the edges. */
function waterTile(x: number, z: number, life: readonly WaterMark[]): { geometry: BufferGeometry; wet: boolean } {
  const geometry = new PlaneGeometry(TILE, TILE, SEGMENTS, SEGMENTS);
  geometry.rotateX(-Math.PI / 2);
  geometry.translate(x, 0, z);
  const position = geometry.getAttribute("position");
  let wet = false;
  for (let i = 0; i < position.count; i++) wet ||= heightAt(position.getX(i), position.getZ(i)) < 0.15;
  const here = life.filter((one) => Math.max(Math.abs(one.x - x), Math.abs(one.z - z)) <= TILE / 2);
  return { geometry: surfaceOf(geometry, here, 0, 0), wet };
}

const MIDDLE = { x: FIRST.x + 1.5 * TILE, z: FIRST.z + TILE };

/** The quay, its boats and the way out from them. */
const atQuay = (x: number, z: number): boolean => x > -104 && Math.abs(z - 6) < 14;

const depthAt = (x: number, z: number): number => SEA_LEVEL - heightAt(x, z);

/** What fishermen leave where one can wade, with the half length of what stops a walker. */
const SHALLOWS: readonly (readonly [form: Upright, half: number])[] = [
  [rowingBoat, 1.1],
  [heron, 0],
  [fishTraps, 1.1],
];
/** What lies north of the pier, clear of the ferry's way. */
const BY_THE_PIER = [
  [0, -86.5, 1.8],
  [2, -94.5, 1.2],
] as const;
const SHALLOWS_SEED = 41233;
/** Metres between two of them. */
const APART = 11;

/** Boats, traps and herons along the shore, each with reeds beside it. */
function alongShore(): Pick<LakeThings, "things" | "solid"> {
  const rng = makeRng(SHALLOWS_SEED);
  const out: Pick<LakeThings, "things" | "solid"> = { things: [], solid: [] };
  const set = ([form, half]: (typeof SHALLOWS)[number], x: number, z: number, s: number): void => {
    out.things.push({ x, z, r: 0, s, form });
    for (const east of half ? [-half, 0, half] : [0]) out.solid.push({ x: x + s * east, z, r: s * form.reach });
  };
  for (const [kind, x, z] of BY_THE_PIER) set(SHALLOWS[kind]!, x, z, 1.1);
  const stands: GroundPoint[] = [];
  const reach = (TILES.x * TILE) / 2;
  for (let dz = -reach; dz < reach; dz += 2.5)
    for (let dx = -reach; dx < reach; dx += 2.5) {
      const [x, z] = [MIDDLE.x + dx + 2 * rng(), MIDDLE.z + dz + 2 * rng()];
      const depth = depthAt(x, z);
      if (depth < 0.3 || depth > 0.75 || x < -190 || atQuay(x, z)) continue;
      if (stands.some((one) => Math.hypot(one.x - x, one.z - z) < APART)) continue;
      const [form, half] = SHALLOWS[stands.length % SHALLOWS.length]!;
      if ([-2.2, 2.2].some((d) => half && depthAt(x + d, z) < 0.05)) continue;
      stands.push({ x, z });
      set([form, half], x, z, 1 + 0.15 * rng());
      // Reeds stand to the shore's side, in one drift.
      const a0 = 6.28 * rng();
      for (let k = 0, grown = 0; k < 12 && grown < 5; k++) {
        const [a, far] = [a0 + 0.35 * k, 2.4 + 1.5 * rng()];
        const [rx, rz] = [x + 1.2 * far * Math.cos(a), z + 0.8 * far * Math.sin(a)];
        const deep = depthAt(rx, rz);
        if (deep < -0.05 || deep > 0.7 || atQuay(rx, rz)) continue;
        out.things.push({ x: rx, z: rz, r: 0, s: 0.75 + 0.5 * rng(), form: reedBed });
        grown++;
      }
    }
  return out;
}

let things: LakeThings | null = null;

/** What can be seen in the lake from where people come. */
export function inLake(): LakeThings {
  if (things) return things;
  const far = lakeThings(
    (x, z) => -depthAt(x, z),
    MIDDLE,
    TILES.x * TILE,
    (x, z) => x > -165 && !atQuay(x, z),
  );
  const near = alongShore();
  things = { ...far, things: [...far.things, ...near.things], solid: [...far.solid, ...near.solid] };
  return things;
}

/** Adds the lake to the scene. All tiles share one material, which knows the ground below them. */
export function buildLake(scene: Scene, water: WaterMaterial): Mesh[] {
  const [x0, z0] = [FIRST.x - TILE / 2, FIRST.z - TILE / 2];
  bakeWaterDepth(water, heightAt, x0, z0, TILES.x * TILE, TILES.z * TILE, SEA_LEVEL);
  const waters: Mesh[] = [];
  const life = [...lakeLife((x, z) => heightAt(x, z) - SEA_LEVEL, MIDDLE, TILES.x * TILE), ...inLake().marks];
  for (let i = 0; i < TILES.x; i++) {
    for (let j = 0; j < TILES.z; j++) {
      const { geometry, wet } = waterTile(FIRST.x + i * TILE, FIRST.z + j * TILE, life);
      if (!wet) {
        geometry.dispose();
        continue;
      }
      const mesh = new Mesh(geometry, water);
      mesh.position.y = SEA_LEVEL;
      mesh.renderOrder = 1; // after the ground that shines through
      scene.add(mesh);
      waters.push(mesh);
    }
  }
  return waters;
}
