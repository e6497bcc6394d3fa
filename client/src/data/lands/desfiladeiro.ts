import { ASH_POST, ASH_PROPS, along, portal, RED } from "./shared";
import type { Land, Stretch } from "./types";

const places = {
  /** West gate, back to the swamp. */
  gate: { x: -205, z: 0 },
  /** The Bastião Rubro, the region's only safe place. */
  post: { x: -150, z: 6, r: 20 },
  /** The raiders' camp with its chest. */
  camp: { x: -40, z: 128, r: 16 },
  /** The Covil dos Trolls. */
  covil: { x: -110, z: -122, r: 16 },
  /** The orcs' camp. */
  arraial: { x: 75, z: -140, r: 20 },
  /** Home of Gorvak. */
  arena: { x: 178, z: 128, r: 22 },
  /** The Veio Rubro, a mine with rich verita. */
  veio: { x: 184, z: -40, r: 16 },
  /** Middle of the rope bridge. */
  bridge: { x: -50, z: 22 },
};

const stretches = {
  /** Under the rope bridge the sun never reaches the floor. */
  gorge: { x: -52, z: 20, r: 18, ground: { tint: [0.55, 0.34, 0.29], rock: 1.6 } },
  /** Dust as pale as bone. */
  pale: { x: 40, z: -20, r: 20, ground: { tint: [0.76, 0.55, 0.42], sand: 3 } },
  /** Slag of the old mine. */
  slag: { x: 150, z: -16, r: 22, ground: { tint: [0.44, 0.36, 0.32], rock: 2 } },
} satisfies { [name: string]: Stretch };

const TIER = "4";

export const desfiladeiro = {
  places,
  frame: {
    key: "desfiladeiro",
    name: "Desfiladeiro Rubro",
    cx: 5500,
    cz: 0,
    half: 220,
    tier: 4,
    post: places.post,
    red: true,
    banner: `Desfiladeiro Rubro — T${TIER} · área vermelha!`,
    shrine: "ao santuário do Bastião Rubro",
  },
  tier: TIER,
  sub: `Tier ${TIER} · ${RED}`,
  seed: 56927,
  kits: { rock: ASH_PROPS, fort: ASH_POST },
  gates: [{ to: "swamp", x: -207, z: 0 }, portal(-156, 9)],
  map: {
    short: "Desfiladeiro",
    entry: {
      x: 4.35,
      y: 2.62,
      liga: ["swamp"],
      recursos:
        "Verita (T4) e bronze nos pés dos paredões; veios ricos de verita no Veio Rubro. Forja, mercado e Mestre de viagem no Bastião Rubro (a caravana só leva até o posto).",
      perigos:
        "Salteadores, orcs do Desfiladeiro no arraial, trolls do cânion no covil, golens de arenito no Veio Rubro e Gorvak, Senhor da Garganta. Área vermelha: quem morre deixa o que carrega.",
    },
    drawings: ["mesa", "mesa", "cracks"],
  },
  light: {
    tint: [1.1, 0.93, 0.84],
    lift: -0.14,
    mood: { sun: 1.05, env: 0.9, sunToward: [0xffc8a0, 0.25] },
    cave: null,
    near: [
      [places.covil, 12, { sun: 0.6, hemi: 0.8 }],
      [places.arena, 16, { sun: 1.08, tint: [1.08, 0.97, 0.9] }],
      along(stretches.gorge, { sun: 0.6, tint: [0.96, 0.98, 1.06] }),
      along(stretches.pale, { sun: 1.16, env: 1.15, tint: [1, 1.03, 1.04] }),
      along(stretches.slag, { sun: 0.72, hemi: 0.9, tint: [0.98, 1.02, 0.94] }),
    ],
    shade: null,
    dust: false,
  },
  stretches,
  sounds: { wind: 1, windRate: 0.8, insects: 0.15, crows: 0.2, hawk: 0.8, rev: 0.15 },
  soundsNear: [
    [stretches.gorge, 16, { wind: 0.5, windRate: 0.6, hawk: 0, drip: 0.6, rev: 0.35 }],
    [stretches.pale, 18, { wind: 0.6, windRate: 1, daybugs: 1.4, insects: 0.8, hawk: 1.4 }],
    [stretches.slag, 20, { wind: 0.7, windRate: 0.7, hawk: 0.2, crows: 1.2, rumble: 0.9 }],
    [places.covil, 14, { wind: 0.5, crows: 1.4, rumble: 0.7, rev: 0.3 }],
  ],
  music: {
    root: 44,
    mode: "phrygian",
    bpm: 62,
    prog: [0, 1, 0, 6, 0, 1, 5, 4],
    lead: "horn",
    dens: 0.16,
    pad: "dark",
    drone: true,
    bright: 900,
    drums: 0.25,
  },
  chest: {
    field: "bauDesf",
    label: "Baú dos salteadores",
    phrase: "os salteadores ainda não trouxeram nada novo",
    gold: [180, 350],
    rows: [
      ["bandagem", 3, 6],
      ["pocao_vida_maior", 1, 1, 0.35],
      ["minerio_verita", 2, 4, 0.4],
      ["mapa_4", 1, 1, 0.15],
    ],
  },
  caravan: {
    name: "Bastião Rubro",
    hop: 3,
    via: "swamp",
    master: {
      name: "Tropeiro Bento",
      x: -144,
      z: 4,
      rot: -Math.PI / 2,
      look: { cloth: 0x5a3a2a, hair: 0x3a2618, beard: true, mantle: 0x7a4a30, cape: 0x3a2218 },
    },
  },
  fish: null,
  grows: ["rock:bronze", "rock:verita"],
} satisfies Land;
