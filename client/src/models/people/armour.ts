import { Vector3 } from "three";
import { bandGeometry } from "../kit/band";
import { depthProbe } from "../kit/depth-probe";
import type { BodyRing } from "../kit/loft";
import { addBaldric, chestRings, MAIL, scaled } from "./body";
import { LEATHER, METAL, type Sculpt, shade } from "./sculpt";
import { SIDE, SIDES } from "./skeleton";

const OPEN = { seg: 16, caps: [false, false] } as const;
/** Plates have a vertex on the middle of the breast at either detail, or the ridge is lost. */
const plateOptions = (s: Sculpt) => ({ seg: s.shapes.detail >= 1 ? 20 : 17, caps: [false, false] }) as const;

/** Overlapping plates: the uppermost is strapped to the shoulder, the others follow the arm. */
export function addPauldrons(s: Sculpt): void {
  const kind = s.opts.pauldron;
  if (!kind) return;
  const b = s.P.bulk * (s.female ? 0.9 : 1);
  const layers = kind === "metal" && s.shapes.detail >= 1 ? 3 : 2;
  for (const side of SIDES) {
    const out = SIDE[side];
    const shoulder = [out * (0.2 * s.P.bulk + 0.02), 0.25] as const;
    for (let k = 0; k < layers; k++) {
      const look =
        kind === "metal"
          ? ({ q: METAL, color: shade(s.metal, 1 - 0.08 * k), metal: 0.95, rough: 0.32 } as const)
          : ({ q: LEATHER, color: shade(s.leather, 1 - 0.12 * k), rough: 0.7 } as const);
      const [x, y] = k ? [0, 0] : shoulder;
      s.put(k ? `sh${side}` : "chest", s.shapes.dome(0.096 * b * (1 + 0.05 * k), Math.PI * 0.46, 14, k ? 3 : 5), {
        ...look,
        pos: [x + out * (0.004 + 0.01 * k), y + 0.012 - 0.042 * k, 0],
        rot: [0, 0, -out * (0.38 + 0.1 * k)],
        scale: [0.98, 0.92, 1.02],
      });
    }
    if (!s.opts.spikes) continue;
    for (let i = 0; i < 3; i++) {
      s.put("chest", s.shapes.cone(0.03 * b, 0.16 * b, 6), {
        pos: [shoulder[0] + out * (0.035 + 0.03 * i) * b, shoulder[1] + (0.115 - 0.012 * i) * b, (i - 1) * 0.055],
        rot: [0, 0, -0.5 * out],
        q: METAL,
        color: 0xcfcfcf,
      });
    }
  }
}

const CHESTS: { readonly [look: string]: (s: Sculpt) => void } = {
  leather(s) {
    const b = s.P.bulk;
    const waist = s.female ? 0.89 : 1;
    const jerkin = { q: LEATHER, color: 0x6a4428 } as const;
    s.put("chest", s.shapes.torso(0.01, 0.325, chestRings(s, 1.07, { n: 2.4 }), OPEN), jerkin);
    const belly: BodyRing[] = [
      [0, 0.147 * waist, 0.108 * waist],
      [1, 0.15 * waist, 0.11 * waist],
    ];
    s.put("spine", s.shapes.torso(-0.02, 0.2, scaled(belly, b), OPEN), { q: LEATHER, color: 0x5a3820 });
    for (const out of [-1, 1]) {
      s.put("chest", s.shapes.box(0.025, 0.36, 0.02), {
        pos: [out * 0.06, 0.15, 0.14 * b],
        rot: [0, 0, out * 0.25],
        q: LEATHER,
        color: s.darkLeather,
      });
    }
  },

  chain(s) {
    const b = s.P.bulk;
    const waist = s.female ? 0.89 : 1;
    s.put("chest", s.shapes.torso(0, 0.325, chestRings(s, 1.05, { n: 2.1 }), OPEN), MAIL);
    const belly: BodyRing[] = [
      [0, 0.145 * waist, 0.106 * waist],
      [1, 0.15 * waist, 0.108 * waist],
    ];
    s.put("spine", s.shapes.torso(-0.03, 0.21, scaled(belly, b), OPEN), MAIL);
    const skirt: BodyRing[] = [
      [0, 0.17, 0.125],
      [0.5, 0.162, 0.116],
      [1, 0.15 * waist, 0.11 * waist],
    ];
    s.put("hips", s.shapes.torso(-0.2, 0.12, scaled(skirt, b), OPEN), { ...MAIL, color: 0x7a7f86 });
  },

  metal(s) {
    const b = s.P.bulk;
    const waist = s.female ? 0.89 : 1;
    const c = s.opts.chestColor ?? s.metal;
    const plate = (k: number, rough = 0.28) => ({ q: METAL, color: shade(c, k), metal: 0.95, rough }) as const;
    const gold = { q: METAL, color: 0xc9a24a, metal: 1, rough: 0.3 } as const;
    const PLATE = plateOptions(s);
    const breast = s.shapes.torso(0, 0.325, chestRings(s, 1.08, { ridge: 0.18, n: 2.3 }), PLATE);
    const depth = depthProbe(breast);
    s.put("chest", breast, plate(1));
    const wide = s.female ? 0.9 : 1;
    const collar: BodyRing[] = [
      [0, 0.187 * wide, 0.112],
      [1, 0.1705 * wide, 0.1008],
    ];
    s.put("chest", s.shapes.torso(0.27, 0.3, scaled(collar, b), PLATE), plate(0.8, 0.35));
    for (let i = 0; i < 3; i++) {
      const lame: BodyRing[] = [
        [0, (0.148 + 0.003 * i) * waist, 0.11 * waist, { ridge: 0.1 }],
        [1, (0.152 + 0.003 * i) * waist, 0.114 * waist, { ridge: 0.1 }],
      ];
      s.put(
        "spine",
        s.shapes.torso(0.17 - 0.07 * i, 0.24 - 0.07 * i, scaled(lame, b), PLATE),
        plate(0.92 - 0.04 * i, 0.3),
      );
    }
    for (const side of SIDES) {
      const x = -SIDE[side] * 0.025 * b;
      const tasset = [
        [0.07, 0.1],
        [-0.06, 0.11],
        [-0.17, 0.1],
      ] as const;
      s.put(
        `leg${side}`,
        s.shapes.loft(
          tasset.map(([y, rx]) => ({ p: [x, y, 0.12 * b] as const, rx: rx * b * 0.5, rz: 0.012, n: 5 })),
          { seg: 8, caps: [false, true] },
        ),
        { ...plate(1, 0.3), rot: [-0.12, 0, 0] },
      );
    }
    /** A strip of metal or light that lies on the breastplate. */
    const inlay = (points: readonly (readonly [x: number, y: number])[], half: number) =>
      bandGeometry(
        points.map(([x, y]) => new Vector3(x, y, depth(x, y) + 0.006)),
        points.map(([x]) => new Vector3(4 * x, 0, 1).normalize()),
        half,
      );
    s.put(
      "chest",
      inlay(
        [0.065, 0.146, 0.221, 0.276].map((y) => [0, y]),
        0.012,
      ),
      gold,
    );
    if (!s.opts.runes) return;
    for (let i = 0; i < 3; i++) {
      const wide = (0.09 - 0.02 * i) * b;
      const y = 0.1 + 0.055 * i;
      s.put(
        "chest",
        inlay(
          [
            [-wide, y + 0.02],
            [0, y],
            [wide, y + 0.02],
          ],
          0.009,
        ),
        {
          q: METAL,
          color: 0xff5a1a,
          emis: 0.55,
        },
      );
    }
  },
};

export function addChestArmour(s: Sculpt): void {
  if (s.chest) CHESTS[s.chest]?.(s);
  else if (s.orcish && !s.opts.hide) {
    addBaldric(s, 1, 0.045);
  }
}
