import { expect, test } from "vitest";
import { startHeadless } from "../../start/headless/start-headless";
import { createDebugApi } from "../api";
import { runValidations, validations } from "./index";

/** The game's own checks, as far as they need no page: what a browser takes minutes for, in seconds. */
test("the game's checks that need no page", async () => {
  const { game } = startHeadless();
  const dbg = createDebugApi(game);
  game.dbg = dbg;
  const names = validations.filter((check) => check.headless).map((check) => check.name);
  const { failures, passed } = await runValidations(dbg, undefined, { names });
  expect(failures.map(({ group, name, error }) => `${group} › ${name}: ${error}`)).toEqual([]);
  expect(passed).toBe(names.length);
});
