import { roundHalfUp } from "../../base/numbers";
import { type Table, table } from "../../base/table";
import { SKILLS, STAT_LABEL } from "../hero/skills";
import { REAGENT_PRICE, REAGENTS, SCROLL_PRICE, SPELLS } from "../hero/spells";
import type { ItemDef, StatKey } from "../types";
import { ARMOUR } from "./armour";
import { FEASTS, FOODS } from "./foods";
import { TOOL_NAMES, TOOL_PRICE_MULT, TOOLS, toolId } from "./gathering";
import { CARRIED, DEEDS, GATHERED, PLAIN_WOOD, POTIONS_AND_CROPS, REMEDIES_AND_AMMO } from "./goods";
import { FAM_TIER, MAT_KEYS, MATS, ROMAN } from "./tiers";
import { WEAPONS } from "./weapons";

type Entry = readonly [id: string, def: ItemDef];

const TIERS_UP = [1, 2, 3, 4, 5] as const;

/** Logs and planks of the better woods, by tier. */
const LOG_PRICE = [0, 3, 6, 10, 18, 30];
const PLANK_PRICE = [0, 2, 4, 7, 12, 20];
const woods = (): Entry[] =>
  FAM_TIER.madeira.slice(2).flatMap((key): Entry[] => {
    const { tier, name, raw, ref } = MATS[key]!;
    const plain = { type: "resource", stack: true, tier, mat: key } as const;
    return [
      [raw, { ...plain, name: `Tora de ${name}`, price: LOG_PRICE[tier]!, w: 2 }],
      [ref, { ...plain, name: `Tábua de ${name}`, price: PLANK_PRICE[tier]!, w: 1 }],
    ];
  });

const metals = (): Entry[] =>
  MAT_KEYS.flatMap((key): Entry[] => {
    const { tier, name, raw, ref } = MATS[key]!;
    const plain = { type: "resource", stack: true, tier, mat: key } as const;
    return [
      [raw, { ...plain, name: `Minério de ${name}`, price: 4 + 7 * (tier - 1), w: 4 }],
      [ref, { ...plain, name: `Lingote de ${name}`, price: 9 + 14 * (tier - 1), w: 1 }],
    ];
  });

/** Each map carries its own spot, so they never stack. */
const treasureMaps = (): Entry[] =>
  ["simples", "aventureiro", "veterano", "mestre", "lendário"].map((word, i): Entry => {
    const level = i + 1;
    return [
      `mapa_${level}`,
      { name: `Mapa do Tesouro (${word})`, type: "tmap", level, price: 40 * level ** 2, w: 0.1 },
    ];
  });

const reagents = (): Entry[] =>
  Object.entries(REAGENTS).map(([id, { name, onde }]): Entry => {
    const def: ItemDef = { name, type: "reagent", stack: true, price: REAGENT_PRICE, w: 0.1 };
    return [id, onde ? { ...def, onde } : def];
  });

/** The better tools are the plain ones with another name, tier and price. The saw has no plain one to copy. */
const SAW: ItemDef = { name: "", type: "tool", tool: "carpintaria", price: 20, w: 3 };
const PLAIN_TOOLS: Table<ItemDef> = { ...TOOLS, martelo_ferreiro: WEAPONS.martelo_ferreiro, serrote: SAW };
const toolTiers = (): Entry[] =>
  Object.entries(TOOL_NAMES).flatMap(([base, names]) =>
    TIERS_UP.slice(1).map((tier): Entry => {
      const plain = PLAIN_TOOLS[base]!;
      const price = roundHalfUp(plain.price * TOOL_PRICE_MULT[tier]!);
      return [toolId(base, tier), { ...plain, name: names[tier - 1]!, tier, price }];
    }),
  );

const JEWEL_PRICE = [0, 40, 120, 400, 2000, 5000];
const CLOAK_PRICE = [0, 60, 150, 350, 800, 2000];
const CLOAK_NAMES = ["", "Manto de Lã", "Manto Grosso", "Manto Selvagem", "Manto Escamado", "Manto Dracônico"];

/** Rings, necklaces and cloaks. Jewels give twice their tier, cloaks once. */
const finery = (): Entry[] =>
  TIERS_UP.flatMap((tier): Entry[] => {
    const price = JEWEL_PRICE[tier]!;
    const ring = (stat: StatKey): ItemDef => ({
      name: `Anel de ${STAT_LABEL[stat]} ${ROMAN[tier]}`,
      type: "ring",
      price,
      w: 0.1,
      tier,
      bonus: { [stat]: 2 * tier },
      jewel: true,
      fixo: true,
    });
    const cloak = (stat: StatKey, of: string, more?: Partial<ItemDef>): ItemDef => ({
      name: `${CLOAK_NAMES[tier]} ${of}`,
      type: "back",
      price: CLOAK_PRICE[tier]!,
      w: 2,
      tier,
      armor: tier,
      bonus: { [stat]: tier },
      fixo: true,
      ...more,
    });
    const necklace: ItemDef = {
      name: `Colar de Inteligência ${ROMAN[tier]}`,
      type: "neck",
      price: roundHalfUp(price * 1.2),
      w: 0.2,
      tier,
      bonus: { int: 2 * tier },
      jewel: true,
      fixo: true,
    };
    const iconOf = `manto_for_${tier}`;
    return [
      [`anel_for_${tier}`, ring("str")],
      [`anel_des_${tier}`, ring("dex")],
      [`colar_${tier}`, necklace],
      [`manto_for_${tier}`, cloak("str", "da Força")],
      [`manto_des_${tier}`, cloak("dex", "da Destreza", { iconOf })],
      [`manto_int_${tier}`, cloak("int", "da Inteligência", { iconOf })],
    ];
  });

const TROPHIES: { [id: string]: ItemDef } = {
  amago_verita: { name: "Âmago de Verita", type: "valuable", stack: true, tier: 4, price: 1500, sellK: 0.1, w: 0.1 },
  amago_valorita: {
    name: "Âmago de Valorita",
    type: "valuable",
    stack: true,
    tier: 5,
    price: 4500,
    sellK: 0.1,
    w: 0.1,
  },
  chave_osso: { name: "Chave de Osso", type: "key", stack: true, tier: 4, price: 800, sellK: 0.1, w: 0.1 },
};

const spellScrolls = (): Entry[] =>
  Object.entries(SPELLS).map(([spell, { name, c }]): Entry => {
    const price = SCROLL_PRICE[c]!;
    return [
      `perg_${spell}`,
      { name: `Pergaminho: ${name}`, type: "scroll", spell, circle: c, stack: true, price, w: 0.1 },
    ];
  });

/** Skills whose cap a power scroll can raise. */
export const POWER_GROUPS = table({
  combate: [
    "espadas",
    "macas",
    "esgrima",
    "arquearia",
    "luta",
    "magia",
    "domar",
    "taticas",
    "anatomia",
    "defesa",
    "cura",
    "resistencia",
  ],
  oficio: ["ferraria", "alfaiataria", "carpintaria", "arcoaria", "alquimia", "culinaria"],
  coleta: ["mineracao", "lenhador", "pesca"],
} as { readonly [group in "combate" | "oficio" | "coleta"]: readonly string[] });

/** The power scrolls of a group: what a chest or a boss may hold. */
export const powerPool = (group: keyof typeof POWER_GROUPS = "combate"): string[] =>
  (POWER_GROUPS[group] ?? []).map((skill) => `poder_${skill}`);

/** Fighting skills without a scroll icon of their own. */
const PLAIN_SCROLLS = ["luta", "anatomia"];
const powerScrolls = (): Entry[] =>
  Object.entries(POWER_GROUPS).flatMap(([group, skills]) =>
    skills.map((skill): Entry => {
      const name = `Pergaminho de Poder: ${SKILLS[skill]!.name} (+5)`;
      const def: ItemDef = { name, type: "power", skill, price: 2000, w: 0.1, rare: true };
      const ownIcon = group === "combate" && !PLAIN_SCROLLS.includes(skill);
      return [`poder_${skill}`, ownIcon ? def : { ...def, iconOf: "poder_espadas" }];
    }),
  );

/** Ids that the code may name without asking whether they exist. */
type WrittenId =
  | keyof typeof WEAPONS
  | keyof typeof ARMOUR
  | keyof typeof TOOLS
  | keyof typeof DEEDS
  | keyof typeof PLAIN_WOOD
  | keyof typeof GATHERED
  | keyof typeof CARRIED
  | keyof typeof FOODS
  | keyof typeof POTIONS_AND_CROPS
  | keyof typeof FEASTS
  | keyof typeof REMEDIES_AND_AMMO;

/**
 * Everything a character can carry, wear, use or sell. The order is data: listings, picks by index and ties follow it.
 * The recipes write two more fields into some entries, so take the finished table from the catalogue's index.
 */
export const ITEMS = table<ItemDef>([
  ...Object.entries({ ...WEAPONS, ...ARMOUR, ...TOOLS, ...DEEDS, ...PLAIN_WOOD }),
  ...woods(),
  ...metals(),
  ...Object.entries(GATHERED),
  ...treasureMaps(),
  ...reagents(),
  ...Object.entries({ ...CARRIED, ...FOODS, ...POTIONS_AND_CROPS, ...FEASTS, ...REMEDIES_AND_AMMO }),
  ...toolTiers(),
  ...finery(),
  ...Object.entries(TROPHIES),
  ...spellScrolls(),
  ...powerScrolls(),
]) as Table<ItemDef> & { [id in WrittenId]: ItemDef };
