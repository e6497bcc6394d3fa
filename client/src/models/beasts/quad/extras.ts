/*
 * Adds manes, ruffs, antlers, horns, tusks, bristles, an udder, spines and plates to a sculpted
 * animal, as its shape asks. Single hard pieces are pinned to one named bone, while long fur is
 * laid as flesh over several. Features that follow the back take their places from the outline's
 * cuts, and antlers and horns take theirs from its ear, so the outline has to be filled in before
 * this runs. Others stand at fixed coordinates. Positions are measured in one frame for the whole
 * animal, not from the bone that carries the piece.
 */
import { tubeGeometry } from "../../../render/geometry/shapes";
import { cut } from "../flesh";
import { HORN, points } from "./heads";
import type { QuadSculpt } from "./sculpt";

type Point = readonly [x: number, y: number, z: number];

/** What only some animals have. Each adds itself when the shape asks for it. */
export function addQuadExtras(s: QuadSculpt): void {
  // The tests are independent, so one animal can have several features. For mane, ruff and horns
  // the value also picks the variant.
  const { shape } = s;
  if (shape.mane) addMane(s, shape.mane === "fire");
  if (shape.ruff) addRuff(s, shape.ruff);
  if (shape.antlers) addAntlers(s);
  if (shape.horns) addHorns(s, shape.horns === "buffalo");
  if (shape.tusks) addTusks(s);
  if (shape.bristles) addBristles(s);
  if (shape.udder) addUdder(s);
  if (shape.spines) addSpines(s);
  if (shape.plates) addPlates(s);
}

/** The edge of the back, between two bones of the chain: where it lies, and which way it looks out. */
function crest({ outline }: QuadSculpt, from: number, to: number) {
  // Both bounds are included, so equal bounds select the cuts that lie exactly on one bone. The
  // cuts keep the outline's order.
  return outline.cuts
    .filter(([, , , , , k]) => k >= from && k <= to)
    .map(([zu, yu, zl, yl, half, k]) => {
      // Dividing by the distance between the upper and lower points makes out a unit vector,
      // stored as z, then y. An upper point at z 0.5, y 1.2 over a lower one at z 0.8, y 0.8 gives
      // (-0.6, 0.8). The two points must differ, or the result is not a number.
      const high = Math.hypot(zu - zl, yu - yl);
      return { z: zu, y: yu, half, k, out: [(zu - zl) / high, (yu - yl) / high] as const };
    });
}

function addMane(s: QuadSculpt, fire: boolean): void {
  const along = crest(s, 0.05, 1.95);
  if (fire) {
    // Flames stand up, and lean back as if it ran.
    along.forEach(({ z, y, out }, i) => {
      // Neighbouring flames alternate in height, side and colour. The angle from atan2 points the
      // cone straight out of the skin, and taking off 0.5 tips it toward the tail; on a level back
      // that is a lean of about 29 degrees. Raising the centre by only 0.13 leaves the root under
      // the skin.
      s.pin("neck", s.g.cone(0.085, 0.4 + 0.12 * (i % 2), 5), {
        q: 0,
        color: i % 2 ? 0xff8a20 : 0xff4a10,
        emis: 0.4,
        pos: [i % 2 ? 0.03 : -0.03, y + 0.13 * out[1], z + 0.13 * out[0] - 0.07],
        rot: [Math.atan2(out[0], out[1]) - 0.5, 0, 0],
        scale: [0.6, 1, 1.4],
      });
    });
    return;
  }
  // It falls to the right, and ends in locks.
  const hair = [...along].reverse().map(({ z, y, out, half, k }, i, all) => {
    // The first and last cuts are thin and do not rise, which closes the fur at both ends. Those
    // between stand 0.035 above the crest and hang by 0.24 and 0.17 in turn, so the lower edge is
    // uneven. The sideways shift grows with the neck's width.
    const end = i === 0 || i === all.length - 1;
    const up = end ? 0 : 0.035;
    const down = end ? 0.04 : i % 2 ? 0.24 : 0.17;
    return cut(
      [z + out[0] * up, y + out[1] * up],
      [z - out[0] * down, y - out[1] * down],
      end ? 0.02 : 0.045,
      k,
      -0.55 * half,
    );
  });
  s.flesh("fur", ["body", "neck", "head"], hair, 7, { color: s.palette[1] });
  // The forelock hangs from the cut at k exactly 2. An outline without one simply gets no
  // forelock.
  const [top] = crest(s, 2, 2);
  if (!top) return;
  const forelock = [
    cut([top.z - 0.1, top.y + 0.035], [top.z - 0.1, top.y - 0.02], 0.035, 0),
    cut([top.z + 0.02, top.y + 0.03], [top.z, top.y - 0.03], 0.045, 0),
    cut([top.z + 0.13, top.y - 0.09], [top.z + 0.1, top.y - 0.12], 0.012, 0),
  ];
  s.solid("head", forelock, 7, { color: s.palette[1] });
}

/** Long fur over neck and shoulders, from the head backward: each coat ends in locks over the next. */
const RUFFS = {
  /** A wolf's collar. */
  collar: [
    [
      cut([0.655, 0.92], [0.715, 0.67], 0.1, 1.9),
      cut([0.585, 0.925], [0.665, 0.595], 0.135, 1.3),
      { ...cut([0.47, 0.885], [0.57, 0.43], 0.158, 0.5), locks: 0.62 },
    ],
    [
      cut([0.56, 0.905], [0.64, 0.56], 0.115, 0.9),
      cut([0.46, 0.885], [0.55, 0.43], 0.155, 0.35),
      { ...cut([0.26, 0.82], [0.36, 0.335], 0.172, 0), locks: 0.62 },
    ],
  ],
  /** A bear's hump. */
  hump: [
    [
      cut([0.66, 1.13], [0.76, 0.45], 0.275, 0.7),
      cut([0.5, 1.28], [0.6, 0.34], 0.38, 0.1),
      cut([0.31, 1.29], [0.4, 0.3], 0.425, 0),
      { ...cut([0.02, 1.14], [0.12, 0.3], 0.43, 0), locks: 0.6 },
    ],
  ],
  /** The cape of a bull buffalo. */
  cape: [
    [
      cut([0.97, 1.27], [1.02, 0.55], 0.215, 1.7),
      cut([0.84, 1.37], [0.95, 0.5], 0.27, 1),
      { ...cut([0.6, 1.55], [0.72, 0.38], 0.4, 0.2), locks: 0.6 },
    ],
    [
      cut([0.7, 1.46], [0.82, 0.48], 0.31, 0.5),
      cut([0.46, 1.57], [0.54, 0.36], 0.43, 0),
      { ...cut([0.13, 1.38], [0.2, 0.32], 0.47, 0), locks: 0.6 },
    ],
  ],
} as const;

function addRuff({ flesh, palette }: QuadSculpt, kind: keyof typeof RUFFS): void {
  // Coats are laid in the order of the table, which holds finished coordinates. Nothing in the
  // shape moves or scales them, so a change to the body's measures needs new numbers in RUFFS.
  for (const coat of RUFFS[kind]) flesh("fur", ["body", "neck", "head"], coat, 14, { color: palette[0] });
}

function addAntlers({ pin, outline }: QuadSculpt): void {
  const [, y, z] = outline.ear ?? [0, 0, 0];
  for (const side of [-1, 1]) {
    // Here up counts in steps of 0.09 above the ear, so the tip at 5.2 stands about 0.48 higher.
    // The ear's own x is dropped, since side mirrors the sideways distance. Each tine starts on or
    // very near the beam's line; move the beam and the tines must follow.
    const at = (x: number, up: number, fore: number): Point => [side * x, y + 0.01 + 0.09 * up, z + 0.05 + fore];
    const beam = [at(0.035, 0, 0), at(0.13, 1.3, -0.12), at(0.27, 2.7, -0.13), at(0.33, 4.2, 0), at(0.27, 5.2, 0.12)];
    pin("head", tubeGeometry(points(beam), 0.02, 0.007, 6), HORN);
    for (const [from, to] of [
      [at(0.06, 0.4, -0.04), at(0.08, 1.1, 0.13)],
      [at(0.17, 1.7, -0.13), at(0.17, 2.6, 0.08)],
      [at(0.3, 3.4, -0.07), at(0.43, 4.3, -0.12)],
      [at(0.33, 4.2, 0), at(0.43, 5.3, 0.03)],
    ] as const)
      pin("head", tubeGeometry(points([from, to]), 0.014, 0.004, 4), HORN);
  }
}

function addHorns({ pin, outline }: QuadSculpt, buffalo: boolean): void {
  const [, y, z] = outline.ear ?? [0, 0, 0];
  for (const side of [-1, 1]) {
    const at = (out: number, up: number, fore: number): Point => [side * out, y + up, z + fore];
    // Unlike the antlers, these heights are not scaled. The buffalo's curve starts at -0.03, just
    // across the middle, so the two thick roots overlap into one mass on the brow.
    const curve = buffalo
      ? [at(-0.03, 0.1, 0.07), at(0.25, 0.09, 0.04), at(0.43, 0.06, 0.05), at(0.53, 0.17, 0.08), at(0.49, 0.36, 0.13)]
      : [at(0.02, 0.07, 0.03), at(0.19, 0.13, 0.05), at(0.25, 0.21, 0.1), at(0.235, 0.31, 0.14)];
    pin("head", tubeGeometry(points(curve), buffalo ? 0.075 : 0.034, 0.006, 7), {
      ...HORN,
      color: buffalo ? 0x5a4e40 : HORN.color,
    });
  }
}

function addTusks({ pin }: QuadSculpt): void {
  for (const side of [-1, 1]) {
    const curve: Point[] = [
      [side * 0.06, 0.43, 0.9],
      [side * 0.115, 0.46, 0.96],
      [side * 0.125, 0.54, 0.985],
      [side * 0.105, 0.62, 0.965],
    ];
    pin("head", tubeGeometry(points(curve), 0.021, 0.003, 6), { ...HORN, color: 0xece2c8 });
  }
}

/** A ridge of stiff hair from the brow to the loins: no other animal has this back. */
function addBristles(s: QuadSculpt): void {
  const ridge = crest(s, 0, 1.8).filter(({ z }) => z > -0.4);
  // Walks the ridge in half steps: an even i uses one cut twice, an odd i the middle between two
  // neighbours. Three cuts give the pairs 0-0, 0-1, 1-1, 1-2 and 2-2, so the index never passes
  // the end, and an empty ridge gives no turns.
  for (let i = 0; i < 2 * ridge.length - 1; i++) {
    const [a, b] = [ridge[i >> 1]!, ridge[(i + 1) >> 1]!];
    const high = 0.12 + 0.07 * Math.sin((Math.PI * i) / (2 * ridge.length)) + 0.02 * (i % 2);
    s.pin(a.k > 0.9 ? "neck" : "body", s.g.cone(0.05, high, 4), {
      color: s.palette[2],
      rough: 0.95,
      pos: [0, (a.y + b.y) / 2 + 0.3 * high * a.out[1], (a.z + b.z) / 2 + 0.3 * high * a.out[0] - 0.03],
      rot: [-0.95, 0, 0],
      scale: [0.4, 1, 1.3],
    });
  }
}

function addUdder({ pin, g }: QuadSculpt): void {
  pin("body", g.ball(0.13, 9, 6), { color: 0xd8a090, pos: [0, 0.47, -0.42], scale: [1, 0.85, 1.1] });
  // Half a turn points the teats down, and their upper ends reach into the ball so that no gap
  // shows.
  for (const x of [-0.05, 0.05])
    pin("body", g.cone(0.02, 0.07, 5), { color: 0xc88878, pos: [x, 0.345, -0.39], rot: [Math.PI, 0, 0] });
}

/** Blades of horn from the skull to the tip of the tail. */
function addSpines(s: QuadSculpt): void {
  const { pin, g, palette, shape, jointOf } = s;
  const look = { q: 2, color: palette[2], rough: 0.6 } as const;
  crest(s, 0, 1.9).forEach(({ z, y, k, out }) => {
    // The cap at 3 keeps the sine above zero toward the head. Height is about 0.36 at z 0, peaks
    // at 0.38 near z 0.36, and settles at 0.26 from z 1.25 forward.
    const high = 0.24 + 0.14 * Math.sin(Math.min(3, 1 + 1.6 * z));
    pin(k > 0.6 ? "neck" : "body", g.cone(0.1, high, 4), {
      ...look,
      pos: [0, y + out[1] * 0.34 * high, z + out[0] * 0.34 * high - 0.04],
      rot: [Math.atan2(out[0], out[1]) - 0.45, 0, 0],
      scale: [0.3, 1, 1],
    });
  });
  const tail = jointOf("tail");
  for (let i = 0; i < 6; i++) {
    const t = 0.08 + 0.14 * i;
    const high = 0.26 - 0.025 * i;
    // The height follows the tail's sag: the sine grows until t is about 0.68, then the cap at
    // 1.57 holds the full drop of 0.36 tail lengths. The term 0.3 * (1 - t) lifts each blade from
    // the middle of the tail to its skin, and shrinks as the tail thins.
    pin("tail", g.cone(0.085, high, 4), {
      ...look,
      pos: [0, tail.y - 0.36 * shape.tail * Math.sin(Math.min(1.57, 2.3 * t)) + 0.3 * (1 - t), tail.z - t * shape.tail],
      rot: [-0.9, 0, 0],
      scale: [0.3, 1, 1],
    });
  }
}

/** Two rows of keeled plates down to the tail. */
function addPlates({ pin, g, palette, jointOf, shape }: QuadSculpt): void {
  const look = { color: palette[2], q: 2 } as const;
  for (let i = 0; i < 7; i++) {
    for (const side of [-1, 1]) {
      // The rows arch along the back, highest at the fourth pair with 0.55 and about 0.52 at both
      // ends, and draw together toward the rear. The last angle changes sign with side, so both
      // rows lean outward.
      pin("body", g.cone(0.07, 0.1, 4), {
        ...look,
        pos: [side * (0.09 - 0.004 * i), 0.55 - 0.0035 * (i - 3) ** 2, 0.62 - 0.25 * i],
        rot: [-0.5, 0, -side * 0.2],
        scale: [0.6, 1, 1.5],
      });
    }
  }
  const tail = jointOf("tail");
  for (let i = 0; i < 7; i++) {
    const t = 0.06 + 0.13 * i;
    // On the tail the two rows become one along the middle. It sags like the row of spines but
    // less, 0.14 tail lengths at most, and the plates shrink from 0.13 to 0.07.
    pin("tail", g.cone(0.055, 0.13 - 0.01 * i, 4), {
      ...look,
      pos: [
        0,
        tail.y + 0.13 - 0.14 * shape.tail * Math.sin(Math.min(1.57, 2.3 * t)) - 0.11 * t,
        tail.z - t * shape.tail,
      ],
      rot: [-0.5, 0, 0],
      scale: [0.4, 1, 1.5],
    });
  }
}
