/*
 * Sculpts a troll and a yeti over the same trunk, arm and leg cuts and the same proportions, so a
 * change to those tables alters both. Each maker lays its skin or fur over the cuts, adds the
 * shared hands, feet and face, and then its own pieces on top. Details of the head and trunk are
 * placed by absolute numbers fitted to the trunk cuts and have to move with them. A painter from
 * weathered runs over the finished geometry and skips what glows or is nearly black.
 */
import { type BufferAttribute, type BufferGeometry, Color } from "three";
import { valueNoise } from "../../base/noise";
import { smoothstep } from "../../base/numbers";
import type { Look } from "../beasts/beast";
import { cut } from "../beasts/flesh";
import { SIDE, SIDES } from "../people/skeleton";
import type { Model } from "../types";
import { addLimbs, addTrunk, type BruteSculpt, type LimbCut, limbCuts, makeBrute, type TrunkCut } from "./brute";

/**
 * The arm and leg cuts are fractions between joints and follow these numbers. The trunk cuts, the
 * feet and the face are absolute and do not.
 */
const P = { bulk: 1.9, legL: 1.05, armL: 1.35, headS: 1 } as const;

/** Bent under its own shoulders: the head hangs before the chest, the back rises behind it. */
const TRUNK: readonly TrunkCut[] = [
  [0.08, 0.84, -0.1, 0.86, 0.12, 0],
  [0.21, 0.93, -0.21, 0.95, 0.28, 0],
  [0.31, 1.07, -0.24, 1.1, 0.34, 0.6],
  [0.34, 1.22, -0.22, 1.28, 0.345, 1.4],
  [0.29, 1.38, -0.25, 1.5, 0.38, 2],
  [0.26, 1.49, -0.29, 1.71, 0.41, 2],
  [0.25, 1.55, -0.22, 1.87, 0.34, 2.1],
  [0.26, 1.57, -0.08, 1.96, 0.22, 2.6],
  [0.29, 1.56, 0.06, 2.01, 0.15, 3.6],
  [0.33, 1.545, 0.19, 2.035, 0.155, 4],
  [0.38, 1.535, 0.33, 1.985, 0.155, 4],
  [0.43, 1.535, 0.42, 1.88, 0.135, 4],
  [0.48, 1.55, 0.47, 1.77, 0.105, 4],
  [0.5, 1.58, 0.5, 1.69, 0.06, 4],
];
/**
 * The cuts beyond 2 lie past the hand joint and form the palm. Their last number, 3, binds them
 * wholly to the hand, while 1.35 or 2.3 lies between two bones and lets the skin bend there.
 */
const ARM: readonly LimbCut[] = [
  [-0.4, -0.12, 0.08, 0.12, 0.06, 0],
  [-0.18, -0.05, 0.16, 0.18, 0.14, 0.3],
  [0.15, 0, 0.17, 0.17, 0.145, 0.85],
  [0.55, 0.01, 0.135, 0.14, 0.115, 1],
  [0.92, 0.01, 0.11, 0.13, 0.1, 1.35],
  [1.15, 0.015, 0.14, 0.14, 0.13, 1.9],
  [1.5, 0.015, 0.14, 0.12, 0.125, 2],
  [1.88, 0.01, 0.09, 0.08, 0.075, 2.3],
  [2.08, 0.01, 0.11, 0.08, 0.065, 3],
  [2.32, 0, 0.13, 0.06, 0.07, 3],
  [2.52, -0.015, 0.1, 0.05, 0.05, 3],
];
/**
 * Ends at the ankle, standing 0.01 out. The foot is a separate skin with the same offset.
 */
const LEG: readonly LimbCut[] = [
  [-0.15, -0.05, 0.12, 0.15, 0.1, 0],
  [0.08, 0, 0.185, 0.2, 0.165, 0.4],
  [0.45, 0.01, 0.18, 0.17, 0.155, 1],
  [0.85, 0.015, 0.13, 0.12, 0.115, 1.1],
  [1, 0.015, 0.14, 0.11, 0.115, 1.5],
  [1.3, 0.015, 0.11, 0.145, 0.115, 2],
  [1.75, 0.01, 0.085, 0.1, 0.085, 2],
  [2, 0.01, 0.09, 0.12, 0.09, 2.6],
];

const DARK: Look = { q: 0, color: 0x14100c, rough: 0.5 };

/** Broad feet with toes, and fingers that reach for you. */
function addHandsAndFeet(s: BruteSculpt, skin: Look, nails: Look): void {
  const { fix, g, heightOf, asideOf } = s;
  for (const side of SIDES) {
    const x = asideOf(`leg${side}`) + 0.01 * SIDE[side];
    // No longer than people's: toes that reach far ahead drag over the ground.
    const foot = [
      cut([-0.1, 0.11], [-0.11, 0.012], 0.07, 0, x, { n: 2.4 }),
      cut([0, 0.17], [0, 0], 0.1, 0, x, { n: 2.4 }),
      cut([0.1, 0.125], [0.1, 0], 0.122, 0, x, { n: 2.6 }),
      cut([0.175, 0.085], [0.175, 0.005], 0.118, 0, x, { n: 2.6 }),
      cut([0.21, 0.06], [0.21, 0.02], 0.085, 0, x, { n: 2.6 }),
    ];
    // The cuts run from heel to toe, each from its upper edge to its lower. With a single bone in
    // the chain the place is 0 throughout, so the foot turns stiffly as one piece.
    s.flesh("leg", [`ft${side}`], foot, 8, skin);
    // A little more than a quarter turn about x lays the cone forward with its tip slightly down.
    for (const toe of [-1, 0, 1])
      fix(`ft${side}`, g.cone(0.026, 0.08, 4), {
        ...nails,
        pos: [x + 0.065 * toe, 0.05, 0.215],
        rot: [Math.PI / 2 + 0.2, 0, 0],
      });
    const hand = heightOf(`ha${side}`);
    const arm = asideOf(`ha${side}`);
    for (const finger of [-1, 0, 1, 2]) {
      // The last is the thumb.
      const thumb = finger === 2;
      // Three fingers stand in a row from front to back, at z -0.01, 0.045 and 0.1. The thumb sits
      // higher on the palm and further toward the body.
      const pos = thumb
        ? ([arm - 0.07 * SIDE[side], hand - 0.09, 0.09] as const)
        : ([arm - 0.01 * SIDE[side], hand - 0.2, 0.045 + 0.055 * finger] as const);
      // About half a turn about x points the tip downward.
      fix(`ha${side}`, g.cone(0.033, thumb ? 0.15 : 0.17, 5), {
        ...skin,
        pos,
        rot: [Math.PI + (thumb ? 0.4 : 0.1), 0, -0.25 * SIDE[side]],
      });
    }
  }
}

/** Small eyes deep under one brow, and the ears. */
function addFace({ fix, g }: BruteSculpt, skin: Look, glow: number, ears: number): void {
  // The capsule is upright by itself; the quarter turn about z lays it across the face.
  fix("head", g.capsule(0.045, 0.2, 7, 2), {
    ...skin,
    pos: [0, 1.9, 0.415],
    rot: [0, 0, Math.PI / 2],
    scale: [0.8, 1, 1.1],
  });
  for (const side of [-1, 1]) {
    fix("head", g.ball(0.036, 7, 5), { ...DARK, pos: [side * 0.07, 1.845, 0.42], scale: [1.2, 0.9, 0.7] });
    // The glowing ball is smaller than the dark one but set further forward: its front reaches
    // 0.457, the socket's about 0.445, so a bright pupil shows in a dark ring.
    fix("head", g.ball(0.02, 7, 5), { q: 0, color: glow, emis: 0.4, pos: [side * 0.07, 1.845, 0.437] });
    // The length doubles as a switch: 0 means no ears. Longer ears also move out and up, as the
    // cone is placed by its middle: a length of 0.3 puts it 0.26 from the centre line.
    if (ears)
      fix("head", g.cone(0.055, ears, 5), {
        ...skin,
        pos: [side * (0.14 + 0.4 * ears), 1.86 + 0.12 * ears, 0.22],
        rot: [0, 0, -side * 1.25],
        scale: [1, 1, 0.45],
      });
  }
}

/** Shades a skin by height, side and chance; what glows or is dark stays as it is. */
const weathered =
  (back: number, low: number) =>
  (geometry: BufferGeometry): void => {
    const position = geometry.getAttribute("position");
    const normal = geometry.getAttribute("normal");
    const ink = geometry.getAttribute("color") as BufferAttribute;
    const pbr = geometry.getAttribute("pbr");
    const [moss, mud] = [new Color(back), new Color(low)];
    const color = new Color();
    for (let i = 0; i < position.count; i++) {
      color.fromBufferAttribute(ink, i);
      // The first test spares the glowing eyes, the second the sockets, mouth and nails. Kept as
      // linear values, the channels of DARK add up to only about 0.02. A new dark piece above 0.06
      // would be tinted like skin.
      if (pbr.getZ(i) > 0 || color.r + color.g + color.b < 0.06) continue;
      const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
      const spot = valueNoise(x * 8 + 9, y * 8 + z * 5);
      // Three conditions multiply, so moss needs them all: a face that looks up, a place toward
      // the back, and a high spot of noise. The edges for z run downward, giving 1 at -0.1 and 0
      // at 0.15. The most it can reach is 0.75.
      color.lerp(
        moss,
        0.75 * smoothstep(0.1, 0.8, normal.getY(i)) * smoothstep(0.15, -0.1, z) * smoothstep(0.3, 0.6, spot),
      );
      // Mud comes after moss and so covers it. It is 0.6 up to a height of 0.05, 0.3 at a height
      // of 0.3, and gone at 0.55.
      color.lerp(mud, 0.6 * smoothstep(0.55, 0.05, y));
      // The same noise mottles the whole skin: 0.5 leaves the colour as it is, 0 darkens it to
      // 0.86.
      color.multiplyScalar(0.86 + 0.28 * spot);
      ink.setXYZ(i, color.r, color.g, color.b);
    }
  };

/** Grey-green hide, a nose like a root, tusks, moss on the back and a loincloth. */
export const makeTroll = (scale: number): Model =>
  makeBrute(
    {
      key: "troll",
      P,
      scales: true,
      paint: weathered(0x46602a, 0x3a3426),
      sculpt(s) {
        const { fix, g, flesh } = s;
        const skin: Look = { q: 2, color: 0x6a7868, rough: 0.75 };
        addTrunk(s, TRUNK, skin);
        addLimbs(s, "arm", ARM, skin);
        addLimbs(s, "leg", LEG, skin);
        addHandsAndFeet(s, skin, { q: 0, color: 0x2a2418, rough: 0.5 });
        addFace(s, skin, 0xffa020, 0.3);
        // The root starts between the eyes and the tip hangs in front of the face. All places are
        // 0 because the only bone is the head.
        const nose = [
          cut([0.44, 1.86], [0.42, 1.78], 0.035, 0),
          cut([0.54, 1.81], [0.5, 1.71], 0.05, 0),
          cut([0.59, 1.74], [0.53, 1.66], 0.045, 0),
          cut([0.58, 1.68], [0.55, 1.65], 0.015, 0),
        ];
        flesh("leg", ["head"], nose, 7, skin);
        // A dark slab 0.02 high, mostly buried in the head. Its front at 0.505 passes the last
        // trunk cut at 0.5 by a hair, so it reads as a slit.
        const mouth = [cut([0.44, 1.645], [0.44, 1.625], 0.13, 0), cut([0.505, 1.635], [0.505, 1.62], 0.05, 0)];
        flesh("leg", ["head"], mouth, 8, DARK);
        for (const side of [-1, 1])
          fix("head", g.cone(0.022, 0.13, 5), {
            q: 0,
            color: 0xe0d4b0,
            pos: [side * 0.085, 1.68, 0.475],
            rot: [0.15, 0, -side * 0.15],
          });
        const cloth: Look = { q: 1, color: 0x3a2c1c };
        // The upper edge is bound partly to the spine and gives when the body bends; the lower one
        // follows the hips.
        const belt = [cut([0.27, 1.04], [-0.245, 1.07], 0.335, 0.3), cut([0.255, 0.95], [-0.245, 0.96], 0.325, 0)];
        flesh("fur", ["hips", "spine"], belt, 14, cloth);
        // Once for the front and once for the back. Multiplying z by the face keeps the first edge
        // of each cut the outer one on both.
        for (const face of [1, -1]) {
          const flap = [
            cut([face * 0.25, 0.98], [face * 0.23, 0.98], 0.17, 0),
            cut([face * 0.235, 0.72], [face * 0.22, 0.72], 0.15, 0),
            { ...cut([face * 0.21, 0.52], [face * 0.195, 0.52], 0.12, 0), locks: 0.35 },
          ];
          flesh("fur", ["hips"], flap, 8, cloth);
        }
        // Boulders of scar and bone on the shoulders.
        for (const [x, y, z, r] of [
          [0.3, 1.83, -0.12, 0.075],
          [-0.2, 1.9, -0.14, 0.085],
          [-0.36, 1.78, -0.05, 0.06],
        ] as const)
          fix("chest", g.ball(r, 6, 4), { ...skin, color: 0x58604a, pos: [x, y, z], scale: [1, 0.7, 1] });
      },
    },
    scale,
  );

/** White fur in long locks over a blue-grey hide. */
export const makeYeti = (scale: number): Model =>
  makeBrute(
    {
      key: "ieti",
      P,
      paint: weathered(0xffffff, 0xb8c4d0),
      sculpt(s) {
        const { flesh, fix, g } = s;
        const fur: Look = { q: 4, color: 0xc6ccd0, rough: 0.95 };
        const hide: Look = { q: 0, color: 0x59616c, rough: 0.7 };
        addTrunk(s, TRUNK, fur);
        addLimbs(s, "arm", ARM, fur);
        addLimbs(s, "leg", LEG, fur);
        addHandsAndFeet(s, hide, { q: 0, color: 0x1a1c20, rough: 0.4 });
        // A bare face between the locks.
        const mask = [
          cut([0.44, 1.6], [0.4, 1.9], 0.142, 0),
          cut([0.495, 1.575], [0.465, 1.82], 0.118, 0),
          cut([0.53, 1.6], [0.515, 1.74], 0.075, 0),
          cut([0.54, 1.64], [0.535, 1.7], 0.03, 0),
        ];
        // Each cut is a little wider and further forward than the trunk near it, 0.142 at 0.44
        // against 0.135 at 0.43, so that the fur of the head does not come through the bare face.
        flesh("leg", ["head"], mask, 9, hide);
        addFace(s, hide, 0x8ad8ff, 0);
        // Set 0.03 to 0.035 further forward than the troll's, because the mask lies over the
        // muzzle here.
        const mouth = [cut([0.47, 1.645], [0.47, 1.625], 0.125, 0), cut([0.54, 1.64], [0.54, 1.625], 0.045, 0)];
        flesh("leg", ["head"], mouth, 8, DARK);
        for (const side of [-1, 1]) {
          fix("head", g.cone(0.016, 0.075, 4), { q: 0, color: 0xf0ead8, pos: [side * 0.055, 1.668, 0.525] });
          const horn = s.g.cone(0.042, 0.26, 6);
          fix("head", horn, {
            q: 0,
            color: 0x3a3e46,
            rough: 0.5,
            pos: [side * 0.17, 2.03, 0.2],
            rot: [-0.2, 0, -side * 0.75],
          });
        }
        const locks = 0.55;
        // Three skirts of fur, each from a narrow top to a wider hem. In front the second starts
        // at 1.38, above the first's hem at 1.36, and the third at 1.14, above 1.12, so each top
        // edge is tucked under the skirt above.
        for (const [top, low] of [
          [
            [0.27, 1.56, -0.16, 1.93, 0.3, 2.4],
            [0.38, 1.36, -0.34, 1.58, 0.47, 2],
          ],
          [
            [0.32, 1.38, -0.27, 1.48, 0.39, 2],
            [0.39, 1.12, -0.3, 1.2, 0.4, 1],
          ],
          [
            [0.34, 1.14, -0.25, 1.18, 0.35, 1],
            [0.3, 0.76, -0.31, 0.78, 0.37, 0],
          ],
        ] as const) {
          const [a, b] = [top, low].map(([zf, yf, zb, yb, half, k]) => cut([zf, yf], [zb, yb], half, k));
          // The head is not in this chain, so places may not go beyond 3, the neck.
          flesh("fur", ["hips", "spine", "chest", "neck"], [a!, { ...b!, locks }], 16, fur);
        }
        for (const side of SIDES) {
          // One tuft for the upper arm, one for the forearm and one for the shin. The arm's pair
          // leaves the elbow free between 0.85 and 1.1.
          for (const [limb, plan] of [
            [
              "arm",
              [
                [0.1, 0.01, 0.17, 0.17, 0.15, 0.8],
                [0.85, 0.03, 0.19, 0.2, 0.17, 1],
              ],
            ],
            [
              "arm",
              [
                [1.1, 0.015, 0.14, 0.14, 0.13, 1.9],
                [1.95, 0.02, 0.17, 0.17, 0.15, 2],
              ],
            ],
            [
              "leg",
              [
                [1.05, 0.015, 0.14, 0.13, 0.12, 1.8],
                [1.82, 0.015, 0.15, 0.18, 0.15, 2],
              ],
            ],
          ] as const) {
            // The cuts are taken directly, not through addLimbs, because the hem needs its locks
            // before the skin is made. The spread copies the cut and leaves the first one smooth.
            const { chain, cuts } = limbCuts(s, limb, side, plan);
            flesh("fur", chain, [cuts[0]!, { ...cuts[1]!, locks }], 10, fur);
          }
        }
      },
    },
    scale,
  );
