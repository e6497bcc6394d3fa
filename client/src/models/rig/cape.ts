import {
  BufferAttribute,
  type BufferGeometry,
  type IUniform,
  type Material,
  Matrix4,
  MeshDepthMaterial,
  MeshStandardMaterial,
  type Object3D,
  RGBADepthPacking,
  Skeleton,
  SkinnedMesh,
  SRGBColorSpace,
  Texture,
  TextureLoader,
  Vector3,
  Vector4,
} from "three";
import { clamp } from "../../base/numbers";
import { lightAssetPath, lightModels } from "../../render/asset-package";
import { flagsOf } from "../../render/flags";
import type { AnimState, ArmorLook, HumanoidModel, MantoState, ModelOpts, RigBody } from "../types";
import { ownMaterial, skinnedIn } from "./human";
import { rigLib } from "./library";
import { ARMOR_BASE, MANTO_ARQ } from "./names";
import type { RigHuman } from "./types";

/**
 * The heroes' capes: cloth that swings behind the legs and never through them. There are five tiers, and a plain one in
 * their own colour for those who wear none of these.
 */

/** From the thinnest to the bulkiest clothes that it falls over. */
const VARIANTS = ["roupa", "ironclad", "malha", "fullplate"] as const;
const BULK: Readonly<Record<ArmorLook, number>> = { leather: 1, chain: 2, metal: 3 };
/** By tier, the plain one first. */
const ROUGHNESS = [0.92, 0.95, 0.92, 0.72, 0.6, 0.5] as const;
/** Where a rider's cape folds over his mount: a share of its length. */
const FOLD = 0.42;
const LEGS = ["calf_l", "calf_r", "foot_l", "foot_r", "ball_l", "ball_r"] as const;

export interface CapeUniforms {
  /** Lift, wave, clock, side. */
  uManto: { value: Vector4 };
  /** Fold point, fold, fall, depth of the fold. */
  uDobra: { value: Vector4 };
  /** Height, depth, length. */
  uPivo: { value: Vector3 };
  /** What it is draped over: the back of each elbow. */
  uBracos: { value: [left: Vector3, right: Vector3] };
}

/** A worn cape, with what its sway needs. */
export interface Cape extends MantoState {
  U: CapeUniforms;
  /** How far it must lift now. */
  needs: number;
  /** How deep its inside lies, by rows of 5 cm and bands of 10 cm. */
  perfil: ReadonlyMap<number, number>;
  t: number;
}

const bulkOf = (look: ArmorLook | boolean | null | undefined): number =>
  look ? BULK[look === true ? "metal" : look] : 0;

export const mantoVariant = ({ chest, legs }: ModelOpts): (typeof VARIANTS)[number] =>
  VARIANTS[Math.max(bulkOf(chest), bulkOf(legs))]!;

const textures = new Map<string, Texture>();

/** Filled when the picture arrives. */
export function mantoTexture(tier: number, kind: "cor" | "nrm"): Texture {
  const file = `manto/manto_t${tier}_${kind}.webp`;
  let texture = textures.get(file);
  if (!texture) {
    texture = new Texture();
    texture.flipY = false;
    texture.anisotropy = 4;
    if (kind === "cor") texture.colorSpace = SRGBColorSpace;
    textures.set(file, texture);
    void fill(texture, ARMOR_BASE + file);
  }
  return texture;
}

async function fill(texture: Texture, path: string): Promise<void> {
  const loader = new TextureLoader();
  for (const copy of new Set([lightAssetPath(path), path])) {
    try {
      texture.image = (await loader.loadAsync(copy)).image as never;
      texture.needsUpdate = true;
      return;
    } catch {
      // The next copy, or none.
    }
  }
  blank(texture);
}

/** A missing picture leaves the cape plain: what has no picture at all would be drawn black. */
function blank(texture: Texture): void {
  if (typeof document === "undefined") return;
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = 1;
  const dot = canvas.getContext("2d");
  if (!dot) return;
  dot.fillStyle = texture.colorSpace === SRGBColorSpace ? "#fff" : "#8080ff";
  dot.fillRect(0, 0, 1, 1);
  texture.image = canvas as never;
  texture.needsUpdate = true;
}

const BEND = `
attribute float balanco;
uniform vec4 uManto;
uniform vec4 uDobra;
uniform vec3 uPivo;
uniform vec3 uBracos[2];
// A point (height, depth) turned so that what hangs swings back, away from the legs.
vec2 girado(vec2 p, float a) { return vec2(p.x * cos(a) - p.y * sin(a), p.y * cos(a) + p.x * sin(a)); }
float balancoA(float s, float x) {
  return uManto.x * pow(s, 0.8) + uManto.y * s * sin(uManto.z * 4.0 - s * 5.0 + x * 4.0);
}
float balancoB(float s) {
  return uDobra.y * smoothstep(uDobra.x, uDobra.x + 0.12, s) - uDobra.z * smoothstep(uDobra.x + 0.14, 1.0, s);
}
`;

const MOVE = `#include <begin_vertex>
if (balanco > 0.0) {
  vec2 capa = girado(vec2(transformed.y - uPivo.x, transformed.z - uPivo.y), balancoA(balanco, transformed.x));
  if (abs(uDobra.y) > 0.001 && balanco > uDobra.x) {
    vec2 junta = girado(vec2(-uDobra.x * uPivo.z, uDobra.w), uManto.x * pow(uDobra.x, 0.8));
    capa = junta + girado(capa - junta, balancoB(balanco));
  }
  transformed.y = uPivo.x + capa.x;
  transformed.z = uPivo.y + capa.y;
  transformed.x += uManto.w * balanco * balanco * sin(uManto.z * 2.7 + balanco * 2.0);
  for (int i = 0; i < 2; i++) {
    vec2 beside = transformed.xy - uBracos[i].xy;
    transformed.z = min(transformed.z, uBracos[i].z + 3.0 * dot(beside, beside));
  }
}`;

const TURN = `#include <beginnormal_vertex>
{
  float giro = balancoA(balanco, position.x) + (abs(uDobra.y) > 0.001 ? balancoB(balanco) : 0.0);
  objectNormal.yz = girado(objectNormal.yz, giro);
}`;

/** A vertex shader in which cloth swings. */
export function swinging(shader: string, normals: boolean): string {
  const moved = BEND + shader.replace("#include <begin_vertex>", MOVE);
  return normals ? moved.replace("#include <beginnormal_vertex>", TURN) : moved;
}

function bend(material: Material, uniforms: CapeUniforms, key: string, normals: boolean): void {
  material.onBeforeCompile = (shader) => {
    Object.assign(shader.uniforms, uniforms as unknown as Record<string, IUniform>);
    shader.vertexShader = swinging(shader.vertexShader, normals);
  };
  material.customProgramCacheKey = () => key;
}

/** How the capes of ghosts hang, who all wear one look. */
const ghostly: CapeUniforms = {
  ...{ uManto: { value: new Vector4() }, uDobra: { value: new Vector4() }, uPivo: { value: new Vector3() } },
  uBracos: { value: [new Vector3(), new Vector3()] },
};

/** Lets capes swing in a look that is put over whole bodies. */
export const swingAll = (look: Material): void => bend(look, ghostly, "manto fantasma", true);

interface Cloth {
  geometry: BufferGeometry;
  perfil: ReadonlyMap<number, number>;
  fechos: Map<number, BufferGeometry[]>;
}

const cloths = new Map<string, Cloth>();
const _joint = new Vector3();

const cellOf = (high: number, x: number): number =>
  Math.round(20 * high) * 8 + Math.min(7, Math.floor(10 * Math.abs(x)));

/** How closely the cloth is felt between its corners: rows of cells are 5 cm high. */
const FEEL = 0.025;

/** The depth of the inside by cells. Between the corners of a coarse cloth no cell may stay empty. */
function profileOf(geometry: BufferGeometry, sway: Float32Array): Map<number, number> {
  const perfil = new Map<number, number>();
  const position = geometry.getAttribute("position");
  const index = geometry.index!;
  const [from, to] = [new Vector3(), new Vector3()];
  for (let i = 0; i < index.count; i++) {
    const a = index.getX(i);
    const b = index.getX(i % 3 === 2 ? i - 2 : i + 1);
    if (sway[a]! <= 0.02 || sway[b]! <= 0.02) continue;
    from.fromBufferAttribute(position, a);
    to.fromBufferAttribute(position, b);
    const steps = Math.ceil(from.distanceTo(to) / FEEL);
    for (let step = 0; step <= steps; step++) {
      const { x, y, z } = _joint.lerpVectors(from, to, step / (steps || 1));
      const cell = cellOf(y, x);
      perfil.set(cell, Math.max(perfil.get(cell) ?? Number.NEGATIVE_INFINITY, z));
    }
  }
  return perfil;
}

function clothOf(key: string, source: BufferGeometry): Cloth {
  let cloth = cloths.get(key);
  if (cloth) return cloth;
  const geometry = source.clone();
  const color = geometry.getAttribute("color") as BufferAttribute | undefined;
  const position = geometry.getAttribute("position");
  const sway = Float32Array.from({ length: position.count }, (_, i) => color?.getX(i) ?? 0);
  geometry.setAttribute("balanco", new BufferAttribute(sway, 1));
  geometry.deleteAttribute("color");
  geometry.userData["shared"] = true;
  const perfil = profileOf(geometry, sway);
  cloth = { geometry, perfil, fechos: new Map() };
  cloths.set(key, cloth);
  return cloth;
}

type Triple = readonly [number, number, number];
const triple = (value: unknown, otherwise: Triple): Triple =>
  Array.isArray(value) && value.length === 3 ? (value as unknown as Triple) : otherwise;

const named = (mesh: SkinnedMesh): string => mesh.name || mesh.parent?.name || "";
const NONE: Triple = [0, 0, 0];

/** Binds cloth and clasps to the bones of a body. */
function bindTo(body: RigHuman, mesh: SkinnedMesh, source: SkinnedMesh): void {
  const { skeleton, bindMatrix } = body.bodyMesh!;
  const bones = source.skeleton.bones.map((bone) => body.bones[bone.name] ?? bone);
  const inverses = bones.map((bone) => {
    const at = skeleton.bones.findIndex(({ name }) => name === bone.name);
    return skeleton.boneInverses[at]?.clone() ?? new Matrix4();
  });
  mesh.bind(new Skeleton(bones, inverses), bindMatrix.clone());
  Object.assign(mesh, { frustumCulled: false, castShadow: true, receiveShadow: true });
  Object.assign(mesh.userData, { noMerge: true, shared: true });
  body.root.add(mesh);
}

export const buildManto = (body: RigHuman, opts: ModelOpts): Cape | null =>
  buildCape(body, opts, clamp(Math.trunc(opts.manto ?? 0), 1, 5));

/** The cape of a hero who wears none of a tier. */
export function buildPlainCape(body: RigHuman, opts: ModelOpts): Cape | null {
  if (opts.cape === undefined) return null;
  const cape = buildCape(body, opts, 0);
  if (cape) (cape.mesh.material as MeshStandardMaterial).color.set(opts.cape);
  return cape;
}

function buildCape(body: RigHuman, opts: ModelOpts, tier: number): Cape | null {
  const letter = body.sex === "female" ? "f" : "m";
  const part = rigLib()?.parts[MANTO_ARQ(letter)];
  if (!part || !body.bodyMesh) return null;
  const vari = mantoVariant(opts);
  const meshes = skinnedIn(part);
  const source = meshes.find((mesh) => named(mesh) === `Manto_${vari}`);
  if (!source) return null;
  const plain = meshes.find((mesh) => named(mesh) === "Manto_roupa") ?? source;
  const cloth = clothOf(`${letter}|${vari}${lightModels.on ? "|L" : ""}`, source.geometry);
  const piv = triple(source.userData["pivo"], [1.36, -0.09, 1.05]);
  const folds = cloth.perfil.get(cellOf(piv[0] - FOLD * piv[2], 0)) ?? piv[1] - 0.06;
  const U: CapeUniforms = {
    uManto: { value: new Vector4() },
    uDobra: { value: new Vector4(FOLD, 0, 0, folds - piv[1]) },
    uPivo: { value: new Vector3(...piv) },
    uBracos: { value: [new Vector3(), new Vector3()] },
  };
  const material = new MeshStandardMaterial({
    ...{ name: `manto_t${tier}`, map: mantoTexture(tier, "cor"), roughness: ROUGHNESS[tier] ?? 0.9 },
    ...{ alphaTest: tier === 1 ? 0.5 : 0, envMapIntensity: 0.5 },
    ...(!lightModels.on && { normalMap: mantoTexture(tier, "nrm") }),
  });
  bend(material, U, `manto${lightModels.on ? "L" : ""}${tier === 1 ? "a" : ""}`, true);
  const shade = new MeshDepthMaterial({ depthPacking: RGBADepthPacking });
  bend(shade, U, "mantoSombra", false);
  const mesh = new SkinnedMesh(cloth.geometry, material);
  mesh.name = source.name;
  mesh.customDepthMaterial = shade;
  bindTo(body, mesh, source);

  const [from, to] = [triple(plain.userData["fecho"], NONE), triple(source.userData["fecho"], NONE)];
  const clasps = meshes.filter(({ name, parent }) => {
    const wanted = `Fecho_t${tier}`;
    return name === wanted || name.startsWith(`${wanted}_`) || parent?.name === wanted;
  });
  const shapes =
    cloth.fechos.get(tier) ??
    clasps.map(({ geometry }) => geometry.clone().translate(to[0] - from[0], to[1] - from[1], to[2] - from[2]));
  cloth.fechos.set(tier, shapes);
  const fechos = clasps.map((clasp, i): Object3D => {
    const copy = new SkinnedMesh(shapes[i]!, clasp.material);
    copy.name = clasp.name;
    ownMaterial(copy);
    bindTo(body, copy, clasp);
    return copy;
  });
  const state = { mesh, fechos, U, perfil: cloth.perfil, lift: 0, needs: 0, dobra: 0, tier, vari };
  return { ...state, t: 10 * Math.random() };
}

export function disposeManto(cape: MantoState | null | undefined): void {
  for (const object of cape ? [cape.mesh, ...cape.fechos] : []) {
    const mesh = object as SkinnedMesh;
    (mesh.material as Material).dispose();
    mesh.customDepthMaterial?.dispose();
    mesh.skeleton.dispose();
    mesh.removeFromParent();
  }
}

/** How far a cape lifts, and how far it folds over a mount. */
interface Hang {
  lift: number;
  fold: number;
}

const HANG = {
  stands: { lift: 0.05, fold: 0 },
  walks: { lift: 0.22, fold: 0 },
  runs: { lift: 0.34, fold: 0 },
  sprints: { lift: 0.5, fold: 0 },
  lies: { lift: 0.1, fold: 0 },
  rides: { lift: 0.22, fold: 1.32 },
  gallops: { lift: 0.34, fold: 1.2 },
  halts: { lift: 0.38, fold: 1.5 },
  /** Somebody who rolls is wrapped in his cape: it folds under him from one moment of his clip to another. */
  rolls: { lift: 0, fold: -1.7 },
} as const satisfies Record<string, Hang>;
const DIVES = 0.06;
const GETS_UP = 0.55;

function hangOf({ dead, mounted, moving, gallop, speedK = 1 }: AnimState): Hang {
  if (dead > 0) return HANG.lies;
  if (mounted) return moving ? (gallop ? HANG.gallops : HANG.rides) : HANG.halts;
  if (!moving) return HANG.stands;
  return speedK > 1.35 ? HANG.sprints : speedK > 0.75 ? HANG.runs : HANG.walks;
}

const _toCape = new Matrix4();

/** Finds out where a place of one of its bones lies in the cape as it was sewn. Answers false without that bone. */
function findCape({ mesh }: Cape, { bones }: RigHuman, name: string): boolean {
  const { skeleton, bindMatrix } = mesh as SkinnedMesh;
  let at = skeleton.bones.length - 1;
  while (at >= 0 && skeleton.bones[at]!.name !== name) at--;
  const bone = bones[name];
  if (at < 0 || !bone) return false;
  _toCape.multiplyMatrices(bone.matrixWorld, skeleton.boneInverses[at]!).multiply(bindMatrix).invert();
  return true;
}

const ELBOWS = ["lowerarm_l", "lowerarm_r"] as const;
const HOLDS = ["spine_03", "pelvis"] as const;
/** An elbow and its sleeve are so thick, in metres. */
const SLEEVE = 0.085;
/** The cape follows them no further back, and no higher. */
const FAR_BACK = -0.24;
const RAISED = 1.22;

/** Lays the cape over elbows that swing back. They stand where it passes from the chest to the hips, and follows both. */
function drapeElbows(cape: Cape, body: RigHuman): void {
  const { value } = cape.U.uBracos;
  for (const elbow of value) elbow.set(0, 0, 0);
  for (const holds of HOLDS) {
    if (!findCape(cape, body, holds)) continue;
    for (let i = 0; i < value.length; i++) {
      const bone = body.bones[ELBOWS[i]!];
      if (bone) value[i]!.addScaledVector(_joint.setFromMatrixPosition(bone.matrixWorld).applyMatrix4(_toCape), 0.5);
    }
  }
  // An arm that is raised or thrown far back leaves the cape behind.
  for (const elbow of value) elbow.z = Math.max(elbow.z, FAR_BACK) - SLEEVE + 4 * Math.max(0, elbow.y - RAISED);
}

/** Lets it swing so far that no leg shows through. */
function clearLegs(cape: Cape, { bones }: RigHuman): void {
  const { perfil, U } = cape;
  const { x: high, y: deep, z: long } = U.uPivo.value;
  for (const name of LEGS) {
    const bone = bones[name];
    if (!bone) continue;
    _joint.setFromMatrixPosition(bone.matrixWorld).applyMatrix4(_toCape);
    const down = high - _joint.y;
    const inside = perfil.get(cellOf(_joint.y, _joint.x));
    if (down < 0.15 || inside === undefined) continue;
    const back = deep - _joint.z;
    const needed = Math.atan2(back, down) + 0.06 / Math.sqrt(down * down + back * back);
    const more = needed - Math.atan2(deep - inside, down);
    if (more > 0) cape.needs = Math.max(cape.needs, Math.min(0.6, more / Math.min(1, down / long) ** 0.8));
  }
}

export function swayManto(model: HumanoidModel, state: AnimState, dt: number): void {
  if (model.manto) swayCape(model.manto, model, state, dt);
}

function rolls({ cur }: RigBody): boolean {
  if (cur?.getClip().name !== "Roll") return false;
  const part = cur.time / cur.getClip().duration;
  return part > DIVES && part < GETS_UP;
}

export function swayCape(worn: MantoState, model: HumanoidModel, state: AnimState, dt: number): void {
  const cape = worn as Cape;
  const rolling = !!model.inner && rolls(model.inner);
  const hang = rolling ? HANG.rolls : hangOf(state);
  const { fold } = hang;
  cape.needs = hang.lift;
  if (!rolling && !state.mounted && state.dead <= 0 && model.inner) {
    const body = model.inner as RigHuman;
    if (findCape(cape, body, "pelvis")) clearLegs(cape, body);
  }
  cape.lift += (cape.needs - cape.lift) * Math.min(1, dt * (rolling ? 25 : cape.needs > cape.lift ? 14 : 3.5));
  cape.dobra += (fold - cape.dobra) * Math.min(1, (rolling ? 25 : 8) * dt);
  cape.t += dt;
  const breeze = Math.min(1, cape.lift);
  const sway = cape.U.uManto.value;
  sway.x = cape.lift;
  sway.y = lightModels.on ? 0 : 0.03 + 0.05 * breeze;
  sway.z = cape.t;
  sway.w = lightModels.on ? 0 : 0.012 + 0.02 * breeze;
  if (model.inner) drapeElbows(cape, model.inner as RigHuman);
  const { value } = cape.U.uDobra;
  value.y = cape.dobra;
  value.z = cape.dobra * (state.moving ? (state.gallop ? 0.25 : 0.45) : 0.32);
  if (!flagsOf(cape.mesh).realMat) return;
  ghostly.uManto.value.copy(cape.U.uManto.value);
  ghostly.uDobra.value.copy(value);
  ghostly.uPivo.value.copy(cape.U.uPivo.value);
  for (const [i, elbow] of cape.U.uBracos.value.entries()) ghostly.uBracos.value[i]!.copy(elbow);
}
