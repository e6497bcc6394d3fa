import { type Table, tableOf } from "../../base/table";

/** Files, meshes, bones and clips of loaded bodies: the game looks them up by these names, and the workshop makes them. */

export const CHAR_BASE = "assets/chars/";
export const ARMOR_BASE = "assets/armors/";
export const MONSTER_BASE = "assets/monsters/";
export const ANIMAL_BASE = "assets/animals/";

export type SexLetter = "m" | "f";

/** Bodies, clothes and hair of everybody but today's heroes. */
export const CHAR_PARTS: readonly string[] = [
  ...["base_male", "base_female"],
  ...["outfit_male_peasant", "outfit_male_ranger", "outfit_female_peasant", "outfit_female_ranger"],
  ...["hair_simpleparted_claro", "hair_long_claro", "hair_buzzed_claro", "hair_buns_claro", "hair_buzzedfemale_claro"],
  ...["hair_beard_claro", "hair_goatee_claro", "eyebrows_regular_claro", "eyebrows_female_claro"],
];

/** The heroes' bodies and their hair. */
export const HERO_PARTS: readonly string[] = ["base_male_mpfb", "base_female_mpfb", "cabelos_m_mpfb", "cabelos_f_mpfb"];

export const ARMOR_PARTS: readonly string[] = [
  ...["placas_m", "placas_f", "elmo_nasal_m", "elmo_nasal_f"],
  ...["cota_malha_m", "cota_malha_f", "gibao_couro_m", "gibao_couro_f"],
];

/** Whole suits for the heroes' bodies, by look. */
export const armorSetsFor = (sex: SexLetter) =>
  ({
    leather: `conj_ironclad_${sex}_mpfb`,
    chain: `conj_malha_${sex}_mpfb_novo`,
    metal: `conj_fullplate_${sex}_mpfb`,
  }) as const;

export const MANTO_ARQ = (sex: SexLetter): string => `manto_${sex}`;

/** What a hero's body alone can wear. */
export const HERO_ARMOR: readonly string[] = [
  ...Object.values(armorSetsFor("m")),
  ...Object.values(armorSetsFor("f")),
  ...[MANTO_ARQ("m"), MANTO_ARQ("f")],
];

/** The clips of people. Nothing is loaded without the first file; a later one replaces clips of the same name. */
export const CLIP_FILES = ["anims", "anims_ride", "anims_escudo", "anims_velmorath", "anims_trabalho"] as const;

/** The ground speed for which each gait is made, in m/s, on a body of its natural size. */
export const GAIT_PACE = {
  ...{ Stroll_Loop: 1.05, Walk_Loop: 2.1, Jog_Fwd_Loop: 5, Sprint_Loop: 7.2, Zombie_Walk_Fwd_Loop: 1.6 },
} as const;
/** How long two steps of it take at that speed, in seconds. */
export const GAIT_SECONDS = { Stroll_Loop: 1, Walk_Loop: 0.72, Jog_Fwd_Loop: 0.56, Sprint_Loop: 0.5 } as const;

/** Bodies that keep their own bone lengths: clips only turn their bones. */
export const OWN_PROPORTIONS: ReadonlySet<string> = new Set(["base_male_mpfb", "base_female_mpfb"]);

export interface MonsterRigDef {
  file: string;
  scale: number;
  /** Shambles, and strikes with its hands. */
  zombie?: boolean;
  /** How fast its walk plays. */
  walk?: number;
  /** How much larger than life its head is. */
  head?: number;
  /** How much taller than people it is meant to be before `scale`: all files are made on people's joints. */
  tall?: number;
  /** How much broader than people it stands: so wide is the dark patch that grounds it. */
  bulk?: number;
}

export const MONSTER_RIGS: Table<MonsterRigDef> = tableOf<MonsterRigDef>()({
  skeleton: { file: "esqueleto", scale: 1, head: 1.28 },
  orc: { file: "orc", scale: 1.05 },
  goblin: { file: "goblin", scale: 0.68, head: 1.7 },
  zombie: { file: "zumbi", scale: 1, zombie: true },
  lich: { file: "lich", scale: 1 },
  troll: { file: "troll", scale: 0.97, bulk: 1.9 },
  boss: { file: "chefe", scale: 0.8, tall: 1.38, head: 1.15 },
  carnical: { file: "carnical", scale: 1, zombie: true, walk: 1.5 },
  sentinela: { file: "sentinela", scale: 1 },
  velmorath: { file: "velmorath", scale: 1 },
  golem_basalto: { file: "golem_basalto", scale: 0.78, tall: 1.24, walk: 0.7, bulk: 2.2 },
  bruxa: { file: "bruxa", scale: 1 },
  ieti: { file: "ieti", scale: 1.6, walk: 0.8, bulk: 1.9 },
  elemental_gelo: { file: "elemental_gelo", scale: 1.3, walk: 0.75, bulk: 2.2 },
});

/** A file of `ANIMAL_BASE`, and how the loaded animal is adjusted. */
export interface AnimalRigDef {
  file: string;
  /** Extra scale. */
  k?: number;
  /** Bone and height offset of the saddle, when the file has no bone of that name. */
  seat?: readonly [bone: string, up: number];
  /** Metres by which the rider sits further back. */
  seatBack?: number;
  look?: { env?: number; color?: number; rough?: number; glow?: number; glowK?: number };
}

export const ANIMAL_RIGS: Table<AnimalRigDef> = tableOf<AnimalRigDef>()({
  horse: { file: "cavalo" },
  nightmare: { file: "pesadelo" },
  warhorse: { file: "cavalo_guerra" },
  buffalo: { file: "bufalo", seatBack: 0.5 },
  deer: { file: "cervo" },
  llama: { file: "lhama", seat: ["spine", 0.14] },
  bear: { file: "urso" },
  boar: { file: "javali" },
  wolf: { file: "lobo" },
  panther: { file: "pantera" },
  rabbit: { file: "coelho" },
  dragon: { file: "dragao", k: 0.75 },
  lobo_cinzas: { file: "lobo_cinzas" },
  draco_cinza: { file: "draco_cinza", k: 1.18 },
  jacare: { file: "jacare" },
  sapo: { file: "sapo", k: 1.35 },
  serpente: { file: "serpente" },
  spider: { file: "aranha" },
  crab: { file: "caranguejo" },
  ema: { file: "ema" },
  galinha: { file: "galinha" },
  ovelha: { file: "ovelha" },
  vaca: { file: "vaca" },
  griffin: { file: "grifo", look: { env: 2.8, color: 1.15, rough: 0.78, glow: 0xffc86a, glowK: 0.22 } },
});

type Tint = readonly [red: number, green: number, blue: number];

/** The coats of an animal: its picture is multiplied by one of them. The first leaves it as it is. */
export const ANIMAL_COATS: Table<readonly Tint[]> = tableOf<readonly Tint[]>()({
  horse: [
    [1, 1, 1],
    [0.42, 0.5, 0.72],
    [1.9, 3.3, 5.6],
    [1.25, 0.95, 0.7],
  ],
  warhorse: [
    [1, 1, 1],
    [0.42, 0.5, 0.72],
    [1.9, 3.3, 5.6],
    [1.25, 0.95, 0.7],
  ],
  // Yellow as poison: on mud it would be one more mossy stone.
  sapo: [[1.1, 1.2, 0.42]],
  // Its head is as dark as the swamp's water.
  nightmare: [[2.2, 1.9, 2.4]],
  wolf: [
    [1, 1, 1],
    [0.66, 0.64, 0.64],
  ],
  llama: [
    [1, 1, 1],
    [0.52, 0.38, 0.28],
  ],
  vaca: [
    [1, 1, 1],
    [0.92, 0.95, 1.05],
  ],
});

/** Where the bones of a body made in code lie in a loaded one. */
export const RIG_BONE_MAP: Table<string> = tableOf<string>()({
  hips: "pelvis",
  spine: "spine_01",
  chest: "spine_03",
  neck: "neck_01",
  head: "Head",
  shL: "upperarm_l",
  elL: "lowerarm_l",
  haL: "hand_l",
  shR: "upperarm_r",
  elR: "lowerarm_r",
  haR: "hand_r",
  legL: "thigh_l",
  knL: "calf_l",
  ftL: "foot_l",
  legR: "thigh_r",
  knR: "calf_r",
  ftR: "foot_r",
});

type Turn = number | readonly [x: number, y: number, z: number];

/** Degrees about a bone's own axes (a single number: x). */
export interface Posture {
  readonly [bone: string]: Turn;
}

/** How a clip is straightened for a body that stands upright. */
export interface HeroPosture {
  /** The whole clip is that one, but for the bones of `proprio`. */
  base?: string;
  proprio?: RegExp;
  /** The legs are taken from that clip. */
  pernas?: string;
  giros?: Posture;
}

export const POSTURA: Table<Posture> = tableOf<Posture>()({
  Sword_Idle: { spine_02: -6, spine_03: -12, neck_01: -3 },
  Idle_Shield_Loop: { spine_02: -6, spine_03: -12, neck_01: -3 },
});

/** How a monster carries itself while it stands and goes. */
export interface Bearing {
  /** How high its hips ride, as a share of people's. */
  hips: number;
  giros: Posture;
}

/** By the body's file. Whoever is not in the list stands as people do. */
export const BEARING: Table<Bearing> = tableOf<Bearing>()({
  // Goblins sneak: bent forward, on bent knees, and their eyes are on you.
  goblin: {
    hips: 0.95,
    giros: {
      ...{ pelvis: 8, spine_01: 9, spine_02: 11, spine_03: 7, neck_01: -12, Head: -16 },
      ...{ upperarm_l: [0, 0, 22], upperarm_r: [0, 0, -22] },
      ...{ thigh_l: -18, thigh_r: -18, calf_l: 20, calf_r: 20, foot_l: -10, foot_r: -10 },
    },
  },
});

/** Straightens the back that the clips round. */
const UPRIGHT: Posture = { spine_02: -4, spine_03: -16, neck_01: 3, Head: 4 };
const RIGHT_ARM = /^((clavicle|upperarm|lowerarm|hand)_r|.*_0\d_r|.*_04_leaf_r)$/;

export const POSTURA_HEROI = {
  /** For every clip. */
  _todos: { clavicle_l: 6, clavicle_r: 6 } as Posture,
  clipes: tableOf<HeroPosture>()({
    Idle_Loop: { giros: UPRIGHT },
    Walk_Loop: { giros: UPRIGHT },
    Stroll_Loop: { giros: UPRIGHT },
    Sword_Idle: { base: "Idle_Loop", proprio: RIGHT_ARM, giros: UPRIGHT },
    Idle_Shield_Loop: { pernas: "Idle_Loop", giros: { spine_02: -22, spine_03: -10, neck_01: 6, Head: 7 } },
    Jog_Fwd_Loop: { giros: { spine_03: -10, Head: 4 } },
    Sprint_Loop: { giros: { spine_03: -6, Head: 3 } },
  }),
};

const SIDES = ["l", "r"] as const;
const of = (...bones: string[]): string[] => SIDES.flatMap((side) => bones.map((bone) => `${bone}_${side}`));

export const LEG_BONES: ReadonlySet<string> = new Set(["pelvis", ...of("thigh", "calf", "foot", "ball", "ball_leaf")]);

export const FINGERS = ["index", "middle", "ring", "pinky"] as const;
