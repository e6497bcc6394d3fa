/** The coast's sea, and what grows and lies on its land. */
import { MeshStandardMaterial } from "three";
import { fbm } from "../../../base/noise";
import { smoothstep } from "../../../base/numbers";
import { makeRng } from "../../../base/random";
import { occlusionCutout } from "../../../render/materials/occlusion-cutout";
import type { MaterialSet } from "../../../render/types";
import { shaded } from "../../areas/twins";
import { glowDecalMaterial } from "../../fire-light";
import { addOres, treeNode } from "../../gathering-spots";
import { COAST, COAST_PLACES, cliffFactor, coastHeight, coastlineX, coastSeabed } from "../../terrain/regions/coast";
import { distTo } from "../../terrain/regions/shared";
import { outdoors } from "../../vegetation/outdoors";
import { placeGroundCover } from "../../vegetation/place-cover";
import { placeHerbs } from "../../vegetation/place-herbs";
import { placeOreRocks } from "../../vegetation/place-rocks";
import { plantTrees } from "../../vegetation/plant-trees";
import { makeWaterPlane, type WaterMark } from "../../water";
import { basalt } from "../basalt";
import type { Site } from "../site";
import { reefThings, seaThings } from "./afloat";
import { PILES } from "./port";
import { HERB_TURNS, scatterCoastHerbs, scatterCoastOres, scatterCoastTrees, scatterDuneGrass } from "./scatter";

const { nest, post } = COAST_PLACES;

/** What blocks the way lies at the same places with and without model files: it draws numbers of its own. */
const CLIFF_ROCKS = 41117;

/** Bleached wood, black basalt, grey turf. */
export function coastMaterials({ M: materials, T }: Pick<Site, "M" | "T">): MaterialSet {
  const own: MaterialSet = { ...materials };
  const twin = (name: string, from: string, r: number, g: number, b: number): void => {
    own[name] = shaded(materials[from] as MeshStandardMaterial, `${name} coast`, r, g, b);
  };
  for (const key of ["stone", "bark", "leaf", "needle", "grass", "fern"] as const) outdoors(materials, key);
  twin("wood", "wood", 2, 2.65, 3.45);
  twin("darkwood", "darkwood", 1.9, 2.2, 2.4);
  twin("roofSlate", "roofSlate", 1.25, 1.25, 1.2);
  twin("basalt", "stone outdoors", 0.36, 0.335, 0.31);
  twin("ruin", "stone outdoors", 1.15, 1.12, 1.05);
  occlusionCutout(own["ruin"]!, "ruin");
  twin("verdigris", "stone outdoors", 0.25, 0.75, 0.55);
  twin("fish", "iron", 1.5, 1.6, 1.7);
  twin("salt", "plaster", 1.1, 1.1, 1.1);
  twin("shellbone", "bone", 0.95, 0.62, 0.5);
  twin("stone outdoors", "stone outdoors", 0.52, 0.55, 0.58);
  twin("leaf outdoors", "leaf outdoors", 0.86, 0.92, 0.95);
  twin("grass outdoors", "grass outdoors", 1.5, 1.35, 1.25);
  own["coldglass"] = new MeshStandardMaterial({
    ...{ name: "cold glass", color: 0x1a3a44, roughness: 0.1, emissive: 0x4ab8e0, emissiveIntensity: 0.7 },
  });
  own["coldglow"] = glowDecalMaterial(T.glow, 0x3a8ac0);
  return own;
}

/** Foam round the piles of the pier, which stand in pairs. */
const PILE_FOAM: readonly WaterMark[] = PILES.flatMap((x) =>
  [-1.6, 1.6].map((side): WaterMark => ({ kind: "foam", x, z: post.z + side, r: 0.2 })),
);

/** Banks and hollows that only the water's colour shows. */
function paintedBed(x: number, z: number): number {
  const h = coastSeabed(x, z);
  const bank = smoothstep(0.42, 0.74, fbm(0.04 * x + 5, 0.028 * z - 3, 3));
  return h + 2 * bank * smoothstep(-2.2, -5, h);
}

export function buildSea({ grp, M, quality, drawn }: Site): void {
  const segments = quality === "baixo" ? ([45, 80] as const) : ([70, 120] as const);
  // Where the drawn ground is coarser than the real one, the water's edge follows what one sees.
  const bed = (x: number, z: number): number => {
    const h = paintedBed(x, z);
    return h > -1 && coastHeight(x, z) === coastSeabed(x, z) ? drawn(COAST.cx + x, z) : h;
  };
  const sea = { width: 250, depth: 440, x: -95, segments, deep: 0x27505a, shallow: 0x86b8a4, surf: 1 };
  grp.add(
    makeWaterPlane(M, COAST, bed, { ...sea, marks: [...seaThings().marks, ...reefThings().marks, ...PILE_FOAM] }),
  );
}

export function buildCoastNature(site: Site): void {
  const { world, grp, M, quality, rng } = site;
  const trees = scatterCoastTrees(quality);
  plantTrees(
    grp,
    M,
    trees.map(({ tree }) => tree),
    rng,
  );
  for (const { tree, wood } of trees) {
    world.grid.add(tree.x, tree.z, 0.42 * tree.s, "tree");
    if (!tree.decor) world.nodes.push(treeNode(tree, wood));
  }

  const ores = scatterCoastOres();
  placeOreRocks(grp, M, ores, [], rng);
  addOres(world, ores);
  const herbs = scatterCoastHerbs(ores);
  placeHerbs(grp, M, herbs, makeRng(HERB_TURNS));
  world.nodes.push(...herbs);
  placeGroundCover(grp, M, scatterDuneGrass(rng, quality), quality, rng);

  buildCliffFoot(site);
}

/** Where the cliff's foot is drawn, west of a place on it: in large squares it reaches metres further out than it is. */
function cliffFoot({ drawn }: Pick<Site, "drawn">, x: number, z: number): number {
  let foot = x;
  while (foot > x - 8 && drawn(foot, z) - drawn(foot - 3, z) > 1) foot -= 0.5;
  return foot;
}

/** Boulders that fell from the cliff lie where the beach ends. */
function buildCliffFoot(site: Site): void {
  const rng = makeRng(CLIFF_ROCKS);
  const step = site.quality === "baixo" ? 8 : 5.5;
  let batcher = site.sight();
  let count = 0;
  for (let z = -200; z < -56; z += step) {
    const c = cliffFactor(z);
    if (c < 0.35) continue;
    const x = coastlineX(z) + 7 + 6 * (1 - c) + 1 + 1.2 * rng();
    if (distTo(x, z, nest) < nest.r - 2) continue;
    const foot = cliffFoot(site, COAST.cx + x, z);
    const yaw = 6.28 * rng();
    if (count++ % 8 === 7) batcher = site.sight();
    basalt(batcher, "a", [foot + 1.2, site.drawn(foot - 2.5, z) - 0.7, z], yaw, 1.4 + 0.9 * rng() * c);
  }
}
