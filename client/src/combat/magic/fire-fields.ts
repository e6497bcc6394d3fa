/*
 * Keeps the patches of burning ground: burnGround adds one to the game's list, and fieldsTick ages
 * them, burns the enemies inside about once a second, and removes those that are out together with
 * their flames.
 */
import { feature, fresh } from "../../base/feature";
import type { SpellDef } from "../../data/types";
import type { Game } from "../../game/types";
import type { GroundPoint } from "../../world/types";
import type { FireField, HitOptions } from "../types";

/** Ground that burns. */

const RADIUS = 2.6;
const BURN: HitOptions = { dot: true, color: "#ff9a3a" };

export function burnGround(game: Game, spell: SpellDef, { x, z }: GroundPoint): void {
  const { dur = 10, dps = 6, color } = spell;
  const fire = game.fx.fireField(x, game.world.heightAt(x, z), z, dur);
  // The caster's spell power is multiplied in now, so later changes to it do not alter a fire
  // already burning.
  game.fields.push({ x, z, r: RADIUS, t: dur, dps: dps * game.spellPower(), color, acc: 0, fire });
  game.sound.play("flame", { at: { x, z } });
}

/** The flames go by the page's clock and the burning by the game's: neither outlives the other. */
const isOut = ({ t, fire }: FireField): boolean =>
  t <= 0 || (!!fire?.length && fire.every((flame) => flame.parent === null));

export const fireFieldOps = feature({
  fields: fresh((): FireField[] => []),

  fieldsTick(dt: number): void {
    // Runs backwards because splice shifts the later entries down, and a forward loop would skip
    // one.
    for (let i = this.fields.length - 1; i >= 0; i--) {
      const field = this.fields[i]!;
      field.t -= dt;
      field.acc += dt;
      // Steps of 0.3 burn at 1.2, and the count starts again from zero.
      if (field.acc >= 1) {
        field.acc = 0;
        for (const creature of this.enemiesNear(field, field.r))
          if (!this.world.grid.parted(field, creature.pos)) creature.takeDamage(field.dps, this.me, BURN);
      }
      // Checked after the burning, so a field can still burn in the very step that ends it.
      if (!isOut(field)) continue;
      for (const flame of field.fire ?? []) flame.removeFromParent();
      this.fields.splice(i, 1);
    }
  },
});
