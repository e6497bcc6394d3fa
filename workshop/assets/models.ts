import type { Fineness } from "./pack";

export interface Share {
  /** Sub-folder of the dump, where the script makes several. */
  dump?: string;
  /** Top-level pieces. */
  pieces?: readonly string[];
  /** Another file brings the pictures: this one has none. */
  bare?: true;
}

/** The model files that the workshop makes, by the name one asks for. */
export interface ModelJob {
  /** The file of `blender/` that shapes it. */
  script: string;
  /** It does without Blender: Python with numpy is enough. */
  plain?: true;
  /** Files under `assets/`, and what of the script's work each holds: everything unless told. */
  files: Readonly<Record<string, Share>>;
  /** How finely the full file keeps its pictures, where it is more than usual. */
  fineness?: Fineness;
}

/** Scenery kits: one script and one file each, of the same name. */
const kits = (folder: string, ...names: string[]): Record<string, ModelJob> =>
  Object.fromEntries(names.map((name) => [name, { script: `kits/${name}`, files: { [`${folder}/${name}`]: {} } }]));

/** The post's timber is all that one sees of Varga, and thatch and courses of stone are all fine lines. */
const FINE: Fineness = { colour: 88, relief: 88, surface: 65 };
/** Snow shows every step of a colour and of a slope. */
const SNOW: Fineness = { colour: 92, relief: 92, surface: 70 };

const finely = (fineness: Fineness, jobs: Record<string, ModelJob>): Record<string, ModelJob> =>
  Object.fromEntries(Object.entries(jobs).map(([name, job]) => [name, { ...job, fineness }]));

/** Weapons from files: see arms.py. Bows are missing, for only those made in code can be drawn. */
export const ARMS: readonly string[] = [
  ...["models/antique_katana_01", "models/antique_estoc", "models/wooden_handle_saber", "models/hatchet"],
  ...["models/wooden_axe_02", "models/kite_shield", "weapons/maca_gotica", "weapons/marreta"],
  ...["weapons/martelo_guerra", "weapons/porrete", "weapons/adaga", "weapons/alabarda", "weapons/besta"],
  ...["weapons/besta_pesada", "weapons/cajado_arcano", "weapons/cajado", "weapons/forcado", "weapons/kryss"],
  ...["weapons/lanca", "weapons/martelo", "weapons/picareta", "weapons/vara_pesca", "weapons/escudo_madeira"],
  ...["weapons/montante", "weapons/bastao", "weapons/machado_duplo", "weapons/cajado_pastor"],
  ...["weapons/machado_grul", "weapons/espada_larga", "weapons/cajado_bruxa"],
];

export const MODEL_JOBS: Readonly<Record<string, ModelJob>> = {
  rocks: {
    script: "props/rocks",
    files: {
      "models/rock_moss_set_01": { pieces: ["rocha_alta", "rocha_media"] },
      "models/rock_moss_set_02": { pieces: ["rocha_larga"], bare: true },
    },
  },
  town_goods: {
    script: "props/town_goods",
    files: {
      "models/wine_barrel_01": { dump: "wine_barrel" },
      "models/wooden_crate_01": { dump: "wooden_crate" },
      "models/tree_stump_01": { dump: "tree_stump" },
    },
  },
  knuckles: {
    script: "weapons/knuckles",
    files: {
      "weapons/soqueira": { dump: "soqueira" },
      "weapons/soqueira_couro": { dump: "soqueira_couro" },
      "weapons/manopla_cravejada": { dump: "manopla_cravejada" },
    },
  },
  arms: {
    ...{ script: "weapons/arms", plain: true, fineness: { colour: 78, relief: 68, surface: 50 } },
    files: Object.fromEntries(ARMS.map((file) => [file, { dump: file.slice(file.indexOf("/") + 1) }])),
  },
  ...kits("cinzaterra", "cinzaterra_props"),
  ...finely(FINE, kits("cinzaterra", "cinzaterra_posto")),
  ...kits("pantano", "pantano_props"),
  ...finely(FINE, kits("pantano", "pantano_posto")),
  ...finely(SNOW, kits("picos", "picos_props", "picos_posto")),
  ...kits("dungeon", "criptas_kit"),
};

/** A person's body or clothes: shaped by a script of `blender/bodies/`, hung on the skeleton of people. */
export interface BodyJob {
  script: string;
  sex: "m" | "f";
  /** On the clips' own skeleton, with its rounded back: everybody but the heroes. */
  rounded?: true;
  /** Under `assets/`. */
  file: string;
  /** How many triangles are left of each of its forms. */
  triangles: Readonly<Record<string, number>>;
  /**
   * For whoever is seen from near: most triangles of the skin go to the face. As fewer of them lie under clothes, where the
   * game cuts them away, it has this share of them.
   */
  portrait?: number;
  /** The share that is left of clothes there, which save where a cape hides them. */
  caped?: number;
  /** How much larger hands count there. */
  hands?: number;
  /** Pictures beside the file that say where hair and dye go, and what the script calls them. */
  masks?: Readonly<Record<string, string>>;
  /** Pictures that are loaded by themselves, with light copies. */
  pictures?: Readonly<Record<string, string>>;
  /** What the file holds, and how large it may be. */
  meshes: readonly string[];
  /** How finely the full file keeps its pictures, where it is less than usual. */
  fineness?: Fineness;
  limits: { triangles: number; kilobytes: number };
}

const styles = (...names: string[]): string[] => [...names.map((name) => `Cabelo_${name}`), "Sobrancelha"];

/** Hair is made lock by lock: see hair.py. */
const HAIR = { script: "hair", triangles: {}, limits: { triangles: 15_000, kilobytes: 900 } };

const HERO_FORM = {
  script: "hero",
  triangles: { skin: 5000, tunic: 3600, trousers: 1700, "strap-high": 160, "strap-low": 420 },
  caped: 0.95,
  meshes: ["MpfbBody", "Extra_olhos", "Roupa_camisa", "Roupa_camisa_barra", "Roupa_calca", "Roupa_calca_cano"],
  limits: { triangles: 11_000, kilobytes: 750 },
};

const TIERS = [1, 2, 3, 4, 5];

/** Capes are cut for four kinds of clothes, and have a clasp for each tier; the best are furred: see cape.py. */
const CAPE = {
  script: "cape",
  triangles: { ruff: 480 },
  meshes: [
    ...["Manto_roupa", "Manto_ironclad", "Manto_malha", "Manto_fullplate"],
    ...TIERS.map((tier) => `Fecho_t${tier}`),
    ...TIERS.slice(2).map((tier) => `Fecho_t${tier}_pele`),
  ],
  limits: { triangles: 10_000, kilobytes: 300 },
};

/** Rings and rivets are much relief, and hide its faults. */
const ROUGH: Fineness = { colour: 78, relief: 60, surface: 55 };

const SLOTS = ["helm", "chest", "hands", "legs", "feet"];

type Form = Omit<BodyJob, "sex" | "file">;

/** Armour of both sexes: see armour.py. */
const armour = (file: (sex: "m" | "f") => string, job: Form): Record<string, BodyJob> =>
  Object.fromEntries(
    (["m", "f"] as const).map((sex) => [file(sex), { fineness: ROUGH, ...job, sex, file: `armors/${file(sex)}` }]),
  );

/** For whoever is no hero. */
const plainArmour = (name: string, triangles: BodyJob["triangles"], ...meshes: string[]): Record<string, BodyJob> => {
  const most = Object.values(triangles).reduce((sum, count) => sum + count);
  const limits = { triangles: most * 1.05, kilobytes: 250 };
  return armour((sex) => `${name}_${sex}`, { script: name, rounded: true, triangles, meshes, limits });
};

/** Townspeople's hair has no picture: see plain_hair.py. */
const plainHair = (sex: "m" | "f", ...names: string[]): Record<string, BodyJob> =>
  Object.fromEntries(
    names.map((name): [string, BodyJob] => [
      `${name}_claro`,
      {
        ...{ script: "plain_hair", sex, rounded: true, triangles: {}, meshes: [name] },
        ...{ file: `chars/${name}_claro`, limits: { triangles: 1200, kilobytes: 40 } },
      },
    ]),
  );

const SEXES = { m: "male", f: "female" } as const;

/** For both sexes, under the names that the game asks for. */
const folk = (name: (sex: string) => string, job: Form): Record<string, BodyJob> =>
  Object.fromEntries(
    (["m", "f"] as const).map((sex) => [
      name(SEXES[sex]),
      {
        ...{ ...job, sex, rounded: true, file: `chars/${name(SEXES[sex])}` },
        meshes: job.meshes.map((mesh) => mesh.replace("Male", sex === "m" ? "Male" : "Female")),
      },
    ]),
  );

/** What monsters are made of, and how many triangles each part keeps: see monsters.py. */
const MONSTERS = {
  zumbi: { flesh: 3000, rags: 800, trousers: 600 },
  carnical: { flesh: 3900, rags: 400, marca_rei_carnical: 260, "marca_rei_carnical.cowl": 260 },
  goblin: {
    ...{ flesh: 2000, rags: 950, belt: 160, caps: 220, trousers: 500, boots: 450 },
    ...{ marca_grakk: 500, "marca_grakk.horns": 160, "marca_grakk.cowl": 260, marca_goblin_batedor: 400 },
  },
  orc: {
    ...{ flesh: 2050, rags: 750, belt: 160, caps: 500, bracers: 200, trousers: 400, boots: 400, hair: 200, tusks: 80 },
    ...{ marca_gorvak: 500, "marca_gorvak.horns": 160, "marca_gorvak.cowl": 260 },
  },
  chefe: {
    flesh: 1700,
    plate: 900,
    caps: 560,
    bracers: 160,
    greaves: 480,
    boots: 300,
    helm: 360,
    horns: 240,
    tusks: 80,
  },
  bruxa: { flesh: 1700, robe: 900, gown: 700, hood: 600, belt: 120 },
  esqueleto: { bones: 4250, rags: 260, helm: 320 },
  sentinela: { bones: 1300, plate: 1300, caps: 500, gloves: 500, greaves: 600, boots: 300, helm: 400 },
  lich: {
    ...{ bones: 1900, robe: 900, gown: 700, hood: 600, cowl: 260, belt: 120 },
    ...{ marca_arauto_geada: 220, "marca_arauto_geada.cowl": 300 },
  },
  velmorath: { bones: 1900, robe: 800, gown: 600, crown: 260, caps: 500, cowl: 260, cloak: 400, belt: 120 },
} as const;

/** Meshes that one creature alone shows. */
const marksIn = (parts: object): string[] =>
  Object.keys(parts)
    .filter((part) => part.startsWith("marca_"))
    .map((part) => part.split(".")[0]!);

/** The same for those that are no people: see giants.py. */
const GIANTS = {
  troll: { hide: 2820, head: 1280, horn: 380, kilt: 480 },
  ieti: { fur: 3740, head: 860, horn: 380 },
  golem_basalto: {
    ...{ core: 500, head: 420, chest: 460, nape: 100, back: 400, belly: 180, hips: 260, shoulder: 620, upper: 180 },
    ...{ fore: 400, fist: 440, thigh: 340, shin: 360, foot: 320 },
    ...{ marca_golem_anciao: 240, "marca_golem_anciao.arm": 80, "marca_golem_anciao.head": 60 },
  },
  elemental_gelo: {
    ...{ core: 360, head: 420, chest: 420, back: 540, belly: 160, loins: 140, hips: 360, upper: 320, fore: 360 },
    ...{ fist: 640, thigh: 240, shin: 380, foot: 400 },
  },
} as const;

const monsters = Object.fromEntries(
  Object.entries({ ...MONSTERS, ...GIANTS }).map(([name, triangles]): [string, BodyJob] => [
    name,
    {
      ...{
        script: name in GIANTS ? "giants" : "monsters",
        sex: "m",
        rounded: true,
        file: `monsters/${name}`,
        triangles,
      },
      meshes: [`${name}_Retopology`, ...new Set(marksIn(triangles))],
      ...{ fineness: { colour: 74, relief: 50, surface: 45 } },
      limits: { triangles: 6600, kilobytes: 300 },
    },
  ]),
);

export const BODY_JOBS: Readonly<Record<string, BodyJob>> = {
  base_male_mpfb: {
    ...HERO_FORM,
    ...{ sex: "m", portrait: 0.505 },
    file: "chars/base_male_mpfb",
    masks: { "chars/pelos_m_mpfb": "hair-mask", "chars/roupa_tinge_mpfb": "cloth-dye" },
  },
  base_female_mpfb: {
    ...HERO_FORM,
    ...{ sex: "f", portrait: 0.58 },
    file: "chars/base_female_mpfb",
    masks: { "chars/pelos_f_mpfb": "hair-mask", "chars/roupa_tinge_f_mpfb": "cloth-dye" },
  },
  cabelos_m_mpfb: {
    ...HAIR,
    sex: "m",
    file: "chars/cabelos_m_mpfb",
    meshes: [
      ...styles("short", "lateral", "medio", "rente", "rabo", "long", "tranca", "afro"),
      ...["Barba_full", "Barba_goatee"],
    ],
  },
  cabelos_f_mpfb: {
    ...HAIR,
    sex: "f",
    file: "chars/cabelos_f_mpfb",
    meshes: styles("long", "rabo", "tranca", "chanel", "reto", "short", "rente", "afro"),
  },
  ...plainHair("m", "hair_simpleparted", "hair_buzzed", "hair_beard", "hair_goatee", "eyebrows_regular"),
  ...plainHair("f", "hair_long", "hair_buns", "hair_buzzedfemale", "eyebrows_female"),
  ...folk((sex) => `base_${sex}`, {
    script: "townsman",
    ...{ portrait: 0.465, hands: 1.5 },
    triangles: { skin: 1850 },
    meshes: ["Body_Retopology", "Regular_Maos", "Regular_Pescoco"],
    limits: { triangles: 3000, kilobytes: 130 },
  }),
  ...folk((sex) => `outfit_${sex}_peasant`, {
    script: "folk_peasant",
    triangles: { trunk: 620, belt: 120, arms: 290, legs: 290, feet: 180, cowl: 260, cloak: 170 },
    meshes: [
      ...["Body", "Body_Belt", "Arms", "Legs", "Feet"].map((part) => `Male_Peasant_${part}`),
      ...["Gola", "Capa"],
    ],
    limits: { triangles: 2300, kilobytes: 260 },
  }),
  ...folk((sex) => `outfit_${sex}_ranger`, {
    script: "folk_ranger",
    triangles: {
      trunk: 560,
      belt: 110,
      arms: 280,
      bracer: 120,
      legs: 380,
      feet: 240,
      pauldron: 120,
      hood: 320,
      cowl: 260,
      cloak: 170,
    },
    meshes: [
      ...["Body", "Body_Belt", "Arms_1", "Arms_Bracer", "Legs", "Feet", "Acc_Pauldron", "Head_Hood"].map(
        (part) => `Male_Ranger_${part}`,
      ),
      ...["Gola", "Capa"],
    ],
    limits: { triangles: 3600, kilobytes: 300 },
  }),
  ...monsters,
  manto_m: {
    ...CAPE,
    sex: "m",
    file: "armors/manto_m",
    pictures: Object.fromEntries(
      [0, ...TIERS]
        .flatMap((tier) => ["cor", "nrm"].map((kind) => `manto_t${tier}_${kind}`))
        .map((picture) => [`armors/manto/${picture}`, picture]),
    ),
  },
  manto_f: { ...CAPE, sex: "f", file: "armors/manto_f" },
  ...armour((sex) => `conj_fullplate_${sex}_mpfb`, {
    script: "plate",
    triangles: { cuirass: 2300, pauldron: 800, gauntlet: 1100, greaves: 1300, sabatons: 700, helm: 1100 },
    meshes: SLOTS.map((slot) => `armor_${slot}`),
    limits: { triangles: 7500, kilobytes: 600 },
  }),
  ...armour((sex) => `conj_malha_${sex}_mpfb_novo`, {
    script: "mail",
    fineness: { colour: 72, relief: 48, surface: 50 },
    triangles: { hauberk: 2200, spaulder: 500, chausses: 1300 },
    meshes: ["armor_chest", "armor_legs"],
    limits: { triangles: 4100, kilobytes: 500 },
  }),
  ...armour((sex) => `conj_ironclad_${sex}_mpfb`, {
    script: "leather",
    triangles: { jerkin: 2300, layers: 700, gloves: 1000, leggings: 1200, boots: 700, cap: 900 },
    meshes: SLOTS.map((slot) => `armor_${slot}`),
    limits: { triangles: 7000, kilobytes: 500 },
  }),
  ...plainArmour(
    "placas",
    { cuirass: 1330, pauldron: 370, gauntlet: 400, greaves: 700, sabatons: 350 },
    ...["placas_couraca", "placas_manoplas", "placas_pernas", "placas_pes"],
  ),
  ...plainArmour("elmo_nasal", { nasal: 600, horns: 160 }, "elmo_nasal", "Chifres"),
  ...plainArmour("cota_malha", { shirt: 1000, spaulder: 260 }, "cota_malha"),
  ...plainArmour("gibao_couro", { jerkin: 1000, layers: 340 }, "gibao_couro"),
};
