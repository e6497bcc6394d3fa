import {
  type BufferGeometry,
  Color,
  Group,
  type Material,
  Mesh,
  type MeshStandardMaterial,
  type Object3D,
} from "three";
import { bodyMaterial, modelKit } from "../shared";
import { stringBow } from "./bows";
import { Forge, type Moment } from "./forge";
import { WEAPON_KINDS } from "./kinds";
import { isBow, PEGA_Y } from "./tables";

// All three grow with what the catalogue knows, not with what is built, and live as long as the page.
const geometries = new Map<string, BufferGeometry>();
const tinted = new Map<string, MeshStandardMaterial>();
const tintedModels = new Map<string, Material>();

function weaponMesh(kind: string): BufferGeometry | null {
  const known = geometries.get(kind);
  if (known) return known;
  const build = WEAPON_KINDS[kind];
  if (!build) return null;
  const forge = (moment?: Moment): BufferGeometry => {
    const pieces = new Forge(moment);
    build(pieces);
    return pieces.done(kind);
  };
  const geometry = forge();
  if (isBow(kind)) {
    stringBow(geometry, forge("nocked"), forge("drawn"));
    geometry.computeBoundingSphere();
  }
  geometry.userData.shared = true;
  geometries.set(kind, geometry);
  return geometry;
}

/** The item's own colour, lifted so that metal and wood still read as such. */
const lifted = (tint: number, white: number, gain: number): Color =>
  new Color(tint).lerp(new Color(0xffffff), white).multiplyScalar(gain);

/** What moves is drawn by another program. Sharing a material, the two would push each other out in every frame. */
function madeMaterial(tint: number | null | undefined, moves: boolean): Material {
  if (tint == null && !moves) return modelKit().weaponMaterial;
  const key = `${tint ?? "plain"}:${moves}`;
  let material = tinted.get(key);
  if (!material) {
    material = bodyMaterial();
    if (tint != null) material.color.copy(lifted(tint, 0.25, 1.25));
    tinted.set(key, material);
  }
  return material;
}

function loadedMaterial(kind: string, own: Material, tint: number | null | undefined): Material {
  if (tint == null) return own;
  const key = `${kind}:${tint}`;
  let material = tintedModels.get(key);
  if (!material) {
    material = own.clone();
    (material as MeshStandardMaterial).color?.copy(lifted(tint, 0.35, 1.2));
    tintedModels.set(key, material);
  }
  return material;
}

function weaponObject(kind: string, tint?: number | null): Object3D {
  const { weapons } = modelKit();
  const loaded = Object.hasOwn(weapons, kind) ? weapons[kind] : undefined;
  const geometry = loaded ? loaded.geo : weaponMesh(kind);
  if (!geometry) return new Group();
  const mesh = new Mesh(geometry, loaded ? loadedMaterial(kind, loaded.mat, tint) : madeMaterial(tint, isBow(kind)));
  mesh.name = kind;
  mesh.castShadow = true;
  return mesh;
}

/**
 * A weapon, tool, torch or shield, ready to be held. Geometry and material are shared: do not free them.
 * A kind that nobody knows gives an empty group.
 */
export function makeWeapon(kind: string, tint?: number | null): Object3D {
  const object = weaponObject(kind, tint);
  object.userData.pega = PEGA_Y[kind] ?? 0;
  return object;
}
