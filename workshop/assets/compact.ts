import { type Accessor, type Document, Logger, NodeIO, VertexLayout } from "@gltf-transform/core";
import { EXTMeshoptCompression, EXTTextureWebP, KHRMeshQuantization } from "@gltf-transform/extensions";
import { reorder } from "@gltf-transform/functions";
import { MeshoptDecoder, MeshoptEncoder } from "meshoptimizer";

/** Reads and writes whatever the workshop makes: packed bodies, and scenery in plain floats. */
export async function modelIO(): Promise<NodeIO> {
  await Promise.all([MeshoptEncoder.ready, MeshoptDecoder.ready]);
  return new NodeIO()
    .registerExtensions([EXTTextureWebP, EXTMeshoptCompression, KHRMeshQuantization])
    .registerDependencies({ "meshopt.encoder": MeshoptEncoder, "meshopt.decoder": MeshoptDecoder })
    .setVertexLayout(VertexLayout.SEPARATE);
}

type Numbers = Int8ArrayConstructor | Uint8ArrayConstructor | Uint16ArrayConstructor;

/** What each attribute fits into, and the number that stands for 1. */
const KINDS: Readonly<Record<string, readonly [kind: Numbers, one: number]>> = {
  NORMAL: [Int8Array, 127],
  COLOR_0: [Uint8Array, 255],
  WEIGHTS_0: [Uint8Array, 255],
  TEXCOORD_0: [Uint16Array, 65_535],
};

/** One over the step of places, in metres: a power of two, so that floats end in zeros. */
const GRAIN = 8192;

function shrink(name: string, accessor: Accessor): void {
  const rows = accessor.getArray()!;
  const [Kind, one] = KINDS[name] ?? [];
  if (name === "POSITION") {
    const places = Float32Array.from(rows as Float32Array, (value) => Math.round(value * GRAIN) / GRAIN);
    accessor.setArray(places);
  }
  if (name === "JOINTS_0") accessor.setArray(Uint8Array.from(rows));
  // Pictures that repeat are addressed beyond their edge, and keep their floats.
  if (!Kind || !one || !(rows instanceof Float32Array) || rows.some((value) => Math.abs(value) > 1.0001)) return;
  if (Kind !== Int8Array && rows.some((value) => value < 0)) return;
  const small = new Kind(rows.length);
  for (let i = 0; i < rows.length; i++) small[i] = Math.round(rows[i]! * one);
  if (name === "WEIGHTS_0") levelWeights(small, one);
  accessor.setArray(small).setNormalized(true);
}

/** The bone that holds a corner most takes what rounding has lost. */
function levelWeights(rows: Int8Array | Uint8Array | Uint16Array, one: number): void {
  for (let i = 0; i < rows.length; i += 4) {
    const four = [...rows.subarray(i, i + 4)];
    const most = four.indexOf(Math.max(...four));
    rows[i + most]! += one - four.reduce((sum, weight) => sum + weight, 0);
  }
}

/** Makes a model with bones a fifth as large. The game's loader gives everybody plain floats again. */
export async function compact(document: Document): Promise<void> {
  await MeshoptEncoder.ready;
  document.setLogger(new Logger(Logger.Verbosity.WARN));
  await document.transform(reorder({ encoder: MeshoptEncoder, target: "size" }));
  for (const mesh of document.getRoot().listMeshes())
    for (const primitive of mesh.listPrimitives())
      for (const name of primitive.listSemantics()) shrink(name, primitive.getAttribute(name)!);
  document.createExtension(KHRMeshQuantization).setRequired(true);
  document
    .createExtension(EXTMeshoptCompression)
    .setRequired(true)
    .setEncoderOptions({ method: EXTMeshoptCompression.EncoderMethod.QUANTIZE });
}
