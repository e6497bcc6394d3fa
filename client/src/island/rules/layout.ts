/**
 * The player's island as a place and a property: its levels, its layout, its quays. Layout coordinates are island
 * metres: from the island's centre, x east, z south.
 */

import { between } from "../../base/numbers";
import type { GroundPoint } from "../../base/points";
import { table } from "../../base/table";
import { ilha } from "../../data/lands/ilha";
import type { RegionFrame } from "../../world/terrain/types";
import type { IslandSite, IslandSiteEntry, SiteKind } from "./types";

export const ISLAND = {
  /** World position of the centre. */
  x: ilha.frame.cx,
  z: ilha.frame.cz,
  half: ilha.frame.half,
  /** The island's stretch of world x, ends excluded. */
  x0: -2000,
  x1: -1100,
  /** Hours that an emptied node, and a fished-out pond, rest. */
  noRespawnH: 6,
  /** Fish the pond gives in one period. */
  peixeMax: 8,
  /** Gold for moving the port of registry, and days between two moves. */
  registroTroca: 500,
  registroDias: 7,
  /** Until then a spare deed sells back at its full price. */
  recompraAte: Date.UTC(2027, 0, 5),
} as const;

export const inIlha = between(ISLAND.x0, ISLAND.x1, "()");

export const ISLAND_REGION: RegionFrame = ilha.frame;

export interface IslandLevel {
  readonly nome: string;
  /** House type. */
  readonly casa: "cabana" | "casa" | "torre";
  /** Entries the chest holds. */
  readonly slots: number;
  /** Usable width and depth. */
  readonly area: readonly [number, number];
  /** Sites for stations, plantations and pens; places in the pens. */
  readonly estacoes: number;
  readonly lotesPlant: number;
  readonly currais: number;
  readonly vagas: number;
  /** Whether reagents grow. */
  readonly reagentes: boolean;
  /** Mount species that may breed. */
  readonly cria: readonly string[];
  /** Pines, iron veins, red herbs, blue herbs. */
  readonly nos: readonly [number, number, number, number];
  /** Fishing ponds. */
  readonly peixe: number;
  /** What it takes to reach this level: the plan and the materials are used up; `gold` is the plan's price. */
  readonly custo: {
    readonly plan: string;
    readonly gold: number;
    readonly in: { readonly [item: string]: number };
  } | null;
}

export const ISLAND_MAX_LEVEL = 3;

/** By level; index 0 is empty. */
export const ISLAND_LEVELS: readonly [null, IslandLevel, IslandLevel, IslandLevel] = [
  null,
  {
    nome: "Cabana",
    casa: "cabana",
    slots: 40,
    area: [45, 45],
    estacoes: 2,
    lotesPlant: 1,
    currais: 1,
    vagas: 4,
    reagentes: false,
    cria: [],
    nos: [3, 1, 1, 1],
    peixe: 0,
    custo: null,
  },
  {
    nome: "Casa de Pedra",
    casa: "casa",
    slots: 80,
    area: [70, 65],
    estacoes: 4,
    lotesPlant: 2,
    currais: 2,
    vagas: 8,
    reagentes: true,
    cria: ["cavalo", "lhama", "bufalo"],
    nos: [5, 2, 2, 2],
    peixe: 0,
    custo: { plan: "planta_casa", gold: 8000, in: { tabua: 300, lingote_ferro: 100 } },
  },
  {
    nome: "Torre",
    casa: "torre",
    slots: 125,
    area: [110, 90],
    estacoes: 6,
    lotesPlant: 3,
    currais: 3,
    vagas: 12,
    reagentes: true,
    cria: ["cavalo", "lhama", "bufalo", "corredor"],
    nos: [8, 3, 3, 3],
    peixe: 1,
    custo: { plan: "planta_torre", gold: 22000, in: { tabua_carvalho: 400, lingote_cobre: 150 } },
  },
];

/** A level's entry, whatever number is asked for. */
export const islandLevel = (level: number): IslandLevel => ISLAND_LEVELS[wholeLevel(level)];

/** The level at which a mount species breeds. */
export const breedLevel = (species: string): number =>
  ISLAND_LEVELS.findIndex((level) => level?.cria.includes(species));

const wholeLevel = (level: number): 1 | 2 | 3 => (level >= 3 ? 3 : level >= 2 ? 2 : 1);

/** Deed to the level it grants. */
export const ISLAND_DEEDS = table({ escritura_cabana: 1, escritura_casa: 2, escritura_torre: 3 });
/** Plan to the level it builds. */
export const ISLAND_PLANS = table({ planta_casa: 2, planta_torre: 3 });

/** A site: centre and the level that unlocks it. */
export interface LayoutSite extends GroundPoint {
  readonly n: number;
}

export interface LayoutNode extends LayoutSite {
  readonly kind: "tree" | "rock" | "herb_red" | "herb_blue";
}

const site = (x: number, z: number, n: number): LayoutSite => ({ x, z, n });
const node = (kind: LayoutNode["kind"], x: number, z: number, n: number): LayoutNode => ({ kind, x, z, n });

export const ISLAND_LAYOUT = {
  /** Half-axes of the shore: east and west, north, south. */
  shore: { a: 62, bn: 52, bs: 46 },
  /** The house; its door faces south. */
  casa: { x: 0, z: 0, ry: 0 },
  /** The works sign. */
  obra: { x: -6.5, z: 6.5 },
  morro: { x: 0, z: -33, r: 15, h: 4.5 },
  lagoa: { x: 24, z: -30, r: 5.5 },
  pier: { a: { x: 0, z: 37 }, b: { x: 0, z: 58 } },
  barco: { x: 2.7, z: 56.5 },
  barqueiro: { x: -2.8, z: 38, ry: Math.PI },
  chegada: { x: 0.6, z: 35 },
  estacoes: [site(-17, 0, 1), site(-10, 0, 1), site(10, 0, 2), site(17, 0, 2), site(-10, 11, 3), site(10, 11, 3)],
  plant: [site(13, -14, 1), site(25, -14, 2), site(38, 0, 3)],
  curral: [site(-14, -15, 1), site(-28, -15, 2), site(-40, 2, 3)],
  /** Sides of the square sites. */
  lote: { estacao: 6, plant: 9, curral: 12 },
  /** Paths: x0, z0, x1, z1. */
  caminhos: [
    [-34, 5.5, 34, 5.5],
    [-34, 5.5, -40, 9.8],
    [34, 5.5, 38, 5.2],
    [5, -6, 13, -8.6],
    [13, -8.6, 25, -8.6],
    [-5, -6, -14, -8.2],
    [-14, -8.2, -28, -8.2],
  ] as readonly (readonly [number, number, number, number])[],
  nos: [
    node("tree", -5, -25, 1),
    node("tree", 4, -26.5, 1),
    node("tree", 12, -24, 1),
    node("rock", -1, -21, 1),
    node("herb_red", -6, -19.5, 1),
    node("herb_blue", 6, -20.5, 1),
    node("tree", -18, -31, 2),
    node("tree", 15, -35, 2),
    node("rock", -5, -37, 2),
    node("herb_red", -24, -26, 2),
    node("herb_blue", 10, -37.5, 2),
    node("tree", -40, -22, 3),
    node("tree", -28, -34, 3),
    node("tree", 44, -18, 3),
    node("rock", 6, -42, 3),
    node("herb_red", -46, -8, 3),
    node("herb_blue", 47, 9, 3),
  ],
};

export interface IslandQuay {
  readonly name: string;
  /** What the quay is called. */
  readonly cais: string;
  /** The boatman, in world metres. */
  readonly npc: { readonly name: string; readonly x: number; readonly z: number; readonly ry: number };
  /** Built by us; the port has a pier of its own. */
  readonly pier?: { readonly a: GroundPoint; readonly b: GroundPoint };
  readonly barco?: GroundPoint;
}

/** Mainland quays with a boat to the island. World metres. */
export const ISLAND_QUAYS = table<"vila" | "coast", IslandQuay>({
  vila: {
    name: "Vila de Aurora",
    cais: "cais do Lago Espelhado",
    npc: { name: "Barqueiro Elói", x: -72, z: 5, ry: Math.PI / 2 },
    pier: { a: { x: -73, z: 7 }, b: { x: -90, z: 7 } },
    barco: { x: -91.5, z: 9.4 },
  },
  coast: {
    name: "Porto de Salmoura",
    cais: "molhe do Porto de Salmoura",
    npc: { name: "Barqueiro Jonas", x: -6029, z: 35.5, ry: Math.PI / 2 },
  },
});

export const ISLAND_TEXTS = {
  sem: "Você ainda não tem uma ilha. A Arquiteta Lia, na Vila de Aurora, vende a escritura da Cabana (7.500 de ouro): com ela, o barco leva você à sua ilha.",
  sub: ilha.sub,
  obra: "Os pedreiros terminam a obra",
  banner: (name: string): string => `Ilha de ${name} — segura, só você entra`,
  migrada: (level: string): string =>
    `A sua ${level} foi levada para a sua ilha, com o baú. Fale com o Barqueiro no cais oeste da vila, ou use o Retorno.`,
} as const;

export interface Rect {
  x0: number;
  x1: number;
  z0: number;
  z1: number;
}

/** The rectangle that a level lets the player use. */
export function ilhaArea(level: number): Rect {
  const [w, d] = islandLevel(level).area;
  const middle = wholeLevel(level) === 3 ? -4 : -5.5;
  return { x0: -w / 2, x1: w / 2, z0: middle - d / 2, z1: middle + d / 2 };
}

export const inRect = (rect: Rect, x: number, z: number, margin = 0): boolean =>
  x >= rect.x0 - margin && x <= rect.x1 + margin && z >= rect.z0 - margin && z <= rect.z1 + margin;

export interface IslandNode {
  kind: LayoutNode["kind"];
  wood?: string;
  mat?: string;
  /** Island metres. */
  lx: number;
  lz: number;
  charges: number;
  max: number;
}

const NODE_FACTS = {
  tree: { wood: "pinho", charges: 4, max: 4 },
  rock: { mat: "ferro", charges: 5, max: 5 },
  herb_red: { charges: 2, max: 2 },
  herb_blue: { charges: 2, max: 2 },
} as const;

/** The resource nodes that stand at a level. */
export const ilhaNodes = (level: number): IslandNode[] =>
  ISLAND_LAYOUT.nos
    .filter((entry) => entry.n <= level)
    .map(({ kind, x, z }) => ({ kind, ...NODE_FACTS[kind], lx: x, lz: z }));

/** From the house's middle to its door. */
const DOOR_DISTANCE = { cabana: 4.1, casa: 5.1, torre: 5 } as const;

/** World point just outside the house's door. */
export const ilhaDoor = (level: number): GroundPoint => ({
  x: ISLAND.x + ISLAND_LAYOUT.casa.x,
  z: ISLAND.z + ISLAND_LAYOUT.casa.z + DOOR_DISTANCE[islandLevel(level).casa] + 0.8,
});

/** World point before a quay's boatman; the village's for a key that is no quay. */
export function quayPoint(key: string): GroundPoint {
  const { x, z, ry } = (ISLAND_QUAYS[key] ?? ISLAND_QUAYS.vila).npc;
  return { x: x + 2.2 * Math.sin(ry), z: z + 2.2 * Math.cos(ry) };
}

/** Where a journey ends that concerns the island; null for every other destination. */
export function ilhaArrival(key: string, level = 1): GroundPoint | null {
  if (key === "ilha") {
    return { x: ISLAND.x + ISLAND_LAYOUT.chegada.x, z: ISLAND.z + ISLAND_LAYOUT.chegada.z };
  }
  if (key === "ilha_porta") return ilhaDoor(level);
  return key === "cais_vila" || key === "cais_coast" ? quayPoint(key.slice(5)) : null;
}

const tenths = (v: number): number => Math.floor(v * 10 + 0.5) || 0; // no minus zero

/** Names a resource node by its place, everywhere: in saves, in memory and between players. */
export const posKey = (x: number, z: number): string => `${tenths(x)}:${tenths(z)}`;

const SITE_LISTS = {
  est: { sites: ISLAND_LAYOUT.estacoes, lado: ISLAND_LAYOUT.lote.estacao, tipo: "estacao" },
  plant: { sites: ISLAND_LAYOUT.plant, lado: ISLAND_LAYOUT.lote.plant, tipo: "plant" },
  curral: { sites: ISLAND_LAYOUT.curral, lado: ISLAND_LAYOUT.lote.curral, tipo: "curral" },
} as const;

/** The sites of one kind, in the layout's order. */
export function ilhaSites(kind: SiteKind, level: number): IslandSite[] {
  const { sites, lado } = SITE_LISTS[kind];
  return sites.map(({ x, z, n }, i) => ({ k: String(i), x, z, n, livre: n <= level, lado }));
}

/** All twelve sites: stations, plantations, pens. */
export const ilhaSiteList = (level: number): IslandSiteEntry[] =>
  (["est", "plant", "curral"] as const).flatMap((kind) => {
    const { sites, lado, tipo } = SITE_LISTS[kind];
    return sites.map(({ x, z, n }) => ({ tipo, x, z, lado, n, livre: n <= level }));
  });
