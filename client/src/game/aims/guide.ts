import { feature } from "../../base/feature";
import type { GroundPoint } from "../../base/points";
import { NEWS, QUIET } from "../../base/text-colors";
import { nameOfItem } from "../../data/names";
import { wayTo } from "../../world/rules/ways";
import type { Game } from "../game";
import { TUT_DONE_STEP } from "../rules/aims/guide-record";
import { type GuideEvent, type GuideStep, TUT_STEPS } from "../rules/aims/guide-steps";

const NOTE = "#e8d49a";

/** Seconds between two searches for what the arrow points at, and between two looks at the diary's goals. */
const SEARCH_PERIOD = 0.5;
const DIARY_PERIOD = 2;

/** The first steps of a new player, and the clock of his play. */
export const guideOps = feature({
  /** The point that the golden arrow shows, and the seconds until it is looked for again. */
  tutTarget: null as GroundPoint | null,
  tutTargetT: 0,
  /** That point is where it leads, and not a gate or a corner on the way. */
  tutStraight: true,
  diarioT: 0,
  /** The goals that the character brought with him were noted. */
  diarioRead: false,

  tutActive(): boolean {
    const { tut } = this.state;
    return !!tut && !tut.done && !tut.off;
  },

  tutStep(): GuideStep | null {
    return this.tutActive() ? (TUT_STEPS[this.state.tut.step - 1] ?? null) : null;
  },

  tutText(): string {
    return this.tutStep()?.txt(this) ?? "";
  },

  /** Tells the guide what happened; answers whether it counted. */
  tutEvent(event: string, payload: GuideEvent = {}, n = 1): boolean {
    const step = this.tutStep();
    if (!step?.on.includes(event) || (step.counts && !step.counts(payload))) return false;
    const { tut } = this.state;
    tut.n = Math.min(step.n, tut.n + n);
    if (tut.n >= step.n) this.tutAdvance();
    else {
      this.ui.log(`Primeiros passos: ${tut.n}/${step.n}`, NOTE);
      this.ui.tutRefresh();
    }
    return true;
  },

  /** Pays for the step that is done, and for those after it that the player has done already. */
  tutAdvance(): void {
    const { ui } = this;
    const { tut } = this.state;
    const prizes: string[] = [];
    let gold = 0;
    do {
      const step = this.tutStep();
      if (!step) return;
      gold += step.prize?.gold ?? 0;
      prizes.push(...payPrize(this, step));
      tut.step++;
      tut.n = 0;
      if (tut.step >= TUT_DONE_STEP) tut.done = true;
    } while (this.tutStep()?.met?.(this));
    this.tutTargetT = 0;
    this.tutTarget = null;
    if (gold) prizes.unshift(`${gold} de ouro`);
    const paid = prizes.join(", ");
    if (tut.done) {
      ui.log(
        `Primeiros passos concluídos${paid && ` (+${paid})`}. Próxima caçada: goblins e lobos, a 110–170 m da vila (antes deles, javalis e goblins batedores, a 75–125 m). Os orcs e o cemitério vêm depois (combate 50).`,
        NEWS,
      );
      this.diarioCheck(true);
      const goal = this.diarioNext();
      if (goal)
        ui.log(`Diário de metas aberto (toque no quadro do objetivo para ver todas). 1ª meta: ${goal.txt}.`, NOTE);
      ui.toast("Primeiros passos concluídos");
    } else {
      ui.log(`Passo concluído${paid && `: +${paid}`}. Agora: ${this.tutText()}.`, NEWS);
      ui.toast(`Primeiros passos ${tut.step}/${TUT_STEPS.length}`);
    }
    this.sound.play("skill");
    this.save();
    ui.tutRefresh();
  },

  tutSkip(): void {
    const { tut } = this.state;
    if (!this.tutActive()) return;
    tut.off = true;
    this.save();
    this.ui.tutRefresh();
    this.ui.log("Guia de primeiros passos dispensado. Para retomar: Configurações → Jogo.", QUIET);
  },

  /** Goes on where the guide was dismissed; a finished one begins again. */
  tutResume(): void {
    this.state.tut ??= { step: 1, n: 0, t: 0 };
    const { tut } = this.state;
    if (tut.done || tut.step >= TUT_DONE_STEP) {
      tut.step = 1;
      tut.n = 0;
    }
    delete tut.done;
    delete tut.off;
    delete tut.antigo;
    this.tutTargetT = 0;
    if (this.tutStep()?.met?.(this)) {
      this.tutAdvance();
      return;
    }
    this.save();
    this.ui.tutRefresh();
    this.ui.log(`Primeiros passos ${tut.step}/${TUT_STEPS.length}: ${this.tutText()}.`, NEWS);
  },

  tutTick(dt: number): void {
    const { state } = this;
    state.playT = (state.playT ?? 0) + dt;
    this.diarioT -= dt;
    if (this.diarioT <= 0) {
      this.diarioT = DIARY_PERIOD;
      const quiet = !this.diarioRead;
      this.diarioRead = true;
      this.diarioCheck(quiet);
    }
    const guided = this.tutActive();
    if (guided) state.tut.t += dt;
    else if (!this.chainStep()) {
      this.tutTarget = null;
      return;
    }
    this.tutTargetT -= dt;
    if (this.tutTargetT > 0) return;
    this.tutTargetT = SEARCH_PERIOD;
    // A stored character may stand before a step that he has done.
    if (this.tutStep()?.met?.(this)) this.tutAdvance();
    else {
      const to = guided ? this.tutFindTarget() : this.chainTarget();
      this.tutTarget = to && wayTo(to, this.pos);
      this.tutStraight = this.tutTarget === to;
    }
  },

  tutFindTarget(): GroundPoint | null {
    return this.tutStep()?.where(this) ?? null;
  },
});

/** Hands over a step's prize; answers what it was besides gold, as the log says it. */
function payPrize(game: Game, { prize }: GuideStep): string[] {
  const paid: string[] = [];
  if (prize?.gold) game.earn(prize.gold);
  if (prize?.item) {
    const [id, qty] = prize.item;
    game.receiveItem(id, qty);
    paid.push(`${qty}x ${nameOfItem(id)}`);
  }
  if (prize?.diary) game.diario();
  return paid;
}
