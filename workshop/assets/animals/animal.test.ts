/*
 * Checks animals in two ways. The packed files are opened, where they exist, and held to the
 * expected clips, bones, meshes and sizes. The clips computed by quadClips need no files: they are
 * played on a Puppet pose by pose, and its bones are measured for feet that sink or slide, loops
 * that do not close and elbows that rise too high.
 */
import { existsSync, statSync } from "node:fs";
import { join } from "node:path";
import type { Animation, Root } from "@gltf-transform/core";
import { Vector3 } from "three";
import { describe, expect, it } from "vitest";
import { modelIO } from "../compact";
import { type Clip, quadClips } from "./motion";
import { drawnOutline, frameOf, PLANS } from "./plans";
import { Puppet } from "./puppet";
import { jointsOf } from "./skeleton";
import { TACKS } from "./tack";

/** Where files lie that are looked at before they go into the game: `npm run assets -- NAME --out FOLDER`. */
const PLACE = process.env["TESSMAR_BODIES"] ?? "client/public/assets";

/**
 * The longest a clip may last, in seconds; one not named here may last 6.
 */
const SECONDS: Readonly<Record<string, number>> = { Attack: 3, Hit: 3, Death: 3 };
const CLIPS = ["Idle_Loop", "Walk_Loop", "Attack", "Hit", "Death", "Run_Loop"];

const lengthOf = (clip: Animation): number =>
  Math.max(...clip.listSamplers().map((sampler) => sampler.getInput()!.getMax([])[0]!));

/**
 * Counts the first primitive of each mesh, which is the whole mesh only because the test also
 * demands exactly one.
 */
const trianglesOf = (root: Root): number =>
  root.listMeshes().reduce((sum, mesh) => sum + mesh.listPrimitives()[0]!.getIndices()!.getCount() / 3, 0);

const keys = Object.keys(PLANS);

describe.each(keys)("%s", (key) => {
  const { file, manner } = PLANS[key]!;
  const path = join(PLACE, "animals", `${file}.glb`);

  // Only the full copy decides about skipping: where it exists, an absent light copy fails the
  // test.
  it.skipIf(!existsSync(path))("has the clips, bones and meshes that the game looks for, in both copies", async () => {
    const light = join(PLACE, "leve/animals", `${file}.glb`);
    const [full, few] = await Promise.all(
      [path, light].map(async (one) => (await (await modelIO()).read(one)).getRoot()),
    );
    for (const root of [full!, few!]) {
      const clips = root.listAnimations();
      const names = clips.map((clip) => clip.getName());
      expect(names).toEqual(expect.arrayContaining([...CLIPS, ...(manner?.grazes ? ["Eat_Loop"] : [])]));
      for (const clip of clips) expect(lengthOf(clip)).toBeLessThanOrEqual(SECONDS[clip.getName()] ?? 6);
      const bones = root.listSkins()[0]!.listJoints();
      const own = bones.map((bone) => bone.getName());
      expect(own).toContain("root");
      expect(own.includes("saddle")).toBe(!!TACKS[key]);
      const meshes = root.listMeshes().map((mesh) => mesh.getName());
      expect(meshes.some((name) => /_(sela|arreio)/.test(name))).toBe(!!TACKS[key]);
      for (const mesh of root.listMeshes()) expect(mesh.listPrimitives()).toHaveLength(1);
    }
    // Winged animals may have 6000 triangles and others 4000; the light copy gets half, so 3000 or
    // 2000.
    const most = PLANS[key]!.frame?.wing ? 6000 : 4000;
    expect(trianglesOf(full!)).toBeLessThanOrEqual(most);
    expect(trianglesOf(few!)).toBeLessThanOrEqual(most / 2);
    expect(statSync(path).size).toBeLessThan(280_000);
    expect(statSync(light).size).toBeLessThan(140_000);
  });
});

/** The lowest and the highest that the toes of a leg come to while a clip plays, over where they stand. */
function toes(key: string, { seconds, motion }: Clip): { low: number; slip: number } {
  const joints = jointsOf(frameOf(key));
  const puppet = new Puppet(joints);
  const [, y, z] = joints["hind_5"]!;
  const [, by, bz] = joints["hind_4"]!;
  // Where the toes rest as seen from the bone that carries them, so that the bone's world matrix
  // takes them along.
  const tip = new Vector3(0, y - by, z - bz);
  const at = new Vector3();
  let low = 0;
  let slip = 0;
  for (let i = 0; i < 60; i++) {
    const pose = motion((i / 60) * seconds);
    puppet.pose(pose);
    at.copy(tip).applyMatrix4(puppet.bones["hind_4_l"]!.matrixWorld);
    low = Math.min(low, at.y - y);
    // Measured only while the foot is flat. A walking or running step starts to bend the toes
    // after 72 % of the stance, and from then on the tip no longer follows `fore` alone.
    if (!pose.hind_l.up && !pose.hind_l.toes) slip = Math.max(slip, Math.abs(at.z - z - pose.hind_l.fore));
  }
  return { low, slip };
}

describe("gaits", () => {
  it.each(["horse", "wolf", "bear", "ema", "jacare"])("of a %s keep its feet where they are put", (key) => {
    const frame = frameOf(key);
    const joints = jointsOf(frame);
    const nose = drawnOutline(key).cuts.at(-1)!;
    // The muzzle matters only to Eat_Loop, which is not played here.
    const clips = quadClips(frame, joints, PLANS[key]!.manner!, new Vector3(0, nose[1] - joints["head"]![1], 0.3));
    const tall = frame.hips[0];
    for (const name of ["Idle_Loop", "Walk_Loop", "Run_Loop"]) {
      const { low, slip } = toes(key, clips[name]!);
      expect(low, `${name} sinks`).toBeGreaterThan(-0.06 * tall);
      // With hips at 1.12 m the limit is about 0.10 m; for hips below about 0.39 m the fixed 0.035
      // m takes over.
      expect(slip, `${name} slides`).toBeLessThan(Math.max(0.035, 0.09 * tall));
    }
  });

  it.each(keys.filter((key) => PLANS[key]!.frame))("of a %s close: the last pose is the first one", (key) => {
    const frame = frameOf(key);
    const joints = jointsOf(frame);
    const clips = quadClips(frame, joints, PLANS[key]!.manner!, new Vector3(0, -0.2, 0.3));
    const [first, last] = [new Puppet(joints), new Puppet(joints)];
    for (const [name, { seconds, motion }] of Object.entries(clips)) {
      if (!name.endsWith("_Loop")) continue;
      first.pose(motion(0));
      last.pose(motion(seconds));
      // Only turns are compared, not the place of the hips; 0.02 radians is a little over one
      // degree.
      for (const [bone, turn] of Object.entries(first.turns()))
        expect(turn.angleTo(last.bones[bone]!.quaternion), `${name}: ${bone}`).toBeLessThan(0.02);
    }
  });
});

it("a falling horse keeps its elbows below its shoulders, or they come out of its back", () => {
  const joints = jointsOf(frameOf("horse"));
  const puppet = new Puppet(joints);
  const { seconds, motion } = quadClips(frameOf("horse"), joints, PLANS["horse"]!.manner!, new Vector3())["Death"]!;
  // Measured in the chest's own space: the horse rolls onto its side, and world height would no
  // longer tell back from belly.
  const heightOf = (bone: string): number =>
    puppet.bones["chest"]!.worldToLocal(puppet.bones[bone]!.getWorldPosition(new Vector3())).y;
  // The last sample falls at 1.29 s of 1.3 s, which loses nothing because the pose holds still
  // from 1.05 s.
  for (let at = 0; at <= seconds; at += 0.03) {
    puppet.pose(motion(at));
    for (const side of ["l", "r"]) expect(heightOf(`fore_2_${side}`)).toBeLessThan(heightOf(`fore_1_${side}`) - 0.05);
  }
});
