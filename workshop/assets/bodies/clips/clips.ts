/*
 * Holds the table of people's clips by file and name, and turns a clip into frames at evenly
 * spaced moments. A clip pairs a length with a motion, which gives the pose at a time in seconds.
 * The table only stores these functions; framesOf calls them and passes each pose to frameOf,
 * along with the clip itself for its Fit settings. clipDocument then walks one file's entries and
 * writes the times and frames as animation tracks.
 */
import type { CLIP_FILES } from "../../../../client/src/models/rig/names";
import { death } from "./falling";
import * as fighting from "./fighting";
import { type Fit, type Frame, frameOf } from "./figure";
import { GAITS, shambling, walking } from "./gaits";
import { type Motion, record } from "./motion";
import * as reacting from "./reacting";
import * as standing from "./standing";
import * as working from "./working";

/** Every clip of people: how long it lasts, and what moves in it. */

export interface Clip extends Fit {
  seconds: number;
  motion: Motion;
  /** It begins again where it ends. */
  loop?: true;
}

export type ClipFile = (typeof CLIP_FILES)[number];

const once = (seconds: number, motion: Motion): Clip => ({ seconds, motion });
const loop = (seconds: number, motion: Motion): Clip => ({ seconds, motion, loop: true });
/**
 * Copies the clip, so seconds, motion and loop stay as given. The flag reaches frameOf because
 * framesOf hands it the whole clip.
 */
const undead = (clip: Clip): Clip => ({ ...clip, rounded: true });

const gaits = Object.fromEntries(
  Object.entries(GAITS).map(([name, gait]) => [name, loop(gait.seconds, walking(gait))]),
);

const { swordBlows } = fighting;

/** Seconds of two steps of the dead, and of one of their slow sways. */
const SHAMBLE = (2 * Math.PI) / (9.5 * 0.6);
/**
 * Recorded over two loop lengths, but the walk clip reads it at t % SHAMBLE, so only the first
 * half shows.
 */
const zombieWalk = record({
  look: { kind: "zombie" },
  seconds: 2 * SHAMBLE,
  state: () => ({ moving: true, speedK: 1 }),
});
/** Its left foot lands at this part of the loop. */
const shambles = shambling(SHAMBLE, 0.8);

/**
 * The type demands an entry for each ClipFile, while clip names inside are unchecked strings.
 * Order matters in the spreads: a gait replaces an earlier clip of the same name, and in the
 * zombie walk the channels of shambles win over the recorded ones.
 */
export const CLIPS: Readonly<Record<ClipFile, Readonly<Record<string, Clip>>>> = {
  anims: {
    Idle_Loop: loop(standing.IDLE_SECONDS, standing.idle),
    Sword_Idle: loop(standing.IDLE_SECONDS, standing.swordIdle),
    ...gaits,
    Sitting_Idle_Loop: loop(4, standing.sitting),
    Punch_Jab: once(0.74, fighting.jab),
    Punch_Cross: once(0.82, fighting.cross),
    Sword_Regular_A: once(0.9, swordBlows.Sword_Regular_A),
    Sword_Regular_B: once(0.9, swordBlows.Sword_Regular_B),
    Sword_Regular_C: once(0.95, swordBlows.Sword_Regular_C),
    Sword_Attack: once(1.05, swordBlows.Sword_Attack),
    Sword_Block: once(0.85, fighting.block),
    OverhandThrow: once(0.98, fighting.throwing),
    Spell_Simple_Shoot: once(1, fighting.spell),
    Spell_Simple_Idle_Loop: loop(2, fighting.spellIdle),
    TreeChopping_Loop: loop(0.9, working.chopping),
    Interact: loop(1.2, reacting.interact),
    Consume: once(1.4, reacting.drink),
    PickUp_Table: once(1.3, reacting.pickUp),
    Roll: once(0.7, reacting.roll),
    Hit_Chest: once(0.6, reacting.hitChest),
    Hit_Head: once(0.6, reacting.hitHead),
    Death01: once(1.5, death),
    Zombie_Idle_Loop: undead(loop(4, standing.zombieIdle)),
    Zombie_Walk_Fwd_Loop: undead(loop(SHAMBLE, (t) => ({ ...zombieWalk(t % SHAMBLE), ...shambles(t) }))),
    Zombie_Scratch: undead(once(1, fighting.scratch)),
  },
  anims_ride: {
    Ride_Idle: loop(4, standing.riding.idle),
    Ride_Walk: loop(1, standing.riding.walk),
    Ride_Gallop: loop(0.5, standing.riding.gallop),
  },
  anims_escudo: {
    Idle_Shield_Loop: loop(3.2, standing.shieldIdle),
    Shield_OneShot: once(0.8, fighting.shieldBlock),
  },
  anims_velmorath: { Spell_Area: once(1.5, fighting.areaSpell) },
  anims_trabalho: {
    Mining_Loop: loop(working.MINING.seconds, working.mining),
    Dig_Loop: loop(working.DIGGING.seconds, working.digging),
    Fishing_Cast: once(1.5, working.casting),
    Fishing_Idle_Loop: loop(3, working.fishing),
    Gather_Herb_Loop: loop(1.2, working.gathering),
    Skinning_Loop: loop(1.6, working.skinning),
    Smith_Hammer_Loop: loop(working.HAMMERING.seconds, working.hammering),
    Cook_Stir_Loop: loop(1.2, working.stirring),
  },
};

/** Frames a second. */
export const RATE = 30;

/**
 * Both lists have the same length, and frames[i] is the pose at times[i].
 */
export interface Drawn {
  times: number[];
  frames: Frame[];
}

/** All moments of a clip; a loop ends on its first one. */
export function framesOf(name: string, clip: Clip): Drawn {
  // Steps, not frames: 0.74 s gives round(22.2) = 22 steps and 23 frames. The steps stretch
  // slightly so that the last time is exactly the clip's length.
  const count = Math.max(2, Math.round(clip.seconds * RATE));
  const times = Array.from({ length: count + 1 }, (_, i) => (i / count) * clip.seconds);
  const frames = times.map((t) => frameOf(name, clip.motion(t), clip));
  // The same object, not a copy, so changing one end changes the other. Its time stays at
  // clip.seconds, which keeps the loop's full length.
  if (clip.loop) frames[count] = frames[0]!;
  return { times, frames };
}
