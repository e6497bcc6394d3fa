import type { Color, Line, Object3D, Quaternion, SkinnedMesh } from "three";
import type { MantoState, RigBody } from "../types";
import type { ClipMemory } from "./choose-clip";
import type { ClipAction } from "./clip-player";
import type { Skirt } from "./laid-skirt";

export type Side = "l" | "r";

export interface AttachOptions {
  tint?: Color | number | null;
  /** Only materials whose name, followed by the mesh's, matches take the tint. */
  tinted?: RegExp;
  only?: (name: string) => boolean;
}

/** A dressed body on the bones of its own. */
export interface RigHuman extends RigBody {
  sex: "male" | "female";
  /** It has proportions of its own. */
  own: boolean;
  bodyMesh: SkinnedMesh | null;
  /** The library's mesh of it, from which shells of armour are grown. */
  bodySrc: SkinnedMesh | null;
  /** Rotations at rest, by bone. */
  restEspinha: Record<string, Quaternion | undefined>;
  restDedos: Record<string, Quaternion | undefined>;
  /** A second gait, mixed with the present one. */
  beside?: ClipAction | null;
  /** The long one of a heroine, while she wears it. */
  skirt?: Skirt;
  /** Height of the right shoulder. */
  ombroY?: number;
  /** Binds the meshes of a loaded part to this body. */
  attach(part: string, options?: AttachOptions): SkinnedMesh[];
}

/** How far a hand shall be closed and how far it is, and how far its thumb is relaxed. */
export interface HandMemory {
  grasps: number;
  closed: number;
  thumb: number;
}

/** What the pose layers of a loaded person remember from frame to frame. */
export interface RigMemory {
  /** The plain cape of a hero who wears none of a tier. */
  capa: MantoState | null;
  clip: ClipMemory;
  work: WorkMemory;
  hands: Readonly<Record<Side, HandMemory>>;
  /** How much of the walk is left in the legs during a blow, and where in two steps they are, from 0 to 1. */
  strides: number;
  step: number;
  /** How much of the shield arm is held up on the way. */
  steady: number;
  pole: PoleMemory;
  /** Weights of a rider's carried weapon and of his turn into a blow; the clock of his legs. */
  rideRest: number;
  rideTwist: number;
  selaT: number;
}

/** How a long shaft is held now: see `pole-moves.ts`. */
export interface PoleMemory {
  /** Now, with how much of it the arms show; when the present way began; and that way, or null before there was any. */
  row: Float64Array;
  from: Float64Array;
  rows: readonly Float64Array[] | null;
  /** Seconds since it began, and in which it takes over. */
  passed: number;
  takes: number;
  /** Seconds left on guard. */
  guard: number;
  /** How much of the left hand is on it. */
  both: number;
}

export interface WorkMemory {
  kind: string | null;
  /** The action's own clock, last frame. */
  workT: number;
  /** Left of the intro. */
  intro: number;
  /** A tool that is not the player's own. */
  tool: Object3D | null;
  toolKind: string;
  /** The clip's time last frame; less than 0 while another plays. */
  clipT: number;
  line: Line | null;
  hitTool: Object3D | null;
  /** How high the action wants the pick to come down, last frame. */
  workAt: number | null;
  /** The same for `miningPose`, from −1, at the feet, over 0 to 1, before the belly; and how far it has got. */
  aims: number;
  aim: number;
}
