import { type Bone, Matrix4, Vector3 } from "three";
import { loftGeometry } from "../../kit/loft";
import type { Shapes } from "../../kit/shapes";
import type { Flesh, Look, Put } from "../beast";
import type { Cut } from "../flesh";
import type { Outline } from "./outlines";
import type { Palette, QuadShape } from "./shapes";
import { shankOf } from "./skeleton";

/** What the makers of trunks, legs, heads and extras work with. */
export interface QuadSculpt {
  /** Adds skin that bends, in the space of the standing animal. */
  flesh: Flesh;
  /** Adds a rigid piece in the space of the standing animal: hooves, claws, jaws. */
  solid: (bone: string, cuts: readonly Cut[], seg: number, look: Look) => void;
  /** The same for a finished geometry. */
  fix: Put;
  /** Adds a rigid piece of any shape; its place, too, is in the space of the standing animal. */
  pin: Put;
  g: Shapes;
  shape: QuadShape;
  outline: Outline;
  palette: Palette;
  /** Where a bone stands. */
  jointOf: (bone: string) => Vector3;
  /** Where a leg stands on the ground. */
  footOf: (leg: string) => Vector3;
}

export function quadSculpt(
  bones: readonly Bone[],
  put: Put,
  given: Pick<QuadSculpt, "flesh" | "g" | "shape" | "outline" | "palette">,
): QuadSculpt {
  const root = bones[0] as Bone;
  root.updateWorldMatrix(false, true);
  const boneOf = (name: string): Bone => bones.find((bone) => bone.name === name) as Bone;
  const fix: Put = (bone, geometry, look) =>
    put(bone, geometry.applyMatrix4(new Matrix4().copy(boneOf(bone).matrixWorld).invert()), look);
  return {
    ...given,
    solid: (bone, cuts, seg, look) => fix(bone, loftGeometry(cuts, { seg, round: true }), look),
    fix,
    pin(bone, geometry, look = {}) {
      const joint = new Vector3().setFromMatrixPosition(boneOf(bone).matrixWorld);
      const [x, y, z] = look.pos ?? [0, 0, 0];
      put(bone, geometry, { ...look, pos: [x - joint.x, y - joint.y, z - joint.z] });
    },
    jointOf: (name) => new Vector3().setFromMatrixPosition(boneOf(name).matrixWorld),
    footOf: (leg) =>
      new Vector3(0, -shankOf(given.shape, leg.startsWith("b")), 0).applyMatrix4(boneOf(`${leg}l`).matrixWorld),
  };
}
