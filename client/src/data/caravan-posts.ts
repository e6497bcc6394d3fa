import { table } from "../base/table";
import { type LandWith, type Named, ofLands } from "./lands/lands";
import type { PersonLook } from "./types";

/** A safe post of the caravan road. Metres of the world, facing in radians. */
export interface CaravanPost {
  readonly name: string;
  /** Exactly the name of the region's area: the map counts a visited post as knowledge of that region. */
  readonly region: string;
  readonly tier: string;
  /** It guards a lawless region. */
  readonly red: boolean;
  /** Place on the road: the stretches between two posts are the difference. */
  readonly hop: number;
  /** The road post that a side post hangs on, one stretch away. */
  readonly via?: string;
  readonly x: number;
  readonly z: number;
  readonly r: number;
  /** The caravan master. */
  readonly npc: { readonly name: string; readonly x: number; readonly z: number; readonly rot: number };
}

/** The nine posts. Look-ups by place take the first match in this order. */
export const CARAVAN_POSTS = table<CaravanPost>([
  [
    "vila",
    {
      name: "Vila de Aurora",
      region: "Vale de Aurora",
      tier: "1–2",
      red: false,
      hop: 0,
      x: 0,
      z: 0,
      r: 34,
      npc: { name: "Caravaneiro Anselmo", x: 20, z: 2, rot: -1.4 },
    },
  ],
  ...ofLands(
    ({ caravan, frame: { name, cx, red, post }, tier }): CaravanPost | null =>
      caravan &&
      post && {
        name: caravan.name,
        region: name,
        ...{ tier, red, hop: caravan.hop, ...(caravan.via && { via: caravan.via }) },
        ...{ x: cx + post.x, z: post.z, r: post.r },
        npc: { name: caravan.master.name, x: cx + caravan.master.x, z: caravan.master.z, rot: caravan.master.rot },
      },
    ["coast", "ash", "swamp", "brenhas", "desfiladeiro", "varga", "ice"],
  ),
]) as Named<"vila" | LandWith<"caravan">, CaravanPost>;

export const CARAVAN_POST_KEYS: readonly string[] = Object.keys(CARAVAN_POSTS);

/** How the caravan masters look, by post. */
export const TRAVEL_MASTER_LOOKS = table<PersonLook>([
  ["vila", { cloth: 0x4a3a24, hair: 0x5a3a20, beard: true, mantle: 0x7a5a2a, cape: 0x2a2014 }],
  ...ofLands(({ caravan }) => caravan?.master.look ?? null),
]);

/** The posts a character knows, from whatever its record holds: always the home town first, each post once. */
export function knownPosts(list: unknown): string[] {
  const known = new Set(["vila"]);
  if (Array.isArray(list)) for (const key of list) if (typeof key === "string" && CARAVAN_POSTS[key]) known.add(key);
  return [...known];
}

/** Where a traveller arrives: 2.2 m in front of the post's master. Null for an unknown post. */
export function travelSpot(post: string): { x: number; z: number } | null {
  const npc = CARAVAN_POSTS[post]?.npc;
  return npc ? { x: npc.x + Math.sin(npc.rot) * 2.2, z: npc.z + Math.cos(npc.rot) * 2.2 } : null;
}

/** The post whose circle holds a point. */
export function postAt(x: number, z: number): string | null {
  for (const key of CARAVAN_POST_KEYS) {
    const post = CARAVAN_POSTS[key]!;
    if (Math.hypot(x - post.x, z - post.z) < post.r) return key;
  }
  return null;
}
