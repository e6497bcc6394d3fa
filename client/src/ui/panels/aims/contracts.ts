/*
 * Renders the contracts panel and passes its buttons on to the game. htmlQuests lists the running
 * contracts, then the offered ones, and ends with htmlChainOffers, which sets the running story
 * ahead of those on offer. Rows are put together by aimRow, which takes its parts as markup, so
 * escaping falls to the code that builds them. bindQuests needs the panel already written, since
 * it ties the marks on the buttons to game calls.
 */
import { escapeHtml } from "../../../base/text";
import { QUEST_MAX_ACTIVE, QUESTS, questDanger, VENDORS } from "../../../data";
import type { QuestDef } from "../../../data/types";
import { goodsText, orderTier, preyText } from "../../../game/rules/aims/contract-rules";
import { CHAINS, type ChainDef, chainStepText, STORY_REGION_NAMES } from "../../../game/rules/aims/stories";
import { marked, tierColor } from "../../help/lines";
import { hudFeature } from "../../hud/feature";
import { ICONS } from "../../icons/icon-set";
import { data, onData } from "../../markup";
import { aimRow, dangerBadge, payLine, small, whereLine } from "./rows";

/** Everything that some vendor sells: bought, it does not count for a delivery. */
const SHOP_ITEMS: ReadonlySet<string> = new Set(Object.values(VENDORS).flatMap(({ stock }) => stock));

/**
 * Returns markup in which names are already escaped. A kill names its prey, a craft is an order
 * with its tier in colour, and whatever else comes is a delivery, with a warning if some vendor
 * stocks the item.
 */
function goalText(quest: QuestDef): string {
  const { kind, n, targets, item_id = "" } = quest;
  if (kind === "kill") return `Abater ${escapeHtml(preyText(n, targets))}`;
  const goods = escapeHtml(goodsText(n, quest));
  if (kind !== "craft") return `Entregar ${goods}${SHOP_ITEMS.has(item_id) ? " (comprado de mercador não vale)" : ""}`;
  const tier = orderTier(quest);
  // The tier is looked for in text that is already escaped, so it must hold no character that
  // escaping changes. A replace with a string alters the first match only. Without mt the colour
  // is that of tier 1.
  return `Encomenda: ${goods.replace(tier, `<span${tierColor(quest.mt ?? 1)}>${tier}</span>`)}`;
}

const SCROLL = `<i class="micon svgi">${ICONS.scroll}</i>`;

const button = (control: string, text: string, off: boolean, look = "btn main"): string =>
  `<button type="button" class="${look}"${control}${off ? " disabled" : ""}>${text}</button>`;

const titleOf = (chain: ChainDef): string => escapeHtml(chain.name) + dangerBadge(chain.tier);

/**
 * Only a last step of kind kill names its prey, always as one; another kind, or a story without
 * steps, is told as the chest.
 */
function storyEnding({ steps }: ChainDef): string {
  const last = steps.at(-1);
  return last?.kind === "kill" ? `termina contra ${escapeHtml(preyText(1, last.targets))}` : "termina num baú guardado";
}

/** The board of Intendente Maura: contracts, and below them the stories of the region. */
export const contractPanelOps = hudFeature({
  questBadge(quest: QuestDef): string {
    return dangerBadge(questDanger(quest)) + (quest.pack ? ` <i class="qpack">em bando</i>` : "");
  },

  questIcon({ kind, item_id = "" }: QuestDef): string {
    return kind === "kill" ? `<i class="micon svgi">${ICONS.sword}</i>` : this.iconT(item_id);
  },

  htmlQuests(): string {
    const { game } = this;
    if (!game) return "";
    const log = game.quests();
    const full = log.active.length >= QUEST_MAX_ACTIVE;

    // An entry whose id QUESTS does not know yields an empty array and so no row, yet it still
    // counts in the number of active contracts and towards the limit.
    const active = log.active.flatMap((entry) => {
      const quest = QUESTS[entry.id];
      if (!quest) return [];
      const done = game.questProgress(entry);
      // With 3 of 5 done the count has the mid look and Entregar is disabled; from 5 of 5 on the
      // look is ok and the button works.
      const ready = done >= quest.n;
      const progress = marked(ready ? "ok" : "mid", `${done}/${quest.n}`);
      const lines = [small(`${goalText(quest)} — ${progress}`), whereLine(this.questWhere(quest)), payLine(quest)];
      const buttons =
        button(data("qpay", entry.id), "Entregar", !ready) + button(data("qdrop", entry.id), "Desistir", false, "btn");
      return aimRow(this.questIcon(quest), escapeHtml(quest.name) + this.questBadge(quest), lines, buttons);
    });
    const offers = log.offers.flatMap((id) => {
      const quest = QUESTS[id];
      if (!quest) return [];
      const lines = [
        small(escapeHtml(quest.desc)),
        small(goalText(quest)),
        whereLine(this.questWhere(quest)),
        payLine(quest),
      ];
      const title = escapeHtml(quest.name) + this.questBadge(quest);
      return aimRow(this.questIcon(quest), title, lines, button(data("qtake", id), "Aceitar", full));
    });
    // Seconds become minutes rounded up, so that a started minute still counts: 61 gives 2, 60
    // gives 1. A timer at or below zero gives 0.
    const minutes = Math.max(0, Math.ceil(log.refreshT / 60));
    return (
      `<div class="vtop"><span>Contratos ativos ${log.active.length}/${QUEST_MAX_ACTIVE} · concluídos ${log.done ?? 0}</span>` +
      `<b class="gold">${game.state.gold} ouro</b></div>` +
      (active.length ? `<h4>Seus contratos</h4><div class="rows">${active.join("")}</div>` : "") +
      `<h4>Contratos oferecidos (renovam em ${minutes} min)</h4>` +
      `<div class="rows">${offers.join("") || `<p class="cnote">Nenhum contrato no momento. Volte mais tarde.</p>`}</div>` +
      this.htmlChainOffers()
    );
  },

  htmlChainOffers(): string {
    const { game } = this;
    if (!game) return "";
    const current = game.chainCur();
    const rows = game.chainOffers().flatMap((id) => {
      const chain = CHAINS[id];
      if (!chain) return [];
      const region = STORY_REGION_NAMES[chain.region] ?? "";
      const lines = [
        small(escapeHtml(chain.desc)),
        small(`${chain.steps.length} passos · ${region}; ${storyEnding(chain)}`),
        payLine(chain.reward),
      ];
      return aimRow(SCROLL, titleOf(chain), lines, button(data("chstart", id), "Começar", !!current));
    });
    const running = CHAINS[current?.id ?? ""];
    const step = game.chainStep();
    // All three are needed: the player's progress, a known story and a current step. The step
    // index counts from 0, so index 0 is told as Passo 1. The row goes in front with unshift.
    if (current && running && step) {
      const told = `Passo ${current.step + 1}/${running.steps.length} — ${escapeHtml(step.title)}: ${escapeHtml(step.txt)}`;
      const lines = [
        small(told),
        small(escapeHtml(chainStepText(step, current.n))),
        this.chainWhereTxt(),
        payLine(running.reward),
      ];
      rows.unshift(
        aimRow(SCROLL, titleOf(running), lines, `<button type="button" class="btn" data-chsee>Ver</button>`),
      );
    }
    const none = `<p class="cnote">Nenhuma história nova para você agora. Volte mais tarde.</p>`;
    return (
      `<h4>Histórias da região (uma de cada vez, fora das ${QUEST_MAX_ACTIVE} vagas de contrato)</h4>` +
      `<div class="rows">${rows.join("") || none}</div>`
    );
  },

  bindQuests(panel: HTMLElement): void {
    const { game } = this;
    if (!game) return;
    // Each of these three runs inside panelAction with the id from the clicked button, and void
    // drops the result. Giving up stands apart below because it asks first, and a refusal changes
    // nothing.
    const act = (name: "qtake" | "qpay" | "chstart", action: (id: string) => unknown): void =>
      onData(panel, name, (id) => this.panelAction(() => void action(id)));
    act("qtake", (id) => game.acceptQuest(id));
    act("qpay", (id) => game.turnInQuest(id));
    act("chstart", (id) => game.chainStart(id));
    onData(panel, "qdrop", (id) => {
      if (confirm("Desistir deste contrato?")) this.panelAction(() => game.abandonQuest(id));
    });
    const see = panel.querySelector<HTMLElement>("[data-chsee]");
    if (see) see.onclick = () => this.openPanel("cadeia");
  },
});
