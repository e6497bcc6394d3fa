/** The player's own island: his house, his nodes and his farm, as far as he has brought it. */
import type { BufferGeometry, Material, Mesh } from "three";
import { makeRng } from "../../../base/random";
import {
  ISLAND,
  ISLAND_LAYOUT,
  ISLAND_REGION,
  ilhaNodes,
  ilhaSiteList,
  islandLevel,
} from "../../../island/rules/layout";
import { ilhaHeight, pierPathDist } from "../../../island/terrain/ground";
import { flagsOf } from "../../../render/flags";
import { cylinder } from "../../../render/geometry/round-shapes";
import { boxGeometry } from "../../../render/geometry/shapes";
import { flameBillboard } from "../../../render/materials/flame";
import { layWalkway, placeClone } from "../../areas/kits";
import { mergeByCell } from "../../areas/merge";
import { fireLight, groundGlow } from "../../fire-light";
import { buildHouse } from "../../houses/house";
import { hillShade, mapPixel, paintGround } from "../../minimap";
import type { ResourceNode } from "../../types";
import { placeGroundCover } from "../../vegetation/place-cover";
import { placeHerbs } from "../../vegetation/place-herbs";
import { placeOreRocks } from "../../vegetation/place-rocks";
import { plantTrees } from "../../vegetation/plant-trees";
import { rockGeometry } from "../../vegetation/rocks";
import { makeWaterPlane } from "../../water";
import { defineRegion, type Site } from "../site";
import { buildIlhaFarm, farmMaterials } from "./farm";
import { buildGreeting } from "./greeting";
import { moor, pier, putLamp } from "./pier";
import { scatterCover, scatterRocks, scatterWood } from "./scatter";

const HERB_SEED = 4515;
/** The island lies across a border of the usual cells: one cell holds all of it. */
const ONE_CELL = Number.POSITIVE_INFINITY;
/** What grows low is gathered from the cells in sight, for one call: small ones leave more of it out. */
const COVER_CELL = 24;

const { barco, obra, casa } = ISLAND_LAYOUT;

const recordOf = ({ world }: Site) => world.game?.state.ilha ?? null;
const levelOf = (site: Site): number => recordOf(site)?.nivel ?? 1;

export const homestead = defineRegion({
  frame: { ...ISLAND_REGION, half: 105 },
  segments: { alto: 150, medio: 120, baixo: 80 },
  materials: (context) => ({ ...context.M, ...farmMaterials(context) }),
  steps: [
    buildSea,
    buildHome,
    buildNature,
    buildPier,
    buildObra,
    (site) => buildIlhaFarm(site, levelOf(site), recordOf(site)),
    (site) => buildGreeting(site, levelOf(site)),
  ],
  finish({ grp }) {
    // The boulders of the whole shore are one mesh, and few of them are ever near.
    for (const mesh of grp.children as Mesh<BufferGeometry, Material>[])
      if (/ilha_|ember|iron|rock_moss/.test(mesh.material?.name ?? "")) flagsOf(mesh).noAO = true;
  },
  mapFrame: { ...ISLAND_REGION, half: 72 },
  map: paintMap,
});

function buildSea({ grp, M, quality }: Site): void {
  const squares = quality === "alto" ? 60 : 36;
  const { lagoa } = ISLAND_LAYOUT;
  const inPond = (x: number, z: number): boolean => Math.hypot(x - lagoa.x, z - lagoa.z) < 1.6 * lagoa.r;
  const sea = {
    width: 420,
    depth: 420,
    segments: [squares, squares] as const,
    deep: 0x1e3d44,
    shallow: 0x6f9a86,
    surf: 0.6,
  };
  // No waves run up the pond: it has a plane of its own.
  grp.add(makeWaterPlane(M, ISLAND_REGION, (x, z) => (inPond(x, z) ? 1 : ilhaHeight(x, z)), sea));
  const pond = { ...lagoa, width: 3.2 * lagoa.r, depth: 3.2 * lagoa.r, segments: [8, 8] as const };
  grp.add(makeWaterPlane(M, ISLAND_REGION, ilhaHeight, { ...pond, alive: true, deep: 0x1b3436, shallow: 0x5d7a62 }));
}

/** Metres from the door to the windows beside it. */
const LIT_WINDOWS = { cabana: [1.8], casa: [-3.2, 3.2], torre: [-2.8, 2.8] } as const;

function buildHome(site: Site): void {
  const record = recordOf(site);
  if (!record) return;
  const { world, grp, batcher, drawn } = site;
  const at = { x: ISLAND.x + casa.x, z: ISLAND.z + casa.z };
  const owner = world.game?.state.name || "Ilha";
  const house = buildHouse(
    grp,
    { M: site.M, heightAt: world.heightAt, grid: world.grid },
    { type: islandLevel(record.nivel).casa, ...at, ry: casa.ry, owner },
  );
  world.ilhaCasa = house;
  world.chimneys.push(...house.smoke);
  // Light falls out of the door and the windows beside it.
  batcher.put(groundGlow(house.door.x, house.door.z + 0.6, 4.2, drawn), "pool", 0, 0, 0);
  for (const aside of LIT_WINDOWS[islandLevel(record.nivel).casa])
    batcher.put(groundGlow(house.door.x + aside, house.door.z, 2.3, drawn), "pool", 0, 0, 0);
}

function buildNature(site: Site): void {
  const { world, grp, M, rng, quality } = site;
  const level = levelOf(site);
  const { felled, decor } = scatterWood(level, quality);
  const trees = [...felled.map(({ tree }) => tree), ...decor];
  plantTrees(grp, M, trees, rng, ONE_CELL);
  for (const { x, z, s } of trees) world.grid.add(x, z, 0.42 * s, "tree");
  world.nodes.push(...felled.map(({ node }) => node));

  const nodes = ilhaNodes(level)
    .filter(({ kind }) => kind !== "tree")
    .map(({ kind, mat, lx, lz, charges, max }): ResourceNode => {
      const y = ilhaHeight(lx, lz) + (kind === "rock" ? 0.15 : 0);
      const at = { x: ISLAND.x + lx, y, z: ISLAND.z + lz };
      return { kind, ...at, charges, max, respawn: 0, ilha: true, ...(mat && { mat }) };
    });
  const veins = nodes.filter(({ kind }) => kind === "rock");
  const herbs = nodes.filter(({ kind }) => kind !== "rock");
  const { rocks, rubble, clutter } = scatterRocks(level, quality);
  placeOreRocks(grp, M, veins, [...rocks, ...rubble], makeRng(HERB_SEED + 3), ONE_CELL);
  for (const vein of veins) vein.col = world.grid.add(vein.x, vein.z, 1.1, "rock");
  for (const { x, z, s } of rocks) if (s > 1) world.grid.add(x, z, 0.8 * s, "rock");
  for (const { x, z, s } of rubble) world.grid.add(x, z, 0.4 * s, "rock");
  placeHerbs(grp, M, herbs, makeRng(HERB_SEED), ONE_CELL);
  world.nodes.push(...veins, ...herbs);

  const cover = [...clutter, ...scatterCover(level, quality)];
  placeGroundCover(grp, M, cover, quality, makeRng(HERB_SEED + 4), COVER_CELL);
  // Only strong devices draw the bushes again for their shadows.
  for (const mesh of grp.children)
    if (mesh.name === "bush" && quality !== "alto") {
      mesh.castShadow = false;
      flagsOf(mesh).noAO = true;
    }
  for (const { x, z, blocks } of cover) if (blocks) world.grid.add(x, z, 0.45, "bush");
}

/** Where the pieces of the walkway meet: two short ones lead down the beach, then long ones run out level. Local z. */
const WALKWAY = [37, 40, 43, 47.2, 51.4, 55.6, 59.8];

function buildPier(site: Site): void {
  const { world, grp, batcher, kits, rng, drawn } = site;
  const { a, b } = ISLAND_LAYOUT.pier;
  const { passarela: walkway, lanterna: lantern } = kits["port"] ?? {};
  const lie = (place: { x: number; z: number }) => ({ x: ISLAND.x + place.x, z: ISLAND.z + place.z });
  const deck = (x: number, z: number): number => Math.max(0.5, drawn(x, z) + 0.04);
  if (walkway) {
    const joints = WALKWAY.map((lz) => {
      const { x, z } = lie({ x: a.x, z: lz });
      return { x, y: deck(x, z), z };
    });
    mergeByCell(grp, layWalkway(walkway, joints), 64, false);
  } else pier(batcher, { from: lie(a), to: lie(b), deck, rng });
  moor(batcher, world, lie(barco), Math.PI / 2 + 0.06);

  const lamp = site.at({ x: 1.9, z: 37.6 });
  if (lantern) mergeByCell(grp, [placeClone(lantern, lamp.x, lamp.y - 0.05, lamp.z, Math.PI)], 64, true);
  else putLamp(batcher, lamp.x, lamp.y, lamp.z);
  const flame = flameBillboard(0.18, undefined, 1.4);
  flame.position.set(lamp.x, lamp.y + 2.55, lamp.z);
  grp.add(flame);
  world.fires.push({ x: lamp.x, y: lamp.y + 2.6, z: lamp.z, flame, big: false });
  world.grid.add(lamp.x, lamp.z, 0.25, "wall");
  batcher.put(groundGlow(lamp.x, lamp.z, 4, drawn), "pool", 0, 0, 0);
  if (site.quality !== "baixo") fireLight(world, { ...lamp, y: lamp.y + 2.4 }, 0xffa860, 4, 11);

  const boat = lie(barco);
  world.interactables.push({
    ...{ x: boat.x - 1.6, z: boat.z - 0.6, r: 2.8, ilha: "barco", label: "Barco: voltar ao cais" },
    act: (game) => game.ilhaOpen("ilha"),
  });
}

/** The sign where one has the island built up, with what the builders left beside it. */
function buildObra(site: Site): void {
  const { world, batcher } = site;
  const { x, y, z } = site.at(obra);
  for (const side of [-0.55, 0.55]) batcher.put(cylinder(0.07, 0.08, 1.8, 6), "darkwood", x + side, y + 0.9, z);
  batcher.put(boxGeometry(1.4, 0.75, 0.08), "wood", x, y + 1.45, z);
  batcher.put(boxGeometry(1.5, 0.08, 0.14), "darkwood", x, y + 1.86, z);
  if (levelOf(site) < 3) {
    const plank = boxGeometry(2.4, 0.1, 0.32);
    for (let k = 0; k < 4; k++) batcher.put(plank, "wood", x - 2.2, y + 0.07 + 0.11 * k, z, 0.06 * (k % 2));
    const stone = rockGeometry(4, 1);
    for (let k = 0; k < 5; k++)
      batcher.put(
        stone,
        "stone",
        x + 1.6 + 0.42 * ((k % 3) - 1),
        y + (k < 3 ? 0.14 : 0.42),
        z + 0.1 * (k % 2),
        k,
        0.26,
      );
  }
  world.grid.add(x, z, 0.6, "wall");
  world.interactables.push({
    ...{ x, z: z + 0.8, r: 2.4, ilha: "obra", label: "Obra: melhorar a ilha" },
    act: (game) => game.ui.openPanel("ilha"),
  });
}

function paintMap(context: CanvasRenderingContext2D, size: number, level = 1): void {
  const half = 72;
  const pixel = mapPixel(size, half);
  paintGround(context, size, { cx: ISLAND.x, cz: ISLAND.z, half }, (heights) => (i, j, x, z, h, out) => {
    const deep = Math.min(1, -h / 5);
    const light = Math.min(1.25, 0.8 + 0.06 * h);
    const [r, g, b] =
      h < 0
        ? [34 - 16 * deep, 52 - 22 * deep, 58 - 24 * deep]
        : h < 1.05
          ? [112, 104, 88]
          : pierPathDist(x - ISLAND.x, z - ISLAND.z) < 1.4
            ? [104, 88, 66]
            : [76 * light, 90 * light, 56 * light];
    const shade = h < 0 ? 1 : hillShade(heights, size, (2 * half) / size, i, j);
    out[0] = r * shade;
    out[1] = g * shade;
    out[2] = b * shade;
  });
  context.lineWidth = 1;
  for (const { x, z, lado, livre } of ilhaSiteList(level)) {
    context.strokeStyle = livre ? "#c8b080" : "rgba(90,80,60,.6)";
    const side = (lado / (2 * half)) * size;
    context.strokeRect(pixel(x) - side / 2, pixel(z) - side / 2, side, side);
  }
  context.fillStyle = "#8a6a44";
  context.fillRect(pixel(casa.x) - 4, pixel(casa.z) - 4, 8, 8);
  const { a, b } = ISLAND_LAYOUT.pier;
  context.strokeStyle = "#7a5a3a";
  context.lineWidth = 3;
  context.beginPath();
  context.moveTo(pixel(a.x), pixel(a.z));
  context.lineTo(pixel(b.x), pixel(b.z));
  context.stroke();
}
