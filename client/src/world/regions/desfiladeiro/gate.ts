/*
 * Sets up the place in the swamp from which one travels to the canyon, with its arch, its obstacle
 * and the spot where the player can act.
 */
import { FAILURE } from "../../../base/text-colors";
import { desfiladeiro } from "../../../data/lands/desfiladeiro";
import { boxGeometry } from "../../../render/geometry/shapes";
import { gateArch } from "../../post-pieces";
import { DESFILADEIRO_TEXTS } from "../../terrain/regions/desfiladeiro";
import { SWAMP_PLACES } from "../../terrain/regions/swamp";
import type { Site } from "../site";

/** The way from the swamp into the canyon: red dust blows through it. */
export function buildDesfiladeiroGate(region: Site): void {
  const site = region.post({ x: SWAMP_PLACES.desf.x + 4, z: SWAMP_PLACES.desf.z }, "swampPost", region.sight());
  const { x, y, z, world, batcher } = site;
  gateArch(site, "x");
  // At 0.85, half its height of 1.7, its foot is at y. The obstacle has to keep the same x and z.
  batcher.put(boxGeometry(0.6, 1.7, 0.6), "red dust", x - 1.5, y + 0.85, z + 5.2, 0.2, 1, 1, 1, 0.06);
  world.grid.add(x - 1.5, z + 5.2, 0.4, "wall");
  world.interactables.push({
    ...{ x, z, r: 3.6, gate: "desfiladeiro", label: `Desfiladeiro Rubro (T${desfiladeiro.tier} · área vermelha)` },
    // The warning is logged before the journey starts, and the caller gets what travel returns.
    act(game) {
      game.ui.log(DESFILADEIRO_TEXTS.gate, FAILURE);
      return game.travel("desfiladeiro");
    },
  });
}
