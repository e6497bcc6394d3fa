/*
 * Holds tables of recipes for smithing, woodwork, tailoring, cooking and alchemy. Each craft has a
 * small function with its station and skill already filled in, and every row calls one of them to
 * build a plain recipe object when the module loads. What comes out is stored as a pair of item
 * and count, with a count of 1 unless the row gives another. Recipe ids must differ, while several
 * recipes may make the same item.
 */
import type { Amounts, RecipeDef } from "../types";

/** The recipes that are written out, craft by craft. The first recipe of an item says where it is repaired. */

type Maker = (id: string, diff: number, inputs: Amounts, item: string, count?: number) => RecipeDef;

/** A maker of recipes: id, difficulty, inputs, what comes out and how many. */
export const maker =
  (station: string, skill: string): Maker =>
  (id, diff, inputs, item, count = 1) => ({ id, station, skill, diff, in: inputs, out: [item, count] });

/**
 * The first argument is the station and the second the skill. Both are plain strings to the
 * compiler, so swapping them would raise no error.
 */
export const smith = maker("bigorna", "ferraria");
export const carpenter = maker("bancada", "carpintaria");
/**
 * Shares the bench with the carpenter but asks for another skill, so a bow row moved to carpenter
 * would still be made in the same place, yet call for the wrong craft.
 */
const bowyer = maker("bancada", "arcoaria");
export const tailor = maker("tear", "alfaiataria");
const cook = maker("fogueira", "culinaria");
/**
 * Milling uses the cook's skill at a station of its own.
 */
const mill = maker("moinho", "culinaria");
/**
 * The hand mill takes 3 trigo for 2 farinha, where the mill needs only 2.
 */
const handMill = maker("mo", "culinaria");
const brew = maker("alquimia", "alquimia");

/**
 * Amounts are written for iron, and recipeFor works out other metals from them: r_peit takes 18
 * lingote_ferro here, but 23 lingote_verita. Inputs beside the metal stay as they are, as the 2
 * couro of r_mcrav do in cobre. The position of rows counts too: recipes.test.ts expects r_adaga
 * at index 6 of the whole list and r_tab at 34, right after these 28 rows, so one more row here
 * shifts everything behind it.
 */
export const SMITHING: readonly RecipeDef[] = [
  smith("r_adaga", 0, { lingote_ferro: 3 }, "adaga"),
  smith("r_kryss", 25, { lingote_ferro: 8 }, "kryss"),
  smith("r_cutelo", 20, { lingote_ferro: 8 }, "cutelo"),
  smith("r_maca", 15, { lingote_ferro: 6 }, "maca"),
  smith("r_larga", 25, { lingote_ferro: 10 }, "espada_larga"),
  smith("r_cimit", 30, { lingote_ferro: 10 }, "cimitarra"),
  smith("r_katana", 45, { lingote_ferro: 8 }, "katana"),
  smith("r_longa", 40, { lingote_ferro: 12 }, "espada_longa"),
  smith("r_viking", 50, { lingote_ferro: 14 }, "espada_viking"),
  smith("r_marreta", 35, { lingote_ferro: 10 }, "marreta"),
  smith("r_mguerra", 60, { lingote_ferro: 16 }, "martelo_guerra"),
  smith("r_mbat", 55, { lingote_ferro: 14 }, "machado_batalha"),
  smith("r_mduplo", 65, { lingote_ferro: 12 }, "machado_duplo"),
  smith("r_alab", 75, { lingote_ferro: 18 }, "alabarda"),
  smith("r_forcado", 40, { lingote_ferro: 12 }, "forcado"),
  smith("r_escm", 30, { lingote_ferro: 12 }, "escudo_metal"),
  smith("r_elmo", 35, { lingote_ferro: 10 }, "elmo"),
  smith("r_cota", 45, { lingote_ferro: 16 }, "cota_malha"),
  smith("r_peit", 60, { lingote_ferro: 18 }, "peitoral"),
  smith("r_barda", 60, { lingote_ferro: 20, couro: 6 }, "barda"),
  smith("r_pmalha", 45, { lingote_ferro: 12 }, "perneiras_malha"),
  smith("r_lplacas", 50, { lingote_ferro: 6 }, "luvas_placas"),
  smith("r_soq", 20, { lingote_ferro: 6 }, "soqueira"),
  smith("r_mcrav", 50, { lingote_ferro: 10, couro: 2 }, "manopla_cravejada"),
  smith("r_bplacas", 55, { lingote_ferro: 8 }, "botas_placas"),
  smith("r_pplacas", 65, { lingote_ferro: 14 }, "perneiras_placas"),
  smith("r_pic", 10, { lingote_ferro: 4 }, "picareta"),
  smith("r_mferr", 0, { lingote_ferro: 4 }, "martelo_ferreiro"),
];

/**
 * Plain tabua stands for the wood that recipeFor replaces: r_arco goes from 8 tabua to 10
 * tabua_teixo, and its difficulty from 20 to 75. Ammunition comes out ten at a time and keeps its
 * inputs whatever wood is chosen, as r_vip does with ebano. Secondary inputs don't grow with the
 * wood, so r_bestap in ebano still takes 4 lingote_ferro.
 */
export const WOODWORK: readonly RecipeDef[] = [
  carpenter("r_porr", 0, { tabua: 3 }, "porrete"),
  carpenter("r_bast", 10, { tabua: 6 }, "bastao"),
  carpenter("r_cpast", 15, { tabua: 7 }, "cajado_pastor"),
  carpenter("r_cnod", 30, { tabua: 8, erva_azul: 1 }, "cajado_nodoso"),
  carpenter("r_carc", 65, { tabua: 14, erva_azul: 6, perola: 1 }, "cajado_arcano"),
  carpenter("r_escr", 10, { tabua: 8 }, "escudo_redondo"),
  carpenter("r_vara", 5, { tabua: 3 }, "vara"),
  bowyer("r_fle", 0, { tabua: 1, pena: 1 }, "flecha", 10),
  bowyer("r_vir", 10, { tabua: 1, pena: 1 }, "virote", 10),
  bowyer("r_flf", 50, { tabua: 1, pena: 1, lingote_ferro: 1 }, "flecha_farpada", 10),
  bowyer("r_vip", 55, { tabua: 1, pena: 1, lingote_ferro: 1 }, "virote_pesado", 10),
  bowyer("r_arcoc", 60, { tabua: 12, osso: 4 }, "arco_composto"),
  bowyer("r_arco", 20, { tabua: 8 }, "arco"),
  bowyer("r_besta", 45, { tabua: 10, lingote_ferro: 2 }, "besta"),
  bowyer("r_bestap", 70, { tabua: 14, lingote_ferro: 4 }, "besta_pesada"),
];

/**
 * Two of these rows form a chain: r_fiar turns 2 la into 3 tecido, and r_band turns each tecido
 * into 3 bandagem, so 2 la end as 9 bandagem.
 */
export const TAILORING: readonly RecipeDef[] = [
  tailor("r_band", 0, { tecido: 1 }, "bandagem", 3),
  tailor("r_capuz", 15, { couro: 4 }, "capuz_couro"),
  tailor("r_gibao", 30, { couro: 10 }, "gibao_couro"),
  tailor("r_luvas", 20, { couro: 3 }, "luvas_couro"),
  tailor("r_fiar", 0, { la: 2 }, "tecido", 3),
  tailor("r_soqc", 20, { couro: 5 }, "soqueira_couro"),
  tailor("r_botas", 25, { couro: 4 }, "botas_couro"),
  tailor("r_pcouro", 35, { couro: 8 }, "perneiras_couro"),
];

/**
 * Several items are made by more than one row, so the order within the table decides which recipe
 * is the first for an item: farinha comes from the mill before the hand mill, and pao without milk
 * before pao with it. Variants with leite or ovo yield one more than the plain row; r_pao gives 2
 * and r_pao_leite 3 from the same 2 farinha. A variant needs its own id even though its item
 * repeats.
 */
export const COOKING: readonly RecipeDef[] = [
  cook("r_pa", 0, { peixe: 1 }, "peixe_assado"),
  cook("r_tru", 10, { truta: 1 }, "peixe_assado", 2),
  cook("r_rob", 10, { robalo_salmoura: 1 }, "peixe_assado", 2),
  cook("r_pga", 15, { peixe_grande: 1 }, "peixe_assado", 3),
  cook("r_ca", 0, { carne_crua: 1 }, "carne_assada"),
  mill("r_farinha", 0, { trigo: 2 }, "farinha", 2),
  cook("r_pao", 10, { farinha: 2 }, "pao", 2),
  cook("r_torta", 35, { farinha: 1, carne_crua: 2 }, "torta_carne"),
  cook("r_caldo", 80, { esturjao: 1, raiz_brejo: 1, sal_cinza: 1 }, "caldo_brejo"),
  cook("r_banq", 95, { peixe_abissal: 1, carne_crua: 2, flor_gelo: 1 }, "banquete_cume"),
  cook("r_cerv", 25, { carne_crua: 2, erva_vermelha: 1 }, "carne_ervas"),
  cook("r_trer", 30, { truta: 1, erva_azul: 1 }, "truta_ervas"),
  cook("r_rber", 30, { robalo_salmoura: 1, erva_azul: 1 }, "truta_ervas"),
  cook("r_cost", 50, { carne_crua: 3, sal_cinza: 1 }, "costela_cinza"),
  cook("r_ens3", 55, { peixe_grande: 1, sal_cinza: 1, erva_azul: 1 }, "ensopado"),
  cook("r_pviag", 45, { farinha: 2, sal_cinza: 1 }, "pao_viagem", 2),
  cook("r_pao_leite", 15, { farinha: 2, leite: 1 }, "pao", 3),
  cook("r_torta_ovo", 40, { farinha: 1, carne_crua: 2, ovo: 1 }, "torta_carne", 2),
  cook("r_pviag_ovo", 50, { farinha: 2, sal_cinza: 1, ovo: 1, leite: 1 }, "pao_viagem", 3),
  handMill("r_farinha_mo", 0, { trigo: 3 }, "farinha", 2),
  cook("r_guis", 70, { carne_crua: 3, raiz_brejo: 1, sal_cinza: 1 }, "guisado_brejo"),
  cook("r_tbrej", 75, { farinha: 2, esturjao: 1, raiz_brejo: 1 }, "torta_brejo"),
  cook("r_assc", 90, { carne_crua: 4, flor_gelo: 1, sal_cinza: 1 }, "assado_cume"),
  cook("r_sopa", 95, { peixe_abissal: 1, flor_gelo: 1, sal_cinza: 1 }, "sopa_abissal"),
  cook("r_pcume", 90, { farinha: 2, flor_gelo: 1, carne_crua: 1 }, "pao_cume"),
];

/**
 * Rows aren't sorted by difficulty: r_vig at 25 follows r_pvm at 50. Sorting them would change
 * positions in the whole list, where r_pv is expected at index 87 and r_mach at 98, just after
 * these 11.
 */
export const ALCHEMY: readonly RecipeDef[] = [
  brew("r_pv", 0, { erva_vermelha: 2 }, "pocao_vida"),
  brew("r_pc", 10, { alho: 2 }, "pocao_cura"),
  brew("r_pm", 20, { erva_azul: 2 }, "pocao_mana"),
  brew("r_pvm", 50, { erva_vermelha: 4, ginseng: 2 }, "pocao_vida_maior"),
  brew("r_vig", 25, { alho: 1, erva_azul: 1 }, "pocao_vigor"),
  brew("r_agi", 40, { musgo_sangue: 3 }, "pocao_agilidade"),
  brew("r_for", 45, { mandragora: 3 }, "pocao_forca"),
  brew("r_exp", 60, { cinza_sulfurosa: 3, erva_vermelha: 1 }, "pocao_explosiva"),
  brew("r_agim", 70, { musgo_sangue: 4, raiz_brejo: 1 }, "pocao_agilidade_maior"),
  brew("r_pmm", 75, { erva_azul: 4, raiz_brejo: 2 }, "pocao_mana_maior"),
  brew("r_pvs", 95, { erva_vermelha: 4, flor_gelo: 2 }, "pocao_vida_suprema"),
];
