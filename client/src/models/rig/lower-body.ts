import { type AnimationClip, Quaternion, Vector3 } from "three";
import { asked, mixPlace, mixTurn, PART, read, TIME, type Track, tracksOf, value } from "./clip-tracks";
import { type Gait, GEARS, isGait, shiftGear, WALK, type Way } from "./gears";
import type { RigHuman, RigMemory } from "./types";

/** Limbs that go on with a clip of their own: legs of riders and walkers whose arms are busy, and arms that carry a shield. */

/** The tracks of some limbs, and the key that each was read at last. */
interface Limbs {
  tracks: readonly Track[];
  keys: Uint16Array;
}

/** Finds some limbs' tracks in a clip, once. */
function limbs(bones: RegExp): (clip: AnimationClip) => Limbs {
  const known = new WeakMap<AnimationClip, Limbs>();
  return (clip) => {
    let found = known.get(clip);
    if (!found) {
      const tracks = tracksOf(clip).filter(({ bone }) => bones.test(bone));
      found = { tracks, keys: new Uint16Array(tracks.length) };
      known.set(clip, found);
    }
    return found;
  };
}

const legsOf = limbs(/^(pelvis|(thigh|calf|foot|ball)_[lr])$/);
const shieldArmOf = limbs(/^(clavicle|upperarm|lowerarm|hand)_l$/);

const _turn = new Quaternion();
const _place = new Vector3();

/** Brings limbs nearer to the asked moment of a clip, by the asked part. */
function pose({ bones }: RigHuman, { tracks, keys }: Limbs): void {
  for (let i = 0; i < tracks.length; i++) {
    const { bone: name, turns } = tracks[i]!;
    const bone = bones[name];
    if (!bone) continue;
    keys[i] = read(tracks[i]!, keys[i]!);
    if (turns) mixTurn(bone.quaternion, _turn.fromArray(value));
    else mixPlace(bone.position, _place.fromArray(value));
  }
}

/** Brings hips and legs nearer to the asked moment of a clip, by the asked part. */
export const poseLegs = (body: RigHuman, clip: AnimationClip): void => pose(body, legsOf(clip));

/** So much of a shield bearer's arm stays up while he walks or runs: it would swing the shield through his cape. */
const STEADY = 0.6;

export function steadyShield(body: RigHuman, memory: RigMemory, shield: boolean, dt: number): void {
  const steady = shield && isGait(body.cur?.getClip().name ?? "") ? STEADY : 0;
  memory.steady += (steady - memory.steady) * Math.min(1, 8 * dt);
  const guard = memory.steady > 0.01 && body.actions["Idle_Shield_Loop"]?.getClip();
  if (!guard) return;
  asked[TIME] = 0;
  asked[PART] = memory.steady;
  pose(body, shieldArmOf(guard));
}

/** How fast walking legs take over from a blow's. */
const TAKES = 14;

/**
 * Whoever strikes or casts on his way keeps walking, and who takes his place before a rock steps there: `gait` is what he
 * would play otherwise, and null when he stands. The clip's own legs would glide over the ground.
 */
export function walkOn(body: RigHuman, memory: RigMemory, gait: Gait | null, way: Way, dt: number): void {
  const { cur } = body;
  if (!cur) return;
  const { name, duration } = cur.getClip();
  if (isGait(name)) {
    memory.step = cur.time / duration;
    // Until then the blow before it still fades.
    if (cur.seen >= 1) memory.strides = 0;
  } else {
    memory.strides += ((gait ? 1 : 0) - memory.strides) * Math.min(1, TAKES * dt);
    if (gait) shiftGear(memory.clip, gait, way, dt);
    const { ground } = memory.clip.gear < 0 ? WALK : memory.clip;
    const passed = (dt * way.pace) / ground;
    memory.step = (1 + memory.step + (way.back ? -passed : passed)) % 1;
  }
  if (memory.strides < 0.01) return;
  const { gear } = memory.clip.gear < 0 ? WALK : memory.clip;
  const low = Math.floor(gear);
  asked[PART] = memory.strides;
  step(body, memory, low);
  asked[PART] = (gear - low) * memory.strides;
  if (gear > low) step(body, memory, low + 1);
}

function step(body: RigHuman, memory: RigMemory, gear: number): void {
  const clip = body.actions[GEARS[gear]!]?.getClip();
  if (!clip) return;
  asked[TIME] = memory.step * clip.duration;
  poseLegs(body, clip);
}
