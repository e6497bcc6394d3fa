import { smoothstep } from "../../base/numbers";
import type { World } from "../types";
import type { Placed } from "./near-things";

/** Edge of the squares by which stones are found, metres. */
const SQUARE = 4;
const keyOf = (i: number, j: number): number => 100_000 * i + j;

/** Shares of a stone's half width: where one begins to step up, and where one stands on top. */
const [EDGE, TOP] = [1.25, 0.55];

/** Where a stone stops nobody, people are drawn on top of it, and not with their legs in the rock. */
export function standOnStones(
  { drawnLand: land, grid }: Pick<World, "drawnLand" | "grid">,
  placed: readonly Placed[],
): void {
  if (!land) return;
  const squares = new Map<number, Placed[]>();
  for (const one of placed) {
    const { x, z, s, form } = one;
    if (!form.tread || grid.any(x, z, 0)) continue;
    const far = EDGE * s * form.tread.wide;
    for (let i = Math.floor((x - far) / SQUARE); i <= (x + far) / SQUARE; i++)
      for (let j = Math.floor((z - far) / SQUARE); j <= (z + far) / SQUARE; j++) {
        const key = keyOf(i, j);
        const there = squares.get(key);
        if (there) there.push(one);
        else squares.set(key, [one]);
      }
  }
  if (!squares.size) return;
  const ground = land.heightAt;
  land.heightAt = (x, z) => {
    const there = squares.get(keyOf(Math.floor(x / SQUARE), Math.floor(z / SQUARE)));
    let up = 0;
    if (there)
      for (const { x: east, z: south, s, form } of there) {
        const { wide, high } = form.tread!;
        const away = Math.hypot(x - east, z - south) / (s * wide);
        up = Math.max(up, (s * high - (form.sunk ?? 0.12)) * (1 - smoothstep(TOP, EDGE, away)));
      }
    return ground(x, z) + up;
  };
}
