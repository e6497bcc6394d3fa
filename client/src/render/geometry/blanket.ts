/** Snow as it lies on a rock: a thin crust that follows each face, and is broken at its rim. */
import { BufferAttribute, type BufferGeometry } from "three";
import { lerp, smoothstep } from "../../base/numbers";
import { surface } from "./surface";

export interface Blanket {
  /** How high the rock is there; nothing beside it, or less than nothing where its walls go on below the ground. */
  high(x: number, z: number): number;
  /** Half-widths of the ground that is looked at, from the foot. */
  half: number;
  /** Metres between two of its points. */
  cell: number;
  thick: number;
  seed: number;
}

/** Rock that rises more than that for each metre keeps no snow. */
const [LIES, SLIDES] = [0.6, 0.95];
/** Half the metres over which the rock's rise is measured. */
const BESIDE = 0.04;
/** A point and its neighbours, in cells to the east and south. */
const ROUND = [-1, 0, 1].flatMap((i) => [-1, 0, 1].map((k) => [i, k] as const));
/** So often the way to the rim is halved. */
const HALVINGS = 6;
/** Over a rim it hangs so far, metres; a tongue here and there hangs farther down. */
const [OVER, HANGS, TONGUE] = [0.03, 0.05, 0.16];

export function blanket({ high, half, cell, thick, seed }: Blanket): BufferGeometry {
  const rise = (x: number, z: number, dx: number, dz: number): number => {
    const h = high(x, z);
    return Math.min(Math.abs(high(x + dx, z + dz) - h), Math.abs(high(x - dx, z - dz) - h)) / BESIDE;
  };
  const wave = (x: number, z: number): number =>
    0.5 + 0.25 * (Math.sin(2.3 * x + 1.1 * z + seed) + Math.sin(3.7 * z - 2.9 * x + 2 * seed));
  /** Metres of snow. */
  const depth = (x: number, z: number): number => {
    if (high(x, z) <= 0) return 0;
    const lies = smoothstep(SLIDES, LIES, Math.hypot(rise(x, z, BESIDE, 0), rise(x, z, 0, BESIDE)));
    return thick * lies * (0.4 + 0.6 * wave(x, z));
  };

  const n = Math.ceil((2 * half) / cell) + 2;
  const place = (i: number): number => (i - 0.5 * (n - 1)) * cell;
  const deep = Float32Array.from({ length: n * n }, (_, at) => depth(place(at % n), place(Math.floor(at / n))));
  const position: number[] = [];
  const light: number[] = [];
  const add = (x: number, y: number, z: number, bright: number): number => {
    light.push(bright);
    return position.push(x, y, z) / 3 - 1;
  };
  const known = new Map<number, number>();
  const once = (key: number, make: () => number): number => {
    const id = known.get(key) ?? make();
    known.set(key, id);
    return id;
  };
  const inner = (at: number): number =>
    once(at, () => {
      const [x, z] = [place(at % n), place(Math.floor(at / n))];
      const h = high(x, z);
      // A crest that runs between two points would look out of the snow.
      let crest = 0;
      for (const [i, k] of ROUND) {
        const [dx, dz] = [0.5 * cell * i, 0.5 * cell * k];
        if (deep[at + i + k * n])
          crest = Math.max(crest, high(x + dx, z + dz) - 0.5 * (h + high(x + 2 * dx, z + 2 * dz)));
      }
      return add(x, h + crest + deep[at]!, z, lerp(0.7, 1, wave(x, z)));
    });
  /** Where the snow ends between a point that has some and its neighbour. */
  const rim = (from: number, to: number): number =>
    once(n * n * (1 + Math.min(from, to)) + Math.max(from, to), () => {
      let [x, z] = [place(from % n), place(Math.floor(from / n))];
      let [dx, dz] = [place(to % n) - x, place(Math.floor(to / n)) - z];
      for (let k = 0; k < HALVINGS; k++) {
        dx /= 2;
        dz /= 2;
        if (depth(x + dx, z + dz) > 0) {
          x += dx;
          z += dz;
        }
      }
      return add(x, high(x, z) + 0.3 * thick + 0.5 * depth(x, z), z, 1.08);
    });

  const index: number[] = [];
  const edges: (readonly [a: number, b: number])[] = [];
  const fan = (...corners: readonly number[]): void => {
    for (let i = 1; i + 1 < corners.length; i++) index.push(corners[0]!, corners[i]!, corners[i + 1]!);
  };
  for (let k = 0; k + 1 < n; k++)
    for (let i = 0; i + 1 < n; i++) {
      const at = i + k * n;
      const round = [at, at + n, at + n + 1, at + 1];
      const corners: number[] = [];
      const ends: boolean[] = [];
      round.forEach((from, side) => {
        const to = round[(side + 1) % 4]!;
        const [here, there] = [deep[from]! > 0, deep[to]! > 0];
        if (here) {
          corners.push(inner(from));
          ends.push(false);
        }
        if (here !== there) {
          corners.push(here ? rim(from, to) : rim(to, from));
          ends.push(here);
        }
      });
      fan(...corners);
      ends.forEach((end, side) => {
        if (end) edges.push([corners[side]!, corners[(side + 1) % corners.length]!]);
      });
    }

  // Which way is out, at each point of the rim.
  const out = new Map<number, [x: number, z: number]>();
  for (const [a, b] of edges) {
    const [x, z] = [position[3 * b]! - position[3 * a]!, position[3 * b + 2]! - position[3 * a + 2]!];
    for (const id of [a, b]) {
      const sum = out.get(id) ?? [0, 0];
      out.set(id, [sum[0] - z, sum[1] + x]);
    }
  }
  /** The crust's broken edge, and its end on the rock below. */
  const lips = new Map<number, readonly [edge: number, end: number]>();
  for (const [id, [ox, oz]] of out) {
    const long = Math.hypot(ox, oz) || 1;
    const [x, y, z] = position.slice(3 * id, 3 * id + 3) as [number, number, number];
    const top = high(x, z);
    const hangs = HANGS + TONGUE * smoothstep(0.55, 0.95, wave(2.7 * x, 2.7 * z));
    const rockAt = (far: number): number => high(x + (ox / long) * far, z + (oz / long) * far);
    let far = 0;
    while (far < 0.12 && top - rockAt(far + 0.02) < hangs) far += 0.02;
    const end = Math.min(rockAt(far), top) - (far < 0.12 ? hangs : 0.02);
    const put = (away: number, h: number, bright: number): number =>
      add(x + (ox / long) * away, h, z + (oz / long) * away, bright);
    lips.set(id, [put(far + OVER, lerp(y, end, 0.45), 0.9), put(far, end, 0.62)]);
  }
  for (const [a, b] of edges) {
    const [[edgeA, endA], [edgeB, endB]] = [lips.get(a)!, lips.get(b)!];
    fan(b, a, edgeA, edgeB);
    fan(edgeB, edgeA, endA, endB);
  }

  // Read from so far away, the stone's picture is its mean colour.
  const uv = light.flatMap((_, i) => [900 * position[3 * i]!, 900 * position[3 * i + 2]!]);
  // Its hollows are blue.
  const color = new Float32Array(light.flatMap((bright) => [bright ** 1.3, bright, bright ** 0.6, 1]));
  return surface(position, uv, index).setAttribute("color", new BufferAttribute(color, 4));
}
