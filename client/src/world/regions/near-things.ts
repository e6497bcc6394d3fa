/**
 * Draws what stands about in a land: one mesh, into which the things near the hero are written anew when he has walked
 * some metres. A land may so hold thousands of them, of any shape, for one call and the triangles of a few dozen.
 */
import {
  BufferAttribute,
  BufferGeometry,
  DynamicDrawUsage,
  Matrix4,
  Mesh,
  type MeshStandardMaterial,
  type Object3D,
  type TypedArray,
} from "three";
import { lerp, smoothstep } from "../../base/numbers";
import { flagsOf } from "../../render/flags";
import { type Bulk, bulkBytes, bulkOf } from "../../render/geometry/bulk";
import { contactShade } from "../../render/geometry/hewn";
import { placement } from "../../render/geometry/mesh-batcher";
import { cutTrunk } from "../../render/materials/occlusion-cutout";
import { addPatch, afterStep } from "../../render/materials/patch";
import { shadowOfKind } from "../../render/materials/shadow-kinds";
import { waterLight } from "../../render/uniforms";
import type { CollisionGrid } from "../rules/collision";
import type { Circle, GroundPoint } from "../types";
import { type Disc, footprint, shadedBy } from "./footprint";
import type { Site } from "./site";
import { standOnStones } from "./underfoot";

export type Rgb = readonly [r: number, g: number, b: number];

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

/** Shapes round a thing's foot, with y up, that look toward +z; each with the name of its tone. */
export type Pieces = readonly (readonly [shape: BufferGeometry, tone: string])[];

export interface Upright {
  /** A shape's own colours, where it has any, lighten and darken its tone, and say where it fades. */
  pieces: Pieces;
  /** The same with fewer triangles, for what is far away, and for weak devices. */
  far?: Pieces;
  /** Metres round it that stop a walker; 0 for what one steps over. */
  reach: number;
  /** What stops him where one circle would not fit: east and south of its foot, and how far round. */
  solid?: readonly Disc[];
  /** It was built, and stands on level ground alone. */
  built?: true;
  /** What of it hides somebody, and how far east of its foot, where its shapes don't tell. */
  bulk?: Bulk & { east?: number };
  /** A kit's model that stands in its place, where the kit is there: its name, its size, and what lies round its foot. */
  kit?: { name: string; model: string; size: number; foot?: Upright };
  /** A tree with needles or rods, or on stilts: before the hero it gives way as a whole. */
  needles?: true;
  /** Whoever has met it remembers it: the next stands far away. */
  rare?: true;
  /** Half the width and the height of a stone on which one steps where it is no obstacle. */
  tread?: { readonly wide: number; readonly high: number };
  /** It has no front: no two are turned alike. */
  faceless?: true;
  /** It stands in water, which has no shade on it. */
  afloat?: true;
  /** Metres round it where nothing grows, since people come and go there. */
  clear?: number;
  /** How far it leans to its own −x, in radians: a little more or less by chance. */
  lean?: number;
  /** Metres that its foot is below the ground; a little where it isn't told. */
  sunk?: number;
  /** A turn that all of them share, so that all lean the same way. */
  toward?: number;
}

/** How the uprights of a land look. */
export interface UprightLook {
  /** The name that the material is known by. */
  name: string;
  tones: { readonly [name: string]: Tone };
}

/** One thing in its place, world metres. */
export interface Placed extends GroundPoint {
  r: number;
  s: number;
  form: Upright;
  /** Metres by which water carries it. */
  up?: number;
}

/**
 * Metres that the camera sees beside the hero and north of him, and how much farther things are drawn: for the next step,
 * and for shadows, which fall to the west. South of him it sees nothing behind itself.
 */
const [BESIDE, NORTH] = [12.5, 10];
const [MORE_BESIDE, MORE_NORTH, SOUTH] = [9, 7, 15];
/** Within these all is drawn as finely as it was made. */
const [FINE_SIDEWAYS, FINE_NORTH, FINE_SOUTH] = [14, 13, 9];
/** Metres that the hero walks, or share by which the camera moves away, before it is picked anew. */
const STEP = 4;
const ZOOM_STEP = 0.1;

/** The highest factor that a tone may have. */
const BRIGHTEST = 4;

/** A thing as it is written: its numbers round its foot, painted. */
interface Stamp {
  position: Float32Array;
  normal: Float32Array;
  uv: Float32Array;
  /** Of 255, and not yet as light as its place. */
  color: Float32Array;
  index: Uint16Array;
  /** From this vertex and this number of the index on it lies on the ground, and fades. */
  lying: number;
  /** At its own size: how far it reaches round its foot. */
  wide: number;
  tall: number;
  /** What of it hides somebody, as bytes. */
  bulk: readonly number[];
  lyingIndex: number;
  shade?: Stamp;
}

const isLying = ({ tones }: UprightLook, tone: string): boolean => tones[tone]!.drift === true;

/** Metres that are left of what gives way. Of a tree with needles nothing is: its lowest boughs alone would be splinters. */
const REST = 1;

/** What stands, whatever it is made of from afar. */
const shapesOf = (look: UprightLook, { pieces }: Upright): (readonly [BufferGeometry])[] =>
  pieces.filter(([, tone]) => !isLying(look, tone)).map(([shape]) => [shape]);

/** Light and cold or mossy where it looks up, dark at its foot. */
function stampOf(look: UprightLook, form: Upright, pieces: Pieces): Stamp {
  const { lean = 0, needles } = form;
  const ordered = [...pieces].sort((a, b) => Number(isLying(look, a[1])) - Number(isLying(look, b[1])));
  const count = (of: Pieces): number => of.reduce((sum, [shape]) => sum + shape.getAttribute("position").count, 0);
  const corners = (of: Pieces): number =>
    of.reduce((sum, [{ index, attributes }]) => sum + (index ?? attributes["position"]!).count, 0);
  const standing = ordered.filter(([, tone]) => !isLying(look, tone));
  const n = count(ordered);
  const stamp: Stamp = {
    position: new Float32Array(3 * n),
    normal: new Float32Array(3 * n),
    uv: new Float32Array(2 * n),
    color: new Float32Array(4 * n),
    index: new Uint16Array(corners(ordered)),
    lying: count(standing),
    wide: 0.2,
    tall: 0.1,
    bulk: bulkBytes(form.bulk ?? bulkOf(shapesOf(look, form), needles ? 0 : REST)),
    lyingIndex: corners(standing),
  };
  const [sin, cos] = [Math.sin(lean), Math.cos(lean)];
  let [at, corner] = [0, 0];
  for (const [shape, name] of ordered) {
    const { side, top, snowed, drift, bend } = look.tones[name]!;
    const [steep, flat] = bend ?? (snowed ? [0.2, 0.4] : [0.25, 0.6]);
    const { position, normal, uv, color } = shape.attributes;
    const first = at;
    for (let i = 0; i < position!.count; i++, at++) {
      for (let k = 0; k < 3; k++) {
        stamp.position[3 * at + k] = position!.getComponent(i, k);
        stamp.normal[3 * at + k] = normal!.getComponent(i, k);
      }
      if (!drift) {
        const [x, y, z] = [position!.getX(i), position!.getY(i), position!.getZ(i)];
        if (y > -0.1 && y < 0.4) stamp.wide = Math.max(stamp.wide, Math.hypot(x, z));
        stamp.tall = Math.max(stamp.tall, y);
      }
      const up = smoothstep(steep, flat, sin * normal!.getX(i) + cos * normal!.getY(i));
      const light = drift ? 1 : lerp(0.62, 1, smoothstep(-0.1, 1.1, position!.getY(i)));
      for (let k = 0; k < 3; k++) {
        const own = color ? color.getComponent(i, k) : 1;
        stamp.color[4 * at + k] = (255 / BRIGHTEST) * own * light * lerp(side[k]!, top[k]!, up);
      }
      stamp.color[4 * at + 3] = color && color.itemSize > 3 ? 255 * color.getW(i) : 255;
      // Read from so far away, the picture is its mean colour.
      const grain = snowed && up > 0.5 ? 900 : 1;
      if (uv) for (let k = 0; k < 2; k++) stamp.uv[2 * at + k] = grain * uv.getComponent(i, k);
    }
    const { index } = shape;
    const length = (index ?? position!).count;
    for (let i = 0; i < length; i++) stamp.index[corner++] = first + (index ? index.getX(i) : i);
  }
  return stamp;
}

/** The ground where something stands on it, where a land has no tone of its own for that. */
const SHADE: Tone = { side: [0.14, 0.17, 0.25], top: [0.14, 0.17, 0.25], drift: true };

/** The shade in which the ground round a thing's foot lies, as one sees it from near by. What has a bank has that in it. */
function shadeOf(look: UprightLook, form: Upright): Stamp | undefined {
  if (form.afloat || form.pieces.some(([{ name }]) => name === "skirt")) return;
  const discs = form.pieces.flatMap(([shape, tone]) => (isLying(look, tone) ? [] : shadedBy(shape)));
  const tones = { "contact shade": SHADE, ...look.tones };
  return discs.length ? stampOf({ ...look, tones }, form, [[contactShade(discs), "contact shade"]]) : undefined;
}

const share = (value: number): number => value - Math.floor(value);

/** The mesh's numbers, with room for so many. */
function roomFor(vertices: number, corners: number): BufferGeometry {
  const shape = new BufferGeometry();
  const add = (name: string, array: TypedArray, size: number, normalized = false): void => {
    shape.setAttribute(name, new BufferAttribute(array, size, normalized).setUsage(DynamicDrawUsage));
  };
  add("position", new Float32Array(3 * vertices), 3);
  add("normal", new Int8Array(4 * vertices), 4, true);
  add("uv", new Float32Array(2 * vertices), 2);
  add("color", new Uint8Array(4 * vertices), 4, true);
  add("foot", new Float32Array(4 * vertices), 4);
  add("bulk", new Uint8Array(4 * vertices), 4, true);
  add("above", new Float32Array(2 * vertices), 2);
  return shape.setIndex(new BufferAttribute(new Uint32Array(corners), 1).setUsage(DynamicDrawUsage));
}

/** What lies on the ground lies over what was written before it, or the rim of one would cut the other: so many layers. */
const [LAYERS, LAYER] = [8, 0.006];

const _matrix = new Matrix4();

/**
 * Writes things one behind the other. Their shade comes first, since their feet melt into it. What else lies on the ground
 * comes last: it fades over what stands there already.
 */
class Writer {
  shape = roomFor(1, 1);
  private vertices = 0;
  private corners = 0;
  private lain = 0;
  private readonly drawn: Site["drawn"];
  private readonly waterAt: (x: number, z: number) => number;

  constructor(drawn: Site["drawn"], waterAt: (x: number, z: number) => number) {
    this.drawn = drawn;
    this.waterAt = waterAt;
  }

  begin(vertices: number, corners: number): void {
    if (vertices > this.shape.getAttribute("position").count || corners > this.shape.index!.count) {
      this.shape.dispose();
      this.shape = roomFor(Math.ceil(1.6 * vertices), Math.ceil(1.6 * corners));
    }
    this.vertices = this.corners = this.lain = 0;
  }

  /** The part of a thing that stands, or the one that lies. */
  put(one: Placed, stamp: Stamp, lies: boolean): void {
    const from = lies ? stamp.lying : 0;
    const to = lies ? stamp.position.length / 3 : stamp.lying;
    if (from === to) return;
    const { x, z, r, s, form, up } = one;
    const ground = this.drawn(x, z);
    let y = lies ? ground : ground - (form.sunk ?? 0.12) + (up ?? 0);
    const water = this.waterAt(x, z);
    // The mud under water gives way below what is heavy, but what is low looks out of it.
    if (!lies && up === undefined && form.sunk !== 0 && !form.built && water > -Infinity)
      y = Math.max(y - Math.min(0.45, 0.12 * s * stamp.tall), water + 0.25 - 0.9 * s * stamp.tall);
    const tilt = lies ? 0 : (form.lean ?? 0) * (0.75 + 0.5 * share(0.37 * x + 0.71 * z));
    const layer = lies ? LAYER * (this.lain++ % LAYERS) : 0;
    const shade = lies ? 1 : 0.82 + 0.3 * share(0.61 * x + 0.83 * z) ** 2;
    const high = lies ? s : s * (0.9 + 0.2 * share(0.47 * x + 0.29 * z));
    placement(_matrix, x, y, z, form.toward ?? r, s, high, s, 0, tilt);
    const [a, b, c, , d, e, f, , g, h, i] = _matrix.elements as unknown as Float32Array;
    const { attributes } = this.shape;
    const [position, normal] = [attributes["position"]!.array, attributes["normal"]!.array];
    const [uv, color, foot] = [attributes["uv"]!.array, attributes["color"]!.array, attributes["foot"]!.array];
    const [bulk, above] = [attributes["bulk"]!.array, attributes["above"]!.array];
    const [broad, tall, rest, middle] = stamp.bulk as readonly [number, number, number, number];
    // Tens of thousands of corners pass here: plain numbers alone.
    const { position: points, normal: facing, uv: picture, color: paint } = stamp;
    const goes = rest === 0 && stamp.lying === 0;
    const turned = 127 / Math.max(s, high);
    const east = form.bulk?.east ?? 0;
    const [footX, footZ] = [a! * east + x, c! * east + z];
    // So high a thing is bent along the slope on which it stands: its roots follow the ground, its top hardly does.
    const bent = 1 + s * stamp.wide;
    // What is low melts into the ground within less of its height, or nothing would be left of it.
    const melts = Math.max(1, 0.7 / (s * stamp.tall));
    let v = this.vertices;
    for (let k = from; k < to; k++, v++) {
      const px = points[3 * k]!;
      const py = points[3 * k + 1]!;
      const pz = points[3 * k + 2]!;
      const wx = a! * px + d! * py + g! * pz + x;
      const wz = c! * px + f! * py + i! * pz + z;
      position[3 * v] = wx;
      let wy = lies ? this.drawn(wx, wz) : b! * px + e! * py + h! * pz + y;
      above[2 * v] = 9;
      above[2 * v + 1] = 0;
      if (!lies && !form.afloat) {
        // Beside a cliff it stays whole.
        const most = Math.abs(wx - x) + Math.abs(wz - z);
        const rise = Math.max(-most, Math.min(most, this.drawn(wx, wz) - ground));
        wy += rise * Math.min(1, Math.max(0, 1 - (wy - y) / bent));
        const level = this.waterAt(wx, wz);
        const wet = level > -Infinity;
        above[2 * v] = wet ? wy - level : melts * (wy - ground - rise);
        above[2 * v + 1] = wet ? 1 : 0;
      }
      position[3 * v + 1] = lies ? wy + s * py + layer : wy;
      position[3 * v + 2] = wz;
      const nx = turned * facing[3 * k]!;
      const ny = turned * facing[3 * k + 1]!;
      const nz = turned * facing[3 * k + 2]!;
      normal[4 * v] = a! * nx + d! * ny + g! * nz;
      normal[4 * v + 1] = b! * nx + e! * ny + h! * nz;
      normal[4 * v + 2] = c! * nx + f! * ny + i! * nz;
      uv[2 * v] = picture[2 * k]!;
      uv[2 * v + 1] = picture[2 * k + 1]!;
      color[4 * v] = Math.min(255, shade * paint[4 * k]!);
      color[4 * v + 1] = Math.min(255, shade * paint[4 * k + 1]!);
      color[4 * v + 2] = Math.min(255, shade * paint[4 * k + 2]!);
      // On a wall nothing stays lying.
      const steep = lies ? Math.abs(wy - y) / (0.4 + Math.hypot(wx - x, wz - z)) : 0;
      color[4 * v + 3] = paint[4 * k + 3]! * Math.min(1, Math.max(0, 1.9 - 3 * steep));
      // Still water lies as close over the ground, and must not be cut out.
      if (lies && this.waterAt(wx, wz) > -Infinity) {
        position[3 * v + 1] = wy - 0.2;
        color[4 * v + 3] = 0;
      }
      foot[4 * v] = footX;
      foot[4 * v + 1] = y;
      foot[4 * v + 2] = footZ;
      foot[4 * v + 3] = s;
      // What lies on the ground stays there; but the shade goes with what gives way as a whole.
      bulk[4 * v] = broad;
      bulk[4 * v + 1] = lies && !goes ? 0 : tall;
      bulk[4 * v + 2] = rest;
      bulk[4 * v + 3] = middle;
    }
    const index = this.shape.index!.array;
    const end = lies ? stamp.index.length : stamp.lyingIndex;
    const base = this.vertices - from;
    for (let k = lies ? stamp.lyingIndex : 0; k < end; k++) index[this.corners++] = base + stamp.index[k]!;
    this.vertices = v;
  }

  end(): void {
    this.shape.setDrawRange(0, this.corners);
    const send = (buffer: BufferAttribute, count: number): void => {
      buffer.clearUpdateRanges();
      buffer.addUpdateRange(0, count);
      buffer.needsUpdate = true;
    };
    for (const buffer of Object.values(this.shape.attributes) as BufferAttribute[])
      send(buffer, buffer.itemSize * this.vertices);
    send(this.shape.index!, this.corners);
  }
}

type Ground = Pick<Site, "world" | "M" | "drawn" | "quality"> & { grp: Object3D; frame: { cx: number; cz: number } };

/** From a thing's own metres to the world's. */
export function* spread(discs: readonly Disc[], { x, z, r, s, form }: Placed): Iterable<Circle> {
  const [c, d] = [s * Math.cos(form.toward ?? r), s * Math.sin(form.toward ?? r)];
  for (const [u, v, far] of discs) yield { x: x + c * u + d * v, z: z + c * v - d * u, r: s * far };
}

/** The ground that they stand on. */
function* covering({ tones }: UprightLook, placed: readonly Placed[]): Iterable<Circle> {
  const feet = new Map<Upright, readonly Disc[]>();
  for (const one of placed) {
    const { pieces, solid = [], clear } = one.form;
    let discs = feet.get(one.form);
    if (!discs) {
      discs = [
        ...solid,
        ...(clear ? [[0, 0, clear] as const] : []),
        ...pieces.flatMap(([shape, tone]) => (tones[tone]!.drift ? [] : footprint(shape))),
      ];
      feet.set(one.form, discs);
    }
    yield* spread(discs, one);
  }
}

/** Stops walkers where things stand. */
export function standInTheWay(grid: CollisionGrid, placed: readonly Placed[]): void {
  for (const one of placed) {
    const { reach, solid = reach ? ([[0, 0, reach]] as const) : [] } = one.form;
    for (const { x, z, r } of spread(solid, one)) grid.add(x, z, r, "rock");
  }
}

/** Draws them wherever the hero is, and nothing grows through them. Their obstacles are the caller's. */
export function drawNear(site: Ground, look: UprightLook, placed: readonly Placed[]): void {
  if (!placed.length) return;
  site.world.grid.cover(look.name, covering(look, placed));
  standOnStones(site.world, placed);
  const { world, grp, M, frame, drawn, quality } = site;
  const stamps = new Map<Upright, readonly [fine: Stamp, far: Stamp]>();
  for (const { form } of placed) {
    if (stamps.has(form)) continue;
    const far = stampOf(look, form, form.far ?? form.pieces);
    const fine = quality === "baixo" ? far : { ...stampOf(look, form, form.pieces), shade: shadeOf(look, form) };
    stamps.set(form, [fine, far]);
  }
  const { drawnLand } = world;
  const writer = new Writer(drawn, (x, z) => drawnLand?.waterAt?.(x, z) ?? -Infinity);
  let mesh = shadowOfKind(
    new Mesh(writer.shape, uprightMaterial(M["stone outdoors"] as MeshStandardMaterial, look.name)),
  );
  mesh.name = look.name;
  mesh.castShadow = mesh.receiveShadow = true;
  // What is drawn changes; and its feet are dark already.
  mesh.frustumCulled = mesh.matrixAutoUpdate = false;
  // Before all else that one can see through: water, smoke and light lie over it.
  mesh.renderOrder = -2;
  Object.assign(flagsOf(mesh), { moves: true, noAO: true });
  grp.add(mesh);

  const near: Placed[] = [];
  const nearStamps: Stamp[] = [];
  let [lastX, lastZ, lastAway] = [Number.NaN, Number.NaN, 1];
  world.ticks?.push(() => {
    const { game } = world;
    const x = game ? game.pos.x : frame.cx;
    const z = game ? game.pos.z : frame.cz;
    const away = Math.max(1, (game?.zoom ?? 1) * (game?.camReach ?? 1));
    if (Math.abs(x - lastX) < STEP && Math.abs(z - lastZ) < STEP && Math.abs(away - lastAway) < ZOOM_STEP) return;
    lastX = x;
    lastZ = z;
    lastAway = away;
    const beside = BESIDE * (away + ZOOM_STEP) + MORE_BESIDE;
    const north = NORTH * (away + ZOOM_STEP) + MORE_NORTH;
    let [count, vertices, corners] = [0, 0, 0];
    for (const one of placed) {
      const [dx, dz] = [Math.abs(one.x - x), one.z - z];
      if (dx > beside || dz < -north || dz > SOUTH * away) continue;
      const fine = dx < FINE_SIDEWAYS && dz > -FINE_NORTH && dz < FINE_SOUTH;
      const stamp = stamps.get(one.form)![fine ? 0 : 1];
      near[count] = one;
      nearStamps[count++] = stamp;
      for (let part: Stamp | undefined = stamp; part; part = part.shade) {
        vertices += part.position.length / 3;
        corners += part.index.length;
      }
    }
    writer.begin(vertices, corners);
    for (let i = 0; i < count; i++) {
      const { shade } = nearStamps[i]!;
      if (shade) writer.put(near[i]!, shade, true);
    }
    for (let i = 0; i < count; i++) writer.put(near[i]!, nearStamps[i]!, false);
    for (let i = 0; i < count; i++) writer.put(near[i]!, nearStamps[i]!, true);
    writer.end();
    // A mesh that was drawn before is trusted for some frames: they would show what stood round the hero's last place.
    const next = mesh.clone();
    next.customDepthMaterial = mesh.customDepthMaterial!;
    next.geometry = writer.shape;
    next.matrixWorld.copy(mesh.matrixWorld);
    // The valley's is there in every land.
    next.visible = count > 0;
    mesh.parent?.add(next);
    mesh.removeFromParent();
    mesh = next;
  });
}

/** Each corner brings its colour, and fades where it lies on the ground; what stands before the hero is cut off. */
function uprightMaterial(stone: MeshStandardMaterial, name: string): MeshStandardMaterial {
  const own = stone.clone();
  own.name = name;
  own.vertexColors = true;
  own.transparent = true;
  own.color.setScalar(1.65 * BRIGHTEST);
  own.forceSinglePass = true;
  return cutTrunk(rooted(glowing(own)), name);
}

/**
 * What stands in the ground is dark with earth there, and melts into it. What stands in still water is wet above its line,
 * and one sees it go down until it is lost in the dark.
 */
const rooted = (material: MeshStandardMaterial): MeshStandardMaterial =>
  addPatch(material, {
    kind: "rooted",
    key: "rooted",
    apply(shader) {
      const { vertexShader, fragmentShader } = shader;
      shader.vertexShader = afterStep(
        afterStep(vertexShader, "common", "attribute vec2 above;\nvarying vec2 vAbove;"),
        "begin_vertex",
        "vAbove = above;",
      );
      shader.fragmentShader = afterStep(
        afterStep(fragmentShader, "common", "varying vec2 vAbove;"),
        "color_fragment",
        /* glsl */ `
float rooted = vAbove.x + 0.2 * ( sampledDiffuseColor.g - 0.35 );
float dry = 0.55 + 0.45 * smoothstep( 0.0, 0.34, rooted );
float under = smoothstep( 0.005, - 0.01, vAbove.x );
float soaked = mix( 0.42 + 0.58 * smoothstep( 0.06, 0.24, rooted ), 0.2, under );
diffuseColor.rgb *= mix( dry, soaked, vAbove.y );
diffuseColor.rgb += 0.045 * vAbove.y * smoothstep( 0.02, 0.008, abs( vAbove.x ) ) * smoothstep( 0.2, 0.5, sampledDiffuseColor.g );
diffuseColor.a *= mix( smoothstep( 0.0, 0.15, rooted ), smoothstep( - 0.4, 0.0, vAbove.x ) * ( 1.0 - 0.4 * under ), vAbove.y );`,
      );
    },
  });

/** The glass of a window: dark by day, and lit by night. No other tone is blue alone. */
export const PANE: Tone = { side: [0, 0, 3.6], top: [0, 0, 3.6] };

/** What is painted as red as embers gives its own light: the stone's dark grain is the crust on it. */
const glowing = (material: MeshStandardMaterial): MeshStandardMaterial =>
  addPatch(material, {
    kind: "embers",
    key: "embers",
    apply(shader) {
      shader.uniforms["uDaylight"] = waterLight.uLight;
      shader.fragmentShader = afterStep(
        afterStep(shader.fragmentShader, "common", "uniform float uDaylight;"),
        "emissivemap_fragment",
        /* glsl */ `
float embers = smoothstep( 0.42, 0.6, vColor.r - vColor.b );
float melt = smoothstep( 0.16, 0.6, vColor.g );
totalEmissiveRadiance += embers * ( 0.55 * diffuseColor.rgb + melt * vec3( 1.5, 0.85, 0.3 ) * vColor.rgb );
diffuseColor.rgb *= 1.0 - 0.6 * embers * melt;
float pane = step( 0.3, vColor.b - vColor.r - vColor.g );
diffuseColor.rgb = mix( diffuseColor.rgb, vec3( 0.05, 0.06, 0.07 ), pane );
totalEmissiveRadiance += pane * vec3( 1.9, 0.85, 0.2 ) * ( 1.0 - smoothstep( 0.5, 0.9, uDaylight ) );`,
      );
    },
  });
