import { release } from "../combat/creature/creature";
import { MONSTERS } from "../data/index";
import { npcLook } from "../game/places/npcs";
import { TOWNSPEOPLE } from "../game/rules/npc-table";
import { MONSTER_WEAPON, makeHumanoid, makeMonsterModel, makeWeapon } from "../models/models";
import type { Model } from "../models/types";
import type { SpawnZone } from "../world/types";
import type { AppContext } from "./context";

/** Milliseconds between two bodies: the title moves on, and clicks are heard at once. */
const REST = 60;
/** Most kinds of beast come in so many coats. */
const USUAL_COATS = 3;

/** The townspeople, and one creature of each kind that lives round the town, in each of its coats. */
function* bodiesOf(zones: readonly SpawnZone[]): Generator<Model> {
  for (const { look } of TOWNSPEOPLE) yield makeHumanoid(npcLook(look));
  for (const type of new Set(zones.map((zone) => zone.type))) {
    const def = MONSTERS[type];
    if (!def) continue;
    const weapon = MONSTER_WEAPON[def.model];
    if (weapon) makeWeapon(weapon); // its shape is kept
    for (let coat = 0; coat < USUAL_COATS; coat++) yield makeMonsterModel(def.model, def.scale || 1, type, coat);
  }
}

/**
 * Sculpts who lives in the valley while the player chooses his character. Shapes are shared: the game then finds them
 * ready, and enters sooner.
 */
export function presculpt(app: Pick<AppContext, "game" | "world">): void {
  const made: Model[] = [];
  const bodies = bodiesOf(app.world.spawnZones);
  const step = (): void => {
    const next = app.game ? null : bodies.next();
    if (next && !next.done) made.push(next.value);
    // Once the game has bodies of its own, nobody needs these.
    if (app.game) for (const model of made.splice(0)) release(model);
    else setTimeout(step, next?.done ? 1000 : REST);
  };
  setTimeout(step, 1000);
}
