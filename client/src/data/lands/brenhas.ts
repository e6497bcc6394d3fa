import { ORDERLY, SWAMP_POST, SWAMP_PROPS } from "./shared";
import type { Land, Stretch } from "./types";

const places = {
  /** South gate, back to the coast. */
  gate: { x: 20, z: 205 },
  /** The Vila do Musgo, the region's safe place. */
  post: { x: 30, z: 128, r: 22 },
  /** Where the road forks. */
  bend: { x: 10, z: 40 },
  /** The bandits' camp with its chest. */
  camp: { x: -150, z: 95, r: 14 },
  /** The Círculo dos Druidas. */
  circle: { x: -70, z: -115, r: 13 },
  /** The Carvalho Velho, home of Brânia. */
  lair: { x: 125, z: -135, r: 18 },
  /** The Ninho das Tecelãs. */
  nest: { x: -160, z: -40, r: 12 },
  /** The Poço Negro. */
  pond: { x: 140, z: 40, r: 16 },
  /** The Freixal Antigo. */
  grove: { x: -10, z: -175, r: 22 },
};

const stretches = {
  /** Rust-red leaves of years, then moss as deep as a bed. */
  leaves: { x: 20, z: 72, r: 20, ground: { tint: [0.7, 0.45, 0.27], dirt: 0.6 } },
  moss: { x: -42, z: -46, r: 22, ground: { tint: [0.42, 0.5, 0.32], grass: 1.5 } },
  gold: { x: -10, z: -168, r: 24, ground: { tint: [0.86, 0.7, 0.32], grass: 0.6 } },
} satisfies { [name: string]: Stretch };

const TIER = "2–3";

export const brenhas = {
  places,
  frame: {
    key: "brenhas",
    name: "Brenhas Escuras",
    cx: -4000,
    cz: 0,
    half: 230,
    tier: 3,
    post: places.post,
    red: false,
    banner: `Brenhas Escuras — T${TIER} · mata fechada`,
    shrine: "ao santuário da Vila do Musgo",
  },
  tier: TIER,
  sub: `Tier ${TIER} · ${ORDERLY}`,
  seed: 46304,
  kits: { forest: SWAMP_PROPS, village: SWAMP_POST },
  gates: [{ to: "coast", x: 20, z: 205 }],
  map: {
    short: "Brenhas",
    entry: {
      x: 0.22,
      y: -0.05,
      tier: TIER,
      liga: ["coast"],
      recursos:
        "Carvalho (T2) e freixo (T3), mais no Freixal Antigo; ervas azul e vermelha nas clareiras; caça (cervos, lobos, ursos) e o Poço Negro (peixe até T3). Forja, mercado e Mestre de viagem na Vila do Musgo.",
      perigos:
        "Lobos das Brenhas, ursos-negros, tecelãs no ninho, bandidos no acampamento e druidas sombrios no Círculo; Brânia, a Druida Velha, no Carvalho Velho. Ordeira: morrer só desgasta o equipamento.",
    },
    drawings: ["pine", "pine", "pine"],
  },
  light: {
    tint: [0.9, 1, 0.9],
    lift: 0.42,
    mood: { sun: 0.55, hemi: 0.72, env: 0.7, fogNear: 0.85 },
    cave: null,
    near: [
      [places.circle, 10, { hemi: 1.1, tint: [0.94, 1.08, 0.9] }],
      [places.nest, 12, { sun: 0.6, hemi: 0.8, tint: [0.96, 0.98, 1.04] }],
      [places.pond, 12, { sun: 0.7, fogFar: 0.8, tint: [0.92, 1, 1.04] }],
      [places.grove, 20, { sun: 1.9, hemi: 1.35, env: 1.3, tint: [1.08, 1.03, 0.9] }],
      [places.post, 14, { hemi: 1.15, tint: [1.07, 1.01, 0.92] }],
    ],
    shade: null,
    dust: false,
  },
  stretches,
  sounds: { wind: 0.3, windRate: 1.05, birds: 0.35, owl: 1, insects: 0.8, crows: 0.4 },
  soundsNear: [
    [stretches.leaves, 16, { wind: 0.75, windRate: 1.25, birds: 0.1, crows: 0.8 }],
    [stretches.moss, 18, { wind: 0.08, drip: 0.7, birds: 0.1, crows: 0, daybugs: 0.5 }],
    [places.circle, 12, { wind: 0.5, windRate: 0.8, birds: 0, crows: 0, rumble: 0.5 }],
    // Not a sound where the weavers listen.
    [places.nest, 14, { wind: 0.1, birds: 0, crows: 0, insects: 0.1, owl: 0 }],
    [places.pond, 16, { water: 0.4, frogs: 0.8, birds: 0, crows: 0, drip: 0.5 }],
    [stretches.gold, 20, { birds: 1.4, crows: 0, wind: 0.5, daybugs: 0.4 }],
  ],
  music: {
    root: 47,
    mode: "aeolian",
    bpm: 54,
    prog: [0, 6, 5, 3, 0, 6, 4, 4],
    lead: "flute",
    dens: 0.13,
    pad: "choir",
    drone: true,
    bright: 700,
  },
  chest: {
    field: "bauBrenhas",
    label: "Baú dos bandidos",
    phrase: "os bandidos ainda não trouxeram nada novo",
    gold: [60, 130],
    rows: [
      ["bandagem", 2, 4],
      ["pocao_vida", 1, 1, 0.35],
      ["mapa_2", 1, 1, 0.2],
      ["mapa_3", 1, 1, 0.08],
    ],
  },
  caravan: {
    name: "Vila do Musgo",
    hop: -2,
    via: null,
    master: {
      name: "Mateira Ondina",
      x: 36,
      z: 126,
      rot: -Math.PI / 2,
      look: { sex: "female", cloth: 0x2a3422, hair: 0x6a4a2a, mantle: 0x3a4a2c, cape: 0x1e2618 },
    },
  },
  fish: null,
  grows: ["herb_blue:", "herb_red:", "tree:carvalho", "tree:freixo"],
} satisfies Land;
