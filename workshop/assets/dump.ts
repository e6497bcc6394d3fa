import { readFileSync } from "node:fs";
import { join } from "node:path";
import { Accessor, Document, type Material, type Node, type Primitive } from "@gltf-transform/core";

/** One array of the workshop's dump: `count` rows of `width` numbers. */
interface DumpArray {
  at: number;
  count: number;
  width: number;
  type: "f4" | "u2" | "u4";
}

/** What a material is made of: baked pictures by map, and how it is drawn. */
export interface DumpMaterial {
  colour?: string;
  relief?: string;
  surface?: string;
  glow?: string;
  /** Leaves cut out of their picture. */
  cutout?: boolean;
  /** Seen from behind as well. */
  twosided?: boolean;
  /** Without a surface map. */
  rough?: number;
  metal?: number;
  /** Without a colour map: linear red, green and blue. */
  tint?: [number, number, number];
}

/** What workshop.py writes beside its pictures: see `Dump` there. */
export interface DumpBook {
  nodes: {
    name: string;
    at: [number, number, number];
    parent: number | null;
    mesh: number | null;
    extras: Record<string, unknown>;
  }[];
  meshes: { material: string; attributes: Record<string, DumpArray>; indices: DumpArray }[];
  materials: Record<string, DumpMaterial>;
  /** Of skinned meshes: the bones that `JOINTS_0` counts. */
  bones?: string[];
}

const ARRAYS = { f4: Float32Array, u2: Uint16Array, u4: Uint32Array };
const WIDTHS = [Accessor.Type.SCALAR, Accessor.Type.SCALAR, Accessor.Type.VEC2, Accessor.Type.VEC3, Accessor.Type.VEC4];

/** The same model made twice differs in the last bit of its positions: without rounding each run would be a change. */
const GRAIN = 10_000;

/** A dump as a document with one scene and no pictures yet; whoever adds skins and clips finds nodes by name. */
export function readDump(folder: string): { document: Document; book: DumpBook; materials: Map<string, Material> } {
  const book = JSON.parse(readFileSync(join(folder, "model.json"), "utf8")) as DumpBook;
  const bytes = readFileSync(join(folder, "model.bin"));
  const document = new Document();
  const buffer = document.createBuffer();

  const accessor = ({ at, count, width, type }: DumpArray, name: string): Accessor => {
    const Numbers = ARRAYS[type];
    const length = count * width;
    const start = bytes.byteOffset + at;
    let values = new Numbers(bytes.buffer.slice(start, start + length * Numbers.BYTES_PER_ELEMENT));
    if (type === "f4") values = values.map((value: number) => Math.round(value * GRAIN) / GRAIN || 0);
    if (name === "indices" && values.every((value: number) => value < 65_535)) values = Uint16Array.from(values);
    return document.createAccessor(name).setBuffer(buffer).setType(WIDTHS[width]!).setArray(values);
  };

  const materials = new Map(Object.keys(book.materials).map((name) => [name, document.createMaterial(name)]));
  const primitives = book.meshes.map((mesh): Primitive => {
    const primitive = document.createPrimitive().setMaterial(materials.get(mesh.material) ?? null);
    for (const [name, array] of Object.entries(mesh.attributes)) primitive.setAttribute(name, accessor(array, name));
    return primitive.setIndices(accessor(mesh.indices, "indices"));
  });

  const scene = document.createScene();
  const nodes: Node[] = [];
  for (const { name, at, parent, mesh, extras } of book.nodes) {
    const node = document.createNode(name).setTranslation(at).setExtras(extras);
    if (mesh !== null) node.setMesh(document.createMesh(name).addPrimitive(primitives[mesh]!));
    if (parent === null) scene.addChild(node);
    else nodes[parent]!.addChild(node);
    nodes.push(node);
  }
  return { document, book, materials };
}
