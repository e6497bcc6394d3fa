/*
 * Covers the engine without an audio context and the reading of stored volumes.
 */
import { afterEach, expect, it, vi } from "vitest";
import { Sound } from "./sound";
import { readVolumes } from "./volumes";

// Keeps the fake storage from reaching later tests.
afterEach(() => vi.unstubAllGlobals());

it("works and stays silent where there is no audio", () => {
  const sound = new Sound();
  sound.init();
  sound.resume();
  sound.listen({ x: 1, z: 2 });
  sound.music.update(0.1, { area: "town", night: false, combat: true, enabled: true });
  sound.music.setVolume("sfx", 0.5);
  expect(sound.play("swing")).toBeNull();
  expect(sound.hit("flesh", { crit: true })).toBeNull();
  // `dropped` stays 0 because `play` returns before `refuse` when there is no context.
  expect([sound.ctx, sound.music.theme, sound.stats.dropped]).toEqual([null, null, 0]);
});

// Each volume falls back or is clamped by itself: "alto" gives 0.55 while 0.2 stands.
it.each([
  [null, 0.55, 0.8],
  ["{", 0.55, 0.8],
  ["5", 0.55, 0.8],
  ["null", 0.55, 0.8],
  ['{"music": "alto", "sfx": 0.2}', 0.55, 0.2],
  ['{"music": 9, "sfx": -1}', 1, 0],
])("reads the stored volumes %s", (stored, music, sfx) => {
  vi.stubGlobal("localStorage", { getItem: () => stored });
  expect(readVolumes()).toEqual({ music, sfx });
});
