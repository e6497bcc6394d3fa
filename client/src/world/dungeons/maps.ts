import type { HallPlan } from "../terrain/dungeons/hall-plan";
import { CELL } from "../terrain/dungeons/hall-plan";
import type { RegionFrame } from "../terrain/types";

/** Paints a plan as the map of its dungeon: every cell that is no rock, in the colour of its letter. */
export const planPainter =
  ({ cx, cz, half }: RegionFrame, plan: HallPlan, floor: string, colors: { readonly [letter: string]: string }) =>
  (context: CanvasRenderingContext2D, size: number): void => {
    const scale = size / (2 * half);
    context.fillStyle = "#050505";
    context.fillRect(0, 0, size, size);
    for (const { i, j, x, z } of plan.cells()) {
      if (!plan.open(i, j)) continue;
      context.fillStyle = colors[plan.at(i, j)] ?? floor;
      const side = CELL * scale + 0.5;
      context.fillRect((x - cx + half - CELL / 2) * scale, (z - cz + half - CELL / 2) * scale, side, side);
    }
  };

export const LEVEL_COLORS = { "~": "#ff6a1a", "=": "#6a5a50", B: "#5a2020", E: "#3a5a3a" };
