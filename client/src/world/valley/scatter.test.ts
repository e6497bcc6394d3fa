/*
 * Pins the scatter of trees and ores to known results, which seeded chance makes repeatable. For
 * the trees a fresh source first spends the town's draws, so that the forest starts from the same
 * draw as in wholeForest; the ores have a seed of their own.
 */
import { expect, it } from "vitest";
import { makeRng } from "../../base/random";
import type { Quality } from "../../render/types";
import type { TreeRecord } from "../types";
import { scatterOres, scatterTrees, VALLEY_SEED } from "./scatter";

/** Draws that the town takes before the forest begins. */
const TOWN_DRAWS = 1061;

function forest(quality: Quality): TreeRecord[] {
  const rng = makeRng(VALLEY_SEED);
  for (let i = 0; i < TOWN_DRAWS; i++) rng();
  return scatterTrees(rng, quality);
}

const place = ({ x, z, type, v, s }: TreeRecord) => `${x.toFixed(2)} ${z.toFixed(2)} ${type} ${v} ${s.toFixed(3)}`;

it("plants the same forest in every game", () => {
  expect(forest("medio").slice(0, 3).map(place)).toEqual([
    "57.31 -88.07 oak 0 1.041",
    "176.41 -94.95 pine 0 0.943",
    "-58.65 -196.37 oak 2 1.222",
  ]);
});

it.each([
  ["alto", 291, 216, 133],
  ["medio", 218, 166, 96],
  ["baixo", 148, 109, 63],
] as const)("mixes the trees at quality %s", (quality, oak, pine, autumn) => {
  const trees = forest(quality);
  const count = (type: string) => trees.filter((tree) => tree.type === type).length;
  // At alto 291 + 216 + 133 = 640, the tree limit; the 22 dead ones are the graveyard's 16 + 6,
  // which are set after that limit.
  expect([count("oak"), count("pine"), count("autumn"), count("dead")]).toEqual([oak, pine, autumn, 22]);
});

it("lays the ores of the mountains", () => {
  // Leaves out the five fixed irons, which follow the 110 scattered rocks.
  const rocks = scatterOres().slice(0, 110);
  expect(rocks.filter((rock) => rock.mat === "cobre")).toHaveLength(42);
  const rich = rocks.filter((rock) => rock.rich).map(({ mat, x, z }) => `${mat} ${Math.round(x)} ${Math.round(z)}`);
  expect(rich).toEqual(["cobre 84 171", "ferro -78 150"]);
});
