/*
 * Shows and sounds a spell on its way and calls the delivery's land when it arrives, leaving the
 * harm to whoever supplied that callback. strikeOne and strikeMany each look up the spell's fx in
 * a table and fall back to a plain effect when the table has no entry. For single targets, land
 * runs on a projectile's hit, at the end of an announced delay, or at once. For places, the show
 * starts first and land follows after the entry's seconds.
 */
import { groundDist } from "../../base/distance";
import { nativeRandom } from "../../base/random";
import { type Table, table } from "../../base/table";
import type { SpellDef } from "../../data/types";
import type { Game } from "../../game/types";
import type { Point } from "../../render/types";
import { chestOf } from "../aim";
import { announce } from "../telegraph";

/** How spells travel and what they look and sound like. Nothing here hurts anybody. */

export interface Delivery {
  spell: SpellDef;
  /** Who casts, the way he looks, and what he rides. */
  from: { readonly pos: Point; readonly rotY: number; readonly mount: unknown };
  /** Where it goes: the very point of whoever is aimed at, so that it follows him. */
  to: Point;
  /** What happens where it arrives. */
  land(): void;
  /** Somebody else's spell, which is only seen and heard here. */
  replay?: true;
}

/**
 * Whoever adds one must see to it that land gets called, now or later, or the spell is seen but
 * has no effect.
 */
type Deliver = (game: Game, delivery: Delivery) => void;

/** Metres above the feet at which spells leave the hands. */
const HANDS = 1.7;

/**
 * The flight figures of a projectile, with what is shown at its end: `at` is where the flight
 * ended, `to` the point that was aimed at.
 */
interface Shot {
  speed: number;
  size: number;
  style: "fire" | "energy";
  arrive(game: Game, at: Point, to: Point, color: number): void;
}

const zap = (game: Game, at: Point, color: number, big: boolean): void => {
  game.sound.play("zap", { at });
  game.fx.burstFx(at.x, at.y, at.z, color, big);
};

const SHOTS: Readonly<Record<"arrow" | "ebolt" | "fireball", Shot>> = {
  arrow: { speed: 30, size: 0.18, style: "energy", arrive: (game, at, _, color) => zap(game, at, color, false) },
  ebolt: { speed: 24, size: 0.35, style: "energy", arrive: (game, at, _, color) => zap(game, at, color, true) },
  fireball: {
    speed: 24,
    size: 0.35,
    style: "fire",
    // The height comes from the target's point and not from the impact, because the shot flies at
    // chest height and would otherwise explode there.
    arrive(game, at, to, color) {
      game.sound.play("boom", { at, vol: 0.8 });
      game.fx.explode(at.x, to.y, at.z, color, 1.5);
    },
  },
};

const shoot =
  ({ speed, size, style, arrive }: Shot): Deliver =>
  (game, { spell: { color }, from: { pos, rotY, mount }, to, land }) => {
    // On foot a shot starts 0.8 ahead and 1.7 up, mounted 1.3 ahead and 1.7 + 0.9 = 2.6 up. With
    // rotY 0, ahead means along +z.
    const ahead = mount ? 1.3 : 0.8; // before the horse's neck
    game.fx.projectile({
      from: {
        x: pos.x + Math.sin(rotY) * ahead,
        y: pos.y + HANDS + (mount ? 0.9 : 0),
        z: pos.z + Math.cos(rotY) * ahead,
      },
      to: chestOf(to),
      speed,
      size,
      color,
      trail: color,
      style,
      onHit(at) {
        arrive(game, at, to, color);
        land();
      },
    });
  };

/** Spells that strike one. Any other way is a burst on the spot. */
const ONE: Table<Deliver> = table<Deliver>(
  Object.entries<Deliver>({
    arrow: shoot(SHOTS.arrow),
    ebolt: shoot(SHOTS.ebolt),
    fireball: shoot(SHOTS.fireball),
    // Nothing travels here, so land runs before strikeOne returns. Callers must have everything
    // ready that land uses.
    lightning(game, { to, land }) {
      game.fx.lightning(to.x, to.y, to.z);
      game.sound.play("thunder", { at: to });
      land();
    },
    flamestrike(game, { to, land }) {
      game.fx.pillar(to.x, to.y, to.z);
      game.sound.play("flame", { at: to });
      land();
    },
    explosion(game, { spell, to, land }) {
      announce(game, {
        at: to,
        follow: true,
        radius: 1.6,
        color: spell.color,
        seconds: spell.delay ?? 1,
        // A method's name is not in scope in its own body, so the land() called at the end is the
        // delivery's, not this one calling itself.
        land() {
          game.sound.play("boom", { at: to });
          game.fx.explode(to.x, to.y, to.z, spell.color, 3);
          land();
        },
      });
    },
  }),
);

const burst: Deliver = (game, { to, land }) => {
  game.sound.play("zap", { at: to, rate: 0.85 });
  land();
};

/**
 * A spell whose fx is missing from ONE still lands, by way of burst.
 */
export const strikeOne: Deliver = (game, delivery) => (ONE[delivery.spell.fx ?? ""] ?? burst)(game, delivery);

interface Wide {
  /** Until the harm. */
  seconds: number;
  show(game: Game, at: Point, delivery: Delivery): void;
}

const METEORS = 6;

/** Spells that strike a place. */
const MANY: Table<Wide> = table<Wide>(
  Object.entries<Wide>({
    chain: {
      seconds: 0.05,
      show(game, at, { spell }) {
        // The map makes a new list, so the push below leaves the game's own list of creatures
        // alone.
        const struck: Point[] = game.enemiesNear(at, spell.radius ?? 5).map(({ pos }) => pos);
        // Whoever is aimed at may be no enemy of this player.
        if (!struck.some((point) => groundDist(point, at) < 1)) struck.push(at);
        for (const { x, y, z } of struck) game.fx.lightning(x, y, z);
        game.sound.play("thunder", { at });
      },
    },
    meteor: {
      seconds: 0.5,
      // Six meteors start 0.09 apart, the last at 0.45, just before the harm at 0.5. Their
      // scatter, up to 3 to each side on x and z, is for the eye alone, as land knows nothing of
      // it.
      show(game, at) {
        for (let i = 0; i < METEORS; i++)
          game.fx.after(0.09 * i, () => {
            const x = at.x + 6 * nativeRandom() - 3;
            const z = at.z + 6 * nativeRandom() - 3;
            game.fx.meteor(x, game.world.heightAt(x, z), z);
          });
        game.sound.play("flame", { at, vol: 0.6 });
        game.sound.play("boom", { at, delay: 0.45 });
        game.sound.play("boom", { at, delay: 0.7, vol: 0.7, rate: 0.85 });
      },
    },
    quake: {
      seconds: 0.05,
      show(game, at, { replay }) {
        game.fx.shock(at.x, at.y, at.z, 9, 0xb08050, { width: 0.4, dur: 0.7 });
        game.fx.decal(at.x, at.z, 5, "cracks", 8);
        game.sound.play("rumble", { at, vol: 1.6 });
        // A replayed quake stops here: ring, cracks and rumble are shown, but the camera shake,
        // the dust and the boom belong to one's own spell.
        if (replay) return;
        // The larger value wins, so a stronger shake already under way is not weakened.
        game.camShake = Math.max(game.camShake, 0.8);
        game.fx.emit(at.x, at.y + 0.3, at.z, 60, 0x8a7a60, QUAKE_DUST);
        game.sound.play("boom", { at, rate: 0.7 });
      },
    },
  }),
);

/**
 * Declared after the table that uses it, which works because show reads it only when a quake is
 * cast, long after the module has loaded.
 */
const QUAKE_DUST = {
  blend: "normal",
  speed: 8,
  up: 1.5,
  gravity: 1,
  life: 1.3,
  spread: 4,
  size: 0.6,
  size1: 1.8,
  alpha: 0.45,
} as const;

const plainBlast: Wide = {
  seconds: 0.05,
  show: (game, at) => void game.sound.play("boom", { at }),
};

/**
 * land is handed over as a bare function and loses its `this`, so a delivery's land must work from
 * its closure alone.
 */
export const strikeMany: Deliver = (game, delivery) => {
  const { seconds, show } = MANY[delivery.spell.fx ?? ""] ?? plainBlast;
  show(game, delivery.to, delivery);
  game.later(seconds, delivery.land);
};
