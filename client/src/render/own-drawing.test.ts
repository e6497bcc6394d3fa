/*
 * Accepts the installed release of three and refuses the next, so an upgrade without a new KNOWN
 * fails.
 */
import { REVISION } from "three";
import { expect, test } from "vitest";
import { knowsLibrary } from "./own-drawing";

test("our own drawing knows the installed library: else every frame would be slower, and nobody would see why", () => {
  expect(knowsLibrary(REVISION)).toBe(true);
  expect(knowsLibrary(`${Number(REVISION) + 1}`)).toBe(false);
});
