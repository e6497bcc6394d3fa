import { isRecord } from "../../base/loose";
import { roundHalfUp } from "../../base/numbers";
import { table, tableOf } from "../../base/table";
import { ofHeroine } from "../grammar";
import type { SkillDef, StatKey } from "../types";

export const STAT_LABEL = table({ str: "Força", dex: "Destreza", int: "Inteligência" });

const skill = (name: string, group: string, stat: StatKey, title: string): SkillDef => ({ name, group, stat, title });

/** The order is that of every listing, of a new character's skills and, among equals, of the player's title. */
export const SKILLS = table({
  espadas: skill("Espadas", "Combate", "str", "Espadachim"),
  macas: skill("Maças", "Combate", "str", "Guerreiro"),
  esgrima: skill("Esgrima", "Combate", "dex", "Esgrimista"),
  arquearia: skill("Arquearia", "Combate", "dex", "Arqueiro"),
  luta: skill("Luta Livre", "Combate", "dex", "Lutador"),
  taticas: skill("Táticas", "Combate", "str", "Guerreiro"),
  anatomia: skill("Anatomia", "Combate", "int", "Curandeiro"),
  defesa: skill("Defesa (Aparar)", "Combate", "dex", "Guerreiro"),
  cura: skill("Cura (Bandagens)", "Combate", "int", "Curandeiro"),
  magia: skill("Magia", "Magia", "int", "Mago"),
  avaliar: skill("Avaliar Inteligência", "Magia", "int", "Erudito"),
  meditacao: skill("Meditação", "Magia", "int", "Estudioso"),
  resistencia: skill("Resistência Mágica", "Magia", "str", "Andarilho"),
  inscricao: skill("Inscrição", "Magia", "int", "Escriba"),
  domar: skill("Domar Animais", "Animais", "str", "Domador"),
  conhecimento: skill("Conhecimento Animal", "Animais", "int", "Domador"),
  veterinaria: skill("Veterinária", "Animais", "int", "Veterinário"),
  esconder: skill("Esconder-se", "Furtividade", "dex", "Ladino"),
  furtividade: skill("Furtividade", "Furtividade", "dex", "Ladino"),
  mineracao: skill("Mineração", "Coleta", "str", "Minerador"),
  lenhador: skill("Lenhador", "Coleta", "str", "Lenhador"),
  pesca: skill("Pesca", "Coleta", "dex", "Pescador"),
  cartografia: skill("Cartografia", "Coleta", "int", "Cartógrafo"),
  ferraria: skill("Ferraria", "Produção", "str", "Ferreiro"),
  carpintaria: skill("Carpintaria", "Produção", "str", "Carpinteiro"),
  arcoaria: skill("Arcoaria", "Produção", "dex", "Arqueiro"),
  alfaiataria: skill("Alfaiataria", "Produção", "dex", "Alfaiate"),
  culinaria: skill("Culinária", "Produção", "int", "Cozinheiro"),
  alquimia: skill("Alquimia", "Produção", "int", "Alquimista"),
});

/** What the skill card says, and its icon. */
export const SKILL_DESC = tableOf<readonly [text: string, icon: string]>()({
  espadas: ["Espadas, machados e alabardas.", "sword"],
  macas: ["Maças, martelos, bastões e cajados.", "mace"],
  esgrima: ["Adagas, kryss e lanças: golpes rápidos.", "dagger"],
  arquearia: ["Arcos e bestas: mata de longe.", "bow"],
  luta: ["Punhos e soqueiras: desarmar, paralisar e golpes rápidos.", "fist"],
  taticas: ["Aumenta o dano de qualquer arma.", "whirl"],
  anatomia: ["Mais dano e crítico; melhora a bandagem.", "heal"],
  defesa: ["Aparar golpes com escudo ou arma de duas mãos.", "shieldI"],
  cura: ["Bandagens curam mais e mais rápido.", "heal"],
  magia: ["Conjurar os 8 círculos do grimório.", "book"],
  avaliar: ["Mais poder nas magias de dano e de reforço.", "eye"],
  meditacao: ["Recupera mana mais rápido (sem metal).", "moon"],
  resistencia: ["Resiste a magias inimigas e paralisia.", "shieldI"],
  inscricao: ["Escreve pergaminhos e grimórios.", "scroll"],
  domar: ["Doma animais para lutar ao seu lado.", "paw"],
  conhecimento: ["Avalia criaturas; ajuda a domar e tratar.", "eye"],
  veterinaria: ["Bandagens curam e reanimam animais.", "heal"],
  esconder: ["Some nas sombras: monstros perdem você de vista.", "moon"],
  furtividade: ["Anda às escondidas sem se revelar.", "moon"],
  mineracao: ["Extrai minério dos veios.", "pick"],
  lenhador: ["Corta madeira das árvores.", "axe"],
  pesca: ["Pesca peixes, pérolas e mapas.", "rod"],
  cartografia: ["Desenha mapas e decifra tesouros.", "map"],
  ferraria: ["Forja armas e armaduras de metal.", "anvil"],
  carpintaria: ["Porretes, cajados e escudos de madeira.", "saw"],
  arcoaria: ["Arcos, bestas, flechas e virotes.", "bow"],
  alfaiataria: ["Armaduras de couro e tecido.", "chestI"],
  culinaria: ["Comida que cura aos poucos.", "pot"],
  alquimia: ["Colhe ervas e prepara poções.", "flask"],
});

/** How each skill is trained. */
export const SKILL_TRAIN = table({
  espadas: "Lutando com espada, machado ou alabarda contra inimigos do seu nível.",
  macas: "Lutando com maça, martelo, bastão ou cajado.",
  esgrima: "Lutando com adaga, kryss ou lança.",
  arquearia: "Atirando com arco ou besta (gasta flecha ou virote).",
  luta: "Lutando de mãos nuas ou com soqueiras e manoplas.",
  taticas: "Sobe junto com qualquer golpe de arma.",
  anatomia: "Sobe ao acertar golpes e ao aplicar bandagens.",
  defesa: "Sobe quando atacam você (com escudo ou arma de duas mãos).",
  cura: "Tratando os próprios ferimentos com bandagens.",
  magia: "Conjurando magias do círculo certo para a sua skill.",
  avaliar: 'Com o botão "Usar" num alvo, ou causando dano mágico.',
  meditacao: 'Recuperando mana fora de combate e sem metal, ou pelo botão "Usar".',
  resistencia: "Sofrendo magias de monstros, ou lançando Enfraquecer/Maldição sem alvo (em você).",
  inscricao: "Escrevendo pergaminhos e grimórios na Mesa do Escriba.",
  domar: "Tentando domar animais do seu nível (Conhecimento Animal ajuda).",
  conhecimento: 'Com o botão "Usar" numa criatura, ou ao domar.',
  veterinaria: "Tratando animais feridos com bandagens.",
  esconder: "Escondendo-se (perto de inimigos rende mais).",
  furtividade: "Andando às escondidas.",
  mineracao: "Minerando veios com a picareta.",
  lenhador: "Cortando árvores com o machado de lenhador.",
  pesca: "Pescando em qualquer água com a vara.",
  cartografia: "Desenhando mapas na Mesa do Escriba ou decifrando mapas do tesouro.",
  ferraria: "Forjando na bigorna; fundir minério na fornalha treina pouco.",
  carpintaria: "Criando na bancada.",
  arcoaria: "Fazendo arcos, bestas e munição na bancada.",
  alfaiataria: "Costurando no tear.",
  culinaria: "Cozinhando na fogueira.",
  alquimia: "Colhendo ervas e preparando poções na mesa de alquimia.",
});

/** Skills with a use button on their card. */
export const ACTIVE_SKILLS: readonly string[] = ["esconder", "domar", "conhecimento", "meditacao", "avaliar"];

/** [threshold, rank], the highest first. Below the last one a skill has no rank. */
export const SKILL_RANKS: readonly (readonly [number, string])[] = [
  [120, "Lendário"],
  [110, "Ancião"],
  [100, "Grão-Mestre"],
  [90, "Mestre"],
  [80, "Adepto"],
  [70, "Perito"],
  [60, "Artífice"],
  [50, "Aprendiz"],
  [40, "Novato"],
  [30, "Neófito"],
];

/** Cap of a skill, until power scrolls give the character a higher one of its own. */
export const SKILL_MAX = 100;
/** The sum of all skills has no limit. */
export const SKILL_CAP_TOTAL = Number.POSITIVE_INFINITY;
/** Cap of each trained attribute, and of the sum of the three. */
export const STAT_MAX = 125;
export const STAT_CAP_TOTAL = 375;
/** Most that worn items add to an attribute. */
export const ITEM_STAT_MAX = 10;
/** Most that skills at 100 add to their attribute, one point each. */
export const GM_STAT_MAX = 5;
/** Cap of an attribute with both, before potions and curses. */
export const PERM_STAT_MAX = 140;

/** Factor on the chance of a gain; 1 for the others. */
export const SKILL_GAIN = table({
  defesa: 2,
  cura: 2.5,
  magia: 2,
  resistencia: 1.5,
  domar: 4,
  veterinaria: 2.5,
  alquimia: 2,
});
/** Least amount of a single gain. */
export const SKILL_STEP = table({ domar: 0.2 });

/** What a player may spend on a new character. */
export const START = {
  skillPoints: 120,
  skillMax: 50,
  skillCount: 4,
  statPoints: 90,
  statMin: 10,
  statMax: 60,
} as const;

/** Whether a character is a woman, from its record. */
export const isHeroine = ({ look }: { readonly look?: unknown }): boolean => isRecord(look) && look.sex === "female";

/** The last title that was put together: it is asked for in every frame. */
let title = { rank: "", noun: "", heroine: false, text: "" };

/** Rank and noun of the best skill; the first one wins a tie. Ids that no skill has are passed over. */
export function playerTitle(skills: { readonly [skill: string]: number }, heroine = false): string {
  let best = -1;
  let noun = "";
  // Asked in every frame: pairs of id and value would be made anew each time.
  for (const id in skills) {
    const def = SKILLS[id];
    const value = skills[id] ?? 0;
    if (def && value > best) {
      best = value;
      noun = def.title;
    }
  }
  for (const [threshold, rank] of SKILL_RANKS) {
    if (best < threshold) continue;
    if (rank !== title.rank || noun !== title.noun || heroine !== title.heroine) {
      const text = `${rank} ${noun}`;
      title = { rank, noun, heroine, text: heroine ? ofHeroine(text) : text };
    }
    return title.text;
  }
  return heroine ? "Aventureira" : "Aventureiro";
}

/** Kilograms that a strength can carry. */
export const carryMax = (str: number): number => roundHalfUp(40 + 3.5 * str);
