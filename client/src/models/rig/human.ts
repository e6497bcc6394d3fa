/*
 * Builds a dressed, animated body out of the shared parts in the library. makeRigHuman copies the
 * base body, binds clothes, hair and brows to the same bones by name, picks the clips that suit
 * the base and starts the idle loop, so that one clip moves body and clothes alike. Materials are
 * copied before they are coloured, since the library lends the same ones to every body. Rests of
 * spine and fingers and the height of the shoulder are taken before the first clip starts, because
 * clips change the pose.
 */
import {
  type Bone,
  Color,
  Group,
  Matrix4,
  type MeshStandardMaterial,
  type Object3D,
  type Quaternion,
  Skeleton,
  type SkinnedMesh,
} from "three";
import { clone as cloneSkinned } from "three/examples/jsm/utils/SkeletonUtils.js";
import { lightModels } from "../../render/asset-package";
import { markKin } from "../../render/skinned/draw-bodies";
import { lightenBones } from "../../render/skinned/light-bones";
import type { ArmorLook } from "../types";
import { dyeArmour } from "./armour-dye";
import type { ClipSet } from "./clip-ops";
import { type ClipAction, ClipPlayer } from "./clip-player";
import { keepAbove } from "./cuts";
import { fingerBones } from "./grip";
import { baseClips, type RigLib, rigLib } from "./library";
import { MONSTER_RIGS, OWN_PROPORTIONS, type SexLetter } from "./names";
import { dyeShirt, ganhoPele, paintFace, paintHair, tintaPano } from "./skin-shaders";
import { SPINE } from "./two-hands";
import type { AttachOptions, RigHuman } from "./types";

/** How a loaded body is dressed. */
export interface RigOptions {
  sex?: "male" | "female";
  /**
   * Without it the body is base_male or base_female. The name also decides whether it is treated
   * as a hero, and which clips it gets.
   */
  base?: string;
  outfit?: "peasant" | "ranger" | null;
  clothTint?: Color | null;
  skinTint?: Color | null;
  hairTint?: number;
  hair?: string | null;
  /**
   * Heroes have "rala" painted on the chin only, while "full" and "goatee" add a mesh over a
   * fainter paint. Other bodies get nothing for "rala".
   */
  beard?: false | "full" | "goatee" | "rala";
  chestLook?: ArmorLook | null;
  ownProportions?: boolean;
  /** The colour of dyed cloth; leather and linen keep theirs. */
  clothDye?: number | null;
  /** Heroes only: tone, style of hair, and a shaved scalp. */
  skinTone?: number | null;
  cabelo?: string | null;
  raspado?: boolean;
  hood?: boolean;
}

const HAIR = 0x24160c;
/** Heads are larger than life, so that they are told from far above. */
const HEAD_SIZE = 1.12;

type Standard = MeshStandardMaterial;

export const skinnedIn = (root: Object3D): SkinnedMesh[] => {
  const meshes: SkinnedMesh[] = [];
  root.traverse((object) => {
    if ((object as SkinnedMesh).isSkinnedMesh) meshes.push(object as SkinnedMesh);
  });
  return meshes;
};

const materialName = (mesh: SkinnedMesh): string => (mesh.material as Standard).name;
const both = (mesh: SkinnedMesh): string => `${mesh.name} ${materialName(mesh)}`;

const BODY = /superhero|retopology|meshy|mpfb/i;

/** Actions are made when somebody first plays them. */
export function lazyActions(mixer: ClipPlayer, clips: ClipSet): Record<string, ClipAction | undefined> {
  // Without a prototype, a name such as "constructor" finds nothing inherited here and gives
  // undefined, as any unknown clip does.
  const made: Record<string, ClipAction | undefined> = Object.create(null);
  return new Proxy(made, {
    get(actions, name: string) {
      const clip = clips[name];
      if (clip) actions[name] ??= mixer.clipAction(clip);
      return actions[name];
    },
    // Asking whether a clip is there looks at the clips, so it makes no action.
    has: (_, name) => name in clips,
    // The target starts out empty, so keys are told from the clips. Listing keys also asks for
    // descriptors, and those must be configurable: a proxy that reports a fixed property which its
    // target lacks throws a TypeError.
    ownKeys: () => Reflect.ownKeys(clips),
    getOwnPropertyDescriptor: (_, name) =>
      name in clips ? { configurable: true, enumerable: true, writable: true, value: undefined } : undefined,
  });
}

interface PlayOptions {
  fade?: number;
  once?: boolean;
  speed?: number;
}

interface Player {
  actions: Record<string, ClipAction | undefined>;
  cur?: ClipAction | null;
}

/** Starts a clip over the present one. A loop that plays already only takes the new speed. */
export function playClip(player: Player, name: string, { fade = 0.2, once = false, speed = 1 }: PlayOptions = {}) {
  const action = player.actions[name];
  if (!action) return null;
  // Whoever asks for the same loop in each frame does not restart it. A clip that plays once goes
  // past this and begins anew, without fading against itself.
  if (player.cur === action && !once) {
    action.timeScale = speed;
    return action;
  }
  action.begin(once, speed);
  // The very first clip has nothing to fade from, so it starts without a fade.
  if (player.cur && player.cur !== action) {
    player.cur.fadeOut(fade);
    action.fadeIn(fade);
  }
  player.cur = action;
  return action;
}

/** Matrices that a body file carries for heads of another size. */
interface Fit {
  /**
   * Null when the file carries no list of sixteen numbers; parts are then bound as they came.
   */
  head: Matrix4 | null;
  beard: Matrix4 | null;
  inverses: Record<string, Matrix4 | undefined>;
}

const matrixOf = (numbers: unknown): Matrix4 | null =>
  Array.isArray(numbers) && numbers.length === 16 ? new Matrix4().fromArray(numbers) : null;

/**
 * The first mesh that carries a head fit speaks for the whole body. Its inverse bind matrices are
 * kept by bone name, because a part may list the same bones in another order.
 */
function fitOf(meshes: readonly SkinnedMesh[]): Fit {
  const carrier = meshes.find(({ userData }) => userData["head_fit"]);
  const head = matrixOf(carrier?.userData["head_fit"]);
  const inverses: Fit["inverses"] = Object.create(null);
  carrier?.skeleton.bones.forEach(({ name }, i) => {
    inverses[name] = carrier.skeleton.boneInverses[i];
  });
  return { head, beard: matrixOf(carrier?.userData["beard_fit"]) ?? head, inverses };
}

function fitFor({ head, beard }: Fit, part: string): Matrix4 | null {
  // Must be asked first: "hair_beard_claro" also begins with "hair_" and would get the matrix of
  // the head.
  if (part.startsWith("hair_beard") || part.startsWith("hair_goatee")) return beard;
  return /^(hair_|eyebrows|elmo)/.test(part) ? head : null;
}

export const ownMaterial = (mesh: SkinnedMesh): Standard => {
  markKin(mesh.material as Standard);
  const material = (mesh.material as Standard).clone();
  mesh.material = material;
  return material;
};

/** Binds copies of a part's meshes to the bones of a body. */
function attachPart(
  lib: RigLib,
  root: Object3D,
  bones: RigHuman["bones"],
  fit: Fit,
  part: string,
  { tint, tinted, only }: AttachOptions,
): SkinnedMesh[] {
  const source = lib.parts[part];
  if (!source) return [];
  const shift = fitFor(fit, part);
  // Their own bones stay in the library: fifty for each lock of hair.
  const meshes = skinnedIn(source)
    .filter(({ name }) => !only || only(name))
    .map((mesh) => mesh.clone(false));
  for (const mesh of meshes) {
    const { skeleton, bindMatrix } = mesh;
    const inverses = skeleton.boneInverses.map((own, i) => {
      const theirs = shift && fit.inverses[skeleton.bones[i]!.name];
      // A vertex passes through the fit first, then through the body's own inverse. The clone
      // matters, as multiply writes into its matrix and would bend the body itself. Unfitted
      // inverses are still the library's objects and must not be changed in place.
      return theirs ? theirs.clone().multiply(shift) : own;
    });
    // The order must stay that of the part, because its vertices name bones by index. A bone that
    // the body lacks is filled by the part's own, so no index is left empty.
    const joined = skeleton.bones.map((bone) => bones[bone.name] ?? bone);
    mesh.bind(new Skeleton(joined, inverses), bindMatrix.clone());
    const material = ownMaterial(mesh);
    // A tint of 0 is black and counts, hence the tests for null and undefined.
    if (tint !== null && tint !== undefined && (!tinted || tinted.test(materialName(mesh) + mesh.name)))
      material.color.set(tint);
    root.add(mesh);
    mesh.position.set(0, 0, 0);
    mesh.quaternion.identity();
    mesh.scale.set(1, 1, 1);
  }
  return meshes;
}

const letterOf = (sex: string): SexLetter => (sex === "female" ? "f" : "m");

/** Skin, dye and hair of the heroes' bodies. */
function applyMpfbLook(
  lib: RigLib,
  options: RigOptions,
  meshes: readonly SkinnedMesh[],
  attach: RigHuman["attach"],
): void {
  const { sex = "male", skinTone, clothDye, cabelo, raspado, beard, hairTint = HAIR } = options;
  const letter = letterOf(sex);
  const masks = lib.mascaras;
  // Strength of the painted hair: a shaved scalp wins with 1 even if a style is given, a style has
  // 0.35 beneath it, and neither gives 0.
  const scalp = raspado ? 1 : cabelo ? 0.35 : 0;
  const chin = sex === "male" && beard ? (beard === "rala" ? 1 : 0.35) : 0;
  for (const mesh of meshes) {
    const material = mesh.material as Standard;
    if (!mesh.name.includes("MpfbBody") || !material.map) continue;
    // Replaces a skinTint that was copied onto this material earlier. Tone 0 is a tone too.
    if (skinTone !== null && skinTone !== undefined) material.color.copy(ganhoPele(skinTone));
    const mask = masks?.pelos[letter];
    if (mask && (scalp || chin))
      paintHair(material, { mask, scalp, beard: chin, hair: new Color(hairTint).multiplyScalar(0.5) });
    else paintFace(material);
  }
  const dyed = letter === "f" ? masks?.roupaF : masks?.roupa;
  if (clothDye !== null && clothDye !== undefined && dyed)
    for (const mesh of meshes)
      if (mesh.name.startsWith("Roupa_camisa")) dyeShirt(ownMaterial(mesh), dyed, tintaPano(clothDye));
  const collection = `cabelos_${letter}_mpfb`;
  // Leaves before the brows are hidden, so a body without this collection keeps the ones it came
  // with.
  if (!lib.parts[collection]) return;
  for (const mesh of meshes) if (/eyebrow/i.test(mesh.name)) mesh.visible = false;
  // Colours after attaching, not through the tint option, because brows take a darker shade: each
  // channel of hairTint times 0.75.
  const take = (only: (name: string) => boolean, shade = 1): void => {
    for (const mesh of attach(collection, { only })) {
      const material = mesh.material as Standard;
      material.color.set(hairTint).multiplyScalar(shade);
      // Strands are cut out: where the canvas smooths edges, it smooths theirs as well.
      material.alphaToCoverage = material.alphaTest > 0;
    }
  };
  take((name) => name.startsWith("Sobrancelha"), 0.75);
  if (cabelo) take((name) => name === `Cabelo_${cabelo}`);
  if (sex === "male" && (beard === "full" || beard === "goatee")) take((name) => name === `Barba_${beard}`);
}

const MONSTERS: ReadonlySet<string> = new Set(Object.values(MONSTER_RIGS).map((def) => def!.file));

/** Hair, beard and brows of all other bodies are parts of their own. Monsters are whole: a skull has no brows. */
function applyPlainHair(lib: RigLib, options: RigOptions, meshes: readonly SkinnedMesh[], attach: RigHuman["attach"]) {
  const { sex, hair, beard, hairTint: tint = HAIR } = options;
  if (hair) attach(`hair_${hair}_claro`, { tint });
  if (beard && beard !== "rala") attach(beard === "goatee" ? "hair_goatee_claro" : "hair_beard_claro", { tint });
  const brows = sex === "female" ? "eyebrows_female_claro" : "eyebrows_regular_claro";
  // The body's own brows are hidden only when there are others to put in their place.
  if (!lib.parts[brows] || MONSTERS.has(options.base ?? "")) return;
  for (const mesh of meshes) if (/brow/i.test(both(mesh))) mesh.visible = false;
  attach(brows, { tint });
}

const NO_SHADOW = /hair|beard|brow|feet|arms_2|bracer|^gola$|^capa$/i;

/**
 * Copies, since the bones' own quaternions change with the pose. Bones that are missing stand as
 * undefined, which curlFingers takes as a rest that is not known.
 */
const restsOf = (bones: RigHuman["bones"], names: readonly string[]): Record<string, Quaternion | undefined> =>
  Object.fromEntries(names.map((name) => [name, bones[name]?.quaternion.clone()]));

/** Parts of an outfit that keep their own colours: a collar, a cloak, and shoes. */
const UNDYED = /^(Gola|Capa)$|_Feet$/;

/** A dye that shows as wished on pieces which wear a tint already. */
const over = ({ r, g, b }: Color, tint: Color | null | undefined): Color =>
  tint ? new Color(r / tint.r, g / tint.g, b / tint.b) : new Color(r, g, b);

/** A dressed body with clips of its own; null when its file or that of its clothes is not there. */
export function makeRigHuman(options: RigOptions): RigHuman | null {
  const lib = rigLib();
  const { sex = "male", hairTint = HAIR, skinTint, outfit, chestLook } = options;
  const base = options.base ?? `base_${sex}`;
  const source = lib?.parts[base];
  if (!lib || !source || (outfit && !lib.parts[`outfit_${sex}_${outfit}`])) return null;
  const root = new Group();
  // A plain clone would leave the copied meshes on the library's skeleton; this one gives the copy
  // bones of its own.
  const copy = cloneSkinned(source);
  root.add(copy);
  const bones: RigHuman["bones"] = Object.create(null);
  copy.traverse((object) => {
    if ((object as Bone).isBone) bones[object.name] = object as Bone;
  });
  const meshes = skinnedIn(copy);
  for (const mesh of meshes) {
    const material = ownMaterial(mesh);
    const name = materialName(mesh) + mesh.name;
    if (skinTint && /Superhero|Regular|Body|Retopology/i.test(name)) material.color.copy(skinTint);
    // Comes after the skin, so a mesh whose names fit both tests ends with the colour of hair.
    if (/hair|brow/i.test(name)) material.color.set(hairTint);
  }
  const fit = fitOf(meshes);
  const attach: RigHuman["attach"] = (part, more = {}) => attachPart(lib, root, bones, fit, part, more);
  if (outfit) {
    const { clothTint: tint, clothDye } = options;
    const worn = attach(`outfit_${sex}_${outfit}`, { ...(tint && { tint }), tinted: /Body|Arms|Legs|Hood/i });
    const cloth = worn.filter(({ name }) => !UNDYED.test(name)).map((mesh) => mesh.material as Standard);
    // The dye is divided by the tint beforehand: with a tint of 0.5 in red and a wished 0.4, over
    // gives 0.8, and 0.8 times 0.5 is 0.4 again.
    if (clothDye !== null && clothDye !== undefined) dyeArmour(cloth, over(tintaPano(clothDye), tint));
    // An outfit that yields no meshes leaves the body whole.
    if (worn.length)
      for (const mesh of meshes)
        if (/superhero|retopology|body/i.test(both(mesh))) keepAbove(mesh, chestLook ? 0.87 : 0.845);
  }
  const hero = OWN_PROPORTIONS.has(base);
  if (hero) applyMpfbLook(lib, options, meshes, attach);
  else applyPlainHair(lib, options, meshes, attach);

  // Hair and beard that are bound to this bone grow along with it.
  if (hero) bones["Head"]?.scale.setScalar(HEAD_SIZE);
  const mixer = new ClipPlayer(root);
  const plain = options.ownProportions ? lib.clipsRot : lib.clips;
  // Other bodies prefer clips made for their base, and fall back on the common set chosen above.
  const clips = hero ? baseClips(lib, base) : (lib.clipsRotBase[base] ?? plain);
  // Goes through the root, so clothes and hair are included; parts attached later do not pass
  // here. The bounding sphere does not follow the bones, and culling by it could drop a body in
  // view.
  for (const mesh of skinnedIn(root)) {
    mesh.frustumCulled = false;
    mesh.castShadow = !(lightModels.on && NO_SHADOW.test(mesh.name));
  }
  lightenBones(Object.values(bones));
  // The shoulder's matrixWorld is read below and would be stale without this.
  root.updateMatrixWorld(true);
  const body: RigHuman = {
    ...{ root, sex, bones, mixer, attach, own: hero, cur: null },
    actions: lazyActions(mixer, clips),
    bodyMesh: meshes.find((mesh) => BODY.test(both(mesh))) ?? null,
    bodySrc: skinnedIn(source).findLast((mesh) => BODY.test(both(mesh))) ?? null,
    restEspinha: restsOf(bones, SPINE),
    restDedos: restsOf(bones, [...fingerBones("l"), ...fingerBones("r")]),
    play: (clip, how) => playClip(body, clip, how),
  };
  const shoulder = bones["upperarm_r"];
  // Element 13 is the height. The root has no parent yet, so it is measured from the body's own
  // origin.
  if (shoulder) body.ombroY = shoulder.matrixWorld.elements[13];
  body.play("Idle_Loop");
  return body;
}
