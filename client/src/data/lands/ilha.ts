import { SWAMP_POST } from "./shared";
import type { Land } from "./types";

const TIER = "1";

export const ilha = {
  places: null,
  frame: {
    key: "ilha",
    name: "Sua Ilha",
    cx: -1550,
    cz: 0,
    half: 180,
    tier: 1,
    post: { x: 0, z: 0, r: 700 },
    red: false,
    banner: "Sua Ilha",
    ilha: true,
  },
  tier: TIER,
  sub: "Sua ilha · segura, só você entra",
  seed: 4512,
  kits: { port: SWAMP_POST },
  gates: [],
  map: { short: null, entry: null, drawings: null },
  light: {
    tint: [0.92, 0.98, 1.04],
    lift: null,
    mood: {
      ...{ fogNear: 0.95, fogFar: 0.9 },
      skyToward: [0x6a7a80, 0.9],
      sunToward: [0xe8eef0, 0.15],
    },
    cave: null,
    near: [],
    shade: null,
    dust: true,
  },
  stretches: null,
  sounds: { wind: 0.6, windRate: 1, birds: 0.35, insects: 0.4, water: 0.9 },
  soundsNear: [],
  music: {
    root: 50,
    mode: "dorian",
    bpm: 58,
    prog: [0, 3, 6, 3, 0, 5, 4, 0],
    lead: "harp",
    dens: 0.18,
    pad: "glass",
    drone: true,
    bright: 1000,
  },
  chest: null,
  caravan: null,
  fish: 1,
  grows: ["herb_blue:", "herb_red:", "rock:ferro", "tree:pinho"],
} satisfies Land;
