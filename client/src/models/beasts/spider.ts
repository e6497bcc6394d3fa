/*
 * Builds a spider in one of several coats: a trunk of flesh over body and abdomen, a head with
 * eyes and jaws, and eight legs of two bones each. The leg measures serve twice, placing the knee
 * bones in the plan and ending the tubes drawn over them, so bones and skin stay joined. The type
 * picks the colours and the key of the bake, while shape and skeleton are the same for all. A
 * painter made for the chosen coat then adds the hairs and the mark on the back.
 */
import { type BufferAttribute, type BufferGeometry, Color } from "three";
import { smoothstep } from "../../base/numbers";
import { type Table, table } from "../../base/table";
import { tubeGeometry } from "../../render/geometry/shapes";
import { type BonePlan, boneIndex, buildSkeleton } from "../people/skeleton";
import type { Model } from "../types";
import { assembleBeast, bakeBeast } from "./beast";
import { cut, type Patch } from "./flesh";

const LEGS = [0, 1, 2, 3, 4, 5, 6, 7] as const;
/**
 * Each leg has a hip bone h and a knee bone k with the leg's number, and the pairs follow one
 * another: h0, k0, h1, k1.
 */
const SPIDER_BONES = ["root", "body", "abd", "head", ...LEGS.flatMap((i) => [`h${i}`, `k${i}`])];
const INDEX = boneIndex(SPIDER_BONES);

/** Legs 0 to 3 stand at -x. */
const sideOf = (leg: number) => (leg < 4 ? -1 : 1);
/** The legs fan out: each is turned about the vertical at rest. */
export const spiderFan = (leg: number): number => -sideOf(leg) * (0.6 - 0.4 * (leg % 4));

/** Thighs, body and shins, the warning on the back, and the eyes: of the woods' common spider, and of its kin. */
const COATS: Table<readonly [thigh: number, body: number, mark: number, eyes: number]> = table([
  ["aranha", [0x3a2a1e, 0x1e1612, 0xc0281a, 0xff2a1a]],
  // Nothing needs colour where there is no light.
  ["aranha_gruta", [0xc8c0b4, 0xa8a4a0, 0x4a6a9a, 0x6ab0ff]],
  ["aranha_brenhas", [0x8a7a2a, 0x4a5a22, 0xe0c030, 0xc8ff4a]],
]);
/** From hip to knee, and from there to the foot: outward and up. */
export const SPIDER_LEG = { thigh: [0.55, 0.32], shin: [0.35, -0.92] } as const;

/** From the spinnerets over the swollen abdomen and its waist to the jaws. */
export const SPIDER_BODY = [
  [-0.99, 0.72, -0.98, 0.66, 0.03, 1],
  [-0.92, 0.9, -0.9, 0.56, 0.17, 1],
  [-0.74, 1.05, -0.72, 0.46, 0.315, 1],
  [-0.52, 1.09, -0.52, 0.45, 0.36, 1],
  [-0.32, 1, -0.34, 0.5, 0.29, 1],
  [-0.2, 0.82, -0.22, 0.56, 0.14, 0.6],
  [-0.13, 0.74, -0.13, 0.56, 0.1, 0.2],
  [-0.02, 0.78, -0.02, 0.47, 0.21, 0],
  [0.12, 0.78, 0.12, 0.45, 0.225, 0],
  [0.24, 0.74, 0.24, 0.48, 0.17, 0],
  [0.34, 0.72, 0.34, 0.5, 0.145, 0],
  [0.43, 0.66, 0.43, 0.52, 0.1, 0],
] as const;

/** An hourglass on the back that warns from afar, and pale hairs along its sides. */
const painter =
  (mark: number, thigh: number) =>
  (geometry: BufferGeometry, patches: readonly Patch[]): void => {
    const position = geometry.getAttribute("position");
    const normal = geometry.getAttribute("normal");
    const ink = geometry.getAttribute("color") as BufferAttribute;
    // The hairs are the thigh colour at twice its brightness, so they suit each coat without an
    // entry of their own.
    const [red, hair, color] = [new Color(mark), new Color(thigh).multiplyScalar(2), new Color()];
    for (const { start, count } of patches) {
      for (let i = start; i < start + count; i++) {
        const [x, z] = [Math.abs(position.getX(i)), position.getZ(i)];
        const up = normal.getY(i);
        color.fromBufferAttribute(ink, i);
        // Hair shows where the surface faces sideways and fades out as it turns up or down. It
        // reaches half strength on the abdomen and a quarter ahead of z -0.15.
        color.lerp(hair, 0.5 * smoothstep(0.75, 0.2, Math.abs(up)) * (z < -0.15 ? 1 : 0.5));
        // The half width is smallest at z -0.62, with 0.05, and grows both ways: at z -0.92 or
        // -0.32 it is 0.146, which draws the hourglass. The colour is copied, not mixed, so its
        // edge is sharp and hides the hair beneath.
        if (z < -0.25 && up > 0 && x < 0.05 + 0.32 * Math.abs(z + 0.62)) color.copy(red);
        ink.setXYZ(i, color.r, color.g, color.b);
      }
    }
  };

export function makeSpiderModel(scale: number, type = "aranha"): Model {
  // An unknown type becomes the common spider. The key of the bake uses this resolved name too, so
  // a stray type shares that spider's key.
  const kin = COATS[type] ? type : "aranha";
  const [thighs, dark, mark, eyes] = COATS[kin]!;
  const plan: Record<string, BonePlan[string]> = {
    root: [null, 0, 0, 0],
    body: ["root", 0, 0.6, 0],
    abd: ["body", 0, 0.12, -0.35],
    head: ["body", 0, 0, 0.28],
  };
  const [out, up] = SPIDER_LEG.thigh;
  for (const i of LEGS) {
    // Hips stand 0.13 apart from front to back, from z 0.18 to -0.21. The last value turns the leg
    // at rest: on the left 0.6, 0.2, -0.2 and -0.6, on the right the same with opposite signs, so
    // the front legs reach ahead and the hind ones back.
    plan[`h${i}`] = ["body", 0.18 * sideOf(i), 0, 0.18 - 0.13 * (i % 4), spiderFan(i)];
    // Knee and foot offsets add up to the ground: 0.6 + 0.32 - 0.92 = 0. A change to the body's
    // height or to SPIDER_LEG has to keep that sum, or the feet float or sink.
    plan[`k${i}`] = [`h${i}`, out * sideOf(i), up, 0];
  }
  const bones = buildSkeleton(SPIDER_BONES, plan);
  const geometry = bakeBeast(
    `spider:${kin}`,
    bones,
    INDEX,
    (put, g, flesh) => {
      const body = SPIDER_BODY.map(([zu, yu, zl, yl, half, k]) => cut([zu, yu], [zl, yl], half, k));
      // The last number of each row blends the two bones: 0 follows the body, 1 the abdomen, and
      // the waist at 0.2 and 0.6 bends between them.
      flesh("trunk", ["body", "abd"], body, 14, { color: dark });
      for (const side of [-1, 1]) {
        // A cluster of eyes, the foremost the largest.
        for (const [x, y, z, r] of [
          [0.04, 0.06, 0.155, 0.032],
          [0.1, 0.075, 0.11, 0.022],
          [0.045, 0.115, 0.105, 0.02],
        ] as const)
          put("head", g.ball(r, 6, 4), { q: 0, color: eyes, emis: 0.5, pos: [side * x, y, z] });
        // Each jaw swings out to 0.075 and then curves in to 0.03, so the tips of the pair draw
        // together.
        const jaw = [
          { x: side * 0.05, y: -0.02, z: 0.12 },
          { x: side * 0.075, y: -0.08, z: 0.2 },
          { x: side * 0.06, y: -0.19, z: 0.215 },
          { x: side * 0.03, y: -0.28, z: 0.17 },
        ];
        put("head", tubeGeometry(jaw, 0.055, 0.006, 6), { q: 0, color: 0x120c08, rough: 0.25 });
      }
      for (const i of LEGS) {
        const side = sideOf(i);
        // The tube starts slightly inside the hip, arches above the straight line and ends exactly
        // at the knee bone. It is drawn straight out to the side, as the fan is already in the hip
        // bone's turn.
        const thigh = [
          { x: -0.04 * side, y: -0.02, z: 0 },
          { x: 0.26 * side, y: 0.2, z: 0 },
          { x: out * side, y: up, z: 0 },
        ];
        put(`h${i}`, tubeGeometry(thigh, 0.062, 0.038, 6), { color: thighs });
        // Starts at the knee bone itself, where the thigh ended, and runs out to the foot.
        const shin = [
          { x: 0, y: 0, z: 0 },
          { x: 0.16 * side, y: -0.16, z: 0 },
          { x: 0.29 * side, y: -0.5, z: 0 },
          { x: SPIDER_LEG.shin[0] * side, y: SPIDER_LEG.shin[1], z: 0 },
        ];
        put(`k${i}`, tubeGeometry(shin, 0.046, 0.008, 6), { color: dark });
        // A ball wider than both tubes covers the joint at whatever angle the knee bends.
        put(`k${i}`, g.ball(0.055, 6, 4), { color: mark });
        // Thorns on the knees.
        put(`k${i}`, g.cone(0.018, 0.13, 4), { color: dark, pos: [0.02 * side, 0.09, 0], rot: [0, 0, -0.5 * side] });
      }
    },
    { paint: painter(mark, thighs) },
  );
  // No sub is passed: the kinds of spider differ in their baked colours alone.
  return assembleBeast({ kind: "spider", bones, geometry, scale, height: 1.1, shadow: 0.9 });
}
