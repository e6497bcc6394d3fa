import type { ColorRepresentation } from "three";
import type { Effects } from "./effects";
import { type ParticleSet, show } from "./particles";
import type { Point, ShockOptions, SlashOptions, SpecialFxOptions } from "./types";

/** One special move while it is shown: who strikes, from where, and the point that is struck. */
export class Strike {
  readonly fx: Effects;
  readonly x: number;
  readonly y: number;
  readonly z: number;
  readonly yaw: number;
  readonly options: SpecialFxOptions;
  /** The target's place, or the ground a step ahead. */
  readonly target: Readonly<Point>;
  /** Height at which the blow lands. */
  readonly h: number;

  constructor(fx: Effects, { x, y, z }: Point, yaw: number, options: SpecialFxOptions) {
    this.fx = fx;
    this.x = x;
    this.y = y;
    this.z = z;
    this.yaw = yaw;
    this.options = options;
    const { to } = options;
    this.target = to ? { x: to.x, y: to.y, z: to.z } : this.ahead(1.6);
    this.h = this.target.y + 1.1;
  }

  /** The point so many metres before the attacker. */
  ahead(metres: number): Point {
    return { x: this.x + Math.sin(this.yaw) * metres, y: this.y, z: this.z + Math.cos(this.yaw) * metres };
  }

  /** A bow leaves no trail. */
  trail(options: SlashOptions): void {
    if (!this.options.ranged) this.fx.slash(this.x, this.y, this.z, this.yaw, options);
  }

  /** The rest lands where the blow does; `lift` moves it up or down. */
  flare(color: ColorRepresentation, size: number, dur?: number, lift = 0): void {
    this.fx.flare(this.target.x, this.h + lift, this.target.z, color, size, dur);
  }

  sparks(count: number, color: ColorRepresentation): void {
    this.fx.sparks(this.target.x, this.h, this.target.z, count, color);
  }

  shock(radius: number, color: ColorRepresentation, options?: ShockOptions): void {
    this.fx.shock(this.target.x, this.h, this.target.z, radius, color, options);
  }

  particles(...sets: readonly ParticleSet[]): void {
    show(this.fx, this.target.x, this.h, this.target.z, ...sets);
  }

  /** Particles above the ground that the target stands on. */
  dust(...sets: readonly ParticleSet[]): void {
    show(this.fx, this.target.x, this.target.y, this.target.z, ...sets);
  }

  /** Particles round the attacker. */
  own(...sets: readonly ParticleSet[]): void {
    show(this.fx, this.x, this.y, this.z, ...sets);
  }
}
