import { existsSync, statSync } from "node:fs";
import type { Primitive } from "@gltf-transform/core";
import { describe, expect, it } from "vitest";
import { modelIO } from "../compact";
import { BODY_JOBS } from "../models";
import { humanSkeleton, PROPORTIONS } from "./skeletons";

/** Where bodies lie that are looked at before they go into the game: `npm run assets -- NAME --out FOLDER`. */
const PLACE = process.env["TESSMAR_BODIES"] ?? "client/public/assets";

const KILOBYTE = 1024;

const rows = (primitive: Primitive, name: string): number[][] => {
  const accessor = primitive.getAttribute(name)!;
  return Array.from({ length: accessor.getCount() }, (_, i) => accessor.getElement(i, []));
};

describe.each(Object.entries(BODY_JOBS))("%s", (_, { file, sex, rounded, meshes, limits }) => {
  const full = `${PLACE}/${file}.glb`;
  it.skipIf(!existsSync(full)).each([
    [full, limits.triangles, limits.kilobytes],
    [`${PLACE}/leve/${file}.glb`, limits.triangles * 0.6, limits.kilobytes / 2],
  ])("%s holds what the game looks for", async (path, triangles, kilobytes) => {
    const root = (await (await modelIO()).read(path)).getRoot();
    const worn = root.listNodes().filter((node) => node.getMesh());
    expect(worn.map((node) => node.getName()).sort()).toEqual([...meshes].sort());

    const { bones } = humanSkeleton(PROPORTIONS[sex], rounded);
    for (const node of root.listNodes().filter((node) => !node.getMesh())) {
      const bone = bones[node.getName()]!;
      const apart = node.getTranslation().map((value, i) => Math.abs(value - bone.position.toArray()[i]!));
      expect(Math.max(...apart), node.getName()).toBeLessThan(0.0001);
    }

    let count = 0;
    for (const node of worn) {
      expect(node.getSkin(), node.getName()).toBeTruthy();
      const [primitive, ...more] = node.getMesh()!.listPrimitives();
      expect(more).toEqual([]);
      count += primitive!.getIndices()!.getCount() / 3;
      for (const weights of rows(primitive!, "WEIGHTS_0"))
        expect(weights.reduce((sum, weight) => sum + weight, 0)).toBeCloseTo(1, 3);
      // Hands hang on hands: a corner follows a bone of its own side.
      const joints = node.getSkin()!.listJoints();
      const places = rows(primitive!, "POSITION");
      for (const [i, [joint]] of rows(primitive!, "JOINTS_0").entries()) {
        const side = /_([lr])$/.exec(joints[joint!]!.getName())?.[1];
        const x = places[i]![0]!;
        if (side && Math.abs(x) > 0.01) expect(x > 0 ? "l" : "r").toBe(side);
      }
    }
    expect(count).toBeLessThanOrEqual(triangles);
    expect(statSync(path).size / KILOBYTE).toBeLessThanOrEqual(kilobytes);
  });
});
