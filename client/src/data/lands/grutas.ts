import { ASH_PROPS } from "./shared";
import type { Land } from "./types";

const TIER = "2";

export const grutas = {
  places: null,
  frame: {
    key: "grutas",
    name: "Grutas da Maré",
    cx: -7000,
    cz: 0,
    half: 72,
    tier: 2,
    post: null,
    red: false,
    banner: `Grutas da Maré — T${TIER} · escuro, leve uma tocha`,
    shrine: "ao santuário da entrada das Grutas da Maré",
  },
  tier: TIER,
  sub: `Tier ${TIER} · masmorra ordeira: escura, leve uma tocha`,
  seed: 38567,
  kits: { basalt: ASH_PROPS },
  gates: [{ to: "coast", x: -53, z: 44 }],
  map: {
    short: "Grutas",
    entry: {
      x: -0.45,
      y: 0.12,
      masmorra: true,
      liga: ["coast"],
      recursos: "Pérolas, truta e mapas do tesouro no saque; o saque da Mãe-das-Marés no salão do fundo.",
      perigos: "Caranguejos e aranhas das Grutas, afogados na poça e a Mãe-das-Marés. Escuro: leve uma tocha.",
    },
    drawings: null,
  },
  light: {
    tint: [0.9, 1, 1.03],
    lift: null,
    mood: null,
    cave: {
      ...{ fog: 0x040809, near: 8, far: 36, ghostNear: 10, ghostFar: 42 },
      ...{ sun: 0.12, hemi: 0.24, hemiColor: 0x3a7a74, sightHemi: 0.3, env: 0.07 },
      ...{ hero: 9, heroColor: 0xb8d8d0, low: 4.2, lowColor: 0x6a8a84 },
    },
    near: [],
    shade: null,
    dust: false,
  },
  stretches: null,
  sounds: { wind: 0.08, windRate: 0.55, insects: 0, water: 0.4, drip: 1, rumble: 0.3, rev: 0.4 },
  soundsNear: [],
  music: {
    root: 43,
    mode: "dorian",
    bpm: 50,
    prog: [0, 6, 0, 5, 0, 6, 3, 4],
    lead: "bell",
    dens: 0.12,
    pad: "glass",
    drone: true,
    bright: 700,
  },
  chest: null,
  caravan: null,
  fish: 2,
  grows: [],
} satisfies Land;
