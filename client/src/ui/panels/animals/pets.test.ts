/*
 * Checks the markup of the animals panel as text, with creatures from a headless game. The steps
 * share one game and build on one another, so their order matters; stop comes last and ends that
 * game.
 */
import { expect, test } from "vitest";
import { startHeadless } from "../../../start/headless/start-headless";
import { petsPanelOps } from "./pets";

/**
 * Holds just what htmlPets and petCardHtml reach through this: the panel's own methods, the game
 * and a petIcon that draws nothing.
 */
const panelOf = (game: unknown): typeof petsPanelOps =>
  Object.assign(Object.create(null), petsPanelOps, { game, petIcon: () => "" }) as typeof petsPanelOps;

const labels = (html: string): string[] => [...html.matchAll(/<button[^>]*>([^<]*)</g)].map(([, label]) => label ?? "");

test("each animal offers what fits it, in a fixed order, and its name cannot be markup", () => {
  const { game, stop } = startHeadless();
  const panel = panelOf(game);
  expect(panel.htmlPets()).toContain("Você ainda não tem animais.");
  const [horse, wolf] = ["cavalo", "lobo"].map((type) => {
    game.addPet(game.newCreature(type, { owner: "me", pos: game.pos }));
    return game.pets.at(-1)!;
  });
  horse!.petName = `<img src="x">`;
  game.state.inv.push({ id: "barda", qty: 1 });
  expect(panel.petCardHtml(horse!)).toContain("&lt;img src=&quot;x&quot;&gt;");
  const first = ["Seguir", "Ficar", "Atacar alvo"];
  const cases: [() => void, string[]][] = [
    [() => {}, [...first, "Montar", "Tratar", "Nome", "Guardar na bolsa", "Vestir barda", "Libertar"]],
    [
      () => game.applyBarda(horse!, { mat: "bronze", dura: 0 }),
      [...first, "Montar", "Tratar", "Nome", "Guardar na bolsa", "Tirar barda", "Libertar"],
    ],
    [() => game.mountPet(horse!), [...first, "Desmontar", "Tratar", "Nome", "Libertar"]],
    [() => horse!.die(null), ["Libertar"]],
  ];
  // The changes pile up on one horse: barding, then a rider, then death. Each wanted list holds
  // only after the cases before it.
  for (const [change, wanted] of cases) {
    change();
    expect(labels(panel.petCardHtml(horse!))).toEqual(wanted);
  }
  // Barding with dura 0 reads gasta. That morto follows it directly also proves that the dead
  // horse no longer counts as mounted.
  expect(panel.petCardHtml(horse!)).toContain("(gasta) · morto");
  expect(labels(panel.petCardHtml(wolf!))).toEqual([...first, "Tratar", "Nome", "Guardar na bolsa", "Libertar"]);
  stop();
});
