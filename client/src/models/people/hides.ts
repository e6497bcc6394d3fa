/*
 * Studs a body with lumps that change its outline: boulders, fur, flames or shards, as `opts.hide`
 * says. Fixed tables give trunk and limb places, a crown is worked out from the head's measures,
 * and one loop turns each row into geometry on its bone. A single random stream with a fixed seed
 * runs through that loop, so the order of rows and draws decides how each lump looks.
 */
import { IcosahedronGeometry } from "three";
import { makeRng } from "../../base/random";
import type { HeadFrame } from "./face";
import { METAL, type Sculpt, SKIN, shade } from "./sculpt";
import { SIDE, SIDES } from "./skeleton";

/** Boulders, shards, flames or tufts: bone, place, size, and the lean outward. */
type Lump = readonly [bone: string, x: number, y: number, z: number, size: number, lean: number];

const TRUNK: readonly Lump[] = [
  ["chest", 0.09, 0.3, -0.09, 0.1, 0.3],
  ["chest", -0.1, 0.27, -0.1, 0.11, -0.35],
  ["chest", 0, 0.16, -0.13, 0.12, 0],
  ["chest", 0.1, 0.17, 0.09, 0.085, 0.2],
  ["chest", -0.1, 0.19, 0.09, 0.08, -0.2],
  ["hips", 0.1, 0.02, 0.06, 0.09, 0.2],
  ["hips", -0.11, 0, 0.05, 0.085, -0.2],
];

/**
 * `out` carries the side's sign into both x and lean, so one set of rows serves left and right.
 */
const limbs = (side: "L" | "R"): readonly Lump[] => {
  const out = SIDE[side];
  return [
    [`sh${side}`, out * 0.03, 0.05, 0, 0.1, out * 0.5],
    [`sh${side}`, out * 0.045, -0.13, 0.01, 0.065, out * 0.9],
    [`el${side}`, out * 0.03, -0.1, 0, 0.07, out * 1.1],
    [`el${side}`, out * 0.02, -0.22, 0.01, 0.065, out * 1.2],
    [`leg${side}`, out * 0.05, -0.16, 0.02, 0.08, out * 1.3],
    [`kn${side}`, out * 0.01, -0.02, 0.05, 0.06, out * 0.2],
    [`kn${side}`, out * 0.02, -0.3, 0.01, 0.06, out * 1.2],
  ];
};

/** Covers a body that is no flesh: it must be known by its outline, not by its colour alone. */
export function addHide(s: Sculpt, { v, Hc }: HeadFrame): void {
  // Ordinary bodies have no hide and get nothing from here.
  const { hide } = s.opts;
  if (!hide) return;
  const { shapes, put, P } = s;
  const b = P.bulk;
  // The seed is constant, so a body looks the same each time it is built. An extra draw or a moved
  // row changes all lumps after it.
  const chance = makeRng(7);
  // Divided by bulk because the loop multiplies by it again: the first lump ends at 0.42 v
  // whatever the bulk, so the crown follows the head's size.
  const crown: Lump[] = [
    ["head", 0, (Hc + 1.02 * v) / b, (-0.1 * v) / b, (0.42 * v) / b, 0],
    ["head", (0.5 * v) / b, (Hc + 0.8 * v) / b, (-0.2 * v) / b, (0.32 * v) / b, 0.5],
    ["head", (-0.5 * v) / b, (Hc + 0.8 * v) / b, (-0.2 * v) / b, (0.32 * v) / b, -0.5],
  ];
  // Fur leaves the crown out, so the head keeps its own outline.
  for (const [bone, x, y, z, size, lean] of [
    ...TRUNK,
    ...limbs("L"),
    ...limbs("R"),
    ...(hide === "fur" ? [] : crown),
  ]) {
    const tall = bone.length > 3 || bone === "head";
    // Bulk widens x and z. Height is scaled for the head alone, to undo the division in `crown`;
    // other heights are used as written.
    const pos = [x * b, tall ? y * (bone === "head" ? b : 1) : y, z * b] as const;
    const turn = 0.6 * chance() - 0.3;
    const tone = shade(s.skin, 0.72 + 0.4 * chance());
    if (hide === "rock") {
      put(bone, new IcosahedronGeometry(size * b), {
        q: METAL,
        color: tone,
        metal: 0,
        rough: 0.95,
        pos,
        rot: [turn * 3, turn * 5, lean * 0.4],
        scale: [1, 0.78, 0.9],
      });
    } else if (hide === "fur") {
      // Shaggy locks that hang down from a round shoulder of fur.
      const r = size * b;
      // These shadow the row's x, y and z: the tuft is drawn in toward the bone and raised by a
      // quarter of its radius, and `room` below counts from this raised y.
      const [x, y, z] = [pos[0] * 0.8, pos[1] + 0.25 * r, pos[2] * 0.75];
      put(bone, shapes.dome(r, Math.PI / 2, 11, 2), {
        ...s.coat,
        color: shade(s.cloth, 0.98),
        pos: [x, y, z],
        scale: [1, 0.75, 1],
      });
      // On the shins it ends above the ankle.
      const room = bone.startsWith("kn") ? 0.43 * P.legL + y : 1;
      for (let i = 0; i < 3; i++) {
        const around = (Math.PI / 1.5) * (i + turn);
        // With bulk and `legL` 1, the lower shin tuft (r = 0.06) sits at y = -0.285, so room is
        // 0.145: a lock of 0.12 fits, one of 0.17 is cut to 0.145.
        const long = Math.min((2 + 0.9 * chance()) * r, room);
        // Taking half the length off y keeps the upper end at 0.12 r above the tuft's centre,
        // however long the lock is; the half turn points it down.
        put(bone, shapes.cone(0.82 * r, long, 5), {
          ...s.coat,
          color: shade(s.cloth, 0.78 + 0.24 * chance()),
          pos: [x + 0.36 * r * Math.cos(around), y + 0.12 * r - long / 2, z + 0.36 * r * Math.sin(around)],
          rot: [Math.PI - 0.12 * Math.sin(around), 0, -0.12 * Math.cos(around)],
        });
      }
    } else {
      // Any hide other than rock and fur lands here; all but "fire" become four-sided shards.
      // Lumps behind the bone tilt back and the rest forward, while the negated lean tips them
      // outward.
      const fire = hide === "fire";
      put(bone, shapes.cone(size * (fire ? 0.6 : 0.42) * b, size * (fire ? 2.6 : 2.9) * b, fire ? 5 : 4), {
        q: fire ? SKIN : METAL,
        color: fire ? (chance() < 0.5 ? 0xff7a10 : 0xff3a08) : tone,
        metal: 0,
        rough: fire ? 0.9 : 0.12,
        emis: fire ? 0.4 : 0.12,
        pos,
        rot: [turn + (z < 0 ? -0.45 : 0.3), 0, -lean * 0.8],
      });
    }
  }
  for (const side of SIDES) {
    if (hide === "fire") continue;
    // Hands like clubs.
    put(`ha${side}`, shapes.ball(0.062 * b, 7, 5), { ...s.bare, pos: [0, -0.07, 0.01], scale: [1, 1.2, 1.1] });
  }
}
