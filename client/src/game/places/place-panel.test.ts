import { expect, test } from "vitest";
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
