/*
 * Builds the giant snake from a chain of links that trail backward and a neck that rises from the
 * first of them. Two skins are laid in model space, one along the chain and one up the neck to the
 * head, and they overlap around the first link. Jaw, eyes, brows, fangs and tongue hang on the
 * head bone and are measured from it. The paint callback then decides for each vertex whether it
 * lies on the raised neck or on the ground, since back and belly face different ways there.
 */
import { type BufferAttribute, type BufferGeometry, Color } from "three";
import { smoothstep } from "../../base/numbers";
import { type BonePlan, boneIndex, buildSkeleton } from "../people/skeleton";
import type { Model } from "../types";
import { assembleBeast, bakeBeast } from "./beast";
import { type Cut, cut, type Patch } from "./flesh";

/** From the neck to the tip of the tail. */
export const SERPENT_LINKS = 10;
/** Length of one link, and how thick the body is at each joint. */
const LINK = 0.52;
/**
 * One entry for each joint, ends included, so it must stay one longer than SERPENT_LINKS: the last
 * cut of the body reads index 10.
 */
const GIRTH = [0.21, 0.23, 0.26, 0.285, 0.29, 0.275, 0.24, 0.195, 0.145, 0.09, 0.012] as const;
/** Where the first link lies. */
const FRONT = 1.75;

const CHAIN = Array.from({ length: SERPENT_LINKS }, (_, i) => `s${i}`);
const SERPENT_BONES = ["root", ...CHAIN, "neck", "head"];
const INDEX = boneIndex(SERPENT_BONES);

const BACK = 0x4a5a2c;

/** The raised neck with its hood, and the head. */
export const SERPENT_HEAD = [
  [1.45, 0.46, 1.45, 0.02, 0.235, 0],
  [1.66, 0.5, 1.78, 0.02, 0.23, 0],
  [1.82, 0.62, 2, 0.2, 0.205, 0.4],
  [1.93, 0.82, 2.1, 0.58, 0.24, 0.8],
  [1.99, 0.99, 2.13, 0.86, 0.3, 1],
  [2.05, 1.13, 2.16, 1, 0.26, 1.1],
  [2.13, 1.25, 2.23, 1.06, 0.16, 1.5],
  [2.22, 1.3, 2.3, 1.07, 0.15, 1.9],
  [2.34, 1.31, 2.38, 1.07, 0.18, 2],
  [2.48, 1.27, 2.49, 1.08, 0.16, 2],
  [2.62, 1.21, 2.62, 1.09, 0.115, 2],
  [2.74, 1.16, 2.74, 1.1, 0.078, 2],
  [2.79, 1.135, 2.79, 1.11, 0.03, 2],
] as const;

/** Dark diamonds along the back, and a belly of pale bars. */
function paint(geometry: BufferGeometry, patches: readonly Patch[]): void {
  const position = geometry.getAttribute("position");
  const normal = geometry.getAttribute("normal");
  const ink = geometry.getAttribute("color") as BufferAttribute;
  const [mark, belly, color] = [new Color(0x1c2412), new Color(0xc8b878), new Color()];
  for (const { start, count } of patches) {
    for (let i = start; i < start + count; i++) {
      const [x, z, up] = [position.getX(i), position.getZ(i), normal.getY(i)];
      // The thickest part of the trailing body is 1.86 * 0.29 = 0.54 high, so it stays just below
      // this limit. A thicker girth would be painted as neck.
      const raised = position.getY(i) > 0.55;
      // On the neck the throat looks ahead, not down.
      const below = raised ? normal.getZ(i) - 0.4 * up : -up;
      // One diamond for each 0.52 of length, the same as LINK. At z 0.26 the sine is 1, and the
      // mark is full out to x 0.25, where 1 - 0.55 leaves 0.45; at z 0 or 0.52 nothing is left of
      // it.
      const diamond = Math.abs(Math.sin((Math.PI * z) / 0.52)) - 2.2 * Math.abs(x);
      color.fromBufferAttribute(ink, i);
      // The mark belongs on the back, which looks up on the ground and to the rear on the neck.
      // From z 2.1 forward the head stays plain.
      if (z < 2.1) color.lerp(mark, smoothstep(0.1, 0.45, diamond) * smoothstep(0, 0.5, raised ? -normal.getZ(i) : up));
      // Laid on after the diamonds, so the belly covers them where the two meet.
      color.lerp(belly, smoothstep(0.25, 0.6, below));
      ink.setXYZ(i, color.r, color.g, color.b);
    }
  }
}

/** A giant snake: the first link rises from the ground and carries the head, the others trail behind. */
export function makeSerpentModel(scale: number): Model {
  const plan: Record<string, BonePlan[string]> = { root: [null, 0, 0, 0], s0: ["root", 0, 0.25, FRONT] };
  // Each link hangs 0.52 behind the one before, so a turn of one link swings all that follow.
  for (let i = 1; i < SERPENT_LINKS; i++) plan[`s${i}`] = [`s${i - 1}`, 0, 0, -LINK];
  // The neck starts at the very place of s0 but on a branch of its own: it can turn without
  // dragging the tail along.
  plan["neck"] = ["s0", 0, 0, 0];
  plan["head"] = ["neck", 0, 0.85, 0.55];
  const bones = buildSkeleton(SERPENT_BONES, plan);
  const geometry = bakeBeast(
    "serpente",
    bones,
    INDEX,
    (put, g, flesh) => {
      const body: Cut[] = [];
      // Two cuts for each link, at its joint and at its middle, and one more at the tip: 21 in
      // all.
      for (let i = 0; i <= 2 * SERPENT_LINKS; i++) {
        const link = i / 2;
        // At a joint both indices are equal and give its own girth; halfway the two neighbours are
        // averaged, as at link 1.5: (0.23 + 0.26) / 2 = 0.245.
        const girth = ((GIRTH[Math.floor(link)] as number) + (GIRTH[Math.ceil(link)] as number)) / 2;
        const z = FRONT - LINK * link;
        // A joint lies between two links.
        const k = Math.max(0, i % 2 ? Math.floor(link) : link - 0.5);
        // The lower point is at y 0 in every cut, so the body rests on the ground however thick it
        // is. The cut at link 1.5 has k 1 and follows s1 alone; the joint at link 2 has k 1.5,
        // between s1 and s2.
        body.push(cut([z, 1.86 * girth], [z, 0], girth, k, 0, { n: 2.3 }));
      }
      flesh("trunk", CHAIN, body, 12, { color: BACK });
      const neck = SERPENT_HEAD.map(([zu, yu, zl, yl, half, k]) => cut([zu, yu], [zl, yl], half, k));
      flesh("trunk", ["s0", "neck", "head"], neck, 14, { color: BACK });

      // These cuts are measured from the head bone, not in model space, because the loft is put
      // straight on that bone.
      const jaw = [
        cut([0, -0.02], [-0.02, -0.09], 0.14, 0),
        cut([0.2, -0.085], [0.18, -0.15], 0.12, 0),
        cut([0.4, -0.14], [0.39, -0.18], 0.06, 0),
      ].map((ring) => ({ ...ring, p: [0, ring.p[1], ring.p[2]] as const }));
      put("head", g.loft(jaw, { seg: 12, round: true }), { color: 0xc8b878 });
      for (const side of [-1, 1]) {
        put("head", g.ball(0.036, 7, 5), { q: 0, color: 0xffc030, emis: 0.4, pos: [side * 0.135, 0.12, 0.2] });
        // The slit of the pupil is set outward and ahead of the eye's centre, so that it breaks
        // through the surface of the ball.
        put("head", g.box(0.018, 0.05, 0.018), { q: 0, color: 0x0a0806, pos: [side * 0.165, 0.12, 0.215] });
        // Brows of horn.
        put("head", g.cone(0.05, 0.2, 5), {
          color: 0x2a341a,
          pos: [side * 0.13, 0.17, 0.16],
          rot: [-1.25, 0, -side * 0.2],
          scale: [1, 1, 0.6],
        });
        // Turned just over half a circle: the fangs point down, with their tips raked back.
        put("head", g.cone(0.017, 0.14, 5), {
          q: 0,
          color: 0xf0ead8,
          pos: [side * 0.05, -0.065, 0.4],
          rot: [Math.PI + 0.15, 0, 0],
        });
        // One prong on each side, turned outward, makes the forked tongue.
        put("head", g.cone(0.008, 0.26, 4), {
          q: 0,
          color: 0xa01a1a,
          pos: [side * 0.02, -0.07, 0.54],
          rot: [Math.PI / 2 + 0.15, 0, side * -0.16],
        });
      }
    },
    { scales: true, paint },
  );
  return assembleBeast({ kind: "serpent", sub: "serpente", bones, geometry, scale, height: 1.35, shadow: 1.1 });
}
