import { fresh } from "../../base/install";
import { clamp } from "../../base/numbers";
import type { Game } from "../../game/game";
import { areaKeyAt } from "../../world/rules/areas";
import { hudFeature } from "../hud/feature";
import { npcIconAtlas } from "../signs/atlas";
import { type DrawnSign, drawNpcMapMarkers, npcMapMarkers } from "../signs/map-signs";
import { hasRole, npcIconsEnabled } from "../signs/roles";
import { drawGateMarkers, type GateInteractable, type GateMark, gateInteractables, MAP_FACE } from "./gate-marks";
import { drawDot, drawGrave, drawGround, treasureSpots } from "./marks";
import type { Project } from "./projection";

/** Side of the canvas, px, and the metres it shows to each side of the player. */
const SIZE = 150;
const MID = SIZE / 2;
const REACH = 60;
/** Signs of people, px; half of one shows when its owner stands just outside of the map. */
const SIGN_SIZE = 15;
const SIGN_REACH = 68;

/** No name is written where the player's arrow stands. */
const PLAYER = [[MID - 7, MID + 7, MID]];

type Place = { readonly x: number; readonly z: number };

const square = (ctx: CanvasRenderingContext2D, x: number, y: number, size: number, color: string): void => {
  ctx.fillStyle = color;
  ctx.fillRect(x, y, size, size);
};

/** The map's own frame: darker towards the rim, with ticks and a north mark. */
function drawRim(ctx: CanvasRenderingContext2D): void {
  const shade = ctx.createRadialGradient(MID, MID, 48, MID, MID, MID);
  shade.addColorStop(0, "rgba(8,7,6,0)");
  shade.addColorStop(1, "rgba(8,7,6,.5)");
  ctx.fillStyle = shade;
  ctx.fillRect(0, 0, SIZE, SIZE);
  ctx.strokeStyle = "rgba(226,188,106,.45)";
  ctx.lineWidth = 1.5;
  ctx.beginPath();
  for (const [dx, dy] of [
    [0, 1],
    [-1, 0],
    [0, -1],
  ] as const) {
    ctx.moveTo(MID + dx * 68, MID + dy * 68);
    ctx.lineTo(MID + dx * 73, MID + dy * 73);
  }
  ctx.stroke();
  ctx.fillStyle = "#e2bc6a";
  ctx.beginPath();
  ctx.moveTo(75, 2);
  ctx.lineTo(79, 8);
  ctx.lineTo(71, 8);
  ctx.fill();
}

function drawPlayer(ctx: CanvasRenderingContext2D, heading: number): void {
  ctx.save();
  ctx.translate(MID, MID);
  ctx.rotate(Math.PI - heading);
  ctx.beginPath();
  ctx.moveTo(0, -7);
  ctx.lineTo(5, 5);
  ctx.lineTo(0, 2);
  ctx.lineTo(-5, 5);
  ctx.closePath();
  ctx.fillStyle = "#ffd400";
  ctx.fill();
  // A mitred tip would reach the marks of those who stand right ahead.
  ctx.lineJoin = "round";
  ctx.strokeStyle = "#000";
  ctx.lineWidth = 1.5;
  ctx.stroke();
  ctx.restore();
}

/**
 * The gates as they were drawn last. Their names take longer than all else on the map, and whoever fights stands still:
 * then it is laid over the map again.
 */
interface GateLayer {
  ctx: CanvasRenderingContext2D;
  x: number;
  z: number;
  gates: readonly GateInteractable[];
  marks: GateMark[];
}

function newGateLayer(): GateLayer | null {
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = SIZE;
  const ctx = canvas.getContext("2d");
  return ctx && { ctx, x: Number.NaN, z: Number.NaN, gates: [], marks: [] };
}

function drawGates(layer: GateLayer, gates: readonly GateInteractable[], { x, z }: Place, project: Project): void {
  const known = layer.gates;
  if (x === layer.x && z === layer.z && gates.length === known.length && gates.every((gate, i) => gate === known[i]))
    return;
  layer.ctx.clearRect(0, 0, SIZE, SIZE);
  Object.assign(layer, { x, z, gates });
  layer.marks = drawGateMarkers(layer.ctx, gates, project, {
    ...{ size: 7, rim: { cx: MID, cy: MID, r: 60 }, font: `700 12px ${MAP_FACE}`, taken: PLAYER },
  });
}

/** Drawings left out in a row while all stands still: signs, gates and treasures may have changed nevertheless. */
const MOST_LEFT_OUT = 6;
/** Steps of movement that are worth a new drawing, a metre; a pixel of the map is 0.8 m. */
const STEPS = 3;

/** One number for the places of all that moves on the map, and for its number. */
function placesOf(game: Game): number {
  let places = Math.round(game.rotY * 20);
  const add = (x: number, z: number): void => {
    places = (Math.imul(places, 31) + Math.round(x * STEPS)) | 0;
    places = (Math.imul(places, 31) + Math.round(z * STEPS)) | 0;
  };
  add(game.pos.x, game.pos.z);
  for (const { pos, alive } of game.creatures)
    if (alive && Math.abs(pos.x - game.pos.x) <= REACH && Math.abs(pos.z - game.pos.z) <= REACH) add(pos.x, pos.z);
  for (const { pos } of game.npcs) add(pos.x, pos.z);
  for (const { pos } of game.remotes.values()) add(pos.x, pos.z);
  return places;
}

export const minimapOps = hudFeature({
  mctx: null as CanvasRenderingContext2D | null,
  /** Service markers drawn last on the minimap, and the gates drawn last on either map. */
  mmMarks: fresh((): DrawnSign[] => []),
  mmGates: fresh((): GateMark[] => []),
  bmGates: fresh((): GateMark[] => []),

  /** What moves stood here when the map was drawn last, and how often it has been left as it was since. */
  _mmPlaces: 0,
  _mmLeft: 0,
  _mmTop: null as GateLayer | null,

  /** Draws the map when something on it has moved, and now and then besides. */
  refreshMinimap(game: Game): void {
    const places = placesOf(game);
    if (places === this._mmPlaces && ++this._mmLeft <= MOST_LEFT_OUT) return;
    this._mmPlaces = places;
    this._mmLeft = 0;
    this.drawMinimap();
  },

  drawMinimap(): void {
    const { game, mctx: ctx } = this;
    if (!game || !ctx) return;
    const { pos, world } = game;
    const project: Project = (x, z) => [MID + ((x - pos.x) / REACH) * MID, MID + ((z - pos.z) / REACH) * MID];
    const near = (point: { x: number; z: number }): boolean =>
      Math.abs(point.x - pos.x) <= REACH && Math.abs(point.z - pos.z) <= REACH;
    /** On the canvas, far points at its border. */
    const clamped = (x: number, z: number): [number, number] => {
      const [px, py] = project(x, z);
      return [clamp(px, 6, SIZE - 6), clamp(py, 6, SIZE - 6)];
    };

    ctx.save();
    ctx.clearRect(0, 0, SIZE, SIZE);
    ctx.beginPath();
    ctx.arc(MID, MID, MID - 2, 0, Math.PI * 2);
    ctx.clip();

    ctx.imageSmoothingEnabled = true;
    drawGround(ctx, world, pos, REACH, REACH);
    for (const creature of game.creatures) {
      if (!creature.alive || creature.mounted || !near(creature.pos)) continue;
      const [x, y] = project(creature.pos.x, creature.pos.z);
      const { boss } = creature.def;
      const color = creature.isPet ? "#5aff7a" : boss ? "#ff5a00" : creature.aggressive ? "#ff3b3b" : "#e6e6e6";
      square(ctx, x - 2, y - 2, boss ? 6 : 4, color);
    }
    for (const spot of treasureSpots(game)) this.drawX(ctx, ...clamped(spot.x, spot.z), 4);
    // Until the signs are painted, people are squares.
    const signs = npcIconsEnabled() && npcIconAtlas().painted;
    for (const npc of game.npcs) {
      if (signs && hasRole(npc.role)) continue;
      const [x, y] = project(npc.pos.x, npc.pos.z);
      square(ctx, x - 2, y - 2, 4, "#ffe27a");
    }
    const inReach = (x: number, z: number): boolean =>
      Math.abs(x - pos.x) <= SIGN_REACH && Math.abs(z - pos.z) <= SIGN_REACH;
    this.mmMarks = signs ? drawNpcMapMarkers(ctx, npcMapMarkers(game, inReach), project, SIGN_SIZE) : [];

    const area = areaKeyAt(pos.x);
    this._mmTop ??= newGateLayer();
    if (this._mmTop) {
      const gates = gateInteractables(world, (x) => areaKeyAt(x) === area);
      drawGates(this._mmTop, gates, pos, project);
      this.mmGates = this._mmTop.marks;
      // An empty layer may still show the last land's gates.
      if (this.mmGates.length) ctx.drawImage(this._mmTop.ctx.canvas, 0, 0);
    }
    for (const { pos: at, hidden } of game.remotes.values())
      if (!hidden) drawDot(ctx, ...project(at.x, at.z), 3, "#8affc1");
    for (const corpse of game.corpses) if (corpse.own) drawGrave(ctx, ...clamped(corpse.x, corpse.z));
    drawRim(ctx);
    drawPlayer(ctx, game.rotY);
    ctx.restore();
  },
});
