import { groundDist } from "../../base/distance";
import { feature } from "../../base/feature";
import { DENIED, GAIN, GOLD, REFUSAL } from "../../base/text-colors";
import { bloodColor } from "../../combat/rules/blood";
import { the } from "../../data/grammar";
import { SKIN, skinTier } from "../../data/index";
import { freeBody } from "../character/free-body";
import { marksOf } from "../rules/bag";
import type { Corpse } from "../types";
import { showEmptied } from "./chest-mesh";
import { isRecorded, recordOf } from "./own-corpse";
import { logTaken } from "./player-corpses";

/** Taking what the dead leave. Bodies that the server owns are only asked for. */

const SKIN_REACH = 2.8;
const AUTO_REACH = 3.5;

export const corpseOps = feature({
  /** Seconds until automatic looting looks round again, and the game-clock second at which it last said "full". */
  autoCorpseT: 0,
  autoFullT: -99,
  /** Tier of the best hide for which the player was told that his blade is not good enough. */
  toldHide: 0,

  /** Takes "all", "gold", or the item at an index. */
  takeLoot(corpse: Corpse, what: "all" | "gold" | number): void {
    if (!this.me.alive) return;
    this.anim.loot = 0.9;
    if (corpse.net != null) {
      this.net?.send({ t: "mloot", c: corpse.net, w: what });
      return;
    }
    const recorded = isRecorded(this, corpse);
    if (recorded && this.state.conta && this.net?.returning?.()) {
      this.ui.log("Sem conexão: espere um instante.", REFUSAL);
      return;
    }
    const owned = corpse.pnet ?? (recorded && this.net?.connected && this.net.account ? corpse.srv : null);
    if (owned) {
      this.net?.send({ t: "ploot", c: owned, w: what });
      return;
    }
    if (what !== "all" && what !== "gold" && !Number.isInteger(what)) return;
    if (typeof what !== "number" && corpse.gold > 0) {
      this.earn(corpse.gold);
      this.ui.log(`Você pegou ${corpse.gold} de ouro.`, GOLD);
      this.sound.play("coin");
      corpse.gold = 0;
    }
    let tried = false;
    for (let i = corpse.items.length - 1; i >= 0; i--) {
      const item = corpse.items[i];
      if (!item || (what !== "all" && what !== i)) continue;
      tried = true;
      if (!this.addItem(item.id, item.qty, marksOf(item))) continue;
      corpse.items.splice(i, 1);
      logTaken(this, item);
    }
    if (tried) this.sound.play("pick");
    const record = recordOf(this, corpse);
    if (record) record.gold = corpse.gold;
    showEmptied(corpse);
    // The server's next answer about this body counts on what is left.
    if (recorded) this.netSave(true);
    if (!(corpse.gold > 0) && !corpse.items.length && corpse.skinned && (!corpse.mesh || corpse.own))
      this.removeCorpse(corpse);
    this.ui.refresh();
  },

  /** Skins a body with the best blade at hand. Whoever calls has looked at the distance. */
  skinCorpse(corpse: Corpse): void {
    if (!this.me.alive) return;
    const blade = this.bladeTier();
    if (!blade) {
      this.ui.log("Você precisa de uma lâmina (espada, adaga ou tesoura) para esfolar.", DENIED);
      return;
    }
    if (corpse.skinned) return;
    const hide = skinTier(corpse.type);
    if (hide > blade) {
      this.ui.log(
        `O couro ${the(corpse.name, "de")} é T${hide}: sua lâmina é T${blade}. Use uma lâmina T${hide} ou melhor.`,
        REFUSAL,
      );
      return;
    }
    this.anim.craftT = 1.6;
    this.anim.craftKind = "skin";
    this.faceTo(corpse);
    if (corpse.net != null) {
      this.net?.send({ t: "mskin", c: corpse.net });
      return;
    }
    corpse.skinned = true;
    for (const [id, qty] of Object.entries(SKIN[corpse.type] ?? {})) corpse.items.push({ id, qty });
    this.ui.log(`Você esfolou ${the(corpse.name)}.`, GAIN);
    this.sound.play("skin");
    const y = this.world.heightAt(corpse.x, corpse.z) + 0.4;
    this.fx.blood(corpse.x, y, corpse.z, 8, bloodColor(corpse.type));
    this.ui.refresh();
  },

  /** F: skins the nearest body that has a hide. */
  skinNearest(): boolean {
    let best: Corpse | null = null;
    let near = SKIN_REACH;
    for (const corpse of this.corpses) {
      if (corpse.skinned || !SKIN[corpse.type]) continue;
      const d = groundDist(corpse, this.pos);
      if (d > near) continue;
      near = d;
      best = corpse;
    }
    if (!best) {
      this.hint("Nenhum corpo para esfolar por perto.", "#aaaaaa", 1);
      return false;
    }
    this.skinCorpse(best);
    return true;
  },

  lootAllOpen(): void {
    const corpse = this.corpses.find((c) => c.id === this.ui.panelArg);
    if (!corpse) return;
    this.takeLoot(corpse, "all");
    if (this.ui.panelMode === "loot") this.ui.renderPanel?.();
  },

  /** Skins and loots what lies at the player's feet, one body at a time, as he has set it. */
  autoCorpseTick(dt: number): void {
    const { opts } = this.state;
    if (!opts || (!opts.autoLoot && !opts.autoSkin) || !this.me.alive) return;
    this.autoCorpseT -= dt;
    if (this.autoCorpseT > 0) return;
    this.autoCorpseT = 0.3;
    for (const corpse of this.corpses) {
      if (
        corpse.gone ||
        (corpse.net != null
          ? !corpse.mine || !this.ownKills.has(corpse.mob ?? -1)
          : !corpse.c || corpse.own || corpse.pnet != null)
      )
        continue;
      if (groundDist(corpse, this.pos) > AUTO_REACH || (corpse.autoT ?? 0) > this.clock) continue;
      if (!opts.autoTold) {
        opts.autoTold = true;
        this.ui.log("Saque e esfola automáticos estão ligados (Configurações → Jogo).", "#9fd3ff");
      }
      if (opts.autoSkin && !corpse.skinned && SKIN[corpse.type]) {
        const hide = skinTier(corpse.type);
        const blade = this.bladeTier();
        if (blade > 0 && blade >= hide) {
          corpse.autoT = this.clock + 1;
          this.skinCorpse(corpse);
          return;
        }
        // Who carries no blade did not ask to skin anything.
        if (blade > 0 && hide > this.toldHide) {
          this.toldHide = hide;
          this.skinCorpse(corpse); // which only says what blade it takes
        }
      }
      if (!opts.autoLoot || (!(corpse.gold > 0) && !corpse.items.length)) continue;
      const room = this.bagFits(corpse.items);
      // Gold needs no room.
      if (room || corpse.gold > 0) {
        corpse.autoT = this.clock + 1;
        this.takeLoot(corpse, room ? "all" : "gold");
        return;
      }
      if (this.clock - this.autoFullT < 20) continue;
      this.autoFullT = this.clock;
      this.ui.log("Mochila cheia: o saque automático espera ter espaço.", REFUSAL);
    }
  },

  removeCorpse(corpse: Corpse): void {
    const record = recordOf(this, corpse);
    if (record && corpse.own) delete this.state.corpse;
    else if (record) this.state.tesouros = this.state.tesouros?.filter((other) => other !== record);
    if (corpse.mesh) freeBody(corpse.mesh);
    corpse.gone = true;
    this.corpses = this.corpses.filter((other) => other !== corpse);
    if (this.ui.panelMode === "loot" && this.ui.panelArg === corpse.id) this.ui.closePanel();
  },
});
