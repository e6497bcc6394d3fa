import { groundDist } from "../../base/distance";
import type { GroundPoint } from "../../base/points";
import { QUESTS } from "../../data";
import type { QuestDef } from "../../data/types";
import { CHAINS, stepPlace } from "../../game/rules/aims/stories";
import { regionAt } from "../../world/terrain/frames";
import { AREAS } from "../../world/terrain/valley";
import { hudFeature } from "../hud/feature";

/** Where something is, in words, and what the maps pin. */

export interface Where extends GroundPoint {
  name: string;
  /** "Acampamento Orc, 220 m a sudeste". */
  txt: string;
}

/** From the east, clockwise. */
const COMPASS = ["leste", "sudeste", "sul", "sudoeste", "oeste", "noroeste", "norte", "nordeste"];
/** What is nearer than this is simply here, m. */
const NEAR = 30;

/** A place that the maps pin: a number for a contract, a letter for the story. */
export interface QuestPin extends GroundPoint {
  mark: string;
  name: string;
}
const STORY_MARK = "H";

export const VALLEY_NAMES: { readonly [area: string]: { readonly name: string } | undefined } = {
  ...AREAS,
  meadow: { name: "Campos de Aurora" },
};

function compassWord(dx: number, dz: number): string {
  const turn = Math.round(Math.atan2(dz, dx) / (Math.PI / 4));
  return COMPASS[(turn + 8) % 8]!;
}

/** A point as somebody at another one would describe it. `area` is the ambience area there. */
function describePlace(to: GroundPoint, from: GroundPoint, area: string): Where {
  const region = regionAt(to.x);
  const name = region?.name ?? VALLEY_NAMES[area]?.name ?? "Vale de Aurora";
  const { x, z } = to;
  if (region !== regionAt(from.x)) return { x, z, name, txt: `${name} (outra região)` };
  const far = Math.round(groundDist(to, from) / 10) * 10;
  const way = far < NEAR ? "aqui perto" : `${far} m a ${compassWord(x - from.x, z - from.z)}`;
  return { x, z, name, txt: `${name}, ${way}` };
}

export const placeNameOps = hudFeature({
  pointWhere(x: number, z: number): Where | null {
    const { game } = this;
    return game && describePlace({ x, z }, game.pos, game.world.areaAt(x, z));
  },

  /** Where the nearest targets of a hunt live. */
  questWhere({ kind, targets }: QuestDef): Where | null {
    const { game } = this;
    if (!game || kind !== "kill") return null;
    let best: GroundPoint | null = null;
    let near = Number.POSITIVE_INFINITY;
    for (const zone of game.world.spawnZones) {
      if (!targets?.includes(zone.type)) continue;
      const far = groundDist(zone, game.pos);
      if (far >= near) continue;
      near = far;
      best = zone;
    }
    return best && this.pointWhere(best.x, best.z);
  },

  /** Where the running story goes on. */
  chainWhere(): GroundPoint | null {
    const step = this.game?.chainStep() ?? null;
    return step && (stepPlace(step) ?? this.game?.chainZone(step) ?? null);
  },

  /** The places of the active contracts and of the story, for the maps. */
  questPins(): QuestPin[] {
    const pins = (this.game?.quests().active ?? []).flatMap(({ id }) => {
      const quest = QUESTS[id];
      const where = quest && this.questWhere(quest);
      return where ? [{ x: where.x, z: where.z, name: quest.name }] : [];
    });
    const marked = pins.map((pin, i) => ({ ...pin, mark: String(i + 1) }));
    const story = this.chainWhere();
    const name = CHAINS[this.game?.chainCur()?.id ?? ""]?.name ?? "História";
    return story ? [...marked, { x: story.x, z: story.z, name, mark: STORY_MARK }] : marked;
  },
});
