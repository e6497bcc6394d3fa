/*
 * Builds the player's state message and decides what of it needs sending. netSendState takes the
 * fields of `quick` every time and adds those of `seldom` whose JSON text differs from the one in
 * `netUp`. A complete message goes out after WHOLE_S seconds or on a new connection, so receivers
 * who missed a change catch up. A message equal to the last is held back for up to STILL_S
 * seconds.
 */
import { feature, lasting } from "../base/feature";
import { encodeEquip } from "../game/rules/gear";
import type { Game } from "../game/types";
import type { NetMessage, PlayerNetState } from "./types";

/** What others see of the player, ten times a second. What seldom changes goes along only when it did. */

/** Seconds of play between two complete messages, and between two of somebody who stands still. */
const WHOLE_S = 3;
const STILL_S = 1;
const PET_FAR = 80;
const PETS = 6;

/** What was sent last. Set to nothing, everything goes anew. */
export interface SentState {
  /** JSON text of each seldom field. */
  sent: { [field: string]: string };
  full: number;
  ws: unknown;
  last: string;
  idle: number;
}

/**
 * For instance, 12.3456 with 2 digits becomes 12.35. Movements below the rounding leave the
 * message text as it was, which lets a still player be recognised.
 */
const round = (value: number, digits: number): number => Math.round(value * 10 ** digits) / 10 ** digits;
const flag = (on: unknown): 0 | 1 => (on ? 1 : 0);

export const streamOps = feature({
  netUp: lasting(() => null as SentState | null),

  netSendState(): void {
    const { net, clock } = this;
    if (!net?.connected) return;
    // Compared by identity to notice a new connection; a client without a `ws` field stands for
    // itself.
    const ws = (net as { ws?: unknown }).ws ?? net;
    this.netUp ??= { sent: {}, full: Number.NEGATIVE_INFINITY, ws: null, last: "", idle: 0 };
    const up = this.netUp;
    // The first call is whole because `full` starts at minus infinity. After a reconnect nothing
    // sent earlier may be taken as known, hence the second condition.
    const whole = clock - up.full >= WHOLE_S || up.ws !== ws;
    if (whole) {
      up.full = clock;
      up.ws = ws;
    }
    const message: NetMessage = { t: "state", ...quick(this) };
    for (const [field, value] of Object.entries(seldom(this))) {
      // Compared as text because encoded values such as the pet list are new arrays at each call
      // and would differ by identity.
      const text = JSON.stringify(value);
      if (!whole && up.sent[field] === text) continue;
      up.sent[field] = text;
      message[field] = value;
    }
    const text = JSON.stringify(message);
    if (text === up.last && clock - up.idle < STILL_S) return;
    up.last = text;
    up.idle = clock;
    net.send(message);
  },

  petsNet(): NonNullable<PlayerNetState["pt"]> {
    // The limit takes the first pets in list order, not the nearest ones.
    return this.pets
      .filter((pet) => pet.alive && !pet.mounted && !pet.gone && pet.pos.distanceTo(this.pos) < PET_FAR)
      .slice(0, PETS)
      .map(({ type, pos, rotY, anim }) => {
        // Two bits in one number: 1 for moving, 2 for striking, 3 for both.
        const flags = flag(anim.moving) + 2 * flag(anim.attack >= 0);
        return [type, round(pos.x, 1), round(pos.z, 1), round(rotY, 2), flags];
      });
  },
});

const quick = (game: Game): PlayerNetState => ({
  x: round(game.pos.x, 2),
  z: round(game.pos.z, 2),
  r: round(game.rotY, 2),
  hp: Math.round(game.state.hp),
  mhp: game.maxHp,
  g: flag(game.action),
  c: flag(game.cast),
  gh: flag(game.state.ghost),
  hd: flag(game.hidden || (game.status.invis ?? 0) > 0),
  n: game.notoriety(),
  rp: flag((game.status.riposte ?? 0) > 0),
});

/**
 * Empty hands and no mount are null, not undefined: JSON.stringify drops undefined fields, so
 * others would not hear that a weapon was put away.
 */
const seldom = (game: Game): PlayerNetState => ({
  w: game.state.equip.weapon?.id ?? null,
  s: game.state.equip.shield?.id ?? null,
  ti: game.title(),
  lv: Math.round(game.skill(game.weaponSkillKey())),
  ar: game.armor(),
  pr: round(game.parryChance(), 3),
  rs: Math.round(game.skill("resistencia")),
  eq: encodeEquip(game.state.equip),
  pt: game.petsNet(),
  mt: game.mount?.type ?? null,
});
