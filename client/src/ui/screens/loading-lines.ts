/*
 * Holds the Portuguese texts of the loading screen and picks and mixes them. One list is mere
 * flavour, the others are tips, of which `tips` joins the set for the device with the common ones.
 * `shuffled` puts any list in random order without touching the original, so the shared constants
 * stay as written.
 */
import { coarsePointer } from "../../base/pointer";

/** What the loading screen tells while the valley is built. */

export const FLAVOUR_LINES: readonly string[] = [
  "Acendendo as tochas da vila, uma por uma…",
  "Espantando os morcegos do fundo da mina…",
  "Atiçando a forja até o martelo reclamar do calor…",
  "Contando as moedas do banco pela terceira vez…",
  "Separando os reagentes do mago antes que fumeguem…",
  "Tirando o pó das prateleiras da loja…",
  "Escovando os cavalos do estábulo…",
  "Segurando a escada para a Arquiteta Lia…",
  "Devolvendo ao lago os peixes que fugiram…",
  "Pedindo silêncio aos moradores do cemitério…",
  "Varrendo as cinzas de Cinzaterra para debaixo da ponte…",
  "Salgando o vento da Costa de Salmoura…",
  "Soprando neve nova sobre os Picos Gelados…",
  "Trocando as velas das criptas sem acordar ninguém…",
  "Ensinando os lobos do bosque a uivar no tom…",
  "Enterrando baús e esquecendo onde ficaram…",
  "Avisando os orcs de que hoje chega visita…",
  "Lustrando a letra dos contratos da Intendente Maura…",
];

/**
 * Keys are spelled out as plain text, not read from any binding, so a changed shortcut has to be
 * changed here by hand as well.
 */
const KEY_TIPS: readonly string[] = [
  "E interage com o que estiver perto.",
  "Tab escolhe o próximo alvo; com Shift, volta ao anterior. Clicar na criatura também serve.",
  "Shift rola para longe do golpe.",
  "Q bebe uma poção de vida, mesmo com a mochila aberta.",
  "C come o melhor alimento da mochila. Comida cura devagar, poção cura na hora.",
  "V aplica uma bandagem. Fique longe dos golpes enquanto ela age.",
  "R monta no animal ao seu lado e desmonta.",
  "X volta para a arma anterior, com os atalhos dela.",
  "F esfola a criatura caída mais próxima. Você precisa de uma lâmina.",
  "H tenta esconder você. Longe dos inimigos é mais fácil.",
  "As teclas 1 a 0, - e = usam os doze atalhos.",
  "I abre o personagem, K as habilidades, B o grimório e P os animais. M abre o mapa-múndi.",
  "Enter abre o chat. Esc fecha janelas e larga o alvo.",
  "A roda do mouse mostra mais longe ou mais de perto.",
];

/**
 * Speaks of buttons and gestures in place of keys. A tip that holds for both kinds of player
 * belongs in the common list, since only one of these two is ever shown at a time.
 */
const FINGER_TIPS: readonly string[] = [
  "Para usar o que estiver perto, toque no botão que aparece junto do arco.",
  "Toque numa criatura para escolher o alvo. Um toque no chão larga o alvo.",
  "O botão das setas rola para longe do golpe.",
  "O frasco vermelho é a sua poção de vida.",
  "Comida cura devagar, poção cura na hora.",
  "Uma bandagem cura aos poucos. Fique longe dos golpes enquanto ela age.",
  "Os doze atalhos têm duas páginas: deslize o dedo no arco.",
  "Junte dois dedos na tela para ver mais longe; separe-os para ver de perto.",
  "O retrato abre a mochila.",
];

/** What helps everybody. */
const COMMON_TIPS: readonly string[] = [
  "Segure um atalho para escolher o que ele faz.",
  "Habilidades sobem com o uso. Trave as que não quer mais treinar.",
  "Não existe limite para a soma das habilidades: aprenda tudo o que quiser.",
  "Áreas vermelhas pagam 50% mais ouro, mas quem morre nelas deixa os itens no corpo.",
  "Morrer em Cinzaterra só desgasta o equipamento.",
  "A cor da borda de um item mostra o metal dele. Borda vermelha: está quase quebrando.",
  "A Intendente Maura oferece contratos na vila.",
  "Magias gastam mana e reagentes. Meditar devolve a mana mais depressa.",
];

/** What helps the player of this device. */
export const tips = (finger = coarsePointer()): readonly string[] => [
  ...(finger ? FINGER_TIPS : KEY_TIPS),
  ...COMMON_TIPS,
];

/** The same entries in a random order. */
export function shuffled<T>(list: readonly T[], random: () => number = Math.random): T[] {
  // The list may be a shared constant, so the swaps work on a copy.
  const out = [...list];
  // Goes from the end to the front: places after i are settled, and place 0 has nothing left to
  // swap with. A list of one or none skips the loop.
  for (let i = out.length - 1; i > 0; i--) {
    // Counting i itself in lets an entry stay where it is, which keeps all orders equally likely.
    // `random` must stay below 1, or j would fall past i.
    const j = Math.floor(random() * (i + 1));
    // With A, B, C and a `random` that always gives 0.5, i = 2 picks j = 1 for A, C, B; then i = 1
    // picks j = 1 and nothing moves.
    [out[i], out[j]] = [out[j] as T, out[i] as T];
  }
  return out;
}
