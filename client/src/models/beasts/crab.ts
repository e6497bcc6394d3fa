import { type BonePlan, boneIndex, buildSkeleton } from "../people/skeleton";
import type { Model } from "../types";
import { assembleBeast, bakeBeast } from "./beast";

const LEGS = [0, 1, 2, 3, 4, 5] as const;
export const CRAB_BONES = ["root", "body", "clL", "clR", ...LEGS.map((i) => `l${i}`)];
const INDEX = boneIndex(CRAB_BONES);

const SHELL = { q: 0, color: 0xb5432a, metal: 0.1, rough: 0.45 } as const;
const DARK = { q: 0, color: 0x6a2416, metal: 0.1, rough: 0.5 } as const;

export function makeCrabModel(scale: number): Model {
  const plan: Record<string, BonePlan[string]> = {
    root: [null, 0, 0, 0],
    body: ["root", 0, 0.32, 0],
    clL: ["body", -0.32, 0.05, 0.3],
    clR: ["body", 0.32, 0.05, 0.3],
  };
  const sideOf = (leg: number) => (leg < 3 ? -1 : 1);
  for (const i of LEGS) plan[`l${i}`] = ["body", 0.32 * sideOf(i), 0, -0.18 + 0.17 * (i % 3)];
  const bones = buildSkeleton(CRAB_BONES, plan);
  const geometry = bakeBeast("crab", bones, INDEX, (put, g) => {
    put("body", g.ball(0.42, 20, 12), { ...SHELL, scale: [1.15, 0.45, 0.9] });
    put("body", g.ball(0.36, 12, 8), { q: 0, color: 0xe0b090, pos: [0, -0.05, 0], scale: [1.1, 0.36, 0.85] });
    for (let i = 0; i < 7; i++)
      put("body", g.ball(0.05, 7, 5), {
        ...DARK,
        pos: [(i - 3) * 0.11, 0.165 - 0.008 * (i - 3) ** 2, 0.1 - 0.05 * Math.abs(i - 3)],
      });
    // Spikes round the rim of the shell.
    for (const side of [-1, 1]) {
      for (let i = 0; i < 4; i++) {
        const a = 0.25 + 0.4 * i;
        put("body", g.cone(0.035, 0.1, 5), {
          ...DARK,
          pos: [side * 0.48 * Math.cos(a), 0.015, 0.38 * Math.sin(a)],
          rot: [Math.PI / 2, 0, side * (a - Math.PI / 2)],
        });
      }
      put("body", g.capsule(0.02, 0.12, 6), { ...DARK, q: 0, pos: [side * 0.12, 0.2, 0.3] });
      put("body", g.ball(0.04, 8, 6), { q: 0, color: 0x111111, rough: 0.15, pos: [side * 0.12, 0.29, 0.31] });
    }
    for (const [claw, side, size] of [
      ["clL", -1, 1],
      ["clR", 1, 1.28],
    ] as const) {
      put(claw, g.capsule(0.055, 0.2, 7), { ...SHELL, pos: [side * 0.02, 0, 0.08], rot: [Math.PI / 2 - 0.3, 0, 0] });
      put(claw, g.ball(0.125 * size, 12, 9), { ...SHELL, pos: [0, 0.05, 0.27], scale: [0.75, 0.85, 1.2] });
      const tips: readonly (readonly [y: number, turn: number, r: number])[] = [
        [0.11, Math.PI / 2 - 0.22, 0.055],
        [0.0, Math.PI / 2 + 0.28, 0.045],
      ];
      for (const [y, turn, r] of tips) {
        put(claw, g.cone(r * size, 0.24 * size, 7), {
          ...DARK,
          pos: [0, y * size, 0.27 + 0.2 * size],
          rot: [turn, 0, 0],
        });
      }
    }
    // Thigh up and out, shin down to the ground.
    for (const i of LEGS) {
      const side = sideOf(i);
      put(`l${i}`, g.capsule(0.038, 0.2, 6), { ...SHELL, pos: [side * 0.13, 0.03, 0], rot: [0, 0, -side * 1.25] });
      put(`l${i}`, g.cone(0.04, 0.42, 6), {
        ...DARK,
        pos: [side * 0.31, -0.125, 0],
        rot: [Math.PI, 0, -side * 0.3],
      });
    }
  });
  return assembleBeast({ kind: "crab", bones, geometry, scale, height: 0.9, shadow: 0.6 });
}
