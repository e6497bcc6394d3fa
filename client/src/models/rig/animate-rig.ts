import { type Object3D, type Quaternion, Vector3 } from "three";
import { clamp } from "../../base/numbers";
import { nativeRandom } from "../../base/random";
import { waveCape } from "../motion/cape";
import { followGround, leanIntoTurn } from "../motion/ground";
import { gait } from "../motion/legs";
import { animStep } from "../motion/throttle";
import type { AnimState, HeldTags, HumanoidModel, Model } from "../types";
import { isBow, isPole } from "../weapons/tables";
import { goBeside, stepAside } from "./beside";
import { swayCape, swayManto } from "./cape";
import { type ClipContext, chooseClip, newClipMemory, workKind } from "./choose-clip";
import { gaitFor, isGait } from "./gears";
import { updateGrip } from "./grip";
import { steadyShield, walkOn } from "./lower-body";
import { aimAt } from "./pick-reach";
import { holdPole, newPoleMemory } from "./poles";
import { mountedArms, sitLegs } from "./rider";
import { DUAS_MAOS } from "./two-hands";
import type { RigHuman, RigMemory } from "./types";
import { newWorkMemory, tellHead, updateWorkTool, workClip } from "./work";
import { TOOL_WORK, WORK } from "./work-table";

/** Moves a loaded person or monster: one clip at a time, and over it what clips cannot know. */

const memories = new WeakMap<Model, RigMemory>();

export function memoryOf(model: Model): RigMemory {
  let memory = memories.get(model);
  if (!memory) {
    memory = {
      ...{ clip: newClipMemory(), work: newWorkMemory(), pega: { l: 0, r: 0 }, pol: { l: 0, r: 0 } },
      pole: newPoleMemory(),
      ...{ strides: 0, step: 0, steady: 0, rideRest: 1, rideTwist: 0, selaT: 0, capa: null },
    };
    memories.set(model, memory);
  }
  return memory;
}

const tags = (object: Object3D): HeldTags => object.userData;

/** Whose clips are asked for now. One body is moved at a time, and leaves nothing to sweep up. */
let player: RigHuman | null = null;
const length = (clip: string): number => player?.actions[clip]?.getClip().duration ?? 0;
const _context: ClipContext = {
  ...{
    sub: "",
    weapon: null,
    shield: false,
    length,
    speed: 1,
    time: 0,
    pace: 0,
    back: false,
    work: null,
    chance: nativeRandom,
  },
};
const workOf = (tool: string): string | undefined => TOOL_WORK[tool];

function hasShield({ held }: HumanoidModel): boolean {
  for (const item of held) if (tags(item).shield) return true;
  return false;
}

/** Whether hands are led to a place in the world, over what the clip does. */
const reachesOut = ({ weaponKind }: HumanoidModel, { cur }: RigHuman): boolean =>
  isBow(weaponKind) || isPole(weaponKind) || (cur?.getClip().name ?? "") in DUAS_MAOS;

export function animateRig(actor: Model, state: AnimState, dt: number): void {
  const model = actor as HumanoidModel;
  const body = model.inner as RigHuman | undefined;
  if (!body) return;
  const memory = memoryOf(model);
  const { cur } = body;
  player = body;
  const kind = workKind(state, model.weaponKind ?? null, workOf);
  model.w += ((state.moving ? 1 : 0) - model.w) * Math.min(1, 10 * dt);
  followGround(model, state, dt);
  const context = _context;
  context.sub = model.sub;
  context.weapon = model.weaponKind ?? null;
  context.shield = hasShield(model);
  context.speed = cur?.timeScale ?? 1;
  context.time = cur?.time ?? 0;
  context.pace = gait.pace / (model.root.scale.y || 1);
  context.back = !!model._path?.back;
  context.work = kind && !state.mounted ? workClip(body, memory.work, kind, state, dt) : null;
  const choice = chooseClip(state, memory.clip, context, dt);
  const clip = length(choice.clip) ? choice.clip : "Idle_Loop";
  // What stands in for a missing clip goes on looping: nobody freezes.
  const once = !!choice.once && clip === choice.clip;
  const playing = body.cur?.getClip().name === clip;
  if ((!playing || (once && choice.again)) && !stepAside(body, choice)) {
    body.play(clip, { once, speed: choice.speed, fade: choice.fade ?? (once ? 0.08 : 0.2) });
    if (choice.from && body.cur) body.cur.time = choice.from;
    // Legs that went on during a blow are where they are.
    else if (memory.strides > 0 && body.cur && isGait(clip)) body.cur.time = memory.step * length(clip);
  } else if (body.cur) body.cur.timeScale = choice.speed;
  goBeside(body, choice);

  const step =
    state.dead > 0 && body.cur && body.cur.time >= body.cur.getClip().duration ? 0 : animStep(model, dt, state.mounted);
  if (step > 0) {
    body.mixer.update(step);
    const busy = state.attack >= 0 || (state.cast ?? 0) > 0 || !!context.work;
    const walks = state.moving && busy && !state.mounted && !state.dodge && !(state.dead > 0);
    walkOn(body, memory, walks ? gaitFor(state.speedK) : null, context, step);
    if (context.shield) steadyShield(body, memory, !state.mounted, step);
  }
  const rides = !!state.mounted && state.dead <= 0;
  // Whoever only swings a blade waits for the frame's own round of matrices.
  if (step > 0 && (body.own || rides || context.work || model.cape?.parent || reachesOut(model, body)))
    model.root.updateWorldMatrix(true, true);
  if (rides && step > 0 && !length("Ride_Idle")) sitLegs(model, body);
  const aim = typeof state.workAt === "number" ? aimAt(state.workAt) : 0;
  memory.work.aim += (aim - memory.work.aim) * Math.min(1, 5 * dt);
  updateWorkTool(model, body, memory.work, context.work ? kind : null, state, dt);
  if (step > 0) {
    updateGrip(model, body, memory, step);
    if (rides) mountedArms(model, body, memory, state, step);
    else holdPole(model, body, memory, step);
  }
  if (model.manto) swayManto(model, state, dt);
  else if (memory.capa) swayCape(memory.capa, model, state, dt);
  else if (model.cape?.parent) hangFromChest(model, state);
  const { work } = memory;
  if (work.hitTool) {
    const def = work.kind ? WORK[work.kind] : undefined;
    if (def) tellHead(model, def, work.hitTool);
    work.hitTool = null;
  }
  guard(model, body, dt);
  leanIntoTurn(model, state);
}

const _up = new Vector3();
const _ahead = new Vector3();

/** A plain cape hangs down from a chest that leans forward, and does not stand out behind it. */
function hangFromChest(model: HumanoidModel, state: AnimState): void {
  const { cape, root } = model;
  waveCape(model, state, 0);
  if (!cape?.parent) return;
  _up.setFromMatrixColumn(cape.parent.matrixWorld, 1).normalize();
  _ahead.setFromMatrixColumn(root.matrixWorld, 2).normalize();
  cape.rotation.x -= Math.max(0, Math.asin(clamp(_up.dot(_ahead), -1, 1)));
}

const GUARDED = new Set(["Idle_Shield_Loop", "Shield_OneShot"]);

/** A shield eases into its guard, and back. */
function guard({ held }: HumanoidModel, { cur }: RigHuman, dt: number): void {
  const up = GUARDED.has(cur?.getClip().name ?? "");
  for (const item of held) {
    const { guard: raised, base } = tags(item);
    if (!raised || !base) continue;
    const { p, q }: { p: Vector3; q: Quaternion } = up ? raised : base;
    const by = Math.min(1, 12 * dt);
    item.position.lerp(p, by);
    item.quaternion.slerp(q, by);
  }
}
