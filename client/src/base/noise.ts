/** The lattice noise that shapes all ground. Pure arithmetic: it runs for every vertex and several times a frame. */
import { asked } from "./ground";

/** Hash of a lattice corner, in [0, 1]. */
export function hash2d(ix: number, iz: number): number {
  let a = (Math.imul(ix, 374761393) + Math.imul(iz, 668265263)) | 0;
  a = Math.imul(a ^ (a >>> 13), 1274126177);
  return ((a ^ (a >>> 16)) >>> 0) / 4294967295;
}

export function valueNoise(x: number, z: number): number {
  const ix = Math.floor(x);
  const iz = Math.floor(z);
  const fx = x - ix;
  const fz = z - iz;
  const u = fx * fx * (3 - 2 * fx);
  const w = fz * fz * (3 - 2 * fz);
  const h00 = hash2d(ix, iz);
  const h10 = hash2d(ix + 1, iz);
  const h01 = hash2d(ix, iz + 1);
  const h11 = hash2d(ix + 1, iz + 1);
  return h00 + (h10 - h00) * u + (h01 - h00) * w + (h00 - h10 - h01 + h11) * u * w;
}

/**
 * `fbm` of the point in `asked`. `valueNoise` and `hash2d` are written out: the whole of the ground's cost is in this
 * loop.
 */
export function sumOctaves(octaves: number): void {
  const { x, z } = asked;
  let sum = 0;
  let weight = 0;
  let a = 0.5;
  let f = 1;
  for (let i = 0; i < octaves; i++) {
    const px = x * f;
    const pz = z * f;
    const ix = Math.floor(px);
    const iz = Math.floor(pz);
    const fx = px - ix;
    const fz = pz - iz;
    const u = fx * fx * (3 - 2 * fx);
    const w = fz * fz * (3 - 2 * fz);
    const corner = (Math.imul(ix, 374761393) + Math.imul(iz, 668265263)) | 0;
    let h00 = corner;
    let h10 = (corner + 374761393) | 0;
    let h01 = (corner + 668265263) | 0;
    let h11 = (corner + 1043026656) | 0;
    h00 = Math.imul(h00 ^ (h00 >>> 13), 1274126177);
    h10 = Math.imul(h10 ^ (h10 >>> 13), 1274126177);
    h01 = Math.imul(h01 ^ (h01 >>> 13), 1274126177);
    h11 = Math.imul(h11 ^ (h11 >>> 13), 1274126177);
    const v00 = (h00 ^ (h00 >>> 16)) >>> 0;
    const v10 = (h10 ^ (h10 >>> 16)) >>> 0;
    const v01 = (h01 ^ (h01 >>> 16)) >>> 0;
    const v11 = (h11 ^ (h11 >>> 16)) >>> 0;
    sum += ((v00 + (v10 - v00) * u + (v01 - v00) * w + (v00 - v10 - v01 + v11) * u * w) / 4294967295) * a;
    weight += a;
    a *= 0.5;
    f *= 2.03;
  }
  asked.answer = sum / weight;
}

/** Several octaves of value noise, weighted so that the result stays in [0, 1]. */
export function fbm(x: number, z: number, octaves = 4): number {
  asked.x = x;
  asked.z = z;
  sumOctaves(octaves);
  return asked.answer;
}

/** Turns noise into sharp crests: near 1 where `v` is 0.5. */
export function ridgeProfile(v: number): number {
  const t = 2 * v - 1;
  return Math.max(0, (1 - Math.sqrt(t * t + 0.04)) / 0.8);
}

/** A number in [0, 1) that belongs to a place: the same point always gives the same answer. */
export function placeHash(x: number, z: number): number {
  const s = Math.sin(12.9898 * x + 78.233 * z) * 43758.5453;
  return s - Math.floor(s);
}

/** Whether the ore at a place is a rich vein. */
export const richVeinAt = (x: number, z: number, p = 0.05): boolean => placeHash(x, z) < p;
