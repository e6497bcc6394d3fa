import { along, CRYPT_KIT, ICE_PROPS, portal, RED } from "./shared";
import type { Land, Stretch } from "./types";

const places = {
  /** The west gate stands 4 m east of it. */
  gate: { x: -196, z: 0 },
  /** The Atalaia Calada, the region's only safe place. */
  post: { x: -140, z: 24, r: 20 },
  /** Bend of the trail. */
  bend: { x: -40, z: -6 },
  /** Entrance of the Sepulcro de Geada. */
  sep: { x: 150, z: -112 },
  /** The dead hunters' camp with its chest. */
  camp: { x: -40, z: 140, r: 12 },
  /** The Capela Soterrada. */
  chapel: { x: 70, z: 100, r: 16 },
  /** Throne of the Arauto da Geada. */
  throne: { x: 150, z: 30, r: 16 },
  /** The Fenda de Valorita. */
  vein: { x: -80, z: -140, r: 12 },
  /** The Lago Morto. */
  lake: { x: 10, z: -78, r: 24 },
  /** The Bosque Morto. */
  wood: { x: 140, z: 150, r: 30 },
  /** Grazing ground of the frost oxen. */
  herd: { x: -110, z: -70, r: 24 },
};

const stretches = {
  /** Where the trail crosses the back of the land, nothing stops the storm. */
  ridge: { x: 62, z: -62, r: 20 },
} satisfies { [name: string]: Stretch };

const TIER = "5";

export const ermo = {
  places,
  frame: {
    key: "ermo",
    name: "Ermo Calado",
    cx: 6500,
    cz: 0,
    half: 220,
    tier: 5,
    post: places.post,
    red: true,
    banner: "Ermo Calado — área vermelha!",
    shrine: "ao santuário da Atalaia Calada",
  },
  tier: TIER,
  sub: `Tier ${TIER} · ${RED}`,
  seed: 58528,
  kits: { ice: ICE_PROPS, crypt: CRYPT_KIT },
  gates: [{ to: "ice", x: -192, z: 0 }, { to: "sepulcro", x: 149, z: -111 }, portal(-146, 27)],
  map: {
    short: "Ermo",
    entry: {
      x: 5.4,
      y: 1.42,
      liga: ["ice", "sepulcro"],
      recursos:
        "Valorita (T5) nos cristais de gelo, com veios ricos na Fenda de Valorita; verita, flor de gelo e a caça T5 (bois-das-geadas: couro dracônico). Peixe T5 no Lago Morto. Forja, mercado e Mestre de viagem na Atalaia Calada (a caravana só leva até o posto).",
      perigos:
        "Carniçais e esqueletos da geada, liches na Capela Soterrada, bruxas da nevasca no Bosque Morto, trolls de gelo, lobos das neves e o Arauto da Geada no trono dele. Área vermelha: quem morre deixa o que carrega.",
    },
    drawings: ["pillar", "wind", "pillar"],
  },
  light: {
    tint: null,
    lift: null,
    mood: {
      ...{ sun: 0.72, hemi: 0.78, env: 0.8, fogNear: 0.6, fogFar: 0.66, tint: [0.94, 0.98, 1.06] },
      skyHue: [0.58, 0.1, 0.5],
      hemiToward: [0x8a9ab4, 0.5],
    },
    cave: null,
    near: [
      [places.throne, 14, { sun: 0.75, tint: [0.95, 0.97, 1.02] }],
      [places.post, 14, { hemi: 1.12, tint: [1.08, 1.01, 0.92] }],
      [places.sep, 14, { sun: 0.7, tint: [0.88, 0.97, 1.14] }],
      along(stretches.ridge, { sun: 0.68, hemi: 0.92, fogNear: 0.85, tint: [0.97, 0.98, 1.02] }),
    ],
    shade: 0.76,
    dust: false,
  },
  stretches,
  sounds: { wind: 1, windRate: 1.25, insects: 0, crows: 0.3 },
  soundsNear: [
    [stretches.ridge, 18, { wind: 1.35, windRate: 1.5 }],
    [places.sep, 14, { wind: 0.45, crows: 0, drip: 0.4, rumble: 1, rev: 0.3 }],
    [places.lake, 20, { wind: 0.7, windRate: 1.05, crows: 0, drip: 0.4, rumble: 0.8 }],
    [places.wood, 26, { wind: 0.6, windRate: 0.9, crows: 1.6 }],
    [places.throne, 16, { wind: 0.5, windRate: 1.6, crows: 0, rumble: 1 }],
  ],
  music: {
    root: 42,
    mode: "phrygian",
    bpm: 48,
    prog: [0, 1, 6, 0, 5, 1, 4, 0],
    lead: "bell",
    dens: 0.1,
    pad: "choir",
    drone: true,
    bright: 900,
  },
  chest: {
    field: "bauErmo",
    label: "Baú dos caçadores",
    phrase: "o vento ainda não trouxe nada de volta",
    gold: [180, 350],
    rows: [
      ["flecha", 10, 30],
      ["couro_draconico", 1, 2, 0.4],
      ["pocao_vida_maior", 1, 1, 0.3],
      ["mapa_5", 1, 1, 0.12],
    ],
  },
  caravan: {
    name: "Atalaia Calada",
    hop: 4,
    via: null,
    master: {
      name: "Vigia Solveig",
      x: -137,
      z: 20,
      rot: 0.75 * Math.PI,
      look: { sex: "female", cloth: 0x2e3238, hair: 0xb8b0a4, mantle: 0x5a5e66, cape: 0x1c2026 },
    },
  },
  fish: 5,
  grows: ["herb_ice:", "rock:valorita", "rock:verita"],
} satisfies Land;
