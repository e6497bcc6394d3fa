import { newAnimState } from "../../client/src/models/anim-state";
import { animate, makeHumanoid, makeMonsterModel, setHeld } from "../../client/src/models/models";
import type { Model } from "../../client/src/models/types";
import { BEAST_STATES as BEASTS, STATES as PEOPLE } from "./states";

const CALLS = 500;

/** What people do at the same time as something else, and to a rock above them. */
const STATES: typeof PEOPLE = {
  ...PEOPLE,
  "strike on": (u) => ({ attack: u, moving: true, speedK: 0.6 }),
  "heavy blow": (u) => ({ attack: u, windUp: 0.5 }),
  "mine high": () => ({ gather: true, work: "mine", workAt: 0.8, workT: 1, workDur: 2.2 }),
  "ride and strike": (u) => ({ attack: u, mounted: true, moving: true, gallop: true, rideSpeed: 1.2 }),
  saddled: () => ({ moving: true, speedK: 1.5, tack: true }),
};
const BEAST_STATES = [...BEASTS, "saddled"];

const armed =
  (weapon: string, offhand: string, look = {}) =>
  (): Model => {
    const model = makeHumanoid(look);
    setHeld(model, weapon, offhand);
    return model;
  };

/** One body for each way to be posed. */
const BODIES: { readonly [name: string]: () => Model } = {
  person: () => makeHumanoid(),
  "sword, shield, cape": armed("sword", "woodshield", { cape: 0x7a2020 }),
  "staff, torch": armed("staff", "torch"),
  halberd: armed("halberd", "none"),
  bow: armed("bow", "none"),
  "hero, cape": armed("dagger", "none", { hero: true, manto: 3, chest: "metal" }),
  "other player": armed("axe", "metalshield", { hero: false, chest: "metal", helm: "metal", cape: 0x7a2020 }),
  ...Object.fromEntries(
    ["goblin", "zombie", "troll", "wolf", "horse", "dragon", "jacare", "sapo", "rabbit", "ema", "spider", "crab"]
      .concat("vortex", "serpente")
      .map((key) => [key, () => makeMonsterModel(key)]),
  ),
};

type State = ReturnType<typeof newAnimState>;

/** Plays a state for many frames. It makes no garbage of its own. */
function play(model: Model, state: State): void {
  for (let i = 0; i < CALLS; i++) {
    state.t = (state.t ?? 0) + 1 / 60;
    if (state.attack >= 0) state.attack = (i % 36) / 36;
    if (state.dead > 0) state.dead += 1 / 60;
    animate(model, state, 1 / 60);
  }
}

/** A few bytes are the measurement's own. */
const NOTHING = 2;

/** The bytes that one call of `animate` leaves behind in a state. */
function leftBy(model: Model, state: State, again = 5): number {
  const samples = Array.from({ length: 9 }, () => {
    const before = process.memoryUsage().heapUsed;
    play(model, state);
    return process.memoryUsage().heapUsed - before;
  }).sort((a, b) => a - b);
  // The middle one: a sweep of the collector, or a function compiled meanwhile, spoils one or two.
  const left = Math.round((samples[4] ?? 0) / CALLS);
  // Now and then the engine takes a function back and compiles it anew, which needs some thousand calls.
  return left > NOTHING && again > 0 ? leftBy(model, state, again - 1) : left;
}

/**
 * The same for every body in every state. All of them are played in turns first, until the engine has seen and compiled
 * everything, as after a minute in the valley; and each once more before its turn, since what rests is forgotten.
 */
export function garbage(): { [body: string]: { [state: string]: number } } {
  const actors = Object.entries(BODIES).map(([body, make]) => {
    const model = make();
    const names = model.kind === "humanoid" ? Object.keys(STATES) : BEAST_STATES;
    return { body, model, states: names.map((name) => [name, newAnimState(STATES[name]?.(0.01))] as const) };
  });
  const rehearse = ({ model, states }: (typeof actors)[number]): void => {
    for (const [, state] of states) play(model, state);
  };
  for (let round = 0; round < 25; round++) actors.forEach(rehearse);
  const table: { [body: string]: { [state: string]: number } } = {};
  for (const actor of actors) {
    for (let round = 0; round < 10; round++) rehearse(actor);
    const { body, model, states } = actor;
    table[body] = Object.fromEntries(states.map(([name, state]) => [name, leftBy(model, state)]));
  }
  return table;
}
