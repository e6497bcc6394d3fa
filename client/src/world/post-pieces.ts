/**
 * The pieces that every region's outpost repeats: fence ring, stations, portal home, and the arch between regions.
 * Each takes a kit's model when there is one, and has a plain form without.
 */
import {
  BoxGeometry,
  type BufferGeometry,
  type Material,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  SphereGeometry,
} from "three";
import { TAU } from "../base/numbers";
import { flagsOf } from "../render/flags";
import { mergeGeos } from "../render/geometry/merge";
import { eachMesh } from "../render/geometry/meshes";
import { boxes, cone, cylinder, turned } from "../render/geometry/round-shapes";
import { boxGeometry } from "../render/geometry/shapes";
import { flameBillboard } from "../render/materials/flame";
import { glowForm } from "../render/materials/glow-form";
import { occlusionCutout } from "../render/materials/occlusion-cutout";
import type { MeshBatcher } from "../render/types";
import { namedWorldPos, placeClone } from "./areas/kits";
import type { Kit } from "./areas/types";
import { fireGlow, fireLight, groundGlow } from "./fire-light";
import { gateway, stoneArch } from "./gates";
import { STATION_REACH } from "./stations/station-models";
import type { RegionFrame } from "./terrain/types";
import type { Circle, GroundPoint, World, WorldPoint } from "./types";
import { rockGeometry } from "./vegetation/rocks";

/** Where a post's pieces go. Its x and z are the post's middle in the world, y the ground there. */
export interface PostSite extends WorldPoint {
  /** Only its lists and its grid are written. */
  world: Pick<World, "grid" | "stations" | "fires" | "interactables" | "posts"> &
    Partial<Pick<World, "lightPool" | "lights" | "T">>;
  group: Object3D;
  batcher: Pick<MeshBatcher, "put">;
  /** Placed copies of kit models, which the region merges at the end. */
  copies: Object3D[];
  kit: Kit | null;
  /** Ground height at a world point, and the ground as it is drawn. */
  heightAt(x: number, z: number): number;
  drawn?(x: number, z: number): number;
}

const { PI } = Math;

/** Places a copy of a kit's model, when the kit has it. */
export function fromKit(
  { kit, copies }: PostSite,
  name: string | undefined,
  x: number,
  y: number,
  z: number,
  yaw: number,
): Object3D | null {
  const model = name === undefined ? undefined : kit?.[name];
  if (!model) return null;
  const copy = placeClone(model, x, y, z, yaw);
  copies.push(copy);
  return copy;
}

/** Registers a station `dx`, `dz` from the post's middle, with its obstacle. */
function station(site: PostSite, id: string, dx: number, dz: number, radius: number): { x: number; z: number } {
  const x = site.x + dx;
  const z = site.z + dz;
  site.world.stations.push({ id, x, z, r: radius + STATION_REACH });
  site.world.grid.add(x, z, radius, "station");
  return { x, z };
}

export interface FenceOptions {
  /** Kit model of a segment, and its length in metres. */
  model?: string;
  step?: number;
  /** How deep a segment's foot stands in the ground. */
  sink?: number;
  /** Angles at which the ring is open, 0 being east and π/2 south; the gates in the east and the west unless given. */
  open?: readonly number[];
  /** Sine of the angle that stays open on either side. */
  gap?: number;
}

const SEGMENTS = 40;

/**
 * A ring with openings: a palisade where the kit has no fence. Segments stand at the same places either way, and a kit's
 * are as short as their place asks: who walks there must not feel the difference.
 */
export function fenceRing(site: PostSite, radius: number, options: FenceOptions = {}): void {
  const { model, step = 3.5, sink = 0.08, open = [0, PI], gap = 0.12 } = options;
  const length = (TAU * radius) / SEGMENTS;
  for (let k = 0; k < SEGMENTS; k++) {
    const a = (k / SEGMENTS) * TAU;
    if (open.some((way) => Math.cos(a - way) > 0 && Math.abs(Math.sin(a - way)) < gap)) continue;
    const x = site.x + radius * Math.cos(a);
    const z = site.z + radius * Math.sin(a);
    const copy = fromKit(site, model, x, site.heightAt(x, z) - sink, z, PI / 2 - a);
    if (copy) {
      copy.scale.x = Math.min(1, length / step);
      copy.updateMatrixWorld(true);
    } else stakes(site, radius, a, length, k);
    site.world.grid.add(x, z, 1.75, "wall", true);
  }
}

/** One tall stake with two lower ones on either side, held by two rails. */
function stakes(
  { batcher, heightAt, ...centre }: PostSite,
  radius: number,
  a: number,
  length: number,
  k: number,
): void {
  const at = (angle: number, r: number): readonly [number, number] => [
    centre.x + r * Math.cos(angle),
    centre.z + r * Math.sin(angle),
  ];
  for (let i = -2; i <= 2; i++) {
    const [x, z] = at(a + ((i / 5) * length) / radius, radius);
    const y = heightAt(x, z);
    const tall = (i === 0 ? 1 : 0.86) + 0.08 * ((k + 2 * Math.abs(i)) % 3);
    batcher.put(cylinder(0.22, 0.26, 3.6, 7, { open: true }), "darkwood", x, y + 1.6, z, i, 1, tall, 1);
    batcher.put(cone(0.24, 0.5, 7), "darkwood", x, y + 1.82 + 1.8 * tall, z, i);
  }
  const [x, z] = at(a, radius - 0.26);
  for (const height of [0.9, 2.3])
    batcher.put(boxGeometry(length + 0.1, 0.16, 0.12, 1), "wood", x, heightAt(x, z) + height, z, PI / 2 - a);
}

/** What a fire throws on everybody near it, and on the ground within `radius`. */
function firelight({ world, group, y, heightAt }: PostSite, x: number, z: number, radius: number): void {
  fireLight(world, { x, y: y + 1.6, z }, 0xff8a3a, 6, 13);
  fireGlow(world, group, { x, z }, radius, heightAt);
}

/** A block of 2 × 1.6 × 2 m with a hollow for the fire in its front. */
const hearth = (): BufferGeometry =>
  boxes(
    2,
    [0.55, 1.6, 2, -0.725, 0, 0],
    [0.55, 1.6, 2, 0.725, 0, 0],
    [0.9, 0.4, 2, 0, -0.6, 0],
    [0.9, 0.5, 2, 0, 0.55, 0],
    [0.9, 0.7, 1.6, 0, -0.05, -0.2],
  );

/** Toward the anvil and the camera: a forge seen from behind is a block of stone. */
const FORGE_YAW = -0.25 * PI;

export function postForge(site: PostSite, { stone = "darkstone", chimney = "darkbrick" } = {}): void {
  const { x, z } = station(site, "forja", 6, 6, 1.1);
  const { y, batcher } = site;
  const copy = fromKit(site, "forja", x, y - 0.05, z, FORGE_YAW);
  let smoke = { x, y: y + 1.3, z };
  if (copy) smoke = namedWorldPos(copy, "fogo") ?? smoke;
  else {
    smoke.y = y + 1.4;
    batcher.put(hearth(), stone, x, y + 0.8, z, FORGE_YAW);
    batcher.put(boxGeometry(0.86, 0.14, 0.38, 1), "ember", x - 0.56, y + 0.46, z + 0.56, FORGE_YAW);
    const flue = turned(8, 2, [0.6, -1.2], [0.42, 1], [0.54, 1.02], [0.54, 1.2], [0.3, 1.2], [0.26, 0.5], [0, 0.5]);
    batcher.put(flue, chimney, x, y + 2.6, z);
  }
  const flame = flameBillboard(0.4);
  flame.position.set(smoke.x, smoke.y, smoke.z);
  site.group.add(flame);
  site.world.fires.push({ x: smoke.x, y: smoke.y, z: smoke.z, flame, smoke: true, big: false });
  firelight(site, x - 1.2, z + 1.2, 4.5);
}

export function postAnvil(site: PostSite): void {
  const { x, z } = station(site, "bigorna", 2, 9, 0.7);
  const { y, batcher } = site;
  if (fromKit(site, "bigorna", x, y - 0.02, z, 0.3)) return;
  batcher.put(boxGeometry(0.5, 0.7, 0.5, 1), "wood", x, y + 0.35, z);
  batcher.put(boxGeometry(0.9, 0.3, 0.35, 1), "iron", x, y + 0.85, z);
  batcher.put(cone(0.13, 0.45, 8, 1), "iron", x + 0.66, y + 0.88, z, 0, 1, 1, 1, 0, -PI / 2);
}

/** A flame in a ring of stones, or in the kit's brazier. */
export function postCampfire(site: PostSite, brazier?: string): void {
  const { x, z } = station(site, "fogueira", -4, -4, 0.7);
  const { y, batcher } = site;
  const bowl = fromKit(site, brazier, x, site.heightAt(x, z) - 0.03, z, 0);
  const flame = flameBillboard(bowl ? 0.55 : 0.8);
  if (bowl) flame.position.copy(namedWorldPos(bowl, "fogo") ?? flame.position.set(x, y + 1.1, z));
  else {
    flame.position.set(x, y + 0.15, z);
    const stone = rockGeometry(2.7, 1);
    for (let k = 0; k < 8; k++) {
      const a = (k / 8) * TAU;
      batcher.put(stone, "darkstone", x + 0.7 * Math.cos(a), y + 0.1, z + 0.7 * Math.sin(a), 2 * k, 0.24);
    }
    // Charred logs are as dark as the stones: one material draws both.
    for (let k = 0; k < 4; k++) {
      const log = cylinder(0.07, 0.09, 1, 6);
      batcher.put(log, "darkstone", x, y + 0.16, z, 0.4 + (k * PI) / 4, 1, 1, 1, 0, PI / 2 - 0.22);
    }
  }
  // A second, lower tongue licks up beside it.
  const tongue = flameBillboard(0.6 * flame.scale.x);
  tongue.position.copy(flame.position).add({ x: 0.2, y: 0, z: 0.12 });
  site.group.add(flame, tongue);
  const above = bowl ? 0.2 : 0.35;
  const at = flame.position;
  site.world.fires.push({ x: at.x, y: at.y + above, z: at.z, flame, big: false });
  firelight(site, x, z, 6);
}

/** A stone cross: here the dead return. */
export function postShrine(site: PostSite, dx = -10, dz = -8, stone = "stone"): void {
  const { x, z } = station(site, "santuario", dx, dz, 0.8);
  const { y, batcher } = site;
  batcher.put(boxGeometry(1.4, 0.4, 1.4), stone, x, y + 0.2, z);
  batcher.put(boxGeometry(0.35, 2.4, 0.35), stone, x, y + 1.4, z);
  batcher.put(boxGeometry(1.3, 0.3, 0.3), stone, x, y + 2.1, z);
}

/** Strokes of one sign: middle, size and turn, in metres on a face of the pillar. */
const SIGNS: readonly (readonly [x: number, y: number, w: number, h: number, turn: number])[] = [
  [0, 2.45, 0.05, 0.5, 0],
  [0.08, 2.55, 0.05, 0.24, 0.8],
  [-0.08, 2.35, 0.05, 0.24, 0.8],
  [0, 1.6, 0.05, 0.44, 0],
  [0, 1.82, 0.26, 0.05, 0],
  [0.08, 1.5, 0.05, 0.22, -0.8],
];

/** The light on top of the portal's pillar, and its signs, which are read from every side. */
function portalLight(): BufferGeometry {
  const parts: BufferGeometry[] = [new SphereGeometry(0.22, 12, 8).translate(0, 3.25, 0)];
  for (let side = 0; side < 4; side++)
    for (const [x, y, w, h, turn] of SIGNS) {
      const stroke = new BoxGeometry(w, h, 0.02).rotateZ(turn).translate(x, y, 0.255);
      parts.push(stroke.rotateY((side * PI) / 2));
    }
  return mergeGeos(parts)!;
}

const PORTAL_BLUE = 0x5c8cff;

/** The way home to the valley: a pillar with shining signs and a pale light on top. */
export function portalStone(site: PostSite, stone = "darkstone"): void {
  const [x, y, z] = [site.x - 6, site.y, site.z + 3];
  site.batcher.put(boxGeometry(1.6, 0.3, 1.6), stone, x, y + 0.15, z);
  site.batcher.put(boxGeometry(0.5, 2.8, 0.5), stone, x, y + 1.7, z);
  site.batcher.put(boxGeometry(0.68, 0.14, 0.68), stone, x, y + 3.03, z);
  const shine = new MeshStandardMaterial({
    color: 0x0a1020,
    roughness: 1,
    emissive: PORTAL_BLUE,
    emissiveIntensity: 2,
  });
  flagsOf(glowForm(shine)).noShadow = true;
  const light = new Mesh(portalLight(), shine);
  light.position.set(x, y, z);
  site.group.add(light);
  site.world.grid.add(x, z, 0.6, "wall");
  site.world.interactables.push({ ...gateway("vale", { x, z, r: 2.6 }, "Portal para o Vale"), portal: true });
}

/** What stops a walker under every arch between regions, whatever it is made of. */
function archFeet({ grid }: PostSite["world"], { x, z }: GroundPoint, through: "x" | "z"): void {
  for (const side of [-3.2, 3.2]) grid.add(through === "x" ? x : x + side, through === "x" ? z + side : z, 0.9, "wall");
}

/** An arch with its obstacles. */
export function boxArch(
  { batcher, world }: Pick<PostSite, "batcher" | "world">,
  at: WorldPoint,
  { stone = "darkstone", through = "x" as "x" | "z" } = {},
): void {
  stoneArch(batcher, at, through, stone);
  archFeet(world, at, through);
}

/** The arch in the middle of a site: the kit's portal when there is one. Its lintel opens for whoever walks under it. */
export function gateArch(site: PostSite, through: "x" | "z", model = "pantano_portal"): void {
  const copy = fromKit(site, model, site.x, site.y - 0.05, site.z, through === "x" ? PI / 2 : 0);
  if (copy)
    eachMesh(copy, (mesh: Mesh<BufferGeometry, Material>) => {
      mesh.material = occlusionCutout(mesh.material.clone(), "gate");
    });
  else stoneArch(site.batcher, site, through, "gatestone");
  archFeet(site.world, site, through);
}

export interface OutpostOptions {
  /** Kit models of the fence, the house, the lanterns and the campfire's bowl. */
  fence?: string;
  house?: string;
  lantern?: string;
  brazier?: string;
  /** Length of a fence segment, metres. */
  step: number;
  /** Radius of the house's obstacle. */
  houseCol?: number;
  /** Where the ring is open: see `FenceOptions`. */
  open?: readonly number[];
}

/** A region's safe post as the swamp, the peaks and the coast have it. `place` and `heightFn` are in local metres. */
export function buildOutpost(
  world: World,
  group: Object3D,
  batcher: PostSite["batcher"],
  staticList: Object3D[],
  frame: RegionFrame,
  place: Circle,
  heightFn: (lx: number, lz: number) => number,
  postKit: Kit | null,
  options: OutpostOptions,
): void {
  const heightAt = (x: number, z: number): number => heightFn(x - frame.cx, z - frame.cz);
  const [x, z, y] = [frame.cx + place.x, frame.cz + place.z, heightFn(place.x, place.z)];
  const site: PostSite = { x, y, z, world, group, batcher, copies: staticList, kit: postKit, heightAt };
  const { fence, step, house, houseCol = 3, lantern, brazier, open } = options;

  fenceRing(site, place.r, { step, ...(fence && { model: fence }), ...(open && { open }) });
  const [hx, hz] = [x + 9, z - 9];
  const home = fromKit(site, house, hx, heightAt(hx, hz) - 0.05, hz, -PI / 4);
  if (home) {
    world.grid.add(hx, hz, houseCol, "wall", true);
    const smoke = namedWorldPos(home, "fumaca");
    if (smoke) world.fires.push({ x: smoke.x, y: smoke.y, z: smoke.z, smoke: true, big: false });
  }
  postForge(site);
  postAnvil(site);
  postCampfire(site, brazier);
  postShrine(site);
  for (const [dx, dz] of [
    [-1, 2],
    [4, -3],
    [-12, 4],
  ] as const) {
    const [lx, lz] = [x + dx, z + dz];
    const y = heightAt(lx, lz);
    if (!fromKit(site, lantern, lx, y - 0.05, lz, Math.atan2(-dx, -dz))) continue;
    world.grid.add(lx, lz, 0.25, "wall");
    batcher.put(groundGlow(lx, lz, 3.2, heightAt), "pool", 0, 0, 0);
    fireLight(world, { x: lx, y: y + 2.4, z: lz }, 0xffb060, 3.2, 9);
  }
  portalStone(site);
  world.posts?.push({ region: frame.key, x, y, z, r: place.r + 2 });
}

/** A gate between regions, 4 m beyond its place. `side` is 1 on the region's west edge and -1 on its east edge. */
export function buildArchGate(
  world: World,
  batcher: PostSite["batcher"],
  staticList: Object3D[],
  frame: RegionFrame,
  place: GroundPoint,
  heightFn: (lx: number, lz: number) => number,
  label: string,
  destination: string,
  side: 1 | -1,
  archModel?: Object3D | null,
): void {
  const lx = place.x - 4 * side;
  const at = { x: frame.cx + lx, y: heightFn(lx, place.z), z: frame.cz + place.z };
  if (archModel) {
    staticList.push(placeClone(archModel, at.x, at.y - 0.05, at.z, PI / 2));
    archFeet(world, at, "x");
  } else boxArch({ batcher, world }, at);
  const gate = destination === "ice" ? "ice" : destination.startsWith("swamp") ? "swamp" : "ash";
  world.interactables.push({ ...gateway(destination, { x: at.x, z: at.z, r: 3.6 }, label), gate });
}
