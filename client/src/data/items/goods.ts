/*
 * Declares deeds, raw materials, potions, seeds and ammunition as tables of item definitions. Rows
 * that pile up go through makers bound to one item type, while the others are written out whole
 * and carry no stack flag. The tables are pure data: prices, weights and flags set here feed the
 * selling, weight and naming rules elsewhere. One description takes its percentage from the
 * gathering constants, so that text and chance cannot drift apart.
 */
import type { ItemDef, ItemType } from "../types";
import { SAL_CINZA } from "./gathering";

/** Everything else that the catalogue writes out, in runs that follow its order. */

const item = (def: ItemDef): ItemDef => def;

/** A maker of stackable items: name, price, weight and what else they have. */
const stackable =
  (type: ItemType) =>
  (name: string, price: number, w: number, more: Partial<ItemDef> = {}): ItemDef => ({
    name,
    type,
    price,
    w,
    stack: true,
    ...more,
  });
/**
 * The first call fixes the type and returns the maker for a row, so a table row gives just name,
 * price, weight and extras. The extras come last in the spread and can override anything before
 * them, even the stack flag.
 */
const resource = stackable("resource");
const valuable = stackable("valuable");
const chart = stackable("chart");
const bandage = stackable("bandage");
const potion = stackable("potion");
/**
 * The type is "throw", a reserved word that cannot name a constant, hence the different name here.
 */
const throwing = stackable("throw");
const seed = stackable("seed");
const ammo = stackable("ammo");

/**
 * None of these has a stack flag. The two marked legado still need their ids: a saved piece whose
 * id is gone from the catalogue is named "?" and sells for 0. Without nosell a deed does sell, at
 * 0.4 of its price, so 7500 gives 3000 before the vendor's factor.
 */
export const DEEDS = {
  escritura_cabana: item({ name: "Escritura: Ilha (Cabana)", type: "deed", price: 7500, w: 1 }),
  escritura_casa: item({
    name: "Escritura: Casa de Pedra e Enxaimel (antiga)",
    type: "deed",
    price: 18000,
    w: 1,
    legado: true,
  }),
  escritura_torre: item({ name: "Escritura: Torre de Pedra (antiga)", type: "deed", price: 45000, w: 1, legado: true }),
  planta_casa: item({ name: "Planta: Casa de Pedra", type: "deed", price: 8000, w: 1 }),
  planta_torre: item({ name: "Planta: Torre de Pedra", type: "deed", price: 22000, w: 1 }),
};

/**
 * The discount for raw goods looks for an id with an underscore, such as tora_ebano, so these two
 * plain ids sell at the normal 0.4. That gives 1.2 for the log, floored to 1, and 0.8 for the
 * board, which the minimum lifts to 1.
 */
export const PLAIN_WOOD = {
  tora: resource("Tora", 3, 2, { tier: 1, mat: "pinho" }),
  tabua: resource("Tábua", 2, 1, { tier: 1, mat: "pinho" }),
};

/** Herbs, fish, hides and what else the land gives; sheets and charts. */
export const GATHERED = {
  erva_vermelha: resource("Erva Vermelha", 3, 0.1),
  erva_azul: resource("Erva Azul", 4, 0.1),
  raiz_brejo: resource("Raiz do Brejo", 30, 0.2, { tier: 4, iconOf: "mandragora" }),
  flor_gelo: resource("Flor de Gelo", 60, 0.2, { tier: 5, iconOf: "erva_azul" }),
  peixe: resource("Peixe", 3, 1, { tier: 1 }),
  truta: resource("Truta Prateada", 6, 1, { tier: 2 }),
  robalo_salmoura: resource("Robalo-de-Salmoura", 6, 1, { tier: 2, iconOf: "truta" }),
  peixe_grande: resource("Peixe Grande", 12, 3, { tier: 3 }),
  esturjao: resource("Esturjão", 25, 4, { tier: 4 }),
  peixe_abissal: resource("Peixe Abissal", 50, 4, { tier: 5 }),
  carne_crua: resource("Carne Crua", 3, 1),
  couro: resource("Couro", 5, 1, { tier: 1, mat: "couro" }),
  couro_grosso: resource("Couro Grosso", 9, 1, { tier: 2, mat: "grosso" }),
  couro_selvagem: resource("Couro Selvagem", 15, 1, { tier: 3, mat: "selvagem" }),
  couro_escamado: resource("Couro Escamado", 25, 1, { tier: 4, mat: "escamado" }),
  couro_draconico: resource("Couro Dracônico", 60, 1, { tier: 5, mat: "draconico" }),
  tecido: resource("Tecido", 3, 0.1),
  pena: resource("Pena", 1, 0.1),
  osso: resource("Osso", 2, 1),
  perola: valuable("Pérola", 150, 0.1, {
    onde: "Pesca: rara em qualquer água; bem mais no mar da Costa de Salmoura e no Recife",
  }),
  pergaminho_branco: resource("Pergaminho em Branco", 5, 0.1),
  carta_local: chart("Mapa Local", 6, 0.1, { iconOf: "mapa_1" }),
  carta_regiao: chart("Mapa da Região", 12, 0.1, { iconOf: "mapa_2" }),
  carta_nautica: chart("Carta Náutica", 18, 0.1, { iconOf: "mapa_3" }),
  mapa_mundi: chart("Mapa-Múndi", 24, 0.1, { iconOf: "mapa_4" }),
};

/**
 * The weight of barda is also what a stowed animal gains when it wears barding: a horse goes from
 * 8 to 23. A stored animal needs nosell, because a price of 0 alone would still sell for the
 * minimum of 1 gold. Its name and weight here serve when the piece holds no known animal;
 * otherwise both come from the creature.
 */
export const CARRIED = {
  bandagem: bandage("Bandagem", 2, 0.1),
  barda: item({ name: "Barda", type: "barding", price: 1100, w: 15, metal: true, look: "metal", iconOf: "peitoral" }),
  animal: item({ name: "Animal guardado", type: "pet", price: 0, w: 3, nosell: true }),
};

/**
 * The percentage for sal_cinza is computed, 0.2 giving 20, and rounding hides float noise. The
 * other percentages in these descriptions are typed text and follow no constant, so they must be
 * edited by hand. Esterco and filhote cost 0 and carry nosell, or the minimum price would make
 * them worth 1 gold each. A filhote weighs its w of 2 whatever quantity or animal the piece holds.
 */
export const POTIONS_AND_CROPS = {
  sal_cinza: resource("Sal de Cinza", 8, 0.2, {
    tier: 3,
    iconOf: "cinza_sulfurosa",
    onde: `Mineração: ${Math.round(SAL_CINZA * 100)}% de chance extra a cada minério tirado de rocha em Cinzaterra`,
  }),
  pocao_vida: potion("Poção de Vida", 30, 1, { heal: 40 }),
  pocao_vida_maior: potion("Poção Maior de Vida", 80, 1, { heal: 90 }),
  pocao_vida_suprema: potion("Poção Suprema de Vida", 220, 1, { heal: 150, tier: 5, iconOf: "pocao_vida_maior" }),
  pocao_mana: potion("Poção de Mana", 30, 1, { mana: 40 }),
  pocao_vigor: potion("Poção de Vigor", 25, 1, { stam: 60, iconOf: "pocao_mana" }),
  pocao_agilidade: potion("Poção de Agilidade", 60, 1, {
    buff: { stat: "dex", amt: 10, dur: 120 },
    iconOf: "pocao_cura",
  }),
  pocao_forca: potion("Poção de Força", 60, 1, { buff: { stat: "str", amt: 10, dur: 120 }, iconOf: "pocao_vida" }),
  pocao_agilidade_maior: potion("Poção Maior de Agilidade", 160, 1, {
    buff: { stat: "dex", amt: 20, dur: 120 },
    tier: 4,
    iconOf: "pocao_cura",
  }),
  pocao_explosiva: throwing("Poção Explosiva", 70, 1, {
    dmg: [18, 28],
    radius: 3,
    range: 8,
    iconOf: "pocao_vida_maior",
  }),
  farinha: resource("Farinha", 2, 0.5, { iconOf: "tecido" }),
  trigo: resource("Trigo", 1, 0.3),
  semente_trigo: seed("Semente de Trigo", 1, 0.05, {
    iconOf: "trigo",
    onde: "Colheita nos Trigais de Varga: 10% de chance a cada feixe; e a sua própria colheita na ilha",
  }),
  semente_nabo: seed("Semente de Nabo", 1, 0.05, { iconOf: "trigo", onde: "A sua própria colheita na ilha" }),
  semente_erva_vermelha: seed("Semente de Erva Vermelha", 2, 0.05, {
    iconOf: "erva_vermelha",
    onde: "Moitas de erva vermelha no mundo: 5% de chance a cada colheita; e a sua própria colheita na ilha",
  }),
  semente_erva_azul: seed("Semente de Erva Azul", 2, 0.05, {
    iconOf: "erva_azul",
    onde: "Moitas de erva azul no mundo: 5% de chance a cada colheita; e a sua própria colheita na ilha",
  }),
  muda_alho: seed("Muda de Alho", 6, 0.1, {
    iconOf: "alho",
    onde: "Moitas de erva: 10% de chance quando vem o alho extra; e a sua própria colheita na ilha",
  }),
  muda_ginseng: seed("Muda de Ginseng", 6, 0.1, {
    iconOf: "ginseng",
    onde: "Moitas de erva: 10% de chance quando vem o ginseng extra; e a sua própria colheita na ilha",
  }),
  muda_mandragora: seed("Muda de Mandrágora", 6, 0.1, {
    iconOf: "mandragora",
    onde: "Moitas de erva: 10% de chance quando vem a mandrágora extra; e a sua própria colheita na ilha",
  }),
  muda_erva_moura: seed("Muda de Erva-Moura", 6, 0.1, {
    iconOf: "erva_moura",
    onde: "Moitas de erva: 10% de chance quando vem a erva-moura extra; e a sua própria colheita na ilha",
  }),
  nabo: resource("Nabo", 1, 0.5, {
    iconOf: "erva_vermelha",
    onde: "Plantação da ilha pessoal (Culinária): ração dos animais do curral",
  }),
  ovo: resource("Ovo", 2, 0.1, {
    iconOf: "pena",
    onde: "Curral da ilha pessoal: a galinha adulta e alimentada põe 1 por dia",
  }),
  leite: resource("Leite", 2, 1, {
    iconOf: "pocao_cura",
    onde: "Curral da ilha pessoal: a vaca adulta e alimentada dá 2 por dia",
  }),
  la: resource("Lã", 2, 0.2, {
    iconOf: "tecido",
    onde: "Curral da ilha pessoal: a ovelha adulta e alimentada dá 1 por dia (tosquiar com tesoura)",
  }),
  esterco: resource("Esterco", 0, 1, {
    nosell: true,
    iconOf: "farinha",
    onde: "Curral da ilha pessoal: cada adulto alimentado deixa no cocho (a galinha, meio por dia). Aduba uma cova plantada",
  }),
  filhote: item({ name: "Filhote", type: "pet", price: 0, w: 2, nosell: true, iconOf: "animal" }),
};

/**
 * A special projectile names its plain kind in ammoOf, and that id must exist in the catalogue.
 * Its dmg is a single number, while the explosive potion and the weapons use a pair, so code that
 * reads dmg has to tell the two shapes apart. Ammunition takes no material: a mat on such a piece
 * changes neither its name nor its tier.
 */
export const REMEDIES_AND_AMMO = {
  pocao_mana_maior: potion("Poção Maior de Mana", 120, 1, { mana: 90, tier: 4, iconOf: "pocao_mana" }),
  pocao_cura: potion("Poção de Cura (antídoto)", 25, 1, { cure: true }),
  flecha: ammo("Flecha", 1, 0.1),
  virote: ammo("Virote", 1, 0.1),
  flecha_farpada: ammo("Flecha Farpada", 3, 0.1, { ammoOf: "flecha", dmg: 3, iconOf: "flecha" }),
  virote_pesado: ammo("Virote Pesado", 3, 0.1, { ammoOf: "virote", dmg: 3, iconOf: "virote" }),
};
