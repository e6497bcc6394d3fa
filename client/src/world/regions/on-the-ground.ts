/** What lies on the ground of a scene and fades into it: firelight, footprints, ruts. */
import { BufferGeometry, Float32BufferAttribute } from "three";
import { TAU } from "../../base/numbers";
import { makeRng } from "../../base/random";
import { painted } from "../../render/geometry/surface";

type Point = readonly [x: number, y: number, z: number];
export type Paint = readonly [r: number, g: number, b: number, a: number];

/** A surface that lies on the ground: rows of corners, each with its own colour and strength. */
export function lying(rows: readonly (readonly (readonly [Point, Paint])[])[]): BufferGeometry {
  const [position, normal, uv, color, index]: [number[], number[], number[], number[], number[]] = [[], [], [], [], []];
  rows.forEach((row, i) => {
    row.forEach(([point, paint], k) => {
      position.push(...point);
      normal.push(0, 1, 0);
      // Read from so far away, the stone's picture is its mean colour.
      uv.push(900 * point[0], 900 * point[2]);
      color.push(...paint);
      if (!i || !k) return;
      const [b, a] = [position.length / 3 - 1, position.length / 3 - 1 - row.length];
      index.push(a - 1, b - 1, a, a, b - 1, b);
    });
  });
  return painted(position, normal, uv, color, index);
}

/** Firelight on the ground, brightest in its middle. It lies over the shade at a thing's foot, which would cut it. */
export function firelight(r: number, x = 0, z = 0): BufferGeometry {
  const sides = 18;
  return lying(
    [
      [0, 0.46],
      [0.18, 0.35],
      [0.36, 0.22],
      [0.56, 0.1],
      [0.78, 0.03],
      [1, 0],
    ].map(([out, a]) =>
      Array.from({ length: sides + 1 }, (_, k): readonly [Point, Paint] => {
        const turn = (-TAU * k) / sides;
        return [
          [x + r * out! * Math.cos(turn), 0.15, z + r * out! * Math.sin(turn)],
          [1, 1, 1, a!],
        ];
      }),
    ),
  );
}

/** A boot's print, heel behind: along it, and half its width to either side. */
const BOOT = [
  [-0.17, 0.01, 0.01],
  [-0.14, 0.05, 0.05],
  [-0.06, 0.05, 0.045],
  [-0.02, 0.035, 0.04],
  [0.06, 0.055, 0.07],
  [0.14, 0.06, 0.065],
  [0.19, 0.03, 0.035],
  [0.205, 0.01, 0.01],
] as const;
/** Across it, from a lit lip by a shaded wall to the trodden floor. */
const TROD: readonly (readonly [out: number, paint: Paint])[] = [
  [-1.45, [0.6, 0.86, 1.35, 0]],
  [-1, [0.34, 0.56, 1.02, 0.75]],
  [-0.45, [0.5, 0.76, 1.28, 0.6]],
  [0.85, [0.62, 0.9, 1.42, 0.5]],
  [1.1, [0.9, 1.2, 1.7, 0]],
];

/** Footprints, from one end of a line to the other: left and right, each set down a little differently. */
export function footprints(points: readonly Point[], apart = 0.5): BufferGeometry {
  const marks: BufferGeometry[] = [];
  const rng = makeRng(points.length + Math.round(9 * Math.abs(points[0]![2])));
  let side = 1;
  points.slice(1).forEach((to, i) => {
    const from = points[i]!;
    const way = Math.atan2(to[2] - from[2], to[0] - from[0]);
    const far = Math.hypot(to[0] - from[0], to[2] - from[2]);
    for (let at = 0; at < far; at += apart * (0.9 + 0.2 * rng()), side = -side) {
      const out = side * (0.13 + 0.04 * rng());
      const [x, z] = [
        from[0] + at * Math.cos(way) - out * Math.sin(way),
        from[2] + at * Math.sin(way) + out * Math.cos(way),
      ];
      // Toes point outward.
      const turn = way + side * (0.1 + 0.16 * rng());
      const [c, s] = [Math.cos(turn), Math.sin(turn)];
      marks.push(
        lying(
          BOOT.map(([u, inner, outer], k) =>
            TROD.map(([aside, [r, g, b, a]]): readonly [Point, Paint] => {
              const v = aside * (aside * side < 0 ? inner : outer);
              const ends = k === 0 || k === BOOT.length - 1 ? 0 : a;
              return [
                [x + 1.1 * (u * c + v * s), 0.13, z + 1.1 * (u * s - v * c)],
                [r, g, b, ends],
              ];
            }),
          ),
        ),
      );
    }
  });
  return joined(marks);
}

/** Several that lie on the ground, with their strengths. */
export function joined(shapes: readonly BufferGeometry[]): BufferGeometry {
  const out = new BufferGeometry();
  for (const [name, size] of [
    ["position", 3],
    ["normal", 3],
    ["uv", 2],
    ["color", 4],
  ] as const)
    out.setAttribute(
      name,
      new Float32BufferAttribute(
        shapes.flatMap((shape) => [...shape.getAttribute(name).array]),
        size,
      ),
    );
  let first = 0;
  const index = shapes.flatMap((shape) => {
    const own = [...shape.index!.array].map((i) => first + i);
    first += shape.getAttribute("position").count;
    return own;
  });
  return out.setIndex(index);
}

/** A bent band on the ground: its middle line, and across it pairs of how far aside and which colour. */
function band(line: readonly Point[], across: readonly (readonly [aside: number, paint: Paint])[]) {
  return lying(
    line.map(([x, wide, z], i) => {
      const [a, b] = [line[Math.max(0, i - 1)]!, line[Math.min(line.length - 1, i + 1)]!];
      const far = Math.hypot(b[0] - a[0], b[2] - a[2]);
      const [c, s] = [(b[0] - a[0]) / far, (b[2] - a[2]) / far];
      return across.map(([aside, paint]): readonly [Point, Paint] => {
        const out = wide * aside;
        return [[x + out * s, 0.13, z - out * c], paint];
      });
    }),
  );
}

/** What a sledge's runner leaves. */
export const rut = (line: readonly Point[]): BufferGeometry =>
  band(
    line.map(([x, , z]) => [x, 0.1, z]),
    [
      [-1.6, [0.6, 0.9, 1.45, 0]],
      [-0.8, [0.5, 0.78, 1.3, 0.6]],
      [0.6, [0.58, 0.86, 1.4, 0.55]],
      [1.5, [0.6, 0.9, 1.45, 0]],
    ],
  );
