/** What the world map says of each area. The island is not on it. */
import { table } from "../../base/table";
import type { MundiInfo } from "./types";

export const VALE_MUNDI: MundiInfo = {
  x: 1.2,
  y: 1,
  tier: "1–2",
  liga: ["coast", "ash", "covas"],
  recursos:
    "Pinho e carvalho, ferro nos Montes de Ferro, ervas, caça e o Lago Espelhado (peixe até T3). Banco, casas, mercado e todos os ofícios na Vila de Aurora.",
  perigos:
    "Lobos e ursos no Bosque Verdejante, mortos-vivos no Cemitério Esquecido, e o Acampamento Orc. Ordeiro: morrer só desgasta o equipamento.",
};

/** By area key. Positions are the map's own: x grows eastward, y southward. */
export const MUNDI = table<string, MundiInfo>({
  coast: {
    x: 0,
    y: 1,
    liga: ["vale", "grutas"],
    recursos:
      "Carvalho e pinho, cobre e ferro (veios ricos na falésia), ervas, o robalo-de-salmoura no mar e pérolas, mais ainda no Recife.",
    perigos:
      "Caranguejos-de-salmoura, saqueadores, afogados no naufrágio e no farol, lobos cinzentos e a Pinça-Negra na enseada.",
  },
  grutas: {
    x: -0.45,
    y: 0.12,
    masmorra: true,
    liga: ["coast"],
    recursos: "Pérolas, truta e mapas do tesouro no saque; o saque da Mãe-das-Marés no salão do fundo.",
    perigos: "Caranguejos e aranhas das Grutas, afogados na poça e a Mãe-das-Marés. Escuro: leve uma tocha.",
  },
  covas: {
    x: 0.92,
    y: 0.2,
    liga: ["vale"],
    recursos: "Saque dos goblins e o butim de Grakk.",
    perigos: "Um bando de goblins nas galerias e Grakk, o Chefe Goblin. Para um jogador com skills 50–70.",
  },
  dungeon: {
    x: 2.95,
    y: 1.2,
    tier: "4–5",
    masmorra: true,
    liga: ["swamp"],
    recursos: "Âmago de Verita com a Sentinela, Valorita com Vel'Morath, armas T4–T5 e a Chave de Osso.",
    perigos: "Esqueletos, carniçais e liches; a Sentinela de Ossos e Vel'Morath no Ossário. Para grupos de 2 a 4.",
  },
  ash: {
    x: 2.2,
    y: 2,
    liga: ["vale", "swamp", "forja"],
    recursos: "Bronze e cobre, sal de cinza ao minerar, ervas vermelha e azul. Banco, forja e mercado no posto.",
    perigos:
      "Lobos-das-Cinzas, golens de basalto e de brasa, dragonetes de cinza e a lava da caldeira. Ordeira: morrer só desgasta o equipamento.",
  },
  forja: {
    x: 2.3,
    y: 1.08,
    liga: ["ash"],
    recursos: "Bronze, armas T3 e o butim do Golem Ancião.",
    perigos: "Golens e a lava dos salões; no coração da forja, o Golem Ancião. Para dupla ou trio.",
  },
  swamp: {
    x: 3.3,
    y: 2,
    liga: ["ash", "ice", "dungeon"],
    recursos:
      "Verita e bronze, raiz do brejo, couro escamado e esturjão (peixe T4). No noroeste, o Mausoléu Afundado: a escada das Criptas de Vel'Morath (T4–T5).",
    perigos:
      "Jacarés, sapos gigantes, serpentes do lodo, carniçais do brejo, bruxas e a Bruxa Anciã. Área vermelha: quem morre deixa o que carrega.",
  },
  ice: {
    x: 4.35,
    y: 1.42,
    liga: ["swamp"],
    recursos: "Valorita e verita, flor de gelo, couro dracônico e peixe abissal (T5).",
    perigos:
      "Lobos das neves, ursos polares, ietis, trolls e elementais de gelo, grifos e o Dragão Branco. Área vermelha: quem morre deixa o que carrega.",
  },
  brenhas: {
    x: 0.22,
    y: -0.05,
    tier: "2–3",
    liga: ["coast"],
    recursos:
      "Carvalho (T2) e freixo (T3), mais no Freixal Antigo; ervas azul e vermelha nas clareiras; caça (cervos, lobos, ursos) e o Poço Negro (peixe até T3). Forja, mercado e Mestre de viagem na Vila do Musgo.",
    perigos:
      "Lobos das Brenhas, ursos-negros, tecelãs no ninho, bandidos no acampamento e druidas sombrios no Círculo; Brânia, a Druida Velha, no Carvalho Velho. Ordeira: morrer só desgasta o equipamento.",
  },
  desfiladeiro: {
    x: 4.35,
    y: 2.62,
    liga: ["swamp"],
    recursos:
      "Verita (T4) e bronze nos pés dos paredões; veios ricos de verita no Veio Rubro. Forja, mercado e Mestre de viagem no Bastião Rubro (a caravana só leva até o posto).",
    perigos:
      "Salteadores, orcs do Desfiladeiro no arraial, trolls do cânion no covil, golens de arenito no Veio Rubro e Gorvak, Senhor da Garganta. Área vermelha: quem morre deixa o que carrega.",
  },
  varga: {
    x: 3.05,
    y: 3.15,
    liga: ["ash"],
    recursos:
      "Trigo nos Trigais (o moinho da cidade faz a farinha), freixo (T3) no Capão Velho e carvalho nas árvores soltas, bronze e veios ricos nas Pedras do Vento, ervas e o Bebedouro (peixe até T3); cavalos selvagens e búfalos para domar. Na Cidade de Varga: banco, mercado, ferreiro, estábulo, santuário e Mestre de viagem.",
    perigos:
      "Lobos-da-estepe, saqueadores a pé e a cavalo, e Borzak, o Atamã, na Colina das Lanças. Ordeira: morrer só desgasta o equipamento.",
  },
  ermo: {
    x: 5.4,
    y: 1.42,
    liga: ["ice", "sepulcro"],
    recursos:
      "Valorita (T5) nos cristais de gelo, com veios ricos na Fenda de Valorita; verita, flor de gelo e a caça T5 (bois-das-geadas: couro dracônico). Peixe T5 no Lago Morto. Forja, mercado e Mestre de viagem na Atalaia Calada (a caravana só leva até o posto).",
    perigos:
      "Carniçais e esqueletos da geada, liches na Capela Soterrada, bruxas da nevasca no Bosque Morto, trolls de gelo, lobos das neves e o Arauto da Geada no trono dele. Área vermelha: quem morre deixa o que carrega.",
  },
  sepulcro: {
    x: 5.95,
    y: 0.8,
    liga: ["ermo"],
    recursos:
      "O butim do Wyrm de Geada: Âmago de Valorita (20%), lingotes de valorita, couro dracônico, pergaminhos de 6º a 8º círculo e de poder; o baú do salão do fundo.",
    perigos:
      "Lobos das neves, elementais de gelo, ietis e trolls de gelo nos salões; o Wyrm de Geada, que sopra gelo em área. Área vermelha, para grupos de 2 a 4.",
  },
});
