import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { EXTTextureWebP } from "@gltf-transform/extensions";
import { MeshoptSimplifier } from "meshoptimizer";
import sharp from "sharp";
import { type Quaternion, Vector3 } from "three";
import { addSkin, runPython, simplify } from "../bodies/body";
import { ClipWriter, type Tracks } from "../bodies/clips/document";
import type { SeenFirst } from "../bodies/seen-first";
import { readDump } from "../dump";
import { dress, type Fineness, writeModel } from "../pack";
import { type Clip, type Manner, paceOf, quadClips } from "./motion";
import { drawnOutline, frameOf, PLANS, planFor } from "./plans";
import { Puppet } from "./puppet";
import { landedClips, landedSkeleton } from "./recorded";
import { type Joints, jointsOf, skeletonOf } from "./skeleton";
import { TACKS } from "./tack";

const SCRIPT = "../animals/animal";
/** Keys for each second: gaits need more than an idle body. */
const RATE: Readonly<Record<string, number>> = { Idle_Loop: 4, Eat_Loop: 7.5, Walk_Loop: 21, Run_Loop: 29, Death: 15 };
const QUICK = 20;

/** The share of triangles that light copies keep of skin and saddle. Teeth and wings come on top. */
const FEW = 0.47;

/** How far around an eye a plan's `stare` reaches, in radii of the eye. */
const AROUND_EYE = 5;

function eyesFirst(key: string): SeenFirst | undefined {
  const { size, stare } = PLANS[key]!;
  if (!stare) return undefined;
  const [x, y, z, r] = drawnOutline(key).eye.map((value) => value * size) as [number, number, number, number];
  const places = (form: Float32Array): Float32Array => {
    const grown = form.slice();
    for (let i = 0; i < form.length; i += 3) {
      const way = [form[i]! - x, form[i + 1]! - y, form[i + 2]! - z];
      const k = stare * Math.exp(-((Math.hypot(...way) / (AROUND_EYE * r)) ** 2));
      for (let axis = 0; axis < 3; axis++) grown[i + axis]! += k * way[axis]!;
    }
    return grown;
  };
  return { places };
}

/** Edge of the relief's picture. */
const RELIEF = 512;

/** Shapes an animal once; `packAnimal` then paints and packs it as finely as asked. */
export function shapeAnimal(key: string, folder: string): void {
  mkdirSync(folder, { recursive: true });
  writeFileSync(join(folder, "plan.json"), JSON.stringify(planFor(key)));
  runPython(SCRIPT, "shape", folder);
}

/** The nose, from the head's joint. */
function muzzleOf(key: string, joints: Joints): Vector3 {
  const { grown = 1 } = PLANS[key]!;
  const [zu, yu, zl, yl] = drawnOutline(key).cuts.at(-1)!;
  const [, y, z] = joints["head"]!;
  return new Vector3(0, grown * Math.min(yu, yl) - y, (grown * (zu + zl)) / 2 - z);
}

/** Plays a clip on the bones and notes what they do. */
export function recorded(name: string, joints: Joints, { seconds, motion }: Clip): Tracks {
  const puppet = new Puppet(joints);
  const count = Math.max(2, Math.round(seconds * (RATE[name] ?? QUICK)));
  const times = Array.from({ length: count + 1 }, (_, i) => (i / count) * seconds);
  const names = Object.keys(puppet.bones).filter((bone) => bone !== "root" && bone !== "saddle");
  const turns = Object.fromEntries(names.map((bone) => [bone, [] as Quaternion[]]));
  const hips: Vector3[] = [];
  for (const time of times) {
    puppet.pose(motion(time));
    const now = puppet.turns();
    for (const bone of names) turns[bone]!.push(now[bone]!);
    hips.push(puppet.bones["hips"]!.position.clone());
  }
  // Bones that stay at rest need no track.
  const moved = Object.entries(turns).filter(([, rows]) => rows.some((turn) => Math.abs(turn.w) < 0.99999));
  return { times, turns: Object.fromEntries(moved), places: { hips } };
}

interface Motion {
  skeleton: ReturnType<typeof skeletonOf>;
  clips: Record<string, Tracks>;
  pace: Record<string, number>;
}

function ownMotion(key: string, manner: Manner): Motion {
  const frame = frameOf(key);
  const joints = jointsOf(frame);
  const clips = Object.entries(quadClips(frame, joints, manner, muzzleOf(key, joints)));
  return {
    skeleton: skeletonOf(joints),
    clips: Object.fromEntries(clips.map(([name, clip]) => [name, recorded(name, joints, clip)])),
    pace: paceOf(frame),
  };
}

const landedMotion = (key: string): Motion => ({ skeleton: landedSkeleton(key), ...landedClips(key) });

/** Relief is seen less than colour, and costs more. */
async function coarsen(picture: string): Promise<void> {
  writeFileSync(picture, await sharp(readFileSync(picture)).resize(RELIEF).png().toBuffer());
}

export async function packAnimal(
  key: string,
  folder: string,
  path: string,
  detail: string,
  fineness: Fineness,
): Promise<number> {
  await MeshoptSimplifier.ready;
  const { manner, triangles, frame } = PLANS[key]!;
  const tack = TACKS[key];
  const forms = { body: triangles, ...(tack && { tack: tack.triangles }) };
  const share = Number(detail) === 1 ? 1 : FEW;
  for (const [form, count] of Object.entries(forms))
    simplify(
      join(folder, form),
      Math.round((count / 2) * share),
      detail,
      share < 1 && form === "body" ? eyesFirst(key) : undefined,
    );
  runPython(SCRIPT, "paint", folder, detail);
  if (Number(detail) === 1) await coarsen(join(folder, "relief.png"));
  const { document, book, materials } = readDump(join(folder, `dump-${detail}`));
  for (const [name, material] of materials) await dress(document, material, book.materials[name]!, fineness);
  document.createExtension(EXTTextureWebP).setRequired(true);
  const { skeleton, clips, pace } = frame && manner ? ownMotion(key, manner) : landedMotion(key);
  // The game also looks for these.
  for (const name of ["root", "saddle"])
    if (skeleton.bones[name] && !book.bones!.includes(name)) book.bones!.push(name);
  const nodes = addSkin(document, book, skeleton);
  // The game lets feet keep to the ground by these.
  nodes.get("root")!.setExtras({ pace });
  const writer = new ClipWriter(document, nodes);
  for (const [name, tracks] of Object.entries(clips)) writer.add(name, tracks, true);
  return writeModel(document, path);
}
