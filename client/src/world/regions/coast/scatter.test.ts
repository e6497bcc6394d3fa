/*
 * Pins the fixed-seed scatter of trees, ores and herbs to exact counts, so a changed seed, draw
 * order or placement rule can show up here.
 */
import { expect, test } from "vitest";
import { COAST } from "../../terrain/regions/coast";
import { scatterCoastHerbs, scatterCoastOres, scatterCoastTrees } from "./scatter";

test.each([
  ["alto", 140, 139, 97],
  ["baixo", 90, 90, 62],
] as const)("the coast's wood at quality %s", (quality, all, felled, oaks) => {
  const trees = scatterCoastTrees(quality);
  const wood = trees.filter(({ tree }) => !tree.decor);
  // Oaks are counted by wood, not type: a pine with `l` of 0.5 or more also gives "carvalho".
  expect([trees.length, wood.length, wood.filter((one) => one.wood === "carvalho").length]).toEqual([
    all,
    felled,
    oaks,
  ]);
  // Quality changes only how many trees are wanted, so both runs begin with the same one.
  const [first] = trees;
  expect([first!.tree.x - COAST.cx, first!.tree.z].map((n) => +n.toFixed(2))).toEqual([183.97, -93.65]);
});

test("the coast's ores and herbs", () => {
  const ores = scatterCoastOres();
  const herbs = scatterCoastHerbs(ores);
  const count = (list: readonly { kind: string; mat?: string; rich?: boolean }[], test: object): number =>
    list.filter((one) => Object.entries(test).every(([key, value]) => one[key as "kind"] === value)).length;
  // The four "veio" rocks are rich copper themselves, so only one of the five rich ones comes from
  // the fields.
  expect([
    ores.length,
    count(ores, { mat: "cobre" }),
    count(ores, { rich: true }),
    count(ores, { poi: "veio" }),
  ]).toEqual([48, 30, 5, 4]);
  expect([herbs.length, count(herbs, { kind: "herb_blue" })]).toEqual([28, 13]);
});
