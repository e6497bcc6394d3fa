import { type Table, table } from "../../base/table";

/** How far up its long axis the fist closes on a thing, in metres. Kinds without an entry are held at their origin. */
export const PEGA_Y: Table<number> = table({
  sword: 0.01,
  longsword: 0.13,
  katana: 0.03,
  scimitar: 0.06,
  greatsword: 0.08,
  kryss: -0.02,
  dagger: 0,
  axe: 0.08,
  waraxe: 0.12,
  doubleaxe: 0.06,
  grulaxe: -0.15,
  pickaxe: 0.12,
  hammer: 0.05,
  mace: 0,
  maul: 0.06,
  warhammer: 0.08,
  club: 0,
  spear: 0.1,
  halberd: 0.1,
  warfork: 0.1,
  staff: 0.1,
  witchstaff: 0.1,
  arcstaff: 0.1,
  qstaff: 0.4,
  crook: 0.1,
  rod: -0.03,
  bow: 0,
  cbow: 0,
});

/** What a creature holds, by model key. */
export const MONSTER_WEAPON: Table<string> = table({
  goblin: "dagger",
  skeleton: "sword",
  orc: "waraxe",
  boss: "grulaxe",
  zombie: "none",
  troll: "club",
  lich: "arcstaff",
  saqueador: "sword",
  druida: "arcstaff",
  carnical: "none",
  sentinela: "greatsword",
  velmorath: "none",
  golem_basalto: "none",
  bruxa: "witchstaff",
  ieti: "none",
  elemental_gelo: "none",
});

/** Worn on both fists. They exist only as loaded models: without their files the fists are bare. */
export const KNUCKLES: readonly string[] = ["knuckle", "knuckle_couro", "knuckle_crav"];

/** How knuckles fit a hand, by the body's sex. */
export const KNUCKLE_FIT = {
  male: { scale: 1, offset: [0, 0, 0] },
  female: { scale: 0.84, offset: [0, -0.002, 0] },
} as const;

/** Where a shield sits on the forearm of a loaded body, and its turn about y. */
export const SHIELD_GRIP = { pos: [0.1, -0.17, -0.02], ry: Math.PI / 2 + 0.2 } as const;

/** A raised shield on the forearm of a loaded body, by sex and kind: place, then Euler angles. */
export const SHIELD_GUARD = {
  male: {
    woodshield: [0.0977, -0.2318, -0.0141, 1.7923, 0.988, 0.4374],
    metalshield: [0.092, -0.2698, 0.033, 1.7923, 0.988, 0.4374],
  },
  female: {
    woodshield: [0.0902, -0.238, -0.0147, 1.7811, 0.9075, 0.3607],
    metalshield: [0.0854, -0.2713, 0.0341, 1.7811, 0.9075, 0.3607],
  },
} as const;

export const isBow = (kind: string | null | undefined): boolean => kind === "bow" || kind === "cbow";
export const isCrossbow = (kind: string | null | undefined): boolean => kind === "crossbow" || kind === "hcrossbow";
export const isShield = (kind: string): boolean => kind === "woodshield" || kind === "metalshield";

const POLES = new Set(["spear", "halberd", "warfork", "qstaff", "crook", "staff", "arcstaff", "witchstaff"]);
/** Long enough to be carried upright beside the body. */
export const isPole = (kind: string | null | undefined): boolean => !!kind && POLES.has(kind);

const HAFTED = new Set(["waraxe", "grulaxe", "warhammer"]);
/** Hangs from one hand on the way, and wants both in a fight. */
export const isHafted = (kind: string | null | undefined): boolean => !!kind && HAFTED.has(kind);
