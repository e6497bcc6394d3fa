/*
 * Shows a work on a body: the clip and its pace, the tool in the hand, the moment and place of
 * each stroke, and the fishing line. The work's entry in the table sets the numbers, and one
 * WorkMemory carries the state from frame to frame. In a frame `workClip` has to run before
 * `updateWorkTool`: it knows a new work by `memory.kind`, which the latter overwrites. Strokes are
 * read off the clock of the action in `body.cur` and left on the model as `workHit` and
 * `workHitPos`.
 */
import {
  BufferAttribute,
  BufferGeometry,
  CylinderGeometry,
  Euler,
  Group,
  Line,
  LineBasicMaterial,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  Quaternion,
  SphereGeometry,
  Vector3,
} from "three";
import { clamp } from "../../base/numbers";
import { easeInto } from "../motion/held";
import type { AnimState, HeldTags, HumanoidModel } from "../types";
import { makeWeapon } from "../weapons/make-weapon";
import { type ClipChoice, loops, plays } from "./choose-clip";
import { aimAt } from "./pick-reach";
import type { RigHuman, WorkMemory } from "./types";
import { PEGA_INCLINA, plainWorkClip, WORK, WORK_GRIP, type WorkDef, type WorkGrip } from "./work-table";

/** Work as one sees it: the clip, the tool in the hand, the moment at which it strikes, and the fishing line. */

export const newWorkMemory = (): WorkMemory => ({
  ...{ kind: null, workT: 0, intro: 0, tool: null, toolKind: "", clipT: -1, line: null, hitTool: null },
  ...{ workAt: null, aims: 0, aim: 0 },
});

/** The clip of a work, timed so that a whole number of strokes fits into the action. */
export function workClip(body: RigHuman, memory: WorkMemory, kind: string, state: AnimState, dt: number): ClipChoice {
  const def = WORK[kind];
  const action = def && body.actions[def.clip];
  // An unknown work, or a body without the clip, gets a plain loop, and the memory stays as it
  // was.
  if (!action) return loops(plainWorkClip(kind));
  const { workT = 0, workDur = 0 } = state;
  // A clock that falls back by more than 0.05 s means a second action of the same kind, so the
  // intro plays again.
  const begins = memory.kind !== kind || workT < memory.workT - 0.05;
  memory.workT = workT;
  if (begins && def.intro) memory.intro = body.actions[def.intro]?.getClip().duration ?? 0;
  // The intro ends by this countdown, not by its clip; a body that lacks the intro clip starts
  // with 0 and goes straight to the loop.
  if (def.intro && memory.intro > 0) {
    memory.intro -= dt;
    return plays(def.intro, 1, false, 0.25);
  }
  const choice = loops(def.clip);
  choice.fade = def.fade;
  if (workDur > 0 && kind !== "fish") {
    const { duration } = action.getClip();
    // A work of 5 s with a clip of 1.5 s gets 3 strokes at speed 0.9. Where the limits of the
    // speed bite, as with 1 s of work and a clip of 2 s, the strokes no longer fit exactly.
    const strokes = Math.max(1, Math.round(workDur / duration));
    choice.speed = Math.min(1.4, Math.max(0.75, (strokes * duration) / workDur));
  }
  return choice;
}

/** Lets the pick come down as high as the rock is. */
export function aimPick(memory: WorkMemory, { workAt = null }: AnimState, dt: number): void {
  if (workAt !== memory.workAt) {
    memory.workAt = workAt;
    memory.aims = typeof workAt === "number" ? aimAt(workAt) : 0;
  }
  // At 0.02 s a frame this covers a tenth of the gap; the cap at 1 keeps a long frame from
  // overshooting.
  memory.aim += (memory.aims - memory.aim) * Math.min(1, 5 * dt);
}

/**
 * Built at the first call; its clones share geometry and materials, so a change to one ladle's
 * material shows on all.
 */
let ladle: Group | null = null;

export function makeLadle(): Group {
  if (!ladle) {
    const wood = new MeshStandardMaterial({ color: 0x4a3322, roughness: 0.85 });
    const metal = new MeshStandardMaterial({ color: 0x3a3836, roughness: 0.5, metalness: 0.8 });
    // Moved up by 0.2, the handle reaches from -0.03 to 0.43, just below the bowl.
    const handle = new Mesh(new CylinderGeometry(0.011, 0.014, 0.46, 6).translate(0, 0.2, 0), wood);
    const bowl = new Mesh(new SphereGeometry(0.05, 10, 6, 0, 2 * Math.PI, Math.PI / 2, Math.PI / 2), metal);
    bowl.position.set(0.02, 0.44, 0);
    bowl.rotation.z = -0.4;
    ladle = new Group().add(handle, bowl);
    for (const part of [handle, bowl]) {
      part.castShadow = true;
      part.userData["shared"] = true;
    }
  }
  return ladle.clone();
}

function workToolMesh(kind: string): Object3D {
  const tool = kind === "ladle" ? makeLadle() : makeWeapon(kind);
  // The point of the handle that the fist holds, measured from the tool's origin; `gripPose` reads
  // it.
  if (kind === "ladle") tool.userData["pega"] = 0.12;
  tool.userData["kind"] = kind;
  return tool;
}

const tags = (object: Object3D): HeldTags & { base0?: { p: Vector3; q: Quaternion } } => object.userData;

const X = new Vector3(1, 0, 0);

const _euler = new Euler();
const _tilt = new Quaternion();
const _grip = { p: new Vector3(), q: new Quaternion() };

/** How a tool lies in the hand's socket; good until somebody asks for another. */
export function gripPose(tool: Object3D, { offset, turn, tilt }: WorkGrip): Readonly<typeof _grip> {
  const { p, q } = _grip;
  q.setFromEuler(_euler.set(turn[0], turn[1], turn[2]));
  // Only null means no override: a 0 there also replaces the tilt.
  if (PEGA_INCLINA.v === null) _tilt.setFromAxisAngle(X, tilt);
  else _tilt.setFromAxisAngle(X, PEGA_INCLINA.v);
  q.premultiply(_tilt);
  // Needs the finished turn, tilt included: it slides the tool back along its own handle until the
  // held point lies at the socket, before the offset is added.
  p.set(0, -(tags(tool).pega ?? 0), 0).applyQuaternion(q);
  p.x += offset[0];
  p.y += offset[1];
  p.z += offset[2];
  return _grip;
}

const _point = new Vector3();

function endWork(model: HumanoidModel, memory: WorkMemory): void {
  memory.tool?.removeFromParent();
  memory.tool = null;
  for (const item of model.held) {
    item.visible = true;
    const { base0 } = tags(item);
    if (!base0) continue;
    item.position.copy(base0.p);
    item.quaternion.copy(base0.q);
    // Forgotten, so that the next work notes the tool's place anew.
    delete tags(item).base0;
  }
  if (memory.line) memory.line.visible = false;
  memory.clipT = -1;
}

/** The tool of a work: the player's own when he holds it, else a borrowed one. */
function chooseTool(model: HumanoidModel, memory: WorkMemory, kind: string, grip: WorkGrip | null): Object3D | null {
  const hand = model.parts.handR;
  const [own] = model.held;
  // Only the first held thing counts, and only while it is in this hand; on the back it is left
  // there and a tool is borrowed.
  if (own && model.weaponKind === kind && own.parent === hand) return own;
  if (!hand) return null;
  if (!memory.tool || memory.toolKind !== kind) {
    memory.tool?.removeFromParent();
    memory.tool = workToolMesh(kind);
    memory.toolKind = kind;
  }
  const { tool } = memory;
  if (tool.parent !== hand) {
    hand.add(tool);
    if (grip) {
      // A borrowed tool takes its place at once, while the player's own glides there in
      // `updateWorkTool`.
      const { p, q } = gripPose(tool, grip);
      tool.position.copy(p);
      tool.quaternion.copy(q);
    }
  }
  return tool;
}

/** Puts the right tool into the hand, and away again; tells when it strikes. */
export function updateWorkTool(
  model: HumanoidModel,
  body: RigHuman,
  memory: WorkMemory,
  kind: string | null,
  state: AnimState,
  dt: number,
): void {
  if (memory.kind !== kind) {
    // Also runs between two works, so the second starts with the held things back in place.
    if (memory.kind) endWork(model, memory);
    if (!kind) memory.intro = 0;
  }
  memory.kind = kind;
  model.work = kind;
  const def = kind ? WORK[kind] : undefined;
  if (!def?.tool) return;
  const grip = def.grip ? WORK_GRIP[def.grip] : null;
  const tool = def.tool === "none" ? null : chooseTool(model, memory, def.tool, grip);
  // With a borrowed tool, or none, everything held is hidden.
  for (const item of model.held) item.visible = item === tool;
  if (!tool) return;
  if (grip) {
    // Noted once, before the first easing; later frames would note a place already changed.
    if (tool !== memory.tool) tags(tool).base0 ??= { p: tool.position.clone(), q: tool.quaternion.clone() };
    easeInto(tool, gripPose(tool, grip), 12, dt);
  }
  strike(model, body, memory, def, tool);
  if (def.line >= 0) drawLine(model, body, memory, def, tool, state);
}

function strike(model: HumanoidModel, body: RigHuman, memory: WorkMemory, def: WorkDef, tool: Object3D): void {
  if (def.hit < 0) return;
  if (body.cur?.getClip().name !== def.clip) {
    memory.clipT = -1;
    return;
  }
  const now = body.cur.time;
  // The first frame of a clip compares its time with itself, so it cannot strike.
  const before = memory.clipT < 0 ? now : memory.clipT;
  memory.clipT = now;
  // When the loop wraps, the moment was passed if it lay after the old time or not after the new
  // one. With a hit at 0.95, going from 0.94 to 0.05 strikes, and going from 0.97 to 0.05 does
  // not.
  const struck = now < before ? before < def.hit || now >= def.hit : before < def.hit && def.hit <= now;
  if (!struck) return;
  model.workHit = true;
  memory.hitTool = tool;
  tellHead(model, def, tool);
}

/** Where the tool's head is now. */
export function tellHead(model: HumanoidModel, { head }: WorkDef, tool: Object3D): void {
  if (!head) return;
  tool.updateWorldMatrix(true, false);
  model.workHitPos = tool.localToWorld((model.workHitPos ?? new Vector3()).fromArray(head));
}

const LINE_POINTS = 12;
const ROD_TIP = new Vector3(0, 2.15, 0);

function makeLine(): Line {
  const shape = new BufferGeometry().setAttribute(
    "position",
    new BufferAttribute(new Float32Array(3 * LINE_POINTS), 3),
  );
  const line = new Line(shape, new LineBasicMaterial({ color: 0x1c1a18, transparent: true, opacity: 0.75 }));
  // The points are rewritten as the line moves, and culling would go by bounds computed from older
  // ones.
  line.frustumCulled = false;
  line.userData["noGhost"] = true;
  return line;
}

const _tip = new Vector3();
const _end = new Vector3();
const _turn = new Quaternion();

function drawLine(
  model: HumanoidModel,
  { cur }: RigHuman,
  memory: WorkMemory,
  { intro, line: from }: WorkDef,
  rod: Object3D,
  { fishAt }: AnimState,
): void {
  const casting = cur?.getClip().name === intro;
  // Thrown out within 0.35 s: from 0.8 on, it is half out at 0.975 and whole at 1.15.
  const out = casting ? clamp(((cur?.time ?? 0) - from) / 0.35, 0, 1) : 1;
  if (!memory.line) {
    if (casting && out <= 0) return;
    memory.line = makeLine();
    model.root.add(memory.line);
  }
  const { line } = memory;
  line.visible = !casting || out > 0;
  if (!line.visible) return;
  const { root } = model;
  root.updateWorldMatrix(true, false);
  rod.updateWorldMatrix(true, false);
  rod.localToWorld(_tip.copy(ROD_TIP));
  if (fishAt) _end.set(fishAt.x, fishAt.y ?? 0, fishAt.z);
  else {
    _end.set(0, 0, 1.2).applyQuaternion(root.getWorldQuaternion(_turn)).add(_tip);
    _end.y = root.position.y - 0.2;
  }
  // From here on `_end` is the way from the tip, not a place.
  _end.sub(_tip).multiplyScalar(out);
  const { x, y, z } = _end;
  const sag = 0.06 * Math.sqrt(x * x + y * y + z * z) * out;
  const points = line.geometry.getAttribute("position") as BufferAttribute;
  for (let i = 0; i < LINE_POINTS; i++) {
    const u = i / (LINE_POINTS - 1);
    _point.copy(_tip).addScaledVector(_end, u);
    _point.y -= sag * 4 * u * (1 - u);
    // The line is a child of the root, so its points have to be in the root's space.
    root.worldToLocal(_point);
    points.setXYZ(i, _point.x, _point.y, _point.z);
  }
  points.needsUpdate = true;
}
