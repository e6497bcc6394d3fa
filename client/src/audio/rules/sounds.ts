/*
 * Binds the name of each sound to the recipe that makes its samples and to the figures that govern
 * its playing. One literal object holds the entries, and the types of permitted names are drawn
 * from its keys, so adding or removing an entry changes what callers may ask for at compile time.
 * `Sound.play` first turns an alias into an effect name, then looks up the definition and applies
 * the defaults for absent fields itself, since nothing is filled in here. The same effect name
 * then keys the rendered buffers, the last start, the last variant and the playing voices.
 */
import { table } from "../../base/table";
import type { Recipe } from "./kit/gestures";
import * as ambience from "./recipes/ambience";
import * as bodies from "./recipes/bodies";
import * as fight from "./recipes/fight";
import * as ui from "./recipes/interface";
import * as magic from "./recipes/magic";
import * as step from "./recipes/steps";
import * as work from "./recipes/work";

/** One sound of the game: how it is played, and how it is made. */
export interface SoundDef {
  /** Rendered before all sounds without the flag: the first seconds of play need it. */
  readonly first?: true;
  /** Number of variants, each with a seed of its own. */
  readonly vars: number;
  /** Loudness; .5 when absent. */
  readonly vol?: number;
  /** Each play is up to this share higher or lower; .05 when absent. */
  readonly pitch?: number;
  /** How many may sound at once; 3 when absent. */
  readonly max?: number;
  /** Least seconds between two starts; .04 when absent. */
  readonly gap?: number;
  /** Who gives way when too many sound: the lowest first; 1 when absent. */
  readonly pri?: number;
  /** Samples a second; 16,000 when absent. */
  readonly sr?: number;
  /** The effects bus when absent. */
  readonly bus?: "ui" | "amb";
  /** Belongs to the ambience, and is never played by name. */
  readonly loop?: true;
  /**
   * Only a reference is kept, so building the table renders nothing; rendering is asked for by
   * name, in the worker or at first use in `Sound.buf`. The key of an entry and the name of its
   * recipe need not agree: `loop_water` takes `ambience.shore`, and `spin` takes its recipe from
   * the fight module. Renaming a key therefore changes what callers must ask for and leaves the
   * recipe alone.
   */
  readonly gen: Recipe;
}

/** In the order in which they are rendered, but for the `first` ones. */
const ENTRIES = {
  // Fight
  swing: { first: true, vars: 3, vol: 0.5, pitch: 0.08, max: 3, gap: 0.04, gen: fight.swing },
  swing_heavy: { first: true, vars: 3, vol: 0.6, pitch: 0.07, max: 2, gap: 0.05, gen: fight.swingHeavy },
  hit_flesh: { first: true, vars: 3, vol: 0.85, pitch: 0.1, max: 3, gap: 0.03, pri: 2, gen: fight.hitFlesh },
  hit_armor: { first: true, vars: 3, vol: 1, pitch: 0.1, max: 3, gap: 0.03, pri: 2, sr: 22050, gen: fight.hitArmor },
  hit_bone: { first: true, vars: 3, vol: 1, pitch: 0.1, max: 3, gap: 0.03, pri: 2, gen: fight.hitBone },
  hit_stone: { first: true, vars: 3, vol: 0.8, pitch: 0.1, max: 3, gap: 0.03, pri: 2, gen: fight.hitStone },
  hit_magic: { vars: 3, vol: 1, pitch: 0.12, max: 3, gap: 0.03, pri: 2, gen: fight.hitMagic },
  crit: { first: true, vars: 2, vol: 0.55, pitch: 0.06, max: 2, gap: 0.05, pri: 2, gen: fight.crit },
  block: { first: true, vars: 3, vol: 0.8, pitch: 0.08, max: 2, gap: 0.04, pri: 2, gen: fight.block },
  parry: { first: true, vars: 3, vol: 0.65, pitch: 0.06, max: 2, gap: 0.04, pri: 2, sr: 22050, gen: fight.parry },
  hurt: { first: true, vars: 3, vol: 0.85, pitch: 0.06, max: 1, gap: 0.12, pri: 3, gen: fight.hurt },

  // Bodies and voices
  death: { vars: 1, vol: 0.85, max: 1, pri: 3, gen: bodies.death },
  fall: { vars: 3, vol: 0.7, pitch: 0.1, max: 2, gap: 0.08, gen: bodies.fall },
  growl: { vars: 2, vol: 0.55, pitch: 0.08, max: 2, gap: 0.3, gen: bodies.growl },
  snarl: { vars: 3, vol: 0.5, pitch: 0.08, max: 2, gap: 0.25, gen: bodies.snarl },
  groan: { vars: 2, vol: 0.5, pitch: 0.08, max: 2, gap: 0.4, gen: bodies.groan },
  screech: { vars: 3, vol: 0.45, pitch: 0.08, max: 2, gap: 0.3, gen: bodies.screech },
  hiss: { vars: 2, vol: 0.4, pitch: 0.1, max: 2, gap: 0.3, gen: bodies.hiss },
  roar: { vars: 1, vol: 0.9, pitch: 0.05, max: 1, gap: 0.5, pri: 3, gen: bodies.roar },

  // Ranged, magic and moves
  bow: { vars: 3, vol: 0.6, pitch: 0.06, max: 2, gap: 0.05, gen: magic.bow },
  cast: { vars: 2, vol: 0.45, pitch: 0.1, max: 2, gap: 0.1, gen: magic.cast },
  fizzle: { vars: 2, vol: 0.5, pitch: 0.08, max: 1, gap: 0.2, gen: magic.fizzle },
  boom: { vars: 2, vol: 0.95, pitch: 0.08, max: 3, gap: 0.06, pri: 2, gen: magic.boom },
  thunder: { vars: 1, vol: 0.95, pitch: 0.06, max: 2, gap: 0.08, pri: 2, gen: magic.thunder },
  zap: { vars: 3, vol: 0.65, pitch: 0.1, max: 3, gap: 0.05, pri: 2, gen: magic.zap },
  flame: { vars: 2, vol: 0.75, pitch: 0.08, max: 2, gap: 0.08, pri: 2, gen: magic.flame },
  heal: { vars: 1, vol: 0.45, pitch: 0.05, max: 2, gap: 0.15, gen: magic.heal },
  curse: { vars: 1, vol: 0.55, pitch: 0.06, max: 2, gap: 0.15, gen: magic.curse },
  res: { vars: 1, vol: 0.55, max: 1, pri: 3, gen: magic.res },
  dash: { vars: 3, vol: 0.55, pitch: 0.08, max: 2, gap: 0.08, gen: magic.dash },
  spin: { vars: 2, vol: 0.6, pitch: 0.06, max: 1, gap: 0.1, gen: fight.spin },

  // Work and water
  chop: { vars: 3, vol: 0.75, pitch: 0.07, max: 2, gap: 0.1, gen: work.chop },
  mine: { vars: 3, vol: 1, pitch: 0.06, max: 2, gap: 0.1, sr: 22050, gen: work.mine },
  dig: { vars: 3, vol: 0.6, pitch: 0.08, max: 2, gap: 0.1, gen: work.dig },
  skin: { vars: 2, vol: 0.55, pitch: 0.08, max: 1, gap: 0.2, gen: work.skin },
  cast_line: { vars: 2, vol: 0.5, pitch: 0.06, max: 1, gap: 0.3, gen: work.castLine },
  plop: { vars: 3, vol: 0.5, pitch: 0.1, max: 2, gap: 0.1, gen: work.plop },
  splash: { vars: 2, vol: 0.7, pitch: 0.08, max: 2, gap: 0.15, gen: work.splash },

  // Interface
  pick: { first: true, vars: 3, vol: 0.4, pitch: 0.08, max: 2, gap: 0.06, bus: "ui", gen: ui.pick },
  bag: { first: true, vars: 2, vol: 0.55, pitch: 0.06, max: 1, gap: 0.1, bus: "ui", gen: ui.bag },
  page: { vars: 2, vol: 0.35, pitch: 0.08, max: 1, gap: 0.1, sr: 22050, bus: "ui", gen: ui.page },
  coin: { first: true, vars: 3, vol: 0.45, pitch: 0.05, max: 2, gap: 0.08, sr: 22050, bus: "ui", gen: ui.coin },
  click: { first: true, vars: 3, vol: 0.3, pitch: 0.05, max: 2, gap: 0.03, sr: 22050, bus: "ui", gen: ui.click },
  craft: { vars: 3, vol: 0.5, pitch: 0.06, max: 1, gap: 0.1, bus: "ui", gen: ui.craft },
  equip: { vars: 3, vol: 0.45, pitch: 0.06, max: 1, gap: 0.1, sr: 22050, bus: "ui", gen: ui.equip },
  fail: { vars: 2, vol: 0.45, pitch: 0.05, max: 1, gap: 0.15, bus: "ui", gen: ui.fail },
  skill: { vars: 1, vol: 0.45, pitch: 0.04, max: 1, gap: 0.3, pri: 3, bus: "ui", gen: ui.skill },
  notify: { vars: 1, vol: 0.35, pitch: 0.04, max: 1, gap: 0.3, sr: 22050, bus: "ui", gen: ui.notify },
  eat: { vars: 2, vol: 0.5, pitch: 0.08, max: 1, gap: 0.2, bus: "ui", gen: ui.eat },
  drink: { vars: 2, vol: 0.5, pitch: 0.06, max: 1, gap: 0.2, bus: "ui", gen: ui.drink },

  // Steps: "step_" and a kind of ground
  step_grass: { first: true, vars: 3, vol: 0.28, pitch: 0.1, max: 2, gap: 0.08, gen: step.grass },
  step_leaves: { first: true, vars: 3, vol: 0.3, pitch: 0.1, max: 2, gap: 0.08, gen: step.leaves },
  step_dirt: { first: true, vars: 3, vol: 0.3, pitch: 0.1, max: 2, gap: 0.08, gen: step.dirt },
  step_stone: { first: true, vars: 3, vol: 0.65, pitch: 0.08, max: 2, gap: 0.08, gen: step.stone },
  step_gravel: { first: true, vars: 3, vol: 0.3, pitch: 0.1, max: 2, gap: 0.08, gen: step.gravel },
  step_sand: { first: true, vars: 3, vol: 0.28, pitch: 0.1, max: 2, gap: 0.08, gen: step.sand },
  step_snow: { first: true, vars: 3, vol: 0.32, pitch: 0.1, max: 2, gap: 0.08, gen: step.snow },
  step_mud: { first: true, vars: 3, vol: 0.32, pitch: 0.1, max: 2, gap: 0.08, gen: step.mud },
  step_water: { first: true, vars: 3, vol: 0.35, pitch: 0.1, max: 2, gap: 0.08, gen: step.water },
  hoof: { first: true, vars: 3, vol: 0.35, pitch: 0.08, max: 2, gap: 0.06, gen: step.hoof },
  gear: { first: true, vars: 3, vol: 0.18, pitch: 0.08, max: 1, gap: 0.15, sr: 22050, gen: step.gear },

  // Ambience
  bird: { vars: 3, vol: 0.22, pitch: 0.12, max: 2, gap: 0.3, bus: "amb", gen: ambience.bird },
  owl: { vars: 1, vol: 0.3, pitch: 0.05, max: 1, gap: 2, bus: "amb", gen: ambience.owl },
  crow: { vars: 2, vol: 0.3, pitch: 0.06, max: 1, gap: 1, bus: "amb", gen: ambience.crow },
  frog: { vars: 2, vol: 0.28, pitch: 0.08, max: 1, gap: 0.6, bus: "amb", gen: ambience.frog },
  hawk: { vars: 1, vol: 0.25, pitch: 0.05, max: 1, gap: 3, bus: "amb", gen: ambience.hawk },
  drip: { vars: 2, vol: 0.3, pitch: 0.15, max: 2, gap: 0.2, bus: "amb", gen: ambience.drip },
  rumble: { vars: 1, vol: 0.35, pitch: 0.06, max: 1, gap: 3, bus: "amb", gen: ambience.rumble },
  anvil: { vars: 1, vol: 0.18, pitch: 0.04, max: 1, gap: 3, bus: "amb", gen: ambience.anvil },
  loop_wind: { vars: 1, sr: 11025, loop: true, gen: ambience.wind },
  loop_water: { vars: 1, sr: 11025, loop: true, gen: ambience.shore },
  loop_fire: { vars: 1, loop: true, gen: ambience.campfire },
  loop_insects: { vars: 1, loop: true, gen: ambience.insects },
} satisfies Record<string, SoundDef>;

/**
 * `Sound.play` resolves an alias once, before anything else is looked up, so the target must be a
 * real effect and not another alias; `satisfies` enforces that. From then on both names share one
 * gap, one limit and one last variant. With `cast` started at 10.00 s, a `fire` at 10.05 s is
 * refused, because 0.05 is below the 0.1 gap of `cast`. An alias spelled like an existing entry
 * would hide that entry from `play`, since the alias is tried first.
 */
const ALIASES = { fire: "cast", miss: "swing" } satisfies Record<string, EffectName>;

/**
 * The union of the literal keys survives because `ENTRIES` is checked with `satisfies`; annotating
 * it as a `Record<string, SoundDef>` would widen this type to `string`, and misspelt names would
 * compile. `ALIASES` can use the type above its declaration since types are not bound to statement
 * order. The loops belong to the union too, so the compiler accepts `play("loop_wind")`, and it is
 * the `loop` test in `play` that answers null.
 */
export type EffectName = keyof typeof ENTRIES;

/** What may be played. */
export type SoundName = EffectName | keyof typeof ALIASES;

/**
 * Seen through `SoundDef`, every entry offers the optional fields, which the narrower type of the
 * literal would not allow for entries that omit them. Readers must supply the defaults: `death`
 * gives no `pitch`, so `play` takes 0.05 and its rate varies from 0.95 to 1.05. The gap is tested
 * before the limit: a second `hurt` after 0.1 s is refused by its 0.12 gap, while one after 0.2 s
 * replaces the first if that still sounds, as `max` is 1. Keys starting with `hit_` are also built
 * from a material in `Sound.hit`, which falls back to `hit_flesh` when the key is absent.
 */
export const SOUNDS = table<EffectName, SoundDef>(ENTRIES);

/** Other names of the same sounds. */
export const SOUND_ALIASES = table<keyof typeof ALIASES, EffectName>(ALIASES);
