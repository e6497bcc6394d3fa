/** npm run bench:map: how fast the ground answers, and what it leaves for the garbage collector. */
import { areaName } from "../client/src/world/rules/areas";
import { VALLEY_HALF } from "../client/src/world/terrain/bands";
import { REGIONS } from "../client/src/world/terrain/frames";
import { heightAt } from "../client/src/world/terrain/space";
import { makeSplatSample, terrainSplat } from "../client/src/world/terrain/splat";

const SIDE = 256;
type Ask = (x: number, z: number) => unknown;

/** Asks at 65,536 points of a square. */
function sweep(cx: number, half: number, ask: Ask): void {
  for (let row = 0; row < SIDE; row++) {
    const z = ((row + 0.5) / SIDE - 0.5) * 2 * half;
    for (let col = 0; col < SIDE; col++) ask(cx + ((col + 0.5) / SIDE - 0.5) * 2 * half, z);
  }
}

/** Microseconds a call, of the fastest of several sweeps. */
function microseconds(cx: number, half: number, ask: Ask): number {
  let best = Infinity;
  for (let pass = 0; pass < 8; pass++) {
    const from = performance.now();
    sweep(cx, half, ask);
    best = Math.min(best, performance.now() - from);
  }
  return (best * 1000) / (SIDE * SIDE);
}

/** Bytes a million calls: the heap's growth over short runs, without those in which it was swept. */
function bytesPerMillion(cx: number, half: number, ask: Ask): number {
  const calls = 2000;
  const growth: number[] = [];
  for (let run = 0; run < 200; run++) {
    const before = process.memoryUsage().heapUsed;
    for (let i = 0; i < calls; i++) ask(cx + half * ((i % 50) / 25 - 1), half * (i / 1000 - 1));
    const grown = process.memoryUsage().heapUsed - before;
    if (grown >= 0) growth.push(grown);
  }
  growth.sort((a, b) => a - b);
  return ((growth[growth.length >> 1] ?? 0) * 1e6) / calls;
}

export default async function main(): Promise<void> {
  const sample = makeSplatSample();
  const splat: Ask = (x, z) => terrainSplat(x, z, 2, sample);
  const nothing: Ask = (x) => x;
  const areas = [{ key: "vale", cx: 0, half: VALLEY_HALF }, ...Object.values(REGIONS)];
  for (const { cx, half } of areas) sweep(cx, half, (x, z) => heightAt(x, z) + Number(splat(x, z) ?? 0));

  console.log("area                      heightAt µs   splat µs   heightAt bytes/million   splat bytes/million");
  for (const { key, cx, half } of areas) {
    const idle = bytesPerMillion(cx, half, nothing);
    const cells = [
      areaName(key).padEnd(24),
      microseconds(cx, half, heightAt).toFixed(2).padStart(12),
      microseconds(cx, half, splat).toFixed(2).padStart(10),
      Math.max(0, bytesPerMillion(cx, half, heightAt) - idle)
        .toFixed(0)
        .padStart(24),
      Math.max(0, bytesPerMillion(cx, half, splat) - idle)
        .toFixed(0)
        .padStart(21),
    ];
    console.log(cells.join(" "));
  }

  console.log(
    "(A fraction that crosses a call takes 12 to 16 bytes: the caller's x, the height itself. No object is made.)",
  );

  const from = performance.now();
  await import("../client/src/data/index");
  console.log(`catalogue loaded in ${(performance.now() - from).toFixed(1)} ms`);
}
