/*
 * Weighs bodies and weapons by kind, once in full and once as light copies, and checks the bytes
 * sent for each kind and the unpacked pictures of all kinds together.
 */
import { expect, it } from "vitest";
import { weighBodies } from "./card";

const MEGABYTE = 1_000_000;

/** Megabytes that are sent for each kind, in full and as light copies. */
const SENT = {
  clips: [0.7, 0.7],
  heroes: [1.5, 0.5],
  "other people": [1.2, 0.4],
  "armour and capes": [3.3, 0.9],
  monsters: [2.8, 0.9],
  animals: [5, 2],
  weapons: [1.5, 0.6],
} as const;

it.each([
  ["full files", 0, 200],
  ["light copies", 1, 30],
] as const)(
  "%s of bodies and weapons are quickly loaded, and a graphics card has room for them",
  async (_, i, most) => {
    const weights = await weighBodies("client/public/assets", i === 1);
    const heavy = Object.entries(SENT).filter(([kind, limits]) => {
      const { bytes } = weights[kind as keyof typeof SENT];
      // A kind without bytes is listed as well, so a pattern that no longer finds its files fails
      // here.
      return !bytes || bytes > limits[i] * MEGABYTE;
    });
    expect(heavy).toEqual([]);
    const unpacked = Object.values(weights).reduce((sum, weight) => sum + weight.unpacked, 0);
    expect(unpacked / MEGABYTE).toBeLessThanOrEqual(most);
  },
  30_000,
);
