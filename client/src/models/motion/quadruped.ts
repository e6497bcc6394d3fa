import { Matrix4, type SkinnedMesh, Vector3 } from "three";
import { clamp01, lerp, TAU } from "../../base/numbers";
import { type Table, table } from "../../base/table";
import { QUAD_SHAPES } from "../beasts/quad/shapes";
import { shankLength, shankOf, standsAt } from "../beasts/quad/skeleton";
import { restAt } from "../people/skeleton";
import type { AnimState, Model } from "../types";
import { ease, type Weighted } from "./ease";
import { gait, hinge, makeLeg, solveLeg, stepFoot } from "./legs";

/** A wolf's leg. Longer ones step more slowly. */
const WOLF_LEG = 0.5;

interface LegPlan {
  u: string;
  l: string;
  hind: boolean;
  side: -1 | 1;
  /** Where in the cycle it touches down, walking and running. */
  walk: number;
  run: number;
}

const LEGS: readonly LegPlan[] = [
  { u: "flu", l: "fll", hind: false, side: -1, walk: 0.25, run: 0 },
  { u: "fru", l: "frl", hind: false, side: 1, walk: 0.75, run: 0.42 },
  { u: "blu", l: "bll", hind: true, side: -1, walk: 0, run: 0.55 },
  { u: "bru", l: "brl", hind: true, side: 1, walk: 0.5, run: 0.97 },
];

/** A fore or hind leg, at scale 1. */
interface LegBuild {
  /** The lower leg, and how far it reaches when stretched. */
  shank: number;
  reach: number;
  /** Where the foot stands in front of shoulder or hip, and how the lower leg leans there. */
  stand: number;
  lean: number;
  /** From the middle of the trunk forward to the shoulder, or back to the hip. */
  at: number;
  /** From the end of the leg forward to the toes and back to the heel. */
  toe: number;
  heel: number;
  /** The joint in the middle points backward: a hock, or the elbow of a beast on broad paws. */
  back: boolean;
}

/** What the gait needs of a body's measures, at scale 1. */
interface Build {
  /** Length of an upper leg. */
  half: number;
  fore: LegBuild;
  hind: LegBuild;
  sprawl: number;
  halfWidth: number;
  /** How far it throws itself at its enemy. */
  lunge: number;
  /** From the neck's joint up to the skin above it, where a throat pumps air as a toad's does. */
  throat: number;
}

function buildOf(model: Model): Build {
  const half = ((model.base.bodyY ?? 0.5) - 0.06) / 2;
  const shape = QUAD_SHAPES[model.sub ?? ""];
  const len = shape?.len ?? 0.4;
  const legOf = (hind: boolean): LegBuild => {
    const shank = shape ? shankLength(shape, hind) : half;
    const reach = shape ? shankOf(shape, hind) : half;
    const stand = shape ? standsAt(shape, hind) : 0;
    const foot = footOf(model, hind ? "bll" : "fll", shank);
    const back = hind || foot.toe > 0.8 * half;
    Object.assign(leg, { upper: half, lower: reach, drop: half + shank, fore: stand });
    solveLeg(leg, back);
    return { shank, reach, stand, lean: leg.thigh + leg.knee, at: hind ? -0.2 * len : 0.42 * len, ...foot, back };
  };
  return {
    half,
    fore: legOf(false),
    hind: legOf(true),
    sprawl: shape?.sprawl ?? 0,
    halfWidth: (shape?.bodyR ?? 0.14) * 0.9,
    lunge: shape ? 0.25 : 0.075,
    throat: shape?.headKind === "toad" ? 0.33 : 0,
  };
}

/** Measures a foot as it was sculpted: flat on the ground, under a standing leg. */
function footOf(model: Model, bone: string, shank: number): { toe: number; heel: number } {
  const { geometry, skeleton } = model.mesh as SkinnedMesh;
  const at = skeleton.bones.findIndex(({ name }) => name === bone);
  const position = geometry.getAttribute("position");
  const skin = geometry.getAttribute("skinIndex");
  const end = new Vector3(0, -shank, 0).applyMatrix4(new Matrix4().copy(skeleton.boneInverses[at] as Matrix4).invert());
  let toe = 0;
  let heel = 0;
  for (let i = 0; i < position.count; i++) {
    if (skin.getX(i) !== at || position.getY(i) > 0.25 * shank) continue;
    toe = Math.max(toe, position.getZ(i) - end.z);
    heel = Math.max(heel, end.z - position.getZ(i));
  }
  return { toe, heel };
}

/** A beast draws back, throws itself forward so that it arrives at .55, when the blow counts, and recovers. */
export function lunge({ attack: p }: AnimState): void {
  gait.ready = Math.sin(Math.PI * clamp01(p / 0.45));
  const there = clamp01((p - 0.3) / 0.25);
  const back = clamp01((p - 0.6) / 0.4);
  gait.strike = there * there * (1 - back * back);
  gait.gape = clamp01((p - 0.08) / 0.25) * clamp01((0.6 - p) / 0.07);
}

/** By `sub`. */
const builds: Table<Build> = table<Build>([]);

/** How far a dead body has sunk to the ground. */
const down: Weighted = { weight: 0 };

/** Notes how far a beast is in its death. */
export function sinkDown(state: AnimState): void {
  down.weight = 2.5 * state.dead;
  ease(down);
}

const leg = makeLeg();

export function animateQuad(model: Model, state: AnimState, dt: number): void {
  const key = model.sub ?? "";
  const build = builds[key] ?? buildOf(model);
  builds[key] = build;
  lunge(state);
  sinkDown(state);
  stride(model, dt, build);
  carry(model, state, build);
  for (let i = 0; i < LEGS.length; i++) bend(model, LEGS[i] as LegPlan, build);
  look(model, state, build);
  if (build.throat) pump(model, state, build);
  layOnSide(model, state, build);
}

/** The beat of the legs, and how far each foot reaches. */
function stride(model: Model, dt: number, { half }: Build): void {
  const { speed, pace } = gait;
  const scale = model.root.scale.y || 1;
  const cadence = 11 * (speed < 1 ? Math.sqrt(speed) : speed) * Math.min(1, WOLF_LEG / (2 * half * scale));
  model.ph = (model.ph ?? 0) + dt * cadence;
  const cycle = (pace * TAU) / cadence / scale;
  gait.duty = Math.min(0.66, (4 * half * Math.sin(0.62)) / cycle);
  gait.stride = cycle * gait.duty;
  gait.haste = clamp01((0.5 - gait.duty) / 0.18);
}

/** The body sinks into a long stride, and rocks from the hind legs to the front ones in a run. */
function carry(model: Model, state: AnimState, { half, lunge: throwing }: Build): void {
  const { w, ph = 0 } = model;
  const body = model.bones["body"];
  if (!body) return;
  const { haste } = gait;
  const reach = (0.3 * gait.stride) / (2 * half);
  const sink = w * half * 2 * (1 - Math.sqrt(1 - reach * reach));
  const bounce = w * half * (0.04 + 0.1 * haste) * Math.sin(ph * (haste > 0.5 ? 1 : 2));
  const breath = 0.006 * Math.sin(1.7 * (state.t ?? 0)) * (1 - w);
  // Dying, the legs give before the body rolls over.
  const giving = 2 * down.weight * (1 - down.weight);
  gait.lift = bounce + breath - sink - half * (0.35 * gait.ready + giving);
  gait.pitch = w * (0.02 + 0.09 * haste) * Math.sin(ph + 0.9) + 0.06 * gait.ready - 0.2 * gait.strike;
  body.position.y = (model.base.bodyY ?? 0.5) + gait.lift;
  body.position.z = restAt(body, 2) + throwing * (gait.strike - 0.5 * gait.ready);
  body.rotation.x = gait.pitch;
  model.bob = gait.lift * model.root.scale.y;
}

function bend(model: Model, plan: LegPlan, build: Build): void {
  const upper = model.bones[plan.u];
  const lower = model.bones[plan.l];
  if (!upper || !lower) return;
  const { w, ph = 0 } = model;
  const { hind } = plan;
  const { half } = build;
  const { shank, reach, stand, lean, at, toe, heel, back } = hind ? build.hind : build.fore;
  gait.step = ph / TAU + lerp(plan.walk, plan.run, gait.haste);
  stepFoot(leg);
  leg.upper = half;
  leg.lower = reach;
  // The pitch of the trunk raises one pair of hips and lowers the other.
  leg.drop = half + shank + gait.lift - gait.pitch * at - leg.up * w * half * 1.6;
  // Large forepaws reach out rather than stay behind, where they would dig their toes in.
  const ahead = hind ? 0 : Math.min(0.3 * gait.stride, toe - heel);
  leg.fore = lerp(stand, leg.fore + ahead, w);
  // There is no ankle: a leg that leans stands on its toes or its heel, and must be as much shorter.
  const { drop } = leg;
  for (let i = 0; i < 4; i++) {
    solveLeg(leg, back);
    const tip = Math.sin(leg.thigh + leg.knee - lean);
    leg.drop = (leg.drop + drop - Math.max(toe * tip, -heel * tip)) / 2;
  }
  const rear = hind ? 0 : -0.65 * gait.strike;
  // The legs of the dead are neither stretched nor folded.
  const slack = (hind ? -0.35 : 0.45) * down.weight;
  const out = plan.side * build.sprawl;
  upper.rotation.set(leg.thigh - gait.pitch + rear - 0.5 * slack, 0, out);
  lower.rotation.set(leg.knee - 0.4 * rear + slack, 0, -out);
}

/** Neck, head and tail. */
function look({ bones, w }: Model, state: AnimState, { sprawl }: Build): void {
  const t = state.t ?? 0;
  const { pitch, ready, strike } = gait;
  const alive = 1 - down.weight;
  const hurry = w * gait.haste;
  const nod = 0.03 * Math.sin(1.5 * t) * alive;
  // The head is drawn up and snaps down; on a dead body it sinks to the ground.
  const neck = nod - pitch * 0.8 - 0.2 * ready + 0.15 * strike + 0.12 * hurry;
  bones["neck"]?.rotation.set(neck, -0.22 * down.weight, 0);
  const about = 0.2 * (1 - w) * Math.sin(0.7 * t) * alive;
  // It runs with its mouth open, and dies so. Who lies on the ground must raise the head for it.
  const gape = Math.max(0.5 * gait.gape, 0.12 * hurry, 0.2 * down.weight);
  const raised = (sprawl ? 0.8 : 0.25) * gape * alive;
  bones["head"]?.rotation.set(0.35 * strike - 0.15 * ready - nod - 0.08 * hurry - raised, about - 0.2 * down.weight, 0);
  hinge(bones["jaw"], gape);
  const wag = 0.3 * Math.sin(t * (state.moving ? 6 : 2.2)) * alive;
  bones["tail"]?.rotation.set(0.05 * Math.sin(3 * t) * alive - 0.35 * hurry + 0.3 * ready, wag + 0.2 * down.weight, 0);
}

/** The throat swells downward while a toad sits: the neck grows, and sinks by as much as its upper side would rise. */
function pump({ bones, w }: Model, state: AnimState, { throat: above }: Build): void {
  const { neck, head } = bones;
  if (!neck || !head) return;
  const air = 0.16 * (1 - w) * (1 - down.weight) * Math.max(0, Math.sin(2.6 * (state.t ?? 0)));
  neck.scale.set(1 + 0.3 * air, 1 + air, 1);
  neck.position.y = restAt(neck, 1) - above * air;
  head.scale.set(1 / neck.scale.x, 1 / neck.scale.y, 1);
  head.position.y = (restAt(head, 1) + above * air) / neck.scale.y;
}

/** Rolls a dead body on its side, as far as it has sunk, on the place where it stood. */
export function layOnSide(model: Model, state: AnimState, { halfWidth }: { halfWidth: number }): void {
  const { mesh } = model;
  if (state.dead > 0) {
    const f = down.weight;
    mesh.rotation.z = (f * Math.PI) / 2;
    mesh.position.x = f * (model.base.bodyY ?? 0.5);
    mesh.position.y = f * halfWidth;
    model._fallen = true;
  } else if (model._fallen) rise(model);
}

/** Puts a body that had died back on its feet. */
export function rise(model: Model): void {
  model.mesh.rotation.set(0, 0, 0);
  model.mesh.position.set(0, 0, 0);
  model._fallen = false;
}
