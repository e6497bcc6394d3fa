/*
 * Checks the spawn zones as a list first, then by drawing points from each and asking the law and
 * the terrain about them. The last test covers the fallback when no point is legal.
 */
import { describe, expect, test } from "vitest";
import { MONSTERS } from "../../data/index";
import { inIlha } from "../../island/rules/layout";
import { regionAt } from "../terrain/frames";
import { heightAt, wallAt } from "../terrain/space";
import { areaKeyAt, zoneArea } from "./areas";
import { riskAtPoint } from "./law";
import { randomSpawnPoint, worldSpawnZones } from "./spawn";
import { allSpawnZones, valleySpawnZones } from "./zones";

test("168 zones, the valley's first, each in its area and of a known creature", () => {
  const zones = allSpawnZones();
  expect(zones.length).toBe(168);
  // The valley's zones fill the first 30 places and all later ones name a region, so order and
  // count are tied to this number.
  expect(zones.slice(0, 30)).toEqual(valleySpawnZones());
  expect(zones.slice(30).some((zone) => zone.region === undefined)).toBe(false);
  expect(zones.some((zone) => inIlha(zone.x))).toBe(false);
  // Comparing a filtered list with an empty one makes a failure show the offending zones.
  expect(zones.filter((zone) => zoneArea(zone) !== areaKeyAt(zone.x))).toEqual([]);
  expect(zones.filter((zone) => !MONSTERS[zone.type]).map((zone) => zone.type)).toEqual([]);
});

describe("every creature appears on legal ground, outside the safe places", () => {
  const open = () => true;
  // worldSpawnZones, unlike the plain list, attaches the pickers of regions that have their own
  // rule, so those are tried too.
  test.each(worldSpawnZones(open).map((zone) => [`${zoneArea(zone)} ${zone.type}`, zone] as const))("%s", (_, zone) => {
    // Points are random, so one draw would prove little.
    for (let i = 0; i < 60; i++) {
      const { x, z } = randomSpawnPoint(zone, open);
      expect(Math.hypot(x - zone.x, z - zone.z)).toBeLessThanOrEqual(zone.r + 1e-9);
      // A protected point fails: the expected law is then "ordeira", which "protegida" does not
      // equal. Lawless ground passes only inside a region.
      expect([riskAtPoint(x, z), wallAt(x, z), regionAt(x)?.key]).toEqual([
        regionAt(x) && riskAtPoint(x, z) === "semlei" ? "semlei" : "ordeira",
        false,
        zone.region,
      ]);
      if (zone.shore) expect(heightAt(x, z)).toBeLessThan(1.6);
      expect(heightAt(x, z)).toBeLessThan(24);
    }
  });
});

test("a zone without a legal point yields its centre, however chance falls", () => {
  const [rabbit] = valleySpawnZones();
  if (!rabbit) throw new Error("no zone");
  // Everything is free here, so it is the distance to the town that rules out each point of this
  // circle.
  expect(randomSpawnPoint({ ...rabbit, x: 0, z: 0, r: 5 }, () => true)).toEqual({ x: 0, z: 0 });
  const [, wolf] = allSpawnZones().filter((zone) => zone.region === "ash");
  if (!wolf) throw new Error("no zone");
  // Here the ground may be legal, but nothing is free; the regional branch must fall back to the
  // centre as well.
  expect(randomSpawnPoint(wolf, () => false)).toEqual({ x: wolf.x, z: wolf.z });
});
