import type { MundiNode } from "../../../world/rules/world-graph";
import { REGION_SHORT_NAMES } from "../short-names";
import type { MapScale } from "./layout";

/** Names and tiers on the world map. Each block keeps off the others. */

export const MAP_TITLE_FONT = 'Cinzel, "Trajan Pro", "Palatino Linotype", Palatino, Georgia, serif';
export const MAP_TEXT_FONT = 'Alegreya, "Palatino Linotype", Palatino, Georgia, serif';
export const FOG_LABEL = "Ainda não explorado";

/** Width of a text in a font, px. */
export type Measure = (text: string, font: string) => number;

export interface TextLine {
  text: string;
  font: string;
  /** Baseline, px; the line is centred. */
  x: number;
  y: number;
  kind: "name" | "fog" | "tier";
}

export interface TextBox {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

export interface TextBlock extends TextBox {
  lines: TextLine[];
  /** What is written of the name. */
  shown: string;
}

interface Spot {
  node: MundiNode;
  known: boolean;
  x: number;
  y: number;
}

/** Breaks a text at its blanks; a word never splits. */
export function wrapWords(measure: (text: string) => number, text: string, most: number): string[] {
  const lines: string[] = [];
  let line = "";
  for (const word of text.split(" ")) {
    const longer = line ? `${line} ${word}` : word;
    if (line && measure(longer) > most) {
      lines.push(line);
      line = word;
    } else line = longer;
  }
  lines.push(line);
  return lines;
}

/** "T4 · ÁREA VERMELHA", or "T4" where that does not fit. */
export function tierLabel(
  measure: (text: string) => number,
  node: Pick<MundiNode, "tier" | "red">,
  most: number,
): string {
  const tier = `T${node.tier}`;
  const long = `${tier} · ÁREA VERMELHA`;
  return node.red && measure(long) <= most ? long : tier;
}

interface Shape {
  /** Text and its font. */
  name: readonly string[];
  nameFont: string;
  /** Line height, and the size of the letters. */
  step: number;
  size: number;
  tier: string;
  tierFont: string;
  /** From the last name's baseline to the tier's. */
  tierStep: number;
  width: number;
}

/** A long name is written a little smaller before it takes a third line. */
function shapeOf(spot: Spot, scale: MapScale, measure: Measure, shrink = 1): Shape {
  const { node, known } = spot;
  const { masm } = node;
  const base = (masm ? scale.small : scale.name) * shrink;
  const size = known ? base : base + 1;
  const nameFont = known ? `600 ${size}px ${MAP_TITLE_FONT}` : `italic 500 ${size}px ${MAP_TEXT_FONT}`;
  const tierFont = `700 ${masm ? 11 : Math.max(11, Math.round(0.74 * base))}px ${MAP_TITLE_FONT}`;
  const full = known ? ((scale.compact ? REGION_SHORT_NAMES[node.id] : null) ?? node.name) : FOG_LABEL;
  const room = Math.max(80, 1.25 * scale.rx);
  // Thirteen times "not explored yet" would cover a small map: there the tier stands alone.
  const name =
    scale.compact && !known ? [] : wrapWords((text) => measure(text, nameFont), full, masm ? room : 1.85 * scale.rx);
  if (name.length > 2 && shrink > 0.75 && base > 11) return shapeOf(spot, scale, measure, shrink - 0.08);
  const tier = tierLabel((text) => measure(text, tierFont), node, masm ? room : 2.1 * scale.rx);
  const step = (masm ? 1.04 : 1.1) * base;
  return {
    ...{ name, nameFont, step, size, tier, tierFont },
    tierStep: masm ? step : 0.8 * step + 2,
    width: Math.max(...name.map((line) => measure(line, nameFont)), measure(tier, tierFont)),
  };
}

/** First baseline of a region's name. */
function regionBaseline({ node, known, y }: Spot, { name, step }: Shape, { ry, name: size }: MapScale): number {
  const posts = known && node.posts.length > 0 ? 0.22 * ry : 0;
  return y - posts - ((name.length - 1) * step) / 2 - (node.red ? 0.35 * size : 0);
}

/** First baseline of a dungeon's name, over or under its door. */
function doorBaseline({ y }: Spot, { name, step, size }: Shape, { door }: MapScale, above: boolean): number {
  return above ? y - 1.05 * door - (name.length * step + 11) + 0.9 * size : y + 0.75 * door + 1.08 * size;
}

/** A block whose name begins at a baseline. */
function blockAt({ x: middle, known }: Spot, shape: Shape, baseline: number, aside: number): TextBlock {
  const x = middle + aside;
  const { name, nameFont, step, size, tier, tierFont, tierStep, width } = shape;
  const lines: TextLine[] = name.map((text, i) => ({
    ...{ text, font: nameFont, x, y: baseline + i * step },
    kind: known ? "name" : "fog",
  }));
  const last = baseline + (name.length - 1) * step + tierStep;
  lines.push({ text: tier, font: tierFont, x, y: last, kind: "tier" });
  return {
    ...{ lines, shown: name.join(" ") },
    ...{ left: x - width / 2, right: x + width / 2, top: (lines[0]?.y ?? 0) - 0.74 * size, bottom: last + 2 },
  };
}

const overlap = (a: TextBox, b: TextBox): number =>
  Math.max(0, Math.min(a.right, b.right) - Math.max(a.left, b.left) + 2) *
  Math.max(0, Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top));

/** How far a block may move from its place, px, the nearest first; sideways only where regions are small. */
const SHIFTS = [0, -3, 3, -6, 6, -9, 9, -12, 12];
const SIDEWAYS = [0, -8, 8, -16, 16];

export const compassSpot = ({ W, H }: Pick<MapScale, "W" | "H">): [x: number, y: number, r: number] =>
  H > 260 ? [W - 44, 50, 22] : [W - 30, 34, 14];

/** What the map's own title and compass cover. */
export function furniture(scale: MapScale): TextBox[] {
  const { W, H } = scale;
  const boxes: TextBox[] = [];
  if (W > 420 && H > 220) boxes.push({ left: 20, right: W > 700 ? 250 : 222, top: 18, bottom: 44 });
  const [x, y, r] = compassSpot(scale);
  boxes.push({ left: x - r, right: x + r, top: y - r - 10, bottom: y + r });
  return boxes;
}

/**
 * Places all names so that none lies on another: each one takes the best of its places in turn, until all rest. A
 * dungeon's name may also go to the other side of its door.
 */
export function placeTexts(spots: readonly Spot[], scale: MapScale, measure: Measure): TextBlock[] {
  const fixed = furniture(scale);
  const choices = spots.map((spot) => {
    const shape = shapeOf(spot, scale, measure);
    const places: { block: TextBlock; cost: number }[] = [];
    const add = (baseline: number, cost: number): void => {
      for (const aside of scale.compact ? SIDEWAYS : [0])
        for (const shift of SHIFTS)
          places.push({
            block: blockAt(spot, shape, baseline + shift, aside),
            cost: cost + (Math.abs(shift) + Math.abs(aside)) / 4,
          });
    };
    if (spot.node.masm) {
      const neighbour = spots.find(({ node }) => !node.masm && spot.node.liga.includes(node.id));
      const above = !!neighbour && neighbour.y > spot.y;
      add(doorBaseline(spot, shape, scale, above), 0);
      add(doorBaseline(spot, shape, scale, !above), 8);
    } else add(regionBaseline(spot, shape, scale), 0);
    return places;
  });
  const chosen = choices.map((places) => places[0]!);
  for (let round = 0; round < 12; round++) {
    let moved = false;
    choices.forEach((places, i) => {
      const price = ({ block, cost }: (typeof places)[number]): number => {
        let sum = cost;
        for (const box of fixed) sum += 4 * overlap(block, box);
        chosen.forEach((other, k) => {
          if (k !== i) sum += 4 * overlap(block, other.block);
        });
        const out = Math.max(0, 8 - block.top) + Math.max(0, block.bottom - scale.H + 8);
        return sum + 20 * out;
      };
      let best = chosen[i]!;
      let least = price(best);
      for (const place of places) {
        const cost = price(place);
        if (cost >= least - 1e-6) continue;
        least = cost;
        best = place;
        moved = true;
      }
      chosen[i] = best;
    });
    if (!moved) break;
  }
  return chosen.map(({ block }) => block);
}

const fontSize = ({ font }: TextLine): number => Number(/([\d.]+)px/.exec(font)?.[1]);

/**
 * The player's own sign lies on his land. The name makes way for it, up or down, whichever is nearer; a tier below it is
 * written beside it, on the side to which it leans.
 */
export function besideSign(
  block: TextBlock,
  sign: { x: number; y: number },
  size: number,
  measure: Measure,
): TextBlock {
  const names = block.lines.filter(({ kind }) => kind !== "tier");
  const apart = (line: TextLine): number => size + measure(line.text, line.font) / 2 + 2;
  const top = Math.min(...names.map((line) => line.y - 0.72 * fontSize(line)));
  const bottom = Math.max(...names.map(({ y }) => y));
  const covered = top < sign.y + size && bottom > sign.y - size && names.some((x) => Math.abs(x.x - sign.x) < apart(x));
  const up = sign.y - size - bottom;
  const down = sign.y + size - top;
  const rises = -up <= down;
  const lines = block.lines.map((line) => {
    const y = covered && !(rises && line.kind === "tier") ? line.y + (rises ? up : down) : line.y;
    const high = y - sign.y;
    const far = apart(line);
    if (line.kind !== "tier" || high < -size || high > 2 * size || Math.abs(line.x - sign.x) >= far)
      return { ...line, y };
    return { ...line, y, x: sign.x + (line.x > sign.x ? far : -far) };
  });
  return { ...block, lines };
}
