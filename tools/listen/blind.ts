import type { SoundName } from "../../client/src/audio/types";
import { type Blow, MATERIALS, memories, recognise, sideOf } from "./ear";
import { addWhistles, type Sinking, sinking } from "./pumping";
import type { Mood } from "./recordings";
import { playScene, RATE } from "./scene";

/** A fight with closed eyes: what does one know of it from its sound alone? */

const BLOWS = 60;
const VOICES: readonly SoundName[] = ["growl", "screech", "groan", "hiss"];
const CRIES = 24;
/** Seconds from one blow to the next, and from one cry to the next. */
const PACE = 0.95;
const CRY_PACE = 1.6;
/** The music needs so long to stand. */
const INTRO = 5;

export interface BlindFight {
  /** For each blow what it was, and what it was taken for. */
  blows: { was: Blow; taken: Blow }[];
  /** Cries from the left or right, at 6 to 10 m: how many were heard there, on the wrong side, or on neither. */
  sides: { right: number; wrong: number; unsure: number };
  /** Decibels by which drums and blows push music and wind down. */
  sinks: Sinking;
}

export async function blindFight(area: string, { night, light }: Mood): Promise<BlindFight> {
  const context = { area, night, combat: true, enabled: true };
  const struck: (Blow & { t: number })[] = [];
  let bus = 0;
  const fight = await playScene({
    seconds: INTRO + BLOWS * PACE + 1,
    light,
    context,
    play(sound, t) {
      if (t === 0) addWhistles(sound);
      bus = sound.master!.gain.value;
      const k = struck.length;
      if (k === BLOWS || t < INTRO + k * PACE) return;
      const blow = { material: MATERIALS[k % MATERIALS.length]!, critical: Math.random() < 0.5 };
      const voice = sound.hit(blow.material, { at: { x: 0, z: -2 }, crit: blow.critical });
      struck.push({ ...blow, t: voice!.t0 });
      sound.play("swing", { delay: PACE - 0.27 }); // the next one
    },
  });
  const known = memories(bus, RATE);
  const blows = struck.map(({ t, ...was }) => ({ was, taken: recognise(known, fight, RATE, t) }));

  const cried: { t: number; side: number }[] = [];
  const cries = await playScene({
    seconds: INTRO + CRIES * CRY_PACE + 1,
    light,
    context,
    play(sound, t) {
      const k = cried.length;
      if (k === CRIES || t < INTRO + k * CRY_PACE) return;
      const side = Math.random() < 0.5 ? -1 : 1;
      const at = { x: side * (6 + 4 * Math.random()), z: 4 * Math.random() - 2 };
      cried.push({ t: sound.play(VOICES[k % VOICES.length]!, { at, vol: 0.8 })!.t0, side });
    },
  });
  const sides = { right: 0, wrong: 0, unsure: 0 };
  for (const { t, side } of cried) {
    const taken = sideOf(cries, RATE, t);
    sides[taken === side ? "right" : taken ? "wrong" : "unsure"]++;
  }
  return { blows, sides, sinks: sinking(fight[0], RATE, INTRO) };
}
