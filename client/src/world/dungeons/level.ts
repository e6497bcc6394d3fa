/*
 * Builds a level's dungeon definition from its key: the key picks the frame, the frame yields the
 * plan, and both feed the map painter. The lights step runs ahead of the level's own steps,
 * because it replaces the light lists and would drop lights already put there.
 */
import { MASMORRA_FLOOR_Y } from "../terrain/bands";
import { hallPlan } from "../terrain/dungeons/hall-plan";
import { isMasmorraFloor, MASMORRAS, type MasmorraKey } from "../terrain/dungeons/levels";
import { type DungeonPlan, defineDungeon, type Hall } from "./hall";
import { updateMasmorraLights } from "./lights";
import { LEVEL_COLORS, planPainter } from "./maps";

/** One of the three levels under the valley, the heath and the waste. */
export function defineLevel(
  key: MasmorraKey,
  mapFloor: string,
  { steps, ...rest }: Pick<DungeonPlan, "gloom" | "materials" | "steps" | "finish">,
) {
  const frame = MASMORRAS[key];
  const plan = hallPlan(frame, isMasmorraFloor);
  return defineDungeon({
    ...rest,
    ...{ frame, plan, F: MASMORRA_FLOOR_Y },
    steps: [beginLights, ...steps],
    map: planPainter(frame, plan, mapFloor, LEVEL_COLORS),
  });
}

function beginLights({ world }: Hall): void {
  world.masmLights = [];
  world.masmTorches = [];
  // The list is read from `world` at every tick, so lights added by later steps flicker too.
  world.ticks?.push((_, time) => updateMasmorraLights(world, time));
}
