import { afterEach, expect, test } from "vitest";
import { newCharacter } from "../game/rules/creation";
import { currentSaveKey } from "../game/rules/saves";
import { startHeadless } from "../start/headless/start-headless";

let running: ReturnType<typeof startHeadless> | undefined;
afterEach(() => running?.stop());

test("the character who has played on goes on; one who must give way is kept, beside the device's first own one", () => {
  const hero = (gold: number, playT: number) => ({
    ...newCharacter("Ana", "#2f6fd6", "#cfa386", "guerreiro"),
    ...{ gold, playT },
  });
  running = startHeadless({ state: hero(5, 60) });
  const { game } = running;
  let sent: { user: string; playT: number; gold: number } | null = null;
  game.net = { connected: true, id: 3, account: "ana", send() {}, saveChar() {}, sentCopy: () => sent };
  const login = (char: object) => {
    game.onNet({ t: "auth", ok: true, user: "Ana", token: "ana.x", char });
    const kept = ["_local", "_local2"].map(
      (place) => JSON.parse(localStorage.getItem(currentSaveKey() + place) ?? "{}").gold,
    );
    return [game.state.gold, ...kept];
  };
  // The device has a character of its own, the account another one.
  expect(login(hero(100, 1000))).toEqual([100, 5, undefined]);
  sent = { user: "ana", playT: 1000, gold: 100 };
  Object.assign(game.state, { gold: 5000, playT: 4000 });
  expect(login(hero(100, 1000))).toEqual([5000, 5, undefined]);
  // Somebody was at the account meanwhile, for a moment or for long.
  expect(login(hero(99, 1000))).toEqual([99, 5, 5000]);
  sent = { user: "ana", playT: 1000, gold: 99 };
  expect(login(hero(700, 9000))).toEqual([700, 5, 5000]);
});
