/*
 * Declares the land "varga" as one constant object: its frame, map texts, light, sounds, music,
 * chest, caravan and what grows there. Nothing runs beyond building that object when the module
 * loads. Named points and stretches are set up first, and the light and sound entries then refer
 * to those same objects, so moving a point there moves its light and its sound too. The shape is
 * checked against Land at compile time.
 */
import { ASH_POST, along, ORDERLY, RAIDERS } from "./shared";
import type { Land, Stretch } from "./types";

/**
 * Points without r, the gate and the crossroads, give only a position. The gate's numbers are
 * written a second time as literals in gates below, so moving it means changing both places. All
 * coordinates stay within the 240 of frame.half on either axis.
 */
const places = {
  /** West gate, back to Cinzaterra. */
  gate: { x: -214, z: 6 },
  /** The Cidade de Varga, the region's safe place. */
  post: { x: -110, z: 0, r: 52 },
  /** The crossroads east of the city. */
  cross: { x: 10, z: 0 },
  /** The wheat field. */
  trigal: { x: 52, z: 78, r: 34 },
  /** The raiders' camp with its chest. */
  camp: { x: 150, z: 140, r: 16 },
  /** The Túmulo do Khan, a burial mound. */
  kurgan: { x: -55, z: -150, r: 20 },
  /** The Bebedouro, a drinking lake. */
  lago: { x: 112, z: -96, r: 20 },
  /** The Pedras do Vento. */
  pedras: { x: 172, z: 12, r: 18 },
  /** The Colina das Lanças, home of Borzak. */
  atama: { x: -30, z: 165, r: 20 },
  /** The Capão Velho, an old ash grove. */
  capao: { x: -168, z: -108, r: 18 },
};

/**
 * The satisfies check holds each entry to Stretch but keeps the key open known to the compiler.
 * With a plain index type, stretches.open would no longer be a known property where the light and
 * the sounds use it.
 */
const stretches = {
  /** Open grass east of the crossroads. */
  open: { x: 70, z: 2, r: 24 },
} satisfies { [name: string]: Stretch };

/**
 * Text, since it goes into the banner, the subtitle and the tier field. The frame holds its tier
 * apart from this as the number 3, so a change of tier must touch both.
 */
const TIER = "3";

/**
 * In chest, the spread of RAIDERS stands before gold and rows, so the values written here win over
 * any of the same name in it. Moved to the end, the spread could replace them.
 */
export const varga = {
  places,
  frame: {
    key: "varga",
    name: "Estepe de Varga",
    cx: -2500,
    cz: 0,
    half: 240,
    tier: 3,
    post: places.post,
    red: false,
    banner: `Estepe de Varga — T${TIER} · planície e a Cidade de Varga`,
    shrine: "ao santuário da Cidade de Varga",
  },
  tier: TIER,
  sub: `Tier ${TIER} · ${ORDERLY}`,
  seed: 31376,
  kits: { post: ASH_POST },
  gates: [{ to: "ash", x: -214, z: 6 }],
  map: {
    short: "Varga",
    entry: {
      x: 3.05,
      y: 3.15,
      liga: ["ash"],
      recursos:
        "Trigo nos Trigais (o moinho da cidade faz a farinha), freixo (T3) no Capão Velho e carvalho nas árvores soltas, bronze e veios ricos nas Pedras do Vento, ervas e o Bebedouro (peixe até T3); cavalos selvagens e búfalos para domar. Na Cidade de Varga: banco, mercado, ferreiro, estábulo, santuário e Mestre de viagem.",
      perigos:
        "Lobos-da-estepe, saqueadores a pé e a cavalo, e Borzak, o Atamã, na Colina das Lanças. Ordeira: morrer só desgasta o equipamento.",
    },
    drawings: ["grass", "tent", "horse", "grass"],
  },
  light: {
    tint: null,
    lift: -0.3,
    mood: {
      ...{ sun: 1.06, fogNear: 1.1, fogFar: 1.15, tint: [1.05, 1, 0.9] },
      skyToward: [0xa8a088, 0.9],
      sunToward: [0xffdcae, 0.2],
      // The moon turns its straw to pale gold, and not to meadow green.
      nightToward: [0x8c7a62, 0.6],
    },
    cave: null,
    near: [
      [places.kurgan, 20, { sun: 0.82, tint: [0.93, 0.98, 1.08] }],
      [places.atama, 16, { tint: [1.08, 0.96, 0.9] }],
      [places.lago, 18, { hemi: 1.1, tint: [0.96, 1.02, 1.04] }],
      [places.post, 30, { sun: 0.88, hemi: 1.06, tint: [1.06, 0.99, 0.92] }],
      along(stretches.open, { sun: 1.12, tint: [1.03, 1.02, 0.9] }),
      [places.pedras, 18, { sun: 0.74, tint: [0.94, 0.99, 1.08] }],
    ],
    shade: null,
    dust: false,
  },
  stretches,
  sounds: { wind: 0.95, windRate: 0.95, birds: 0.4, insects: 0.9, daybugs: 0.35, hawk: 0.7 },
  soundsNear: [
    [places.post, 44, { wind: 0.35, birds: 0.7, daybugs: 0, hawk: 0, anvil: 0.7, insects: 0.4 }],
    [stretches.open, 22, { wind: 0.7, daybugs: 1.3, birds: 0.9 }],
    [places.pedras, 20, { wind: 1.35, windRate: 0.7, birds: 0, daybugs: 0, rumble: 0.5 }],
    [places.lago, 22, { wind: 0.6, water: 0.6, frogs: 0.8, birds: 0.9 }],
    [places.kurgan, 18, { wind: 1.2, windRate: 0.8, birds: 0, crows: 1.2 }],
  ],
  music: {
    root: 48,
    mode: "dorian",
    bpm: 66,
    prog: [0, 3, 6, 0, 4, 3, 5, 4],
    lead: "horn",
    dens: 0.22,
    pad: "warm",
    drone: true,
    bright: 1250,
    drums: 0.18,
  },
  chest: {
    field: "bauVarga",
    ...RAIDERS,
    gold: [80, 160],
    rows: [
      ["bandagem", 2, 4],
      ["trigo", 2, 5],
      ["pocao_vida", 1, 1, 0.35],
      ["mapa_3", 1, 1, 0.18],
    ],
  },
  caravan: {
    name: "Cidade de Varga",
    hop: 2,
    via: "ash",
    master: {
      name: "Caravaneira Zoraide",
      x: -144,
      z: -8,
      rot: Math.PI / 2,
      look: { sex: "female", cloth: 0x4a3626, hair: 0x2a1a12, mantle: 0x8a5a2a, cape: 0x3a2618 },
    },
  },
  fish: null,
  grows: ["herb_blue:", "herb_red:", "rock:bronze", "rock:cobre", "tree:carvalho", "tree:freixo", "wheat:"],
} satisfies Land;
