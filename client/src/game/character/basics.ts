import { Vector3 } from "three";
import { groundDist } from "../../base/distance";
import { feature, fresh, lasting } from "../../base/feature";
import { startFields } from "../../base/install";
import type { Creature } from "../../combat/types";
import { isHeroine, playerTitle } from "../../data/hero/skills";
import { riskAtPoint } from "../../world/rules/law";
import { AREAS } from "../../world/terrain/valley";
import type { Corpse, GroundPoint, LawZone, Npc } from "../types";

/** What every feature asks of the player and of the place where he stands. */
export const basicOps = feature({
  /** What the player says, and the seconds that it still shows. */
  bubble: null as string | null,
  bubbleT: 0,
  /** Seconds left of the hit outline. */
  flashT: 0,
  /** Game-clock second of the last showing of each hint. */
  hintedAt: fresh(() => new Map<string, number>()),
  /** Seconds of play; stands still while an area is crossed. */
  clock: lasting(() => 0),

  creatures: lasting((): Creature[] => []),
  pets: lasting((): Creature[] => []),
  npcs: lasting((): Npc[] => []),
  corpses: lasting((): Corpse[] => []),

  /** Puts the player into the state of somebody who has just come in: nothing runs, nothing is wrong with him. */
  resetPlayer(): void {
    // Its timer starts anew: nothing else would take the outline of a blow off a body that stays.
    if (this.flashT > 0) this.bodies.flashRim(this.model, false);
    startFields(this, true);
  },

  /** The creatures, under the name that scripts know; so is `nearestMonster`. */
  get monsters(): Creature[] {
    return this.creatures;
  },

  get radius(): number {
    return 0.45;
  },

  /** A floating text and a log line, at most once in `interval` seconds for each text. */
  hint(text: string, color = "#ffd27a", interval = 2.5): void {
    if (this.clock - (this.hintedAt.get(text) ?? -99) < interval) return;
    this.hintedAt.set(text, this.clock);
    this.ui.floatText(this.headPos(), text, color);
    this.ui.log(text, color);
  },

  /** Where floating texts of the player start. */
  headPos(): Vector3 {
    return new Vector3(this.pos.x, this.pos.y + 2.3 + (this.mount ? 1 : 0), this.pos.z);
  },

  inTown(point?: GroundPoint): boolean {
    const { town } = AREAS;
    return groundDist(point ?? this.pos, town) < town.r + 2;
  },

  isNight(): boolean {
    return this.state.dayTime < 0.22 || this.state.dayTime > 0.78;
  },

  riskAt(point?: GroundPoint): LawZone {
    const { x, z } = point ?? this.pos;
    return riskAtPoint(x, z);
  },

  faceTo(point: GroundPoint): void {
    this.rotY = Math.atan2(point.x - this.pos.x, point.z - this.pos.z);
  },

  nearestMonster(range: number): Creature | null {
    return this.nearestEnemy(range);
  },

  /** Shows the hit outline for a moment. */
  flashModel(): void {
    this.bodies.flashRim(this.model, true);
    this.flashT = 0.12;
  },

  say(text: string): void {
    this.bubble = text;
    this.bubbleT = 4;
    this.ui.chatLine(this.state.name, text, "#9fe7ff");
    if (this.net?.connected) this.net.send({ t: "chat", text });
  },

  /** The letter that ends what is said of the hero: `ressuscitad${this.o}`. */
  get o(): "o" | "a" {
    return isHeroine(this.state) ? "a" : "o";
  },

  title(): string {
    const { fame, karma, skills } = this.state;
    const heroine = isHeroine(this.state);
    return fameTitle(fame, karma, heroine) + playerTitle(skills, heroine);
  },

  skillTotal(): number {
    let sum = 0;
    for (const value of Object.values(this.state.skills)) sum += value;
    return sum;
  },
});

function fameTitle(fame: number, karma: number, heroine: boolean): string {
  if (fame >= 10000 && karma >= 5000) return heroine ? "Lady " : "Lorde ";
  const o = heroine ? "a" : "o";
  if (fame >= 6000) return karma < -2500 ? `Temid${o} ` : `Glorios${o} `;
  if (fame >= 2500) return karma < -2500 ? "Infame " : `Renomad${o} `;
  return karma < -2500 ? "Vil " : "";
}
