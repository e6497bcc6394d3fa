/** What fire has left of trees. */
import type { BufferGeometry } from "three";
import { lerp, TAU } from "../../../base/numbers";
import { makeRng } from "../../../base/random";
import { FlatFaces, type Shade, type Spot } from "../flat-faces";

/** A trunk that broke off in the fire: furrowed charcoal, splinters, and embers in its hollow and its cracks. */
export function charredTrunk(seed: number, high: number, r: number): BufferGeometry {
  // Bend, furrows, splinters, tones and seams draw from this one source in turn, so an extra draw
  // changes everything after it for the same seed.
  const rng = makeRng(seed);
  const faces = new FlatFaces();
  const sides = 14;
  const [bx, bz] = [0.08 * high * (rng() - 0.5), 0.06 * high * (rng() - 0.5)];
  // Height and width of each ring. They must rise from first to last, since `seam` looks for its
  // ring by height; 0.3 * high passes 0.55 only if `high` is above about 1.84.
  const rings = [
    [-0.3, 1.3],
    [0.16, 1.2],
    [0.55, 1.06],
    [0.3 * high, 0.94],
    [0.62 * high, 0.84],
    [high, 0.8],
  ] as const;
  const furrow = Array.from({ length: sides }, (_, k) => (k % 2 ? 0.93 : 1.03) * (0.96 + 0.08 * rng()));
  // Never positive, so splinters only shorten the trunk: by 0.02 to 0.18 of `high` on a ridge,
  // 0.07 to 0.23 in a furrow.
  const splinter = furrow.map((_, k) => -(k % 2 ? 0.07 : 0.02) * high - 0.16 * high * rng() * rng());
  const tones = furrow.map(() => 0.9 + 0.2 * rng());
  const at = (i: number, k: number, inside = 1): Spot => {
    const [y, wide] = rings[i]!;
    const a = (TAU * k) / sides;
    const out = r * wide * furrow[k % sides]! * inside;
    // The bend grows with the square of the height: nothing underground, a quarter of it halfway
    // up, all of it at the top.
    const bend = Math.max(0, y / high) ** 2;
    const top = i + 1 === rings.length ? splinter[k % sides]! : 0;
    return [bend * bx + out * Math.cos(a), y + top, bend * bz + out * Math.sin(a)];
  };
  const coal = (light: number): Shade => [0.2 * light, 0.18 * light, 0.18 * light];
  for (let k = 0; k < sides; k++) {
    // Corners 0 and 1 belong to side k, the others to k + 1; odd ones are dark furrows, even ones
    // light ridges. `sides` has to be even, or the shades would clash where the ring closes.
    for (let i = 0; i + 1 < rings.length; i++)
      faces.face([at(i, k), at(i + 1, k), at(i + 1, k + 1), at(i, k + 1)], (_, n) =>
        coal(tones[k]! * ((n === 0 || n === 1 ? k : k + 1) % 2 ? 0.72 : 1.3)),
      );
    const top = rings.length - 1;
    const deep: Spot = [0.5 * bx, 0.55 * high, 0.5 * bz];
    faces.face([at(top, k + 1), at(top, k), at(top, k, 0.72), at(top, k + 1, 0.72)], coal(2.2));
    faces.face([at(top, k + 1, 0.72), at(top, k, 0.72), deep], (_, n) => (n > 1 ? [2.3, 0.34, 0.1] : coal(0.8)));
    // Sides 3 and 9, both of them furrows.
    if (k % 6 === 3) seam(k);
  }
  /** A thin crack in a furrow, in which it still burns: brightest low down. */
  function seam(k: number): void {
    const [from, to] = [0.1 + 0.25 * rng(), 0.55 + 0.35 * rng()];
    const steps = 6;
    const points = Array.from({ length: steps + 1 }, (_, n) => {
      const y = high * 0.62 * lerp(from, to, n / steps);
      // The ring just below `y`. As `y` stays under 0.56 * high and the fifth ring lies at 0.62 *
      // high, there is always a ring above it too.
      const i = Math.max(0, rings.findIndex(([above]) => above > y) - 1);
      const t = (y - rings[i]![0]) / (rings[i + 1]![0] - rings[i]![0]);
      // 3% outside the bark, or the crack would lie in the same plane as the charcoal.
      const [a, b] = [at(i, k, 1.03), at(i + 1, k, 1.03)];
      const aside = 0.05 * r * (rng() - 0.5);
      // Widest at n = 3, where the sine is 1. The added 0.15 and 0.3 leave about a fifth of that
      // width at both ends.
      const wide = 0.055 * r * Math.sin((Math.PI * (n + 0.15)) / (steps + 0.3)) ** 0.6;
      const [c, s] = [Math.cos((TAU * k) / sides), Math.sin((TAU * k) / sides)];
      const put = (u: number): Spot => [lerp(a[0], b[0], t) - u * s, y, lerp(a[2], b[2], t) + u * c];
      return [put(aside - wide), put(aside + wide)] as const;
    });
    for (let n = 0; n < steps; n++) {
      const [[a, b], [c, d]] = [points[n]!, points[n + 1]!];
      const heat = 1 - n / steps;
      faces.face([a, c, d, b], [lerp(1.8, 2.7, heat), lerp(0.2, 0.38, heat), 0.05]);
    }
  }
  // Where it gives way to somebody behind it, it isn't hollow.
  const lid = Array.from({ length: sides }, (_, k): Spot => {
    // Taken backwards so that the lid faces up, and at 0.9 so that it stays within the bark.
    const [x, , z] = at(3, sides - k, 0.9);
    return [x, 0.85, z];
  });
  faces.face(lid, coal(1.6));
  return faces.done();
}

/** A heap of embers: nearly white in its middle, and darker coals among them. */
export function embers(seed: number, r: number, high: number): BufferGeometry {
  const rng = makeRng(seed);
  const faces = new FlatFaces();
  const [sides, rings] = [11, 4];
  const points = Array.from({ length: rings + 1 }, (_, i) =>
    Array.from({ length: sides }, (__, k) => {
      const [a, far] = [(TAU * (k + 0.5 * (i % 2))) / sides, i / rings];
      const out = r * far * (0.9 + 0.2 * rng());
      // The rim, where `far` is 1, comes down to exactly 0 whatever chance says, and the tip is
      // always `high`.
      const y = high * (1 - far ** 1.6) * (i ? 0.75 + 0.45 * rng() : 1);
      // Nearly half the points outside the middle lose 0.7: on the first ring 0.825 falls to
      // 0.125, a dark coal among bright ones.
      const heat = Math.max(0, (1 - far) * 1.1 - (i && rng() < 0.45 ? 0.7 : 0.1 * rng()));
      const at: Spot = [out * Math.cos(a), y, out * Math.sin(a)];
      const shade: Shade = [
        lerp(0.3, 3.5, Math.min(1, 1.8 * heat)),
        lerp(0.12, 1.7, heat),
        lerp(0.08, 0.42, heat ** 2),
      ];
      return { at, shade };
    }),
  );
  for (let i = 0; i < rings; i++)
    for (let k = 0; k < sides; k++) {
      // Odd rings are turned by half a step, so the diagonal changes sides from ring to ring. On
      // ring 0 all inner points coincide, and triangles with two of them would have no area: they
      // are left out.
      const [next, step] = [(k + 1) % sides, i % 2];
      const [a, b, c, d] = [points[i]![k]!, points[i]![next]!, points[i + 1]![k]!, points[i + 1]![next]!];
      for (const three of step
        ? [
            [a, b, d],
            [a, d, c],
          ]
        : [
            [a, b, c],
            [b, d, c],
          ])
        if (i || three.filter((one) => one === a || one === b).length < 2)
          faces.face(
            three.map(({ at }) => at),
            (_, n) => three[n]!.shade,
          );
    }
  return faces.done();
}
