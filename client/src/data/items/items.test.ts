/*
 * Checks the assembled catalogue rather than the rules that read it. One test fixes the complete
 * sequence of ids, another samples fields from finished rows, and the last looks at properties
 * that span many items, such as meal coverage. Adding, removing or moving an item therefore means
 * editing the id list at the bottom, at the same position.
 */
import { expect, test } from "vitest";
import { ITEMS, POWER_GROUPS, powerPool, SPELLS } from "..";

test("the order of the items, which listings, random picks and ties follow", () => {
  // Scrolls and powers are derived from the spell and skill tables, so a new spell needs no edit
  // to the list below, but its place among the spells sets its place here.
  const scrolls = Object.keys(SPELLS).map((id) => `perg_${id}`);
  const powers = Object.values(POWER_GROUPS).flatMap((skills) => skills.map((id) => `poder_${id}`));
  // Comparing arrays of keys checks order as well as content, which comparing the objects
  // themselves would not.
  expect(Object.keys(ITEMS)).toEqual([...ORDER.split(" "), ...scrolls, ...powers]);
});

// The tiered tools show the price multiplier at work: the pickaxe costs 25, so tier 5 is 25 × 80 =
// 2000, and the grimoire at tier 4 is 25 × 35 = 875. The sal_cinza row guards the percentage that
// is built into its text, 0.2 becoming 20%.
test.each([
  ["tabua", { price: 2, mat: "pinho", tier: 1, stack: true }],
  ["tora_ebano", { name: "Tora de Ébano", price: 30, w: 2, tier: 5, mat: "ebano" }],
  ["lingote_ouro", { name: "Lingote de Ouro", price: 37, tier: 3 }],
  ["mapa_3", { name: "Mapa do Tesouro (veterano)", price: 360, level: 3 }],
  ["perola_negra", { type: "reagent", price: 2 }],
  ["picareta_5", { name: "Picareta Lendária", price: 2000, w: 10, tool: "mineracao", tier: 5 }],
  ["serrote_2", { type: "tool", price: 120, w: 3, tool: "carpintaria", tier: 2 }],
  ["grimorio_4", { type: "book", price: 875, tool: "magia", tier: 4 }],
  ["martelo_ferreiro_4", { type: "weapon", price: 1050, dmg: [6, 8], spd: 40, tool: "ferraria", tier: 4, w: 8 }],
  ["colar_5", { price: 6000, bonus: { int: 10 }, w: 0.2, fixo: true }],
  ["manto_int_4", { name: "Manto Escamado da Inteligência", armor: 4, bonus: { int: 4 }, iconOf: "manto_for_4" }],
  ["perg_terremoto", { name: "Pergaminho: Terremoto", price: 600, w: 0.1, circle: 8 }],
  ["poder_pesca", { name: "Pergaminho de Poder: Pesca (+5)", price: 2000, iconOf: "poder_espadas" }],
  ["sal_cinza", { onde: "Mineração: 20% de chance extra a cada minério tirado de rocha em Cinzaterra" }],
])("%s", (id, wanted) => {
  // The match is partial: fields that a row does not list may hold anything, so a wrong extra
  // field passes unnoticed here.
  expect(ITEMS[id]).toMatchObject(wanted);
});

test("what has its own icon, lies alone in the bag or takes a meal's time", () => {
  // An absent key is what counts, since the other powers, such as poder_pesca, borrow this one's
  // icon through iconOf.
  expect(ITEMS["poder_macas"]).not.toHaveProperty("iconOf");
  expect(ITEMS["mapa_3"]).not.toHaveProperty("stack");
  expect(powerPool()).toHaveLength(12);
  // The seconds are repeated by hand instead of imported, so that a slip in the food table cannot
  // confirm itself.
  const seconds = { 1: 600, 2: 900, 3: 1200, 4: 1800, 5: 1800 } as { [tier: number]: number };
  // Drops the items without a meal and keeps the item's own tier beside it, to compare with the
  // meal's below.
  const meals = Object.values(ITEMS).flatMap(({ tier, meal }) => (meal ? [{ tier, meal }] : []));
  // Three families times five tiers: 13 pairs come from the ordinary foods and 2 from the feasts.
  // A set counts distinct pairs, so a missing one lowers the size, while a second meal of the same
  // pair would not show.
  expect(new Set(meals.map(({ meal }) => meal.fam + meal.tier)).size).toBe(15);
  for (const { tier, meal } of meals) expect([meal.tier, meal.dur]).toEqual([tier, seconds[meal.tier]]);
});

/**
 * Being declared below the tests is fine, as their bodies run after the whole module has loaded.
 * Each chunk but the last must end in a space, or two ids would fuse into one when the text is
 * split. The list stops at chave_osso because the scrolls and powers are appended by the test.
 */
const ORDER =
  "punhos soqueira_couro soqueira manopla_cravejada espada_larga cutelo katana espada_longa cimitarra " +
  "espada_viking machado_batalha machado_duplo alabarda machado_grul montante_sentinela cajado_lodo " +
  "manoplas_basalto porrete maca marreta martelo_guerra martelo_ferreiro bastao cajado_nodoso cajado_arcano " +
  "cajado_pastor adaga kryss lanca_curta lanca forcado arco arco_composto besta besta_pesada escudo_redondo " +
  "escudo_metal tocha capuz_couro elmo elmo_grakk gibao_couro cota_malha peitoral luvas_couro perneiras_couro " +
  "botas_couro perneiras_malha luvas_placas perneiras_placas botas_placas machado picareta vara tesoura " +
  "grimorio escritura_cabana escritura_casa escritura_torre planta_casa planta_torre tora tabua tora_carvalho " +
  "tabua_carvalho tora_freixo tabua_freixo tora_teixo tabua_teixo tora_ebano tabua_ebano minerio_ferro " +
  "lingote_ferro minerio_cobre lingote_cobre minerio_bronze lingote_bronze minerio_verita lingote_verita " +
  "minerio_valorita lingote_valorita minerio_ouro lingote_ouro erva_vermelha erva_azul raiz_brejo flor_gelo " +
  "peixe truta robalo_salmoura peixe_grande esturjao peixe_abissal carne_crua couro couro_grosso " +
  "couro_selvagem couro_escamado couro_draconico tecido pena osso perola pergaminho_branco carta_local " +
  "carta_regiao carta_nautica mapa_mundi mapa_1 mapa_2 mapa_3 mapa_4 mapa_5 perola_negra musgo_sangue alho " +
  "ginseng mandragora erva_moura seda_aranha cinza_sulfurosa bandagem barda animal peixe_assado carne_assada " +
  "ensopado pao carne_ervas truta_ervas costela_cinza pao_viagem guisado_brejo torta_brejo assado_cume " +
  "sopa_abissal pao_cume sal_cinza pocao_vida pocao_vida_maior pocao_vida_suprema pocao_mana pocao_vigor " +
  "pocao_agilidade pocao_forca pocao_agilidade_maior pocao_explosiva farinha trigo semente_trigo semente_nabo " +
  "semente_erva_vermelha semente_erva_azul muda_alho muda_ginseng muda_mandragora muda_erva_moura nabo ovo " +
  "leite la esterco filhote torta_carne caldo_brejo banquete_cume pocao_mana_maior pocao_cura flecha virote " +
  "flecha_farpada virote_pesado picareta_2 picareta_3 picareta_4 picareta_5 machado_2 machado_3 machado_4 " +
  "machado_5 vara_2 vara_3 vara_4 vara_5 tesoura_2 tesoura_3 tesoura_4 tesoura_5 martelo_ferreiro_2 " +
  "martelo_ferreiro_3 martelo_ferreiro_4 martelo_ferreiro_5 serrote_2 serrote_3 serrote_4 serrote_5 grimorio_2 " +
  "grimorio_3 grimorio_4 grimorio_5 anel_for_1 anel_des_1 colar_1 manto_for_1 manto_des_1 manto_int_1 " +
  "anel_for_2 anel_des_2 colar_2 manto_for_2 manto_des_2 manto_int_2 anel_for_3 anel_des_3 colar_3 manto_for_3 " +
  "manto_des_3 manto_int_3 anel_for_4 anel_des_4 colar_4 manto_for_4 manto_des_4 manto_int_4 anel_for_5 " +
  "anel_des_5 colar_5 manto_for_5 manto_des_5 manto_int_5 amago_verita amago_valorita chave_osso";
