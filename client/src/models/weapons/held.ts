import { Euler, Group, Matrix4, Mesh, type Object3D, PlaneGeometry, Quaternion, Vector3 } from "three";
import { flagsOf } from "../../render/flags";
import { flameMaterial } from "../../render/materials/flame";
import type { HeldTags, Model } from "../types";
import { makeWeapon } from "./make-weapon";
import { isBow, isCrossbow, KNUCKLE_FIT, KNUCKLES, SHIELD_GRIP, SHIELD_GUARD } from "./tables";

/** Where the fist closes, in the space of a hand. */
const FIST = [0, -0.07, 0.01] as const;

const HALF = Math.PI / 2;

/** A bow: the limbs along the fist, the string toward the archer. */
const BOW_TURN = new Quaternion().setFromRotationMatrix(
  new Matrix4().makeBasis(new Vector3(-1, 0, 0), new Vector3(0, 0, 1), new Vector3(0, 1, 0)),
);

const tags = (object: Object3D): HeldTags => object.userData as HeldTags;

let flame: Mesh | null = null;

/** All torches share one flame; each shows a copy of it. */
function makeFlame(): Mesh {
  flame ??= new Mesh(new PlaneGeometry(1, 1.6).translate(0, 0.8, 0), flameMaterial([1, 0.32, 0.05], 1.5));
  const copy = new Mesh(flame.geometry, flame.material);
  copy.name = "flame";
  copy.scale.setScalar(0.2);
  copy.position.set(0, 0.6, 0);
  copy.renderOrder = 5;
  Object.assign(copy.userData, { flame: true, noGhost: true, noRim: true, noAO: true });
  return copy;
}

function makeKnuckle(model: Model, kind: string, tint: number | null | undefined, mirrored: boolean): Object3D {
  const sex = model.inner?.sex === "female" ? "female" : "male";
  const fit = KNUCKLE_FIT[sex];
  const knuckle = makeWeapon(kind, tint);
  tags(knuckle).soqueira = true;
  knuckle.rotation.set(HALF, -HALF, 0);
  knuckle.scale.setScalar(fit.scale);
  const [x, y, z] = fit.offset;
  knuckle.position.set(x, y, z).applyQuaternion(knuckle.quaternion);
  knuckle.position.add(new Vector3(...FIST));
  if (!mirrored) return knuckle;
  const mirror = new Group();
  mirror.scale.x = -1;
  mirror.add(knuckle);
  tags(mirror).soqueira = true;
  return mirror;
}

function placeWeapon(model: Model, weapon: Object3D, kind: string): void {
  weapon.position.set(...FIST);
  if (isBow(kind)) {
    weapon.quaternion.copy(BOW_TURN);
    // The string is drawn to the jaw, and not to the shoulder.
    if (!model.rig) weapon.rotateY(0.28);
  }
  // The arms of a body made in code point ahead; those of a loaded one lower the weapon to the target.
  else if (isCrossbow(kind) && !model.rig) weapon.rotation.set(Math.PI, 0, 0);
  // The edge leads when the arm swings down.
  else weapon.rotation.set(HALF, -HALF, 0);
  if (!isBow(kind) && !isCrossbow(kind)) weapon.translateY(-(tags(weapon).pega ?? 0) * (model.rig ? 1 : 0));
}

function makeTorch(model: Model): Object3D {
  const torch = makeWeapon("torch");
  torch.position.set(...FIST);
  if (model.rig) torch.rotation.set(Math.PI / 4, 0, -Math.PI / 4);
  else torch.rotation.set(HALF, 0, 0);
  torch.add(makeFlame());
  tags(torch).torch = true;
  return torch;
}

function makeShield(model: Model, kind: string, tint: number | null | undefined): Object3D {
  const shield = makeWeapon(kind, tint);
  const tag = tags(shield);
  tag.shield = true;
  if (model.rig) {
    shield.position.set(...SHIELD_GRIP.pos);
    shield.rotation.y = SHIELD_GRIP.ry;
  } else {
    shield.position.set(0.08, -0.14, 0.06);
    shield.rotation.y = 1.1;
  }
  tag.base = { p: shield.position.clone(), q: shield.quaternion.clone() };
  const guards = SHIELD_GUARD[(model.inner?.sex ?? model.opts?.sex) === "female" ? "female" : "male"];
  if (kind in guards) {
    const [x, y, z, rx, ry, rz] = guards[kind as keyof typeof guards];
    tag.guard = { p: new Vector3(x, y, z), q: new Quaternion().setFromEuler(new Euler(rx, ry, rz)) };
  }
  return shield;
}

/**
 * Only a player's own blade is worth a shadow and a dark rim of its own. In a fight each would be drawn three times for
 * everybody.
 */
function spare(part: Object3D): void {
  part.castShadow = false;
  flagsOf(part).noAO = true;
}

/** Puts a weapon and an offhand (a shield or the torch) into the hands. Whoever has no hands holds nothing. */
export function setHeld(
  model: Model,
  weaponKind?: string | null,
  offhandKind?: string | null,
  weaponTint?: number | null,
  offhandTint?: number | null,
): void {
  for (const object of model.held) object.removeFromParent();
  model.held.length = 0;
  const { handR, handL } = model.parts;
  if (!handR) return;
  // For whoever draws the weapons of all bodies together.
  if (!model.opts?.hero) model.root.userData["held"] = model.held;
  const attach = (object: Object3D, to: Object3D | undefined) => {
    if (!to) return;
    to.add(object);
    model.held.push(object);
    if (!model.opts?.hero) object.traverse(spare);
  };
  const offhand = offhandKind && offhandKind !== "none" ? offhandKind : null;

  model.weaponKind = null;
  if (weaponKind && KNUCKLES.includes(weaponKind)) {
    attach(makeKnuckle(model, weaponKind, weaponTint, false), handR);
    if (!offhand) attach(makeKnuckle(model, weaponKind, weaponTint, true), handL);
  } else if (weaponKind && weaponKind !== "none") {
    const weapon = makeWeapon(weaponKind, weaponTint);
    placeWeapon(model, weapon, weaponKind);
    attach(weapon, isBow(weaponKind) ? handL : handR);
    model.weaponKind = weaponKind;
  }

  if (offhand === "torch") attach(makeTorch(model), handL);
  else if (offhand) attach(makeShield(model, offhand, offhandTint), model.bones["elL"]);
}
