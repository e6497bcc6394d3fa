/**
 * Small scenes all over a land, so that wherever one looks something worth looking at stands whole in the picture. Each
 * is composed for the camera, which looks north from above: what is tall stands behind, what is low before it.
 */
import { TAU } from "../../base/numbers";
import { makeRng, type Rng } from "../../base/random";
import { inPicture } from "../gathering-spots";
import type { GroundPoint, ResourceNode, TreeRecord } from "../types";
import { type Placed, spread, type Upright } from "./near-things";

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
  /** Whether nothing else needs the ground within `pad` metres of a world point, and what is built there stands upright. */
  free(x: number, z: number, pad: number, built?: boolean): boolean;
}

/** Metres between two of the places from which one looks. */
const LOOK = 2.5;
interface Round {
  /** Metres between the middles of two scenes: round each lies calm ground. */
  apart: number;
  /** How far north of whoever looks a scene may stand. Those farther south show more that is new. */
  north: number;
  /** How many scenes are tried. */
  choices: number;
  /** Whether a scene may leave out what finds no room, such as its small stones beside a way. */
  partly?: true;
}

/** What the first leaves bare is tried with less room. */
const ROUNDS: readonly Round[] = [
  { apart: 7.4, north: 1.6, choices: 1 },
  { apart: 5.4, north: 5.2, choices: 4, partly: true },
];
/** What stands farther away is in no picture with this. */
const SIGHT = 30;
/** Where a scene might stand, as metres east and south of whoever looks. */
const AROUND = [
  [-5, 0],
  [5, 0],
  [-4, -4],
  [4, -4],
  [-4, 3],
  [4, 3],
] as const;
/** Metres from whoever looks within which a rare scene has no like: its middle lies up to 10 m from him. */
const RARELY = 70;
/** What is lower is no subject. */
const SUBJECT = 1.4;
/** A scene stands only where so many places, of 2.5 m each, see something at last. */
const LEAST = 2;
/** Metres that a subject keeps from the edge of the picture. */
const SPARE = 0.3;
/** Places that are looked at for a scene, and how many good ones are enough. */
const TRIES = 16;
const ENOUGH = 8;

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
      const [last, width] = [Math.min(this.side - 1, i1), this.side];
      for (let j = Math.max(0, j0); j <= Math.min(this.side - 1, j1); j++)
        for (let i = Math.max(0, i0); i <= last; i++) {
          const at = j * width + i;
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
  const size = 1 + 0.24 * rng();
  return scene.map(([form, east, south, s = 1, turn = 0]) => ({
    ...{ x: x + side * size * east, z: z + size * south, s: s * size, form },
    r: side * turn + (form.faceless ? TAU : 0.3) * (rng() - 0.5),
  }));
}

/** The middle of a scene that stands. */
interface Stand extends GroundPoint {
  scene: number;
}

/** Puts scenes down, and knows what stands round a place. */
class Stage {
  readonly placed: Placed[] = [];
  private readonly stands: Stand[] = [];
  private readonly rare: Stand[] = [];
  private near: readonly Stand[] = [];
  private row = Number.NaN;
  private readonly plan: SetPieces;
  private readonly outlook: Outlook;
  private readonly rng: Rng;
  private readonly heights: ReadonlyMap<Upright, number>;
  /** Whether a scene's middle may lie near a place: to ask for each of its things takes longest. */
  private readonly open: Int8Array;
  /** Of each scene, whether people have built something in it. */
  private readonly built: readonly boolean[];

  constructor(plan: SetPieces, outlook: Outlook) {
    this.plan = plan;
    this.outlook = outlook;
    this.rng = makeRng(plan.seed);
    this.heights = new Map(plan.scenes.flat().map(([form]) => [form, heightOf(form)]));
    this.open = new Int8Array(outlook.side ** 2);
    this.built = plan.scenes.map((scene) => scene.some(([{ built }]) => built));
  }

  /** Answers whether a scene now stands where this place, or one beside it, can see it. */
  furnish(hero: GroundPoint, round: Round): boolean {
    const { apart, north, choices } = round;
    // Places are asked row by row: only few scenes are near enough to matter.
    if (hero.z !== this.row) this.near = this.stands.filter(({ z }) => Math.abs(z - hero.z) < SIGHT);
    this.row = hero.z;
    // In the sea and in towns nothing is to be found.
    if (!AROUND.some(([east, south]) => this.isOpen({ x: hero.x + east, z: hero.z + south }))) return false;
    const { rng } = this;
    const middles: GroundPoint[] = [];
    for (let tries = 0; tries < TRIES && middles.length < ENOUGH; tries++) {
      const middle = { x: hero.x + 8 * (2 * rng() - 1), z: hero.z + 3.4 - (3.4 + north) * rng() ** 1.5 };
      if (this.isOpen(middle) && !this.crowded(middle, apart)) middles.push(middle);
    }
    return (
      middles.length > 0 &&
      this.unseen(hero, choices, this.buildable(middles)).some((scene) => this.put(scene, middles, round))
    );
  }

  private put(scene: number, middles: readonly GroundPoint[], { partly }: Round): boolean {
    const ranked = middles
      .map((middle) => {
        const things = staged(this.plan.scenes[scene]!, middle, this.rng);
        return { middle, things, gain: this.outlook.gain(this.subjects(things)) };
      })
      .filter(({ gain }) => gain >= LEAST)
      .sort((a, b) => b.gain - a.gain);
    for (const { middle, things } of ranked) {
      const fitting = things.filter((thing) => this.fits(thing));
      const whole = fitting.length === things.length;
      if (!whole && !(partly && this.outlook.gain(this.subjects(fitting)) >= LEAST)) continue;
      const stand = { ...middle, scene };
      this.stands.push(stand);
      if (this.plan.scenes[scene]!.some(([form]) => form.rare)) this.rare.push(stand);
      this.near = [...this.near, stand];
      this.placed.push(...fitting);
      this.outlook.gain(this.subjects(fitting), true);
      return true;
    }
    return false;
  }

  /** What is long must find room at its ends, too. */
  private fits(thing: Placed): boolean {
    const { x, z, s, form } = thing;
    if (!this.plan.free(x, z, 0.25 + Math.max(0.4, form.reach * s), form.built)) return false;
    return [...spread(form.solid ?? [], thing)].every((end) => this.plan.free(end.x, end.z, 0.25 + end.r));
  }

  private isOpen(middle: GroundPoint): boolean {
    const i = this.outlook.nearest(middle);
    if (i < 0) return false;
    if (!this.open[i]) this.open[i] = this.plan.free(middle.x, middle.z, 0.7) ? 1 : -1;
    return this.open[i]! > 0;
  }

  private crowded({ x, z }: GroundPoint, apart: number): boolean {
    for (const one of this.near) if ((one.x - x) ** 2 + (one.z - z) ** 2 < apart * apart) return true;
    return false;
  }

  /** Whether what people build could stand at one of these places. */
  private buildable(middles: readonly GroundPoint[]): boolean {
    return this.built.includes(true) && middles.some(({ x, z }) => this.plan.free(x, z, 0.7, true));
  }

  /** The scenes whose like is farthest away. */
  private unseen({ x, z }: GroundPoint, count: number, buildable: boolean): number[] {
    const far = this.plan.scenes.map(() => SIGHT + 5 * this.rng());
    for (const one of this.near) far[one.scene] = Math.min(far[one.scene]!, Math.hypot(one.x - x, one.z - z));
    const again = new Set(this.rare.filter((one) => Math.hypot(one.x - x, one.z - z) < RARELY).map((one) => one.scene));
    return far
      .map((_, scene) => scene)
      .filter((scene) => !again.has(scene) && (buildable || !this.built[scene]))
      .sort((a, b) => far[b]! - far[a]!)
      .slice(0, count);
  }

  private subjects(things: readonly Placed[]): Subject[] {
    return things.flatMap(({ x, z, s, form }) => {
      const tall = s * this.heights.get(form)!;
      return tall > SUBJECT ? [{ x, z, tall }] : [];
    });
  }
}

/** Where the scenes of a land stand: only where there is nothing to look at yet, and hardly ever the same twice in sight. */
export function laySetPieces(plan: SetPieces): Placed[] {
  const outlook = new Outlook(plan);
  outlook.gain(plan.shown, true);
  const stage = new Stage(plan, outlook);
  for (const round of ROUNDS) {
    outlook.tryAgain();
    for (let i = outlook.bare(0); i >= 0; i = outlook.bare(i))
      if (!stage.furnish(outlook.point(i), round)) outlook.giveUp(i);
  }
  return stage.placed;
}
