import type { Company, Hero, Line, Player, Shown } from "./types";
import type { GameServer } from "./world";

/** Finding who is meant. */

export const heroOf = (line: Pick<Line, "account" | "slot">): Hero | null => line.account?.heroes[line.slot] ?? null;

export function playerOf(world: GameServer, hero: Hero): Player | null {
  for (const player of world.players.values()) if (heroOf(player) === hero) return player;
  return null;
}

export function* heroes(world: GameServer): Generator<Hero> {
  for (const account of world.data.accounts.values()) for (const hero of account.heroes) if (hero) yield hero;
}

export function heroById(world: GameServer, uid: number): Hero | null {
  for (const hero of heroes(world)) if (hero.uid === uid) return hero;
  return null;
}

const same = (a: string, b: string): boolean => a.trim().toLowerCase() === b.trim().toLowerCase();

/** Of several characters with one name the one who played last counts. */
export function heroNamed(world: GameServer, name: string): Hero | null {
  let best: Hero | null = null;
  for (const hero of heroes(world))
    if (same(hero.name, name) && (!best || (hero.at ?? 0) > (best.at ?? 0))) best = hero;
  return best;
}

/** Somebody who is here, by his number or, when that is none, by his name. */
export function playerMeant(world: GameServer, to: unknown, name = ""): Player | null {
  if (typeof to === "number" && to >= 0) return world.players.get(to) ?? null;
  if (!name) return null;
  const hero = heroNamed(world, name);
  const known = hero && playerOf(world, hero);
  if (known) return known;
  for (const player of world.players.values()) if (same(player.name, name)) return player;
  return null;
}

export const companyOf = (world: GameServer, hero: Hero): Company | null =>
  world.data.companies.find(({ members }) => members.includes(hero.uid)) ?? null;

/** Notes what is new of a player for everybody else. */
export function show(player: Player, fields: Shown): void {
  for (const [name, value] of Object.entries(fields)) {
    if (name === "t" || value === undefined) continue;
    const old = player.shown[name];
    if (old === value || (typeof value === "object" && JSON.stringify(old) === JSON.stringify(value))) continue;
    player.shown[name] = value;
    player.dirty.add(name);
  }
}
