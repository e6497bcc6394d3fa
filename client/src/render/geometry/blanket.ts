/** Snow as it lies on a rock: a thick cover with a round lip that hangs over the edge, blue below. */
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
/** So often the way to the rim is halved. */
const HALVINGS = 6;
/** So far its lip stands out, metres, and so far it hangs down; a tongue here and there hangs farther. */
const [OVER, HANGS, TONGUE] = [0.06, 0.09, 0.13];
/** How thick it is at its rim, as a share. */
const RIM = 0.6;
/** Its shade on the rock below reaches so far down, metres. */
const SHADE = 0.2;
/** So often its corners are rounded. */
const ROUNDINGS = 2;
/** The rock is nowhere nearer to its surface, metres. */
const LEAST = 0.03;
/** Places within a triangle, as shares of its corners. */
const WITHIN = [0, 1, 2, 3, 4].flatMap((i) => [0, 1, 2, 3, 4].map((k) => [i / 4, k / 4, 1 - (i + k) / 4] as const));
const INSIDE = WITHIN.filter(([, , c]) => c >= 0);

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
  const strength: number[] = [];
  const add = (x: number, y: number, z: number, bright: number, alpha = 1): number => {
    light.push(bright);
    strength.push(alpha);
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
      return add(x, high(x, z), z, lerp(0.7, 1, wave(x, z)));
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
      return add(x, high(x, z), z, 1.04);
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

  // The rock's corners are round under it: each point moves between its neighbours, those of the rim along the rim.
  const count = position.length / 3;
  const beside = Array.from({ length: count }, (): number[] => []);
  for (let i = 0; i < index.length; i++) beside[index[i]!]!.push(index[i % 3 === 2 ? i - 2 : i + 1]!);
  const onRim = new Set(edges.flat());
  for (const id of onRim) beside[id] = [];
  for (const [a, b] of edges) {
    beside[a]!.push(b);
    beside[b]!.push(a);
  }
  const settle = (axis: number, share: number): void => {
    const before = [...position];
    beside.forEach((round, id) => {
      const middle = round.reduce((sum, other) => sum + before[3 * other + axis]!, 0) / round.length;
      position[3 * id + axis] = lerp(before[3 * id + axis]!, middle, share);
    });
  };
  for (let k = 0; k < ROUNDINGS; k++) {
    settle(0, 0.5);
    settle(2, 0.5);
  }
  for (let id = 0; id < count; id++) {
    const [x, y, z] = position.slice(3 * id, 3 * id + 3) as [number, number, number];
    // It bridges a notch.
    position[3 * id + 1] = Math.max(high(x, z), y - 0.05) + thick * (onRim.has(id) ? RIM : 0.7 + 0.5 * wave(x, z));
  }
  settle(1, 0.4);
  // What would still look out of it lifts it.
  for (let i = 0; i < index.length; i += 3) {
    const corners = index.slice(i, i + 3).map((id) => 3 * id);
    const at = (share: readonly number[], axis: number): number =>
      corners.reduce((sum, corner, k) => sum + share[k]! * position[corner + axis]!, 0);
    const out = Math.max(...INSIDE.map((share) => high(at(share, 0), at(share, 2)) + LEAST - at(share, 1)));
    if (out > 0) for (const corner of corners) position[corner + 1]! += out;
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
  /** Its lip, its end on the rock, and from there to the foot of its shade. */
  const lips = new Map<number, readonly [lip: number, end: number, shade: number, foot: number]>();
  for (const [id, [ox, oz]] of out) {
    const long = Math.hypot(ox, oz) || 1;
    const [x, y, z] = position.slice(3 * id, 3 * id + 3) as [number, number, number];
    const top = y - RIM * thick;
    // It leaves some of a low stone bare.
    const hangs = (HANGS + TONGUE * smoothstep(0.55, 0.95, wave(2.7 * x, 2.7 * z))) * Math.min(1, Math.max(0.2, top));
    const rockAt = (far: number): number => high(x + (ox / long) * far, z + (oz / long) * far);
    let far = 0;
    while (far < 0.12 && top - rockAt(far + 0.02) < hangs) far += 0.02;
    const end = far < 0.12 ? top - hangs : Math.min(rockAt(far), top) - 0.02;
    const put = (away: number, h: number, bright: number, alpha?: number): number =>
      add(x + (ox / long) * away, h, z + (oz / long) * away, bright, alpha);
    /** On the rock's wall at a height, or where the rock lies flatter than a wall. */
    const onWall = (h: number, alpha: number): number => {
      let away = far;
      while (away < far + SHADE && rockAt(away) > h) away += 0.02;
      return put(away + 0.025, Math.max(h, rockAt(away) + 0.03), 0.07, alpha);
    };
    lips.set(id, [
      put(far + OVER, lerp(y, end, 0.45), 0.9),
      put(far, end, 0.55),
      onWall(end, 0.7),
      onWall(end - SHADE, 0),
    ]);
  }
  for (const [a, b] of edges) {
    const [[lipA, endA, shadeA, footA], [lipB, endB, shadeB, footB]] = [lips.get(a)!, lips.get(b)!];
    fan(b, a, lipA, lipB);
    fan(lipB, lipA, endA, endB);
    fan(shadeB, shadeA, footA, footB);
  }

  // Read from so far away, the stone's picture is its mean colour.
  const uv = light.flatMap((_, i) => [900 * position[3 * i]!, 900 * position[3 * i + 2]!]);
  // Its hollows are blue.
  const color = new Float32Array(light.flatMap((bright, i) => [bright ** 1.3, bright, bright ** 0.6, strength[i]!]));
  return surface(position, uv, index).setAttribute("color", new BufferAttribute(color, 4));
}
