import type { Camera } from "three";
import { clamp } from "../../base/numbers";
import { colorHex, escapeHtml } from "../../base/text";
import { ROMAN, TIERS } from "../../data";
import type { Game, OverheadLabel } from "../../game/types";
import { makeEl } from "../dom";
import { hudFeature } from "./feature";
import { covers, moveClear, type Spot, viewport } from "./spacing";
import { percent, writeOwnClass, writeStyle, writeText } from "./writer";

/** A name tag on the page. Its bottom centre stands on the label's point. */
export interface LabelElement extends HTMLElement {
  /** Screen point and height, px: floating texts keep clear of it. */
  _ax: number;
  _ay: number;
  _lh: number;
  /** Where it was written last, tenths of a pixel. */
  _wx: number;
  _wy: number;
  /** What its name line shows. */
  _shown: Pick<OverheadLabel, "name" | "tier" | "mark" | "young">;
  /** The frame that listed it last. */
  _frame: number;
  /** Where it lies, and how far it has moved off its point, px. */
  _spot: Spot;
  _off: number;
  /** Whether it has no room, and so is but a hint. */
  _dim: boolean;
  /** Whether its creature is small in the picture: then so is the name. */
  _small: boolean;
  /** How much life its bar shows. */
  _part: number;
  _bub: HTMLElement;
  _ln: HTMLElement;
  _sub: HTMLElement;
  _hp: HTMLElement;
}

const NAME_HEIGHT = 17;
const SUB_HEIGHT = 14;
const BAR_HEIGHT = 10;
/** A creature lower than this in the picture, px, has a small name; one that grows keeps it for some px more. */
const SMALL = 36;
const SMALLER = 0.78;
/** Half the width of a letter of the name, px, of one of the line below it, and of a badge. */
const HALF_LETTER = 3.6;
const HALF_SUB_LETTER = 3;
const HALF_BADGE = 11;
/** Half the width of a target's bar, px. */
const HALF_BAR = 30;
/** How far plates rise over one another, px. Beyond that the later one fades. */
const HIGHEST = 34;
const GAP = 2;
/** Metres: a standing person, and half his width with arms and shield. */
const TALL = 1.9;
const HALF_WIDE = 0.45;
/** How far beyond the screen's edge a tag is still kept, in device coordinates. */
const KEEP = 1.2;

let frame = 0;
const _placed: Spot[] = [];
let placed = 0;
const _body: Spot = { x: 0, y: 0, halfWidth: 0, half: 0 };
/** The hero, the objective and the messages. */
const _boxes: Spot[] = [];

function createLabel(): LabelElement {
  const label = makeEl(
    "div",
    "label",
    `<div class="bub hidden"></div><div class="ln"></div><div class="lsub"></div><div class="lhp hidden"><i></i></div>`,
  ) as unknown as LabelElement;
  const [bubble, name, sub, bar] = label.children as unknown as HTMLElement[];
  return Object.assign(label, {
    _ax: 0,
    _ay: 0,
    _lh: 0,
    _wx: Number.NaN,
    _wy: Number.NaN,
    _shown: { name: "" },
    _frame: 0,
    _spot: { x: 0, y: 0, halfWidth: 0, half: 0 },
    _off: Number.NaN,
    _dim: false,
    _small: false,
    _part: Number.NaN,
    _bub: bubble,
    _ln: name,
    _sub: sub,
    _hp: bar,
  });
}

/** The name with its badges. Colours come from data and go in as numbers. */
function nameMarkup({ name, tier, mark, young }: OverheadLabel): string {
  const badge = (className: string, text: string, color: string) =>
    `<b class="${className}" style="--c:${color}">${text}</b>`;
  return (
    (tier ? badge("ltier", ROMAN[tier] ?? "", colorHex(TIERS[tier]?.color ?? 0)) : "") +
    escapeHtml(name) +
    (mark ? badge("lmark", "Marcado", colorHex(mark)) : "") +
    (young ? badge("lmark lyoung", "Protegido", "#a9bccb") : "")
  );
}

function writeLabel(label: LabelElement, entry: OverheadLabel): void {
  const { _shown: shown } = label;
  const { name, tier, mark, young } = entry;
  if (name !== shown.name || tier !== shown.tier || mark !== shown.mark || young !== shown.young) {
    Object.assign(shown, { name, tier, mark, young });
    label._ln.innerHTML = nameMarkup(entry);
  }
  writeStyle(label._ln, "color", entry.color);
  writeText(label._sub, entry.sub ?? "");
  const bar = entry.hp !== undefined && entry.hp !== null;
  writeOwnClass(label._hp, "hidden", !bar);
  if (bar && entry.hp !== label._part) {
    label._part = entry.hp as number;
    writeStyle(label._hp.firstElementChild as HTMLElement, "width", percent(label._part));
  }
  writeOwnClass(label, "tgt", !!entry.target);
  const size = label._small ? SMALLER : 1;
  label._lh = NAME_HEIGHT * size + (entry.sub ? SUB_HEIGHT : 0) + (bar ? BAR_HEIGHT : 0);
  const wide = entry.name.length * HALF_LETTER + (entry.tier ? HALF_BADGE : 0);
  label._spot.halfWidth = size * Math.max(HALF_BAR, wide, (entry.sub ?? "").length * HALF_SUB_LETTER);
  label._spot.half = label._lh / 2;
  writeOwnClass(label._bub, "hidden", !entry.bubble);
  if (entry.bubble) writeText(label._bub, entry.bubble);
}

/** Writing a place makes several texts: only a plate that has moved is worth them. */
function moveLabel(label: LabelElement): void {
  const x = Math.round(10 * label._ax);
  const y = Math.round(10 * label._ay);
  if (x === label._wx && y === label._wy) return;
  label._wx = x;
  label._wy = y;
  label.style.transform = `translate(${x / 10}px, ${y / 10}px) translate(-50%, -100%)`;
}

/** Moves a plate up until it covers none of those already placed. Answers whether it found room. */
function rise(spot: Spot): boolean {
  const { y } = spot;
  for (let tries = 0; tries < 4; tries++) {
    let i = 0;
    while (i < placed && !covers(_placed[i]!, spot)) i++;
    if (i === placed) return true;
    const other = _placed[i]!;
    spot.y = other.y - other.half - spot.half - GAP;
    if (y - spot.y > HIGHEST) break;
  }
  spot.y = y;
  return false;
}

/** How far a plate may sink to come out from under a box of the HUD, px. */
const DEEPEST = 60;

/** Moves a plate under the lower edge of a box that hides it. */
function sinkBelow(spot: Spot, box: Spot): void {
  const below = box.y + box.half + spot.half + GAP;
  if (covers(spot, box) && below - spot.y <= DEEPEST) spot.y = below;
}

/** How far a name may go from its bearer's feet to be on neither the hero nor a box of the HUD, px. */
const FARTHEST = 120;

/** The plate that a text covers, or will cover when it rises by so many more pixels. */
export function plateBefore(text: Spot, ahead: number): Spot | null {
  for (let i = 0; i < placed; i++) {
    const plate = _placed[i]!;
    const above = text.y - plate.y;
    const near = plate.half + text.half;
    if (above > -near && above < near + ahead && Math.abs(text.x - plate.x) < plate.halfWidth + text.halfWidth)
      return plate;
  }
  return null;
}

/** The plates of this frame, but the player's own. */
export function addPlates(list: Spot[]): void {
  for (let i = 0; i < placed; i++) list.push(_placed[i]!);
}

export const labelOps = hudFeature({
  /** Places the tags that the game lists now, and removes those that it no longer lists or shows. */
  drawLabels(game: Game, camera: Camera): void {
    const { v, labelEls, heroSpot, objectiveSpot, logSpot, progressSpot } = this;
    _boxes[0] = heroSpot;
    _boxes[1] = objectiveSpot;
    _boxes[2] = logSpot;
    const { width, height } = viewport;
    this.placeHero(game, camera);
    frame++;
    placed = 0;
    if (progressSpot.half > 0) _placed[placed++] = progressSpot;
    let own: LabelElement | undefined;
    let ownCovers = false;
    for (const entry of game.labels(this.labelBuf)) {
      v.copy(entry.pos).project(camera);
      if (v.z > 1 || Math.abs(v.x) > KEEP || Math.abs(v.y) > KEEP) continue;
      let label = labelEls.get(entry.key);
      if (!label) {
        label = createLabel();
        this.el.labels.append(label);
        labelEls.set(entry.key, label);
      }
      label._frame = frame;
      if (entry.tier && entry.feet !== undefined) {
        const tall = ((entry.pos.y - entry.feet) * 2 * heroSpot.half) / TALL;
        const small = tall < SMALL + (label._small ? 4 : 0);
        if (small !== label._small) writeOwnClass(label, "small", small);
        label._small = small;
      }
      writeLabel(label, entry);
      const { _spot: spot } = label;
      const bottom = ((1 - v.y) / 2) * height;
      spot.x = ((v.x + 1) / 2) * width;
      // Whoever is in the picture has his whole name there.
      if (Math.abs(v.x) < 1) spot.x = clamp(spot.x, spot.halfWidth + GAP, width - spot.halfWidth - GAP);
      spot.y = bottom - spot.half;
      if (entry.key === "me") {
        own = label;
      } else {
        // In a fight the objective is gone, and the eye is on the fighters.
        const calm = game.inCombatT <= 0;
        const hidden = calm && (covers(spot, objectiveSpot) || covers(spot, logSpot));
        // Who stands before the hero wears his plate at his feet while it would cover him; so does who has his head under
        // the objective or the messages.
        if (entry.feet !== undefined && (hidden || covers(spot, heroSpot))) {
          v.copy(entry.pos).setY(entry.feet).project(camera);
          spot.y = ((1 - v.y) / 2) * height + spot.half + GAP;
          if (hidden) sinkBelow(spot, objectiveSpot);
          if (hidden) sinkBelow(spot, logSpot);
          // The feet of who stands behind the hero are where her face is: then it lies right over her head.
          if (calm && covers(spot, heroSpot)) moveClear(spot, _boxes, FARTHEST);
        }
        const dim = !rise(spot) && !entry.target;
        if (dim !== label._dim) writeOwnClass(label, "dim", dim);
        label._dim = dim;
        _placed[placed++] = spot;
        _body.x = spot.x;
        _body.y = bottom + heroSpot.half;
        _body.half = heroSpot.half;
        _body.halfWidth = heroSpot.halfWidth;
        ownCovers ||= !!own && (covers(own._spot, spot) || covers(own._spot, _body));
      }
      // Plates glide apart; only a long way is jumped.
      const off = spot.y + spot.half - bottom;
      label._off = Math.abs(off - label._off) < HIGHEST ? label._off + 0.3 * (off - label._off) : off;
      label._ax = spot.x;
      label._ay = bottom + label._off;
      moveLabel(label);
    }
    // Everybody knows his own name: it gives way to a fight, to whoever stands behind it, and to the objective.
    if (own) {
      const goal = covers(own._spot, this.objectiveSpot) || covers(own._spot, this.arrowSpot);
      writeOwnClass(own, "unnamed", ownCovers || game.inCombatT > 0 || goal);
    }
    for (const [key, label] of labelEls) {
      if (label._frame === frame) continue;
      label.remove();
      labelEls.delete(key);
    }
  },

  placeHero({ pos }: Game, camera: Camera): void {
    const { v, heroSpot } = this;
    v.copy(pos).project(camera);
    const feet = ((1 - v.y) / 2) * viewport.height;
    heroSpot.x = ((v.x + 1) / 2) * viewport.width;
    v.copy(pos)
      .setY(pos.y + TALL)
      .project(camera);
    const head = ((1 - v.y) / 2) * viewport.height;
    heroSpot.y = (feet + head) / 2;
    heroSpot.half = (feet - head) / 2;
    heroSpot.halfWidth = ((feet - head) / TALL) * HALF_WIDE;
  },
});
