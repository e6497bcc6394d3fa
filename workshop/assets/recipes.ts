/*
 * Turns the game's own item tables into orders for Blender: for each picture the name of a maker,
 * its arguments and a direction to look from. Items are sent by their type to a small function
 * that reads tier, material and bonus; pieces in other metals, animals and blank scrolls are added
 * after them. Weapons and animals are asked of the clay shop while the recipes are built, and
 * pictures.ts hands all arguments back to that same shop before Blender starts, so both steps need
 * one shop.
 */
import { ITEMS, MATS, TIERS } from "../../client/src/data/index";
import type { ItemDef, StatKey } from "../../client/src/data/types";
import { isBow } from "../../client/src/models/weapons/tables";
import { PICTURE_FAMILIES, picturedAnimals } from "../../client/src/ui/icons/picture-set";
import type { ClayShop, Cut } from "./clay";
import { ROLLS } from "./signs/signs";

/** How a picture is rendered: a maker of items.py, what it is given, and perhaps another side to look from. */
export interface Recipe {
  maker: string;
  /**
   * Positional, and written to job.json: their order must suit the maker, and an undefined or NaN
   * among them arrives as null.
   */
  args: unknown[];
  way?: [number, number, number];
  /** Pixels, where a picture is larger than those in the bag. */
  side?: number;
}

const FROM_ABOVE: [number, number, number] = [0.45, 0.85, 1];
const HEAD_ON: [number, number, number] = [0.12, 0.16, 1];

/** The gathering tools are no weapons; in the hand they are these. */
const TOOL_MODELS: Readonly<Record<string, string>> = { machado: "axe", picareta: "pickaxe" };

const JEWELS: Readonly<Record<StatKey, string>> = { str: "#c01c22", dex: "#2fa83a", int: "#2f62e0" };

/** Weapons that share a model with another one differ in their metal. */
const OWN_METAL: Readonly<Record<string, [color: string, share: number]>> = {
  espada_viking: ["#c99a4a", 0.55],
  lanca_curta: ["#c8743a", 0.6],
  besta_pesada: ["#c99a4a", 0.75],
};

/**
 * The padding keeps leading zeros: 0x00ff80 prints as ff80 and must become #00ff80.
 */
const hex = (color: number): string => `#${color.toString(16).padStart(6, "0")}`;
/**
 * Takes off one digit of tier: picareta_2 becomes picareta. An id without such an ending stays as
 * it is.
 */
const baseOf = (id: string): string => id.replace(/_\d$/, "");
/**
 * A tier that is not in the table, or has no ore, takes the colour of ferro.
 */
const tierMetal = (tier: number): number => MATS[TIERS[tier]?.ore ?? "ferro"]!.color;

/**
 * The bonus written first in the item's data chooses the stone, whatever its amount; without a
 * bonus it is the blue of int.
 */
const jewelOf = ({ bonus = {} }: ItemDef): string => JEWELS[(Object.keys(bonus)[0] as StatKey) ?? "int"];

/** Iron stays as the model has it; from the second tier on a tool shows its metal. */
const tierTint = (tier: number): [string | null, number] => (tier > 1 ? [hex(tierMetal(tier)), 0.8] : [null, 0]);

function resource(id: string, item: ItemDef): Recipe {
  const material = item.mat ? MATS[item.mat] : undefined;
  if (material && item.mat) {
    const kinds = {
      madeira: ["logs", "boards"],
      metal: ["ore", "ingots"],
      couro: ["hide", "hide"],
    } as const;
    // The item that is its material's raw form gets the first maker, any other the second: ore
    // against ingots. Hides look alike in both, so couro names one maker twice.
    return { maker: kinds[material.fam][material.raw === id ? 0 : 1], args: [hex(material.color), item.mat] };
  }
  const fish = ["peixe", "truta", "robalo_salmoura", "peixe_grande", "esturjao", "peixe_abissal"];
  return fish.includes(id) ? { maker: "fish", args: [id], way: [0.2, 0.2, 1] } : { maker: "good", args: [id] };
}

function weapon(id: string, item: ItemDef, clay: ClayShop): Recipe {
  if (!item.model || item.model === "none") return { maker: "fists", args: [] };
  if (item.model.startsWith("knuckle")) return { maker: "knuckles", args: [item.model] };
  // Only a tool that is also a weapon shows its tier. Other weapons count as tier 1, which leaves
  // them untinted unless OWN_METAL names them; that table goes before the tier's tint.
  const tier = item.tool ? (item.tier ?? 1) : 1;
  const [tint, share] = OWN_METAL[id] ?? tierTint(tier);
  // A bow's string lies toward +z: it is turned to the eye.
  const spin = isBow(item.model) ? Math.PI / 2 : 0;
  return { maker: "held", args: [clay.weapon(item.model), tint, share, tier, -Math.PI / 4, spin], way: HEAD_ON };
}

/**
 * An axe or pickaxe is the weapon's model in the tier's metal; saws and rods have makers of their
 * own, and whatever is left becomes shears.
 */
function tool(id: string, item: ItemDef, clay: ClayShop): Recipe {
  const base = baseOf(id);
  const tier = item.tier ?? 1;
  const model = TOOL_MODELS[base];
  // The two angles that weapon() adds at the end are left out here, so the maker's own apply.
  if (model) return { maker: "held", args: [clay.weapon(model), ...tierTint(tier), tier], way: HEAD_ON };
  const makers: Readonly<Record<string, string>> = { serrote: "saw", vara: "rod" };
  return { maker: makers[base] ?? "shears", args: [hex(tierMetal(tier)), tier], way: HEAD_ON };
}

const AMMO: Readonly<Record<string, unknown[]>> = {
  flecha: ["#9aa0a8", "#b02a20"],
  virote: ["#9aa0a8", "#d8cba8", false, false, true],
  flecha_farpada: ["#c8743a", "#2f4a7a", false, true],
  virote_pesado: ["#6a707a", "#7a2418", true, false, true],
};

type ItemRecipe = (id: string, item: ItemDef, clay: ClayShop) => Recipe;

/**
 * The null stands where itemRecipes puts a colour for the same piece in another metal.
 */
const armour: ItemRecipe = (id) => ({ maker: "armour", args: [id, null], way: [0.3, 0.3, 1] });

/** By the item's type. Scrolls and deeds are missing here: they are stamped with signs. */
const BY_TYPE: Readonly<Record<string, ItemRecipe>> = {
  weapon,
  // Torches are items of this type too, and get other angles than a shield.
  shield: (_, item, clay) => ({
    maker: "held",
    args: [clay.weapon(item.model ?? ""), null, 0, 1, item.torch ? -0.7 : 0.08, item.torch ? 0 : 0.35],
    way: HEAD_ON,
  }),
  helm: armour,
  chest: armour,
  hands: armour,
  legs: armour,
  feet: armour,
  barding: armour,
  tool,
  book: (_, item) => ({
    maker: "spellbook",
    args: [hex(tierMetal(item.tier ?? 1)), item.tier ?? 1],
    way: [0.3, 0.2, 1],
  }),
  resource,
  // Without a material of its own, an amago_ item names it in its id: amago_ferro would take the
  // colour of ferro. The rest of the id must therefore be a key of MATS, or reading the colour
  // throws.
  valuable: (id, item) =>
    item.mat || id.startsWith("amago_")
      ? { maker: "core", args: [hex(MATS[item.mat ?? id.replace("amago_", "")]!.color), id] }
      : { maker: "good", args: [id] },
  chart: (id) => ({ maker: "chart", args: [id], way: HEAD_ON }),
  // Only the last character is read as the number, so it must be a digit and cannot go past 9.
  tmap: (id) => ({ maker: "treasure", args: [Number(id.at(-1))], way: HEAD_ON }),
  reagent: (id) => ({ maker: "reagent", args: [id] }),
  bandage: (id) => ({ maker: "good", args: [id] }),
  pet: (id) => ({ maker: "pet", args: [id === "filhote"] }),
  food: (id) => ({ maker: "meal", args: [id], way: FROM_ABOVE }),
  potion: (id) => ({ maker: "potion", args: [id], way: [0.3, 0.25, 1] }),
  throw: (id) => ({ maker: "potion", args: [id], way: [0.3, 0.25, 1] }),
  seed: (id) => ({ maker: "seed", args: [id], way: [0.3, 0.3, 1] }),
  ammo: (id) => ({ maker: "arrows", args: AMMO[id] ?? [], way: HEAD_ON }),
  ring: (_, item) => ({ maker: "ring", args: [hex(tierMetal(item.tier ?? 1)), jewelOf(item), item.tier ?? 1] }),
  neck: (_, item) => ({
    maker: "necklace",
    args: [hex(tierMetal(item.tier ?? 1)), jewelOf(item), item.tier ?? 1],
    way: HEAD_ON,
  }),
  back: (_, item) => ({ maker: "cloak", args: [item.tier ?? 1, jewelOf(item)], way: [0.3, 0.2, 1] }),
  key: () => ({ maker: "key", args: [], way: HEAD_ON }),
};

/** Head and shoulders, looking left. */
const BESIDE: [number, number, number] = [1, 0.28, 0.75];
/** A crab is a face on legs. */
const FRONT_ABOVE: [number, number, number] = [0.35, 0.75, 1];
/**
 * The cut for every animal that CUTS does not name.
 */
const BUST: Cut = { behind: 0.66, below: 0.4 };
/** Without its hump, which would look like a cap. */
const BEAR: Cut = { behind: 0.76, below: 0.42 };
const CUTS: Readonly<Record<string, Cut>> = {
  caranguejo: { behind: 0, below: 0 },
  urso_pardo: BEAR,
  urso_polar: BEAR,
  urso_brenhas: BEAR,
  dragao_branco: { behind: 0.78, below: 0.3 },
  pantera: { behind: 0.76, below: 0.45 },
  lhama: { behind: 0.6, below: 0.56 },
  corredor: { behind: 0.55, below: 0.5 },
  cervo: { behind: 0.68, below: 0.5 },
  jacare: { behind: 0.66, below: 0 },
};

const animal = (path: string, way = BESIDE): Recipe => ({ maker: "animal", args: [path], way });

/** Every picture that Blender renders, by its key. */
export function itemRecipes(clay: ClayShop): Map<string, Recipe> {
  // A key set again replaces the earlier recipe but keeps its place, so the later groups win over
  // the items.
  const recipes = new Map<string, Recipe>();
  for (const [id, item] of Object.entries(ITEMS)) {
    const recipe = BY_TYPE[item.type];
    // An item whose type has no entry is left out without a word: a new type needs one in BY_TYPE
    // to get a picture.
    if (id !== "punhos" && recipe) recipes.set(id, recipe(id, item, clay));
  }
  for (const key of PICTURE_FAMILIES.metals()) {
    // The first group is greedy, so the metal is what follows the last underscore: elmo_2_ferro
    // splits into elmo_2 and ferro. A metal's name can thus hold no underscore or digit.
    const [, id, metal] = /^(.*)_([a-z]+)$/.exec(key) ?? [];
    recipes.set(key, { maker: "armour", args: [id, hex(MATS[metal!]!.color)], way: [0.3, 0.3, 1] });
  }
  for (const type of picturedAnimals())
    recipes.set(
      `animal_${type}`,
      animal(clay.animal(type, CUTS[type] ?? BUST), type === "caranguejo" ? FRONT_ABOVE : BESIDE),
    );
  // The horse in its barding has a key of its own beside the plain animals. CUTS has no cavalo, so
  // it is cut as BUST says.
  recipes.set("animal_cavalo_barda", animal(clay.animal("cavalo", CUTS["cavalo"] ?? BUST, "warhorse", "cavalo_barda")));
  // pictures.ts renders these when a seal is wanted, whatever names were asked for, but never
  // saves them as pictures themselves.
  for (const roll of ROLLS) recipes.set(roll, { maker: "scroll", args: [roll], way: HEAD_ON });
  return recipes;
}

/** The weapon on the attack button, for each way to fight: larger and calmer than in the bag. */
export function attackRecipes(clay: ClayShop): Map<string, Recipe> {
  // The keys become the pictures' names, as atk_espadas. The side of 256 below is the final one:
  // makeHudPictures has them rendered at 512, and the outline step scales them down. Only the bow
  // gets a quarter turn, as in weapon().
  const weapons = { espadas: "longsword", macas: "mace", esgrima: "dagger", arquearia: "bow", magia: "arcstaff" };
  return new Map(
    Object.entries(weapons).map(([style, kind]) => [
      `atk_${style}`,
      {
        maker: "held",
        args: [clay.weapon(kind), null, 0, 1, -Math.PI / 4, kind === "bow" ? Math.PI / 2 : 0],
        way: HEAD_ON,
        side: 256,
      },
    ]),
  );
}
