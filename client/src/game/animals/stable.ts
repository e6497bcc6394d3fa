/*
 * Sells the player an animal: the tests come first, then the payment, the new follower and at last
 * the save, so a refused purchase costs nothing.
 */
import { feature } from "../../base/feature";
import { above0 } from "../../base/loose";
import { DENIED, GOLD, REFUSAL } from "../../base/text-colors";
import { um } from "../../data/grammar";
import { MAX_FOLLOWERS, MONSTERS } from "../../data/index";

export const stableOps = feature({
  buyPet(type: string, price: number): void {
    const def = MONSTERS[type];
    if (!def || !above0(price)) return;
    if (this.state.gold < price) {
      this.ui.log("Ouro insuficiente.", DENIED);
      return;
    }
    // The newcomer's slots count beforehand: with 4 in use and a limit of 5, an animal of 2 makes
    // 6 and is refused.
    if (this.followers() + (def.tame?.slots ?? 1) > MAX_FOLLOWERS) {
      this.ui.log("Você tem seguidores demais.", REFUSAL);
      return;
    }
    this.pay(price);
    this.addPet(this.newCreature(type, { owner: "me", pos: { x: this.pos.x + 1.5, z: this.pos.z + 1 } }));
    this.ui.log(`Você comprou ${um(def.name)} ${def.name}. Use "Animais" para montar.`, GOLD);
    this.sound.play("coin");
    this.save();
  },
});
