import { Vector3 } from "three";
import { randBetween } from "../../base/random";
import { FAILURE } from "../../base/text-colors";
import type { Range } from "../../data/types";
import type { Game } from "../../game/types";
import type { Point } from "../../render/types";
import { ring } from "../rules/areas";
import { announce } from "../telegraph";
import type { CombatTarget, Creature, HitOptions } from "../types";

/** The blows that bosses and dragons announce. Whoever leaves the ring in time loses nothing. */

const SLAM = { cd: 8, radius: 5.5, seconds: 1.3, damage: [24, 36] as Range, color: 0xff2222 };
const BREATH = { ring: 3.6, radius: 3.8, seconds: 1.1, puffs: 14, blast: 0.38 };

/** Colours of the ring, of odd and even puffs, and of the blast. */
const FIRE = { ring: 0xff4a10, puffs: [0xffc040, 0xff7a1a], blast: 0xff6a1a } as const;
const FROST = { ring: 0x5ab8ff, puffs: [0xe0f4ff, 0x9ad8ff], blast: 0x8ad0ff } as const;

const RUBBLE = { speed: 9, up: 3, life: 0.7, spread: 2 };
const BLAST = { speed: 6, up: 2, life: 0.8, spread: 2.5, size: 0.6, hdr: 3 };

const _head = new Vector3();

/** Raises the arm for a blow that falls when its ring is full. The plain strike of that swing is left out. */
function windUp(creature: Creature, seconds: number): void {
  creature.slamming = true;
  creature.windUp = seconds;
  creature.anim.attack = 0;
  creature.anim.windUp = seconds;
  creature.hitDone = true;
}

/** Whether the announced blow still comes: its owner may have died, gone home or been taken away meanwhile. */
function strikes(creature: Creature): boolean {
  const strikes = creature.slamming && creature.alive && !creature.gone;
  creature.slamming = false;
  return strikes;
}

interface Blast {
  at: { x: number; z: number };
  radius: number;
  damage: Range;
  /** Share of the damage that the player's armour keeps out. */
  kept(armor: number): number;
  options?: HitOptions;
}

/** Strikes the player and his pets in the circle. True when it fell on the player. */
function strikeAll(game: Game, creature: Creature, { at, radius, damage, kept, options }: Blast): boolean {
  const inside = ring(at, radius);
  const area = (who: CombatTarget): boolean => inside(who) && !game.world.grid.parted(at, who.pos);
  if (creature.isPet) {
    for (const foe of game.creatures)
      if (foe !== creature && foe.alive && !foe.isPet && !foe.decor && area(foe))
        foe.takeDamage(randBetween(...damage), creature, options);
    return false;
  }
  const hit = game.me.alive && !game.dash && !game.crossing && area(game.me);
  if (hit) game.damagePlayer(Math.round(randBetween(...damage) * (1 - kept(game.armor()))), creature);
  for (const pet of game.pets)
    if (pet.alive && !pet.mounted && area(pet)) pet.takeDamage(randBetween(...damage), creature, options);
  return hit;
}

/** Pounds the ground around itself. */
export function bossSlam(creature: Creature): void {
  const { game, pos } = creature;
  const at = { x: pos.x, y: pos.y, z: pos.z };
  creature.slamCD = SLAM.cd;
  windUp(creature, SLAM.seconds);
  announce(game, {
    at,
    radius: SLAM.radius,
    color: SLAM.color,
    seconds: SLAM.seconds,
    land() {
      if (!strikes(creature)) return;
      const { fx, sound } = game;
      sound.play("boom", { at: pos, range: 60 });
      sound.play("rumble", { at: pos, range: 60, vol: 0.8 });
      game.camShake = Math.max(game.camShake, 0.4);
      fx.emit(at.x, pos.y + 0.3, at.z, 60, 0xb07040, RUBBLE);
      fx.shock(at.x, pos.y, at.z, 6, 0xff5533);
      const { radius, damage } = SLAM;
      const hit = strikeAll(game, creature, { at, radius, damage, kept: (armor) => Math.min(0.3, armor / 200) });
      if (!hit || !game.bandage) return;
      game.bandage = null;
      game.ui.setProgress(null);
      game.ui.log("A pancada derrubou sua bandagem!", FAILURE);
    },
  });
}

/** Breathes fire or frost onto the point where its target stands now. */
export function breathAttack(creature: Creature): void {
  const { game, pos, target, def } = creature;
  const { breath } = def;
  if (!breath || !target) return;
  const { x, z } = target.pos;
  const at = { x, y: game.world.heightAt(x, z), z };
  const colors = breath.frost ? FROST : FIRE;
  creature.breathCD = breath.cd;
  windUp(creature, BREATH.seconds);
  game.sound.play("roar", { at: pos, range: 60 });
  announce(game, {
    at,
    radius: BREATH.ring,
    color: colors.ring,
    seconds: BREATH.seconds,
    land() {
      if (!strikes(creature)) return;
      stream(game, creature.headPos(_head), at, colors.puffs);
      // The breath is on its way: it arrives even if the dragon falls.
      game.later(BREATH.blast, () => {
        if (creature.gone) return;
        game.fx.emit(at.x, at.y + 0.4, at.z, 60, colors.blast, BLAST);
        game.fx.flashLight(at.x, at.y + 2, at.z, colors.blast, 90);
        game.camShake = Math.max(game.camShake, 0.35);
        game.sound.play("flame", { at, range: 60 });
        strikeAll(game, creature, {
          at,
          radius: BREATH.radius,
          damage: breath.dmg,
          kept: (armor) => Math.min(0.5, armor / 140),
          options: { kind: breath.frost ? "magic" : "fire" },
        });
      });
    },
  });
}

/** Puffs from the mouth to the ground, one after the other and ever wider. */
function stream(game: Game, head: Vector3, at: Point, colors: readonly [number, number]): void {
  const { x, y, z } = head;
  for (let c = 0; c < BREATH.puffs; c++) {
    const h = c / BREATH.puffs;
    game.later(0.025 * c, () =>
      game.fx.emit(
        x + (at.x - x) * h,
        y - 0.6 + (at.y + 0.5 - (y - 0.6)) * h,
        z + (at.z - z) * h,
        6,
        colors[c % 2 ? 1 : 0],
        {
          speed: 2 + 3 * h,
          up: 0.5,
          gravity: -0.5,
          life: 0.5,
          size: 0.6 + 0.6 * h,
          hdr: 3,
          spread: 0.4 + h,
        },
      ),
    );
  }
}
