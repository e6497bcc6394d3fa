/** Whether a walker gets to every place of every region, and back: on the ground alone, before anything is built. */
import { expect, test } from "vitest";
import { ISLAND_LAYOUT } from "../../island/rules/layout";
import type { Circle, GroundPoint } from "../types";
import { MAX_SLOPE, VALLEY_HALF } from "./bands";
import { CRYPT_MAP } from "./dungeons/crypt";
import { isMasmorraFloor, MASMORRA_ENTRANCES, MASMORRAS } from "./dungeons/levels";
import { REGIONS } from "./frames";
import { ASH_LAYOUT } from "./regions/ash";
import { BRENHAS_PLACES } from "./regions/brenhas";
import { COAST_PLACES } from "./regions/coast";
import { DESFILADEIRO_PLACES } from "./regions/desfiladeiro";
import { ERMO_PLACES } from "./regions/ermo";
import { GRUTAS_CHAMBERS } from "./regions/grutas";
import { ICE_PLACES } from "./regions/ice";
import { SWAMP_PLACES } from "./regions/swamp";
import { VARGA_PLACES } from "./regions/varga";
import { heightAt } from "./space";
import type { RegionFrame } from "./types";
import { AREAS, COAST_GATE_ARRIVAL, PASS_GATE } from "./valley";

/** A 1 m grid over a frame; a step is refused when it climbs too steeply or leads into deep water. */
class Walker {
  readonly cx: number;
  readonly half: number;
  readonly side: number;
  readonly heights: Float64Array;

  constructor(frame: Pick<RegionFrame, "cx" | "half">) {
    this.cx = frame.cx;
    this.half = frame.half;
    // Both borders count, and the centre has a cell of its own: half = 200 gives 401 cells a side.
    this.side = 2 * frame.half + 1;
    this.heights = new Float64Array(this.side * this.side);
    // Row by row, x running fastest. Only x is shifted by `cx`, since areas are centred on z = 0.
    for (let i = 0; i < this.heights.length; i++) {
      this.heights[i] = heightAt(frame.cx + (i % this.side) - this.half, Math.floor(i / this.side) - this.half);
    }
  }

  /**
   * Index of the nearest cell. Nothing is clamped, so the point must lie within `half` of the
   * centre, or the index falls into another row or off the grid. With half = 200, (-145, 0) gives
   * 200 · 401 + 55 = 80255.
   */
  private cell(local: GroundPoint): number {
    return (Math.round(local.z) + this.half) * this.side + Math.round(local.x) + this.half;
  }

  /** Cells that can be reached from a local point, or from which it can be reached. */
  reach(from: GroundPoint, backwards: boolean): Uint8Array {
    const { side, heights } = this;
    const seen = new Uint8Array(heights.length);
    // Taken from the end, so it works as a stack; the order does not change which cells are found
    // in the end.
    const queue = [this.cell(from)];
    seen[queue[0] ?? 0] = 1;
    // Compared with undefined because cell 0 is a valid index and would end a plain truth test.
    for (let at = queue.pop(); at !== undefined; at = queue.pop()) {
      const col = at % side;
      const row = (at - col) / side;
      for (let dz = -1; dz <= 1; dz++) {
        for (let dx = -1; dx <= 1; dx++) {
          // Column and row are tested apart: by index alone, a step off the east border would land
          // at the start of the next row.
          if (col + dx < 0 || col + dx >= side || row + dz < 0 || row + dz >= side) continue;
          const to = at + dz * side + dx;
          if (seen[to]) continue;
          // Backwards, the walker is thought to come from `to` up or down to `at`, so the sign
          // turns. From 5 m to 2 m the rise is -3 forwards, which is allowed, but 3 backwards,
          // which is too steep for a step of a metre or so.
          const rise = ((heights[to] ?? 0) - (heights[at] ?? 0)) * (backwards ? -1 : 1);
          // A diagonal step is 1.41 m long and may climb that much more. Drops have no limit,
          // which is how a walker can get into a pit without a way out.
          if (rise > MAX_SLOPE * Math.hypot(dx, dz) || (heights[to] ?? 0) < -1.2) continue;
          seen[to] = 1;
          queue.push(to);
        }
      }
    }
    return seen;
  }

  /** Whether a marked cell lies within some metres of a local point. */
  near(seen: Uint8Array, local: GroundPoint, metres: number): boolean {
    for (let dz = -metres; dz <= metres; dz++) {
      for (let dx = -metres; dx <= metres; dx++) {
        // Strictly inside, so that `cell` stays on the grid after rounding.
        const inside = Math.abs(local.x + dx) < this.half && Math.abs(local.z + dz) < this.half;
        if (inside && Math.hypot(dx, dz) <= metres && seen[this.cell({ x: local.x + dx, z: local.z + dz })])
          return true;
      }
    }
    return false;
  }
}

type Places = { readonly [name: string]: unknown };
/**
 * Layouts also hold values that are no points; a numeric x is what tells them apart, and the test
 * passes over the rest.
 */
const isPlace = (value: unknown): value is GroundPoint | Circle => typeof (value as GroundPoint)?.x === "number";
/** Of these, the bank will do. */
const WATERS = new Set(["lake", "lago", "pond"]);

/**
 * The valley's centre is x = 0, so these world points serve as local ones.
 */
const valleyPlaces: { [name: string]: GroundPoint } = {
  ...AREAS,
  passGate: PASS_GATE,
  coastGate: COAST_GATE_ARRIVAL,
  covas: MASMORRA_ENTRANCES.covas,
};

/** Area, arrival in local metres, places. */
const REGION_PLACES: [string, GroundPoint, Places][] = [
  ["ash", { x: -145, z: 0 }, ASH_LAYOUT],
  ["swamp", { x: -145, z: 0 }, SWAMP_PLACES],
  ["ice", { x: -153, z: 0 }, ICE_PLACES],
  ["coast", { x: 187, z: -10 }, COAST_PLACES],
  ["grutas", { x: -45, z: 45 }, GRUTAS_CHAMBERS],
  ["brenhas", { x: 20, z: 196 }, BRENHAS_PLACES],
  ["desfiladeiro", { x: -196, z: 0 }, DESFILADEIRO_PLACES],
  ["varga", { x: -205, z: 6 }, VARGA_PLACES],
  ["ermo", { x: -188, z: 0 }, ERMO_PLACES],
  ["ilha", ISLAND_LAYOUT.chegada, ISLAND_LAYOUT],
  ["vale", { x: 0, z: 6 }, valleyPlaces],
];

test.each(REGION_PLACES)("%s: from the arrival to every place and back", (key, arrival, places) => {
  const walker = new Walker(REGIONS[key] ?? { cx: 0, half: VALLEY_HALF });
  const there = walker.reach(arrival, false);
  const back = walker.reach(arrival, true);
  // Marks are 0 or 1, so a bitwise and keeps the cells found in both directions.
  const bothWays = there.map((on, i) => on & (back[i] ?? 0));
  // Cells one can walk into but not return from. A single one fails the test, even far from any
  // place.
  const caught = there.reduce((count, on, i) => count + (on && !back[i] ? 1 : 0), 0);
  expect(caught, "places without a way out").toBe(0);
  const lost = Object.entries(places).filter(([name, place]) => {
    if (!isPlace(place)) return false;
    // The middle of a lake may be too deep to reach: with r = 55 the search goes out to 63 m and
    // finds the bank.
    const metres = WATERS.has(name) && "r" in place ? place.r + 8 : 10;
    return !walker.near(bothWays, place, metres);
  });
  expect(lost.map(([name]) => name)).toEqual([]);
});

/**
 * Name, plan rows, floor test, expected count of floor cells. The crypt's count is written out and
 * must change with its map; the others are counted from their own plans.
 */
const PLANS: [string, readonly string[], (ch: string) => boolean, number][] = [
  ["cripta", CRYPT_MAP, (ch) => ch !== "#" && ch !== " ", 193],
  ...Object.values(MASMORRAS).map((def): (typeof PLANS)[number] => [
    def.key,
    def.plan,
    isMasmorraFloor,
    floorCells(def.plan),
  ]),
];

/**
 * Must stay a function declaration: `PLANS` above calls it while the module loads, before this
 * line runs.
 */
function floorCells(plan: readonly string[]): number {
  return [...plan.join("")].filter(isMasmorraFloor).length;
}

test.each(PLANS)("%s: every floor cell is reached from the stairs", (_name, plan, isFloor, cells) => {
  const width = plan[0]?.length ?? 0;
  const flat = plan.join("");
  // The search below moves a row up or down by adding `width`, which holds only if the rows are of
  // one length.
  expect(flat.length).toBe(width * plan.length);
  const seen = new Set([flat.indexOf("E")]);
  // A Set being looped over also yields what is added meanwhile, and ignores duplicates, so this
  // is the whole flood fill.
  for (const at of seen) {
    for (const to of [at - 1, at + 1, at - width, at + width]) if (isFloor(flat[to] ?? " ")) seen.add(to);
  }
  expect(seen.size).toBe(cells);
});
