import { tubeGeometry } from "../../render/geometry/shapes";
import { type BonePlan, boneIndex, buildSkeleton } from "../people/skeleton";
import type { Model } from "../types";
import { assembleBeast, bakeBeast } from "./beast";

const LEGS = [0, 1, 2, 3, 4, 5, 6, 7] as const;
export const SPIDER_BONES = ["root", "body", "abd", "head", ...LEGS.flatMap((i) => [`h${i}`, `k${i}`])];
const INDEX = boneIndex(SPIDER_BONES);

/** Legs 0 to 3 stand at -x. */
const sideOf = (leg: number) => (leg < 4 ? -1 : 1);
/** The legs fan out: each is turned about the vertical at rest. */
export const spiderFan = (leg: number): number => -sideOf(leg) * (0.6 - 0.4 * (leg % 4));

const BROWN = 0x3a2a1e;
const DARK = 0x1e1612;
/** From hip to knee. */
const THIGH = [0.55, 0.32] as const;

export function makeSpiderModel(scale: number): Model {
  const plan: Record<string, BonePlan[string]> = {
    root: [null, 0, 0, 0],
    body: ["root", 0, 0.6, 0],
    abd: ["body", 0, 0.12, -0.35],
    head: ["body", 0, 0, 0.28],
  };
  for (const i of LEGS) {
    plan[`h${i}`] = ["body", 0.18 * sideOf(i), 0, 0.18 - 0.13 * (i % 4), spiderFan(i)];
    plan[`k${i}`] = [`h${i}`, THIGH[0] * sideOf(i), THIGH[1], 0];
  }
  const bones = buildSkeleton(SPIDER_BONES, plan);
  const geometry = bakeBeast("spider", bones, INDEX, (put, g) => {
    put("body", g.ball(0.25, 12, 10), { color: BROWN, scale: [1, 0.7, 1.1] });
    put("abd", g.ball(0.38, 16, 12), { color: DARK, scale: [0.95, 0.85, 1.25], pos: [0, 0.03, -0.12] });
    for (let i = 0; i < 3; i++) {
      put("abd", g.ball(0.1 - 0.02 * i, 8, 5), {
        q: 0,
        color: 0xb8241a,
        emis: 0.15,
        pos: [0, 0.335 - 0.035 * i - 0.02 * i * i, -0.08 - 0.16 * i],
        scale: [1, 0.25, 0.6],
        rot: [-0.25 - 0.15 * i, 0, 0],
      });
    }
    put("head", g.ball(0.16, 10, 8), { color: BROWN });
    for (const side of [-1, 1]) {
      for (const row of [0, 1]) {
        put("head", g.ball(0.028, 6, 5), {
          q: 0,
          color: 0xff2a1a,
          emis: 0.6,
          pos: [side * (0.04 + 0.045 * row), 0.05 + 0.035 * row, 0.145 - 0.015 * row],
        });
      }
      put("head", g.cone(0.035, 0.16, 5), {
        q: 0,
        color: 0x0e0a08,
        rough: 0.3,
        pos: [side * 0.055, -0.1, 0.16],
        rot: [0.85 * Math.PI, 0, 0],
      });
    }
    const rise = Math.atan2(THIGH[1], THIGH[0]);
    for (const i of LEGS) {
      const side = sideOf(i);
      put(`h${i}`, g.capsule(0.045, Math.hypot(...THIGH), 7), {
        color: BROWN,
        pos: [(THIGH[0] / 2) * side, THIGH[1] / 2, 0],
        rot: [0, 0, -side * (Math.PI / 2 - rise)],
      });
      const shin = [
        { x: 0, y: 0, z: 0 },
        { x: 0.25 * side, y: -0.35, z: 0 },
        { x: 0.35 * side, y: -0.92, z: 0 },
      ];
      put(`k${i}`, tubeGeometry(shin, 0.042, 0.01, 6), { color: DARK });
      put(`k${i}`, g.ball(0.05, 6, 5), { color: DARK });
    }
  });
  return assembleBeast({ kind: "spider", bones, geometry, scale, height: 1.1, shadow: 0.9 });
}
