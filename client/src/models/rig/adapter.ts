/*
 * Turns look options into a dressed humanoid. The options are weighed against the loaded library
 * to make a plan, a bare body is made from that plan, and one build step puts on armour, hides
 * clothes and skin beneath it, hangs capes, makes hand sockets and merges meshes. The worn pieces
 * travel along as a list, from which later steps read what is covered. A rebuild runs the same
 * step on a fresh body but writes into the same model object, so held items and the memory kept
 * for that model outlast the change. Order matters throughout: visibility is settled before
 * merging, and materials are listed after it.
 */
import { Color, Group, type MeshStandardMaterial, type Object3D, type SkinnedMesh } from "three";
import { MATS } from "../../data/index";
import { lightModels } from "../../render/asset-package";
import { flagsOf } from "../../render/flags";
import { lightEdges } from "../../render/materials/edge-light";
import { fitSkinnedBounds } from "../../render/skinned/bounds";
import { mergeSkinnedMeshes } from "../../render/skinned/merge";
import { attachCape } from "../people/cape";
import { modelKit, newModel, shadowDisc } from "../shared";
import { tellDisc } from "../signals/shadow-discs";
import type { HumanoidModel, ModelOpts } from "../types";
import { memoryOf } from "./animate-rig";
import { dyeArmour } from "./armour-dye";
import { buildManto, buildPlainCape, disposeManto } from "./cape";
import { CLOTHES, cullBodyRegions, cullByBones, paintCorners, REGION, tuckTrouserCuff } from "./cuts";
import { fitFistSocket } from "./grip";
import { makeRigHuman, type RigOptions, skinnedIn } from "./human";
import { skirtOf } from "./laid-skirt";
import { heroiAntigo, rigLib } from "./library";
import { applyMetalLook } from "./metal-look";
import { MONSTER_RIGS, RIG_BONE_MAP } from "./names";
import {
  hiddenUnder,
  type OutfitPlan,
  rigOptsFrom as optionsFrom,
  planOutfit,
  plateSlotOf,
  type Wardrobe,
} from "./outfit-plan";
import { sewTogether } from "./patchwork";
import { ARMOR_SLOT_SHELLS, type ArmorSlot, attachArmorShells } from "./shells";
import { tintaPano } from "./skin-shaders";
import { makeSocket } from "./socket";
import { stillFingers } from "./still-fingers";
import type { RigHuman } from "./types";

/** Gives a loaded person the same shape as one made in code, and dresses him anew when his look changes. */

const wardrobe = (): Wardrobe => {
  // Read anew at each call, so a plan reflects what is loaded at that moment. With no library the
  // record is empty, and every question about a part is answered with no.
  const parts = rigLib()?.parts ?? {};
  return {
    has: (part) => !!parts[part],
    holds: (part, name, exact) => {
      const source = parts[part];
      return !!source && skinnedIn(source).some((mesh) => (exact ? mesh.name === name : mesh.name.startsWith(name)));
    },
    antigo: heroiAntigo(),
  };
};

export const rigOptsFrom = (opts: ModelOpts): RigOptions => optionsFrom(opts, wardrobe());

type Standard = MeshStandardMaterial;

/**
 * Falls back to "ferro" when the id is missing, unknown to MATS or of a family other than metal,
 * so a metal look gets a metal id in each case.
 */
const metalOf = (id: string | null | undefined): string => (id && MATS[id]?.fam === "metal" ? id : "ferro");

const polish = (mesh: SkinnedMesh, id: string | null | undefined): void => {
  applyMetalLook(mesh.material as Standard, metalOf(id));
};

const matOf = (opts: ModelOpts, slot: ArmorSlot): string | null | undefined =>
  ({ helm: opts.helmMat, chest: opts.chestMat, hands: opts.handsMat, legs: opts.legsMat, feet: opts.feetMat })[slot];

const colourOf = (opts: ModelOpts, slot: ArmorSlot): number | undefined =>
  ({
    ...{ helm: opts.helmColor, chest: opts.chestColor, hands: opts.handsColor },
    ...{ legs: opts.legsColor, feet: opts.feetColor },
  })[slot];

interface Piece {
  mesh: SkinnedMesh;
  slot: ArmorSlot;
  /** The skin under it stays. */
  keepsSkin: boolean;
}

const drop = (mesh: Object3D): void => void mesh.removeFromParent();

/** Everything that is worn, piece by piece. */
function wearArmor(body: RigHuman, plan: OutfitPlan, opts: ModelOpts): Piece[] {
  const { looks, sets, plate, chestPart, helmPart, shells } = plan;
  const pieces: Piece[] = [];
  const take = (slot: ArmorSlot, meshes: readonly SkinnedMesh[]): void => {
    // Only an explicit 0 keeps the skin. A mesh without the mark counts as hiding what lies under
    // it.
    for (const mesh of meshes) pieces.push({ mesh, slot, keepsSkin: mesh.userData["esconde"] === 0 });
  };
  const shellsOf = (slot: ArmorSlot): void => {
    const names = looks[slot] && ARMOR_SLOT_SHELLS[slot][looks[slot]];
    if (shells.includes(slot) && names) take(slot, attachArmorShells(body, names, colourOf(opts, slot)));
  };
  shellsOf("chest");
  shellsOf("helm");
  if (chestPart) {
    const leather = looks.chest === "leather" && opts.chestColor !== undefined;
    // Moves the colour a tenth of the way to white, then brightens it. A channel of 0.5 becomes
    // 0.55 and then 0.88; a full 1 ends at 1.6, so the tint may exceed 1 and is no plain colour
    // any more.
    const tint = leather ? new Color(opts.chestColor).lerp(new Color(1, 1, 1), 0.1).multiplyScalar(1.6) : null;
    const meshes = body.attach(chestPart, { tint });
    if (looks.chest === "chain") for (const mesh of meshes) polish(mesh, opts.chestMat);
    take("chest", meshes);
  }
  if (helmPart) {
    // The horns are a mesh of the helmet's own file, left out at attaching unless the look asks
    // for them.
    const meshes = body.attach(helmPart, { only: (name) => name !== "Chifres" || !!opts.horns });
    for (const mesh of meshes) polish(mesh, opts.helmMat);
    take("helm", meshes);
  }
  for (const slot of ["hands", "legs", "feet"] as const) shellsOf(slot);
  if (plate)
    for (const mesh of body.attach(plate.part)) {
      // The whole plate part is attached at once, so meshes that belong to no slot of the plan
      // have to come off again.
      const slot = plateSlotOf(mesh.name, plate.slots);
      if (!slot) {
        drop(mesh);
        continue;
      }
      polish(mesh, matOf(opts, slot));
      take(slot, [mesh]);
    }
  // Several slots may name the same set. The Set attaches it once, and its meshes are then shared
  // out among those slots.
  for (const set of new Set(Object.values(sets)))
    for (const mesh of body.attach(set)) {
      // Both the set and the mesh name must agree. If chest wears set A and legs wear set B, the
      // armor_legs mesh of A finds no slot and is dropped, while that of B is kept.
      const slot = (Object.keys(sets) as ArmorSlot[]).find(
        (one) => sets[one] === set && mesh.name.startsWith(`armor_${one}`),
      );
      if (!slot) {
        drop(mesh);
        continue;
      }
      mesh.userData["casa"] = slot;
      if (!/couro_|ironclad/.test(set)) polish(mesh, matOf(opts, slot));
      take(slot, [mesh]);
    }
  // Comes last, when the list of pieces is complete and metal has been polished, so the dye
  // reaches the materials of all slots.
  if (opts.cloth !== undefined)
    dyeArmour(
      pieces.map(({ mesh }) => mesh.material as Standard),
      tintaPano(opts.cloth),
    );
  return pieces;
}

/**
 * The longer names stand before the shorter ones, since the first alternative that fits wins:
 * otherwise "Roupa_camisa_barra" would be read as "camisa" and hidden by the wrong rule.
 */
const GARMENT = /^Roupa_(camisa_barra|camisa|calca_cano|calca|sapatos)/;

/** Clothes of a hero's body: what shows of them, as bits, with trouser legs inside the boots. */
function hideClothes(body: RigHuman, covered: ReadonlySet<ArmorSlot>): number {
  // The shirt's hem goes under either chest or leg armour, the shirt itself only under chest
  // armour. These shoes are hidden whatever is worn, so their bit never enters the result.
  const hides: Readonly<Record<string, boolean>> = {
    camisa: covered.has("chest"),
    camisa_barra: covered.has("chest") || covered.has("legs"),
    calca: covered.has("legs"),
    calca_cano: covered.has("legs"),
    sapatos: true,
  };
  let shown = 0;
  for (const mesh of skinnedIn(body.root)) {
    const garment = GARMENT.exec(mesh.name)?.[1] as keyof typeof CLOTHES | undefined;
    if (!garment) continue;
    if (hides[garment]) {
      mesh.visible = false;
      continue;
    }
    shown |= CLOTHES[garment];
    // Boots only reach this cuff when the legs are bare of armour, for otherwise it was hidden
    // above. The mesh gets the geometry that comes back, shaped with the help of the body's mesh.
    if (garment === "calca_cano" && covered.has("feet") && body.bodyMesh)
      mesh.geometry = tuckTrouserCuff(mesh, body.bodyMesh);
  }
  return shown;
}

const TRUNK = ["spine_01", "spine_02", "spine_03", "clavicle_l", "clavicle_r", "upperarm_l", "upperarm_r"];
/** Skin under a breastplate, on bodies that do not know their regions. */
const BODY_CULL_BONES = {
  leather: TRUNK,
  chain: [...TRUNK, "pelvis"],
  metal: [...TRUNK, "pelvis", "lowerarm_l", "lowerarm_r"],
} as const;

/**
 * Works in one of two ways. A hero's body whose vertices carry "_casa" is cut by regions, together
 * with the clothes that still show; other bodies are cut by bone names, and only if their mesh
 * name is one of the known kinds.
 */
function hideSkin(body: RigHuman, plan: OutfitPlan, pieces: readonly Piece[], clothes: number): void {
  const { bodyMesh } = body;
  const { looks, sets, plate, hero } = plan;
  if (!bodyMesh) return;
  // One piece that hides skin is enough to cover its slot, even if another piece there keeps it.
  // Helmets are left out, because only one that encloses the whole head takes skin away.
  const covered = new Set(
    pieces.filter(({ slot, keepsSkin }) => slot !== "helm" && !keepsSkin).map(({ slot }) => slot),
  );
  const wholeHead = pieces.some(({ slot, mesh }) => slot === "helm" && mesh.userData["esconde"] === 1);
  if (hero && bodyMesh.geometry.getAttribute("_casa")) {
    const regions = new Set<number>([...covered].map((slot) => REGION[slot]));
    // Leg and foot looks take their regions away even when no piece in the list covers them.
    if (looks.legs) regions.add(REGION.legs);
    if (looks.feet) regions.add(REGION.feet);
    if (wholeHead) regions.add(REGION.helm);
    cullBodyRegions(bodyMesh, regions, clothes);
    return;
  }
  if (!/meshy|mpfb/i.test(bodyMesh.name)) return;
  // A full set cuts as metal does, forearms included. Otherwise the look decides: "chain" takes
  // the trunk and pelvis, "leather" the trunk alone, which is also the fallback when chest is
  // covered without a look.
  if (covered.has("chest")) cullByBones(bodyMesh, BODY_CULL_BONES[sets.chest ? "metal" : (looks.chest ?? "leather")]);
  // Shells do not count here: legs and feet lose their skin only under a set or a plate piece.
  const solid = (slot: ArmorSlot): boolean => !!sets[slot] || !!plate?.slots.includes(slot);
  const gone = [
    ...(solid("legs") ? ["thigh_l", "thigh_r", "calf_l", "calf_r"] : []),
    ...(solid("feet") ? ["foot_l", "foot_r", "ball_l", "ball_r"] : []),
    ...(sets.hands ? ["hand_l", "hand_r"] : []),
  ];
  if (gone.length) cullByBones(bodyMesh, gone);
  if (sets.helm) cullByBones(bodyMesh, ["Head"], 0.92);
}

const WHITE = new Color(1, 1, 1);

/**
 * Marks of single creatures and people, hidden unless the look asks for them. Collar, cloak and shoes are one mesh in
 * the end, whatever their colours.
 */
function showMarks(body: RigHuman, opts: ModelOpts): void {
  // A hero's cape is hung elsewhere, so this cloak mesh shows only on those for whom hero is left
  // undefined.
  const marks: Readonly<Record<string, number | undefined>> = {
    Gola: opts.mantle,
    Capa: opts.hero === undefined ? opts.cape : undefined,
  };
  const marked = Object.values(marks).some((color) => color !== undefined);
  for (const mesh of skinnedIn(body.root)) {
    if (mesh.name.startsWith("marca_")) mesh.visible = mesh.name === `marca_${opts.creature}`;
    const shoes = mesh.name.endsWith("_Feet");
    // Shoes join in only when a collar or cloak is coloured. They are painted white, which leaves
    // their own colour as it is but gives them corner colours like the others. Unlike the marks,
    // they keep the visibility they had.
    if (!(mesh.name in marks || (shoes && marked))) continue;
    const color = marks[mesh.name];
    if (!shoes) mesh.visible = color !== undefined;
    if (!mesh.visible) continue;
    paintCorners(mesh, color === undefined ? WHITE : tintaPano(color));
    (mesh.material as Standard).vertexColors = true;
  }
}

/** How high above the chest bone a plain cape hangs: under the collar. */
const CAPE_HIGH = 0.235;

/**
 * Heroes who wear no cape of a tier have a plain one. Without the capes' file it is that of bodies made in code, which
 * moves on to the new body.
 */
function hangCape(model: HumanoidModel, plain: boolean): void {
  const { opts, bones, cape, mats } = model;
  // A cape from before is taken off here too, for instance when the new look brings a manto or a
  // loaded plain cape. The caller must have settled both already.
  if (!plain || opts.cape === undefined || memoryOf(model).capa) {
    cape?.removeFromParent();
    return;
  }
  if (!cape) {
    attachCape(model, opts.cape, modelKit().cloth, CAPE_HIGH);
    return;
  }
  // The bones must already be those of the new body. The material list was made afresh from the
  // body's meshes, so the cape's material has to be added again.
  bones["chest"]?.add(cape);
  mats.push(cape.material as Standard);
}

type Held = readonly [item: Object3D, side: "R" | "HL" | "L"];

/**
 * Tells sides by comparing parents with the present hand sockets, so it must run before those are
 * replaced. Whatever hangs in neither hand counts as "L", the socket on the left forearm.
 */
function whereHeld({ held, parts }: HumanoidModel): Held[] {
  return held.map((item) => [item, item.parent === parts.handR ? "R" : item.parent === parts.handL ? "HL" : "L"]);
}

/** What a new body makes superfluous. Shapes and pictures belong to the library. */
function discard(body: RigHuman): void {
  body.root.removeFromParent();
  // Meshes of one body may share a skeleton; the Set disposes of each just once.
  for (const skeleton of new Set(skinnedIn(body.root).map((mesh) => mesh.skeleton))) skeleton.dispose();
  for (const mesh of skinnedIn(body.root)) {
    (mesh.material as Standard).dispose();
    // Sewn geometry was made for this body alone. Other geometry is shared with further bodies and
    // must stay.
    if (flagsOf(mesh).sewn) mesh.geometry.dispose();
  }
}

/** Other players, foes, and townspeople in armour: there are many of them, and each piece would be a draw call. */
const isOneOfMany = ({ hero, creature, kind }: ModelOpts, { looks }: OutfitPlan): boolean =>
  hero === false || (hero === undefined && (!!looks.chest || !!looks.helm || (!!creature && kind === "human")));

function build(model: HumanoidModel, body: RigHuman, plan: OutfitPlan): void {
  const { opts, root } = model;
  // Has to come first: the sockets by which sides are told belong to the old body and are replaced
  // below.
  const held = whereHeld(model);
  if (model.inner) discard(model.inner as RigHuman);
  disposeManto(model.manto);
  root.add(body.root);
  for (const mesh of skinnedIn(body.root)) if (/hood/i.test(mesh.name) && !plan.body.hood) mesh.visible = false;
  const pieces = wearArmor(body, plan, opts);
  const wholeHead = pieces.some(({ slot, mesh }) => slot === "helm" && mesh.userData["esconde"] === 1);
  for (const mesh of skinnedIn(body.root)) if (hiddenUnder(mesh.name, plan, wholeHead)) mesh.visible = false;
  showMarks(body, opts);
  // Unlike the skin's own reckoning, this also counts pieces that keep the skin, since clothes
  // must give way to them all the same.
  const covered = new Set(pieces.map(({ slot }) => slot));
  for (const slot of ["legs", "feet"] as const) if (plan.looks[slot]) covered.add(slot);
  const clothes = plan.hero ? hideClothes(body, covered) : 0;
  hideSkin(body, plan, pieces, clothes);
  model.manto = plan.hero && opts.manto ? buildManto(body, opts) : null;
  const memory = memoryOf(model);
  disposeManto(memory.capa);
  // A manto and a plain cape exclude each other. The old one was disposed of just before, as
  // memory outlives the body.
  memory.capa = plan.hero && !model.manto ? buildPlainCape(body, opts) : null;
  const { hand_r: right, hand_l: left, lowerarm_l: forearm } = body.bones;
  const handR = right && makeSocket(right);
  const handL = left && makeSocket(left);
  model.parts = { handR, handL };
  // While there are fingers to tell where the fist is.
  if (handR) fitFistSocket(body, handR, "r");
  if (handL) fitFistSocket(body, handL, "l");
  if (lightModels.on && !body.own) {
    // Whoever changes is made anew: nobody need carry what he does not show.
    for (const mesh of skinnedIn(body.root)) if (!mesh.visible) mesh.removeFromParent();
    stillFingers(body);
  }
  if (isOneOfMany(opts, plan)) sewTogether(body.root);
  else mergeSkinnedMeshes(body.root);
  // The skirt needs the shirt's hem to be showing: its bit is missing from the clothes once chest
  // or leg armour hides it.
  if (body.own && body.sex === "female" && clothes & CLOTHES.camisa_barra) body.skirt = skirtOf(skinnedIn(body.root));
  fitSkinnedBounds(body.root);
  lightEdges(body.root);

  model.inner = body;
  model.armor = pieces.map(({ mesh }) => mesh);
  model.mesh = body.root;
  // Read after merging, so that it names the materials in use now; the Set drops repeats where
  // meshes share one.
  model.mats = [...new Set(skinnedIn(body.root).map((mesh) => mesh.material as Standard))].filter(
    (material) => material.emissive,
  );
  model.bones = Object.fromEntries(Object.entries(RIG_BONE_MAP).map(([name, bone]) => [name, body.bones[bone]]));
  hangCape(model, plan.hero && !model.manto);
  const shield = forearm && makeSocket(forearm);
  // This name means the shield's socket, not a bone, and must be set after the bone map has been
  // replaced.
  model.bones["elL"] = shield;
  const sockets = { R: handR, HL: handL, L: shield };
  // Adding an item to its new socket also takes it from the old body's, to which it was still
  // fastened.
  for (const [item, side] of held) sockets[side]?.add(item);
  Object.assign(memory.clip, { lastAtk: -1, lastCast: 0 });
}

/** A loaded person or monster; null when its body is not there. */
export function makeRigAdapter(opts: ModelOpts): HumanoidModel | null {
  const kind = opts.kind ?? "human";
  const { scale = 1, tall = 1, head = 1, bulk } = MONSTER_RIGS[kind] ?? {};
  const bodyFor = ({ body: look }: OutfitPlan): RigHuman | null => {
    const body = makeRigHuman(look);
    body?.bones["Head"]?.scale.multiplyScalar(head);
    return body;
  };
  const plan = planOutfit(opts, wardrobe());
  const body = bodyFor(plan);
  if (!body) return null;
  // The kind's own size, apart from the scale asked for in the options.
  const own = scale * tall;
  const root = new Group();
  const model = newModel<HumanoidModel>({
    ...{ root, kind: "humanoid", sub: kind, opts, held: [], mats: [], bones: {}, parts: {} },
    ...{ P: { bulk: 1, legL: 1, armL: 1, headS: 1 }, base: { hipsY: 0 }, rig: true, mesh: body.root },
    height: 1.85 * (opts.scale ?? 1) * own,
    // Plans again from the same options object, so a new look has to be written into that object.
    // If the new body cannot be had, the old one stays on untouched.
    rebuild() {
      const next = planOutfit(opts, wardrobe());
      const dressed = bodyFor(next);
      if (dressed) build(model, dressed, next);
    },
  });
  // The disc grows with the root, so a given bulk is divided by the kind's size first. With bulk 2
  // and size 2 it is made at 0.55 and ends at 1.1, that is 0.55 times the bulk.
  root.add(tellDisc(shadowDisc(bulk ? (0.55 * bulk) / own : 0.55)));
  build(model, body, plan);
  root.scale.setScalar((opts.scale ?? 1) * own);
  return model;
}
