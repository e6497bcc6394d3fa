import { ASH_POST, ASH_PROPS, CRYPT_KIT, ORDERLY } from "./shared";
import type { Land } from "./types";

const TIER = "3";

export const forja = {
  places: null,
  frame: {
    key: "forja",
    name: "Forja Afundada",
    cx: 4400,
    cz: 0,
    half: 60,
    tier: 3,
    post: null,
    red: false,
    banner: "Forja Afundada",
    shrine: "ao santuário da escadaria da Forja",
    masm: true,
    ground: "stone",
  },
  tier: TIER,
  sub: `Tier ${TIER} · ${ORDERLY}`,
  seed: 61603,
  kits: { crypt: CRYPT_KIT, ash: ASH_PROPS, post: ASH_POST },
  gates: [{ to: "ash", x: -45, z: -45 }],
  map: {
    short: "Forja",
    entry: {
      x: 2.3,
      y: 1.08,
      liga: ["ash"],
      recursos: "Bronze, armas T3 e o butim do Golem Ancião.",
      perigos: "Golens e a lava dos salões; no coração da forja, o Golem Ancião. Para dupla ou trio.",
    },
    drawings: null,
  },
  light: {
    tint: null,
    lift: null,
    mood: null,
    cave: {
      ...{ fog: 0x1e0b05, near: 14, far: 62, ghostNear: 10, ghostFar: 40 },
      ...{ sun: 0.8, sunColor: 0xff8a4a, hemi: 3, hemiColor: 0xffb07a, sightHemi: 0.5, env: 0.35 },
      ...{ hero: 6, heroColor: 0xff9a60, low: 6.4, lowColor: 0xc08062, tint: [1.12, 0.94, 0.84] },
    },
    near: [],
    shade: null,
    dust: false,
  },
  stretches: null,
  sounds: { wind: 0.08, windRate: 0.5, insects: 0, rumble: 1, fire: 1, rev: 0.3 },
  soundsNear: [],
  music: {
    root: 41,
    mode: "harmMinor",
    bpm: 52,
    prog: [0, 5, 1, 4, 0, 1, 5, 4],
    lead: "horn",
    dens: 0.12,
    pad: "dark",
    drone: true,
    bright: 650,
  },
  chest: null,
  caravan: null,
  fish: null,
  grows: [],
} satisfies Land;
