/*
 * Keeps the story record in the game's state but tells no story: there is no current chain, step,
 * zone or offer, and trying to start one shows the hint.
 */
import { feature } from "../../base/feature";
import type { ChainState, GroundPoint } from "../types";
import { notYet } from "./not-yet";

/** Until the story chains are told. What a record holds of them is kept. */
export const storyOps = feature({
  cadeias(): ChainState {
    // Created on first use and kept; a record that exists already passes through untouched.
    this.state.cadeias ??= { cur: null, done: {}, cd: {} };
    return this.state.cadeias;
  },
  chainCur(): ChainState["cur"] {
    return null;
  },
  chainStep(): { kind: string; title: string; txt: string } | null {
    return null;
  },
  chainOffers(): string[] {
    return [];
  },
  chainStart(_id: string): boolean {
    notYet(this);
    return false;
  },
  chainDrop(): boolean {
    return false;
  },
  chainText(): string {
    return "";
  },
  chainZone(_step?: unknown): GroundPoint | null {
    return null;
  },
  chainTick(_dt: number): void {},
});
