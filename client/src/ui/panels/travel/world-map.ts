/*
 * Builds the world map panel and draws it on a canvas in two steps. The costly part, the world on
 * its sheet, is painted on a canvas out of sight and kept as long as nothing that it shows has
 * changed. Each drawing then copies it to the visible canvas and adds the selection on top, so a
 * tap repaints little. A drawing also leaves its hit areas behind, and the next tap is looked up
 * in them; the map must therefore be drawn before a tap can select anything.
 */
import { clamp } from "../../../base/numbers";
import { escapeHtml } from "../../../base/text";
import type { Game } from "../../../game/types";
import { areaKeyAt } from "../../../world/rules/areas";
import { type MundiNode, type WorldGraph, worldGraph } from "../../../world/rules/world-graph";
import { byId, makeEl, onClick, query } from "../../dom";
import { hudFeature } from "../../hud/feature";
import { ICONS } from "../../icons/icon-set";
import { besideSign, compassSpot, FOG_LABEL, MAP_TEXT_FONT, MAP_TITLE_FONT } from "../../maps/world/labels";
import {
  DOOR_FOG,
  drawDungeon,
  drawName,
  drawRegion,
  drawRoad,
  drawRoadGates,
  drawSelected,
  FOG,
} from "../../maps/world/land";
import {
  hitArea,
  layoutWorld,
  type MapHit,
  type PlacedRoad,
  playerSpot,
  type WorldLayout,
} from "../../maps/world/layout";
import { drawCompassRose, paintSheet, paintTitle } from "../../maps/world/sheet";
import { drawPlayer } from "../../maps/world/signs";

/** What the last drawing shows; taps and checks read it. */
export interface MundiDrawing {
  /** Size in CSS pixels. */
  W: number;
  H: number;
  hits: MapHit[];
  /**
   * An unknown area carries the fog label and a lowered alpha here, while shown is the text that
   * the layout gave to its label.
   */
  drawn: { id: string; known: boolean; label: string; shown: string; alpha: number; x: number; y: number }[];
  roads: PlacedRoad[];
  you?: { id: string; x: number; y: number };
}

const LEGEND = [
  ["mcity", "Cidade"],
  ["mpost", "Posto seguro"],
  ["mmestre", "Mestre de viagem"],
  ["mmasm", "Masmorra"],
  ["red", "Área vermelha"],
  ["you", "Você"],
  ["mfog", FOG_LABEL],
];

/** What an open map has been painted with. It goes with its canvas when the panel closes. */
interface Painted {
  /** The empty sheet, and the finished map on it. */
  sheet: HTMLCanvasElement;
  map: HTMLCanvasElement;
  /** All that the map shows: it is painted anew when something of it changes, and not after a tap. */
  shows: string;
  /**
   * Kept so that a selection can be marked on the old map without laying out the world again.
   */
  layout: WorldLayout;
  drawing: MundiDrawing;
}
/**
 * Keyed weakly by the visible canvas: once the panel drops that canvas, its two hidden ones can be
 * collected with it.
 */
const painted = new WeakMap<HTMLCanvasElement, Painted>();

function canvasLike({ width, height }: HTMLCanvasElement): HTMLCanvasElement {
  const canvas = makeEl("canvas");
  canvas.width = width;
  canvas.height = height;
  return canvas;
}

/**
 * The canvas has device pixels, but the sheet is painted in CSS pixels through the scale.
 */
function newSheet(like: HTMLCanvasElement, W: number, H: number, ratio: number): HTMLCanvasElement {
  const sheet = canvasLike(like);
  const ctx = sheet.getContext("2d");
  ctx?.scale(ratio, ratio);
  if (ctx) paintSheet(ctx, W, H);
  return sheet;
}

/**
 * The same strings serve for loading and for checking. The size is there because the CSS font
 * shorthand demands one.
 */
const MAP_FONTS = [`600 14px ${MAP_TITLE_FONT}`, `italic 400 14px ${MAP_TEXT_FONT}`];

/** Paints the world as it is known now. */
function paintWorld(game: Game, graph: WorldGraph, ctx: CanvasRenderingContext2D, W: number, H: number) {
  const measure = (text: string, font: string): number => {
    ctx.font = font;
    return ctx.measureText(text).width;
  };
  // The layout needs real text widths, which depend on the typeface that is loaded at this moment.
  const layout = layoutWorld(graph, (area) => game.mundiKnown(area), W, H, measure);
  const { scale, nodes, roads, hits } = layout;
  paintTitle(ctx, scale);
  drawCompassRose(ctx, ...compassSpot(scale));
  const visited = game.visits();
  // The order is the stacking: regions cover the road ends, gates lie on the regions, and names
  // and dungeons come after both.
  for (const road of roads) drawRoad(ctx, road);
  for (const land of nodes) if (!land.node.masm) drawRegion(ctx, land, layout, visited);
  for (const road of roads) drawRoadGates(ctx, road, layout);
  const you = playerSpot(layout, areaKeyAt(game.pos.x), game.pos);
  // A fifth of the region's vertical radius, held between 7 and 11: a radius of 45 gives 9, one of
  // 30 gives 7 instead of 6.
  const sign = clamp(0.2 * scale.ry, 7, 11);
  // The name of the area where the player stands moves beside his sign. That label goes into a
  // copy, so the kept layout is not altered.
  for (const land of nodes) {
    if (land.node.masm) drawDungeon(ctx, land, scale.door);
    else if (land.node.id !== you?.id) drawName(ctx, land);
    else drawName(ctx, { ...land, label: besideSign(land.label, you, sign, measure) });
  }
  if (you) drawPlayer(ctx, you.x, you.y, sign, game.rotY);

  const drawn = nodes.map(({ node, known, x, y, label }) => ({
    ...{ id: node.id, known, x, y, shown: label.shown },
    label: known ? node.name : FOG_LABEL,
    alpha: known ? 1 : node.masm ? DOOR_FOG : FOG,
  }));
  const drawing: MundiDrawing = { W, H, hits, drawn, roads, ...(you && { you }) };
  return { layout, drawing };
}

/** The whole world on an old sheet. It shows the moment at which it was drawn. */
export const worldMapOps = hudFeature({
  _mundi: null as MundiDrawing | null,
  /** Key of the selected area. */
  mundiSel: null as string | null,
  /** Whether the window's size is watched, and whether the map's typefaces were asked for. */
  _mundiRS: false,
  _mundiFonts: null as Promise<unknown> | null,

  htmlMundi(): string {
    const legend = LEGEND.map(([mark, text]) => `<span><i class="ld ${mark}"></i>${text}</span>`).join("");
    return (
      `<div class="mundiwrap"><canvas id="mundicv" role="img" aria-label="Mapa-múndi das Terras de Tessmar"></canvas>` +
      `<div id="mundiinfo" class="hidden"></div></div>` +
      `<div class="mundibar"><div class="legend mundileg">${legend}</div>` +
      `<button type="button" id="mundireg" class="btn">Mapa da região</button></div>`
    );
  },

  bindMundi(panel: HTMLElement): void {
    const canvas = query<HTMLCanvasElement>("#mundicv", panel);
    if (!canvas) return;
    this.mundiSel = null;
    // Assigned as a property, so binding the same canvas twice still leaves one handler.
    canvas.onclick = ({ clientX, clientY }) => {
      const { left, top } = canvas.getBoundingClientRect();
      this.mundiClick(clientX - left, clientY - top);
    };
    onClick(panel, "#mundireg", () => this.openPanel("map"));
    const redraw = (): void => {
      if (this.panelMode === "mundi") this.drawMundi();
    };
    // The listener sits on the window and outlives the panel, hence one for all openings. It finds
    // the current canvas through drawMundi and does nothing while another panel is open.
    if (!this._mundiRS) {
      this._mundiRS = true;
      addEventListener("resize", redraw);
    }
    // Drawn at once with whatever typefaces are there, and again when the loading has ended. A
    // failed load is swallowed and the first drawing stays.
    this.drawMundi();
    this._mundiFonts ??= Promise.all(MAP_FONTS.map((font) => document.fonts?.load(font))).then(redraw, () => {});
  },

  /** A tap on the map, in CSS pixels of its canvas. Answers the area it hit. */
  mundiClick(x: number, y: number): string | null {
    const drawing = this._mundi;
    const hit = drawing && hitArea(drawing.hits, x, y);
    if (hit) {
      this.mundiSel = hit.id;
      // The box goes to the half opposite the tap's area: with W at 800, an area at x 500 puts it
      // on the left, where it does not cover what was chosen.
      this.mundiInfo(hit.id, hit.x > drawing.W / 2 ? "left" : "right");
      this.drawMundi();
      this.game?.sound.play("click");
      return hit.id;
    }
    // A tap beside all areas first drops the selection; with nothing selected it closes the panel.
    if (drawing && this.mundiSel) this.mundiForget();
    else this.closePanel();
    return null;
  },

  mundiForget(): void {
    this.mundiSel = null;
    this.mundiInfo(null);
    this.drawMundi();
  },

  /** What the player knows of an area, in the box beside it. */
  mundiInfo(area: string | null, side: "left" | "right" = "left"): void {
    const box = byId("mundiinfo");
    const { game } = this;
    if (!box || !game) return;
    // No area, or a key that the graph lacks, hides the box and empties it.
    const node = area ? worldGraph().by[area] : undefined;
    box.classList.toggle("right", side === "right");
    box.classList.toggle("hidden", !node);
    box.innerHTML = node
      ? infoHtml(node, game.mundiKnown(node.id), areaKeyAt(game.pos.x) === node.id, game.visits())
      : "";
    // The close button was made anew with the markup above, so it has to be bound on each call.
    onClick(box, ".mx", (_, event) => {
      event.stopPropagation();
      this.mundiForget();
    });
  },

  drawMundi(): MundiDrawing | null {
    const canvas = byId<HTMLCanvasElement>("mundicv");
    const ctx = canvas?.getContext("2d");
    const { game } = this;
    if (!canvas || !ctx || !game) return null;
    // A canvas without a layout width reports 0 and gets 640; a narrow one of 200 is raised to
    // 240. The height follows the same pattern.
    const W = Math.max(240, Math.round(canvas.clientWidth) || 640);
    const H = Math.max(160, Math.round(canvas.clientHeight) || 380);
    // Between 1 and 2: on a screen with ratio 3, a map 400 wide gets 800 pixels, not 1200.
    const ratio = Math.min(2, Math.max(1, devicePixelRatio || 1));
    const [width, height] = [Math.round(W * ratio), Math.round(H * ratio)];
    // Setting either size clears a canvas, even to the same value, so it is done only on a change.
    if (canvas.width !== width || canvas.height !== height) {
      canvas.width = width;
      canvas.height = height;
    }
    const graph = worldGraph();
    if (!graph.nodes.length) return null;
    const { pos, rotY } = game;
    const known = graph.nodes.map((node) => [node, game.mundiKnown(node.id)]);
    // These answers are part of the key below: when a typeface arrives they change, and the map is
    // painted anew with it.
    const fonts = MAP_FONTS.map((font) => document.fonts?.check(font));
    // The selection is left out on purpose, since it is drawn over the finished map and must not
    // cause a repaint.
    const shows = JSON.stringify([width, height, known, game.visits(), pos.x, pos.z, rotY, fonts]);
    let now = painted.get(canvas);
    if (now?.shows !== shows) {
      const kept = now?.sheet;
      // The sheet does not depend on the game, so it survives a step or a turn of the player and
      // is made again only for another size.
      const sheet = kept?.width === width && kept.height === height ? kept : newSheet(canvas, W, H, ratio);
      const map = canvasLike(canvas);
      const brush = map.getContext("2d");
      if (!brush) return null;
      // The sheet already has device pixels and is copied before the scale is set; afterwards it
      // would be enlarged by the ratio a second time.
      brush.drawImage(sheet, 0, 0);
      brush.scale(ratio, ratio);
      now = { sheet, map, shows, ...paintWorld(game, graph, brush, W, H) };
      painted.set(canvas, now);
    }
    // The context keeps the scale of the last drawing. Without this reset the scales would
    // multiply, and the map would be copied enlarged.
    ctx.setTransform(1, 0, 0, 1, 0, 0);
    ctx.drawImage(now.map, 0, 0);
    ctx.scale(ratio, ratio);
    const selected = now.layout.by.get(this.mundiSel ?? "");
    if (selected) drawSelected(ctx, selected, now.layout);
    this._mundi = now.drawing;
    return this._mundi;
  },
});

/**
 * Tier, dungeon and red marks are told even of an unknown area; its name, posts, resources and
 * perils are held back. A known red dungeon of tier 3 reads "T3 · masmorra · área vermelha".
 */
function infoHtml(node: MundiNode, known: boolean, here: boolean, visited: readonly string[]): string {
  const about =
    `T${node.tier}${node.masm ? " · masmorra" : ""}${node.red ? " · área vermelha" : ""}` +
    (here ? " · você está aqui" : "");
  const posts = node.posts.map(({ key, name, city, mestre }) => {
    // This note is shown only behind a travel master's name; a post without one gets no hint about
    // travel.
    const far = visited.includes(key) ? "" : " (destino ainda não destravado)";
    const master = mestre ? ` · Mestre de viagem: ${escapeHtml(mestre)}${far}` : "";
    return `<p><b>${city ? "Cidade" : "Posto seguro"}</b> ${escapeHtml(name)}${master}</p>`;
  });
  // A fact without text leaves no paragraph, not even its heading.
  const facts = [
    ["Recursos", node.recursos],
    ["Perigos", node.perigos],
  ].map(([heading, text]) => (text ? `<p><b>${heading}</b> ${escapeHtml(text)}</p>` : ""));
  const fog = `<p class="mfog">Você ainda não esteve aqui: chegue a pé ou de montaria para conhecer os recursos e os perigos.</p>`;
  return (
    `<button type="button" class="mx" title="Fechar" aria-label="Fechar o detalhe">${ICONS.close}</button>` +
    `<h4>${escapeHtml(known ? node.name : FOG_LABEL)}</h4>` +
    `<div class="mt${node.red ? " red" : ""}">${escapeHtml(about)}</div>` +
    (known ? [...posts, ...facts].join("") : fog)
  );
}
