/** Furnishes the meadows and hills round the town: something worth looking at wherever one walks. */
import { InstancedMesh, Matrix4, type Object3D } from "three";
import { makeRng } from "../../base/random";
import { ISLAND_QUAYS } from "../../island/rules/layout";
import type { Quality } from "../../render/types";
import { SEA_TONES } from "../regions/coast/afloat";
import { drawNear, type Placed, standInTheWay, type Upright } from "../regions/near-things";
import { laySetPieces, subjectsAmong } from "../regions/set-pieces";
import { CollisionGrid } from "../rules/collision";
import { valleySpawnZones } from "../rules/zones";
import { MASMORRA_ENTRANCES } from "../terrain/dungeons/levels";
import { heightAt } from "../terrain/space";
import { AREAS, ASH_GATE, COAST_GATE, COAST_GATE_ARRIVAL, PASS_GATE, roadDist, zoneDist } from "../terrain/valley";
import type { GroundPoint, TreeRecord, World } from "../types";
import { outdoors } from "../vegetation/outdoors";
import { plantBeside } from "../vegetation/plant-trees";
import { inLake } from "./lake";
import { bouldersIn } from "./nature";
import { blocksOpenWay, blocksSouthWay, scatterStumps, wholeForest } from "./scatter";
import { tree, VALLEY_LOOK, valleyScenes } from "./scenes";

const STUMP_SEED = 4104;

/** A source of its own: a single draw from the valley's would move its whole forest. */
const SEED = 55_043;

/** Places, and metres round them that stay as they are. */
const KEPT: readonly (readonly [GroundPoint, number])[] = [
  [AREAS.town, 37],
  [AREAS.orccamp, 32],
  [AREAS.graveyard, 47],
  [ASH_GATE, 13],
  [PASS_GATE, 9],
  [COAST_GATE, 13],
  [COAST_GATE_ARRIVAL, 9],
  [MASMORRA_ENTRANCES.covas, 13],
  [ISLAND_QUAYS.vila.npc, 9],
];

/** How large the trees of the scenes are among those of the forest. None is as small as a man. */
const SAPLING = 0.66;

/** Metres of height that the ground may rise or fall under a thing, and under what is built. */
const [STEEP, EVEN] = [0.9, 0.45];

const level = (x: number, z: number, most: number): boolean =>
  Math.abs(heightAt(x + 1.5, z) - heightAt(x - 1.5, z)) < most &&
  Math.abs(heightAt(x, z + 1.5) - heightAt(x, z - 1.5)) < most;

/** Half of a thing's width and depth, whichever it has more of on the whole. */
function roomOf({ pieces }: Upright): number {
  let room = 0;
  for (const [shape] of pieces) {
    if (!shape.boundingBox) shape.computeBoundingBox();
    const { min, max } = shape.boundingBox!;
    room = Math.max(room, (max.x - min.x + max.z - min.z) / 4);
  }
  return room;
}

const _matrix = new Matrix4();

/** Each device has bushes and boulders of its own, and the same scenes as all others: it is those that give way. Answers the boulders that stay. */
function clearScenes(parent: Object3D, grid: CollisionGrid, placed: readonly Placed[]): Placed[] {
  const scenes = new CollisionGrid();
  for (const { x, z, s, form } of placed) scenes.add(x, z, 0.9 * s * roomOf(form), "scene");
  const givesWay = (x: number, z: number, room: number, tag: string): boolean => {
    if (!scenes.any(x, z, room)) return false;
    const here = grid.map.get(grid.key(Math.floor(x / grid.cell), Math.floor(z / grid.cell)));
    const obstacle = here?.find((one) => one.tag === tag && Math.hypot(one.x - x, one.z - z) < 0.01);
    if (obstacle) grid.remove(obstacle);
    return true;
  };
  for (const mesh of parent.children) {
    if (mesh.name !== "bush" || !(mesh instanceof InstancedMesh)) continue;
    for (let i = 0; i < mesh.count; i++) {
      mesh.getMatrixAt(i, _matrix);
      const [x, z] = [_matrix.elements[12]!, _matrix.elements[14]!];
      if (givesWay(x, z, 0.7 * _matrix.getMaxScaleOnAxis(), "bush"))
        mesh.setMatrixAt(i, _matrix.makeScale(0, 0, 0).setPosition(x, -50, z));
    }
  }
  return bouldersIn(parent).filter(({ x, z, s }) => !givesWay(x, z, 1.05 * s, "rock"));
}

export function buildSetPieces(
  parent: Object3D,
  world: World,
  quality: Quality,
  trees: readonly TreeRecord[],
  drawn: (x: number, z: number) => number,
): void {
  const { grid, nodes } = world;
  const taken = new CollisionGrid();
  const forest = wholeForest();
  for (const { x, z } of [...nodes, ...forest]) taken.add(x, z, 1.8, "taken");
  const homes = valleySpawnZones();
  const scenery = laySetPieces({
    ...{ seed: SEED, scenes: valleyScenes(), cx: 0, half: 200 },
    shown: subjectsAmong([...forest, ...nodes]),
    free: (x, z, pad, built) =>
      Math.max(Math.abs(x), Math.abs(z)) < 198 &&
      KEPT.every(([place, r]) => zoneDist(x, z, place) > r + pad) &&
      roadDist(x, z) > 3.3 + pad &&
      !taken.any(x, z, pad) &&
      !grid.barred(x, z, pad + 1) &&
      !grid.any(x, z, pad + 4, "prop") &&
      !homes.some((home) => zoneDist(x, z, home) < pad + 3) &&
      !blocksOpenWay(x, z, pad + 0.4) &&
      !blocksSouthWay(x, z, pad) &&
      heightAt(x, z) > 0.7 &&
      level(x, z, built ? EVEN : STEEP),
  });
  const boulders = clearScenes(parent, grid, scenery);
  // The camera looks north: a crown south of an ore would hide it.
  const ores = nodes.filter(({ kind }) => kind === "rock");
  const hidesOre = ({ x, z }: GroundPoint): boolean =>
    ores.some((ore) => Math.abs(ore.x - x) < 2.6 && z > ore.z && z < ore.z + 5);
  const saplings = scenery.filter((one) => one.form === tree && !hidesOre(one));
  const placed = scenery.filter(({ form }) => form !== tree);
  standInTheWay(grid, placed);
  for (const { x, z, s } of saplings) grid.add(x, z, tree.reach * s, "tree");
  plantBeside(
    parent,
    trees,
    saplings.map(({ x, z, r, s }) => ({ x, y: drawn(x, z) - 0.1, z, r, s: SAPLING * Math.max(1, s) })),
  );
  const model = world.P?.tree_stump_01;
  if (model) {
    const form: Upright = { pieces: [[model.geo, "stump"]], reach: 0 };
    for (const [k, { x, z, r, s }] of scatterStumps(makeRng(STUMP_SEED), quality, trees).entries())
      if (k % 3 === 0) placed.push({ x, z, r, s, form });
  }
  const { things, solid } = inLake();
  placed.push(...things, ...boulders);
  for (const { x, z, r } of solid) grid.add(x, z, r, "rock");
  const afloat = (x: number, z: number): number => Math.max(drawn(x, z), 0.12);
  const look = { ...VALLEY_LOOK, tones: { ...VALLEY_LOOK.tones, ...SEA_TONES } };
  const M = { ...world.M, "stone outdoors": outdoors(world.M, "stone") };
  drawNear({ world, grp: parent, M, frame: { cx: 0, cz: 0 }, drawn: afloat, quality }, look, placed);
}
