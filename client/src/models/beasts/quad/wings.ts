import { type BufferAttribute, type BufferGeometry, Color, DoubleSide, Group, Mesh, Vector3 } from "three";
import { atlasPart } from "../../../render/geometry/atlas-part";
import { mergeGeos } from "../../../render/geometry/merge";
import { tubeGeometry } from "../../../render/geometry/shapes";
import { surface } from "../../../render/geometry/surface";
import { blend, shade } from "../../people/sculpt";
import { bodyMaterial } from "../../shared";
import type { Model } from "../../types";
import type { Palette } from "./shapes";

/** Root, wrist, the ends of the fingers from the leading edge backward, and where the skin meets the flank. */
const POINTS = [
  [0, 0, 0],
  [1.1, 0.5, -0.2],
  [2.4, 0.3, -0.6],
  [2.2, -0.2, -1.3],
  [1.4, -0.1, -1.6],
  [0.7, -0.05, -1.4],
  [0, 0, -0.9],
] as const;

const wings = new Map<string, BufferGeometry>();

/** Rows and columns of one panel of skin. */
const GRID = 4;

const _out = new Vector3();

/** A surface over a grid, `at` giving its points for 0 to 1 across and along. */
function patch(across: number, along: number, at: (u: number, v: number, out: Vector3) => Vector3): BufferGeometry {
  const position: number[] = [];
  const uv: number[] = [];
  const index: number[] = [];
  for (let i = 0; i <= across; i++) {
    for (let j = 0; j <= along; j++) {
      position.push(...at(i / across, j / along, _out).toArray());
      uv.push(0.9 * (i / across), 0.9 * (j / along));
      if (i === across || j === along) continue;
      const a = i * (along + 1) + j;
      const b = a + along + 1;
      index.push(a, b, a + 1, b, b + 1, a + 1);
    }
  }
  return surface(position, uv, index);
}

/** Colours a finished part from one end of its `v` coordinate to the other. */
function fade(part: BufferGeometry, source: BufferGeometry, from: Color, to: Color): BufferGeometry {
  const flat = source.toNonIndexed().getAttribute("uv");
  const color = part.getAttribute("color") as BufferAttribute;
  const ink = new Color();
  for (let i = 0; i < color.count; i++) {
    ink.lerpColors(from, to, Math.min(1, flat.getY(i) / 0.9) ** 1.5);
    color.setXYZ(i, ink.r, ink.g, ink.b);
  }
  return part;
}

/** Skin between two fingers: it sags, and its free edge is drawn in between their tips. */
function panel(wrist: Vector3, a: Vector3, b: Vector3): BufferGeometry {
  const end = new Vector3();
  return patch(GRID, GRID, (u, v, out) => {
    const slack = Math.sin(Math.PI * u);
    end.lerpVectors(a, b, u);
    out.lerpVectors(wrist, end, v * (1 - 0.2 * slack * v));
    out.y -= 0.13 * slack * v;
    return out;
  });
}

function batWing(points: readonly Vector3[], palette: Palette): BufferGeometry[] {
  const [root, wrist, ...ends] = points as [Vector3, Vector3, ...Vector3[]];
  const flank = ends.pop() as Vector3;
  const bone = { q: 2, color: shade(palette[2], 1.1), uvs: 0.999 } as const;
  const elbow = root
    .clone()
    .lerp(wrist, 0.5)
    .add(new Vector3(0, -0.1, -0.12));
  const pieces = [atlasPart(tubeGeometry([root, elbow, wrist], 0.1, 0.055, 7), bone)];
  for (const end of ends) {
    // Fingers bow as the wind would bend them.
    const bow = wrist
      .clone()
      .lerp(end, 0.5)
      .add(new Vector3(0, 0.08, 0));
    pieces.push(atlasPart(tubeGeometry([wrist, bow, end], 0.045, 0.01, 5), bone));
  }
  const thumb = [wrist, wrist.clone().add(new Vector3(0, 0.14, 0.1)), wrist.clone().add(new Vector3(0, 0.16, 0.26))];
  pieces.push(atlasPart(tubeGeometry(thumb, 0.04, 0.004, 5), { q: 0, color: 0xd8ccb0, rough: 0.5 }));
  const skin = { q: 0, uvs: 0.5, rough: 0.75 } as const;
  const [dark, light] = [shade(palette[0], 0.42), blend(palette[0], palette[1], 0.3)];
  const fingers = [...ends];
  for (let i = 0; i + 1 < fingers.length; i++) {
    const web = panel(wrist, fingers[i] as Vector3, fingers[i + 1] as Vector3);
    pieces.push(fade(atlasPart(web, skin), web, dark, light));
  }
  // From the last finger along the arm to the flank.
  const last = ends[ends.length - 1] as Vector3;
  const from = new Vector3();
  const to = new Vector3();
  const inner = patch(GRID, GRID, (u, v, out) => {
    from.lerpVectors(wrist, root, u);
    to.lerpVectors(last, flank, u);
    const slack = Math.sin(Math.PI * u);
    out.lerpVectors(from, to, v * (1 - 0.16 * slack * v));
    out.y -= 0.1 * slack * v;
    return out;
  });
  pieces.push(fade(atlasPart(inner, skin), inner, dark, light));
  return pieces;
}

/** One feather: a leaf from its quill to a round tip, a little hollow. */
function feather(from: Vector3, to: Vector3, wide: number): BufferGeometry {
  const along = to.clone().sub(from);
  const across = new Vector3(0, 1, 0).cross(along).normalize().multiplyScalar(wide);
  return patch(1, 3, (u, v, out) => {
    const half = [0.55, 0.95, 0.85, 0.12][Math.round(3 * v)] as number;
    out
      .copy(from)
      .addScaledVector(along, v)
      .addScaledVector(across, (2 * u - 1) * half);
    out.y -= 0.06 * v * v;
    return out;
  });
}

/** Three rows of feathers that cover each other, from the long ones of flight to the short ones of the arm. */
function birdWing(points: readonly Vector3[], side: number, palette: Palette): BufferGeometry[] {
  const [root, wrist, tip] = points as [Vector3, Vector3, Vector3];
  const look = { q: 0, rough: 0.9, uvs: 0.4 } as const;
  const arm = { ...look, color: shade(palette[0], 0.8) };
  const pieces = [atlasPart(tubeGeometry([root, wrist, tip], 0.11, 0.03, 7), arm)];
  const rows = [
    { count: 13, long: 1.25, wide: 0.2, lift: 0, from: shade(palette[0], 0.75), to: shade(palette[2], 0.8) },
    {
      count: 11,
      long: 0.72,
      wide: 0.21,
      lift: 0.03,
      from: shade(palette[0], 0.7),
      to: blend(palette[0], palette[1], 0.25),
    },
    {
      count: 10,
      long: 0.38,
      wide: 0.2,
      lift: 0.06,
      from: shade(palette[0], 0.9),
      to: blend(palette[0], palette[1], 0.6),
    },
  ];
  for (const { count, long, wide, lift, from: dark, to: light } of rows) {
    for (let i = 0; i < count; i++) {
      const t = i / (count - 1);
      const quill = t < 0.5 ? root.clone().lerp(wrist, t * 2) : wrist.clone().lerp(tip, t * 2 - 1);
      quill.y += lift;
      // The outer feathers spread like fingers.
      const spread = t ** 2.2;
      const length = long * (0.75 + 0.45 * Math.sin(Math.PI * Math.min(1, t * 1.05)) + 0.12 * spread);
      const end = quill
        .clone()
        .add(new Vector3(side * spread * 0.95 * length, -0.16 * length, -length * (1 - 0.42 * spread)));
      const leaf = feather(quill, end, wide);
      pieces.push(fade(atlasPart(leaf, look), leaf, dark, light));
    }
  }
  return pieces;
}

function wingGeometry(side: number, palette: Palette, feathered: boolean): BufferGeometry {
  const key = `${side}:${palette[0]}:${feathered}`;
  const known = wings.get(key);
  if (known) return known;
  const points = POINTS.map(([x, y, z]) => new Vector3(x * side, y, z));
  const geometry = mergeGeos(feathered ? birdWing(points, side, palette) : batWing(points, palette));
  if (!geometry) throw new Error("The pieces of a wing carry different attributes");
  geometry.userData.shared = true;
  geometry.computeBoundingSphere();
  wings.set(key, geometry);
  return geometry;
}

/** Hangs a pair of wings on the chest. The animator flaps their groups. */
export function addWings(model: Model, palette: Palette, feathered: boolean, size: number): void {
  const chest = model.bones["chest"];
  if (!chest) return;
  model.wings = [];
  for (const side of [-1, 1]) {
    const material = bodyMaterial();
    material.side = DoubleSide;
    const skin = new Mesh(wingGeometry(side, palette, feathered), material);
    skin.name = "wing";
    skin.castShadow = true;
    // Half raised, trailing edge down: a wing held flat is a line to whoever stands beside it.
    skin.rotation.set(0.3, 0, 0.25 * side);
    const g = new Group();
    g.position.set(0.35 * side * size, 0.35 * size, -0.1 * size);
    g.scale.setScalar(size);
    g.add(skin);
    chest.add(g);
    model.mats.push(material);
    model.wings.push({ g, sd: side });
  }
}
