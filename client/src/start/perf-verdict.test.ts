/*
 * Feeds made-up frame rates to the diagnosis and checks which cause it blames and which gains it
 * tells, in what order.
 */
import { expect, test } from "vitest";
import { diagnoseBottleneck } from "./perf-verdict";

/**
 * No suspect reaches its threshold here: half the resolution gains 19 / 18, about 1.06, and needs
 * 1.5.
 */
const BASE = { normal: 18, metade: 19, reflexo: 18, sombra: 18.5, particulas: 18.5, musica: 18.5, som: 18.5, cpu: 22 };

test.each([
  [{ som: 27, musica: 25 }, "som"],
  [{ musica: 25 }, "musica"],
  [{ particulas: 24 }, "particulas"],
  [{ sombra: 24 }, "sombra"],
  [{ metade: 30, cpu: 60 }, "metade"],
  [{ metade: 22 }, "cpu"],
  [{ cpu: 60 }, "geometria"],
])("with %o frames a second the trouble is %s", (changed, cause) => {
  expect(diagnoseBottleneck({ ...BASE, ...changed }).causa).toBe(cause);
});

test("the largest gain is told first, and what was not measured is not told", () => {
  const { som: _, ...silent } = BASE;
  expect(diagnoseBottleneck({ ...BASE, som: 27 }).ganhos).toEqual(["sem som +50%", "metade da resolução +6%"]);
  // The other rates gain at most 18.5 / 18, about 1.03, and gains are told from 1.05.
  expect(diagnoseBottleneck({ ...silent, metade: 18 }).ganhos).toEqual([]);
});
