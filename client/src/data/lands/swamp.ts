import { along, portal, SWAMP_POST, SWAMP_PROPS } from "./shared";
import type { Land, Stretch } from "./types";

const places = {
  /** The stilt village, the region's safe place. */
  post: { x: -118, z: 0, r: 20 },
  /** West gate, back to Cinzaterra. */
  gate: { x: -152, z: 0 },
  /** East gate, up to the Picos Gelados. */
  exit: { x: 150, z: -20 },
  /** Gate to the Desfiladeiro Rubro. */
  desf: { x: 150, z: 75 },
  /** Home of the Bruxa Anciã. */
  lair: { x: 60, z: 95, r: 26 },
  /** The sunken mausoleum over the stairs to the crypt. */
  crypt: { x: -72, z: -112 },
  /** The drowned altar, where five pearls wake what sleeps. */
  altar: { x: 100, z: 40 },
};

const stretches = {
  /** Black water on both sides of the causeway. */
  pools: { x: -48, z: -8, r: 20 },
  /** Moss that swallowed the peat. */
  moss: { x: 20, z: -10, r: 18, ground: { tint: [0.235, 0.235, 0.135], grass: 1.3 } },
  /** Dried mud before the way up to the Picos. */
  flats: { x: 108, z: -20, r: 24, ground: { tint: [0.3, 0.265, 0.21], sand: 0.35, rock: 0.3 } },
  /** Red dust, blown in from the Desfiladeiro. */
  dust: { x: 138, z: 74, r: 22, ground: { tint: [0.3, 0.205, 0.165], sand: 0.3 } },
} satisfies { [name: string]: Stretch };

const TIER = "4";

export const swamp = {
  places,
  frame: {
    key: "swamp",
    name: "Pântano de Morvane",
    cx: 2000,
    cz: 0,
    half: 170,
    tier: 4,
    shrine: "ao santuário das palafitas do Pântano",
    post: places.post,
    red: true,
    banner: "Pântano de Morvane — área vermelha!",
  },
  tier: TIER,
  sub: `Tier ${TIER} · área vermelha`,
  seed: 23040,
  kits: { swamp: SWAMP_PROPS, swampPost: SWAMP_POST },
  gates: [
    { to: "ash", x: -156, z: 0 },
    { to: "dungeon", x: -72, z: -109 },
    { to: "ice", x: 154, z: -20 },
    { to: "desfiladeiro", x: 154, z: 75 },
    portal(-124, 3),
  ],
  map: {
    short: "Pântano",
    entry: {
      x: 3.3,
      y: 2,
      liga: ["ash", "ice", "dungeon"],
      recursos:
        "Verita e bronze, raiz do brejo, couro escamado e esturjão (peixe T4). No noroeste, o Mausoléu Afundado: a escada das Criptas de Vel'Morath (T4–T5).",
      perigos:
        "Jacarés, sapos gigantes, serpentes do lodo, carniçais do brejo, bruxas e a Bruxa Anciã. Área vermelha: quem morre deixa o que carrega.",
    },
    drawings: ["reeds", "water", "deadTree"],
  },
  light: {
    tint: null,
    lift: 0.42,
    mood: null,
    cave: null,
    near: [
      [places.altar, 12, { sun: 0.7, tint: [0.9, 1.06, 0.92] }],
      [places.lair, 14, { sun: 0.6, hemi: 0.85, tint: [0.9, 1.08, 0.86] }],
      [places.post, 14, { hemi: 1.12, tint: [1.07, 1.01, 0.92] }],
      along(stretches.pools, { sun: 0.62, hemi: 0.85, tint: [0.94, 1.03, 0.94] }),
      along(stretches.moss, { sun: 1.08, hemi: 1.1, tint: [1.03, 1.05, 0.82] }),
      along(stretches.flats, { sun: 0.95, fogFar: 0.85, tint: [1.04, 1, 0.9] }),
      along(stretches.dust, { sun: 0.95, tint: [1.12, 0.95, 0.84] }),
    ],
    shade: null,
    dust: false,
  },
  stretches,
  sounds: { wind: 0.2, birds: 0.05, insects: 1, daybugs: 0.6, water: 0.5, frogs: 1, crows: 0.4, drip: 0.3 },
  soundsNear: [
    [stretches.pools, 20, { water: 1, frogs: 1.8, daybugs: 0.2, drip: 0.8, crows: 0 }],
    [stretches.moss, 16, { water: 0.1, frogs: 0.2, daybugs: 1.6, insects: 1.6, birds: 0.4, crows: 0 }],
    [stretches.flats, 20, { wind: 0.7, water: 0, frogs: 0, daybugs: 0, insects: 0.3, drip: 0, crows: 1.4 }],
    [stretches.dust, 18, { wind: 0.8, windRate: 0.8, water: 0, frogs: 0, drip: 0, hawk: 0.8 }],
    // Nothing that has a voice stays near the witch, or over the dead.
    [places.lair, 18, { frogs: 0, daybugs: 0, insects: 0.3, crows: 1.6, rumble: 0.6 }],
    [places.crypt, 14, { frogs: 0.1, daybugs: 0, insects: 0.2, drip: 1, rumble: 0.8, wind: 0.4 }],
  ],
  music: {
    root: 44,
    mode: "phrygian",
    bpm: 52,
    prog: [0, 1, 6, 0, 5, 1, 4, 0],
    lead: "flute",
    dens: 0.14,
    pad: "dark",
    drone: true,
    bright: 650,
  },
  chest: null,
  caravan: {
    name: "Palafitas de Morvane",
    hop: 2,
    via: null,
    master: {
      name: "Barqueira Isaura",
      x: -115,
      z: -4,
      rot: 0.75 * Math.PI,
      look: { sex: "female", cloth: 0x2e3a2a, hair: 0x3a2a1a, mantle: 0x4a5a3a },
    },
  },
  fish: 4,
  grows: ["herb_swamp:", "rock:bronze", "rock:verita", "tree:freixo", "tree:teixo"],
} satisfies Land;
