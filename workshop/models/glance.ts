/*
 * Paints .glb files into one PNG on the processor, with a row for each wished clip and a column
 * for each of `VIEWS`. `glance` opens the files, tints and hides meshes, and poses the scenes;
 * `skinsOf` then freezes the posed corners into plain arrays, which `paint` fills triangle by
 * triangle. The rows reuse the same scenes, so a pose must be frozen before the next is set.
 * Pictures travel apart from the scene and are found again by material name.
 */
import { readFileSync } from "node:fs";
import type { Document, Texture } from "@gltf-transform/core";
import sharp from "sharp";
import {
  type AnimationClip,
  AnimationMixer,
  type Color,
  DoubleSide,
  type Mesh,
  type MeshStandardMaterial,
  type Object3D,
  type SkinnedMesh,
  Vector3,
} from "three";
import type { ClipSet } from "../../client/src/models/rig/clip-ops";
import { baseClips, prepareClips, type RigLib } from "../../client/src/models/rig/library";
import { initBareModels } from "../../client/src/models/testing";
import { makeModelLoader } from "../../client/src/render/assets/model-loader";
import { UsageError } from "../../tools/lib/options";
import { openAllClips } from "../assets/bodies/clips/open";
import { modelIO } from "../assets/compact";

/*
 * A quick look at model files without a browser: a small painter of triangles. Light and colours are near the game's,
 * not the same; whether a body wins is judged in the game's own light.
 */

/** A picture's colours and how much of each dot is there, 0 to 255, four for each dot. */
interface Dots {
  width: number;
  height: number;
  data: Uint8Array;
}

/**
 * A material without one of these pictures has no such key, and `paint` skips that step.
 */
interface Pictures {
  colour?: Dots;
  relief?: Dots;
  glow?: Dots;
  /** Green is roughness, blue is metal. */
  surface?: Dots;
}

interface Opened {
  scene: Object3D;
  clips: AnimationClip[];
  pictures: Map<string, Pictures>;
}

/** Corners in the world and what colours them. */
interface Skin {
  /**
   * Three numbers for each corner, already posed and in world space, so `paint` needs no matrices.
   */
  points: Float32Array;
  normals: Float32Array;
  uv: ArrayLike<number> | null;
  colours: ArrayLike<number> | null;
  /**
   * 3 or 4 numbers for each corner; only the first three are used, but the step through the array
   * must match.
   */
  colourSize: number;
  faces: ArrayLike<number>;
  /** Dots of its picture that are less than half there are left out, as with hair. */
  cut: boolean;
  /** Its triangles are seen from both sides. */
  bothSides: boolean;
  tint: Color;
  glow: number;
  pictures: Pictures;
}

/**
 * The forced alpha channel gives four bytes for each dot, which `sample` relies on when it steps
 * through the data.
 */
async function dotsOf(texture: Texture | null): Promise<Dots | undefined> {
  const image = texture?.getImage();
  if (!image) return undefined;
  const { data, info } = await sharp(image)
    .ensureAlpha()
    .toColourspace("srgb")
    .raw()
    .toBuffer({ resolveWithObject: true });
  return { width: info.width, height: info.height, data };
}

async function picturesOf(document: Document): Promise<Map<string, Pictures>> {
  const known = new Map<string, Pictures>();
  for (const material of document.getRoot().listMaterials()) {
    const [colour, relief, glow, surface] = await Promise.all(
      [
        material.getBaseColorTexture(),
        material.getNormalTexture(),
        material.getEmissiveTexture(),
        material.getMetallicRoughnessTexture(),
      ].map(dotsOf),
    );
    // Keyed by name, so of two materials with the same name the later one's pictures count for
    // both.
    known.set(material.getName(), {
      ...{ ...(colour && { colour }), ...(relief && { relief }) },
      ...{ ...(glow && { glow }), ...(surface && { surface }) },
    });
  }
  return known;
}

/** Opens a file as the game does, but for its pictures, which need a page. */
async function open(path: string): Promise<Opened> {
  const io = await modelIO();
  const document = await io.readBinary(new Uint8Array(readFileSync(path)));
  // The pictures have to be read out before the textures are disposed of just below.
  const pictures = await picturesOf(document);
  for (const texture of document.getRoot().listTextures()) texture.dispose();
  for (const extension of document.getRoot().listExtensionsUsed()) extension.dispose();
  // Copied into an array of its own, so that `bytes.buffer` holds exactly this file and nothing
  // before or after it.
  const bytes = new Uint8Array(await io.writeBinary(document));
  const { scene, animations } = await (await makeModelLoader()).parseAsync(bytes.buffer, "");
  return { scene, clips: animations, pictures };
}

/** The motions of people, as heroes or townspeople play them. */
async function clipsOfPeople(files: readonly Opened[], heroes: boolean): Promise<ClipSet> {
  initBareModels();
  // Without a prototype, a lookup by a name such as "constructor" finds nothing.
  const record = () => Object.create(null);
  const lib: RigLib = {
    parts: record(),
    clips: await openAllClips(),
    clipsRot: record(),
    clipsRotBase: record(),
    animals: record(),
  };
  const base = "base_male_mpfb";
  // The first file with a bone called "pelvis" serves as the body whose clips are asked for below.
  if (heroes) lib.parts[base] = files.find(({ scene }) => scene.getObjectByName("pelvis"))?.scene;
  prepareClips(lib);
  return heroes ? baseClips(lib, base) : lib.clips;
}

/**
 * Scratch vectors shared by `skinsOf` and `paint`. Each use overwrites them, so nothing may keep a
 * reference.
 */
const _point = new Vector3();
const _tip = new Vector3();

function skinsOf({ scene, pictures }: Opened): Skin[] {
  const skins: Skin[] = [];
  scene.updateMatrixWorld(true);
  scene.traverse((object) => {
    const mesh = object as Mesh<Mesh["geometry"], MeshStandardMaterial>;
    if (!mesh.isMesh || !mesh.visible) return;
    const { position, normal, uv, color } = mesh.geometry.attributes;
    const count = position!.count;
    const [points, normals] = [new Float32Array(count * 3), new Float32Array(count * 3)];
    const skinned = (mesh as unknown as SkinnedMesh).isSkinnedMesh ? (mesh as unknown as SkinnedMesh) : null;
    // The bone matrices must follow the pose just set; without this the corners would be those of
    // an earlier one.
    skinned?.skeleton.update();
    for (let i = 0; i < count; i++) {
      _point.fromBufferAttribute(position!, i);
      // A second point 1 cm along the normal goes through the same bones and matrices as the
      // corner. The difference between the two, brought back to length 1, is the posed normal.
      _tip.fromBufferAttribute(normal!, i).multiplyScalar(0.01).add(_point);
      for (const at of [_point, _tip]) {
        skinned?.applyBoneTransform(i, at);
        at.applyMatrix4(mesh.matrixWorld);
      }
      _point.toArray(points, i * 3);
      _tip
        .sub(_point)
        .normalize()
        .toArray(normals, i * 3);
    }
    const { name, color: tint, emissive, alphaTest, side } = mesh.material;
    skins.push({
      ...{ points, normals, uv: uv?.array ?? null, tint, glow: Math.max(emissive.r, emissive.g, emissive.b) },
      ...{ colours: color?.array ?? null, colourSize: color?.itemSize ?? 3 },
      faces: mesh.geometry.index?.array ?? Uint32Array.from({ length: count }, (_, i) => i),
      ...{ pictures: pictures.get(name) ?? {}, cut: alphaTest > 0, bothSides: side === DoubleSide },
    });
  });
  return skins;
}

/** Where the eye stands: turned round the body, and raised, in degrees. */
interface View {
  turn: number;
  rise: number;
  width: number;
  height: number;
  /** Dots for a metre; without it the body fills the picture. */
  scale?: number;
  /** A close look at the top of the body, this share of its height. */
  top?: number;
}

/** The eye of the game stands 10 m above and 8 m behind: 79 dots for a metre on a desktop, 40 on a phone. */
const VIEWS: readonly View[] = [
  { turn: 25, rise: 4, width: 360, height: 480 },
  { turn: 20, rise: 4, width: 360, height: 480, top: 0.24 },
  { turn: 90, rise: 4, width: 360, height: 480 },
  { turn: 200, rise: 20, width: 360, height: 480 },
  { turn: 20, rise: 51, width: 300, height: 480, scale: 158 },
  { turn: 200, rise: 51, width: 160, height: 480, scale: 40 },
];
/**
 * Values from 0 to 255 as shown on the screen, not linear light; the averaging at the end of
 * `paint` relies on that.
 */
const GROUND = [88, 92, 66];
/** Each dot is the mean of so many in a square. */
const FINE = 2;

const clamped = (value: number): number => Math.min(1, Math.max(0, value));

/** What metal mirrors from a direction: brown ground, pale haze, blue sky and a warm sun, softer the rougher it is. */
function mirrored(direction: Vector3, rough: number, into: Vector3): Vector3 {
  const { y } = direction;
  // The blur of the horizon grows with roughness. At roughness 0 the change from ground to haze
  // lies between y = -0.1 and 0.1, at roughness 1 between -1.1 and 1.1.
  const soft = 0.1 + rough;
  into.set(0.32, 0.28, 0.24).lerp(_haze, clamped((y + soft) / (2 * soft)));
  into.lerp(_sky, clamped((y - 0.05) / (0.65 + rough)) * 0.9);
  // The exponent sets the size of the sun's spot: 150 for roughness 0, a sharp point, and about
  // 2.9 for roughness 1, a wide sheen.
  const sun = Math.max(0, direction.dot(_light)) ** (3 / (rough * rough + 0.02));
  return into.addScaledVector(_sun, sun * (1.4 - rough));
}

const _haze = new Vector3(0.85, 0.82, 0.76);
const _sky = new Vector3(0.45, 0.6, 0.8);
const _sun = new Vector3(2.4, 2.1, 1.7);
/**
 * Of length 1, so that its dot product with a normal is the cosine of the angle between them.
 */
const _light = new Vector3(-0.45, 0.75, 0.5).normalize();
const _rim = new Vector3(0.8, 0.2, -0.5).normalize();

/** What a picture shows at a place, 0 to 1: a mixture of the four dots round it, as the graphics card does it. */
function sample({ width, height, data }: Dots, u: number, v: number, into: number[]): number[] {
  // Colours sit at the centres of dots, hence the half. With a width of 4, u = 0 gives x = -0.5:
  // left is -1, which wraps to dot 3, and it is mixed half and half with dot 0.
  const [x, y] = [(u - Math.floor(u)) * width - 0.5, (v - Math.floor(v)) * height - 0.5];
  const [left, top] = [Math.floor(x), Math.floor(y)];
  const [across, down] = [x - left, y - top];
  const row = (j: number): number => ((j + height) % height) * width;
  const [here, next] = [(left + width) % width, (left + 1) % width];
  const [a, b, c, d] = [row(top) + here, row(top) + next, row(top + 1) + here, row(top + 1) + next];
  for (let k = 0; k < 4; k++) {
    const upper = data[a * 4 + k]! * (1 - across) + data[b * 4 + k]! * across;
    const lower = data[c * 4 + k]! * (1 - across) + data[d * 4 + k]! * across;
    into[k] = (upper * (1 - down) + lower * down) / 255;
  }
  return into;
}

/** Paints some bodies as one picture, from one side. */
function paint(skins: readonly Skin[], view: View): Buffer {
  const [width, height] = [view.width * FINE, view.height * FINE];
  const [turn, rise] = [(view.turn * Math.PI) / 180, (view.rise * Math.PI) / 180];
  // `out` points from the body to the eye, and `right` and `up` span the picture. The projection
  // is parallel: distance changes what hides what, but not size.
  const out = new Vector3(Math.sin(turn) * Math.cos(rise), Math.sin(rise), Math.cos(turn) * Math.cos(rise));
  const right = new Vector3(Math.cos(turn), 0, -Math.sin(turn));
  const up = new Vector3().crossVectors(out, right);
  const low = [Infinity, Infinity];
  const high = [-Infinity, -Infinity];
  for (const { points } of skins)
    for (let i = 0; i < points.length; i += 3) {
      _point.fromArray(points, i);
      for (const [axis, way] of [right, up].entries()) {
        low[axis] = Math.min(low[axis]!, _point.dot(way));
        high[axis] = Math.max(high[axis]!, _point.dot(way));
      }
    }
  const tall = high[1]! - low[1]!;
  const close = view.top ? tall * view.top : 0;
  // Dots for a metre, in the finer grid. A fixed scale wins, then a close look that fills the
  // height, and otherwise the body is fitted with a margin of 6 percent. A scale of 40 becomes 80
  // here.
  const scale =
    (view.scale ?? 0) * FINE || (close ? height / close : 0.94 * Math.min(width / (high[0]! - low[0]!), height / tall));
  const middle = [(low[0]! + high[0]!) / 2, close ? high[1]! - close / 2 : (low[1]! + high[1]!) / 2];
  // -1 marks a dot that no triangle has covered. The fill light is at least 0.08, so a painted dot
  // does not fall below 0 and cannot be mistaken for one.
  const dots = new Float32Array(width * height * 3).fill(-1);
  // Larger means nearer to the eye, so the search starts at minus infinity.
  const depth = new Float32Array(width * height).fill(-Infinity);
  const [x, y, z, dot, texel, light] = [[0, 0, 0], [0, 0, 0], [0, 0, 0], [0, 0, 0], [0, 0, 0], new Vector3()];
  const mirror = new Vector3();
  const [normal, along, across, edge1, edge2, back] = Array.from({ length: 6 }, () => new Vector3()) as [
    Vector3,
    Vector3,
    Vector3,
    Vector3,
    Vector3,
    Vector3,
  ];
  for (const skin of skins) {
    const { points, normals, faces, uv, colours, colourSize, tint, pictures, glow } = skin;
    for (let f = 0; f < faces.length; f += 3) {
      const corner = [faces[f]!, faces[f + 1]!, faces[f + 2]!];
      for (let c = 0; c < 3; c++) {
        _point.fromArray(points, corner[c]! * 3);
        x[c] = (_point.dot(right) - middle[0]!) * scale + width / 2;
        // Rows of a picture count downwards, so height is turned over here. That also turns the
        // winding: triangles facing the eye get a negative area.
        y[c] = height / 2 - (_point.dot(up) - middle[1]!) * scale;
        z[c] = _point.dot(out);
      }
      const area = (x[1]! - x[0]!) * (y[2]! - y[0]!) - (x[2]! - x[0]!) * (y[1]! - y[0]!);
      // Drops triangles seen from behind, unless both sides show, and those seen edge-on, whose
      // area of nearly 0 would spoil the divisions below.
      if (skin.bothSides ? Math.abs(area) < 1e-9 : area >= -1e-9) continue;
      if (pictures.relief && uv) {
        const [a, b, c] = corner as [number, number, number];
        edge1.fromArray(points, b * 3).sub(_point.fromArray(points, a * 3));
        edge2.fromArray(points, c * 3).sub(_point);
        // The differences in v are taken the other way round from those in u, because v runs down
        // the picture while green in the relief points up.
        const [u1, v1] = [uv[b * 2]! - uv[a * 2]!, uv[a * 2 + 1]! - uv[b * 2 + 1]!];
        const [u2, v2] = [uv[c * 2]! - uv[a * 2]!, uv[a * 2 + 1]! - uv[c * 2 + 1]!];
        // Only the sign of the determinant matters, as both directions are normalized; it puts
        // mirrored halves right. If the triangle has no extent in the picture it is 0, both
        // directions vanish and the relief leaves the normal as it was.
        const sign = Math.sign(u1 * v2 - u2 * v1);
        along
          .copy(edge1)
          .multiplyScalar(v2 * sign)
          .addScaledVector(edge2, -v1 * sign)
          .normalize();
        across
          .copy(edge2)
          .multiplyScalar(u1 * sign)
          .addScaledVector(edge1, -u2 * sign)
          .normalize();
      }
      const left = Math.max(0, Math.ceil(Math.min(...x)));
      const last = Math.min(width - 1, Math.floor(Math.max(...x)));
      const bottom = Math.min(height - 1, Math.floor(Math.max(...y)));
      for (let j = Math.max(0, Math.ceil(Math.min(...y))); j <= bottom; j++) {
        for (let i = left; i <= last; i++) {
          // The weights of the second and third corner; the first gets the rest. For corners
          // (0,0), (4,0), (0,4) the area is 16, and the dot (1,1) gets b = 0.25, c = 0.25 and a =
          // 0.5. Dividing by the signed area makes them positive inside for either winding.
          const b = ((i - x[0]!) * (y[2]! - y[0]!) - (x[2]! - x[0]!) * (j - y[0]!)) / area;
          const c = ((x[1]! - x[0]!) * (j - y[0]!) - (i - x[0]!) * (y[1]! - y[0]!)) / area;
          const a = 1 - b - c;
          // The small tolerance keeps neighbouring triangles from leaving gaps along their shared
          // edge.
          if (a < -1e-5 || b < -1e-5 || c < -1e-5) continue;
          const far = a * z[0]! + b * z[1]! + c * z[2]!;
          const at = j * width + i;
          // Skipped before any colour is worked out, and on a tie the triangle painted first
          // stays.
          if (far <= depth[at]!) continue;
          const mix = (list: ArrayLike<number>, size: number, k: number): number =>
            a * list[corner[0]! * size + k]! + b * list[corner[1]! * size + k]! + c * list[corner[2]! * size + k]!;
          normal.set(mix(normals, 3, 0), mix(normals, 3, 1), mix(normals, 3, 2)).normalize();
          // Only two-sided skins get here with a positive area; their back is lit with the normal
          // turned towards the eye.
          if (area > 0) normal.negate();
          const u = uv ? mix(uv, 2, 0) : 0;
          const v = uv ? mix(uv, 2, 1) : 0;
          // Must come before the depth is written, or the holes in hair would hide what lies
          // behind them.
          if (skin.cut && pictures.colour && sample(pictures.colour, u, v, texel)[3]! < 0.5) continue;
          depth[at] = far;
          dot[0] = tint.r;
          dot[1] = tint.g;
          dot[2] = tint.b;
          if (colours) for (let k = 0; k < 3; k++) dot[k]! *= mix(colours, colourSize, k);
          if (pictures.colour) {
            sample(pictures.colour, u, v, texel);
            // The power brings screen values to linear light, where tint, vertex colour and lamps
            // may be multiplied; `1 / 2.2` at the end undoes it.
            for (let k = 0; k < 3; k++) dot[k]! *= texel[k]! ** 2.2;
          }
          if (pictures.relief) {
            sample(pictures.relief, u, v, texel);
            // Stretches 0 to 1 into -1 to 1, so a middle value of 0.5 means no tilt.
            const [r = 0, g = 0, n = 0] = texel.map((value) => value * 2 - 1);
            normal.multiplyScalar(n).addScaledVector(along, r).addScaledVector(across, g).normalize();
          }
          const sun = Math.max(0, normal.dot(_light)) * 1.7;
          const edge = Math.max(0, normal.dot(_rim)) * 0.25;
          // Sun and rim light are added to a fill that depends on the way up: 0.52 for a normal
          // pointing at the sky, 0.08 for one pointing at the ground.
          light.set(sun + edge, sun * 0.95 + edge, sun * 0.86 + edge * 1.3).addScalar(0.3 + 0.22 * normal.y);
          if (pictures.surface) {
            const [, rough = 0, metal = 0] = sample(pictures.surface, u, v, texel);
            // The direction to the eye reflected at the normal: twice its share along the normal,
            // less itself.
            back
              .copy(normal)
              .multiplyScalar(2 * normal.dot(out))
              .sub(out);
            light.lerp(mirrored(back, rough, mirror), metal);
          }
          // The last use of `texel` for this dot, as the loop below reads the glow from it. A
          // material without a glow picture adds none.
          if (pictures.glow) sample(pictures.glow, u, v, texel);
          for (let k = 0; k < 3; k++) {
            const own = pictures.glow ? texel[k]! ** 2.2 : 0;
            dots[at * 3 + k] = dot[k]! * light.getComponent(k) + own * glow;
          }
        }
      }
    }
  }
  const picture = Buffer.alloc(view.width * view.height * 3);
  for (let j = 0; j < view.height; j++)
    for (let i = 0; i < view.width; i++)
      for (let k = 0; k < 3; k++) {
        let sum = 0;
        for (let n = 0; n < FINE * FINE; n++) {
          // Visits the 2 by 2 square behind one final dot: n = 0 to 3 gives the offsets (0,0),
          // (0,1), (1,0) and (1,1) in rows and columns.
          const at = ((j * FINE + Math.floor(n / FINE)) * width + i * FINE + (n % FINE)) * 3 + k;
          // Uncovered dots count as ground, which smooths outlines. Two white dots and two of
          // ground give (2 * 255 + 2 * 88) / 4 = 171.5 for red, stored as 171.
          sum += dots[at]! < 0 ? GROUND[k]! : 255 * Math.min(1, dots[at]!) ** (1 / 2.2);
        }
        picture[(j * view.width + i) * 3 + k] = sum / (FINE * FINE);
      }
  return picture;
}

/** "Walk_Loop@0.2" is that clip after 0.2 s; without clips the bodies stand as they lie in the file. */
function pose(files: readonly Opened[], people: ClipSet | null, wish: string): void {
  const [name = "", at = "0"] = wish.split("@");
  for (const { scene, clips } of files) {
    // A clip in the file itself goes before the people's clip of the same name.
    const clip = clips.find((one) => one.name === name) ?? people?.[name];
    if (!clip) throw new UsageError(`There is no clip "${name}".`);
    const mixer = new AnimationMixer(scene);
    mixer.clipAction(clip).play();
    mixer.update(Number(at));
  }
}

/**
 * All files together on one spot, as a person with hair and armour; each clip is a row. Meshes whose names the
 * pattern `hide` finds are left out, so that one hair style of many is seen.
 */
export async function glance(words: readonly string[], tints: string, hide: string): Promise<Buffer> {
  const paths = words.filter((word) => word.endsWith(".glb"));
  const wishes = words.filter((word) => !word.endsWith(".glb"));
  if (!paths.length) throw new UsageError("Name some .glb files.");
  const files = await Promise.all(paths.map(open));
  // The people's clips are loaded only if a pose is wished and at least one file has no clips of
  // its own.
  const own = files.every(({ clips }) => clips.length);
  const people =
    wishes.length && !own
      ? await clipsOfPeople(
          files,
          paths.some((path) => /_mpfb|manto/.test(path)),
        )
      : null;
  for (const wish of tints ? tints.split(",") : []) {
    // "hair=#402010,skin=#cfa386" tints two names; a name without a colour becomes white.
    const [name = "", colour = "#ffffff"] = wish.split("=");
    for (const { scene } of files)
      scene.traverse((object) => {
        const mesh = object as Mesh<never, MeshStandardMaterial>;
        if (!mesh.isMesh || (mesh.material.name !== name && mesh.name !== name)) return;
        // Cloned so that other meshes with the same material keep their colour. The clone keeps
        // its name, by which `skinsOf` finds the pictures.
        mesh.material = mesh.material.clone();
        mesh.material.color.set(colour);
      });
  }
  const hidden = hide ? new RegExp(hide) : null;
  for (const { scene } of files)
    scene.traverse((object) => {
      // Only meshes are switched off: `skinsOf` looks at a mesh's own `visible`, so hiding a group
      // above it would have no effect.
      if (hidden?.test(object.name) && (object as Mesh).isMesh) object.visible = false;
    });
  const rows: Skin[][] = [];
  // Without wishes a single empty one still gives a row, with the bodies left as the file has
  // them.
  for (const wish of wishes.length ? wishes : [""]) {
    if (wish) pose(files, people, wish);
    rows.push(files.flatMap(skinsOf));
  }
  // Rows are spaced by the height of the first view, so the others may not be taller, or they
  // would run into the next row.
  const tall = VIEWS[0]!.height;
  const wide = VIEWS.reduce((sum, view) => sum + view.width, 0);
  const layers = rows.flatMap((skins, row) => {
    let left = 0;
    return VIEWS.map((view) => {
      const raw = { width: view.width, height: view.height, channels: 3 as const };
      // Advanced first and taken back in the result: the columns start at 0, 360, 720, 1080, 1440
      // and 1740, in a picture 1900 wide.
      left += view.width;
      return { input: paint(skins, view), raw, left: left - view.width, top: row * tall };
    });
  });
  return sharp({ create: { width: wide, height: tall * rows.length, channels: 3, background: "#000" } })
    .composite(layers)
    .png()
    .toBuffer();
}
