import { ASH_PROPS, CRYPT_KIT, ORDERLY } from "./shared";
import type { Land } from "./types";

const TIER = "1";

export const covas = {
  places: null,
  frame: {
    key: "covas",
    name: "Covas dos Goblins",
    cx: 3900,
    cz: 0,
    half: 60,
    tier: 1,
    post: null,
    red: false,
    banner: "Covas dos Goblins",
    shrine: "ao santuário da boca das Covas",
    masm: true,
    ground: "dirt",
  },
  tier: TIER,
  sub: `Tier ${TIER} · ${ORDERLY}`,
  seed: 49317,
  kits: { crypt: CRYPT_KIT, ash: ASH_PROPS },
  gates: [{ to: "vale", x: -39, z: -43 }],
  map: {
    short: "Covas",
    entry: {
      x: 0.92,
      y: 0.2,
      liga: ["vale"],
      recursos: "Saque dos goblins e o butim de Grakk.",
      perigos: "Um bando de goblins nas galerias e Grakk, o Chefe Goblin. Para um jogador com skills 50–70.",
    },
    drawings: null,
  },
  light: {
    tint: null,
    lift: null,
    mood: null,
    cave: {
      ...{ fog: 0x0b0907, near: 10, far: 44, ghostNear: 10, ghostFar: 40 },
      ...{ sun: 0.22, hemi: 1.2, hemiColor: 0x7a6650, sightHemi: 0.5, env: 0.16 },
      ...{ hero: 10, heroColor: 0xffc890, low: 5, lowColor: 0x8a7a68, tint: [1.04, 0.98, 0.9] },
    },
    near: [],
    shade: null,
    dust: false,
  },
  stretches: null,
  sounds: { wind: 0.1, windRate: 0.6, insects: 0, drip: 0.8, rumble: 0.4, fire: 0.25, rev: 0.3 },
  soundsNear: [],
  music: {
    root: 45,
    mode: "aeolian",
    bpm: 56,
    prog: [0, 6, 0, 5, 0, 6, 3, 4],
    lead: "flute",
    dens: 0.14,
    pad: "dark",
    drone: true,
    bright: 700,
  },
  chest: null,
  caravan: null,
  fish: null,
  grows: [],
} satisfies Land;
