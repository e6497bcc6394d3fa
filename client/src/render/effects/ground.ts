import { type Object3D, Quaternion, Vector3 } from "three";
import type { Ground } from "./types";

/** Rise per metre beyond which a flat thing stops leaning: at a cliff's edge it would stand upright. */
const STEEPEST = 0.8;

const UP = new Vector3(0, 1, 0);
const _normal = new Vector3();
const _turn = new Quaternion();

const slope = (rise: number): number => Math.min(STEEPEST, Math.max(-STEEPEST, rise));

/** Turns a flat mesh about its upright axis and leans it like the ground under it, measured `reach` metres around. */
export function lieOnGround(flat: Object3D, world: Ground | null, x: number, z: number, reach: number, yaw = 0): void {
  _turn.setFromAxisAngle(UP, yaw);
  if (!world) {
    flat.quaternion.copy(_turn);
    return;
  }
  const east = (world.heightAt(x + reach, z) - world.heightAt(x - reach, z)) / (2 * reach);
  const south = (world.heightAt(x, z + reach) - world.heightAt(x, z - reach)) / (2 * reach);
  _normal.set(-slope(east), 1, -slope(south)).normalize();
  flat.quaternion.setFromUnitVectors(UP, _normal).multiply(_turn);
}
