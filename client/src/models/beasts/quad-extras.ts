/*
 * Builds the parts that only some four-legged animals carry, such as manes, horns, wool and
 * spines. addQuadExtras reads the shape and calls one helper for each feature that is set, and one
 * feature doesn't rule out another. A helper works out places from the shape's radii and lengths,
 * makes simple solids or tapering tubes, and hands them to `put` under the name of a body part. y
 * points up and z toward the head; mirrored pairs come from loops over `side`, -1 and 1. No helper
 * needs the result of another.
 */
import { tubeGeometry } from "../../render/geometry/shapes";
import { slice } from "./beast";
import { HORN, type QuadSculpt } from "./quad-heads";

type Point = readonly [x: number, y: number, z: number];
const points = (list: readonly Point[]) => list.map(([x, y, z]) => ({ x, y, z }));
const FIRE = 0xff5a10;

/** What only some animals have. Each adds itself when the shape asks for it. */
export function addQuadExtras(s: QuadSculpt): void {
  const { shape } = s;
  if (shape.mane) addMane(s, shape.mane === "fire");
  if (shape.antlers) addAntlers(s);
  if (shape.horns) addHorns(s, shape.horns === "buffalo");
  if (shape.wool === "llama") addWool(s);
  if (shape.wool === "sheep") addFleece(s);
  // The hump is a size as well as a switch: 0 builds nothing, any other number goes on to set the
  // height.
  if (shape.hump) addHump(s, shape.hump);
  if (shape.tusks) addTusks(s);
  if (shape.bristles) addBristles(s);
  if (shape.udder) addUdder(s);
  if (shape.spines) addDragonParts(s);
  if (shape.plates) addPlates(s);
}

function addMane({ put, g, shape, palette }: QuadSculpt, fire: boolean): void {
  const [hy, hz] = shape.head;
  const look = fire
    ? ({ q: 0, rough: 0.92, color: FIRE, emis: 0.4 } as const)
    : ({ q: 0, rough: 0.92, color: palette[1] } as const);
  // Tilt of the neck from upright, in radians: a head straight above gives 0, one as far forward
  // as it is high gives about 0.79.
  const lean = Math.atan2(hz, hy);
  const locks = fire ? 6 : 5;
  // Both ends count, so 5 gives six locks and 6 gives seven flames, from the foot of the neck (t =
  // 0) to the head (t = 1).
  for (let i = 0; i <= locks; i++) {
    const t = i / locks;
    // Locks lie along the crest and fall to one side; flames stand up.
    const crest = shape.neckR * (1.5 - 0.7 * t);
    // Steps off the neck's axis at a right angle, toward its back. With lean 0 the whole step goes
    // backward in z; the further the neck reaches forward, the more of it goes up in y. Both lines
    // need the same lean and crest, or the mane no longer follows the neck.
    const y = hy * t + Math.sin(lean) * crest * 0.75;
    const z = hz * t - Math.cos(lean) * crest * 0.75;
    if (fire) {
      put("neck", g.cone(0.07, 0.34 - 0.1 * t, 5), { ...look, pos: [0, y + 0.06, z - 0.06], rot: [lean - 1.2, 0, 0] });
    } else {
      put("neck", g.ball(0.13, 7, 5), {
        ...look,
        pos: [0.035, y - 0.02, z],
        rot: [lean - 0.35, 0, -0.25],
        scale: [0.42, 1, 0.9],
      });
    }
  }
  put("head", fire ? g.cone(0.05, 0.2, 5) : g.ball(0.09, 7, 5), {
    ...look,
    pos: [0, 1.05 * shape.headR, 0.03],
    rot: [0.5, 0, 0],
    scale: [0.6, 1, 1],
  });
}

function addAntlers({ put, shape }: QuadSculpt): void {
  const r = shape.headR;
  for (const side of [-1, 1]) {
    const root: Point = [side * 0.05, 0.9 * r, -0.02];
    const fork: Point = [side * 0.2, 2.2 * r, -0.08];
    const tip: Point = [side * 0.3, 3.6 * r, 0.02];
    // Lies on the straight line from fork to tip, at 0.6 of the way: 2.2 + 0.6 * 1.4 = 3.04 head
    // radii up. A side tine starts here, so this point has to move whenever fork or tip does.
    const upper: Point = [side * 0.26, 3.04 * r, -0.02];
    put("head", tubeGeometry(points([root, fork, tip]), 0.022, 0.008, 5), HORN);
    put("head", tubeGeometry(points([fork, [side * 0.12, 3.2 * r, 0.12]]), 0.015, 0.006, 4), HORN);
    put("head", tubeGeometry(points([upper, [side * 0.42, 3.9 * r, -0.1]]), 0.013, 0.005, 4), HORN);
    put(
      "head",
      tubeGeometry(
        points([
          [side * 0.09, 1.3 * r, -0.03],
          [side * 0.1, 1.9 * r, 0.12],
        ]),
        0.014,
        0.005,
        4,
      ),
      HORN,
    );
  }
}

function addHorns({ put, shape }: QuadSculpt, buffalo: boolean): void {
  const r = shape.headR;
  for (const side of [-1, 1]) {
    // Width and height follow the head's radius, while the small offsets in z are plain metres.
    // Buffalo horns first sink from 0.75 to 0.45 radii on their way out and then sweep up to 1.9;
    // the others rise all the way.
    const curve: Point[] = buffalo
      ? [
          [side * 0.45 * r, 0.75 * r, 0],
          [side * 1.6 * r, 0.45 * r, -0.05],
          [side * 2.4 * r, 0.95 * r, -0.02],
          [side * 2.2 * r, 1.9 * r, 0.03],
        ]
      : [
          [side * 0.5 * r, 0.85 * r, -0.02],
          [side * 1.25 * r, 1.15 * r, 0],
          [side * 1.4 * r, 1.9 * r, 0.05],
        ];
    put("head", tubeGeometry(points(curve), buffalo ? 0.075 : 0.035, 0.008, 6), {
      ...HORN,
      color: buffalo ? 0x3a322a : HORN.color,
    });
  }
}

/** Puffs along neck and back. */
function addWool({ put, g, shape, palette }: QuadSculpt): void {
  const [hy, hz] = shape.head;
  const wool = { q: 0, rough: 0.92, color: palette[1] } as const;
  // The last ball sits at 3 / 4.4, about 0.68 of the way to the head, which gets a ball of its own
  // below.
  for (let i = 0; i < 4; i++) {
    put("neck", g.ball((1.4 - 0.1 * i) * shape.neckR, 8, 6), { ...wool, pos: [0, (hy * i) / 4.4, (hz * i) / 4.4] });
  }
  for (let i = 0; i < 6; i++) {
    put("body", g.ball(0.7 * shape.bodyR, 8, 6), {
      ...wool,
      pos: [(i % 2 ? 0.4 : -0.4) * shape.bodyR, 0.35 * shape.bodyR, -0.3 + 0.12 * i],
    });
  }
  put("head", g.ball(0.85 * shape.headR, 8, 5), { ...wool, pos: [0, 0.75 * shape.headR, -0.03] });
}

/** One ball of wool from tail to neck. */
function addFleece({ put, g, shape, palette }: QuadSculpt): void {
  const wool = { q: 0, rough: 0.92, color: palette[1] } as const;
  const r = shape.bodyR;
  // These places are fixed metres, while the radius of the balls follows bodyR. A thicker body
  // therefore gets bigger balls at the same spacing, and a much thinner one could show gaps
  // between them.
  const puffs: readonly Point[] = [
    [0, 0.1, -0.26],
    [-0.11, 0.06, -0.13],
    [0.11, 0.06, -0.13],
    [-0.12, 0.02, 0.08],
    [0.12, 0.02, 0.08],
    [0, 0.14, -0.02],
    [0, 0.12, 0.2],
    [-0.1, -0.05, 0.24],
    [0.1, -0.05, 0.24],
    [0, -0.08, -0.08],
  ];
  for (const pos of puffs) put("body", g.ball(0.84 * r, 9, 7), { ...wool, pos });
  put("neck", g.ball(1.35 * shape.neckR, 8, 6), { ...wool, pos: [0, 0.03, 0] });
  put("head", g.ball(0.95 * shape.headR, 8, 5), { ...wool, pos: [0, 0.75 * shape.headR, -0.03] });
}

function addHump({ put, g, shape, palette }: QuadSculpt, size: number): void {
  const r = shape.chestR;
  // Stretches the slices with the trunk: at a length of 1.75 the factors below are metres.
  const d = shape.len / 1.75;
  // Only the two middle slices rise with `size`; their radii stay. With size 0.5 the second is
  // centred at 0.6 r and tops out at 1.45 r, while both end slices reach just 0.6 r, so the hump
  // runs down into the back before and behind.
  const hump = [
    slice(-0.6 * d, 0.3 * r, 0.3 * r, 0.3 * r),
    slice(-0.15 * d, 0.74 * r, 0.85 * r, (0.3 + size * 0.6) * r),
    slice(0.16 * d, 0.66 * r, 0.78 * r, (0.28 + size * 0.55) * r),
    slice(0.38 * d, 0.3 * r, 0.3 * r, 0.3 * r),
  ];
  put("chest", g.loft(hump, { seg: 12, front: [0, 1, 0], round: true }), {
    color: palette[0],
  });
}

function addTusks({ put, shape }: QuadSculpt): void {
  const b = shape.headR;
  const m = shape.headLen;
  for (const side of [-1, 1]) {
    // Height and depth follow the head's length and only the width its radius, so the tusks go
    // along with a longer muzzle. They climb from -0.5 to -0.22 of that length while they turn
    // outward.
    const curve: Point[] = [
      [side * 0.4 * b, -0.5 * m, 0.72 * m],
      [side * 0.72 * b, -0.42 * m, 0.82 * m],
      [side * 0.74 * b, -0.22 * m, 0.86 * m],
    ];
    put("head", tubeGeometry(points(curve), 0.018, 0.004, 5), { ...HORN, color: 0xe8dcc0 });
  }
}

/** A ridge of stiff hair from the brow to the loins: no other animal has this back. */
function addBristles({ put, g, shape, palette }: QuadSculpt): void {
  const look = { q: 0, rough: 0.92, color: palette[2] } as const;
  const r = shape.chestR;
  // The sine moves each tuft up or down by at most 2 cm, which breaks the straight line yet gives
  // the same ridge on every build.
  for (let i = 0; i < 5; i++) {
    put("chest", g.cone(0.06, 0.2, 4), {
      ...look,
      pos: [0, 0.98 * r + 0.02 * Math.sin(i), 0.26 - 0.13 * i],
      rot: [-0.9, 0, 0],
      scale: [0.5, 1, 1.3],
    });
  }
  for (let i = 0; i < 3; i++) {
    put("body", g.cone(0.05, 0.15, 4), {
      ...look,
      pos: [0, 0.98 * shape.bodyR, 0.12 - 0.14 * i],
      rot: [-1, 0, 0],
      scale: [0.5, 1, 1.3],
    });
  }
}

function addUdder({ put, g, shape }: QuadSculpt): void {
  put("body", g.ball(0.13, 8, 6), {
    q: 0,
    color: 0xd8a090,
    pos: [0, -0.92 * shape.bodyR, -0.16 * shape.len],
    scale: [1, 0.8, 1.1],
  });
}

function addDragonParts({ put, g, shape, palette }: QuadSculpt): void {
  const { head, bodyR, tail } = shape;
  const spine = { q: 3, color: palette[2], metal: 0.2, rough: 0.5 } as const;
  for (const side of [-1, 1]) {
    const horn: Point[] = [
      [side * 0.1, 0.15, -0.05],
      [side * 0.22, 0.35, -0.25],
      [side * 0.25, 0.42, -0.55],
    ];
    put("head", tubeGeometry(points(horn), 0.06, 0.01, 6), { ...HORN, color: 0xe8dcc0 });
  }
  for (let i = 0; i < 7; i++) {
    // The middle spine is the tallest: 0.34 at i = 3, falling by 0.04 a step to 0.22 at both ends.
    put("body", g.cone(0.09, 0.34 - 0.04 * Math.abs(i - 3), 4), {
      ...spine,
      pos: [0, 0.98 * bodyR, 0.5 - 0.28 * i],
      rot: [-0.3, 0, 0],
    });
  }
  const lean = Math.atan2(head[1], head[0]);
  for (let i = 0; i < 5; i++) {
    // Middles of five equal parts: 0.1, 0.3 and so on to 0.9, so no spine stands right at either
    // end of the neck.
    const t = (i + 0.5) / 5;
    // Distance from the neck's axis, shrinking toward the head: 1.43 neck radii at the first
    // spine, 0.87 at the last.
    const out = shape.neckR * (1.5 - 0.7 * t);
    put("neck", g.cone(0.07, 0.24, 4), {
      ...spine,
      pos: [0, head[0] * t + Math.sin(lean) * out, head[1] * t - Math.cos(lean) * out],
      rot: [lean - 1.9, 0, 0],
    });
  }
  // A little more than a quarter turn lays this cone backward, and the small z scale flattens it
  // into a fin.
  put("tail", g.cone(0.2, 0.5, 4), {
    ...spine,
    pos: [0, -0.62 * tail * 0.55, -0.98 * tail],
    rot: [-1.75, 0, 0],
    scale: [1, 1, 0.25],
  });
}

/** Two rows of keeled plates down to the tail. */
function addPlates({ put, g, shape, palette }: QuadSculpt): void {
  const look = { color: palette[2] };
  // Only the height follows the shape here; the spacing along and across the back is in fixed
  // metres.
  for (let i = 0; i < 6; i++) {
    for (const side of [-1, 1]) {
      put("body", g.cone(0.055, 0.1, 4), {
        ...look,
        pos: [side * 0.09, 0.92 * shape.bodyR, 0.6 - 0.2 * i],
        rot: [-0.5, 0, 0],
        scale: [0.7, 1, 1.5],
      });
    }
  }
  // A single row goes on along the tail, sinking 0.045 and shrinking 0.008 with each plate.
  for (let i = 0; i < 5; i++) {
    put("tail", g.cone(0.05, 0.11 - 0.008 * i, 4), {
      ...look,
      pos: [0, 0.12 - 0.045 * i, -0.15 - 0.24 * i],
      rot: [-0.5, 0, 0],
      scale: [0.5, 1, 1.5],
    });
  }
}
