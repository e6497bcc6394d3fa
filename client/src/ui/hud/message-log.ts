import { nowSeconds } from "../../base/clock";
import { writeStored } from "../../base/storage";
import { escapeHtml } from "../../base/text";
import { DENIED, QUIET, REFUSAL } from "../../base/text-colors";
import { byId, makeEl } from "../dom";
import { leavePlace } from "../input/gone-places";
import { hudFeature } from "./feature";

export const LOG_KEY = "tessmar_log";
const LOG_LIMIT = 50;
const STRIP_LIMIT = 3;
const CHAT_LIMIT = 6;
const HISTORY_LIMIT = 60;
/** Who only walks gains skill all the time. Such lines step back behind loot and warnings. */
const GAIN = /^Sua habilidade em .* subiu para |aumentou para \d+$/;
/** What tells only that something is not possible is said once in so long, ms; its figures may change. */
const REFUSALS: ReadonlySet<string> = new Set([QUIET, REFUSAL, DENIED]);
const AGAIN_MS = 6000;
/** So many of the newest lines are in sight. */
const IN_SIGHT = 5;
/** A story's text stays the last line for so long, and for so long after the last blow, seconds. */
const STORY_S = 8;
const AFTER_BLOW_S = 14;
/** Older messages stay open for so long after a touch, ms. */
const READ_MS = 8000;
/** A reader this close to the end, in px, follows new lines. */
const AT_END = 24;

export interface ChatEntry {
  name: string;
  text: string;
  color: string;
}

/** A line with what it is about, its figures left out, and when it was written, ms of the page's clock. */
interface LogLine extends HTMLElement {
  _about?: string;
  _at?: number;
}

const trim = (list: HTMLElement, limit: number): void => {
  while (list.childElementCount > limit) list.firstElementChild?.remove();
};

function appendLine(list: HTMLElement, className: string, markup: string, color: string): HTMLElement {
  const line = makeEl("div", className, markup);
  line.style.color = color;
  list.append(line);
  return line;
}

function lastAbout(list: HTMLElement, about: string): LogLine | null {
  for (let line = list.lastElementChild as LogLine | null; line; line = line.previousElementSibling as LogLine | null)
    if (line._about === about) return line;
  return null;
}

const chatMarkup = ({ name, text }: ChatEntry): string => `<b>${escapeHtml(name)}:</b> ${escapeHtml(text)}`;

const toEnd = (list: HTMLElement): void => {
  list.scrollTop = list.scrollHeight;
};

/** The newest lines stay in sight when the list gets narrower, or lower under a phone's keyboard. */
export const keepAtEnd = (list: HTMLElement): void => new ResizeObserver(() => toEnd(list)).observe(list);

export const messageLogOps = hudFeature({
  /** The story's text that stays the last line, and until which second of the page's clock. */
  _logStory: null as { line: HTMLElement; until: number } | null,

  /** Writes a line into the messages. `story` is a text to be read after the fight in which it came. */
  log(text: unknown, color = "#e8e2d0", story = false): void {
    const { log, btnLog } = this.el;
    const follow = log.scrollHeight - log.scrollTop - log.clientHeight < AT_END;
    const markup = escapeHtml(text);
    this.writeLogLine(String(text), markup, color, story);
    if (this.panelMode && this.panelMode !== "chat") {
      const line = appendLine(this.plog, "plogline", markup, color);
      trim(this.plog, STRIP_LIMIT);
      setTimeout(() => line.classList.add("fade"), 4000);
      setTimeout(() => line.remove(), 5000);
    }
    trim(log, LOG_LIMIT);
    if (follow) toEnd(log);
    if (!btnLog.classList.contains("hidden")) btnLog.classList.add("novo");
  },

  writeLogLine(text: string, markup: string, color: string, story: boolean): void {
    const { log } = this.el;
    const gain = GAIN.test(text);
    const about = text.replace(/\d+([.,]\d+)?/g, "#");
    const now = performance.now();
    const before = gain || REFUSALS.has(color) ? lastAbout(log, about) : null;
    if (before && gain) {
      // A gain takes the place of the last one of its skill.
      if ([...log.children].indexOf(before) >= log.childElementCount - IN_SIGHT) {
        before.innerHTML = markup;
        return;
      }
      before.remove();
    } else if (before && now - (before._at ?? 0) < AGAIN_MS) return;
    const line: LogLine = appendLine(log, gain ? "logline gain" : "logline", markup, color);
    line._about = about;
    line._at = now;

    const second = nowSeconds();
    if (story) {
      line.classList.add("story");
      this._logStory = { line, until: second + STORY_S };
    } else if (this._logStory) {
      const kept = this._logStory;
      if (second > kept.until) {
        this._logStory = null;
        kept.line.classList.remove("story");
      } else {
        kept.until = Math.max(kept.until, (this.game?.lastCombat ?? 0) + AFTER_BLOW_S);
        log.append(kept.line);
      }
    }
  },

  /** Timer of the older messages that a finger has opened; 0 while the box shows the newest ones only. */
  _logRead: 0,

  /** Lets a finger scroll through the messages, or gives their place back to the thumb that steers. */
  readLog(on: boolean): void {
    const { log } = this.el;
    clearTimeout(this._logRead);
    this._logRead = on ? window.setTimeout(() => this.readLog(false), READ_MS) : 0;
    log.parentElement?.classList.toggle("lendo", on);
    toEnd(log);
  },

  /** Whoever touches the messages reads on; a touch elsewhere ends it. */
  watchLogReader(): void {
    const { log } = this.el;
    window.addEventListener(
      "pointerdown",
      ({ target }) => {
        if (!this._logRead) return;
        if (target !== log && !log.contains(target as Node)) {
          this.readLog(false);
          return;
        }
        clearTimeout(this._logRead);
        this._logRead = window.setTimeout(() => this.readLog(false), READ_MS);
      },
      true,
    );
  },

  setLogOpen(open: boolean, silent = false): void {
    const { log, btnLog } = this.el;
    this.readLog(false);
    if (!open && !silent) leavePlace(log.getBoundingClientRect());
    log.parentElement?.classList.toggle("fechado", !open);
    btnLog.classList.toggle("hidden", open);
    btnLog.classList.remove("novo");
    if (open) toEnd(log);
    writeStored(LOG_KEY, open ? "1" : "0");
    if (!silent) this.game?.sound.play("click");
  },

  chatLine(name: string, text: string, color: string): void {
    const entry = { name, text, color };
    const line = appendLine(this.el.chatlog, "chatline", chatMarkup(entry), color);
    trim(this.el.chatlog, CHAT_LIMIT);
    setTimeout(() => line.classList.add("fade"), 15000);
    this.chatHistory.push(entry);
    if (this.chatHistory.length > HISTORY_LIMIT) this.chatHistory.shift();
    if (this.panelMode === "chat") this.renderChatHistory();
  },

  renderChatHistory(): void {
    const box = byId("chathist");
    if (!box) return;
    box.textContent = "";
    for (const entry of this.chatHistory) appendLine(box, "chatrow", chatMarkup(entry), entry.color);
    if (!this.chatHistory.length) box.append(makeEl("div", "muted", "Nenhuma mensagem ainda."));
    toEnd(box);
  },
});
