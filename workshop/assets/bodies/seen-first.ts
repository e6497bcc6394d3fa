import type { Flags } from "meshoptimizer";
import { lerp, smoothstep } from "../../../client/src/base/numbers";

/**
 * Light copies have half of the triangles, and those go where players look: the simplifier gets forms on which whatever is
 * seen has grown, and the rest has shrunk.
 */
export interface SeenFirst {
  places?: (places: Float32Array) => Float32Array;
  /** The longer a normal, the more it counts when it is crooked. */
  normals?: (normals: Float32Array, places: Float32Array) => Float32Array;
  /** Marks corners that stay. */
  kept?: (places: Float32Array) => Uint8Array;
  flags?: Flags[];
}

/**
 * Light copies of heroes would lose their faces: skin counts as if it were larger the nearer it lies to the middle of the
 * face, and what clothes hide counts for little.
 */
const FACE = { at: [0, 1.67, 0.085], reach: 0.09, grown: 4.6, head: 2.2, hidden: 0.33 } as const;
/** All of the head and the throat shows, and a little later nothing more does: full files have triangles for more of it. */
const HEAD = { at: [0, 1.69, 0], reach: 0.13, end: 0.195, more: 0.03 } as const;
/** Nose and lips are small: a crooked normal counts this much more there than elsewhere, within so many metres. */
const PROFILE = { at: [0, 1.648, 0.1], reach: 0.034, more: 3 } as const;
/** Corners without which a face is another one; the nearest of the form stay. */
const LANDMARKS: readonly (readonly [x: number, y: number, z: number])[] = [
  // Tip and foot of the nose, both lips and the line between them, the hollow below, the chin.
  ...([
    [0, 1.6665, 0.12],
    [0, 1.6555, 0.101],
    [0, 1.635, 0.0975],
    [0, 1.6285, 0.099],
    [0, 1.621, 0.097],
  ] as const),
  ...([
    [0.012, 1.6085, 0.09],
    [0, 1.592, 0.0955],
    [0, 1.577, 0.087],
    [0.018, 1.588, 0.086],
  ] as const),
  // A corner of the mouth, the rim of an ear from its top to its lobe, and where it meets the head.
  ...([
    [0.0275, 1.63, 0.08],
    [0.082, 1.715, -0.018],
    [0.0885, 1.697, -0.02],
    [0.0874, 1.68, -0.023],
  ] as const),
  ...([
    [0.08, 1.662, -0.018],
    [0.0785, 1.71, -0.031],
    [0.0785, 1.69, 0.012],
    [0.078, 1.672, -0.003],
  ] as const),
];

/** Marks the corners that stay. */
function landmarks(places: Float32Array): Uint8Array {
  const kept = new Uint8Array(places.length / 3);
  for (const at of LANDMARKS) {
    let [best, least] = [0, Number.POSITIVE_INFINITY];
    for (let i = 0; i < places.length; i += 3) {
      const far = farFrom(at, places, i);
      if (far < least) [best, least] = [i / 3, far];
    }
    kept[best] = 1;
  }
  return kept;
}

/** Hands grow from the wrist on, which lies here, up to there along the arm. */
const HAND = { at: [0.66, 1.45, -0.035], to: 0.74, shown: 0.35 } as const;

const farFrom = (at: readonly number[], places: Float32Array, i: number): number =>
  Math.hypot(...at.map((value, axis) => places[i + axis]! - value));
const nearness = (places: Float32Array, i: number, { at, reach }: { at: readonly number[]; reach: number }): number =>
  Math.exp(-((farFrom(at, places, i) / reach) ** 2));
const headShare = (places: Float32Array, i: number, more: number): number =>
  1 - smoothstep(HEAD.reach, HEAD.end, farFrom(HEAD.at, places, i) - more);

function profileFirst(normals: Float32Array, places: Float32Array, more: number): Float32Array {
  const weighed = normals.slice();
  for (let i = 0; i < normals.length; i += 3) {
    const shown = Math.max(headShare(places, i, more), HAND.shown * smoothstep(HAND.at[0], HAND.to, places[i]!));
    const k = lerp(0.1, 1, shown) + PROFILE.more * nearness(places, i, PROFILE);
    for (let axis = 0; axis < 3; axis++) weighed[i + axis]! *= k;
  }
  return weighed;
}

/** Corners as the count of triangles takes them: grown around the middle of the face, and hands around the wrist. */
function faceGrown(places: Float32Array, hands: number, more: number): Float32Array {
  const grown = places.slice();
  const around = (i: number, middle: readonly number[], k: number, to = middle): void =>
    grown.set(
      middle.map((at, axis) => to[axis]! + (places[i + axis]! - at) * k),
      i,
    );
  const wrist = FACE.at.map((at, axis) => at + (HAND.at[axis]! - at) * FACE.hidden);
  for (let i = 0; i < grown.length; i += 3) {
    const x = places[i]!;
    if (x > HAND.at[0]) around(i, HAND.at, lerp(FACE.hidden, hands, smoothstep(HAND.at[0], HAND.to, x)), wrist);
    else {
      const head = lerp(FACE.head, FACE.grown, nearness(places, i, FACE));
      around(i, FACE.at, lerp(FACE.hidden, head, headShare(places, i, more)));
    }
  }
  return grown;
}

/** Capes hang before the back of heroes, and nobody sees their soles: light copies save there. */
const HIDDEN = { behind: -0.03, sole: 0.03, share: 0.45 } as const;

function backFlattened(places: Float32Array): Float32Array {
  const flat = places.slice();
  for (let i = 0; i < flat.length; i += 3) {
    const [, y = 0, z = 0] = places.subarray(i, i + 3);
    if (y < HIDDEN.sole) flat[i + 1] = HIDDEN.sole + (y - HIDDEN.sole) * HIDDEN.share;
    else if (z < HIDDEN.behind) flat[i + 2] = HIDDEN.behind + (z - HIDDEN.behind) * HIDDEN.share;
  }
  return flat;
}

/** Skin: the face first, then the rest of the head and the hands, which count this much more. */
function faceFirst(hands: number, more: number): SeenFirst {
  return {
    places: (places) => faceGrown(places, hands, more),
    normals: (normals, places) => profileFirst(normals, places, more),
    kept: landmarks,
    // Triangles of like size: the edges of long ones are seen on bare skin.
    flags: ["Regularize"],
  };
}

export const lightFaceFirst = (hands = 1): SeenFirst => faceFirst(hands, 0);
/** Full files have triangles for all fingers, too. */
export const fullFaceFirst: SeenFirst = faceFirst(2.4, HEAD.more);

/** Clothes of whoever wears a cape. */
export const frontFirst: SeenFirst = { places: backFlattened };
