import { ASH_PROPS, along, ORDERLY, RAIDERS, SWAMP_POST } from "./shared";
import type { Land, Stretch } from "./types";

const places = {
  /** East gate, back to the valley. */
  gate: { x: 196, z: -10 },
  /** The Porto de Salmoura, the region's safe place. */
  post: { x: -10, z: 40, r: 22 },
  pierEnd: { x: -112, z: 40 },
  /** The raiders' camp with its chest. */
  camp: { x: 120, z: 135, r: 14 },
  /** The ruined lighthouse. */
  farol: { x: -38, z: -150, r: 10 },
  /** Nest of the Pinça-Negra. */
  nest: { x: -66, z: -112, r: 14 },
  /** The rich copper vein in the cliff. */
  vein: { x: 128, z: -128, r: 12 },
  /** The pearl reef. */
  reef: { x: -128, z: -22, r: 18 },
  wreck: { x: -74, z: 138 },
  /** Mouth of the Grutas da Maré. */
  cave: { x: 30, z: -174 },
  /** Road junction. */
  bend: { x: 90, z: -4 },
  /** Gate to the Brenhas Escuras. */
  north: { x: 168, z: -168 },
};

const stretches = {
  /** Heather round the fork of the roads. */
  heath: { x: 84, z: 0, r: 20, ground: { tint: [0.46, 0.42, 0.4], grass: 0.7 } },
  crag: { x: 132, z: -88, r: 20 },
  /** The first shade of the Brenhas. */
  fringe: { x: 164, z: -158, r: 18, ground: { tint: [0.4, 0.44, 0.34], grass: 0.8 } },
} satisfies { [name: string]: Stretch };

const TIER = "2";

export const coast = {
  places,
  frame: {
    key: "coast",
    name: "Costa de Salmoura",
    cx: -6000,
    cz: 0,
    half: 220,
    tier: 2,
    shrine: "ao santuário do Porto de Salmoura",
    post: places.post,
    red: false,
    banner: `Costa de Salmoura — T${TIER}`,
  },
  tier: TIER,
  sub: `Tier ${TIER} · ${ORDERLY}`,
  seed: 49239,
  kits: { basalt: ASH_PROPS, port: SWAMP_POST },
  gates: [
    { to: "vale", x: 200, z: -10 },
    { to: "grutas", x: 30, z: -172 },
    { to: "brenhas", x: 168, z: -166 },
  ],
  map: {
    short: "Costa",
    entry: {
      x: 0,
      y: 1,
      liga: ["vale", "grutas"],
      recursos:
        "Carvalho e pinho, cobre e ferro (veios ricos na falésia), ervas, o robalo-de-salmoura no mar e pérolas, mais ainda no Recife.",
      perigos:
        "Caranguejos-de-salmoura, saqueadores, afogados no naufrágio e no farol, lobos cinzentos e a Pinça-Negra na enseada.",
    },
    drawings: ["waves", "lighthouse", "waves", "tree"],
  },
  light: {
    tint: [0.93, 0.98, 1.05],
    lift: -0.24,
    mood: null,
    cave: null,
    near: [
      // The nest lies in the cliff's shade; round the lighthouse the air is cold; the beach is hazy.
      [places.nest, 12, { sun: 0.6, env: 0.8, tint: [0.92, 0.98, 1.04] }],
      [places.farol, 10, { sun: 0.78, tint: [0.9, 1, 1.08] }],
      [places.wreck, 10, { fogFar: 0.75, sun: 0.85 }],
      [places.post, 14, { hemi: 1.12, tint: [1.08, 1.01, 0.92] }],
      along(stretches.heath, { sun: 1.2, tint: [1.05, 0.99, 0.97] }),
      along(stretches.crag, { sun: 0.72, tint: [0.92, 0.99, 1.07] }),
      along(stretches.fringe, { sun: 0.6, hemi: 0.85, tint: [0.96, 1.06, 0.88] }),
    ],
    shade: null,
    dust: false,
  },
  stretches,
  sounds: { wind: 0.85, windRate: 0.95, insects: 0.2, water: 1, crows: 0.25 },
  soundsNear: [
    [stretches.heath, 18, { wind: 0.5, daybugs: 0.9, birds: 0.7, crows: 0 }],
    [stretches.crag, 18, { wind: 1.3, windRate: 1.2, hawk: 0.9 }],
    [stretches.fringe, 16, { wind: 0.3, water: 0, birds: 0.9, owl: 0.8, insects: 0.7, crows: 0.2 }],
    [places.camp, 14, { crows: 0.9, daybugs: 0.4 }],
  ],
  music: {
    root: 45,
    mode: "aeolian",
    bpm: 56,
    prog: [0, 5, 6, 3, 0, 5, 4, 4],
    lead: "flute",
    dens: 0.16,
    pad: "dark",
    drone: true,
    bright: 800,
  },
  chest: {
    field: "bauCosta",
    ...RAIDERS,
    gold: [40, 90],
    rows: [
      ["bandagem", 2, 4],
      ["pocao_vida", 1, 1, 0.3],
      ["perola", 1, 1, 0.25],
      ["mapa_2", 1, 1, 0.15],
    ],
  },
  caravan: {
    name: "Porto de Salmoura",
    hop: -1,
    via: null,
    master: {
      name: "Arrais Tibúrcio",
      x: -7,
      z: 36,
      rot: 0.75 * Math.PI,
      look: { cloth: 0x2c3438, hair: 0x6a6258, beard: true, mantle: 0x4a4236, cape: 0x1e2428 },
    },
  },
  fish: 2,
  grows: ["herb_blue:", "herb_red:", "rock:cobre", "rock:ferro", "tree:carvalho", "tree:pinho"],
} satisfies Land;
