import {
  type Bone,
  Box3,
  type BufferGeometry,
  Color,
  Group,
  type MeshStandardMaterial,
  type Object3D,
  type SkinnedMesh,
  Vector3,
} from "three";
import { clone as cloneSkinned } from "three/examples/jsm/utils/SkeletonUtils.js";
import { nativeRandom } from "../../base/random";
import { lightEdges } from "../../render/materials/edge-light";
import { fitSkinnedBounds } from "../../render/skinned/bounds";
import { markKin } from "../../render/skinned/draw-bodies";
import { lightenBones } from "../../render/skinned/light-bones";
import { mergeSkinnedMeshes } from "../../render/skinned/merge";
import { followGround, leanIntoTurn } from "../motion/ground";
import { gait } from "../motion/legs";
import { animStep } from "../motion/throttle";
import { newModel, shadowDisc } from "../shared";
import { tellDisc } from "../signals/shadow-discs";
import type { AnimState, Model } from "../types";
import { goBeside } from "./beside";
import { type ClipAction, ClipPlayer } from "./clip-player";
import { lazyActions, playClip } from "./human";
import { rigLib } from "./library";
import { ANIMAL_COATS, ANIMAL_RIGS, type AnimalRigDef } from "./names";
import { sewTack } from "./sewn-tack";
import { lengthenStride } from "./stride";

/** Animals that are loaded with clips of their own: how they are built, what they play, and where one sits on them. */

interface AnimalModel extends Model {
  mixer: ClipPlayer;
  actions: Record<string, ClipAction | undefined>;
  len: number;
  /** What it half does while it walks slowly: it stands. */
  beside: ClipAction | null;
  react: string | null;
  reactT: number;
  seatBone: Bone | null;
  seatOff: number;
  seatBack: number;
  seat0: number;
  tacked: boolean;
  /** Puts the tack on the body or takes it off, where it is no mesh of its own. */
  saddle: ((on: boolean) => void) | null;
  lastAtk: number;
  eating: boolean;
  /** Seconds to the next change between grazing and standing. */
  eatT: number;
  /** The ground speeds for which its gaits were made, in m/s at scale 1: its file tells them. */
  pace: { walk: number; run: number } | null;
  /** What it was cloned from. */
  file: Object3D;
  /** How many times as far as in the clip its legs swing now. */
  stride: number;
}

type Body = SkinnedMesh<BufferGeometry, MeshStandardMaterial>;

const _coat = new Color();

type Look = NonNullable<AnimalRigDef["look"]>;

function adjust(material: MeshStandardMaterial, { env, color = 1, rough = 1, glow, glowK = 0.15 }: Look): void {
  if (env !== undefined) material.envMapIntensity = env;
  material.color.multiplyScalar(color);
  material.roughness *= rough;
  if (!material.map || glow === undefined) return;
  material.emissiveMap = material.map;
  material.emissive = new Color(glow);
  material.emissiveIntensity = glowK;
}

const boxes = new WeakMap<Object3D, Box3>();

/** The room that an animal takes at rest. All of a kind take the same, and measuring one means bending its whole skin. */
function boxOf(scene: Object3D): Box3 {
  let box = boxes.get(scene);
  if (!box) {
    box = new Box3().setFromObject(scene);
    boxes.set(scene, box);
  }
  return box;
}

/** The largest patch of shade under a body, in metres. */
const WIDEST_DISC = 1.6;
/** Seconds from the beginning of an animal's blow until it strikes. */
const STRIKES_AFTER = 0.33;

/** A loaded animal; null when its file is not there. Without a coat, one is drawn. */
export function makeAnimalRig(kind: string, scale = 1, wanted?: number): Model | null {
  const def = ANIMAL_RIGS[kind];
  const source = def && rigLib()?.animals[def.file];
  if (!source) return null;
  const size = scale * (def.k ?? 1);
  const body = cloneSkinned(source.scene);
  const root = new Group().add(body);
  const mats: MeshStandardMaterial[] = [];
  const tack: Body[] = [];
  const bones: Record<string, Object3D | undefined> = Object.create(null);
  const coats = ANIMAL_COATS[kind] ?? [];
  const coat = coats[(wanted ?? Math.floor(nativeRandom() * coats.length)) % coats.length];
  body.traverse((object) => {
    if ((object as Bone).isBone) bones[object.name] = object;
    const mesh = object as Body;
    if (!mesh.isMesh) return;
    const names = `${mesh.name} ${mesh.parent?.name ?? ""}`;
    const eye = /olhos/i.test(names);
    const gear = /_(sela|arreio)/i.test(names);
    markKin(mesh.material);
    mesh.material = mesh.material.clone();
    // A saddle's shadow lies within the animal's own.
    Object.assign(mesh, { castShadow: !gear, receiveShadow: true, frustumCulled: false });
    if (gear) tack.push(mesh);
    if (def.look && !gear && !eye) adjust(mesh.material, def.look);
    if (coat && !gear && !eye && !/barda/i.test(names)) mesh.material.color.multiply(_coat.setRGB(...coat));
    if (mesh.material.emissive && !eye) mats.push(mesh.material);
  });
  const bounds = boxOf(source.scene);
  const mixer = new ClipPlayer(body);
  const clips = Object.fromEntries(source.clips.map((clip) => [clip.name, clip]));
  const seatBone = (bones["saddle"] ?? bones[def.seat?.[0] ?? ""] ?? null) as Bone | null;
  const model = newModel<AnimalModel>({
    ...{ root, kind: "animal", sub: kind, mesh: body, bones, mats, tack, held: [], parts: {}, base: {} },
    ...{ animal: true, big: true, height: bounds.max.y * size, len: (bounds.max.z - bounds.min.z) * size },
    ...{ mixer, actions: lazyActions(mixer, clips), cur: null, beside: null, react: null, reactT: 0 },
    ...{ seatBone, seatOff: bones["saddle"] ? 0 : (def.seat?.[1] ?? 0), seatBack: def.seatBack ?? 0, seat0: 0 },
    ...{
      tacked: false,
      saddle: null,
      lastAtk: -1,
      eating: false,
      eatT: 2 + 6 * nativeRandom(),
      pace: bones["root"]?.userData["pace"] ?? null,
      file: source.scene,
      stride: 1,
    },
  });
  Object.defineProperty(model, "seat", { get: seatOf, enumerable: true, configurable: true });
  root.scale.setScalar(size);
  root.add(tellDisc(shadowDisc(Math.min(0.4 * (bounds.max.z - bounds.min.z), WIDEST_DISC))));
  play(model, "Idle_Loop");
  mixer.update(0);
  if (seatBone) {
    model.seatPos = new Vector3();
    tellSeat(model);
    model.seat0 = model.bob ?? 0;
    model.bob = 0;
  }
  for (const mesh of tack) mesh.visible = false;
  mergeSkinnedMeshes(body);
  // A file begins with the body itself.
  const skin = body.getObjectByProperty("material", mats[0]) as Body | undefined;
  model.saddle = skin ? sewTack(skin, tack) : null;
  if (model.saddle) model.mats = mats.filter((material) => !tack.some((mesh) => mesh.material === material));
  fitSkinnedBounds(root);
  lightEdges(body);
  lightenBones(Object.values(bones));
  return model;
}

/** Lets a clip begin, unless it goes on. */
function play(model: AnimalModel, name: string, fade = 0.25, once = false): void {
  const before = model.cur;
  if (!once && before && before.getClip().name === name) return;
  // Whoever half stood stands now; anything else begins over both.
  if (model.beside && model.beside !== model.actions[name]) model.beside.fadeOut(fade);
  model.beside = null;
  const action = playClip(model, name, { fade, once });
  // Herds do not breathe in step.
  if (action && action !== before && name === "Idle_Loop") action.time = nativeRandom() * action.getClip().duration;
}

const _place = new Vector3();

function tellSeat(model: AnimalModel): void {
  const { root, seatBone, seatPos, seatOff, seatBack } = model;
  if (!seatBone || !seatPos) return;
  const size = root.scale.y;
  seatPos.copy(seatBone.getWorldPosition(_place));
  seatPos.y += seatOff * size;
  if (seatBack) {
    const { y: yaw } = root.rotation;
    seatPos.x -= Math.sin(yaw) * seatBack * size;
    seatPos.z -= Math.cos(yaw) * seatBack * size;
  }
  model.bob = seatPos.y - root.getWorldPosition(_place).y - model.seat0;
}

/** Worked out when somebody asks: what may as well be null cannot be changed in place. */
function seatOf(this: AnimalModel): number | null {
  return this.seatPos ? this.seat0 + (this.bob ?? 0) : null;
}

/** Whether it grazes now: of itself it does so for a while, then looks up. */
function grazing(model: AnimalModel, { eat }: AnimState, dt: number): boolean {
  if (!model.actions["Eat_Loop"] || eat === false) return false;
  if (eat) return true;
  model.eatT -= dt;
  if (model.eatT <= 0) {
    model.eating = !model.eating;
    model.eatT = model.eating ? 6 + 8 * nativeRandom() : 4 + 6 * nativeRandom();
  }
  return model.eating;
}

function react(model: AnimalModel, clip: string, fade: number): void {
  model.react = clip;
  model.reactT = model.actions[clip]?.getClip().duration ?? 0;
  play(model, clip, fade, true);
}

const SLOWEST = 0.6;
/** A gallop plays no faster than this; then its steps grow longer, up to so many times. */
const FASTEST = 1.5;
const LONGEST = 1.25;
const _amble = { beside: null as string | null, share: 0 };

/** How fast a gait plays: as the ground passes below, within what looks natural. */
function move(model: AnimalModel, state: AnimState, dt: number): void {
  const { moving, speedK = 1 } = state;
  const { pace, root } = model;
  const over = gait.pace / (root.scale.y || 1);
  let stride = 1;
  if (moving && speedK > 1.2 && model.actions["Run_Loop"]) {
    const speed = pace ? over / pace.run : speedK / 1.5;
    play(model, "Run_Loop");
    if (model.cur) model.cur.timeScale = Math.min(FASTEST, Math.max(0.75, speed));
    if (pace) stride = Math.min(LONGEST, Math.max(1, speed / FASTEST));
  } else if (moving) {
    const speed = pace ? over / pace.walk : speedK;
    play(model, "Walk_Loop");
    if (model.cur) model.cur.timeScale = Math.min(1.6, Math.max(SLOWEST, speed));
    // Slower still, steps grow shorter.
    _amble.share = Math.min(0.7, Math.max(0, 1 - speed / SLOWEST));
    _amble.beside = _amble.share ? "Idle_Loop" : null;
    goBeside(model, _amble);
  } else {
    const clip = grazing(model, state, dt) ? "Eat_Loop" : "Idle_Loop";
    const eats = clip === "Eat_Loop" || model.cur?.getClip().name === "Eat_Loop";
    play(model, clip, eats ? 0.7 : 0.25);
  }
  model.stride += (stride - model.stride) * Math.min(1, 6 * dt);
}

export function animateAnimal(actor: Model, state: AnimState, dt: number): void {
  const model = actor as AnimalModel;
  const { attack, dead, moving, tack = false } = state;
  model.w += ((moving ? 1 : 0) - model.w) * Math.min(1, 10 * dt);
  followGround(model, state, dt);
  if (moving && model.eating) {
    model.eating = false;
    model.eatT = 3 + 4 * nativeRandom();
  }
  if (tack !== model.tacked) {
    model.tacked = tack;
    for (const mesh of model.tack ?? []) mesh.visible = tack;
    model.saddle?.(tack);
  }
  // An announced blow is a matter of its last moment.
  const blow = (state.windUp ?? 0) > STRIKES_AFTER ? -1 : attack;
  const begins = blow >= 0 && model.lastAtk < 0;
  model.lastAtk = blow;
  if (dead > 0) {
    model.react = null;
    if (model.cur?.getClip().name !== "Death") play(model, "Death", 0.15, true);
  } else {
    if (begins && model.actions["Attack"]) react(model, "Attack", 0.12);
    else if (model.hitReq && !model.react && model.actions["Hit"]) react(model, "Hit", 0.08);
    if (model.react) {
      model.reactT -= dt;
      if (model.reactT <= 0.15) model.react = null;
    }
    if (!model.react) move(model, state, dt);
  }
  // Also while it is dead: nobody flinches at his rebirth.
  model.hitReq = false;
  const step = animStep(model, dt, tack);
  if (step > 0) {
    model.mixer.update(step);
    if (model.stride > 1.01 && model.cur?.getClip().name === "Run_Loop")
      lengthenStride(model.file, model.bones, model.stride);
  }
  leanIntoTurn(model, state);
  if (step > 0 || tack) tellSeat(model);
}
