/** Opening the chest that a region's raiders fill again and again. */

import { GOLD } from "../base/text-colors";
import { ITEMS } from "../data/index";
import type { LandWith } from "../data/lands/lands";
import { nameOfItem } from "../data/names";
import type { Game } from "../game/types";
import { REGION_CHESTS } from "./rules/chests";
import type { GroundPoint, Interactable } from "./types";

export type ChestRegion = LandWith<"chest">;

/** A map's level shows when one looks at it. */
const nameOf = (id: string): string => (ITEMS[id]?.type === "tmap" ? "Mapa do Tesouro" : nameOfItem(id));

/** True when there was something in it. It closes again for hours: even a full bag takes all that it holds. */
function openRegionChest(game: Game, region: ChestRegion): boolean {
  const { cd, field, phrase, roll } = REGION_CHESTS[region];
  const { state, ui, sound } = game;
  const now = Date.now();
  // A time that is no number, or lies in the future, counts as never.
  const since = now - Number(state[field]);
  if (since >= 0 && since < 1000 * cd) {
    const minutes = Math.ceil((1000 * cd - since) / 60_000);
    ui.log(`O baú está vazio: ${phrase} (volte em ${minutes} min).`, "#c0c0c0");
    sound.play("fail");
    return false;
  }
  state[field] = now;
  const { gold, items } = roll();
  game.earn(gold);
  let told = `Você saqueou o baú: ${gold} de ouro`;
  for (const { id, qty } of items) {
    if (game.receiveItem(id, qty)) told += `, ${qty}x ${nameOf(id)}`;
  }
  ui.log(`${told}.`, GOLD);
  sound.play("coin");
  ui.refresh();
  game.save();
  return true;
}

/** What the chest at a point offers. */
export const regionChest = (region: ChestRegion, { x, z }: GroundPoint): Interactable => ({
  ...{ x, z, r: 2.4, poi: "bau", label: REGION_CHESTS[region].label },
  act: (game) => openRegionChest(game, region),
});
