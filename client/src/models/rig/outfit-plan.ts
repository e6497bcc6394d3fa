/*
 * Decides, without touching a mesh, which body a look needs and what covers each armour slot.
 * planOutfit takes its body from rigOptsFrom, then serves the slots in falling order of
 * preference: whole sets, plate and separate parts, and last the shells. Each stage skips what an
 * earlier one took, so their order matters. The Wardrobe tells which parts and meshes exist, and a
 * missing one passes its slot on to the next choice. The finished plan then tells hiddenUnder
 * which meshes of the body or outfit must vanish.
 */
import { Color } from "three";
import { table } from "../../base/table";
import type { ArmorLook, ModelOpts } from "../types";
import type { RigOptions } from "./human";
import { armorSetsFor, MONSTER_RIGS, OWN_PROPORTIONS, type SexLetter } from "./names";
import { ARMOR_SLOT_SHELLS, type ArmorSlot } from "./shells";

/** What a look means on a loaded body: decided here over plain records, carried out by the adapter. */

/** What there is to wear. */
export interface Wardrobe {
  has(part: string): boolean;
  /** Whether a part holds a mesh whose name is, or begins with, this. */
  holds(part: string, name: string, exact?: boolean): boolean;
  /** Heroes wear the older bodies. */
  antigo: boolean;
}

const OLD_HAIR = table<string, string | null>({
  ...{ short: "simpleparted", long: "long", bald: null, none: null, mohawk: "buzzed" },
  ...{ buzzed: "buzzed", buns: "buns", buzzedf: "buzzedfemale" },
});

type Look = ArmorLook | null;

/**
 * A bare true means metal; false and undefined become null, so later code tests for one empty
 * value.
 */
export const lookOf = (look: ModelOpts["chest"]): Look => (look === true ? "metal" : look || null);

const letterOf = ({ sex }: Pick<ModelOpts, "sex">): SexLetter => (sex === "female" ? "f" : "m");

/**
 * Starts from white and goes only part of the way to the colour, so a dark one does not blacken
 * what it tints. A channel of 0.2 with share 0.55 and gain 1.25 gives (1 - 0.8 * 0.55) * 1.25 =
 * 0.7. A gain above 1 can lift light channels past 1.
 */
const mixed = (color: number, share: number, gain = 1): Color =>
  new Color(1, 1, 1).lerp(new Color(color), share).multiplyScalar(gain);

const beardOf = ({ sex, beard }: ModelOpts, helm: Look, known: readonly string[]): RigOptions["beard"] => {
  if (sex === "female" || helm === "metal" || !beard) return false;
  // Whatever the body does not know, a plain true included, becomes "full". So "rala" stays itself
  // on the newer body and is "full" on the older one.
  return known.includes(String(beard)) ? (beard as "goatee" | "rala") : "full";
};

/** The options of the body under a look. */
export function rigOptsFrom(opts: ModelOpts, wardrobe: Wardrobe): RigOptions {
  const { sex = "male", hairStyle, skin, cloth, hair } = opts;
  const [chest, helm] = [lookOf(opts.chest), lookOf(opts.helm)];
  // The test is against undefined because black is the number 0 and must still count as a tint.
  const common = { sex, chestLook: chest, ...(hair !== undefined && { hairTint: hair }) };
  const letter = letterOf({ sex });
  if (opts.hero !== undefined && !wardrobe.antigo) {
    const plain = letter === "f" ? "long" : "short";
    const style = hairStyle ?? plain;
    const raspado = style.startsWith("buzzed");
    const set = helm && armorSetsFor(letter)[helm];
    // Hair and stubble give way only if the set really holds a helm mesh. Under other helms they
    // stay in the options, and hiddenUnder decides.
    const covered = !!set && wardrobe.holds(set, "armor_helm");
    const bare = raspado || style === "bald" || style === "none";
    const known = wardrobe.holds(`cabelos_${letter}_mpfb`, `Cabelo_${style}`, true);
    return {
      ...common,
      base: `base_${sex}_mpfb`,
      ...{ outfit: null, hood: false, skinTone: skin ?? null, clothDye: cloth ?? null, hair: null },
      cabelo: covered || bare ? null : known ? style : plain,
      raspado: raspado && !covered,
      beard: beardOf(opts, helm, ["goatee", "rala"]) ?? false,
    };
  }
  const styled = hairStyle ?? "short";
  // A null in the table means no hair, so the key is looked for with "in"; testing the value would
  // give the bald a default style.
  const old = styled in OLD_HAIR ? OLD_HAIR[styled]! : letter === "f" ? "long" : "simpleparted";
  return {
    ...common,
    outfit: chest === "leather" ? "ranger" : "peasant",
    hair: helm ? null : old,
    hood: helm === "leather" && chest === "leather",
    beard: beardOf(opts, helm, ["goatee"]) ?? false,
    skinTint: skin === undefined ? null : mixed(skin, 0.55, 1.25),
    clothTint: cloth === undefined ? null : mixed(cloth, 0.45),
    clothDye: cloth ?? null,
  };
}

export const SLOTS: readonly ArmorSlot[] = ["helm", "chest", "hands", "legs", "feet"];
const PLATED: readonly ArmorSlot[] = ["chest", "legs", "hands", "feet"];

const CHEST_PARTS = { metal: "placas", chain: "cota_malha", leather: "gibao_couro" } as const;

/** How each slot is served: by a set, by pieces of plate, by a part of its own, or by shells grown from the skin. */
export interface OutfitPlan {
  body: RigOptions;
  /** A body on which whole sets fit. */
  hero: boolean;
  looks: Partial<Record<ArmorSlot, ArmorLook>>;
  sets: Partial<Record<ArmorSlot, string>>;
  plate: { part: string; slots: readonly ArmorSlot[] } | null;
  chestPart: string | null;
  helmPart: string | null;
  shells: readonly ArmorSlot[];
}

const plainBody = (body: RigOptions): OutfitPlan => ({
  ...{ body, hero: false, looks: {}, sets: {}, plate: null, chestPart: null, helmPart: null, shells: [] },
});

export function planOutfit(opts: ModelOpts, wardrobe: Wardrobe): OutfitPlan {
  const monster = MONSTER_RIGS[opts.kind ?? ""];
  // A monster whose file is absent goes on as a human body. One that is found wears nothing,
  // whatever armour was asked for.
  if (monster && wardrobe.has(monster.file)) return plainBody({ base: monster.file });
  const body = rigOptsFrom(opts, wardrobe);
  // Judged by the chosen base and not by opts.hero, since a wardrobe of older bodies sends heroes
  // down the other path.
  const hero = OWN_PROPORTIONS.has(body.base ?? "");
  const letter = letterOf(body as ModelOpts);
  const looks: OutfitPlan["looks"] = {};
  const given = {
    ...{ helm: lookOf(opts.helm), chest: lookOf(opts.chest) },
    ...{ hands: opts.hands, legs: opts.legs, feet: opts.feet },
  };
  for (const slot of SLOTS) if (given[slot]) looks[slot] = given[slot];

  const sets: OutfitPlan["sets"] = {};
  if (hero)
    for (const slot of SLOTS) {
      const set = looks[slot] && armorSetsFor(letter)[looks[slot]];
      if (set && wardrobe.holds(set, `armor_${slot}`)) sets[slot] = set;
    }
  const placas = `placas_${letter}`;
  // Needs the sets to be settled. With metal on chest and legs, leather on the hands and a set for
  // the chest, only the legs get plate. Without the plate file the list is empty and metal falls
  // to the shells.
  const plated = wardrobe.has(placas) ? PLATED.filter((slot) => looks[slot] === "metal" && !sets[slot]) : [];
  const { chest, helm } = looks;
  // A chain chest without a set asks for "cota_malha_m" on a male body. Metal is left out because
  // the plate serves it.
  const own = chest && chest !== "metal" && !sets.chest ? `${CHEST_PARTS[chest]}_${letter}` : null;
  const chestPart = own && wardrobe.has(own) ? own : null;
  const nasal = helm === "metal" && !sets.helm ? `elmo_nasal_${letter}` : null;
  const helmPart = nasal && wardrobe.has(nasal) ? nasal : null;
  const grown = (slot: ArmorSlot): boolean => {
    const look = looks[slot];
    if (!look || sets[slot] || plated.includes(slot) || !ARMOR_SLOT_SHELLS[slot][look]) return false;
    // Leather on the chest never becomes a shell; chain and metal do when nothing better was
    // found.
    if (slot === "chest") return look !== "leather" && !chestPart;
    // The outfit's hood shows then.
    if (slot === "helm") return !helmPart && !(look === "leather" && chest === "leather");
    return true;
  };
  return {
    ...{ body, hero, looks, sets, chestPart, helmPart },
    plate: plated.length ? { part: placas, slots: plated } : null,
    shells: SLOTS.filter(grown),
  };
}

/** Pieces of the plate file, by slot. */
export const PLATE_PIECES: readonly (readonly [ArmorSlot, RegExp])[] = [
  ["chest", /couraca|gorjal|ombreiras|bracos|faulds/i],
  ["legs", /pernas/i],
  ["hands", /manoplas/i],
  ["feet", /_pes\b/i],
];

/**
 * A piece whose slot is not asked for gives null, so its owner can leave it out. The feet pattern
 * needs a word's end: "x_pes.001" fits, "x_pes_L" does not, as an underscore counts as a letter.
 */
export const plateSlotOf = (name: string, slots: readonly ArmorSlot[]): ArmorSlot | null =>
  PLATE_PIECES.find(([slot, pattern]) => slots.includes(slot) && pattern.test(name))?.[0] ?? null;

/** Whether a mesh of an outfit or a head is hidden by what is worn over it. */
export function hiddenUnder(name: string, plan: OutfitPlan, wholeHead: boolean): boolean {
  const { looks, sets, plate, chestPart, helmPart, shells, hero } = plan;
  // Must come first, or the looser patterns below could hide the armour itself.
  if (name.startsWith("armor_")) return false;
  // One true test is enough to hide a mesh. Under a set's helm hair and brows go, but "hair_beard"
  // stays; with wholeHead beards and lashes go too.
  const tests: boolean[] = [
    !!sets.helm && (/^hair_(?!beard|goatee)|^cabelo_/i.test(name) || /brow/i.test(name)),
    hero && shells.includes("helm") && name.startsWith("Cabelo_"),
    !!helmPart && /brow/i.test(name),
    wholeHead && /^hair_|^cabelo_|^barba_|sobrancelha|beard|goatee|brow|eyelash|low-poly|extra_/i.test(name),
    !!looks.legs && /_(Peasant|Ranger)_Legs/.test(name),
    !!looks.feet && /_(Peasant|Ranger)_Feet/.test(name),
    !!looks.hands && name.endsWith("_Maos"),
  ];
  // The belt is spared: "Ranger_Body" matches, "Ranger_Body_Belt" does not.
  const trunk = /_Body(?!_Belt)/;
  const { chest } = looks;
  if (sets.chest) tests.push(trunk.test(name) || /Ranger_Acc_Pauldron|_Arms_1|_Arms_Bracer/.test(name));
  else if (chestPart || plate?.slots.includes("chest")) {
    // A leather chest part uses the wider pattern, which takes the belt and pauldrons as well.
    // Chain hides the trunk alone, and metal also the peasant's arms.
    if (chest === "leather") tests.push(/_Body|Ranger_Acc_Pauldron/.test(name));
    else tests.push(trunk.test(name) || (chest === "metal" && name.includes("_Peasant_Arms")));
  } else if (shells.includes("chest")) tests.push(trunk.test(name));
  return tests.some(Boolean);
}
