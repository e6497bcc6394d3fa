/** Small things all over a region's ground. One steps over them: they have no obstacle, and nobody gathers them. */
import type { BufferGeometry } from "three";
import { makeRng } from "../../base/random";
import { within } from "../gathering-spots";
import type { GroundPoint } from "../types";
import { repeatShape } from "../vegetation/instancing";
import type { Site } from "./site";

export interface Strewn {
  shape: BufferGeometry;
  /** Key of the region's materials. */
  material: string;
  /** How many there are; a third of it on weak devices, unless the land is known by them. */
  count: number;
  always?: true;
  seed: number;
  size: readonly [least: number, more: number];
  /** Height in metres for one of size 1. */
  tall?: number;
  /** A direction in which all of them lie, as the wind laid them. */
  yaw?: number;
  /** Whether a local point lies where there are any. Asked first: to reckon a height takes longest. */
  within?(x: number, z: number): boolean;
  /** Whether one lies at a local point. */
  fits(x: number, z: number, h: number): boolean;
}

export function strew(site: Site, things: Strewn): void {
  const { shape, material, count, always, seed, size, tall = 1, yaw, fits } = things;
  const { frame, grp, M, quality } = site;
  const rng = makeRng(seed);
  const wanted = quality === "baixo" && !always ? count / 3 : count;
  const found: (GroundPoint & { y: number; s: number; r: number })[] = [];
  for (let tries = 0; tries < 12 * count && found.length < wanted; tries++) {
    const place = { x: within(rng, 0.93 * frame.half), z: within(rng, 0.93 * frame.half) };
    const [s, turn] = [size[0] + size[1] * rng() ** 2, rng()];
    if (things.within && !things.within(place.x, place.z)) continue;
    const at = site.at(place);
    if (
      !fits(place.x, place.z, at.y) ||
      site.world.grid.any(at.x, at.z, 0.2) ||
      site.world.grid.covered(at.x, at.z, 0.2)
    )
      continue;
    found.push({ ...at, s, r: yaw === undefined ? 6.28 * turn : yaw + 0.5 * (turn - 0.5) });
  }
  repeatShape(grp, shape, M[material]!, found, {
    ...{ cell: 64, tall },
    shade: (x) => 0.75 + 0.35 * ((x * 0.37) % 1) ** 2,
  });
}
