import { along, ICE_POST, ICE_PROPS, portal } from "./shared";
import type { Land, Stretch } from "./types";

const places = {
  /** The fort, the region's safe place. */
  post: { x: -125, z: 0, r: 20 },
  /** West gate, down to the swamp. */
  gate: { x: -160, z: 0 },
  /** The dragon's lair. */
  lair: { x: 85, z: -70, r: 34 },
  /** A raised platform with the gate to the Ermo Calado. */
  east: { x: 150, z: 30 },
};

const stretches = {
  /** Needles on the snow of the pine hollow. */
  pines: { x: -62, z: -20, r: 20, ground: { tint: [1, 1.12, 1.3], dirt: 0.45 } },
  /** Blue ice, swept bare by the wind. */
  scour: { x: 6, z: -32, r: 22, ground: { tint: [0.72, 1.02, 1.3], rock: 2.2 } },
  /** The last snow before the Ermo is grey already. */
  ashen: { x: 126, z: 24, r: 22, ground: { tint: [1, 1.03, 1.12], rock: 1.3 } },
} satisfies { [name: string]: Stretch };

const TIER = "5";

export const ice = {
  places,
  frame: {
    key: "ice",
    name: "Picos Gelados",
    cx: 3000,
    cz: 0,
    half: 180,
    tier: 5,
    shrine: "ao santuário do fortim dos Picos",
    post: places.post,
    red: true,
    banner: "Picos Gelados — área vermelha!",
  },
  tier: TIER,
  sub: `Tier ${TIER} · área vermelha`,
  seed: 7392,
  kits: { ice: ICE_PROPS, icePost: ICE_POST },
  gates: [{ to: "swamp", x: -164, z: 0 }, { to: "ermo", x: 146, z: 30 }, portal(-131, 3)],
  map: {
    short: "Picos",
    entry: {
      x: 4.35,
      y: 1.42,
      liga: ["swamp"],
      recursos: "Valorita e verita, flor de gelo, couro dracônico e peixe abissal (T5).",
      perigos:
        "Lobos das neves, ursos polares, ietis, trolls e elementais de gelo, grifos e o Dragão Branco. Área vermelha: quem morre deixa o que carrega.",
    },
    drawings: ["peak", "peak", "pine"],
  },
  light: {
    tint: null,
    lift: null,
    mood:
      // White ground throws back more light than any other.
      { sun: 0.86, hemi: 0.82, env: 0.85 },
    cave: null,
    near: [
      [places.lair, 20, { sun: 0.8, hemi: 0.92, tint: [0.93, 1, 1.07] }],
      along(stretches.pines, { sun: 0.66, tint: [0.92, 0.99, 1.08] }),
      along(stretches.scour, { sun: 1.14, env: 1.2, tint: [0.97, 1.02, 1.05] }),
      along(stretches.ashen, { sun: 0.74, fogNear: 0.8, fogFar: 0.8, tint: [0.97, 0.97, 0.99] }),
    ],
    shade: null,
    dust: false,
  },
  stretches,
  sounds: { wind: 1, windRate: 1.35, insects: 0 },
  soundsNear: [
    // Behind the pines the storm is a murmur.
    [stretches.pines, 20, { wind: 0.35, windRate: 1, birds: 0.3, owl: 0.8 }],
    [stretches.scour, 20, { wind: 1.35, windRate: 1.55, hawk: 1 }],
    [stretches.ashen, 20, { wind: 1, windRate: 1.15, crows: 0.9, rumble: 0.3 }],
  ],
  music: {
    root: 47,
    mode: "aeolian",
    bpm: 54,
    prog: [0, 5, 3, 6, 0, 5, 4, 4],
    lead: "bell",
    dens: 0.16,
    pad: "glass",
    drone: true,
    bright: 1500,
  },
  chest: null,
  caravan: {
    name: "Fortim do Gelo",
    hop: 3,
    via: null,
    master: {
      name: "Trilheiro Sigvald",
      x: -122,
      z: -4,
      rot: 0.75 * Math.PI,
      look: { cloth: 0x3a4250, hair: 0xd0c8b8, beard: true, mantle: 0xc8ccd0, cape: 0x2a3040 },
    },
  },
  fish: 5,
  grows: ["herb_ice:", "rock:valorita", "rock:verita", "tree:ebano", "tree:teixo"],
} satisfies Land;
