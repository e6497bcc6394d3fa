import { groundDist } from "../../base/distance";
import { feature } from "../../base/feature";
import { byPointer } from "../../base/pointer";
import { decimal } from "../../base/text";
import { DENIED, REFUSAL } from "../../base/text-colors";
import { o } from "../../data/grammar";
import { GEAR_TYPES, ITEMS, itemName } from "../../data/index";
import type { GearSlot, ItemDef, ItemStack, ItemType } from "../../data/types";
import type { Game } from "../game";

/** Seconds until the next potion, and the next food. */
const POTION_CD = 5;
const FOOD_CD = 10;

type Use = (game: Game, index: number, entry: ItemStack, item: ItemDef) => void;

/** What using a thing of each type does. Types without an entry do nothing. */
const USES: { readonly [type in ItemType]?: Use } = {
  scroll: (game, index) => game.learnScroll(index),
  power: (game, index) => game.learnScroll(index),
  bandage: (game) => game.useBandage(game.target?.isPet ? game.target : null),
  book: (game) => game.ui.openPanel("book"),
  tmap: (game, index) => game.decodeMap(index),
  key: (game) => game.ossarioUse(),
  deed: (game, index) => game.ilhaUseDeed(index),
  throw: (game, index) => game.throwBomb(index),
  seed: (game, _index, entry) =>
    game.ui.log(
      `${itemName(entry)}: plante numa cova da plantação da sua ilha (chegue perto do canteiro e ${byPointer("use E", "toque no botão de usar")}).`,
      REFUSAL,
    ),
  pet: (game, index, entry) => (entry.id === "filhote" ? game.ilhaSoltarFilhote(null, index) : game.releasePet(index)),
  barding: (game, index) => armHorse(game, index),
  food: (game, _index, entry, item) => consume(game, entry, item),
  potion: (game, _index, entry, item) => consume(game, entry, item),
};

export const itemUseOps = feature({
  potionCD: 0,
  foodCD: 0,

  /** The one way to use a bag entry. A ghost can only change clothes; who is falling can do nothing else either. */
  useItem(index: number): void {
    const entry = this.state.inv[index];
    const item = entry && ITEMS[entry.id];
    if (!entry || !item) return;
    if (GEAR_TYPES.includes(item.type as GearSlot)) this.equipItem(index);
    else if (this.me.alive) USES[item.type]?.(this, index, entry, item);
  },

  /** C: eats what suits best. */
  eatBest(): void {
    const family = this.state.refeicao?.fam;
    let best = -1;
    let most = -1;
    this.state.inv.forEach((entry, index) => {
      const item = ITEMS[entry.id];
      if (item?.type !== "food") return;
      const liked = family && item.meal?.fam === family ? 1000 : 0;
      const score = (this.mealOk(item) ? 2000 : 0) + liked + (item.heal ?? 0);
      if (score > most) {
        most = score;
        best = index;
      }
    });
    if (best < 0) this.hint("Sem comida na mochila.", REFUSAL);
    else this.useItem(best);
  },

  /** Q: drinks a healing potion, the greater one in need, and the best one when there is no other. */
  quickPotion(): void {
    const inNeed = this.state.hp < this.maxHp * 0.4;
    const order = inNeed ? ["pocao_vida_maior", "pocao_vida"] : ["pocao_vida", "pocao_vida_maior"];
    const id = [...order, "pocao_vida_suprema"].find((potion) => this.countItem(potion) > 0);
    if (!id) {
      this.ui.log("Sem poções de vida.", DENIED);
      return;
    }
    this.useItem(this.state.inv.findIndex((entry) => entry.id === id));
  },

  /** V: bandages the targeted pet, or the player. */
  bandageKey(): void {
    if (!this.countItem("bandagem")) this.hint("Sem bandagens.", REFUSAL);
    else if (this.me.alive) this.useBandage(this.target?.isPet ? this.target : null);
  },
});

function armHorse(game: Game, index: number): void {
  let best = null;
  let far = 4;
  for (const pet of game.pets) {
    if (!pet.alive || !pet.def.barding || pet.barda || pet.mounted) continue;
    const d = groundDist(pet.pos, game.pos);
    if (d > far) continue;
    far = d;
    best = pet;
  }
  if (best) game.wearBarda(best, index);
  else game.ui.log("Desmonte e fique perto de um cavalo seu que esteja sem barda.", REFUSAL);
}

/** Why a potion or food is refused now, or null. Nothing is consumed then. */
function refusal(game: Game, entry: ItemStack, item: ItemDef): string | null {
  const name = itemName(entry);
  if (item.type === "potion") {
    if (game.potionCD > 0) return `Aguarde ${decimal(game.potionCD)}s para outra poção.`;
    if (!item.buff) return null;
    const { win, lose } = game.buffCheck(item.buff.stat, item.buff.amt, name);
    return win.length ? null : `${game.buffMsg(name, lose)} A poção não foi bebida.`;
  }
  if (game.foodCD > 0) return `Você ainda está satisfeit${game.o} (${Math.round(game.foodCD)} s).`;
  if (game.mealOk(item)) return null;
  return `Você já está bem alimentad${game.o} (${game.mealLabel()}). ${name} não foi comid${o(name)}: só uma refeição de tier igual ou maior substitui.`;
}

function consume(game: Game, entry: ItemStack, item: ItemDef): void {
  const no = refusal(game, entry, item);
  if (no) {
    game.ui.log(no, REFUSAL);
    return;
  }
  const { state, pos } = game;
  const potion = item.type === "potion";
  const bubbles = (color: number): void =>
    game.fx.emit(pos.x, pos.y + 1, pos.z, 14, color, { speed: 1.5, up: 2, gravity: -1 });

  if (!potion) {
    if (state.hp < game.maxHp * 0.8) game.tutEvent("heal", { food: true });
    if (item.heal) game.status.meal = { left: item.heal, rate: item.heal / 10 };
    game.foodCD = FOOD_CD;
    if (item.meal) game.eatMeal(entry.id);
    game.ui.floatText(game.headPos(), "comendo…", "#b8ff9a");
  } else if (item.heal) {
    const healed = Math.max(0, Math.min(item.heal, game.maxHp - state.hp));
    state.hp += healed;
    game.ui.floatText(game.headPos(), `+${Math.round(healed)}`, "#5dff7a");
    bubbles(0x44ff66);
  }
  if (item.stam) state.stam = Math.min(game.maxStam, state.stam + item.stam);
  if (potion && item.buff) game.addBuff(item.buff.stat, item.buff.amt, item.buff.dur, itemName(entry));
  if (item.mana) {
    state.mana = Math.min(game.maxMana, state.mana + item.mana);
    bubbles(0x4488ff);
  }
  if (item.cure) {
    game.status.poison = null;
    game.ui.log("O veneno se dissipa.", "#9aff6a");
  }
  if (potion) game.potionCD = POTION_CD;
  game.anim.drink = 1;
  game.sound.play(potion ? "drink" : "eat");
  game.removeItem(entry.id, 1);
}
