/** Sets down what stands in threes: each with its obstacle, and clear of whatever else needs the ground. */
import { makeRng } from "../../base/random";
import { CollisionGrid } from "../rules/collision";
import { regionSpawnZones } from "../rules/zones";
import type { GroundPoint } from "../types";
import { placeFromKit } from "./kit-trees";
import { drawNear, type Placed, standInTheWay, type Upright, type UprightLook } from "./near-things";
import { laySetPieces, type Scene, type SetPieces, type Subject, subjectsAmong } from "./set-pieces";
import type { Site } from "./site";

export type { Placed, Upright, UprightLook } from "./near-things";

export interface UprightKind {
  tall: readonly Upright[];
  leaning: readonly Upright[];
  fallen: readonly Upright[];
}

export interface ThreesPlan extends UprightLook {
  seed: number;
  /** Metres from the land's middle to the edge of where things stand. */
  half: number;
  /** Whether the map leaves the ground within `pad` metres of a local point free, for what is built as well. */
  free(x: number, z: number, pad: number, built?: boolean): boolean;
  /** World points of what is gathered. It must be the same on all devices. */
  taken(site: Site): readonly GroundPoint[];
  /** The land has the same boulders on every device: nothing stands in them. */
  boulders?: true;
  /** Small groups stand where the scenes leave wide gaps: nothing else would break snow or ash. */
  gaps?: true;
  /** Square metres that the camera must see of a thing which holds a picture together. */
  large?: number;
  kinds(): readonly UprightKind[];
  /** Scenes that stand among the threes. */
  scenes(kinds: readonly UprightKind[]): readonly Scene[];
}

/** The same thing where one remembers it: the next such scene stands far away. */
export const landmark = (form: Upright): Upright => ({ ...form, rare: true });

/** What people have built, on every device alike. */
const BUILT = ["wall", "house", "palisade", "tower", "fence", "post", "prop", "station", "lava"] as const;

/** The threes as the camera likes them: the tall one behind, the others before it. */
const composed = (kinds: readonly UprightKind[]): Scene[] =>
  kinds.flatMap(({ tall, leaning, fallen }) =>
    tall.map(
      (one, k): Scene => [
        [one, 0.55, -0.7],
        [leaning[k % leaning.length]!, -1.25, 0.25],
        [fallen[k % fallen.length]!, 0.5, 1.25],
      ],
    ),
  );

const HIGH = new Set<string>(["wall", "house", "palisade", "tower", "post"]);

/** The buildings of a land, as things to look at: what is thinner may be a stake or a gravestone. */
const builtIn = ({ world, frame }: Site): readonly Subject[] =>
  [...new Set([...world.grid.map.values()].flat())]
    .filter(({ x, r, tag }) => HIGH.has(tag) && r > 0.6 && Math.abs(x - frame.cx) < frame.half)
    .map(({ x, z }) => ({ x, z, tall: 2 }));

/** Metres round a group in a gap where nothing else stands. */
const GAP = 6;

function inGaps(
  { seed, half }: ThreesPlan,
  cx: number,
  kinds: readonly UprightKind[],
  others: readonly GroundPoint[],
  free: SetPieces["free"],
): Placed[] {
  const rng = makeRng(seed + 1);
  const near = new CollisionGrid();
  for (const { x, z } of others) near.add(x, z, 0, "other");
  const found: Placed[] = [];
  for (let i = -half; i < half; i += 4)
    for (let j = -half; j < half; j += 4) {
      const [x, z, k, r] = [cx + i + 3 * rng(), j + 3 * rng(), Math.floor(12 * rng()), rng() - 0.5];
      if (near.any(x, z, GAP)) continue;
      const { leaning, fallen } = kinds[k % kinds.length]!;
      const low = fallen[k % fallen.length]!;
      const group = [
        [leaning[k % leaning.length]!, 0, 0, 1.1],
        [low, 1.5, 0.6, 1],
        [low, -1.1, 1, 0.7],
      ] as const;
      for (const [form, east, south, s] of group) {
        const one = { x: x + (r < 0 ? -east : east), z: z + south, s, r: r + east, form };
        if (!free(one.x, one.z, 0.4 + form.reach * s)) continue;
        found.push(one);
        near.add(one.x, one.z, 0, "other");
      }
    }
  return found;
}

/** `more` stands there already, obstacles and all, and is drawn with the threes. Answers where all others stand. */
export function standThrees(site: Site, plan: ThreesPlan, more: readonly Placed[] = []): readonly Placed[] {
  const { world, frame } = site;
  const taken = new CollisionGrid();
  const takenPoints = plan.taken(site);
  for (const { x, z } of takenPoints) taken.add(x, z, 1.8, "taken");
  const homes = regionSpawnZones().filter((zone) => Math.abs(zone.x - frame.cx) < frame.half);
  const kinds = plan.kinds();
  const standing = plan.boulders ? [...BUILT, "rock"] : BUILT;
  const free: SetPieces["free"] = (x, z, pad, built) =>
    plan.free(x - frame.cx, z, pad, built) &&
    !taken.any(x, z, pad) &&
    !homes.some((home) => Math.hypot(home.x - x, home.z - z) < pad + 3) &&
    !standing.some((tag) => world.grid.any(x, z, pad + 0.6, tag));
  const scenes = laySetPieces({
    ...{
      seed: plan.seed,
      cx: frame.cx,
      half: plan.half,
      large: plan.large ?? 0,
      scenes: [...composed(kinds), ...plan.scenes(kinds)],
    },
    shown: subjectsAmong([...takenPoints, ...builtIn(site)]),
    free,
  });
  const placed = plan.gaps ? [...scenes, ...inGaps(plan, frame.cx, kinds, [...scenes, ...takenPoints], free)] : scenes;
  standInTheWay(world.grid, placed);
  drawNear(site, plan, [...placeFromKit(site, placed), ...more, ...site.near]);
  return placed;
}
