import { table } from "../../base/table";
import type { AnimState } from "../types";
import { isBow, isCrossbow } from "../weapons/tables";
import { GEARS, gaitFor, keepPace, type Legs, shamble, shiftGear, type Way } from "./gears";
import { MONSTER_RIGS } from "./names";

/**
 * Which clip a body plays: plain decisions over what the actor does, what was decided before, and which clips there
 * are. `animate-rig.ts` carries them out.
 */

export const ARCO_CLIP = "Spell_Simple_Shoot";

const SIGNALS = ["dodge", "block", "hurt", "drink", "loot"] as const;
type Signal = (typeof SIGNALS)[number];

/** What a body remembers from frame to frame. */
export interface ClipMemory extends Legs {
  /** Last frame's signals. */
  on: Partial<Record<Signal, boolean>>;
  /** The running reaction, what is left of it, and its speed. */
  react: string | null;
  reactT: number;
  reactSpd: number;
  /** Which of the plain blows came last. */
  combo: number;
  atkClip: string | null;
  castClip: string | null;
  /** The cast is longer than its clip: the hands gather until it is time to throw. */
  gathers: boolean;
  lastAtk: number;
  lastCast: number;
}

export const newClipMemory = (): ClipMemory => ({
  ...{ on: {}, react: null, reactT: 0, reactSpd: 1, combo: 0, atkClip: null, castClip: null },
  ...{ gathers: false, lastAtk: -1, lastCast: 0, gear: -1, ground: 0 },
});

/** What there is to choose from, and for whom. */
export interface ClipContext extends Way {
  /** The body's kind: "human", "zombie", "velmorath", … */
  sub: string;
  weapon: string | null;
  shield: boolean;
  /** Whether the body knows a clip, and how long it is in seconds. */
  has(clip: string): boolean;
  length(clip: string): number;
  /** The speed at which the present clip plays, and how far it has come, in seconds. */
  speed: number;
  time: number;
  /** Work that was chosen for this frame. */
  work: ClipChoice | null;
  chance: () => number;
}

export interface ClipChoice {
  clip: string;
  /** It ends, and its last moment is held. */
  once: boolean;
  speed: number;
  /** Seconds in which it takes over; less than 0 leaves that to the kind of clip. */
  fade: number;
  /** Where in the clip it begins, in seconds. */
  from: number;
  /** Begins anew even when it plays already. */
  again: boolean;
  /** A second gait that is mixed in, and its share. */
  beside: string | null;
  share: number;
}

const _choice: ClipChoice = {
  ...{ clip: "Idle_Loop", once: false, speed: 1, fade: -1, from: 0, again: false, beside: null, share: 0 },
};

/** A clip that goes on and on. There is one choice at a time: it is good until the next. */
export function loops(clip: string, speed = 1, fade = -1): ClipChoice {
  _choice.clip = clip;
  _choice.once = false;
  _choice.speed = speed;
  _choice.fade = fade;
  _choice.from = 0;
  _choice.again = false;
  _choice.beside = null;
  _choice.share = 0;
  return _choice;
}

/** A clip that is played once. */
export function plays(clip: string, speed: number, again = false, fade = -1): ClipChoice {
  loops(clip, speed, fade).once = true;
  _choice.again = again;
  return _choice;
}

/** An announced blow: when in its clip the weapon is up, and how long it falls, in seconds. Held, it still trembles. */
const HEAVY = { clip: "Sword_Attack", up: 0.27, falls: 0.14, held: 0.05 };

/**
 * A spell: when in its clip the hands have gathered it, and how much of the cast is left when they begin to throw, so that
 * it leaves them when they are stretched. Creatures and other players show a short one that throws at once.
 */
const SPELL = { gathered: 0.32, throws: 0.26, short: 0.61, held: 0.05 };

const BLOWS = ["Sword_Regular_A", "Sword_Regular_B", "Sword_Regular_C"] as const;

/** A plain blow, a bow's shot, a monster's claws. */
function attackClip(state: AnimState, memory: ClipMemory, context: ClipContext, zombie: boolean): string {
  const { weapon, has, chance } = context;
  if (state.forceClip && has(state.forceClip)) return state.forceClip;
  if (!weapon || weapon === "none") {
    if (zombie) return "Zombie_Scratch";
    return chance() < 0.5 ? "Punch_Jab" : "Punch_Cross";
  }
  if (isBow(weapon) && has(ARCO_CLIP)) return ARCO_CLIP;
  if (isBow(weapon) || isCrossbow(weapon)) return "OverhandThrow";
  if (zombie) return "Zombie_Scratch";
  memory.combo = (memory.combo + 1) % BLOWS.length;
  return BLOWS[memory.combo]!;
}

/** A blow is never slower than it was made, and ends a little after the attack. */
function attackSpeed(clip: string, length: number, lasts = 0.6): number {
  if (!length) return 1;
  if (clip === ARCO_CLIP) return Math.min(2.6, Math.max(0.3, length / Math.max(0.3, lasts)));
  return Math.min(2.6, Math.max(1, length / Math.max(0.35, 1.15 * lasts)));
}

const UNARMED_REST = /bow|rod|pick|axe|hammer/;

function restClip({ vitrine }: AnimState, { weapon, shield, has }: ClipContext, zombie: boolean): string {
  if (zombie) return "Zombie_Idle_Loop";
  if (!vitrine && shield && has("Idle_Shield_Loop")) return "Idle_Shield_Loop";
  return weapon && weapon !== "none" && !UNARMED_REST.test(weapon) ? "Sword_Idle" : "Idle_Loop";
}

/** How fast each kind of monster walks. */
const HASTE = table(Object.entries(MONSTER_RIGS).map(([kind, def]) => [kind, def!.walk ?? 1] as const));

function walkClip(state: AnimState, memory: ClipMemory, context: ClipContext, zombie: boolean, dt: number): ClipChoice {
  const haste = HASTE[context.sub] ?? 1;
  const clip = gaitFor(state);
  const choice = loops(zombie ? "Zombie_Walk_Fwd_Loop" : clip);
  if (zombie) {
    shamble(choice, context, haste);
    return choice;
  }
  // Feet follow the ground, and not what the state promises.
  shiftGear(memory, clip, context, dt, haste);
  keepPace(choice, clip, memory, context, haste);
  const { gear } = memory;
  const own = GEARS.indexOf(clip);
  if (gear === own) return choice;
  choice.beside = GEARS[gear < own ? own - 1 : own + 1]!;
  choice.share = Math.abs(gear - own);
  return choice;
}

function rideClip({ moving, gallop, rideSpeed = 1 }: AnimState, { has }: ClipContext): ClipChoice {
  const rides = moving ? (gallop ? "Ride_Gallop" : "Ride_Walk") : "Ride_Idle";
  const choice = loops(has("Ride_Idle") ? rides : "Sitting_Idle_Loop");
  if (moving) choice.speed = rideSpeed;
  return choice;
}

/** The reaction that a signal calls for. */
function reaction(rose: readonly Signal[], state: AnimState, context: ClipContext): ClipChoice | null {
  const { dodge, attack, cast = 0, moving } = state;
  if (rose.includes("dodge")) return plays("Roll", 1.35);
  if (rose.includes("block") && !dodge) return plays(context.shield ? "Shield_OneShot" : "Sword_Block", 1.6);
  if (rose.includes("hurt") && !dodge && attack < 0 && cast <= 0)
    return plays(context.chance() < 0.5 ? "Hit_Chest" : "Hit_Head", 1.4);
  if (rose.includes("drink") && !moving) return plays("Consume", 1.5);
  if (rose.includes("loot") && !moving) return plays("PickUp_Table", 1.4);
  return null;
}

const _rose: Signal[] = [];

/** The signals that were not there in the last frame. The list is good until somebody else asks. */
function newSignals(state: AnimState, { on }: ClipMemory): readonly Signal[] {
  _rose.length = 0;
  for (const signal of SIGNALS) {
    const now = Number(state[signal] ?? 0) > 0;
    if (now && !on[signal]) _rose.push(signal);
    on[signal] = now;
  }
  return _rose;
}

/** Decides for one frame, and remembers what the next one needs to know. */
export function chooseClip(state: AnimState, memory: ClipMemory, context: ClipContext, dt: number): ClipChoice {
  const { attack, cast = 0, dead, mounted, moving } = state;
  const { sub, has, length } = context;
  const zombie = sub === "zombie" || !!MONSTER_RIGS[sub]?.zombie;
  const rose = newSignals(state, memory);
  const begins = attack >= 0 && memory.lastAtk < 0;
  const castBegins = cast > 0 && memory.lastCast <= 0;
  memory.lastAtk = attack;
  memory.lastCast = cast;
  if (!moving) memory.gear = -1;
  const again = begins || rose.length > 0;
  if (dead > 0) {
    memory.react = null;
    return plays("Death01", 1, again);
  }
  const react = rose.length ? reaction(rose, state, context) : null;
  if (react) {
    memory.react = react.clip;
    memory.reactSpd = react.speed;
    memory.reactT = (length(react.clip) || 0.6) / react.speed;
    react.again = again;
    return react;
  }
  if (memory.react && memory.reactT > 0 && !begins && (!moving || memory.react === "Roll")) {
    memory.reactT -= dt;
    const choice = plays(memory.react, 1, again);
    choice.speed = memory.reactSpd;
    return choice;
  }
  memory.react = null;
  const windUp = state.windUp ?? 0;
  if (attack >= 0 && windUp > 0 && has(HEAVY.clip)) {
    memory.atkClip = HEAVY.clip;
    const choice = plays(HEAVY.clip, 1, again);
    if (!begins && windUp > HEAVY.falls && context.time >= HEAVY.up) choice.speed = HEAVY.held;
    return choice;
  }
  if (begins) {
    const clip = attackClip(state, memory, context, zombie);
    memory.atkClip = clip;
    return plays(clip, attackSpeed(clip, length(clip), state.attackDur), again);
  }
  if (attack >= 0 && memory.atkClip) {
    const choice = plays(memory.atkClip, 1, again);
    choice.speed = context.speed;
    return choice;
  }
  if (cast > 0) {
    if (castBegins) {
      const wide = sub === "velmorath" && has("Spell_Area") && context.chance() < 0.4;
      memory.castClip = wide ? "Spell_Area" : "Spell_Simple_Shoot";
      memory.gathers = cast > SPELL.short;
    }
    const clip = memory.castClip ?? "Spell_Simple_Shoot";
    if (clip === "Spell_Area") return plays(clip, 1.3, again);
    const choice = plays(clip, 1.6, again);
    if (!memory.gathers) choice.from = SPELL.gathered;
    else if (!castBegins && cast > SPELL.throws && context.time >= SPELL.gathered) choice.speed = SPELL.held;
    return choice;
  }
  if (mounted) return rideClip(state, context);
  if (context.work) {
    context.work.again = again && context.work.once;
    return context.work;
  }
  if (moving) return walkClip(state, memory, context, zombie, dt);
  return loops(restClip(state, context, zombie));
}

/** The work that an actor shows now, or null. */
export function workKind(
  state: AnimState,
  tool: string | null,
  byTool: (tool: string) => string | undefined,
): string | null {
  if (state.dead > 0) return null;
  if (state.work) return state.work;
  if ((state.craftT ?? 0) > 0 && !state.moving) return state.craftKind ?? null;
  return state.gather ? (byTool(tool ?? "") ?? "herb") : null;
}
