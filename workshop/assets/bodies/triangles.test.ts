/*
 * Counts the triangles of each body by kind, in full files and in light copies, and lists those
 * above their limit.
 */
import { expect, it } from "vitest";
import { type BodyKind, fileCosts } from "../../models/file-costs";

const MOST: Readonly<Record<BodyKind, number>> = { heroes: 12_000, townspeople: 4000, monsters: 5000, animals: 4000 };
const WINGED = new Set(["dragon", "draco_cinza", "griffin"]);

it.each([
  ["full files", false, 1],
  ["light copies", true, 0.5],
] as const)(
  "nobody from %s has more triangles than his kind may",
  async (_, light, share) => {
    const costs = await fileCosts(light);
    const heavy = (Object.keys(MOST) as BodyKind[]).flatMap((kind) => {
      // An empty kind would otherwise pass, having nobody too heavy.
      expect(costs[kind].length, kind).toBeGreaterThan(0);
      // A winged name gets 6000 in place of its kind's limit; in light copies that is 3000.
      return costs[kind].filter(({ name, triangles }) => triangles > (WINGED.has(name) ? 6000 : MOST[kind]) * share);
    });
    expect(heavy).toEqual([]);
  },
  60_000,
);
