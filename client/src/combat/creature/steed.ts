import { Vector3 } from "three";
import { newAnimState } from "../../models/anim-state";
import type { Creature } from "../types";
import { applyTint } from "./tint";

/** Creatures that fight on horseback: one creature, and two models that move together. */

/** Height of the saddle of a steed that has no seat of its own, and how far above a seat the hips lie. Metres. */
const RIDER_SEAT = 1.12;
const HIPS_ABOVE = 0.06;

/** The fallen rider lies beside his steed, until his body sinks. */
const ASIDE = 0.9;
const SINKS = 3;
/** The steed is gone so many seconds after its rider's death. */
const LEAVES = 5;

const _hips = new Vector3();

export function mountSteed(creature: Creature): void {
  const { game, def, model, anim } = creature;
  if (!def.steed) return;
  const scale = def.steedScale ?? 1;
  const steed = game.bodies.makeMonsterModel(def.steed, scale);
  applyTint(steed, { tint: def.steedTint }, game.bodies);
  game.scene.add(steed.root);
  creature.steed = steed;
  creature.sAnim = newAnimState({ t: Math.random() * 5, tack: true });
  anim.mounted = true;
  creature.radius = Math.max(creature.radius, 0.7 * scale);
  creature.body = Math.max(creature.body, 1.3 * scale);
  model.height = (model.height || 1.8) + RIDER_SEAT;
}

/** Runs after the rider's own update, however early that ended. */
export function syncSteed(creature: Creature, dt: number): void {
  const { steed, sAnim, model, pos, rotY, anim, alive, game } = creature;
  if (!steed || !sAnim) return;
  steed.root.visible = model.root.visible && (alive || creature.deadT < LEAVES);
  if (!steed.root.visible) return;
  steed.root.position.copy(pos);
  steed.root.rotation.y = rotY;
  sAnim.moving = alive && anim.moving;
  sAnim.speedK = Math.max(0.6, (anim.speedK ?? 1) * (creature.state === "chase" ? 1.4 : 1));
  sAnim.t = (sAnim.t ?? 0) + dt;
  game.bodies.animate(steed, sAnim, dt);
  const gait = steed.cur;
  anim.gallop = gait?.getClip().name === "Run_Loop";
  anim.rideSpeed = gait?.timeScale ?? 1;

  const { position } = model.root;
  if (!alive) {
    if (creature.deadT >= SINKS) return;
    const x = pos.x + ASIDE * Math.cos(rotY);
    const z = pos.z - ASIDE * Math.sin(rotY);
    position.set(x, game.world.heightAt(x, z), z);
  } else {
    position.set(pos.x, pos.y + (steed.seat ? 0 : RIDER_SEAT + (steed.bob ?? 0)), pos.z);
    const { hips } = model.bones;
    if (steed.seatPos && hips) {
      hips.getWorldPosition(_hips);
      position.x += steed.seatPos.x - _hips.x;
      position.y += steed.seatPos.y + HIPS_ABOVE - _hips.y;
      position.z += steed.seatPos.z - _hips.z;
    }
  }
  model.root.updateMatrixWorld();
}
