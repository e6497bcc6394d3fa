/*
 * Plays the picture of a weapon's special move, found by id in one table of short recipes.
 * `specialFx` builds a `Strike` from the attacker's place, yaw and options, then calls the recipe,
 * or `unknownMove` when the id has none. Recipes use the methods of `Strike` to place effects at
 * the blow or round the attacker, and `fx` itself for other coordinates. Later parts are handed to
 * `fx.after`, and by then the strike still has the coordinates of its start. Slashes go through
 * `s.trail`, which draws nothing for ranged moves.
 */
import type { ColorRepresentation } from "three";
import { nativeRandom } from "../../base/random";
import { type Table, table } from "../../base/table";
import type { Effects } from "./effects";
import { stroke } from "./lightning";
import { type ParticleSet, show } from "./particles";
import type { Strike } from "./strike";
import type { EmitOptions, Point, SlashOptions } from "./types";

type Move = (fx: Effects, strike: Strike) => void;

/** A line of a recipe in one row. */
const set = (n: number, color: ColorRepresentation, y: number, how: EmitOptions): ParticleSet => ({ n, color, y, how });

/** Particles that do not glow. */
const dull = (how: EmitOptions): EmitOptions => ({ blend: "normal", ...how });

const EARTH = 0x7a6a50;
const DUST = 0x8a7a60;

const HEAVY_DUST = set(
  16,
  EARTH,
  0.2,
  dull({ speed: 4, up: 1.2, gravity: 2, life: 0.9, spread: 0.6, size: 0.5, size1: 1.4, alpha: 0.45 }),
);
const FALL_DUST = set(
  14,
  DUST,
  0.15,
  dull({ speed: 3, up: 0.6, gravity: 0, life: 0.8, spread: 0.8, size: 0.4, size1: 1.2, alpha: 0.4 }),
);
const WHIRL_DUST = set(
  24,
  DUST,
  0.2,
  dull({ speed: 5, up: 0.4, gravity: 0, life: 0.9, spread: 1.5, size: 0.5, size1: 1.4, alpha: 0.4 }),
);
const QUAKE_DUST = set(
  40,
  0x6a5a44,
  0.3,
  dull({ speed: 7, up: 1.5, gravity: 1, life: 1.2, spread: 1.2, size: 0.6, size1: 1.8, alpha: 0.5 }),
);
const QUAKE_CLODS = set(
  24,
  0x3a3028,
  0.2,
  dull({ speed: 6, up: 6, gravity: 16, life: 0.9, spread: 1.4, size: 0.16, size1: 0.12, hdr: 1 }),
);
/**
 * At height 0, since `Strike.particles` already starts at `h`, 1.1 above the target's ground. The
 * sets for `dust` and `own` start from the ground and bring their own height.
 */
const BROKEN_PLATE = set(8, 0xe0f0ff, 0, { speed: 5, up: 1, gravity: 9, life: 0.5, size: 0.07, size1: 0.04, hdr: 2 });
const PLAGUE = set(18, 0x6aff3a, 0, {
  speed: 1.4,
  up: 0.5,
  gravity: -0.3,
  life: 1.1,
  spread: 0.5,
  size: 0.3,
  size1: 0.8,
  hdr: 1.4,
  alpha: 0.6,
  fadeIn: true,
});
const DEATH_SMOKE = set(
  9,
  0x4a0c12,
  0,
  dull({ speed: 1.8, up: 0.8, gravity: -0.3, life: 1.3, spread: 0.5, size: 0.4, size1: 1.2, alpha: 0.3, fadeIn: true }),
);
const SHADOW = set(
  18,
  0x2c2440,
  0.7,
  dull({
    speed: 2.2,
    up: 0.6,
    gravity: -0.2,
    life: 1.2,
    spread: 0.9,
    size: 0.5,
    size1: 1.5,
    alpha: 0.32,
    fadeIn: true,
  }),
);
const RAGE = set(36, 0xff4a1a, 0.6, {
  speed: 3,
  up: 3,
  gravity: -0.5,
  life: 0.7,
  spread: 0.6,
  size: 0.3,
  size1: 0.02,
  hdr: 3,
});
const CHARGE_DUST = dull({
  speed: 0.8,
  up: 0.5,
  gravity: 0,
  life: 0.9,
  spread: 0.4,
  size: 0.5,
  size1: 1.3,
  alpha: 0.4,
  fadeIn: true,
});
const CHARGE_STREAK: EmitOptions = {
  speed: 0,
  up: 0,
  gravity: 0,
  life: 0.25,
  spread: 0.5,
  size: 0.5,
  size1: 0.05,
  hdr: 1.6,
};
const ARROW_DUST = dull({ speed: 1.2, up: 0.6, gravity: 2, life: 0.6, size: 0.25, size1: 0.6, alpha: 0.45 });

const TWIN_CUT: SlashOptions = { r: 1.6, len: 2, w: 0.5, color: 0xfff0d0, tilt: 0.7 };

/** Shown for moves that have no effect of their own. */
export const unknownMove: Move = (_fx, s) => {
  s.trail({ r: 1.6, len: 2, w: 0.5, color: 0xffd27a, tilt: 0.5 });
  s.flare(0xffd27a, 1.6);
};

/** By the id of the weapon's special move. */
export const SPECIAL_MOVES: Table<Move> = table<Move>(
  Object.entries<Move>({
    ignorar_armadura(_fx, s) {
      s.trail({ r: 1.7, len: 1.6, w: 0.3, color: 0x9ad8ff, tilt: 0.5, hdr: 3.5 });
      s.flare(0xbfe8ff, 1.8);
      s.sparks(18, 0xbfe8ff);
      s.particles(BROKEN_PLATE);
    },

    esmagador(fx, s) {
      const { x, y, z } = s.target;
      s.trail({ r: 1.5, len: 2, w: 0.6, color: 0xffc070, tilt: 1.45, dur: 0.2 });
      s.flare(0xffb060, 1.6, undefined, -0.4);
      // Drawn through `fx` to lie at the target's feet, as `s.shock` would put the ring 1.1
      // higher.
      fx.shock(x, y, z, 2.4, 0xffb060, { width: 0.18 });
      s.dust(HEAVY_DUST);
      fx.decal(x, z, 1.1, "cracks", 5);
    },

    concussao(_fx, s) {
      s.trail({ r: 1.5, len: 1.9, w: 0.5, color: 0xffe27a, tilt: -1.2 });
      s.flare(0xffe27a, 2, undefined, 0.4);
      s.shock(1.6, 0xffe27a, { width: 0.25 });
    },

    sangramento(fx, s) {
      s.trail({ r: 1.7, len: 2.2, w: 0.55, color: 0xff3a2a, tilt: 0.6, hdr: 2.2 });
      fx.blood(s.target.x, s.h, s.target.z, 26, 0x8a0a06);
      s.flare(0xff2a1a, 1.4);
    },

    infeccioso(_fx, s) {
      s.trail({ r: 1.6, len: 2, w: 0.5, color: 0x7aff3a, tilt: -0.5, hdr: 2.2 });
      s.particles(PLAGUE);
    },

    golpe_mortal(_fx, s) {
      s.trail({ r: 1.8, len: 2.4, w: 0.6, color: 0xb0101a, tilt: 0.9, hdr: 2.4 });
      s.flare(0xff1a2a, 2.2, 0.25);
      s.particles(DEATH_SMOKE);
    },

    paralisante(fx, s) {
      s.trail({ r: 1.6, len: 2, w: 0.45, color: 0x9ad8ff, tilt: -0.4, hdr: 3 });
      // `burstFx` draws its ring 1 below the height it is given, so from `s.h` the ring lies 0.1
      // above the target's ground.
      fx.burstFx(s.target.x, s.h, s.target.z, 0x9ad8ff);
    },

    desarmar(_fx, s) {
      s.trail({ r: 1.5, len: 1.4, w: 0.3, color: 0xffffff, tilt: 0.2 });
      s.sparks(24, 0xfff0c0);
      s.flare(0xffffff, 1.2);
    },

    derrubar(_fx, s) {
      s.trail({ r: 1.4, len: 2.6, w: 0.5, color: 0xffd27a, h: 0.35 });
      s.dust(FALL_DUST);
      s.shock(1.8, 0xffd27a, { width: 0.2 });
    },

    golpe_sombra(_fx, s) {
      s.trail({ r: 1.6, len: 2, w: 0.5, color: 0x6a5aa0, hdr: 1.6 });
      s.own(SHADOW);
    },

    golpe_duplo(_fx, s) {
      s.trail(TWIN_CUT);
      s.trail({ ...TWIN_CUT, r: 1.65, tilt: -0.7, rev: true, delay: 0.2 });
    },

    sequencia(fx, s) {
      // The three cuts start at 0, 0.13 and 0.26 with the middle one reversed; the flare at 0.3
      // comes after the last has begun.
      [0.5, -0.5, 1.4].forEach((tilt, k) => {
        s.trail({ r: 1.4, len: 1.7, w: 0.4, color: 0xffe0b0, tilt, rev: k === 1, delay: 0.13 * k });
      });
      fx.after(0.3, () => s.flare(0xffd090, 1.6));
    },

    redemoinho(fx, s) {
      s.trail({ r: 2.6, len: 6.28, w: 0.8, color: 0xffd27a, h: 0.9, dur: 0.38, hdr: 2 });
      s.trail({ r: 3.1, len: 6.28, w: 0.35, color: 0xffb060, h: 0.6, dur: 0.42, delay: 0.06, hdr: 1.8 });
      fx.shock(s.x, s.y, s.z, 4, 0xffd27a);
      s.own(WHIRL_DUST);
    },

    investida(fx, s) {
      // Without a start the strike itself serves as one, having x, y and z: the differences are 0
      // and the nine points all fall on the attacker.
      const from = s.options.from ?? s;
      // The whole path appears at once. Nine points, both ends included, give 18 puffs of dust and
      // 9 streaks; the height runs straight between the ends and does not follow the ground.
      for (let i = 0; i <= 8; i++) {
        const t = i / 8;
        const x = from.x + (s.x - from.x) * t;
        const y = from.y + (s.y - from.y) * t;
        const z = from.z + (s.z - from.z) * t;
        fx.emit(x, y + 0.15, z, 2, DUST, CHARGE_DUST);
        fx.emit(x, y + 1.1, z, 1, 0xffe0b0, CHARGE_STREAK);
      }
      s.trail({ r: 1.8, len: 2.4, w: 0.7, color: 0xffd27a, tilt: 1.2, hdr: 3 });
      s.flare(0xffd27a, 2.6);
      s.shock(2.2, 0xffd27a);
    },

    corte_cruzado(_fx, s) {
      s.trail({ r: 3.3, len: 2.1, w: 1.5, color: 0xffe8c0, dur: 0.26 });
      s.trail({ r: 3, len: 2, w: 0.5, color: 0xff6040, rev: true, delay: 0.05, hdr: 2 });
    },

    estocada(fx, s) {
      const reach = s.options.len ?? 5.5;
      // Fractions of the reach, counted from 0.6 before the attacker: with 5.5 the points lie at
      // 0.6, 1.26, 2.8 and 6.1. The four widths given to `stroke` match them one for one.
      const along = [0, 0.12, 0.4, 1].map((f) => {
        const { x, y, z } = s.ahead(0.6 + reach * f);
        return { x, y: y + 1.15, z };
      });
      const tip = along[3] as Point;
      // One lance of light, thickest before the hand.
      stroke(fx, along, 0x9ad0ff, 1.1, [0, 0.24, 0.15, 0], 0.26);
      fx.after(0.05, () => {
        fx.flare(tip.x, tip.y, tip.z, 0xcfe8ff, 1.6);
        fx.sparks(tip.x, tip.y, tip.z, 10, 0xcfe8ff);
      });
    },

    impacto(fx, s) {
      s.trail({ r: 1.4, len: 1.8, w: 0.6, color: 0xffb060, tilt: 1.5, dur: 0.16 });
      const { x, y, z } = s.ahead(0.9);
      fx.after(0.12, () => {
        fx.decal(x, z, 3.6, "cracks", 7);
        fx.shock(x, y, z, 4.4, 0xffa040, { width: 0.35, hdr: 2 });
        fx.shock(x, y, z, 2.6, 0xfff0c0, { width: 0.15, dur: 0.3, hdr: 1.6 });
        show(fx, x, y, z, QUAKE_DUST, QUAKE_CLODS);
        fx.flare(x, y + 0.5, z, 0xffb060, 1.8, 0.2);
        fx.flashLight(x, y + 1, z, 0xffa040, 35);
      });
    },

    chuva_flechas(fx, s) {
      const { target } = s;
      const radius = s.options.r ?? 3.5;
      // Its whole circle shows from the first moment.
      fx.groundRing(target.x, target.y, target.z, radius, 0xffc050, 1.1);
      // Three volleys of seven, 0.3 apart, with 0.025 between arrows: 21 in all, the last let go
      // at 0.6 + 0.15 = 0.75. Three such rains make 63 arrows, within the 72 that can be drawn.
      for (let i = 0; i < 3; i++)
        for (let j = 0; j < 7; j++) fx.after(0.3 * i + 0.025 * j, () => dropArrow(fx, s, radius));
    },

    tiro_perfurante(fx, s) {
      // With a target the flare and sparks show where the shot lands; without one there is just a
      // flash 0.8 ahead of the attacker and 1.5 up.
      if (s.options.to) {
        s.flare(0xffe0a0, 2);
        s.sparks(14, 0xffe0a0);
        return;
      }
      const { x, y, z } = s.ahead(0.8);
      fx.flare(x, y + 1.5, z, 0xffe0a0, 1.6, 0.15);
    },

    furia(fx, s) {
      fx.flare(s.x, s.y + 1.1, s.z, 0xff3a1a, 3, 0.3);
      fx.shock(s.x, s.y, s.z, 2.6, 0xff3a1a);
      s.own(RAGE);
      fx.flashLight(s.x, s.y + 1.5, s.z, 0xff3a1a, 60);
    },

    contra_ataque(fx, s) {
      // One id has two pictures: without `hit` a ring and a flare round the attacker, with it a
      // slash, a flash ahead and sparks.
      if (!s.options.hit) {
        // A paler blue is white on a sunny meadow.
        fx.shock(s.x, s.y, s.z, 1.6, 0x7ac4ff, { width: 0.2, dur: 0.5 });
        fx.flare(s.x, s.y + 1.1, s.z, 0x7ac4ff, 1.6, 0.25);
        return;
      }
      s.trail({ r: 1.6, len: 2.2, w: 0.5, color: 0xbfe4ff, tilt: -0.8, hdr: 3.2 });
      const { x, y, z } = s.ahead(0.6);
      fx.flare(x, y + 1.2, z, 0xffffff, 2.2);
      fx.sparks(s.x, s.y + 1.2, s.z, 20, 0xfff0c0);
    },
  }),
);

/** One arrow of a rain, somewhere within its circle. */
function dropArrow(fx: Effects, { target }: Strike, radius: number): void {
  const angle = nativeRandom() * 6.28;
  // The square root spreads the arrows evenly over the area; without it they would crowd at the
  // centre. A draw of 0.25 gives half the radius, and a circle of half the radius does hold a
  // quarter of the area.
  const far = radius * Math.sqrt(nativeRandom());
  const x = target.x + Math.cos(angle) * far;
  const z = target.z + Math.sin(angle) * far;
  const ground = fx.world.heightAt(x, z);
  // The arrows of a rain fall along the same slant: 2.5 aside on both axes and 13.9 down make
  // about 14.3, flown at 38 in some 0.38 seconds, far below `LONGEST_FLIGHT`.
  fx.projectile({
    from: { x: x - 2.5, y: ground + 14, z: z - 2.5 },
    to: { x, y: ground + 0.1, z },
    speed: 38,
    arrow: true,
    streak: true,
    // Gets the target point, not the arrow's last place. The stroke drawn back from it keeps the
    // slant of the fall: 0.6 in 3.3 is the same as 2.5 in 13.9.
    onHit(hit) {
      fx.emit(hit.x, hit.y + 0.1, hit.z, 3, DUST, ARROW_DUST);
      // The eye keeps the way that it came.
      stroke(fx, [{ x: hit.x - 0.6, y: hit.y + 3.3, z: hit.z - 0.6 }, hit], 0xf4ead2, 0.7, [0, 0.045], 0.2);
    },
  });
}
