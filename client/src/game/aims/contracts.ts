/*
 * Draws the offers, moves accepted ones to the active list, tracks their progress and pays the
 * reward. The methods share one log in the character's state: `acceptQuest` takes an id out of
 * `offers` into `active`, and `turnInQuest` or `abandonQuest` removes it there. An entry's `got`
 * is raised by kills alone; progress in goods is worked out from the bag whenever asked, so it
 * falls again when they are used up. `questsTick` has to be called with the elapsed time for the
 * offers to change.
 */
import { feature } from "../../base/feature";
import { DENIED, GOLD, NEWS, QUIET, REFUSAL } from "../../base/text-colors";
import { ITEMS, QUEST_MAX_ACTIVE, QUEST_REFRESH, QUESTS, RECIPES } from "../../data/index";
import type { ItemStack, QuestDef } from "../../data/types";
import { openAreas, zoneArea } from "../../world/rules/areas";
import type { Game } from "../game";
import {
  canBeHunted,
  contractProgress,
  contractTier,
  deliverCount,
  drawOffers,
  goodsText,
  handIn,
  orderPieces,
  preyText,
  prizeText,
} from "../rules/aims/contract-rules";
import { fits } from "../rules/bag";
import { renown } from "../rules/renown";
import type { QuestLog } from "../types";

const DONE = "#9aff6a";

/** Chance that a great craft order also pays a scroll of its craft, by tier. */
const scrollChance = (tier: number): number => (tier >= 5 ? 0.5 : tier === 4 ? 0.2 : 0);

type ActiveContract = QuestLog["active"][number];

/** The town's contracts: hunts are counted, deliveries and craft orders are looked up in the bag. */
export const contractOps = feature({
  // Makes the log on first use. With `refreshT` at 0 the next tick draws the first offers.
  quests(): QuestLog {
    this.state.quests ??= { active: [], offers: [], refreshT: 0, done: 0 };
    return this.state.quests;
  },

  questTier(kind: string): number {
    return contractTier(kind as QuestDef["kind"], this.state, this.tutActive());
  },

  // Replaces the whole list and restarts the timer, also when called early. Contracts already
  // active, above the character's tier for their kind, or without prey in an open area are left
  // out.
  refreshQuestOffers(): string[] {
    const log = this.quests();
    const open = openAreas();
    const isOpen = (zone: { region?: string }): boolean => open.has(zoneArea(zone));
    const eligible = Object.entries(QUESTS).filter(
      ([id, quest]) =>
        quest.tier <= this.questTier(quest.kind) &&
        !log.active.some((entry) => entry.id === id) &&
        canBeHunted(quest, this.world.spawnZones, isOpen),
    );
    log.offers = drawOffers(eligible.map(([id]) => id));
    log.refreshT = QUEST_REFRESH;
    return log.offers;
  },

  questsTick(dt: number): void {
    const log = this.state.quests;
    // Reads the state directly, so ticking does not create a log for a character who has none.
    if (!log) return;
    log.refreshT -= dt;
    if (log.refreshT <= 0) this.refreshQuestOffers();
  },

  acceptQuest(id: string): boolean {
    const { ui } = this;
    const log = this.quests();
    const quest = QUESTS[id];
    // Both tests count: an inherited name such as `constructor` can find something in `QUESTS`,
    // but is not among the offers.
    if (!quest || !log.offers.includes(id)) {
      ui.log("Esse contrato não está disponível.", REFUSAL);
      return false;
    }
    if (log.active.length >= QUEST_MAX_ACTIVE) {
      ui.log(`Você já tem ${QUEST_MAX_ACTIVE} contratos ativos. Conclua ou desista de um.`, REFUSAL);
      return false;
    }
    // Entries are found by id, so one contract must not be active twice.
    if (log.active.some((entry) => entry.id === id)) return false;
    log.active.push({ id, got: 0 });
    log.offers = log.offers.filter((offer) => offer !== id);
    const { name, kind, n, targets } = quest;
    const task = kind === "kill" ? `abata ${preyText(n, targets)}` : `entregue ${goodsText(n, quest)}`;
    ui.log(`Contrato aceito: ${name} — ${task}.`, NEWS);
    this.sound.play("click");
    this.save();
    this.tutEvent("accept", { id });
    return true;
  },

  /** A kill by the player, by an animal of his, or by the friend whom `shared` names. Only the type is sure to be there. */
  onQuestKill(creature: { type: string; pos?: { x: number }; shared?: string }): void {
    // The guide and the stories hear of the kill whether or not a contract wants it.
    this.tutEvent("kill", { type: creature.type });
    this.chainKill(creature);
    // One kill counts for each active contract that names the type.
    for (const entry of this.quests().active) {
      const quest = QUESTS[entry.id];
      // Full contracts are skipped, so the completion is announced once: the fifth of five wolves
      // tells it, a sixth changes nothing. Contracts without targets are passed over too.
      if (!quest?.targets?.includes(creature.type) || entry.got >= quest.n) continue;
      entry.got++;
      const done = entry.got >= quest.n;
      const rest = done ? " — concluído! Volte à Intendente Maura." : "";
      const shared = creature.shared ? ` (abate de ${creature.shared})` : "";
      this.ui.log(`Contrato "${quest.name}": ${entry.got}/${quest.n}${shared}${rest}`, done ? DONE : NEWS);
      if (!done) continue;
      this.ui.toast(`Contrato concluído: ${quest.name}`);
      this.sound.play("skill");
    }
  },

  deliverCount(id: string): number {
    return deliverCount(this.state.inv, id);
  },

  craftOrderItems(quest: QuestDef): ItemStack[] {
    return orderPieces(this.state.inv, quest);
  },

  // An id without a definition has progress 0 instead of failing.
  questProgress({ id, got = 0 }: { id: string; got?: number }): number {
    const quest = QUESTS[id];
    return quest ? contractProgress(quest, this.state.inv, got) : 0;
  },

  questReady(entry: { id: string; got?: number }): boolean {
    const quest = QUESTS[entry.id];
    return !!quest && this.questProgress(entry) >= quest.n;
  },

  // Everything that can refuse comes before the first change, so a false answer leaves bag, gold
  // and log as they were.
  turnInQuest(id: string): boolean {
    const { state, ui } = this;
    const log = this.quests();
    const entry = log.active.find((one) => one.id === id);
    const quest = QUESTS[id];
    if (!entry || !quest) return false;
    if (!this.questReady(entry)) {
      tellMissing(this, quest, entry);
      return false;
    }
    if (quest.item) {
      // The goods that are handed in may make the room for the reward.
      const after = state.inv.map((stack) => ({ ...stack }));
      // A rehearsal on copied stacks: if the reward does not fit, the real goods have not been
      // touched.
      handIn(quest, after);
      if (!fits(after, [{ id: quest.item[0], qty: quest.item[1] }])) {
        ui.log("Mochila cheia — libere espaço para a recompensa.", DENIED);
        return false;
      }
    }
    // Must come before `receiveItem`, because the room was reckoned with these goods already gone.
    handIn(quest, state.inv);
    log.active = log.active.filter((one) => one !== entry);
    log.done++;
    this.earn(quest.gold);
    state.fame = renown(state.fame + quest.fame);
    state.karma = renown(state.karma + quest.karma);
    if (quest.item) this.receiveItem(...quest.item);
    payScroll(this, quest);
    const item = prizeText(quest.item, ", ");
    ui.log(`Contrato "${quest.name}" entregue: +${quest.gold} ouro, +${quest.fame} fama${item}.`, GOLD);
    ui.toast(`+${quest.gold} ouro`);
    this.sound.play("coin");
    ui.refresh();
    this.save();
    return true;
  },

  // Progress is lost with the entry, and the contract may be drawn again later. An id that is not
  // active is ignored.
  abandonQuest(id: string): void {
    const log = this.quests();
    if (!log.active.some((entry) => entry.id === id)) return;
    log.active = log.active.filter((entry) => entry.id !== id);
    this.ui.log(`Você desistiu do contrato "${QUESTS[id]?.name}".`, QUIET);
    this.save();
  },
});

/**
 * Expects a contract that is not ready, so at least one is missing: with 4 of 5 kills it says that
 * 1 is left.
 */
function tellMissing(game: Game, quest: QuestDef, entry: ActiveContract): void {
  const { kind, n, item_id = "" } = quest;
  if (kind === "kill") {
    const left = n - entry.got;
    game.ui.log(`Ainda ${left === 1 ? "falta" : "faltam"} ${left} para concluir.`, REFUSAL);
    return;
  }
  const missing = n - game.questProgress(entry);
  game.ui.log(`${missing === 1 ? "Falta" : "Faltam"} ${goodsText(missing, quest)}.`, REFUSAL);
  // More in the bag than counts means that some pieces do not qualify. With 10 wanted, 4 valid and
  // 6 bought, the player reads that 6 are missing and then why.
  if (kind === "deliver" && game.countItem(item_id) > game.deliverCount(item_id))
    game.ui.log("Itens comprados de mercador não valem para o contrato: colete, cace ou crie.", REFUSAL);
}

/**
 * Pays nothing below tier 4; from there the scroll comes with a chance of 0.2, and of 0.5 from
 * tier 5.
 */
function payScroll(game: Game, { kind, tier, item_id }: QuestDef): void {
  if (kind !== "craft" || tier < 4) return;
  // The craft is that of the first recipe which makes the ordered item. Without such a recipe the
  // key names no scroll, and the check below ends the matter.
  const skill = RECIPES.find((recipe) => recipe.out[0] === item_id)?.skill;
  const scroll = ITEMS[`poder_${skill}`];
  if (!scroll || Math.random() >= scrollChance(tier)) return;
  game.receiveItem(`poder_${skill}`);
  game.ui.log(`O cliente pagou também um ${scroll.name}!`, GOLD);
}
