/*
 * Builds spell effects at a given place out of smaller ones: flares, particles, rings, decals,
 * light and flames. Most parts start at once; the spirals of `healFx` and `curseFx` are spaced by
 * `after`, `meteor` waits for its projectile's `onHit` before it calls `explode`, and `fireField`
 * ends by a timer. The place is fixed at the call, so nothing here follows a body that walks on.
 * Take `y` as the ground, except in `burstFx`, where it is the middle of the burst and the ring is
 * drawn 1 below.
 */
import type { ColorRepresentation, Object3D } from "three";
import { Flame, light, lightField } from "./flames";
import { strikeBolt } from "./lightning";
import { fxOperations } from "./operations";
import { show } from "./particles";
import type { EmitOptions } from "./types";

/** What spells show: bursts, fire from below and above, healing and curses. */
export type SpellOps = typeof spellOps;

const SOOT = 0x241e1a;

const HEAL_STRAND: EmitOptions = {
  speed: 0.3,
  up: 1.2,
  gravity: -0.5,
  life: 0.7,
  spread: 0.05,
  size: 0.22,
  size1: 0.02,
  hdr: 2.6,
};
const HEAL_MOTES: EmitOptions = {
  speed: 0.6,
  up: 2.5,
  gravity: -1,
  life: 0.9,
  spread: 0.9,
  size: 0.1,
  size1: 0.02,
  hdr: 3,
  fadeIn: true,
};
const CURSE_STRAND: EmitOptions = {
  speed: 0.2,
  up: -0.5,
  gravity: 0,
  life: 0.6,
  spread: 0.1,
  size: 0.28,
  size1: 0.05,
  hdr: 2.2,
};
const CURSE_CLOUD: EmitOptions = {
  blend: "normal",
  speed: 0.6,
  up: -0.2,
  gravity: 0,
  life: 1.1,
  spread: 0.6,
  size: 0.7,
  size1: 1.5,
  alpha: 0.5,
  fadeIn: true,
};
const BOLT_GLOW: EmitOptions = { speed: 1, up: 0, gravity: 0, life: 0.22, size: 0.4, hdr: 2.5 };
const PILLAR_FIRE: EmitOptions = { speed: 4, up: 6, gravity: 2, life: 0.9, spread: 1.2, size: 0.4, hdr: 3 };
const PILLAR_SMOKE: EmitOptions = {
  blend: "normal",
  speed: 0.8,
  up: 2.5,
  gravity: -0.3,
  life: 2,
  spread: 0.8,
  size: 0.9,
  size1: 2.6,
  alpha: 0.45,
  fadeIn: true,
};

export const spellOps = fxOperations({
  burstFx(x: number, y: number, z: number, color: ColorRepresentation, big = false): void {
    // Scales reach, light and counts but no duration: a big burst has 26 * 1.5 = 39 particles and
    // 15 sparks.
    const k = big ? 1.5 : 1;
    this.flare(x, y, z, color, 1.5 * k, 0.18);
    this.emit(x, y, z, Math.round(26 * k), color, {
      speed: 5 * k,
      up: 1,
      gravity: 0,
      life: 0.45,
      spread: 0.3,
      size: 0.28,
      size1: 0.02,
      hdr: 2.4,
      drag: 0.92,
    });
    this.sparks(x, y, z, Math.round(10 * k), color);
    this.shock(x, y - 1, z, 1.6 * k, color, { width: 0.25, dur: 0.35 });
    this.flashLight(x, y + 0.5, z, color, 25 * k);
  },

  explode(x: number, y: number, z: number, color: ColorRepresentation = 0xff6a1a, size = 2.4): void {
    // The numbers below hold as written at a size of 2.4, where this is 1. A meteor's 2.2 gives
    // about 0.92, so 46 particles become about 42 and the ring's radius 2.75; the light of 120 is
    // not scaled.
    const k = size / 2.4;
    this.flare(x, y + 0.8, z, color, 4 * k, 0.28);
    // A hot core inside the coloured flash; it ends first, 0.12 against 0.28, and leaves the
    // colour to fade.
    this.flare(x, y + 0.8, z, 0xfff2c0, 2 * k, 0.12);
    show(
      this,
      x,
      y,
      z,
      {
        n: 46 * k,
        color,
        y: 0.7,
        how: {
          speed: 7 * k,
          up: 2.5,
          gravity: 1.5,
          life: 0.55,
          spread: 0.8 * k,
          size: 0.7 * k,
          size1: 0.1,
          hdr: 3,
          drag: 0.93,
        },
      },
      {
        n: 22 * k,
        color: 0xffc060,
        y: 0.6,
        how: { speed: 10 * k, up: 4, gravity: 12, life: 0.8, spread: 0.4, size: 0.1, size1: 0.02, hdr: 5 },
      },
      {
        n: 11 * k,
        color: 0x4a4038,
        y: 0.8,
        how: {
          blend: "normal",
          speed: 3 * k,
          up: 1.8,
          gravity: -0.4,
          life: 2.2,
          spread: 1.6 * k,
          size: 0.7 * k,
          size1: 2.3 * k,
          alpha: 0.26,
          fadeIn: true,
          drag: 0.97,
        },
      },
      {
        n: 10 * k,
        color: 0x3a3028,
        y: 0.3,
        how: {
          blend: "normal",
          speed: 6 * k,
          up: 5,
          gravity: 14,
          life: 0.9,
          spread: 0.5,
          size: 0.14,
          size1: 0.1,
          hdr: 1,
          alpha: 1,
        },
      },
    );
    this.shock(x, y, z, 1.25 * size, color, { width: 0.3 });
    this.decal(x, z, 0.9 * size, "scorch", 8);
    this.flashLight(x, y + 1.5, z, color, 120);
  },

  /** A spiral that rises round the body: two strands when `strong`. */
  healFx(x: number, y: number, z: number, color: ColorRepresentation = 0x5dff7a, strong = false): void {
    const strands = strong ? 2 : 1;
    for (let n = 0; n < 18; n++)
      this.after(0.03 * n, () => {
        // From step 0 to 17 the strand narrows from 0.75 to 0.41, climbs from 0.2 to 2.24 and
        // turns 11.9 radians, nearly twice round, in about half a second.
        const r = 0.75 - 0.02 * n;
        for (let l = 0; l < strands; l++) {
          // Half a turn more for the second strand keeps it opposite the first.
          const a = 0.7 * n + l * Math.PI;
          this.emit(x + Math.cos(a) * r, y + 0.2 + 0.12 * n, z + Math.sin(a) * r, 2, color, HEAL_STRAND);
        }
      });
    this.emit(x, y + 1, z, 16, 0xffffff, HEAL_MOTES);
    this.shock(x, y, z, 1.8, color, { width: 0.45, dur: 0.7, hdr: 2 });
    this.flashLight(x, y + 1.5, z, color, 30);
  },

  /** A spiral that closes round the body from above. */
  curseFx(x: number, y: number, z: number, color: ColorRepresentation): void {
    for (let n = 0; n < 12; n++)
      this.after(0.035 * n, () => {
        const a = 0.9 * n;
        // Shrinks from 0.9 to 0.24 over the twelve steps. It would reach 0 at step 15, so a longer
        // spiral needs a smaller decrease, or it opens again on the far side.
        const r = 0.9 - 0.06 * n;
        this.emit(x + Math.cos(a) * r, y + 2.4 - 0.15 * n, z + Math.sin(a) * r, 2, color, CURSE_STRAND);
      });
    this.emit(x, y + 1.6, z, 10, 0x140c18, CURSE_CLOUD);
    this.shock(x, y, z, 1.3, color, { width: 0.3, dur: 0.5, hdr: 2 });
  },

  lightning(x: number, y: number, z: number, color: ColorRepresentation = 0x9ad8ff): void {
    for (const point of strikeBolt(this, x, y, z, color)) this.emit(point.x, point.y, point.z, 2, color, BOLT_GLOW);
    this.sparks(x, y + 0.3, z, 22, color);
    this.flare(x, y + 0.6, z, color, 2.6, 0.2);
    this.shock(x, y, z, 1.8, color, { width: 0.25, dur: 0.35 });
    this.decal(x, z, 0.9, "scorch", 5);
    this.flashLight(x, y + 3, z, color, 90);
  },

  pillar(x: number, y: number, z: number, color: ColorRepresentation = 0xff5a10): void {
    // A column rather than a camp fire.
    const flame = light(this, new Flame(1.7, 5.4, 2.2, color), x, y, z);
    // Put on the list of flashes with its age and its duration of 0.9, so no timer is set here as
    // in `fireField`.
    this.flashes.push({ kind: "fire", flame, t: 0, dur: 0.9 });
    this.emit(x, y + 1, z, 50, color, PILLAR_FIRE);
    this.emit(x, y + 2.5, z, 10, SOOT, PILLAR_SMOKE);
    this.shock(x, y, z, 2, color, { width: 0.3 });
    this.decal(x, z, 1.3, "scorch", 7);
    this.flashLight(x, y + 2, z, color, 90);
  },

  meteor(x: number, y: number, z: number, color: ColorRepresentation = 0xff7a22): void {
    // Starts 4 aside on both axes and 15.7 above its aim, some 16.7 away: at 34 it lands after
    // about 0.49 seconds.
    this.projectile({
      from: { x: x - 4, y: y + 16, z: z - 4 },
      to: { x, y: y + 0.3, z },
      speed: 34,
      color,
      size: 0.45,
      trail: color,
      style: "fire",
      // Takes back the 0.3 by which the aim was raised, so the explosion, its ring and its light
      // are measured from the ground that was asked for.
      onHit: (at) => this.explode(at.x, at.y - 0.3, at.z, color, 2.2),
    });
  },

  /** Burns for `dur` seconds of real time, also while the game's frames rest. Returns its flames. */
  fireField(x: number, y: number, z: number, dur: number): Object3D[] {
    const flames = lightField(this, x, y, z);
    setTimeout(() => {
      // A flame that the caller took out sooner is no trouble, since `removeFromParent` does
      // nothing without a parent.
      for (const flame of flames) flame.removeFromParent();
    }, dur * 1000);
    return flames;
  },
});
