import { ITEMS, MONSTERS } from "./index";

/** What a kind of item is called; `itemName` tells a piece's material too. An unknown id stays as it is. */
export const nameOfItem = (id: string): string => ITEMS[id]?.name ?? id;

export const nameOfCreature = (type: string): string => MONSTERS[type]?.name ?? type;
