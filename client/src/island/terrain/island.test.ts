/*
 * Holds the hand-placed layout against the terrain formulas and the rules that read it. The first
 * two tests measure sites, landing place and pier on the computed ground, so a change to either
 * the layout or the height formula can break them. The others pin exact results for arrivals,
 * unlocking by level and position keys.
 */
import { expect, test } from "vitest";
import { groundDist } from "../../base/distance";
import { segmentDist } from "../../base/numbers";
import {
  ISLAND,
  ISLAND_LAYOUT,
  ilhaArea,
  ilhaArrival,
  ilhaDoor,
  ilhaNodes,
  ilhaSiteList,
  ilhaSites,
  inIlha,
  inRect,
  posKey,
  quayPoint,
} from "../rules/layout";
import { BEACH_LINE, ilhaGround, ilhaHeight, shoreMetric } from "./ground";

const { casa, lagoa, pier } = ISLAND_LAYOUT;

test("every site lies on firm land, inside its level's ground, clear of house, path, pond and neighbours", () => {
  const sites = ilhaSiteList(3);
  // The order counts as well as the number: six stations, three fields, three pens.
  expect(sites.map((site) => site.tipo).join()).toMatch(/^(estacao,){6}(plant,){3}curral,curral,curral$/);
  const faults = sites.flatMap((site, i) => {
    const half = site.lado / 2;
    const corners = [-half, half].flatMap((dx) => [-half, half].map((dz) => [site.x + dx, site.z + dz] as const));
    // Free space between two upright squares, along the axis where they lie farther apart;
    // negative when they overlap. Two 6 m sites with centres 7 m apart have a gap of 1.
    const gap = (other: { x: number; z: number; lado: number }): number =>
      Math.max(Math.abs(site.x - other.x), Math.abs(site.z - other.z)) - half - other.lado / 2;
    const checks = {
      sea: corners.some(([x, z]) => shoreMetric(x, z) >= BEACH_LINE),
      outside: corners.some(([x, z]) => !inRect(ilhaArea(site.n), x, z)),
      house: Math.max(Math.abs(site.x - casa.x), Math.abs(site.z - casa.z)) < half + 5,
      path: segmentDist(site.x, site.z, 0, 5, pier.a.x, pier.a.z) <= half,
      pond: groundDist(site, lagoa) <= half + lagoa.r,
      neighbour: sites.some((other, j) => j !== i && gap(other) < 0.5),
      node: ISLAND_LAYOUT.nos.some((n) => Math.max(Math.abs(n.x - site.x), Math.abs(n.z - site.z)) < half + 1),
    };
    // Each fault becomes a text with site and reason, so one failing run names them all.
    return Object.entries(checks).flatMap(([what, bad]) => (bad ? [`${site.tipo} ${site.x},${site.z}: ${what}`] : []));
  });
  expect(faults).toEqual([]);
});

test("one lands dry, walks the pier to its end, and finds deep water beside it", () => {
  const { x, z } = ISLAND_LAYOUT.chegada;
  expect(shoreMetric(x, z)).toBeLessThan(1);
  expect(ilhaHeight(x, z)).toBeGreaterThan(0.3);
  expect(ilhaHeight(0, 57.5)).toBeGreaterThan(-0.2);
  expect(ilhaHeight(5, 58)).toBeLessThan(-1.3);
  // `ilhaGround` takes world metres and `ilhaHeight` local ones, hence the shift in the first call
  // only.
  const at = (lx: number, lz: number) => ilhaGround(ISLAND.x + lx, lz, ilhaHeight(lx, lz));
  expect([at(0, 45), at(13, -14), at(0, -60), at(0, -33)]).toEqual(["stone", "dirt", "water", "gravel"]);
});

test("arrivals, doors and quays", () => {
  // The band's western limit is itself outside.
  expect([inIlha(-2000), inIlha(-1999), inIlha(-1100)]).toEqual([false, true, false]);
  expect(ilhaArrival("ilha")).toEqual({ x: -1549.4, z: 35 });
  expect(ilhaArrival("ilha_porta", 1)).toEqual(ilhaDoor(1));
  expect(ilhaDoor(1).z).toBeCloseTo(4.9);
  expect(ilhaArrival("cais_coast")).toEqual(quayPoint("coast"));
  expect(quayPoint("vila").x).toBeCloseTo(-69.8);
  // Every plain object inherits a `constructor`, so a bare lookup by name would find something
  // here.
  expect(ilhaArrival("constructor")).toBeNull();
});

test("levels unlock sites and nodes", () => {
  expect([1, 2, 3].map((level) => ilhaNodes(level).length)).toEqual([6, 11, 17]);
  expect(ilhaSites("est", 2).map((site) => [site.k, site.livre])).toEqual([
    ["0", true],
    ["1", true],
    ["2", true],
    ["3", true],
    ["4", false],
    ["5", false],
  ]);
  expect(ilhaArea(1)).toEqual({ x0: -22.5, x1: 22.5, z0: -28, z1: 17 });
  // A level above the highest still gets an area.
  expect(ilhaArea(9)).toEqual({ x0: -55, x1: 55, z0: -49, z1: 41 });
});

test("a place has one name", () => {
  // Keys count tenths of a metre, and halves round upward: 2.5 becomes 3, but -2.5 becomes -2. A
  // tiny negative gives "0", not "-0".
  expect([posKey(-1555, -25), posKey(0.04, -0.05), posKey(0.25, -0.25)]).toEqual(["-15550:-250", "0:0", "3:-2"]);
});
