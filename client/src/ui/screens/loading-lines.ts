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

export const TIPS: readonly string[] = [
  "E interage com o que estiver perto. No celular, toque no botão que aparece junto do arco.",
  "Tab escolhe o próximo alvo; com Shift, volta ao anterior. Tocar na criatura também serve.",
  "Shift rola para longe do golpe. No celular, use o botão das setas.",
  "Q bebe uma poção de vida, mesmo com a mochila aberta.",
  "C come o melhor alimento da mochila. Comida cura devagar, poção cura na hora.",
  "V aplica uma bandagem. Fique parado e longe dos golpes enquanto ela age.",
  "R monta no animal ao seu lado e desmonta.",
  "X volta para a arma anterior, com os atalhos dela.",
  "F esfola a criatura caída mais próxima. Você precisa de uma lâmina.",
  "H tenta esconder você. Longe dos inimigos é mais fácil.",
  "As teclas 1 a 0, - e = usam os doze atalhos. No celular são duas páginas: deslize o dedo no arco.",
  "Segure um atalho para escolher o que ele faz.",
  "I abre o personagem, K as habilidades, B o grimório e P os animais. M abre o mapa-múndi.",
  "Enter abre o chat. Esc fecha janelas e larga o alvo.",
  "Aproxime ou afaste a câmera com a roda do mouse ou com dois dedos.",
  "Habilidades sobem com o uso. Trave as que não quer mais treinar.",
  "Não existe limite para a soma das habilidades: aprenda tudo o que quiser.",
  "Áreas vermelhas pagam 50% mais ouro, mas quem morre nelas deixa os itens no corpo.",
  "Morrer em Cinzaterra só desgasta o equipamento.",
  "A cor da borda de um item mostra o metal dele. Borda vermelha: está quase quebrando.",
  "A Intendente Maura oferece contratos na vila.",
  "Magias gastam mana e reagentes. Meditar devolve a mana mais depressa.",
];

/** The same entries in a random order. */
export function shuffled<T>(list: readonly T[], random: () => number = Math.random): T[] {
  const out = [...list];
  for (let i = out.length - 1; i > 0; i--) {
    const j = Math.floor(random() * (i + 1));
    [out[i], out[j]] = [out[j] as T, out[i] as T];
  }
  return out;
}
