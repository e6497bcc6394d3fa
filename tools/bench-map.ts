import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";
import { areaName } from "../client/src/world/rules/areas";
import { VALLEY_HALF } from "../client/src/world/terrain/bands";
import { REGIONS } from "../client/src/world/terrain/frames";
import { heightAt } from "../client/src/world/terrain/space";
import { makeSplatSample, terrainSplat } from "../client/src/world/terrain/splat";

export const HELP = "npm run bench:map    how fast the ground answers, and what it leaves for the garbage collector";

/** Points along each side of a square. */
const SIDE = 256;
/** Rows between two looks at the heap: what they leave must fit into its nursery, or it is swept up unseen. */
const ROWS = 8;
/** Bytes a million calls, above which the ground is at fault: half a number a call. */
const LIMIT = 8e6;

interface Square {
  readonly cx: number;
  readonly half: number;
}

/** Asks at the points of some rows. Each sweep calls its question by name and adds the answers up, as the game does. */
type Sweep = (square: Square, from: number, to: number) => void;

const at = (i: number, half: number): number => ((i + 0.5) / SIDE - 0.5) * 2 * half;
const sum = new Float64Array(1);

const heights: Sweep = ({ cx, half }, from, to) => {
  let total = 0;
  for (let row = from; row < to; row++) {
    for (let col = 0; col < SIDE; col++) total += heightAt(cx + at(col, half), at(row, half));
  }
  sum[0] = total;
};

const sample = makeSplatSample();
const splats: Sweep = ({ cx, half }, from, to) => {
  let total = 0;
  for (let row = from; row < to; row++) {
    for (let col = 0; col < SIDE; col++) {
      terrainSplat(cx + at(col, half), at(row, half), 2, sample);
      total += sample.a[0];
    }
  }
  sum[0] = total;
};

/** Makes an object at every point: shows that the bench would see one. */
const objects: Sweep = ({ half }, from, to) => {
  for (let row = from; row < to; row++) {
    for (let col = 0; col < SIDE; col++) kept[col] = { x: at(col, half) };
  }
};
const kept: unknown[] = new Array(SIDE).fill(null);

/** Microseconds a call, of the fastest of several sweeps. */
function microseconds(sweep: Sweep, square: Square): number {
  let best = Infinity;
  for (let pass = 0; pass < 8; pass++) {
    const start = performance.now();
    sweep(square, 0, SIDE);
    best = Math.min(best, performance.now() - start);
    if (!Number.isFinite(sum[0])) throw new Error("the ground gave no number");
  }
  return (best * 1000) / (SIDE * SIDE);
}

setFlagsFromString("--expose-gc");
const collect: (options: { type: "minor" }) => void = runInNewContext("gc");

/** Bytes by which the heap grows over some rows. */
function growth(sweep: Sweep, square: Square, from: number, to: number): number {
  collect({ type: "minor" });
  const before = process.memoryUsage().heapUsed;
  sweep(square, from, to);
  return process.memoryUsage().heapUsed - before;
}

/** Bytes that a million calls leave on the heap. */
function garbage(sweep: Sweep, square: Square): number {
  let left = 0;
  for (let row = 0; row < SIDE; row += ROWS) {
    // Three times, for what the engine does in passing doesn't come again. An empty sweep shows the cost of looking.
    const looks = [0, 1, 2].map(() => growth(sweep, square, row, row + ROWS));
    left += Math.min(...looks) - growth(sweep, square, row, row);
  }
  return Math.max(0, (left * 1e6) / (SIDE * SIDE));
}

export default async function main(): Promise<number> {
  const areas = [{ key: "vale", cx: 0, half: VALLEY_HALF }, ...Object.values(REGIONS)];
  // All times first: until the engine has built its fast code, it makes objects of its own.
  const times = areas.map((area) => [microseconds(heights, area), microseconds(splats, area)] as const);

  console.log("area                      heightAt µs   splat µs   heightAt bytes/million   splat bytes/million");
  let most = 0;
  areas.forEach((area, i) => {
    const left = [garbage(heights, area), garbage(splats, area)] as const;
    most = Math.max(most, ...left);
    const cells = [
      areaName(area.key).padEnd(24),
      times[i]?.[0].toFixed(2).padStart(12),
      times[i]?.[1].toFixed(2).padStart(10),
      left[0].toFixed(0).padStart(24),
      left[1].toFixed(0).padStart(21),
    ];
    console.log(cells.join(" "));
  });
  console.log(`to compare, an object a call: ${garbage(objects, { cx: 0, half: 1 }).toFixed(0)} bytes/million`);

  const start = performance.now();
  await import("../client/src/data/index");
  console.log(`catalogue loaded in ${(performance.now() - start).toFixed(1)} ms`);
  if (most > LIMIT) console.log("Asking for the ground makes objects on the heap: see base/ground.ts.");
  return most > LIMIT ? 1 : 0;
}
