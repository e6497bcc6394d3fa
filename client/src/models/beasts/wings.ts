import { BufferAttribute, BufferGeometry, DoubleSide, Group, Mesh, Vector3 } from "three";
import { atlasPart } from "../../render/geometry/atlas-part";
import { mergeGeos } from "../../render/geometry/merge";
import { tubeGeometry } from "../../render/geometry/shapes";
import { shade } from "../people/sculpt";
import { bodyMaterial } from "../shared";
import type { Model } from "../types";
import type { Palette } from "./quad-shapes";

/** Root, wrist, tip of the arm, and the ends of the fingers, for the right wing. */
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

/** The skin between the bones, as a fan with its own normals: a merge takes no piece without them. */
function membrane(points: readonly Vector3[]): BufferGeometry {
  const corners: number[] = [];
  for (let k = 1; k < points.length - 1; k++)
    for (const corner of [points[0], points[k], points[k + 1]]) corners.push(...(corner as Vector3).toArray());
  const geometry = new BufferGeometry();
  geometry.setAttribute("position", new BufferAttribute(new Float32Array(corners), 3));
  // Real coordinates: where they stand still, the bumps of the texture have no direction, and the skin glitters.
  const uv = new Float32Array((corners.length / 3) * 2);
  for (let i = 0; i < uv.length / 2; i++) {
    uv[i * 2] = Math.min(0.99, Math.abs(corners[i * 3] as number) / 3.2);
    uv[i * 2 + 1] = Math.min(0.99, Math.abs(corners[i * 3 + 2] as number) / 2.6);
  }
  geometry.setAttribute("uv", new BufferAttribute(uv, 2));
  geometry.computeVertexNormals();
  return geometry;
}

function wingGeometry(side: number, palette: Palette, feathered: boolean): BufferGeometry {
  const key = `${side}:${palette[0]}:${feathered}`;
  const known = wings.get(key);
  if (known) return known;
  const points = POINTS.map(([x, y, z]) => new Vector3(x * side, y, z));
  const [root, wrist, tip, ...fingers] = points as [Vector3, Vector3, Vector3, ...Vector3[]];
  const bone = { q: 2, color: palette[2], uvs: 0.999 } as const;
  const pieces = [atlasPart(tubeGeometry([root, wrist, tip], 0.08, 0.03, 6), bone)];
  if (feathered) {
    // Rows of long feathers from the arm backward.
    for (let i = 0; i < 13; i++) {
      const t = i / 12;
      const from = t < 0.5 ? root.clone().lerp(wrist, t * 2) : wrist.clone().lerp(tip, t * 2 - 1);
      const length = 0.85 + 0.55 * Math.sin(Math.PI * Math.min(1, t * 1.15));
      const end = from.clone().add(new Vector3(side * (0.1 + 0.6 * t), -0.42 - 0.1 * t, -length));
      const feather = membraneStrip(from, end, 0.27);
      pieces.push(
        atlasPart(feather, { q: 0, rough: 0.92, color: i % 2 ? palette[0] : shade(palette[0], 0.72), uvs: 0.999 }),
      );
    }
  } else {
    for (const finger of fingers.slice(0, 3)) {
      pieces.push(atlasPart(tubeGeometry([wrist, finger], 0.04, 0.015, 5), bone));
    }
    pieces.push(atlasPart(membrane(points), { q: 2, color: shade(palette[0], 0.7), uvs: 0.999 }));
  }
  const geometry = mergeGeos(pieces);
  if (!geometry) throw new Error("The pieces of a wing carry different attributes");
  geometry.userData.shared = true;
  geometry.computeBoundingSphere();
  wings.set(key, geometry);
  return geometry;
}

/** One feather: a leaf between two points. */
function membraneStrip(from: Vector3, to: Vector3, wide: number): BufferGeometry {
  const across = new Vector3(0, 1, 0).cross(to.clone().sub(from)).normalize().multiplyScalar(wide);
  const middle = from.clone().lerp(to, 0.65);
  return membrane([from, middle.clone().add(across), to, middle.clone().sub(across)]);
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
