/*
 * Pins what the seeded scatter functions lay out: counts per quality, two sample trees, the herbs,
 * and how dense the closed wood looks. Their random numbers come from fixed seeds, so one more
 * draw, or a reordered one, shifts everything after it and changes these numbers. The last test
 * samples views with its own seed and counts trunks in each.
 */
import { expect, test } from "vitest";
import { makeRng } from "../../../base/random";
import { BRENHAS, BRENHAS_PLACES, brenhasHeight } from "../../terrain/regions/brenhas";
import { distTo } from "../../terrain/regions/shared";
import { blocked, scatterTrunks, scatterWoods, scatterWoodsHerbs, thicket } from "./scatter";

test.each([
  ["alto", 230, 141, 89, 23],
  ["baixo", 150, 85, 65, 21],
] as const)("the woods' trees at quality %s", (quality, all, oaks, ashes, old) => {
  const trees = scatterWoods(quality);
  const of = (wood: string) => trees.filter((one) => one.wood === wood).length;
  expect([trees.length, of("carvalho"), of("freixo"), trees.filter(({ grove }) => grove).length]).toEqual([
    all,
    oaks,
    ashes,
    old,
  ]);
  const place = ({ x, z, s }: { x: number; z: number; s: number }) => [x - BRENHAS.cx, z, s].map((n) => +n.toFixed(2));
  // Both qualities share these trees, since the wanted number only decides where planting stops.
  expect(place(trees[0]!.tree)).toEqual([-23.7, -164.89, 1.6]);
  expect(place(trees[18]!.tree)).toEqual([-124.65, 93.11, 0.98]);
});

test("the woods' herbs", () => {
  const herbs = scatterWoodsHerbs(scatterWoods("medio").map(({ tree }) => tree));
  expect([herbs.length, herbs.filter(({ kind }) => kind === "herb_blue").length]).toEqual([32, 17]);
});

test("wherever the wood is closed, one stands among trunks", () => {
  const trees = scatterWoods("medio").map(({ tree }) => tree);
  const all = [...trees, ...scatterTrunks(trees)];
  const rng = makeRng(7);
  let [views, closed] = [0, 0];
  while (views < 400) {
    const [x, z] = [(rng() * 2 - 1) * 180, (rng() * 2 - 1) * 180];
    const h = brenhasHeight(x, z);
    // Rejected points do not count as views, so the loop runs until 400 spots have really been
    // looked at.
    if (thicket(x, z) < 0.4 || blocked(x, z, 6) || h < 0.5 || h > 20 || distTo(x, z, BRENHAS_PLACES.grove) < 36)
      continue;
    views++;
    // What the camera shows at its widest: 25 m across, more to the north than to the south.
    const seen = all.filter((t) => Math.abs(t.x - BRENHAS.cx - x) < 12.5 && t.z > z - 13 && t.z < z + 6);
    if (seen.length >= 4) closed++;
  }
  expect(closed / views).toBeGreaterThan(0.9);
});
