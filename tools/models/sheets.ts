import { makeHumanoid, makeMonsterModel } from "../../client/src/models/models";
import type { ModelOpts } from "../../client/src/models/types";
import type { Cell, Sheet } from "./sheet";

const person = (label: string, opts: ModelOpts, more: Partial<Cell> = {}): Cell => ({
  label,
  model: () => makeHumanoid(opts),
  view: { tall: 2.2, yaw: 0.5 },
  ...more,
});

const HERO: ModelOpts = { hero: true, pauldron: "leather", hairStyle: "short", pants: 0x3a3026 };

export const SHEETS: { [name: string]: () => Sheet } = {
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
