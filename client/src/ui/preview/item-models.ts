/**
 * Small models of items, drawn once as pictures for whoever plays without the painted set. Weapons and tools are the
 * ones in the hand; the rest is put together from a few solids.
 */
import {
  type BufferAttribute,
  type BufferGeometry,
  Color,
  Group,
  Mesh,
  type MeshStandardMaterial,
  type Object3D,
} from "three";
import { type Table, table } from "../../base/table";
import { ITEMS } from "../../data";
import type { ItemDef } from "../../data/types";
import { makeWeapon } from "../../models/models";
import { mergeGeos } from "../../render/geometry/merge";
import { iconVariant } from "./icon-variants";
import { core, ingots, ore, scroll, treasureMap } from "./items/goods";
import type { Shape } from "./items/parts";
import { REAGENTS, SINGLE } from "./items/singles";
import { cloak, fingerRing, hood, jerkin, necklace } from "./items/worn";

/** Shapes of whole families, in the order in which they are tried. Single items come after them. */
const FAMILIES: readonly [member: (item: ItemDef, id: string) => boolean, shape: Shape][] = [
  [({ type }) => type === "tmap", treasureMap],
  [({ type }) => type === "scroll" || type === "power" || type === "deed", scroll],
  [({ type }) => type === "reagent", (item, id) => REAGENTS[id]?.(item, id) ?? []],
  [({ type, look }) => type === "helm" && look === "leather", hood],
  [({ type, look }) => type === "chest" && look !== "metal", jerkin],
  [({ type }) => type === "ring", fingerRing],
  [({ type }) => type === "neck", necklace],
  [({ type }) => type === "back", cloak],
  [(_, id) => id === "amago_verita" || id === "amago_valorita", core],
  [(_, id) => id.startsWith("minerio_"), ore],
  [(_, id) => id.startsWith("lingote_"), ingots],
];

const TOOL_MODELS: Table<string> = table({ machado: "axe", picareta: "pickaxe", vara: "rod", tesoura: "dagger" });

/** An id that is no item, such as the saw that only tiers of it exist of. */
const PIECE = { type: "peca" } as unknown as ItemDef;

/** One mesh of an item's parts. Whoever draws it frees its geometry. */
export const itemMesh = (parts: readonly BufferGeometry[], material: MeshStandardMaterial): Mesh => {
  const geometry = mergeGeos(parts);
  if (!geometry) throw new Error("an item model without parts");
  return new Mesh(geometry, material);
};

const _color = new Color();

/** Moves all colours of a model toward one. Geometry that others use stays as it is. */
export function tintVertexColors(object: Object3D, color: number, k: number): void {
  const target = new Color(color);
  object.traverse((child) => {
    const geometry = (child as Mesh).geometry as BufferGeometry | undefined;
    const colors = geometry?.getAttribute("color") as BufferAttribute | undefined;
    if (!colors || geometry?.userData["shared"] || child.userData["shared"]) return;
    for (let i = 0; i < colors.count; i++) {
      _color.fromBufferAttribute(colors, i).lerp(target, k);
      colors.setXYZ(i, _color.r, _color.g, _color.b);
    }
  });
}

function heldModel(id: string, { type, model }: ItemDef): Group | null {
  const kind = TOOL_MODELS[id] ?? (type === "weapon" || type === "shield" || type === "tool" ? model : undefined);
  if (!kind || kind === "none") return null;
  const weapon = makeWeapon(kind);
  // Some weapons have a form only as a model file: an empty picture would hide their pictogram.
  if (!(weapon as Mesh).isMesh) return null;
  weapon.traverse((child) => {
    child.userData["shared"] = true;
  });
  if (type === "shield") weapon.rotation.y = 0.5;
  else weapon.rotation.z = -Math.PI / 4;
  return new Group().add(weapon);
}

/** The model of an item, or null for one that has no form of its own. */
export function itemObject(id: string, material: MeshStandardMaterial): Group | null {
  const variant = iconVariant(id);
  if (variant) {
    const object = itemObject(variant.base, material);
    if (object && variant.color !== null) tintVertexColors(object, variant.color, variant.k);
    return object;
  }
  const item = ITEMS[id] ?? PIECE;
  const held = heldModel(id, item);
  if (held) return held;
  const family = FAMILIES.find(([member]) => member(item, id))?.[1](item, id);
  const parts = family?.length ? family : (SINGLE[id]?.(item, id) ?? []);
  return parts.length ? new Group().add(itemMesh(parts, material)) : null;
}
