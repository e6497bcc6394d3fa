import { tableOf } from "../../base/table";

const DARK_OLIVE = 0x3a4a10;
const RED = 0x6a0a06;

const BLOOD = tableOf<number>()({
  zumbi: DARK_OLIVE,
  carnical: DARK_OLIVE,
  carnical_brejo: DARK_OLIVE,
  rei_carnical: DARK_OLIVE,
  caranguejo: 0x7a6a20,
});

/** Colour of a creature's blood, by its type. */
export const bloodColor = (type: string): number => BLOOD[type] ?? RED;
