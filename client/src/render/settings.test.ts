/*
 * Checks how stored choices, quality and device together settle the render settings, and how a
 * panorama's brightness is evened out. The settings code reads the globals `location` and
 * `localStorage`, so a test calls `page` before it asks for settings. Stored values live in a map
 * outside `page`: they outlast a second call, as storage outlasts a reload.
 */
import { afterEach, expect, it, vi } from "vitest";
import { normalisePanorama } from "./environment";
import { chooseQuality, directMode, isDebugMode, renderSettings } from "./settings";

const store = new Map<string, string>();
const page = (search = "") => {
  vi.stubGlobal("location", { search });
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => store.get(key) ?? null,
    setItem: (key: string, value: string) => store.set(key, value),
  });
};

afterEach(() => {
  store.clear();
  vi.unstubAllGlobals();
});

it("draws straight to the canvas by quality, choice and device", () => {
  page();
  // The device counts only for "medio" without a stored choice; "baixo" and "alto" win over a
  // stored value that says the opposite.
  const cases: [string | null, "baixo" | "medio" | "alto", boolean, boolean][] = [
    ["0", "baixo", false, true],
    ["1", "alto", true, false],
    [null, "medio", true, true],
    [null, "medio", false, false],
    ["0", "medio", true, false],
    ["1", "medio", false, true],
  ];
  for (const [choice, quality, touch, wanted] of cases) {
    if (choice === null) store.delete("tessmar_direto");
    else store.set("tessmar_direto", choice);
    expect(directMode(quality, touch)).toBe(wanted);
  }
});

it("treats an unknown quality as none, and forces the occlusion only where it can run", () => {
  page();
  store.set("tessmar_quality", "ultra");
  expect(chooseQuality()).toBe("alto");
  expect(store.get("tessmar_quality")).toBe("alto");
  expect(renderSettings("medio", false, true).ambientOcclusion).toBe(false);
  store.set("tessmar_ao", "1");
  expect(renderSettings("medio", false, true).ambientOcclusion).toBe(true);
  expect(renderSettings("medio", true, true).ambientOcclusion).toBe(false);
});

it("keeps debug mode on after the page was opened with the flag", () => {
  page("?x=1&stage");
  expect(isDebugMode()).toBe(true);
  // The pattern wants "debug" as a whole word: "nodebugger" does not match, and only the stored
  // "1" keeps the mode on.
  page("?nodebugger");
  expect(isDebugMode()).toBe(true);
  store.clear();
  expect(isDebugMode()).toBe(false);
});

it("evens out a panorama's brightness, tames its sun, and refuses a black one", () => {
  // Two pixels, 1000 and 1: a ratio of 6 and a mean of 0.5 put them near 6/7 and 1/7.
  const sky = new Float32Array([1000, 1000, 1000, 1, 1, 1, 1, 1]);
  normalisePanorama(sky);
  expect(sky[0]! / sky[4]!).toBeCloseTo(6);
  expect((sky[0]! + sky[4]!) / 2).toBeCloseTo(0.5);
  expect(() => normalisePanorama(new Float32Array(8))).toThrow();
});
