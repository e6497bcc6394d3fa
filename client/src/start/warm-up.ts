import {
  AdditiveBlending,
  type BufferGeometry,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PlaneGeometry,
} from "three";
import { ITEMS, MONSTERS } from "../data/index";
import type { Game } from "../game/game";
import { heroOpts } from "../game/rules/appearance";
import { flashRim, makeHumanoid, makeMonsterModel, makeWeapon, setHeld } from "../models/models";
import type { ArmorLook } from "../models/types";
import { heldSample } from "../models/weapons/gather-held";
import { effectSamples } from "../render/effects/warm-up";
import { eachMesh } from "../render/geometry/meshes";
import { perf } from "../render/perf-state";
import { precompileShaders, preuploadTextures } from "../render/precompile";
import type { Effects } from "../render/types";
import type { AppContext } from "./context";

const ARMOURS: [chest: ArmorLook, helm: ArmorLook | null][] = [
  ["metal", "metal"],
  ["chain", null],
  ["leather", "leather"],
];

/** An armed body, struck or unreal: the first blow taken, the first hiding place and the first death compile nothing. */
function marked(look: Material | null): Object3D {
  const model = makeHumanoid({ kind: "human" });
  // A bow bends, and so needs programs of its own.
  setHeld(model, "bow", "metalshield");
  if (!look) flashRim(model, true);
  else
    eachMesh(model.root, (mesh) => {
      mesh.material = look;
    });
  return model.root;
}

/** Milliseconds of building at a stretch. The player already walks. */
const STRETCH = 12;

/** Every kind of body, weapon and effect material that the game can show. What cannot be built is left out. */
async function gather(fx: Effects, game: Game | null): Promise<Object3D[]> {
  const objects: Object3D[] = [];
  let since = performance.now();
  const tryAdd = async (build: () => Object3D) => {
    try {
      objects.push(build());
    } catch {
      // A missing model must not keep the others cold.
    }
    if (performance.now() - since < STRETCH) return;
    await new Promise((next) => setTimeout(next));
    since = performance.now();
  };
  for (const sex of ["male", "female"] as const) {
    const opts = heroOpts("#2f6fd6", "#e0ac7e", "x", { sex, hair: "short", hairColor: "#3a2416" });
    for (const [chest, helm] of ARMOURS) await tryAdd(() => makeHumanoid({ ...opts, chest, helm }).root);
    await tryAdd(() => makeHumanoid({ ...opts, hero: false }).root);
  }
  for (const model of new Set(Object.values(MONSTERS).map((def) => def.model)))
    await tryAdd(() => makeMonsterModel(model, 1).root);
  for (const model of new Set(Object.values(ITEMS).map((item) => item.model)))
    if (model) await tryAdd(() => makeWeapon(model));
  await tryAdd(heldSample);
  await tryAdd(() => new Group().add(...effectSamples(fx)));
  for (const look of [null, ...(game?.ghostMats() ?? [])]) await tryAdd(() => marked(look));
  const plane = new PlaneGeometry(1, 1);
  objects.push(
    new Mesh(plane, new MeshBasicMaterial()),
    new Mesh(
      plane,
      new MeshBasicMaterial({ transparent: true, opacity: 0.8, depthWrite: false, blending: AdditiveBlending }),
    ),
  );
  return objects;
}

/** Frees what the warm-up made. Materials stay: the library drops a program with its last material. */
function release(objects: readonly Object3D[]): void {
  for (const object of objects)
    object.traverse((part) => {
      (part as Object3D & { geometry?: BufferGeometry }).geometry?.dispose();
    });
}

/** Soon after the start: compiles the programs of everything that may appear later, then uploads the textures. */
export function warmShaders({ renderer, scene, camera, fx, game }: AppContext): void {
  setTimeout(async () => {
    let objects: Object3D[] = [];
    try {
      objects = await gather(fx, game);
    } catch (error) {
      console.warn("aquecimento de shaders", error);
    }
    for (const object of objects) object.position.set(game?.pos.x ?? 0, -50, game?.pos.z ?? 0);
    perf.warmMs = Math.round(await precompileShaders(renderer, scene, camera, objects));
    perf.programs = renderer.info.programs?.length ?? 0;
    release(objects);
    const { n, mb } = preuploadTextures(renderer, [scene]);
    perf.warmTex = n;
    perf.warmMB = mb;
  }, 60);
}
