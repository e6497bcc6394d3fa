import { type BufferAttribute, type BufferGeometry, Color } from "three";
import { valueNoise } from "../../../base/noise";
import { smoothstep } from "../../../base/numbers";
import type { FleshPart, Patch } from "../flesh";
import type { Palette, QuadShape } from "./shapes";

const _grey = new Color();

/** A place on the skin of the standing animal, in metres. */
interface Spot {
  x: number;
  y: number;
  z: number;
  /** How far the skin looks up, -1 to 1. */
  up: number;
  part: FleshPart;
  /** On the trunk: 0 body, 1 neck, 2 head. */
  k: number;
}

interface Paints {
  main: Color;
  second: Color;
  accent: Color;
}

/** Changes the coat's colour at one spot. */
type Markings = (color: Color, at: Spot, paints: Paints, shape: QuadShape) => void;

const STRAW = new Color(0xb08a5a);
const FAWN = new Color(0xb08c62);
const UMBER = new Color(0x6a5848);
const SNOUT = new Color(0x5a4640);
const TALON = new Color(0xc89030);
const GUMS = new Color(0x5a1c1a);

/** Coats that throw back more light than this are toned down. */
const BRIGHT = 0.4;

const step = smoothstep;

/** Dark points: legs, muzzle and the rims that brush against the world. */
const points = (color: Color, at: Spot, dark: Color, shape: QuadShape, high = 0.5): void => {
  if (at.part === "leg") color.lerp(dark, 0.9 * step(high * shape.legH, 0.5 * high * shape.legH, at.y));
};

/** A cow's patches: where they lie, and how large they are. */
const SPOTS = [
  [0.25, 1, -0.55, 0.32],
  [-0.3, 0.85, -0.3, 0.3],
  [0.3, 0.8, 0.15, 0.27],
  [-0.15, 1.15, 0.3, 0.3],
  [-0.3, 0.7, 0.62, 0.2],
  [0.1, 1.1, 0.75, 0.2],
  [0.1, 0.5, -0.65, 0.16],
] as const;

/** A dark line down the spine, which is all that the high camera sees of many a beast. */
const spine = (color: Color, at: Spot, dark: Color, shape: QuadShape, share = 0.7): void => {
  if (at.part === "trunk" && at.k < 1.7)
    color.lerp(dark, share * step(0.5, 0.12, Math.abs(at.x) / shape.bodyR) * step(0.3, 0.75, at.up));
};

const MARKINGS: { readonly [key: string]: Markings | undefined } = {
  wolf(color, at, { second, accent }) {
    // A dark saddle and brow; cheeks, throat, belly and legs are pale.
    if (at.part === "leg") color.lerp(second, 0.75 * step(0.5, 0.25, at.y));
    else {
      color.lerp(accent, 0.85 * step(0.35, 0.9, at.up) * (at.k > 1.6 ? 0.55 : 1));
      color.lerp(second, step(0.05, -0.6, at.up));
      if (at.k > 1.9) color.lerp(second, 0.8 * step(0.78, 0.86, at.z) * step(0.9, 0.2, at.up));
    }
    if (at.part === "tail") color.lerp(accent, step(0.35, 0.22, at.y));
  },
  bear(color, at, { second, accent }, shape) {
    points(color, at, accent, shape, 0.8);
    spine(color, at, accent, shape, 0.6);
    color.lerp(second, 0.7 * step(-0.1, -0.8, at.up));
    // The hump catches the sun; the muzzle is fawn.
    if (at.part === "trunk" && at.k < 0.9)
      color.lerp(STRAW, 0.4 * step(0.15, 0.35, Math.abs(at.x)) * step(0.85, 1.15, at.y));
    if (at.k > 1.9) color.lerp(FAWN, 0.75 * step(1.04, 1.12, at.z));
  },
  horse(color, at, { second, accent }, shape) {
    points(color, at, second, shape);
    spine(color, at, second, shape, 0.5);
    // Dapples on the quarters.
    if (at.part !== "tail") color.multiplyScalar(1 + 0.3 * (valueNoise(at.x * 7 + 30, at.z * 7) - 0.5));
    if (at.k > 1.9) color.lerp(accent, step(1.28, 1.4, at.z));
    color.lerp(accent, 0.35 * step(-0.2, -0.9, at.up));
  },
  nightmare(color, at, { second }) {
    // Fire shows through where the hide is thin.
    if (at.part === "leg") color.lerp(second, 0.75 * step(0.5, 0.1, at.y));
    else color.lerp(second, 0.3 * step(-0.5, -1, at.up) + (at.k > 1.9 ? 0.4 * step(1.38, 1.52, at.z) : 0));
  },
  deer(color, at, { second, accent }, shape) {
    spine(color, at, accent, shape);
    color.lerp(second, step(-0.35, -0.8, at.up) * (at.part === "leg" ? 0.3 : 1));
    if (at.part === "trunk" && at.k < 0.5) color.lerp(second, step(-0.53, -0.6, at.z));
    if (at.k > 1.9) color.lerp(accent, 0.7 * step(0.9, 0.97, at.z));
  },
  boar(color, at, { accent }, shape) {
    spine(color, at, accent, shape);
    color.lerp(UMBER, 0.55 * step(0.7, -0.1, at.up));
    points(color, at, accent, shape, 0.7);
    if (at.k > 1.9) color.lerp(SNOUT, 0.8 * step(0.92, 1, at.z));
  },
  panther(color, at, { accent }) {
    // Rosettes that only the light finds.
    if (valueNoise(at.z * 13 + 5, at.y * 13 + at.x * 4) > 0.62) color.multiplyScalar(0.45);
    else color.lerp(accent, 0.4);
  },
  buffalo(color, at, { second, accent }, shape) {
    points(color, at, accent, shape, 0.9);
    spine(color, at, accent, shape);
    // The shaggy front is darker than the sheared loins.
    color.lerp(second, 0.85 * step(0, 0.35, at.z));
  },
  vaca(color, at, { second, accent }) {
    const near = ([x, y, z, r]: (typeof SPOTS)[number]) =>
      Math.hypot(at.x - x, at.y - y, at.z - z) < r * (0.85 + 0.3 * valueNoise(at.z * 7, at.y * 7));
    if (at.k < 1.6 && SPOTS.some(near)) color.copy(second);
    if (at.k > 1.9) {
      if (Math.abs(at.x) > 0.05 || at.z < 1.05) color.lerp(second, step(1.3, 1.2, at.z));
      color.lerp(accent, step(1.3, 1.35, at.z));
    }
  },
  ovelha(color, at, { second, accent }) {
    if (at.part === "trunk") color.copy(at.k > 1.75 ? accent : second);
    else if (at.part === "leg") color.copy(accent).lerp(second, step(0.3, 0.36, at.y));
    else color.copy(second);
  },
  llama(color, at, { second, accent }, shape) {
    color.lerp(second, 0.8 * step(0.1, -0.6, at.up));
    points(color, at, accent, shape, 0.6);
    if (at.k > 1.9) color.lerp(accent, step(0.64, 0.74, at.z));
  },
  griffin(color, at, { second, accent }) {
    // Feathers of the eagle in front, the lion's coat behind.
    if (at.part === "trunk") {
      color.lerp(accent, 0.8 * step(0.1, 0.45, at.z) * step(1.75, 1.2, at.y));
      color.lerp(second, step(0.85, 1.3, at.k));
      color.lerp(second, 0.6 * step(-0.3, -0.8, at.up));
    } else if (at.part === "leg" && at.z > 0) color.lerp(TALON, step(0.55, 0.42, at.y));
  },
  dragon(color, at, { second, accent }) {
    color.multiplyScalar(0.62);
    const belly = at.part === "leg" ? 0 : step(-0.35, -0.65, at.up);
    color.lerp(accent, 0.9 * step(0.3, 0.95, at.up));
    // Plates across the belly.
    color.lerp(second, belly * (Math.sin(at.z * 26 + at.y * 22) > -0.5 ? 1 : 0.55));
    if (at.part === "leg") color.lerp(accent, 0.6 * step(0.7, 0.1, at.y));
  },
  jacare(color, at, { second, accent }) {
    color.lerp(accent, 0.8 * step(0.2, 0.9, at.up) * (Math.sin(at.z * 11) > 0 ? 1 : 0.3));
    color.lerp(second, step(-0.1, -0.5, at.up));
  },
  sapo(color, at, { second, accent }) {
    if (valueNoise(at.z * 5 + 3, at.x * 5 + at.y * 3) > 0.6) color.lerp(accent, 0.9);
    color.lerp(second, step(0, -0.5, at.up) * (at.part === "leg" ? 0.6 : 1));
  },
};

/** Colours a finished skin as nature does: markings of its kind, darker above and paler below, never quite even. */
export function paintCoat(
  geometry: BufferGeometry,
  patches: readonly Patch[],
  key: string,
  shape: QuadShape,
  palette: Palette,
): void {
  const position = geometry.getAttribute("position");
  const normal = geometry.getAttribute("normal");
  const ink = geometry.getAttribute("color") as BufferAttribute;
  const pbr = geometry.getAttribute("pbr");
  const paints: Paints = { main: new Color(palette[0]), second: new Color(palette[1]), accent: new Color(palette[2]) };
  const color = new Color();
  const at: Spot = { x: 0, y: 0, z: 0, up: 0, part: "trunk", k: 0 };
  const jaw = patches.find(({ part }) => part === "jaw");
  const throat = jaw ? position.getZ(jaw.start) + 0.03 : Number.POSITIVE_INFINITY;
  for (const { part, start, count, k } of patches) {
    at.part = part;
    for (let i = start; i < start + count; i++) {
      // Flames keep their glow.
      if (pbr.getZ(i) > 0) continue;
      at.x = position.getX(i);
      at.y = position.getY(i);
      at.z = position.getZ(i);
      at.up = normal.getY(i);
      at.k = part === "trunk" ? (k[i - start] as number) : part === "jaw" ? 2 : 0;
      color.fromBufferAttribute(ink, i);
      MARKINGS[key]?.(color, at, paints, shape);
      // Long fur is darker toward the ends of its locks.
      if (part === "fur") color.lerp(paints.accent, 0.45 * Math.max(0, 1 - (k[i - start] as number) * 2));
      // The sun and the grading make every brown a red one.
      color.lerp(_grey.setScalar(0.3 * color.r + 0.6 * color.g + 0.1 * color.b), 0.22);
      color.multiplyScalar(1.08 - 0.26 * at.up + 0.16 * (valueNoise(at.x * 9 + 20, at.z * 8 + at.y * 6) - 0.5));
      // In full sun a white coat would be one bright spot without any shape.
      const top = Math.max(color.r, color.g, color.b);
      if (top > BRIGHT) color.multiplyScalar((BRIGHT + 0.45 * (top - BRIGHT)) / top);
      // The roof and the floor of a mouth that opens.
      if (at.k === 2 && at.z > throat && (part === "jaw" ? at.up : -at.up) > 0.8) color.copy(GUMS);
      ink.setXYZ(i, color.r, color.g, color.b);
    }
  }
}
