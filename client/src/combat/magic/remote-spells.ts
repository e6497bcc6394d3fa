/*
 * Shows and sounds a spell that another player has cast. The method fills in a missing target spot
 * with the caster's own, puts both ends on the ground by terrain height, and chooses an effect by
 * the spell's kind. Single and area damage go through the delivery helpers, with landing callbacks
 * that at most draw a burst.
 */
import { feature } from "../../base/feature";
import type { SpellDef } from "../../data/types";
import type { RemotePlayer } from "../../net/types";
import { strikeMany, strikeOne } from "./delivery";

/** Spells of other players: seen and heard, and harmless here. Their own clients decide what they do. */

/** A target so near to the caster is himself. */
const SELF = 0.1;
/**
 * A spell whose `c` is 4 or more gets the strong variant of its burst or healing effect.
 */
const STRONG = 4;

interface Cast {
  x: number;
  z: number;
  tx?: number | undefined;
  tz?: number | undefined;
}

export const remoteSpellOps = feature({
  remoteSpellFx(player: RemotePlayer, spell: SpellDef, { x, z, tx = x, tz = z }: Cast): void {
    const { world, fx, sound } = this;
    const from = { pos: { x, y: world.heightAt(x, z), z }, rotY: player.rotY, mount: player.mount };
    const to = { x: tx, y: world.heightAt(tx, tz), z: tz };
    // Each axis is tested alone: offsets of 0.05 and 0.05 count as himself, 0.1 on one axis does
    // not.
    const onSelf = Math.abs(tx - x) < SELF && Math.abs(tz - z) < SELF;
    const strong = spell.c >= STRONG;
    player.anim.cast = 0.6;
    if (spell.kind === "dmg")
      strikeOne(this, { spell, from, to, land: () => fx.burstFx(to.x, to.y + 1, to.z, spell.color, strong) });
    else if (spell.kind === "aoe")
      strikeMany(this, { spell, from, to: spell.self ? from.pos : to, land: () => {}, replay: true });
    else if (spell.kind === "heal") {
      const at = onSelf ? from.pos : to;
      fx.healFx(at.x, at.y, at.z, undefined, strong);
      sound.play("heal", { at, vol: 0.7 });
    } else if (spell.kind === "debuff" || spell.kind === "poison" || spell.kind === "paralyze") {
      fx.curseFx(to.x, to.y, to.z, spell.color);
      sound.play("curse", { at: to, vol: 0.8 });
    } else fx.emit(to.x, to.y + 1, to.z, 25, spell.color, { speed: 2, up: 2.5, gravity: -1, life: 0.8, spread: 1 });
  },
});
