/** The ways down to two dungeon levels: the mine mouth of the Covas and the stair of the Forja. */
import {
  BufferAttribute,
  BufferGeometry,
  CylinderGeometry,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type Object3D,
  Vector3,
} from "three";
import { fbm } from "../../base/noise";
import { smoothstep, TAU } from "../../base/numbers";
import { MeshBatcher } from "../../render/geometry/mesh-batcher";
import { beamGeometry, boxGeometry, scaleUv } from "../../render/geometry/shapes";
import { virtualLight } from "../../render/light-pool";
import { flameBillboard } from "../../render/materials/flame";
import { floorKey } from "../../render/materials/material-set";
import { occlusionCutout } from "../../render/materials/occlusion-cutout";
import type { MaterialSet } from "../../render/types";
import { fireGlow } from "../fire-light";
import { MASMORRA_ENTRANCES } from "../terrain/dungeons/levels";
import { terrainAt } from "../terrain/space";
import { makeSplatSample, terrainSplat } from "../terrain/splat";
import type { World } from "../types";
import { outdoors } from "../vegetation/outdoors";
import { rockGeometry } from "../vegetation/rocks";

/**
 * Builds one dungeon entrance at a time, either a mine mouth heaped with boulders or a stair
 * between basalt walls, and makes it something the player can use. Each build works through one
 * Mouth, which turns local forward and side distances into world positions, gathers solid pieces
 * by material name and enters collision circles separately from what is drawn. The track bed and
 * the flames bypass that batch and go straight into the group. The batch is flushed once, after
 * the last piece is put, with a material set that must hold each name used.
 */
type EntranceKey = "covas" | "forja";

const LABELS: Record<EntranceKey, string> = {
  covas: "Entrar nas Covas dos Goblins",
  forja: "Descer à Forja Afundada",
};

/** Boulders 1 m in radius, for a game without scanned rocks: made when the first one lies somewhere. */
let boulders: BufferGeometry[] | null = null;

/**
 * Scales a rock so that its farthest horizontal reach from the origin is 1, which lets a caller's
 * size stand for metres of radius. The height keeps part of its variety: a raw height of 1.6 gives
 * a factor of 1 / 1.6 + 0.25 = 0.875, hence 1.4.
 */
function boulderGeometry(seed: number): BufferGeometry {
  const rock = rockGeometry(seed, 1);
  rock.computeBoundingBox();
  const { min, max } = rock.boundingBox!;
  const half = Math.max(max.x, -min.x, max.z, -min.z);
  rock.scale(1 / half, 1 / (max.y - min.y) + 0.25, 1 / half);
  return scaleUv(rock, 1.8);
}

/** An entrance's own frame: `a` metres forward, out of the hill, and `b` to its side. */
class Mouth {
  /**
   * The origin and turn come from the entrance table. `h` is the ground height at that one point:
   * built parts use it to stay level with one another, while loose parts ask `at` for the ground
   * under themselves.
   */
  readonly x0: number;
  readonly z0: number;
  readonly ry: number;
  readonly h: number;
  readonly batcher = new MeshBatcher();
  readonly world: World;
  readonly group: Object3D;

  constructor(group: Object3D, world: World, key: EntranceKey) {
    const { x, z, ry } = MASMORRA_ENTRANCES[key];
    this.x0 = x;
    this.z0 = z;
    this.ry = ry;
    this.h = world.heightAt(x, z);
    this.world = world;
    this.group = group;
  }

  /**
   * Turns the local frame by `ry`. With `ry` 0, forward is +z and side is +x; with a quarter turn,
   * forward is +x and side is −z. The ground is read at the resulting point, so it differs along a
   * slope.
   */
  at(a: number, b: number): { x: number; z: number; ground: number } {
    const [s, c] = [Math.sin(this.ry), Math.cos(this.ry)];
    const x = this.x0 + a * s + b * c;
    const z = this.z0 + a * c - b * s;
    return { x, z, ground: this.world.heightAt(x, z) };
  }

  /** A piece that faces forward, its middle at world height `y`. */
  put(geometry: BufferGeometry, key: string, a: number, b: number, y: number): void {
    const { x, z } = this.at(a, b);
    this.batcher.put(geometry, key, x, y, z, this.ry);
  }

  /**
   * Only stops walkers and draws nothing, so each solid piece needs its own call, and a long one
   * needs several circles.
   */
  wall(a: number, b: number, r: number): void {
    const { x, z } = this.at(a, b);
    this.world.grid.add(x, z, r, "wall");
  }

  /** Nobody walks into one: it would hide him. */
  boulder(a: number, b: number, size: number, index: number, high = size): void {
    // The circle is narrower than the rock, so one can step close to its ragged edge.
    this.wall(a, b, 0.7 * size);
    const { x, z, ground } = this.at(a, b);
    const rocks = this.world.P?.rocks;
    // A missing or an empty list both end in undefined here, which leads to the home-made
    // boulders. The index must be a whole number from 0 up.
    const rock = rocks?.[index % rocks.length];
    if (rock) this.batcher.put(rock, "prock", x, ground - 0.2, z, 1.7 * index, size, high, size);
    else {
      // Made once and then shared by later entrances; size and turn are given for each placing, so
      // the shapes themselves stay at radius 1.
      boulders ??= [3.1, 5.4, 8.7].map(boulderGeometry);
      const shape = boulders[index % boulders.length]!;
      this.batcher.put(shape, "boulder", x, ground + 0.45 * size, z, index, size, 0.8 * high, size);
    }
  }

  /** A flame that smokes or not, and the steady light that it throws. */
  fire(a: number, b: number, y: number, scale: number, light: FireLight): void {
    const { x, z } = this.at(a, b);
    const flame = flameBillboard(scale);
    flame.position.set(x, y, z);
    this.group.add(flame);
    // Flame, fire entry and light all use world coordinates, so they agree only while the group
    // itself is neither moved nor turned.
    this.world.fires.push({ x, y: y + (light.smoke ? 0.25 : 0.15), z, flame, big: false, smoke: light.smoke });
    const source = virtualLight(light.color, light.intensity, light.distance, 1.8);
    // The light hangs off the flame by `forward` and `up`. The mine's lantern at 0.3 forward thus
    // shines from 0.9, clear of the timber beside it.
    const lit = this.at(a + light.forward, b);
    source.position.set(lit.x, y + light.up, lit.z);
    this.world.lightPool?.add(source);
    fireGlow(this.world, this.group, { x, z }, 0.4 * light.distance, this.world.heightAt);
  }
}

interface FireLight {
  color: number;
  intensity: number;
  distance: number;
  forward: number;
  up: number;
  smoke: boolean;
}

/**
 * Scratch values that each rail call overwrites; nothing may hold on to them.
 */
const _from = new Vector3();
const _to = new Vector3();
const _up = new Vector3(0, 1, 0);
const _place = new Matrix4();

/** A rail that lies on the ground from one point to the next. */
function rail(mouth: Mouth, a: number, b: number, length: number): void {
  const start = mouth.at(a, b);
  const end = mouth.at(a + length, b);
  _from.set(start.x, start.ground + BED + 0.07, start.z);
  _to.set(end.x, end.ground + BED + 0.07, end.z);
  // The extra 2 cm closes the joint between pieces that meet at a slight angle.
  const piece = boxGeometry(0.07, 0.07, _from.distanceTo(_to) + 0.02);
  // The order matters: the length above and the rotation here need the true start, and `lerp` then
  // turns `_from` into the midpoint. Looking from the end to the start points the box's long z
  // axis along the rail.
  _place.lookAt(_to, _from, _up).setPosition(_from.lerp(_to, 0.5));
  mouth.batcher.add(piece, "iron", _place);
}

/** Metres that the track lies above the ground, on its bed. */
const BED = 0.1;

/**
 * A low bank of trodden earth under the track. It is a piece of ground like the valley's own, and ends in the
 * ground's own grass: no border shows.
 */
function trackBed(mouth: Mouth, length: number): void {
  const [rows, columns, half] = [18, 16, 2.4];
  const n = (rows + 1) * (columns + 1);
  const position = new Float32Array(n * 3);
  const splatA = new Float32Array(n * 4);
  const splatS = new Float32Array(n);
  const color = new Float32Array(n * 3);
  const index: number[] = [];
  const sample = makeSplatSample();
  for (let i = 0; i < n; i++) {
    const [row, column] = [Math.floor(i / (columns + 1)), i % (columns + 1)];
    // The grid begins a little behind the mouth's origin and is 4.8 m wide. A length of 8.5 runs
    // from −0.35 to 8.15.
    const a = -0.35 + (row / rows) * length;
    const b = half * ((2 * column) / columns - 1);
    const { x, z, ground } = mouth.at(a, b);
    const worn = 0.35 * fbm(0.9 * x, 0.9 * z, 2);
    // `w` is 1 on the track and falls to 0 at the sides and the far end, with noise fraying both
    // borders. For a length of 8.5 the end fades between 6.3 and 8.1, past the last rail at 5.55.
    const w = smoothstep(2.2, 0.8, Math.abs(b) + worn) * smoothstep(length - 0.4, length - 2.2, a + 2 * worn);
    // Where `w` is 1 the bank lies 0.24 − 0.14 = 0.1 above the ground, which is BED; where it is 0
    // it lies 0.14 below. It breaks the surface at about 0.58, just before `bare` begins at 0.6.
    position.set([x, ground + (BED + 0.14) * w - 0.14, z], 3 * i);
    terrainSplat(x, z, ground, sample);
    // Bare only well inside: where the bank dives into the ground, both are the same grass.
    const bare = smoothstep(0.6, 0.95, w);
    const [grass, dirt, rock, cobble] = sample.a;
    const rest = 1 - bare;
    splatA.set([grass * rest, dirt * rest + 1.2 * bare, rock * rest + 0.25 * bare, cobble * rest], 4 * i);
    splatS[i] = sample.s * rest;
    color.set(sample.t, 3 * i);
    // The last row and column start no cell, since their neighbours would lie outside the grid.
    // The corner order makes the triangles face up, which the computed normals depend on.
    if (row < rows && column < columns) {
      const below = i + columns + 1;
      index.push(i, below, i + 1, i + 1, below, below + 1);
    }
  }
  const bed = new BufferGeometry();
  bed.setAttribute("position", new BufferAttribute(position, 3));
  bed.setAttribute("splatA", new BufferAttribute(splatA, 4));
  bed.setAttribute("splatS", new BufferAttribute(splatS, 1));
  bed.setAttribute("color", new BufferAttribute(color, 3));
  bed.setIndex(index);
  bed.computeVertexNormals();
  const { M } = mouth.world;
  const mesh = new Mesh(bed, M[floorKey(terrainAt(mouth.at(0, 0).x).grows)] ?? M.terrain);
  mesh.receiveShadow = true;
  mouth.group.add(mesh);
}

/** How far back a boulder of this size must lie so that it leaves the mine's mouth open. */
const behindMouth = (a: number, b: number, size: number): number => {
  // Sideways distance from the boulder's middle to the opening, taken as 1.5 m to either side; 0
  // when the middle is in front of or behind it.
  const beside = Math.max(0, Math.abs(b) - 1.5);
  // A boulder that cannot reach the opening sideways stays put. Others move back until their
  // circle ends 0.5 m behind the origin: size 3 at `b` 0 goes from −2.9 to −3.5, while size 1.6 at
  // `b` 3.4 has 1.9 m beside it and stays.
  return beside >= size ? a : Math.min(a, -0.5 - Math.sqrt(size * size - beside * beside));
};

function mineMouth(mouth: Mouth): void {
  // Boulders every 20 degrees on three flattened rings of 2.6, 3.6 and 4.6 m. Remainders of `k`
  // vary size and height without chance, so the hill is the same at each build. The first, size
  // 1.4, would lie at −1.58 and is pushed back to −1.9.
  for (let k = 0; k < 18; k++) {
    const q = (TAU * k) / 18;
    const j = 2.6 + (k % 3);
    const size = 1.4 + 0.32 * ((7 * k) % 5);
    const b = j * Math.sin(q);
    mouth.boulder(behindMouth(-3.4 + 0.7 * j * Math.cos(q), b, size), b, size, k, size * (1.1 + 0.2 * (k % 4)));
  }
  for (const [a, b, size] of [
    [-2.9, 0, 3],
    [-1, -3.4, 1.5],
    [-1, 3.4, 1.6],
    [-4.6, -1.4, 2.4],
    [-4.5, 1.6, 2.2],
  ] as const)
    mouth.boulder(behindMouth(a, b, size), b, size, Math.round(7 * size), 1.25 * size);
  // One big circle closes the hill and reaches to 0.6 in front of the origin, so nobody walks
  // through the dark pane; one enters by the interactable instead.
  mouth.wall(-2.6, 0, 3.2);

  const { h } = mouth;
  for (const side of [-1.6, 1.6]) {
    mouth.put(beamGeometry(0.36, 3.3, 0.36), "darkwood", 0, side, h + 1.6);
    mouth.wall(0, side, 0.4);
  }
  // The lintel's underside, at about 3.14, sits below the post tops at 3.25, so no gap shows
  // between them.
  mouth.put(beamGeometry(4.2, 0.42, 0.46), "darkwood", 0, 0, h + 3.35);
  mouth.put(boxGeometry(2.9, 2.9, 0.1), "dark", -0.35, 0, h + 1.5);

  trackBed(mouth, 8.5);
  // Five short pieces a side let the rails bend with the ground. Each sleeper below lies under the
  // middle of a piece: 0.05 + 0.55 = 0.6 for the first.
  for (const side of [-0.55, 0.55]) for (let k = 0; k < 5; k++) rail(mouth, 0.05 + 1.1 * k, side, 1.1);
  for (let k = 0; k < 5; k++) {
    const a = 0.6 + 1.1 * k;
    mouth.put(beamGeometry(1.5, 0.1, 0.2), "darkwood", a, 0, mouth.at(a, 0).ground + BED);
  }

  mouth.put(boxGeometry(0.1, 0.5, 0.1), "iron", 0.3, 1.95, h + 2.1);
  const lantern = { color: 0xffa050, intensity: 5, distance: 10, forward: 0.6, up: 0.35, smoke: false };
  mouth.fire(0.3, 1.95, h + 2.35, 0.35, lantern);
}

function sunkenStair(mouth: Mouth): void {
  const { h } = mouth;
  mouth.put(boxGeometry(3.4, 0.06, 5.2), "dark", -1.2, 0, h + 0.03);
  for (const a of [0.95, 0.25]) mouth.put(boxGeometry(3, 0.14, 0.6), "basalt", a, 0, h + 0.08);
  mouth.wall(-2, 0, 1.5);

  for (const side of [-1, 1]) {
    mouth.put(boxGeometry(0.55, 0.45, 5.6, 2), "basalt", -1.2, 1.95 * side, h + 0.2);
    // Two circles cover the part of the long, low side wall that lies beside the stair.
    for (const a of [-0.2, -2.4]) mouth.wall(a, 1.95 * side, 0.5);
    mouth.put(boxGeometry(1, 4.2, 1), "basalt", -3.7, 2.1 * side, h + 2);
    mouth.put(boxGeometry(1.3, 0.4, 1.3), "basalt", -3.7, 2.1 * side, h + 4.2);
    mouth.wall(-3.7, 2.1 * side, 0.8);

    // The braziers stand outside the level stonework, so they take the ground at their own place
    // rather than `h`.
    const { ground } = mouth.at(1.4, 3 * side);
    mouth.put(new CylinderGeometry(0.42, 0.3, 0.5, 8), "iron", 1.4, 3 * side, ground + 1.15);
    mouth.put(new CylinderGeometry(0.08, 0.12, 0.9, 6), "iron", 1.4, 3 * side, ground + 0.45);
    const brazier = { color: 0xff8a3a, intensity: 6, distance: 11, forward: 0, up: 0.85, smoke: true };
    mouth.fire(1.4, 3 * side, ground + 1.35, 0.55, brazier);
    mouth.wall(1.4, 3 * side, 0.45);
  }
  mouth.put(boxGeometry(4.4, 0.5, 0.55), "basalt", -3.9, 0, h + 0.22);
  // Overlaps the circles of both pillars, which leaves no way through at the back.
  mouth.wall(-3.9, 0, 1.6);
  mouth.put(boxGeometry(5.4, 0.8, 1.2), "basalt", -3.7, 0, h + 4.7);
}

/** Builds an entrance into the group. The Covas' belongs to the valley, the Forja's to Cinzaterra. */
export function buildMasmorraEntrance(group: Object3D, world: World, materials: MaterialSet, key: EntranceKey): void {
  const mouth = new Mouth(group, world, key);
  const { map, normalMap } = materials.stone;
  const basalt = new MeshStandardMaterial({ name: "basalt", map, normalMap, color: 0x5a524e, roughness: 0.92 });
  // Copies the values into basalt's own vector, so the stone material's scale is not shared.
  basalt.normalScale.copy(materials.stone.normalScale);
  // A copy of the set: the names added here stay with this entrance.
  const own: MaterialSet = { ...materials, basalt, dark: new MeshBasicMaterial({ name: "dark", color: 0x030202 }) };
  // Cloned before it is darkened and given the cutout, or everything else using that stone would
  // change too.
  const boulder = outdoors(materials, "stone").clone();
  boulder.color.multiplyScalar(0.72);
  own["boulder"] = boulder;
  // The hill over the mine is high enough to hide whoever walks round it.
  occlusionCutout(boulder, "boulder");
  if (world.P) own["prock"] = occlusionCutout(world.P.rockMat.clone(), "prock");

  if (key === "covas") mineMouth(mouth);
  else sunkenStair(mouth);
  mouth.batcher.flush(group, own);

  // The middle of the 3.2 m reach lies in front of the circles that bar the way, so a stopped
  // walker is still within it.
  const { x, z } = mouth.at(1.2, 0);
  world.interactables.push({
    x,
    z,
    r: 3.2,
    gate: key,
    label: LABELS[key],
    act: (game) => game.ui.openPanel("masmorra", key),
  });
}
