/**
 * How a region or a dungeon is built, and what its builders share.
 *
 * To add one:
 * 1. Its record, `data/lands/<name>.ts`: frame, tier, law, gates, map, light, sounds, music, chest, caravan, fish, model
 *    files. All tables that know lands are made from these records; the compiler names what a record lacks.
 * 2. Its ground (heights, splat, what grows at the player's feet) stands in `world/terrain/` and is listed in
 *    `terrain/space.ts`. It has a stretch of x to itself. Who lives there stands in `rules/zones.ts`.
 * 3. Its folder `world/regions/<name>/` exports one `Region`, made by `defineRegion`: a list of steps that fill a `Site`,
 *    and the painter of its map. Each step is a function in a file of its own: what stands where (plain records, tested
 *    in Node) apart from what it looks like.
 * 4. It is entered in `builders.ts`. From then on it can be built.
 * 5. The way there: a step of the neighbour puts up a gate (`gateway`), and `game/rules/destinations.ts` says where one
 *    arrives.
 * `ash/ash.ts` is a finished example; `ash/ash.test.ts` shows how to test one without a page.
 *
 * A step adds static pieces to `site.batcher` (by material) or to `site.copies` (copies of kit models). Both are merged
 * when all steps are done. What moves or is instanced goes into `site.grp`. Everything written to `site.world` is taken
 * back when the area goes. Whatever draws from `site.rng` keeps its place among the steps: it is part of the map.
 *
 * Two players who meet must agree where a trunk, a rock or a fence stands. So no obstacle hangs on a kit's model: where
 * the kit lacks it, a plain shape stands there. Weak devices may leave some out (`fewer`), but have none elsewhere.
 * `workshop/assets/obstacles.test.ts` compares them all.
 */
import type { Object3D } from "three";
import { MeshBatcher } from "../../render/geometry/mesh-batcher";
import { stock } from "../../render/geometry/stock";
import type { MaterialSet, Quality } from "../../render/types";
import { mergeByCell } from "../areas/merge";
import { oneKindEach } from "../areas/one-kind";
import type { AreaBuildContext } from "../areas/types";
import { glowDecalMaterial, plainGlow } from "../fire-light";
import { gateStone } from "../gates";
import { regionMinimap } from "../minimap";
import type { PostSite } from "../post-pieces";
import { heightAt } from "../terrain/space";
import type { RegionFrame } from "../terrain/types";
import { drawnGround } from "../terrain-mesh";
import type { GroundPoint, MinimapInfo, WorldPoint } from "../types";
import { VEG_CELL } from "../vegetation/instancing";
import type { Placed } from "./near-things";

/** What all steps of a build share. */
export interface Site extends AreaBuildContext {
  frame: RegionFrame;
  /** The game's materials and the region's own. */
  M: MaterialSet;
  /** Static pieces by material, merged at the end. */
  batcher: MeshBatcher;
  /** A batcher for one sight: what is far apart is culled apart. Merged at the end, too. */
  sight(): MeshBatcher;
  /** Placed copies of kit models, merged at the end. */
  copies: Object3D[];
  /** What is drawn with the land's threes, obstacles and all. */
  near: Placed[];
  /** A local place, or a point some metres beside it, as a point on the ground of the world. */
  at(place: GroundPoint, besideX?: number, besideZ?: number): WorldPoint;
  /** The ground as it is drawn, in world metres: for flat things that lie on it. */
  drawn(x: number, z: number): number;
  /**
   * A place for the pieces that posts and camps repeat (`post-pieces.ts`, `post-shelters.ts`, `camp-pieces.ts`). `kit`
   * names the kit that may have models of them.
   */
  post(place: GroundPoint, kit?: string, batcher?: MeshBatcher): PostSite;
}

export type BuildStep = (site: Site) => void;

export interface RegionPlan {
  frame: RegionFrame;
  /** Squares along each side of the ground. */
  segments: Readonly<Record<Quality, number>>;
  /** Materials that only this region has, by the names that its steps use. */
  materials?(context: AreaBuildContext): MaterialSet;
  steps: readonly BuildStep[];
  /** Runs when everything is merged. */
  finish?: BuildStep;
  /** Paints the region's map on a square of `size` pixels. `level` is that of the player's island. */
  map(context: CanvasRenderingContext2D, size: number, level?: number): void;
  /** The square that the map shows, where that is not the frame's. */
  mapFrame?: RegionFrame;
}

/** What the world needs to know of a region. */
export interface Region {
  build(context: AreaBuildContext): void;
  /** Made when somebody first looks at it. */
  minimap(level?: number): MinimapInfo;
}

export const defineRegion = (plan: RegionPlan): Region => ({
  build: (context) => buildSite(plan, context),
  minimap: (level) => regionMinimap(plan.mapFrame ?? plan.frame, (context, size) => plan.map(context, size, level)),
});

/** The light of lamps on the ground, by the name "pool". Where no lamp is lent to them, it is all their light. */
function lampPool({ T, world }: AreaBuildContext, { cx }: RegionFrame): MaterialSet["pool"] {
  const lent = world.lightPool?.slots.length !== 0;
  const material = glowDecalMaterial(lent ? T.pool : T.glow);
  if (!lent) plainGlow(material.color, cx);
  return material;
}

function buildSite({ frame, segments, materials, steps, finish }: RegionPlan, context: AreaBuildContext): void {
  const { grp, quality, makeTerrain } = context;
  const { cx, cz, half } = frame;
  const ground = [cx, cz, half, segments[quality]] as const;
  const terrain = makeTerrain(...ground);
  grp.add(terrain);
  const drawn = drawnGround(terrain, ...ground);
  context.world.drawnLand = { cx, cz, half, heightAt: drawn };

  const M: MaterialSet = { ...context.M, pool: lampPool(context, frame), ...materials?.(context) };
  gateStone(M);
  const batchers = [new MeshBatcher()];
  const at = (place: GroundPoint, besideX = 0, besideZ = 0): WorldPoint => {
    const [x, z] = [cx + place.x + besideX, cz + place.z + besideZ];
    return { x, y: heightAt(x, z), z };
  };
  const site: Site = {
    ...{ ...context, frame, M, copies: [], near: [], drawn },
    batcher: batchers[0]!,
    sight() {
      const own = new MeshBatcher();
      batchers.push(own);
      return own;
    },
    at,
    post(place, kit = "", batcher = batchers[0]!) {
      const { world, kits } = context;
      const shared = { world, group: grp, copies: site.copies, kit: kits[kit] ?? null, heightAt, drawn: site.drawn };
      return { ...at(place), ...shared, batcher };
    },
  };
  for (const step of steps) step(site);
  for (const batcher of batchers) batcher.flush(grp, M);
  // As large as the plants' cells: each mesh is drawn again for shadows and for hollows.
  if (site.copies.length) mergeByCell(grp, site.copies, VEG_CELL, true);
  finish?.(site);
  oneKindEach(grp);
  stock.clear();
}
