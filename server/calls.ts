import { heroOf } from "./lookups";
import type { Handlers, Hero, Line } from "./types";
import type { GameServer } from "./world";

/**
 * Clients save now and then, and know best what they have. Before goods leave somebody who did not ask for it in this
 * very moment, and before another device takes a character over, its client is asked for the newest record.
 */
export interface Call {
  n: number;
  /** Who has not answered yet. */
  left: Set<Hero>;
  until: number;
  done(answered: boolean): void;
}

/** Runs `done` when all have answered, or told that somebody did not. Until then nothing may have moved. */
export function callFor(world: GameServer, heroes: readonly Hero[], seconds: number, done: Call["done"]): void {
  const left = new Set(heroes);
  // Other programs may not know the question: their last save has to do.
  for (const line of world.lines) if (!line.calls) left.delete(heroOf(line) as Hero);
  if (!left.size) {
    done(true);
    return;
  }
  const call: Call = { n: world.nextCall++, left, until: world.now() + seconds, done };
  world.calls.push(call);
  for (const line of world.lines) ask(world, line, call);
}

function ask(world: GameServer, line: Line, { n, left }: Call): void {
  const hero = line.told && heroOf(line);
  if (hero && left.has(hero)) world.say(line, { t: "call", n });
}

/** Somebody who is back may have missed the question. */
export function askAgain(world: GameServer, line: Line): void {
  for (const call of world.calls) ask(world, line, call);
}

function end(world: GameServer, call: Call, answered: boolean): void {
  world.calls = world.calls.filter((each) => each !== call);
  call.done(answered);
}

export function endCalls(world: GameServer): void {
  for (const call of world.calls) if (world.now() >= call.until) end(world, call, false);
}

export const callHandlers: Handlers = {
  called(world, line, { n }) {
    const hero = heroOf(line);
    const call = world.calls.find((each) => each.n === n);
    // A record that could not be taken in is no answer.
    if (!hero || !call || line.refused || !call.left.delete(hero) || call.left.size) return;
    end(world, call, true);
  },
};
