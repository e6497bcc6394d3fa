/*
 * Builds a skinned mesh of one triangle in memory, packs it with `compact`, writes it as binary
 * and reads it back through the game's own loader, then compares its attributes with the source
 * rows. `compact` changes the document in place. Packing may reorder corners, so each is first
 * found again by its x, which differs for all three.
 */
import { Document } from "@gltf-transform/core";
import type { Mesh } from "three";
import { expect, it } from "vitest";
import { makeModelLoader } from "../../client/src/render/assets/model-loader";
import { compact, modelIO } from "./compact";

it("packs a body, and the game's loader gives plain floats again", async () => {
  const document = new Document();
  const buffer = document.createBuffer();
  const rows = {
    POSITION: ["VEC3", [0.1, 1.7, -0.2, 0.4, 1.2, 0, -0.3, 0.9, 0.5]],
    NORMAL: ["VEC3", [0, 1, 0, 0.6, 0, 0.8, -1, 0, 0]],
    TEXCOORD_0: ["VEC2", [0, 0.25, 1, 0.5, 0.75, 1]],
    // Beyond the edge of a picture that repeats.
    TEXCOORD_1: ["VEC2", [-2.5, 0, 3, 0, 1, 1]],
    COLOR_0: ["VEC3", [1, 0.5, 0, 0.2, 0.4, 0.6, 0, 0, 1]],
    WEIGHTS_0: ["VEC4", [0.333, 0.333, 0.334, 0, 1, 0, 0, 0, 0, 0.5, 0.5, 0]],
  } as const;
  const primitive = document.createPrimitive();
  for (const [name, [type, values]] of Object.entries(rows))
    primitive.setAttribute(
      name,
      document.createAccessor().setType(type).setArray(Float32Array.from(values)).setBuffer(buffer),
    );
  // Four bone numbers for each corner, in the order of `WEIGHTS_0`; all are small enough for the
  // bytes that `compact` makes of them.
  const joints = Uint16Array.from([0, 1, 2, 0, 2, 0, 0, 0, 1, 2, 0, 0]);
  primitive.setAttribute("JOINTS_0", document.createAccessor().setType("VEC4").setArray(joints).setBuffer(buffer));
  primitive.setIndices(
    document
      .createAccessor()
      .setArray(Uint16Array.from([0, 1, 2]))
      .setBuffer(buffer),
  );
  document.createScene().addChild(document.createNode("a").setMesh(document.createMesh().addPrimitive(primitive)));

  await compact(document);
  const bytes = await (await modelIO()).writeBinary(document);
  // The copy has a buffer of just these bytes, while the buffer beneath a view may be larger.
  const { scene } = await (await makeModelLoader()).parseAsync(new Uint8Array(bytes).buffer, "");
  const { attributes, index } = (scene.getObjectByName("a") as Mesh).geometry;
  const names = {
    position: "POSITION",
    normal: "NORMAL",
    uv: "TEXCOORD_0",
    uv1: "TEXCOORD_1",
    color: "COLOR_0",
  } as const;
  // Corners may change their order; what belongs together stays together.
  const order = [0, 1, 2].map((corner) =>
    [0, 1, 2].findIndex((i) => Math.abs(attributes["position"]!.getX(i) - rows.POSITION[1][corner * 3]!) < 0.001),
  );
  for (const [name, source] of Object.entries({ ...names, skinWeight: "WEIGHTS_0" } as const)) {
    const { array, itemSize } = attributes[name]!;
    expect(array, name).toBeInstanceOf(Float32Array);
    // The tolerance leaves room for rounding to bytes: weights of 0.5 and 0.5 both become 128,
    // levelling takes one from the first, and 127 / 255 = 0.498 comes back.
    for (const [corner, at] of order.entries())
      for (let k = 0; k < itemSize; k++)
        expect(Math.abs(array[at * itemSize + k]! - rows[source][1][corner * itemSize + k]!), name).toBeLessThan(0.005);
  }
  // Bone numbers must match exactly, since the next number is another bone.
  for (const [corner, at] of order.entries())
    expect([...attributes["skinIndex"]!.array.slice(at * 4, at * 4 + 4)]).toEqual([
      ...joints.slice(corner * 4, corner * 4 + 4),
    ]);
  expect(index!.count).toBe(3);
});
