import { DataTexture, FloatType, RGBAFormat, ShaderChunk, type Texture, type WebGLRenderer } from "three";
import { replaceOnce } from "../materials/patch";

/**
 * One bone texture for all skinned meshes, and each skeleton knows the row at which its own bones begin. The library keeps a
 * texture for each skeleton: in a fight it uploaded forty of them in every frame, and bound each twice.
 */

/** Bones in a row of the texture; each matrix takes four texels. A skeleton begins on a row of its own. */
const ROW = 8;
const WIDTH = 4 * ROW;
/** Rows for the first bodies. When they do not suffice, there are twice as many. */
const ROWS = 256;
/** Rows that nobody changed are sent along when they lie between others, as long as there are no more than these. */
const GAP = 24;
/** Drawings after which somebody who is no longer seen makes room. */
const FORGOTTEN = 2000;

/** The rows of one skeleton's bones. It stands where the library would keep that skeleton's texture. */
export class BonePlace {
  /** The bone matrices as the GPU reads them. Their owner writes them, and then calls `tellBones`. */
  readonly numbers: Float32Array;
  readonly rows: number;
  /** The first row, or -1. */
  row = -1;
  changed = false;
  /** When it was drawn last. */
  seen = 0;

  constructor(numbers: Float32Array) {
    this.numbers = numbers;
    this.rows = Math.ceil(numbers.length / (16 * ROW));
  }

  /** Called by the skeleton that it belongs to. */
  dispose(): void {
    const at = places.indexOf(this);
    if (at >= 0) places.splice(at, 1);
    this.row = -1;
  }
}

/** Everybody who has a place, from the first row to the last. */
const places: BonePlace[] = [];

const newTexture = (rows: number): DataTexture =>
  new DataTexture(new Float32Array(4 * WIDTH * rows), WIDTH, rows, RGBAFormat, FloatType);

let texture = newTexture(ROWS);
let changed = false;
let now = 0;

/** Finds the first gap that is wide enough. */
function findRoom(place: BonePlace): boolean {
  let row = 0;
  let at = 0;
  while (at < places.length && places[at]!.row - row < place.rows) {
    row = places[at]!.row + places[at]!.rows;
    at++;
  }
  if (row + place.rows > texture.image.height) return false;
  place.row = row;
  places.splice(at, 0, place);
  return true;
}

function settle(place: BonePlace): void {
  if (findRoom(place)) return;
  for (const old of places.filter(({ seen }) => now - seen > FORGOTTEN)) old.dispose();
  while (!findRoom(place)) {
    const { height } = texture.image;
    texture.dispose();
    texture = newTexture(2 * height);
    for (const other of places) other.changed = true;
  }
}

/** Has what was written into a place sent before the next body is drawn. */
export function tellBones(place: BonePlace): void {
  if (place.row < 0) {
    place.seen = now;
    settle(place);
  }
  place.changed = changed = true;
}

interface OnCard {
  __webglTexture?: WebGLTexture;
  __version?: number;
}

/** Uploads rows of the texture, which must be bound. */
function sendRows(gl: WebGL2RenderingContext, from: number, to: number): void {
  const { data } = texture.image as { data: Float32Array };
  gl.texSubImage2D(gl.TEXTURE_2D, 0, 0, from, WIDTH, to - from, gl.RGBA, gl.FLOAT, data, 4 * WIDTH * from);
}

function send(renderer: WebGLRenderer, unit: number): void {
  const data = texture.image.data as Float32Array;
  const { properties, state } = renderer;
  const { __webglTexture: known, __version: version } = properties.get(texture) as OnCard;
  const whole = !known || !texture.version || version !== texture.version;
  const gl = renderer.getContext() as WebGL2RenderingContext;
  if (!whole) {
    state.bindTexture(gl.TEXTURE_2D, known, gl.TEXTURE0 + unit);
    state.activeTexture(gl.TEXTURE0 + unit);
    state.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, false);
    state.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false);
    state.pixelStorei(gl.UNPACK_ALIGNMENT, 4);
  }
  let from = -1;
  let to = -1;
  for (const place of places) {
    if (!place.changed) continue;
    const { row, rows, numbers } = place;
    data.set(numbers, 4 * WIDTH * row);
    place.changed = false;
    if (whole) continue;
    if (from < 0) from = row;
    else if (row - to > GAP) {
      sendRows(gl, from, to);
      from = row;
    }
    to = row + rows;
  }
  if (from >= 0) sendRows(gl, from, to);
  // The library creates the texture, and creates it anew when the graphics context is restored.
  if (whole) texture.needsUpdate = true;
  changed = false;
}

/** A uniform of a program, as the library keeps it. */
interface Uniform {
  readonly addr: WebGLUniformLocation;
  readonly cache: { [at: number]: number };
  setValue(gl: WebGL2RenderingContext, value: unknown, textures: TextureUnits): void;
}
interface TextureUnits {
  setTexture2D(texture: Texture, unit: number): void;
}

function tellNumber(gl: WebGL2RenderingContext, { addr, cache }: Uniform, value: number): void {
  if (cache[0] === value) return;
  cache[0] = value;
  gl.uniform1i(addr, value);
}

/** For each new program: lets it read bones from the shared texture. */
export function readBones(renderer: WebGLRenderer, values: { [name: string]: unknown }): void {
  const { boneTexture: own, boneStart: start } = values as { [name: string]: Uniform | undefined };
  if (!own || !start) return;
  // The others count theirs from the first. Nobody needs all.
  const unit = renderer.capabilities.maxTextures - 1;
  values["boneTexture"] = {
    setValue(gl: WebGL2RenderingContext, bones: BonePlace | Texture, textures: TextureUnits) {
      if (!(bones instanceof BonePlace)) {
        tellNumber(gl, start, 0);
        own.setValue(gl, bones, textures);
        return;
      }
      now = renderer.info.render.frame;
      bones.seen = now;
      if (bones.row < 0) tellBones(bones);
      if (changed) send(renderer, unit);
      tellNumber(gl, own, unit);
      tellNumber(gl, start, ROW * bones.row);
      textures.setTexture2D(texture, unit);
    },
  };
}

const FIRST = "uniform highp sampler2D boneTexture;";

/** For every program that is compiled from now on. */
export function shareBoneTexture(): void {
  const { skinning_pars_vertex: text } = ShaderChunk;
  if (text.includes("boneStart")) return;
  ShaderChunk.skinning_pars_vertex = replaceOnce(
    replaceOnce(text, FIRST, `${FIRST}\n\tuniform int boneStart;`),
    "int j = int( i ) * 4;",
    "int j = ( boneStart + int( i ) ) * 4;",
  );
}
