import {
  type BufferGeometry,
  Mesh,
  MeshBasicMaterial,
  type MeshStandardMaterial,
  PlaneGeometry,
  type Texture,
} from "three";
import { charMaterial } from "../render/materials/vertex-pbr";
import type { PropModels, TextureSet } from "../render/types";
import type { Model } from "./types";

/** What every model is made with, handed over once at start-up. Lives as long as the page. */
export interface ModelKit {
  textures: TextureSet;
  /** Loaded weapon models by kind. */
  weapons: PropModels["weapons"];
  /** Worn by all untinted weapons that are made in code. */
  weaponMaterial: MeshStandardMaterial;
  shadowMaterial: MeshBasicMaterial;
  shadowPlane: BufferGeometry;
  cloth: Texture;
}

let kit: ModelKit | null = null;

/** Called once, after the world is built and before any model is made. */
export function initModels(textures: TextureSet, props: Pick<PropModels, "weapons"> | null): void {
  kit = {
    textures,
    weapons: props?.weapons ?? {},
    weaponMaterial: charMaterial(textures),
    shadowMaterial: new MeshBasicMaterial({
      map: textures.blob,
      transparent: true,
      depthWrite: false,
      // The drawn ground bulges over its true height, and would cut the patch along its triangles.
      polygonOffset: true,
      polygonOffsetFactor: -1,
      polygonOffsetUnits: -5000,
    }),
    shadowPlane: new PlaneGeometry(2, 2).rotateX(-Math.PI / 2),
    cloth: textures.cloth.map,
  };
}

export function modelKit(): ModelKit {
  if (!kit) throw new Error("initModels must run before the first body or weapon is made");
  return kit;
}

/** A fresh material of the character atlas: a hit lights up one body only. */
export const bodyMaterial = (): MeshStandardMaterial => charMaterial(modelKit().textures);

/** The soft dark patch that grounds an actor. */
export function shadowDisc(radius: number): Mesh {
  const { shadowPlane, shadowMaterial } = modelKit();
  const disc = new Mesh(shadowPlane, shadowMaterial);
  disc.name = "shadow";
  disc.scale.set(radius, 1, radius);
  disc.position.y = 0.03;
  disc.renderOrder = 1;
  disc.userData.noGhost = true;
  disc.userData.noRim = true;
  return disc;
}

/**
 * Every field that a body may come to have, so that all bodies are records of one shape: the engine then changes their
 * numbers in place.
 */
const blank = () => ({
  ...{ root: undefined, kind: undefined, sub: undefined, mesh: undefined, bones: undefined, mats: undefined },
  ...{ held: undefined, parts: undefined, height: 0, base: undefined, big: false, wings: undefined, spin: undefined },
  ...{ w: 0, ph: 0, bob: 0, _acc: -1, _fallen: false, _pose: undefined, _path: undefined, rimOn: false },
  ...{ weaponKind: null, hero: false, inFront: false, opts: undefined, P: undefined, rebuild: undefined },
  ...{ tacked: false, shapeOf: null, cape: undefined, capeBase: undefined },
  ...{ rig: false, inner: undefined, armor: undefined, manto: undefined },
  ...{ work: null, workHit: false, workHitPos: undefined },
  ...{ animal: false, cur: null, seatPos: undefined, tack: undefined, hitReq: false },
});

/** The record of a new body. */
export const newModel = <M extends Model>(own: Omit<M, "w">): M => Object.assign(blank(), own);
