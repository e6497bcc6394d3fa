import { expect, it } from "vitest";
import { envelope } from "./instruments";

/** Browsers sort events by time: one that slips before its forerunner leaves the note at its peak, and then cuts it. */
it("a note's loudness is scheduled in the order in which it runs, whenever it begins", () => {
  const times: number[] = [];
  const note = (_value: number, time: number) => times.push(time);
  const gain = { value: 1, setValueAtTime: note, exponentialRampToValueAtTime: note };
  const harp = { attack: 0.004, peak: 0.08, decay: 1.6, sustain: 0.0001, release: 0.05, hold: 0 };
  const flute = { attack: 0.08, peak: 0.06, decay: 0.1, sustain: 0.8, release: 0.25, hold: 0.18 };
  for (let t = 0; t < 60; t += 0.0571)
    for (const shape of [harp, flute]) {
      times.length = 0;
      const end = envelope({ gain } as unknown as GainNode, t, shape);
      expect([...times].sort((a, b) => a - b)).toEqual(times);
      expect(end).toBeGreaterThan(times.at(-1)!);
    }
});
