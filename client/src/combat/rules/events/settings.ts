import { swamp } from "../../../data/lands/swamp";
import type { Wave } from "./types";

/** The two world events. Metres, seconds. */

const waves = (...list: Wave[]): readonly Wave[] => list;

/** Orcs march from their camp to the town's east gate. */
export const INVASION = {
  /** From the end of one invasion to the start of the next. */
  every: 7200,
  warn: 300,
  /** To beat all waves. */
  limit: 900,
  /** Until the next look when nobody is in the valley. */
  retry: 60,
  camp: { x: 165, z: 155, r: 8 },
  path: [
    // Through the gate of their palisade.
    { x: 148, z: 138 },
    { x: 142, z: 132 },
    { x: 120, z: 90 },
    { x: 80, z: 40 },
    { x: 40, z: 0 },
  ],
  waves: waves(
    [
      ["goblin", 6],
      ["orc", 4],
    ],
    [["orc", 8]],
    [
      ["orc", 6],
      ["grul", 1, { hpMult: 1.5 }],
    ],
  ),
  reward: { gold: 300, fame: 100, karma: 50, item: "mapa_3", chance: 0.25 },
  /** What the town's vendors ask after a lost invasion, and for how long. */
  penalty: { mult: 1.1, dur: 1800 },
  /** Whoever stands this near an invader beside a fighting friend defends as well. */
  near: 40,
} as const;

/** Five pearls wake what sleeps under the drowned altar. */
export const RITUAL = {
  altar: { x: swamp.frame.cx + swamp.places.altar.x, z: swamp.places.altar.z, r: 3.5 },
  offering: { id: "perola", n: 5 },
  /** The altar's rest, from the start of a ritual. */
  cd: 3600,
  /** Who is this near takes part; the ritual fails when nobody has been for `abandon`. */
  area: 45,
  abandon: 120,
  /** The waves rise this far from the altar, the champion within 2 m. */
  spread: 9,
  waves: waves(
    [["carnical_brejo", 6]],
    [
      ["serpente_lodo", 4],
      ["sapo_gigante", 4],
    ],
    [["bruxa_pantano", 3]],
    [["rei_carnical", 1]],
  ),
  champion: "rei_carnical",
  /** Health that each further player adds to the champion, and how many count. */
  groupHp: 0.5,
  groupMax: 5,
  /** Power scrolls for a won ritual; who dealt less than `minShare` of the damage gets none. */
  power: 3,
  minShare: 0.1,
  amago: "amago_valorita",
} as const;
