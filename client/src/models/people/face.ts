import { type BufferGeometry, Color, Vector3 } from "three";
import { lerp, smoothstep } from "../../base/numbers";
import { bandGeometry } from "../kit/band";
import { depthProbe } from "../kit/depth-probe";
import { type FaceParams, gaussFalloff, MOUTH } from "../kit/head";
import type { BodyRing, Ring } from "../kit/loft";
import { addEyes } from "./eyes";
import { type Expression, faceOf, moodOf } from "./faces";
import { hidesSkull } from "./hair";
import { luminance, type Sculpt, SKIN, shade } from "./sculpt";
import { upright } from "./trunk";

/** The measures of one head, shared by everything that sits on it. */
export interface HeadFrame {
  face: FaceParams;
  /** The head unit, and the half-width, which is larger on broad heads. */
  v: number;
  D: number;
  /** Height of the head's centre above its bone. */
  Hc: number;
  /** Depth of the face at a point, in the bone's space. */
  zs: (x: number, y: number) => number;
}

/**
 * Leaves out the part of a skull that lies well under hair or a helmet: a third of the head's triangles. Helmets reach
 * `deeper` than hair.
 */
function openSkull(head: BufferGeometry, { v, Hc }: HeadFrame, deeper: number): void {
  const position = head.getAttribute("position");
  const hidden = Array.from({ length: position.count }, (_, i) => {
    const angle = Math.abs(Math.atan2(position.getX(i), position.getZ(i)));
    const y = (position.getY(i) - Hc) / (1.12 * v) + deeper;
    return y > lerp(lerp(0.64, 0.12, smoothstep(0.75, 1.3, angle)), -0.16, smoothstep(1.5, 2.3, angle));
  });
  const { array = [] } = head.index ?? {};
  const seen: number[] = [];
  for (let i = 0; i < array.length; i += 3) {
    const [a, b, c] = [array[i] as number, array[i + 1] as number, array[i + 2] as number];
    if (!hidden[a] || !hidden[b] || !hidden[c]) seen.push(a, b, c);
  }
  head.setIndex(seen);
}

function addNeck(s: Sculpt): void {
  const k = s.P.bulk * (s.female ? 0.8 : 1);
  const neck: BodyRing[] = [
    [-0.02, 0.088 * k, 0.07 * k],
    [0.025, 0.064 * k, 0.061 * k],
    [0.06, 0.055 * k, 0.059 * k],
    [0.1, 0.053 * k, 0.061 * k, { z: -0.004 }],
    [0.15, 0.053 * k, 0.064 * k, { z: -0.014 }],
  ];
  s.put("neck", upright(s, neck, 14), {
    ...s.bare,
    // It turns with the head, and lies in the chin's shadow.
    bend: { head: (_x, y) => smoothstep(0.03, 0.13, y) },
    paint: (color, _x, y) => color.multiplyScalar(1 - 0.3 * smoothstep(0.03, 0.1, y)),
  });
}

export function addHead(s: Sculpt): HeadFrame {
  const { shapes, put, P } = s;
  const v = 0.115 * P.headS * (s.female ? 0.96 : 1);
  const D = s.orcish ? v * 1.08 : v;
  const Hc = 1.08 * v;
  const face = faceOf(s);
  addNeck(s);
  const head = shapes
    .head(face)
    .scale(D, 1.12 * v, 1.05 * v)
    .translate(0, Hc, 0.015);
  const frame: HeadFrame = { face, v, D, Hc, zs: depthProbe(head) };
  if (hidesSkull(s)) openSkull(head, frame, s.helm ? 0.1 : 0);
  put("head", head, { ...s.bare, paint: complexion(s, frame) });
  const mood = moodOf(s);
  addEyes(s, frame, mood);
  addBrows(s, frame, mood);
  addMouth(s, frame);
  if (!s.helm) addEars(s, frame);
  return frame;
}

/** Warm cheeks, lips, shaded sockets and jaw: a face reads from ten steps away by these, not by its shape. */
function complexion(s: Sculpt, { face, v, D, Hc }: HeadFrame): NonNullable<Sculpt["bare"]["paint"]> {
  const living = s.kind !== "zombie";
  const stubble = s.kind === "human" && !s.female;
  const blush = new Color(living ? 0xc0503a : 0x4a5a40);
  const beard = new Color(s.hair);
  const lips = new Color(s.skin).multiply(new Color(s.female ? 0xd8786c : s.kind === "human" ? 0xcf9c8c : 0x9a8a80));
  const { noseLen = 1, noseWide = 0.1, smile = 0 } = face;
  const tip = 0.02 - 0.3 * noseLen;
  const fine = s.shapes.detail >= 1;
  return (color, px, py, pz) => {
    const x = Math.abs(px / D);
    const y = (py - Hc) / (1.12 * v);
    if (pz < 0) return;
    const cheek = gaussFalloff((x - 0.42) ** 2 + (y + 0.16) ** 2, 0.15);
    const nose = gaussFalloff(x ** 2 + (y - tip) ** 2, 0.08);
    color.lerp(blush, 0.15 * cheek + 0.14 * nose);
    if (stubble) color.lerp(beard, 0.13 * smoothstep(-0.3, -0.5, y) * smoothstep(0.75, 0.5, x));
    const socket = gaussFalloff((x - 0.27) ** 2 + 1.5 * (y - 0.12) ** 2, 0.12);
    // Beside the bridge, under the tip, and where the cheek meets the lips.
    const beside =
      gaussFalloff((x - noseWide - 0.05) ** 2, 0.035) * smoothstep(tip - 0.1, tip, y) * smoothstep(0.2, 0, y);
    const under = gaussFalloff((x - 0.6 * noseWide) ** 2 + (y - tip + 0.085) ** 2, 0.024);
    const shadow = (living ? 0.18 : 0.45) * socket + 0.16 * beside + (fine ? 0.26 : 0.18) * under;
    color.multiplyScalar((1 - shadow) * (1 - 0.25 * smoothstep(-0.75, -1, y)));
    const bow = 1 - (x / 0.21) ** 2;
    if (bow <= 0) return;
    const up = y - MOUTH - smile * (x / 0.22) ** 2;
    const rim = (up > 0 ? 0.08 : 0.084) * bow ** 0.6;
    if (!fine && s.kind !== "human") return;
    color.lerp(lips, (fine ? 1 : 0.45) * smoothstep(rim, 0.6 * rim, Math.abs(up)));
    if (fine && Math.abs(up) < 0.014) color.multiplyScalar(0.32);
  };
}

function addBrows(s: Sculpt, { v, D, Hc, zs }: HeadFrame, mood: Expression): void {
  const color = luminance(s.hair) > 0.3 ? shade(s.hair, 0.55) : s.hair;
  for (const side of [-1, 1]) {
    const ring = (at: number, up: number, thick: number): Ring => {
      const x = at * side * D;
      const y = Hc + (0.27 + up) * 1.12 * v;
      return { p: [x, y, zs(x, y) - 0.004 * v], rx: thick * v * mood.brow, rz: 0.022 * v, n: 2 };
    };
    const rings = [
      ring(0.11, -0.2 * mood.frown, 0.026),
      ring(0.24, 0.015, 0.031),
      ring(0.37, 0.035 + 0.06 * mood.frown, 0.025),
      ring(0.49, -0.01 + 0.08 * mood.frown, 0.004),
    ];
    s.put("head", s.shapes.loft(s.shapes.thin(rings, 2), { seg: 5, front: [0, 0, 1], caps: [false, false] }), {
      ...s.locks,
      color,
    });
  }
}

/** The line between the lips, where the head's own grid is too coarse to show it, and what does not fit in: tusks, fangs. */
function addMouth(s: Sculpt, { face, v, D, Hc, zs }: HeadFrame): void {
  const { shapes, put, kind, orcish } = s;
  const y0 = Hc + MOUTH * 1.12 * v;
  if (shapes.detail < 1) {
    const wide = orcish || kind === "goblin" ? 0.3 : 0.19;
    const line = [-1, -0.5, 0, 0.5, 1].map((at) => {
      const x = at * wide * D;
      const y = y0 + (face.smile ?? 0) * at * at * 1.12 * v;
      return new Vector3(x, y, zs(x, y) + 0.012 * v);
    });
    const outward = line.map(({ x }) => new Vector3(x, 0, 0.8 * v).normalize());
    put("head", bandGeometry(line, outward, (kind === "zombie" ? 0.035 : 0.017) * v), {
      ...s.bare,
      color: new Color(s.skin).multiply(new Color(0x6a3a34)),
    });
  }
  const ivory = { q: SKIN, color: 0xe4dcc0 } as const;
  for (const side of [-1, 1]) {
    if (orcish) {
      // They grow from the lower jaw and lie on the upper lip.
      const x = 0.22 * side * v;
      const tusk: Ring[] = [
        { p: [x, y0 - 0.05 * v, zs(x, y0 - 0.05 * v) - 0.02 * v], rx: 0.055 * v, rz: 0.05 * v },
        { p: [x * 1.2, y0 + 0.08 * v, zs(x, y0) + 0.05 * v], rx: 0.045 * v, rz: 0.045 * v },
        { p: [x * 1.3, y0 + 0.24 * v, zs(x, y0) + 0.04 * v], rx: 0.006 * v, rz: 0.006 * v },
      ];
      put("head", shapes.loft(tusk, { seg: 7, caps: [false, false] }), ivory);
    } else if (kind === "goblin") {
      for (const [out, size] of [
        [0.1, 1],
        [0.2, 0.75],
      ] as const) {
        const x = out * side * v;
        put("head", shapes.cone(0.035 * v, 0.13 * size * v, 5), {
          ...ivory,
          pos: [x, y0 - 0.05 * v, zs(x, y0) + 0.02 * v],
          rot: [Math.PI, 0, 0],
        });
      }
    }
  }
}

function addEars(s: Sculpt, { v, D, Hc }: HeadFrame): void {
  const { shapes, put } = s;
  for (const side of [-1, 1]) {
    if (s.kind === "goblin" || s.orcish) {
      // Leaf-shaped and swept back: a goblin's are as long as its head is wide.
      const k = s.orcish ? 0.48 : 1;
      const root = s.orcish ? 0.86 : 0.74;
      const ear = [
        [0, -0.02, -0.02, 0.16, 0.07],
        [0.41, 0.12, -0.12, 0.25, 0.05],
        [0.96, 0.34, -0.36, 0.14, 0.035],
        [1.36, 0.5, -0.55, 0.01, 0.01],
      ] as const;
      const rings = ear.map(([x, y, z, rx, rz]) => ({
        p: [side * (root + k * x) * v, Hc + (k * y + 0.02) * v, k * z * v] as const,
        rx: rx * Math.sqrt(k) * v,
        rz: rz * v,
      }));
      put("head", shapes.loft(rings, { seg: 7 }), {
        ...s.bare,
        paint: (color, x) => color.multiplyScalar(0.75 + 0.12 * (Math.abs(x) / v)),
      });
      continue;
    }
    put("head", earGeometry(s, side), {
      ...s.bare,
      color: shade(s.skin, 0.97),
      pos: [0.76 * side * D, Hc + 0.02 * v, -0.03 * v],
      rot: [-0.12, -0.3 * side, -0.08 * side],
      scale: [0.1 * v, 0.215 * v, 0.135 * v],
      paint: (color, px, py, pz) => {
        const off = Math.hypot((py - Hc - 0.02 * v) / 0.2, (pz + 0.02 * v) / 0.13) / v;
        if (px * side > 0.77 * D) color.multiplyScalar(0.62 + 0.38 * smoothstep(0.3, 0.75, off));
      },
    });
  }
}

/** An ear of radius 1 that stands out toward its side: a rim round a hollow, narrow at the lobe. */
function earGeometry({ shapes }: Sculpt, side: number): BufferGeometry {
  const ear = shapes.ball(1, 10, 7);
  const position = ear.getAttribute("position");
  for (let i = 0; i < position.count; i++) {
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    const hollow = smoothstep(0.85, 0.4, Math.hypot(0.9 * y, z - 0.1));
    position.setXYZ(i, x * side > 0 ? x * (1 - 0.9 * hollow) : x, y, z * (1 + 0.25 * y));
  }
  ear.computeVertexNormals();
  return ear;
}
