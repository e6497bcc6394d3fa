import { nowSeconds } from "../../base/clock";
import { feature } from "../../base/feature";
import { REFUSAL } from "../../base/text-colors";
import { some } from "../../data/grammar";
import { GEAR_TYPES } from "../../data/index";
import type { ItemStack } from "../../data/types";
import type { ModelOpts } from "../../models/types";
import type { Game } from "../game";
import type { Corpse, SavedChest, SavedCorpse } from "../types";

/** Seconds that the player's body lies in a lawless place. */
const OWN_CORPSE_S = 600;

export const ownCorpseOps = feature({
  /** Leaves all that is not blessed where the player fell. Null when there was nothing to leave. */
  dropCorpse(_risk?: string): Corpse | null {
    const { state } = this;
    const items: ItemStack[] = state.inv.filter((entry) => !entry.bl);
    state.inv = state.inv.filter((entry) => entry.bl);
    for (const slot of GEAR_TYPES) {
      const piece = state.equip[slot];
      if (!piece || piece.bl) continue;
      items.push({ ...piece, qty: 1 });
      state.equip[slot] = null;
    }
    const gold = state.gold;
    state.gold = 0;
    if (!items.length && !gold) return null;

    const now = Date.now();
    const saved: SavedCorpse = {
      x: this.pos.x,
      z: this.pos.z,
      rot: this.rotY,
      items,
      gold,
      exp: now + OWN_CORPSE_S * 1000,
    };
    state.corpse = saved;
    const corpse = lay(this, saved, `eu${now}`, OWN_CORPSE_S);
    this.refreshEquipVisual();
    this.ui.refresh();
    this.ui.log(
      `Seu corpo ficou em (${Math.round(saved.x)}, ${Math.round(saved.z)}) com ${some(items.length, "item", "itens")} e ${gold} de ouro. Ressuscite e volte em até ${OWN_CORPSE_S / 60} min (marcado no mapa).`,
      REFUSAL,
    );
    if (this.net?.connected && this.net.account)
      this.ui.log("Área vermelha: outros jogadores podem saquear seu corpo livremente.", REFUSAL);
    this.save();
    this.netSave(true);
    return corpse;
  },

  /** Lays the body of the record back into the world while its time lasts. */
  restoreCorpse(): void {
    const saved = this.state.corpse;
    if (!saved) return;
    const left = (saved.exp - Date.now()) / 1000;
    if (!(left > 0) || (!saved.items?.length && !(saved.gold > 0))) {
      delete this.state.corpse;
      return;
    }
    saved.items ??= [];
    lay(this, saved, `eu${saved.exp}`, left);
  },

  /** Gives a corpse the lying body of a player. */
  corpseMesh(corpse: Corpse, rot = 0, look?: ModelOpts): void {
    try {
      // Who lies there changes no more: he is drawn as one of many.
      const model = this.bodies.makeHumanoid({ ...(look ?? this.model.opts), hero: false });
      model.root.position.set(corpse.x, this.world.heightAt(corpse.x, corpse.z), corpse.z);
      model.root.rotation.y = rot;
      for (let i = 0; i < 6; i++) this.bodies.animate(model, { moving: false, attack: -1, dead: 5 }, 0.5);
      this.scene.add(model.root);
      corpse.mesh = model.root;
    } catch (error) {
      console.warn("corpo do jogador", error);
    }
  },
});

/** The corpse shares its list with the record: what is taken from one is taken from both. */
function lay(game: Game, saved: SavedCorpse, id: string, seconds: number): Corpse {
  const corpse: Corpse = {
    id,
    x: saved.x,
    z: saved.z,
    name: game.state.name,
    type: "player",
    items: saved.items,
    gold: saved.gold,
    skinned: true,
    until: nowSeconds() + seconds,
    own: true,
    mine: true,
  };
  game.corpseMesh(corpse, saved.rot ?? 0);
  game.corpses.push(corpse);
  return corpse;
}

/** Whether the character's record speaks of this corpse: an older one lies on by itself. */
export const isRecorded = (game: Game, corpse: Corpse): boolean =>
  !!corpse.own && !!game.state.corpse && game.state.corpse.items === corpse.items;

/** What the character's record says of his own body, or of a chest that he dug up. */
export function recordOf(game: Game, corpse: Corpse): SavedCorpse | null {
  if (isRecorded(game, corpse)) return game.state.corpse ?? null;
  return savedChest(game, corpse);
}

export const savedChest = ({ state }: Game, { type, items }: Corpse): SavedChest | null =>
  (type === "chest" && state.tesouros?.find((saved) => saved.items === items)) || null;
