import { type BufferGeometry, Color, type ColorRepresentation } from "three";
import type { BoneParts, PieceOptions } from "../kit/bone-parts";
import { makeShapes, type Shapes } from "../kit/shapes";
import type { ArmorLook, ModelOpts, Proportions } from "../types";

export const SKIN = 0;
export const CLOTH = 1;
export const LEATHER = 2;
export const METAL = 3;
/** Also hair and beards. */
export const FUR = 4;
/** Chain mail. */
export const RINGS = 5;

export type Look = PieceOptions;

/** A colour made lighter or darker. */
export const shade = (color: ColorRepresentation, factor: number): Color => new Color(color).multiplyScalar(factor);

export const blend = (color: ColorRepresentation, toward: ColorRepresentation, share: number): Color =>
  new Color(color).lerp(new Color(toward), share);

/** How light a colour is to the eye, 0 to 1. */
export const luminance = (color: ColorRepresentation): number => {
  const { r, g, b } = new Color(color);
  return 0.21 * r + 0.72 * g + 0.07 * b;
};

/** What every maker of body pieces works with. */
export interface Sculpt {
  P: Proportions;
  opts: ModelOpts;
  shapes: Shapes;
  /** Adds a piece in the space of its bone. */
  put: (bone: string, geometry: BufferGeometry, look: Look) => void;
  kind: string;
  /** A broad, tusked body: orc or boss. */
  orcish: boolean;
  female: boolean;
  chest: ArmorLook | null;
  helm: ArmorLook | null;
  skin: ColorRepresentation;
  /** Naked skin. Its texture is stretched wide: pores as large as peas belong to toads. */
  bare: Look;
  /** Hair: the weave of the cloth, drawn out into strands. */
  locks: Look;
  cloth: ColorRepresentation;
  /** The border of collar, cuffs and hem. */
  trim: ColorRepresentation;
  pants: ColorRepresentation;
  leather: ColorRepresentation;
  darkLeather: ColorRepresentation;
  metal: ColorRepresentation;
  hair: ColorRepresentation;
}

export const armorLook = (look: ArmorLook | boolean | null | undefined): ArmorLook | null =>
  look === true ? "metal" : look || null;

/** Full detail for players, about half for everybody else: a square holds a dozen villagers, drawn several times. */
const detailOf = (opts: ModelOpts): number => (opts.hero ? 1 : 0.46);

export function makeSculpt(P: Proportions, opts: ModelOpts, parts: BoneParts): Sculpt {
  const kind = opts.kind ?? "human";
  const glow = opts.emisAll ?? 0;
  const put: Sculpt["put"] = (bone, geometry, look) => {
    parts.add(bone, geometry, glow ? { ...look, emis: Math.max(look.emis ?? 0, glow), rough: 0.9 } : look);
  };
  const bare: Look = { q: SKIN, color: opts.skin ?? 0xd9a47c, uvs: 0.035, rough: 0.62 };
  return {
    P,
    opts,
    shapes: makeShapes(detailOf(opts)),
    put,
    kind,
    orcish: kind === "orc" || kind === "boss",
    female: opts.sex === "female",
    chest: armorLook(opts.chest),
    helm: armorLook(opts.helm),
    skin: opts.skin ?? 0xd9a47c,
    bare,
    locks: { q: FUR, color: opts.hair ?? 0x2a1a10, rough: 0.55 },
    cloth: opts.cloth ?? 0x2f5fa8,
    trim: kind === "human" ? blend(opts.cloth ?? 0x2f5fa8, 0xcfa55c, 0.82) : shade(opts.cloth ?? 0x2f5fa8, 0.5),
    pants: opts.pants ?? 0x3b3026,
    leather: opts.leather ?? 0x4a3322,
    darkLeather: 0x2c1e14,
    metal: opts.metalColor ?? 0x9aa3ad,
    hair: opts.hair ?? 0x2a1a10,
  };
}
