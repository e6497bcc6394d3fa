import { escapeHtml } from "../../../base/text";
import { duraCur, duraMax, GEAR_TYPES, hasDura, itemName, itemTier, repairStation, VENDORS } from "../../../data";
import { repairPrice } from "../../../data/items/item-rules";
import type { ItemPiece } from "../../../data/types";
import { gradeChance, marked, tierColor } from "../../help/lines";
import { hudFeature } from "../../hud/feature";
import { data, onData } from "../../markup";
import { shownPieces, shownStacks } from "./shown-goods";

/** What is worn out, and who mends it: the player himself at a station, or a smith for gold. */

export interface WornPiece {
  piece: ItemPiece;
  /** "eq:weapon" or "inv:4". */
  ref: string;
  worn: boolean;
}

/** A smith's factor on the price of repairs; null for whoever does not repair. */
export const repairFactor = (vendor: string): number | null =>
  VENDORS[vendor]?.repair ?? (vendor === "bruna" ? 1 : null);

const isDamaged = (piece: ItemPiece | null | undefined): piece is ItemPiece =>
  !!piece && hasDura(piece) && duraCur(piece) < duraMax(piece);

export const wornGearOps = hudFeature({
  /** Damaged gear: first what the player wears, then what he carries. With a station, only what is mended there. */
  damaged(station?: string): WornPiece[] {
    const { inv = [], equip = {} } = this.game?.state ?? {};
    const list: WornPiece[] = [];
    for (const slot of GEAR_TYPES) {
      const piece = equip[slot];
      if (isDamaged(piece)) list.push({ piece, ref: `eq:${slot}`, worn: true });
    }
    inv.forEach((piece, i) => {
      if (isDamaged(piece)) list.push({ piece, ref: `inv:${i}`, worn: false });
    });
    return station === undefined ? list : list.filter(({ piece }) => repairStation(piece.id) === station);
  },

  /** One row of a list of repairs; at a smith's with the price, at a station with the chance. */
  wornRowHtml({ piece, ref, worn }: WornPiece, smith: number | null): string {
    const { game } = this;
    if (!game) return "";
    const [now, max] = [duraCur(piece), duraMax(piece)];
    const bad = now / max < 0.2;
    const left = marked(bad ? "no" : smith === null ? "mid" : "muted", `${Math.round(now)}/${max}`);
    const chance = Math.round(game.repairChance(piece) * 100);
    const price = repairPrice(piece, smith ?? 1);
    const terms =
      smith === null ? `Chance ${marked(gradeChance(chance), `${chance}%`)}` : marked("gold", `${price} ouro`);
    const button = smith === null ? data("rep", ref) : data("nrep", ref);
    const name = `<b${tierColor(itemTier(piece))}>${escapeHtml(itemName(piece))}</b>`;
    const state = `<small>${left}${worn ? " · equipado" : ""} · ${terms}</small>`;
    const poor = smith !== null && game.state.gold < price ? " disabled" : "";
    return (
      `<div class="vrow good">${this.thingHtml(piece, name + state)}` +
      `<button type="button" class="btn main"${button}${poor}>Reparar</button></div>`
    );
  },

  /** Brings the buttons of such a list to life. */
  bindRepairs(panel: HTMLElement, smith: { factor: number; name: string } | null): void {
    const { game } = this;
    if (!game) return;
    const stackAt = shownStacks(() => game.state.inv);
    const stillWorn = shownPieces(game);
    onData(panel, smith ? "nrep" : "rep", (ref) => {
      const [from, key = ""] = ref.split(":");
      const target = from === "eq" ? { eq: key } : { inv: stackAt(key) };
      const gone = target.eq === undefined ? target.inv < 0 : !stillWorn(target.eq);
      this.panelAction(() => {
        if (!gone) game.repairItem(target, !!smith, smith?.factor, smith?.name);
      });
    });
  },
});
