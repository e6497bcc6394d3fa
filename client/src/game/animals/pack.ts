import { groundDist } from "../../base/distance";
import { feature } from "../../base/feature";
import { REFUSAL } from "../../base/text-colors";
import { PACK_GRACE, PACK_R, PACK_R2, packBonus } from "../../data/index";
import { regionAt } from "../../world/terrain/frames";
import type { Game } from "../game";

/** Seconds that count as "away for good". */
const AWAY = 99;

export const packOps = feature({
  /** Extra load that a pack animal gives now. */
  packNow: 0,
  /** Seconds that the nearest one has been at the edge of its reach; 0 beside the player. */
  packGraceT: AWAY,

  packTick(dt: number): void {
    const reach = this.pets.length ? nearestPack(this) : Number.POSITIVE_INFINITY;
    this.packGraceT = reach <= PACK_R ? 0 : reach <= PACK_R2 ? this.packGraceT + dt : AWAY;
    const load = this.packGraceT <= PACK_GRACE ? packBonus(this.skill("domar")) : 0;
    if (this.packNow > 0 && load === 0) {
      const packs = this.pets.filter((pet) => pet.def.pack);
      if (packs.length)
        this.ui.log(
          packs.some((pet) => pet.alive)
            ? "O búfalo ficou longe: carga extra perdida."
            : "Seu búfalo caiu: a carga extra se foi.",
          REFUSAL,
        );
    }
    this.packNow = load;
  },
});

/** Metres to the nearest living pack animal of this area. */
function nearestPack({ pets, pos }: Game): number {
  let near = Number.POSITIVE_INFINITY;
  for (const pet of pets) {
    if (!pet.def.pack || !pet.alive) continue;
    if (pet.mounted) return 0;
    if (regionAt(pet.pos.x) === regionAt(pos.x)) near = Math.min(near, groundDist(pet.pos, pos));
  }
  return near;
}
