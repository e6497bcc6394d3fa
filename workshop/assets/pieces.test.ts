/** Opens the committed scenery files: what the game asks for must be in them, under its name and in its size. */
import { existsSync, readFileSync, statSync } from "node:fs";
import { getBounds, type Node, NodeIO, type Primitive } from "@gltf-transform/core";
import { EXTTextureWebP } from "@gltf-transform/extensions";
import { describe, expect, it } from "vitest";
import { REGION_KITS, SCENERY_FILES } from "./pieces";

/**
 * Relative to the working directory, so the files are found only when the tests run from the
 * folder that holds client/.
 */
const ASSETS = "client/public/assets";
const io = new NodeIO().registerExtensions([EXTTextureWebP]);
/**
 * The light copy keeps the file's path below leve/: path("picos/picos_posto", true) gives
 * client/public/assets/leve/picos/picos_posto.glb.
 */
const path = (file: string, light = false): string => `${ASSETS}/${light ? "leve/" : ""}${file}.glb`;
/**
 * A file of the table that is not on the disk is passed over instead of failing. Only the full
 * file is looked for here, so a full file without its light copy fails in the tests that read
 * both.
 */
const shipped = Object.keys(SCENERY_FILES).filter((file) => existsSync(path(file)));

async function read(file: string, light = false) {
  const document = await io.read(path(file, light));
  const nodes = document.getRoot().listNodes();
  const primitives = (node: Node): Primitive[] => {
    const own: Primitive[] = [];
    // The walk begins with the node itself and goes down to every depth, so a flame or a crown
    // counts toward its piece.
    node.traverse((child) => own.push(...(child.getMesh()?.listPrimitives() ?? [])));
    return own;
  };
  // Three indices make a triangle. A primitive without indices would count as nothing, which is
  // why the merge test below insists on them.
  const triangles = (node: Node): number =>
    primitives(node).reduce((sum, one) => sum + (one.getIndices()?.getCount() ?? 0) / 3, 0);
  return { document, nodes, primitives, triangles, tops: document.getRoot().listScenes()[0]!.listChildren() };
}

describe.each(shipped)("%s", (file) => {
  const specs = SCENERY_FILES[file]!;

  it("holds every piece once, in its size and within its triangles", async () => {
    const { tops, triangles } = await read(file);
    // Both lists are sorted but keep repeats, so a missing, a surplus and a doubled piece all
    // fail.
    expect(tops.map((node) => node.getName()).sort()).toEqual(Object.keys(specs).sort());
    for (const node of tops) {
      const name = node.getName();
      const { size, triangles: limit, inside = [] } = specs[name]!;
      const { min, max } = getBounds(node);
      for (const [axis, wanted] of size.entries()) {
        if (wanted === null) continue;
        // A rock with half a width of 2.4 should be 4.8 wide: 5.5 gives 1.15 and passes, 5.8 gives
        // 1.21 and fails.
        const share = (max[axis]! - min[axis]!) / wanted;
        expect(Math.abs(share - 1), `${name}, axis ${axis}: ${(share * wanted).toFixed(2)} for ${wanted}`).toBeLessThan(
          0.2,
        );
      }
      expect(triangles(node), name).toBeLessThanOrEqual(limit);
      const names: string[] = [];
      node.traverse((child) => names.push(child.getName()));
      expect(names, name).toEqual(expect.arrayContaining([...inside]));
    }
  });

  it("can be merged: plain floats, one material a mesh, no colours", async () => {
    const { document } = await read(file);
    for (const mesh of document.getRoot().listMeshes()) {
      expect(mesh.listPrimitives(), mesh.getName()).toHaveLength(1);
      const [primitive] = mesh.listPrimitives();
      // The match is exact: a colour, a tangent or a second set of texture coordinates fails too.
      expect(primitive!.listSemantics().sort()).toEqual(["NORMAL", "POSITION", "TEXCOORD_0"]);
      for (const attribute of primitive!.listAttributes()) expect(attribute.getComponentType()).toBe(5126);
      expect(primitive!.getIndices()).not.toBeNull();
    }
  });

  it("has a light copy with no other names and fewer triangles", async () => {
    const [full, light] = [await read(file), await read(file, true)];
    const names = (nodes: Node[]) => nodes.map((node) => node.getName()).sort();
    expect(names(light.nodes)).toEqual(names(full.nodes));
    for (const node of light.tops) {
      // The names were found equal just above, so a twin is expected. An equal count passes here,
      // since a plain piece may have nothing to spare; the real saving is asked of the total
      // below.
      const twin = full.tops.find((top) => top.getName() === node.getName())!;
      expect(light.triangles(node), node.getName()).toBeLessThanOrEqual(full.triangles(twin));
    }
  });
});

it("keeps the light copies below three fifths of the triangles", async () => {
  const count = async (light: boolean): Promise<number> => {
    let sum = 0;
    for (const file of shipped) {
      const { tops, triangles } = await read(file, light);
      for (const node of tops) sum += triangles(node);
    }
    return sum;
  };
  expect(await count(true)).toBeLessThan(0.6 * (await count(false)));
});

// A region is weighed only when all its kits are there. A kit that two regions share counts in
// full for both.
it.each(Object.entries(REGION_KITS).filter(([, kits]) => kits.every((kit) => shipped.includes(kit))))(
  "keeps the kits of %s within their weight",
  (_, kits) => {
    const bytes = (light: boolean) => kits.reduce((sum, kit) => sum + statSync(path(kit, light)).size, 0);
    expect(bytes(false)).toBeGreaterThan(1_000_000);
    expect(bytes(false)).toBeLessThanOrEqual(3_145_728);
    expect(bytes(true)).toBeLessThanOrEqual(700_000);
  },
);

it("lists every picture of the bag that is there, and no other", () => {
  const list = `${ASSETS}/icones/manifest.json`;
  if (!existsSync(list)) return;
  const { ids } = JSON.parse(readFileSync(list, "utf8")) as { ids: string[] };
  // Comparing the ids without a file to an empty list makes a failure print their names.
  expect(ids.filter((id) => !existsSync(`${ASSETS}/icones/${id}.webp`))).toEqual([]);
  expect(new Set(ids).size).toBe(ids.length);
});
