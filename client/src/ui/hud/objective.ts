import { clamp } from "../../base/numbers";
import type { Game } from "../../game/game";
import { DIARIO_GOALS } from "../../game/rules/aims/diary-goals";
import { TUT_STEPS } from "../../game/rules/aims/guide-steps";
import { CHAINS } from "../../game/rules/aims/stories";
import { restartAnimation } from "../dom";
import { leavePlace } from "../input/gone-places";
import { hudFeature } from "./feature";
import { covers, type Spot, viewport } from "./spacing";
import { writeClass, writeText } from "./writer";

/** The one thing that the player is told to do next, under his portrait, and the arrow that shows the way. */

interface Objective {
  /** What it is: a step of the guide, of a story, or a goal of the diary. */
  form: "guide" | "story" | "diary";
  /** Changes with everything that is shown; its first letter tells the form. */
  key: string;
  /** Changes with the objective alone. */
  kind: string;
  step: number;
  of: number;
  text: string;
}

const HEADS = { guide: "Primeiros passos", story: "História", diary: "Diário" };

/** How long the question whether to dismiss the guide stands, ms. */
const ARMED_MS = 3000;
/** A page lower than this, px, has no room for the box in the long run: it folds after so long, ms. */
const LOW_PAGE = 340;
const READ_MS = 10_000;
/** The arrow is for what is farther away than this, m. */
const ARROW_FROM = 7;
/** What lies over the picture, and how high the goal is looked for, m: where a person's face is. */
const OVER_THE_GAME = "#pframe, #tutobj, #partyframe, #topright, #menubar, #log, #actions > *";
const FACE = 1.5;
/** The arrow turns in steps of 1/50 rad. */
const TURN_STEPS = 50;
/** How far from the middle of the page it stands, px, and how far while it would lie on the objective's text. */
const ARROW_OUT = 104;
const ARROW_IN = 62;
/** Where the objective covers that place too, it goes so many radians round the hero. */
const ARROW_ASIDE = [0, 0.2, -0.2, 0.4, -0.4, 0.6, -0.6, 0.8, -0.8, 1, -1, 1.2, -1.2];

function placeArrow(spot: Spot, angle: number, out: number): void {
  spot.x = viewport.width / 2 + out * Math.cos(angle);
  spot.y = viewport.height / 2 + out * Math.sin(angle);
}

/**
 * Places the arrow that points in a direction where the objective does not cover it: on the outer ring, which answers
 * null, or on the inner one, which answers by how much it went round.
 */
export function besideObjective(spot: Spot, angle: number, box: Spot): number | null {
  placeArrow(spot, angle, ARROW_OUT);
  if (!covers(spot, box)) return null;
  for (const aside of ARROW_ASIDE) {
    placeArrow(spot, angle + aside, ARROW_IN);
    if (!covers(spot, box)) return aside;
  }
  placeArrow(spot, angle, ARROW_IN);
  return 0;
}

function objectiveOf(game: Game, armed: boolean): Objective | null {
  if (game.state.ghost) return null;
  const step = game.tutStep();
  if (step) {
    const { tut } = game.state;
    const count = step.n > 1 ? ` (${tut.n}/${step.n})` : "";
    const text = step.txt(game);
    return {
      form: "guide",
      key: `g|${tut.step}|${tut.n}|${armed ? 1 : 0}|${text}`,
      kind: `g${tut.step}`,
      step: tut.step,
      of: TUT_STEPS.length,
      text: armed ? "Toque no × de novo para dispensar o guia" : text + count,
    };
  }
  const story = game.chainCur();
  if (story && game.chainStep()) {
    const { id, step: at, n } = story;
    const of = CHAINS[id]?.steps.length ?? 1;
    return { form: "story", key: `c|${id}|${at}|${n}`, kind: `c${id}${at}`, step: at + 1, of, text: game.chainText() };
  }
  if (!game.diarioShown()) return null;
  const got = Object.keys(game.diario().got).length;
  const text = game.diarioText();
  return { form: "diary", key: `d|${got}|${text}`, kind: `d${got}`, step: got, of: DIARIO_GOALS.length, text };
}

/** In a fight the way on can wait: what shows it would lie on foes and their names. And so it can while he falls. */
const canWait = ({ inCombatT, dyingT }: Game): boolean => dyingT > 0 || inCombatT > 0;

export const objectiveOps = hudFeature({
  _tutArm: 0,
  _tutKey: null as string | null,
  _tutAng: null as number | null,

  /** What the box showed last. */
  _tutTipo: "",
  /** The box was opened for a beginner; from then on the player opens and closes it. */
  _tutOpened: false,
  /** Timer that folds it on a low page, and whether it was folded so: then each new step opens it again. */
  _tutFold: 0,
  _tutFolded: false,
  /** The guide's line that stands there, and its count: while they hold, nothing has to be put together. */
  _tutLine: "",
  _tutCount: 0,

  /** The goal stands in the picture, and nothing over it. */
  _goalSeen: true,

  /** Looks whether the player can see his goal. It asks the page for places: not for every frame. */
  lookForGoal({ tutTarget: to, world, camera }: Game): void {
    if (!to) return;
    const { v } = this;
    v.set(to.x, world.heightAt(to.x, to.z) + FACE, to.z).project(camera);
    const x = ((v.x + 1) / 2) * viewport.width;
    const y = ((1 - v.y) / 2) * viewport.height;
    this._goalSeen =
      Math.max(Math.abs(v.x), Math.abs(v.y)) < 1 &&
      [...this.root.querySelectorAll(OVER_THE_GAME)].every((part) => {
        const { left, right, top, bottom } = part.getBoundingClientRect();
        return x < left || x > right || y < top || y > bottom;
      });
  },

  /** Shows the objective. The page is written only when something about it changed. */
  tutRefresh(): void {
    const { game } = this;
    if (!game) return;
    writeClass(this.el.tutobj, "fight", canWait(game));
    const armed = !!this._tutArm && performance.now() - this._tutArm < ARMED_MS;
    const line = game.state.ghost ? undefined : game.tutStep()?.txt(game);
    const count = game.state.tut.n;
    if (line && !armed && this._tutKey && line === this._tutLine && count === this._tutCount) return;
    this._tutLine = line ?? "";
    this._tutCount = count;
    const objective = objectiveOf(game, armed);
    const key = objective?.key ?? "";
    if (key === this._tutKey) return;
    this._tutKey = key;

    const { tutobj, btnDiario } = this.el;
    const form = objective?.form;
    for (const element of [tutobj, btnDiario]) {
      element.classList.toggle("hidden", !objective);
      element.classList.toggle("dia", form === "diary");
      element.classList.toggle("cad", form === "story");
    }
    document.body.classList.toggle("tut", !!objective);
    const kind = objective?.kind ?? "";
    if (form === "guide" && (!this._tutOpened || (this._tutFolded && kind !== this._tutTipo))) this.openObjective(true);
    if (objective && kind !== this._tutTipo && !tutobj.classList.contains("aberto")) btnDiario.classList.add("novo");
    this._tutTipo = kind;
    if (form !== "guide" && form !== "story") this.hideArrow();
    const counter = objective ? `${objective.step}/${objective.of}` : "";
    writeText(btnDiario.querySelector("small") as HTMLElement, counter);
    if (!objective) return;

    const part = (selector: string): HTMLElement => tutobj.querySelector(selector) as HTMLElement;
    const head = part(".tuthead");
    head.firstChild!.textContent = `${HEADS[objective.form]} `;
    writeText(head.querySelector("b") as HTMLElement, counter);
    writeText(part(".tuttx"), objective.text);
    part(".tutbar i").style.width = `${clamp(Math.round((objective.step / objective.of) * 100), 4, 100)}%`;
    const dismiss = form === "guide" ? "Dispensar o guia" : "Ocultar o Diário";
    const close = part("#tutx");
    close.title = dismiss;
    close.ariaLabel = dismiss;
    tutobj.classList.toggle("arm", form === "guide" && armed);
  },

  /** Every frame while a guide or a story leads somewhere. */
  tutArrow(game: Game): void {
    const { tutTarget: to, pos } = game;
    const dx = to ? to.x - pos.x : 0;
    const dz = to ? to.z - pos.z : 0;
    // Seen at a gate on the way, or hidden from the player, it is not reached yet.
    const near = dx * dx + dz * dz <= ARROW_FROM * ARROW_FROM && game.tutStraight && this._goalSeen;
    if (!to || near || this.panelMode || game.state.ghost || canWait(game)) {
      this.hideArrow();
      return;
    }
    // A whole number: a fraction would leave garbage in every frame.
    const turn = Math.round(Math.atan2(dz, dx) * TURN_STEPS) | 0;
    if (turn === this._tutAng) return;
    const { arrowSpot, el } = this;
    const { tutarrow } = el;
    if (this._tutAng === null) tutarrow.classList.remove("hidden");
    this._tutAng = turn;
    const angle = turn / TURN_STEPS;
    const aside = besideObjective(arrowSpot, angle, this.objectiveSpot);
    tutarrow.style.transform =
      aside === null
        ? `rotate(${angle}rad) translateX(${ARROW_OUT}px)`
        : `rotate(${angle + aside}rad) translateX(${ARROW_IN}px) rotate(${-aside}rad)`;
  },

  hideArrow(): void {
    if (this._tutAng !== null) this.el.tutarrow.classList.add("hidden");
    this._tutAng = null;
    this.arrowSpot.x = -999;
  },

  openObjective(open: boolean): void {
    const { tutobj, btnDiario } = this.el;
    this._tutOpened = true;
    tutobj.classList.toggle("aberto", open);
    btnDiario.classList.toggle("on", open);
    btnDiario.classList.remove("novo");
    clearTimeout(this._tutFold);
    this._tutFolded = false;
    if (!open || viewport.height >= LOW_PAGE) return;
    this._tutFold = window.setTimeout(() => {
      this.openObjective(false);
      this._tutFolded = true;
    }, READ_MS);
  },

  setupObjective(): void {
    const { tutobj, btnDiario, tutarrow, log, progress } = this.el;
    const inForm = (form: "cad" | "dia"): boolean => tutobj.classList.contains(form);
    const redraw = (): void => {
      this._tutKey = null;
      this.tutRefresh();
    };

    btnDiario.onclick = () => {
      this.openObjective(!tutobj.classList.contains("aberto"));
      this.game?.sound.play("click");
    };
    // Told after the page was laid out: nobody has to ask for the box's place in a frame.
    const measure = (element: Element, spot: Spot): void => {
      const { left, top, width, height } = element.getBoundingClientRect();
      const half = height / 2;
      const halfWidth = width / 2;
      Object.assign(spot, { x: left + halfWidth, y: top + half, halfWidth, half });
    };
    const watcher = new ResizeObserver(() => {
      measure(tutobj, this.objectiveSpot);
      measure(log, this.logSpot);
      measure(progress, this.progressSpot);
      // The arrow is placed anew.
      if (this._tutAng !== null) this._tutAng = Number.NaN;
    });
    watcher.observe(tutobj);
    watcher.observe(log);
    watcher.observe(progress);
    watcher.observe(document.body);
    const dismiss = tutobj.querySelector<HTMLElement>("#tutx");
    dismiss?.addEventListener("pointerdown", (event) => {
      event.stopPropagation();
      if (inForm("dia")) {
        this.game?.diarioHide(true);
      } else if (inForm("cad")) {
        this.openPanel("cadeia");
      } else if (this._tutArm && performance.now() - this._tutArm < ARMED_MS) {
        this._tutArm = 0;
        this.game?.tutSkip();
      } else {
        // The first tap only asks; the question goes away by itself. The second one of a double tap is no answer.
        this._tutArm = performance.now();
        leavePlace(dismiss.getBoundingClientRect());
        redraw();
        setTimeout(redraw, ARMED_MS + 100);
      }
    });
    tutobj.onclick = (event) => {
      if (dismiss?.contains(event.target as Node)) return;
      if (inForm("dia")) {
        this.openPanel("diario");
      } else if (inForm("cad")) {
        this.openPanel("cadeia");
      } else if (this.game?.tutActive()) {
        restartAnimation(tutarrow, "pulse");
        if (this.game.tutTarget) this.toast(this._tutAng === null ? "O destino está à vista" : "Siga a seta dourada");
      }
    };
  },
});
