import { CRYPT_KIT, ICE_PROPS } from "./shared";
import type { Land } from "./types";

const TIER = "5";

export const sepulcro = {
  places: null,
  frame: {
    key: "sepulcro",
    name: "Sepulcro de Geada",
    cx: 7500,
    cz: 0,
    half: 60,
    tier: 5,
    post: null,
    red: true,
    banner: "Sepulcro de Geada — área vermelha!",
    shrine: "ao santuário da entrada do Sepulcro",
    masm: true,
    ground: "stone",
  },
  tier: TIER,
  sub: `Tier ${TIER} · masmorra vermelha: aqui você pode sofrer ataques e perder o que carrega`,
  seed: 24220,
  kits: { crypt: CRYPT_KIT, ice: ICE_PROPS },
  gates: [{ to: "ermo", x: -45, z: -43 }],
  map: {
    short: "Sepulcro",
    entry: {
      x: 5.95,
      y: 0.8,
      liga: ["ermo"],
      recursos:
        "O butim do Wyrm de Geada: Âmago de Valorita (20%), lingotes de valorita, couro dracônico, pergaminhos de 6º a 8º círculo e de poder; o baú do salão do fundo.",
      perigos:
        "Lobos das neves, elementais de gelo, ietis e trolls de gelo nos salões; o Wyrm de Geada, que sopra gelo em área. Área vermelha, para grupos de 2 a 4.",
    },
    drawings: null,
  },
  light: {
    tint: null,
    lift: null,
    mood: null,
    cave: {
      ...{ fog: 0x0e1824, near: 9, far: 46, ghostNear: 10, ghostFar: 40 },
      ...{
        sun: 0.35,
        sunColor: 0x9ab8e8,
        hemi: 1.5,
        hemiColor: 0x6a8cc0,
        sightHemi: 0.5,
        env: 0.2,
      },
      ...{ hero: 8, heroColor: 0xb4ccf0, low: 5.4, lowColor: 0x7088b0, tint: [0.86, 0.96, 1.16] },
    },
    near: [],
    shade: null,
    dust: false,
  },
  stretches: null,
  sounds: { wind: 0.35, windRate: 1.5, insects: 0, drip: 0.5, rumble: 0.6, rev: 0.45 },
  soundsNear: [],
  music: {
    root: 40,
    mode: "harmMinor",
    bpm: 46,
    prog: [0, 5, 1, 4, 0, 6, 5, 4],
    lead: "bell",
    dens: 0.09,
    pad: "glass",
    drone: true,
    bright: 750,
  },
  chest: null,
  caravan: null,
  fish: null,
  grows: [],
} satisfies Land;
