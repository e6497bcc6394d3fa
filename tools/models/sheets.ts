import { bodyFront, MONSTERS } from "../../client/src/data/creatures/index";
import { MONSTER_WEAPON, makeHumanoid, makeMonsterModel } from "../../client/src/models/models";
import type { ModelOpts } from "../../client/src/models/types";
import type { Cell, Sheet } from "./sheet";

const person = (label: string, opts: ModelOpts, more: Partial<Cell> = {}): Cell => ({
  label,
  model: () => makeHumanoid(opts),
  view: { tall: 2.2, yaw: 0.5 },
  ...more,
});

const HERO: ModelOpts = { hero: true, pauldron: "leather", hairStyle: "short", pants: 0x3a3026 };

/** Every creature type once, in its catalogue's order, with the weapon it holds. */
const creature = (id: string, black = false): Cell => {
  const def = MONSTERS[id]!;
  const scale = def.scale ?? 1;
  return {
    label: `${id} ${def.model}`,
    model: () => makeMonsterModel(def.model, scale),
    held: [MONSTER_WEAPON[def.model] ?? null],
    view: (model) => ({ yaw: 0.9, tall: Math.max(1.6, model.height * 1.5, bodyFront(def) * 2.4) }),
    black,
  };
};

const kinds = (): string[] => {
  const seen = new Set<string>();
  return Object.keys(MONSTERS).filter((id) => {
    const { model } = MONSTERS[id]!;
    return !seen.has(model) && seen.add(model);
  });
};

export const SHEETS: { [name: string]: () => Sheet } = {
  kinds: () => ({ columns: 7, width: 260, height: 220, cells: kinds().map((id) => creature(id)) }),
  shapes: () => ({ columns: 14, width: 130, height: 110, cells: kinds().map((id) => creature(id, true)) }),
  creatures: () => ({ columns: 9, width: 210, height: 190, cells: Object.keys(MONSTERS).map((id) => creature(id)) }),
  quick: () => ({
    columns: 6,
    width: 300,
    height: 420,
    cells: [
      ...[0.5, 1.57, 2.8].map((yaw) => person(`hero ${yaw}`, HERO, { view: { tall: 2.1, yaw } })),
      ...[0.5, 1.57, 2.8].map((yaw) => person(`villager ${yaw}`, { cloth: 0x6a4a2a }, { view: { tall: 2.1, yaw } })),
      ...["goblin", "orc", "boss", "zombie", "skeleton", "lich"].map(
        (key): Cell => ({ label: key, model: () => makeMonsterModel(key), view: { tall: 2.6, yaw: 0.5 } }),
      ),
    ],
  }),
};
