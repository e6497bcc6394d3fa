/*
 * Fills a table that gives each kind name a function which adds that kind's pieces to the `Forge`
 * it is handed. The functions hand back no geometry: the pieces gather in the forge until its
 * `done` merges them. Every shape is in the forge's own space, with the grip near the origin, the
 * length along +y and the edge toward +x. Pieces are not joined to one another, only pushed into
 * one another, so most heights here depend on a neighbour's. Builders such as `waraxe` and `staff`
 * take a size or a colour and return such a function, and `crook` starts from `pole`.
 */
import { CatmullRomCurve3, Shape, Vector2, Vector3 } from "three";
import { type Table, table } from "../../base/table";
import { bow, crossbow } from "./bows";
import { type AxeSlice, type Forge, GOLD, GRIP, IRON, type Look, STEEL, WOOD } from "./forge";

const HALF = Math.PI / 2;
const row = <T>(count: number, make: (i: number) => T): T[] => Array.from({ length: count }, (_, i) => make(i));
const at = (x: number, y: number, z = 0): Vector3 => new Vector3(x, y, z);

/**
 * As the result is void, a chain such as `f.hilt(...).blade(...)` may stand as the whole body; the
 * forge it returns is ignored.
 */
type Kind = (f: Forge) => void;

/** A woodman's bearded axe. */
const BEARDED: readonly AxeSlice[] = [
  [-0.055, 0.045, -0.045, 0.024],
  [0, 0.05, -0.05, 0.03],
  [0.05, 0.045, -0.045, 0.018],
  [0.13, 0.065, -0.085, 0.011],
  [0.175, 0.075, -0.115, 0.007],
  [0.205, 0.066, -0.112, 0.001],
];
/** The broad crescent of a war axe. */
const CRESCENT: readonly AxeSlice[] = [
  [-0.05, 0.06, -0.06, 0.03],
  [0, 0.068, -0.068, 0.036],
  [0.06, 0.07, -0.07, 0.022],
  [0.15, 0.135, -0.145, 0.014],
  [0.235, 0.25, -0.27, 0.008],
  [0.285, 0.2, -0.22, 0.0015],
];

/** A haft that swells where the hands hold it. */
function haft(f: Forge, look: Look, from: number, to: number, thick: number): void {
  // The slices sit at shares of the length, so the swelling moves with it: the axe's haft runs
  // from -0.105 to 0.765, and its slice at 0.35 lies at y 0.2.
  const long = to - from;
  f.carved(look, [
    [from, 1.15 * thick, 1.3 * thick],
    [from + 0.05 * long, 0.95 * thick, 1.1 * thick],
    [from + 0.35 * long, thick, 1.15 * thick],
    [from + 0.7 * long, 0.85 * thick, thick],
    [to, 0.9 * thick, thick],
  ]);
}

/** Two hands' sword: long guard, wrapped grip, and a wedge of a blade with lugs above the guard. */
const greatsword: Kind = (f) => {
  // Nine rings from y -0.12 to 0.15, thick at even and thin at odd places, make the ridges of the
  // wrapping.
  f.carved(
    { ...GRIP, rough: 0.7 },
    row(9, (i) => [-0.12 + 0.03375 * i, i % 2 ? 0.021 : 0.0235, i % 2 ? 0.019 : 0.021]),
  );
  const guard = [at(-0.18, 0.2), at(-0.1, 0.172), at(0, 0.168), at(0.1, 0.172), at(0.18, 0.2)];
  f.tube(GOLD, guard, 0.019, 0.019, 8);
  for (const side of [-1, 1]) f.ball(GOLD, 0.027, [side * 0.182, 0.203, 0], {}, 8, 6);
  // The blade starts at 0.18, inside the guard, whose middle reaches up to 0.187. Raise one
  // without the other and a gap opens.
  f.blade(1, 0.075, 0.18);
  // A cone points along +y; the turn of 1.25 about z, with its sign taken from `side`, lays each
  // lug outward and slightly up.
  for (const side of [-1, 1])
    f.spike(STEEL, 0.018, 0.085, 4, [side * 0.055, 0.31, 0], { rot: [0, 0, -side * 1.25], scale: [1, 1, 0.4] });
  f.ball(GOLD, 0.038, [0, -0.145, 0], { scale: [1, 1.1, 0.8] }, 9, 6);
};

/** War axes: `u` is the size, and a second head makes the boss's axe. */
const waraxe =
  (u: number, boss: boolean): Kind =>
  (f) => {
    const head: Look = boss
      ? { q: 3, color: 0x3a3a42, metal: 0.9, rough: 0.35 }
      : { q: 3, color: 0xa06a3c, metal: 1, rough: 0.35 };
    haft(f, boss ? { ...WOOD, color: 0x2a1a12 } : WOOD, -0.145 * u, 0.905 * u, 0.027 * u);
    f.bit(head, 0.82 * u, CRESCENT, 1, u);
    // The eye of the head covers 0.752 to 0.888 times `u`, so these bands close on it from just
    // below and just above.
    for (const y of [0.74, 0.9]) f.rod(IRON, 0.036 * u, 0.036 * u, 0.022 * u, 8, [0, y * u, 0]);
    // Leather where the hands go.
    f.rod(GRIP, 0.031 * u, 0.032 * u, 0.2 * u, 8, [0, 0.02 * u, 0], { scale: [1, 1, 1.12] });
    if (!boss) {
      // Plain numbers will do here, since the only axe that is not the boss's has a `u` of 1.
      f.spike(IRON, 0.026, 0.12, 4, [-0.1, 0.82, 0], { rot: [0, 0, HALF] });
      return;
    }
    f.bit(head, 0.82 * u, CRESCENT, -1, 0.85 * u);
    // The strip is 0.0225 deep to either side, while the head thins from 0.032 to 0.020 on its way
    // out. The glow therefore breaks through only toward the edge.
    f.block({ q: 3, color: 0xff4010, emis: 0.55 }, 0.24, 0.016, 0.045, [0.16, 0.82 * u, 0]);
    // Its height does not follow `u`: the spike begins at 1.3, just within a haft that ends at
    // 0.905 * 1.45 = 1.312. Another size needs another height.
    f.spike(IRON, 0.035, 0.2, 5, [0, 1.4, 0]);
  };

/**
 * The shaft runs from -0.5 to 1.4. `crook` sets its hook at 1.36, inside the upper ring, so a new
 * length here must be carried over there.
 */
const pole: Kind = (f) => {
  f.rod({ ...WOOD, color: 0x5a3a20 }, 0.026, 0.028, 1.9, 7, [0, 0.45, 0]);
  for (const y of [-0.45, 1.35]) f.rod(IRON, 0.032, 0.032, 0.08, 7, [0, y, 0]);
  f.rod(GRIP, 0.031, 0.031, 0.3, 7, [0, 0.42, 0]);
};

/** A gnarled staff that holds a glowing crystal. */
const staff =
  (color: number): Kind =>
  (f) => {
    const wood = row(9, (i) => at(0.015 * Math.sin(1.3 * i), -0.4 + 0.22 * i, 0.015 * Math.cos(1.1 * i)));
    f.tube(WOOD, wood, 0.03, 0.022, 6);
    // Four prongs, a quarter turn apart, leave the wood at 1.35, pass outside the crystal and
    // close in at 1.65, above its top at 1.622.
    for (let i = 0; i < 4; i++) {
      const c = Math.cos(i * HALF);
      const s = Math.sin(i * HALF);
      const prong = [
        at(0, 1.35),
        at(0.09 * c, 1.46, 0.09 * s),
        at(0.085 * c, 1.57, 0.085 * s),
        at(0.03 * c, 1.65, 0.03 * s),
      ];
      f.tube(WOOD, prong, 0.018, 0.005, 5);
    }
    f.gem({ q: 0, color, emis: 0.35, rough: 0.1 }, 0.07, { pos: [0, 1.51, 0], scale: [1, 1.6, 1] });
    f.hoop(GOLD, 0.032, 0.012, 5, 10, { pos: [0, 1.34, 0], rot: [HALF, 0, 0] });
    f.rod(GRIP, 0.033, 0.034, 0.22, 7, [0, 0.06, 0.01]);
  };

/** Every kind of weapon, tool and shield that is made in code. */
export const WEAPON_KINDS: Table<Kind> = table<Kind>(
  Object.entries({
    // `hilt` puts the middle of the guard at 0.1 times its size, here 0.075, and the blade starts
    // 0.01 above that. Whoever changes the size must move `y0` too.
    dagger: (f) => f.hilt(0.14, 0.12, 0.75).blade(0.26, 0.042, 0.085, 0.009),
    sword: (f) => f.hilt(0.26, 0.17).blade(0.76, 0.062, 0.115),
    longsword: greatsword,
    greatsword,
    katana(f) {
      f.carved(
        { ...GRIP, color: 0x1c1a20, rough: 0.75 },
        row(9, (i) => [-0.13 + 0.0372 * i, i % 2 ? 0.018 : 0.021, i % 2 ? 0.02 : 0.023]),
      );
      f.rod(GOLD, 0.055, 0.055, 0.014, 12, [0, 0.18, 0]);
      f.rod(GOLD, 0.024, 0.024, 0.02, 8, [0, -0.14, 0]);
      f.curved(
        {
          length: 0.92,
          y0: 0.185,
          // Negative values lean away from the edge: the tip ends 0.043 behind the guard, which
          // leaves the edge on the outside of the curve.
          bend: (t) => -0.055 * t * t + 0.012 * t,
          // Both cases give about 0.018 at 0.92, so the outline has no step. With 12 steps only
          // the last ring, at t = 1, takes the second; it yields 0, which `curved` raises to
          // 0.001.
          half: (t) => (t < 0.92 ? 0.0235 - 0.006 * t : 0.018 * ((1 - t) / 0.08) ** 0.7),
          single: true,
        },
        12,
      );
    },
    scimitar(f) {
      f.hilt(0.2, 0.15, 0.9);
      f.curved(
        {
          length: 0.66,
          y0: 0.1,
          bend: (t) => 0.02 * t - 0.15 * t ** 2.2,
          // The blade widens to 0.039 at 0.72 and then rounds off to the tip, where `curved` keeps
          // a least half-width of 0.001.
          half: (t) => (t < 0.72 ? 0.027 + 0.017 * t : 0.0392 * Math.sqrt(Math.max(0, (1 - t) / 0.28))),
          single: true,
        },
        12,
      );
    },
    kryss(f) {
      f.hilt(0.18, 0.13, 0.8);
      f.curved(
        {
          length: 0.6,
          y0: 0.09,
          thick: 0.01,
          // 17 radians make about 2.7 waves, which fade to half their height at the tip. Sixteen
          // steps give each wave some six rings; far fewer would flatten them.
          bend: (t) => 0.02 * Math.sin(17 * t) * (1 - 0.5 * t),
          half: (t) => 0.027 * (1 - t ** 1.6) + 0.001,
        },
        16,
      );
    },
    axe(f) {
      haft(f, WOOD, -0.105, 0.765, 0.0235);
      f.bit(IRON, 0.7, BEARDED);
      f.rod(WOOD, 0.014, 0.02, 0.03, 6, [0, 0.77, 0]);
    },
    waraxe: waraxe(1, false),
    grulaxe: waraxe(1.45, true),
    doubleaxe(f) {
      haft(f, WOOD, -0.155, 1, 0.027);
      const head: Look = { ...STEEL, color: 0x9aa2ac, rough: 0.32 };
      f.bit(head, 0.9, CRESCENT).bit(head, 0.9, CRESCENT, -1);
      // The spike starts at 0.985, a little inside the haft's end at 1.
      f.spike(STEEL, 0.03, 0.13, 5, [0, 1.05, 0]);
      f.rod(GRIP, 0.031, 0.032, 0.24, 8, [0, 0.02, 0], { scale: [1, 1, 1.12] });
    },
    club(f) {
      // The root end of a young oak.
      f.carved(
        WOOD,
        [
          [-0.075, 0.03, 0.032],
          [-0.03, 0.026, 0.027],
          [0.2, 0.036, 0.034, 0.008],
          [0.36, 0.052, 0.046, -0.006],
          [0.46, 0.062, 0.07, 0.008],
          [0.56, 0.066, 0.062, -0.008],
          [0.67, 0.082, 0.078, 0.006],
          [0.75, 0.068, 0.07],
          [0.785, 0.035, 0.036],
        ],
        9,
      );
      // Each stud stands 2.1 radians, about a third of a turn, beyond the last and 0.04 higher, so
      // they wind up the thick end.
      for (let i = 0; i < 7; i++) {
        const [c, s] = [Math.cos(2.1 * i), Math.sin(2.1 * i)];
        const y = 0.47 + 0.04 * i;
        // These angles turn the cone outward: at i = 0 it points straight along +x. The direction
        // is exact only at quarter turns; between them the stud tilts a little upward.
        f.spike(IRON, 0.02, 0.08, 4, [0.085 * c, y, 0.085 * s], { rot: [HALF * s, 0, -HALF * c] });
      }
      f.rod(GRIP, 0.038, 0.034, 0.16, 8, [0, 0.02, 0]);
    },
    mace(f) {
      f.rod({ ...WOOD, color: 0x3a2416 }, 0.021, 0.024, 0.6, 7, [0, 0.22, 0]);
      f.rod(GRIP, 0.028, 0.028, 0.18, 8, [0, 0, 0]);
      f.ball(IRON, 0.03, [0, -0.1, 0], {}, 8, 6);
      f.carved(IRON, [
        [0.44, 0.026, 0.026],
        [0.47, 0.05, 0.05],
        [0.55, 0.058, 0.058],
        [0.63, 0.045, 0.045],
        [0.67, 0.012, 0.012],
      ]);
      // The list holds x and y in turn: even places start a point and odd ones are skipped, so ten
      // numbers make five corners.
      const flange = new Shape(
        [0.02, -0.075, 0.06, -0.06, 0.105, 0, 0.06, 0.065, 0.02, 0.075].flatMap((x, i, all) =>
          i % 2 ? [] : [new Vector2(x, all[i + 1])],
        ),
      );
      // 0.785 is close to an eighth of a turn. `plate` centres the depth, so every flange stays in
      // line with the axis as it turns.
      for (let i = 0; i < 8; i++) f.plate(STEEL, flange, 0.012, null, { pos: [0, 0.55, 0], rot: [0, 0.785 * i, 0] });
    },
    hammer(f) {
      haft(f, WOOD, -0.075, 0.46, 0.021);
      // A square face, and the peen that spreads iron.
      f.head(IRON, 0.42, [
        [0.11, 0.047, 0.047],
        [0.1, 0.05, 0.05],
        [0.06, 0.04, 0.04],
        [0, 0.038, 0.036],
        [-0.05, 0.034, 0.03],
        [-0.095, 0.04, 0.006],
      ]);
    },
    warhammer(f) {
      haft(f, WOOD, -0.2, 1.1, 0.026);
      f.head(IRON, 1.1, [
        [0.22, 0.075, 0.075],
        [0.2, 0.084, 0.084],
        [0.12, 0.06, 0.06],
        [0, 0.062, 0.058],
        [-0.08, 0.045, 0.042],
        [-0.19, 0.022, 0.02],
        [-0.3, 0.003, 0.003],
      ]);
      // The haft ends in the middle of the head, at 1.1. The spike rises from 1.155, just under
      // the head's upper side at 1.162.
      f.spike(STEEL, 0.035, 0.17, 4, [0, 1.24, 0]);
      for (const y of [0.9, 1.01]) f.rod(IRON, 0.033, 0.033, 0.02, 8, [0, y, 0]);
      f.rod(GRIP, 0.031, 0.032, 0.26, 8, [0, 0.02, 0]);
    },
    maul(f) {
      haft(f, WOOD, -0.1, 0.72, 0.025);
      // Cylinders stand along y; a quarter turn about z lays the head and its bands across the
      // haft.
      const across = { rot: [0, 0, HALF] } as const;
      f.rod({ ...WOOD, color: 0x5a3a22 }, 0.105, 0.105, 0.3, 12, [0, 0.75, 0], across);
      for (const x of [-0.11, 0.11]) f.rod(IRON, 0.112, 0.112, 0.045, 12, [x, 0.75, 0], across);
    },
    spear(f) {
      f.rod(WOOD, 0.02, 0.024, 1.8, 7, [0, 0.55, 0]);
      // The sine starts at 0.12 of its half turn, so the blade has width at the socket, and ends
      // at 1. Going past 1 would make it negative, and a negative number to the power 0.8 is NaN.
      f.curved(
        { length: 0.32, y0: 1.44, thick: 0.014, half: (t) => 0.05 * Math.sin(Math.PI * (0.12 + 0.88 * t)) ** 0.8 },
        8,
      );
      f.rod(IRON, 0.024, 0.03, 0.12, 8, [0, 1.42, 0]);
      f.rod({ q: 1, color: 0x7a2018 }, 0.034, 0.05, 0.07, 8, [0, 1.33, 0]);
      f.rod(GRIP, 0.027, 0.027, 0.3, 7, [0, 0.12, 0]);
      f.spike(IRON, 0.024, 0.1, 6, [0, -0.39, 0], { rot: [Math.PI, 0, 0] });
    },
    halberd(f) {
      f.rod(WOOD, 0.023, 0.027, 2.1, 7, [0, 0.7, 0]);
      f.bit({ ...IRON, color: 0x8a9098 }, 1.6, CRESCENT);
      f.curved({ length: 0.36, y0: 1.72, thick: 0.016, half: (t) => 0.026 * (1 - t) + 0.001 }, 4);
      f.tube(IRON, [at(-0.02, 1.63), at(-0.12, 1.62), at(-0.19, 1.54)], 0.026, 0.003, 5);
      f.rod(IRON, 0.03, 0.032, 0.32, 8, [0, 1.58, 0]);
      f.rod(GRIP, 0.03, 0.03, 0.3, 7, [0, 0.12, 0]);
    },
    warfork(f) {
      f.rod(WOOD, 0.021, 0.025, 1, 7, [0, 0.35, 0]);
      f.rod(IRON, 0.026, 0.03, 0.1, 8, [0, 0.84, 0]);
      // The side tines end at 1.18 and the middle one at 1.22, so the middle point leads.
      for (const side of [-1, 1]) {
        const tine = [at(0, 0.86), at(0.06 * side, 0.88), at(0.095 * side, 0.95), at(0.088 * side, 1.18)];
        f.tube(STEEL, tine, 0.016, 0.003, 6);
      }
      f.spike(STEEL, 0.017, 0.34, 6, [0, 1.05, 0]);
    },
    qstaff: pole,
    crook(f) {
      pole(f);
      const hook = [at(0, 1.36), at(-0.01, 1.47), at(0.05, 1.57), at(0.14, 1.56), at(0.16, 1.47), at(0.11, 1.42)];
      f.tube({ ...WOOD, color: 0x5a3a20 }, new CatmullRomCurve3(hook).getPoints(10), 0.026, 0.014, 7);
    },
    staff: staff(0x4ab8ff),
    arcstaff: staff(0xb46aff),
    witchstaff: staff(0x5aff4a),
    bow: bow(false),
    cbow: bow(true),
    crossbow: crossbow(1),
    hcrossbow: crossbow(1.25),
    pickaxe(f) {
      haft(f, WOOD, -0.105, 0.78, 0.0235);
      for (const side of [-1, 1]) {
        const arm = [at(0, 0.735), at(0.12 * side, 0.735), at(0.24 * side, 0.705), at(0.345 * side, 0.645)];
        f.tube(IRON, new CatmullRomCurve3(arm).getPoints(6), 0.033, 0.004, 6);
      }
      // The collar is wider than the arms at their roots and hides where the two meet in the haft.
      f.rod(IRON, 0.036, 0.036, 0.085, 8, [0, 0.735, 0]);
    },
    rod(f) {
      f.rod(WOOD, 0.005, 0.016, 2.2, 6, [0, 1, 0]);
      f.rod({ ...WOOD, color: 0xa87a4a }, 0.02, 0.022, 0.3, 8, [0, 0, 0]);
      f.rod(IRON, 0.035, 0.035, 0.03, 10, [0.03, 0.17, 0], { rot: [0, 0, HALF] });
      // The rings are laid flat and set off toward +x, the side on which the iron disc sits.
      for (const y of [0.6, 1.1, 1.6]) f.hoop(IRON, 0.012, 0.003, 4, 8, { pos: [0.016, y, 0], rot: [HALF, 0, 0] });
    },
    torch(f) {
      f.rod(WOOD, 0.024, 0.02, 0.62, 7, [0, 0.2, 0]);
      // The head covers 0.475 to 0.625. `makeFlame` hangs the flame at y 0.6 of the torch, so the
      // two heights belong together.
      f.rod({ q: 2, color: 0x23170f, rough: 0.97 }, 0.05, 0.036, 0.15, 8, [0, 0.55, 0]);
      f.rod(IRON, 0.052, 0.052, 0.018, 8, [0, 0.49, 0]);
      f.rod(IRON, 0.054, 0.054, 0.018, 8, [0, 0.6, 0]);
    },
    woodshield(f) {
      // Five boards, no two of one tree, under a rim of iron.
      const tones = [0x6a4428, 0x5a3a22, 0x74502e, 0x5e3e26, 0x6e4a2c];
      tones.forEach((color, i) => {
        // Boards are 0.144 apart but only 0.138 wide, which leaves a seam of 0.006. The outermost
        // x is 0.357, still inside the radius of 0.362, so the root below stays real.
        const x0 = 0.144 * (i - 2.5);
        const rim = row(4, (j) => x0 + 0.003 + 0.046 * j).map((x) => new Vector2(x, Math.sqrt(0.362 ** 2 - x * x)));
        // The lower half is the upper one mirrored and walked backwards; without the reversal the
        // outline would cross itself.
        const board = new Shape([...rim, ...rim.map(({ x, y }) => new Vector2(x, -y)).reverse()]);
        // The middle board lies at 0.012, its neighbours at -0.008 and the outer ones at -0.028,
        // so the shield bulges forward.
        f.plate({ q: 2, color, rough: 0.85 }, board, 0.034, null, { pos: [0, 0, 0.012 - 0.02 * Math.abs(i - 2)] });
      });
      f.hoop(IRON, 0.36, 0.022, 4, 20);
      f.ball(IRON, 0.085, [0, 0, 0.02], { scale: [1, 1, 0.65] }, 12, 6);
      for (let i = 0; i < 8; i++) {
        // 0.39 is about half the step between nails, which keeps them off the upright and level
        // lines.
        const a = (Math.PI * i) / 4 + 0.39;
        f.spike(IRON, 0.018, 0.02, 5, [0.31 * Math.cos(a), 0.31 * Math.sin(a), 0.03], { rot: [HALF, 0, 0] });
      }
    },
    metalshield(f) {
      const kite = new Shape();
      kite.moveTo(-0.3, 0.36);
      kite.quadraticCurveTo(0, 0.42, 0.3, 0.36);
      kite.lineTo(0.3, 0.05);
      kite.quadraticCurveTo(0.28, -0.3, 0, -0.45);
      kite.quadraticCurveTo(-0.28, -0.3, -0.3, 0.05);
      kite.lineTo(-0.3, 0.36);
      f.plate({ q: 3, color: 0x8d969f, metal: 0.95, rough: 0.3 }, kite, 0.03, [0.02, 0.012]);
      // The points shrink toward the shape's origin, not its centre, so the border left around the
      // field is not equally wide everywhere.
      const inner = new Shape(kite.getPoints(6).map((p) => p.multiplyScalar(0.86)));
      // Half its depth and its bevel reach 0.034, against 0.027 for the plate behind, so the field
      // stands out by 0.007.
      f.plate({ q: 3, color: 0x3a4a64, metal: 0.5, rough: 0.45 }, inner, 0.06, [0.006, 0.004]);
      // The bars span 0.032 to 0.048 in depth: their backs sink into the field and their fronts
      // stand clear of it.
      f.block(GOLD, 0.07, 0.62, 0.016, [0, -0.03, 0.04]);
      f.block(GOLD, 0.4, 0.07, 0.016, [0, 0.12, 0.04]);
      f.ball(GOLD, 0.05, [0, 0.12, 0.045], { scale: [1, 1, 0.6] }, 10, 6);
    },
  } satisfies { [kind: string]: Kind }),
);
