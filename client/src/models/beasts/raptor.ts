import type { Ring } from "../kit/loft";
import { boneIndex, buildSkeleton } from "../people/skeleton";
import type { Model } from "../types";
import { ALONG, assembleBeast, bakeBeast, slice } from "./beast";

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
const BODY_Y = 1.05;

/** Plumage, dark feathers, belly, and the comb or crest. */
const COATS = {
  ema: [0x8e7a62, 0x4e4236, 0xc8b898, 0x4e4236],
  galinha: [0xb8703a, 0x4a2a1a, 0xe0b070, 0xc8301a],
} as const;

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

/** A two-legged bird: the rhea, and at a quarter of its size the hen. */
export function makeRaptorModel(scale: number, key: "ema" | "galinha" = "ema"): Model {
  const bones = skeleton();
  const hen = key === "galinha";
  const [main, dark, belly, crest] = COATS[key];
  const geometry = bakeBeast(key, bones, INDEX, (put, g) => {
    const plumage = { q: 0, rough: 0.92, color: main } as const;
    const deep = hen ? 1.35 : 1;
    const trunk: Ring[] = [
      slice(-0.56, 0.1, 0.12, 0.12),
      slice(-0.38, 0.26 * deep, 0.24 * deep, 0.06),
      slice(-0.05, 0.33 * deep, 0.32 * deep, 0),
      slice(0.25, 0.25 * deep, 0.28 * deep, 0.05),
      slice(0.44, 0.11 * deep, 0.15 * deep, 0.15),
    ];
    put("body", g.loft(trunk, { seg: 16, ...ALONG }), plumage);
    put("body", g.ball(0.28 * deep, 12, 8), {
      q: 0,
      color: belly,
      pos: [0, hen ? -0.17 : -0.09, 0.04],
      scale: [0.85, 0.85, 1.15],
    });
    // Folded wings of long, loose feathers.
    for (const side of [-1, 1]) {
      const wing: Ring[] = [
        slice(0.26, 0.03, 0.13, 0.08, { ox: 0 }),
        slice(0, 0.07, 0.22, 0.05),
        slice(-0.36, 0.06, 0.2, -0.02),
        slice(-0.66, 0.015, 0.05, -0.08),
      ].map((ring) => ({ ...ring, p: [side * 0.3 * deep * (ring.p[2] < -0.5 ? 0.7 : 1), ring.p[1], ring.p[2]] }));
      put("body", g.loft(wing, { seg: 9, ...ALONG }), { q: 0, rough: 0.92, color: dark });
    }
    const neck: Ring[] = [
      { p: [0, -0.1, -0.08], rx: 0.15 * deep, rz: 0.17 * deep },
      { p: [0, 0.1, 0.06], rx: 0.085 * deep, rz: 0.09 * deep },
      { p: [0, 0.3, 0.1], rx: 0.062 * deep, rz: 0.065 * deep },
      { p: [0, 0.45, 0.16], rx: 0.065 * deep, rz: 0.07 * deep },
    ];
    put("neck", g.loft(neck, { seg: 10 }), { q: 0, rough: 0.92, color: hen ? main : belly });
    const head: Ring[] = [
      slice(-0.09, 0.06, 0.06, 0.03),
      slice(0.02, 0.09 * deep, 0.09 * deep, 0.03),
      slice(0.14, 0.055, 0.055, 0.01),
    ];
    put("head", g.loft(head, { seg: 10, ...ALONG }), { q: 0, rough: 0.92, color: hen ? main : belly });
    put("head", g.cone(0.05, 0.2, 6), {
      q: 3,
      color: hen ? 0xd8a040 : 0x4a3a2a,
      metal: 0,
      rough: 0.5,
      pos: [0, 0, 0.22],
      rot: [Math.PI / 2 + 0.12, 0, 0],
      scale: [1, 1, 0.6],
    });
    if (hen) {
      for (let i = 0; i < 3; i++)
        put("head", g.ball(0.055, 6, 5), {
          q: 0,
          color: crest,
          pos: [0, 0.15 - 0.012 * i, 0.08 - 0.07 * i],
          scale: [0.35, 1, 0.8],
        });
      put("head", g.ball(0.04, 6, 5), { q: 0, color: crest, pos: [0, -0.1, 0.14], scale: [0.5, 1.3, 0.7] });
    }
    for (const side of [-1, 1])
      put("head", g.ball(0.022, 6, 5), {
        q: 0,
        color: hen ? 0x1a1008 : 0xffb020,
        rough: 0.2,
        pos: [side * 0.078 * deep, 0.045, 0.06],
      });

    const fan: Ring[] = hen
      ? [slice(0.12, 0.14, 0.16, 0), slice(-0.15, 0.12, 0.26, 0.2), slice(-0.3, 0.03, 0.22, 0.42)]
      : [slice(0.1, 0.15, 0.13, 0), slice(-0.2, 0.15, 0.1, -0.06), slice(-0.42, 0.08, 0.05, -0.15)];
    put("tail", g.loft(fan, { seg: 9, ...ALONG }), { q: 0, rough: 0.92, color: dark });

    for (const side of ["L", "R"]) {
      const thigh: Ring[] = [
        { p: [0, 0.08, -0.02], rx: 0.1, rz: 0.15 },
        { p: [0, -0.14, 0.02], rx: 0.105 * deep, rz: 0.14 * deep },
        { p: [0, -0.42, 0.07], rx: hen ? 0.1 : 0.05, rz: hen ? 0.12 : 0.06 },
        { p: [0, -0.5, 0.08], rx: 0.04, rz: 0.045 },
      ];
      put(`th${side}`, g.loft(thigh, { seg: 9 }), plumage);
      const leg = { q: 2, color: hen ? 0xd0a040 : 0x6a5a48 } as const;
      put(
        `sh${side}`,
        g.limb(
          0.47,
          [
            [0, 0.042, 0.046],
            [0.5, 0.03, 0.032, { z: -0.04 }],
            [1, 0.034, 0.036, { z: -0.08 }],
          ],
          { seg: 7 },
        ),
        leg,
      );
      for (const toe of [-1, 0, 1, 2]) {
        const back = toe === 2;
        put(`ft${side}`, g.cone(0.032, back ? 0.13 : 0.25, 5), {
          ...leg,
          pos: [back ? 0 : toe * 0.055, -0.038, back ? -0.07 : 0.12],
          rot: [back ? -Math.PI / 2 : Math.PI / 2, 0, back ? 0 : -toe * 0.42],
        });
      }
    }
  });
  return assembleBeast({ kind: "raptor", bones, geometry, scale, height: 1.9, shadow: 0.7, bodyY: BODY_Y });
}
