import type { Matrix4, Skeleton, SkinnedMesh } from "three";
import { smoothstep } from "../../base/numbers";
import { FALL } from "./pole-moves";
import type { RigHuman } from "./types";

/**
 * A long skirt is made as a bell, and would stay one when its wearer lies dead. So all that hangs on her thighs is pressed
 * toward the ground then. The thighs themselves are hidden under it, and the bones stay where they are.
 */

/** So much of its depth is left, and it sinks toward a plane so many metres behind the bones: the ground. */
const FLAT = 0.25;
const BEHIND = 0.14;
/** Seconds of the fall in which it sinks: while the legs stretch. */
const SINKS = [0.66, 1] as const;

/** A thigh's matrix at rest in a skeleton, as it is now and as it was made. */
interface Hold {
  now: Matrix4;
  made: Matrix4;
}

export interface Skirt {
  holds: readonly Hold[];
  /** How flat it lies, 0 to 1. */
  laid: number;
}

/** For a dressed body, whose meshes are joined already. Skeletons may share their matrices with other bodies: not these. */
export function skirtOf(meshes: readonly SkinnedMesh[]): Skirt {
  const holds: Hold[] = [];
  const hold = (skeleton: Skeleton): void => {
    skeleton.boneInverses = skeleton.boneInverses.map((made, i) => {
      if (!skeleton.bones[i]!.name.startsWith("thigh_")) return made;
      const now = made.clone();
      holds.push({ now, made });
      return now;
    });
  };
  for (const skeleton of new Set(meshes.map((mesh) => mesh.skeleton))) hold(skeleton);
  return { holds, laid: 0 };
}

/** Lays it down with her, and lets it hang again when she rises. */
export function laySkirt({ cur }: RigHuman, skirt: Skirt): void {
  const falls = cur?.getClip().name === FALL;
  if (!falls && skirt.laid === 0) return;
  const laid = falls ? smoothstep(SINKS[0], SINKS[1], cur.time) : 0;
  if (laid === skirt.laid) return;
  skirt.laid = laid;
  const deep = 1 - laid * (1 - FLAT);
  for (const { now, made } of skirt.holds) {
    const [to, from] = [now.elements, made.elements];
    for (let i = 2; i < 16; i += 4) to[i] = from[i]! * deep;
    to[14]! -= BEHIND * (1 - deep);
  }
}
