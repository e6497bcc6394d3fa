/*
 * Paints a bronze medallion for each NPC role, and a lit one for contracts, into a single canvas
 * with a reduced copy for the maps. `npcIconAtlas` returns the shared atlas at once while the
 * symbols are still loading, so a reader has to look at `painted` or wait for `ready`.
 * `signTexture` may be called before that; `paintAtlas` then marks the texture for a fresh upload
 * when it ends.
 */
import { CanvasTexture, SRGBColorSpace, type Texture } from "three";
import { TAU } from "../../base/numbers";
import { ICONS, type IconKey } from "../icons/icon-set";
import { NPC_ROLES } from "./roles";

/** All signs painted on one canvas: bronze medallions with the symbol of a service. */

export interface SignAtlas {
  canvas: HTMLCanvasElement;
  /** The same for the maps, with tiles of 24 px. */
  small: HTMLCanvasElement;
  /** Name to place in the atlas. */
  tiles: { readonly [name: string]: number | undefined };
  /**
   * The flag to test before drawing: it stays false when no 2D context can be had, although
   * `ready` settles then too.
   */
  painted: boolean;
  /** Settles when everything is painted. */
  ready: Promise<void>;
  texture: Texture | null;
}

type Ctx = CanvasRenderingContext2D;

const TILE = 64;
export const SMALL_TILE = 24;
/**
 * Both canvases are square, so they hold 4 * 4 = 16 tiles. The sign shader reckons with the same
 * number.
 */
export const PER_ROW = 4;
const LIT = "_lit";

let shared: SignAtlas | null = null;

function makeCanvas(size: number): HTMLCanvasElement {
  const canvas = document.createElement("canvas");
  canvas.width = size;
  canvas.height = size;
  return canvas;
}

/** The first call begins to paint. */
export function npcIconAtlas(): SignAtlas {
  if (shared) return shared;
  // The position in this list is the tile number, for `tiles` as well as for the painting.
  const names = [...Object.keys(NPC_ROLES), `contratos${LIT}`];
  const atlas: SignAtlas = {
    canvas: makeCanvas(TILE * PER_ROW),
    small: makeCanvas(SMALL_TILE * PER_ROW),
    tiles: Object.fromEntries(names.map((name, i) => [name, i])),
    painted: false,
    ready: Promise.resolve(),
    texture: null,
  };
  // Painting pauses at its first await, so `shared` is set before any tile is drawn.
  atlas.ready = paintAtlas(atlas, names);
  shared = atlas;
  return atlas;
}

/** The atlas as a texture, made once. */
export function signTexture(atlas: SignAtlas): Texture {
  if (!atlas.texture) {
    atlas.texture = new CanvasTexture(atlas.canvas);
    atlas.texture.colorSpace = SRGBColorSpace;
  }
  return atlas.texture;
}

async function paintAtlas(atlas: SignAtlas, names: readonly string[]): Promise<void> {
  // Results keep the order of the names, so symbol k belongs to tile k. A symbol that fails to
  // load comes as null and does not hold up the rest.
  const symbols = await Promise.all(names.map((name) => loadSymbol(ICONS[`npc_${name}` as IconKey])));
  const ctx = atlas.canvas.getContext("2d");
  const small = atlas.small.getContext("2d");
  if (!ctx || !small) return;
  names.forEach((name, k) => {
    paintMarkerTile(ctx, k, symbols[k] ?? null, name.endsWith(LIT));
  });
  // Has to follow the last tile, because it copies the finished canvas: 256 px become 96, and each
  // tile of 64 becomes 24.
  small.imageSmoothingQuality = "high";
  small.drawImage(atlas.canvas, 0, 0, atlas.small.width, atlas.small.height);
  atlas.painted = true;
  if (atlas.texture) atlas.texture.needsUpdate = true;
}

/** The drawing in gold; null when the browser cannot load it. */
function loadSymbol(markup: string | undefined): Promise<HTMLImageElement | null> {
  // The outer tag is replaced by one with a gradient. An image from a data URL takes no colour
  // from the page, so `currentColor` is pointed at that gradient.
  const inner = (markup ?? "").replace(/^<svg[^>]*>|<\/svg>$/g, "").replaceAll("currentColor", "url(#m)");
  const svg =
    `<svg xmlns="http://www.w3.org/2000/svg" width="64" height="64" viewBox="0 0 64 64"><defs>` +
    `<linearGradient id="m" gradientUnits="userSpaceOnUse" x1="0" y1="2" x2="0" y2="62"><stop offset="0" stop-color="#f2deb0"/>` +
    `<stop offset=".42" stop-color="#c89d5a"/><stop offset="1" stop-color="#6a4a28"/></linearGradient></defs>${inner}</svg>`;
  return new Promise((resolve) => {
    const image = new Image();
    image.onload = () => resolve(image);
    image.onerror = () => resolve(null);
    image.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}`;
  });
}

function ring(ctx: Ctx, x: number, y: number, r: number, width: number, style: string | CanvasGradient): void {
  ctx.beginPath();
  ctx.arc(x, y, r, 0, TAU);
  ctx.lineWidth = width;
  ctx.strokeStyle = style;
  ctx.stroke();
}

export function paintMarkerTile(ctx: Ctx, k: number, symbol: HTMLImageElement | null, lit: boolean): void {
  // Tile 5 is in column 1 of row 1, so its corner lies at 64, 64.
  const left = (k % PER_ROW) * TILE;
  const top = Math.floor(k / PER_ROW) * TILE;
  const x = left + TILE / 2;
  const y = top + TILE / 2;
  // Shadow and blend settings changed below must not reach the next tile.
  ctx.save();
  if (lit) {
    ctx.shadowColor = "#ff7a2a";
    ctx.shadowBlur = 5;
    ring(ctx, x, y, 28.5, 2.5, "rgba(255,150,70,.95)");
    ctx.shadowBlur = 0;
  }
  const disc = ctx.createRadialGradient(x - 7, y - 9, 2, x, y, 28);
  disc.addColorStop(0, "#3a2f24");
  disc.addColorStop(1, "#100b08");
  ctx.fillStyle = disc;
  ctx.beginPath();
  ctx.arc(x, y, 26.5, 0, TAU);
  ctx.fill();
  // Gradients use canvas coordinates, hence the offset by `top`; otherwise only the first row
  // would get the full range.
  const bronze = ctx.createLinearGradient(0, top + 4, 0, top + 60);
  bronze.addColorStop(0, "#b38c56");
  bronze.addColorStop(0.5, "#6a4e30");
  bronze.addColorStop(1, "#33251a");
  ring(ctx, x, y, 26.5, 3.5, bronze);
  ring(ctx, x, y, 24, 1, "rgba(0,0,0,.75)");
  if (symbol) {
    ctx.shadowColor = "rgba(0,0,0,.9)";
    ctx.shadowOffsetY = 1.5;
    ctx.shadowBlur = 1.5;
    ctx.drawImage(symbol, x - 21, y - 21, 42, 42);
    // Without this each fleck of the grain would cast a shadow too.
    ctx.shadowColor = "transparent";
  }
  paintGrain(ctx, k, x, y);
  ctx.restore();
}

/** Wear on what is painted already, the same at every start. */
function paintGrain(ctx: Ctx, k: number, x: number, y: number): void {
  // Seeded by the tile number, so tiles differ from each other but not from one start to the next.
  // Each fleck takes six draws, and changing their order changes the whole pattern.
  let h = 1234567 + k * 7919;
  const draw = (): number => {
    // `Math.imul` keeps the low 32 bits, which a plain product would round away. `>>> 0` makes the
    // result unsigned, so the quotient is at least 0 and below 1.
    h = (Math.imul(h ^ (h >>> 15), 2246822507) ^ Math.imul(h ^ (h >>> 13), 3266489909)) >>> 0;
    return h / 4294967296;
  };
  // Paints only where something is already drawn, which keeps the corners of the tile transparent.
  ctx.globalCompositeOperation = "source-atop";
  for (let i = 0; i < 140; i++) {
    const angle = draw() * TAU;
    // The root spreads the flecks evenly over the disc instead of crowding them at the centre: a
    // draw of 0.25 lands at 13.5 px, not 6.75.
    const r = Math.sqrt(draw()) * 27;
    const dark = draw() < 0.75;
    const strength = draw();
    ctx.fillStyle = dark ? `rgba(10,6,3,${0.18 + strength * 0.2})` : `rgba(255,235,190,${0.05 + strength * 0.06})`;
    const width = 1 + draw() * 1.2;
    ctx.fillRect(x + Math.cos(angle) * r, y + Math.sin(angle) * r, width, 1 + draw() * 1.2);
  }
}
