/*
 * Holds the measures that scenery files are checked against, as plain data. The outer keys of the
 * table are file paths without their ending, the inner ones the names of the pieces at the top of
 * each file's scene; small helpers write the specs that many pieces share. The weapons listed in
 * ARMS are added by a loop, with a common limit and no measured size. The regions' lists refer to
 * the same paths, and must spell them as the table does: the test weighs a region only if it finds
 * each of its kits among the table's files.
 */
import { ARMS } from "./models";

/**
 * What the game asks of its scenery files: every piece by name, with its size in metres and its limit of triangles. The
 * game finds pieces by name and makes do without those that are missing, so a wrong name fails in silence: the test of
 * this table is what notices.
 */
export interface PieceSpec {
  /** Width, height and depth, within a fifth. Null: not measured. */
  size: readonly [number | null, number | null, number | null];
  /**
   * The most that the piece may have in its full file, with all its children counted in. Reaching
   * the limit exactly is allowed.
   */
  triangles: number;
  /** Named children, at any depth. */
  inside?: readonly string[];
}

/**
 * Used as a value, this is null and has nothing to do with the type of that name. An axis that
 * holds it is skipped by the test.
 */
const any = null;
/**
 * Takes half the width, as a radius, and doubles it: rock(2.4, 2.5, 120) asks for 4.8 wide and 2.5
 * high, with the depth left open.
 */
const rock = (half: number, high: number | null, triangles: number): PieceSpec => ({
  size: [2 * half, high, any],
  triangles,
});
/**
 * Only the height is measured, and the limit is the same for all trees. Names after the height
 * become the children that must be inside: tree(8.8, "copa") needs a copa, tree(6) needs none.
 */
const tree = (high: number, ...inside: string[]): PieceSpec => ({ size: [any, high, any], triangles: 250, inside });
/**
 * For things whose height says little: at most the width is measured. With any as the width, as
 * for the webs and bones, only the name and the triangles are checked.
 */
const flat = (wide: number | null, triangles: number): PieceSpec => ({ size: [wide, any, any], triangles });

/**
 * The inner names must be exactly those in the file, no more and no fewer. For a file from ARMS
 * the piece is named by what follows the first slash of its path, so such a file holds one piece.
 * The entries written after that loop win over it if ARMS names the same file, so they must stay
 * below it to keep their measured sizes.
 */
export const SCENERY_FILES: Readonly<Record<string, Readonly<Record<string, PieceSpec>>>> = {
  "cinzaterra/cinzaterra_props": {
    rocha_basalto_a: rock(2.4, 2.5, 120),
    rocha_basalto_b: rock(1.2, 1.5, 120),
    rocha_basalto_c: rock(0.85, 0.85, 60),
    arvore_carbonizada_a: tree(6),
    arvore_carbonizada_b: tree(5.5),
    arvore_carbonizada_c: tree(7),
    fumarola: { size: [2.8, 1.1, any], triangles: 120, inside: ["fumaca"] },
    urze_a: { size: [any, 0.7, any], triangles: 24 },
    urze_b: { size: [any, 0.7, any], triangles: 24 },
  },
  "cinzaterra/cinzaterra_posto": {
    palicada: { size: [3.5, 3.8, any], triangles: 120 },
    palicada_portal: { size: [8.6, 6.5, any], triangles: 300 },
    torre_vigia: { size: [4, 9.3, any], triangles: 600 },
    tenda: { size: [5, 3.6, any], triangles: 200 },
    forja: { size: [2, 3.8, any], triangles: 350, inside: ["fogo"] },
    bigorna: { size: [any, 1, any], triangles: 120 },
  },
  "pantano/pantano_props": {
    arvore_pantano_b: tree(8.8, "copa"),
    tronco_caido: { size: [3, 0.9, any], triangles: 100 },
    rocha_musgo_a: rock(0.75, 0.8, 60),
    junco_a: { size: [any, 1.3, any], triangles: 24 },
    junco_b: { size: [any, 1.2, any], triangles: 24 },
    nenufar_a: flat(1, 16),
    nenufar_b: flat(1, 16),
  },
  "pantano/pantano_posto": {
    cerca_estacas: { size: [3.5, 3.4, any], triangles: 120 },
    lanterna: { size: [any, 2.6, any], triangles: 120 },
    cabana_palafita: { size: [6.1, 5.8, any], triangles: 600, inside: ["fumaca"] },
    pantano_portal: { size: [8.6, 6.6, any], triangles: 400 },
  },
  "picos/picos_props": {
    pinheiro_neve_a: tree(8, "copa"),
    pinheiro_neve_b: tree(9, "copa"),
    pinheiro_neve_c: tree(7.2, "copa"),
    cristais_gelo: { size: [any, 2.4, any], triangles: 150, inside: ["cristais"] },
    rocha_neve_a: rock(2.7, any, 140),
    monte_neve: flat(1.6, 40),
    estalagmites: { size: [1.9, 2.5, any], triangles: 140 },
  },
  "picos/picos_posto": {
    muro_pedra: { size: [4, 2.8, any], triangles: 120 },
    fortim: { size: [6.8, 8.2, any], triangles: 600, inside: ["fumaca"] },
    picos_portal: { size: [8.6, 6.5, any], triangles: 400 },
    braseiro: { size: [any, 1.05, any], triangles: 100, inside: ["fogo"] },
  },
  "dungeon/criptas_kit": {
    piso_a: flat(4, 16),
    piso_b: flat(4, 16),
    bloco: flat(4, 20),
    parede_reta: { size: [4, 3.5, any], triangles: 100 },
    parede_nicho: { size: [4, 3.5, any], triangles: 100 },
    canto_externo: { size: [any, 3.5, any], triangles: 40 },
    canto_interno: { size: [any, 3.5, any], triangles: 40 },
    teia_canto: flat(any, 24),
    teia_chao: flat(any, 24),
    ossos: flat(any, 150),
    pilar: { size: [1.6, 4, any], triangles: 150 },
    sarcofago: { size: [2.3, 1.1, any], triangles: 200 },
    porta: { size: [3.8, 3.4, any], triangles: 250, inside: ["porta_folha"] },
    pendulo: { size: [any, 3.7, 2.2], triangles: 150, inside: ["pendulo_lamina"] },
    placa_pressao: { size: [1.6, any, 1.6], triangles: 40, inside: ["placa_laje"] },
    tocha: { size: [any, 0.7, any], triangles: 80, inside: ["chama"] },
  },
  ...Object.fromEntries(
    ARMS.map((file) => [file, { [file.slice(file.indexOf("/") + 1)]: { size: [any, any, any], triangles: 900 } }]),
  ),
  "weapons/soqueira": { soqueira: { size: [0.08, 0.1, any], triangles: 450 } },
  "weapons/soqueira_couro": { soqueira_couro: { size: [0.11, 0.104, any], triangles: 250 } },
  "weapons/manopla_cravejada": { manopla_cravejada: { size: [0.15, 0.104, any], triangles: 200 } },
  "models/rock_moss_set_01": {
    rocha_alta: rock(1, any, 150),
    rocha_media: rock(1, any, 150),
  },
  "models/rock_moss_set_02": { rocha_larga: rock(1, any, 150) },
  "models/tree_stump_01": { tree_stump: { size: [1, 0.5, any], triangles: 150 } },
  "models/wine_barrel_01": { wine_barrel: { size: [0.75, 0.9, any], triangles: 220 } },
  "models/wooden_crate_01": { wooden_crate: { size: [0.7, 0.7, any], triangles: 120 } },
};

/** Kits of each region, whose full files together weigh more than 1,000,000 and at most 3,145,728 bytes. */
export const REGION_KITS: Readonly<Record<string, readonly string[]>> = {
  coast: ["cinzaterra/cinzaterra_props", "pantano/pantano_posto"],
  brenhas: ["pantano/pantano_props", "pantano/pantano_posto"],
  desfiladeiro: ["cinzaterra/cinzaterra_props", "cinzaterra/cinzaterra_posto"],
  varga: ["cinzaterra/cinzaterra_posto"],
  ermo: ["picos/picos_props", "dungeon/criptas_kit"],
};
