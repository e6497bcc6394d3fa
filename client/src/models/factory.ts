import { Group, SkinnedMesh } from "three";
import { shadowOfKind } from "../render/materials/shadow-kinds";
import { bindAtRest } from "./bind";
import { type CreatureLook, creatureLook } from "./creature-looks";
import { creatureMark } from "./creature-marks";
import { attachCape } from "./people/cape";
import { armorLook } from "./people/sculpt";
import { personShape } from "./people/shapes";
import { HUMANOID_PROPORTIONS, humanoidSkeleton } from "./people/skeleton";
import { animalRig, makeAnimalRig, makeRigAdapter, rigMonster, rigReady } from "./rig/rig";
import { bodyMaterial, modelKit, newModel, shadowDisc } from "./shared";
import { tellDisc } from "./signals/shadow-discs";
import type { ArmorLook, HumanoidModel, Model, ModelOpts, Proportions } from "./types";

const SKIN = 0xd9a47c;
const CLOTH = 0x2f5fa8;

/** A person or a two-legged monster of the given look. */
export function makeHumanoid(look: ModelOpts = {}): HumanoidModel {
  const opts: ModelOpts = { kind: "human", skin: SKIN, cloth: CLOTH, ...look };
  if (!opts.procedural) {
    const loaded = opts.kind === "human" && rigReady();
    const body = loaded || rigMonster(opts) ? makeRigAdapter(opts) : null;
    if (body) return body;
  }
  return makePerson(opts);
}

const plainProportions = HUMANOID_PROPORTIONS["human"] as Proportions;

function makePerson(opts: ModelOpts): HumanoidModel {
  if (opts.basePauldron === undefined) opts.basePauldron = opts.pauldron ?? null;
  const kind = opts.kind ?? "human";
  const { bulk, legL, armL, headS } = { ...(HUMANOID_PROPORTIONS[kind] ?? plainProportions), ...opts.P };
  // Written out, and not spread: the animator reads these numbers, and wants everybody's in one shape of record.
  const P: Proportions = { bulk, legL, armL, headS };
  const bones = humanoidSkeleton(P);
  const material = bodyMaterial();
  const mesh = shadowOfKind(new SkinnedMesh(personShape(P, opts, bones), material));
  mesh.name = "body";
  mesh.castShadow = true;
  mesh.receiveShadow = true;
  bindAtRest(mesh, bones);

  const root = new Group();
  root.add(mesh, tellDisc(shadowDisc(0.55 * P.bulk)));
  const byName = Object.fromEntries(bones.map((bone) => [bone.name, bone]));
  const scale = opts.scale ?? 1;
  const model = newModel<HumanoidModel>({
    root,
    kind: "humanoid",
    sub: kind,
    mesh,
    bones: byName,
    mats: [material],
    held: [],
    parts: { handR: byName["haR"], handL: byName["haL"] },
    height: (P.legL * 0.98 + 0.75 + 0.3 * P.headS) * scale,
    base: { hipsY: byName["hips"]?.position.y ?? 0 },
    opts,
    P,
    rebuild() {
      const old = mesh.geometry;
      mesh.geometry = personShape(P, opts, bones);
      mesh.boundingSphere?.copy(mesh.geometry.boundingSphere!);
      // The hit outline wears the same skin.
      const shell = mesh.userData.rimShell as SkinnedMesh | undefined;
      if (shell) shell.geometry = mesh.geometry;
      old.dispose();
    },
  });
  if (opts.cape !== undefined) attachCape(model, opts.cape, modelKit().cloth);
  root.scale.setScalar(scale);
  return model;
}

/**
 * The body of a creature, by the model key of its catalogue entry. An unknown key gives a plain human. The creature's
 * own id adds what marks it among its kind: a chief's helmet, a scout's hood. Without a coat, one is drawn.
 */
export function makeMonsterModel(key: string, scale = 1, type = "", coat?: number): Model {
  const animal = animalRig(key) ? makeAnimalRig(key, scale, coat) : null;
  if (animal) return animal;
  if (rigMonster({ kind: key })) return makeHumanoid({ kind: key, scale, creature: type });
  const look: CreatureLook | undefined = creatureLook(key);
  if (!look) return makeHumanoid({ scale });
  // An alias asks again, so that a loaded file of its target is used.
  if ("as" in look) return makeMonsterModel(look.as, scale * (look.k ?? 1), type, coat);
  if ("build" in look) return look.build(scale * (look.k ?? 1), type, coat);
  return makeHumanoid({ creature: type || key, ...look.person(), ...creatureMark(type), scale: scale * (look.k ?? 1) });
}

type GivenLook = ArmorLook | boolean | null | undefined;

/** false, or which look. */
const given = (look: GivenLook): ArmorLook | false => armorLook(look) || false;

export function setHelm(model: Model, look: GivenLook): void {
  const { opts } = model;
  const helm = given(look);
  if (!opts || (opts.helm || false) === helm) return;
  opts.helm = helm;
  model.rebuild?.();
}

export function setChest(model: Model, look: GivenLook): void {
  const { opts } = model;
  const chest = given(look);
  if (!opts || (opts.chest || false) === chest) return;
  opts.chest = chest;
  opts.pauldron = chest === "metal" || chest === "chain" ? "metal" : opts.basePauldron;
  model.rebuild?.();
}

/** The tier of the worn cape, 1 to 5, or nothing. Only loaded bodies show it. */
export function setManto(model: Model, tier: number | null | undefined): void {
  const { opts } = model;
  const manto = tier ? Math.min(5, Math.max(1, Math.trunc(tier))) : null;
  if (!opts || (opts.manto ?? null) === manto) return;
  opts.manto = manto;
  if (model.rig) model.rebuild?.();
}
