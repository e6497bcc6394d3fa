import { expect, test, vi } from "vitest";

/*
 * A server runs these modules too. The linter sees what a file names itself; this test sees what it drags along.
 */
const MODULES = import.meta.glob([
  "./{base,data}/**/*.ts",
  "./**/{rules,terrain}/**/*.ts",
  "!./debug/**",
  "!./**/*.test.ts",
]);

vi.mock("three", () => {
  throw new Error("the 3D library was asked for");
});

/** Why a module cannot be loaded, with the innermost reason: the outer ones only name the way there. */
function reasonOf(error: unknown): string {
  let inner = error;
  while (inner instanceof Error && inner.cause instanceof Error) inner = inner.cause;
  return String(inner);
}

test("the pure half loads without the 3D library and without a page", async () => {
  vi.resetModules(); // other tests may have loaded these modules together with the library
  const refused: Record<string, string> = {};
  for (const [file, load] of Object.entries(MODULES)) {
    await load().catch((error: unknown) => {
      refused[file] = reasonOf(error);
    });
  }
  expect(Object.keys(MODULES).length).toBeGreaterThan(100);
  expect(refused).toEqual({});
}, 60_000);
