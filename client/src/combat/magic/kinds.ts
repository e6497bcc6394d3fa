/*
 * Turns a cast spell into its effect: carryOut finds the spell by id and calls the entry of CAST
 * for its kind. Blows and area spells hand a land callback to strikeOne or strikeMany and do their
 * harm only when it is called, while the other kinds act at once. Curses share onTarget, and
 * enchantments of the player share enchantSelf. Many entries split by whom they meet, since the
 * player's health and states live on the game, another player is reached over the net, and a
 * creature is changed directly.
 */
import { Vector3 } from "three";
import { type Table, table } from "../../base/table";
import { colorHex } from "../../base/text";
import { REFUSAL } from "../../base/text-colors";
import { MAX_FOLLOWERS, PVP, SPELLS } from "../../data/index";
import type { SpellDef } from "../../data/types";
import type { Game } from "../../game/types";
import { leadsUpRim } from "../../world/rules/rim";
import { floorPlan, freeWay } from "../../world/terrain/dungeons/free-way";
import { regionAt } from "../../world/terrain/frames";
import { healingOf, QUAKE, resistChance } from "../rules/magic";
import type { CombatTarget, Creature, HitOptions, PlayerStatus } from "../types";
import { strikeMany, strikeOne } from "./delivery";
import { burnGround } from "./fire-fields";

/** What each kind of spell does once it is cast. */

/** `target` is whom it was cast at; the player's own proxy for spells on himself. */
type Cast = (game: Game, spell: SpellDef, target: CombatTarget | null, id: string) => void;

const SPARKLE = { speed: 2, up: 2.5, gravity: -1, life: 0.8, spread: 1 };
const LILAC = "#c8b0ff";

/**
 * One scratch vector shared by all floating texts. What over returns is this same object, so use
 * it at once and never keep it, as the next call overwrites it.
 */
const _over = new Vector3();

const over = (target: CombatTarget, lift: number): Vector3 =>
  _over.set(target.pos.x, target.pos.y + lift, target.pos.z);

const sparkle = ({ fx }: Game, { pos }: { pos: Vector3 }, color: number, count = 25): void =>
  fx.emit(pos.x, pos.y + 1, pos.z, count, color, SPARKLE);

/** The number over the head of whoever is healed. */
const healed = (game: Game, target: CombatTarget, amount: number): void =>
  game.ui.floatText(target.headPos?.(_over) ?? over(target, 2.3), `+${Math.round(amount)}`, "#5dff7a", true);

/** A state that a curse leaves on a creature, and the seconds that it lasts. */
function curse(game: Game, spell: SpellDef, target: CombatTarget): void {
  // Without a duration the state gets 0 seconds, except for poison, which brings its own 12.
  const { dur = 0, stat, kind } = spell;
  const { status } = target;
  // With magia at 120 the poison does 3 + 6 = 9 a second. Paralysis grows with avaliar instead: 8
  // seconds at skill 100 become 12.
  if (kind === "poison") status.poison = { t: 12, dps: Math.round(3 + game.skill("magia") / 20), acc: 0, src: game.me };
  else if (kind === "paralyze") status.para = dur * (1 + game.skill("avaliar") / 200);
  else {
    // The stat "all" does both: with a duration of 20 the target is slowed for 20 seconds and
    // disarmed for 5.
    if (stat === "dex" || stat === "all") status.slow = dur;
    if (stat === "str" || stat === "all") status.disarm = dur / 4;
  }
}

const onTarget: Cast = (game, spell, target) => {
  const { ui, sound, fx } = game;
  if (!target) return;
  // On the player himself a curse becomes a buff entry with the spell's own amount, and practises
  // his resistance. Nothing below this branch, such as the resist roll or the provoking, applies
  // to him.
  if (target.isPlayer) {
    game.addBuff(spell.stat ?? "all", Number(spell.amt) || 0, spell.dur ?? 0, spell.name);
    const skill = game.skill("resistencia");
    game.gainSkill("resistencia", skill + 10);
    sparkle(game, target, spell.color);
    sound.play("fail");
    return;
  }
  const { x, y, z } = target.pos;
  fx.curseFx(x, y, z, spell.color);
  sound.play("curse", { at: target.pos });
  // For another player's figure only the effect and the sound are played here; no state is written
  // to it.
  if (target.isRemote) return;
  const { resist } = target.def;
  // A creature without resistance skips the roll altogether, so no random number is drawn for it.
  if (resist && Math.random() < resistChance(resist)) {
    ui.floatText(over(target, 2.2), "resistiu", LILAC);
    return;
  }
  // Must come before the blow of 1 damage below, which takes the states along in its message; the
  // other way round it would leave without them.
  curse(game, spell, target);
  ui.floatText(over(target, 2.2), spell.name, LILAC);
  // A server learns of states with the blow that carries them.
  if (target.net !== null && target.net !== undefined) game.hurtCreature(target, 1, { kind: "magic" });
  game.provoke(target);
  game.markCombat();
};

/** Spells that enchant the player for a while, and what they say. */
const SELF: Table<
  readonly [
    state: keyof PlayerStatus & ("light" | "reactive" | "protect" | "reflect" | "invis"),
    text: string,
    color: string,
  ]
> = table({
  light: ["light", "Seus olhos se ajustam à escuridão.", "#fff0a0"],
  reactive: ["reactive", "Uma armadura reativa envolve você.", "#ffc860"],
  protect: ["protect", "Suas magias estão protegidas contra interrupções.", "#d0e0ff"],
  reflect: ["reflect", "Um escudo mágico reflete feitiços.", "#6aa8ff"],
  invis: ["invis", "Você está invisível.", "#a0c0ff"],
});

const enchantSelf: Cast = (game, spell) => {
  // The kind is the key here, not the id. A kind without an entry changes nothing.
  const entry = SELF[spell.kind];
  if (!entry) return;
  const [state, text, color] = entry;
  // Sets the time instead of adding to it, so casting again starts the duration afresh.
  game.status[state] = spell.dur ?? 0;
  if (state === "invis") game.applyGhostMats(true);
  game.ui.log(text, color);
  sparkle(game, game, spell.color);
  game.sound.play("heal");
};

/** How far one may leap, metres. */
const LEAP = { most: 10, least: 2 };
/** Ground below this is deep water. */
const DRY = -0.5;
/** Room that the leaper needs, metres round him. */
const GIRTH = 0.4;

/** Where a leap along (dx, dz) ends; null when it leads nowhere. */
function leapFrom({ pos, world }: Game, dx: number, dz: number): { x: number; z: number } | null {
  // A floor plan exists only for some regions; its presence decides below which rule a landing
  // point must meet.
  const floor = floorPlan(regionAt(pos.x));
  // Tries the longest leap first and shortens it by one metre at a time, so the first free point
  // is the farthest. With a boulder of radius 1.1 ten metres ahead, 10 and 9 lie within 1.1 + 0.4
  // of its centre and 8 is taken.
  for (let far = LEAP.most; far >= LEAP.least; far--) {
    const point = { x: pos.x + dx * far, z: pos.z + dz * far };
    // Not into a tree, a boulder or a house either, nor through a palisade.
    if (world.grid.any(point.x, point.z, GIRTH) || world.grid.parted(pos, point)) continue;
    // With a floor plan the whole way is judged by freeWay. In the open the landing ground must
    // lie above DRY and the leap must not lead up the rim.
    const free = floor
      ? freeWay(floor, world.grid, pos, point)
      : world.heightAt(point.x, point.z) > DRY && !leadsUpRim(world.heightAt, pos, point);
    if (free) return point;
  }
  return null;
}

/**
 * The Record type asks for an entry for each kind in SpellDef, so a new kind fails to compile
 * until it is handled here.
 */
const CAST: Readonly<Record<SpellDef["kind"], Cast>> = {
  dmg(game, spell, target, id) {
    if (!target) return;
    const options: HitOptions = {
      kind: spell.fx === "fireball" || spell.fx === "flamestrike" ? "fire" : "magic",
      color: colorHex(spell.color),
      sp: id,
    };
    strikeOne(game, {
      spell,
      from: game,
      to: target.pos,
      land() {
        // The shot took time to arrive, and its target may have died or been removed since.
        if (!target.alive || (target as Creature).gone) return;
        const { x, y, z } = target.pos;
        game.fx.burstFx(x, y + 1, z, spell.color, spell.c >= 4);
        // Damage is worked out on arrival, so it reflects skills and states of that moment. Blows
        // against other players are scaled by PVP.spell.
        game.hurtCreature(target, game.spellDamage(spell, target) * (target.isRemote ? PVP.spell : 1), options);
        game.markCombat();
      },
    });
  },

  aoe(game, spell, target) {
    // This is the point itself and not a copy made here, so show and land both read it as it is
    // when they run.
    const centre = spell.self || !target ? game.pos : target.pos;
    strikeMany(game, {
      spell,
      from: game,
      to: centre,
      land() {
        // Enemies are gathered on landing, not at the cast: whoever has left the circle by then is
        // spared, and whoever has entered is hit. Each gets a damage figure of its own.
        for (const foe of game.enemiesNear(centre, spell.radius ?? 5))
          game.hurtCreature(foe, game.spellDamage(spell, foe) * (spell.self ? QUAKE : 1), { kind: "magic" });
        game.markCombat();
      },
    });
  },

  heal(game, spell, target, id) {
    const { state } = game;
    const amount = healingOf(spell, game.skill("magia"), game.skill("avaliar"));
    const patient = target ?? game.me;
    if (patient.isPlayer) {
      // With 90 of 100 health and a heal of 25, the gain is 10, and 10 is the number shown. The
      // outer max keeps health above the limit from being cut down.
      const gain = Math.max(0, Math.min(amount, game.maxHp - state.hp));
      state.hp += gain;
      healed(game, game.me, gain);
    } else if (patient.isRemote) {
      // Health is not touched on this side; the message carries the amount and the spell's id.
      game.net?.send({ t: "pheal", to: (patient as { id?: unknown }).id, amt: amount, s: id });
      healed(game, patient, amount);
    } else {
      const creature = patient as Creature;
      creature.hp = Math.min(creature.maxHp, creature.hp + amount);
      healed(game, creature, amount);
    }
    const { x, y, z } = patient.pos;
    game.sound.play("heal", { at: patient.pos });
    game.fx.healFx(x, y, z, undefined, spell.c >= 4);
  },

  buff(game, spell, target) {
    const who = target ?? game.me;
    const amount = Number(spell.amt) || 0;
    // The player gets a timed buff. A creature gets a new def with five more levels, so other
    // holders of the old def object are not raised along with it.
    if (who.isPlayer) {
      // An amount of 10 with avaliar at 100 becomes 15.
      const more = Math.round(amount * (1 + game.skill("avaliar") / 200));
      game.addBuff(spell.stat ?? "all", more, spell.dur ?? 0, spell.name);
    } else who.def = { ...who.def, level: who.def.level + 5 };
    const { x, y, z } = who.pos;
    sparkle(game, who, spell.color);
    game.fx.shock(x, y, z, 1.8, spell.color);
    game.sound.play("heal", { at: who.pos });
  },

  debuff: onTarget,
  poison: onTarget,
  paralyze: onTarget,

  cure(game, spell, target) {
    const who = target ?? game.me;
    // The player's poison is kept on the game's status, so clearing it on his proxy would not do.
    (who.isPlayer ? game.status : who.status).poison = null;
    game.sound.play("heal", { at: who.pos });
    sparkle(game, who, spell.color);
  },

  food(game) {
    const dishes = ["pao", "carne_assada", "peixe_assado"];
    game.receiveItem(dishes[Math.floor(Math.random() * dishes.length)] ?? "pao", 1);
    game.sound.play("pick");
  },

  light: enchantSelf,
  reactive: enchantSelf,
  protect: enchantSelf,
  reflect: enchantSelf,
  invis: enchantSelf,

  teleport(game, spell) {
    const { input, pos, rotY } = game;
    const push = Math.hypot(input.jx, input.jz);
    // A stick pushed past 0.2 gives the direction, divided by its length so that the leap's
    // distance stays in metres: (0.3, 0.4) becomes (0.6, 0.8). Otherwise the leap goes where the
    // player faces.
    const [dx, dz] = push > 0.2 ? [input.jx / push, input.jz / push] : [Math.sin(rotY), Math.cos(rotY)];
    const end = leapFrom(game, dx, dz);
    if (!end) return;
    sparkle(game, game, spell.color, 30);
    game.placePlayer(end.x, end.z);
    // pos was taken before the move, so this counts on placePlayer writing into that same vector.
    game.camTarget.copy(pos);
    sparkle(game, game, spell.color, 30);
    game.sound.play("dash");
  },

  recall(game, spell) {
    // From the island the journey is asynchronous: text and sound wait until it reports arrival,
    // and the return keeps the move to the village from running as well.
    if (game.state.ilha) {
      game.travel("ilha_porta").then((arrived) => {
        if (!arrived) return;
        game.ui.log("Você retorna à sua ilha, na porta de casa.", "#9a7aff");
        game.sound.play("res");
      });
      return;
    }
    game.placePlayer(-10, 3);
    game.camTarget.copy(game.pos);
    for (const pet of game.pets) {
      // Dead pets stay where they fell, and a ridden one is left out; the others are set beside
      // the player at ground height.
      if (!pet.alive || pet.mounted) continue;
      const [x, z] = [game.pos.x - 1, game.pos.z + 1];
      pet.pos.set(x, game.world.heightAt(x, z), z);
    }
    sparkle(game, game, spell.color, 40);
    game.sound.play("res");
    game.ui.log("Você retorna à Vila de Aurora.", "#9a7aff");
  },

  field(game, spell, target) {
    const { pos, rotY } = game;
    // Without a target the fire starts 6 ahead of the player.
    const at = target?.pos ?? { x: pos.x + 6 * Math.sin(rotY), z: pos.z + 6 * Math.cos(rotY) };
    burnGround(game, spell, at);
  },

  summon(game, spell) {
    const types = spell.creature ?? [];
    // An empty list gives index 0 and thus undefined, which the next line turns into doing
    // nothing.
    const type = types[Math.floor(Math.random() * types.length)];
    if (!type) return;
    // Counts the newcomer in, and does so before it is created, so a refusal leaves no creature
    // behind.
    if (game.followers() + 1 > MAX_FOLLOWERS) {
      game.ui.log("Você tem seguidores demais.", REFUSAL);
      return;
    }
    const { pos, rotY, world } = game;
    let at = { x: pos.x + 2.5 * Math.sin(rotY), z: pos.z + 2.5 * Math.cos(rotY) };
    // If the point 2.5 ahead lies in a wall, the creature appears where the player stands.
    if (world.wallAt?.(at.x, at.z)) at = { x: pos.x, z: pos.z };
    // Magia lengthens the stay: 60 seconds at skill 100 become 90.
    const summonT = (spell.dur ?? 60) * (1 + game.skill("magia") / 200);
    const creature = game.newCreature(type, { owner: "me", summonT, pos: at });
    creature.summoned = true;
    game.addPet(creature);
    sparkle(game, creature, spell.color, 40);
    game.sound.play("res", { at: creature.pos });
    game.ui.log(`Você invocou: ${creature.name}.`, "#d0a0ff");
  },

  res(game, _spell, target) {
    if (target) game.revivePet(target as Creature);
  },
};

/** Carries a cast spell out. */
export function carryOut(game: Game, id: string, target: CombatTarget | null): void {
  // An id that is not in the table finds no spell, and the call ends without effect.
  const spell = SPELLS[id];
  if (spell) CAST[spell.kind](game, spell, target, id);
}
