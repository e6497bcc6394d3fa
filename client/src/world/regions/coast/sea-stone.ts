/** Boulders that the sea has worn and split, with the pebbles that gather at their feet. */
import { BufferAttribute, type BufferGeometry } from "three";
import { fbm } from "../../../base/noise";
import { smoothstep, TAU } from "../../../base/numbers";
import { type Cut, hewn, resized } from "../../../render/geometry/hewn";
import { painted } from "../../../render/geometry/surface";
import type { Upright } from "../near-things";
import { boulderCuts, chunk, put, together } from "../set-shapes";

type Boulder = readonly [seed: number, wide: number, high: number, x: number, z: number];

/** Those that are as wide have split, across this direction; half their cleft's width, as a share of theirs. */
const [SPLITS, ACROSS, CLEFT] = [1.1, [0.92, 0.12, 0.38], 0.035] as const;

/** Four triangles in place of each: what grows on stone lies in smaller patches than its faces. */
function finer({ attributes, index }: BufferGeometry): BufferGeometry {
  const all = ["position", "normal", "uv", "color"].map((name) => ({
    size: attributes[name]!.itemSize,
    numbers: [...attributes[name]!.array],
  }));
  const middles = new Map<string, number>();
  const between = (a: number, b: number): number => {
    const key = a < b ? `${a} ${b}` : `${b} ${a}`;
    const known = middles.get(key);
    if (known !== undefined) return known;
    const made = all[0]!.numbers.length / 3;
    for (const { size, numbers } of all)
      for (let k = 0; k < size; k++) numbers.push((numbers[size * a + k]! + numbers[size * b + k]!) / 2);
    middles.set(key, made);
    return made;
  };
  const corners: number[] = [];
  for (let i = 0; i < index!.count; i += 3) {
    const [a, b, c] = [index!.getX(i), index!.getX(i + 1), index!.getX(i + 2)];
    const [d, e, f] = [between(a, b), between(b, c), between(c, a)];
    corners.push(a, d, f, d, b, e, f, e, c, d, e, f);
  }
  const [position, normal, uv, color] = all.map(({ numbers }) => numbers) as [number[], number[], number[], number[]];
  return painted(position, normal, uv, color, corners);
}

/** Dark where it is wet, pale where barnacles sit and where salt has dried, and yellow with lichen on its back. */
function seaStone([seed, wide, high, x, z]: Boulder, plain: boolean, half = 0): BufferGeometry {
  const split: Cut[] = half ? [[half * ACROSS[0], half * ACROSS[1], half * ACROSS[2], -CLEFT]] : [];
  const cuts = resized([...boulderCuts(seed, 9, 0.5 / high), ...split], wide, 1.15 * high, 0.85 * wide);
  const whole = hewn(cuts, { edge: 0.07 * wide, seed, plain, worn: 0.2, buried: -0.4 });
  const shape = plain ? whole : finer(whole);
  const { position, normal, color: own } = shape.attributes;
  const color = new Float32Array(4 * position!.count);
  for (let i = 0; i < position!.count; i++) {
    const [px, y, pz] = [position!.getX(i), position!.getY(i), position!.getZ(i)];
    const patch = fbm(2.3 * px + seed, 2.3 * pz + 1.7 * y, 2);
    const crust = fbm(4.1 * px + 2.3 * y, 4.1 * pz - seed, 2);
    const tide = 0.3 + 0.5 * (patch - 0.5);
    const wet = 1 - smoothstep(tide - 0.1, tide + 0.06, y);
    const shells = smoothstep(0.44, 0.56, crust) * smoothstep(0, 0.1, y - tide) * smoothstep(0.5, 0.3, y - tide);
    const lichen = smoothstep(0.5, 0.62, patch) * smoothstep(0.45, 0.8, normal!.getY(i));
    const fromCleft = Math.abs((ACROSS[0] * px + ACROSS[2] * pz) / wide + (ACROSS[1] * y) / high);
    const deep = half ? 0.3 + 0.7 * smoothstep(1.1 * CLEFT, 3 * CLEFT, fromCleft) : 1;
    const light = deep * (0.95 * own!.getX(i) + 0.3 * (fbm(1.1 * px, 1.1 * pz + seed, 2) - 0.5) - 0.45 * wet);
    color.set(
      [
        light + 0.6 * shells + 0.12 * lichen,
        light + 0.57 * shells + 0.03 * lichen,
        light + 0.48 * shells - 0.2 * lichen,
        1,
      ],
      4 * i,
    );
  }
  shape.setAttribute("color", new BufferAttribute(color, 4));
  // One half has sunk, and leans away.
  if (half < 0) shape.rotateZ(-0.07).translate(0.02 * wide, -0.1 * high, 0.05 * wide);
  return shape.rotateY(seed).translate(x, 0, z);
}

const stones = (one: Boulder, plain: boolean): BufferGeometry[] =>
  one[1] < SPLITS ? [seaStone(one, plain)] : [seaStone(one, plain, 1), seaStone(one, plain, -1)];

/** Pebbles that the waves have rolled against its foot, most of them on one side. */
const collar = ([seed, wide, , x, z]: Boulder): BufferGeometry =>
  together(
    ...Array.from({ length: Math.round(5 + 4 * wide) }, (_, k) => {
      const a = seed + (0.75 * TAU * ((0.618 * k) % 1)) ** 1.1;
      const [r, away] = [0.07 + 0.12 * ((0.377 * k + 0.1 * seed) % 1) ** 2, wide * (1.02 + 0.3 * ((0.71 * k) % 1))];
      return put(chunk(seed + k, r, 0.8 * r), x + away * Math.cos(a), 0.13, z + 0.9 * away * Math.sin(a));
    }),
  );

/** A boulder with those that lie against it. */
export const boulders = (reach: number, lean: number, ...all: readonly Boulder[]): Upright => ({
  pieces: [...all.flatMap((one) => stones(one, false)), collar(all[0]!)].map((shape) => [shape, "stone"] as const),
  far: all.flatMap((one) => stones(one, true)).map((shape) => [shape, "stone"] as const),
  ...{ reach, lean },
});
