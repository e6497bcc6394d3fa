/*
 * Turns game events into particle bursts by looking up constant recipes and handing them to `emit`
 * on the effects service. A recipe fixes number, colour and flight. The operations choose one by
 * struck material or kind of ground, then add what depends on the event, such as direction, tint
 * or a critical hit. Nothing is remembered between calls except a scratch colour. Within this set
 * `impact` alone scales its counts by `this.mul`, while `this.lite` drops the flash of an ordinary
 * flesh blow and all of `deathFx`.
 */
import { Color, type ColorRepresentation } from "three";
import { roundHalfUp, TAU } from "../../base/numbers";
import { nativeRandom } from "../../base/random";
import { type Table, table } from "../../base/table";
import { fxOperations } from "./operations";
import { type ParticleSet, show } from "./particles";
import type { EmitOptions, HitMaterial, ImpactOptions } from "./types";

/** Blows, deaths, gathering magic and footsteps. */
export type HitOps = typeof hitOps;

/**
 * Also a marker: `deathFx` compares a given body colour with this exact number to decide on a
 * pool, so callers that pass red blood must use the same value.
 */
export const BLOOD = 0x6a0a06;

/**
 * "normal" blending sends these to the smoke pool with their colour as given. Without it `emit`
 * would deepen the hue and let the dark red glow.
 */
const DROPLETS: EmitOptions = {
  blend: "normal",
  speed: 3.5,
  up: 2.2,
  gravity: 9,
  life: 0.55,
  size: 0.22,
  size1: 0.12,
  hdr: 1,
  alpha: 0.95,
};
const SPARKS: EmitOptions = { speed: 7, up: 2, gravity: 10, life: 0.35, size: 0.12, size1: 0.02, hdr: 4 };
/**
 * Negative gravity makes the dust rise slowly, and it grows from 0.35 to 0.9 while it fades.
 */
const DUST: EmitOptions = {
  blend: "normal",
  speed: 0.8,
  up: 0.4,
  gravity: -0.2,
  life: 0.8,
  size: 0.35,
  size1: 0.9,
  alpha: 0.35,
  hdr: 1,
};
/**
 * All motion and spread are zero, so the one particle stays exactly on the point of impact. `emit`
 * would otherwise fill in its own speed, lift and scatter. The sizes come from `impact`.
 */
const FLASH: EmitOptions = { speed: 0, up: 0, gravity: 0, life: 0.09, spread: 0, hdr: 2.6 };

interface HitSet {
  /**
   * Count of an ordinary blow, before the doubling for a critical hit and the factor `this.mul`.
   */
  n: number;
  /** "body": the struck body's own blood or chips. */
  color: ColorRepresentation | "body";
  /** Whether the set flies away from the striker. */
  away: boolean;
  how: EmitOptions;
}

interface HitRecipe {
  /** Colour of a body that names none. */
  body: ColorRepresentation;
  sets: readonly HitSet[];
  /** A flash of light; sizes of a normal and a critical hit. */
  flash?: { color: ColorRepresentation; size: number; crit: number; critOnlyOnLow?: boolean };
}

/**
 * `cone` has an effect only when `emit` gets a direction. A blow without `dir` scatters the chips
 * all round instead.
 */
const chips = (color: ColorRepresentation | "body"): HitSet => ({
  n: 5,
  color,
  away: true,
  how: {
    blend: "normal",
    cone: 0.8,
    speed: 4,
    up: 2,
    gravity: 11,
    life: 0.55,
    spread: 0.1,
    size: 0.11,
    size1: 0.07,
    hdr: 1,
    alpha: 1,
  },
});
const chipDust = (color: ColorRepresentation): HitSet => ({
  n: 2,
  color,
  away: false,
  how: {
    blend: "normal",
    speed: 0.8,
    up: 0.4,
    gravity: -0.2,
    life: 0.6,
    spread: 0.2,
    size: 0.3,
    size1: 0.8,
    hdr: 1,
    alpha: 0.3,
  },
});

/**
 * Looked up by struck material; a material without an entry gets MAGIC_HIT. "body" in a set takes
 * the victim's colour, while a fixed colour, such as that of the armour sparks, stays the same for
 * every victim.
 */
const HITS: Table<HitRecipe> = table<HitRecipe>(
  Object.entries({
    flesh: {
      body: BLOOD,
      sets: [
        {
          n: 5,
          color: "body",
          away: true,
          how: {
            blend: "normal",
            cone: 0.55,
            speed: 4.2,
            up: 1.2,
            gravity: 10,
            life: 0.5,
            spread: 0.12,
            size: 0.13,
            size1: 0.07,
            hdr: 1,
            alpha: 0.95,
            drag: 0.97,
          },
        },
        {
          n: 2,
          color: "body",
          away: true,
          how: {
            blend: "normal",
            cone: 0.3,
            speed: 1.2,
            up: 0.3,
            gravity: 0,
            life: 0.3,
            spread: 0.1,
            size: 0.3,
            size1: 0.6,
            hdr: 0.8,
            alpha: 0.35,
          },
        },
        {
          n: 1,
          color: "body",
          away: true,
          how: {
            blend: "normal",
            cone: 0.4,
            speed: 2,
            up: 1.5,
            gravity: 12,
            life: 0.7,
            spread: 0.05,
            size: 0.16,
            size1: 0.12,
            hdr: 0.9,
            alpha: 1,
          },
        },
      ],
      flash: { color: 0xffe0c0, size: 0.55, crit: 0.9, critOnlyOnLow: true },
    },
    armor: {
      body: BLOOD,
      sets: [
        {
          n: 5,
          color: 0xffc070,
          away: true,
          how: { cone: 0.8, speed: 8, up: 1.5, gravity: 12, life: 0.3, spread: 0.08, size: 0.1, size1: 0.02, hdr: 4.5 },
        },
        {
          n: 2,
          color: "body",
          away: true,
          how: {
            blend: "normal",
            cone: 0.55,
            speed: 3,
            up: 1,
            gravity: 10,
            life: 0.4,
            spread: 0.1,
            size: 0.12,
            size1: 0.06,
            hdr: 1,
            alpha: 0.9,
          },
        },
      ],
      flash: { color: 0xfff0d0, size: 0.7, crit: 1.1 },
    },
    bone: {
      body: 0xd8cfb4,
      sets: [chips(0xd8cfb4), chipDust(0x9a9280)],
      flash: { color: 0xfff0d0, size: 0.5, crit: 0.5 },
    },
    stone: {
      body: 0x6a6660,
      sets: [
        chips("body"),
        chipDust(0x7a746a),
        {
          n: 2,
          color: 0xffd090,
          away: true,
          how: { cone: 0.9, speed: 6, up: 1, gravity: 10, life: 0.25, size: 0.08, size1: 0.02, hdr: 4 },
        },
      ],
      flash: { color: 0xfff0d0, size: 0.5, crit: 0.5 },
    },
  } satisfies Record<string, HitRecipe>),
);

/**
 * Has no flash, so `impact` ends after the particles. Drag works per update: at 0.92 about 43% of
 * the speed is left after ten updates.
 */
const MAGIC_HIT: HitRecipe = {
  body: 0xb08aff,
  sets: [
    {
      n: 6,
      color: "body",
      away: false,
      how: { speed: 3, up: 0.6, gravity: 0, life: 0.4, spread: 0.2, size: 0.2, size1: 0.02, hdr: 3, drag: 0.92 },
    },
  ],
};

const DEATH_DUST: ParticleSet = {
  n: 6,
  color: 0x7a6a50,
  y: 0.2,
  how: {
    blend: "normal",
    speed: 1.6,
    up: 0.4,
    gravity: 0,
    life: 0.9,
    spread: 0.6,
    size: 0.4,
    size1: 1.2,
    alpha: 0.3,
    hdr: 1,
  },
};

/** What a foot throws up: particles of one foot, and of a mount's hoof. */
interface Step extends Omit<ParticleSet, "n"> {
  /**
   * Replaces the single count of a ParticleSet; `stepFx` picks index 0 for a foot and 1 for a
   * hoof.
   */
  n: readonly [foot: number, hoof: number];
}

/**
 * Grass and leaves share this one object, so a change here alters both.
 */
const TURF: Step = {
  n: [1, 2],
  color: 0x6a6448,
  y: 0.1,
  how: {
    blend: "normal",
    speed: 0.6,
    up: 0.3,
    gravity: -0.2,
    life: 0.6,
    size: 0.3,
    size1: 0.6,
    alpha: 0.22,
    hdr: 1,
  },
};

/** By ground kind; null: nothing. Any other ground gives dust. */
const STEPS: Table<Step | null> = table<Step | null>(
  Object.entries({
    stone: null,
    water: {
      n: [2, 3],
      color: 0xbfd8e8,
      y: 0.05,
      how: {
        blend: "normal",
        speed: 1.8,
        up: 1.8,
        gravity: 9,
        life: 0.45,
        spread: 0.3,
        size: 0.09,
        size1: 0.05,
        alpha: 0.7,
        hdr: 1.2,
      },
    },
    snow: {
      n: [2, 3],
      color: 0xe8eef5,
      y: 0.1,
      how: {
        blend: "normal",
        speed: 0.8,
        up: 0.5,
        gravity: 0.5,
        life: 0.7,
        spread: 0.3,
        size: 0.25,
        size1: 0.6,
        alpha: 0.4,
        hdr: 1.1,
      },
    },
    mud: {
      n: [1, 2],
      color: 0x2a2014,
      y: 0.05,
      how: {
        blend: "normal",
        speed: 1.2,
        up: 1.2,
        gravity: 9,
        life: 0.4,
        spread: 0.2,
        size: 0.08,
        size1: 0.06,
        alpha: 0.9,
        hdr: 1,
      },
    },
    grass: TURF,
    leaves: TURF,
  } satisfies Record<string, Step | null>),
);

/**
 * Scratch object, overwritten before each reading; it spares an allocation per death.
 */
const _color = new Color();

/**
 * Operations must stay methods and not arrow functions, because they reach the service through
 * `this`.
 */
export const hitOps = fxOperations({
  blood(x: number, y: number, z: number, count = 10, color: ColorRepresentation = BLOOD): void {
    this.emit(x, y, z, count, color, DROPLETS);
  },

  sparks(x: number, y: number, z: number, count = 10, color: ColorRepresentation = 0xffc060): void {
    this.emit(x, y, z, count, color, SPARKS);
  },

  dust(x: number, y: number, z: number, count = 3): void {
    this.emit(x, y + 0.1, z, count, 0x8a7a60, DUST);
  },

  /** A landed blow, by what it struck. `dir` points from the striker to the struck. */
  impact(x: number, y: number, z: number, material: HitMaterial = "flesh", options: ImpactOptions = {}): void {
    const { crit = false, dir, color } = options;
    const { body, sets, flash } = HITS[material] ?? MAGIC_HIT;
    // Only the horizontal part of `dir` is used; the fixed 0.25 lifts the spray a little. Its
    // length matters, since `emit` multiplies it by the speed.
    const away = dir ? { x: dir.x, y: 0.25, z: dir.z } : null;
    for (const set of sets) {
      // At least one particle remains however small `mul` is: one particle at 0.3 rounds to 0 and
      // is raised to 1. A critical hit on a set of 5 at 0.5 gives 5 * 2 * 0.5 = 5.
      const count = Math.max(1, roundHalfUp(set.n * (crit ? 2 : 1) * this.mul));
      const tint = set.color === "body" ? (color ?? body) : set.color;
      // The direction goes into a copy, because `set.how` is shared by all later blows of this
      // material.
      this.emit(x, y, z, count, tint, set.away && away ? { ...set.how, dir: away } : set.how);
    }
    if (!flash || (flash.critOnlyOnLow && this.lite && !crit)) return;
    const size = crit ? flash.crit : flash.size;
    // The flash shrinks to 30% of its size as it fades: a critical flesh hit starts near 0.9 and
    // ends near 0.27, before the random factors of `emit`.
    this.emit(x, y, z, 1, flash.color, { ...FLASH, size, size1: 0.3 * size });
  },

  /** Dust where a body falls, and a pool of blood if it bled red. */
  deathFx(x: number, z: number, material: HitMaterial = "flesh", color?: ColorRepresentation | null): void {
    if (this.lite) return;
    show(this, x, this.world.heightAt(x, z), z, DEATH_DUST);
    // No colour means the body's ordinary blood. Passing through Color makes different notations
    // of one colour comparable, so "#6a0a06" also counts as red.
    const red = color === undefined || color === null || _color.set(color).getHex() === BLOOD;
    if (material === "flesh" && red) this.decal(x, z, 0.9 + 0.4 * nativeRandom(), "blood", 14);
  },

  /** Particles that fly into a point: a spell that gathers. */
  converge(x: number, y: number, z: number, count: number, color: ColorRepresentation, radius = 0.9): void {
    for (let i = 0; i < count; i++) {
      const a = nativeRandom() * TAU;
      // Elevation stays within 0.6 radians of the horizontal, so particles come from a wide belt
      // and not from straight above or below.
      const e = (nativeRandom() - 0.5) * 1.2;
      const dx = Math.cos(a) * Math.cos(e);
      const dy = Math.sin(e);
      const dz = Math.sin(a) * Math.cos(e);
      // Each particle starts on the sphere at `radius` and flies back along the same line. At full
      // speed the way takes 0.35 s for any radius: 0.9 m gives about 2.57 m/s. `emit` varies speed
      // and life, so not all end at the centre. Zero `up` and `gravity` and a drag of 1 keep the
      // path straight and the speed constant.
      this.emit(x + dx * radius, y + dy * radius, z + dz * radius, 1, color, {
        dir: { x: -dx, y: -dy, z: -dz },
        cone: 0.05,
        speed: radius / 0.35,
        up: 0,
        gravity: 0,
        life: 0.38,
        spread: 0,
        size: 0.16,
        size1: 0.04,
        hdr: 2.8,
        drag: 1,
      });
    }
  },

  stepFx(x: number, y: number, z: number, ground: string, mounted = false): void {
    // Null and undefined differ here: stone is listed as null and stays silent, while an unlisted
    // ground gives undefined and falls through to dust.
    const step = STEPS[ground];
    if (step) this.emit(x, y + (step.y ?? 0), z, step.n[mounted ? 1 : 0], step.color, step.how);
    else if (step === undefined) this.dust(x, y, z, mounted ? 3 : 2);
  },
});
