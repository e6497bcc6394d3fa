import { expect, test } from "vitest";
import { scatterVargaHerbs, scatterVargaOres, scatterVargaTrees, scatterWheat } from "./scatter";

test("what the steppe has to gather", () => {
  const ores = scatterVargaOres();
  const trees = scatterVargaTrees(ores);
  const herbs = scatterVargaHerbs(
    trees.map(({ tree }) => tree),
    ores,
  );
  const of = (wood: string) => trees.filter((one) => one.wood === wood).length;
  expect([ores.length, ores.filter(({ mat }) => mat === "bronze").length]).toEqual([30, 24]);
  expect([trees.length, trees.filter(({ poi }) => poi).length, of("carvalho"), of("freixo")]).toEqual([60, 14, 29, 31]);
  expect([herbs.length, scatterWheat().sheaves.length]).toEqual([14, 27]);
});
