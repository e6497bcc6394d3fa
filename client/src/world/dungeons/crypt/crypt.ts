/** Criptas de Vel'Morath: the dead own this. Blue-black stone, bone, and small islands of torchlight. */
import { Color, type Material, MeshStandardMaterial } from "three";
import { cylinder } from "../../../render/geometry/round-shapes";
import { boxGeometry } from "../../../render/geometry/shapes";
import { virtualLight } from "../../../render/light-pool";
import { CRYPT_FLOOR_Y } from "../../terrain/bands";
import { CRYPT, CRYPT_MAP, CRYPT_ORIGIN, CRYPT_POINTS } from "../../terrain/dungeons/crypt";
import { CELL, EAST, hallPlan, NORTH, SOUTH, TURNS, torchFaces, WEST } from "../../terrain/dungeons/hall-plan";
import { burn, hangWebs, slabFloor, tilePlacer, tileRock, wallTorch } from "../fittings";
import { defineDungeon, glow, type Hall, hewn, kitTint, kitWith, strewBones } from "../hall";
import { planPainter } from "../maps";
import { rockColliders, rockSkin, seenRock } from "../rock";
import { buildDoors } from "./doors";
import { STONE } from "./stone";
import { buildTraps } from "./traps";

/**
 * Every mark but rock and blank is floor, so doors, traps and the boss's cell count as walkable
 * wherever plan.floor is asked. The game and the painted map share this one plan.
 */
const PLAN = hallPlan({ plan: CRYPT_MAP, orx: CRYPT_ORIGIN.x, orz: CRYPT_ORIGIN.z }, (ch) => ch !== "#" && ch !== " ");

/**
 * Candles must stay last: they read the glows left by torches, throne and entry to find the dark
 * places. Run earlier, they would crowd spots that are lit later.
 */
export const crypt = defineDungeon({
  ...{ frame: CRYPT, plan: PLAN, F: CRYPT_FLOOR_Y },
  gloom: [0.105, 0.13, 0.185],
  materials: (context) => {
    const { T, M } = context;
    return {
      wall: hewn(context, "wall", T.brick, 0.9, 0x5c6890),
      floor: tinted(M.darkstone),
      darkstone: tinted(M.stone, 0x5a6076),
      bed: new MeshStandardMaterial({ name: "bed", color: 0x0c0b0a, roughness: 1 }),
      grave: tinted(M.stone),
    };
  },
  steps: [walls, torches, remains, graves, throne, entry, buildDoors, buildTraps, candles],
  map: planPainter(CRYPT, PLAN, "#4a4640", { D: "#6a4a2a", B: "#5a2020", S: "#5a2020" }),
});

/**
 * Multiplies the clone's colour, where a plain set would lose the tone the source already has. The
 * source itself stays as it was.
 */
function tinted(material: Material, color = STONE): MeshStandardMaterial {
  const own = material.clone() as MeshStandardMaterial;
  own.color.multiply(new Color(color));
  return own;
}

const kitOf = (hall: Hall) => kitWith(hall, "crypt", "parede_reta");

function walls(hall: Hall): void {
  const { plan, rng, put, F } = hall;
  const kit = kitOf(hall);
  // Stands before the branch, so the walls block alike with and without the kit.
  rockColliders(hall);
  if (kit) {
    const place = tilePlacer(hall, kit, kitTint(STONE));
    for (const { i, j } of plan.cells()) {
      // The floor tiles draw from rng only when the kit is there, so later steps that share it get
      // other numbers than in the shaped version.
      if (plan.floor(i, j)) place(rng() < 0.6 ? "piso_a" : "piso_b", i, j);
      else if (plan.at(i, j) === "#" && plan.near(i, j)) tileRock(hall, i, j, place);
    }
    return;
  }
  rockSkin(hall, { high: 3.4, rough: 0, tile: 2.6 });
  slabFloor(hall);
  const plinth = boxGeometry(CELL, 0.35, 0.2, 1.5);
  const cornice = boxGeometry(CELL, 0.2, 0.26, 1.5);
  const pier = boxGeometry(0.56, 3.2, 0.3, 1.5);
  for (const { i, j, x, z } of seenRock(plan))
    for (const [dx, dz] of TURNS) {
      if (!plan.floor(i + dx, j + dz)) continue;
      const turn = dx ? Math.PI / 2 : 0;
      // The wall face lies 2 m from the cell's centre, and out is measured from there to the
      // middle of the piece: a plinth 0.2 deep at 0.1 spans 2.0 to 2.2 m and touches the face.
      const trim = (piece: typeof plinth, out: number, y: number): void =>
        put(piece, "darkstone", x + (2 + out) * dx, F + y, z + (2 + out) * dz, turn);
      trim(plinth, 0.1, 0.17);
      trim(cornice, 0.12, 2.85);
      if ((i + j) % 2) trim(pier, 0.13, 1.6);
    }
}

/** Lights of torches farther away than this are out; strength of the others. */
const REACH = 40;
const TORCH = 9;

function torches(hall: Hall): void {
  const { plan, world, quality } = hall;
  const kit = kitOf(hall);
  for (const { dx, dz, ...cell } of torchFaces(plan, 5)) {
    const at = wallTorch(hall, kit, cell, [dx, dz]);
    const point = { x: at.x - 0.5 * dx, y: at.y + 0.2, z: at.z - 0.5 * dz };
    world.torches?.push(point);
    glow(hall, point, 0xff9c38, 7.8, 3.6);
    // On the lowest quality, or without a pool, a torch keeps its flame and glow but casts no
    // light, and torchLights stays without it.
    if (quality === "baixo" || !world.lightPool) continue;
    // Starts dark; the tick below sets the strength. The random phase keeps torches from
    // flickering in step, and Math.random leaves the layout's own draws alone.
    const light = virtualLight(0xff9a40, 0, 12, 1.8, { base: TORCH, flick: 10 * Math.random() });
    light.position.set(point.x, point.y, point.z);
    world.torchLights?.push(light);
    world.lightPool.add(light);
  }
  world.ticks?.push((_, time) => {
    const pos = world.game?.pos;
    for (const light of world.torchLights ?? []) {
      const { x, z } = light.position;
      // Distance is the sum of both axes: 25 and 15 m away is still lit, 30 and 20 is out, though
      // only 36 m in a straight line. With no player, or one at x = -600 or more, all go dark.
      const near = !!pos && pos.x < -600 && Math.abs(x - pos.x) + Math.abs(z - pos.z) <= REACH;
      const { flick = 0 } = light.userData;
      // The two sines swing the factor between 0.70 and 1.00, so a near torch stays between 6.3
      // and 9.
      light.intensity = near
        ? TORCH * (0.85 + 0.08 * Math.sin(11 * time + flick) + 0.07 * Math.sin(23.7 * time + flick))
        : 0;
    }
  });
}

/** Bones and webs. */
function remains(hall: Hall): void {
  const { plan, rng, own, put, F } = hall;
  const kit = kitOf(hall);
  const place = kit && tilePlacer(hall, kit, kitTint(0xffffff));
  plan.cells(".").forEach(({ i, j, x, z }, n) => {
    // Takes the "." cells numbered 3, 10, 17 and so on, which spreads the heaps without a draw.
    // Changing the map's open cells moves them.
    if (n % 7 !== 3) return;
    if (place) place("ossos", i, j, Math.floor(4 * rng()));
    else {
      const [px, pz] = [x + (own() - 0.5) * 2.4, z + (own() - 0.5) * 2.4];
      put(cylinder(0.1, 0.13, 0.2, 7), "bone", px, F + 0.12, pz, 6 * own());
      strewBones(hall, { x: px, z: pz }, 6, 1.1, [0.035, 0.3]);
    }
  });
  if (!place) return;
  for (const { i, j } of plan.cells()) {
    if (!plan.floor(i, j)) continue;
    hangWebs(hall, i, j, place, 0.45, 0.12);
  }
}

const GRAVES = [
  [4, 1],
  [16, 1],
  [8, 8],
  [16, 10],
  [8, 15],
  [16, 15],
] as const;

function graves(hall: Hall): void {
  const { plan, F, put, world } = hall;
  const kit = kitOf(hall);
  // A kit may be there and yet lack this one piece, so it is asked for by itself; otherwise the
  // coffin is shaped from boxes.
  const place = kit?.["sarcofago"] && tilePlacer(hall, kit, kitTint(STONE));
  for (const [i, j] of GRAVES) {
    const { x, z } = plan.centre(i, j);
    if (place) place("sarcofago", i, j, 1);
    else {
      put(boxGeometry(1.2, 0.2, 2.4, 1.5), "darkstone", x, F + 0.1, z);
      put(boxGeometry(1, 0.7, 2.2, 1.5), "grave", x, F + 0.5, z);
      // The lid rests on the coffin's top at 0.85 m, pushed aside and turned a little, so the
      // grave looks opened.
      put(boxGeometry(1.14, 0.14, 2.34, 1.5), "grave", x + 0.12, F + 0.92, z + 0.1, 0.08);
      put(boxGeometry(0.3, 0.12, 1.7, 1), "darkstone", x + 0.12, F + 1.04, z + 0.1, 0.08);
    }
    // One collider serves model and boxes alike.
    world.grid.add(x, z, 1.1, "wall");
  }
}

/** The throne looks south at whoever dares to come in, between candles. */
function throne(hall: Hall): void {
  const { F, put, world } = hall;
  // Fixed world coordinates, not read from the plan. The candles and the flame in candles() repeat
  // them, so moving the throne means changing both places.
  const [x, z] = [-990, 33];
  put(boxGeometry(4.2, 0.25, 2.8, 1.5), "darkstone", x, F + 0.12, z);
  put(boxGeometry(3, 0.5, 2, 1.5), "darkstone", x, F + 0.4, z);
  put(boxGeometry(1.5, 0.5, 1.1, 1), "grave", x, F + 0.9, z);
  put(boxGeometry(1.4, 2.6, 0.35, 1.5), "darkstone", x, F + 1.9, z - 0.55);
  put(boxGeometry(1.36, 0.08, 1, 1), "clothRed", x, F + 1.17, z + 0.05);
  put(boxGeometry(1.1, 1.6, 0.06, 1), "clothRed", x, F + 2, z - 0.35);
  for (const side of [-1, 1]) {
    put(boxGeometry(0.26, 0.7, 1.1, 1), "grave", x + 0.72 * side, F + 1.3, z);
    put(cylinder(0.01, 0.16, 1.1, 6), "bone", x + 0.6 * side, F + 3.5, z - 0.55, 0, 1, 1, 1, 0, -0.3 * side);
  }
  world.grid.add(x, z, 1.6, "wall");
  glow(hall, { x, z: z + 1.6 }, 0xd0281a, 8, 1.1);
}

/** Shrine and stairs: the last safe place. */
function entry(hall: Hall): void {
  const { F, put, world } = hall;
  const { x, z } = hall.plan.only("E");
  const [sx, sz] = [x - 1.2, z - 1.2];
  world.stations.push({ id: "santuario", x: sx, z: sz, r: 2.4 });
  put(boxGeometry(1.6, 0.5, 1.6, 1), "grave", sx, F + 0.25, sz);
  put(boxGeometry(0.4, 2.2, 0.4, 1), "grave", sx, F + 1.5, sz);
  put(boxGeometry(1.1, 0.24, 0.28, 1), "grave", sx, F + 2.1, sz);
  put(boxGeometry(2.4, 0.3, 1.2, 1.5), "darkstone", x - 1, F + 0.15, z + 1.2);
  put(boxGeometry(1.6, 0.3, 1.1, 1.5), "darkstone", x - 1.4, F + 0.45, z + 1.2);
  world.interactables.push({
    ...{ x: x - 1, z: z + 1.2, r: 2.2, gate: "swamp", label: "Subir ao Pântano de Morvane" },
    act: (game) => game.travel("swamp_cripta"),
  });
  glow(hall, CRYPT_POINTS.entry, 0xa8b8d8, 8, 0.8);
}

/** Candles on the floor, wherever the way would lie in the dark. */
function candles(hall: Hall): void {
  const { plan, F, put, own } = hall;
  // A list of its own, because stand adds to it and must not alter hall.glows.
  const lit = hall.glows.map(({ x, z }) => ({ x, z }));
  const stand = (x: number, z: number): void => {
    for (let k = 0; k < 4; k++) {
      const high = 0.16 + 0.22 * own();
      const [px, pz] = [x + (own() - 0.5) * 0.7, z + (own() - 0.5) * 0.5];
      put(cylinder(0.05, 0.06, high, 6), "bone", px, F + high / 2, pz);
      put(cylinder(0.004, 0.028, 0.12, 5), "glow", px, F + high + 0.06, pz);
    }
    glow(hall, { x, z }, 0xffa850, 5.5, 1.6);
    lit.push({ x, z });
  };
  // The pair beside the throne is set without the distance test, and before the scan so that the
  // scan takes it into account.
  for (const side of [-2.6, 2.6]) stand(-990 + side, 33.4);
  for (const { i, j, x, z } of plan.cells()) {
    // Each new stand joins lit at once, so the next cells in the scan see it and stands do not
    // bunch up. The result depends on the order of plan.cells().
    if (!plan.floor(i, j) || lit.some((one) => Math.hypot(one.x - x, one.z - z) < 7.5)) continue;
    // Takes the first wall in the order north, west, east, south. With a wall to the north the
    // step is (0, -1.5): the 0 is kept because ?? gives way only to a missing side. A cell with no
    // wall gets 0.9 on both axes.
    const side = [NORTH, WEST, EAST, SOUTH].find(([dx, dz]) => plan.at(i + dx, j + dz) === "#");
    stand(x + 1.5 * (side?.[0] ?? 0.6), z + 1.5 * (side?.[1] ?? 0.6));
  }
  burn(hall, { x: -990, y: F + 3.3, z: 32.2 }, 0.22);
}
