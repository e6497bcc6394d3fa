/*
 * Opens packed bodies from disk and holds them against the jobs and the skeleton they are built
 * from: names, places of bones, skin weights, sides and sizes. A second group samples the shirt's
 * dye mask at the corners of the full and of the light copy and compares the answers. Tests whose
 * main file is absent are skipped.
 */
import { existsSync, statSync } from "node:fs";
import type { Primitive } from "@gltf-transform/core";
import sharp from "sharp";
import { describe, expect, it } from "vitest";
import { modelIO } from "../compact";
import { BODY_JOBS } from "../models";
import { humanSkeleton, PROPORTIONS } from "./skeletons";

/** Where bodies lie that are looked at before they go into the game: `npm run assets -- NAME --out FOLDER`. */
const PLACE = process.env["TESSMAR_BODIES"] ?? "client/public/assets";

const KILOBYTE = 1024;

/**
 * One array for each corner, so that rows of different attributes match by index.
 */
const rows = (primitive: Primitive, name: string): number[][] => {
  const accessor = primitive.getAttribute(name)!;
  return Array.from({ length: accessor.getCount() }, (_, i) => accessor.getElement(i, []));
};

describe.each(Object.entries(BODY_JOBS))("%s", (_, { file, sex, rounded, meshes, limits }) => {
  const full = `${PLACE}/${file}.glb`;
  // Just the full file decides whether to skip: where it exists, its light copy must exist too,
  // with at most 0.6 of the triangles and half the kilobytes.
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
      // Both places are relative to the parent bone, so they compare without world matrices; a
      // tenth of a millimetre is allowed.
      const apart = node.getTranslation().map((value, i) => Math.abs(value - bone.position.toArray()[i]!));
      expect(Math.max(...apart), node.getName()).toBeLessThan(0.0001);
    }

    let count = 0;
    for (const node of worn) {
      expect(node.getSkin(), node.getName()).toBeTruthy();
      // The checks below read one primitive, so a second one would escape them and the count.
      const [primitive, ...more] = node.getMesh()!.listPrimitives();
      expect(more).toEqual([]);
      count += primitive!.getIndices()!.getCount() / 3;
      for (const weights of rows(primitive!, "WEIGHTS_0"))
        expect(weights.reduce((sum, weight) => sum + weight, 0)).toBeCloseTo(1, 3);
      // Hands hang on hands: a corner follows a bone of its own side.
      const joints = node.getSkin()!.listJoints();
      const places = rows(primitive!, "POSITION");
      // The numbers in JOINTS_0 are places in the skin's own list of joints, not in the document's
      // list of nodes. The first of a corner's joints is the one tested.
      for (const [i, [joint]] of rows(primitive!, "JOINTS_0").entries()) {
        const side = /_([lr])$/.exec(joints[joint!]!.getName())?.[1];
        const x = places[i]![0]!;
        // Left is where x is positive. Within 1 cm of the middle either side will do, and bones
        // without a side pass.
        if (side && Math.abs(x) > 0.01) expect(x > 0 ? "l" : "r").toBe(side);
      }
    }
    expect(count).toBeLessThanOrEqual(triangles);
    expect(statSync(path).size / KILOBYTE).toBeLessThanOrEqual(kilobytes);
  });
});

describe.each([
  ["base_male_mpfb", "roupa_tinge_mpfb"],
  ["base_female_mpfb", "roupa_tinge_f_mpfb"],
])("the dye of %s", (body, mask) => {
  it.skipIf(!existsSync(`${PLACE}/chars/${mask}.webp`))("lies on the light copy as on the full body", async () => {
    const picture = sharp(`${PLACE}/chars/${mask}.webp`).greyscale().raw();
    const { data, info } = await picture.toBuffer({ resolveWithObject: true });
    /** The shirt's corners, and whether each is dyed. */
    const shirt = async (folder: string): Promise<[place: number[], dyed: boolean][]> => {
      const root = (await (await modelIO()).read(`${PLACE}/${folder}${body}.glb`)).getRoot();
      const mesh = root
        .listNodes()
        .find((node) => node.getName() === "Roupa_camisa")!
        .getMesh()!;
      const [primitive] = mesh.listPrimitives();
      // A coordinate of 1 would fall one dot outside: with 512 dots it gives 512, which is cut to
      // 511. Width serves for both directions, so the mask has to be square.
      const at = (value: number): number => Math.min(info.width - 1, Math.floor(value * info.width));
      const uv = rows(primitive!, "TEXCOORD_0");
      return rows(primitive!, "POSITION").map((place, i) => {
        const [u, v] = uv[i] as [number, number];
        return [place, data[(at(v) * info.width + at(u)) * info.channels]! > 127];
      });
    };
    const [full, light] = [await shirt("chars/"), await shirt("leve/chars/")];
    let agree = 0;
    for (const [place, dyed] of light) {
      const apart = (other: number[]): number => Math.hypot(...other.map((value, i) => value - place[i]!));
      // The copies have different corners, so each light one is matched with the nearest full one
      // by distance, not by index.
      const near = full.reduce((best, one) => (apart(one[0]) < apart(best[0]) ? one : best));
      if (near[1] === dyed) agree++;
    }
    expect(agree / light.length).toBeGreaterThan(0.85);
  });
});
