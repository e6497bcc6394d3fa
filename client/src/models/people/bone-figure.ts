/*
 * Assembles a walking skeleton out of simple shapes, handing each one to the sculpt's `put` under
 * the name of the bone that carries it. Neck, skull, hands and feet are made for all figures; then
 * the robe option decides the rest. With a robe, cloth covers the body and the bare bones are left
 * out; without one, spine, ribs, limbs and rags are built, and usually a helmet. Positions are
 * local to the carrying bone, so a shape put under another name needs new offsets.
 */
import { lerp, smoothstep } from "../../base/numbers";
import { type FaceParams, gaussFalloff } from "../kit/head";
import type { BodyRing, Ring } from "../kit/loft";
import { addSleeve } from "./limbs";
import { CLOTH, type Look, METAL, type Sculpt, SKIN, shade } from "./sculpt";
import { SIDE, SIDES } from "./skeleton";
import { SKIRT_BEND, TRUNK_BEND, trunkRings, upright } from "./trunk";

const BONE = 0xd8cfb4;
/**
 * Shared by the skull and the helmet's cap, so that a change of the cranium's form reaches both.
 * The helmet clears the bone only by its larger scale, 0.14 against 0.115 in width.
 */
const SKULL: FaceParams = {
  jaw: 0.55,
  wide: 0.8,
  nose: 0,
  cheek: 0.13,
  chin: 0,
  socket: 0.2,
  brow: 0.1,
  skull: 0.12,
};

/** A walking skeleton: bones, a rag, a rusty pauldron, and a helmet or a robe. */
export function addBoneFigure(s: Sculpt): void {
  const { shapes, put, opts } = s;
  const bone = { q: SKIN, color: BONE } as const;
  put("neck", shapes.capsule(0.025, 0.06), { ...bone, pos: [0, 0.03, -0.01] });
  addSkull(s);
  for (const side of SIDES) {
    const out = SIDE[side];
    put(`ha${side}`, shapes.box(0.026, 0.05, 0.056), { ...bone, pos: [0, -0.035, 0] });
    // Three fingers stand 0.02 apart along z and fan out by 0.12 radians. `out` mirrors their
    // offset and curl, so both hands close inward.
    for (let i = -1; i <= 1; i++)
      put(`ha${side}`, shapes.box(0.013, 0.062, 0.013), {
        ...bone,
        pos: [-0.008 * out, -0.086, 0.02 * i],
        rot: [0.12 * i, 0, -0.3 * out],
      });
    put(`ft${side}`, shapes.box(0.07, 0.04, 0.18), { ...bone, pos: [0, -0.05, 0.04] });
  }
  // Under a robe nothing else is ever seen, and ribs would come through.
  if (!opts.robe) addBones(s, bone);
  // A robe wins over a helmet, since its hood takes the head. Leaving `helm` unset still gives the
  // helmet; only an explicit false bares the skull.
  if (opts.robe) addRobe(s, opts.robe);
  else if (opts.helm !== false) {
    put("head", shapes.cap(SKULL, 1, 0.6 * Math.PI, { front: 0.36, back: -0.15, segments: [14, 7] }), {
      pos: [0, 0.14, 0],
      rot: [-0.08, 0, 0.06],
      scale: [0.14, 0.135, 0.135],
      q: METAL,
      color: 0x5a4a3c,
      metal: 0.8,
      rough: 0.6,
    });
  }
}

/** Spine, ribs, pelvis and limbs, with a torn kilt and one rusty pauldron. */
function addBones({ shapes, put, P }: Sculpt, bone: Look): void {
  const half = Math.PI / 2;
  for (let i = 0; i < 3; i++)
    put("hips", shapes.box(0.055, 0.036, 0.05), { ...bone, pos: [0, 0.01 + 0.05 * i, -0.04] });
  for (let i = 0; i < 4; i++)
    put("spine", shapes.box(0.055, 0.036, 0.05), { ...bone, pos: [0, 0.03 + 0.05 * i, -0.04] });
  // Each rib is three quarters of a circle. The two terms make the cage widest at the second rib
  // and narrow below and above it: the radii run 0.1005 at the top, then 0.1115, 0.1225, 0.1265
  // and 0.1235 at the bottom.
  for (let i = 0; i < 5; i++) {
    put("chest", shapes.torus(0.134 - 0.007 * Math.abs(i - 1.5) - 0.004 * i, 0.015, 4, 12, 1.5 * Math.PI), {
      ...bone,
      rot: [half, 0, -0.25 * Math.PI],
      pos: [0, 0.03 + 0.052 * i, 0],
      scale: [1.15, 0.8, 1],
    });
  }
  put("chest", shapes.capsule(0.02, 0.2), { ...bone, pos: [0, 0.15, 0.095] });
  put("chest", shapes.capsule(0.018, 0.36), { ...bone, pos: [0, 0.27, -0.01], rot: [0, 0, half] });
  put("chest", shapes.capsule(0.022, 0.26), { ...bone, pos: [0, 0.14, -0.045] });
  for (const side of SIDES) {
    const out = SIDE[side];
    // Length and offset both grow with `armL`, or `legL` for the legs, so the bones still reach
    // from joint to joint on a figure of other proportions. The balls at elbow and knee keep their
    // size.
    put(`sh${side}`, shapes.capsule(0.022, 0.24 * P.armL), { ...bone, pos: [0, -0.15 * P.armL, 0] });
    put(`el${side}`, shapes.capsule(0.018, 0.21 * P.armL), { ...bone, pos: [0, -0.13 * P.armL, 0] });
    put(`el${side}`, shapes.ball(0.03, 6, 5), bone);
    put(`kn${side}`, shapes.ball(0.04, 6, 5), bone);
    put(`leg${side}`, shapes.capsule(0.028, 0.36 * P.legL), { ...bone, pos: [0, -0.22 * P.legL, 0] });
    put(`kn${side}`, shapes.capsule(0.022, 0.34 * P.legL), { ...bone, pos: [0, -0.21 * P.legL, 0] });
    // The wings of the pelvis.
    put("hips", shapes.ball(0.075, 8, 6), {
      ...bone,
      pos: [0.07 * out, 0, -0.005],
      rot: [0.25, 0, 0.5 * out],
      scale: [0.95, 0.85, 0.6],
    });
  }
  const rag = { q: CLOTH, color: 0x3c3026 } as const;
  const belt = [
    [0, 0.142, 0.1],
    [1, 0.136, 0.092],
  ] as const;
  put("hips", shapes.torso(-0.09, -0.02, belt, { seg: 16, caps: [false, false] }), rag);
  // The cones are turned point down and flattened to a quarter. Lowering each centre by half its
  // length keeps the upper ends level at -0.075, behind the belt: the tatter of 0.34 has its
  // centre at -0.245 and its tip at -0.415.
  for (const [x, z, long] of [
    [-0.085, 0.062, 0.2],
    [0, 0.09, 0.34],
    [0.085, 0.062, 0.26],
    [-0.06, -0.075, 0.3],
    [0.05, -0.08, 0.22],
  ] as const) {
    // Tatters of what was a kilt.
    put("hips", shapes.cone(0.062, long, 4), {
      ...rag,
      pos: [x, -0.075 - long / 2, z],
      rot: [Math.PI, 0, 0],
      scale: [1, 1, 0.25],
    });
  }
  put("shL", shapes.ball(0.09, 10, 6), {
    pos: [0, 0.02, 0],
    scale: [1.1, 0.6, 1.1],
    q: METAL,
    color: 0x6a5040,
    metal: 0.7,
    rough: 0.7,
  });
}

/** Cranium, cheekbones, a toothed jaw, and sparks deep in the sockets. */
function addSkull({ shapes, put, opts }: Sculpt): void {
  const bone = { q: SKIN, color: BONE } as const;
  const hollow = { q: SKIN, color: 0x120c08 } as const;
  const skull = shapes.head(SKULL);
  put("head", skull, {
    ...bone,
    pos: [0, 0.135, 0.005],
    scale: [0.115, 0.115, 0.112],
    // Darkens the front of the bone round the eyes and nose. The coordinates are those of the head
    // bone, not of the unscaled skull, so these centres must move along with the pits and the nose
    // hole below. The cap on the sum keeps at least a fifth of the tone where the falloffs
    // overlap.
    paint: (color, x, y, z) => {
      const socket = gaussFalloff((Math.abs(x) - 0.036) ** 2 + (y - 0.148) ** 2, 0.017);
      const nose = gaussFalloff(x * x + (y - 0.108) ** 2, 0.01);
      if (z > 0) color.multiplyScalar(1 - 0.8 * Math.min(1, socket + nose));
    },
  });
  put("head", shapes.cone(0.014, 0.035, 4), { ...hollow, pos: [0, 0.108, 0.096], scale: [1, 1, 0.4] });
  const jaw: Ring[] = [
    { p: [0, 0.062, 0.02], rx: 0.056, rz: 0.07, b: -0.7 },
    { p: [0, 0.035, 0.028], rx: 0.052, rz: 0.068, b: -0.7 },
    { p: [0, 0.012, 0.038], rx: 0.034, rz: 0.05, b: -0.6 },
  ];
  put("head", shapes.loft(jaw, { seg: 12 }), bone);
  // The square term bends the row of teeth back along the jaw: z is 0.092 in the middle and 0.078
  // at the outermost two.
  for (let i = -2; i <= 2; i++) {
    put("head", shapes.box(0.011, 0.028, 0.01), {
      ...bone,
      color: 0xece4cc,
      pos: [0.0145 * i, 0.058, 0.092 - 0.0035 * i * i],
    });
  }
  const [spark, size, emis] = opts.robe ? [0x6ad8ff, 0.013, 1] : [0xff4a10, 0.01, 0.6];
  for (const side of [-1, 1]) {
    // A flat pit in the bone, and the spark in it.
    const pit = shapes.dome(0.029, Math.PI / 2, 14, 4).rotateX(Math.PI / 2);
    // The hollow is really a shallow dark dome whose front reaches about 0.092. The spark sits a
    // little further forward, ending near 0.095 or beyond, or the pit would swallow it.
    put("head", pit, {
      ...hollow,
      pos: [side * 0.036, 0.146, 0.084],
      rot: [0, 0.25 * side, 0.25 * side],
      scale: [1, 0.92, 0.28],
    });
    const glow = shapes.dome(size, Math.PI / 2, 12, 4).rotateX(Math.PI / 2);
    put("head", glow, { q: SKIN, color: spark, emis, pos: [side * 0.036, 0.147, 0.09], scale: [1, 1, 0.5] });
  }
}

/**
 * Dresses the figure in layers: skirt on the hips, bodice, sash and collar on the chest, hood on
 * the head, and sleeves on the arms. Skirt, bodice and sash also take bend weights, so that they
 * give with the limbs and trunk.
 */
function addRobe(s: Sculpt, color: number): void {
  const { shapes, put } = s;
  const robe: Look = { q: CLOTH, color };
  const skirt: readonly BodyRing[] = [
    [0.1, 0.125, 0.096],
    [0, 0.148, 0.118, { folds: [7, 0.02] }],
    [-0.3, 0.2, 0.168, { folds: [7, 0.06] }],
    [-0.62, 0.258, 0.226, { folds: [7, 0.08] }],
    [-0.84, 0.3, 0.268, { folds: [7, 0.1] }],
    [-0.9, 0.31, 0.278, { folds: [7, 0.11] }],
  ];
  put("hips", upright(s, skirt, 46), {
    ...robe,
    // The legs under it make it sway, no more.
    bend: { legL: (x, y) => 0.3 * SKIRT_BEND.legL(x, y), legR: (x, y) => 0.3 * SKIRT_BEND.legR(x, y) },
    // The 7 must match the fold count in the skirt's rings, or light and dark would drift off the
    // folds. The shading fades in between y 0 and -0.3, as the folds deepen. Of the rings above,
    // only the one at -0.9 passes -0.88, which gives the hem its lighter border.
    paint: (tone, x, y, z) => {
      const fold = Math.cos(7 * Math.atan2(z, 0.87 * x) + 0.8) * smoothstep(0, -0.3, y);
      tone.multiplyScalar((0.85 + 0.3 * fold) * (y < -0.88 ? 2.2 : 1));
    },
  });
  put("chest", upright(s, trunkRings(s, -1, 1, 1.05), 22), { ...robe, bend: TRUNK_BEND });
  const sash: readonly BodyRing[] = [
    [-0.235, 0.137, 0.104],
    [-0.17, 0.131, 0.1],
  ];
  put("chest", upright(s, sash, 22), { ...robe, color: shade(color, 0.4), bend: TRUNK_BEND });
  // A hood that opens over the face alone, and falls on the shoulders.
  const hood = shapes.patch(
    { wide: 0.86, jaw: 1.1, deep: 1 },
    {
      around: Math.PI,
      columns: 24,
      rows: 9,
      top: () => 1,
      // Over the face the edge stays up at 0.52; between 0.42 and 0.95 radians to either side it
      // drops to -0.97, which frames the opening.
      bottom: (angle) => lerp(0.52, -0.97, smoothstep(0.42, 0.95, Math.abs(angle))),
      // Stands 0.16 off the head, flares by up to 0.22 more toward the shoulders, and juts forward
      // over the brow.
      out: (angle, y, t) => 0.16 + 0.22 * smoothstep(-0.3, -1, y) + (Math.abs(angle) < 1 ? 0.12 * t : 0),
    },
  );
  const lining = hood.clone();
  // Reversing the whole index turns every triangle's winding, so the copy faces inward. The
  // normals follow the winding and must be computed afterwards. Working on a clone leaves the hood
  // itself facing outward.
  lining.index?.array.reverse();
  lining.computeVertexNormals();
  put("head", hood, { ...robe, pos: [0, 0.135, -0.01], scale: [0.13, 0.14, 0.128] });
  // From the side one looks past the skull into the dark of the hood.
  put("head", lining, { ...robe, color: shade(color, 0.25), pos: [0, 0.135, -0.01], scale: [0.128, 0.138, 0.126] });
  // A broad collar of gold plates.
  const collar: readonly BodyRing[] = [
    [0.235, 0.182, 0.122],
    [0.24, 0.188, 0.128],
    [0.285, 0.165, 0.113],
    [0.32, 0.118, 0.098],
    [0.335, 0.108, 0.09],
  ];
  const gold: Look = { q: METAL, color: 0xc8a040, metal: 1, rough: 0.3, uvs: 0.3 };
  put("chest", upright(s, collar, 22), gold);
  for (const side of SIDES) {
    addSleeve(s, side, s.P.bulk * 1.12, robe);
    // Wide sleeves, open at the wrist.
    const sleeve: readonly BodyRing[] = [
      [-0.02, 0.05, 0.054],
      [0.1, 0.056, 0.064],
      [0.2, 0.078, 0.104],
      [0.235, 0.084, 0.118, { z: -0.01 }],
    ];
    // With a length of 1 the ring heights are plain distances from the elbow, not shares of the
    // forearm as in other limbs.
    put(`el${side}`, shapes.limb(1, sleeve, { seg: 14, caps: [false, true] }), {
      ...robe,
      // Only a vertex within 0.01 of the arm's axis is darkened, to suggest a hollow at the closed
      // end. The cloth round the arm starts at a radius of 0.05 and keeps its tone.
      paint: (tone, x, _y, z) => tone.multiplyScalar(Math.hypot(x, z) < 0.01 ? 0.1 : 1),
    });
  }
}
