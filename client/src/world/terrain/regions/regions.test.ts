import { describe, expect, it } from "vitest";
import type { RegionTerrain, SpawnZone } from "../../types";
import { ASH_LAYOUT, ashHeight, ashTerrain } from "./ash";
import { brenhasSpawns, brenhasTerrain } from "./brenhas";
import { coastFish, coastPearlBonus, coastSpawns, coastTerrain, grutasTerrain } from "./coast";
import { canyonDistance, desfiladeiroSpawns, desfiladeiroTerrain } from "./desfiladeiro";
import { ermoTerrain } from "./ermo";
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
  it.each([
    ["ash", 600.01, 20, 45.71, "gravel"],
    ["ash", 882, 29, 3.242, "gravel"],
    ["ash", 1040, 140, 7.81, "gravel"],
    ["ash", 1045.5, -40.25, 1.33, "gravel"],
    ["swamp", 1883, 23, 1.289, "mud"],
    ["swamp", 1930.5, 64.5, 1.341, "mud"],
    ["swamp", 2500, 0, 24.27, "dirt"],
    ["ice", 3085, -70, 3.501, "snow"],
    ["ice", 3040.5, 50.25, 11.58, "snow"],
    ["desfiladeiro", 5355, 15, 3.2, "sand"],
    ["desfiladeiro", 5480, 45, 20.044, "gravel"],
    ["desfiladeiro", 5575, -140, 2.225, "sand"],
    ["ermo", 6510, -78, -3.21, "water"],
    ["ermo", 6600.5, -30.25, 11.087, "snow"],
    ["varga", -2610, 0, 9.424, "stone"],
    ["varga", -2450.5, -30.5, 8.707, "grass"],
    ["brenhas", -3860, 40, -2.063, "water"],
    ["brenhas", -4070.5, -60.25, 12.071, "leaves"],
    ["coast", -5930.5, 100.25, 8.203, "grass"],
    ["coast", -5813, -10, 8.658, "dirt"],
    ["grutas", -7009, -24, -0.75, "water"],
    // biome-ignore lint/suspicious/noApproximativeNumericConstant: a height in metres, no root of anything
    ["grutas", -6970, -32, 0.707, "stone"],
  ])("%s at %d, %d is %d m high, of %s", (key, x, z, height, ground) => {
    const region = regions.find((r) => r.inBand(x));
    expect(region?.key).toBe(key);
    const h = region?.height(x - region.cx, z) ?? Number.NaN;
    expect(Math.abs(h - height)).toBeLessThan(0.001);
    expect(region?.ground(x, z, h)).toBe(ground);
  });

  it("opens the rim of Cinzaterra to the gate of Varga", () => {
    const { x, z } = ASH_LAYOUT.south;
    expect(ashHeight(x, z - 12)).toBeLessThan(10);
    expect(Math.abs(ashHeight(x, z - 14) - ashHeight(x, z))).toBeLessThan(1.5);
  });

  it("fills every layer weight with a sound number, also where the record held another vertex", () => {
    const out = { a: [9, 9, 9, 9], s: 9, t: [9, 9, 9] } as Parameters<RegionTerrain["splat"]>[3];
    for (const region of regions) {
      for (let lx = -220; lx <= 220; lx += 11) {
        for (let lz = -220; lz <= 220; lz += 11) {
          region.splat(region.cx + lx, lz, region.height(lx, lz), out, 0.5, 0.5);
          for (const v of [...out.a, out.s, ...out.t]) {
            if (!(v >= 0 && v < 8)) throw new Error(`${region.key} ${lx},${lz}: ${JSON.stringify(out)}`);
          }
        }
      }
    }
  });
});

describe("homes of the regions' creatures", () => {
  const picked = (region: RegionTerrain, zone: SpawnZone) =>
    Array.from({ length: 40 }, () => region.pickSpawn?.(zone, () => true) ?? zone);

  it.each([
    ["brenhas", brenhasTerrain, brenhasSpawns()],
    ["varga", vargaTerrain, vargaSpawns()],
    ["coast", coastTerrain, coastSpawns()],
  ])("%s: on dry, reachable ground inside the zone", (_name, region, zones) => {
    for (const zone of zones) {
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

  it("takes the zone's centre when nothing is free", () => {
    const zone = vargaSpawns()[0] as SpawnZone;
    expect(vargaTerrain.pickSpawn?.(zone, () => false)).toEqual({ x: zone.x, z: zone.z });
  });
});

it("fishes pearls and the coast's own fish only in its sea", () => {
  expect(coastFish(-6112, 40, 2)).toBe("robalo_salmoura");
  expect(coastFish(-6112, 40, 1)).toBeNull();
  expect(coastFish(-130, 10, 2)).toBeNull();
  expect(coastFish(-7009, -24, 2)).toBeNull();
  expect([coastPearlBonus(-6108, -22), coastPearlBonus(-6010, 40), coastPearlBonus(-130, 10)]).toEqual([
    0.06, 0.025, 0,
  ]);
});
