import { groundDist } from "../../../base/distance";
import type { GroundPoint } from "../../../base/points";
import { CELL, type HallPlan } from "./hall-plan";

/**
 * The light of a dungeon seen from above. Most torches have no real lamp: their light is painted once, where rock and
 * closed doors leave it a way. A door that opens is painted anew.
 */

export interface Glow extends GroundPoint {
  /** Linear colour, times its strength. */
  rgb: readonly [number, number, number];
  /** Metres to where it ends. */
  reach: number;
}

/** Texels along each side. */
export const PICTURE_SIZE = 256;
/** Brightest value that a texel holds. Texels are the root of the light: dark steps are finer than bright ones. */
export const PICTURE_MAX = 4;

/** Metres between two looks along a ray. */
const STEP = 0.5;
/** Metres that light enters rock and a closed door's cell: their near faces are lit. */
const INTO_ROCK = 1.1;
const INTO_DOOR = 1.9;

const OPEN = 0;
const ROCK = 1;
const DOOR = 2;

export class LightPicture {
  /** Light by texel, three numbers each. */
  readonly light = new Float32Array(PICTURE_SIZE * PICTURE_SIZE * 3);
  readonly texels = new Uint8Array(PICTURE_SIZE * PICTURE_SIZE * 4);
  private readonly plan: HallPlan;
  private readonly glows: readonly Glow[];
  private readonly shut: (i: number, j: number) => boolean;
  /** What each cell does to light; a ray asks thousands of times. */
  private readonly cells: Uint8Array;
  /** World position of the north-west corner, and metres along a side. */
  readonly x0: number;
  readonly z0: number;
  readonly side: number;

  /** `gloom` lies everywhere. `shut`: whether a closed door stands in a cell. */
  constructor(plan: HallPlan, glows: readonly Glow[], gloom: Glow["rgb"], shut: (i: number, j: number) => boolean) {
    this.plan = plan;
    this.glows = glows;
    this.shut = shut;
    this.cells = new Uint8Array(plan.cw * plan.ch);
    this.survey();
    this.side = Math.max(plan.cw, plan.ch) * CELL + 2 * CELL;
    this.x0 = plan.orx + (plan.cw * CELL - this.side) / 2;
    this.z0 = plan.orz + (plan.ch * CELL - this.side) / 2;
    for (let i = 0; i < this.light.length; i++) this.light[i] = gloom[i % 3] as number;
    for (const glow of glows) this.shine(glow, 1);
    this.develop();
  }

  /** Lets something change a door, and paints again what shines near it. */
  change(door: GroundPoint, move: () => void): void {
    const near = this.glows.filter((glow) => groundDist(glow, door) < glow.reach + CELL);
    for (const glow of near) this.shine(glow, -1);
    move();
    this.survey();
    for (const glow of near) this.shine(glow, 1);
    this.develop();
  }

  private survey(): void {
    const { plan, shut, cells } = this;
    for (let j = 0; j < plan.ch; j++)
      for (let i = 0; i < plan.cw; i++) cells[j * plan.cw + i] = shut(i, j) ? DOOR : plan.open(i, j) ? OPEN : ROCK;
  }

  private shine({ x, z, rgb, reach }: Glow, sign: number): void {
    const { light, x0, z0, side } = this;
    const texel = side / PICTURE_SIZE;
    const from = (at: number, origin: number): number => Math.max(0, Math.floor((at - reach - origin) / texel));
    const to = (at: number, origin: number): number =>
      Math.min(PICTURE_SIZE - 1, Math.ceil((at + reach - origin) / texel));
    for (let row = from(z, z0); row <= to(z, z0); row++)
      for (let column = from(x, x0); column <= to(x, x0); column++) {
        const px = x0 + (column + 0.5) * texel;
        const pz = z0 + (row + 0.5) * texel;
        const far = Math.sqrt((px - x) ** 2 + (pz - z) ** 2);
        if (far >= reach || !this.sees(x, z, px, pz, far)) continue;
        const k = sign * (1 - (far / reach) ** 2) ** 2;
        const at = 3 * (row * PICTURE_SIZE + column);
        for (let c = 0; c < 3; c++) light[at + c]! += k * (rgb[c] as number);
      }
  }

  /** Whether light gets from a point to another. */
  private sees(x: number, z: number, toX: number, toZ: number, far: number): boolean {
    const { plan, cells } = this;
    const steps = Math.max(1, Math.ceil(far / STEP));
    let inside = 0;
    for (let n = 1; n <= steps; n++) {
      const k = n / steps;
      const i = Math.floor((x + (toX - x) * k - plan.orx) / CELL);
      const j = Math.floor((z + (toZ - z) * k - plan.orz) / CELL);
      const cell = i < 0 || j < 0 || i >= plan.cw || j >= plan.ch ? ROCK : cells[j * plan.cw + i];
      if (cell !== OPEN) {
        inside += far / steps;
        if (inside > (cell === DOOR ? INTO_DOOR : INTO_ROCK)) return false;
      } else if (inside > 0) return false;
    }
    return true;
  }

  private develop(): void {
    const { light, texels } = this;
    for (let i = 0; i < PICTURE_SIZE * PICTURE_SIZE; i++) {
      // Whatever is too bright keeps its hue: cut off at the top, gold would turn green.
      const most = Math.max(PICTURE_MAX, light[3 * i]!, light[3 * i + 1]!, light[3 * i + 2]!);
      for (let c = 0; c < 3; c++) texels[4 * i + c] = 255 * Math.sqrt(Math.max(0, light[3 * i + c]!) / most);
      texels[4 * i + 3] = 255;
    }
  }
}
