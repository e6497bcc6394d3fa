import type { Bone, BufferGeometry, Material, Mesh, Object3D, Vector3 } from "three";
import type { Path } from "./motion/ground";
import type { KeyPose } from "./motion/pose";
import type { ClipAction, ClipPlayer } from "./rig/clip-player";
import type { ModelOpts, Proportions } from "./rules/types";

export type * from "./rules/types";

/** What the animator needs to know to pose a body. "animal" is a loaded, clip-driven animal. */
export type ModelKind = "humanoid" | "quad" | "raptor" | "spider" | "vortex" | "crab" | "serpent" | "animal";

/** Tags in the user data of held objects. Read by the animators, the game and its checks. */
export interface HeldTags {
  /** Distance of the fist from the object's origin, along its long axis, in metres. */
  pega?: number;
  /** Knuckles: the hand stays free. */
  soqueira?: boolean;
  /** The lit torch. */
  torch?: boolean;
  /** The flame, a child of the torch. */
  flame?: boolean;
  /** A shield, with its resting and its guard pose on the forearm. */
  shield?: boolean;
  base?: HeldPose;
  guard?: HeldPose;
  /** Left alone when a ghost's or a hidden player's materials are swapped. */
  noGhost?: boolean;
}

export interface HeldPose {
  p: Vector3;
  /** A quaternion, as the library's own type. */
  q: Object3D["quaternion"];
}

/** One wing: the group to turn, and its side (-1 at -x, +1 at +x). */
export interface Wing {
  g: Object3D;
  sd: number;
}

/**
 * Any actor of the world as something to look at. The owner adds `root` to the scene, places and turns it,
 * fills an `AnimState` and calls `animate`; it never asks how the body is built.
 */
export interface Model {
  root: Object3D;
  kind: ModelKind;
  /** What the model was built for: "human", "zombie", "wolf", ... */
  sub?: string;
  /** The skinned mesh (the whole body on clip-driven models). Tipped over by the death poses. */
  mesh: Object3D;
  bones: Record<string, Object3D | undefined>;
  /** Materials of this model alone, whose emissive colour the hit flash changes. Tinting replaces the entries. */
  mats: Material[];
  /** What the hands hold, the weapon first. Written by `setHeld`. */
  held: Object3D[];
  /** Attachment points. Only people have any. */
  parts: { handR?: Object3D; handL?: Object3D };
  /** Standing height in metres, scale included. An owner may raise it (a rider sits higher). */
  height: number;
  /** Walk blend, 0 standing to 1 walking. Written by the animator. */
  w: number;
  /** Rest heights that the animator reads, in model metres. */
  base: { hipsY?: number; bodyY?: number };
  big?: boolean;
  wings?: Wing[];
  spin?: Object3D[];
  /** The kind in the hands, or null with none or with knuckles. Written by `setHeld`. */
  weaponKind?: string | null;
  /** The player's own model, which is always animated in full. Set by the game. */
  hero?: boolean;
  /** Gait phase in radians. Written by the animator. */
  ph?: number;
  /** How far the gait lifts a mount's back now, in world metres. Written by the animator. */
  bob?: number;
  /** What was shown last, so that one pose flows into the next. Written by the animator. */
  _pose?: PoseMemory;
  /** Where it goes, and how fast. Written by the animator. */
  _path?: Path;
  /** The mesh still lies as a death left it. Written by the animator. */
  _fallen?: boolean;
  /** Seconds held back, and less than 0 before the first pose. Written by the animator. */
  _acc?: number;
  /** Whether the hit outline shows. */
  rimOn?: boolean;
  /** Whether it is drawn over whoever stands before it. */
  inFront?: boolean;
  /** Riding animals built in code: whether they are saddled, and the shape of their body with and without. */
  tacked?: boolean;
  shapeOf?: ((saddled: boolean) => BufferGeometry) | null;

  // People only.
  opts?: ModelOpts;
  P?: Proportions;
  rebuild?: () => void;
  cape?: Mesh;
  /** Rest positions of the cape's vertices. */
  capeBase?: Float32Array;

  // Filled only by models loaded from files.
  /** A person with a loaded, clip-driven body. */
  rig?: boolean;
  /** The loaded body inside a `rig` model. */
  inner?: RigBody;
  /** Armour meshes of a `rig` model. */
  armor?: Object3D[];
  /** The tiered cape of a `rig` model. */
  manto?: MantoState | null;
  /** The work a `rig` model shows ("mine", "dig", ...). */
  work?: string | null;
  /** True once for every stroke of the tool. The game sets it back to false. */
  workHit?: boolean;
  /** Where the tool struck, in the world. */
  workHitPos?: Vector3;
  /** A loaded, clip-driven animal. */
  animal?: boolean;
  /** The clip an animal plays now. */
  cur?: ClipAction | null;
  /** Height of the saddle above the root, or null without one. */
  seat?: number | null;
  /** The saddle in the world. */
  seatPos?: Vector3;
  /** Saddle and harness meshes: visible while they are worn, even where the body's own shape shows them. */
  tack?: Object3D[];
  /** An animal was hit and has not shown it yet. */
  hitReq?: boolean;
}

/** A person: keeps its look and can be built anew from it, on the same bones. */
export interface HumanoidModel extends Model {
  kind: "humanoid";
  sub: string;
  opts: ModelOpts;
  P: Proportions;
  /** Shows what `opts` says now. */
  rebuild: () => void;
}

export interface RigBody {
  root: Object3D;
  bones: Record<string, Bone | undefined>;
  mixer: ClipPlayer;
  actions: Record<string, ClipAction | undefined>;
  /** The clip that plays now. */
  cur?: ClipAction | null;
  sex?: "male" | "female";
  play: (clip: string, options?: { fade?: number; once?: boolean; speed?: number }) => ClipAction | null;
}

/** The state of a tiered cape. */
export interface MantoState {
  tier: number;
  mesh: Mesh;
  /** Fitted over the bulkiest armour worn. */
  vari: string;
  fechos: Object3D[];
  lift: number;
  dobra: number;
}

/**
 * What an actor is doing. The owner writes it, the models only read it. Seconds unless said otherwise.
 * A missing field means "not now".
 */
export interface AnimState {
  /** The actor's own clock: breathing, sways, tails. Starts at random, so that a herd is out of step. */
  t?: number;
  moving: boolean;
  /** Pace of the gait, 1 = walking. */
  speedK?: number;
  /** -1 = no attack, else its progress from 0 to 1. */
  attack: number;
  /** Length of the attack. */
  attackDur?: number;
  /** Left until an announced blow falls. Until then the weapon is held up. */
  windUp?: number;
  /** Attack clip of a special move. */
  forceClip?: string | null;
  /** Left of a spell. */
  cast?: number;
  gather?: boolean;
  /** "chop", "mine", "dig", "fish", "herb", ... */
  work?: string | null;
  workDur?: number;
  /** Since the work began. */
  workT?: number;
  /** How high above the feet the pick shall come down, in metres; null leaves it to the clip. */
  workAt?: number | null;
  /** Where the float lies; y is the water. */
  fishAt?: { x: number; y: number; z: number } | null;
  /** Left of a craft animation, and which work it shows. */
  craftT?: number;
  craftKind?: string | null;
  /** Since death; 0 = alive. */
  dead: number;
  mounted?: boolean;
  /** Copied from the mount: it gallops, and its clip speed. */
  gallop?: boolean;
  rideSpeed?: number;
  /** An animal shows its saddle. */
  tack?: boolean;
  dodge?: boolean;
  /** Damage came in within the last .1 s. */
  hurt?: boolean;
  /** Left of a block, a drink, a look into a corpse. */
  block?: number;
  drink?: number;
  loot?: number;
  /** Grazing: false never, true always, absent as the animal likes. */
  eat?: boolean;
  /** The body in the equipment panel. */
  vitrine?: boolean;
}

/** The blend between two poses of a person. */
export interface PoseMemory {
  /** All channels as shown last, and as they were when the pose changed. */
  shown: KeyPose;
  from: KeyPose;
  /** What the body does ("swing", "ride", ...); a change starts a blend. */
  doing: string;
  /** 0 at the change, 1 when the blend is over. */
  t: number;
  /** Seconds since the change. */
  since: number;
  /** Blows struck so far. */
  blows: number;
}
