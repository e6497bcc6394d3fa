import { type Bone, Matrix4 } from "three";
import { makeLeg, solveLeg } from "../../motion/legs";
import { boneIndex, buildSkeleton } from "../../people/skeleton";
import type { QuadShape } from "./shapes";

/** Legs: f front, b hind; l at -x, r at +x; u upper, l lower. Only hunters open their jaws. */
export const QUAD_BONES = [
  "root",
  "body",
  "chest",
  "neck",
  "head",
  "tail",
  "flu",
  "fll",
  "fru",
  "frl",
  "blu",
  "bll",
  "bru",
  "brl",
  "jaw",
] as const;

export const QUAD_INDEX = boneIndex(QUAD_BONES);

/**
 * Length of the lower leg. Shoulder and hip stand a little higher than the bones are long, and a leg that stands out
 * sideways loses height: the lower leg makes up for both.
 */
export const shankLength = ({ legH, sprawl = 0 }: Pick<QuadShape, "legH" | "sprawl">, hind: boolean): number =>
  0.5 * legH * (2 - Math.cos(sprawl)) + (hind ? 0.04 : 0.05);

/** Hind legs are longer than they need be, and so stand bent at the hock. */
const hockSlack = ({ legH, crouch = 0.08 }: Pick<QuadShape, "legH" | "crouch">): number => crouch * legH;

/** How far in front of hip or shoulder a foot stands: the hock's bone is upright over it. */
export const standsAt = ({ legH, sprawl }: Pick<QuadShape, "legH" | "sprawl">, hind: boolean): number =>
  hind ? (sprawl ? -0.02 : -0.15 * legH) : 0.02;

type Measures = Pick<QuadShape, "legH" | "len" | "w"> & Partial<Pick<QuadShape, "neck" | "head" | "jaw">>;

export function quadSkeleton({ legH, len, w, neck, head, jaw = [0, 0] }: Measures): Bone[] {
  const [neckUp, neckFore] = neck ?? [0.06, 0.15 * len];
  const [headUp, headFore] = head ?? [0.08 * len, 0.14 * len];
  const half = -0.5 * legH;
  return buildSkeleton(QUAD_BONES, {
    root: [null, 0, 0, 0],
    body: ["root", 0, legH + 0.06, -0.12 * len],
    chest: ["body", 0, 0.03, 0.4 * len],
    neck: ["chest", 0, neckUp, neckFore],
    head: ["neck", 0, headUp, headFore],
    tail: ["body", 0, 0.05, -0.32 * len],
    flu: ["chest", -w, -0.04, 0.02],
    fll: ["flu", 0, half, 0],
    fru: ["chest", w, -0.04, 0.02],
    frl: ["fru", 0, half, 0],
    blu: ["body", -w, -0.02, -0.2 * len],
    bll: ["blu", 0, half, 0],
    bru: ["body", w, -0.02, -0.2 * len],
    brl: ["bru", 0, half, 0],
    jaw: ["head", 0, ...jaw],
  });
}

/** The whole lower leg, with the slack that lets it bend. */
export const shankOf = (shape: Pick<QuadShape, "legH" | "sprawl" | "crouch">, hind: boolean): number =>
  shankLength(shape, hind) + (hind ? hockSlack(shape) : 0);

/**
 * Bends the legs as the animal stands. Bodies are sculpted and bound in this pose: a hock that is drawn where it
 * stands needs no second guess.
 */
export function standQuad(bones: readonly Bone[], shape: QuadShape): void {
  const half = 0.5 * shape.legH;
  for (const leg of ["fl", "fr", "bl", "br"]) {
    const hind = leg.startsWith("b");
    const out = (leg.endsWith("l") ? -1 : 1) * (shape.sprawl ?? 0);
    const bent = makeLeg();
    bent.upper = half;
    bent.lower = shankOf(shape, hind);
    bent.drop = half + shankLength(shape, hind);
    bent.fore = standsAt(shape, hind);
    solveLeg(bent, hind);
    for (const bone of bones) {
      if (bone.name === `${leg}u`) bone.rotation.set(bent.thigh, 0, out);
      else if (bone.name === `${leg}l`) bone.rotation.set(bent.knee, 0, -out);
      else continue;
      bone.updateMatrix();
      bone.userData.rest = new Matrix4().copy(bone.matrix);
    }
  }
}
