/*
 * Checks made geometry by its numbers alone, without drawing: winding against normals, picture
 * coordinates against metres, bounds against the library's own, and how pieces are merged and
 * batched. Expected values come from measuring the shapes again or from the known corner order of
 * the library's primitives, so a changed order there shifts what the indices below mean.
 */
import {
  BoxGeometry,
  type BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  Group,
  Matrix4,
  MeshStandardMaterial,
  Vector3,
} from "three";
import { expect, it } from "vitest";
import { atlasPart } from "./atlas-part";
import { boundShape } from "./bounds";
import { mergeGeos, plainPart } from "./merge";
import { MeshBatcher } from "./mesh-batcher";
import { boxGeometry, gableRoofGeometry, tubeGeometry } from "./shapes";
import { EDGE_REACH } from "./upper-edges";

/**
 * Scratch vectors of `outward`, overwritten for each face.
 */
const _a = new Vector3();
const _b = new Vector3();
const _c = new Vector3();

/** Share of faces whose winding agrees with their vertex normals. */
function outward(geometry: BufferGeometry): number {
  // Without an index, every three corners in a row are one face.
  const flat = geometry.index ? geometry.toNonIndexed() : geometry;
  const p = flat.getAttribute("position");
  const n = flat.getAttribute("normal");
  let good = 0;
  for (let i = 0; i < p.count; i += 3) {
    _a.fromBufferAttribute(p, i);
    _b.fromBufferAttribute(p, i + 1).sub(_a);
    _c.fromBufferAttribute(p, i + 2).sub(_a);
    // The two edges are taken already, so `_a` can be reused for the normal. Only the first
    // corner's normal is asked, and a face without area counts as wrong.
    if (_b.cross(_c).dot(_a.fromBufferAttribute(n, i)) > 0) good++;
  }
  return good / (p.count / 3);
}

it("lays roof tiles true to size, with the courses along the ridge and their thick ends downhill", () => {
  const roof = gableRoofGeometry(7, 6, 2.4, 0.4, 2.2);
  const p = roof.getAttribute("position");
  const uv = roof.getAttribute("uv");
  const n = roof.getAttribute("normal");
  expect(outward(roof)).toBe(1);
  let seen = 0;
  for (let i = 0; i < p.count; i++) {
    if (n.getY(i) < 0.7) continue; // the slopes' upper sides
    // Corners of one face lie close together in the list, so a few neighbours are enough. Pairs
    // from opposite slopes, whose normals differ in the sign of x, are skipped next.
    for (let j = i + 1; j < Math.min(i + 6, p.count); j++) {
      if (n.getY(j) < 0.7 || n.getX(i) * n.getX(j) < 0) continue;
      const slope = Math.hypot(p.getX(i) - p.getX(j), p.getY(i) - p.getY(j));
      const ridge = Math.abs(p.getZ(i) - p.getZ(j));
      // Picture coordinates count repeats of 2.2 metres, the last argument above, so multiplying
      // by it gives metres again.
      expect(Math.abs(uv.getX(i) - uv.getX(j)) * 2.2).toBeCloseTo(ridge, 4);
      expect(Math.abs(uv.getY(i) - uv.getY(j)) * 2.2).toBeCloseTo(slope, 4);
      // The second coordinate has to grow downhill. Corners at nearly the same height have no
      // order to compare.
      if (slope > 0.1) expect(uv.getY(i) > uv.getY(j)).toBe(p.getY(i) < p.getY(j));
      seen++;
    }
  }
  // Guards against a loop that skipped every pair and so proved nothing.
  expect(seen).toBeGreaterThan(10);
});

it("keeps boxes and tubes the right way out, mirrored or not", () => {
  const tube = tubeGeometry([new Vector3(), new Vector3(0, 1, 0), new Vector3(0.4, 2, 0.3)], 0.3, 0.1);
  expect(outward(tube)).toBe(1);
  // Mirroring reverses the winding of each face, so the parts must swap corners to keep the share
  // at 1.
  const mirror = new Matrix4().makeScale(-1, 1, 1);
  expect(outward(plainPart(boxGeometry(1, 2, 3), mirror))).toBe(1);
  expect(outward(atlasPart(boxGeometry(1, 2, 3), { scale: [-1, 1, 1] }))).toBe(1);
  const end = tube.getAttribute("position");
  expect(
    Math.hypot(end.getX(end.count - 1) - 0.4, end.getY(end.count - 1) - 2, end.getZ(end.count - 1) - 0.3),
  ).toBeCloseTo(0.1);
});

it("maps atlas parts into their quadrant, also from negative coordinates", () => {
  const box = new BoxGeometry();
  const uv = box.getAttribute("uv");
  // Stretches the coordinates to -1.5..1.5 and -0.7..0, so that they span several repeats and go
  // below zero.
  for (let i = 0; i < uv.count; i++) uv.setXY(i, uv.getX(i) * 3 - 1.5, -uv.getY(i) * 0.7);
  const part = atlasPart(box, { q: 2, bone: 5, color: 0x808080 });
  const mapped = part.getAttribute("uv");
  for (let i = 0; i < mapped.count; i++) {
    // Quadrant 2 is the half below 0.5 across and above 0.5 up. A margin of about 0.01 is kept on
    // every side, and the last digits allow for rounding.
    expect(mapped.getX(i)).toBeGreaterThan(0.0099);
    expect(mapped.getX(i)).toBeLessThan(0.4901);
    expect(mapped.getY(i)).toBeGreaterThan(0.5099);
    expect(mapped.getY(i)).toBeLessThan(0.9901);
  }
  expect(part.getAttribute("skinIndex").getX(7)).toBe(5);
  expect(part.getAttribute("color").getX(0)).toBeCloseTo(0.2159, 3); // sRGB grey, in linear light
});

it("moves pieces and bounds them as the library does", () => {
  // Applied to a point, this scales first, then turns, then moves. The uneven scale matters:
  // normals moved like plain directions would no longer stand upright on their faces.
  const place = new Matrix4()
    .makeRotationX(0.7)
    .scale(new Vector3(1, 2, 0.5))
    .setPosition(3, -4, 5);
  const cone = new ConeGeometry(1, 2, 5);
  cone.clearGroups(); // no face of its own: no upper edge either
  const moved = plainPart(cone, place);
  const same = cone.clone().applyMatrix4(place);
  for (const name of ["position", "normal"])
    moved.getAttribute(name).array.forEach((v, i) => {
      expect(v).toBeCloseTo(same.getAttribute(name).array[i]!, 5);
    });
  boundShape(moved);
  same.computeBoundingSphere();
  expect(moved.boundingSphere!.center.distanceTo(same.boundingSphere!.center)).toBeLessThan(1e-5);
  expect(moved.boundingSphere!.radius).toBeCloseTo(same.boundingSphere!.radius, 5);
});

it("tells by a normal's length how far below its face's upper edge a corner lies", () => {
  const below = (part: BufferGeometry, corner: number): number => {
    const { x, y, z } = new Vector3().fromBufferAttribute(part.getAttribute("normal"), corner);
    // A normal of length 2 marks the upper edge itself, and one of length 1 a corner at least
    // `EDGE_REACH` below it, or without such an edge.
    return EDGE_REACH * (2 - Math.hypot(x, y, z));
  };
  const far = EDGE_REACH;
  const box = new BoxGeometry(1, 0.4, 3);
  // Corners of the faces +x and +y, of a box that stands as it was made, and of one that lies on its side.
  const faces = (part: BufferGeometry) => [0, 1, 2, 3, 8, 9, 10, 11].map((i) => below(part, i));
  const near = (got: number[], wanted: number[]) => got.forEach((v, i) => void expect(v).toBeCloseTo(wanted[i]!, 4));
  // The side is 0.4 high, so its lower corners read 0.4. The top looks up and has no upper edge.
  near(faces(plainPart(box)), [0, 0, 0.4, 0.4, far, far, far, far]);
  // A quarter turn makes +x the top and +y a side. The old width of 1 now stands upright, so
  // corners that had the smaller x lie 1 below the edge.
  near(faces(plainPart(box, new Matrix4().makeRotationZ(Math.PI / 2))), [far, far, far, far, 1, 0, 1, 0]);
  // Corner 0 is on the mast's top rim, yet it reads as far: so slender a thing gets no edge.
  const mast = plainPart(new CylinderGeometry(0.1, 0.1, 9, 6));
  expect(below(mast, 0)).toBeCloseTo(far, 4);
});

it("merges pieces with and without index, and refuses unlike ones", () => {
  const merged = mergeGeos([plainPart(new BoxGeometry()), plainPart(new BoxGeometry().toNonIndexed())])!;
  expect(merged.index!.count).toBe(72);
  // The first box has 24 corners, the second 36 without an index. The second's indices are shifted
  // by 24 and end at 59.
  expect(Math.max(...merged.index!.array)).toBe(24 + 36 - 1);
  const bare = new BoxGeometry();
  bare.deleteAttribute("normal");
  // Pieces must carry the same attributes. Callers get null for unlike pieces and for an empty
  // list, not an exception.
  expect(mergeGeos([new BoxGeometry(), bare])).toBeNull();
  expect(mergeGeos([])).toBeNull();
});

it("flushes one mesh per material, and nothing the second time", () => {
  const parent = new Group();
  const glow = new MeshStandardMaterial();
  glow.userData["noShadow"] = true;
  const batcher = new MeshBatcher();
  batcher.put(boxGeometry(1, 1, 1), "wood", 1, 0, 0);
  batcher.put(boxGeometry(1, 1, 1), "glow", 0, 0, 0);
  batcher.put(boxGeometry(1, 1, 1), "wood", -3, 0, 0, 1, 2);
  const made = batcher.flush(parent, { wood: new MeshStandardMaterial(), glow });
  expect(Object.keys(made)).toEqual(["wood", "glow"]);
  expect([made["wood"]!.castShadow, made["glow"]!.castShadow]).toEqual([true, false]);
  // Two boxes of 36 indices each share the one mesh.
  expect(made["wood"]!.geometry.index!.count).toBe(72);
  // The first flush emptied the batcher, so no material is needed here and the parent keeps its
  // two meshes.
  expect(batcher.flush(parent, {})).toEqual({});
  expect(parent.children).toHaveLength(2);
});
