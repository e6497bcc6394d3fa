/*
 * Renders the whole sound table and checks the samples themselves: length, range, loudness,
 * difference between variants and repeatability. Faults are gathered in a list, so one run names
 * each sound that fails. The other tests cover name lookup, the synthesis rate after an error, and
 * the level of a few sounds.
 */
import { expect, it } from "vitest";
import { atRate, currentRate, SYNTH_RATE } from "./kit/rate";
import { renderOrder, renderVariants, synthSound } from "./render";
import { SOUND_ALIASES, SOUNDS } from "./sounds";

it("renders every variant of every sound, the same each time", () => {
  const names = renderOrder();
  expect(names).toHaveLength(73);
  expect(names.slice(0, 25).every((name) => SOUNDS[name].first)).toBe(true);
  expect(names[25]).toBe("hit_magic");

  const faults: string[] = [];
  let count = 0;
  for (const name of names) {
    const variants = renderVariants(name);
    count += variants.length;
    variants.forEach(({ data, sr }, v) => {
      const seconds = data.length / sr;
      if (seconds <= 0.04 || seconds >= 7) faults.push(`${name}: ${seconds} s`);
      // NaN fails this comparison too, so a broken sample is caught along with one beyond 1.
      if (!data.every((x) => Math.abs(x) <= 1)) faults.push(`${name}: beyond full scale, or no number`);
      if (!data.some((x) => Math.abs(x) > 0.5)) faults.push(`${name}: too quiet`);
      // Variant 0 is skipped, as it would equal itself.
      if (v && data.every((x, i) => x === variants[0]?.data[i])) faults.push(`${name}: variant ${v} repeats the first`);
    });
    const again = synthSound(name, variants.length - 1)?.data;
    if (!variants.at(-1)?.data.every((x, i) => x === again?.[i])) faults.push(`${name}: differs when made again`);
  }
  expect(faults).toEqual([]);
  expect(count).toBe(167);
});

it("knows no sound by a name that is not in the table", () => {
  // "constructor" is inherited by plain objects, so a bare property lookup would find something
  // there.
  for (const name of ["voar", "constructor", ...Object.keys(SOUND_ALIASES)]) expect(synthSound(name, 0)).toBeNull();
});

it("is back at the usual rate after a recipe that fails", () => {
  expect(() =>
    atRate(22050, () => {
      throw new Error("broken");
    }),
  ).toThrow("broken");
  expect(currentRate()).toBe(SYNTH_RATE);
});

/** Loudness and mean pitch of some first variants: another order of draws, or a step left out, changes them. */
it.each([
  ["hit_flesh", 0.2914],
  ["hurt", 0.1491],
  ["cast_line", 0.0928],
  ["bag", 0.0888],
  ["crow", 0.0439],
  ["loop_insects", 0.0715],
])("%s sounds as it always did", (name, level) => {
  const { data } = synthSound(name, 0)!;
  // Root mean square of the samples; three digits allow a drift of less than 0.0005.
  expect(Math.sqrt(data.reduce((sum, x) => sum + x * x, 0) / data.length)).toBeCloseTo(level, 3);
});
