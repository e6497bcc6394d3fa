/*
 * Tests the debug interface, its chat commands and the validation runner against a real game
 * started without a display. Each test gets its own game and debug object in `scene` and `d`. The
 * list of registered validations and the random source are shared by the whole module, so the
 * cleanup after each test must reset them. Most expectations are exact texts or counts, and
 * changing a message or the tick arithmetic breaks them.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { startHeadless } from "../start/headless/start-headless";
import { createDebugApi } from "./api";
import type { DebugApi } from "./types";
import { makeAssert } from "./validation/assert";
import { selects } from "./validation/filter";
import { addValidation, validations } from "./validation/registry";
import { runValidations } from "./validation/runner";
import { swap } from "./validation/undo";

type Scene = ReturnType<typeof startHeadless>;
let scene: Scene;
let d: DebugApi;

beforeEach(() => {
  scene = startHeadless();
  d = createDebugApi(scene.game);
  // The game also holds the interface itself, as `dbg`.
  scene.game.dbg = d;
});
afterEach(() => {
  d.rng("off");
  // Emptied in place: the runner reads this same array, and a leftover check would join the next
  // test's run.
  validations.length = 0;
  scene.stop();
  vi.restoreAllMocks();
});

test("assertions say what was wanted and what was found", () => {
  const a = makeAssert();
  const cases: [() => void, string][] = [
    [() => a.ok(0), "esperado verdadeiro"],
    [() => a.ok("", "nome"), "nome"],
    [() => a.eq(1, "1" as never, "x"), 'x — esperado "1", obtido 1'],
    [() => a.near(10.1, 10.2, 0.001, "abaixo de 30"), "abaixo de 30 — esperado 10.2±0.001, obtido 10.1"],
    [() => a.near(Number.NaN, 0, 1), " — esperado 0±1, obtido NaN"],
    [() => a.gt(5, 5, "mais"), "mais — esperado > 5, obtido 5"],
    [() => a.lt(5, 5), " — esperado < 5, obtido 5"],
    [() => a.finite("5", "peso"), "peso — não é número finito: 5"],
  ];
  // Passing an Error makes toThrow compare the whole message, not just a part of it.
  for (const [run, message] of cases) expect(run).toThrow(new Error(message));
  a.ok([]);
  a.finite(0);
  // Failed assertions count too: the 8 cases above and the 2 that pass make 10.
  expect(a.n).toBe(cases.length + 2);
});

test("a filter is a group, a piece of a title, or lists of groups", () => {
  // The two checks are built to overlap: "combate" is the group of the first and also part of the
  // title of the second, so a plain text filter picks both. A `grupos` list looks at the group
  // alone, and it wins when `menos` names the same group.
  const check = { group: "combate", name: "Golpe do combate" };
  const other = { group: "dados", name: "armas de combate" };
  const cases: [Parameters<typeof selects>[0], boolean, boolean][] = [
    [undefined, true, true],
    ["combate", true, true],
    ["COMBATE", true, true],
    ["dados", false, true],
    [{ grupos: ["dados"] }, false, true],
    [{ menos: ["dados"] }, true, false],
    [{ grupos: ["combate"], menos: ["combate"] }, true, false],
  ];
  for (const [filter, first, second] of cases) {
    expect(selects(filter, check), JSON.stringify(filter)).toBe(first);
    expect(selects(filter, other), JSON.stringify(filter)).toBe(second);
  }
});

describe("a run of the suite", () => {
  test("reports each kind of end, and gives the player everything back", async () => {
    const { game } = scene;
    d.gold(777);
    d.tp(-40, 60);
    game.pets.push(d.spawn("cavalo", 2, { owner: "me" }));
    game.localCfg = { skillRate: 10, statRate: 10 };
    game.state.corpse = undefined;
    // Spied on the prototype, so a `save` put on the game object itself during the run does not
    // reach the spy. A call that does reach it fails the test below.
    const save = vi.spyOn(Object.getPrototypeOf(game), "save");
    addValidation("prova", "passa", (a) => a.ok(true));
    addValidation("prova", "falha", (a, dbg) => {
      // Puts a replacement on the game that answers "r". Nothing here takes it away again, so the
      // runner has to.
      swap(dbg.g, "notoriety", () => "r");
      dbg.gold(1);
      a.ok(true);
      a.eq(1, 2, "conta");
    });
    // Throws something other than a failed assertion, which the report must mark as an exception.
    addValidation("prova", "quebra", (_, dbg) => {
      dbg.tp(100, 100);
      throw new TypeError("ai");
    });
    const seen: string[] = [];
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    const report = await runValidations(d, "prova", {
      onResult({ name }) {
        seen.push(name);
        // The listener fails on all three results, yet the run must go on to the end and warn just
        // once.
        throw new Error("listener");
      },
    });
    expect(seen).toEqual(["passa", "falha", "quebra"]);
    expect(warn).toHaveBeenCalledTimes(1);
    // Three assertions ran: one in "passa" and two in "falha", where the failing one counts.
    // "quebra" threw before making any.
    expect(report).toMatchObject({ total: 3, passed: 1, failed: 2, checks: 3 });
    expect(report.failures[0]?.error).toMatch(/^conta — esperado 2, obtido 1 {2}\[log: /);
    expect(report.failures[1]?.error).toMatch(/^EXCEÇÃO ai at /);

    expect(save).not.toHaveBeenCalled();
    // The checks set the gold to 1 and moved the player to 100, 100, so these values prove that
    // both were put back.
    expect(game.state.gold).toBe(777);
    expect([Math.round(game.pos.x), Math.round(game.pos.z)]).toEqual([-40, 60]);
    expect(game.pets.map((pet) => pet.type)).toEqual(["cavalo"]);
    expect(game.localCfg).toEqual({ skillRate: 10, statRate: 10 });
    expect(game.notoriety()).toBe("b");
    // The original methods must be back through the prototype, with no own property left to hide
    // them.
    expect(Object.hasOwn(game, "save") || Object.hasOwn(game, "notoriety")).toBe(false);
  });

  test("leaves a ghost a ghost, and refuses to begin twice", async () => {
    const { game } = scene;
    game.setGhost(true, true);
    addValidation("prova", "espera", () => new Promise((resolve) => setTimeout(resolve, 5)));
    // Not awaited on purpose: the 5 ms timer keeps this run open while the second one is tried.
    const first = runValidations(d);
    await expect(runValidations(d)).rejects.toThrow("já está em andamento");
    expect((await first).passed).toBe(1);
    expect(game.state.ghost).toBe(true);
  });
});

test("commands answer in the log, and bad input changes nothing", async () => {
  const { game } = scene;
  const cases: [line: string, answer: string][] = [
    ["/skill pesca 77", "Pesca = 77"],
    ["/tp town", '{"x":1,"z":1}'],
    ["/god", "modo deus ligado"],
    ["/god", "modo deus desligado"],
    ["/Skill pesca 5", "comando desconhecido — /help"],
    ["/", "comando desconhecido — /help"],
    ["/skill pesca", "erro: número inválido"],
    ["/gold abc", "erro: número inválido"],
    ["/time x", "erro: número inválido"],
    ["/tp 5 y", "erro: número inválido"],
    ["/tp 5", "erro: local desconhecido: 5"],
    ["/skill voar 5", "erro: skill desconhecida: voar"],
    ["/item xyz", "erro: item desconhecido: xyz"],
    ["/spawn xyz", "erro: criatura desconhecida: xyz"],
    ["/stat sorte 5", "erro: atributo desconhecido: sorte"],
    ["/learn xyz", "erro: magia desconhecida: xyz"],
  ];
  // These two run before the state is recorded. The same commands in the list then write values
  // that are already there, and the comparison at the end holds although they succeed.
  await d.command("/skill pesca 77");
  await d.command("/tp town");
  const before = JSON.stringify(game.state);
  for (const [line, answer] of cases) {
    await d.command(line);
    // The log line carries the prefix that runCommand adds, and the failing line is named if the
    // answer differs.
    expect(d.lastLogs(1)[0], line).toBe(`[debug] ${answer}`);
  }
  expect(JSON.stringify(game.state)).toBe(before);
});

test("waiting for a condition takes the ticks that the checks count on", async () => {
  // Adding 0.05 sixty times ends just below 3, so one more tick runs: 61 and not 60. The 8 s and 6
  // s rows gain a tick the same way, while 1 s takes exactly 20.
  const cases: [limit: number, dt: number, ticks: number][] = [
    [1, 0.05, 20],
    [3, 0.05, 61],
    [8, 0.05, 161],
    [6, 0.1, 61],
  ];
  // The update does nothing here, since only the number of calls matters.
  const update = vi.spyOn(scene.game, "update").mockImplementation(() => {});
  for (const [limit, dt, ticks] of cases) {
    update.mockClear();
    expect(await d.stepUntil(() => false, limit, dt)).toBe(false);
    expect(update, `${limit} s`).toHaveBeenCalledTimes(ticks);
  }
  update.mockClear();
  // A condition that already holds must return before the first tick.
  expect(await d.stepUntil(() => true)).toBe(true);
  expect(update).not.toHaveBeenCalled();
});

test("a test player staged twice owns nothing twice", () => {
  d.newChar("guerreiro");
  const first = d.stage();
  expect(first).toMatchObject({ skills: 99, bag: 44 });
  expect(first.equip).toMatchObject({
    weapon: "espada_longa",
    shield: "escudo_metal",
    helm: "elmo",
    chest: "peitoral",
  });
  // The bag, the bank and the equipment must come out as in the first staging, with only the skill
  // level changed. Items added a second time would raise the counts.
  expect(d.stage(50)).toEqual({ ...first, skills: 50 });
});
