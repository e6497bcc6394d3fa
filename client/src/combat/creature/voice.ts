import { creatureVoice, hardFooted, voiceRate } from "../../audio/rules/creature-sounds";
import { nowSeconds } from "../../base/clock";
import type { Creature } from "../types";

/** How a creature makes itself heard. */

/** Seconds between two unforced cries. */
const CRY_EVERY = 8;

export function cry(creature: Creature, force = false): void {
  const { game, pos } = creature;
  const voice = creatureVoice(creature);
  if (!voice) return;
  if (!force) {
    const now = nowSeconds();
    if (voice === "roar" || now - creature.criedAt < CRY_EVERY) return;
    creature.criedAt = now;
  }
  game.sound.play(voice, { at: pos, rate: voiceRate(creature) * (force ? 0.82 : 1), vol: force ? 1 : 0.8 });
}

export function attackSound(creature: Creature): void {
  const rate = voiceRate(creature);
  creature.game.sound.play(rate < 0.85 ? "swing_heavy" : "swing", {
    at: creature.pos,
    vol: 0.55,
    rate: Math.min(1.2, rate * 1.1),
  });
  if (Math.random() < 0.3) creature.cry();
}

/** A step of the hunt. Who has no voice still cannot come from behind unheard, on feet of stone, bone or shell. */
export function footfall(creature: Creature): void {
  if (hardFooted(creature))
    creature.game.sound.play("hoof", { at: creature.pos, rate: voiceRate(creature), vol: 2, range: 28 });
}
