import type { BufferAttribute, BufferGeometry } from "three";
import { smoothstep } from "../../base/numbers";
import { type Ring, type RingShape, weldSeam } from "../kit/loft";

/**
 * One slice through a body that is drawn from its side: where its upper (or fore) and lower (or hind) edge lie, and
 * half its width. `k` says which bone it hangs on: 0 is the first of the chain, 1.5 lies between second and third.
 */
export interface Cut extends Ring {
  k: number;
  /** Every second point is drawn back toward the slice before, by this share: fur that ends in locks. */
  locks?: number;
}

/** Depth and height in the space of the standing animal, in metres. */
export type Spot = readonly [z: number, y: number];

export function cut(upper: Spot, lower: Spot, half: number, k: number, x = 0, shape: RingShape = {}): Cut {
  const z = upper[0] - lower[0];
  const y = upper[1] - lower[1];
  return {
    n: 2.1,
    ...shape,
    p: [x, (upper[1] + lower[1]) / 2, (upper[0] + lower[0]) / 2],
    rx: half,
    rz: Math.hypot(y, z) / 2,
    lean: [0, y, z],
    k,
  };
}

/** Fur lies on the trunk and keeps its own light; legs and tail grow out of it. */
export type FleshPart = "trunk" | "leg" | "tail" | "fur" | "jaw";

/** A piece of skin that bends with several bones, and where its vertices lie in the finished body. */
export interface Patch {
  part: FleshPart;
  start: number;
  count: number;
  /** Indices of the bones that it bends with. */
  chain: readonly number[];
  /** Of every vertex: its place in the chain. */
  k: Float32Array;
}

/** The place in the chain of every vertex of a loft: rows of rings, then its two caps. */
export function placesOf(geometry: BufferGeometry, cuts: readonly Cut[]): Float32Array {
  const { count } = geometry.getAttribute("position");
  const row = Math.floor(count / cuts.length);
  return Float32Array.from({ length: count }, (_, i) => {
    const ring = Math.floor(i / row);
    return (cuts[ring] ?? cuts[i === count - 2 ? 0 : cuts.length - 1])?.k ?? 0;
  });
}

/** Draws the locks of a fringe. */
export function comb(geometry: BufferGeometry, cuts: readonly Cut[]): void {
  const position = geometry.getAttribute("position");
  const row = Math.floor(position.count / cuts.length);
  cuts.forEach(({ locks }, ring) => {
    if (!locks) return;
    for (let j = 1; j < row; j += 2) {
      const i = ring * row + j;
      const from = i - row;
      position.setXYZ(
        i,
        position.getX(i) + locks * (position.getX(from) - position.getX(i)),
        position.getY(i) + locks * (position.getY(from) - position.getY(i)),
        position.getZ(i) + locks * (position.getZ(from) - position.getZ(i)),
      );
    }
  });
}

/** Raises and sinks the skin by turns: curls of wool, `deep` metres from crest to hollow. */
export function curl(geometry: BufferGeometry, cuts: readonly Cut[], deep: number): void {
  const position = geometry.getAttribute("position");
  const row = Math.floor(position.count / cuts.length);
  cuts.forEach(({ p, k }, ring) => {
    if (ring === 0 || k > 1.7) return;
    for (let j = 0; j < row; j++) {
      const i = ring * row + j;
      // The last point of a row lies on its first.
      const raised = ((j % (row - 1)) + ring) % 2 ? deep / 2 : -deep / 2;
      const [x, y, z] = [position.getX(i) - p[0], position.getY(i) - p[1], position.getZ(i) - p[2]];
      const k = 1 + raised / (Math.hypot(x, y, z) || 1);
      position.setXYZ(i, p[0] + k * x, p[1] + k * y, p[2] + k * z);
    }
  });
  geometry.computeVertexNormals();
  weldSeam(geometry, cuts.length, row);
}

/** Hangs every vertex on the two bones between which it lies. */
export function hang(geometry: BufferGeometry, patches: readonly Patch[]): void {
  const index = geometry.getAttribute("skinIndex") as BufferAttribute;
  const weight = geometry.getAttribute("skinWeight") as BufferAttribute;
  for (const { start, count, chain, k } of patches) {
    for (let i = 0; i < count; i++) {
      const at = Math.min(k[i] as number, chain.length - 1);
      const low = Math.floor(at);
      const share = at - low;
      const [first, second] = [chain[low] as number, chain[Math.min(low + 1, chain.length - 1)] as number];
      // The heavier bone stands first: it is the one that the vertex belongs to.
      if (share > 0.5) {
        index.setXYZW(start + i, second, first, 0, 0);
        weight.setXYZW(start + i, share, 1 - share, 0, 0);
      } else {
        index.setXYZW(start + i, first, second, 0, 0);
        weight.setXYZW(start + i, 1 - share, share, 0, 0);
      }
    }
  }
}

/**
 * Lets limbs grow out of the trunk without a seam: where their skin comes out of it, they take the trunk's normals,
 * and their own from `reach` metres above it.
 */
export function knit(geometry: BufferGeometry, patches: readonly Patch[], reach: number): void {
  const { array: at } = geometry.getAttribute("position");
  const normal = geometry.getAttribute("normal") as BufferAttribute;
  const { array: way } = normal;
  const trunk = patches.find(({ part }) => part === "trunk");
  if (!trunk) return;
  const end = 3 * (trunk.start + trunk.count);
  for (const { part, start, count, chain, k } of patches) {
    if ((part !== "leg" && part !== "tail") || chain.length === 1) continue;
    for (let i = 3 * start; i < 3 * (start + count); i += 3) {
      // Shins are clear of the trunk.
      if ((k[i / 3 - start] as number) > 1.2) continue;
      // The trunk's surface near this point: the mean of its vertices, the nearest counting most. This is the whole
      // cost of a body: no arrays in here.
      const x0 = at[i]!;
      const y0 = at[i + 1]!;
      const z0 = at[i + 2]!;
      let px = 0;
      let py = 0;
      let pz = 0;
      let nx = 0;
      let ny = 0;
      let nz = 0;
      let sum = 0;
      for (let j = 3 * trunk.start; j < end; j += 3) {
        const dx = x0 - at[j]!;
        const dy = y0 - at[j + 1]!;
        const dz = z0 - at[j + 2]!;
        const far = dx * dx + dy * dy + dz * dz + 1e-4;
        const near = 1 / (far * far);
        px += near * dx;
        py += near * dy;
        pz += near * dz;
        nx += near * way[j]!;
        ny += near * way[j + 1]!;
        nz += near * way[j + 2]!;
        sum += near;
      }
      const length = Math.hypot(nx, ny, nz) || 1;
      const above = (px * nx + py * ny + pz * nz) / (sum * length);
      const own = smoothstep(0, reach, above);
      const x = own * way[i]! + ((1 - own) * nx) / length;
      const y = own * way[i + 1]! + ((1 - own) * ny) / length;
      const z = own * way[i + 2]! + ((1 - own) * nz) / length;
      const size = Math.hypot(x, y, z) || 1;
      normal.setXYZ(i / 3, x / size, y / size, z / size);
    }
  }
}
