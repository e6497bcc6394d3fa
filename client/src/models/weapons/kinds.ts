import { CatmullRomCurve3, Shape, Vector3 } from "three";
import { type Table, table } from "../../base/table";
import { tubeGeometry } from "../../render/geometry/shapes";
import { type Forge, GOLD, GRIP, IRON, type Look, STEEL, WOOD } from "./forge";

const HALF = Math.PI / 2;
const row = <T>(count: number, make: (i: number) => T): T[] => Array.from({ length: count }, (_, i) => make(i));
const at = (x: number, y: number, z = 0): Vector3 => new Vector3(x, y, z);

type Kind = (f: Forge) => void;

/** An axe head from socket to edge: `reach` wide, `half` as high as half its edge. */
function axeHead(reach: number, half: number, belly: number): Shape {
  const head = new Shape();
  head.moveTo(0, -0.12);
  head.quadraticCurveTo(0.12, -0.2, reach, -half);
  head.quadraticCurveTo(belly, 0, reach, half);
  head.quadraticCurveTo(0.12, 0.2, 0, 0.12);
  head.lineTo(0, -0.12);
  return head;
}

const greatsword: Kind = (f) => {
  f.rod(GRIP, 0.022, 0.024, 0.28, 8, [0, 0.02, 0]);
  f.block(GOLD, 0.34, 0.04, 0.06, [0, 0.17, 0]);
  for (const side of [-1, 1]) f.ball(GOLD, 0.03, [side * 0.17, 0.17, 0], {}, 8, 6);
  f.blade(1, 0.075, 0.19);
  f.ball(GOLD, 0.038, [0, -0.13, 0], {}, 8, 6);
};

/** War axes: `u` is the size, and a second head makes the boss's axe. */
const waraxe =
  (u: number, boss: boolean): Kind =>
  (f) => {
    const head: Look = boss
      ? { q: 3, color: 0x3a3a42, metal: 0.9, rough: 0.35 }
      : { q: 3, color: 0xc0743a, metal: 1, rough: 0.3 };
    const haft = boss ? { ...WOOD, color: 0x2a1a12 } : WOOD;
    f.rod(haft, 0.028 * u, 0.032 * u, 1.05 * u, 7, [0, 0.38 * u, 0]);
    const outline = axeHead(0.3, 0.26, 0.22);
    const bevel = [0.01, 0.008] as const;
    f.plate(head, outline, 0.03, bevel, { pos: [0.02, 0.82 * u, 0], scale: u });
    f.rod(IRON, 0.045 * u, 0.045 * u, 0.12 * u, 8, [0, 0.82 * u, 0]);
    if (!boss) return;
    f.plate(head, outline, 0.03, bevel, {
      pos: [-0.02, 0.82 * u, 0],
      rot: [0, Math.PI, 0],
      scale: [0.8 * u, 0.8 * u, u],
    });
    f.block({ q: 3, color: 0xff4010, emis: 0.55 }, 0.3, 0.02, 0.035, [0.22, 0.82 * u, 0]);
    f.spike(IRON, 0.03, 0.2, 5, [0, 1.38, 0]);
  };

const pole: Kind = (f) => {
  f.rod({ ...WOOD, color: 0x5a3a20 }, 0.028, 0.028, 1.9, 7, [0, 0.45, 0]);
  for (const y of [-0.45, 1.35]) f.rod(IRON, 0.032, 0.032, 0.08, 7, [0, y, 0]);
};

/** A gnarled staff that holds a glowing crystal. */
const staff =
  (color: number): Kind =>
  (f) => {
    const wood = row(9, (i) => at(0.015 * Math.sin(1.3 * i), -0.4 + 0.22 * i, 0.015 * Math.cos(1.1 * i)));
    f.add(tubeGeometry(wood, 0.03, 0.022, 6), WOOD);
    for (let i = 0; i < 4; i++) {
      const c = Math.cos(i * HALF);
      const s = Math.sin(i * HALF);
      const prong = [at(0, 1.35), at(0.09 * c, 1.48, 0.09 * s), at(0.04 * c, 1.62, 0.04 * s)];
      f.add(tubeGeometry(prong, 0.016, 0.006, 4), WOOD);
    }
    f.gem({ q: 0, color, emis: 0.35, rough: 0.1 }, 0.075, { pos: [0, 1.5, 0], scale: [1, 1.5, 1] });
    f.hoop(GOLD, 0.05, 0.012, 4, 10, { pos: [0, 1.34, 0], rot: [HALF, 0, 0] });
  };

const bow: Kind = (f) => {
  const limb = row(11, (i) => {
    const t = i / 10 - 0.5;
    const curl = Math.abs(t) > 0.4 ? (Math.abs(t) - 0.4) * 0.5 : 0;
    return at(0, 1.3 * t, 0.18 - 0.18 * Math.cos(Math.PI * t) + curl);
  });
  f.add(tubeGeometry(limb, 0.022, 0.022, 6), { ...WOOD, color: 0x4a2c18 });
  f.rod(GRIP, 0.028, 0.028, 0.16, 6, [0, 0, 0.005]);
  f.block({ q: 1, color: 0xe8e0cc }, 0.006, 1.24, 0.006, [0, 0, 0.17]);
};

const crossbow =
  (k: number): Kind =>
  (f) => {
    f.block({ ...WOOD, color: 0x4a2c18 }, 0.06, 0.65 * k, 0.07, [0, 0.2 * k, 0]);
    const arms = row(9, (i) => at(0.75 * k * (i / 8 - 0.5), 0.48 * k - 0.12 * Math.abs(i / 8 - 0.5)));
    f.add(tubeGeometry(arms, 0.018 * k, 0.018 * k, 5), IRON);
    f.block({ q: 1, color: 0xe8e0cc }, 0.7 * k, 0.006, 0.006, [0, 0.42 * k, 0]);
    f.block(IRON, 0.03, 0.08, 0.05, [0, -0.06, 0.04]);
  };

/** Every kind of weapon, tool and shield that is made in code. */
export const WEAPON_KINDS: Table<Kind> = table<Kind>(
  Object.entries({
    dagger: (f) => f.hilt(0.14, 0.12, 0.75).blade(0.26, 0.042, 0.085, 0.009),
    sword: (f) => f.hilt(0.26, 0.17).blade(0.76, 0.062, 0.115),
    longsword: greatsword,
    greatsword,
    katana(f) {
      f.rod(GRIP, 0.02, 0.022, 0.3, 8, [0, 0.02, 0]);
      f.rod(GOLD, 0.06, 0.06, 0.02, 10, [0, 0.18, 0]);
      for (let i = 0; i < 8; i++) {
        f.block(STEEL, 0.05 - 0.002 * i, 0.13, 0.012, [0.0012 * i * i, 0.25 + 0.12 * i, 0], {
          rot: [0, 0, -0.012 * i],
        });
      }
      f.block(IRON, 0.006, 0.9, 0.014, [-0.022, 0.65, 0]);
    },
    scimitar(f) {
      f.rod(GRIP, 0.02, 0.022, 0.16, 6, [0, 0, 0]);
      f.block(GOLD, 0.2, 0.03, 0.05, [0, 0.1, 0]);
      for (let i = 0; i < 7; i++) {
        const t = i / 6;
        f.block(STEEL, 0.075 + 0.02 * t, 0.12, 0.014, [0.16 * t * t, 0.17 + 0.1 * i, 0], { rot: [0, 0, -0.35 * t] });
      }
    },
    kryss(f) {
      f.rod(GRIP, 0.018, 0.02, 0.14, 6, [0, 0, 0]);
      f.block(GOLD, 0.18, 0.025, 0.04, [0, 0.08, 0]);
      for (let i = 0; i < 6; i++)
        f.block(STEEL, 0.035 - 0.004 * i, 0.09, 0.012, [0.012 * Math.sin(1.6 * i), 0.14 + 0.085 * i, 0]);
      f.spike(STEEL, 0.016, 0.08, 4, [0, 0.66, 0], { scale: [1, 1, 0.5] });
    },
    axe(f) {
      f.rod(WOOD, 0.022, 0.026, 0.85, 6, [0, 0.32, 0]);
      f.block({ ...STEEL, color: 0xa8adb3 }, 0.22, 0.16, 0.025, [0.1, 0.7, 0]);
      f.block(IRON, 0.06, 0.1, 0.05, [0, 0.7, 0]);
    },
    waraxe: waraxe(1, false),
    grulaxe: waraxe(1.45, true),
    doubleaxe(f) {
      f.rod(WOOD, 0.026, 0.03, 1.15, 7, [0, 0.42, 0]);
      const outline = axeHead(0.26, 0.24, 0.2);
      f.plate(STEEL, outline, 0.025, null, { pos: [0.02, 0.9, 0] });
      f.plate(STEEL, outline, 0.025, null, { pos: [-0.02, 0.9, 0], rot: [0, Math.PI, 0] });
      f.rod(IRON, 0.045, 0.045, 0.12, 8, [0, 0.9, 0]);
    },
    club(f) {
      f.rod(WOOD, 0.07, 0.03, 0.85, 8, [0, 0.35, 0]);
      for (let i = 0; i < 5; i++) {
        const c = Math.cos(1.3 * i);
        const s = Math.sin(1.3 * i);
        f.spike(IRON, 0.02, 0.07, 4, [0.065 * c, 0.55 + 0.05 * i, 0.065 * s], { rot: [1.5 * s, 0, -1.5 * c] });
      }
    },
    mace(f) {
      f.rod({ ...WOOD, color: 0x3a2416 }, 0.022, 0.026, 0.6, 6, [0, 0.22, 0]);
      f.ball(IRON, 0.09, [0, 0.55, 0], {}, 10, 8);
      for (let i = 0; i < 8; i++) {
        const a = 0.785 * i;
        f.block(STEEL, 0.02, 0.09, 0.08, [0.09 * Math.cos(a), 0.55, 0.09 * Math.sin(a)], { rot: [0, -a, 0] });
      }
    },
    hammer(f) {
      f.rod(WOOD, 0.02, 0.024, 0.45, 6, [0, 0.15, 0]);
      f.block(IRON, 0.2, 0.09, 0.09, [0.02, 0.42, 0]);
    },
    warhammer(f) {
      f.rod(WOOD, 0.025, 0.028, 1.3, 7, [0, 0.45, 0]);
      f.block(IRON, 0.34, 0.16, 0.16, [0.06, 1.1, 0]);
      f.spike(STEEL, 0.05, 0.18, 4, [-0.2, 1.1, 0], { rot: [0, 0, HALF] });
    },
    maul(f) {
      f.rod(WOOD, 0.024, 0.027, 0.8, 7, [0, 0.3, 0]);
      f.rod(IRON, 0.11, 0.11, 0.3, 10, [0, 0.75, 0], { rot: [0, 0, HALF] });
    },
    spear(f) {
      f.rod(WOOD, 0.022, 0.025, 1.8, 7, [0, 0.55, 0]);
      f.spike(STEEL, 0.05, 0.3, 4, [0, 1.6, 0], { scale: [1, 1, 0.35] });
      f.rod(IRON, 0.03, 0.03, 0.06, 6, [0, 1.44, 0]);
    },
    halberd(f) {
      f.rod(WOOD, 0.025, 0.028, 2.1, 7, [0, 0.7, 0]);
      f.block(STEEL, 0.32, 0.26, 0.03, [0.17, 1.6, 0]);
      f.spike(STEEL, 0.04, 0.35, 4, [0, 1.9, 0]);
      f.spike(IRON, 0.03, 0.15, 4, [-0.1, 1.6, 0], { rot: [0, 0, HALF] });
    },
    warfork(f) {
      f.rod(WOOD, 0.022, 0.025, 1, 7, [0, 0.35, 0]);
      f.block(IRON, 0.2, 0.03, 0.03, [0, 0.88, 0]);
      for (const x of [-0.09, 0, 0.09]) f.spike(STEEL, 0.016, 0.3, 4, [x, 1.03, 0]);
    },
    qstaff: pole,
    crook: pole,
    staff: staff(0x4ab8ff),
    arcstaff: staff(0xb46aff),
    witchstaff: staff(0x5aff4a),
    bow,
    cbow: bow,
    crossbow: crossbow(1),
    hcrossbow: crossbow(1.25),
    pickaxe(f) {
      f.rod(WOOD, 0.022, 0.026, 0.85, 6, [0, 0.32, 0]);
      const head = new CatmullRomCurve3([at(-0.32, 0.64), at(0, 0.74), at(0.32, 0.64)]).getPoints(8);
      f.add(tubeGeometry(head, 0.03, 0.03, 5), IRON);
      for (const side of [-1, 1]) f.spike(IRON, 0.03, 0.08, 5, [side * 0.35, 0.62, 0], { rot: [0, 0, -side * 2.2] });
    },
    rod(f) {
      f.rod(WOOD, 0.008, 0.02, 2.2, 5, [0, 1, 0]);
      f.rod(IRON, 0.035, 0.035, 0.03, 8, [0.03, 0.15, 0], { rot: [0, 0, HALF] });
    },
    torch(f) {
      f.rod(WOOD, 0.024, 0.02, 0.62, 7, [0, 0.2, 0]);
      f.rod({ q: 2, color: 0x23170f, rough: 0.97 }, 0.05, 0.036, 0.15, 8, [0, 0.55, 0]);
      f.rod(IRON, 0.052, 0.052, 0.018, 8, [0, 0.49, 0]);
      f.rod(IRON, 0.054, 0.054, 0.018, 8, [0, 0.6, 0]);
    },
    woodshield(f) {
      f.rod({ q: 2, color: 0x6a4428, rough: 0.85 }, 0.36, 0.36, 0.04, 16, [0, 0, 0], { rot: [HALF, 0, 0] });
      f.hoop(IRON, 0.36, 0.022, 5, 20);
      f.ball(IRON, 0.07, [0, 0, 0.03], { scale: [1, 1, 0.6] });
      for (const j of [-1, 0, 1]) f.block({ q: 2, color: 0x3a2416 }, 0.7, 0.01, 0.01, [0, 0.12 * j, 0.022]);
    },
    metalshield(f) {
      const kite = new Shape();
      kite.moveTo(-0.3, 0.38);
      kite.lineTo(0.3, 0.38);
      kite.lineTo(0.3, 0.05);
      kite.quadraticCurveTo(0.28, -0.3, 0, -0.45);
      kite.quadraticCurveTo(-0.28, -0.3, -0.3, 0.05);
      kite.lineTo(-0.3, 0.38);
      f.plate({ q: 3, color: 0x8d969f, metal: 0.95, rough: 0.3 }, kite, 0.04, [0.02, 0.01]);
      f.block(GOLD, 0.08, 0.6, 0.02, [0, 0, 0.045]);
      f.block(GOLD, 0.4, 0.08, 0.02, [0, 0.12, 0.045]);
    },
  } satisfies { [kind: string]: Kind }),
);
