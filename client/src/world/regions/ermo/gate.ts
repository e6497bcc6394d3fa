import { ermo } from "../../../data/lands/ermo";
import { gateArch } from "../../post-pieces";
import { ERMO_TEXTS } from "../../terrain/regions/ermo";
import { ICE_PLACES } from "../../terrain/regions/ice";
import type { Site } from "../site";

/** The way out of the peaks into the dead snow. */
export function buildErmoGate(region: Site): void {
  const site = region.post({ x: ICE_PLACES.east.x - 4, z: ICE_PLACES.east.z }, "icePost", region.sight());
  gateArch(site, "x", "picos_portal");
  region.world.interactables.push({
    ...{ x: site.x, z: site.z, r: 3.6, gate: "ermo", label: `Ermo Calado (T${ermo.tier})` },
    act(game) {
      game.ui.log(ERMO_TEXTS.gate, "#ff8a6a");
      return game.travel("ermo");
    },
  });
}
