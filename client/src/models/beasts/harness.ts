import { type BufferGeometry, type Mesh, SkinnedMesh } from "three";
import { clamp01, lerp } from "../../base/numbers";
import type { Shapes } from "../kit/shapes";
import { bodyMaterial } from "../shared";
import { reshape } from "../signals/outline";
import type { Model } from "../types";
import { bakeBeast, type Flesh, type Look, type Put } from "./beast";
import { type Cut, cut, type Patch } from "./flesh";
import type { Outline } from "./quad/outlines";
import type { QuadSculpt } from "./quad/sculpt";
import { QUAD_INDEX } from "./quad/skeleton";

/** What riding animals wear: saddle and bridle, and the barding of war horses. */

/** A slice through a standing animal: its back, its belly, and half its width. */
interface Girth {
  top: number;
  low: number;
  half: number;
}

/** Where the rider sits, metres before the middle of the animal, and how the cloth under him is dyed. */
const SADDLES: { readonly [key: string]: readonly [at: number, cloth: number] | undefined } = {
  horse: [0, 0x8a3026],
  nightmare: [0, 0x3a3440],
  llama: [0, 0x2f6a72],
  buffalo: [-0.12, 0x7a5a24],
  griffin: [0.12, 0x3a4a86],
  ema: [-0.04, 0x8a5a24],
};

const LEATHER: Look = { q: 2, color: 0x5c3820, rough: 0.62 };
const STRAP: Look = { q: 2, color: 0x3e2616, rough: 0.7 };
const IRON: Look = { q: 3, color: 0x949aa2, metal: 0.8, rough: 0.4 };

/** The seat's edge above the back, from the cantle to the pommel: metres behind and before its middle, and up. */
const SEAT = [
  [-0.25, 0.06],
  [-0.23, 0.15],
  [-0.17, 0.12],
  [-0.08, 0.055],
  [0.04, 0.045],
  [0.13, 0.08],
  [0.19, 0.15],
  [0.22, 0.13],
  [0.24, 0.05],
] as const;

/** Puts the saddle on an animal that has a master, and takes it off: another shape of the same body. */
export function showSaddle(model: Model, on: boolean): void {
  model.tacked = on;
  const geometry = model.shapeOf?.(on);
  if (geometry) reshape(model.mesh as Mesh, geometry);
}

export const hasSaddle = (key: string): boolean => !!SADDLES[key];

type Piece = (cuts: readonly Cut[], seg: number, look: Look) => void;

/** The saddle with its cloth and girth, laid over a back of any form. */
export function addSaddle(key: string, girthAt: (z: number) => Girth, piece: Piece): void {
  const saddle = SADDLES[key];
  if (!saddle) return;
  const [middle, dye] = saddle;
  /** A shell over the upper part of the trunk: `down` is how much of its height it covers, `out` how thick it lies. */
  const over = (z: number, down: number, out: number, wide = 1): Cut => {
    const { top, low, half } = girthAt(z);
    return cut([z, top + out], [z, lerp(top, low, down)], half * wide + out, 0);
  };
  const size = girthAt(middle).half / 0.28;
  const cloth = [-0.4, -0.38, -0.2, 0, 0.2, 0.34, 0.36].map((z, i, all) =>
    over(middle + z * size, 0.68, i === 0 || i === all.length - 1 ? 0.004 : 0.03),
  );
  piece(cloth, 14, { q: 1, color: dye, rough: 0.9 });
  const hem = (from: number): Cut[] =>
    [0, 0.012, 0.045, 0.057].map((z, i) => over(middle + (from + z) * size, 0.69, i % 3 ? 0.038 : 0.02));
  for (const from of [-0.385, 0.3]) piece(hem(from), 14, { q: 1, color: 0xc9a25a, rough: 0.7 });
  piece(
    SEAT.map(([z, up]) => over(middle + z * size, 0.4, up * size, 0.72)),
    12,
    LEATHER,
  );
  const strap = [-0.035, -0.03, 0.03, 0.035].map((z, i) => {
    const out = i % 3 ? 0.036 : 0.01;
    const { top, low, half } = girthAt(middle + 0.08 + z);
    return cut([middle + 0.08 + z, top + out], [middle + 0.08 + z, low - out], half + out, 0);
  });
  piece(strap, 14, STRAP);
}

/** The trunk of a drawn animal at a depth. */
export function girthOf({ cuts }: Pick<Outline, "cuts">): (z: number) => Girth {
  const trunk = cuts.filter(([, , , , , k]) => k < 0.3);
  return (z) => {
    for (let i = 1; i < trunk.length; i++) {
      const [a, b] = [trunk[i - 1]!, trunk[i]!];
      const [from, to] = [(a[0] + a[2]) / 2, (b[0] + b[2]) / 2];
      if (z > to && i < trunk.length - 1) continue;
      const t = clamp01((z - from) / (to - from));
      return { top: lerp(a[1], b[1], t), low: lerp(a[3], b[3], t), half: lerp(a[4], b[4], t) };
    }
    return { top: 1, low: 0.5, half: 0.2 };
  };
}

type Section = Outline["cuts"][number];

/** A section of the body between two. */
const blend = (a: Section, b: Section, t: number): Section => a.map((v, n) => lerp(v, b[n]!, t)) as unknown as Section;

/** Straps round nose and brow. */
export function addBridle({ solid, outline }: QuadSculpt): void {
  const head = outline.cuts.filter(([, , , , , k]) => k === 2);
  for (const at of [0.12, 0.62]) {
    const i = Math.min(head.length - 2, Math.floor(at * (head.length - 1)));
    const [a, b] = [head[i]!, head[i + 1]!];
    const band = [0.3, 0.34, 0.62, 0.66].map((t, j) => {
      const out = j % 3 ? 0.012 : -0.002;
      const [zu, yu, zl, yl, half] = blend(a, b, t);
      const long = Math.hypot(zu - zl, yu - yl) || 1;
      const [z, y] = [((zu - zl) / long) * out, ((yu - yl) / long) * out];
      return cut([zu + z, yu + y], [zl - z, yl - y], half + out, 0);
    });
    solid("head", band, 10, STRAP);
  }
}

// ---- barding --------------------------------------------------------------------------------------------------------

/**
 * Rows of plates: from where to where along the outline, how much of the body's height they cover, how thick they lie,
 * and how many there are. The saddle's place stays free.
 */
const PLATES = [
  [0.8, 4.5, 0.78, 0.03, 4],
  [6.9, 9.1, 0.86, 0.03, 2],
  [9.2, 13.6, 0.8, 0.024, 5],
  [14.6, 19, 0.62, 0.014, 2],
] as const;
const PLATE_SEG = 12;
/** Of the light at a plate's raised rim, what is left where it slips under the next. */
const SHADE = 0.38;

/** Every second ring of vertices is the hidden edge of a plate. */
function shadePlates(geometry: BufferGeometry, patches: readonly Patch[]): void {
  const ink = geometry.getAttribute("color");
  for (const { start, count } of patches)
    for (let i = 0; i < count; i++) {
      if (Math.floor(i / (PLATE_SEG + 1)) % 2 === 0) continue;
      const at = start + i;
      ink.setXYZ(at, SHADE * ink.getX(at), SHADE * ink.getY(at), SHADE * ink.getZ(at));
    }
}

/** Overlapping plates from the rump up the neck to the brow, on the bones of the animal below. */
export function addBarding(model: Model, outline: Outline): void {
  const body = model.mesh as SkinnedMesh;
  const at = (place: number): Section => {
    const i = Math.min(outline.cuts.length - 2, Math.floor(place));
    return blend(outline.cuts[i]!, outline.cuts[i + 1]!, place - i);
  };
  const plate = (place: number, down: number, out: number): Cut => {
    const [zu, yu, zl, yl, half, k] = at(place);
    const long = Math.hypot(zu - zl, yu - yl) || 1;
    const upper = [zu + ((zu - zl) / long) * out, yu + ((yu - yl) / long) * out] as const;
    return cut(upper, [lerp(zu, zl, down), lerp(yu, yl, down)], half + out, k);
  };
  const forge = (_put: Put, _g: Shapes, flesh: Flesh): void => {
    for (const [from, to, down, out, count] of PLATES) {
      const cuts: Cut[] = [];
      for (let i = 0; i < count; i++) {
        const start = lerp(from, to, i / count);
        const end = lerp(from, to, (i + 0.96) / count);
        // Each plate stands out where it lies over the next one.
        cuts.push(plate(start, down, out + 0.035), plate(end, down, out));
      }
      flesh("fur", ["body", "neck", "head"], cuts, PLATE_SEG, IRON);
    }
  };
  const geometry = bakeBeast("barda", body.skeleton.bones, QUAD_INDEX, forge, { paint: shadePlates });
  const material = bodyMaterial();
  const mesh = new SkinnedMesh(geometry, material);
  mesh.name = "barda";
  mesh.castShadow = true;
  mesh.bind(body.skeleton, body.bindMatrix);
  mesh.boundingSphere = body.boundingSphere;
  body.add(mesh);
  model.mats.push(material);
}
