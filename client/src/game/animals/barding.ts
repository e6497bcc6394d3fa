import { feature } from "../../base/feature";
import { DENIED, NEWS, QUIET, REFUSAL } from "../../base/text-colors";
import type { Creature } from "../../combat/types";
import { called } from "../../data/grammar";
import { BAG_SLOTS, duraCur, itemName, MATS } from "../../data/index";
import type { Barding, ItemStack } from "../../data/types";
import { type Refusal, refuses } from "./refusals";

/** Horses in iron. */

const DRESSES_FROM = 30;

const isMetal = (mat: string | undefined): mat is string => !!mat && MATS[mat]?.fam === "metal";

interface Dressing {
  pet: Creature;
  piece: ItemStack | undefined;
}

const REFUSALS: readonly Refusal<Dressing>[] = [
  [(_, { pet }) => !pet.def.barding, "Só cavalos vestem barda."],
  [(_, { pet }) => pet.barda, (_, { pet }) => `${pet.name} já está com barda.`],
  [(_, { pet }) => pet.mounted, "Desmonte para vestir a barda."],
  [
    (_, { piece }) => piece?.id !== "barda",
    "Você não tem uma barda na mochila (o ferreiro faz; o Cavalariço Rui vende a de ferro).",
  ],
  [(game) => game.skill("domar") < DRESSES_FROM, "Você precisa de 30 em Domar Animais para vestir a barda num cavalo."],
];

export const bardingOps = feature({
  /** Bag index of the best barding, or −1. */
  bestBardaIdx(): number {
    let best = -1;
    let most = Number.NEGATIVE_INFINITY;
    this.state.inv.forEach((stack, i) => {
      if (stack.id !== "barda") return;
      const worth = 10 * (MATS[stack.mat ?? ""]?.tier ?? 1) + (duraCur(stack) > 0 ? 5 : 0);
      if (worth <= most) return;
      most = worth;
      best = i;
    });
    return best;
  },

  wearBarda(pet: Creature | null, wanted?: number): boolean {
    if (!pet?.alive || !pet.isPet) return false;
    const index = wanted ?? this.bestBardaIdx();
    const piece = this.state.inv[index];
    if (refuses(this, REFUSALS, { pet, piece }) || !piece) return false;
    const { name } = pet; // barding changes what a nameless horse is called
    this.state.inv.splice(index, 1);
    const mat = isMetal(piece.mat) ? piece.mat : "ferro";
    this.applyBarda(pet, { mat, exc: !!piece.exc, dura: duraCur(piece) });
    this.ui.log(`${name} vestiu a ${itemName(piece).toLowerCase()}: agora é um cavalo de guerra.`, NEWS);
    this.sound.play("craft");
    this.ui.refresh();
    this.save();
    return true;
  },

  takeBarda(pet: Creature, silent = false): boolean {
    const { barda } = pet;
    if (!barda) return false;
    const full = this.state.inv.length >= BAG_SLOTS;
    if (pet.mounted || full) {
      if (pet.mounted) this.ui.log("Desmonte para tirar a barda.", REFUSAL);
      else this.ui.log("Mochila cheia!", DENIED);
      return false;
    }
    this.state.inv.push({
      id: "barda",
      qty: 1,
      ...(barda.mat !== "ferro" && { mat: barda.mat }),
      ...(barda.exc && { exc: true }),
      ...(barda.dura !== undefined && { dur: barda.dura }),
    });
    this.applyBarda(pet, null);
    if (!silent) this.ui.log(`Você tirou a barda ${called(pet, "de")}.`, QUIET);
    this.ui.refresh();
    this.save();
    return true;
  },

  /** Dresses or undresses without asking. */
  applyBarda(pet: Creature, barding: Barding | null): void {
    pet.setBarding(barding);
  },
});
