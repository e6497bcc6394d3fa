import { tableOf } from "../base/table";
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
export const CARAVAN_POSTS = tableOf<CaravanPost>()({
  vila: {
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
  coast: {
    name: "Porto de Salmoura",
    region: "Costa de Salmoura",
    tier: "2",
    red: false,
    hop: -1,
    x: -6010,
    z: 40,
    r: 22,
    npc: { name: "Arrais Tibúrcio", x: -6007, z: 36, rot: 0.75 * Math.PI },
  },
  ash: {
    name: "Posto de Cinzaterra",
    region: "Charneca de Cinzaterra",
    tier: "3",
    red: false,
    hop: 1,
    x: 882,
    z: 6,
    r: 22,
    npc: { name: "Guia Brígida", x: 885, z: 2, rot: 0.75 * Math.PI },
  },
  swamp: {
    name: "Palafitas de Morvane",
    region: "Pântano de Morvane",
    tier: "4",
    red: true,
    hop: 2,
    x: 1882,
    z: 0,
    r: 20,
    npc: { name: "Barqueira Isaura", x: 1885, z: -4, rot: 0.75 * Math.PI },
  },
  brenhas: {
    name: "Vila do Musgo",
    region: "Brenhas Escuras",
    tier: "2–3",
    red: false,
    hop: -2,
    x: -3970,
    z: 128,
    r: 22,
    npc: { name: "Mateira Ondina", x: -3964, z: 126, rot: -Math.PI / 2 },
  },
  desfiladeiro: {
    name: "Bastião Rubro",
    region: "Desfiladeiro Rubro",
    tier: "4",
    red: true,
    hop: 3,
    via: "swamp",
    x: 5350,
    z: 6,
    r: 20,
    npc: { name: "Tropeiro Bento", x: 5356, z: 4, rot: -Math.PI / 2 },
  },
  varga: {
    name: "Cidade de Varga",
    region: "Estepe de Varga",
    tier: "3",
    red: false,
    hop: 2,
    via: "ash",
    x: -2610,
    z: 0,
    r: 52,
    npc: { name: "Caravaneira Zoraide", x: -2644, z: -8, rot: Math.PI / 2 },
  },
  ice: {
    name: "Fortim do Gelo",
    region: "Picos Gelados",
    tier: "5",
    red: true,
    hop: 3,
    x: 2875,
    z: 0,
    r: 20,
    npc: { name: "Trilheiro Sigvald", x: 2878, z: -4, rot: 0.75 * Math.PI },
  },
  ermo: {
    name: "Atalaia Calada",
    region: "Ermo Calado",
    tier: "5",
    red: true,
    hop: 4,
    x: 6360,
    z: 24,
    r: 20,
    npc: { name: "Vigia Solveig", x: 6363, z: 20, rot: 0.75 * Math.PI },
  },
});

export const CARAVAN_POST_KEYS: readonly string[] = Object.keys(CARAVAN_POSTS);

/** How the caravan masters look, by post. */
export const TRAVEL_MASTER_LOOKS = tableOf<PersonLook>()({
  vila: { cloth: 0x4a3a24, hair: 0x5a3a20, beard: true, mantle: 0x7a5a2a, cape: 0x2a2014 },
  coast: { cloth: 0x2c3438, hair: 0x6a6258, beard: true, mantle: 0x4a4236, cape: 0x1e2428 },
  ash: { sex: "female", cloth: 0x3a302a, hair: 0x1a1410, mantle: 0x5a2a1a },
  swamp: { sex: "female", cloth: 0x2e3a2a, hair: 0x3a2a1a, mantle: 0x4a5a3a },
  brenhas: { sex: "female", cloth: 0x2a3422, hair: 0x6a4a2a, mantle: 0x3a4a2c, cape: 0x1e2618 },
  desfiladeiro: { cloth: 0x5a3a2a, hair: 0x3a2618, beard: true, mantle: 0x7a4a30, cape: 0x3a2218 },
  varga: { sex: "female", cloth: 0x4a3626, hair: 0x2a1a12, mantle: 0x8a5a2a, cape: 0x3a2618 },
  ice: { cloth: 0x3a4250, hair: 0xd0c8b8, beard: true, mantle: 0xc8ccd0, cape: 0x2a3040 },
  ermo: { sex: "female", cloth: 0x2e3238, hair: 0xb8b0a4, mantle: 0x5a5e66, cape: 0x1c2026 },
});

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
