import { above0, isRecord, type Loose, wholeFrom } from "../../base/loose";
import { clamp } from "../../base/numbers";
import { tableOf } from "../../base/table";
import type { ChainState } from "../types";

/** One step of a story chain. Its title and texts come with the telling of the stories. */
export type ChainStep =
  | { kind: "kill"; targets: readonly string[]; n: number; boss?: true }
  | { kind: "go"; at: readonly [number, number]; r: number }
  | { kind: "chest"; at: readonly [number, number]; tier: number; guards: readonly string[] };

export interface ChainDef {
  /** Area key, "vale" for the valley. */
  region: string;
  tier: number;
  reward: { gold: number; fame: number; karma: number; item?: readonly [string, number] };
  steps: readonly ChainStep[];
}

/** The numbers of the four stories. World metres. */
export const CHAINS = tableOf<ChainDef>()({
  colheita: {
    region: "vale",
    tier: 1,
    reward: { gold: 240, fame: 60, karma: 40 },
    steps: [
      { kind: "kill", targets: ["goblin"], n: 4 },
      { kind: "kill", targets: ["goblin_batedor"], n: 1 },
      { kind: "go", at: [-15, 128], r: 6 },
      { kind: "chest", at: [10, 140], tier: 1, guards: ["goblin", "goblin", "goblin_batedor"] },
    ],
  },
  quebra_ossos: {
    region: "vale",
    tier: 2,
    reward: { gold: 650, fame: 160, karma: 120, item: ["pocao_vida_maior", 2] },
    steps: [
      { kind: "go", at: [110, 110], r: 7 },
      { kind: "kill", targets: ["orc"], n: 5 },
      { kind: "go", at: [120, 135], r: 7 },
      { kind: "kill", targets: ["grul"], n: 1, boss: true },
    ],
  },
  brasas: {
    region: "ash",
    tier: 3,
    reward: { gold: 900, fame: 200, karma: 120 },
    steps: [
      { kind: "kill", targets: ["lobo_cinzas"], n: 4 },
      { kind: "go", at: [1030, 20], r: 8 },
      { kind: "kill", targets: ["draco_cinza"], n: 2 },
      { kind: "chest", at: [1060, 30], tier: 3, guards: ["troll", "draco_cinza", "lobo_cinzas"] },
    ],
  },
  selo: {
    region: "dungeon",
    tier: 4,
    reward: { gold: 1900, fame: 380, karma: 280, item: ["mapa_4", 1] },
    steps: [
      { kind: "kill", targets: ["esqueleto"], n: 5 },
      { kind: "kill", targets: ["carnical"], n: 2 },
      { kind: "kill", targets: ["lich"], n: 1 },
      { kind: "chest", at: [-1024, -18], tier: 4, guards: ["carnical", "carnical", "esqueleto"] },
    ],
  },
});

export function cleanChains(stored: unknown): ChainState {
  const state: ChainState = { cur: null, done: {}, cd: {} };
  if (!isRecord(stored)) return state;
  const cur = stored.cur;
  const chain = isRecord(cur) && typeof cur.id === "string" ? CHAINS[cur.id] : undefined;
  if (isRecord(cur) && chain) {
    const step = clamp(wholeFrom(cur.step, 0), 0, chain.steps.length - 1);
    const def = chain.steps[step];
    const most = def?.kind === "kill" ? def.n : 1;
    state.cur = { id: cur.id as string, step, n: clamp(wholeFrom(cur.n, 0), 0, most) };
  }
  const done: Loose = isRecord(stored.done) ? stored.done : {};
  const cd: Loose = isRecord(stored.cd) ? stored.cd : {};
  for (const id of Object.keys(CHAINS)) {
    const times = wholeFrom(done[id], 0);
    if (times > 0) state.done[id] = times;
    const until = cd[id];
    if (above0(until)) state.cd[id] = until;
  }
  return state;
}
