import { table, tableOf } from "../../base/table";
import type { TemplateDef } from "../types";

/** The fighting styles. Each has its own hotbar; the weapon in the hand decides which one is in use. */
export const STYLE_NAMES = table({
  espadas: "Espadas",
  macas: "Maças",
  esgrima: "Esgrima",
  arquearia: "Arquearia",
  luta: "Luta Livre",
  magia: "Magia",
});

/** Ready-made characters, in the order of the creation screen. Their kit follows from their skills. */
export const TEMPLATES = tableOf<TemplateDef>()({
  guerreiro: {
    name: "Guerreiro",
    desc: "Espadas, táticas, aparar e bandagens.",
    skills: { espadas: 40, taticas: 30, defesa: 25, cura: 25 },
    stats: { str: 45, dex: 30, int: 15 },
  },
  mago: {
    name: "Mago",
    desc: "8 círculos de magia, meditação e reagentes.",
    skills: { magia: 50, meditacao: 30, avaliar: 25, inscricao: 15 },
    stats: { str: 20, dex: 15, int: 55 },
  },
  domador: {
    name: "Domador",
    desc: "Domar animais, montarias e veterinária.",
    skills: { domar: 50, conhecimento: 35, veterinaria: 25, luta: 10 },
    stats: { str: 40, dex: 25, int: 25 },
  },
  artesao: {
    name: "Artesão",
    desc: "Mineração, lenha, ferraria e carpintaria.",
    skills: { mineracao: 35, ferraria: 35, lenhador: 25, carpintaria: 25 },
    stats: { str: 50, dex: 25, int: 15 },
  },
  arqueiro: {
    name: "Arqueiro",
    desc: "Arquearia, táticas, arcoaria e esconder-se.",
    skills: { arquearia: 50, taticas: 30, arcoaria: 25, esconder: 15 },
    stats: { str: 30, dex: 45, int: 15 },
  },
});
