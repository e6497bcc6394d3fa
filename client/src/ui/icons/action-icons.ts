import type { Table } from "../../base/table";
import { table } from "../../base/table";
import type { IconKey } from "./icon-set";

/** Which pictogram stands for a word, a weapon style, a kind of spell or a skill. */

/** Label of the interact button, or its key word. */
export const ACTION_ICONS: Table<IconKey> = table({
  Cortar: "axe",
  Minerar: "pick",
  Pescar: "rod",
  Colher: "leaf",
  Fundir: "fire",
  Forjar: "anvil",
  Carpintaria: "saw",
  Cozinhar: "pot",
  Alquimia: "flask",
  Negociar: "coins",
  Rezar: "ankh",
  Ressuscitar: "ankh",
  Parar: "hand",
  Domar: "paw",
  Montar: "paw",
  Desmontar: "paw",
  Costurar: "saw",
  Inscrever: "scroll",
  Saquear: "bag",
  Banco: "coins",
  Cavar: "pick",
  Construir: "hammer",
  Baú: "bag",
  Consignação: "coins",
});

export const STYLE_ICONS: Table<IconKey> = table({
  espadas: "sword",
  macas: "mace",
  esgrima: "dagger",
  arquearia: "bow",
  luta: "fist",
  magia: "staff",
});

export const SPELL_KIND_ICONS: Table<IconKey> = table({
  dmg: "fire",
  aoe: "star",
  heal: "heal",
  buff: "shieldI",
  debuff: "moon",
  poison: "flask",
  paralyze: "hand",
  field: "fire",
  summon: "paw",
  teleport: "dash",
  recall: "map",
  invis: "eye",
  cure: "heal",
  food: "pot",
  light: "eye",
  reactive: "shieldI",
  protect: "shieldI",
  reflect: "shieldI",
  res: "ankh",
});

export const SKILL_ICONS: Table<IconKey> = table({
  esconder: "moon",
  domar: "paw",
  conhecimento: "eye",
  meditacao: "ankh",
  avaliar: "book",
});

/** Circle of a spell to the numeral on its button. */
export const CIRCLE_NUMERALS = ["", "I", "II", "III", "IV", "V", "VI", "VII", "VIII"] as const;

/** The word of an interact label that says what is done: "Desmontar e minerar ferro" is about mining. */
export function keyWord(label: string): string {
  const words = label.split(" ");
  const verb = words[2];
  if (words[0] === "Desmontar" && words[1] === "e" && verb) return (verb[0] ?? "").toUpperCase() + verb.slice(1);
  return words[0] ?? "";
}
