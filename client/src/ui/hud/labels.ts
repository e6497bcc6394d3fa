import type { Camera } from "three";
import { colorHex, escapeHtml } from "../../base/text";
import { ROMAN, TIERS } from "../../data";
import type { Game, OverheadLabel } from "../../game/types";
import { makeEl } from "../dom";
import { hudFeature } from "./feature";
import { percent, writeClass, writeStyle, writeText } from "./writer";

/** A name tag on the page. Its bottom centre stands on the label's point. */
export interface LabelElement extends HTMLElement {
  /** Screen point and height, px: floating texts keep clear of it. */
  _ax: number;
  _ay: number;
  _lh: number;
  /** What its name line shows. */
  _nk: string;
  /** The frame that listed it last. */
  _frame: number;
  _bub: HTMLElement;
  _ln: HTMLElement;
  _sub: HTMLElement;
  _hp: HTMLElement;
}

const NAME_HEIGHT = 17;
const SUB_HEIGHT = 14;
const BAR_HEIGHT = 10;
/** How far beyond the screen's edge a tag is still kept, in device coordinates. */
const KEEP = 1.2;

let frame = 0;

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
    _nk: "",
    _frame: 0,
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
  const key = `${entry.name}|${entry.tier ?? 0}|${entry.mark ?? 0}|${entry.young ? 1 : 0}`;
  if (key !== label._nk) {
    label._nk = key;
    label._ln.innerHTML = nameMarkup(entry);
  }
  writeStyle(label._ln, "color", entry.color);
  writeText(label._sub, entry.sub ?? "");
  const bar = entry.hp !== undefined && entry.hp !== null;
  writeClass(label._hp, "hidden", !bar);
  if (bar) writeStyle(label._hp.firstElementChild as HTMLElement, "width", percent(entry.hp as number));
  writeClass(label, "tgt", !!entry.target);
  label._lh = NAME_HEIGHT + (entry.sub ? SUB_HEIGHT : 0) + (bar ? BAR_HEIGHT : 0);
  writeClass(label._bub, "hidden", !entry.bubble);
  if (entry.bubble) writeText(label._bub, entry.bubble);
}

export const labelOps = hudFeature({
  /** Places the tags that the game lists now, and removes those that it no longer lists or shows. */
  drawLabels(game: Game, camera: Camera): void {
    const { v, labelEls } = this;
    frame++;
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
      label._ax = ((v.x + 1) / 2) * innerWidth;
      label._ay = ((1 - v.y) / 2) * innerHeight;
      const at = `${label._ax.toFixed(1)}px, ${label._ay.toFixed(1)}px`;
      writeStyle(label, "transform", `translate(${at}) translate(-50%, -100%)`);
      writeLabel(label, entry);
    }
    for (const [key, label] of labelEls) {
      if (label._frame === frame) continue;
      label.remove();
      labelEls.delete(key);
    }
  },
});
