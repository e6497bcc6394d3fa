/** What moves by itself in the static world. It runs without a game, too. */
import type { Object3D } from "three";
import { uTime } from "../render/uniforms";
import { makeRefill } from "./node-state";
import { AREAS } from "./terrain/valley";
import type { GroundPoint, World } from "./types";

/** A value of the object as it was when somebody first asked. */
function atFirst(object: Object3D, name: string, value: number): number {
  object.userData[name] ??= value;
  return object.userData[name] as number;
}

/** Metres on either axis beyond which nobody sees a flame, and no lamp is lent to a light. */
const LIT = 90;

function flicker({ fires, lights }: World, elapsed: number, { x: px, z: pz }: GroundPoint): void {
  for (const { flame, x, z } of fires) {
    if (x - px > LIT || px - x > LIT || z - pz > LIT || pz - z > LIT) continue;
    if (flame) flame.scale.y = atFirst(flame, "sy", flame.scale.y) * (1 + 0.06 * Math.sin(9 * elapsed + x));
  }
  for (const light of lights) {
    const { x, z } = light.position;
    if (x - px > LIT || px - x > LIT || z - pz > LIT || pz - z > LIT) continue;
    const { base, k = 1, flick = 0 } = light.userData;
    light.intensity =
      base * k * (0.85 + 0.08 * Math.sin(11 * elapsed + flick) + 0.07 * Math.sin(23.7 * elapsed + flick));
  }
}

/** The two symbols over the town's shrine turn and hover. */
function turnShrine({ ankh, ankh2 }: World, dt: number, elapsed: number): void {
  if (!ankh) return;
  ankh.rotation.y += 0.8 * dt;
  ankh.position.y = atFirst(ankh, "y0", ankh.position.y) + 0.12 * Math.sin(1.5 * elapsed);
  if (!ankh2) return;
  ankh2.rotation.z += 1.2 * dt;
  ankh2.position.y = ankh.position.y;
}

/** The world's frame. Give `elapsed` in seconds of the frame loop's own time. */
export function makeWorldUpdate(world: World): World["update"] {
  const refill = makeRefill(world);
  return (dt, elapsed) => {
    uTime.value = elapsed;
    const middle = world.game?.pos ?? AREAS.town;
    // The areas' own lights first: the pool lends its lamps to what shines now.
    for (const tick of world.ticks ?? []) tick(dt, elapsed);
    world.lightPool?.update(dt, middle);
    world.undergrowth?.follow(middle.x, middle.z);
    world.lavaTex?.offset.set(0.02 * elapsed, 0.05 * Math.sin(0.3 * elapsed));
    flicker(world, elapsed, middle);
    turnShrine(world, dt, elapsed);
    refill(dt);
  };
}
