/** Rocks under snow, for the peaks and the waste. */
import { type BufferGeometry, Color, type Material } from "three";
import { placeClone } from "../areas/kits";
import type { Kit } from "../areas/types";
import type { BoulderRecord } from "../types";
import { finishInstanced, groupByCell, makeInstanced, setInstance } from "../vegetation/instancing";
import { rockGeometry } from "../vegetation/rocks";
import type { Site } from "./site";

/** The kit's names. Without a kit the drifts are flat and white, and the others show their stone. */
export type SnowRockShape = "rocha_neve_a" | "rocha_neve_b" | "rocha_neve_c" | "monte_neve";

export interface SnowRock extends BoulderRecord {
  shape: SnowRockShape;
}

/** People walk over the others. */
const REACH: { readonly [shape in SnowRockShape]?: number } = { rocha_neve_a: 0.8, rocha_neve_b: 0.64 };

/** A rock with a cushion of snow on its back. */
function snowyRock(seed: number): readonly [rock: BufferGeometry, snow: BufferGeometry] {
  const rock = rockGeometry(seed, 2).scale(1, 0.8, 0.9);
  const snow = rockGeometry(seed, 2).scale(0.96, 0.3, 0.86).translate(0, 0.56, 0);
  return [rock, snow];
}

/** The plain forms' half-widths at size 1: those of the models. */
const PLAIN_SIZE: Readonly<Record<SnowRockShape, number>> = {
  rocha_neve_a: 0.75,
  rocha_neve_b: 0.75,
  rocha_neve_c: 0.45,
  monte_neve: 0.65,
};

const _color = new Color();

/** Needs the materials "snow rock" and "snow". */
export function dropSnowRocks(
  { world, grp, M, copies, quality }: Site,
  kit: Kit | null,
  rocks: readonly SnowRock[],
): void {
  for (const { x, y, z, s, r, shape } of rocks) {
    const reach = (REACH[shape] ?? 0) * s;
    if (reach > 0.5) world.grid.add(x, z, reach, "rock");
    const scale = shape === "rocha_neve_a" ? s / 3 : 0.8 * s;
    if (!kit) continue;
    const copy = placeClone(kit[shape] ?? kit["rocha_neve_a"]!, x, y, z, r, scale);
    // So low that whoever stands before it still sees the snow on its back.
    if (shape === "rocha_neve_a") copy.scale.y *= 0.62;
    copy.updateMatrixWorld(true);
    copies.push(copy);
  }
  if (kit) return;
  const forms = [4, 9].map(snowyRock);
  groupByCell(rocks, 64).forEach((group, k) => {
    const [rock, snow] = forms[k % forms.length]!;
    const stones = makeInstanced(rock, M["snow rock"] as Material, group.length, quality !== "baixo");
    const caps = makeInstanced(snow, M["snow"] as Material, group.length, false);
    for (const { x, y, z, s, r, shape } of group) {
      const drift = shape === "monte_neve";
      const size = PLAIN_SIZE[shape] * s;
      const shade = _color.setScalar(0.8 + 0.2 * ((x * 0.7) % 1) ** 2);
      setInstance(stones, x, y, z, r, size, drift ? 0.3 * size : 0.8 * size, shade);
      setInstance(caps, x, y + 0.02, z, r, 1.06 * size, drift ? 0.9 * size : 0.8 * size, _color.setScalar(1));
    }
    finishInstanced(grp, stones);
    finishInstanced(grp, caps);
  });
}
