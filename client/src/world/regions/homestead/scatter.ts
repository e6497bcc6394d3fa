/** Where the island's trees, rocks and plants stand, by its level. Plain records in world metres. */
import { Color } from "three";
import { makeRng, type Rng } from "../../../base/random";
import { ISLAND, ISLAND_LAYOUT, ilhaNodes, ilhaSiteList, inRect } from "../../../island/rules/layout";
import { BEACH_LINE, ilhaHeight, ilhaPathDist, pierPathDist, shoreMetric } from "../../../island/terrain/ground";
import type { Quality } from "../../../render/types";
import { fewer, within } from "../../gathering-spots";
import type { BoulderRecord, GroundPoint, ResourceNode, TreeRecord, WorldPoint } from "../../types";
import type { CoverRecord } from "../../vegetation/place-cover";

/**
 * Picks places by seeded chance: a point is drawn, tested against the shore, the paths, the sites
 * and what already stands, and kept or thrown away until enough are found or the tries run out.
 * The tests work in the island's local metres, and world() turns a point that passed into a world
 * position on the ground. Trees, rocks and cover draw from separate seeds, so a change in one
 * leaves the others in place. Within one stream the number and order of draws decide all that
 * follows, so an added or dropped call to rng moves whatever comes after it.
 */
const TREE_SEED = 4513;
const ROCK_SEED = 4514;
const COVER_SEED = 4516;
/** Of the trees that come with later levels: they must not move the wood that stands. */
const LATER_TREES = 4517;

const { casa, obra, morro, lagoa, pier, nos } = ISLAND_LAYOUT;
/**
 * Taken at level 3 whatever level is being built, so that kept() answers the same at each level
 * and the trees and rocks tested with it do not shift as the island grows.
 */
const SITES = ilhaSiteList(3);

const far = (x: number, z: number, place: GroundPoint): number => Math.hypot(x - place.x, z - place.z);

const square = ({ x, z, lado }: (typeof SITES)[number]) => ({
  ...{ x0: x - lado / 2, x1: x + lado / 2, z0: z - lado / 2, z1: z + lado / 2 },
});

/** Whether a local point belongs to something of the island, or lies within `pad` metres of it. */
export const kept = (x: number, z: number, pad: number): boolean =>
  far(x, z, casa) < 11 + pad ||
  pierPathDist(x, z) < 2.6 + pad ||
  ilhaPathDist(x, z) < 2 + pad ||
  far(x, z, obra) < 2 + pad ||
  SITES.some((site) => inRect(square(site), x, z, 1.2 + pad)) ||
  (Math.abs(x - pier.a.x) < 3 + pad && z > 31) ||
  far(x, z, lagoa) < 1.35 * lagoa.r + pad ||
  nos.some((node) => far(x, z, node) < 3 + pad);

/**
 * Takes local metres. The height is looked up before the island's offset is added, so a point
 * already in world metres must not be passed in.
 */
const world = (x: number, z: number, up = 0): WorldPoint => ({
  x: ISLAND.x + x,
  y: ilhaHeight(x, z) + up,
  z: ISLAND.z + z,
});

export interface IslandWood {
  /** Those that can be felled, by their node. */
  felled: { tree: TreeRecord; node: ResourceNode }[];
  decor: TreeRecord[];
}

export function scatterWood(level: number, quality: Quality): IslandWood {
  const rng = makeRng(TREE_SEED);
  const later = makeRng(LATER_TREES);
  const felled = ilhaNodes(level)
    .filter(({ kind }) => kind === "tree")
    .map(({ lx, lz, wood, charges, max }, k) => {
      // The first three trees take six draws from the main stream and later ones none, so the
      // decor below starts from the same state at each level that has at least three trees.
      const chance = k < 3 ? rng : later;
      const at = world(lx, lz, -0.15);
      const s = 1 + 0.3 * chance();
      const tree: TreeRecord = { type: "pine", v: k % 2, ...at, s, r: 6.28 * chance() };
      const node: ResourceNode = {
        kind: "tree",
        wood: wood ?? "pinho",
        ...at,
        charges,
        max,
        respawn: 0,
        t: tree,
        ilha: true,
      };
      return { tree, node };
    });

  // The low setting walks the same sequence and stops sooner, so its trees are the first ones of
  // the fuller wood.
  const wanted = quality === "baixo" ? 22 : 34;
  const decor: TreeRecord[] = [];
  // Begins with the tree nodes of the whole layout, not just this level's, so decor leaves room
  // for those still to come. filter gives a new array, so the pushes below do not touch the
  // layout.
  const standing: GroundPoint[] = nos.filter(({ kind }) => kind === "tree");
  for (let tries = 0; tries < 4000 && decor.length < wanted; tries++) {
    // All four values are drawn before the tests, so a rejected try costs four draws whatever the
    // reason.
    const [x, z, kind, size] = [within(rng, 60), within(rng, 52), rng(), rng()];
    const m = shoreMetric(x, z);
    if (m < 0.45 || m > 0.8 || kept(x, z, 1.5) || standing.some((tree) => far(x, z, tree) < 6.5)) continue;
    standing.push({ x, z });
    const pine = kind < 0.75;
    const look = { type: pine ? ("pine" as const) : ("oak" as const), v: pine ? tries % 2 : 0 };
    decor.push({ ...look, ...world(x, z, -0.15), s: 0.75 + 0.45 * size, r: 6.28 * rng(), decor: true });
  }
  return { felled, decor };
}

/** What stands on a site that is still wild ground. */
export interface IslandRocks {
  rocks: readonly BoulderRecord[];
  rubble: BoulderRecord[];
  clutter: (CoverRecord & { blocks: boolean })[];
}

/**
 * The rocks come first and do not look at the level; only the rubble and clutter after them do, so
 * a new level leaves the rocks where they were.
 */
export function scatterRocks(level: number, quality: Quality): IslandRocks {
  const rng = makeRng(ROCK_SEED);
  const rocks: BoulderRecord[] = [];
  const places: GroundPoint[] = [];
  for (let tries = 0; tries < 3000 && rocks.length < 38; tries++) {
    const [x, z, kind] = [within(rng, 66), within(rng, 56), rng()];
    const m = shoreMetric(x, z);
    // The kind limits where a point may count: below 0.6 shore or hill, from there to 0.8 the hill
    // alone, and above that the try is lost. A point that fits both is sized as a shore rock.
    const onShore = kind < 0.6 && m > 0.86 && m < 1.04;
    const onHill = kind < 0.8 && m < 0.9 && far(x, z, morro) < 1.1 * morro.r;
    if (!(onShore || onHill) || kept(x, z, 1) || places.some((rock) => far(x, z, rock) < 3.5)) continue;
    places.push({ x, z });
    rocks.push({ ...world(x, z, -0.1), s: 0.6 + rng() * (onShore ? 1 : 0.8), r: 6.28 * rng() });
  }

  const rubble: BoulderRecord[] = [];
  const clutter: IslandRocks["clutter"] = [];
  for (const site of ilhaSiteList(level)) {
    if (site.livre) continue;
    // About one item for 7 square metres: a side of 10 gives 100 / 7, rounded to 14.
    const items = Math.round(site.lado ** 2 / 7);
    for (let i = 0; i < items; i++) {
      const [x, z] = [site.x + (rng() - 0.5) * site.lado, site.z + (rng() - 0.5) * site.lado];
      const kind = rng();
      if (kind < 0.3) {
        rubble.push({ ...world(x, z, -0.12), s: 0.35 + 0.4 * rng(), r: 6.28 * rng() });
        continue;
      }
      const type = kind < 0.55 ? ("bush" as const) : ("fern" as const);
      const s = 0.8 + 0.6 * rng();
      const r = 6.28 * rng();
      const color = new Color().setHSL(0.2 + 0.06 * rng(), 0.32, 0.32 + 0.12 * rng());
      clutter.push({ type, ...world(x, z), s, r, color, blocks: i % 2 === 0 });
    }
  }
  // Only the rocks are thinned by quality; rubble and clutter are returned whole.
  return { rocks: fewer(rocks, quality, 24), rubble, clutter };
}

/**
 * Where tufts once stood: grass now grows with the small plants. The bushes, which stand in the way, hang on how often
 * chance was asked for them.
 */
function skipTufts(rng: Rng, free: (x: number, z: number) => boolean): void {
  for (let tries = 0, left = 1500; tries < 4500 && left > 0; tries++) {
    const [x, z] = [within(rng, 60), within(rng, 50)];
    if (!free(x, z)) continue;
    const patch = Math.sin(0.12 * x + 1.1) * Math.cos(0.1 * z - 2.3) + 0.6 * Math.sin(0.06 * (x - z));
    // The second draw happens only where the patch value is below 0.1, so the order of the two
    // conditions is part of the sequence.
    if (patch < 0.1 && rng() < 0.85) continue;
    // The values are not used; the four calls only move the stream on.
    for (let k = 0; k < 4; k++) rng();
    left--;
  }
}

/** Bushes, and the reeds that choke the pond until it can be fished. */
export function scatterCover(level: number, quality: Quality): IslandRocks["clutter"] {
  const rng = makeRng(COVER_SEED);
  const found: IslandRocks["clutter"] = [];
  const open = ilhaSiteList(level).filter(({ livre }) => livre);
  // The test looks at the open sites, so where the bushes end up hangs on the level too.
  skipTufts(rng, (x, z) => {
    const m = shoreMetric(x, z);
    if (m > BEACH_LINE || m < 0.02 || pierPathDist(x, z) < 1.6 || ilhaPathDist(x, z) < 1.3) return false;
    if (far(x, z, casa) < 8.5 || far(x, z, lagoa) < lagoa.r) return false;
    return !open.some((site) => inRect(square(site), x, z, 0.4));
  });
  if (quality !== "baixo")
    for (let tries = 0, grown = 0; tries < 400 && grown < 40; tries++) {
      const [x, z] = [within(rng, 58), within(rng, 48)];
      const m = shoreMetric(x, z);
      if (m < 0.5 || m > 0.82 || kept(x, z, 1)) continue;
      grown++;
      const [s, r] = [0.7 + 0.6 * rng(), 6 * rng()];
      const color = new Color().setHSL(0.24, 0.28, 0.34 + 0.12 * rng());
      found.push({ type: "bush", ...world(x, z), s, r, color, blocks: true });
    }
  // Comes last, so leaving the reeds out at level 3 does not move a bush.
  if (level < 3) reeds(rng, found);
  return found;
}

function reeds(rng: Rng, found: IslandRocks["clutter"]): void {
  for (let i = 0; i < 70; i++) {
    // The square root spreads the reeds evenly over the disc; without it they would crowd the
    // middle. A draw of 0.25 gives half the full distance, and half the radius holds a quarter of
    // the area.
    const [a, d] = [6.28 * rng(), Math.sqrt(rng()) * 1.1 * lagoa.r];
    const at = world(lagoa.x + d * Math.cos(a), lagoa.z + d * Math.sin(a));
    // Keeps the foot at 0 or higher: ground at -0.8 gives 0, ground at 0.3 gives 0.4.
    at.y = Math.max(-0.1, at.y) + 0.1;
    const [s, r] = [1.3 + 0.6 * rng(), 6 * rng()];
    found.push({ type: i % 3 ? "grass" : "fern", ...at, s, r, color: new Color(0.55, 0.62, 0.36), blocks: false });
  }
}
