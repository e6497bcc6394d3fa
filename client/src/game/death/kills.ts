import type { Vector3 } from "three";
import { nowSeconds } from "../../base/clock";
import { feature } from "../../base/feature";
import { DENIED } from "../../base/text-colors";
import { respawnDelay } from "../../combat/rules/creature-rules";
import { rollLoot } from "../../combat/rules/loot";
import type { CombatTarget, Creature } from "../../combat/types";
import { o } from "../../data/grammar";
import { RED_GOLD, SKIN } from "../../data/index";
import { wayToWake } from "../../data/pets";
import type { CreatureDef } from "../../data/types";
import { RENOWN_MOST, renown } from "../rules/renown";
import type { Corpse } from "../types";

/** Seconds that a creature's body lies. */
const CORPSE_S = 240;

/** Besides the undead: whoever kills these does the valley a service. */
const EVIL: ReadonlySet<string> = new Set([
  "goblin",
  "goblin_batedor",
  "orc",
  "grul",
  "corcel_sombrio",
  "troll",
  "dragao",
  "aranha",
]);

/** A killed creature, or what a server says of one. */
export interface Killed {
  type: string;
  def: CreatureDef;
  pos: Vector3;
  name?: string;
  net?: number | string | null;
}

export const killOps = feature({
  /** A creature that this client runs has died. */
  onCreatureDied(creature: Creature, killer?: CombatTarget | null): void {
    const summoned = !!(creature.summoned || creature.def.summoned);
    if (creature.isPet) {
      if (this.mount === creature) this.dismount();
      if (summoned) this.pets = this.pets.filter((pet) => pet !== creature);
      else this.ui.log(`${creature.name} morreu! (${wayToWake(creature.def.name)})`, DENIED);
      return;
    }
    if (this.target === creature) this.target = null;
    if (creature.decor || summoned) return;
    if (killer?.isPlayer || killer?.isPet) {
      this.killRewards(creature);
      if (this.party && this.net?.connected) this.net.send({ t: "pkill", m: creature.type });
    }

    if (creature.zone && creature.def.boss) {
      const back = Date.now() + 1000 * respawnDelay(creature.zone, creature.def);
      this.state.chefes = { ...this.state.chefes, [creature.type]: back };
    }
    const { items, gold } = rollLoot(creature.def);
    const corpse: Corpse = {
      id: creature.id,
      c: creature,
      x: creature.pos.x,
      z: creature.pos.z,
      name: creature.def.name,
      type: creature.type,
      items,
      gold: Math.round(gold * (this.riskAt(creature.pos) === "semlei" ? RED_GOLD : 1)),
      skinned: !SKIN[creature.type],
      until: nowSeconds() + CORPSE_S,
    };
    creature.corpse = corpse;
    this.corpses.push(corpse);
    this.ui.refresh();
  },

  /** What a kill by the player or one of his animals is worth. */
  killRewards(creature: Killed): void {
    const { state } = this;
    const { level, boss, passive, undead, name } = creature.def;
    this.events.onKill(creature);
    state.kills = (state.kills ?? 0) + 1;
    state.fame = Math.round(state.fame + (level / 3) * (1 - state.fame / RENOWN_MOST));
    const karma = undead || EVIL.has(creature.type) ? level / 4 : passive ? -3 : 0;
    state.karma = renown(state.karma + karma);
    this.onQuestKill(creature);
    if (boss) {
      this.sound.play("roar");
      this.ui.toast(`${creature.name ?? name} foi derrotad${o(name)}!`);
      this.camShake = 0.5;
      this.diarioMark("chefe");
    }
    if (creature.net == null) this.world.onKill?.(creature as Creature, this);
  },
});
