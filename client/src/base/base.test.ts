/*
 * Pins down the base helpers by exact results: seeded noise, rounding, lookup, text, storage and
 * the building of classes from sets. Each test makes its own generator, table or class, so none
 * depends on another having run. The `installOperations` tests go furthest, changing one object
 * and then checking what a second one, or a restart, gets.
 */
import { describe, expect, test } from "vitest";
import { fresh, installOperations, lasting, startFields } from "./install";
import { fbm, hash2d, ridgeProfile, valueNoise } from "./noise";
import { roundHalfUp, roundUp, smoothstep } from "./numbers";
import { makeRng } from "./random";
import { readStored, writeStored } from "./storage";
import { table } from "./table";
import { escapeHtml, grouped } from "./text";

test("the noise toolkit gives the world's own numbers", () => {
  const rng = makeRng(1337);
  // The list is filled from top to bottom, so the first three entries are consecutive draws of one
  // generator; another `rng()` among them would shift the rest.
  const cases: [number, number][] = [
    [rng(), 0.184412],
    [rng(), 0.189989],
    [rng(), 0.810472],
    [hash2d(3, -7), 0.232474],
    [valueNoise(2.5, -1.25), 0.217085],
    [fbm(1.5, 2.5), 0.482366],
    [fbm(-3.2, 7.7, 2), 0.435705],
    [ridgeProfile(0.3), 0.690983],
    [smoothstep(1.05, 0.55, 0.55), 1],
  ];
  for (const [got, wanted] of cases) expect(got).toBeCloseTo(wanted, 5);
});

test("rounding forgives float noise, and only that", () => {
  // In floating point 90 * 1.15 falls just short of 103.5, and a bare `Math.floor(x + 0.5)` would
  // give 103.
  expect(roundHalfUp(90 * 1.15)).toBe(104);
  expect(roundHalfUp(2.49)).toBe(2);
  expect(roundUp(3.0000000000000004)).toBe(3);
  expect(roundUp(3.01)).toBe(4);
});

test("a table knows only its own entries", () => {
  const t = table({ espada: 1 });
  expect(t.espada).toBe(1);
  // An ordinary object literal would answer with the `constructor` inherited from
  // `Object.prototype`.
  expect(t.constructor).toBeUndefined();
});

test("whole numbers have a point before each three digits", () => {
  for (const n of [0, 7, 999, 1000, 7500.4, 123_456, 1_234_567, -1200])
    expect(grouped(n)).toBe(Math.round(n).toLocaleString("pt-BR"));
});

test("markup in outside text is shown letter by letter", () => {
  expect(escapeHtml(`<b a="1" c='2'>&`)).toBe("&lt;b a=&quot;1&quot; c=&#39;2&#39;&gt;&amp;");
});

test("storage that is missing or throws reads as absent", () => {
  expect(readStored("tessmar_x")).toBeNull();
  expect(writeStored("tessmar_x", "1")).toBe(false);
});

describe("installOperations", () => {
  test("gives each object its own fields, and a new character all but the lasting ones", () => {
    class Thing {
      constructor() {
        startFields(this);
      }
    }
    installOperations(Thing, [{ hp: 3, list: fresh((): number[] => []), seen: lasting((): number[] => []) }]);
    const one = new Thing() as Thing & { hp: number; list: number[]; seen: number[] };
    one.hp = 1;
    one.list.push(1);
    one.seen.push(1);
    // The second object is untouched by the pushes above, since `make` runs once per object.
    expect(new Thing()).toEqual({ hp: 3, list: [], seen: [] });
    // With `true`, `seen` is skipped and keeps its 1, while `hp` and `list` begin again.
    startFields(one, true);
    expect(one).toEqual({ hp: 3, list: [], seen: [1] });
    expect(() => installOperations(Thing, [{ shared: [] }])).toThrow(/shared/);
  });

  test("keeps getters live and refuses a name taken twice", () => {
    class Thing {
      n = 2;
    }
    installOperations(Thing, [
      {
        // Installed by its descriptor, so it is computed at each reading: `n` of 5 gives 10.
        get double() {
          return (this as unknown as Thing).n * 2;
        },
      },
    ]);
    const thing = new Thing() as Thing & { double: number };
    thing.n = 5;
    expect(thing.double).toBe(10);
    // The name is already on the prototype, so even a plain field may not take it.
    expect(() => installOperations(Thing, [{ double: 1 }])).toThrow(/double/);
  });
});
