import type { Sound } from "../../client/src/audio/sound";
import type { MusicContext, SoundName } from "../../client/src/audio/types";
import { footfall } from "../../client/src/combat/creature/voice";
import type { Creature } from "../../client/src/combat/types";
import { MONSTERS } from "../../client/src/data/index";
import { type Blow, leaning, MATERIALS, memories, recognise } from "./ear";
import { addWhistles, type Sinking, sinking } from "./pumping";
import type { Mood } from "./recordings";
import { playScene, RATE } from "./scene";

/** A fight with closed eyes: what does one know of it from its sound alone? */

const BLOWS = 60;
const VOICES: readonly SoundName[] = ["growl", "screech", "groan", "hiss"];
/** The silent ones: metres tall, and seconds from step to step. */
const WALKERS = [
  { type: "esqueleto", height: 2, every: 0.23 },
  { type: "golem_basalto", height: 3.3, every: 0.45 },
  { type: "caranguejo", height: 0.9, every: 0.24 },
] as const;
const COMERS = 24;
/** Steps that one hears before one turns round. */
const STEPS = 4;
/** Seconds from one blow to the next, and from one comer to the next. */
const PACE = 0.95;
const COMER_PACE = 2.6;
/** The music needs so long to stand. */
const INTRO = 5;

/** How many comers were heard where they were, on the wrong side, or on neither. */
export interface Sides {
  right: number;
  wrong: number;
  unsure: number;
}

export interface BlindFight {
  /** For each blow what it was, and what it was taken for. */
  blows: { was: Blow; taken: Blow }[];
  /** Cries and steps from the left or right, at 6 to 10 m. */
  cries: Sides;
  steps: Sides;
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

  const cries = await comers(light, context, 0.4, (sound, k, at) => {
    sound.play(VOICES[k % VOICES.length]!, { at, vol: 0.8 });
    return null;
  });
  const steps = await comers(light, context, 0.1, (sound, k, at) => {
    const { type, height, every } = WALKERS[k % WALKERS.length]!;
    footfall({ game: { sound }, type, def: MONSTERS[type], model: { height }, pos: at } as unknown as Creature);
    return every;
  });
  return { blows, cries, steps, sinks: sinking(fight[0], RATE, INTRO) };
}

/**
 * Lets one after the other sound from either side, each time for about so many seconds. `utter` answers the seconds
 * until the same one sounds again.
 */
async function comers(
  light: boolean,
  context: MusicContext,
  seconds: number,
  utter: (sound: Sound, k: number, at: { x: number; z: number }) => number | null,
): Promise<Sides> {
  const all = Array.from({ length: COMERS }, () => {
    const side = Math.random() < 0.5 ? -1 : 1;
    return { side, at: { x: side * (6 + 4 * Math.random()), z: 4 * Math.random() - 2 }, heard: [] as number[] };
  });
  let next = INTRO;
  const scene = await playScene({
    seconds: INTRO + COMERS * COMER_PACE + 1,
    light,
    context,
    play(sound, t) {
      const k = Math.floor((t - INTRO) / COMER_PACE);
      const comer = all[k];
      if (!comer || t < next) return;
      const pause = utter(sound, k, comer.at);
      const done = comer.heard.push(t) === STEPS || pause === null;
      next = done ? INTRO + (k + 1) * COMER_PACE : t + pause;
    },
  });
  const sides: Sides = { right: 0, wrong: 0, unsure: 0 };
  for (const { side, heard } of all) {
    const sum = heard.reduce((sum, t) => sum + leaning(scene, RATE, t, seconds), 0) / Math.sqrt(heard.length);
    const taken = Math.abs(sum) > 2 ? Math.sign(sum) : 0;
    sides[taken === side ? "right" : taken ? "wrong" : "unsure"]++;
  }
  return sides;
}
