/**
 * Small scenes all over a land, so that wherever one looks something worth looking at stands whole in the picture. Each
 * is composed for the camera, which looks north from above: what is tall stands behind, what is low before it.
 */
import { makeRng, type Rng } from "../../base/random";
import { inPicture } from "../gathering-spots";
import type { GroundPoint, ResourceNode, TreeRecord } from "../types";
import type { Placed, Upright } from "./near-things";

/** A thing of a scene: metres east and south of the scene's middle, its size, and its turn to the east. */
export type SceneThing = readonly [form: Upright, east: number, south: number, size?: number, turn?: number];
export type Scene = readonly SceneThing[];

/** Something tall that stands there already, world metres. */
export interface Subject extends GroundPoint {
  tall: number;
}

export interface SetPieces {
  seed: number;
  scenes: readonly Scene[];
  /** The land's middle, and metres from it to the edge of what is furnished. */
  cx: number;
  half: number;
  shown: readonly Subject[];
  /** Whether nothing else needs the ground within `pad` metres of a world point. */
  free(x: number, z: number, pad: number): boolean;
}

/** Metres between two of the places from which one looks. */
const LOOK = 2.5;
/** Metres between the middles of two scenes: round each lies calm ground. Where that leaves a place bare, less. */
const APART = [7.4, 5.6] as const;
/** Metres within which no scene comes twice: more than a picture shows. */
const ONCE = 21;
/** What is lower is no subject. */
const SUBJECT = 1.4;
/** Metres that a subject keeps from the edge of the picture. */
const SPARE = 0.4;
const TRIES = 16;

/** How high a thing reaches above its foot. */
function heightOf({ pieces }: Upright): number {
  return Math.max(
    ...pieces.map(([shape]) => {
      if (!shape.boundingBox) shape.computeBoundingBox();
      return shape.boundingBox!.max.y;
    }),
  );
}

/** From which places of a land something tall can be seen whole. */
class Outlook {
  private readonly seen: Uint8Array;
  readonly side: number;
  private readonly x0: number;
  private readonly z0: number;

  constructor({ cx, half }: Pick<SetPieces, "cx" | "half">) {
    this.side = Math.ceil((2 * half) / LOOK);
    this.seen = new Uint8Array(this.side ** 2);
    this.x0 = cx - half;
    this.z0 = -half;
  }

  /** The next place, from north to south, from which nothing can be seen yet. */
  bare(from: number): number {
    return this.seen.indexOf(0, from);
  }

  point(i: number): GroundPoint {
    return { x: this.x0 + LOOK * (i % this.side), z: this.z0 + LOOK * Math.floor(i / this.side) };
  }

  /** The place nearest to a point; −1 outside. */
  nearest({ x, z }: GroundPoint): number {
    const [i, j] = [Math.round((x - this.x0) / LOOK), Math.round((z - this.z0) / LOOK)];
    return Math.min(i, j) < 0 || Math.max(i, j) >= this.side ? -1 : j * this.side + i;
  }

  giveUp(i: number): void {
    this.seen[i] = 2;
  }

  /** What was given up may be tried again. */
  tryAgain(): void {
    for (let i = 0; i < this.seen.length; i++) if (this.seen[i] === 2) this.seen[i] = 0;
  }

  /** How many more places see something when these stand there; `show` remembers it. */
  gain(things: readonly Subject[], show = false): number {
    let count = 0;
    for (const { x, z, tall } of things) {
      const [i0, i1] = [Math.ceil((x - 9 - this.x0) / LOOK), Math.floor((x + 9 - this.x0) / LOOK)];
      const [j0, j1] = [Math.ceil((z - 3.6 - this.z0) / LOOK), Math.floor((z + 5.5 - this.z0) / LOOK)];
      for (let j = Math.max(0, j0); j <= Math.min(this.side - 1, j1); j++)
        for (let i = Math.max(0, i0); i <= Math.min(this.side - 1, i1); i++) {
          const at = j * this.side + i;
          if (this.seen[at] === 1 || !inPicture(x - this.x0 - LOOK * i, z - this.z0 - LOOK * j, tall, SPARE)) continue;
          count++;
          if (show) this.seen[at] = 1;
        }
    }
    return count;
  }
}

/** How high trees of size 1 are, metres. */
const TREES: { readonly [type in TreeRecord["type"]]: number } = { oak: 5.4, autumn: 5.4, pine: 8.5, dead: 5.6 };

/** What of all that is gathered or built is tall enough to be looked at. */
export const subjectsAmong = (things: readonly (GroundPoint | TreeRecord | ResourceNode | Subject)[]): Subject[] =>
  things.flatMap((thing) => {
    const { x, z } = thing;
    if ("tall" in thing) return thing;
    if ("type" in thing) return { x, z, tall: thing.s * TREES[thing.type] };
    return "kind" in thing && thing.kind === "rock" ? { x, z, tall: 1.3 } : [];
  });

/** The scene at a place, perhaps seen in a mirror. */
function staged(scene: Scene, { x, z }: GroundPoint, rng: Rng): Placed[] {
  const side = rng() < 0.5 ? -1 : 1;
  const size = 0.92 + 0.2 * rng();
  return scene.map(([form, east, south, s = 1, turn = 0]) => ({
    ...{ x: x + side * size * east, z: z + size * south, s: s * size, form },
    r: side * turn + 0.3 * (rng() - 0.5),
  }));
}

/** Where the scenes of a land stand: only where there is nothing to look at yet, and never the same twice in sight. */
export function laySetPieces(plan: SetPieces): Placed[] {
  const rng = makeRng(plan.seed);
  const outlook = new Outlook(plan);
  outlook.gain(plan.shown, true);
  const heights = new Map(plan.scenes.flatMap((scene) => scene.map(([form]) => [form, heightOf(form)] as const)));
  const tallOnes = (things: readonly Placed[]): Subject[] =>
    things.flatMap(({ x, z, s, form }) => {
      const tall = s * heights.get(form)!;
      return tall > SUBJECT ? [{ x, z, tall }] : [];
    });
  const all: (GroundPoint & { scene: number })[] = [];
  let stands = all;
  const found: Placed[] = [];
  const near = ({ x, z }: GroundPoint, reach: number) =>
    stands.filter((one) => (one.x - x) ** 2 + (one.z - z) ** 2 < reach * reach);

  // Whether a scene's middle may lie near a place: to ask for each thing takes longest.
  const open = new Int8Array(outlook.side ** 2);
  const isOpen = (middle: GroundPoint): boolean => {
    const i = outlook.nearest(middle);
    if (i < 0) return false;
    if (!open[i]) open[i] = plan.free(middle.x, middle.z, 0.9) ? 1 : -1;
    return open[i] > 0;
  };

  for (const apart of APART) {
    outlook.tryAgain();
    for (let i = outlook.bare(0), z = 0; i >= 0; i = outlook.bare(i)) {
      const hero = outlook.point(i);
      // All that is farther north is out of sight for good.
      if (hero.z !== z) stands = all.filter((one) => Math.abs(one.z - hero.z) < ONCE + 6);
      z = hero.z;
      const choices: GroundPoint[] = [];
      for (let tries = 0; tries < TRIES; tries++) {
        const middle = { x: hero.x + 8 * (2 * rng() - 1), z: hero.z + 3.4 - 5 * rng() ** 2 };
        if (isOpen(middle) && !near(middle, apart).length) choices.push(middle);
      }
      // Of those that are not in sight, any.
      const inSight = new Set(choices.length ? near(hero, ONCE).map(({ scene }) => scene) : []);
      const others = plan.scenes.map((_, k) => k).filter((k) => !inSight.has(k));
      const scene = others.length ? others[Math.floor(rng() * others.length) % others.length]! : i % plan.scenes.length;
      const best = choices
        .map((middle) => {
          const things = staged(plan.scenes[scene]!, middle, rng);
          return { middle, things, gain: outlook.gain(tallOnes(things)) };
        })
        .filter(({ gain }) => gain > 0)
        .sort((a, b) => b.gain - a.gain)
        .find(({ things }) =>
          things.every(({ x, z, s, form }) => plan.free(x, z, 0.5 + Math.max(0.4, form.reach * s))),
        );
      if (best) {
        const stand = { ...best.middle, scene };
        all.push(stand);
        if (stands !== all) stands.push(stand);
        found.push(...best.things);
        outlook.gain(tallOnes(best.things), true);
      } else outlook.giveUp(i);
    }
  }
  return found;
}
