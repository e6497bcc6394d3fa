/**
 * Small models of items, drawn once as pictures for whoever plays without the painted set. Weapons and tools are the
 * ones in the hand; the rest is put together from a few solids.
 */
import {
  BoxGeometry,
  type BufferAttribute,
  type BufferGeometry,
  CapsuleGeometry,
  CircleGeometry,
  Color,
  ConeGeometry,
  CylinderGeometry,
  Group,
  IcosahedronGeometry,
  LatheGeometry,
  Mesh,
  type MeshStandardMaterial,
  type Object3D,
  PlaneGeometry,
  SphereGeometry,
  TorusGeometry,
  Vector2,
} from "three";
import type { Table } from "../../base/table";
import { table, tableOf } from "../../base/table";
import { ITEMS, MATS, TIERS } from "../../data";
import type { ItemDef, StatKey } from "../../data/types";
import { makeWeapon } from "../../models/models";
import { atlasPart } from "../../render/geometry/atlas-part";
import { mergeGeos } from "../../render/geometry/merge";
import type { AtlasPartOptions } from "../../render/types";
import { rockGeometry } from "../../world/vegetation/rocks";
import { iconVariant } from "./icon-variants";

type Part = BufferGeometry;
type Place = Pick<AtlasPartOptions, "pos" | "rot" | "scale">;
type Look = Omit<AtlasPartOptions, "pos" | "rot" | "scale">;
/** Parts of one item. `id` tells entries apart that share a shape. */
type Shape = (item: ItemDef, id: string) => Part[];

const SKIN = 0;
const CLOTH = 1;
const LEATHER = 2;
const METAL = 3;

const put = (geometry: BufferGeometry, look: Look, place: Place = {}): Part =>
  atlasPart(geometry, { ...look, ...place });
const shiny = (color: number, emis = 0): Look => ({ q: METAL, color, metal: 1, rough: 0.28, emis });
const times = (count: number, make: (k: number) => Part | Part[]): Part[] =>
  Array.from({ length: count }, (_, k) => make(k)).flat();
const SIDES = [-1, 1] as const;

const ball = (r: number, w = 10, h = 8): BufferGeometry => new SphereGeometry(r, w, h);
const cap = (r: number, w: number, h: number, cut: number): BufferGeometry =>
  new SphereGeometry(r, w, h, 0, Math.PI * 2, 0, cut * Math.PI);
const box = (w: number, h: number, d: number): BufferGeometry => new BoxGeometry(w, h, d);
const rod = (top: number, low: number, h: number, sides: number, open = false): BufferGeometry =>
  new CylinderGeometry(top, low, h, sides, 1, open);
const cone = (r: number, h: number, sides: number): BufferGeometry => new ConeGeometry(r, h, sides);
const ring = (r: number, tube: number, around: number, along: number): BufferGeometry =>
  new TorusGeometry(r, tube, around, along);
const gem = (r: number): BufferGeometry => new IcosahedronGeometry(r, 0);

/** A cloth or sheet whose corners are moved. */
function sheet(w: number, h: number, across: number, along: number, bend: (x: number, y: number) => number): Part {
  const plane = new PlaneGeometry(w, h, across, along);
  const position = plane.getAttribute("position");
  for (let i = 0; i < position.count; i++) position.setZ(i, bend(position.getX(i), position.getY(i)));
  plane.computeVertexNormals();
  return plane;
}

const HALF_TURN = Math.PI / 2;
/** Along x, toward the eye, and flat on the ground. */
const ALONG = [0, 0, HALF_TURN] as const;
const FACING = [HALF_TURN, 0, 0] as const;

// ---- papers ---------------------------------------------------------------------------------------------------------

const treasureMap: Shape = () => [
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

const SEALS = [0xc8c8c8, 0x6ad0ff, 0x6aff8a, 0xffd040, 0xff8a3a, 0xff3a6a, 0xb06aff, 0xffffff];

const scroll: Shape = ({ type, circle = 1 }) => {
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

// ---- what is worn ---------------------------------------------------------------------------------------------------

const TRUNK = [
  [0.3, 0],
  [0.38, 0.12],
  [0.42, 0.3],
  [0.43, 0.48],
  [0.4, 0.62],
  [0.26, 0.7],
] as const;

const trunk = (look: Look): Part =>
  put(
    new LatheGeometry(
      TRUNK.map(([x, y]) => new Vector2(x, y)),
      20,
    ),
    look,
    { scale: [1, 1, 0.7] },
  );

const hood: Shape = () => [
  put(cap(0.5, 18, 12, 0.62), { q: LEATHER, color: 0x5a3820 }),
  put(box(0.8, 0.5, 0.2), { q: LEATHER, color: 0x4a2e18 }, { pos: [0, -0.15, -0.38] }),
];

const jerkin: Shape = ({ look }) =>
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

const metalOfTier = ({ tier = 1 }: ItemDef) => MATS[TIERS[tier]?.ore ?? ""] ?? MATS["ferro"]!;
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

const fingerRing: Shape = (item) => [
  put(ring(0.42, 0.085, 10, 32), jewelLook(item), { rot: [1.15, 0, 0.2] }),
  put(rod(0.17, 0.2, 0.12, 8), jewelLook(item), { pos: [0, 0.16, 0.36], rot: [1.15, 0, 0] }),
  put(gem(0.16), gemLook(item), { pos: [0, 0.22, 0.43], scale: [1, 0.75, 1] }),
];

const necklace: Shape = (item) => [
  put(ring(0.55, 0.028, 6, 40), jewelLook(item), { pos: [0, 0.25, 0], rot: [0.5, 0, 0], scale: [1, 1.15, 1] }),
  put(rod(0.2, 0.2, 0.08, 10), jewelLook(item), { pos: [0, -0.42, 0.28], rot: [1.3, 0, 0] }),
  put(gem(0.19), gemLook(item), { pos: [0, -0.42, 0.34], scale: [1, 1.2, 0.7] }),
];

const CLOAKS = [0x6e6252, 0x4a3c2e, 0x5e4228, 0x34433a, 0x3a1c18];

const cloak: Shape = (item) => {
  const color = CLOAKS[(item.tier ?? 1) - 1] ?? 0x6e6252;
  const metal = metalOfTier(item);
  const cloth = sheet(1, 1.3, 10, 12, (x, y) => 0.05 * Math.sin(7 * x) * (0.6 - 0.4 * y) - 0.3 * x * x);
  const position = cloth.getAttribute("position");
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

const helmet: Shape = () => [
  put(cap(0.5, 20, 14, 0.58), shiny(0x9aa3ad)),
  put(box(0.08, 0.45, 0.06), shiny(0x9aa3ad), { pos: [0, -0.1, 0.5] }),
  put(ring(0.5, 0.04, 6, 24), shiny(0xc9a24a), { pos: [0, 0.08, 0], rot: FACING }),
  put(rod(0.5, 0.52, 0.3, 20, true), shiny(0x8d969f), { pos: [0, -0.1, 0] }),
];

const breastplate: Shape = () => [
  trunk(shiny(0x9aa3ad)),
  put(box(0.06, 0.5, 0.05), shiny(0xc9a24a), { pos: [0, 0.38, 0.3] }),
  ...SIDES.map((s) => put(cap(0.2, 14, 10, 0.55), shiny(0x8d969f), { pos: [0.46 * s, 0.62, 0], scale: [1.1, 0.9, 1] })),
];

// ---- materials ------------------------------------------------------------------------------------------------------

const core: Shape = (_, id) => {
  const { color, emis } = MATS[id.replace("amago_", "")] ?? MATS["ferro"]!;
  const crystal: Look = { q: METAL, color, metal: 0.3, rough: 0.12, emis: emis + 0.3 };
  return [
    put(rockGeometry(2.3, 1), { q: SKIN, color: 0x3a3632, rough: 0.95 }, { scale: [0.6, 0.45, 0.6] }),
    ...times(5, (k) => {
      const [s, c] = [Math.sin(1.26 * k), Math.cos(1.26 * k)];
      return put(gem(0.2), crystal, {
        pos: [0.18 * s, 0.2 + 0.1 * (k % 2), 0.18 * c],
        rot: [0.5 * c, 0, 0.5 * s],
        scale: [0.6, 1.6, 0.6],
      });
    }),
  ];
};

const ore: Shape = ({ mat = "" }) => {
  const metal = MATS[mat];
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

const ingots: Shape = ({ mat = "" }) => {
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

const logs: Shape = () =>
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

const boards: Shape = () =>
  times(3, (k) =>
    put(
      box(1.2, 0.07, 0.26),
      { q: LEATHER, color: 0xb07a44 },
      { pos: [0.05 * k, 0.08 * k, 0.12 * k - 0.12], rot: [0, 0.12 * k, 0] },
    ),
  );

const hide: Shape = () => [
  put(
    sheet(1.4, 1, 10, 8, (x, y) => 0.08 * Math.sin(4 * x) + 0.06 * Math.cos(5 * y)),
    { q: LEATHER, color: 0x8a5a32 },
    { rot: [-1.1, 0, 0] },
  ),
];

// ---- potions --------------------------------------------------------------------------------------------------------

const liquid = (color: number): Look => ({ q: SKIN, color, emis: 0.55, rough: 0.1, metal: 0.2 });
const GLASS: Look = { q: METAL, color: 0xc8d4e0, metal: 0.3, rough: 0.1 };

/** A plain flask. */
export const potionParts = (color: number): Part[] => [
  put(ball(0.42, 18, 14), liquid(color)),
  put(rod(0.11, 0.14, 0.4, 12), GLASS, { pos: [0, 0.5, 0] }),
  put(rod(0.12, 0.1, 0.16, 10), { q: LEATHER, color: 0x7a5030 }, { pos: [0, 0.76, 0] }),
];

const potion: Shape = (_, id) => {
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

// ---- food and field -------------------------------------------------------------------------------------------------

const fish: Shape = (_, id) => {
  const roasted = id === "peixe_assado";
  const big = id === "peixe_grande";
  const look: Look = {
    q: METAL,
    color: roasted ? 0x7a4a22 : big ? 0x6a8a5a : 0x8aa0b0,
    metal: roasted ? 0 : 0.6,
    rough: roasted ? 0.6 : 0.3,
  };
  return [
    put(ball(0.5, 18, 12), look, { scale: [1.6, 0.62, 0.4] }),
    put(cone(0.4, 0.5, 4), look, { pos: [-0.95, 0, 0], rot: [0, 0, -HALF_TURN], scale: [1, 1, 0.15] }),
    put(cone(0.2, 0.35, 4), look, { pos: [0, 0.36, 0], scale: [1.4, 1, 0.12] }),
    put(ball(0.06), { q: SKIN, color: 0x111111 }, { pos: [0.55, 0.08, 0.17] }),
    ...(roasted ? [put(rod(0.025, 0.025, 2.4, 6), { q: LEATHER, color: 0x5a3a20 }, { rot: ALONG })] : []),
    ...times(big ? 5 : 0, (k) => put(ball(0.05), { q: SKIN, color: 0x2a3a20 }, { pos: [0.3 - 0.18 * k, 0.12, 0.19] })),
  ];
};

const meat: Shape = (_, id) => [
  put(
    ball(0.5, 16, 12),
    { q: SKIN, color: id === "carne_crua" ? 0xa02a22 : 0x6a3416, rough: 0.5 },
    { pos: [0.2, 0, 0], scale: [1, 0.75, 0.8] },
  ),
  put(rod(0.08, 0.08, 0.7, 8), { q: SKIN, color: 0xeee6d0 }, { pos: [-0.55, 0, 0], rot: ALONG }),
  ...SIDES.map((s) => put(ball(0.1), { q: SKIN, color: 0xeee6d0 }, { pos: [-0.9, 0.07 * s, 0] })),
];

const herb: Shape = (_, id) => [
  ...times(7, (k) => {
    const angle = (k / 7) * Math.PI * 2;
    return put(
      ball(0.3, 8, 6),
      { q: SKIN, color: 0x3a6a24, rough: 0.7 },
      { pos: [0.32 * Math.cos(angle), 0.1, 0.32 * Math.sin(angle)], rot: [0, -angle, 0.4], scale: [1, 0.15, 0.45] },
    );
  }),
  put(rod(0.03, 0.04, 0.7, 6), { q: SKIN, color: 0x2a4a1a }, { pos: [0, 0.35, 0] }),
  ...times(3, (k) =>
    put(
      gem(0.13),
      { q: SKIN, color: id === "erva_azul" ? 0x3a9aff : 0xff2a3a, emis: 0.6 },
      { pos: [0.15 * Math.cos(2.1 * k), 0.72 + 0.05 * k, 0.15 * Math.sin(2.1 * k)] },
    ),
  ),
];

const wheat: Shape = () => [
  ...times(11, (k) => {
    const h = (2 * Math.PI * k) / 11;
    const u = 0.05 + 0.035 * (k % 3);
    const [s, c] = [Math.sin(h), Math.cos(h)];
    const rot = [0.16 * c, 0, -0.16 * s] as const;
    return [
      put(rod(0.012, 0.016, 1.3, 4), { q: SKIN, color: 0xb89a52, rough: 0.8 }, { pos: [u * s, 0.05, u * c], rot }),
      put(
        ball(0.05, 6, 5),
        { q: SKIN, color: 0xd2aa4a, rough: 0.7 },
        { pos: [(u + 0.1) * s, 0.78, (u + 0.1) * c], rot, scale: [1, 3.2, 1] },
      ),
    ];
  }),
  put(ring(0.1, 0.025, 5, 12), { q: SKIN, color: 0x6a4a2a }, { pos: [0, 0.05, 0], rot: FACING }),
];

const stew: Shape = () => [
  put(new SphereGeometry(0.6, 18, 10, 0, Math.PI * 2, HALF_TURN, HALF_TURN), { q: LEATHER, color: 0x6a4428 }),
  put(
    new CircleGeometry(0.55, 18),
    { q: CLOTH, color: 0x7a4a1a, rough: 0.3 },
    { pos: [0, -0.05, 0], rot: [-HALF_TURN, 0, 0] },
  ),
  ...times(6, (k) =>
    put(
      box(0.1, 0.06, 0.1),
      { q: SKIN, color: k % 2 ? 0xd06a1a : 0x4a7a2a },
      { pos: [0.3 * Math.cos(k), -0.02, 0.3 * Math.sin(k)] },
    ),
  ),
];

/** Three shafts, spread like a hand of cards. */
const shafts = (lean: number, shaft: (k: number, tilt: number) => Part[]): Part[] =>
  [-1, 0, 1].flatMap((k) => shaft(k, lean * k));

const SINGLE = tableOf<Shape>()({
  grimorio: () => [
    put(box(0.8, 1, 0.22), { q: LEATHER, color: 0x3a1a4a }),
    put(box(0.74, 0.94, 0.18), { q: CLOTH, color: 0xe8d8b0 }, { pos: [0.04, 0, 0] }),
    put(ring(0.18, 0.025, 6, 20), { q: METAL, color: 0xd4a43a, metal: 1, rough: 0.3 }, { pos: [0, 0, 0.12] }),
    put(gem(0.08), { q: SKIN, color: 0xb06aff, emis: 1.2 }, { pos: [0, 0, 0.13] }),
  ],
  bandagem: () =>
    times(3, (k) =>
      put(rod(0.22, 0.22, 0.3, 14), { q: CLOTH, color: 0xf0ece0 }, { pos: [0.45 * (k - 1), 0, 0], rot: FACING }),
    ),
  tecido: () =>
    [0xc8b090, 0x8a3a2a, 0x3a5a8a].map((color, k) =>
      put(box(0.9, 0.1, 0.6), { q: CLOTH, color }, { pos: [0, 0.1 * k, 0], rot: [0, 0.15 * k, 0] }),
    ),
  pena: () => [
    put(cone(0.16, 1, 4), { q: CLOTH, color: 0xf0f0f0 }, { rot: [0, 0, -0.5], scale: [1, 1, 0.15] }),
    put(rod(0.01, 0.015, 1.1, 4), { q: SKIN, color: 0xd8d0c0 }, { rot: [0, 0, -0.5] }),
  ],
  pao: () => [
    put(ball(0.4, 14, 10), { q: SKIN, color: 0xb07a3a }, { scale: [1.3, 0.6, 0.8] }),
    ...times(3, (k) =>
      put(box(0.04, 0.05, 0.4), { q: SKIN, color: 0xe0c080 }, { pos: [0.18 * (k - 1), 0.22, 0], rot: [0, 0.3, 0] }),
    ),
  ],
  virote: () =>
    shafts(0.2, (k, tilt) => [
      put(rod(0.03, 0.03, 0.9, 6), { q: LEATHER, color: 0x6a4a2a }, { pos: [0.12 * k, 0, 0], rot: [0, 0, tilt] }),
      put(
        cone(0.06, 0.15, 4),
        { q: METAL, color: 0x7a7f86, metal: 1, rough: 0.3 },
        { pos: [0.12 * k - 0.5 * Math.sin(tilt), 0.5, 0], rot: [0, 0, tilt] },
      ),
    ]),
  flecha: () =>
    shafts(0.18, (k, tilt) => [
      put(rod(0.025, 0.025, 1.4, 6), { q: LEATHER, color: 0x8a6a40 }, { pos: [0.12 * k, 0, 0], rot: [0, 0, tilt] }),
      put(cone(0.07, 0.2, 4), shiny(0x9aa0a8), { pos: [0.12 * k - 0.78 * Math.sin(tilt), 0.78, 0], rot: [0, 0, tilt] }),
      put(
        box(0.14, 0.22, 0.01),
        { q: CLOTH, color: 0xc0302a },
        { pos: [0.12 * k + 0.6 * Math.sin(tilt), -0.6, 0], rot: [0, 0, tilt] },
      ),
    ]),
  serrote: () => [
    put(box(1.1, 0.34, 0.03), shiny(0xb8bcc4), { pos: [0.1, 0, 0] }),
    ...times(10, (k) =>
      put(cone(0.04, 0.08, 3), shiny(0xa0a4ac), { pos: [-0.38 + 0.1 * k, -0.2, 0], rot: [Math.PI, 0, 0] }),
    ),
    put(box(0.32, 0.4, 0.1), { q: LEATHER, color: 0x6a4428 }, { pos: [-0.58, 0.04, 0] }),
  ],
  osso: () => [
    put(rod(0.09, 0.09, 1.1, 8), { q: SKIN, color: 0xe6dcc0 }, { rot: [0, 0, HALF_TURN - 0.3] }),
    ...SIDES.flatMap((end) =>
      SIDES.map((u) =>
        put(ball(0.13), { q: SKIN, color: 0xe6dcc0 }, { pos: [0.53 * end + 0.04 * u, -0.16 * end + 0.1 * u, 0] }),
      ),
    ),
  ],
  chave_osso: () => [
    put(rod(0.07, 0.08, 1, 8), { q: SKIN, color: 0xe2d6b4, rough: 0.8 }, { pos: [0.1, 0, 0], rot: ALONG }),
    put(ring(0.22, 0.06, 6, 16), { q: SKIN, color: 0xd8cca8 }, { pos: [-0.55, 0, 0] }),
    put(ball(0.12), { q: SKIN, color: 0xcfc39e, rough: 0.7 }, { pos: [-0.55, 0, 0.04] }),
    ...(
      [
        [0.42, 0.22],
        [0.56, 0.3],
      ] as const
    ).map(([x, long]) => put(box(0.09, long, 0.07), { q: SKIN, color: 0xe2d6b4 }, { pos: [x, -long / 2, 0] })),
  ],
  perola: () => [
    put(cap(0.6, 16, 10, 0.5), { q: SKIN, color: 0xb0a090, rough: 0.5 }, { rot: [Math.PI, 0, 0], scale: [1, 0.35, 1] }),
    put(ball(0.25, 18, 14), { q: METAL, color: 0xf5f0ff, metal: 0.4, rough: 0.08 }, { pos: [0, 0.18, 0] }),
  ],
  pocao_cura: () => potionParts(0xffc020),
  pocao_vida: potion,
  pocao_mana: potion,
  pocao_vida_maior: potion,
  pocao_cura_x: potion,
  elmo: helmet,
  peitoral: breastplate,
  tora: logs,
  tabua: boards,
  trigo: wheat,
  erva_vermelha: herb,
  erva_azul: herb,
  peixe: fish,
  peixe_grande: fish,
  peixe_assado: fish,
  carne_crua: meat,
  carne_assada: meat,
  ensopado: stew,
  couro: hide,
});

// ---- reagents -------------------------------------------------------------------------------------------------------

const roots =
  (color: number): Shape =>
  () =>
    times(3, (k) =>
      put(
        new CapsuleGeometry(0.07, 0.6),
        { q: LEATHER, color },
        { pos: [0.1 * k - 0.1, 0, 0], rot: [0, k, 0.9 + 0.3 * k] },
      ),
    );

const REAGENTS = tableOf<Shape>()({
  perola_negra: () =>
    times(4, (k) =>
      put(
        ball(0.2),
        { q: METAL, color: 0x15151a, metal: 0.6, rough: 0.1 },
        { pos: [0.25 * Math.cos(1.7 * k), 0.05 * k, 0.25 * Math.sin(1.7 * k)] },
      ),
    ),
  musgo_sangue: () =>
    times(7, (k) =>
      put(
        ball(0.18),
        { q: CLOTH, color: 0x8a1a1a },
        { pos: [0.3 * Math.cos(k), 0.12 * Math.abs(Math.sin(3 * k)), 0.3 * Math.sin(k)], scale: [1, 0.5, 1] },
      ),
    ),
  alho: () => [
    ...times(5, (k) =>
      put(
        ball(0.16),
        { q: SKIN, color: 0xf0ead8 },
        { pos: [0.14 * Math.cos(1.25 * k), 0, 0.14 * Math.sin(1.25 * k)], scale: [0.7, 1.1, 0.7] },
      ),
    ),
    put(cone(0.08, 0.3, 6), { q: SKIN, color: 0xd8d0b0 }, { pos: [0, 0.3, 0] }),
  ],
  ginseng: roots(0xc8a060),
  mandragora: roots(0x8a6a4a),
  erva_moura: () => [
    ...times(6, (k) =>
      put(
        ball(0.11),
        { q: SKIN, color: 0x4a2a6a, rough: 0.2 },
        { pos: [0.2 * Math.cos(k), 0.1 * Math.sin(2 * k), 0.2 * Math.sin(k)] },
      ),
    ),
    put(ball(0.3), { q: SKIN, color: 0x2a4a1a }, { pos: [0, -0.15, 0], scale: [1, 0.2, 0.6] }),
  ],
  seda_aranha: () =>
    times(4, (k) =>
      put(
        ring(0.22 - 0.04 * k, 0.025, 4, 20),
        { q: CLOTH, color: 0xf0f0f0 },
        { rot: [HALF_TURN + 0.3 * k, 0.5 * k, 0] },
      ),
    ),
  cinza_sulfurosa: () =>
    times(6, (k) =>
      put(
        cone(0.3 - 0.04 * k, 0.2, 10),
        { q: SKIN, color: k % 2 ? 0xd8c040 : 0xb0a030, rough: 0.9 },
        { pos: [0, 0.05 * k, 0] },
      ),
    ),
});

/** Shapes of whole families, in the order in which they are tried. Single items come after them. */
const FAMILIES: readonly [member: (item: ItemDef, id: string) => boolean, shape: Shape][] = [
  [({ type }) => type === "tmap", treasureMap],
  [({ type }) => type === "scroll" || type === "power" || type === "deed", scroll],
  [({ type }) => type === "reagent", (item, id) => REAGENTS[id]?.(item, id) ?? []],
  [({ type, look }) => type === "helm" && look === "leather", hood],
  [({ type, look }) => type === "chest" && look !== "metal", jerkin],
  [({ type }) => type === "ring", fingerRing],
  [({ type }) => type === "neck", necklace],
  [({ type }) => type === "back", cloak],
  [(_, id) => id === "amago_verita" || id === "amago_valorita", core],
  [(_, id) => id.startsWith("minerio_"), ore],
  [(_, id) => id.startsWith("lingote_"), ingots],
];

const TOOL_MODELS: Table<string> = table({ machado: "axe", picareta: "pickaxe", vara: "rod", tesoura: "dagger" });

/** An id that is no item, such as the saw that only tiers of it exist of. */
const PIECE = { type: "peca" } as unknown as ItemDef;

/** One mesh of an item's parts. Whoever draws it frees its geometry. */
export const itemMesh = (parts: readonly BufferGeometry[], material: MeshStandardMaterial): Mesh => {
  const geometry = mergeGeos(parts);
  if (!geometry) throw new Error("an item model without parts");
  return new Mesh(geometry, material);
};

const _color = new Color();

/** Moves all colours of a model toward one. Geometry that others use stays as it is. */
export function tintVertexColors(object: Object3D, color: number, k: number): void {
  const target = new Color(color);
  object.traverse((child) => {
    const geometry = (child as Mesh).geometry as BufferGeometry | undefined;
    const colors = geometry?.getAttribute("color") as BufferAttribute | undefined;
    if (!colors || geometry?.userData["shared"] || child.userData["shared"]) return;
    for (let i = 0; i < colors.count; i++) {
      _color.fromBufferAttribute(colors, i).lerp(target, k);
      colors.setXYZ(i, _color.r, _color.g, _color.b);
    }
  });
}

function heldModel(id: string, { type, model }: ItemDef): Group | null {
  const kind = TOOL_MODELS[id] ?? (type === "weapon" || type === "shield" || type === "tool" ? model : undefined);
  if (!kind || kind === "none") return null;
  const weapon = makeWeapon(kind);
  // Some weapons have a form only as a model file: an empty picture would hide their pictogram.
  if (!(weapon as Mesh).isMesh) return null;
  weapon.traverse((child) => {
    child.userData["shared"] = true;
  });
  if (type === "shield") weapon.rotation.y = 0.5;
  else weapon.rotation.z = -Math.PI / 4;
  return new Group().add(weapon);
}

/** The model of an item, or null for one that has no form of its own. */
export function itemObject(id: string, material: MeshStandardMaterial): Group | null {
  const variant = iconVariant(id);
  if (variant) {
    const object = itemObject(variant.base, material);
    if (object && variant.color !== null) tintVertexColors(object, variant.color, variant.k);
    return object;
  }
  const item = ITEMS[id] ?? PIECE;
  const held = heldModel(id, item);
  if (held) return held;
  const family = FAMILIES.find(([member]) => member(item, id))?.[1](item, id);
  const parts = family?.length ? family : (SINGLE[id]?.(item, id) ?? []);
  return parts.length ? new Group().add(itemMesh(parts, material)) : null;
}
