import { groundDist } from "../../../base/distance";
import type { GroundPoint } from "../../../base/points";
import type { GatheringSpot } from "../../../world/rules/types";
import type { Surroundings } from "./types";

/** What the golden arrow may point at. */

/** So near to an aggressive creature no beginner is sent, m. */
const DANGER = 20;

/** The nearest wild creature of some types where nothing dangerous lives. Any is better than none. */
export function safestWild(around: Surroundings, types: readonly string[]): GroundPoint | null {
  const threats = around.creatures.filter(
    ({ alive, aggressive, isPet, decor, type }) => alive && aggressive && !isPet && !decor && !types.includes(type),
  );
  const safe = around.creatures.filter(
    ({ type, pos }) => types.includes(type) && threats.every((threat) => groundDist(threat.pos, pos) > DANGER),
  );
  return nearestWild({ pos: around.pos, creatures: safe }, types) ?? nearestWild(around, types);
}

/** The nearest living creature of some types that belongs to nobody, within a distance. */
export function nearestWild(
  { creatures, pos }: Pick<Surroundings, "creatures" | "pos">,
  types: readonly string[],
  within = Number.POSITIVE_INFINITY,
): GroundPoint | null {
  let best: GroundPoint | null = null;
  let near = within * within;
  for (const creature of creatures) {
    if (!creature.alive || creature.isPet || creature.decor || !types.includes(creature.type)) continue;
    const far = (creature.pos.x - pos.x) ** 2 + (creature.pos.z - pos.z) ** 2;
    if (far > near) continue;
    near = far;
    best = creature.pos;
  }
  return best && { x: best.x, z: best.z };
}

/** The nearest node that still gives something and is what one looks for. */
export function nearestNode(
  { world, pos }: Surroundings,
  wanted: (node: GatheringSpot) => boolean,
): GroundPoint | null {
  let best: GatheringSpot | null = null;
  let near = Number.POSITIVE_INFINITY;
  for (const node of world.nodes) {
    if (node.charges <= 0 || !wanted(node)) continue;
    const far = (node.x - pos.x) ** 2 + (node.z - pos.z) ** 2;
    if (far >= near) continue;
    near = far;
    best = node;
  }
  return best && { x: best.x, z: best.z };
}

/** Where the person stands who offers a service. */
export function personOf({ npcs }: Surroundings, vendor: string): GroundPoint | null {
  const person = npcs.find((npc) => npc.vendor === vendor);
  return person ? { x: person.pos.x, z: person.pos.z } : null;
}
