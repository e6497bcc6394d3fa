/*
 * Turns an item id and an optional material into Portuguese text: a list of values and one
 * describing sentence. For the values, itemStatLines runs the item through each function of
 * ALL_LINES and drops the blanks they leave. For the sentence, itemDescription tries its cases in
 * turn and returns at the first that fits, so their order matters. An id that ITEMS lacks gives an
 * empty list or an empty string.
 */
import { table, tableOf } from "../../base/table";
import { brief } from "../../base/text";
import {
  ARMOR_TYPES,
  CIRCLE_NAMES,
  equipReq,
  ITEMS,
  itemTier,
  MATS,
  matGear,
  pieceArmor,
  REAGENTS,
  RECIPES,
  SKILLS,
  SPELLS,
  STAT_LABEL,
  STATIONS,
  TIERS,
} from "../../data";
import { the } from "../../data/grammar";
import type { ItemDef, ItemPiece, ItemType, MatFamily, MealDef, StatKey } from "../../data/types";

/** An item in words: its values one by one, and one sentence. Plain text, for whoever writes it into a page. */

export const ITEM_TYPE_NAMES = tableOf<string>()({
  weapon: "Arma",
  shield: "Escudo",
  helm: "Elmo",
  chest: "Peitoral",
  hands: "Luvas",
  legs: "Perneiras",
  feet: "Botas",
  ring: "Anel",
  neck: "Colar",
  back: "Manto",
  resource: "Material",
  reagent: "Reagente",
  food: "Comida",
  bandage: "Bandagem",
  tool: "Ferramenta",
  book: "Grimório",
  valuable: "Valioso",
  chart: "Mapa",
  tmap: "Mapa do tesouro",
  ammo: "Munição",
  throw: "Arremesso",
  deed: "Escritura",
  barding: "Barda",
  key: "Chave",
  power: "Pergaminho de Poder",
  pet: "Animal",
  potion: "Poção",
  scroll: "Pergaminho",
} satisfies { [type in ItemType]?: string });

export const typeName = (type: string | undefined): string => ITEM_TYPE_NAMES[type ?? ""] ?? "Item";

const minutes = (seconds: number): number => Math.round(seconds / 60);
/**
 * Two places and a decimal comma: 0.5 becomes "0,50".
 */
const rate = (value: number): string => value.toFixed(2).replace(".", ",");

/**
 * Without a material the key `mat` is left out altogether, not set to undefined.
 */
const pieceOf = (id: string, mat?: string): ItemPiece => (mat ? { id, mat } : { id });

/** Circles that a spellbook of tier 1 to 5 reaches. */
export const BOOK_CIRCLES: readonly number[] = [0, 2, 4, 6, 7, 8];
/**
 * toolLine words these as gathering tools; other tools, "magia" apart, are worded as crafting
 * ones.
 */
export const GATHERING_TOOLS: ReadonlySet<string> = new Set(["mineracao", "lenhador", "pesca"]);

/**
 * The falsy members let a line be written as `value && text`; itemStatLines filters them out,
 * along with empty strings.
 */
type Lines = (item: ItemDef, piece: ItemPiece) => (string | false | 0 | undefined)[];

const weaponLines: Lines = ({ type, dmg, spd, skill, two, magic }, { mat }) => {
  if (type !== "weapon" || !Array.isArray(dmg)) return [];
  // The material's bonus is a fraction added to 1: with 0.25, a damage of 10 to 20 reads 13–25,
  // since 12.5 rounds up. An unknown or absent material leaves the factor at 1.
  const factor = 1 + (matGear(type) ? (MATS[mat ?? ""]?.dmg ?? 0) : 0);
  const [least, most] = dmg.map((end) => Math.round(end * factor));
  return [
    `Dano ${least}–${most}`,
    spd !== undefined && `Velocidade ${brief(spd)}`,
    `${SKILLS[skill ?? ""]?.name ?? ""}${two ? " · duas mãos" : ""}`,
    magic && `Poder mágico +${magic}%`,
  ];
};

function mealLine({ tier, dur, hp, mana, carga = 0, vigor = 0 }: MealDef): string {
  // Later assignments win: life hides mana, and mana hides load and vigour, so a meal shows one
  // effect even if it has several. A vigor of 0.15 reads 15%.
  let effect = `+${carga} kg de carga e +${Math.round(vigor * 100)}% de vigor/s`;
  if (mana) effect = `+${rate(mana)} de mana/s`;
  if (hp) effect = `+${rate(hp)} de vida/s em combate`;
  return `Refeição T${tier}: ${effect} por ${minutes(dur)} min`;
}

function toolLine(tool: string, tier: number): string {
  // The tier is the index itself, and place 0 is only there to keep the count: tier 3 gives circle
  // 6.
  if (tool === "magia") return `Conjura magias até T${tier} (círculo ${BOOK_CIRCLES[tier]})`;
  return `${GATHERING_TOOLS.has(tool) ? "Coleta" : "Cria com material"} até T${tier}`;
}

function needLine(piece: ItemPiece): string | false {
  const need = equipReq(piece);
  if (!need) return false;
  if (need.kind === "skill") return `Requer ${need.min} em ${SKILLS[need.skill]?.name}`;
  return `Requer ${need.min} de ${need.kind === "dex" ? "Destreza" : "Força"}`;
}

/**
 * The order here is the order on the page. mainFact also takes the first line that is neither
 * weight nor requirement, so damage and armour must stay ahead of the lesser values.
 */
const ALL_LINES: readonly Lines[] = [
  weaponLines,
  ({ type, armor }, piece) => [ARMOR_TYPES.includes(type) && armor && `Armadura ${brief(pieceArmor(piece))}`],
  ({ bonus }) => Object.entries(bonus ?? {}).map(([stat, n]) => `+${n} ${STAT_LABEL[stat as StatKey]}`),
  ({ heal, mana, stam, cure, buff }) => [
    heal && `Cura ${heal}`,
    mana && `Mana +${mana}`,
    stam && `Vigor +${stam}`,
    cure && "Cura veneno",
    buff && `+${buff.amt} ${STAT_LABEL[buff.stat]} por ${minutes(buff.dur)} min`,
  ],
  ({ meal }) => [meal && mealLine(meal)],
  ({ torch, burn }) => [torch && burn && `Ilumina por ${minutes(burn)} min`],
  ({ tool }, piece) => [tool && toolLine(tool, itemTier(piece))],
  (_, piece) => [needLine(piece)],
  ({ w }) => [w && `Peso ${brief(w, 2)} kg`],
];

/** What an item does, value by value; nothing for an unknown one. */
export function itemStatLines(id: string, material?: string): string[] {
  const item = ITEMS[id];
  if (!item) return [];
  const piece = pieceOf(id, material);
  return ALL_LINES.flatMap((lines) => lines(item, piece)).filter((line): line is string => !!line);
}

const TRADES: { readonly [fam in MatFamily]: string } = table({
  metal: "Ferraria (bigorna)",
  madeira: "Carpintaria e Arcoaria (bancada)",
  couro: "Alfaiataria (tear)",
});

/** What a raw or worked material is for. */
function materialText(id: string): string | null {
  // Either form of a material finds its entry, the raw one or the worked one.
  const mat = Object.values(MATS).find((one) => one?.raw === id || one?.ref === id);
  if (!mat) return null;
  // A material that some conversion recipe takes in is described by what it turns into; the first
  // such recipe decides.
  const next = RECIPES.find((recipe) => recipe.conv && recipe.in[id]);
  if (next)
    return `Matéria-prima T${mat.tier} (${TIERS[mat.tier]?.name}). Vira ${ITEMS[next.out[0]]?.name} ${the(STATIONS[next.station]?.name ?? "", "em")}.`;
  // Reached when no conversion uses the material up, so it is told by the trade of its family.
  return (
    `Material T${mat.tier} de ${mat.name} para ${TRADES[mat.fam]}: armas, armaduras e ferramentas desse tier. ` +
    "Do T2 em diante pede a ferramenta de criação do mesmo tier."
  );
}

/** One sentence about an item; empty for an unknown one. */
export function itemDescription(id: string, material?: string): string {
  const item = ITEMS[id];
  if (!item) return "";
  // Comes first because materials would otherwise end at the bare name of their type.
  const asMaterial = materialText(id);
  if (asMaterial) return asMaterial;
  if (id in REAGENTS)
    return "Reagente de magia: cada conjuração gasta os reagentes da magia. Também serve na Inscrição (pergaminhos).";
  // A scroll whose spell is not in SPELLS falls through to its type name.
  const spell = item.type === "scroll" ? SPELLS[item.spell ?? ""] : undefined;
  if (spell) return `Ensina ${spell.name} (${CIRCLE_NAMES[spell.c]} círculo) ao ler, ou conjura uma vez.`;
  // Must be asked before the food type, or a food that carries a meal would lose the sentence
  // about the meal's place.
  if (item.meal)
    return "Comida: cura ao comer e ocupa a Refeição (só uma por vez; a de tier igual ou maior substitui).";
  if (item.type === "food") return "Comida: cura ao comer.";
  const mat = matGear(item.type) ? MATS[material ?? ""] : undefined;
  // Tier 1 is the plain material and goes unnamed; so does a material given for a type that
  // matGear refuses.
  if (mat && mat.tier > 1) return `${typeName(item.type)} de ${mat.name} (T${mat.tier}).`;
  return typeName(item.type);
}
