/*
 * Paints the large map of the land where the player stands, either a region or the valley, and
 * small previews of treasure spots. Both large maps are painted from back to front: ground and
 * frame first, then people, pins and treasures, then gates, and names where room is left. Drawing
 * the gates stores their places in `bmGates`, which the later names read to keep clear of them, so
 * that order must hold. On the valley's map the painters also hand on boxes of what they cover,
 * and the landmarks' names are fitted between these.
 */
import { clamp } from "../../base/numbers";
import type { ItemPiece } from "../../data/types";
import type { Game } from "../../game/types";
import { areaKeyAt } from "../../world/rules/areas";
import { LAWLESS } from "../../world/rules/law";
import { regionAt } from "../../world/terrain/frames";
import { worldRound } from "../../world/terrain/regions/shared";
import { AREAS } from "../../world/terrain/valley";
import type { Circle, MinimapInfo } from "../../world/types";
import { byId } from "../dom";
import { hudFeature } from "../hud/feature";
import { type DrawnSign, drawNpcMapMarkers, npcMapMarkers } from "../signs/map-signs";
import { npcIconsEnabled } from "../signs/roles";
import { around, freePlace, type Taken } from "./free-places";
import { drawGateMarkers, type GateMark, gateInteractables, MAP_FACE } from "./gate-marks";
import { drawCaption, drawDot, drawGrave, drawGround, drawTreasureX, treasureSpots } from "./marks";
import { VALLEY_NAMES } from "./place-names";
import { insideSquare, type Project, projection, VALLEY_SQUARE } from "./projection";

/**
 * Side of the map in canvas pixels. Projection, frame and captions count on it, while `print`
 * reads the canvas's own width, so the two have to agree.
 */
const SIZE = 512;
const TITLE_FACE = "Cinzel, Georgia, serif";

/** The valley's places on its map and in the legend. */
export const ZONE_COLORS: Readonly<Record<keyof typeof AREAS, string>> = {
  town: "#d9a441",
  lake: "#3a7ab8",
  forest: "#3f8f3a",
  mountains: "#9a8f80",
  graveyard: "#b8b8c8",
  orccamp: "#d8502a",
};

type Ctx = CanvasRenderingContext2D;

/**
 * The size in pixels of the canvas, from `least` to `most`, at which print is `shown` pixels tall on the screen: a phone
 * shows the map smaller.
 */
const print = ({ canvas }: Ctx, shown: number, least: number, most: number): number =>
  Math.round(clamp((shown * canvas.width) / (canvas.clientWidth || canvas.width), least, most));
/**
 * On a canvas of 512 px shown 245 px wide, 12 px would need 25 and is held at 21; shown at full
 * width, 12 is raised to 18. A canvas without layout has a `clientWidth` of 0 and counts as shown
 * at full size.
 */
const gatePrint = (ctx: Ctx): number => print(ctx, 12, 18, 21);
const smallPrint = (ctx: Ctx): number => print(ctx, 10.5, 13, 16);
const smallFont = (ctx: Ctx): string => `700 ${smallPrint(ctx)}px Alegreya, Georgia, serif`;

/**
 * `half` runs from the middle to a corner, not to a side.
 */
function diamond(ctx: Ctx, x: number, y: number, half: number, color: string): void {
  ctx.beginPath();
  ctx.moveTo(x, y - half);
  ctx.lineTo(x + half, y);
  ctx.lineTo(x, y + half);
  ctx.lineTo(x - half, y);
  ctx.closePath();
  ctx.fillStyle = color;
  ctx.fill();
}

/** How far a landmark reaches from its middle. */
const LANDMARK = 14;

/**
 * Each landmark is three diamonds, the largest first, so that a dark edge and a gold ring stay
 * visible round the colour. The town's outermost one reaches 8 * 1.41 + 2.8, about 14 px, which is
 * what `LANDMARK` stands for; change them together.
 */
function drawLandmarks(ctx: Ctx, project: Project): void {
  for (const [key, color] of Object.entries(ZONE_COLORS)) {
    const zone = AREAS[key as keyof typeof AREAS];
    const [x, y] = project(zone.x, zone.z);
    const half = (key === "town" ? 8 : 6.5) * Math.SQRT2;
    diamond(ctx, x, y - 6, half + 2.8, "#15100b");
    diamond(ctx, x, y - 6, half, "#e2bc6a");
    diamond(ctx, x, y - 6, half - 3.5, color);
  }
}

/** The fields lie round the town and have no landmark; contracts name them. */
const FIELDS = { x: 34, z: 62 };

/** The names of the valley's places, where gates, signs and pins have left room. */
export function nameLandmarks(ctx: Ctx, project: Project, taken: Taken[]): void {
  const places = Object.keys(ZONE_COLORS).map((key) => AREAS[key as keyof typeof AREAS]);
  // Every diamond is reserved before the first name is placed, or an early name could cover a
  // landmark that comes later in the list. The 6 px match the lift in `drawLandmarks`.
  const marks = places.map(({ x, z }) => {
    const [px, py] = project(x, z);
    return around(px, py - 6, 2 * LANDMARK);
  });
  // A new array, so the caller's list does not grow with the landmarks.
  const all = [...taken, ...marks];
  const size = print(ctx, 11, 14, 20);
  const font = `600 ${size}px Alegreya, "Palatino Linotype", Palatino, Georgia, serif`;
  const write = (name: string, x: number, y: number, color: string): void => {
    // Set before measuring, because `measureText` goes by the context's current font.
    ctx.font = font;
    const at = freePlace(x, y, ctx.measureText(name).width + 6, size, all, SIZE);
    // The free place is a middle height, but the caption is written on its baseline: 0.32 of the
    // size lower, 6.4 px for print of 20.
    drawCaption(ctx, name, at.x, at.y + 0.32 * size, font, color);
  };
  for (const { name, x, z } of places) {
    const [px, py] = project(x, z);
    write(name, px, py, "#f3ead2");
  }
  write(VALLEY_NAMES["meadow"]?.name ?? "", ...project(FIELDS.x, FIELDS.z), "#d9e2b4");
}

/** What gates and their names cover. */
export const gatesTaken = (gates: readonly GateMark[], line: number): Taken[] =>
  gates.flatMap(({ x, y, label }) => [around(x, y, 32), around(label.x, label.y, 2 * label.half, line)]);

/** The law of the region, at the foot of its map. Gates stand there too, so the line has a ground of its own. */
function drawLaw(ctx: Ctx, text: string, color: string): void {
  const font = smallFont(ctx);
  // The width below depends on this font, so it cannot wait for `drawCaption`.
  ctx.font = font;
  const width = ctx.measureText(text).width + 20;
  ctx.fillStyle = "rgba(16,13,10,.85)";
  // The ground spans 486 to 505 and so ends just inside the red border, whose inner edge is at
  // 506.
  ctx.fillRect((SIZE - width) / 2, SIZE - 26, width, 19);
  drawCaption(ctx, text, SIZE / 2, SIZE - 12, font, color, 3);
}

/** The safe circle around a region's post. Gates are drawn over it; the answer writes its name where they left room. */
function drawPost(
  ctx: Ctx,
  project: Project,
  { half }: MinimapInfo,
  post: Circle,
): (gates: readonly GateMark[]) => void {
  const [x, y] = project(post.x, post.z);
  // Metres to pixels, with 2 m added to the post's radius: with `half` 240 and a radius of 30 m,
  // 32 / 240 * 256 gives about 34 px.
  const radius = ((post.r + 2) / half) * (SIZE / 2);
  // Saved and restored so that the dashes do not carry over to later strokes.
  ctx.save();
  ctx.setLineDash([6, 4]);
  ctx.strokeStyle = "rgba(120,200,255,.9)";
  ctx.lineWidth = 2;
  ctx.beginPath();
  ctx.arc(x, y, radius, 0, Math.PI * 2);
  ctx.stroke();
  ctx.restore();
  // Both heights are baselines. The lower one needs more distance, since letters rise from it
  // towards the circle.
  const above = y - radius - 6;
  const below = y + radius + 16;
  return (gates) => {
    // Compares each gate's label with a point 5 px above the baseline, about the middle of the
    // print; 45 px allow for half the width of the post's name.
    const free = (at: number): boolean =>
      !gates.some(({ label }) => Math.abs(label.x - x) < label.half + 45 && Math.abs(label.y - at + 5) < 24);
    // Tries the nearest places first, above before below: above, below, 9 px farther above, 9 px
    // farther below, and so on up to 45. If none is free, the name goes right above the circle all
    // the same.
    const outward = [0, 9, 18, 27, 36, 45].flatMap((out) => [above - out, below + out]);
    const at = outward.find(free) ?? above;
    drawCaption(ctx, "Posto (seguro)", x, at, smallFont(ctx), "#a8dcff", 3);
  };
}

/** The large map of the area: a picture of the moment at which it was opened. */
export const regionMapOps = hudFeature({
  drawBigMap(): void {
    const { game } = this;
    const ctx = byId<HTMLCanvasElement>("bigmap")?.getContext("2d");
    if (!game || !ctx) return;
    ctx.imageSmoothingEnabled = true;
    // Without a map of a region for this x, the valley is shown.
    const region = game.world.mapFor(game.pos.x);
    if (region) this.drawRegionMap(ctx, game, region);
    else this.drawValleyMap(ctx, game);
  },

  drawRegionMap(ctx: Ctx, game: Game, region: MinimapInfo): void {
    const { pos } = game;
    const project = projection(region, SIZE);
    const inside = (x: number, z: number): boolean => insideSquare(region, x, z);
    const frame = regionAt(pos.x);
    const red = !!frame && LAWLESS.has(frame.key);
    ctx.drawImage(region.canvas, 0, 0, SIZE, SIZE);
    this.drawMapFrame(ctx, SIZE, red);
    drawDot(ctx, ...project(pos.x, pos.z), 6, "#ffe27a", "#2a1a0a");
    drawCaption(ctx, region.name, SIZE / 2, 24, `700 16px ${TITLE_FACE}`, "#f3e2b6");
    // Must directly follow the title, whose font is still set in the context. The 4 px are a
    // margin on each side.
    const half = ctx.measureText(region.name).width / 2 + 4;
    this.drawSigns(ctx, game, project, inside, 20);
    this.drawPins(ctx, project, inside);
    for (const { x, z } of treasureSpots(game)) if (inside(x, z)) this.drawX(ctx, ...project(x, z), 7);
    for (const { own, x, z } of game.corpses) if (own && inside(x, z)) drawGrave(ctx, ...project(x, z), 10);
    // This one region shows no circle, whatever its post.
    const post = frame?.key === "ilha" ? null : frame?.post;
    const namePost = post && drawPost(ctx, project, region, worldRound(region, post));
    // The title's line is handed over as taken: its baseline is at 24, so its middle is near 18.
    // Gate names then move out of its way.
    this.drawMapGates(ctx, game, project, inside, [[SIZE / 2 - half, SIZE / 2 + half, 18]]);
    // Has to come after `drawMapGates`, which has just filled `bmGates`.
    namePost?.(this.bmGates);
    // Last, for gates stand at the border too.
    if (red) {
      ctx.strokeStyle = "#c8301f";
      ctx.lineWidth = 6;
      ctx.strokeRect(3, 3, SIZE - 6, SIZE - 6);
      drawLaw(ctx, `ÁREA VERMELHA (T${frame?.tier ?? 5}) — morrer aqui deixa os itens no corpo`, "#ff8a76");
    } else if (frame?.key === "ash") {
      drawLaw(ctx, "Região T3 — morrer só desgasta o equipamento", "#f3e2b6");
    }
  },

  drawValleyMap(ctx: Ctx, game: Game): void {
    const project = projection(VALLEY_SQUARE, SIZE);
    // A point whose x belongs to a region is not the valley's, even if it should fall within the
    // square.
    const inValley = (x: number, z: number): boolean => !regionAt(x) && insideSquare(VALLEY_SQUARE, x, z);
    ctx.drawImage(game.world.mapCanvas, 0, 0, SIZE, SIZE);
    this.drawMapFrame(ctx, SIZE, false);
    drawLandmarks(ctx, project);
    for (const { pos, hidden } of game.remotes.values())
      if (!hidden) drawDot(ctx, ...project(pos.x, pos.z), 4, "#8affc1");
    // Signs are 18 px wide and reserve 20, which leaves a pixel on each side.
    const taken = this.drawSigns(ctx, game, project, inValley, 18).map(({ sx, sy }) => around(sx, sy, 20));
    taken.push(...this.drawPins(ctx, project, inValley));
    for (const { x, z } of treasureSpots(game)) this.drawX(ctx, ...project(x, z), 7);
    this.drawMapGates(ctx, game, project, inValley);
    const you = project(game.pos.x, game.pos.z);
    drawDot(ctx, ...you, 6, "#ffd400", "#000");
    // Reserves the player's dot, the compass with its N in the upper right corner, and the gates
    // with their plates. A plate is the print's size plus 8 high, and 2 px of air make it 10. This
    // reads `bmGates`, so the gates must be drawn by now.
    taken.push(around(...you, 16), around(SIZE - 34, 30, 40, 48), ...gatesTaken(this.bmGates, gatePrint(ctx) + 10));
    nameLandmarks(ctx, project, taken);
  },

  /** Who offers a service here. */
  drawSigns(
    ctx: Ctx,
    game: Game,
    project: Project,
    inside: (x: number, z: number) => boolean,
    size: number,
  ): DrawnSign[] {
    // With the icons switched off the list is empty, and no room is kept for signs.
    return npcIconsEnabled() ? drawNpcMapMarkers(ctx, npcMapMarkers(game, inside), project, size) : [];
  },

  drawMapGates(
    ctx: Ctx,
    game: Game,
    project: Project,
    inside: (x: number, z: number) => boolean,
    taken: readonly (readonly number[])[] = [],
  ): void {
    const area = areaKeyAt(game.pos.x);
    // Both tests are needed: the gate must belong to the player's area and lie on the part that
    // the map shows.
    const gates = gateInteractables(game.world, (x, z) => areaKeyAt(x) === area && inside(x, z));
    this.bmGates = drawGateMarkers(ctx, gates, project, {
      size: 13,
      full: true,
      above: true,
      plate: true,
      W: SIZE,
      H: SIZE,
      taken,
      font: `700 ${gatePrint(ctx)}px ${MAP_FACE}`,
    });
  },

  drawMapFrame(ctx: Ctx, size = SIZE, red = false): void {
    const mid = size / 2;
    // The shade starts at about a third of the size from the middle. It is full at 0.72, just
    // beyond the corners at 0.707, so even they are a little lighter than the last colour.
    const shade = ctx.createRadialGradient(mid, mid, 0.34 * size, mid, mid, 0.72 * size);
    shade.addColorStop(0, "rgba(10,8,6,0)");
    shade.addColorStop(1, red ? "rgba(50,8,4,.62)" : "rgba(10,8,6,.62)");
    ctx.fillStyle = shade;
    ctx.fillRect(0, 0, size, size);

    ctx.strokeStyle = red ? "#c8402f" : "rgba(226,188,106,.75)";
    ctx.lineWidth = 1.5;
    ctx.strokeRect(6, 6, size - 12, size - 12);
    ctx.lineWidth = 2.5;
    ctx.beginPath();
    // The two loops pair left and right with top and bottom. Each corner gets a bracket of 18 px
    // arms; the upper left one runs from (24, 6) over (6, 6) to (6, 24).
    for (const [x, dx] of [
      [6, 18],
      [size - 6, -18],
    ] as const) {
      for (const [y, dy] of [
        [6, 18],
        [size - 6, -18],
      ] as const) {
        ctx.moveTo(x + dx, y);
        ctx.lineTo(x, y);
        ctx.lineTo(x, y + dy);
      }
    }
    ctx.stroke();

    // The compass stands at (478, 34) on the large map. `drawValleyMap` reserves its place with
    // numbers of its own, so move both together.
    const x = size - 34;
    const y = 34;
    drawDot(ctx, x, y, 17, "rgba(12,10,8,.72)");
    ctx.strokeStyle = "#c9a25a";
    ctx.lineWidth = 1.2;
    ctx.beginPath();
    ctx.arc(x, y, 17, 0, Math.PI * 2);
    // Without this move a line would run from the end of the circle to the crossbar.
    ctx.moveTo(x - 10, y);
    ctx.lineTo(x + 10, y);
    ctx.stroke();
    ctx.fillStyle = "#e2bc6a";
    ctx.beginPath();
    ctx.moveTo(x, y - 12);
    ctx.lineTo(x + 4, y);
    ctx.lineTo(x, y + 11);
    ctx.lineTo(x - 4, y);
    ctx.fill();
    drawCaption(ctx, "N", x, y - 19 + 3, `700 9px ${TITLE_FACE}`, "#f3e2b6", 2);
  },

  /** All pins; those of one place stand side by side. Answers what they cover. */
  drawPins(ctx: Ctx, project: Project, inside: (x: number, z: number) => boolean): Taken[] {
    const taken: Taken[] = [];
    for (const { x, z, mark } of this.questPins()) {
      if (!inside(x, z)) continue;
      let [px, py] = project(x, z);
      // A box's top is 26 px above its pin's tip, so this compares the tips' heights. Each step of
      // 19 px clears a box that reaches 10 px to either side: three pins at x = 100 end up at 100,
      // 119 and 138. As x only grows, the loop comes to an end.
      while (taken.some(({ left, right, top }) => px > left && px < right && Math.abs(py - 26 - top) < 20)) px += 19;
      this.drawPin(ctx, px, py, mark);
      // Covers the pin from 26 px above its tip, a pixel over the head, to 2 px below, where the
      // shadow ends.
      taken.push(around(px, py - 12, 20, 28));
    }
    return taken;
  },

  /** The pin of a contract or a story; its tip stands on the point. The legend tells whose mark it bears. */
  drawPin(ctx: Ctx, x: number, y: number, mark = ""): void {
    ctx.fillStyle = "rgba(0,0,0,.4)";
    ctx.beginPath();
    ctx.ellipse(x, y, 4, 1.8, 0, 0, Math.PI * 2);
    ctx.fill();
    ctx.beginPath();
    ctx.moveTo(x, y);
    ctx.lineTo(x - 7, y - 11);
    // Runs clockwise from the lower left over the top to the lower right; closing the path then
    // draws the right side down to the tip.
    ctx.arc(x, y - 16, 9, 0.8 * Math.PI, 0.2 * Math.PI);
    ctx.closePath();
    ctx.fillStyle = "#d9a441";
    ctx.fill();
    ctx.strokeStyle = "#1c1208";
    ctx.lineWidth = 2;
    ctx.stroke();
    if (!mark) return;
    ctx.font = `700 13px ${TITLE_FACE}`;
    ctx.textAlign = "center";
    ctx.textBaseline = "alphabetic";
    ctx.fillStyle = "#4a120a";
    // The head's middle is 16 px above the tip; a baseline 4.5 px lower centres the mark in it by
    // eye.
    ctx.fillText(mark, x, y - 11.5);
  },

  drawX(ctx: Ctx, x: number, y: number, size = 5): void {
    drawTreasureX(ctx, x, y, size);
  },

  /** The surroundings of a treasure, as an old map shows them. Maps of other regions show theirs once it was built. */
  drawTreasurePreview(canvas: HTMLCanvasElement, spot: ItemPiece): void {
    const ctx = canvas.getContext("2d");
    const { world } = this.game ?? {};
    // Compared with `undefined`, because 0 is a valid coordinate.
    if (!ctx || !world || spot.x === undefined || spot.z === undefined) return;
    ctx.filter = "sepia(0.8) contrast(1.1)";
    // Shows 90 by 63 m, stretched over the whole canvas, so a canvas of 10 to 7 keeps the ground's
    // proportions.
    drawGround(ctx, world, { x: spot.x, z: spot.z }, 45, 31.5);
    // Reset before the cross is drawn, which keeps its own red. A canvas hands out the same
    // context each time, so the filter would otherwise stay on.
    ctx.filter = "none";
    // The ground was cut out round the spot, so the treasure is at the canvas's middle.
    drawTreasureX(ctx, canvas.width / 2, canvas.height / 2, 8, "#a3160c", 4);
  },
});
