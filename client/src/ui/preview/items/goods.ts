/** Papers, materials and potions. */
import { MATS } from "../../../data";
import { rockGeometry } from "../../../world/vegetation/rocks";
import {
  ALONG,
  ball,
  box,
  CLOTH,
  FACING,
  gem,
  HALF_TURN,
  LEATHER,
  type Look,
  METAL,
  type Part,
  put,
  ring,
  rod,
  type Shape,
  SIDES,
  SKIN,
  sheet,
  shiny,
  times,
} from "./parts";

/**
 * The sheet, the two bars of the cross and the rolled edge share one backward tilt of 0.9: change
 * it and the others must follow. The sheet's upper edge, 0.425 from its middle, comes to a height
 * of about 0.26, where the rod lies.
 */
export const treasureMap: Shape = () => [
  put(
    sheet(1.2, 0.85, 6, 4, (x) => 0.05 * Math.sin(4 * x)),
    { q: CLOTH, color: 0xd8c090 },
    { rot: [-0.9, 0, 0] },
  ),
  ...SIDES.map((s) =>
    put(box(0.22, 0.05, 0.05), { q: SKIN, color: 0xa01a10 }, { pos: [0.2, 0.03, 0.05], rot: [-0.9, 0, 0.785 * s] }),
  ),
  put(rod(0.06, 0.06, 0.9, 10), { q: CLOTH, color: 0xc8b080 }, { pos: [0, 0.27, -0.27], rot: ALONG }),
];

/**
 * Seal colours by circle, the first entry for circle 1.
 */
const SEALS = [0xc8c8c8, 0x6ad0ff, 0x6aff8a, 0xffd040, 0xff8a3a, 0xff3a6a, 0xb06aff, 0xffffff];

/**
 * Looks depend on type and circle alone. `drawMissingIcons` reuses one picture for a whole circle,
 * so a detail that varied by id would not show there. Circle 3 takes entry 2 of SEALS; a circle
 * outside the list gets white.
 */
export const scroll: Shape = ({ type, circle = 1 }) => {
  const seal = type === "deed" ? 0x2a6a3a : type === "power" ? 0xffc840 : (SEALS[circle - 1] ?? 0xffffff);
  return [
    put(rod(0.16, 0.16, 1, 14), { q: CLOTH, color: type === "power" ? 0xf0d890 : 0xe8d8b0 }, { rot: ALONG }),
    ...SIDES.map((s) =>
      put(rod(0.18, 0.18, 0.06, 14), { q: CLOTH, color: 0xd0c098 }, { pos: [0.5 * s, 0, 0], rot: ALONG }),
    ),
    put(ring(0.165, 0.03, 6, 16), { q: CLOTH, color: 0x8a1a10 }, { rot: [0, HALF_TURN, 0] }),
    put(
      rod(0.09, 0.09, 0.04, 12),
      { q: METAL, color: seal, emis: 0.8, rough: 0.3, metal: 0.3 },
      { pos: [0, 0, 0.18], rot: FACING },
    ),
  ];
};

export const core: Shape = (_, id) => {
  // The material is the rest of the id: amago_verita looks up verita. An unknown one falls back to
  // ferro.
  const { color, emis } = MATS[id.replace("amago_", "")] ?? MATS["ferro"];
  // The added 0.3 makes the crystals glow even for a material whose own emission is zero.
  const crystal: Look = { q: METAL, color, metal: 0.3, rough: 0.12, emis: emis + 0.3 };
  return [
    put(rockGeometry(2.3, 1), { q: SKIN, color: 0x3a3632, rough: 0.95 }, { scale: [0.6, 0.45, 0.6] }),
    ...times(5, (k) => {
      // Steps of 1.26 are close to a fifth of a full turn, which spreads the five crystals evenly.
      const [s, c] = [Math.sin(1.26 * k), Math.cos(1.26 * k)];
      return put(gem(0.2), crystal, {
        pos: [0.18 * s, 0.2 + 0.1 * (k % 2), 0.18 * c],
        rot: [0.5 * c, 0, 0.5 * s],
        scale: [0.6, 1.6, 0.6],
      });
    }),
  ];
};

export const ore: Shape = ({ mat = "" }) => {
  const metal = MATS[mat];
  // For ferro or an unknown material the crystals take a fixed brown instead of a colour from
  // MATS.
  const color = !metal || mat === "ferro" ? 0x5a4a44 : metal.color;
  const crystal: Look = { q: METAL, color, metal: 1, rough: 0.25, emis: metal?.emis ?? 0 };
  return [
    put(rockGeometry(3.1, 2), { q: SKIN, color: 0x6a6460, rough: 0.9 }),
    ...times(6, (k) => {
      const [s, c] = [Math.sin(1.1 * k), Math.cos(1.1 * k)];
      return put(gem(0.22), crystal, {
        pos: [0.6 * s, 0.3 + 0.2 * (k % 2), 0.6 * c],
        rot: [s, 0, c],
        scale: [1, 1.7, 1],
      });
    }),
  ];
};

/**
 * An unknown material gives black bars without glow. The third place is raised by 0.3, the height
 * of one bar, so it rests on the lower two.
 */
export const ingots: Shape = ({ mat = "" }) => {
  const look = shiny(MATS[mat]?.color ?? 0, MATS[mat]?.emis);
  const places = [
    [-0.35, 0, 0],
    [0.35, 0, 0.05],
    [0, 0.3, 0.02],
  ] as const;
  // Turned before it is stretched: a bar, not a lozenge.
  const bar = (): Part => rod(0.38, 0.5, 0.3, 4).rotateY(Math.PI / 4);
  return places.map((pos) => put(bar(), look, { pos, scale: [1.6, 1, 0.7] }));
};

/**
 * In each pair the first number sets the depth, doubled, with a slight shift along x, and the
 * second the height. The pale discs are centred on the log's ends at 0.6 and stand out by 0.01, so
 * the cut wood covers the bark colour.
 */
export const logs: Shape = () =>
  [
    [-0.21, 0],
    [0.21, 0],
    [0, 0.36],
  ].flatMap(([a = 0, b = 0]) => [
    put(rod(0.2, 0.21, 1.2, 12), { q: LEATHER, color: 0x4a301c }, { pos: [0.2 * a, b, 2 * a], rot: ALONG }),
    ...SIDES.map((s) =>
      put(rod(0.19, 0.19, 0.02, 12), { q: CLOTH, color: 0xc89a62 }, { pos: [0.2 * a + 0.6 * s, b, 2 * a], rot: ALONG }),
    ),
  ]);

/**
 * Each board lies 0.08 above the last but is 0.07 thick; the small gap keeps their faces from
 * coinciding.
 */
export const boards: Shape = () =>
  times(3, (k) =>
    put(
      box(1.2, 0.07, 0.26),
      { q: LEATHER, color: 0xb07a44 },
      { pos: [0.05 * k, 0.08 * k, 0.12 * k - 0.12], rot: [0, 0.12 * k, 0] },
    ),
  );

/**
 * Waves along both directions, unlike the map's sheet, make it look uneven.
 */
export const hide: Shape = () => [
  put(
    sheet(1.4, 1, 10, 8, (x, y) => 0.08 * Math.sin(4 * x) + 0.06 * Math.cos(5 * y)),
    { q: LEATHER, color: 0x8a5a32 },
    { rot: [-1.1, 0, 0] },
  ),
];

const liquid = (color: number): Look => ({ q: SKIN, color, emis: 0.55, rough: 0.1, metal: 0.2 });
const GLASS: Look = { q: METAL, color: 0xc8d4e0, metal: 0.3, rough: 0.1 };

/** A plain flask. */
export const potionParts = (color: number): Part[] => [
  put(ball(0.42, 18, 14), liquid(color)),
  put(rod(0.11, 0.14, 0.4, 12), GLASS, { pos: [0, 0.5, 0] }),
  put(rod(0.12, 0.1, 0.16, 10), { q: LEATHER, color: 0x7a5030 }, { pos: [0, 0.76, 0] }),
];

/**
 * Any id except pocao_mana is red. For the greater potion the body grows by `u` and neck, cork and
 * collar move up with it, from 0.5 to 0.575 for the neck, while keeping their own thickness.
 */
export const potion: Shape = (_, id) => {
  const greater = id === "pocao_vida_maior";
  const u = greater ? 1.15 : 1;
  return [
    put(ball(0.42 * u, 18, 14), liquid(id === "pocao_mana" ? 0x2a6aff : 0xff1a2a)),
    put(rod(0.11, 0.14, 0.4, 12), GLASS, { pos: [0, 0.5 * u, 0] }),
    put(rod(0.12, 0.1, 0.16, 10), { q: LEATHER, color: 0x7a5030 }, { pos: [0, 0.76 * u, 0] }),
    put(ring(0.13, 0.03, 6, 14), shiny(greater ? 0xd4a43a : 0x9aa0a8), { pos: [0, 0.36 * u, 0], rot: FACING }),
    put(ball(0.08), { q: METAL, color: 0xffffff, metal: 0, rough: 0.05, emis: 0.5 }, { pos: [-0.16, 0.16, 0.32] }),
  ];
};
