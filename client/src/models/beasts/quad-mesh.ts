/*
 * Builds the mesh of a four-legged animal from lofts, balls and cones, handing each piece to put
 * under a part name together with its look. addQuadruped sets the order, and every step gets the
 * same QuadSculpt, which carries the measures, the palette, the geometry tools and put itself.
 * Neck, tail and leg pieces are laid out around origins of their own, so their coordinates start
 * near zero rather than at their place on the animal. The legs also borrow the motion code's
 * solver, because the feet must be modelled to suit the pose in which the leg rests.
 */
import type { BufferGeometry } from "three";
import type { Ring } from "../kit/loft";
import { makeLeg, solveLeg } from "../motion/legs";
import { ALONG, slice } from "./beast";
import { addQuadExtras } from "./quad-extras";
import { addQuadHead, type QuadSculpt } from "./quad-heads";
import { hockSlack, shankLength } from "./quad-skeleton";

/** The whole four-legged animal. Lofts along z: half-widths first, then half-heights. */
export function addQuadruped(s: QuadSculpt): void {
  // A sheep gets no trunk here, while its neck, head, tail and legs are still built. Other kinds
  // of wool pass this test and get the ordinary trunk.
  if (s.shape.wool !== "sheep") addTrunk(s);
  addNeck(s);
  addQuadHead(s);
  addTail(s);
  for (const leg of ["fl", "fr", "bl", "br"] as const) addLeg(s, leg);
  addQuadExtras(s);
}

/** Rump, waist, belly and breast in one piece: nothing bends between the two pairs of legs. */
function addTrunk({ put, g, shape, palette }: QuadSculpt): void {
  const { bodyR: l, chestR: c, bodyLen: h, len } = shape;
  // The chest slices were spaced for a length of 1.75, and d stretches them in proportion. With
  // len 1.75, d is 1 and front is 0.7, so they run from z 0.2 to 1.06. The rump and belly slices
  // scale with bodyLen instead. Keep the list rising in z when either measure changes, or the loft
  // folds back through itself.
  const d = len / 1.75;
  const front = 0.4 * len;
  const trunk = [
    slice(-0.73 * h, 0.28 * l, 0.4 * l, 0.14 * l),
    slice(-0.65 * h, 0.7 * l, 0.78 * l, 0.09 * l),
    slice(-0.46 * h, 0.95 * l, 0.98 * l, 0.04 * l, { f: 0.05, s: 0.06 }),
    slice(-0.16 * h, 0.86 * l, 0.88 * l, 0.04 * l),
    slice(front - 0.5 * d, 0.9 * l, 0.94 * l, -0.01 * l, { b: 0.06 }),
    slice(front - 0.24 * d, 0.92 * c, 0.98 * c, 0.01, { b: 0.12 }),
    slice(front - 0.02 * d, 0.93 * c, 1.04 * c, 0.02, { b: 0.14 }),
    slice(front + 0.17 * d, 0.78 * c, 0.92 * c, 0.03 + 0.03 * c),
    slice(front + 0.3 * d, 0.52 * c, 0.7 * c, 0.03 + 0.13 * c),
    slice(front + 0.36 * d, 0.26 * c, 0.4 * c, 0.03 + 0.2 * c),
  ];
  // Any wool that gets this far takes the second colour, and a bare hide takes the first.
  put("body", g.loft(trunk, { seg: 18, ...ALONG }), { color: palette[shape.wool ? 1 : 0] });
}

function addNeck({ put, g, shape, palette }: QuadSculpt): void {
  const [hy, hz] = shape.head;
  const slim = shape.taper ? 1 : 0.85;
  const woolly = shape.wool === "llama";
  const feathers =
    shape.headKind === "eagle"
      ? ({ q: 0, rough: 0.92, color: palette[1] } as const)
      : { color: palette[woolly ? 1 : 0] };
  // Each row holds t, the share of the way to the head, and two factors on neckR. At t 0 the
  // centre lies 0.1 below and behind the origin, which sinks the root into the trunk; at t 0.98 it
  // stops just short of the head. With a head height of 0.5, the ring at 0.3 sits at -0.07 + 0.15
  // = 0.08.
  const rings: Ring[] = (
    [
      [0, 1.5, 1.9],
      [0.3, 1.2, 1.55],
      [0.65, 0.95, 1.22],
      [0.98, 0.85, 1],
    ] as const
  ).map(([t, kx, kz]) => ({
    p: [0, -0.1 * (1 - t) + hy * t, -0.1 * (1 - t) + hz * t],
    rx: shape.neckR * kx,
    rz: shape.neckR * kz * slim,
    n: 2.2,
    f: shape.mane ? 0.12 : 0.05,
  }));
  put("neck", g.loft(rings, { seg: 14, front: [0, 0.4, -1] }), feathers);
  if (shape.headKind === "dog") {
    // The ruff that makes a wolf's neck as broad as its skull.
    put("neck", g.ball(1.45 * shape.neckR, 10, 7), {
      color: palette[1],
      pos: [0, 0.01, 0.02],
      scale: [0.92, 1.1, 1],
    });
  }
}

function addTail({ put, g, shape, palette }: QuadSculpt): void {
  const { tail } = shape;
  if (!tail) return;
  // Turns shares of the tail's length into rings: t runs backward, hence the minus, and up is a
  // share of the length too, while r stays in plain units. A negative t puts the first ring
  // forward of the origin, inside the rump.
  const along = (list: readonly (readonly [t: number, up: number, r: number])[]): Ring[] =>
    list.map(([t, up, r]) => slice(-t * tail, r, r, up * tail));
  switch (shape.tailKind) {
    case "hair": {
      const fire = shape.mane === "fire";
      const hair = [
        { p: [0, 0.02, 0.04], rx: 0.05, rz: 0.05 },
        { p: [0, -0.02, -0.12], rx: 0.07, rz: 0.07 },
        { p: [0, -0.4 * tail, -0.24], rx: 0.085, rz: 0.09 },
        { p: [0, -0.95 * tail, -0.2], rx: 0.03, rz: 0.04 },
      ] as const;
      put("tail", g.loft(hair, { seg: 8, front: [0, 0, -1] }), {
        q: 0,
        color: fire ? 0xff5a10 : palette[1],
        emis: fire ? 0.35 : 0,
      });
      return;
    }
    case "brush": {
      // This tail and the thin one have fixed sizes. For them shape.tail only decides whether
      // there is a tail at all, so changing its value does not lengthen them.
      const brush = [
        slice(0.04, 0.035, 0.035, 0),
        slice(-0.12, 0.055, 0.055, -0.07),
        slice(-0.26, 0.085, 0.085, -0.19),
        slice(-0.36, 0.07, 0.07, -0.32),
        slice(-0.4, 0.015, 0.015, -0.43),
      ];
      put("tail", g.loft(brush, { seg: 9, front: [0, 1, -0.4] }), { color: palette[0] });
      return;
    }
    case "thin": {
      const thin = [
        slice(0.04, 0.042, 0.042, 0),
        slice(-0.1, 0.036, 0.036, -0.07),
        slice(-0.26, 0.032, 0.032, -0.17),
        slice(-0.44, 0.03, 0.03, -0.21),
        slice(-0.6, 0.03, 0.03, -0.18),
        slice(-0.73, 0.03, 0.03, -0.08),
        slice(-0.8, 0.024, 0.024, 0.04),
      ];
      put("tail", g.loft(thin, { seg: 8, ...ALONG }), { color: palette[0] });
      return;
    }
    case "scale": {
      const thick = shape.bodyR * 0.62;
      // The drop is a share of the tail's length. At 0.36 and a length of 1, the tail is lowest at
      // -0.36 and its tip lifts a little to -0.342.
      const drop = shape.headKind === "croc" ? 0.1 : 0.36;
      const rings = along([
        [-0.06, 0, thick],
        [0.2, -0.35 * drop, thick * 0.72],
        [0.5, -0.8 * drop, thick * 0.42],
        [0.8, -drop, thick * 0.22],
        [1, -0.95 * drop, thick * 0.06],
      ]);
      put("tail", g.loft(rings, { seg: 10, ...ALONG }), { color: palette[0] });
      return;
    }
    case "tuft": {
      const cord = [
        { p: [0, 0.02, 0.03], rx: 0.035, rz: 0.035 },
        { p: [0, -0.1, -0.11], rx: 0.025, rz: 0.025 },
        { p: [0, -0.85 * tail, -0.15], rx: 0.018, rz: 0.018 },
      ] as const;
      put("tail", g.loft(cord, { seg: 7, front: [0, 0, -1] }), { color: palette[0] });
      put("tail", g.ball(0.055, 7, 5), {
        q: 0,
        color: shape.headKind === "eagle" ? palette[2] : palette[1],
        pos: [0, -0.95 * tail, -0.15],
        scale: [1, 2, 1],
      });
      return;
    }
    default:
      // Any other kind gets a stub whose radius follows the tail measure. The pale colour needs
      // antlers and no wool; all others use the second colour.
      put("tail", g.ball(0.6 * tail, 7, 5), {
        color: shape.wool || !shape.antlers ? palette[1] : 0xf0e8d8,
        pos: [0, 0.01, -0.04],
        scale: [0.8, 1.1, 0.8],
      });
  }
}

/**
 * Makes one leg as two parts, named by the leg plus u for the upper and l for the lower, so "bl"
 * gives "blu" and "bll". The foot goes into the lower part and has to be fitted to the end of the
 * shank.
 */
function addLeg({ put, g, shape, palette }: QuadSculpt, leg: "fl" | "fr" | "bl" | "br"): void {
  const hind = leg.startsWith("b");
  const [thick, thin] = shape.legR;
  const half = 0.5 * shape.legH;
  // A hind shank is longer than the plain shank length by the slack of the hock. That surplus is
  // what lets the leg bend while its foot is still on the ground.
  const shank = shankLength(shape, hind) + (hind ? hockSlack(shape) : 0);
  const m = hind ? 1.25 : 1;
  const coat = { color: palette[0] };
  const ring = (y: number, z: number, rx: number, rz: number, more: Partial<Ring> = {}): Ring => ({
    ...more,
    p: [0, y, z],
    rx,
    rz,
  });
  // A heavy animal's haunch does not stand out behind its rump.
  const deep = Math.min(1.75 * m * thick, (hind ? 0.44 : 0.6) * shape.bodyR);
  const lean = hind ? 0.02 : 0;
  // The upper loft runs 6 percent past the thigh's length, and the lower one starts above its own
  // origin. This overlap keeps the joint closed when it bends.
  const upper = [
    ring(0.12, lean, 0.8 * m * thick, 0.65 * deep),
    ring(0, lean, 1.25 * m * thick, deep, { b: hind ? 0.1 : 0 }),
    ring(-0.45 * half, 0.4 * lean, 1.08 * m * thick, 1.25 * m * thick),
    ring(-0.9 * half, 0, 0.82 * thick, 0.95 * thick),
    ring(-1.06 * half, 0, 0.62 * thick, 0.75 * thick),
  ];
  put(`${leg}u`, g.loft(upper, { seg: 12, round: true }), coat);
  const stocking = shape.feet === "hoof" && !shape.antlers && !shape.patches ? { color: palette[2] } : coat;
  const lower = [
    ring(0.12 * half, 0, 0.7 * thin, 0.9 * thin),
    ring(0.02 * half, 0, 1.2 * thin, 1.45 * thin),
    ring(-0.2 * shank, 0, 1.02 * thin, 1.2 * thin),
    ring(-0.5 * shank, 0, 0.8 * thin, 0.95 * thin),
    ring(-0.8 * shank, 0, 0.9 * thin, 1.02 * thin),
    ring(-0.92 * shank, 0, 1.1 * thin, 1.2 * thin),
  ];
  put(`${leg}l`, g.loft(lower, { seg: 10, round: true }), stocking);

  // Hind shanks lean forward at rest, and still the foot stands level.
  const bent = makeLeg();
  // Solves the resting pose with the same lengths as the mesh. The drop leaves out the hock's
  // slack, so a hind leg has to fold to fit: half 0.4, plain shank 0.4 and slack 0.05 give bones
  // of 0.85 over a drop of 0.8.
  bent.upper = half;
  bent.lower = shank;
  bent.drop = half + shankLength(shape, hind);
  bent.fore = hind ? -0.02 : 0.02;
  solveLeg(bent, hind);
  const turn = -(bent.thigh + bent.knee);
  // Turns a foot back by the sum of both joint angles. Lifting it by shank first puts the end of
  // the shank on the axis, so the foot pivots there and stays attached; rotating without the two
  // shifts would swing it around the knee.
  const level = (geometry: BufferGeometry) => geometry.translate(0, shank, 0).rotateX(turn).translate(0, -shank, 0);
  if (shape.feet === "hoof" || shape.feet === "fire") {
    const hoof = [
      ring(-0.9 * shank, 0.008, 1.15 * thin, 1.25 * thin, { n: 2.6 }),
      ring(-shank, 0.018, 1.42 * thin, 1.62 * thin, { n: 2.6 }),
    ];
    const look =
      shape.feet === "fire"
        ? ({ q: 3, color: 0xff5a10, metal: 0, emis: 0.4 } as const)
        : ({ q: 3, color: 0x1a1410, metal: 0, rough: 0.55 } as const);
    put(`${leg}l`, level(g.loft(hoof, { seg: 12 })), look);
    return;
  }
  const k = thin / 0.07;
  const flat = 0.3;
  // Each centre stands 0.7 of its half-height above the end of the shank, so the flattened
  // undersides share one level although the paw gets lower toward the toes. Stations along the
  // foot scale with k, which is 1 for a thin of 0.07.
  const paw = (
    [
      [-0.045, 1, 1],
      [0.02, 1.32, 1],
      [0.085, 1.35, 0.72],
      [0.13, 1, 0.42],
    ] as const
  ).map(([at, rx, rz]) => ({
    p: [0, -shank + (1 - flat) * rz * thin, at * k] as const,
    rx: rx * thin,
    rz: rz * thin,
    n: 2.6,
    flat,
  }));
  put(`${leg}l`, level(g.loft(paw, { seg: 10, ...ALONG })), { color: palette[2] });
  if (shape.feet !== "claw") return;
  for (const toe of [-1, 0, 1]) {
    // The quarter turn lays the cone forward, and the extra 0.25 radians dip its point by about 14
    // degrees. It goes through the same levelling as the paw, or the claws would part from the
    // toes.
    const claw = g
      .cone(0.2 * thin, 0.9 * thin, 4)
      .rotateX(Math.PI / 2 + 0.25)
      .translate(toe * 0.65 * thin, -shank + 0.22 * thin, 0.145 * k);
    put(`${leg}l`, level(claw), { q: 0, color: 0x1a1410 });
  }
}
