import { type Camera, Color, ColorManagement, type Fog, type Scene, type WebGLRenderer } from "three";
import { uEye, uFoe, uGold, uLift, uOcc, uOpenDay, uRim, uTime, uWind, waterLight } from "./uniforms";

/**
 * The uniform block of the view: camera matrices, fog, wind, the player's place. The library sends them to each program, in
 * every frame; here all programs read one buffer.
 */

interface Member {
  /** As the shaders declare it, but for the word "uniform". */
  readonly kind: "mat4" | "vec3" | "float" | "bool";
  readonly name: string;
}

/** In an order that std140 pads nowhere: each vec3 has a float behind it. */
const MEMBERS: readonly Member[] = [
  { kind: "mat4", name: "projectionMatrix" },
  { kind: "mat4", name: "viewMatrix" },
  { kind: "vec3", name: "cameraPosition" },
  { kind: "bool", name: "isOrthographic" },
  { kind: "vec3", name: "fogColor" },
  { kind: "float", name: "fogNear" },
  { kind: "vec3", name: "uOcc" },
  { kind: "float", name: "fogFar" },
  { kind: "vec3", name: "uFoe" },
  { kind: "float", name: "uTime" },
  { kind: "vec3", name: "uEye" },
  { kind: "float", name: "uWind" },
  { kind: "float", name: "uRim" },
  { kind: "float", name: "toneMappingExposure" },
  { kind: "float", name: "envMapIntensity" },
  { kind: "float", name: "uDaylight" },
  { kind: "float", name: "uOpenDay" },
  { kind: "float", name: "uLift" },
  { kind: "float", name: "uGold" },
];

const declared = ({ kind, name }: Member): string => `uniform ${kind} ${name};`;

/** A bool in a block would need a padding of its own: it is kept as a float. */
const typeOf = ({ kind }: Member): string => (kind === "bool" ? "float" : kind);
const readAs = ({ kind, name }: Member): string => (kind === "bool" ? `( scene_${name} > 0.5 )` : `scene_${name}`);

const BLOCK = `layout( std140 ) uniform SceneView {
${MEMBERS.map((member) => `\t${typeOf(member)} scene_${member.name};`).join("\n")}
};`;

const VIEW = "uniform mat4 viewMatrix;";

/**
 * The matrices that change whenever the camera moves. The GPU computes them from the model matrix, which is sent only once
 * for what stands still.
 */
const SEEN = [
  ["uniform mat4 modelViewMatrix;", "\n#define modelViewMatrix ( viewMatrix * modelMatrix )\n"],
  [
    "uniform mat3 normalMatrix;",
    "uniform mat3 worldNormals;\n#define normalMatrix mat3( viewMatrix ) * worldNormals\n",
  ],
] as const;

/** Lets a shader read the block. Whoever declares something else by one of these names keeps his own. */
export function viewInBlock(text: string): string {
  if (!text.includes(VIEW)) return text;
  let changed = text.replace(VIEW, () => `${BLOCK}\n${VIEW}`);
  for (const member of MEMBERS)
    changed = changed.replaceAll(declared(member), `\n#define ${member.name} ${readAs(member)}\n`);
  for (const [text, by] of SEEN) changed = changed.replace(text, by);
  return changed;
}

const _haze = new Color();

/** Writes the block's floats, and answers how many they are. */
export function writeView(to: Float32Array, renderer: WebGLRenderer, camera: Camera, scene: Scene | null): number {
  camera.projectionMatrix.toArray(to, 0);
  camera.matrixWorldInverse.toArray(to, 16);
  const { elements } = camera.matrixWorld;
  to[32] = elements[12]!;
  to[33] = elements[13]!;
  to[34] = elements[14]!;
  to[35] = (camera as { isOrthographicCamera?: boolean }).isOrthographicCamera ? 1 : 0;
  const fog = (scene?.fog ?? null) as Fog | null;
  if (fog) {
    // Haze has the colours of what it is painted on.
    const onPage = renderer.getRenderTarget() === null;
    fog.color.getRGB(_haze, onPage ? renderer.outputColorSpace : ColorManagement.workingColorSpace);
    _haze.toArray(to, 36);
    to[39] = fog.near;
    to[43] = fog.far;
  }
  uOcc.value.toArray(to, 40);
  uFoe.value.toArray(to, 44);
  to[47] = uTime.value;
  uEye.value.toArray(to, 48);
  to[51] = uWind.value;
  to[52] = uRim.value;
  to[53] = renderer.toneMappingExposure;
  to[54] = scene?.environmentIntensity ?? 1;
  to[55] = waterLight.uLight.value;
  to[56] = uOpenDay.value;
  to[57] = uLift.value;
  to[58] = uGold.value;
  return 59;
}
