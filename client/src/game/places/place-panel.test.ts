import { expect, test, vi } from "vitest";
import { startHeadless } from "../../start/headless/start-headless";

test("a bank does not walk along, nor serve the dead; a panel from the menu does both", () => {
  const { game, hud, play } = startHeadless();
  const atBank = (): void => {
    game.placePlayer(-4, -12.5);
    play(0.5);
    expect(hud.button).toBe("Banco");
    game.interact();
    play(0.5);
    expect(hud.panelMode).toBe("bank");
  };
  const walkOff = (): void => {
    game.placePlayer(-4, -5);
    play(0.3);
  };
  atBank();
  walkOff();
  expect(hud.panelMode).toBeNull();

  atBank();
  game.die();
  play(0.3);
  expect(hud.panelMode).toBeNull();
  play(5);
  game.resurrect();

  game.placePlayer(-4, -12.5);
  hud.openPanel("bank");
  play(0.3);
  walkOff();
  expect(hud.panelMode).toBe("bank");
});

test("who is tapped talks, from as far away as a beginner stands; from farther one is told to come", () => {
  vi.stubGlobal("innerWidth", 800);
  vi.stubGlobal("innerHeight", 800);
  const { game, hud, play } = startHeadless();
  const maura = game.npcs.find(({ vendor }) => vendor === "quests")!;
  const tapFrom = (far: number): unknown => {
    game.placePlayer(maura.pos.x + far, maura.pos.z);
    play(1);
    game.camera.updateMatrixWorld();
    const at = maura.pos
      .clone()
      .setY(maura.pos.y + 1)
      .project(game.camera);
    return game.pickAt(400 * (1 + at.x), 400 * (1 - at.y)) && hud.panelMode;
  };
  expect([tapFrom(7), hud.lines.at(-1), game.state.tut.step]).toEqual([null, "Aproxime-se para conversar.", 1]);
  expect([tapFrom(4.5), game.state.tut.step]).toEqual(["quests", 2]);
  vi.unstubAllGlobals();
});

test("of two things in reach the nearer one answers", () => {
  const { game, world, stop } = startHeadless();
  game.placePlayer(-60, 70);
  const thing = (label: string, x: number, r: number) => ({ label, x, z: 70, r, act: () => undefined });
  world.interactables.push(thing("Obra", -57, 4), thing("Lote", -59, 2));
  expect(game.findInteract()?.label).toBe("Lote");
  game.placePlayer(-57.5, 70);
  expect(game.findInteract()?.label).toBe("Obra");
  stop();
});
