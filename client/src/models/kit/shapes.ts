import {
  BoxGeometry,
  type BufferGeometry,
  CapsuleGeometry,
  ConeGeometry,
  CylinderGeometry,
  LatheGeometry,
  SphereGeometry,
  TorusGeometry,
  Vector2,
} from "three";
import { type FaceParams, headGeometry } from "./head";
import { type HeadPatch, headPatch } from "./head-patch";
import { type BodyRing, type LoftOptions, limbLoft, loftGeometry, type Ring, torsoLoft } from "./loft";
import { type CapOptions, skullCapGeometry } from "./skull-cap";

/** Fewest segments that still look round. */
const ROUND = 5;

/**
 * The shape vocabulary of all bodies at one level of detail: 1 for the hero seen close, about half for a villager.
 * Segment counts are written for full detail and scaled here. Every call returns a new geometry.
 */
export function makeShapes(detail: number) {
  const n = (segments: number, least = ROUND) => Math.max(Math.min(least, segments), Math.round(segments * detail));
  const finer = (options: LoftOptions = {}): LoftOptions => ({ ...options, seg: n(options.seg ?? 14) });
  return {
    detail,
    /** A list without the entries that only full detail needs. */
    thin: <T>(list: readonly T[], ...left: readonly number[]): readonly T[] =>
      detail >= 1 ? list : list.filter((_, i) => !left.includes(i)),
    ball: (r: number, around = 12, high = 9): BufferGeometry => new SphereGeometry(r, n(around), n(high, 4)),
    /** The upper part of a ball, down to `theta` from its pole. */
    dome: (r: number, theta: number, around = 14, high = 6): BufferGeometry =>
      new SphereGeometry(r, n(around), n(high, 3), 0, Math.PI * 2, 0, theta),
    box: (w: number, h: number, d: number): BufferGeometry => new BoxGeometry(w, h, d),
    tube: (top: number, bottom: number, height: number, around = 10): BufferGeometry =>
      new CylinderGeometry(top, bottom, height, n(around)),
    /** A horn, thorn or tooth. Its foot is open, for it stands in something. */
    cone: (r: number, height: number, around = 8): BufferGeometry => new ConeGeometry(r, height, n(around, 4), 1, true),
    capsule: (r: number, length: number, around = 8, caps = 3): BufferGeometry =>
      new CapsuleGeometry(r, length, n(caps, 2), n(around)),
    torus: (r: number, thick: number, around = 6, along = 16, arc = Math.PI * 2): BufferGeometry =>
      new TorusGeometry(r, thick, n(around, 4), n(along, 6), arc),
    lathe: (profile: readonly (readonly [r: number, y: number])[], around = 14): BufferGeometry =>
      new LatheGeometry(
        profile.map(([r, y]) => new Vector2(r, y)),
        n(around),
      ),
    loft: (rings: readonly Ring[], options?: LoftOptions) => loftGeometry(rings, finer(options)),
    limb: (length: number, rings: readonly BodyRing[], options?: LoftOptions) =>
      limbLoft(length, rings, finer(options)),
    torso: (y0: number, y1: number, rings: readonly BodyRing[], options?: LoftOptions) =>
      torsoLoft(y0, y1, rings, finer(options)),
    head: (face: FaceParams) => headGeometry(face, n(28, 16), detail >= 1 ? 28 : 14),
    /** Hair, beard or hood on a head. */
    patch: (face: FaceParams, patch: HeadPatch) =>
      headPatch(face, { ...patch, columns: n(patch.columns, 8), rows: n(patch.rows, 2) }),
    cap: (face: FaceParams, size: number, theta: number, options?: CapOptions) =>
      skullCapGeometry(face, size, theta, { segments: [n(28), n(18)], ...options }),
  };
}

export type Shapes = ReturnType<typeof makeShapes>;
