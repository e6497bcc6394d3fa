import { type Accessor, type AnimationSampler, type Buffer, Document, type Node } from "@gltf-transform/core";
import { type Bone, type Object3D, Quaternion, Vector3 } from "three";
import { humanSkeleton } from "../skeletons";
import { CLIPS, type ClipFile, framesOf } from "./clips";

/** The files of motions: bones without a body, and for every clip a turn of each of them. */

/** What a dropped key may change: radians, and metres. */
const CLOSE = { turn: 0.004, place: 0.0008 };

/** The first of two keys, the second, and how far between them: whether that is as good as what was there. */
type Same = (from: number, to: number, k: number, at: number) => boolean;

/** The keys that the line between their neighbours cannot stand for. The last one stays only where something moves. */
function needed(times: readonly number[], same: Same): number[] {
  const last = times.length - 1;
  if (times.every((_, i) => same(0, 0, 0, i))) return [0];
  const kept = [0];
  for (let from = 0; from < last; ) {
    let to = from + 1;
    const holds = (end: number): boolean => {
      for (let i = from + 1; i < end; i++)
        if (!same(from, end, (times[i]! - times[from]!) / (times[end]! - times[from]!), i)) return false;
      return true;
    };
    while (to < last && holds(to + 1)) to++;
    kept.push(to);
    from = to;
  }
  return kept;
}

const _turn = new Quaternion();
const _place = new Vector3();

function turnKeys(times: readonly number[], turns: readonly Quaternion[]): number[] {
  return needed(
    times,
    (from, to, k, at) => _turn.slerpQuaternions(turns[from]!, turns[to]!, k).angleTo(turns[at]!) < CLOSE.turn,
  );
}

function placeKeys(times: readonly number[], places: readonly Vector3[]): number[] {
  const keys = needed(
    times,
    (from, to, k, at) => _place.lerpVectors(places[from]!, places[to]!, k).distanceTo(places[at]!) < CLOSE.place,
  );
  // This track tells how long the clip lasts.
  const last = times.length - 1;
  return keys.includes(last) ? keys : [...keys, last];
}

/** Turns of one bone, each on the same side as the one before, for the game blends them number by number. */
function continuous(turns: readonly Quaternion[]): Quaternion[] {
  const made: Quaternion[] = [];
  for (const turn of turns) {
    const next = turn.clone().normalize();
    const before = made.at(-1);
    if (before ? before.dot(next) < 0 : next.w < 0) next.set(-next.x, -next.y, -next.z, -next.w);
    made.push(next);
  }
  return made;
}

const WHOLE = 32_767;

/** A document's arrays: those that are equal are stored once. */
class Shelf {
  private readonly known = new Map<string, Accessor>();
  private readonly document: Document;
  private readonly buffer: Buffer;

  constructor(document: Document) {
    this.document = document;
    this.buffer = document.getRoot().listBuffers()[0] ?? document.createBuffer();
  }

  keep(values: readonly number[], type: "SCALAR" | "VEC3" | "VEC4"): Accessor {
    const turns = type === "VEC4";
    const numbers = turns ? Int16Array.from(values, (v) => Math.round(v * WHOLE)) : Float32Array.from(values);
    const key = `${type} ${numbers.join()}`;
    let accessor = this.known.get(key);
    if (!accessor) {
      accessor = this.document
        .createAccessor()
        .setBuffer(this.buffer)
        .setType(type)
        .setArray(numbers)
        .setNormalized(turns);
      this.known.set(key, accessor);
    }
    return accessor;
  }
}

function addBones(document: Document, bone: Object3D, nodes: Map<string, Node>): Node {
  const node = document
    .createNode(bone.name)
    .setTranslation(bone.position.toArray())
    .setRotation(bone.quaternion.toArray() as [number, number, number, number]);
  nodes.set(bone.name, node);
  for (const child of bone.children) node.addChild(addBones(document, child, nodes));
  return node;
}

/** The source skeleton's own places of these bones: older bodies are fitted to the clips by them. */
const FIXED = ["upperarm_l", "upperarm_r"];

/** What a clip does with each bone, at each of its times. A single place holds for the whole clip. */
export interface Tracks {
  times: readonly number[];
  turns: Readonly<Record<string, readonly Quaternion[]>>;
  places: Readonly<Record<string, readonly Vector3[]>>;
}

/** Adds clips to a document whose bones stand as nodes. */
export class ClipWriter {
  private readonly document: Document;
  private readonly nodes: ReadonlyMap<string, Node>;
  private readonly shelf: Shelf;

  constructor(document: Document, nodes: ReadonlyMap<string, Node>) {
    this.document = document;
    this.nodes = nodes;
    this.shelf = new Shelf(document);
  }

  /** With `even`, all bones keep the same times: few of them, drawn with care, take less room than times of their own. */
  add(name: string, { times, turns, places }: Tracks, even = false): void {
    const animation = this.document.createAnimation(name);
    const samplers = new Map<string, AnimationSampler>();
    const track = (bone: string, path: "rotation" | "translation", at: readonly number[], values: number[]): void => {
      const input = this.shelf.keep(at, "SCALAR");
      const output = this.shelf.keep(values, path === "rotation" ? "VEC4" : "VEC3");
      const key = `${at.join()} ${path} ${values.join()}`;
      let sampler = samplers.get(key);
      if (!sampler) {
        sampler = this.document.createAnimationSampler().setInput(input).setOutput(output);
        samplers.set(key, sampler);
        animation.addSampler(sampler);
      }
      const channel = this.document.createAnimationChannel().setTargetNode(this.nodes.get(bone)!).setTargetPath(path);
      animation.addChannel(channel.setSampler(sampler));
    };
    const some = <T>(list: readonly T[], keys: readonly number[]): T[] => keys.map((i) => list[i]!);
    const all = times.map((_, i) => i);
    for (const [bone, rows] of Object.entries(turns)) {
      const whole = continuous(rows);
      const own = turnKeys(times, whole);
      const keys = even && own.length > 1 ? all : own;
      track(
        bone,
        "rotation",
        some(times, keys),
        some(whole, keys).flatMap((turn) => turn.toArray()),
      );
    }
    for (const [bone, rows] of Object.entries(places)) {
      const keys = rows.length === 1 ? [0] : even ? all : placeKeys(times, rows);
      track(
        bone,
        "translation",
        some(times, keys),
        some(rows, keys).flatMap((place) => place.toArray()),
      );
    }
  }
}

/** One file of clips as a document. */
export function clipDocument(file: ClipFile): Document {
  const document = new Document();
  const { bones } = humanSkeleton(undefined, true);
  const nodes = new Map<string, Node>();
  document.createScene().addChild(addBones(document, bones["root"]!, nodes));
  const writer = new ClipWriter(document, nodes);
  for (const [name, clip] of Object.entries(CLIPS[file])) {
    const { times, frames } = framesOf(name, clip);
    writer.add(name, {
      times,
      turns: Object.fromEntries(Object.keys(bones).map((bone) => [bone, frames.map((frame) => frame.turns[bone]!)])),
      places: {
        pelvis: frames.map(({ pelvis }) => pelvis),
        ...Object.fromEntries(FIXED.map((bone) => [bone, [(bones[bone] as Bone).position]])),
      },
    });
  }
  return document;
}
