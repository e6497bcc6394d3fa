/*
 * Carries out the weapon moves that need no later hit to trigger them. `resolveInstant` checks the
 * player's condition and weapon, then looks the move up in a table by its id. A move seeks its
 * foes first, refuses if it lacks what it needs, and only then pays and strikes, at once or
 * through `later`. The boolean goes back to `armSpecial`, which starts the cooldowns only on true,
 * so a move must return true exactly when it was paid for.
 */
import type { SoundName } from "../../audio/types";
import { feature } from "../../base/feature";
import { type Table, table } from "../../base/table";
import { QUIET } from "../../base/text-colors";
import { counted } from "../../data/grammar";
import { ITEMS, SPECIALS } from "../../data/index";
import { nameOfItem } from "../../data/names";
import type { Game } from "../../game/types";
import { isBehindWall } from "../creature/finding-ways";
import { ammoOf } from "../player/attack";
import { along, circle, cone, line } from "../rules/areas";
import type { Creature, SelectedTarget } from "../types";
import { foesOf, sweep } from "./harm";

/** The moves that happen at the press of their button. */

/** Answers whether it took place. A refusal costs nothing. */
type Instant = (game: Game, id: string) => boolean;

const NOBODY = "Nenhum inimigo ao alcance.";

/** What only archers can do, and what everybody can. */
const ARCHERS = "chuva_flechas";
const ANYBODY = ["furia", "contra_ataque"];

/** Seconds until each volley of a rain of arrows lands; each takes one arrow from the quiver. */
const VOLLEYS = [0.5, 0.8, 1.1] as const;
const RAIN_RADIUS = 3.5;

const WHIRL_RADIUS = 3.6;
const WHIRL_SECONDS = 0.45;

/** Cosine of half the angle that a wide sweep covers: 60° to either side. */
const FAN = 0.5;

/** The current target, if a move may strike it at all. */
function chosen({ target, pos }: Game, reach: number): SelectedTarget | null {
  // Null does not always end a move: the charge and the rain fall back on the nearest enemy, and
  // the thrust and the cross cut use the target only to turn.
  if (!target?.alive || target.isPet || target.isRemote) return null;
  return target.pos.distanceTo(pos) <= reach && !isBehindWall(target, pos) ? target : null;
}

/**
 * Returns the literal false, so that a move can refuse and leave in one statement. It also drops
 * whatever move was readied for the next hit.
 */
function refuse(game: Game, text = NOBODY): false {
  game.ui.log(text, QUIET);
  game.armed = null;
  return false;
}

/**
 * Mana is not tested here; `armSpecial` has done so through `specialState`. Call it after the last
 * possible refusal, since nothing gives the mana back.
 */
function pay(game: Game, id: string): void {
  const def = SPECIALS[id];
  if (!def) return;
  game.state.mana -= def.mana;
  game.armed = null;
  game.markCombat();
  game.breakHide();
  game.ui.floatText(game.headPos(), def.name, "#ffd27a");
}

/** A blow of its own kind. It may hold the next one up, but never hastens it. */
function swing(game: Game, clip: string, seconds: number): void {
  game.anim.attack = 0;
  game.anim.attackDur = seconds;
  game.anim.forceClip = clip;
  // A swing delay of 1 s gives 0.8 s, one of 2 s is held to 1 s, and 1.5 s still left on the
  // cooldown stays 1.5.
  game.swingCD = Math.max(game.swingCD, Math.min(1, 0.8 * game.swingDelay()));
}

/** How the player wards off a blow. */
export function guard(game: Game): void {
  const sound: SoundName = game.state.equip.shield ? "block" : "parry";
  game.anim.block = 0.5;
  game.sound.play(sound, { vol: 0.6 });
}

const INSTANT: Table<Instant> = table<Instant>(
  Object.entries<Instant>({
    redemoinho: (game) => game.resolveWhirlwind(),

    investida(game, id) {
      const target = chosen(game, 9) ?? game.nearestEnemy(9);
      if (!target) return refuse(game, "Nenhum inimigo a até 9 m para a Investida.");
      pay(game, id);
      game.target = target;
      game.faceTo(target.pos);
      // Only the start is made here: `chargeTick` does the running and the blow. The starting
      // point is copied out number by number, because `pos` changes during the run and the effect
      // at the end needs the old spot.
      game.charge = { t: target as Creature, from: { x: game.pos.x, y: game.pos.y, z: game.pos.z }, time: 0 };
      game.sound.play("dash");
      return true;
    },

    corte_cruzado(game, id) {
      const target = chosen(game, 6);
      // The turn comes before the search, because the cone is laid along `rotY`.
      if (target) game.faceTo(target.pos);
      const foes = foesOf(game).filter(cone(game.pos, game.rotY, 3.5, FAN, 0.9));
      if (!foes.length) return refuse(game);
      pay(game, id);
      swing(game, "Sword_Regular_C", 0.45);
      game.sound.play("spin");
      game.specialShow(id, target?.pos);
      // With a top damage of 20 the wound takes 3 a second; with 10, 1.5 rounds to 2, which is
      // also the least.
      const dps = Math.max(2, Math.round(0.15 * game.dmgRange()[1]));
      for (const foe of foes) {
        foe.status.bleed = { t: 5, dps, acc: 0, src: game.me };
        sweep(game, foe, 1);
      }
      return true;
    },

    estocada(game, id) {
      const target = chosen(game, 8);
      if (target) game.faceTo(target.pos);
      // The same length limits the search and is handed to the effect, so the picture matches the
      // reach.
      const len = 5.5 + (game.weaponDef().reach ?? 0);
      const { pos, rotY } = game;
      const foes = foesOf(game).filter(line(pos, rotY, { from: -0.3, to: len, width: 0.75 }));
      if (!foes.length) return refuse(game);
      pay(game, id);
      swing(game, "Sword_Regular_A", 0.4);
      game.sound.play("dash");
      game.specialShow(id, target?.pos, { len });
      // Sorted along the thrust, the foes are struck one after another: the first after 0.03 s,
      // the third after 0.09 s.
      foes.sort((a, b) => along(pos, rotY, a) - along(pos, rotY, b));
      foes.forEach((foe, i) => {
        game.later(0.03 * (i + 1), () => {
          // Foes were chosen at the press of the button, and one may have died or gone before its
          // turn.
          if (!foe.alive || foe.gone) return;
          game.fx.sparks(foe.pos.x, foe.pos.y + 1, foe.pos.z);
          sweep(game, foe, 1, 0.5);
        });
      });
      return true;
    },

    impacto(game, id) {
      const { pos, rotY } = game;
      // The circle lies 0.9 ahead of the player, so it reaches farther in front than behind. At
      // `rotY` 0 that is straight along +z.
      const centre = { x: pos.x + 0.9 * Math.sin(rotY), z: pos.z + 0.9 * Math.cos(rotY) };
      const foes = foesOf(game).filter(circle(centre, 3.8));
      if (!foes.length) return refuse(game);
      pay(game, id);
      swing(game, "Sword_Attack", 0.55);
      game.specialShow(id);
      game.later(0.12, () => {
        game.sound.play("boom");
        game.camShake = Math.max(game.camShake, 0.45);
        for (const foe of foes) {
          if (!foe.alive || foe.gone) continue;
          // Stunned before the blow, as `sweep` expects of every state.
          game.stunCreature(foe, 1.5);
          sweep(game, foe, 0.9);
        }
      });
      return true;
    },

    chuva_flechas(game, id) {
      const target = chosen(game, 18) ?? game.nearestEnemy(16);
      if (!target) return refuse(game);
      const base = game.weaponDef().ammo ?? "flecha";
      // All kinds that fit the weapon count together: two of one and one of another are enough for
      // the three volleys.
      const carried = ammoOf(base).reduce((n, kind) => n + game.countItem(kind), 0);
      if (carried < VOLLEYS.length) {
        const name = nameOfItem(base).toLowerCase();
        return refuse(game, `Chuva de Flechas precisa de ${counted(VOLLEYS.length, name)}.`);
      }
      // Read before any arrow is taken, so the best kind's bonus holds for all volleys, even if it
      // runs out on the first.
      const first = ITEMS[game.bestAmmo(base) ?? ""];
      const bonus = Number(first?.dmg ?? 0);
      // The best kind is asked for anew each time, since the last arrow may have been its last.
      for (const _ of VOLLEYS) game.removeItem(game.bestAmmo(base) ?? base, 1);
      pay(game, id);
      game.faceTo(target.pos);
      game.anim.attack = 0;
      game.anim.attackDur = 0.5;
      game.anim.forceClip = null;
      game.sound.play("bow");
      // Plain numbers fix the spot: the rain falls where the target stood, not where it has walked
      // since.
      const { x, y, z } = target.pos;
      game.specialShow(id, { x, y, z });
      for (const seconds of VOLLEYS)
        game.later(seconds, () => {
          // Foes are looked up as each volley lands. Whoever steps out is spared, whoever steps in
          // is struck, and one who stays can be hit three times.
          for (const foe of game.enemiesNear({ x, z }, RAIN_RADIUS)) {
            // Half the arrow's bonus is added after `specialDmg` has reckoned with armour: a bonus
            // of 4 adds 2 a volley.
            const damage = game.specialDmg(foe, 0.45) + 0.5 * bonus;
            game.hurtCreature(foe, damage, { aoe: true });
            if (foe.alive) game.provoke(foe);
          }
        });
      return true;
    },

    furia(game, id) {
      pay(game, id);
      // `specialState` shows the move as active while this is above 0, and `armSpecial` then turns
      // a second press away.
      game.status.furia = 8;
      game.sound.play("roar", { rate: 1.55, vol: 0.7 });
      game.specialShow(id);
      return true;
    },

    contra_ataque(game, id) {
      pay(game, id);
      game.status.riposte = 3;
      guard(game);
      game.specialShow(id);
      game.ui.log("Em guarda: o próximo golpe corpo a corpo será revidado.", "#bfe4ff");
      return true;
    },
  }),
);

export const instantOps = feature({
  /** Seconds left of a whirl. */
  spinT: 0,

  /** Carries out an instant move. False when nothing happened, and nothing was paid. */
  resolveInstant(id: string): boolean {
    const move = INSTANT[id];
    // These cases end silently and leave a readied move as it is, unlike `refuse`.
    if (!move || !this.me.alive || (this.status.para ?? 0) > 0 || this.cast || this.charge) return false;
    // Both sides must agree: a bow passes only with the rain of arrows, a sword only with the
    // other moves.
    const fits = ANYBODY.includes(id) || !!this.weaponDef().ranged === (id === ARCHERS);
    return fits ? move(this, id) : refuse(this, `${SPECIALS[id]?.name} não funciona com esta arma.`);
  },

  resolveWhirlwind(): boolean {
    const foes = foesOf(this).filter((foe) => foe.pos.distanceTo(this.pos) < WHIRL_RADIUS);
    if (!foes.length) return refuse(this, "Nenhum inimigo por perto.");
    this.state.mana -= SPECIALS.redemoinho.mana;
    this.armed = null;
    this.spinT = WHIRL_SECONDS;
    swing(this, "Sword_Attack", WHIRL_SECONDS);
    this.sound.play("spin");
    this.specialShow("redemoinho");
    // Every blow falls in this same call; the whirl's time does not delay them.
    for (const foe of foes) sweep(this, foe, 0.9);
    this.breakHide();
    this.markCombat();
    return true;
  },
});
