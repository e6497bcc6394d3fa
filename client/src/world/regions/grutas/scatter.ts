/** Where the cave's walls and glowing fungi stand. Local metres; all draws come from the area's source. */
import type { Rng } from "../../../base/random";
import type { Quality } from "../../../render/types";
import { crowded, within } from "../../gathering-spots";
import { GRUTAS, grutasField } from "../../terrain/regions/grutas";
import type { GroundPoint } from "../../types";

export interface WallPoint extends GroundPoint {
  /** Metres from the cave into the rock. */
  depth: number;
}

/** Points just outside the cave, all round it. */
export function scatterWalls(rng: Rng, quality: Quality): WallPoint[] {
  const step = quality === "baixo" ? 4 : 3.2;
  const walls: WallPoint[] = [];
  for (let i = -70; i <= 70; i += step) {
    for (let j = -70; j <= 70; j += step) {
      const x = i + (rng() - 0.5) * 1.6;
      const z = j + (rng() - 0.5) * 1.6;
      const depth = grutasField(x, z);
      if (depth > 0.9 && depth < 2.4 && rng() < 0.7) walls.push({ x, z, depth });
    }
  }
  return walls;
}

/** Tufts of fungi along the foot of the walls. */
export function scatterFungi(rng: Rng, quality: Quality): GroundPoint[] {
  const wanted = quality === "baixo" ? 110 : 170;
  const spots: GroundPoint[] = [];
  for (let tries = 0; tries < 9000 && spots.length < wanted; tries++) {
    const x = within(rng, GRUTAS.half);
    const z = within(rng, GRUTAS.half);
    const field = grutasField(x, z);
    if (field > -1.3 && field < -0.2 && !crowded(spots, x, z, 1.6)) spots.push({ x, z });
  }
  return spots;
}
