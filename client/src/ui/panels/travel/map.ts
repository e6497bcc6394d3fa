/*
 * Builds the panel around the region map: a canvas, a legend fitted to where the player stands,
 * and a button to the world map. `htmlMap` makes the frame and asks `mapLegend` for the signs;
 * `bindMap` then has the map drawn.
 */
import { escapeHtml } from "../../../base/text";
import { LAWLESS } from "../../../world/rules/law";
import { regionAt } from "../../../world/terrain/frames";
import { onClick } from "../../dom";
import { hudFeature } from "../../hud/feature";
import { ZONE_COLORS } from "../../maps/region-map";

/**
 * `look` is a CSS class, `color` fills the variable `--c`, and `mark` is put inside the sign as
 * markup, without escaping.
 */
type Entry = readonly [look: string, text: string, color?: string, mark?: string];

const YOU: Entry = ["you", "Você"];
const GATE: Entry = ["gate", "Portão (e o destino)"];
const CLIFF: Entry = ["cliff", "Paredão (não se sobe)"];

/** The frame of the region map: the canvas, what its signs mean, and the way to the world map. */
export const mapPanelOps = hudFeature({
  htmlMap(): string {
    const legend = this.mapLegend().map(
      ([look, text, color, mark = ""]) =>
        `<span><i class="ld ${look}"${color ? ` style="--c:${color}"` : ""}>${mark}</i>${escapeHtml(text)}</span>`,
    );
    return (
      `<canvas id="bigmap" width="512" height="512"></canvas><div class="mapside"><div class="legend">${legend.join("")}</div>` +
      `<button type="button" id="tomundi" class="btn">Mapa-múndi</button></div>`
    );
  },

  mapLegend(): Entry[] {
    const { game } = this;
    const region = game && regionAt(game.pos.x);
    // Only quests whose pin lies in the player's own region are explained.
    const pins = this.questPins()
      .filter(({ x }) => regionAt(x) === region)
      .map(({ name, mark }): Entry => ["pin", name, undefined, mark]);
    // Regions with a map of their own get a short legend, with signs added only where they apply.
    if (region && game.world.mapFor(game.pos.x)) {
      const entries = [...pins, YOU, GATE];
      if (region.key !== "dungeon" && !region.masm) entries.push(["safe", "Posto seguro"]);
      entries.push(CLIFF);
      if (LAWLESS.has(region.key)) entries.push(["red", "Área vermelha"]);
      // Only lawless lands keep a body.
      if (game.corpses.some(({ own, x }) => own && regionAt(x) === region)) entries.push(["body", "Seu corpo"]);
      return entries;
    }
    // Elsewhere, and when there is no game yet, the fixed landmarks are listed, in colours taken
    // from the region map's module.
    return [
      ...pins,
      ...[YOU, GATE],
      ["town", "Vila", ZONE_COLORS.town],
      ["lake", "Lago", ZONE_COLORS.lake],
      ["hills", "Montes (minério)", ZONE_COLORS.mountains],
      ["wood", "Bosque (madeira, lobos)", ZONE_COLORS.forest],
      ["grave", "Cemitério", ZONE_COLORS.graveyard],
      ["orc", "Acampamento Orc", ZONE_COLORS.orccamp],
      CLIFF,
    ];
  },

  bindMap(panel: HTMLElement): void {
    // The canvas comes from `htmlMap`, so the drawing has to wait until that markup is in place.
    this.drawBigMap();
    onClick(panel, "#tomundi", () => this.openPanel("mundi"));
  },
});
