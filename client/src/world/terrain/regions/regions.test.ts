/*
 * Checks what the regions' terrains promise by calling their heights, splats, spawn pickers and
 * fishing rules directly. One sweep runs each listed terrain over a local grid and feeds the
 * height found there into the same terrain's splat; other cases draw spawn points and measure the
 * ground under them. Heights and canyon distance take local x, while splats and spawn points use
 * world x, so `cx` is added or subtracted in between.
 */
import { describe, expect, it } from "vitest";
import type { SpawnZone } from "../../types";
import type { RegionTerrain } from "../types";
import { ASH_LAYOUT, ashHeight, ashTerrain } from "./ash";
import { brenhasSpawns, brenhasTerrain } from "./brenhas";
import { coastFish, coastPearlBonus, coastSpawns, coastTerrain } from "./coast";
import { canyonDistance, desfiladeiroSpawns, desfiladeiroTerrain } from "./desfiladeiro";
import { ermoTerrain } from "./ermo";
import { grutasTerrain } from "./grutas";
import { iceTerrain } from "./ice";
import { swampTerrain } from "./swamp";
import { vargaSpawns, vargaTerrain } from "./varga";

const regions: RegionTerrain[] = [
  ashTerrain,
  swampTerrain,
  iceTerrain,
  desfiladeiroTerrain,
  ermoTerrain,
  vargaTerrain,
  brenhasTerrain,
  coastTerrain,
  grutasTerrain,
];

describe("the ground of the regions", () => {
  it("opens the rim of Cinzaterra to the gate of Varga", () => {
    const { x, z } = ASH_LAYOUT.south;
    expect(ashHeight(x, z - 12)).toBeLessThan(10);
    expect(Math.abs(ashHeight(x, z - 14) - ashHeight(x, z))).toBeLessThan(1.5);
  });

  it("fills every layer weight with a sound number, also where the record held another vertex", () => {
    // Starts at 9, outside the accepted range, so a weight that a splat leaves unwritten shows at
    // the first point.
    const out = { a: [9, 9, 9, 9], s: 9, t: [9, 9, 9] } as Parameters<RegionTerrain["splat"]>[3];
    for (const region of regions) {
      for (let lx = -220; lx <= 220; lx += 11) {
        for (let lz = -220; lz <= 220; lz += 11) {
          region.splat(region.cx + lx, lz, region.height(lx, lz), out, 0.5, 0.5);
          for (const v of [...out.a, out.s, ...out.t]) {
            // Written as a negated range so that NaN fails too; `v < 0 || v >= 8` would let it
            // pass.
            if (!(v >= 0 && v < 8)) throw new Error(`${region.key} ${lx},${lz}: ${JSON.stringify(out)}`);
          }
        }
      }
    }
  });
});

describe("homes of the regions' creatures", () => {
  // Picks can be random, hence 40 draws per zone. The filter accepts everything, so only the
  // region's own conditions count; without a `pickSpawn` the zone's centre stands in.
  const picked = (region: RegionTerrain, zone: SpawnZone) =>
    Array.from({ length: 40 }, () => region.pickSpawn?.(zone, () => true) ?? zone);

  it.each([
    ["brenhas", brenhasTerrain, brenhasSpawns()],
    ["varga", vargaTerrain, vargaSpawns()],
    ["coast", coastTerrain, coastSpawns()],
  ])("%s: on dry, reachable ground inside the zone", (_name, region, zones) => {
    for (const zone of zones) {
      // Zones of the grutas in the coast's list need that terrain's own `cx`, height and bounds.
      const own = region.key === "coast" && zone.region === "grutas" ? grutasTerrain : region;
      for (const { x, z } of picked(own, zone)) {
        const h = own.height(x - own.cx, z);
        expect(h, `${zone.type} ${x},${z}`).toBeGreaterThan(own === grutasTerrain ? -0.3 : 0.2);
        expect(h).toBeLessThan(own === grutasTerrain ? 2 : 24);
        expect(Math.hypot(x - zone.x, z - zone.z)).toBeLessThanOrEqual(zone.r + 1e-9);
      }
    }
  });

  it("desfiladeiro: on the canyon's floor", () => {
    for (const zone of desfiladeiroSpawns()) {
      for (const { x, z } of picked(desfiladeiroTerrain, zone)) {
        expect(canyonDistance(x - desfiladeiroTerrain.cx, z), `${zone.type} ${x},${z}`).toBeLessThan(-1);
      }
    }
  });
});

it("fishes pearls and the coast's own fish only in its sea", () => {
  // Same spot as the next case: only the third argument, 2 or 1, decides between a fish and null.
  expect(coastFish(-6112, 40, 2)).toBe("robalo_salmoura");
  expect(coastFish(-6112, 40, 1)).toBeNull();
  expect(coastFish(-130, 10, 2)).toBeNull();
  expect(coastFish(-7009, -24, 2)).toBeNull();
  expect([coastPearlBonus(-6108, -22), coastPearlBonus(-6010, 40), coastPearlBonus(-130, 10)]).toEqual([
    0.06, 0.025, 0,
  ]);
});
