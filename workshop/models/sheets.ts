/*
 * Holds a table of picture sheets by name, joined from two imported tables and the entries written
 * here. Each entry is a function, so its cells are listed when it is called, and a cell's body is
 * built later still, when the drawing code calls `model`.
 */
import { applyTint } from "../../client/src/combat/creature/tint";
import { MONSTERS } from "../../client/src/data/creatures/index";
import { modelBodies } from "../../client/src/game/bodies";
import { MONSTER_WEAPON, makeHumanoid, makeMonsterModel } from "../../client/src/models/models";
import { WEAPON_KINDS } from "../../client/src/models/weapons/kinds";
import { bodyCells } from "./figures";
import { MOTION_SHEETS } from "./motion-sheets";
import { PEOPLE_SHEETS } from "./people-sheets";
import type { Cell, Sheet } from "./sheet";

/** Every creature type once, in its catalogue's order, with the weapon it holds. */
const creature = (id: string, black = false): Cell => {
  const def = MONSTERS[id]!;
  const scale = def.scale ?? 1;
  return {
    label: id,
    model: () => {
      const model = makeMonsterModel(def.model, scale, id);
      applyTint(model, def, modelBodies);
      return model;
    },
    held: [MONSTER_WEAPON[def.model] ?? null],
    view: { yaw: 0.9 },
    black,
  };
};

/**
 * Later entries win: a name below replaces the same name from the two spread tables.
 */
export const SHEETS: { [name: string]: () => Sheet } = {
  ...MOTION_SHEETS,
  ...PEOPLE_SHEETS,
  weapons: () => ({
    columns: 8,
    width: 220,
    height: 260,
    cells: Object.keys(WEAPON_KINDS).flatMap((kind): Cell[] => {
      // Shields and the torch go into the second hand, beside a sword; other kinds are held alone
      // in the first.
      const shield = kind.endsWith("shield") || kind === "torch";
      const held = shield ? (["sword", kind] as const) : ([kind] as const);
      // Two cells for each kind, so a row of 8 columns shows four kinds.
      return [-1, 0.45].map((attack) => ({
        label: kind,
        model: () => makeHumanoid({ hero: true }),
        held,
        state: { attack },
        view: { yaw: 0.8 },
      }));
    }),
  }),
  beasts: () => ({ columns: 6, width: 300, height: 260, cells: bodyCells(false, [1.2, 0.5]) }),
  shapes: () => ({
    columns: 12,
    width: 150,
    height: 120,
    cells: Object.keys(MONSTERS).map((id) => creature(id, true)),
  }),
  // `creature` handed straight to `map` would get the index as `black`.
  creatures: () => ({ columns: 9, width: 210, height: 190, cells: Object.keys(MONSTERS).map((id) => creature(id)) }),
};
