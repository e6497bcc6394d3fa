/** Weapons in the hands of loaded people: how long shafts are led in a fight, and where they lie when he has fallen. */
import { Box3, Line3, type Mesh, type Object3D, Vector3 } from "three";
import { afterAll, beforeAll, expect, test } from "vitest";
import { newAnimState } from "../../../client/src/models/anim-state";
import { animate, makeHumanoid, setHeld } from "../../../client/src/models/models";
import { setRigLib } from "../../../client/src/models/rig/library";
import type { RigHuman } from "../../../client/src/models/rig/types";
import { initBareModels } from "../../../client/src/models/testing";
import type { AnimState, HumanoidModel, ModelOpts } from "../../../client/src/models/types";
import { openPeople } from "./open";

beforeAll(async () => {
  initBareModels();
  setRigLib(await openPeople());
}, 60_000);
afterAll(() => setRigLib(null));

/**
 * Seconds per frame. A blow of 0.7 s thus takes 42 frames.
 */
const STEP = 1 / 60;
const BLOW = 0.7;
const FIGHTERS: Readonly<Record<string, ModelOpts>> = {
  guard: { kind: "human", chest: "metal", helm: "metal" },
  hero: { kind: "human", hero: true, sex: "male" },
  heroine: { kind: "human", hero: true, sex: "female" },
};

/**
 * Gives the fields of the state that a deed sets at t seconds after its start; fields it does not
 * return keep their last value.
 */
type Deed = (t: number) => Partial<AnimState>;
/**
 * Attack runs from 0 up to 1 and is -1 once the blow is over: t = 0.35 gives 0.5, t = 0.7 gives
 * -1.
 */
const blow =
  (forceClip: string): Deed =>
  (t) => ({ attack: t < BLOW ? t / BLOW : -1, attackDur: BLOW, forceClip });
/**
 * The hit in a cut breaks the blow off at 0.3 s by asking for t = 1, which lies past its end. The
 * hurt begins after 0.32 s, so at step 19, or 0.317 s, neither is set.
 */
const DEEDS: Readonly<Record<string, Deed>> = {
  cut: blow("Sword_Regular_B"),
  thrust: blow("Sword_Regular_A"),
  sweep: blow("Sword_Regular_C"),
  "a blow from above": blow("Sword_Attack"),
  "a hit": (t) => ({ hurt: t < 0.2 }),
  "a parry": (t) => ({ block: t < 0.4 ? 1 : 0 }),
  "a hit in a cut": (t) => ({ ...blow("Sword_Regular_B")(t < 0.3 ? t : 1), hurt: t > 0.32 }),
};

const place = (object: Object3D): Vector3 => object.getWorldPosition(new Vector3());

function armed(who: string, weapon: string, offhand?: string): HumanoidModel {
  const model = makeHumanoid(FIGHTERS[who]!);
  // Nobody is posed by halves.
  model.hero = true;
  setHeld(model, weapon, offhand);
  // One second at rest, so that measurements start from a settled pose and not from the one the
  // model was built in.
  for (let i = 0; i < 60; i++) animate(model, newAnimState(), STEP);
  return model;
}

/** The weapon's own length, from end to end. */
function ends(item: Object3D): Line3 {
  // Boxes are joined in the coordinates of the geometries, so callers must apply the item's
  // matrixWorld before they compare the line with bones.
  const box = new Box3();
  item.traverse((part) => {
    const { geometry } = part as Mesh;
    // Groups have no geometry, and a flame would make a torch longer than its shaft.
    if (!geometry || part.userData["flame"]) return;
    geometry.computeBoundingBox();
    box.union(geometry.boundingBox!);
  });
  // The line runs along the item's y axis, so the breadth of a blade does not count. The end is
  // the upper one, which the tests take for the head of the weapon.
  return new Line3(new Vector3(0, box.min.y, 0), new Vector3(0, box.max.y, 0));
}

/** The nearest that two stretches come to each other. */
function gap(one: Line3, other: Line3): number {
  // Walks along the first line in 61 points, both ends included, and takes the nearest point of
  // the second for each. The result can be slightly larger than the true distance but not smaller.
  let least = Number.POSITIVE_INFINITY;
  // Both vectors are written over at each step, which spares 122 new ones per call.
  const [at, near] = [new Vector3(), new Vector3()];
  for (let i = 0; i <= 60; i++)
    least = Math.min(least, one.at(i / 60, at).distanceTo(other.closestPointToPoint(at, true, near)));
  return least;
}

/**
 * In degrees, from 0 to 180, whichever way the turn goes.
 */
const angle = (a: Vector3, b: Vector3): number => (a.angleTo(b) * 180) / Math.PI;

test.each(Object.keys(FIGHTERS).flatMap((who) => Object.keys(DEEDS).map((deed) => [who, deed] as const)))(
  "both hands of a %s lead a halberd in %s, and it passes through nobody",
  (who, deed) => {
    const model = armed(who, "halberd");
    const { bones } = model.inner as RigHuman;
    const item = model.held[0]!;
    const long = ends(item);
    const at = (name: string): Vector3 => place(bones[name]!);
    const state = newAnimState();
    let before: Vector3 | null = null;
    // 66 frames are 1.1 s: the blow and 0.4 s of the way back to rest.
    for (let i = 0; i < 66; i++) {
      animate(model, Object.assign(state, DEEDS[deed]!(i * STEP)), STEP);
      // The item's matrixWorld is read directly below, and reading it does not refresh it. Without
      // this call the shaft would be a frame behind the bones, whose positions are refreshed when
      // asked for.
      model.root.updateMatrixWorld(true);
      const shaft = long.clone().applyMatrix4(item.matrixWorld);
      const way = shaft.delta(new Vector3());
      // The first frame has nothing to compare with. Later ones are checked even while the left
      // hand is still on its way.
      if (before) expect(angle(way, before), "turned in one frame").toBeLessThan(38);
      before = way;
      // A tenth of a second passes until the left hand has come.
      if (i < 7) continue;
      const [left, right] = ["l", "r"].map((side) => {
        const [upper, lower, hand] = ["upperarm", "lowerarm", "hand"].map((name) => at(`${name}_${side}`));
        // Column 1 is the y axis of the hand bone in the world. Its angle to the line from elbow
        // to hand is the bend of the wrist, 0 when straight.
        const straight = new Vector3().setFromMatrixColumn(bones[`hand_${side}`]!.matrixWorld, 1);
        expect(angle(hand!.clone().sub(lower!), straight), `wrist ${side}`).toBeLessThan(70);
        // Here a straight arm has 180 degrees, so a lower bound keeps the arm from folding up.
        // Changing upper in place does no harm, as at gives a new vector for each call.
        expect(angle(upper!.sub(lower!), hand!.clone().sub(lower!)), `elbow ${side}`).toBeGreaterThan(50);
        return hand!.distanceTo(shaft.closestPointToPoint(hand!, true, new Vector3()));
      });
      // The bones of the hands lie beside the shaft, not on it. What counts is that both are
      // equally far from it, within 3 cm; a hand that lets go breaks this.
      expect(Math.abs(left! - right!), "hands from the shaft").toBeLessThan(0.03);
      const head = at("Head");
      // The head is taken as a stretch of 12 cm upward from its bone.
      expect(gap(shaft, new Line3(head, head.clone().setY(head.y + 0.12))), "head").toBeGreaterThan(0.2);
      expect(gap(shaft, new Line3(at("pelvis"), at("spine_03"))), "trunk").toBeGreaterThan(0.16);
      for (const side of ["l", "r"])
        expect(gap(shaft, new Line3(at(`thigh_${side}`), at(`calf_${side}`))), "thigh").toBeGreaterThan(0.08);
    }
  },
);

test.each([["cut"], ["a blow from above"]])("%s begins over the head and ends before the feet", (deed) => {
  const model = armed("guard", "halberd");
  const { bones } = model.inner as RigHuman;
  const item = model.held[0]!;
  const shaft = ends(item);
  const state = newAnimState();
  const high = (name: string): number => place(bones[name]!).y;
  // Heights at rest, taken before the first frame of the blow; the feet and the bend of the trunk
  // are measured against them.
  const stands = { chest: high("spine_03"), left: high("foot_l"), right: high("foot_r") };
  let raised = 0;
  let low = Number.POSITIVE_INFINITY;
  let chest = stands.chest;
  for (let i = 0; i < 66; i++) {
    animate(model, Object.assign(state, DEEDS[deed]!(i * STEP)), STEP);
    model.root.updateMatrixWorld(true);
    const { end } = shaft.clone().applyMatrix4(item.matrixWorld);
    // The lower of the two hands counts, so one raised hand is not enough. Only the first 0.3 s
    // are looked at, before the blow comes down.
    if (i * STEP < 0.3) raised = Math.max(raised, Math.min(high("hand_l"), high("hand_r")) - high("Head"));
    // Height counts only while the tip is more than 1.3 m in front. If it never gets there, low
    // stays infinite and the upper limit below fails.
    if (end.z > 1.3) low = Math.min(low, end.y);
    chest = Math.min(chest, high("spine_03"));
    // Whoever bends his knees neither floats nor sinks.
    expect(Math.abs(high("foot_l") - stands.left)).toBeLessThan(0.03);
    expect(Math.abs(high("foot_r") - stands.right)).toBeLessThan(0.03);
  }
  expect(raised).toBeGreaterThan(0.1);
  expect(low).toBeGreaterThan(0);
  expect(low).toBeLessThan(0.25);
  // The chest must sink by more than 20 cm, while the feet stay within 3 cm of their height.
  expect(stands.chest - chest).toBeGreaterThan(0.2);
});

test("whoever rolls does not push his halberd into the ground", () => {
  const model = armed("hero", "halberd");
  const shaft = ends(model.held[0]!);
  const state = newAnimState();
  for (let i = 0; i < 40; i++) {
    // The roll lasts 27 frames, or 0.45 s; 13 more show him getting up again.
    animate(model, Object.assign(state, { dodge: i < 27, moving: i < 27 }), STEP);
    model.root.updateMatrixWorld(true);
    const { start, end } = shaft.clone().applyMatrix4(model.held[0]!.matrixWorld);
    expect(Math.min(start.y, end.y)).toBeGreaterThan(0);
  }
});

test("a war hammer hangs from one hand until somebody fights with it", () => {
  const model = armed("hero", "warhammer");
  const state = newAnimState();
  // Distance from the left hand to the nearest point of the shaft: large while the hammer hangs
  // from the right, small once both hold it.
  const apart = (): number => {
    model.root.updateMatrixWorld(true);
    const { bones } = model.inner as RigHuman;
    const shaft = ends(model.held[0]!).applyMatrix4(model.held[0]!.matrixWorld);
    const hand = place(bones["hand_l"]!);
    return hand.distanceTo(shaft.closestPointToPoint(hand, true, new Vector3()));
  };
  expect(apart()).toBeGreaterThan(0.2);
  // The last frame is at 0.317 s, in the middle of the cut, when the left hand must have come.
  for (let i = 0; i < 20; i++) animate(model, Object.assign(state, DEEDS["cut"]!(i * STEP)), STEP);
  expect(apart()).toBeLessThan(0.12);
  // Five seconds without a blow, after which the left hand must have let go again.
  for (let i = 0; i < 300; i++) animate(model, Object.assign(state, { attack: -1 }), STEP);
  expect(apart()).toBeGreaterThan(0.2);
});

test.each(Object.keys(FIGHTERS))("the fist of a %s closes round an axe that hangs from it", (who) => {
  const model = armed(who, "waraxe");
  model.root.updateMatrixWorld(true);
  const shaft = ends(model.held[0]!).applyMatrix4(model.held[0]!.matrixWorld);
  const { bones } = model.inner as RigHuman;
  // Three joints of one finger near the shaft mean that it is bent round it; a stretched finger
  // would leave its tip farther off.
  for (const joint of ["middle_01_r", "middle_02_r", "middle_03_r"]) {
    const finger = place(bones[joint]!);
    expect(finger.distanceTo(shaft.closestPointToPoint(finger, true, new Vector3())), joint).toBeLessThan(0.045);
  }
});

test("whoever carries a torch keeps it, and thrusts with one hand", () => {
  const model = armed("hero", "spear", "torch");
  const { bones } = model.inner as RigHuman;
  const shaft = ends(model.held[0]!);
  const state = newAnimState();
  for (let i = 0; i < 20; i++) animate(model, Object.assign(state, DEEDS["thrust"]!(i * STEP)), STEP);
  model.root.updateMatrixWorld(true);
  shaft.applyMatrix4(model.held[0]!.matrixWorld);
  const hand = place(bones["hand_l"]!);
  // The left hand holds the torch and must stay away from the shaft, even in a thrust that two
  // hands would otherwise lead.
  expect(hand.distanceTo(shaft.closestPointToPoint(hand, true, new Vector3()))).toBeGreaterThan(0.15);
});

test.each([
  ["guard", ["halberd"]],
  ["hero", ["spear", "torch"]],
  ["heroine", ["sword"]],
  ["guard", ["waraxe"]],
  ["heroine", ["bow"]],
] as const)("what a fallen %s held lies on the ground: %s", (who, held) => {
  const model = armed(who, held[0], held[1]);
  const state = newAnimState();
  // The time since death grows by a frame at each step, from 1/60 to about 2 s, so the fall is
  // over when the items are measured.
  for (let i = 1; i < 120; i++) animate(model, Object.assign(state, { dead: i * STEP }), STEP);
  model.root.updateMatrixWorld(true);
  expect(model.held).toHaveLength(held.length);
  for (const item of model.held) {
    const { start, end } = ends(item).applyMatrix4(item.matrixWorld);
    // Both ends must lie between 3 cm under the ground and 9 cm above it, so an item that stands
    // upright or leans on the body fails.
    for (const { y } of [start, end]) expect(Math.abs(y - 0.03)).toBeLessThan(0.06);
  }
});
