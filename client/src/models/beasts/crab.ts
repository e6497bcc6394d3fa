/*
 * Builds a crab whose looks depend on its age, which is worked out from its scale. `makeCrabModel`
 * makes a new skeleton for each crab, but the body is baked once per age and then shared, so the
 * sculpting may depend on nothing but the age. Shell, pincers, growth and legs are put on the
 * bones in turn, `paint` tones the shell at the end of the bake, and `assembleBeast` applies the
 * real scale.
 */
import { type BufferAttribute, type BufferGeometry, Color } from "three";
import { valueNoise } from "../../base/noise";
import { smoothstep } from "../../base/numbers";
import { tubeGeometry } from "../../render/geometry/shapes";
import type { Shapes } from "../kit/shapes";
import { shade } from "../people/sculpt";
import { type BonePlan, boneIndex, buildSkeleton } from "../people/skeleton";
import type { Model } from "../types";
import { assembleBeast, bakeBeast, type Look, type Put } from "./beast";
import { cut, type Patch } from "./flesh";

/**
 * 0 to 2 stand on the side of negative x, 3 to 5 on the other; `i % 3` counts from back to front.
 */
const LEGS = [0, 1, 2, 3, 4, 5] as const;
/**
 * The index and the skeleton are both made from this list, so the skin's bone numbers agree with
 * the bones.
 */
export const CRAB_BONES = ["root", "body", "clL", "clR", ...LEGS.map((i) => `l${i}`)];
const INDEX = boneIndex(CRAB_BONES);

const SHELL = { q: 0, color: 0xb5432a, metal: 0.1, rough: 0.4 } as const;
const DARK = { q: 0, color: 0x5a2014, metal: 0.1, rough: 0.45 } as const;
const BARNACLE = { q: 0, color: 0xd8ccb0, rough: 0.95 } as const;

/** The carapace, from its stern to the brow between the eyes. */
export const CARAPACE = [
  [-0.37, 0.36, -0.35, 0.28, 0.12],
  [-0.31, 0.46, -0.31, 0.22, 0.28],
  [-0.15, 0.53, -0.14, 0.19, 0.41],
  [0.05, 0.55, 0.05, 0.19, 0.475],
  [0.2, 0.5, 0.2, 0.21, 0.46],
  [0.3, 0.42, 0.3, 0.25, 0.36],
  [0.36, 0.37, 0.36, 0.29, 0.2],
] as const;

/** With the years the red goes: an old shell takes the colour of the place where its owner lives. */
const SHELLS = [0xb5432a, 0xa87048, 0x64748e, 0x322e32, 0x3c7a70] as const;

/** How far out a foot stands from its joint, and how the legs of one side fan out, in radians. */
export const CRAB_LEG = { out: 0.48, fan: 0.42 } as const;

/** How old a crab of this size is: young ones are smooth, the oldest carry a reef. */
const ageOf = (scale: number): number => [1.3, 1.7, 2.2, 2.8].filter((size) => scale > size).length;

/**
 * Works through the patches only, and `flesh` is what records those. Here that is the carapace:
 * claws, legs and growth keep their plain colours.
 */
function paint(geometry: BufferGeometry, patches: readonly Patch[]): void {
  const position = geometry.getAttribute("position");
  const normal = geometry.getAttribute("normal");
  const ink = geometry.getAttribute("color") as BufferAttribute;
  const [belly, color] = [new Color(0xe0b090), new Color()];
  for (const { start, count } of patches) {
    for (let i = start; i < start + count; i++) {
      const [x, z] = [position.getX(i), position.getZ(i)];
      color.fromBufferAttribute(ink, i);
      // The absolute x makes the mottling the same on both halves. It darkens to 0.4 of the colour
      // at most.
      color.multiplyScalar(1 - 0.6 * smoothstep(0.35, 0.75, valueNoise(Math.abs(x) * 8, z * 8 + 4)));
      // Comes after the mottling, so the pale underside covers the spots there too.
      color.lerp(belly, 0.6 * smoothstep(-0.15, -0.6, normal.getY(i)));
      ink.setXYZ(i, color.r, color.g, color.b);
    }
  }
}

/** A pincer: the palm, a fixed finger and a moving one with teeth between them. */
function addPincer(
  put: Put,
  g: Shapes,
  shell: Look,
  dark: Look,
  claw: "clL" | "clR",
  side: number,
  size: number,
): void {
  // `side` is -1 or 1 and mirrors every x. Points are relative to the claw's joint.
  const arm = [
    { x: -0.1 * side, y: -0.03, z: -0.06 },
    { x: 0.06 * side, y: 0.0, z: 0.05 },
    { x: 0.05 * side, y: 0.02, z: 0.2 },
  ];
  put(claw, tubeGeometry(arm, 0.06, 0.07, 7), shell);
  // Size stretches palm and fingers but not the arm. The palm starts at a fixed 0.16, short of the
  // arm's end at 0.2, so the two overlap at any size.
  const k = size;
  const z = 0.16;
  const palm = [
    cut([z, 0.05 * k], [z, -0.02 * k], 0.03 * k, 0, 0.04 * side),
    cut([z + 0.1 * k, 0.13 * k], [z + 0.1 * k, -0.07 * k], 0.085 * k, 0, 0.03 * side),
    cut([z + 0.22 * k, 0.14 * k], [z + 0.22 * k, -0.08 * k], 0.09 * k, 0, 0.01 * side),
    cut([z + 0.31 * k, 0.09 * k], [z + 0.31 * k, -0.05 * k], 0.06 * k, 0),
  ];
  put(claw, g.loft(palm, { seg: 12, round: true }), shell);
  // The upper finger is the longer one. Both hang on the same claw bone and therefore move
  // together.
  for (const [up, long] of [
    [1, 0.27],
    [-1, 0.22],
  ] as const) {
    // Both fingers bow away from each other and meet at the points.
    const finger = [
      { x: 0, y: (0.03 + 0.06 * up) * k, z: z + 0.26 * k },
      { x: -0.01 * side, y: (0.03 + 0.115 * up) * k, z: z + (0.26 + 0.45 * long) * k },
      { x: -0.035 * side, y: (0.03 + 0.03 * up) * k, z: z + (0.26 + long) * k },
    ];
    put(claw, tubeGeometry(finger, 0.055 * k, 0.008, 7), dark);
  }
  // Two teeth between the fingers, turned upside down.
  for (const i of [0, 1])
    put(claw, g.cone(0.016 * k, 0.05 * k, 4), {
      ...BARNACLE,
      pos: [0, 0.07 * k, z + (0.37 + 0.06 * i) * k],
      rot: [Math.PI, 0, 0],
    });
}

/** What grows on an old shell: barnacles first, then spikes, weed and coral. */
function addReef(put: Put, g: Shapes, age: number): void {
  // Ordered by age: a crab of age 1 has the first three, and one of age 4 has all six.
  const spots: readonly (readonly [x: number, z: number])[] = [
    [0.2, -0.08],
    [-0.12, -0.2],
    [-0.27, 0.02],
    [0.08, 0.1],
    [0.3, 0.08],
    [-0.05, -0.02],
  ];
  // Height of the shell's dome in the space of the body bone. Its crest of 0.215 lies just under
  // the carapace's 0.55 - 0.32 = 0.23, so what grows there has its foot in the shell.
  const top = (x: number, z: number) => 0.215 - 0.75 * x * x - 0.9 * (z - 0.04) ** 2;
  for (const [x, z] of spots.slice(0, 2 + age))
    put("body", g.tube(0.022, 0.045, 0.05, 7), { ...BARNACLE, pos: [x, top(x, z) + 0.01, z] });
  if (age < 2) return;
  // Five spikes from x = -0.34 to 0.34. The outer ones stand farther back and lean outward.
  for (let i = 0; i < 5; i++) {
    const x = 0.17 * (i - 2);
    put("body", g.cone(0.04, 0.17, 5), {
      ...DARK,
      pos: [x, top(x, -0.1) + 0.06, -0.1 - 0.03 * Math.abs(i - 2)],
      rot: [-0.5, 0, -0.25 * (i - 2)],
    });
  }
  if (age < 4) return;
  for (const [x, z, turn] of [
    [0.2, 0.06, 0.3],
    [-0.22, -0.02, -0.35],
    [0, 0.02, 0.05],
  ] as const) {
    const coral = { q: 0, color: 0xff8a6a, rough: 0.8 } as const;
    const y = top(x, z);
    const stem = [
      { x, y, z },
      { x: x + 0.25 * turn, y: y + 0.14, z },
      { x: x + 0.3 * turn, y: y + 0.28, z: z - 0.02 },
    ];
    // Starts at the middle point of the stem and bends the other way, which makes a fork without a
    // gap.
    const twig = [stem[1]!, { x: x - 0.12 * turn, y: y + 0.24, z: z + 0.06 }];
    put("body", tubeGeometry(stem, 0.035, 0.014, 5), coral);
    put("body", tubeGeometry(twig, 0.022, 0.012, 5), coral);
  }
}

export function makeCrabModel(scale: number): Model {
  // Parent, then the offset from it.
  const plan: Record<string, BonePlan[string]> = {
    root: [null, 0, 0, 0],
    body: ["root", 0, 0.32, 0],
    clL: ["body", -0.32, 0.05, 0.3],
    clR: ["body", 0.32, 0.05, 0.3],
  };
  const sideOf = (leg: number) => (leg < 3 ? -1 : 1);
  // The joints of one side sit at z = -0.18, -0.01 and 0.16.
  for (const i of LEGS) plan[`l${i}`] = ["body", 0.32 * sideOf(i), 0, -0.18 + 0.17 * (i % 3)];
  const bones = buildSkeleton(CRAB_BONES, plan);
  const age = ageOf(scale);
  // The callback is skipped when this age is already baked. Anything new that changes the shape
  // must therefore go into the key.
  const geometry = bakeBeast(
    `crab:${age}`,
    bones,
    INDEX,
    (put, g, flesh) => {
      // Ages run from 0 to 4, one for each colour. A scale of 2.5 passes three of the thresholds
      // in `ageOf` and gives age 3.
      const shell = { ...SHELL, color: SHELLS[age] as number };
      const dark = age ? { ...DARK, color: shade(shell.color, 0.3) } : DARK;
      // A row holds z and y of the upper edge, z and y of the lower one, and the half-width.
      // Heights count from the ground, since `flesh` works in the space of the whole animal; parts
      // put on "body" count from its joint at 0.32.
      const carapace = CARAPACE.map(([zu, yu, zl, yl, half]) => cut([zu, yu], [zl, yl], half, 0, 0, { n: 2.3 }));
      flesh("trunk", ["body"], carapace, 18, shell);
      for (const side of [-1, 1]) {
        // Teeth along the fore rim of the shell.
        for (let i = 0; i < 5; i++) {
          // The angle runs from 0.1 to 1.18 along an ellipse: the first tooth is at x = 0.5 on the
          // flank, the last at about 0.19 near the brow.
          const a = 0.1 + 0.27 * i;
          put("body", g.cone(0.04, 0.17, 4), {
            ...shell,
            pos: [side * 0.5 * Math.cos(a), 0.03, 0.04 + 0.33 * Math.sin(a)],
            rot: [Math.PI / 2, 0, side * (a - Math.PI / 2)],
          });
        }
        put("body", g.capsule(0.02, 0.1, 6, 2), {
          ...DARK,
          pos: [side * 0.1, 0.13, 0.34],
          rot: [0.25, 0, -side * 0.2],
        });
        put("body", g.ball(0.036, 8, 5), { q: 0, color: 0x0c0c0c, rough: 0.12, pos: [side * 0.115, 0.21, 0.36] });
      }
      // The right claw breaks shells; on the oldest it is a ram.
      addPincer(put, g, shell, dark, "clL", -1, 0.88);
      addPincer(put, g, shell, dark, "clR", 1, age === 3 ? 1.35 : 1.1);
      if (age) addReef(put, g, age);
      for (const i of LEGS) {
        const side = sideOf(i);
        const { out, fan } = CRAB_LEG;
        // The foot ends 0.32 below the joint, which is the height of the body bone, so it just
        // touches the ground. Changing one of the two needs the other changed as well.
        const leg = [
          { x: -0.04 * side, y: 0, z: 0 },
          { x: 0.46 * out * side, y: 0.12, z: 0 },
          { x: 0.82 * out * side, y: 0.02, z: 0 },
          { x: out * side, y: -0.32, z: 0 },
        ];
        // The back leg turns backward, the middle one points straight out and the front one turns
        // forward; `side` mirrors this.
        put(`l${i}`, tubeGeometry(leg, 0.055, 0.006, 6), { ...dark, rot: [0, -side * fan * ((i % 3) - 1), 0] });
      }
    },
    { paint },
  );
  // Height and shadow are those of a crab at scale 1.
  return assembleBeast({ kind: "crab", bones, geometry, scale, height: 0.9, shadow: 0.6 });
}
