/*
 * Builds a contact sheet in which a row of cells follows one fighter through one deed, seen from
 * one view. `drawBlows` loads the rig library, crosses `FIGHTERS` with `DEEDS` and `VIEWS`, and
 * hands the cells to `drawSheet`. A deed's script turns seconds into a piece of animation state,
 * and the ten cells of a row share one model, so they belong together in time order.
 */
import { heroOpts } from "../../client/src/game/rules/appearance";
import { TOWNSPEOPLE } from "../../client/src/game/rules/npc-table";
import { makeHumanoid, makeMonsterModel } from "../../client/src/models/models";
import { setRigLib } from "../../client/src/models/rig/library";
import type { Model } from "../../client/src/models/types";
import { type Files, libraryOf } from "./pairs";
import { type Cell, drawSheet, type Script } from "./sheet";
import type { Studio, View } from "./studio";

/** How loaded people hold what they fight with, through every blow, hits, a parry and their fall. */

type Fighter = readonly [label: string, make: () => Model, weapon: string, offhand?: string];

const hero = (sex: "male" | "female") => (): Model =>
  makeHumanoid(heroOpts("#2f6fd6", "#cfa386", "", { sex, hair: "short" }));
/**
 * Looked up by name: if the table has no "Guarda", reading `look` throws as soon as a guard is
 * made.
 */
const guard = (): Model => makeHumanoid({ ...TOWNSPEOPLE.find(({ name }) => name === "Guarda")!.look });

const FIGHTERS: readonly Fighter[] = [
  ["guard", guard, "halberd"],
  ["hero", hero("male"), "spear"],
  ["heroine", hero("female"), "staff"],
  ["lich", () => makeMonsterModel("lich", 1, "", 0), "arcstaff"],
  ["torchbearer", hero("male"), "spear", "torch"],
  ["swordsman", hero("male"), "sword", "woodshield"],
  ["archer", hero("female"), "bow"],
  ["axeman", hero("male"), "waraxe"],
  ["hammerer", hero("male"), "warhammer"],
  ["boss", () => makeMonsterModel("boss", 1, "", 0), "grulaxe"],
  ["orc", () => makeMonsterModel("orc", 1, "", 0), "waraxe"],
];

const BLOW = 0.7;
/**
 * Progress runs from 0 to 1 over `BLOW` seconds and is -1 afterwards, which means no attack. At
 * 0.35 s it is 0.5, at 0.76 s it is -1, so a deed of 0.95 s also shows the recovery.
 */
const blow =
  (forceClip: string): Script =>
  (t) => ({ attack: t < BLOW ? t / BLOW : -1, attackDur: BLOW, forceClip });

/** What happens, for how many seconds. */
const DEEDS: Readonly<Record<string, readonly [seconds: number, state: Script]>> = {
  cut: [0.95, blow("Sword_Regular_B")],
  thrust: [0.95, blow("Sword_Regular_A")],
  sweep: [0.95, blow("Sword_Regular_C")],
  above: [0.95, blow("Sword_Attack")],
  hit: [0.5, (t) => ({ hurt: t < 0.2 })],
  parry: [0.6, (t) => ({ block: t < 0.4 ? 1 : 0 })],
  cast: [0.8, (t) => ({ cast: Math.max(0, 0.7 - t) })],
  run: [0.5, () => ({ moving: true, speedK: 1 })],
  roll: [0.7, (t) => ({ dodge: t < 0.45, moving: t < 0.45 })],
  death: [1.6, (t) => ({ dead: 0.01 + t })],
};
const STEPS = 10;

const VIEWS: Readonly<Record<string, View>> = {
  "": { yaw: 0.7, pitch: 0.45, tall: 3.3, middle: 0.95 },
  side: { yaw: 1.57, pitch: 0.05, tall: 3.3, middle: 1.1 },
  right: { yaw: -0.9, pitch: 0.3, tall: 3.3, middle: 0.95 },
};

export async function drawBlows(studio: Studio, files: Files): Promise<HTMLCanvasElement> {
  // Has to come before the first `make()` below, as bodies are built while the cells are gathered.
  setRigLib(await libraryOf(files));
  const cells = FIGHTERS.flatMap(([fighter, make, weapon, offhand]) =>
    Object.entries(DEEDS).flatMap(([deed, [seconds, state]]) =>
      Object.entries(VIEWS).flatMap(([seen, view]): Cell[] => {
        // Made once for a row, outside the loop over steps, so that each cell carries on from the
        // pose before it.
        const model = make();
        const pace = deed === "run" ? 6 : 0;
        // Cell 0 settles the body for 1 s with its weapon and an empty state. Later cells advance
        // by a tenth of the deed: for `cut`, cell 4 starts at 0.285 and runs 0.095, which ends at
        // its label, 0.38.
        return Array.from({ length: STEPS }, (_, i) => ({
          label: `${fighter} ${deed} ${seen} ${((i * seconds) / STEPS).toFixed(2)}`,
          model: () => model,
          held: i ? undefined : ([weapon, offhand] as const),
          state: i ? state : {},
          run: i ? seconds / STEPS : 1,
          from: ((i - 1) * seconds) / STEPS,
          pace: i ? pace : 0,
          view,
        }));
      }),
    ),
  );
  const canvas = drawSheet(studio, { columns: STEPS, width: 220, height: 230, cells });
  setRigLib(null);
  return canvas;
}
