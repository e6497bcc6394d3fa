/** Moss on a stone: patches that grow over its edges as they like, instead of whole green faces. */
import { type BufferGeometry, Float32BufferAttribute } from "three";
import { fbm } from "../../base/noise";
import { lerp, smoothstep } from "../../base/numbers";

/** Factors on the stone's colour. */
const MOSS = [0.56, 0.7, 0.34] as const;

/** One corner: its place, normal, picture and colour. */
const SIZES = { position: 3, normal: 3, uv: 2, color: 3 } as const;
const NAMES = Object.keys(SIZES) as (keyof typeof SIZES)[];
type Corner = readonly number[];

const apart = (a: Corner, b: Corner): number => Math.hypot(a[0]! - b[0]!, a[1]! - b[1]!, a[2]! - b[2]!);
const middle = (a: Corner, b: Corner): Corner => a.map((value, i) => 0.5 * (value + b[i]!));

/**
 * The same stone, its faces cut until no edge is longer than `fine` metres, so that patches of colour may end anywhere.
 * Neighbours halve the edge between them alike: it stays whole.
 */
export function finelyCut(stone: BufferGeometry, fine = 0.4): BufferGeometry {
  const out: number[][] = NAMES.map(() => []);
  const index: number[] = [];
  const known = new Map<string, number>();
  const add = (corner: Corner): void => {
    const key = corner.join();
    index.push(known.get(key) ?? known.size);
    if (known.has(key)) return;
    known.set(key, known.size);
    let from = 0;
    for (const [k, name] of NAMES.entries()) {
      out[k]!.push(...corner.slice(from, from + SIZES[name]));
      from += SIZES[name];
    }
  };
  const cut = (a: Corner, b: Corner, c: Corner): void => {
    const [ab, bc, ca] = [apart(a, b), apart(b, c), apart(c, a)];
    const longest = Math.max(ab, bc, ca);
    if (longest <= fine) for (const corner of [a, b, c]) add(corner);
    else if (longest > ab) cut(...(longest > bc ? ([c, a, b] as const) : ([b, c, a] as const)));
    else {
      const half = middle(a, b);
      cut(a, half, c);
      cut(half, b, c);
    }
  };
  const corner = (i: number): Corner =>
    NAMES.flatMap((name) => Array.from({ length: SIZES[name] }, (_, k) => stone.getAttribute(name).getComponent(i, k)));
  const faces = stone.index!;
  for (let i = 0; i < faces.count; i += 3)
    cut(corner(faces.getX(i)), corner(faces.getX(i + 1)), corner(faces.getX(i + 2)));
  for (const [k, name] of NAMES.entries()) stone.setAttribute(name, new Float32BufferAttribute(out[k]!, SIZES[name]));
  return stone.setIndex(index);
}

/** The same stone with moss on what looks up. */
export function overgrown(stone: BufferGeometry, seed: number): BufferGeometry {
  const { position, normal, color } = finelyCut(stone).attributes;
  for (let i = 0; i < position!.count; i++) {
    const [x, y, z] = [position!.getX(i), position!.getY(i), position!.getZ(i)];
    const patch = fbm(1.5 * x + 0.6 * y + seed, 1.5 * z - 0.6 * y + 3 * seed, 3);
    const moss = smoothstep(0.1, 0.65, normal!.getY(i)) * smoothstep(0.46, 0.56, patch);
    for (const [k, tint] of MOSS.entries()) color!.setComponent(i, k, color!.getComponent(i, k) * lerp(1, tint, moss));
  }
  return stone;
}
