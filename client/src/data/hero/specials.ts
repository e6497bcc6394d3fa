import { tableOf } from "../../base/table";
import type { SpecialDef } from "../types";

/** Skill of the wielded weapon that opens special slot 1, 2 and 3. */
export const SPECIAL_REQ = [30, 60, 90] as const;
/** Seconds without any instant move after one of them. */
export const INST_GCD = 1;
/** Cooldown of the counter-attack, counted again from a blow that it parries. */
export const RIPOSTE_CD = 6;
/** Mana regained by the first melee hit that lands on a creature. */
export const MELEE_MANA = 1;

/** The weapons' special moves. Every one belongs to some weapon, and every weapon has three. */
export const SPECIALS = tableOf<SpecialDef>()({
  ignorar_armadura: { name: "Ignorar Armadura", mana: 16 },
  sangramento: { name: "Sangramento", mana: 16 },
  concussao: { name: "Golpe Concussivo", mana: 14 },
  esmagador: { name: "Golpe Esmagador", mana: 14 },
  desarmar: { name: "Desarmar", mana: 14 },
  derrubar: { name: "Derrubar", mana: 14 },
  golpe_duplo: { name: "Golpe Duplo", mana: 16 },
  infeccioso: { name: "Golpe Infeccioso", mana: 9 },
  golpe_mortal: { name: "Golpe Mortal", mana: 16 },
  tiro_movel: { name: "Tiro em Movimento", mana: 9 },
  paralisante: { name: "Golpe Paralisante", mana: 16 },
  golpe_sombra: { name: "Golpe das Sombras", mana: 12 },
  redemoinho: { name: "Redemoinho", mana: 14, inst: true },
  investida: { name: "Investida", mana: 14, inst: true },
  corte_cruzado: { name: "Corte em Leque", mana: 14, inst: true },
  estocada: { name: "Estocada Perfurante", mana: 14, inst: true },
  impacto: { name: "Impacto Sísmico", mana: 16, inst: true },
  chuva_flechas: { name: "Chuva de Flechas", mana: 18, inst: true },
  tiro_perfurante: { name: "Tiro Perfurante", mana: 14 },
  furia: { name: "Fúria", mana: 20, inst: true, cd: 25 },
  contra_ataque: { name: "Contra-Ataque", mana: 12, inst: true, cd: RIPOSTE_CD },
  sequencia: { name: "Sequência", mana: 16 },
});

/** Rules between players. */
export const PVP = {
  /** Factors on the damage of weapons and spells. */
  melee: 0.8,
  spell: 0.8,
  /** Factor on bandages for `bandWin` seconds after another player's hit. */
  band: 0.6,
  bandWin: 10,
  /** Armed moves that work on another player; the others stay armed. */
  specials: ["esmagador", "ignorar_armadura", "golpe_mortal"] as readonly string[],
} as const;

/** What a wrestler's blows add to them. Times in seconds; each immunity begins when its effect ends. */
export const PVP_LUTA = {
  specials: ["desarmar", "paralisante"] as readonly string[],
  /** Damage factor of a disarmed player. */
  disarm: 0.8,
  disarmT: 3,
  disarmImm: 9,
  para: 1,
  paraImm: 12,
} as const;
