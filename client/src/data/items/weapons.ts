import type { ItemDef, Range } from "../types";

/** A weapon; its three special moves are written in the order of the hotbar's slots. */
function weaponItem(
  name: string,
  skill: string,
  dmg: Range,
  spd: number,
  model: string,
  specials: string,
  price: number,
  more: Partial<ItemDef> = {},
): ItemDef {
  const moves = specials.split(" ") as [string, string, string];
  return { name, type: "weapon", skill, dmg, spd, model, specials: moves, price, w: 6, ...more };
}

/** Name, skill trained, damage, speed, mesh, special moves, price. */
// biome-ignore format: one weapon a line, so that they can be compared
export const WEAPONS = {
  punhos: weaponItem("Punhos", "luta", [2, 6], 50, "none", "desarmar paralisante sequencia", 0, { w: 0 }),
  soqueira_couro: weaponItem("Soqueira de Couro", "luta", [6, 8], 55, "knuckle_couro", "desarmar paralisante sequencia", 30, { w: 1, two: true, iconOf: "gibao_couro" }),
  soqueira: weaponItem("Soqueira", "luta", [8, 10], 44, "knuckle", "golpe_duplo concussao investida", 40, { w: 2, two: true, iconOf: "peitoral" }),
  manopla_cravejada: weaponItem("Manopla Cravejada", "luta", [11, 13], 33, "knuckle_crav", "sangramento derrubar impacto", 130, { w: 4, two: true, iconOf: "peitoral" }),
  espada_larga: weaponItem("Espada Larga", "espadas", [9, 12], 33, "sword", "esmagador ignorar_armadura investida", 90),
  cutelo: weaponItem("Cutelo", "espadas", [7, 8], 44, "scimitar", "sangramento golpe_sombra corte_cruzado", 70),
  katana: weaponItem("Katana", "espadas", [7, 8], 46, "katana", "golpe_duplo ignorar_armadura contra_ataque", 110),
  espada_longa: weaponItem("Espada Longa", "espadas", [10, 13], 30, "longsword", "ignorar_armadura concussao investida", 120),
  cimitarra: weaponItem("Cimitarra", "espadas", [8, 10], 37, "scimitar", "golpe_duplo paralisante corte_cruzado", 100),
  espada_viking: weaponItem("Espada Viking", "espadas", [11, 14], 28, "longsword", "esmagador sangramento furia", 130),
  machado_batalha: weaponItem("Machado de Batalha", "espadas", [12, 14], 31, "waraxe", "sangramento golpe_mortal furia", 150, { w: 8, two: true }),
  machado_duplo: weaponItem("Machado Duplo", "espadas", [11, 13], 33, "doubleaxe", "golpe_duplo redemoinho furia", 160, { w: 8, two: true }),
  alabarda: weaponItem("Alabarda", "espadas", [14, 17], 25, "halberd", "redemoinho concussao estocada", 190, { w: 16, two: true }),
  machado_grul: weaponItem("Machado de Grul", "espadas", [15, 18], 30, "grulaxe", "redemoinho golpe_mortal furia", 1500, { w: 10, two: true, tier: 3, rare: true }),
  montante_sentinela: weaponItem("Montante da Sentinela", "espadas", [18, 22], 26, "greatsword", "esmagador redemoinho investida", 1800, { w: 12, two: true, tier: 4, rare: true, iconOf: "espada_longa" }),
  cajado_lodo: weaponItem("Cajado do Lodo", "macas", [10, 12], 37, "witchstaff", "paralisante infeccioso impacto", 2200, { w: 3, two: true, magic: 30, tier: 5, rare: true, iconOf: "cajado_arcano" }),
  manoplas_basalto: weaponItem("Manoplas de Basalto", "luta", [9, 12], 48, "none", "paralisante esmagador sequencia", 1600, { w: 4, two: true, tier: 4, rare: true, iconOf: "peitoral" }),
  porrete: weaponItem("Porrete", "macas", [7, 8], 44, "club", "golpe_sombra derrubar impacto", 25, { w: 9 }),
  maca: weaponItem("Maça", "macas", [8, 10], 40, "mace", "concussao desarmar impacto", 80, { w: 14 }),
  marreta: weaponItem("Marreta", "macas", [10, 12], 32, "maul", "esmagador concussao impacto", 110, { w: 10 }),
  martelo_guerra: weaponItem("Martelo de Guerra", "macas", [13, 16], 28, "warhammer", "redemoinho esmagador impacto", 160, { w: 16, two: true }),
  martelo_ferreiro: weaponItem("Martelo de Ferreiro", "macas", [6, 8], 40, "hammer", "esmagador concussao impacto", 30, { w: 8, tool: "ferraria", tier: 1 }),
  bastao: weaponItem("Bastão", "macas", [7, 9], 48, "qstaff", "golpe_duplo concussao sequencia", 30, { w: 4, two: true }),
  cajado_nodoso: weaponItem("Cajado Nodoso", "macas", [11, 13], 33, "staff", "concussao paralisante impacto", 60, { w: 3, two: true, magic: 10 }),
  cajado_arcano: weaponItem("Cajado Arcano", "macas", [8, 10], 39, "arcstaff", "redemoinho paralisante impacto", 400, { w: 3, two: true, magic: 25 }),
  cajado_pastor: weaponItem("Cajado de Pastor", "macas", [9, 11], 40, "crook", "golpe_mortal derrubar contra_ataque", 25, { w: 3, two: true, tame: 5 }),
  adaga: weaponItem("Adaga", "esgrima", [6, 7], 56, "dagger", "infeccioso golpe_sombra contra_ataque", 25, { w: 1 }),
  kryss: weaponItem("Kryss", "esgrima", [6, 7], 53, "kryss", "ignorar_armadura infeccioso estocada", 70, { w: 2 }),
  lanca_curta: weaponItem("Lança Curta", "esgrima", [6, 7], 55, "spear", "golpe_sombra golpe_mortal estocada", 60, { w: 4 }),
  lanca: weaponItem("Lança", "esgrima", [9, 10], 42, "spear", "ignorar_armadura paralisante estocada", 90, { w: 7, two: true, reach: 1 }),
  forcado: weaponItem("Forcado de Guerra", "esgrima", [7, 8], 43, "warfork", "sangramento desarmar estocada", 80, { w: 9 }),
  arco: weaponItem("Arco", "arquearia", [12, 15], 25, "bow", "paralisante golpe_mortal chuva_flechas", 90, { two: true, ranged: true, ammo: "flecha" }),
  arco_composto: weaponItem("Arco Composto", "arquearia", [13, 16], 28, "cbow", "concussao tiro_movel chuva_flechas", 150, { w: 5, two: true, ranged: true, ammo: "flecha", iconOf: "arco" }),
  besta: weaponItem("Besta", "arquearia", [13, 16], 24, "crossbow", "concussao golpe_mortal tiro_perfurante", 120, { w: 7, two: true, ranged: true, ammo: "virote" }),
  besta_pesada: weaponItem("Besta Pesada", "arquearia", [14, 17], 22, "hcrossbow", "tiro_movel derrubar tiro_perfurante", 160, { w: 9, two: true, ranged: true, ammo: "virote" }),
};
