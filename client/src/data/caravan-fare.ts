import { roundUp } from "../base/numbers";
import type { CaravanPost } from "./caravan-posts";
import { CARAVAN_POST_KEYS, CARAVAN_POSTS, knownPosts } from "./caravan-posts";
import { the } from "./grammar";

/** Gold for each stretch of road: a base, and more for each kilogram carried. `range`: metres to the master. */
export const CARAVAN_FARE = { base: 20, perKg: 2, range: 4 };

/** The post whose master stands within `range` metres of a point. */
export function masterNear(x: number, z: number, range = CARAVAN_FARE.range): string | null {
  for (const key of CARAVAN_POST_KEYS) {
    const { npc } = CARAVAN_POSTS[key]!;
    if (Math.hypot(x - npc.x, z - npc.z) <= range) return key;
  }
  return null;
}

/** The road post that a post hangs on, and the stretches from there to it. */
export function postRoad(post: string): [road: string, stretches: number] {
  const via = CARAVAN_POSTS[post]?.via;
  return via ? [via, 1] : [post, 0];
}

/** Stretches of road between two posts. */
export function caravanHops(from: string, to: string): number {
  if (from === to) return 0;
  const [a, fromSide] = postRoad(from);
  const [b, toSide] = postRoad(to);
  return fromSide + toSide + Math.abs((CARAVAN_POSTS[a]?.hop ?? 0) - (CARAVAN_POSTS[b]?.hop ?? 0));
}

/** Gold for a trip with this load; a started kilogram counts whole. */
export const caravanFare = (from: string, to: string, kg = 0): number =>
  caravanHops(from, to) * (CARAVAN_FARE.base + CARAVAN_FARE.perKg * Math.max(0, roundUp(kg || 0)));

export interface CaravanTrip {
  /** The post whose master stands near, if any. */
  from: string | null;
  to: string;
  /** The record's list of visited posts. */
  visits: unknown;
  gold: number;
  kg: number;
  combat: boolean;
  ghost: boolean;
}

/** Why the caravan does not leave, in the words that the player reads; null when it does. */
export function checkCaravan({ from, to, visits, gold, kg, combat, ghost }: CaravanTrip): string | null {
  if (!from || !CARAVAN_POSTS[from]) return "Fale com um Mestre de Caravanas num posto seguro.";
  const post = CARAVAN_POSTS[to];
  if (!post) return "Destino desconhecido.";
  if (to === from) return "Você já está neste posto.";
  if (ghost) return "Fantasmas não viajam de caravana.";
  if (combat) return "Você está em combate: a caravana só parte depois da luta.";
  if (!knownPosts(visits).includes(to))
    return `Você ainda não conhece o caminho até ${the(post.name)}: a primeira ida é a pé ou de montaria.`;
  const fare = caravanFare(from, to, kg);
  if (!(Math.floor(gold) >= fare)) return `Ouro insuficiente: a viagem custa ${fare} de ouro (na mochila).`;
  return null;
}

export const postTierLabel = (post: Pick<CaravanPost, "tier" | "red">): string =>
  `T${post.tier}${post.red ? " · área vermelha" : ""}`;

export const travelPanelTitle = (post: string): string =>
  `${(CARAVAN_POSTS[post] ?? CARAVAN_POSTS.vila).npc.name} — viagem rápida`;
