/** Sets down what stands in threes: each with its obstacle, and clear of whatever else needs the ground. */
import { inThrees, type Threes } from "../gathering-spots";
import { CollisionGrid } from "../rules/collision";
import { regionSpawnZones } from "../rules/zones";
import type { GroundPoint } from "../types";
import { drawNear, type Placed, type Upright, type UprightLook } from "./near-things";
import type { Site } from "./site";

export type { Placed, Upright, UprightLook } from "./near-things";

export interface UprightKind {
  /** Of all groups, this share is of this kind. */
  share: number;
  tall: readonly Upright[];
  leaning: readonly Upright[];
  fallen: readonly Upright[];
}

export interface ThreesPlan extends Threes, UprightLook {
  /** World points of what is gathered. It must be the same on all devices. */
  taken(site: Site): readonly GroundPoint[];
  kinds(): readonly UprightKind[];
  /** What the wind leaves behind each thing that stands, in its own direction. */
  lee?(): Upright;
}

/** What people have built, on every device alike. */
const BUILT = ["wall", "house", "palisade", "tower", "fence", "post", "prop", "station", "lava"] as const;

const kindOf = (kinds: readonly UprightKind[], at: number): UprightKind => {
  let left = at;
  for (const kind of kinds) {
    if (left < kind.share) return kind;
    left -= kind.share;
  }
  return kinds[0]!;
};

/** `more` stands there already, obstacles and all, and is drawn with the threes. */
export function standThrees(site: Site, plan: ThreesPlan, more: readonly Placed[] = []): void {
  const { world, frame } = site;
  const taken = new CollisionGrid();
  for (const { x, z } of plan.taken(site)) taken.add(x, z, 1.8, "taken");
  const homes = regionSpawnZones().filter((zone) => Math.abs(zone.x - frame.cx) < frame.half);
  const isFree = (x: number, z: number, pad: number): boolean => {
    const wx = frame.cx + x;
    return (
      plan.free(x, z, pad) &&
      !taken.any(wx, z, pad) &&
      !homes.some((home) => Math.hypot(home.x - wx, home.z - z) < pad + 3) &&
      !BUILT.some((tag) => world.grid.any(wx, z, pad + 0.6, tag))
    );
  };
  const kinds = plan.kinds();
  const placed = inThrees({ ...plan, free: isFree }).map(({ x, z, r, s, part, kind }): Placed => {
    const forms = kindOf(kinds, kind)[part];
    return { x: frame.cx + x, z, r, s, form: forms[Math.floor(97 * kind) % forms.length]! };
  });
  for (const { x, z, s, form } of placed) if (form.reach) world.grid.add(x, z, form.reach * s, "rock");
  const lee = plan.lee?.();
  const tails = lee ? placed.flatMap((one) => (one.form.reach ? [{ ...one, form: lee }] : [])) : [];
  drawNear(site, plan, [...placed, ...tails, ...more]);
}
