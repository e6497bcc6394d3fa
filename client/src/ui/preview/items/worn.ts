/** What is worn: clothes, armour, jewels. */
import { LatheGeometry, Vector2 } from "three";
import { MATS, TIERS } from "../../../data";
import type { ItemDef, StatKey } from "../../../data/types";
import {
  box,
  cap,
  FACING,
  gem,
  LEATHER,
  type Look,
  METAL,
  type Part,
  put,
  ring,
  rod,
  type Shape,
  SIDES,
  sheet,
  shiny,
} from "./parts";

/**
 * Outline of the body as pairs of distance from the axis and height, from the hem at 0 up to the
 * neck at 0.7, widest (0.43) at chest height 0.48.
 */
const TRUNK = [
  [0.3, 0],
  [0.38, 0.12],
  [0.42, 0.3],
  [0.43, 0.48],
  [0.4, 0.62],
  [0.26, 0.7],
] as const;

/**
 * The outline is turned about the upright axis in 20 steps and then flattened in depth: 0.43 * 0.7
 * puts the chest at about z 0.3, which is where straps and ridges are laid on it. Change the scale
 * and those must move too.
 */
const trunk = (look: Look): Part =>
  put(
    new LatheGeometry(
      TRUNK.map(([x, y]) => new Vector2(x, y)),
      20,
    ),
    look,
    { scale: [1, 1, 0.7] },
  );

export const hood: Shape = () => [
  put(cap(0.5, 18, 12, 0.62), { q: LEATHER, color: 0x5a3820 }),
  put(box(0.8, 0.5, 0.2), { q: LEATHER, color: 0x4a2e18 }, { pos: [0, -0.15, -0.38] }),
];

/**
 * Any look but "leather", an absent one included, takes the metal branch.
 */
export const jerkin: Shape = ({ look }) =>
  look === "leather"
    ? [
        trunk({ q: LEATHER, color: 0x6a4428 }),
        ...SIDES.map((s) =>
          put(
            box(0.06, 0.7, 0.04),
            { q: LEATHER, color: 0x2c1e14 },
            { pos: [0.15 * s, 0.35, 0.3], rot: [0, 0, 0.25 * s] },
          ),
        ),
      ]
    : [trunk({ q: METAL, color: 0x8a8f96, metal: 0.8, rough: 0.6 })];

/**
 * An item without a tier counts as tier 1. A tier or ore that the tables do not know ends at
 * "ferro".
 */
const metalOfTier = ({ tier = 1 }: ItemDef) => MATS[TIERS[tier]?.ore ?? ""] ?? MATS["ferro"];
/**
 * The stone follows the first key of the item's bonus alone: { dex: 2, int: 1 } gives the dex
 * colour. An item without a bonus gets the one for str.
 */
const GEMS: Readonly<Record<StatKey, number>> = { str: 0x6e0f14, dex: 0x3a5420, int: 0x162e66 };
const gemLook = ({ bonus = {} }: ItemDef): Look => ({
  q: METAL,
  color: GEMS[(Object.keys(bonus)[0] as StatKey | undefined) ?? "str"],
  metal: 0.2,
  rough: 0.08,
  emis: 0.35,
});
const jewelLook = (item: ItemDef): Look => {
  const { color, emis } = metalOfTier(item);
  return { q: METAL, color, metal: 1, rough: 0.3, emis: emis / 2 };
};

/**
 * Setting and stone stand at fixed coordinates on the tilted band, so a new radius or tilt means
 * placing both again.
 */
export const fingerRing: Shape = (item) => [
  put(ring(0.42, 0.085, 10, 32), jewelLook(item), { rot: [1.15, 0, 0.2] }),
  put(rod(0.17, 0.2, 0.12, 8), jewelLook(item), { pos: [0, 0.16, 0.36], rot: [1.15, 0, 0] }),
  put(gem(0.16), gemLook(item), { pos: [0, 0.22, 0.43], scale: [1, 0.75, 1] }),
];

export const necklace: Shape = (item) => [
  put(ring(0.55, 0.028, 6, 40), jewelLook(item), { pos: [0, 0.25, 0], rot: [0.5, 0, 0], scale: [1, 1.15, 1] }),
  put(rod(0.2, 0.2, 0.08, 10), jewelLook(item), { pos: [0, -0.42, 0.28], rot: [1.3, 0, 0] }),
  put(gem(0.19), gemLook(item), { pos: [0, -0.42, 0.34], scale: [1, 1.2, 0.7] }),
];

/**
 * One cloth colour per tier, counted from 1: tier 3 reads index 2, 0x5e4228. A tier outside the
 * list gets the first colour.
 */
const CLOAKS = [0x6e6252, 0x4a3c2e, 0x5e4228, 0x34433a, 0x3a1c18];

export const cloak: Shape = (item) => {
  const color = CLOAKS[(item.tier ?? 1) - 1] ?? 0x6e6252;
  const metal = metalOfTier(item);
  // The folds are a sine across the width that grows deeper as y falls, and the squared term bends
  // both side edges back.
  const cloth = sheet(1, 1.3, 10, 12, (x, y) => 0.05 * Math.sin(7 * x) * (0.6 - 0.4 * y) - 0.3 * x * x);
  const position = cloth.getAttribute("position");
  // Narrows the top and widens the hem: the factor is 0.59 at y 0.65 and 0.91 at y -0.65. It runs
  // after the folds were made, so they keep following the unscaled x.
  for (let i = 0; i < position.count; i++) position.setX(i, position.getX(i) * (0.75 - 0.25 * position.getY(i)));
  return [
    put(cloth, { q: LEATHER, color }, { rot: [-0.25, 0, 0] }),
    put(box(0.62, 0.1, 0.12), { q: LEATHER, color }, { pos: [0, 0.65, 0.06] }),
    ...SIDES.map((s) =>
      put(
        ring(0.075, 0.025, 6, 14),
        { q: METAL, color: metal.color, metal: 1, rough: 0.3, emis: metal.emis },
        { pos: [0.12 * s, 0.66, 0.14] },
      ),
    ),
  ];
};

export const helmet: Shape = () => [
  put(cap(0.5, 20, 14, 0.58), shiny(0x9aa3ad)),
  put(box(0.08, 0.45, 0.06), shiny(0x9aa3ad), { pos: [0, -0.1, 0.5] }),
  put(ring(0.5, 0.04, 6, 24), shiny(0xc9a24a), { pos: [0, 0.08, 0], rot: FACING }),
  put(rod(0.5, 0.52, 0.3, 20, true), shiny(0x8d969f), { pos: [0, -0.1, 0] }),
];

export const breastplate: Shape = () => [
  trunk(shiny(0x9aa3ad)),
  put(box(0.06, 0.5, 0.05), shiny(0xc9a24a), { pos: [0, 0.38, 0.3] }),
  ...SIDES.map((s) => put(cap(0.2, 14, 10, 0.55), shiny(0x8d969f), { pos: [0.46 * s, 0.62, 0], scale: [1.1, 0.9, 1] })),
];
