/** Sets down what stands in threes: one mesh for a piece of land, each thing with its own lean, and painted for its place. */
import {
  BufferAttribute,
  type BufferGeometry,
  DynamicDrawUsage,
  Matrix4,
  Mesh,
  type MeshStandardMaterial,
} from "three";
import { lerp, smoothstep } from "../../base/numbers";
import { flagsOf } from "../../render/flags";
import { mergeGeos, plainPart } from "../../render/geometry/merge";
import { placement } from "../../render/geometry/mesh-batcher";
import { occlusionCutout } from "../../render/materials/occlusion-cutout";
import { inThrees, type Threes } from "../gathering-spots";
import { CollisionGrid } from "../rules/collision";
import { regionSpawnZones } from "../rules/zones";
import type { GroundPoint } from "../types";
import type { Site } from "./site";

type Rgb = readonly [r: number, g: number, b: number];

/** Colours, as factors on the stone's picture: of the sides, and of what looks up, where snow, moss or dust lies. */
export interface Tone {
  side: Rgb;
  top: Rgb;
  /** What lies on top hides the stone's grain. */
  snowed?: true;
  /** It lies on the ground and follows it, and is as light at its rim as above. */
  drift?: true;
  /** What looks up less than the first is a side, more than the second a top: 0 is a wall, 1 a floor. */
  bend?: readonly [side: number, top: number];
}

export interface Upright {
  /** Shapes round the thing's foot, with y up, that look toward +z; each with the name of its tone. */
  pieces: readonly (readonly [shape: BufferGeometry, tone: string])[];
  /** Metres round it that stop a walker; 0 for what one steps over. */
  reach: number;
  /** How far it leans to its own −x, in radians: a little more or less by chance. */
  lean?: number;
  /** A turn that all of them share, so that all lean the same way. */
  toward?: number;
}

export interface UprightKind {
  /** Of all groups, this share is of this kind. */
  share: number;
  tall: readonly Upright[];
  leaning: readonly Upright[];
  fallen: readonly Upright[];
}

/** How the uprights of a land look. */
export interface UprightLook {
  /** The name that the material is known by. */
  name: string;
  tones: { readonly [name: string]: Tone };
}

export interface ThreesPlan extends Threes, UprightLook {
  /** World points of what is gathered. It must be the same on all devices. */
  taken(site: Site): readonly GroundPoint[];
  kinds(): readonly UprightKind[];
  /** What the wind leaves behind each thing that stands, in its own direction. */
  lee?(): Upright;
}

/** One thing in its place, world metres. */
export interface Placed extends GroundPoint {
  r: number;
  s: number;
  form: Upright;
}

/** What people have built, on every device alike. */
const BUILT = ["wall", "house", "palisade", "tower", "fence", "post", "prop", "station", "lava"] as const;

/** Metres round the hero within which all is drawn, and after how many of his own it is picked anew. */
const SEEN = 34;
const STEP = 6;

/** The highest factor that a tone may have. */
const BRIGHTEST = 4;

const _matrix = new Matrix4();

/**
 * Paints a placed shape: light and cold or mossy where it looks up, dark at its foot. A land has hundreds of them, so
 * colours and normals take a byte a number.
 */
function paint(shape: BufferGeometry, ground: number, tone: Tone, shade: number): BufferGeometry {
  const { side, top, snowed, drift } = tone;
  const [steep, flat] = tone.bend ?? (snowed ? [0.2, 0.4] : [0.25, 0.6]);
  const position = shape.getAttribute("position");
  const normal = shape.getAttribute("normal");
  const uv = shape.getAttribute("uv");
  const color = new Uint8Array(4 * position.count);
  const facing = new Int8Array(4 * position.count);
  for (let i = 0; i < position.count; i++) {
    const up = smoothstep(steep, flat, normal.getY(i));
    const light = drift ? 1 : shade * lerp(0.62, 1, smoothstep(-0.1, 1.1, position.getY(i) - ground));
    for (let k = 0; k < 3; k++) {
      color[4 * i + k] = Math.min(255, (255 / BRIGHTEST) * light * lerp(side[k]!, top[k]!, up));
      facing[4 * i + k] = 127 * normal.getComponent(i, k);
    }
    color[4 * i + 3] = 255;
    // Read from so far away, the picture is its mean colour.
    if (snowed && up > 0.5) uv.setXY(i, 900 * uv.getX(i), 900 * uv.getY(i));
  }
  shape.setAttribute("color", new BufferAttribute(color, 4, true));
  return shape.setAttribute("normal", new BufferAttribute(facing, 4, true));
}

const share = (value: number): number => value - Math.floor(value);

/** Slopes a shape as the ground slopes round a place. On a steep one it is as deep as the thing it lies round. */
function layDown(shape: BufferGeometry, { x, z }: GroundPoint, drawn: Site["drawn"]): void {
  const middle = drawn(x, z);
  const position = shape.getAttribute("position");
  for (let i = 0; i < position.count; i++) {
    position.setY(i, position.getY(i) + drawn(position.getX(i), position.getZ(i)) - middle);
  }
  shape.computeVertexNormals();
}

function place(one: Placed, { tones }: UprightLook, drawn: Site["drawn"]): BufferGeometry[] {
  const { x, z, r, s, form } = one;
  const y = footing(drawn, one);
  const tilt = (form.lean ?? 0) * (0.75 + 0.5 * share(0.37 * x + 0.71 * z));
  const shade = 0.82 + 0.3 * share(0.61 * x + 0.83 * z) ** 2;
  return form.pieces.map(([shape, tone]) => {
    const part = plainPart(shape, placement(_matrix, x, y - 0.12, z, form.toward ?? r, s, s, s, 0, tilt));
    if (tones[tone]!.drift) layDown(part, one, drawn);
    return paint(part, y, tones[tone]!, shade);
  });
}

const kindOf = (kinds: readonly UprightKind[], at: number): UprightKind => {
  let left = at;
  for (const kind of kinds) {
    if (left < kind.share) return kind;
    left -= kind.share;
  }
  return kinds[0]!;
};

/** `more` stands there already, obstacles and all, and is drawn with the threes. */
export function standThrees(site: Site, plan: ThreesPlan, more: readonly Placed[] = []): void {
  const { world, frame } = site;
  const taken = new CollisionGrid();
  for (const { x, z } of plan.taken(site)) taken.add(x, z, 1.8, "taken");
  const homes = regionSpawnZones().filter((zone) => Math.abs(zone.x - frame.cx) < frame.half);
  const isFree = (x: number, z: number, pad: number): boolean => {
    const wx = frame.cx + x;
    return (
      plan.free(x, z, pad) &&
      !taken.any(wx, z, pad) &&
      !homes.some((home) => Math.hypot(home.x - wx, home.z - z) < pad + 3) &&
      !BUILT.some((tag) => world.grid.any(wx, z, pad + 0.6, tag))
    );
  };
  const kinds = plan.kinds();
  const placed = inThrees({ ...plan, free: isFree }).map(({ x, z, r, s, part, kind }): Placed => {
    const forms = kindOf(kinds, kind)[part];
    return { x: frame.cx + x, z, r, s, form: forms[Math.floor(97 * kind) % forms.length]! };
  });
  for (const { x, z, s, form } of placed) if (form.reach) world.grid.add(x, z, form.reach * s, "rock");
  const lee = plan.lee?.();
  const tails = lee ? placed.flatMap((one) => (one.form.reach ? [{ ...one, form: lee }] : [])) : [];
  raiseUprights(site, plan, [...placed, ...tails, ...more]);
}

/** On a slope a thing stands as deep as its lower side. */
const footing = (drawn: Site["drawn"], { x, z, s }: Placed): number =>
  Math.min(drawn(x, z), ...[-0.7, 0.7].flatMap((d) => [drawn(x + d * s, z), drawn(x, z + d * s)]));

/** Draws them all, wherever the hero is. Their obstacles are the caller's. */
function raiseUprights({ world, grp, M, frame, drawn }: Site, look: UprightLook, placed: readonly Placed[]): void {
  const parts: BufferGeometry[] = [];
  const pieces: Piece[] = [];
  let start = 0;
  for (const one of placed) {
    const made = place(one, look, drawn);
    parts.push(...made);
    const count = made.reduce((sum, { index }) => sum + index!.count, 0);
    pieces.push({ x: one.x, z: one.z, start, count });
    start += count;
  }
  const shape = mergeGeos(parts);
  if (!shape) return;
  const mesh = new Mesh(shape, uprightMaterial(M["stone outdoors"] as MeshStandardMaterial, look.name));
  mesh.name = look.name;
  mesh.castShadow = mesh.receiveShadow = true;
  // What is drawn changes; and its feet are dark already.
  mesh.frustumCulled = mesh.matrixAutoUpdate = false;
  Object.assign(flagsOf(mesh), { moves: true, noAO: true });
  grp.add(mesh);
  const show = drawNear(mesh, pieces);
  world.ticks?.push(() => show(world.game?.pos ?? { x: frame.cx, z: frame.cz }));
}

/** Where a thing stands, and which part of the index is its own. */
interface Piece extends GroundPoint {
  start: number;
  count: number;
}

/**
 * A whole land's things are one shape, of which only those near the hero are drawn: one call, and few triangles. The
 * camera sees no farther.
 */
function drawNear(first: Mesh, pieces: readonly Piece[]): (middle: GroundPoint) => void {
  const shape = first.geometry;
  const all = shape.index!.array.slice();
  const index = shape.index!;
  index.setUsage(DynamicDrawUsage);
  let mesh = first;
  let [lastX, lastZ] = [Number.NaN, Number.NaN];
  return ({ x, z }) => {
    if (Math.abs(x - lastX) < STEP && Math.abs(z - lastZ) < STEP) return;
    lastX = x;
    lastZ = z;
    let n = 0;
    for (const piece of pieces) {
      if (Math.abs(piece.x - x) > SEEN || Math.abs(piece.z - z) > SEEN) continue;
      for (let i = piece.start; i < piece.start + piece.count; i++) index.array[n++] = all[i]!;
    }
    shape.setDrawRange(0, n);
    index.clearUpdateRanges();
    index.addUpdateRange(0, n);
    index.needsUpdate = true;
    // A mesh that was drawn before is trusted for some frames: they would show what stood round the hero's last place.
    const next = mesh.clone();
    next.matrixWorld.copy(mesh.matrixWorld);
    mesh.parent?.add(next);
    mesh.removeFromParent();
    mesh = next;
  };
}

/** Each corner brings its colour; what stands before the hero opens. */
function uprightMaterial(stone: MeshStandardMaterial, name: string): MeshStandardMaterial {
  const own = stone.clone();
  own.name = name;
  own.vertexColors = true;
  own.color.setScalar(1.65 * BRIGHTEST);
  return occlusionCutout(own, name);
}
