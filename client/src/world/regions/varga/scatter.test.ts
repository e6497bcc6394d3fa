/*
 * Fixes what the steppe's scatter functions yield: the exact counts of ores, trees, herbs and
 * sheaves, then the rough number of tufts and where none may stand. It holds only while the
 * scattering repeats itself from run to run.
 */
import { expect, test } from "vitest";
import { inVargaCity, VARGA, vargaHeight, vargaRoadDist } from "../../terrain/regions/varga";
import {
  scatterSteppeGrass,
  scatterVargaHerbs,
  scatterVargaOres,
  scatterVargaTrees,
  scatterWheat,
  TUFT,
} from "./scatter";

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

test("sixty thousand tufts grow on the whole steppe, and none on a road or in the city", () => {
  let count = 0;
  const side = 48;
  // Ten by ten squares of 48 cover -240 to 240 either way; only x needs VARGA.cx taken off for the
  // terrain's functions.
  for (let x = -240; x < 240; x += side)
    for (let z = -240; z < 240; z += side) {
      const tufts = scatterSteppeGrass({ x: VARGA.cx + x, z, side }, "alto", (wx, wz) =>
        vargaHeight(wx - VARGA.cx, wz),
      );
      for (let row = 0; row < tufts.length; row += TUFT) {
        const [lx, lz] = [tufts[row]! - VARGA.cx, tufts[row + 2]!];
        if (vargaRoadDist(lx, lz) < 2.3 || inVargaCity(lx, lz)) throw new Error(`grass at ${lx}, ${lz}`);
      }
      count += tufts.length / TUFT;
    }
  // Within two per cent: 58801 to 61199 tufts pass.
  expect(Math.abs(count / 60000 - 1)).toBeLessThan(0.02);
});
