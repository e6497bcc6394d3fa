/** Grutas da Maré: black chambers under the cliff, pools of sea water, and fungi that light the way. */
import { AdditiveBlending, Color, Mesh, MeshBasicMaterial, type Object3D, PlaneGeometry } from "three";
import { makeRng } from "../../../base/random";
import { flagsOf } from "../../../render/flags";
import { MeshBatcher } from "../../../render/geometry/mesh-batcher";
import { cylinder } from "../../../render/geometry/round-shapes";
import { boxGeometry } from "../../../render/geometry/shapes";
import { virtualLight } from "../../../render/light-pool";
import type { MaterialSet } from "../../../render/types";
import { placeClone } from "../../areas/kits";
import { mergeByCell } from "../../areas/merge";
import { glowDecalMaterial, groundGlow } from "../../fire-light";
import { gateway } from "../../gates";
import { within } from "../../gathering-spots";
import { lightShaft } from "../../light-shaft";
import { paintGround } from "../../minimap";
import { STATION_REACH } from "../../stations/station-models";
import { GRUTAS, GRUTAS_CHAMBERS, GRUTAS_POOLS, grutasField, grutasHeight } from "../../terrain/regions/grutas";
import { distTo } from "../../terrain/regions/shared";
import { outdoors } from "../../vegetation/outdoors";
import { rockGeometry } from "../../vegetation/rocks";
import { makeWaterPlane } from "../../water";
import { recolourBasalt } from "../basalt";
import { defineRegion, type Site } from "../site";
import { buildFungi, updateFungusLights } from "./fungi";
import { scatterWalls } from "./scatter";

const { E, D } = GRUTAS_CHAMBERS;

/**
 * The order of the steps matters. buildFungi sets a new world.fungusLights, so buildEntry, which
 * adds the daylight to that list, has to follow it, and breathe has to come after buildFungi to
 * take hold of the right list. An entry built earlier would lose its light from the list.
 */
export const grutas = defineRegion({
  frame: GRUTAS,
  segments: { alto: 150, medio: 124, baixo: 96 },
  materials: caveMaterials,
  steps: [buildPools, buildWalls, buildRubble, buildFungi, buildEntry, buildBones, breathe],
  finish: ({ grp }) => recolourBasalt(grp, 0.42),
  map: paintMap,
});

/**
 * The stone is cloned before it is darkened, because multiply changes the colour in place and
 * would tint the stone of other users of the same material. The result is a new set over M, with
 * the cave's own three names added.
 */
function caveMaterials({ M, T }: Pick<Site, "M" | "T">): MaterialSet {
  const rock = outdoors(M, "stone").clone();
  rock.name = "cave rock";
  rock.color.multiply(new Color(0.42, 0.5, 0.54));
  rock.roughness = 0.5; // wet
  const glow = glowDecalMaterial(T.glow, 0x2ae8c8);
  return { ...M, caverock: rock, fungiglow: glow, daylight: glowDecalMaterial(T.pool, 0xb8d4e4) };
}

function buildPools({ grp, M, T, quality }: Site): void {
  const n = quality === "baixo" ? 48 : 70;
  const size = 2 * GRUTAS.half;
  const pools = { width: size, depth: size, segments: [n, n] as const, deep: 0x061214, shallow: 0x1e3a38 };
  grp.add(makeWaterPlane(M, GRUTAS, grutasHeight, pools));
  // Something in the pools shines, too: one sees where the floor ends.
  const shine = new MeshBasicMaterial({
    ...{ name: "pool shine", map: T.glow, color: new Color(0.03, 0.2, 0.18), fog: false },
    ...{ transparent: true, blending: AdditiveBlending, depthWrite: false },
  });
  flagsOf(shine).noShadow = true;
  for (const { x, z, r } of GRUTAS_POOLS) {
    // The sheet reaches 1.25 r from the middle, so the shine runs out a little past r: for r = 4
    // it is 10 m wide. The turn lays the upright plane flat, facing up.
    const mesh = new Mesh(new PlaneGeometry(2.5 * r, 2.5 * r).rotateX(-Math.PI / 2), shine);
    mesh.position.set(GRUTAS.cx + x, 0.08, GRUTAS.cz + z);
    mesh.renderOrder = 2; // on the water
    flagsOf(mesh).noAO = true;
    grp.add(mesh);
  }
}

/** What lies near together is merged together: from one chamber nobody sees the next but one. */
const CELL = 40;
const RUBBLE = 38568;

/** What broke off the walls lies at their feet. Its places come from a source of their own. */
function buildRubble({ grp, quality, kits }: Site): void {
  const piece = kits["basalt"]?.["rocha_basalto_c"];
  if (!piece) return;
  // With its own fixed seed the rubble takes nothing from the site's source. The number of pieces
  // can change with the quality, or the kit be absent, without moving the fungi and bones built
  // later.
  const rng = makeRng(RUBBLE);
  const copies: Object3D[] = [];
  const most = quality === "baixo" ? 90 : 160;
  // The limit on tries ends the loop even when few points hit the band, so there can be fewer
  // pieces than asked for.
  for (let tries = 0; tries < 4000 && copies.length < most; tries++) {
    const x = within(rng, GRUTAS.half);
    const z = within(rng, GRUTAS.half);
    const field = grutasField(x, z);
    // The field is negative inside the cave and positive in the rock, so this keeps a strip just
    // inside the walls. Of the points in it about four in ten stay, and the extra draw is made
    // only for those.
    if (field < -1.6 || field > -0.4 || rng() < 0.6) continue;
    const yaw = 6.28 * rng();
    copies.push(placeClone(piece, GRUTAS.cx + x, grutasHeight(x, z) - 0.1, z, yaw, 0.35 + 0.4 * rng()));
  }
  mergeByCell(grp, copies, CELL, false);
}

function buildWalls(site: Site): void {
  const { grp, M, quality, rng } = site;
  const walls = scatterWalls(rng, quality);
  // Columns of basalt, three to a group, as the lava left them.
  const cells = new Map<string, MeshBatcher>();
  const boulder = rockGeometry(6.6, 1);
  for (const { x, z, depth } of walls) {
    // Rounding down rather than toward zero keeps the two sides of the middle apart: x = -5 falls
    // in cell -1 and x = 5 in cell 0.
    const key = `${Math.floor(x / CELL)},${Math.floor(z / CELL)}`;
    const cell = cells.get(key) ?? new MeshBatcher();
    cells.set(key, cell);
    const y = grutasHeight(x, z);
    // This one draw decides the angles, widths and heights of all three columns, so a wall point
    // costs the source a single number.
    const turn = 3 * rng();
    for (let k = 0; k < 3; k++) {
      const a = turn + 2.1 * k;
      // The remainder picks one of four widths from 0.62 to 0.98. With turn = 1 the three columns
      // get the remainders 1, 2 and 3, thus 0.74, 0.86 and 0.98.
      const r = 0.62 + 0.12 * ((k * 5 + Math.floor(9 * turn)) % 4);
      // Heights come in four steps in the same way, and columns deeper in the rock stand taller,
      // so the back row shows above the front one.
      const high = 2.6 + 0.55 * ((k * 3 + Math.floor(7 * turn)) % 4) + 0.4 * depth;
      const column = cylinder(0.94 * r, r, high, 6);
      const [dx, dz] = [0.8 * Math.cos(a), 0.8 * Math.sin(a)];
      // The foot goes 1.4 m below the ground, which hides the lower end where the floor slopes.
      // The last number leans the column by at most 0.06 radians.
      cell.put(column, "caverock", GRUTAS.cx + x + dx, y + high / 2 - 1.4, z + dz, a, 1, 1, 1, 0.06 * Math.sin(5 * a));
    }
    // Boulders go only to the points nearest the cave; those deeper in the rock do without.
    if (depth < 1.5) cell.put(boulder, "caverock", GRUTAS.cx + x, y - 0.1, z, turn, 0.8, 0.7, 0.9);
  }
  for (const cell of cells.values()) cell.flush(grp, M, { shadows: false });
}

/** Steps lead up to the beach; what daylight comes down them falls on the shrine. */
function buildEntry({ at, world, grp, batcher, drawn }: Site): void {
  const { x, y, z } = at(E);
  // Station, grid entry and stones all take their place from this one point, so the shrine moves
  // as a whole.
  const shrine = { x: x - 3, z: z + 2 };
  world.stations.push({ id: "santuario", ...shrine, r: STATION_REACH + 0.2 });
  world.grid.add(shrine.x, shrine.z, 0.7, "station");
  batcher.put(boxGeometry(1.4, 0.4, 1.4), "stone", shrine.x, y + 0.2, shrine.z);
  batcher.put(boxGeometry(0.35, 2.2, 0.35), "stone", shrine.x, y + 1.3, shrine.z);
  batcher.put(boxGeometry(1.1, 0.28, 0.28), "stone", shrine.x, y + 1.9, shrine.z);

  batcher.put(boxGeometry(2.6, 0.3, 1.4), "darkstone", x - 5, y + 0.15, z - 4);
  // Each step is 0.3 thick and sits 0.3 higher than the last, with the first resting on the slab.
  // Their tops run from y + 0.6 to y + 1.8.
  for (let k = 0; k < 5; k++)
    batcher.put(
      boxGeometry(2.2, 0.3, 1.1),
      "darkstone",
      x - 5.3 - 0.25 * k,
      y + 0.45 + 0.3 * k,
      z - 4.4 - 0.42 * k,
      0.1 * k,
    );
  // The way out is centred on the slab at the foot of the steps, so the two should move together.
  const out = { x: x - 5, z: z - 4, r: 2.6 };
  world.interactables.push({ ...gateway("grutas_exit", out, "Sair para a Costa de Salmoura"), gate: "coast" });

  const light = lightShaft(7, 0.7, 1.9, [0.1, 0.13, 0.15]);
  light.position.set(x - 4, y + 3.4, z - 3);
  light.rotation.z = 0.22;
  grp.add(light);
  for (const r of [2.6, 4.6]) batcher.put(groundGlow(x - 3.4, z - 3, r, drawn), "daylight", 0, 0, 0);
  if (!world.lightPool) return;
  const day = virtualLight(0xa8c0d0, 6, 13, 1.6, { base: 6, flick: 0 });
  day.position.set(x - 4, y + 3.5, z - 3);
  // In the list of the fungi the daylight is switched off by distance like them, and it swells
  // between 3.84 and 6.
  world.fungusLights?.push(world.lightPool.add(day));
}

/** What the Mãe-das-Marés left. */
function buildBones({ rng, batcher }: Site): void {
  for (let k = 0; k < 16; k++) {
    const a = 6.28 * rng();
    const r = 3 + 9 * rng();
    const [x, z] = [D.x + r * Math.cos(a), D.z + r * Math.sin(a)];
    const long = 0.45 + 0.4 * rng();
    const yaw = 6 * rng();
    // The test comes after all four draws, so a bone refused for lying too near the wall does not
    // shift the ones that follow.
    if (grutasField(x, z) > -1) continue;
    const bone = cylinder(0.045, 0.06, long, 6).rotateX(Math.PI / 2);
    batcher.put(bone, "bone", GRUTAS.cx + x, grutasHeight(x, z) + 0.06, z, yaw);
  }
}

function breathe({ world }: Site): void {
  // The lights themselves, not the list: it moves to the world when the cave stands.
  const lights = world.fungusLights ?? [];
  // The player is looked up on every tick, not once at building. While there is no game the
  // position is null and all the lights stay dark.
  world.ticks?.push((_dt, time) => updateFungusLights({ fungusLights: lights }, world.game?.pos ?? null, time));
}

function paintMap(context: CanvasRenderingContext2D, size: number): void {
  paintGround(context, size, GRUTAS, () => (_i, _j, x, z, h, out) => {
    // The painter hands over world coordinates, while the field and the chambers are local. Rock
    // is tested first, so low ground outside the cave is not painted as water, and water goes
    // before the chamber's own tint.
    const [lx, lz] = [x - GRUTAS.cx, z - GRUTAS.cz];
    let color = [62, 66, 66];
    if (grutasField(lx, lz) > 0) color = [6, 7, 8];
    else if (h < 0) color = [24, 46, 48];
    else if (distTo(lx, lz, D) < D.r) color = [70, 44, 40];
    out.set(color);
  });
}
