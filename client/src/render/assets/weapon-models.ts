export interface WeaponModel {
  /** The `model` of the item catalogue. */
  model: string;
  /** Height of the grip in the file, metres; it moves to the origin. */
  grip: number;
  scale: number;
  /** Radians about the vertical axis. */
  turn?: number;
  folder: "models" | "weapons";
}

/** A weapon that is modelled to size, with its grip at the origin. */
const fitted = (model: string): WeaponModel => ({ model, grip: 0, scale: 1, folder: "weapons" });

/** Weapon files by their name. Each is optional: without it the weapon is shaped by code. */
export const WEAPON_MODELS: Record<string, WeaponModel> = {
  antique_katana_01: { model: "katana", grip: -0.1, scale: 1, folder: "models" },
  antique_estoc: { model: "longsword", grip: -0.12, scale: 0.8, folder: "models" },
  wooden_handle_saber: { model: "scimitar", grip: -0.05, scale: 1, folder: "models" },
  hatchet: { model: "axe", grip: -0.04, scale: 1.6, turn: Math.PI / 2, folder: "models" },
  wooden_axe_02: { model: "waraxe", grip: -0.2, scale: 1.25, turn: Math.PI / 2, folder: "models" },
  kite_shield: { model: "metalshield", grip: -0.03, scale: 0.6, folder: "models" },
  maca_gotica: fitted("mace"),
  marreta: fitted("maul"),
  martelo_guerra: fitted("warhammer"),
  porrete: fitted("club"),
  adaga: fitted("dagger"),
  alabarda: fitted("halberd"),
  arco: fitted("bow"),
  besta: fitted("crossbow"),
  besta_pesada: fitted("hcrossbow"),
  cajado_arcano: fitted("arcstaff"),
  cajado: fitted("staff"),
  forcado: fitted("warfork"),
  kryss: fitted("kryss"),
  lanca: fitted("spear"),
  martelo: fitted("hammer"),
  picareta: fitted("pickaxe"),
  vara_pesca: fitted("rod"),
  escudo_madeira: fitted("woodshield"),
  montante: fitted("greatsword"),
  bastao: fitted("qstaff"),
  machado_duplo: fitted("doubleaxe"),
  cajado_pastor: fitted("crook"),
  arco_composto: fitted("cbow"),
  machado_grul: fitted("grulaxe"),
  espada_larga: fitted("sword"),
  cajado_bruxa: fitted("witchstaff"),
  soqueira: fitted("knuckle"),
  soqueira_couro: fitted("knuckle_couro"),
  manopla_cravejada: fitted("knuckle_crav"),
};
