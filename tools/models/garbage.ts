import { newAnimState } from "../../client/src/models/anim-state";
import { animate, makeHumanoid, makeMonsterModel, setHeld } from "../../client/src/models/models";
import type { Model } from "../../client/src/models/types";
import { BEAST_STATES, STATES } from "./states";

const CALLS = 500;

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
  bow: armed("bow", "none"),
  ...Object.fromEntries(
    ["goblin", "zombie", "troll", "wolf", "horse", "dragon", "jacare", "sapo", "rabbit", "ema", "spider", "crab"]
      .concat("vortex", "serpente")
      .map((key) => [key, () => makeMonsterModel(key)]),
  ),
};

/** Plays a state for many frames. It makes no garbage of its own. */
function play(model: Model, state: ReturnType<typeof newAnimState>): void {
  for (let i = 0; i < CALLS; i++) {
    state.t = (state.t ?? 0) + 1 / 60;
    if (state.attack >= 0) state.attack = (i % 36) / 36;
    if (state.dead > 0) state.dead += 1 / 60;
    animate(model, state, 1 / 60);
  }
}

/**
 * The bytes that one call of `animate` leaves behind, for every body in every state. All of them are played in turns
 * first, until the engine has seen and compiled everything, as after a minute in the valley.
 */
export function garbage(bodies = Object.keys(BODIES)): { [body: string]: { [state: string]: number } } {
  const scenes = bodies.flatMap((body) => {
    const model = BODIES[body]!();
    const names = model.kind === "humanoid" ? Object.keys(STATES) : BEAST_STATES;
    return names.map((name) => ({ body, name, model, state: newAnimState(STATES[name]?.(0.01)) }));
  });
  for (let round = 0; round < 25; round++) for (const { model, state } of scenes) play(model, state);
  const table: { [body: string]: { [state: string]: number } } = {};
  for (const { body, name, model, state } of scenes) {
    const samples = Array.from({ length: 9 }, () => {
      const before = process.memoryUsage().heapUsed;
      play(model, state);
      return process.memoryUsage().heapUsed - before;
    }).sort((a, b) => a - b);
    // The middle one: a sweep of the collector, or a function compiled meanwhile, spoils one or two.
    table[body] ??= {};
    table[body][name] = Math.round((samples[4] ?? 0) / CALLS);
  }
  return table;
}
