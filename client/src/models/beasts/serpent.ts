import type { Ring } from "../kit/loft";
import { type BonePlan, boneIndex, buildSkeleton } from "../people/skeleton";
import type { Model } from "../types";
import { ALONG, assembleBeast, bakeBeast, slice } from "./beast";

/** From the neck to the tip of the tail. */
export const SERPENT_LINKS = 10;
/** Length of one link, and how thick each is. */
const LINK = 0.52;
const GIRTH = [0.19, 0.2, 0.23, 0.26, 0.27, 0.26, 0.23, 0.19, 0.14, 0.09, 0.03] as const;

export const SERPENT_BONES = ["root", ...Array.from({ length: SERPENT_LINKS }, (_, i) => `s${i}`), "neck", "head"];
const INDEX = boneIndex(SERPENT_BONES);

const BACK = 0x4a5a2c;
const BELLY = 0xc0b078;
const MARK = 0x26301a;

/** A giant snake: the first link rises from the ground and carries the head, the others trail behind. */
export function makeSerpentModel(scale: number): Model {
  const plan: Record<string, BonePlan[string]> = { root: [null, 0, 0, 0], s0: ["root", 0, 0.25, 1.75] };
  for (let i = 1; i < SERPENT_LINKS; i++) plan[`s${i}`] = [`s${i - 1}`, 0, 0, -LINK];
  plan["neck"] = ["s0", 0, 0, 0];
  plan["head"] = ["neck", 0, 0.85, 0.55];
  const bones = buildSkeleton(SERPENT_BONES, plan);
  const geometry = bakeBeast(
    "serpente",
    bones,
    INDEX,
    (put, g) => {
      for (let i = 0; i < SERPENT_LINKS; i++) {
        const thick = GIRTH[i] as number;
        const next = GIRTH[i + 1] as number;
        // Links overlap, so that a bend shows no gap.
        const link: Ring[] = [
          slice(0.14, thick * 0.8, thick * 0.78),
          slice(0, thick, thick * 0.92, 0, { n: 2.4 }),
          slice(-LINK, next, next * 0.92, 0, { n: 2.4 }),
          slice(-LINK - 0.1, next * 0.75, next * 0.7),
        ];
        put(`s${i}`, g.loft(link, { seg: 12, ...ALONG }), { color: BACK });
        const belly = link.map((ring) => ({
          ...ring,
          p: [0, -0.16 * thick, ring.p[2]] as const,
          rx: ring.rx * 0.93,
          rz: ring.rz * 0.88,
        }));
        put(`s${i}`, g.loft(belly, { seg: 10, ...ALONG }), { color: BELLY });
        if (i < SERPENT_LINKS - 1)
          put(`s${i}`, g.ball(thick * 0.72, 6, 5), {
            color: MARK,
            pos: [0, thick * 0.42, -LINK / 2],
            scale: [0.8, 0.75, 1.15],
          });
      }
      // The raised neck, from the first link up to the head.
      const neck: Ring[] = [
        { p: [0, -0.02, -0.12], rx: 0.2, rz: 0.19 },
        { p: [0, 0.1, 0.18], rx: 0.2, rz: 0.19 },
        { p: [0, 0.38, 0.32], rx: 0.21, rz: 0.17 },
        { p: [0, 0.65, 0.34], rx: 0.24, rz: 0.14 },
        { p: [0, 0.86, 0.46], rx: 0.16, rz: 0.13 },
      ];
      put("neck", g.loft(neck, { seg: 12, front: [0, 0.3, -1] }), { color: BACK });
      const throat = neck.map((ring) => ({
        ...ring,
        p: [0, ring.p[1] - 0.02, ring.p[2] + 0.045] as const,
        rx: ring.rx * 0.8,
        rz: ring.rz * 0.9,
      }));
      put("neck", g.loft(throat, { seg: 10, front: [0, 0.3, -1] }), { color: BELLY });

      const skull: Ring[] = [
        slice(-0.18, 0.13, 0.11, 0),
        slice(0, 0.21, 0.13, 0.01),
        slice(0.2, 0.17, 0.1, -0.02),
        slice(0.42, 0.1, 0.065, -0.05),
      ];
      put("head", g.loft(skull, { seg: 12, ...ALONG }), { color: BACK });
      const jaw: Ring[] = [
        slice(-0.1, 0.15, 0.06, -0.09),
        slice(0.16, 0.15, 0.045, -0.13),
        slice(0.38, 0.08, 0.03, -0.13),
      ];
      put("head", g.loft(jaw, { seg: 10, ...ALONG }), { color: BELLY });
      for (const side of [-1, 1]) {
        put("head", g.ball(0.034, 7, 5), { q: 0, color: 0xffc030, emis: 0.4, pos: [side * 0.145, 0.055, 0.17] });
        put("head", g.cone(0.014, 0.1, 4), {
          q: 0,
          color: 0xf0ead8,
          pos: [side * 0.05, -0.12, 0.36],
          rot: [Math.PI, 0, 0],
        });
        put("head", g.cone(0.008, 0.14, 4), {
          q: 0,
          color: 0xa01a1a,
          pos: [side * 0.015, -0.09, 0.5],
          rot: [Math.PI / 2, 0, side * -0.2],
        });
      }
    },
    { scales: true },
  );
  return assembleBeast({ kind: "serpent", sub: "serpente", bones, geometry, scale, height: 1.35, shadow: 1.1 });
}
