import { masmorraAt } from "../terrain/dungeons/levels";
import type { World } from "../types";

/** Lights farther from the player than this, along the streets, are out: the pool has few lamps to lend. */
const REACH = 46;

/** Lets a level's lights flicker round the player. */
export function updateMasmorraLights({ masmLights, game }: World, time: number): void {
  if (!masmLights?.length) return;
  const pos = game?.pos;
  const here = pos && masmorraAt(pos.x)?.key;
  for (const light of masmLights) {
    const { base, flick = 0, kind, area } = light.userData;
    const near =
      !!pos && area === here && Math.abs(light.position.x - pos.x) + Math.abs(light.position.z - pos.z) <= REACH;
    if (!near) light.intensity = 0;
    else if (kind === "poco") light.intensity = base;
    else if (kind === "lava")
      light.intensity = base * (0.82 + 0.12 * Math.sin(1.3 * time + flick) + 0.06 * Math.sin(3.1 * time + 2 * flick));
    else light.intensity = base * (0.85 + 0.08 * Math.sin(11 * time + flick) + 0.07 * Math.sin(23.7 * time + flick));
  }
}
