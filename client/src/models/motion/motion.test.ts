/*
 * Runs models through `animate`, frame by frame or by way of `live`, and measures where feet,
 * hands, weapons and bounding boxes end up in world space. Where a body travels, the test itself
 * pushes `root` along z before each frame, so a standing foot has to move backward in the body's
 * own frame just as fast. Most bounds are in metres, some in radians, and they are loose enough
 * for a pose to be retuned within them. Poses flow over from earlier frames, so the order of calls
 * within a test matters.
 */
import { type Mesh, Vector3 } from "three";
import { beforeAll, describe, expect, it } from "vitest";
import { CRAB_LEG } from "../beasts/crab";
import { SPIDER_LEG } from "../beasts/spider";
import { animate, makeHumanoid, makeMonsterModel, setHeld } from "../models";
import { initBareModels, live, MODEL_KEYS, poseBox, STILL, worldPoint } from "../testing";

describe("motion", () => {
  beforeAll(initBareModels);

  it("keeps a standing foot where it is on the ground", () => {
    for (const [model, pace, speedK] of [
      [makeHumanoid(), 4, 0.6],
      [makeHumanoid({ hero: true }), 6.2, 1],
      // Whoever sneaks covers half the ground that his state promises.
      [makeHumanoid({ hero: true }), 3.1, 1],
      [makeMonsterModel("troll", 1.5), 4, 0.7],
    ] as const) {
      const state = { ...STILL, moving: true, speedK };
      let slid = 0;
      let stood = 0;
      let lowest = 1;
      let highest = -1;
      let before: Vector3 | null = null;
      for (let i = 0; i < 300; i++) {
        // Metres in one frame of 1/60 s: the first body goes 4 * 0.6 = 2.4 m/s, which is 0.04 m.
        model.root.position.z += (pace * speedK) / 60;
        animate(model, state, 1 / 60);
        // The first second is left out, while the body is still getting into its stride.
        if (i < 60) continue;
        const sole = poseBox(model, ["ftL"]).min.y;
        const ball = worldPoint(model.bones["ftL"]!, 0, -0.06, 0.12);
        // Depth is checked for both feet, but height for the left one only: it must also leave the
        // ground between its steps.
        const low = Math.min(sole, poseBox(model, ["ftR"]).min.y);
        lowest = Math.min(lowest, low);
        highest = Math.max(highest, sole);
        // Slip counts only between two neighbouring frames on the ground. `before` is null after a
        // frame in the air, so the swing of the foot never counts as sliding.
        if (sole < 0.01 && before) {
          slid += Math.abs(ball.z - before.z);
          stood++;
        }
        before = sole < 0.01 ? ball : null;
      }
      expect(stood).toBeGreaterThan(20);
      // A foot may slip by 30% of the body's own way: 0.012 m a frame at 2.4 m/s.
      expect(slid / stood, "metres a frame").toBeLessThan(0.3 * ((pace * speedK) / 60));
      expect(lowest).toBeGreaterThan(-0.05);
      expect(highest).toBeGreaterThan(0.08);
    }
  });

  // The last pair is the point of the leg that touches the ground, in the frame of its bone. Its x
  // changes sign from one side of the body to the other.
  it.each([
    ["spider", 1.25, 5.4, "k0", [-SPIDER_LEG.shin[0], SPIDER_LEG.shin[1]]],
    ["spider", 1, 1.5, "k6", SPIDER_LEG.shin],
    ["crab", 1, 2.6, "l1", [-CRAB_LEG.out, -0.32]],
    ["crab", 3, 3, "l4", [CRAB_LEG.out, -0.32]],
  ] as const)("lets a %s at scale %d run %d m/s without sliding", (key, scale, speed, bone, [x, y]) => {
    const model = makeMonsterModel(key, scale);
    const foot = () => worldPoint(model.bones[bone]!, x, y, 0);
    let before = foot();
    let slid = 0;
    let stood = 0;
    for (let i = 0; i < 240; i++) {
      model.root.position.z += speed / 60;
      animate(model, { ...STILL, moving: true, speedK: speed / 4 }, 1 / 60);
      const now = foot();
      expect(now.y).toBeGreaterThan(-0.01);
      // Both frames must be near the ground, and the margin grows with the model: 1 cm at scale 1,
      // 3 cm at scale 3.
      if (i > 60 && Math.max(now.y, before.y) < 0.01 * scale) {
        slid += now.distanceTo(before);
        stood++;
      }
      before = now;
    }
    // 179 frames are looked at. Without a good share of them on the ground, the mean below would
    // prove little.
    expect(stood).toBeGreaterThan(70);
    expect(slid / stood, "metres a frame").toBeLessThan((0.1 * speed) / 60);
  });

  it("lands the blade before the body when the blow counts", () => {
    const hero = makeHumanoid({ hero: true });
    setHeld(hero, "sword");
    for (const [attack, least] of [
      [0.45, 1.1],
      [0.55, 0.7],
    ] as const) {
      live(hero, { attack }, 0.3);
      const tip = worldPoint(hero.held[0]!, 0, 0.75, 0);
      expect(tip.z).toBeGreaterThan(least);
      expect(Math.abs(tip.x)).toBeLessThan(0.45);
      expect(tip.y).toBeGreaterThan(0.2);
      expect(tip.y).toBeLessThan(1.7);
    }
  });

  it("draws bow and composite bow alike: limbs upright, string and hand at the jaw, arrow on the target", () => {
    for (const kind of ["bow", "cbow"]) {
      const archer = makeHumanoid();
      setHeld(archer, kind);
      const bow = archer.held[0] as Mesh;
      expect(bow.parent).toBe(archer.parts.handL);
      live(archer, { attack: 0.42 }, 0.4);
      const grip = worldPoint(bow);
      // At unit scale, 0.55 of 0.65 allows the bow to lean about 32 degrees.
      expect(worldPoint(bow, 0, 0.65, 0).y - grip.y).toBeGreaterThan(0.55);
      /** Of all points of the drawn bow, the one next to the archer: the arrow's end, on the string. */
      const vertices = Array.from({ length: bow.geometry.getAttribute("position").count }, (_, i) =>
        bow.getVertexPosition(i, new Vector3()).applyMatrix4(bow.matrixWorld),
      ).sort((a, b) => a.z - b.z);
      // Sorted by z, the first vertex is the rearmost and the last the foremost.
      // `getVertexPosition` includes the morph targets; the bare position attribute would give the
      // bow undrawn.
      const [nock, tip] = [vertices[0]!, vertices.at(-1)!];
      expect(worldPoint(archer.parts.handR!, 0, -0.07, 0).distanceTo(nock)).toBeLessThan(0.07);
      expect(nock.distanceTo(worldPoint(archer.bones["head"]!))).toBeLessThan(0.2);
      // The arrow's angle to straight ahead, seen from above: 0.1 radians is about 10 cm aside on
      // each metre.
      expect(Math.abs(Math.atan2(tip.x - nock.x, tip.z - nock.z))).toBeLessThan(0.1);
      live(archer, { attack: 0.5 }, 0.1);
      expect(bow.morphTargetInfluences).toEqual([0, 0]);
    }
  });

  it("holds the torch's flame beside the head, and riders at the height of their saddle", () => {
    const hero = makeHumanoid();
    setHeld(hero, "sword", "torch");
    live(hero, {});
    const flame = worldPoint(hero.held[1]!.children[0]!);
    const head = worldPoint(hero.bones["head"]!);
    expect(flame.distanceTo(head)).toBeGreaterThan(0.3);
    expect(flame.y).toBeGreaterThan(1.4);

    live(hero, { mounted: true });
    // `sit` lowers the hips by 0.7 of their rest height, so 0.3 of it remains, about 0.29 m. One
    // digit of precision means within 0.05.
    expect(worldPoint(hero.bones["hips"]!).y).toBeCloseTo(0.3 * 0.98, 1);
    // A shin lies outside the flank of a horse.
    expect(worldPoint(hero.bones["ftL"]!).x).toBeGreaterThan(0.3);
  });

  it("lays the dead on the place where they stood, and raises them again", () => {
    for (const key of ["orc", "wolf", "horse", "bear", "ema", "spider", "crab", "serpente"]) {
      const model = makeMonsterModel(key);
      for (let i = 0; i < 6; i++) animate(model, { ...STILL, dead: 5 }, 0.5);
      const box = poseBox(model);
      // The middle of the body counts, not its root: `fall` tips a person about the feet and must
      // push the mesh forward again, or the body would lie behind its place.
      const middle = box.getCenter(new Vector3());
      expect(box.min.y, key).toBeGreaterThan(-0.16);
      expect(box.min.y, key).toBeLessThan(0.12);
      expect(Math.abs(middle.x), key).toBeLessThan(0.5);
      expect(Math.abs(middle.z), key).toBeLessThan(key === "serpente" ? 2 : 0.75);
      animate(model, STILL, 0.5);
      // A single living frame must undo the fall exactly. `toEqual` tells -0 from 0, so the angles
      // have to be set back to plain zero.
      expect(model.mesh.rotation.toArray().slice(0, 3), key).toEqual([0, 0, 0]);
      expect(model.mesh.position.length(), key).toBe(0);
    }
  });

  it("animates every kind from the barest of states", () => {
    for (const key of [...MODEL_KEYS, "nada"]) {
      const model = makeMonsterModel(key, 1.3);
      // Neither state has `t` or `cast`, and the second lacks `speedK` too. A missing default
      // would spread as NaN into the rotations.
      for (const state of [
        { moving: true, speedK: 1, attack: -1, dead: 0 },
        { moving: false, attack: 0.5, dead: 0 },
      ])
        animate(model, state, 0.02);
      for (const bone of Object.values(model.bones)) expect(Number.isFinite(bone?.rotation.x)).toBe(true);
      if (model.kind === "vortex") expect(model.root.scale.x).toBe(1.3);
    }
  });

  it("rolls over the ground, not through it, and stands up without unwinding", () => {
    for (const back of [1, -1]) {
      const hero = makeHumanoid({ hero: true });
      live(hero, {});
      let low = 1;
      let high = 0;
      // 27 frames are 0.45 s, the full length of a `ROLL`.
      for (let i = 0; i < 27; i++) {
        hero.root.position.z += (back * 9.5) / 60;
        animate(hero, { ...STILL, moving: true, dodge: true }, 1 / 60);
        // The pose before flows out over 0.12 s, about seven frames, in which the body is not yet
        // tucked in.
        if (i < 7) continue;
        const box = poseBox(hero);
        low = Math.min(low, box.min.y);
        high = Math.max(high, box.max.y);
      }
      expect(low).toBeGreaterThan(-0.12);
      expect(high).toBeLessThan(1.3);
      // The roll ends with the hips turned by a whole circle. `flow` takes whole turns off before
      // it blends; otherwise the hips would still stand near 6.28 here and spin back.
      animate(hero, STILL, 1 / 60);
      expect(Math.abs(hero.bones["hips"]!.rotation.x)).toBeLessThan(0.5);
    }
  });

  it("flows from one pose into the next, and stands still in time at dt 0", () => {
    const hero = makeHumanoid();
    live(hero, {});
    const before = hero.bones["shR"]!.rotation.x;
    // One frame is 0.139 of the blend, which the smooth curve turns into about 5% of the way to
    // the new pose.
    animate(hero, { ...STILL, cast: 1 }, 1 / 60);
    expect(Math.abs(hero.bones["shR"]!.rotation.x - before)).toBeLessThan(0.3);
    live(hero, { moving: true });
    const { w, ph } = hero;
    // The phase grows by `dt * rate`, so with dt 0 both numbers must stay exactly equal, without
    // tolerance.
    animate(hero, { ...STILL, moving: true }, 0);
    expect([hero.w, hero.ph]).toEqual([w, ph]);
  });
});
