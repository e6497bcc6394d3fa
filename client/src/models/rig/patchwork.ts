import {
  Color,
  DoubleSide,
  type IUniform,
  Matrix4,
  MeshStandardMaterial,
  type Object3D,
  SkinnedMesh,
  type Texture,
  Vector3,
  Vector4,
} from "three";
import { PICTURES_AT_ONCE } from "../../render/card";
import { flagsOf } from "../../render/flags";
import { edgeLight } from "../../render/materials/edge-light";
import { addPatch, afterStep, type ShaderText } from "../../render/materials/patch";
import { shadowOfKind } from "../../render/materials/shadow-kinds";
import { perf, skinMerge } from "../../render/perf-state";
import { materialsMergeable } from "../../render/skinned/merge";
import { sewShapes } from "../../render/skinned/sew";
import { standInFor } from "../../render/skinned/silhouette";
import { DYE_ON_CLOTH } from "./armour-dye";
import { type CapeUniforms, swinging } from "./cape";
import { METAL_GLOW, METAL_SURFACE } from "./metal-look";
import { DYE_ON_SHIRT, faceFromAfar, HAIR_ON_SKIN } from "./skin-shaders";

/**
 * Whoever is one of many is drawn in one call. Skin, hair, cloth, armour and cape become one mesh, whose corners know
 * their piece; its material knows the pictures and colours of every piece. All such people share one program.
 */

/** The light's shadow, the sky's mirror image with its table, and the bones. `npm test` counts them. */
const OTHERS = 4;
const MOST_PICTURES = PICTURES_AT_ONCE - OTHERS;
const MOST_PIECES = 12;

/** What is known of a piece: rows of four numbers. */
const ROWS = 8;

type Standard = MeshStandardMaterial;
type Uniforms = Record<string, IUniform | undefined>;

/** What a material's own patches would tell a shader: dyes, stubble, the look of a metal, the swing of a cape. */
function patchesTell(material: Standard): Uniforms {
  const shader = { uniforms: {}, vertexShader: "", fragmentShader: "" };
  material.onBeforeCompile(shader as unknown as ShaderText, null as never);
  return shader.uniforms;
}

const WHITE = new Color(1, 1, 1);
const rgb = (uniforms: Uniforms, name: string): number[] => ((uniforms[name]?.value as Color) ?? WHITE).toArray();
const number = (uniforms: Uniforms, name: string, otherwise: number): number =>
  (uniforms[name]?.value as number) ?? otherwise;

/** The pictures of a piece: colour, surface, and where hair or dye lie. */
const picturesOf = ({ map, metalnessMap }: Standard, own: Uniforms): (Texture | null)[] => [
  map,
  metalnessMap,
  (own["uPelos"] ?? own["uTinge"])?.value ?? null,
];

/** A piece as the shader reads it. The order is that of `MEANING`. */
function describe(material: Standard, own: Uniforms, pictures: readonly Texture[]): number[] {
  const { color, alphaTest, roughness, metalness, normalMap } = material;
  const placeOf = (picture: Texture | null): number => (picture ? pictures.indexOf(picture) : -1);
  const places = picturesOf(material, own).map(placeOf);
  return [
    ...[...color.toArray(), alphaTest],
    ...[...places, roughness],
    ...[metalness, number(own, "uCouro", 0), number(own, "uBarba", 0), number(own, "uMetalRough", 1)],
    ...[...rgb(own, "uTinta"), number(own, "uMetalGlow", 0)],
    ...[...rgb(own, "uPano"), placeOf(normalMap)],
    ...[...rgb(own, "uCorPelo"), material.name === "Fios" ? 0.3 : 1.2],
    ...[...rgb(own, "uMetalTint"), number(own, "uRosto", 0)],
    ...[...rgb(own, "uMetalGlowC"), 0],
  ];
}

const row = (at: number, part: string): string => `uPecas[${ROWS} * vPeca + ${at}].${part}`;

/** The names under which the patches of single pieces know their colours. */
const MEANING = Object.entries({
  ...{ pecaCor: row(0, "rgb"), pecaCorte: row(0, "a"), pecaFotos: row(1, "xyz"), pecaAspera: row(1, "w") },
  ...{ pecaMetal: row(2, "x"), uCouro: row(2, "y"), uBarba: row(2, "z"), uMetalRough: row(2, "w") },
  ...{ uTinta: row(3, "rgb"), uMetalGlow: row(3, "w"), uPano: row(4, "rgb"), pecaRelevo: row(4, "w") },
  ...{
    uCorPelo: row(5, "rgb"),
    pecaBorda: row(5, "w"),
    uMetalTint: row(6, "rgb"),
    uRosto: row(6, "w"),
    uMetalGlowC: row(7, "rgb"),
  },
})
  .map(([name, text]) => `#define ${name} ${text}`)
  .join("\n");

const DECLARATIONS = /* glsl */ `
flat varying int vPeca;
varying vec2 vPecaUv;
uniform vec4 uPecas[${ROWS * MOST_PIECES}];
uniform sampler2D uFotos[${MOST_PICTURES}];
${MEANING}
`;

/** A picture is read where it is needed, so its sharpness must be known before. */
const readPicture = (_: unknown, i: number): string => /* glsl */ `
if ( fotos.x == ${i} || fotos.y == ${i} || fotos.z == ${i} || fotos.w == ${i} ) {
	vec4 foto = textureGrad( uFotos[${i}], vPecaUv, aoLado, abaixo );
	if ( fotos.x == ${i} ) cor = foto;
	if ( fotos.y == ${i} ) texelMetalness = foto;
	if ( fotos.z == ${i} ) pelo = foto;
	if ( fotos.w == ${i} ) relevo = 2.0 * foto.xyz - 1.0;
}`;

const COLOUR = /* glsl */ `
ivec4 fotos = ivec4( pecaFotos, pecaRelevo );
vec2 aoLado = dFdx( vPecaUv );
vec2 abaixo = dFdy( vPecaUv );
vec4 cor = vec4( 1.0 );
vec4 texelMetalness = vec4( 1.0 );
vec4 pelo = vec4( 0.0 );
vec3 relevo = vec3( 0.0, 0.0, 1.0 );
${Array.from({ length: MOST_PICTURES }, readPicture).join("")}
if ( cor.a < pecaCorte ) discard;
diffuseColor.rgb *= pecaCor * cor.rgb;
vec4 tinge = pelo;
${HAIR_ON_SKIN}
${faceFromAfar("vPecaUv", "uRosto")}
${DYE_ON_SHIRT}`;

const SURFACE = /* glsl */ `
roughnessFactor = pecaAspera * texelMetalness.g;
metalnessFactor = pecaMetal * texelMetalness.b;
${DYE_ON_CLOTH}
${METAL_SURFACE}`;

/** Tilts the surface as its relief says, along the directions in which its picture runs. */
const RELIEF = /* glsl */ `
{
	vec3 passo = dFdx( vViewPosition );
	vec3 degrau = dFdy( vViewPosition );
	vec3 ladoA = cross( normal, degrau );
	vec3 ladoB = cross( passo, normal );
	vec3 aoLongo = ladoA * aoLado.x + ladoB * abaixo.x;
	vec3 acima = ladoA * aoLado.y + ladoB * abaixo.y;
	float medida = max( dot( aoLongo, aoLongo ), dot( acima, acima ) );
	// Pictures are read from their top: their green points down.
	if ( medida > 0.0 ) normal = normalize( ( aoLongo * relevo.x - acima * relevo.y ) * inversesqrt( medida ) + normal * relevo.z );
}`;

function patchworkMaterial(pictures: readonly Texture[], more: Record<string, IUniform>): Standard {
  const uniforms = { ...more, uFotos: { value: Array.from({ length: MOST_PICTURES }, (_, i) => pictures[i] ?? null) } };
  const material = new MeshStandardMaterial({ name: "patchwork", vertexColors: true, side: DoubleSide });
  addPatch(material, {
    kind: "patchwork",
    key: "patchwork",
    pictures,
    apply(shader) {
      Object.assign(shader.uniforms, uniforms);
      const vertex = afterStep(swinging(shader.vertexShader, true), "uv_vertex", "vPeca = int( peca );\nvPecaUv = uv;");
      shader.vertexShader = `attribute float peca;\nflat varying int vPeca;\nvarying vec2 vPecaUv;\n${vertex}`;
      let text = afterStep(shader.fragmentShader, "map_fragment", COLOUR);
      text = afterStep(text, "metalnessmap_fragment", SURFACE);
      text = afterStep(text, "normal_fragment_maps", RELIEF);
      shader.fragmentShader = DECLARATIONS + afterStep(text, "emissivemap_fragment", METAL_GLOW);
    },
  });
  // Strands of hair have less of it.
  return addPatch(material, edgeLight("", "pecaBorda"));
}

/** A cape that hangs still: for all who wear none. */
const STILL: CapeUniforms = {
  uManto: { value: new Vector4() },
  uDobra: { value: new Vector4() },
  uPivo: { value: new Vector3() },
  uBracos: { value: [new Vector3(), new Vector3()] },
};

/** Surfaces that a piece can have. What glows, or is seen through, stays a mesh of its own. */
const isPlain = ({ geometry, material }: SkinnedMesh): boolean => {
  const { metalnessMap, roughnessMap, emissiveMap, transparent, isMeshStandardMaterial } = material as Standard;
  const simple = isMeshStandardMaterial && !transparent && !emissiveMap && metalnessMap === roughnessMap;
  return simple && !!geometry.index && !Object.keys(geometry.morphAttributes).length;
};

/** Makes one mesh of all that is shown of a body. What finds no room in the material is left as it is. */
export function sewTogether(root: Object3D): void {
  if (!skinMerge.merge) return;
  root.updateWorldMatrix(true, true);
  const worn: SkinnedMesh[] = [];
  const hidden: Object3D[] = [];
  root.traverse((object) => {
    if (!(object as SkinnedMesh).isSkinnedMesh) return;
    if (!object.visible) hidden.push(object);
    else if (isPlain(object as SkinnedMesh)) worn.push(object as SkinnedMesh);
  });
  const pictures = new Set<Texture>();
  const pieces: { material: Standard; own: Uniforms; meshes: SkinnedMesh[] }[] = [];
  let cape = STILL;
  for (const mesh of worn) {
    const material = mesh.material as Standard;
    const own = patchesTell(material);
    const more = picturesOf(material, own).filter((picture) => picture && !pictures.has(picture)) as Texture[];
    const alike = pieces.find((piece) => materialsMergeable(piece.material, material));
    if (pictures.size + more.length > MOST_PICTURES || (!alike && pieces.length === MOST_PIECES)) continue;
    for (const picture of more) pictures.add(picture);
    if (alike) alike.meshes.push(mesh);
    else pieces.push({ material, own, meshes: [mesh] });
    if (own["uManto"]) cape = own as unknown as CapeUniforms;
  }
  const sewn = pieces.flatMap(({ meshes }) => meshes);
  if (sewn.length < 2) return;
  // Reliefs take what room is left. Armour has the most to show.
  for (const { material } of pieces.toSorted((a, b) => b.material.metalness - a.material.metalness))
    if (material.normalMap && pictures.size < MOST_PICTURES) pictures.add(material.normalMap);
  const { shape, outline, skeleton } = sewShapes(sewn, (mesh) =>
    pieces.findIndex(({ meshes }) => meshes.includes(mesh)),
  );
  const list = [...pictures];
  const numbers = new Float32Array(4 * ROWS * MOST_PIECES);
  numbers.set(pieces.flatMap(({ material, own }) => describe(material, own, list)));
  const { uManto, uDobra, uPivo, uBracos } = cape;
  const material = patchworkMaterial(list, { uPecas: { value: numbers }, uManto, uDobra, uPivo, uBracos });
  const mesh = shadowOfKind(new SkinnedMesh(shape, material));
  mesh.name = sewn.map(({ name }) => name).join("+");
  mesh.castShadow = mesh.receiveShadow = true;
  Object.assign(flagsOf(mesh), { parts: sewn.length, sewn: true });
  root.add(mesh);
  mesh.bind(skeleton, new Matrix4());
  // Nobody takes off a piece alone: whoever changes is made anew.
  for (const part of [...sewn, ...hidden]) part.removeFromParent();
  standInFor(mesh, outline);
  perf.stats.merged += sewn.length - 1;
}
