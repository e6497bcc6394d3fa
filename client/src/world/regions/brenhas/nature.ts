/** The forest of the Brenhas: few trees that one can fell, and many old trunks whose crowns nobody sees. */
import { Color, type InstancedMesh, type MeshStandardMaterial, type Object3D } from "three";
import { makeRng } from "../../../base/random";
import { occlusionCutout } from "../../../render/materials/occlusion-cutout";
import type { MaterialSet } from "../../../render/types";
import { shaded } from "../../areas/twins";
import { treeNode } from "../../gathering-spots";
import { BRENHAS, BRENHAS_PLACES, brenhasHeight } from "../../terrain/regions/brenhas";
import { outdoors } from "../../vegetation/outdoors";
import { placeHerbs } from "../../vegetation/place-herbs";
import { plantTrees } from "../../vegetation/plant-trees";
import { makeWaterPlane } from "../../water";
import type { Site } from "../site";
import { growOldWood } from "./old-wood";
import { HERB_TURNS, scatterWoods, scatterWoodsHerbs } from "./scatter";

const { pond } = BRENHAS_PLACES;

/** Rust bark, moss, and for the Freixal pale trunks with yellow leaves. */
export function woodsMaterials(materials: MaterialSet): MaterialSet {
  // The copy is made before `outdoors` runs on `materials`, which is why `twin` falls back to
  // `materials` for a source that `own` lacks.
  const own: MaterialSet = { ...materials };
  const twin = (name: string, from: string, r: number, g: number, b: number): MeshStandardMaterial => {
    const material = shaded((own[from] ?? materials[from]) as MeshStandardMaterial, `${name} woods`, r, g, b);
    own[name] = material;
    return material;
  };
  for (const key of ["stone", "bark", "leaf", "needle", "fern", "leafAutumn"] as const) outdoors(materials, key);
  twin("trunk", "bark outdoors", 0.6, 0.68, 0.66);
  twin("leaf outdoors", "leaf outdoors", 0.78, 0.78, 0.86);
  twin("pale bark", "bark outdoors", 2.3, 2.3, 2.1);
  twin("golden leaf", "leafAutumn outdoors", 1.25, 1.5, 1.1);
  // Replaces its own source in `own`, so it has to follow `trunk` and `pale bark`; after it, they
  // would start from the darkened bark.
  twin("bark outdoors", "bark outdoors", 0.6, 0.68, 0.68);
  twin("moss", "stone outdoors", 0.34, 0.46, 0.2);
  occlusionCutout(twin("menhir", "stone outdoors", 0.62, 0.68, 0.64), "menhir");
  // Last of the three made from this stone, for the same reason: `moss` and `menhir` need the
  // untinted one.
  twin("stone outdoors", "stone outdoors", 0.5, 0.56, 0.46);
  twin("roofSlate", "roofSlate", 0.75, 0.95, 0.5);
  return own;
}

/** Multiplies the colours of the instanced meshes that were added to a group since it had `from` children. */
export function darkenInstances(group: Object3D, from: number, factor: number): void {
  const color = new Color();
  for (const child of group.children.slice(from)) {
    const mesh = child as InstancedMesh;
    if (!mesh.isInstancedMesh) continue;
    for (let i = 0; i < mesh.count; i++) {
      // A mesh without instance colours counts as white, so a factor of 0.8 gives it an even 0.8
      // grey.
      if (mesh.instanceColor) mesh.getColorAt(i, color);
      else color.setScalar(1);
      mesh.setColorAt(i, color.multiplyScalar(factor));
    }
    mesh.instanceColor!.needsUpdate = true;
  }
}

export function buildPond({ grp, M, quality }: Site): void {
  const size = 3.4 * pond.r;
  const n = quality === "baixo" ? 22 : 34;
  const water = { width: size, depth: size, ...{ x: pond.x, z: pond.z }, segments: [n, n] as const };
  grp.add(makeWaterPlane(M, BRENHAS, brenhasHeight, { ...water, alive: true, deep: 0x10201a, shallow: 0x3b5238 }));
}

export function buildForest(site: Site): void {
  const { world, grp, M, quality, rng } = site;
  const woods = scatterWoods(quality);
  // Whatever keeps its distance from trees does so from all of them, also where weak devices leave some out.
  const every = (quality === "baixo" ? scatterWoods("medio") : woods).map(({ tree }) => tree);
  // Read before planting, so that `darkenInstances` touches only what `plantTrees` adds and not
  // what earlier steps put into the group.
  const first = grp.children.length;
  const wild = woods.filter(({ grove }) => !grove);
  plantTrees(
    grp,
    M,
    wild.map(({ tree }) => tree),
    rng,
  );
  // Must run before the grove is planted: everything added since `first` is darkened, and the
  // ashes are to stay bright.
  darkenInstances(grp, first, 0.8);
  // The one bright place of the woods.
  const bright = { ...M, "bark outdoors": M["pale bark"]!, "leaf outdoors": M["golden leaf"]! } as MaterialSet;
  // `plantTrees` needs no special case for these: `bright` puts the pale bark and golden leaves
  // under the usual names, in a copy that leaves `M` alone.
  const ashes = woods.filter(({ grove }) => grove);
  plantTrees(
    grp,
    bright,
    ashes.map(({ tree }) => tree),
    rng,
  );
  // Covers wild trees and grove alike. The collider grows with the tree: size 1.5 gives a radius
  // of 0.63.
  for (const { tree, wood, grove } of woods) {
    world.grid.add(tree.x, tree.z, 0.42 * tree.s, "tree");
    // Outside the grove the spread adds nothing, so only the ashes carry a `poi`.
    world.nodes.push({ ...treeNode(tree, wood), ...(grove && { poi: "freixal" }) });
  }

  const herbs = scatterWoodsHerbs(every);
  // A generator of its own, so the herbs' turns do not depend on how many numbers the trees, which
  // vary with quality, have drawn from `rng`.
  placeHerbs(grp, M, herbs, makeRng(HERB_TURNS));
  world.nodes.push(...herbs);
  growOldWood(site, quality === "baixo" ? scatterWoods("medio") : woods, herbs);
}
