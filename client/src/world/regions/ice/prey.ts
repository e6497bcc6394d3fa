/** What the dragon has dragged home, who came after it, and the ice that has grown between them: round its bed, and clear of its door in the west. */
import { ICE_PLACES } from "../../terrain/regions/ice";
import { campfire } from "../flames";
import { crystals, frozenKnight, giantSkull } from "../frozen-things";
import { type Placed, standInTheWay, type Upright } from "../near-things";
import type { Site } from "../site";
import { beastBones } from "../skeleton";

const { lair } = ICE_PLACES;

/** What still burns of a shield wall. */
const embers = (): Upright => ({ pieces: campfire("rock", "dark", "glow"), reach: 0.5, clear: 1.7 });

/** Which one, its place round the lair's middle (radians, metres), and its size. */
const LYING = [
  ["bones", 0.9, 21, 1.5],
  ["skull", 2.1, 10, 1.25],
  ["knight", 1.5, 25, 1.15],
  ["bones", 4.3, 11, 1.3],
  ["embers", 0.2, 24, 1.3],
  ["skull", 5.3, 24, 1.4],
  ["knight", 2.75, 22, 1.2],
  ["bones", 3.75, 25, 1.4],
  ["embers", 4.75, 22, 1.3],
  ["knight", 5.9, 16, 1.1],
  ["embers", 2.4, 21, 1.2],
  ["knight", 3.45, 17, 1.2],
  ["embers", 2.85, 16, 1.4],
  ["spires", 1.35, 15, 2],
  ["spires", 0.45, 17, 1.6],
  ["spires", 5.2, 15, 1.8],
  ["spires", 3.95, 17, 1.5],
  ["spires", 2, 18, 1.7],
] as const;

export function dragonsPrey({ at, world }: Site): Placed[] {
  const forms = {
    bones: beastBones(),
    skull: giantSkull(),
    knight: frozenKnight(),
    embers: embers(),
    spires: crystals()[0],
  };
  const placed = LYING.map(([name, turn, far, s], k): Placed => {
    const form = forms[name];
    const { x, z } = at(lair, far * Math.cos(turn), far * Math.sin(turn));
    return { x, z, s, form, r: 0.5 * Math.sin(5 * k) };
  });
  standInTheWay(world.grid, placed);
  return placed;
}
