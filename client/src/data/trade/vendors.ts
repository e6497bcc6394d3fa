/*
 * Holds who sells what, in which lot sizes and at which factors, and turns that into the two
 * numbers a trade needs. The stocks are put together while the module loads, from the spell and
 * reagent tables and from lists that several vendors share, so those lists must stand above the
 * vendor table. Buying multiplies an item's reference price by its lot size and the vendor's
 * markup; selling reads only the vendor's factor for that item. Neither lookup checks the vendor's
 * stock, and both fall back to a factor of 1 where a table has no entry.
 */
import { roundHalfUp } from "../../base/numbers";
import { table, tableOf } from "../../base/table";
import { REAGENTS, SPELLS } from "../hero/spells";
import { ITEMS } from "../items/items";
import type { VendorDef } from "../types";

/**
 * Every reagent in the spell data is sold in lots of ten and joins the stock of Selene, Benedita
 * and all outposts built on the shared lists. A new reagent therefore needs no edit here. This
 * must come before the lot sizes and the stocks, which read it while the module loads.
 */
const reagents = Object.keys(REAGENTS);
/** Scrolls of the lower four circles. */
const scrolls = Object.entries(SPELLS).flatMap(([id, spell]) => (spell.c <= 4 ? `perg_${id}` : []));

/** Units that one purchase gives; 1 for everything else. */
export const BULK = tableOf<number>()({
  flecha: 20,
  virote: 20,
  bandagem: 10,
  farinha: 10,
  ...Object.fromEntries(reagents.map((id) => [id, 10])),
  pergaminho_branco: 5,
  tecido: 10,
  pena: 10,
  semente_trigo: 10,
  semente_nabo: 10,
  semente_erva_vermelha: 10,
  semente_erva_azul: 10,
  muda_alho: 5,
  muda_ginseng: 5,
  muda_mandragora: 5,
  muda_erva_moura: 5,
});

// ---- what several vendors sell alike --------------------------------------------------------------------------------

const SMITH = [
  ...["adaga", "soqueira", "kryss", "cutelo", "espada_larga", "katana", "maca", "porrete"],
  ...["lanca_curta", "lanca", "bastao", "arco", "besta", "escudo_redondo", "escudo_metal"],
  ...["capuz_couro", "gibao_couro", "luvas_couro", "perneiras_couro", "botas_couro"],
  ...["elmo", "cota_malha", "perneiras_malha", "martelo_ferreiro"],
];
/**
 * The common tail of both outpost lists. An item added here appears at seven vendors at once:
 * Odete, Quitéria and Iolanda through the nearer list, Tomé, Ivar, Dagmar and Abílio through the
 * farther one.
 */
const FOOD_AND_SHOT = ["flecha", "virote", "pao", "carne_assada", ...reagents, "tecido"];
/** Outposts of the orderly regions. */
const OUTPOST = ["tocha", "bandagem", "pocao_vida", "pocao_cura", "pocao_vigor", ...FOOD_AND_SHOT];
/** Outposts at the edge of the lawless ones: greater healing too. */
const FAR_OUTPOST = [
  ...["tocha", "bandagem", "pocao_vida", "pocao_vida_maior", "pocao_cura", "pocao_vigor"],
  ...FOOD_AND_SHOT,
];
/**
 * Rui's stock is this very array, while Iara spreads it into a new one to add a seed. An item
 * added here reaches both stables.
 */
const STABLE = ["carne_assada", "bandagem", "cajado_pastor", "barda"];
/**
 * Gold for each young animal, the same table at both stables. Mounts are priced by each vendor
 * instead: a cavalo costs 550 at Rui's and 600 at Iara's. These keys are creature types, and the
 * sums already stand for one animal, with no lot size or markup in them.
 */
const FARM_YOUNG = table({ galinha: 20, ovelha: 80, vaca: 200 });

/** The traders of the town and the outposts. */
export const VENDORS = tableOf<VendorDef>()({
  tobias: {
    name: "Mercador Tobias",
    role: "mercador",
    desc: "Provisões e ferramentas",
    stock: [
      ...["tocha", "machado", "picareta", "vara", "tesoura", "machado_2", "picareta_2", "vara_2"],
      ...["bandagem", "tecido", "pena", "flecha", "virote", "farinha", "pao", "carne_assada"],
      ...["pergaminho_branco", "tora", "semente_trigo", "semente_nabo"],
    ],
  },
  bruna: { name: "Ferreira Bruna", role: "ferreiro", desc: "Armas e armaduras", stock: SMITH },
  selene: {
    name: "Maga Selene",
    role: "arcano",
    desc: "Reagentes, grimórios e pergaminhos",
    stock: [
      ...["grimorio", "grimorio_2", ...reagents, "pergaminho_branco"],
      ...["pocao_vida", "pocao_mana", "pocao_cura", "cajado_nodoso"],
      ...["semente_erva_vermelha", "semente_erva_azul"],
      ...["muda_alho", "muda_ginseng", "muda_mandragora", "muda_erva_moura"],
      ...scrolls,
    ],
  },
  lia: {
    name: "Arquiteta Lia",
    role: "arquiteto",
    desc: "Escritura da ilha e plantas de melhoria",
    stock: ["escritura_cabana", "planta_casa", "planta_torre"],
  },
  rui: {
    name: "Cavalariço Rui",
    role: "estabulo",
    desc: "Estábulo: montarias domadas, filhotes e bardas",
    stock: STABLE,
    pets: table({ cavalo: 550, lhama: 420, bufalo: 950 }),
    farm: FARM_YOUNG,
  },
  odete: {
    name: "Vivandeira Odete",
    role: "mercador",
    desc: "Suprimentos do posto de Cinzaterra",
    post: "ash",
    priceMult: 1.25,
    repair: 1.5,
    stock: OUTPOST,
    buyMult: table({ pao: 1.3, carne_assada: 1.3, torta_carne: 1.3, bandagem: 1.3 }),
  },
  tome: {
    name: "Barqueiro Tomé",
    role: "mercador",
    desc: "Suprimentos das palafitas do Pântano",
    post: "swamp",
    priceMult: 1.5,
    repair: 1.5,
    stock: FAR_OUTPOST,
    buyMult: table({ couro_escamado: 1.2, raiz_brejo: 1.2 }),
  },
  ivar: {
    name: "Sentinela Ivar",
    role: "mercador",
    desc: "Suprimentos do fortim dos Picos",
    post: "ice",
    priceMult: 1.75,
    repair: 1.5,
    stock: FAR_OUTPOST,
    buyMult: table({ flor_gelo: 1.2, couro_draconico: 1.2 }),
  },
  dagmar: {
    name: "Vivandeira Dagmar",
    role: "mercador",
    desc: "Suprimentos da Atalaia Calada",
    post: "ermo",
    priceMult: 1.9,
    repair: 1.5,
    stock: FAR_OUTPOST,
    buyMult: table({ flor_gelo: 1.2, couro_draconico: 1.25 }),
  },
  quiteria: {
    name: "Herbolária Quitéria",
    desc: "Suprimentos da Vila do Musgo",
    post: "brenhas",
    priceMult: 1.2,
    repair: 1.5,
    stock: [...OUTPOST, "machado", "semente_erva_vermelha", "semente_erva_azul"],
    buyMult: table({ erva_azul: 1.2, erva_vermelha: 1.2, couro: 1.15 }),
  },
  benedita: {
    name: "Mercadora Benedita",
    role: "mercador",
    desc: "Provisões da praça de Varga",
    post: "varga",
    priceMult: 1.2,
    repair: 1.5,
    stock: [
      ...["tocha", "machado", "picareta", "vara", "tesoura", "bandagem"],
      ...["pocao_vida", "pocao_cura", "pocao_vigor", "flecha", "virote", "tecido", "pena"],
      ...reagents,
      "pergaminho_branco",
    ],
    buyMult: table({ couro_selvagem: 1.15, minerio_bronze: 1.1, lingote_bronze: 1.1 }),
    at: {
      x: -2621.4,
      z: 6.6,
      rot: 2.0955,
      look: { sex: "female", cloth: 0x5a3a24, hair: 0x2a1a10, mantle: 0x7a5a30, cape: 0x2a2018 },
    },
  },
  anacleto: {
    name: "Moleiro Anacleto",
    role: "mercador",
    desc: "Grão, farinha e pão do moinho",
    post: "varga",
    priceMult: 1.1,
    stock: [
      ...["farinha", "pao", "carne_assada", "peixe_assado"],
      ...["bandagem", "tocha", "semente_trigo", "semente_nabo"],
    ],
    buyMult: table({ trigo: 1.4, farinha: 1.2, carne_crua: 1.15 }),
    at: {
      x: -2598.6,
      z: 6.6,
      rot: -2.0955,
      look: { cloth: 0x6a5a40, hair: 0x5a4a38, beard: true, mantle: 0x9a8a68 },
    },
  },
  galdino: {
    name: "Ferreiro Galdino",
    role: "ferreiro",
    desc: "Armas, armaduras e reparo na forja de Varga",
    post: "varga",
    priceMult: 1.15,
    repair: 1.25,
    stock: SMITH,
    at: {
      x: -2585,
      z: 14,
      rot: -Math.PI / 2,
      look: { cloth: 0x4a3020, hair: 0x1a1410, beard: true },
      held: ["hammer", null],
    },
  },
  iara: {
    name: "Domadora Iara",
    role: "estabulo",
    desc: "Estábulo de Varga: montarias domadas e bardas",
    post: "varga",
    stock: [...STABLE, "semente_nabo"],
    pets: table({ cavalo: 600, lhama: 450, bufalo: 1000 }),
    farm: FARM_YOUNG,
    at: {
      x: -2632,
      z: 17,
      rot: 2.23,
      look: { sex: "female", cloth: 0x4a4a2a, hair: 0x3a2414, mantle: 0x6a4a28 },
    },
  },
  abilio: {
    name: "Vivandeiro Abílio",
    desc: "Suprimentos do Bastião Rubro",
    post: "desfiladeiro",
    priceMult: 1.5,
    repair: 1.5,
    stock: FAR_OUTPOST,
    buyMult: table({ minerio_verita: 1.15 }),
  },
  iolanda: {
    name: "Salgadeira Iolanda",
    role: "mercador",
    desc: "Suprimentos do Porto de Salmoura",
    post: "coast",
    priceMult: 1.15,
    repair: 1.5,
    stock: [...OUTPOST, "vara"],
    buyMult: table({ truta: 1.3, robalo_salmoura: 1.3, carne_crua: 1.2 }),
  },
});

/** Gold for one purchase, which gives `BULK` units. Null for what is no item: nobody can buy it. */
export function vendorPrice(item: string, vendor?: string | null): number | null {
  // The item is looked up before anything else, so an unknown id ends in null whatever vendor is
  // named.
  const def = ITEMS[item];
  // The test is on the entry and not on its price, so an item priced at 0 still gets a number.
  // Callers must keep null, which means no sale, apart from a price of 0.
  if (!def) return null;
  // Rounding comes once, on the whole lot. Ten bandages at 2 gold with Ivar's 1.75 make 35;
  // rounding each one first would turn 3.5 into 4 and the lot into 40. The helper also has to lift
  // results that floating point leaves just under a half: 90 × 1.15 must give 104, where
  // Math.round would give 103. An unknown vendor adds no markup.
  return roundHalfUp(def.price * (BULK[item] ?? 1) * (VENDORS[vendor ?? ""]?.priceMult ?? 1));
}

/** The vendor's factor on what it pays the player for an item. */
export function vendorSellMult(item: string, vendor?: string | null): number {
  // The chain ends at 1 when the vendor is unknown, has no factors at all, or has none for this
  // item: raiz_brejo gives 1.2 at Tomé's and 1 at Tobias's. The result is a bare factor, with
  // neither price nor lot size in it. Unlike the purchase price, it never looks the item up, so an
  // unknown id also gives 1 and not null.
  return VENDORS[vendor ?? ""]?.buyMult?.[item] ?? 1;
}
