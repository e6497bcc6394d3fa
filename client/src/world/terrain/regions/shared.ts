/** What the grounds of several regions have in common: places, trodden tracks, the splat record, points for creatures. */
import type { Circle, FreeSpot, GroundPoint, SpawnZone, SplatSample } from "../../types";

/** x0, z0, x1, z1 */
export type Segment = readonly [number, number, number, number];

export function distTo(x: number, z: number, spot: GroundPoint): number {
  const dx = x - spot.x;
  const dz = z - spot.z;
  return Math.sqrt(dx * dx + dz * dz);
}

/** A local place as a point of the world. */
export const worldSpot = (frame: { cx: number; cz: number }, x: number, z: number): GroundPoint => ({
  x: frame.cx + x,
  z: frame.cz + z,
});

/** A round local place as a place of the world. */
export const worldRound = (frame: { cx: number; cz: number }, place: Circle): Circle => ({
  x: frame.cx + place.x,
  z: frame.cz + place.z,
  r: place.r,
});

/** Segments prepared for many distance queries: x0, z0, dx, dz and 1 / length² of each. */
export type Track = Float64Array;

export function makeTrack(segments: readonly Segment[]): Track {
  const track = new Float64Array(segments.length * 5);
  segments.forEach(([x0, z0, x1, z1], i) => {
    const dx = x1 - x0;
    const dz = z1 - z0;
    track.set([x0, z0, dx, dz, 1 / (dx * dx + dz * dz)], i * 5);
  });
  return track;
}

/** The segments between consecutive points of a path. */
export function pathSegments(points: readonly (readonly [number, number])[]): Segment[] {
  const out: Segment[] = [];
  let from: readonly [number, number] | null = null;
  for (const to of points) {
    if (from) out.push([from[0], from[1], to[0], to[1]]);
    from = to;
  }
  return out;
}

/** Distance from a point to the nearest segment of a track. */
export function trackDist(track: Track, x: number, z: number): number {
  let nearest = Infinity;
  for (let i = 0; i < track.length; i += 5) {
    const px = x - (track[i] as number);
    const pz = z - (track[i + 1] as number);
    const dx = track[i + 2] as number;
    const dz = track[i + 3] as number;
    let t = (px * dx + pz * dz) * (track[i + 4] as number);
    t = t < 0 ? 0 : t > 1 ? 1 : t;
    const ox = px - t * dx;
    const oz = pz - t * dz;
    const d = ox * ox + oz * oz;
    if (d < nearest) nearest = d;
  }
  return Math.sqrt(nearest);
}

/** Writes the ground's layers. `sand` turns to snow where the tint is strongly blue. */
export function writeWeights(
  out: SplatSample,
  grass: number,
  dirt: number,
  rock: number,
  paving: number,
  sand: number,
): void {
  out.a[0] = grass;
  out.a[1] = dirt;
  out.a[2] = rock;
  out.a[3] = paving;
  out.s = sand;
}

export function writeTint(out: SplatSample, r: number, g: number, b: number): void {
  out.t[0] = r;
  out.t[1] = g;
  out.t[2] = b;
}

/** A spawn zone given in local metres, as one of the world. */
export const localZone = (
  frame: { key: string; cx: number; cz: number },
  type: string,
  x: number,
  z: number,
  r: number,
  count: number,
  red?: boolean,
): SpawnZone => {
  const zone: SpawnZone = { type, x: frame.cx + x, z: frame.cz + z, r, count, region: frame.key };
  if (red !== undefined) zone.red = red;
  return zone;
};

/** Tries uniform points of a zone's disc until one is accepted. The zone's centre is the last resort. */
export function pickInZone(zone: Circle, tries: number, accept: FreeSpot): GroundPoint {
  for (let i = 0; i < tries; i++) {
    const angle = Math.random() * Math.PI * 2;
    const d = Math.sqrt(Math.random()) * zone.r;
    const x = zone.x + Math.cos(angle) * d;
    const z = zone.z + Math.sin(angle) * d;
    if (accept(x, z)) return { x, z };
  }
  return { x: zone.x, z: zone.z };
}
