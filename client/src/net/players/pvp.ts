/*
 * Handles both directions of a fight between players. reportBlow checks a blow struck here, sends
 * it and shows its effects at once; the hit handler applies a blow received to this client's own
 * player, and kill books the outcome. The two directions meet in game.aggressors: hit notes when
 * somebody struck, and reportBlow reads it to tell self-defence from a crime.
 */
import { Vector3 } from "three";
import { hitDir } from "../../base/distance";
import { finite } from "../../base/numbers";
import { REFUSAL } from "../../base/text-colors";
import type { HitOptions } from "../../combat/types";
import { PVP_LUTA } from "../../data/index";
import { MURDER_DECAY, MURDERER, renown } from "../../game/rules/renown";
import type { Game } from "../../game/types";
import type { ServerHandlers } from "../handlers";
import type { RemotePlayer } from "../types";

/** Blows between players. Who is struck decides nothing about his health, and who strikes only reports. */

/** Seconds of play during which striking back is no crime. */
const SELF_DEFENCE = 120;
const MURDER_KARMA = 500;
/** A word to the friend who was nearly struck, at most so often. */
const FRIEND_S = 3;
/** Armour from which a blow rings. */
const PLATE = 30;

const _head = new Vector3();

/** The player strikes somebody else. 0 when the blow never leaves this client. */
export function reportBlow(
  game: Game,
  victim: RemotePlayer,
  amount: number,
  { crit = false, sp, lt }: HitOptions,
): number {
  const { net, ui, fx, sound, clock } = game;
  if (!net?.connected || !Number.isFinite(amount)) return 0;
  if (game.isPartyMember(victim.id)) {
    // ffWarn starts at -99, so the first warning comes even at clock 0.
    if (clock - game.ffWarn >= FRIEND_S) {
      game.ffWarn = clock;
      ui.log(`${victim.name} é do seu grupo.`, REFUSAL);
    }
    return 0;
  }
  // pvpBlock answers with the reason when the blow is not allowed; nothing is sent then.
  const refusal = game.pvpBlock(victim);
  if (refusal) {
    game.pvpWarn(refusal);
    return 0;
  }
  // Whole and at least 1: 12.6 goes out as 13, and 0.3 as 1 rather than 0.
  const damage = Math.max(1, Math.round(amount));
  net.send({ t: "hit", to: victim.id, dmg: damage, crit: !!crit, ...(sp && { sp }), ...(lt && { lt: 1 }) });
  ui.floatText(victim.headPos(_head), `${damage}${crit ? "!" : ""}`, "#ffdd33", crit);
  const material = victim.def.armor >= PLATE ? "armor" : "flesh";
  const { x, y, z } = victim.pos;
  fx.impact?.(x, y + 1.2, z, material, { crit, dir: hitDir(game.pos, victim.pos) });
  sound.hit(material, { at: victim.pos, crit });
  // Whoever never struck counts as minus infinity, so the difference is infinite and the test
  // fails. After a blow at second 100, striking back is free at 219 but no longer at 220.
  const struckBack = clock - (game.aggressors.get(victim.id) ?? Number.NEGATIVE_INFINITY) < SELF_DEFENCE;
  if (victim.n === "b" && game.notoriety() === "b" && !struckBack) game.becomeCriminal(`atacou ${victim.name}`);
  return damage;
}

type Received = (game: Game, name: string) => void;

/** Special moves that whoever is struck applies to himself. */
const RECEIVED: { readonly [move: string]: Received | undefined } = {
  paralisante({ status, clock, ui }, name) {
    // paraImm is a moment on the clock, while para is a length. The immunity covers the paralysis
    // itself and a further stretch after it, so blows in a row cannot chain it.
    if ((status.paraImm ?? 0) > clock) return;
    status.para = Math.max(status.para ?? 0, PVP_LUTA.para);
    status.paraImm = clock + PVP_LUTA.para + PVP_LUTA.paraImm;
    ui.log(`${name} paralisou você com um golpe!`, "#c8b0ff");
  },
  desarmar(game, name) {
    const { status, clock, ui } = game;
    // Somebody fighting with the skill "luta" cannot be disarmed.
    if (game.weaponSkillKey() === "luta" || (status.disImm ?? 0) > clock) return;
    status.disarm = PVP_LUTA.disarmT;
    status.disImm = clock + PVP_LUTA.disarmT + PVP_LUTA.disarmImm;
    ui.log(`${name} desarmou você: seus golpes enfraquecem por ${PVP_LUTA.disarmT} s.`, REFUSAL);
  },
  golpe_mortal({ status, ui }, name) {
    // The longer of the running and the new effect stays; they do not add up.
    status.mortal = Math.max(status.mortal ?? 0, 6);
    ui.log(`${name} acertou um Golpe Mortal: você não regenera por 6 s.`, "#ff8a8a");
  },
};

export const pvpHandlers: ServerHandlers = {
  hit(game, { from, name = "Alguém", dmg, mg, rs, sp, lt }) {
    if (!game.me.alive) return;
    const { state, status, ui, clock } = game;
    const foe = game.remotes.get(from) ?? null;
    game.lastPvP = from;
    game.aggressors.set(from, clock);
    if (foe) {
      foe.anim.attack = 0;
      // A target already chosen is kept; the striker fills an empty place only.
      game.target ??= foe;
    }
    if (mg) {
      const skill = game.skill("resistencia");
      // The second argument lies 20 above the present skill, capped at 100: 45 gives 65, and 90
      // gives 100.
      game.gainSkill("resistencia", Math.min(100, skill + 20));
      if (rs) ui.floatText(game.headPos(), "resistiu", "#c8b0ff");
    }
    // A spell may carry a move's name; only real moves are applied.
    if (sp && Object.hasOwn(RECEIVED, sp)) RECEIVED[sp]?.(game, name);
    // A blow with lt breaks a running cast unless protect is above 0.
    if (lt && game.cast && !((status.protect ?? 0) > 0)) game.fizzle("O soco cortou sua concentração!");
    game.damagePlayer(dmg, foe);
    // Checked after damagePlayer, so that this blow counts; the message names the striker.
    if (state.hp <= 0 || game.dyingT > 0) game.net?.send({ t: "died", by: from, n: game.notoriety() });
  },

  kill(game, { victim = "", innocent }) {
    const { state, ui } = game;
    ui.log(`Você matou ${victim}.`, "#ff9a9a");
    if (innocent) {
      state.murders = finite(state.murders, 0) + 1;
      // Set anew by each murder, not added to what was left.
      state.murderDecay = MURDER_DECAY;
      state.karma = renown(state.karma - MURDER_KARMA);
      const now =
        state.murders >= MURDERER ? ` — você agora é ${game.o === "a" ? "uma ASSASSINA" : "um ASSASSINO"}` : "";
      ui.log(`Assassinato registrado (${state.murders}/${MURDERER}${now}).`, "#ff6a6a");
    }
    game.save();
  },
};
