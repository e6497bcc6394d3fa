import { BufferAttribute, type Mesh, type Object3D } from "three";
import type { MeshoptDecoder } from "three/examples/jsm/libs/meshopt_decoder.module.js";
import type { GLTFLoader } from "three/examples/jsm/loaders/GLTFLoader.js";
import { arriving } from "../../base/download";

/**
 * Files keep numbers small. The game moves and merges shapes, so they become plain floats here, each attribute by
 * itself, and joints the kind that merged bodies have.
 */
export function widenShapes(root: Object3D): void {
  root.traverse((object) => {
    const { geometry } = object as Mesh;
    if (!geometry) return;
    for (const [name, attribute] of Object.entries(geometry.attributes)) {
      const { count, itemSize, normalized, array } = attribute;
      const joints = name === "skinIndex";
      if (joints ? array instanceof Uint16Array : !normalized) continue;
      const plain = new (joints ? Uint16Array : Float32Array)(count * itemSize);
      for (let i = 0; i < count; i++)
        for (let k = 0; k < itemSize; k++) plain[i * itemSize + k] = attribute.getComponent(i, k);
      geometry.setAttribute(name, new BufferAttribute(plain, itemSize));
    }
  });
}

/** Fetched with the first packed file: those of the title are plain. */
const unpacker = {
  supported: true,
  async decodeGltfBufferAsync(...packed: Parameters<typeof MeshoptDecoder.decodeGltfBufferAsync>): Promise<Uint8Array> {
    const { MeshoptDecoder } = await arriving(import("three/examples/jsm/libs/meshopt_decoder.module.js"));
    return MeshoptDecoder.decodeGltfBufferAsync(...packed);
  },
};

/** The one reader of model files. It is only fetched when there is a model to read. */
export async function makeModelLoader(): Promise<GLTFLoader> {
  const { GLTFLoader } = await arriving(import("three/examples/jsm/loaders/GLTFLoader.js"));
  return new GLTFLoader().setMeshoptDecoder(unpacker as typeof MeshoptDecoder).register(() => ({
    name: "tessmar_plain_numbers",
    async afterRoot({ scene }) {
      widenShapes(scene);
    },
  }));
}
