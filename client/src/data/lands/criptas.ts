import { CRYPT_KIT } from "./shared";
import type { Land } from "./types";

const TIER = "4–5";

export const criptas = {
  places: null,
  frame: {
    key: "dungeon",
    name: "Criptas de Vel'Morath",
    cx: -1000,
    cz: 0,
    half: 60,
    post: null,
    red: true,
    banner: "Criptas de Vel'Morath — perigo mortal!",
    shrine: "ao santuário da entrada das Criptas",
  },
  tier: TIER,
  sub: "Tier 4 e 5 · área vermelha",
  seed: 49455,
  kits: { crypt: CRYPT_KIT },
  gates: [{ to: "swamp", x: -33, z: -41 }],
  map: {
    short: "Criptas",
    entry: {
      x: 2.95,
      y: 1.2,
      tier: TIER,
      masmorra: true,
      liga: ["swamp"],
      recursos: "Âmago de Verita com a Sentinela, Valorita com Vel'Morath, armas T4–T5 e a Chave de Osso.",
      perigos: "Esqueletos, carniçais e liches; a Sentinela de Ossos e Vel'Morath no Ossário. Para grupos de 2 a 4.",
    },
    drawings: null,
  },
  light: {
    tint: [0.92, 0.94, 1.08],
    lift: null,
    mood: null,
    cave: {
      ...{ fog: 0x06070a, near: 7, far: 34, ghostNear: 10, ghostFar: 40 },
      ...{ sun: 0.12, hemi: 0.14, hemiColor: 0x4a5a90, sightHemi: 0.3, env: 0.07 },
      ...{ hero: 9, heroColor: 0xbccce0, low: 4.6, lowColor: 0x788498 },
    },
    near: [],
    shade: null,
    dust: false,
  },
  stretches: null,
  sounds: { wind: 0.12, windRate: 0.6, insects: 0, drip: 1, rumble: 1, rev: 0.35 },
  soundsNear: [],
  music: {
    root: 42,
    mode: "phrygian",
    bpm: 50,
    prog: [0, 1, 0, 1, 6, 5, 1, 0],
    lead: "bell",
    dens: 0.12,
    pad: "choir",
    drone: true,
    bright: 600,
  },
  chest: null,
  caravan: null,
  fish: null,
  grows: [],
} satisfies Land;
