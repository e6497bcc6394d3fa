import { CLOTH, METAL, type Sculpt, SKIN } from "./sculpt";
import { SIDES } from "./skeleton";

const BONE = 0xd8cfb4;

/** A walking skeleton: bones, a rag, a rusty pauldron, and a helmet or a robe. */
export function addBoneFigure(s: Sculpt): void {
  const { shapes, put, P, opts } = s;
  const bone = { q: SKIN, color: BONE } as const;
  const half = Math.PI / 2;

  put("hips", shapes.torus(0.11, 0.03, 5, 12, 1.3 * Math.PI), {
    ...bone,
    rot: [half, 0, 0.85 * Math.PI],
    pos: [0, -0.02, 0],
    scale: [1, 0.8, 1],
  });
  for (let i = 0; i < 4; i++) put("spine", shapes.ball(0.035, 6, 5), { ...bone, pos: [0, 0.03 + 0.05 * i, -0.04] });
  for (let i = 0; i < 4; i++) {
    put("chest", shapes.torus(0.12 - 0.008 * i, 0.014, 4, 12, 1.5 * Math.PI), {
      ...bone,
      rot: [half, 0, -0.25 * Math.PI],
      pos: [0, 0.07 + 0.055 * i, 0],
      scale: [1.15, 0.8, 1],
    });
  }
  put("chest", shapes.capsule(0.02, 0.2), { ...bone, pos: [0, 0.15, 0.08] });
  put("chest", shapes.capsule(0.018, 0.34), { ...bone, pos: [0, 0.26, -0.01], rot: [0, 0, half] });
  put("chest", shapes.capsule(0.022, 0.26), { ...bone, pos: [0, 0.14, -0.045] });
  put("neck", shapes.capsule(0.025, 0.06), { ...bone, pos: [0, 0.03, -0.01] });
  put("head", shapes.ball(0.105, 12, 10), { ...bone, pos: [0, 0.12, 0], scale: [0.92, 1.05, 1.05] });
  put("head", shapes.box(0.13, 0.05, 0.1), { ...bone, pos: [0, 0.025, 0.04] });
  for (const side of [-1, 1]) {
    put("head", shapes.ball(0.03, 8, 6), { pos: [side * 0.038, 0.12, 0.085], q: SKIN, color: 0x120c08 });
    if (!opts.robe)
      put("head", shapes.ball(0.012, 6, 4), { pos: [side * 0.038, 0.12, 0.11], q: SKIN, color: 0xff4a10, emis: 1.2 });
  }

  for (const side of SIDES) {
    put(`sh${side}`, shapes.capsule(0.022, 0.24 * P.armL), { ...bone, pos: [0, -0.15 * P.armL, 0] });
    put(`el${side}`, shapes.capsule(0.018, 0.21 * P.armL), { ...bone, pos: [0, -0.13 * P.armL, 0] });
    put(`ha${side}`, shapes.box(0.03, 0.09, 0.05), { ...bone, pos: [0, -0.05, 0] });
    put(`leg${side}`, shapes.capsule(0.028, 0.36 * P.legL), { ...bone, pos: [0, -0.22 * P.legL, 0] });
    put(`kn${side}`, shapes.capsule(0.022, 0.34 * P.legL), { ...bone, pos: [0, -0.21 * P.legL, 0] });
    put(`ft${side}`, shapes.box(0.07, 0.04, 0.18), { ...bone, pos: [0, -0.05, 0.04] });
  }
  put("hips", shapes.box(0.24, 0.3, 0.02), { pos: [0, -0.15, 0.09], q: CLOTH, color: 0x2a2620 });
  put("shL", shapes.ball(0.09, 10, 6), {
    pos: [0, 0.02, 0],
    scale: [1.1, 0.6, 1.1],
    q: METAL,
    color: 0x6a5040,
    metal: 0.7,
    rough: 0.7,
  });
  if (opts.robe) addRobe(s, opts.robe);
  else if (opts.helm !== false) {
    put("head", shapes.dome(0.12, half, 12, 8), {
      pos: [0, 0.14, 0],
      q: METAL,
      color: 0x5a4a3c,
      metal: 0.8,
      rough: 0.6,
    });
  }
}

function addRobe({ shapes, put }: Sculpt, color: number): void {
  const robe = { q: CLOTH, color } as const;
  const skirt = [
    [0.16, 0.12],
    [0.2, -0.1],
    [0.26, -0.45],
    [0.32, -0.8],
    [0.3, -0.86],
  ] as const;
  put("hips", shapes.lathe(skirt, 16), robe);
  const top = [
    [0.12, 0],
    [0.17, 0.1],
    [0.2, 0.22],
    [0.15, 0.31],
    [0.06, 0.34],
  ] as const;
  put("chest", shapes.lathe(top, 14), { ...robe, scale: [1.05, 1, 0.8] });
  put("spine", shapes.tube(0.14, 0.15, 0.26, 14), { ...robe, pos: [0, 0.1, 0], scale: [1.05, 1, 0.8] });
  put("head", shapes.dome(0.15, 0.62 * Math.PI, 12, 9), {
    ...robe,
    pos: [0, 0.13, -0.02],
    rot: [-0.3, 0, 0],
    scale: [1, 1.15, 1.1],
  });
  put("chest", shapes.torus(0.15, 0.04), {
    pos: [0, 0.3, 0],
    rot: [Math.PI / 2, 0, 0],
    q: METAL,
    color: 0xc8a040,
    metal: 1,
    rough: 0.3,
  });
  for (const side of SIDES) put(`sh${side}`, shapes.capsule(0.055, 0.2), { ...robe, pos: [0, -0.15, 0] });
  for (const side of [-1, 1]) {
    put("head", shapes.ball(0.018, 6, 5), { pos: [side * 0.038, 0.12, 0.108], q: SKIN, color: 0x6ad8ff, emis: 2.5 });
  }
}
