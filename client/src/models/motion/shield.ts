import { Quaternion, Vector3 } from "three";
import type { HeldPose, HeldTags, Model } from "../types";
import { easeInto } from "./held";

/** Before a forearm that lies across the breast: upright, its face toward the enemy. */
const RAISED: HeldPose = { p: new Vector3(0.093, -0.197, -0.094), q: new Quaternion(0.627, 0.45, 0.271, 0.575) };

/** How fast a shield is brought up, as a rate per second. */
const HASTE = 16;

/** Turns a shield on its arm: at rest it covers the side, in a block the breast. */
export function turnShield(model: Model, blocking: boolean, dt: number): void {
  for (const object of model.held) {
    const { shield, base } = object.userData as HeldTags;
    if (!shield || !base) continue;
    const to = blocking ? RAISED : base;
    // It has arrived: the two poses differ in height.
    if (Math.abs(object.position.y - to.p.y) < 1e-4) continue;
    easeInto(object, to, HASTE, dt);
  }
}
