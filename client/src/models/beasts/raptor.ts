/*
 * Builds two-legged birds from one skeleton and a table of looks. The chosen look supplies the
 * outline of the trunk, the coats of feathers laid over it and the colours; beak, comb, tail and
 * legs are added bone by bone, some of them for the hen alone. Flesh is cut in model space, while
 * pieces put on a bone are measured from that bone, so eyes and saddle are shifted before they are
 * put on. The plain shape is baked at once, and a bird that can carry a saddle keeps the function
 * that bakes the other one.
 */
import { type BufferAttribute, type BufferGeometry, Color } from "three";
import { smoothstep } from "../../base/numbers";
import { loftGeometry, type Ring } from "../kit/loft";
import { boneIndex, buildSkeleton } from "../people/skeleton";
import type { Model } from "../types";
import { assembleBeast, bakeBeast } from "./beast";
import { cut, type Patch } from "./flesh";
import { addSaddle, girthOf, hasSaddle } from "./harness";

export const RAPTOR_BONES = [
  "root",
  "body",
  "neck",
  "head",
  "tail",
  "tail2",
  "thL",
  "shL",
  "ftL",
  "thR",
  "shR",
  "ftR",
] as const;
const INDEX = boneIndex(RAPTOR_BONES);
/**
 * Height of the body bone, and so of the hips. The leg offsets take it down to the foot bone at
 * 1.05 - 0.05 - 0.48 - 0.45 = 0.07, and the toes fill the rest to the ground; longer legs need a
 * higher body.
 */
const BODY_Y = 1.05;

/**
 * Offsets count from the parent bone. The shank goes 0.08 forward and the foot 0.08 back again,
 * which leaves the foot straight below the hip. L stands at -x and R at +x.
 */
const skeleton = () =>
  buildSkeleton(RAPTOR_BONES, {
    root: [null, 0, 0, 0],
    body: ["root", 0, BODY_Y, 0],
    neck: ["body", 0, 0.2, 0.35],
    head: ["neck", 0, 0.42, 0.16],
    tail: ["body", 0, 0.05, -0.38],
    tail2: ["tail", 0, -0.05, -0.45],
    thL: ["body", -0.17, -0.05, 0],
    shL: ["thL", 0, -0.48, 0.08],
    ftL: ["shL", 0, -0.45, -0.08],
    thR: ["body", 0.17, -0.05, 0],
    shR: ["thR", 0, -0.48, 0.08],
    ftR: ["shR", 0, -0.45, -0.08],
  });

/**
 * One cut through the body: z and y of its upper point, z and y of its lower point, half its
 * width, and its place along the list of bones it is bound to. On the trunk that place runs from 0
 * at the body over 1 at the neck to 2 at the head.
 */
type Slice = readonly [zu: number, yu: number, zl: number, yl: number, half: number, k: number];

/** How a bird looks that stands on these legs: outline from rump to beak, and coats of feathers over it. */
interface Bird {
  body: readonly Slice[];
  /** From where feathers grow to where they end. */
  coats: readonly (readonly [from: Slice, middle: Slice, to: Slice])[];
  /**
   * Ground colour of trunk, coats and thighs, before the painter tints the first two.
   */
  plumage: number;
  /**
   * The dark that the coats fade to toward the tail.
   */
  feathers: number;
  /** The neck below the head, and the breast. */
  neck: number;
  breast: number;
  beak: number;
  legs: number;
  /** The eye. */
  eye: readonly [x: number, y: number, z: number, r: number, color: number];
}

/**
 * The check against Bird leaves the keys as they are written, so makeRaptorModel accepts just
 * these names. Outlines and coats are in model space and have to fit the one skeleton that the
 * birds share.
 */
export const BIRDS = {
  /** The rhea: a haystack on stilts. */
  ema: {
    body: [
      [-0.62, 1.02, -0.58, 0.92, 0.04, 0],
      [-0.55, 1.2, -0.52, 0.84, 0.17, 0],
      [-0.36, 1.32, -0.34, 0.74, 0.25, 0],
      [-0.08, 1.36, -0.06, 0.7, 0.28, 0],
      [0.18, 1.31, 0.2, 0.74, 0.24, 0],
      [0.3, 1.27, 0.4, 0.86, 0.165, 0.1],
      [0.33, 1.31, 0.475, 1.05, 0.095, 0.6],
      [0.345, 1.41, 0.475, 1.27, 0.065, 1],
      [0.37, 1.53, 0.475, 1.44, 0.052, 1.1],
      [0.41, 1.65, 0.51, 1.56, 0.048, 1.5],
      [0.445, 1.74, 0.56, 1.62, 0.055, 1.9],
      [0.5, 1.785, 0.59, 1.63, 0.066, 2],
      [0.57, 1.775, 0.61, 1.64, 0.06, 2],
      [0.63, 1.72, 0.63, 1.655, 0.035, 2],
    ],
    coats: [
      [
        [-0.1, 1.37, -0.1, 0.9, 0.27, 0],
        [-0.45, 1.33, -0.45, 0.8, 0.27, 0],
        [-0.82, 1.06, -0.8, 0.74, 0.15, 0],
      ],
      [
        [0.24, 1.31, 0.3, 0.85, 0.2, 0],
        [0, 1.41, 0, 0.78, 0.325, 0],
        [-0.52, 1.3, -0.5, 0.7, 0.31, 0],
      ],
    ],
    plumage: 0x8e7a62,
    feathers: 0x5a4c3c,
    neck: 0xc8b898,
    breast: 0x2e2620,
    beak: 0x4a3a2a,
    legs: 0x7a6a56,
    eye: [0.062, 1.735, 0.57, 0.018, 0xffb020],
  },
  galinha: {
    body: [
      [-0.6, 1.42, -0.56, 1.28, 0.05, 0],
      [-0.5, 1.43, -0.5, 1.02, 0.17, 0],
      [-0.32, 1.38, -0.34, 0.82, 0.29, 0],
      [-0.05, 1.3, -0.05, 0.66, 0.36, 0],
      [0.2, 1.3, 0.24, 0.64, 0.34, 0],
      [0.34, 1.36, 0.47, 0.78, 0.26, 0.2],
      [0.36, 1.46, 0.56, 1.05, 0.18, 0.7],
      [0.37, 1.58, 0.56, 1.33, 0.125, 1.1],
      [0.4, 1.7, 0.58, 1.5, 0.1, 1.6],
      [0.46, 1.79, 0.62, 1.58, 0.093, 2],
      [0.56, 1.79, 0.66, 1.61, 0.083, 2],
      [0.65, 1.7, 0.68, 1.63, 0.05, 2],
    ],
    coats: [
      [
        [0.24, 1.2, 0.24, 0.95, 0.33, 0],
        [0, 1.3, -0.02, 0.86, 0.4, 0],
        [-0.42, 1.32, -0.5, 0.98, 0.29, 0],
      ],
    ],
    plumage: 0xb8703a,
    feathers: 0x7a3e1e,
    neck: 0xe0a050,
    breast: 0xd89a58,
    beak: 0xd8a040,
    legs: 0xd0a040,
    eye: [0.082, 1.715, 0.6, 0.02, 0x1a1008],
  },
} satisfies { [key: string]: Bird };

const slices = (list: readonly Slice[]) => list.map(([zu, yu, zl, yl, half, k]) => cut([zu, yu], [zl, yl], half, k));

function painter({ neck, breast, feathers }: Bird) {
  return (geometry: BufferGeometry, patches: readonly Patch[]): void => {
    const position = geometry.getAttribute("position");
    const normal = geometry.getAttribute("normal");
    const ink = geometry.getAttribute("color") as BufferAttribute;
    const [throat, chest, dark, color] = [new Color(neck), new Color(breast), new Color(feathers), new Color()];
    // Tints depend on the part: the trunk gets breast and throat, the fur darkens from z 0.1 back
    // to z -0.5, and other parts keep their baked colour.
    for (const { part, start, count, k } of patches) {
      for (let i = start; i < start + count; i++) {
        color.fromBufferAttribute(ink, i);
        if (part === "trunk") {
          // The k values are counted from the start of the patch, but i runs over the whole
          // geometry, hence the subtraction.
          const at = k[i - start] as number;
          // Both factors must be high, so the breast colour stays on surfaces that lie forward and
          // do not face up. At z 0.3 with a normal y of -0.05 each is 0.5, and the mix is 0.25.
          color.lerp(chest, smoothstep(0.15, 0.45, position.getZ(i)) * smoothstep(0.4, -0.5, normal.getY(i)));
          // This comes after the breast, whose range of z takes in the neck as well: from k 1
          // upward the throat colour replaces it entirely.
          color.lerp(throat, smoothstep(0.55, 1, at));
        } else if (part === "fur") {
          // Quills are light where they leave the skin, and dark at the end.
          color.lerp(dark, smoothstep(0.1, -0.5, position.getZ(i)));
        }
        ink.setXYZ(i, color.r, color.g, color.b);
      }
    }
  };
}

/** A two-legged bird: the rhea, and at a quarter of its size the hen. */
export function makeRaptorModel(scale: number, key: keyof typeof BIRDS = "ema"): Model {
  const bones = skeleton();
  const hen = key === "galinha";
  const bird: Bird = BIRDS[key];
  // Bakes the bird with or without its saddle, under separate keys. Both shapes are bound to the
  // same bones, so one can take the place of the other on a living model.
  const shapeOf = (saddled: boolean) =>
    bakeBeast(
      saddled ? `${key}:saddled` : key,
      bones,
      INDEX,
      (put, g, flesh) => {
        // The girth is taken from the outline in model space, so the lofted saddle is lowered by
        // BODY_Y to sit on the body bone.
        if (saddled)
          addSaddle(key, girthOf({ cuts: bird.body }), (cuts, seg, look) =>
            put("body", loftGeometry(cuts, { seg, round: true }).translate(0, -BODY_Y, 0), look),
          );
        const plumage = { q: 0, rough: 0.92, color: bird.plumage } as const;
        flesh("trunk", ["body", "neck", "head"], slices(bird.body), 12, plumage);
        for (const coat of bird.coats) {
          const [from, middle, to] = slices(coat);
          // Only the last cut, where the feathers end, carries locks. The assertions hold because
          // a coat is typed as exactly three slices, a length that the mapping loses.
          flesh("fur", ["body"], [from!, middle!, { ...to!, locks: 0.4 }], 18, plumage);
        }
        // The table gives the eye in model space. The head bone lies at y 1.05 + 0.2 + 0.42 = 1.67
        // and z 0.35 + 0.16 = 0.51, so the rhea's eye at 1.735 and 0.57 ends up 0.065 above it and
        // 0.06 ahead. The two sums below must follow the skeleton.
        const [x, y, z, r, color] = bird.eye;
        // Pieces of the head lie beside its bone.
        const [headY, headZ] = [BODY_Y + 0.62, 0.51];
        for (const side of [-1, 1])
          put("head", g.ball(r, 7, 5), { q: 0, color, rough: 0.15, pos: [side * x, y - headY, z - headZ] });
        // A quarter turn about x points the cone ahead, and the extra 0.14 dips its tip.
        put("head", g.cone(0.045, hen ? 0.15 : 0.19, 6), {
          q: 3,
          color: bird.beak,
          metal: 0,
          rough: 0.45,
          pos: [0, hen ? -0.005 : 0.005, hen ? 0.22 : 0.185],
          rot: [Math.PI / 2 + 0.14, 0, 0],
          scale: [1, 1, 0.55],
        });
        if (hen) {
          const red = { q: 0, color: 0xc8301a, rough: 0.6 } as const;
          // The points of the comb are 0.13, 0.15, 0.13 and 0.11 high from front to back, and lean
          // from slightly forward to well back.
          for (let i = 0; i < 4; i++)
            put("head", g.cone(0.05, 0.15 - 0.02 * Math.abs(i - 1), 4), {
              ...red,
              pos: [0, 0.165 - 0.012 * i, 0.13 - 0.06 * i],
              rot: [-0.3 * i + 0.2, 0, 0],
              scale: [0.35, 1, 1],
            });
          for (const side of [-1, 1])
            put("head", g.ball(0.035, 6, 5), { ...red, pos: [side * 0.025, -0.11, 0.14], scale: [0.5, 1.5, 0.7] });
          // The tail stands up like a sickle.
          for (let i = 0; i < 7; i++) {
            // Runs from -1 to 1 over the seven feathers. The middle one is the longest at 0.62,
            // the outermost measure 0.46 and lean outward.
            const fan = (i - 3) / 3;
            put("tail", g.cone(0.1, 0.62 - 0.16 * Math.abs(fan), 4), {
              q: 0,
              rough: 0.8,
              color: i % 2 ? 0x2a3a30 : 0x3a2218,
              pos: [0.1 * fan, 0.44 - 0.08 * Math.abs(fan), -0.24],
              rot: [-0.55, 0, -0.4 * fan],
              scale: [0.5, 1, 0.8],
            });
          }
        }
        for (const side of ["L", "R"]) {
          // The rings reach from above the hip to y -0.5, just past the knee at -0.48, so that
          // thigh and shank overlap when the joint bends.
          const thigh: Ring[] = [
            { p: [0, 0.08, -0.02], rx: 0.08, rz: 0.14 },
            { p: [0, -0.14, 0.02], rx: hen ? 0.13 : 0.1, rz: hen ? 0.17 : 0.14 },
            { p: [0, -0.38, 0.065], rx: hen ? 0.09 : 0.052, rz: hen ? 0.11 : 0.062 },
            { p: [0, -0.5, 0.08], rx: 0.038, rz: 0.045 },
          ];
          put(`th${side}`, g.loft(thigh, { seg: 11, round: true }), plumage);
          const leg = { q: 2, color: bird.legs } as const;
          // The limb drifts back to z -0.08, where the foot bone hangs, and at 0.47 is a little
          // longer than the 0.45 drop to it.
          const shin = g.limb(
            0.47,
            [
              [0, 0.04, 0.046],
              [0.15, 0.028, 0.03, { z: -0.01 }],
              [0.85, 0.026, 0.03, { z: -0.07 }],
              [1, 0.036, 0.04, { z: -0.08 }],
            ],
            { seg: 8 },
          );
          put(`sh${side}`, shin, leg);
          // Toes -1 to 1 spread out ahead, and 2 is the short one that points back.
          for (const toe of [-1, 0, 1, 2]) {
            const back = toe === 2;
            put(`ft${side}`, g.cone(0.034, back ? 0.13 : 0.25, 5), {
              ...leg,
              pos: [back ? 0 : toe * 0.055, -0.038, back ? -0.07 : 0.12],
              rot: [back ? -Math.PI / 2 : Math.PI / 2, 0, back ? 0 : -toe * 0.42],
            });
          }
        }
      },
      { paint: painter(bird) },
    );
  const geometry = shapeOf(false);
  const model = assembleBeast({ kind: "raptor", bones, geometry, scale, height: 1.9, shadow: 0.7, bodyY: BODY_Y });
  // The saddled shape is not baked here; the model carries the function for whoever needs it.
  if (hasSaddle(key)) model.shapeOf = shapeOf;
  return model;
}
