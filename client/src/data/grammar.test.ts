import { expect, test } from "vitest";
import { called, counted, ele, o, ofHeroine, some, the, um } from "./grammar";

test.each([
  ["Cavalo", "Cavalo domado!", "um", "5 Cavalos"],
  ["Lhama", "Lhama domada!", "uma", "5 Lhamas"],
  ["Lobo Cinzento", "Lobo Cinzento domado!", "um", "5 Lobos Cinzentos"],
  ["Lobo das Neves Cinzento", "Lobo das Neves Cinzento domado!", "um", "5 Lobos das Neves Cinzentos"],
  ["Serpente do Lodo", "Serpente do Lodo domada!", "uma", "5 Serpentes do Lodo"],
  ["Dragão Ancestral", "Dragão Ancestral domado!", "um", "5 Dragões Ancestrais"],
  ["Golem Ancião", "Golem Ancião domado!", "um", "5 Golens Anciãos"],
  ["Mapa Local", "Mapa Local domado!", "um", "5 Mapas Locais"],
  ["Espada Larga", "Espada Larga domada!", "uma", "5 Espadas Largas"],
  ["Raiz de Mandrágora", "Raiz de Mandrágora domada!", "uma", "5 Raízes de Mandrágora"],
  ["Mó de Mão", "Mó de Mão domada!", "uma", "5 Mós de Mão"],
])("sentences agree with %s", (name, tamed, one, five) => {
  expect([`${name} domad${o(name)}!`, um(name), counted(5, name), counted(1, name)]).toEqual([
    tamed,
    one,
    five,
    `1 ${name}`,
  ]);
});

test.each([
  ["Vila de Aurora", "na Vila de Aurora", "à Vila de Aurora", "ela"],
  ["Bastião Rubro", "no Bastião Rubro", "ao Bastião Rubro", "ele"],
  ["Picos Gelados", "nos Picos Gelados", "aos Picos Gelados", "eles"],
  ["Palafitas de Morvane", "nas Palafitas de Morvane", "às Palafitas de Morvane", "elas"],
  ["Estepe de Varga", "na Estepe de Varga", "à Estepe de Varga", "ela"],
])("%s has its article", (name, there, thither, pronoun) => {
  expect([the(name, "em"), the(name, "a"), ele(name)]).toEqual([there, thither, pronoun]);
});

test("an animal has an article until it has a name of its own", () => {
  const def = { name: "Lhama" };
  expect([
    called({ def }, "em"),
    called({ def, petName: "Estrela" }, "em"),
    called({ def, petName: "Estrela" }),
  ]).toEqual(["na Lhama", "em Estrela", "Estrela"]);
});

test("titles are said of a woman", () => {
  expect(
    ["Novato Espadachim", "Aprendiz Domador", "Neófito Minerador", "Grão-Mestre Mago", "Ancião Artesão"].map(ofHeroine),
  ).toEqual(["Novata Espadachim", "Aprendiz Domadora", "Neófita Mineradora", "Grã-Mestra Maga", "Anciã Artesã"]);
  expect([some(1, "dia"), some(3, "dia"), some(2, "jogador", "jogadores")]).toEqual(["1 dia", "3 dias", "2 jogadores"]);
});
