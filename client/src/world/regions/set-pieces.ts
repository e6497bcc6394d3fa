/**
 * Scenes all over a land, so that wherever one looks something worth looking at stands whole in the picture. Each is
 * composed for the camera, which looks north from above: what is tall stands behind, what is low before it. Wide ones are
 * places where somebody lives or works, and come first; small ones fill what they leave bare.
 */

import { Triangle, Vector3 } from "three";
import { TAU } from "../../base/numbers";
import { makeRng, type Rng } from "../../base/random";
import { inPicture } from "../gathering-spots";
import { CollisionGrid } from "../rules/collision";
import type { Circle, GroundPoint, ResourceNode, TreeRecord } from "../types";
import { type Disc, groundUnder } from "./footprint";
import { type Placed, spread, type Upright } from "./near-things";

/** A thing of a scene: metres east and south of the scene's middle, its size, and its turn to the east. */
export type SceneThing = readonly [form: Upright, east: number, south: number, size?: number, turn?: number];
/** The first is what one sees from afar; without it there is no scene. */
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
  /** Square metres that the camera must see of a thing which holds a picture together: a pole or a lantern does not. */
  large?: number;
  /** Whether nothing else needs the ground within `pad` metres of a world point, and what is built there stands upright. */
  free(x: number, z: number, pad: number, built?: boolean): boolean;
}

/** Metres between two of the places from which one looks. */
const LOOK = 2.5;
interface Round {
  /** Metres of calm ground between two scenes. */
  calm: number;
  /** How far north of whoever looks a scene may stand. Those farther south show more that is new. */
  north: number;
  /** How many scenes are tried. */
  choices: number;
  /** Whether it lays the wide scenes, or the small ones. */
  wide?: true;
  /** The share of a scene's things that must find room, where not all do: its small stones may lie on a way. */
  least?: number;
}

/** What one leaves bare the next tries with less room. */
const ROUNDS: readonly Round[] = [
  { calm: 2.5, north: 0, choices: 8, wide: true, least: 0.7 },
  { calm: 4.2, north: 1.6, choices: 1 },
  { calm: 1, north: 5.2, choices: 5, least: 0 },
];
/** A wide scene has at least so many things, and half its width is at least so many metres. */
const [MANY, WIDE] = [5, 3.5];
const isWide = (scene: Scene): boolean => scene.length >= MANY;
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
const RARELY = 60;
/** What is lower is no subject. */
const SUBJECT = 1.4;
/** A small scene stands only where so many places, of 2.5 m each, see something at last. */
const LEAST = 2;
/** A prime: its multiples lead all over a land. */
const SCATTER = 7919;
/** Metres that a subject keeps from the edge of the picture: at the rim it is none. */
const SPARE = 0.8;
/** Places that are looked at for a scene. */
const TRIES = 10;

/** How high a thing reaches above its foot. */
function heightOf({ pieces }: Upright): number {
  return Math.max(
    ...pieces.map(([shape]) => {
      if (!shape.boundingBox) shape.computeBoundingBox();
      return shape.boundingBox!.max.y;
    }),
  );
}

const TO_CAMERA = new Vector3(0, 0.755, 0.656);
const _face = new Triangle();
const _normal = new Vector3();

/** Square metres that the camera sees of a thing, but for what lies on the ground. */
function largeness({ pieces }: Upright): number {
  let seen = 0;
  for (const [{ index, attributes, boundingBox }] of pieces) {
    const position = attributes["position"]!;
    const count = boundingBox!.max.y < 0.2 ? 0 : (index ?? position).count;
    for (let i = 0; i < count; i += 3) {
      const [a, b, c] = index ? [index.getX(i), index.getX(i + 1), index.getX(i + 2)] : [i, i + 1, i + 2];
      _face.setFromAttributeAndIndices(position, a, b, c);
      seen += _face.getArea() * Math.max(0, _face.getNormal(_normal).dot(TO_CAMERA));
    }
  }
  return seen;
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
  nearest(x: number, z: number): number {
    const i = Math.round((x - this.x0) / LOOK);
    const j = Math.round((z - this.z0) / LOOK);
    return i < 0 || j < 0 || i >= this.side || j >= this.side ? -1 : j * this.side + i;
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

/** The scene at a place, turned a little, and perhaps seen in a mirror. */
function staged(scene: Scene, { x, z }: GroundPoint, rng: Rng): Placed[] {
  const side = rng() < 0.5 ? -1 : 1;
  const size = 1 + 0.24 * rng();
  const r = 0.5 * (rng() - 0.5);
  const [c, d] = [size * Math.cos(r), size * Math.sin(r)];
  return scene.map(([form, east, south, s = 1, turn = 0]) => ({
    ...{ x: x + c * side * east + d * south, z: z + c * south - d * side * east, s: s * size, form },
    r: side * turn + r + (form.faceless ? TAU * rng() : 0),
  }));
}

/** The middle of a scene that stands. */
interface Stand extends GroundPoint {
  scene: number;
}

/** Asked for a million times on the way into a land: three times as quick as `Math.hypot`. */
const between = (one: GroundPoint, x: number, z: number): number => Math.sqrt((one.x - x) ** 2 + (one.z - z) ** 2);

/** Where a scene could stand, with the metres from there to whatever crowds it. */
interface Middle extends GroundPoint {
  room: number;
}

/** Metres from a scene's middle to its edge. */
const reachOf = (scene: Scene, ground: ReadonlyMap<Upright, readonly Disc[]>): number =>
  Math.max(
    ...scene.flatMap(([form, east, south, s = 1]) =>
      ground.get(form)!.map(([x, z, r]) => Math.hypot(east, south) + s * (Math.hypot(x, z) + r)),
    ),
  );

/** Puts scenes down, and knows what stands round a place. */
class Stage {
  readonly placed: Placed[] = [];
  private readonly stands: Stand[] = [];
  private readonly rare: Stand[] = [];
  private near: Stand[] = [];
  /** Those near whoever looks in both ways: only they can crowd a scene of his. */
  private close: readonly Stand[] = [];
  private row = Number.NaN;
  private readonly plan: SetPieces;
  private readonly outlook: Outlook;
  private readonly rng: Rng;
  private readonly heights: ReadonlyMap<Upright, number>;
  private readonly sizes: ReadonlyMap<Upright, number>;
  /** Whether a scene's middle may lie near a place: to ask for each of its things takes longest. */
  private readonly open: Int8Array;
  /** Of each scene, whether people have built something in it. */
  private readonly built: readonly boolean[];
  private readonly isRare: readonly boolean[];
  private readonly wide: readonly number[];
  private readonly small: readonly number[];
  /** Of each scene, metres to its nearest like. */
  private readonly far: Float64Array;
  private readonly ground: ReadonlyMap<Upright, readonly Disc[]>;
  /** Of each scene, metres from its middle to its edge. */
  private readonly reach: readonly number[];
  private readonly furnished = new CollisionGrid();

  constructor(plan: SetPieces, outlook: Outlook) {
    this.plan = plan;
    this.outlook = outlook;
    this.rng = makeRng(plan.seed);
    const forms = [...new Set(plan.scenes.flat().map(([form]) => form))];
    this.heights = new Map(forms.map((form) => [form, heightOf(form)]));
    this.sizes = new Map(forms.map((form) => [form, plan.large ? largeness(form) : 0]));
    this.ground = new Map(forms.map((form) => [form, groundUnder(form.pieces.map(([shape]) => shape))]));
    this.reach = plan.scenes.map((scene) => reachOf(scene, this.ground));
    this.open = new Int8Array(outlook.side ** 2);
    this.built = plan.scenes.map((scene) => scene.some(([{ built }]) => built));
    this.isRare = plan.scenes.map((scene) => scene.some(([{ rare }]) => rare));
    const numbers = plan.scenes.map((_, scene) => scene);
    this.wide = numbers.filter((scene) => isWide(plan.scenes[scene]!));
    this.small = numbers.filter((scene) => !isWide(plan.scenes[scene]!));
    this.far = new Float64Array(plan.scenes.length);
  }

  /** Answers whether a scene now stands where this place, or one beside it, can see it. */
  furnish(hero: GroundPoint, round: Round): boolean {
    // Small scenes are asked for row by row: only few others are near enough to matter.
    if (hero.z !== this.row) this.near = this.stands.filter(({ z }) => Math.abs(z - hero.z) < SIGHT);
    this.row = hero.z;
    // In the sea and in towns nothing is to be found.
    if (!round.wide && !AROUND.some(([east, south]) => this.isOpen(hero.x + east, hero.z + south))) return false;
    this.close = this.near.filter(({ x }) => Math.abs(x - hero.x) < SIGHT);
    const free: Middle[] = [];
    for (let i = 0; i < (round.wide ? 1 : TRIES); i++) {
      const x = round.wide ? hero.x : hero.x + 8 * (2 * this.rng() - 1);
      const z = round.wide ? hero.z : hero.z + 3.4 - (3.4 + round.north) * this.rng() ** 1.5;
      if (!this.isOpen(x, z)) continue;
      const room = this.roomAt(x, z) - round.calm;
      if (room >= (round.wide ? WIDE : 1)) free.push({ x, z, room });
    }
    return free.length > 0 && this.unseen(hero, round, free).some((scene) => this.put(scene, free, round));
  }

  private put(scene: number, middles: readonly Middle[], { wide, least = 1 }: Round): boolean {
    const enough = wide ? 0 : LEAST;
    const ranked = middles
      .filter(({ room }) => room >= this.reach[scene]!)
      .map((middle) => {
        const things = staged(this.plan.scenes[scene]!, middle, this.rng);
        return { middle, things, gain: this.outlook.gain(this.subjects(things)) };
      })
      .filter(({ gain }) => gain >= enough)
      .sort((a, b) => b.gain - a.gain);
    for (const { middle, things } of ranked) {
      if (least && !this.fits(things[0]!)) continue;
      const fitting = things.filter((one) => this.fits(one));
      if (fitting.length < least * things.length || this.outlook.gain(this.subjects(fitting)) < enough) continue;
      const stand = { x: middle.x, z: middle.z, scene };
      this.stands.push(stand);
      if (this.isRare[scene]) this.rare.push(stand);
      this.near.push(stand);
      this.placed.push(...fitting);
      for (const one of fitting) for (const { x, z, r } of this.under(one)) this.furnished.add(x, z, r, "scene");
      this.outlook.gain(this.subjects(fitting), true);
      return true;
    }
    return false;
  }

  private under(one: Placed): Iterable<Circle> {
    return spread(this.ground.get(one.form)!, one);
  }

  /** Whether a thing's ground belongs to nothing else. */
  private fits(one: Placed): boolean {
    const { x, z, s, form } = one;
    if (!this.plan.free(x, z, 0.25 + Math.max(0.4, form.reach * s), form.built)) return false;
    for (const disc of this.under(one))
      if (this.furnished.any(disc.x, disc.z, disc.r) || !this.plan.free(disc.x, disc.z, disc.r, form.built))
        return false;
    return true;
  }

  private isOpen(x: number, z: number): boolean {
    const i = this.outlook.nearest(x, z);
    if (i < 0) return false;
    if (!this.open[i]) this.open[i] = this.plan.free(x, z, 0.7) ? 1 : -1;
    return this.open[i]! > 0;
  }

  /** Metres from a place to the next scene's edge. */
  private roomAt(x: number, z: number): number {
    let room = SIGHT;
    for (const one of this.close) room = Math.min(room, between(one, x, z) - this.reach[one.scene]!);
    return room;
  }

  /**
   * The scenes whose like is farthest away; of the wide ones, first those that are rare, as they find room in few places.
   * What people build needs one of these places.
   */
  private unseen({ x, z }: GroundPoint, { wide, choices }: Round, middles: readonly GroundPoint[]): number[] {
    const { far } = this;
    const kinds = wide ? this.wide : this.small;
    for (const scene of kinds) far[scene] = (wide && this.isRare[scene] ? 3 : 1) * SIGHT + 5 * this.rng();
    for (const one of this.near) far[one.scene] = Math.min(far[one.scene]!, between(one, x, z));
    for (const one of this.rare) if (between(one, x, z) < RARELY) far[one.scene] = 0;
    const buildable =
      kinds.some((scene) => this.built[scene]) && middles.some((one) => this.plan.free(one.x, one.z, 0.7, true));
    return kinds
      .filter((scene) => far[scene]! > 0 && (buildable || !this.built[scene]))
      .sort((a, b) => far[b]! - far[a]!)
      .slice(0, choices);
  }

  private subjects(things: readonly Placed[]): Subject[] {
    return things.flatMap(({ x, z, s, form }) => {
      const tall = s * this.heights.get(form)!;
      const large = s * s * this.sizes.get(form)!;
      return tall > SUBJECT && large >= (this.plan.large ?? 0) ? [{ x, z, tall }] : [];
    });
  }
}

/** Where the scenes of a land stand: only where there is nothing to look at yet, and hardly ever the same twice in sight. */
export function laySetPieces(plan: SetPieces): Placed[] {
  const outlook = new Outlook(plan);
  outlook.gain(plan.shown, true);
  const stage = new Stage(plan, outlook);
  for (const round of ROUNDS) {
    // Where people settle does not hang on what else there is to see, and no corner of the land comes first.
    if (round.wide) {
      const places = outlook.side ** 2;
      for (let k = 0; k < places && plan.scenes.some(isWide); k += 4)
        stage.furnish(outlook.point((k * SCATTER) % places), round);
      continue;
    }
    outlook.tryAgain();
    for (let i = outlook.bare(0); i >= 0; i = outlook.bare(i))
      if (!stage.furnish(outlook.point(i), round)) outlook.giveUp(i);
  }
  return stage.placed;
}
