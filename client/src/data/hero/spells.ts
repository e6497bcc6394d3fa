/*
 * Defines the reagents, the figures for each circle and the spell catalogue, and puts a spell's
 * effect into a Portuguese sentence. The order of the constants matters, because the catalogue is
 * built while the module loads: each row goes through `spell`, which calls `parseRegs`, which
 * looks abbreviations up in a map made from the reagents. Moving the map below the catalogue would
 * make loading fail. Descriptions are made on request instead: `spellDesc` picks a formatter by
 * the spell's kind, and that formatter reads its numbers from the same row.
 */
import { table, tableOf } from "../../base/table";
import type { Amounts, ReagentDef, SpellDef, SpellKind } from "../types";

/**
 * The keys are also item ids, and spell costs are stored under them. Each `abbr` must be unique
 * and contain no space: costs are split at spaces, and of two equal abbreviations the later
 * reagent would win in the lookup.
 */
export const REAGENTS = tableOf<ReagentDef>()({
  perola_negra: {
    name: "Pérola Negra",
    abbr: "PN",
    onde: "Pesca: rara em qualquer água; mais no mar da Costa de Salmoura",
  },
  musgo_sangue: { name: "Musgo-Sangue", abbr: "MS" },
  alho: { name: "Alho", abbr: "AL" },
  ginseng: { name: "Ginseng", abbr: "GI" },
  mandragora: { name: "Raiz de Mandrágora", abbr: "MR" },
  erva_moura: { name: "Erva-Moura", abbr: "EM" },
  seda_aranha: { name: "Seda de Aranha", abbr: "SA" },
  cinza_sulfurosa: { name: "Cinza Sulfurosa", abbr: "CS" },
});

/** Reference price of every reagent. */
export const REAGENT_PRICE = 2;

// By circle, at 1 to 8.
export const CIRCLE_NAMES = [
  "",
  "Primeiro",
  "Segundo",
  "Terceiro",
  "Quarto",
  "Quinto",
  "Sexto",
  "Sétimo",
  "Oitavo",
] as const;
/**
 * Index 0 is a filler that lets the circle itself be the index: circle 5 costs 14 mana. Without it
 * every circle would read its neighbour's figure.
 */
export const CIRCLE_MANA: readonly number[] = [0, 4, 6, 9, 11, 14, 20, 40, 50];
/** A cast never works at this skill, and always 40 above it. */
export const CIRCLE_MIN: readonly number[] = [0, -20, -6, 8, 22, 36, 50, 64, 78];
/**
 * Indexed in the same way, so a scroll of circle 4 stands at 45.
 */
export const SCROLL_PRICE: readonly number[] = [0, 12, 18, 30, 45, 90, 160, 320, 600];

/** Tier of the spellbook that holds a circle. */
export const spellTier = (circle: number): number =>
  circle <= 2 ? 1 : circle <= 4 ? 2 : circle <= 6 ? 3 : circle === 7 ? 4 : 5;

/**
 * Reverse lookup from abbreviation to reagent id, such as PN to perola_negra, built once so that
 * reading a cost needs no search through the reagents.
 */
const REAGENT_OF = new Map(Object.entries(REAGENTS).map(([id, { abbr }]) => [abbr, id]));

/** Reads a spell's cost, written as it is spoken: "MS GI AL". One of each. */
export function parseRegs(text: string): Amounts {
  // Filled by id, not by abbreviation: "MS GI AL" becomes musgo_sangue 1, ginseng 1, alho 1.
  const regs: { [reagent: string]: number } = {};
  // Splits at each single space, so a doubled space gives an empty piece, which matches no
  // reagent.
  for (const abbr of text.split(" ")) {
    const id = REAGENT_OF.get(abbr);
    // An abbreviation that no reagent has is passed over without an error. The amount is assigned,
    // not added up, so "MS MS" still costs one.
    if (id) regs[id] = 1;
  }
  return regs;
}

/**
 * Turns one positional row into a full definition. `more` is spread last, so a field given there
 * wins over the positional one. The form of `amt` follows the kind: damage, area and healing
 * spells give a pair of lowest and highest, while buffs and debuffs give one signed number. The
 * formatters below depend on that difference.
 */
const spell = (
  c: number,
  name: string,
  regs: string,
  kind: SpellKind,
  target: SpellDef["target"],
  color: number,
  more: Partial<SpellDef> = {},
): SpellDef => ({ c, name, regs: parseRegs(regs), kind, target, color, ...more });

/** Circle, name, reagents, kind, target, colour, and what the kind needs. */
export const SPELLS = table({
  desajeitar: spell(1, "Desajeitar", "MS EM", "debuff", "enemy", 0x9a7aff, { amt: -12, stat: "dex", dur: 40 }),
  criar_comida: spell(1, "Criar Comida", "AL GI MR", "food", "self", 0xffe08a),
  debilitar_mente: spell(1, "Debilitar Mente", "GI EM", "debuff", "enemy", 0x9a7aff, {
    amt: -12,
    stat: "int",
    dur: 40,
  }),
  curar: spell(1, "Curar", "AL GI SA", "heal", "ally", 0x6aff8a, { amt: [9, 15] }),
  seta_magica: spell(1, "Seta Mágica", "CS", "dmg", "enemy", 0xffa040, { amt: [3, 6], fx: "arrow" }),
  visao_noturna: spell(1, "Visão Noturna", "SA CS", "light", "self", 0xfff0a0, { dur: 300 }),
  armadura_reativa: spell(1, "Armadura Reativa", "AL SA CS", "reactive", "self", 0xffc860, { dur: 60 }),
  enfraquecer: spell(1, "Enfraquecer", "AL EM", "debuff", "enemy", 0x9a7aff, { amt: -12, stat: "str", dur: 40 }),

  agilidade: spell(2, "Agilidade", "MS MR", "buff", "ally", 0x6ad0ff, { amt: 12, stat: "dex", dur: 120 }),
  astucia: spell(2, "Astúcia", "MR EM", "buff", "ally", 0x6ad0ff, { amt: 12, stat: "int", dur: 120 }),
  curar_veneno: spell(2, "Curar Veneno", "AL GI", "cure", "ally", 0x9aff6a),
  ferir: spell(2, "Ferir", "EM SA", "dmg", "enemy", 0xb05aff, { amt: [5, 9], close: true, fx: "burst" }),
  protecao: spell(2, "Proteção", "AL GI CS", "protect", "self", 0xd0e0ff, { dur: 90 }),
  forca: spell(2, "Força", "MR EM", "buff", "ally", 0x6ad0ff, { amt: 12, stat: "str", dur: 120 }),

  bencao: spell(3, "Bênção", "AL MR", "buff", "ally", 0xfff08a, { amt: 10, stat: "all", dur: 120 }),
  bola_de_fogo: spell(3, "Bola de Fogo", "PN", "dmg", "enemy", 0xff7a22, { amt: [10, 15], fx: "fireball" }),
  envenenar: spell(3, "Envenenar", "EM", "poison", "enemy", 0x6aff3a, { fx: "burst" }),
  teleporte: spell(3, "Teleporte", "MS MR", "teleport", "self", 0x9ad0ff),

  cura_maior: spell(4, "Cura Maior", "AL GI MR SA", "heal", "ally", 0x6aff8a, { amt: [28, 40] }),
  raio: spell(4, "Raio", "MR CS", "dmg", "enemy", 0x9ad8ff, { amt: [14, 20], fx: "lightning" }),
  maldicao: spell(4, "Maldição", "AL EM CS", "debuff", "enemy", 0x7a3aff, { amt: -10, stat: "all", dur: 40 }),
  campo_de_fogo: spell(4, "Campo de Fogo", "PN SA CS", "field", "enemy", 0xff5a10, { dur: 10, dps: 6 }),
  retorno: spell(4, "Retorno", "PN MS MR", "recall", "self", 0x9a7aff),

  paralisar: spell(5, "Paralisar", "AL MR SA", "paralyze", "enemy", 0xc8b0ff, { dur: 5, fx: "burst" }),
  explosao_mental: spell(5, "Explosão Mental", "PN MR EM CS", "dmg", "enemy", 0xff6ad0, {
    amt: [15, 22],
    int: true,
    fx: "burst",
  }),
  invocar_criatura: spell(5, "Invocar Criatura", "MS MR SA", "summon", "self", 0xd0a0ff, {
    dur: 120,
    creature: ["lobo", "urso_pardo", "pantera"],
  }),
  reflexo_magico: spell(5, "Reflexo Mágico", "AL MR SA", "reflect", "self", 0x6aa8ff, { dur: 120 }),

  raio_energia: spell(6, "Raio de Energia", "PN EM", "dmg", "enemy", 0x8a6aff, { amt: [26, 34], fx: "ebolt" }),
  explosao: spell(6, "Explosão", "MS MR", "dmg", "enemy", 0xffa040, { amt: [26, 34], delay: 1.5, fx: "explosion" }),
  invisibilidade: spell(6, "Invisibilidade", "MS EM", "invis", "self", 0xa0c0ff, { dur: 30 }),

  corrente_relampagos: spell(7, "Corrente de Relâmpagos", "PN MS MR CS", "aoe", "enemy", 0x9ad8ff, {
    amt: [28, 36],
    radius: 5,
    fx: "chain",
  }),
  coluna_de_fogo: spell(7, "Coluna de Fogo", "SA CS", "dmg", "enemy", 0xff5a10, { amt: [42, 54], fx: "flamestrike" }),
  chuva_de_meteoros: spell(7, "Chuva de Meteoros", "MS MR SA CS", "aoe", "enemy", 0xff7a22, {
    amt: [26, 34],
    radius: 5,
    fx: "meteor",
  }),

  terremoto: spell(8, "Terremoto", "MS GI MR CS", "aoe", "self", 0xb08050, {
    amt: [34, 46],
    radius: 9,
    self: true,
    fx: "quake",
  }),
  ressurreicao: spell(8, "Ressurreição", "MS GI AL", "res", "pet", 0xfff0b0),
  elemental_fogo: spell(8, "Invocar Elemental do Fogo", "MS MR SA CS", "summon", "self", 0xff7a22, {
    dur: 180,
    creature: ["elemental_fogo"],
  }),
  vortice_energia: spell(8, "Vórtice de Energia", "PN MS MR EM", "summon", "self", 0x9a6aff, {
    dur: 60,
    creature: ["vortice"],
  }),
});

const STAT_WORD = { str: "de Força", dex: "de Destreza", int: "de Inteligência", all: "em todos os atributos" };

/**
 * A pair such as [9, 15] becomes "9–15". A single number or a missing amount leaves just the dash.
 */
const spread = ({ amt }: SpellDef): string => (Array.isArray(amt) ? `${amt[0]}–${amt[1]}` : "–");
/**
 * A spell without a stat gives an empty string, so "undefined" never reaches the text.
 */
const statWord = ({ stat }: SpellDef): string => (stat ? STAT_WORD[stat] : "");
/**
 * The counterpart of `spread` for single numbers: a pair or a missing amount counts as 0. The sign
 * is kept, so a debuff's −12 arrives here negative.
 */
const amount = ({ amt }: SpellDef): number => (typeof amt === "number" ? amt : 0);

/**
 * The mapped type demands an entry for every kind, so a kind added to `SpellKind` does not compile
 * until it has a sentence here. A kind that is unknown at run time gets an empty text from
 * `spellDesc`.
 */
const DESCRIBE: { readonly [kind in SpellKind]: (spell: SpellDef) => string } = {
  // The `close` flag adds the short range: ferir reads "Dano 5–9 de perto num inimigo."
  dmg: (s) => `Dano ${spread(s)}${s.close ? " de perto" : ""} num inimigo.`,
  aoe: (s) => `Dano ${spread(s)} em área.`,
  heal: (s) => `Cura ${spread(s)} de vida.`,
  buff: (s) => `+${amount(s)} ${statWord(s)} por ${s.dur}s.`,
  debuff: (s) =>
    `−${Math.abs(amount(s))} ${statWord(s)} ${s.stat === "all" ? "do" : "no"} alvo por ${s.dur}s (em você, treina Resistência).`,
  // From here down the sentences are fixed and ignore the spell. A duration, `dps` or creature
  // list changed in the catalogue does not alter them, so the wording has to be adjusted by hand
  // where it matters.
  poison: () => "Envenena o alvo.",
  paralyze: () => "Paralisa o alvo.",
  cure: () => "Cura o veneno.",
  protect: () => "Golpes não interrompem suas magias.",
  reflect: () => "Devolve a próxima magia inimiga.",
  reactive: () => "Devolve parte do dano corpo a corpo.",
  field: () => "Parede de fogo no chão.",
  summon: () => "Invoca uma criatura aliada.",
  teleport: () => "Teleporta a curta distância.",
  recall: () => "Volta à porta da sua ilha (sem ilha, à vila).",
  invis: () => "Fica invisível.",
  food: () => "Cria comida.",
  light: () => "Enxerga no escuro.",
  res: () => "Reanima um animal.",
};

/** One sentence on what a spell does. */
export const spellDesc = (spell: SpellDef): string => DESCRIBE[spell.kind]?.(spell) ?? "";
