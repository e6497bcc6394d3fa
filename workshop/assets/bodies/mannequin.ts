import {
  type Bone,
  Group,
  Matrix4,
  type MeshStandardMaterial,
  type Object3D,
  Quaternion,
  Skeleton,
  SkinnedMesh,
  Vector3,
} from "three";
import { makeHumanoid } from "../../../client/src/models/models";
import { HUMANOID_BONES } from "../../../client/src/models/people/skeleton";
import type { ClipSet } from "../../../client/src/models/rig/clip-ops";
import { prepareClips, type RigLib } from "../../../client/src/models/rig/library";
import { RIG_BONE_MAP } from "../../../client/src/models/rig/names";
import type { ModelOpts } from "../../../client/src/models/types";
import { humanSkeleton } from "./skeletons";

/** The game's own figure is a little taller than loaded people. */
const SCALE = 0.95;

const HERO: ModelOpts = { hero: true, hairStyle: "short", pants: 0x3a3026 };
const TOWNSMAN: ModelOpts = { cloth: 0x6a4a2a };

/**
 * The body made in code on the skeleton of loaded people: clips are judged on it, and the running half is tried with
 * it, before there is a body from a file. `rounded` ones rest as townspeople and monsters do.
 */
export function mannequin(opts: ModelOpts = HERO, rounded = false): Object3D {
  const clay = makeHumanoid({ ...opts, procedural: true });
  clay.root.updateMatrixWorld(true);
  const { root, bones } = humanSkeleton(undefined, rounded);
  const joints: Bone[] = [];
  const inverses: Matrix4[] = [];
  const places = new Map<string, Vector3>();
  for (const name of HUMANOID_BONES) {
    const bone = bones[RIG_BONE_MAP[name] ?? "root"]!;
    const from = clay.bones[name]!.getWorldPosition(new Vector3());
    const at = bone.getWorldPosition(new Vector3());
    const turn = bone.getWorldQuaternion(new Quaternion());
    const side = /^(sh|el|ha)([LR])$/.exec(name);
    if (side) {
      // Its arms hang, those of the skeleton are spread.
      const down = new Quaternion().setFromAxisAngle(
        new Vector3(0, 0, 1),
        side[2] === "L" ? -Math.PI / 2 : Math.PI / 2,
      );
      const shoulder = places.get(`sh${side[2]}`) ?? at.clone();
      places.set(name, at.clone());
      at.sub(shoulder).applyQuaternion(down).add(shoulder);
      turn.premultiply(down);
    }
    const shift = new Matrix4().makeTranslation(at).scale(new Vector3(SCALE, SCALE, SCALE));
    shift.multiply(new Matrix4().makeTranslation(from.negate()));
    joints.push(bone);
    inverses.push(
      new Matrix4()
        .compose(at, turn, new Vector3(1, 1, 1))
        .invert()
        .multiply(shift),
    );
  }
  const source = clay.mesh as SkinnedMesh;
  const material = (source.material as MeshStandardMaterial).clone();
  material.name = "mannequin";
  const mesh = new SkinnedMesh(source.geometry, material);
  mesh.name = rounded ? "Body_Retopology" : "MpfbBody";
  root.add(mesh);
  mesh.bind(new Skeleton(joints, inverses), new Matrix4());
  return root;
}

/** A library of this body and some clips. */
export function mannequinLibrary(clips: ClipSet): RigLib {
  const record = () => Object.create(null);
  const lib: RigLib = {
    ...{ parts: record(), clips: Object.assign(record(), clips), clipsRot: record(), clipsRotBase: record() },
    animals: record(),
  };
  lib.parts["base_male_mpfb"] = mannequin();
  lib.parts["base_male"] = mannequin(TOWNSMAN, true);
  // He wears his clothes already.
  for (const outfit of ["peasant", "ranger"]) lib.parts[`outfit_male_${outfit}`] = new Group();
  prepareClips(lib);
  return lib;
}
