/*
 * Counts down what lasts for a time and acts when it ends, then gives back health, mana and
 * stamina. `clocks` has to come before the other steps here, because it writes the `frame.T` that
 * `regeneration` compares with `game.lastCombat`. The state lives on `game`, `game.status` and
 * `game.state`, and `dt` is in seconds. Steps that hurt or heal the body stand still for ghosts,
 * and `deathFall` is what turns a dying hero into one.
 */
import { nowSeconds } from "../../base/clock";
import { feature } from "../../base/feature";
import { QUIET, REFUSAL } from "../../base/text-colors";
import { ITEMS } from "../../data/index";
import type { Game } from "../game";
import { MURDER_DECAY } from "../rules/renown";
import type { FrameSteps } from "./frame";

/** Everything that merely runs out: cooldowns, states, light, guilt; and what the body wins back. */

const floor0 = (v: number | undefined, dt: number): number => Math.max(0, (v ?? 0) - dt);

/**
 * States that are no more than a number of seconds and end without a word. `criminal` and `invis`
 * have steps of their own because something happens at their end.
 */
const RUNNING_OUT = [
  "para",
  "protect",
  "reactive",
  "reflect",
  "light",
  "mortal",
  "furia",
  "riposte",
  "disarm",
] as const;

/** Out of combat, on the page's clock. */
const CALM_AFTER = 6;

export const timerFields = feature({
  /** Seconds until lava burns again. */
  lavaT: 0,
});

export const timerSteps = {
  clocks(game, frame) {
    frame.T = nowSeconds();
    game.anim.t = (game.anim.t ?? 0) + frame.dt;
    game.clock += frame.dt;
    game.events.update(frame.dt);
  },
  cooldowns(game, { dt }) {
    // Unlike the other three this one sinks below 0, so readiness has to be tested as 0 or less.
    game.swingCD -= dt;
    game.potionCD = floor0(game.potionCD, dt);
    game.foodCD = floor0(game.foodCD, dt);
    game.throwCD = floor0(game.throwCD, dt);
  },
  foodHealing(game, { dt }) {
    const meal = game.status.meal;
    if (!meal || !game.me.alive) return;
    // Twice as fast out of combat, but from the same store: at a rate of 3 and a `dt` of 0.1, it
    // gives 0.3 in combat and 0.6 outside. The store shrinks even when health is already full.
    const heal = Math.min(meal.left, meal.rate * dt * (game.inCombatT > 0 ? 1 : 2));
    meal.left -= heal;
    game.state.hp = Math.min(game.maxHp, game.state.hp + heal);
    if (meal.left <= 0.01) game.status.meal = null;
  },
  mealTime(game, { dt }) {
    const meal = game.state.refeicao;
    if (!meal) return;
    meal.t -= dt;
    if (meal.t > 0) return;
    game.state.refeicao = null;
    game.ui.log(`O efeito da refeição (${meal.name}) terminou.`, "#bbbbbb");
  },
  combatTimers(game, { dt }) {
    game.inCombatT = floor0(game.inCombatT, dt);
    if (game.flashT > 0) {
      game.flashT -= dt;
      // Reached once per flash, in the frame that takes the timer to 0 or below.
      if (game.flashT <= 0) game.bodies.flashRim(game.model, false);
    }
  },
  deathFall(game, { dt }) {
    if (!(game.dyingT > 0)) return;
    game.dyingT -= dt;
    game.anim.dead += dt;
    if (game.dyingT <= 0) {
      // Cleared before `setGhost`, so that the hero no longer counts as dying when it runs.
      game.dyingT = 0;
      game.setGhost(true);
    }
  },
  statusTimers(game, { dt }) {
    const status = game.status;
    for (const key of RUNNING_OUT) {
      const left = status[key];
      if (left && left > 0) status[key] = Math.max(0, left - dt);
    }
  },
  torch(game, { dt }) {
    const shield = game.state.equip.shield;
    const item = shield ? ITEMS[shield.id] : undefined;
    if (!shield || !item?.torch) return;
    // The first frame in hand takes the full time from the item's record; after that the torch
    // carries its own. It burns only while it is in the shield slot.
    shield.burn = (shield.burn ?? item.burn ?? 0) - dt;
    if (shield.burn > 0) return;
    game.state.equip.shield = null;
    game.ui.log("Sua tocha se apagou.", REFUSAL);
    game.refreshEquipVisual();
    game.ui.refresh();
  },
  criminalTime(game, { dt }) {
    const status = game.status;
    if (!status.criminal || status.criminal <= 0) return;
    status.criminal -= dt;
    if (status.criminal > 0) return;
    status.criminal = 0;
    game.ui.log(`Você não é mais ${game.o === "a" ? "uma criminosa" : "um criminoso"}.`, "#7fb0ff");
  },
  murderCounts(game, { dt }) {
    const state = game.state;
    if (!(state.murders > 0)) return;
    state.murderDecay -= dt;
    if (state.murderDecay > 0) return;
    state.murders--;
    // Counts expire one at a time, each after a full `MURDER_DECAY`.
    state.murderDecay = MURDER_DECAY;
    game.ui.log(`Uma contagem de assassinato expirou (${state.murders}).`, QUIET);
  },
  invisibility(game, { dt }) {
    const status = game.status;
    if (!status.invis || status.invis <= 0) return;
    status.invis -= dt;
    if (status.invis > 0) return;
    status.invis = 0;
    // The hero's look is left alone if he is still hidden by other means.
    if (!game.hidden) game.applyGhostMats(false);
    game.ui.log("Você voltou a ser visível.", "#a0c0ff");
  },
  buffs(game, { dt }) {
    const buffs = game.status.buffs;
    let ended = false;
    for (const buff of buffs) {
      buff.t -= dt;
      // The list is rebuilt only when something has ended. Several effects that end in one frame
      // share one message.
      if (buff.t <= 0) ended = true;
    }
    if (!ended) return;
    game.status.buffs = buffs.filter((buff) => buff.t > 0);
    game.ui.log("Um efeito mágico terminou.", "#888888");
  },
  poison(game, { dt }) {
    const poison = game.status.poison;
    if (!poison || game.state.ghost || game.dyingT > 0) return;
    poison.t -= dt;
    poison.acc = (poison.acc || 0) + dt;
    if (poison.acc >= 1.5) {
      poison.acc = 0;
      // The whole of `dps` is dealt at once, every 1.5 seconds.
      game.damagePlayer(poison.dps);
    }
    // Read anew from the status, because `damagePlayer` has run in between and the poison may have
    // changed.
    if (game.status.poison && game.status.poison.t <= 0) game.status.poison = null;
  },
  lava(game, { dt }) {
    const pools = game.world.lava;
    if (!pools?.length || game.state.ghost || game.dyingT > 0) return;
    // Runs down away from the lava too, so stepping in after a while burns at once.
    game.lavaT -= dt;
    if (game.lavaT > 0) return;
    const { x, y, z } = game.pos;
    for (const pool of pools) {
      // The rim does not burn: a pool with `r` 4 hurts within 3.4. The step returns at the first
      // pool that does, so overlapping ones burn once.
      if (Math.hypot(x - pool.x, z - pool.z) >= 0.85 * pool.r) continue;
      game.lavaT = 0.6;
      game.damagePlayer(8);
      game.fx.emit(x, y + 0.3, z, 12, 0xff6a1a, { speed: 2, up: 3, life: 0.5 });
      return;
    }
  },
  regeneration(game, { dt, T }) {
    if (game.state.ghost || game.dyingT > 0) return;
    regenerate(game, dt, T - game.lastCombat > CALM_AFTER);
  },
} satisfies FrameSteps;

function regenerate(game: Game, dt: number, calm: boolean): void {
  const { state, status } = game;
  // `mortal` stops health from coming back, but not mana or stamina.
  if (!((status.mortal ?? 0) > 0)) {
    const rate = calm ? 1.6 : 0.2 + game.mealFx("hp");
    state.hp = Math.min(game.maxHp, state.hp + rate * dt);
  }

  const metal = game.metalArmor();
  const maxMana = game.maxMana;
  const skill = metal ? 0 : game.skill("meditacao") / 30;
  // With a skill of 60 and no metal, mana gains 2.5 a second, or 4.5 while meditating, before
  // mount and meal add theirs. Metal armour takes away the whole share of the skill.
  const rate = 0.5 + skill * (game.meditating ? 2 : 1) + (game.rideBonus()?.regen ?? 0) + game.mealFx("mana");
  state.mana = Math.min(maxMana, state.mana + rate * dt);
  const full = state.mana >= maxMana;
  // Full mana or a step ends the meditation.
  if (game.meditating && (full || game.anim.moving)) game.meditating = false;
  // About one chance in 2.5 seconds on average, whatever the frame rate. It does not ask for
  // active meditation.
  if (calm && !full && !metal && Math.random() < dt * 0.4) game.gainSkill("meditacao", game.skill("meditacao"));

  const stam = (game.anim.moving ? 1.5 : 4) * (1 + game.mealFx("vigor"));
  state.stam = Math.min(game.maxStam, state.stam + stam * dt);
}
