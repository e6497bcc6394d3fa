import {
  BufferAttribute,
  type BufferGeometry,
  Color,
  DoubleSide,
  FrontSide,
  type Material,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type Side,
} from "three";
import { flagsOf } from "../flags";
import { addGlowForm } from "../materials/glow-form";
import { occlusionCutout } from "../materials/occlusion-cutout";
import { addPatch, afterStep, isRebuildable } from "../materials/patch";
import { upperEdge } from "../materials/upper-edge";

const signatures = new WeakMap<Material, string | null>();

function signatureOf(material: Material): string | null {
  if (!(material instanceof MeshStandardMaterial) || material.type !== "MeshStandardMaterial") return null;
  const m = material;
  const special =
    m.vertexColors ||
    m.transparent ||
    m.emissiveMap ||
    m.metalnessMap ||
    m.alphaMap ||
    m.aoMap ||
    m.lightMap ||
    m.bumpMap ||
    m.displacementMap ||
    m.envMap ||
    flagsOf(m).noMerge ||
    !isRebuildable(m);
  if (special) return null;
  return [
    m.map?.id,
    m.normalMap?.id,
    m.roughnessMap?.id,
    standInSide(m),
    m.alphaTest,
    m.envMapIntensity,
    m.normalScale.x,
    m.normalScale.y,
    m.flatShading,
    m.fog,
    m.wireframe,
    m.polygonOffset,
    m.polygonOffsetFactor,
    m.depthWrite,
    flagsOf(m).noShadow ? 1 : 0,
  ].join("|");
}

/**
 * What two plain materials must have in common to be drawn as one. Colour, gloss and glow are not part of
 * it: they go into the vertices. Null for a material that cannot be merged.
 */
export function mergeSignature(material: Material): string | null {
  let signature = signatures.get(material);
  if (signature === undefined) {
    signature = signatureOf(material);
    signatures.set(material, signature);
  }
  return signature;
}

function cityPbrPatch(material: MeshStandardMaterial): void {
  addPatch(material, {
    kind: "cityPbr",
    key: "cidadepbr",
    apply(shader) {
      const head = "varying vec3 vKpbr;\nvarying vec3 vKemis;";
      shader.vertexShader = afterStep(
        shader.vertexShader,
        "common",
        `attribute vec3 kpbr;\nattribute vec3 kemis;\n${head}`,
      );
      shader.vertexShader = afterStep(shader.vertexShader, "begin_vertex", "vKpbr = kpbr;\nvKemis = kemis;");
      let text = afterStep(shader.fragmentShader, "common", head);
      text = afterStep(text, "roughnessmap_fragment", "roughnessFactor *= vKpbr.y;");
      text = afterStep(text, "metalnessmap_fragment", "metalnessFactor *= vKpbr.x;");
      shader.fragmentShader = text;
      // Behind a window there is no light by day.
      addGlowForm(shader, "totalEmissiveRadiance = vKemis * ( 1.0 - vKpbr.z * smoothstep( 0.5, 0.9, uDaylight ) );");
    },
  });
}

const shared = new Map<string, MeshStandardMaterial>();

/** The one material that draws all pieces of a signature. `first` is any of the materials it stands for. */
export function cityMaterial(
  signature: string,
  first: MeshStandardMaterial,
  { cutOut, edges }: { cutOut: boolean; edges: boolean },
): MeshStandardMaterial {
  const key = signature + (cutOut ? "|occ" : "") + (edges ? "|edge" : "");
  const known = shared.get(key);
  if (known) return known;
  const material = new MeshStandardMaterial({
    name: `cidade:${first.name}`,
    vertexColors: true,
    roughness: 1,
    metalness: 1,
    map: first.map,
    normalMap: first.normalMap,
    normalScale: first.normalScale.clone(),
    roughnessMap: first.roughnessMap,
    side: first.side,
    shadowSide: first.shadowSide,
    alphaTest: first.alphaTest,
    envMapIntensity: first.envMapIntensity,
    flatShading: first.flatShading,
    fog: first.fog,
    wireframe: first.wireframe,
    polygonOffset: first.polygonOffset,
    polygonOffsetFactor: first.polygonOffsetFactor,
    depthWrite: first.depthWrite,
  });
  const flags = flagsOf(material);
  flags.kit = true;
  if (flagsOf(first).noShadow) flags.noShadow = true;
  cityPbrPatch(material);
  if (edges) upperEdge(material);
  if (cutOut) occlusionCutout(material, "cidade");
  shared.set(key, material);
  // An area's textures come back under new ids after they were freed: this entry would never be found again.
  for (const texture of [first.map, first.normalMap, first.roughnessMap]) {
    texture?.addEventListener("dispose", () => {
      if (shared.get(key) === material) shared.delete(key);
      material.dispose();
    });
  }
  return material;
}

/** Writes a material's colour, gloss and glow into every vertex of a piece. */
export function bakeMaterialAttributes(geometry: BufferGeometry, material: MeshStandardMaterial): void {
  const n = geometry.getAttribute("position").count;
  const { color, metalness, roughness, emissive, emissiveIntensity: glow } = material;
  geometry.setAttribute("color", sameForAll(n, color.r, color.g, color.b));
  geometry.setAttribute("kpbr", sameForAll(n, metalness, roughness, flagsOf(material).pane ? 1 : 0));
  geometry.setAttribute("kemis", sameForAll(n, emissive.r * glow, emissive.g * glow, emissive.b * glow));
}

/** An attribute that holds the same two or three numbers for every vertex. */
export function sameForAll(vertices: number, a: number, b: number, c?: number): BufferAttribute {
  const size = c === undefined ? 2 : 3;
  const out = new Float32Array(vertices * size);
  if (a || b || c)
    for (let i = 0; i < out.length; i += size) {
      out[i] = a;
      out[i + 1] = b;
      if (c !== undefined) out[i + 2] = c;
    }
  return new BufferAttribute(out, size);
}

/** The two face sides that stand-ins know. Of walls the inner side is drawn only where they are cut open. */
export const standInSide = ({ side, shadowSide }: Material): Side =>
  side === DoubleSide && shadowSide === null ? DoubleSide : FrontSide;

function perSide<M extends Material>(make: (side: Side) => M): (side: Side) => M {
  const made = new Map<Side, M>();
  return (side) => {
    let material = made.get(side);
    if (!material) {
      material = make(side);
      flagsOf(material).kit = true;
      made.set(side, material);
    }
    return material;
  };
}

/** Flat colours for districts seen from afar. */
export const lodMaterial = perSide(
  (side) => new MeshStandardMaterial({ name: "cidade:lod", vertexColors: true, roughness: 0.9, metalness: 0, side }),
);

/** Black: it is only seen by the shadow and occlusion passes. */
export const citySilhouetteMaterial = perSide(
  (side) => new MeshBasicMaterial({ name: "cidade:silhueta", color: new Color(0), side }),
);
