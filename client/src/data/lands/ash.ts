import { ASH_POST, ASH_PROPS, ORDERLY } from "./shared";
import type { Land } from "./types";

const places = {
  /** The palisaded post, the region's safe place. */
  post: { x: -118, z: 6, r: 22 },
  /** West exit, to the valley. */
  gate: { x: -152, z: 0 },
  /** East exit, to the swamp. */
  east: { x: 152, z: 30 },
  /** The gate to the steppe of Varga stands here. */
  south: { x: 40, z: 152 },
  caldera: { x: 45, z: -25, r: 42 },
};

const TIER = "3";

export const ash = {
  places,
  frame: {
    key: "ash",
    name: "Charneca de Cinzaterra",
    cx: 1000,
    cz: 0,
    half: 170,
    shrine: "ao santuário do posto de Cinzaterra",
    post: places.post,
    red: false,
    banner: "Charneca de Cinzaterra",
  },
  tier: TIER,
  sub: `Tier ${TIER} · ${ORDERLY}`,
  seed: 42400,
  kits: { ash: ASH_PROPS, post: ASH_POST },
  gates: [
    { to: "vale", x: -156, z: 0 },
    { to: "swamp", x: 156, z: 30 },
    { to: "forja", x: 17, z: -34 },
    { to: "varga", x: 40, z: 151 },
  ],
  map: {
    short: "Cinzaterra",
    entry: {
      x: 2.2,
      y: 2,
      liga: ["vale", "swamp", "forja"],
      recursos: "Bronze e cobre, sal de cinza ao minerar, ervas vermelha e azul. Banco, forja e mercado no posto.",
      perigos:
        "Lobos-das-Cinzas, golens de basalto e de brasa, dragonetes de cinza e a lava da caldeira. Ordeira: morrer só desgasta o equipamento.",
    },
    drawings: ["cone", "cracks", "deadTree"],
  },
  light: { tint: [1.08, 0.92, 0.86], lift: 0.2, mood: null, cave: null, near: [], shade: null, dust: true },
  stretches: null,
  sounds: { wind: 0.9, windRate: 0.85, insects: 0, rumble: 0.5, fire: 0.3 },
  soundsNear: [],
  music: {
    root: 46,
    mode: "aeolian",
    bpm: 56,
    prog: [0, 6, 5, 6, 0, 3, 5, 4],
    lead: "horn",
    dens: 0.18,
    pad: "dark",
    drone: true,
    bright: 850,
  },
  chest: null,
  caravan: {
    name: "Posto de Cinzaterra",
    hop: 1,
    via: null,
    master: {
      name: "Guia Brígida",
      x: -115,
      z: 2,
      rot: 0.75 * Math.PI,
      look: { sex: "female", cloth: 0x3a302a, hair: 0x1a1410, mantle: 0x5a2a1a },
    },
  },
  fish: null,
  grows: ["herb_blue:", "herb_red:", "rock:bronze", "rock:cobre", "tree:freixo"],
} satisfies Land;
