/*
 * No contract can be offered, accepted or completed through these methods: the player's actions
 * show the hint, and the kill and tick hooks do nothing. The quest log and the count of
 * deliverable items already work on the game's state.
 */
import type { Vector3 } from "three";
import { feature } from "../../base/feature";
import type { CreatureDef, ItemStack, QuestDef } from "../../data/types";
import type { QuestLog } from "../types";
import { notYet } from "./not-yet";

/** Until the town's contracts are drawn, counted and paid. */
export const contractOps = feature({
  quests(): QuestLog {
    // A missing log is created once and kept, so whoever changes the returned object changes the
    // state itself.
    this.state.quests ??= { active: [], offers: [], refreshT: 0, done: 0 };
    return this.state.quests;
  },
  questTier(_kind: string): number {
    return 1;
  },
  refreshQuestOffers(): string[] {
    return [];
  },
  acceptQuest(_id: string): boolean {
    notYet(this);
    return false;
  },
  turnInQuest(_id: string): boolean {
    notYet(this);
    return false;
  },
  abandonQuest(_id: string): void {
    notYet(this);
  },
  questProgress(entry: { id: string; got?: number }): number {
    return entry.got ?? 0;
  },
  questReady(_entry: { id: string; got?: number }): boolean {
    return false;
  },
  deliverCount(id: string): number {
    // Sums over the stacks and leaves out entries marked `loja`: stacks of 3 and 4 plus a marked 5
    // give 7.
    return this.state.inv.reduce((n, entry) => n + (entry.id === id && !entry.loja ? entry.qty : 0), 0);
  },
  craftOrderItems(_quest: QuestDef): ItemStack[] {
    return [];
  },
  onQuestKill(_creature: { type: string; def?: CreatureDef; pos?: Vector3; shared?: boolean }): void {},
  questsTick(_dt: number): void {},
});
