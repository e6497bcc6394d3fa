/*
 * Pins what a caller gets when model files arrive damaged or not at all. The cases run through
 * `loadModelFile` with `fetch` replaced, so the real parser reads whatever comes. Shipped paths,
 * the light switch and the spies are shared by the cases and set back after each.
 */
import { afterEach, expect, test, vi } from "vitest";
import { shipped } from "../../base/shipped";
import { lightModels } from "../asset-package";
import { isCutOff, loadModelFile } from "./model-files";

/** A binary model file's header, and as many bytes as given. */
function file(told: number, there: number): ArrayBuffer {
  const bytes = new ArrayBuffer(there);
  const header = new DataView(bytes);
  // Below 12 bytes the three header numbers have no room, and `setUint32` would throw.
  const numbers = there < 12 ? [] : [0x46546c67, 2, told];
  numbers.forEach((value, i) => {
    header.setUint32(4 * i, value, true);
  });
  return bytes;
}

test("a model file that ends before its time is no model", () => {
  expect([file(100, 100), file(100, 50), file(100, 5), file(100, 0)].map(isCutOff)).toEqual([false, true, true, true]);
});

const PATHS = ["assets/chars/x.glb", "assets/leve/chars/x.glb"] as const;
const WHOLE = '{"asset":{"version":"2.0"},"scenes":[{"name":"x"}],"scene":0}';

afterEach(() => {
  for (const path of PATHS) shipped.delete(path);
  lightModels.on = false;
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

test.each<[string, () => Response]>([
  ["missing", () => new Response("", { status: 404 })],
  ["cut off", () => new Response(file(100, 50))],
  ["a web page", () => new Response("<!doctype html><title>Tessmar</title>")],
  ["out of reach", () => Response.error()],
])("a file that is %s: the other copy comes, else nothing after one warning", async (_, broken) => {
  for (const path of PATHS) shipped.add(path);
  lightModels.on = true;
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  let whole: string = PATHS[0];
  // `whole` is read at each call, so changing it later changes what is served. The light copy is
  // asked first and fails, then the full one answers.
  vi.stubGlobal("fetch", async (url: string) => (url === whole ? new Response(WHOLE) : broken()));
  expect((await loadModelFile(PATHS[0]))?.scene.name).toBe("x");
  expect(warn).not.toHaveBeenCalled();
  whole = "";
  // Now both copies fail, yet the warning comes once for the request, not once a copy.
  expect(await loadModelFile(PATHS[0])).toBeNull();
  expect(warn).toHaveBeenCalledTimes(1);
});
