/*
 * Times how long the crypt's light picture takes to follow a door, trying each door in turn on one
 * shared picture. The set of shut cells links the two: the picture asks it through a callback, and
 * each timed change edits it.
 */
import { CRYPT_MAP, CRYPT_ORIGIN, cryptDoorPoints } from "../../client/src/world/terrain/dungeons/crypt";
import { hallPlan, torchFaces } from "../../client/src/world/terrain/dungeons/hall-plan";
import { LightPicture } from "../../client/src/world/terrain/dungeons/light-picture";
import { PLAN_CELL } from "../../client/src/world/terrain/dungeons/plan";

/** Milliseconds that a door's opening takes to paint the crypt's light anew: the dearest door, at its best. */
export function paintingOfDoors(): number {
  const plan = hallPlan(
    { plan: CRYPT_MAP, orx: CRYPT_ORIGIN.x, orz: CRYPT_ORIGIN.z },
    (ch) => ch !== "#" && ch !== " ",
  );
  const cellOf = ({ x, z }: { x: number; z: number }): string =>
    `${Math.floor((x - plan.orx) / PLAN_CELL)},${Math.floor((z - plan.orz) / PLAN_CELL)}`;
  // All doors start shut. Keys are "column,row", the same form that the picture's callback asks
  // for.
  const shut = new Set(cryptDoorPoints().map(cellOf));
  const torches = torchFaces(plan, 5).map(({ x, z }) => ({ x, z, rgb: [2.2, 0.8, 0.1] as const, reach: 7.8 }));
  const picture = new LightPicture(plan, torches, [0.1, 0.13, 0.18], (i, j) => shut.has(`${i},${j}`));
  let dearest = 0;
  for (const door of cryptDoorPoints()) {
    let best = Number.POSITIVE_INFINITY;
    for (let n = 0; n < 10; n++) {
      const from = performance.now();
      // Even rounds open the door and odd ones shut it. The tenth, n = 9, shuts it, so the next
      // door meets the same crypt.
      picture.change(door, () => (n % 2 ? shut.add(cellOf(door)) : shut.delete(cellOf(door))));
      // The quickest of ten leaves out delays from other work; the slowest door then counts.
      best = Math.min(best, performance.now() - from);
    }
    dearest = Math.max(dearest, best);
  }
  return dearest;
}
