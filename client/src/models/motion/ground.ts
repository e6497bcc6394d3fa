import type { Object3D } from "three";
import { clamp } from "../../base/numbers";
import type { AnimState, Model } from "../types";
import { gait } from "./legs";

/** Ground speed at `speedK` 1, in m/s: players run faster than everybody else. */
const PLAYER_PACE = 6.2;
const PACE = 4;

/** How far a body leans into a turn at most, in radians, and the turn at which it does: radians a second × m/s. */
const BANK = 0.16;
const SHARP = 15;

/** How a body really goes over the ground, whatever its owner says. */
export interface Path {
  /** Where it was, and where it looked. */
  x: number;
  z: number;
  yaw: number;
  /** Its true speed, as a share of the speed that `speedK` promises. */
  share: number;
  /** It goes backward. */
  back: boolean;
  /** Its lean into the turn it takes, in radians about z. */
  bank: number;
}

const newPath = ({ position, rotation }: Object3D): Path => ({
  x: position.x,
  z: position.z,
  yaw: rotation.y,
  share: 1,
  back: false,
  bank: 0,
});

/**
 * Finds out how fast a body goes, so that its feet follow the ground: who sneaks, wades or rides covers another distance
 * than the state says. A body that is not moved by its owner walks on the spot at the promised speed.
 */
export function followGround(model: Model, state: AnimState, dt: number): void {
  if (!model._path) {
    model._path = newPath(model.root);
    // Every actor's clock starts somewhere else: a herd that sets out together does not walk in step.
    model.ph = state.t ?? 0;
  }
  const path = model._path;
  const { position, rotation } = model.root;
  const speed = Math.max(0.05, state.speedK ?? 1);
  const pace = speed * (model.hero || model.opts?.hero ? PLAYER_PACE : PACE);
  if (dt > 0) {
    const dx = position.x - path.x;
    const dz = position.z - path.z;
    const share = Math.sqrt(dx * dx + dz * dz) / (dt * pace);
    // Neither a leap to another place nor a push against a wall counts, and a roll is no walk.
    if (state.moving && !state.dodge && share > 0.15 && share < 2.5)
      path.share += (share - path.share) * Math.min(1, 8 * dt);
    path.back = dx * Math.sin(rotation.y) + dz * Math.cos(rotation.y) < 0;
    const turn = Math.sin(rotation.y - path.yaw) / dt;
    const bank = -BANK * clamp((turn * pace * path.share * model.w) / SHARP, -1, 1);
    path.bank += (bank - path.bank) * Math.min(1, 7 * dt);
    path.x = position.x;
    path.z = position.z;
    path.yaw = rotation.y;
  }
  gait.speed = speed * path.share;
  gait.pace = pace * path.share;
}

/** Leans a living body into the turn it takes. Riders and their mounts stay upright, one above the other. */
export function leanIntoTurn({ mesh, root, _path }: Model, state: AnimState): void {
  if (_path && mesh !== root && !(state.dead > 0) && !state.mounted && !state.tack) mesh.rotation.z = _path.bank;
}
