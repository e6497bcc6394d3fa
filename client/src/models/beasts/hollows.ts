import type { BufferAttribute, BufferGeometry } from "three";

/** As many pieces of skin as are asked whether they keep light from a spot. */
const SCREENS = 320;
/** Light that comes back from the skin around reaches into every hollow. */
const DEEPEST = 0.75;

/**
 * Darkens the skin where the body keeps light from itself: between the legs, under the chin, in the folds of a fur.
 * Each screen is a disc with the size and the place of some triangles.
 */
export function shadeHollows(geometry: BufferGeometry): void {
  const { array: at } = geometry.getAttribute("position");
  const { array: way } = geometry.getAttribute("normal");
  const ink = geometry.getAttribute("color") as BufferAttribute;
  const pbr = geometry.getAttribute("pbr");
  const screens = screensOf(geometry);
  for (let i = 0; i < ink.count; i++) {
    // What glows needs no light.
    if (pbr.getZ(i) > 0) continue;
    const x = at[3 * i]!;
    const y = at[3 * i + 1]!;
    const z = at[3 * i + 2]!;
    const nx = way[3 * i]!;
    const ny = way[3 * i + 1]!;
    const nz = way[3 * i + 2]!;
    let dark = 0;
    for (let j = 0; j < screens.length; j += 7) {
      const dx = screens[j]! - x;
      const dy = screens[j + 1]! - y;
      const dz = screens[j + 2]! - z;
      const above = dx * nx + dy * ny + dz * nz;
      if (above <= 0) continue;
      const far = dx * dx + dy * dy + dz * dz;
      const facing = -(dx * screens[j + 3]! + dy * screens[j + 4]! + dz * screens[j + 5]!);
      if (facing <= 0) continue;
      const size = screens[j + 6]!;
      dark += (size * above * facing) / (far * (Math.PI * far + size));
    }
    const light = 1 - DEEPEST * (1 - Math.exp(-4 * dark));
    ink.setXYZ(i, ink.getX(i) * light, ink.getY(i) * light, ink.getZ(i) * light);
  }
}

/** Middle, outer side and area of some triangles, which stand for their neighbours, too. */
function screensOf(geometry: BufferGeometry): Float32Array {
  const { array: at } = geometry.getAttribute("position");
  const index = geometry.index!.array;
  const step = Math.max(1, Math.floor(index.length / 3 / SCREENS));
  const out: number[] = [];
  for (let i = 0; i + 2 < index.length; i += 3 * step) {
    const a = 3 * index[i]!;
    const b = 3 * index[i + 1]!;
    const c = 3 * index[i + 2]!;
    const [ux, uy, uz] = [at[b]! - at[a]!, at[b + 1]! - at[a + 1]!, at[b + 2]! - at[a + 2]!];
    const [vx, vy, vz] = [at[c]! - at[a]!, at[c + 1]! - at[a + 1]!, at[c + 2]! - at[a + 2]!];
    const [nx, ny, nz] = [uy * vz - uz * vy, uz * vx - ux * vz, ux * vy - uy * vx];
    const twice = Math.hypot(nx, ny, nz);
    if (twice < 1e-9) continue;
    const middle = [0, 1, 2].map((axis) => (at[a + axis]! + at[b + axis]! + at[c + axis]!) / 3);
    out.push(...middle, nx / twice, ny / twice, nz / twice, (step * twice) / 2);
  }
  return new Float32Array(out);
}
