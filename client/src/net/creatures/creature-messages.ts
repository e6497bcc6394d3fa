import { Vector3 } from "three";
import { hitMaterial } from "../../audio/rules/creature-sounds";
import { hitDir } from "../../base/distance";
import { feature, fresh } from "../../base/feature";
import { FAILURE, GAIN, GOLD, REFUSAL } from "../../base/text-colors";
import { bloodColor } from "../../combat/rules/blood";
import type { CombatTarget, Creature } from "../../combat/types";
import { the } from "../../data/grammar";
import { ITEMS, itemName, MONSTERS, SPELLS } from "../../data/index";
import { marksOf } from "../../game/rules/bag";
import type { Game } from "../../game/types";
import { handle, type ServerHandlers } from "../handlers";
import type { ToClient } from "../rules/messages";
import type { NetMessage } from "../types";

/** What the server's creatures do and suffer. */

const FLASH_S = 0.12;
const AURA_S = 1.3;
const BLOCK_S = 0.5;
/** Refusals of everyday play: the blow came too soon, or from too far away. */
const EVERYDAY = /longe demais|rápido/i;
const POISON = "#7aff5a";
const PARRIED = "#fff0b0";

const _head = new Vector3();

export const creatureMessageOps = feature({
  /** Creatures whose last death was the player's own deed. */
  ownKills: fresh(() => new Set<string | number>()),
  /** That the server corrected the player's health is said once. */
  hpFixWarned: fresh(() => false),

  onMobMsg(message: NetMessage): void {
    if (message.t === "mobs") this.onMobs(message);
    else handle(HANDLERS, this, message);
  },

  /** A blow at the player whose outcome the server has decided. */
  netStrike(creature: Creature, message: NetMessage): void {
    const { status, state, ui, anim, pos } = this;
    const { res, dmg, pz } = message as unknown as ToClient["mstrike"];
    // Whoever rolls is out of its reach, here as without a server.
    if (!this.me.alive || this.__god || this.dash) return;
    const { level } = creature.def;
    this.gainSkill(this.weaponSkillKey(), level, 0.4);
    this.markCombat();
    const block = (): void => {
      anim.block = BLOCK_S;
      this.sound.play(state.equip.shield ? "block" : "parry");
      ui.floatText(this.headPos(), "aparou", PARRIED);
    };
    if (res === "miss") {
      ui.floatText(this.headPos(), "esquivou", "#bbbbbb");
      return;
    }
    if (res === "riposte") {
      if ((status.riposte ?? 0) > 0) this.riposte(creature);
      else block();
      return;
    }
    this.gainSkill("defesa", level);
    this.wearArmorHit();
    if (res === "parry") {
      block();
      this.fx.emit(pos.x, pos.y + 1.2, pos.z, 14, 0xfff0b0);
    }
    this.sufferBlow(creature, dmg, !!pz);
  },
});

/** Runs a handler with the mirror that its message is about, if there is one. */
const on =
  <T extends { id: string | number }>(run: (game: Game, creature: Creature, message: T) => void, alive = false) =>
  (game: Game, message: T): void => {
    const creature = game.netMobs.get(message.id);
    if (creature && (creature.alive || !alive)) run(game, creature, message);
  };

const HANDLERS: ServerHandlers = {
  mdmg: on(showDamage),

  mstrike: on((game, creature, message) => {
    creature.netSwing();
    if (creature.alive) game.netStrike(creature, message as unknown as NetMessage);
  }),

  hpfix(game, { hp }) {
    if (!game.me.alive || game.state.hp <= hp) return;
    game.state.hp = hp;
    if (!game.hpFixWarned) game.ui.log("Vida ajustada pelo servidor.", REFUSAL);
    game.hpFixWarned = true;
    if (hp <= 0) game.die();
  },

  mslam: on(({ world }, creature, { x, z }) => {
    creature.pos.set(x, world.heightAt(x, z), z);
    creature.bossSlam();
  }, true),

  mbreath: on(({ world }, creature, { tx, tz }) => {
    creature.target = standIn(creature, new Vector3(tx, world.heightAt(tx, tz), tz));
    creature.breathAttack();
    creature.target = null;
  }, true),

  mcast: on((game, creature, { s, to }) => {
    if (!SPELLS[s]) return;
    const remote = game.remotes.get(to);
    if (to === game.net?.id) game.creatureCast(creature, game.me, s);
    else if (remote) game.creatureCast(creature, standIn(creature, remote.pos), s);
  }, true),

  time(game, { d }) {
    game.state.dayTime = d;
  },

  mdead: on((game, creature) => {
    game.ownKills.delete(creature.net as never);
    if (creature.alive) creature.deathFeedback();
    creature.netFall();
    if (game.target === creature) game.target = null;
  }),

  mkill(game, { id, ty }) {
    const def = MONSTERS[ty];
    if (!def) return;
    if (id !== undefined) game.ownKills.add(id);
    const mirror = id === undefined ? undefined : game.netMobs.get(id);
    game.killRewards(mirror ?? { type: ty, def, pos: game.pos, net: id ?? -1 });
  },

  mtamed: tamed,

  mskinned(game, { c, items = [] }) {
    const corpse = game.corpses.find(({ net }) => net === c);
    if (!corpse) return;
    corpse.skinned = true;
    corpse.items.push(...items);
    game.ui.log(`Você esfolou ${the(corpse.name)}.`, GAIN);
    game.sound.play("skin");
    const y = game.world.heightAt(corpse.x, corpse.z) + 0.4;
    game.fx.blood(corpse.x, y, corpse.z, 8, bloodColor(corpse.type));
    if (game.ui.panelMode === "loot") game.ui.refresh();
  },

  mchest(game, { name, x, z }) {
    game.ui.toast(`O ${name || "baú"} se abriu!`);
    game.sound.play("coin", { at: { x, z } });
    const options = { speed: 2, up: 4, gravity: -1, life: 1.2, hdr: 3 };
    game.fx.emit(x, game.world.heightAt(x, z) + 0.8, z, 50, 0xffd76a, options);
  },

  mlooted(game, { c, gone, gold = 0, items = [] }) {
    const corpse = game.corpses.find(({ net }) => net === c);
    if (gone && corpse) game.removeCorpse(corpse);
    if (gold > 0) {
      game.earn(gold);
      game.ui.log(`Você pegou ${gold} de ouro.`, GOLD);
      game.sound.play("coin");
    }
    for (const { id, qty = 1, mat } of items) {
      if (!ITEMS[id]) continue;
      const marks = marksOf(mat ? { id, mat } : { id });
      // The server has handed it over already: a full bag must not lose it.
      game.receiveItem(id, qty, marks);
      game.ui.log(`Você pegou ${qty > 1 ? `${qty}x ` : ""}${itemName({ id, ...marks })}.`, GOLD);
    }
    if (items.length) game.sound.play("pick");
    game.ui.refresh();
  },

  mob_err(game, { err = "" }) {
    if (!EVERYDAY.test(err)) game.ui.log(err, FAILURE);
  },
};

/** Somebody at a point whom nothing can hurt. */
const standIn = ({ def }: Creature, pos: Vector3): CombatTarget => ({
  pos,
  alive: true,
  name: "",
  radius: 0.45,
  def,
  status: {},
  takeDamage: () => 0,
});

function showDamage(game: Game, creature: Creature, message: ToClient["mdmg"]): void {
  const { hp, dmg, crit, dot, by } = message;
  const { ui, fx, sound, net } = game;
  const { pos, model, type } = creature;
  const own = by != null && by === net?.id;
  creature.hp = hp;
  const color = dot ? (dot === "poison" ? POISON : "#ff5a5a") : own ? (crit ? "#ffdd33" : "#ffffff") : "#c8c8c8";
  ui.floatText(creature.headPos(_head), `${dmg}${crit ? "!" : ""}`, color, crit);
  if (dot) creature.vstat = { ...creature.vstat, [dot]: Math.max(AURA_S, creature.vstat?.[dot] ?? 0) };
  game.bodies.flash(model, true);
  creature.flashT = FLASH_S;
  const y = pos.y + (model.height || 1.5) * 0.55;
  const material = hitMaterial(creature);
  const blood = bloodColor(type);
  if (dot) {
    if (material === "flesh") fx.blood(pos.x, y, pos.z, 4, blood);
  } else {
    const dir = own ? hitDir(game.pos, pos) : null;
    fx.impact?.(pos.x, y, pos.z, material, { crit, dir, color: blood });
    sound.hit(material, { at: pos, crit, vol: own ? 1 : 0.7 });
  }
  if (own) game.markCombat();
}

function tamed(game: Game, { id, by, ty = "", x, z, hp, rev }: ToClient["mtamed"]): void {
  game.dropNetMob(id);
  if ((rev === undefined && by !== game.net?.id) || !MONSTERS[ty]) return;
  const pet = game.newCreature(ty, { owner: "me", command: "seguir", pos: { x, z }, hp });
  pet.state = "follow";
  pet.tamedBefore = 1;
  game.creatures.push(pet);
  game.welcomePet(pet);
}
