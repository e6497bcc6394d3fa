import { Group, type Material, MeshStandardMaterial } from "three";
import { feature } from "../../base/feature";
import { MeshBatcher } from "../../render/geometry/mesh-batcher";
import { cylinder } from "../../render/geometry/round-shapes";
import { boxGeometry } from "../../render/geometry/shapes";
import type { Corpse } from "../types";

const COINS = 16;
/** Name of the part that is taken out. */
const GOLD = "ouro";

type Part = readonly [w: number, h: number, d: number, x: number, y: number, z: number, tilt?: number];

/** Four walls and a floor, so that one looks into it; and the lid, thrown back. */
const WOOD: readonly Part[] = [
  [1.1, 0.08, 0.7, 0, 0.16, 0],
  [1.1, 0.5, 0.07, 0, 0.38, 0.33],
  [1.1, 0.5, 0.07, 0, 0.38, -0.33],
  [0.07, 0.5, 0.6, 0.52, 0.38, 0],
  [0.07, 0.5, 0.6, -0.52, 0.38, 0],
  [1.14, 0.12, 0.66, 0, 0.94, -0.51, 1.15],
];
const IRON: readonly Part[] = [
  ...[-0.38, 0.38].flatMap((x): Part[] => [
    [0.09, 0.53, 0.74, x, 0.38, 0],
    [0.09, 0.14, 0.68, x, 0.94, -0.51, 1.15],
  ]),
  [0.16, 0.18, 0.04, 0, 0.5, 0.38],
];

/** For a world without a set of materials. */
const PLAIN = { stone: 0x6a6a66, darkwood: 0x4a2e1a, iron: 0x55585c, gold: 0xe0b040 };
const plainSet = (): { [name: string]: Material } =>
  Object.fromEntries(
    Object.entries(PLAIN).map(([name, color]) => [name, new MeshStandardMaterial({ color, roughness: 0.6 })]),
  );

export const chestMeshOps = feature({
  /** An open chest with gold in it, not yet in the scene. Its shapes are its owner's to free. */
  makeChestMesh(): Group {
    const parts = new MeshBatcher();
    const add = (material: string, list: readonly Part[]): void => {
      for (const [w, h, d, x, y, z, tilt = 0] of list)
        parts.put(boxGeometry(w, h, d, 1), material, x, y, z, 0, 1, 1, 1, tilt);
    };
    add("stone", [[1.5, 0.12, 1.1, 0, 0.04, 0]]);
    add("darkwood", WOOD);
    add("iron", IRON);
    add("gold", [[0.92, 0.3, 0.56, 0, 0.4, 0]]);
    const coin = cylinder(0.075, 0.075, 0.02, 8);
    for (let i = 0; i < COINS; i++) {
      const a = i * 2.4;
      const r = 0.05 + 0.02 * i;
      const [x, z] = [Math.cos(a) * r * 1.25, Math.sin(a) * r * 0.7];
      parts.put(coin, "gold", x, 0.57 + (i % 3) * 0.02, z, 0, 1, 1, 1, 0.3 * Math.sin(i), 0.3 * Math.cos(i * 1.7));
    }
    const chest = new Group();
    const { gold } = parts.flush(chest, this.world.M ?? plainSet());
    // It lies inside: its shadow falls on nothing.
    if (gold) {
      gold.castShadow = false;
      gold.name = GOLD;
    }
    return chest;
  },
});

/** An emptied chest lies open, and one sees its floor. */
export function showEmptied({ mesh, gold, items }: Corpse): void {
  const treasure = mesh?.getObjectByName(GOLD);
  if (treasure) treasure.visible = gold > 0 || items.length > 0;
}
