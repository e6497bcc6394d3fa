import { Vector3 } from "three";
import { tableOf } from "../base/table";
import type { AnimState, Model } from "./types";

/** How riders sit: the player and everybody else by one rule. */

/** Height of the rider on a mount whose model names no saddle, by model. */
export const SEAT_HEIGHT = tableOf<number>()({
  horse: 1.12,
  warhorse: 1.12,
  llama: 1.02,
  raptor: 1.05,
  ema: 1.35,
  nightmare: 1.18,
});
/** Added when the rider's hips are laid on a saddle. */
export const SEAT_LIFT = 0.06;

const _hips = new Vector3();

/** Before the rider is posed: he takes the mount's gait, and its height where it has no saddle. */
export function riseToSeat(rider: Model, riding: AnimState, mount: Model, kind: string): void {
  const clip = mount.cur;
  riding.gallop = clip?.getClip().name === "Run_Loop";
  riding.rideSpeed = clip?.timeScale ?? 1;
  if (!mount.seat) rider.root.position.y += (SEAT_HEIGHT[kind] ?? 1.1) + (mount.bob ?? 0);
}

/** After the rider was posed: his hips meet the saddle. */
export function sitDown(rider: Model, mount: Model): void {
  const seat = mount.seatPos;
  const hips = rider.bones.hips;
  if (!seat || !hips) return;
  hips.getWorldPosition(_hips);
  const root = rider.root.position;
  root.x += seat.x - _hips.x;
  root.y += seat.y + SEAT_LIFT - _hips.y;
  root.z += seat.z - _hips.z;
}
