import { Color, IcosahedronGeometry, type InstancedMesh, MeshStandardMaterial, type Object3D } from "three";
import type { Rng } from "../../base/random";
import { mergeGeos } from "../../render/geometry/merge";
import type { MaterialSet } from "../../render/types";
import type { ResourceNode } from "../types";
import { finishInstanced, groupByCell, makeInstanced, setInstance, VEG_CELL } from "./instancing";
import { fernGeometry } from "./leaves";
import { outdoors } from "./outdoors";

/** Blossoms by kind of herb: colour, glow and its strength. */
const BLOSSOMS: { [kind: string]: readonly [color: number, emissive: number, intensity: number] } = {
  herb_red: [0x400808, 0xff2a3a, 2.2],
  herb_blue: [0x081040, 0x3a9aff, 2.4],
  herb_swamp: [0x142a08, 0x8aff3a, 1.8],
  herb_ice: [0x406080, 0xbff0ff, 2.2],
};

const LEAVES = new Color().setHSL(0.28, 0.35, 0.75);
const FROSTED = new Color().setHSL(0.55, 0.15, 0.9);

/** Herbs to pick: a leafy tuft that stays, and blossoms that go with the harvest. */
export function placeHerbs(
  parent: Object3D,
  materials: MaterialSet,
  herbs: readonly ResourceNode[],
  rng: Rng,
  cell = VEG_CELL,
): void {
  const tuft = fernGeometry(1, 0.8);
  const petals = [0, 1, 2].map((k) =>
    new IcosahedronGeometry(0.11, 1).translate(0.22 * Math.cos(2.1 * k), 0.75 + 0.08 * k, 0.22 * Math.sin(2.1 * k)),
  );
  const blossom = mergeGeos(petals);
  if (!blossom) throw new Error("the petals of a herb do not fit together");
  const colors = new Map<string, MeshStandardMaterial>();
  for (const [kind, [color, emissive, emissiveIntensity]] of Object.entries(BLOSSOMS))
    colors.set(kind, new MeshStandardMaterial({ name: kind, color, emissive, emissiveIntensity }));

  for (const group of groupByCell(herbs, cell)) {
    const bushes = makeInstanced(tuft, outdoors(materials, "fern"), group.length, false);
    const flowers = new Map<string, InstancedMesh>();
    for (const herb of group) {
      const { x, y, z } = herb;
      const kind = colors.has(herb.kind) ? herb.kind : "herb_red";
      herb.bushI = setInstance(bushes, x, y, z, 6 * rng(), 1, 1, kind === "herb_ice" ? FROSTED : LEAVES);
      let flower = flowers.get(kind);
      if (!flower) {
        flower = makeInstanced(blossom, colors.get(kind)!, group.length, false);
        flowers.set(kind, flower);
      }
      herb.flower = flower;
      herb.flowerI = setInstance(flower, x, y, z, 6 * rng(), 1);
    }
    finishInstanced(parent, bushes);
    for (const flower of flowers.values()) finishInstanced(parent, flower);
  }
}
