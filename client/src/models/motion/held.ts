import type { Object3D } from "three";
import { asked, mixPlace, mixTurn, PART } from "../rig/clip-tracks";
import type { HeldPose } from "../types";

/** Brings what is held nearer to where it shall lie in the hand or on the arm. `haste` is a rate per second. */
export function easeInto(item: Object3D, { p, q }: HeldPose, haste: number, dt: number): void {
  asked[PART] = Math.min(1, haste * dt);
  mixPlace(item.position, p);
  mixTurn(item.quaternion, q);
}
