import { table, tableOf } from "../base/table";
import type { CropDef, FarmDef, IslandStationDef } from "./types";

// The island counts in days of its own: twenty real hours each, also while the player is away.

// ---- the plantation -------------------------------------------------------------------------------------------------

export const CROPS = tableOf<CropDef>()({
  trigo: { seed: "semente_trigo", item: "trigo", q: [4, 6], skill: "culinaria", diff: 0, nivel: 1, arte: "trigo" },
  nabo: { seed: "semente_nabo", item: "nabo", q: [5, 7], skill: "culinaria", diff: 0, nivel: 1, arte: "nabo" },
  erva_vermelha: {
    seed: "semente_erva_vermelha",
    item: "erva_vermelha",
    q: [3, 5],
    skill: "alquimia",
    diff: 0,
    nivel: 1,
    arte: "erva",
    cor: 0x9a3a2a,
  },
  erva_azul: {
    seed: "semente_erva_azul",
    item: "erva_azul",
    q: [3, 5],
    skill: "alquimia",
    diff: 20,
    nivel: 1,
    arte: "erva",
    cor: 0x3a5a8a,
  },
  alho: {
    seed: "muda_alho",
    item: "alho",
    q: [3, 5],
    skill: "alquimia",
    diff: 30,
    nivel: 2,
    arte: "erva",
    cor: 0xd8d0b0,
  },
  ginseng: {
    seed: "muda_ginseng",
    item: "ginseng",
    q: [3, 5],
    skill: "alquimia",
    diff: 40,
    nivel: 2,
    arte: "erva",
    cor: 0xb08a4a,
  },
  mandragora: {
    seed: "muda_mandragora",
    item: "mandragora",
    q: [3, 5],
    skill: "alquimia",
    diff: 50,
    nivel: 2,
    arte: "erva",
    cor: 0x6a4a7a,
  },
  erva_moura: {
    seed: "muda_erva_moura",
    item: "erva_moura",
    q: [3, 5],
    skill: "alquimia",
    diff: 50,
    nivel: 2,
    arte: "erva",
    cor: 0x2a2a3a,
  },
});

/** Seed item → the crop it grows into. */
export const SEED_CROP = table<string>(Object.entries(CROPS).map(([crop, def]) => [def.seed, crop] as const));

/** Chances of a seed while gathering in the world: from wheat, from a herb bush, with a bush's extra reagent. */
export const SEED_DROP = { trigo: 0.1, erva: 0.05, muda: 0.1 };

export const CROP_RULE = {
  /** Skill points for one more unit of the harvest. */
  porSkill: 50,
  /** Chance that the seed comes back: at skill 0, and for each point of skill. */
  seedBase: 0.5,
  seedSkill: 0.004,
  /** What manure adds to the harvest and to the seed's chance. */
  adubo: { q: 2, seed: 0.25 },
  /** Added to the crop's difficulty when a harvest trains the skill. */
  gainDiff: 25,
  /** Seconds that planting and harvesting take. */
  acaoS: 1.2,
};

// ---- the pens -------------------------------------------------------------------------------------------------------

export const FARM = tableOf<FarmDef>()({
  galinha: {
    racao: 1,
    cresce: 1,
    cria: 2,
    prod: { ovo: 1, pena: 1 },
    esterco: 0.5,
    diff: 10,
    filhote: "Pintinho",
    preco: 20,
  },
  ovelha: {
    racao: 2,
    cresce: 2,
    cria: 3,
    prod: { la: 1 },
    tosquia: true,
    esterco: 1,
    diff: 25,
    filhote: "Cordeiro",
    preco: 80,
  },
  vaca: { racao: 3, cresce: 3, cria: 4, prod: { leite: 2 }, esterco: 1, diff: 40, filhote: "Bezerra", preco: 200 },
  cavalo: { racao: 3, cresce: 4, cria: 3, esterco: 1, diff: 50, filhote: "Potro", montaria: true },
  lhama: { racao: 2, cresce: 3, cria: 3, esterco: 1, diff: 45, filhote: "Filhote de lhama", montaria: true },
  bufalo: { racao: 4, cresce: 5, cria: 4, esterco: 1, diff: 55, filhote: "Bezerro de búfalo", montaria: true },
  corredor: { racao: 2, cresce: 6, cria: 5, esterco: 1, diff: 70, filhote: "Filhote de ema", montaria: true },
});

export const FARM_RULE = {
  /** Chance that a pair's young is born: without animal lore, for each point of it, and at most. */
  criaBase: 0.5,
  criaCA: 0.003,
  criaMax: 0.8,
  /** Chance of one more unit of the first product, for each point of animal lore. */
  extraCA: 1 / 200,
  /** Days of products that an animal keeps at most. */
  acumula: 4,
  /** Hours until a young mount can be tried again after a failed breaking-in. */
  amansarRetryH: 1,
  /** Feed units that one item puts into the trough; nothing else is taken. */
  racao: table({ nabo: 1, trigo: 1 }),
  /** Seconds that collecting, shearing and milking take. */
  acaoS: 1.2,
  /** Days that a catch-up after an absence plays through at most. */
  maxCiclos: 60,
};

// ---- the work points ------------------------------------------------------------------------------------------------

/** What the island's own stations cost. Each stands there at most once. */
export const ISLAND_STATIONS = tableOf<IslandStationDef>()({
  fogueira: { name: "Fogão de Pedra", gold: 150, in: { tabua: 20, lingote_ferro: 10 } },
  forja: { name: "Fornalha", gold: 300, in: { minerio_ferro: 40, tabua: 10 } },
  bigorna: { name: "Bigorna", gold: 500, in: { lingote_ferro: 50 } },
  bancada: { name: "Bancada", gold: 300, in: { tabua: 50, lingote_ferro: 10 } },
  tear: { name: "Tear", gold: 300, in: { tabua: 40, tecido: 20 } },
  alquimia: { name: "Mesa de Alquimia", gold: 400, in: { tabua: 30, lingote_ferro: 15 } },
  escriba: { name: "Mesa do Escriba", gold: 400, in: { tabua: 30, pergaminho_branco: 20 } },
  mo: { name: "Mó de Mão", gold: 300, in: { minerio_ferro: 60, tabua: 20 }, nivel: 2 },
});

/** Share of each material that dismantling gives back, rounded down; the gold is gone. */
export const ISLAND_STATION_REFUND = 0.5;
