import { type Object3D, Vector3 } from "three";
import { clamp } from "../../base/numbers";
import { nativeRandom } from "../../base/random";
import { waveCape } from "../motion/cape";
import { followGround, leanIntoTurn } from "../motion/ground";
import { easeInto } from "../motion/held";
import { gait } from "../motion/legs";
import { animStep } from "../motion/throttle";
import type { AnimState, HeldTags, HumanoidModel, Model } from "../types";
import { isBow, isHafted, isPole } from "../weapons/tables";
import { goBeside, stepAside } from "./beside";
import { swayCape, swayManto } from "./cape";
import { type ClipChoice, type ClipContext, chooseClip, newClipMemory, workKind } from "./choose-clip";
import { gaitFor, isGait } from "./gears";
import { updateGrip } from "./grip";
import { laySkirt } from "./laid-skirt";
import { steadyShield, walkOn } from "./lower-body";
import { FALL } from "./pole-moves";
import { leadHeld, newPoleMemory } from "./poles";
import { mountedArms, sitLegs } from "./rider";
import { DUAS_MAOS } from "./two-hands";
import type { RigHuman, RigMemory } from "./types";
import { aimPick, newWorkMemory, tellHead, updateWorkTool, workClip } from "./work";
import { TOOL_WORK, WORK } from "./work-table";

/**
 * Moves a loaded person or monster: one clip at a time, and over it what clips cannot know.
 *
 * Twenty bodies leave no garbage in a frame, though each reckons with hundreds of fractions. The engine makes an object of a
 * fraction that it hands to a function, gets from one, or that may as well be nothing (`?? 0`, `null`). So what changes from
 * frame to frame stays in fields that are always numbers, and functions are handed the records that have them.
 * `npm run bench:models` tells whether it holds.
 */

const memories = new WeakMap<Model, RigMemory>();

export function memoryOf(model: Model): RigMemory {
  let memory = memories.get(model);
  if (!memory) {
    memory = {
      ...{ clip: newClipMemory(), work: newWorkMemory() },
      hands: { l: { grasps: 0, closed: 0, thumb: 0 }, r: { grasps: 0, closed: 0, thumb: 0 } },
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
const has = (clip: string): boolean => !!player?.actions[clip];
const length = (clip: string): number => player?.actions[clip]?.getClip().duration ?? 0;
const _context: ClipContext = {
  ...{
    sub: "",
    weapon: null,
    shield: false,
    has,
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
function reachesOut({ weaponKind }: HumanoidModel, { cur }: RigHuman): boolean {
  const clip = cur?.getClip().name ?? "";
  return isBow(weaponKind) || isPole(weaponKind) || isHafted(weaponKind) || clip === FALL || clip in DUAS_MAOS;
}

/** Tells what there is to choose from. */
function look(model: HumanoidModel, body: RigHuman): void {
  const { cur } = body;
  player = body;
  _context.sub = model.sub;
  _context.weapon = model.weaponKind ?? null;
  _context.shield = hasShield(model);
  _context.speed = cur ? cur.timeScale : 1;
  _context.time = cur ? cur.time : 0;
  _context.pace = gait.pace / (model.root.scale.y || 1);
  _context.back = !!model._path?.back;
}

/** Goes on with the chosen clip, or begins it. */
function follow(body: RigHuman, memory: RigMemory, choice: ClipChoice): void {
  const clip = has(choice.clip) ? choice.clip : "Idle_Loop";
  // What stands in for a missing clip goes on looping: nobody freezes.
  const once = !!choice.once && clip === choice.clip;
  const playing = body.cur?.getClip().name === clip;
  if ((!playing || (once && choice.again)) && !stepAside(body, choice)) {
    body.play(clip, { once, speed: choice.speed, fade: choice.fade >= 0 ? choice.fade : once ? 0.08 : 0.2 });
    if (choice.from && body.cur) body.cur.time = choice.from;
    // Legs that went on during a blow are where they are.
    else if (memory.strides > 0 && body.cur && isGait(clip)) body.cur.time = memory.step * length(clip);
  } else if (body.cur) body.cur.timeScale = choice.speed;
  goBeside(body, choice);
}

/** Radians by which clips lift a face to the game's camera. Whoever is shown at eye level looks ahead. */
const LIFTED = 0.24;

export function animateRig(actor: Model, state: AnimState, dt: number): void {
  const model = actor as HumanoidModel;
  const body = model.inner as RigHuman | undefined;
  if (!body) return;
  const memory = memoryOf(model);
  const context = _context;
  const kind = workKind(state, model.weaponKind ?? null, workOf);
  model.w += ((state.moving ? 1 : 0) - model.w) * Math.min(1, 10 * dt);
  followGround(model, state, dt);
  look(model, body);
  context.work = kind && !state.mounted ? workClip(body, memory.work, kind, state, dt) : null;
  follow(body, memory, chooseClip(state, memory.clip, context, dt));

  const step =
    state.dead > 0 && body.cur && body.cur.time >= body.cur.getClip().duration ? 0 : animStep(model, dt, state.mounted);
  if (step > 0) {
    body.mixer.update(step);
    if (state.vitrine) body.bones["Head"]?.rotateX(LIFTED);
    const busy = state.attack >= 0 || (state.cast ?? 0) > 0 || !!context.work;
    const walks = state.moving && busy && !state.mounted && !state.dodge && !(state.dead > 0);
    walkOn(body, memory, walks ? gaitFor(state) : null, context, step);
    if (context.shield) steadyShield(body, memory, !state.mounted, step);
    if (body.skirt) laySkirt(body, body.skirt);
  }
  const rides = !!state.mounted && state.dead <= 0;
  // Whoever only swings a blade waits for the frame's own round of matrices.
  if (step > 0 && (body.own || rides || context.work || model.cape?.parent || reachesOut(model, body)))
    model.root.updateWorldMatrix(true, true);
  if (rides && step > 0 && !has("Ride_Idle")) sitLegs(model, body);
  aimPick(memory.work, state, dt);
  updateWorkTool(model, body, memory.work, context.work ? kind : null, state, dt);
  if (step > 0) {
    updateGrip(model, body, memory, step);
    if (rides) mountedArms(model, body, memory, state, step);
    else leadHeld(model, body, memory, step);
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
    if (raised && base) easeInto(item, up ? raised : base, 12, dt);
  }
}
