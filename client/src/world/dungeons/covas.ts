/** Covas dos Goblins: a mine that thieves took over. Earth, timber, and firelight round the bend. */
import type { MeshStandardMaterial } from "three";
import { makeRng } from "../../base/random";
import { flagsOf } from "../../render/flags";
import { cylinder, turned } from "../../render/geometry/round-shapes";
import { beamGeometry, boxGeometry } from "../../render/geometry/shapes";
import { placeClone } from "../areas/kits";
import { CELL, corridorWalls, TURNS, torchFaces } from "../terrain/dungeons/hall-plan";
import type { GroundPoint } from "../types";
import { rockGeometry } from "../vegetation/rocks";
import {
  buildMasmorraShrineExit,
  flatFloor,
  hangWebs,
  placeMasmorraCampfire,
  placeMasmorraTorch,
  tilePlacer,
} from "./fittings";
import { type Hall, hewn, kitTint, kitWith, strewBones } from "./hall";
import { defineLevel } from "./level";
import { rockColliders, rockSkin, seenRock } from "./rock";

/**
 * The steps draw on shared generators in hall, so their order is part of the layout: moving one,
 * or changing how many numbers it draws, shifts what the later ones place.
 */
export const covas = defineLevel("covas", "#4e4236", {
  gloom: [0.16, 0.11, 0.07],
  materials: (context) => {
    const { T, M, P } = context;
    return {
      wall: hewn(context, "wall", T.bedrock, 0.95, 0x9a9e86),
      floor: hewn(context, "floor", T.dirt, 1, 0xacbca4),
      rock: M.stone.clone(),
      wood: M.darkwood.clone(),
      plank: M.wood.clone(),
      ...(P && { prock: tinted(P.rockMat as MeshStandardMaterial) }),
      ...(P?.wine_barrel_01 && { barrel: P.wine_barrel_01.mat.clone() }),
      ...(P?.wooden_crate_01 && { crate: P.wooden_crate_01.mat.clone() }),
    };
  },
  steps: [
    floors,
    walls,
    timber,
    torches,
    campfires,
    bossRoom,
    lair,
    (hall) => buildMasmorraShrineExit(hall, "covas", "wood"),
    rails,
    thieves,
  ],
});

/**
 * Works on a clone, so that the colour and the shadow flag do not reach other users of the source
 * material.
 */
function tinted(material: MeshStandardMaterial): MeshStandardMaterial {
  const own = material.clone();
  own.color.set(0x8c8e86);
  // Hundreds of them lie along the walls, in the dark as it is.
  flagsOf(own).noShadow = true;
  return own;
}

function floors(hall: Hall): void {
  // One number per floor cell is drawn and dropped. Without these draws the walls, timber and
  // bones that use the same generator later would come out differently.
  for (const { i, j } of hall.plan.cells()) if (hall.plan.floor(i, j)) hall.rng();
  flatFloor(hall);
}

const RUBBLE = [2.3, 5.1, 8.4].map((seed) => rockGeometry(seed, 1));

/**
 * Dresses each rock cell that borders on floor. Skin and colliders come first and do not depend on
 * models; the loose rocks at the foot come from P.rocks, else from the ash kit, else from RUBBLE.
 * The three ways draw different counts of numbers, so later use of rng differs between them.
 */
function walls(hall: Hall): void {
  const { plan, F, rng, put, shady, P } = hall;
  rockSkin(hall, { high: 3.6, rough: 0.62, tile: 3 });
  rockColliders(hall);
  const ash = kitWith(hall, "ash", "rocha_basalto_c");
  const tint = kitTint(0x8a887c);
  for (const { i, j, x, z } of seenRock(plan)) {
    for (let k = 0; k < 4; k++) rng();
    for (const [dx, dz] of TURNS) {
      if (!plan.floor(i + dx, j + dz)) continue;
      for (let k = P?.rocks ? 3 : 2; k > 0; k--) {
        // Up to 1.7 m to either side along the wall face. Because aside is multiplied by the other
        // axis, a face with dx = 1 gives px = x + 2 and pz = z + aside.
        const aside = (rng() - 0.5) * 3.4;
        const px = x + 2 * dx + aside * dz;
        const pz = z + 2 * dz + aside * dx;
        const size = 0.55 + 0.7 * rng();
        if (P?.rocks) {
          const rock = P.rocks[Math.floor(rng() * P.rocks.length)]!;
          const turn = 6.28 * rng();
          // Turn and stretch are drawn before the test below, so a rock that is left out still
          // uses up its numbers and its neighbours stay put.
          const [sx, sy, sz] = [0.7 + 0.9 * rng(), 0.8 + 1.1 * rng(), 0.7 + 0.9 * rng()];
          // Of the wall between room and camera one sees nothing but its top; those at the sides are seen aslant.
          if (k <= (dz < 0 ? 1 : dx ? 2 : 3)) put(rock, "prock", px, F - 0.25, pz, turn, sx, sy, sz);
        } else if (ash) {
          const piece = ash[rng() < 0.5 ? "rocha_basalto_c" : "rocha_basalto_b"] ?? ash["rocha_basalto_c"]!;
          const turn = 6.28 * rng();
          shady.push(tint(placeClone(piece, px, F - 0.15, pz, turn, size * (rng() < 0.5 ? 0.6 : 0.85))));
        } else {
          // Size runs from 0.55 to below 1.25, so 3 * size floors to 1, 2 or 3, and the remainder
          // turns 3 into shape 0: 0.6 gives shape 1, 0.8 shape 2, 1.1 shape 0.
          const rock = RUBBLE[Math.floor(3 * size) % RUBBLE.length]!;
          put(rock, "wall", px, F + 0.02, pz, 6 * rng(), 0.5 * size, 0.42 * size, 0.5 * size);
        }
      }
    }
  }
}

/** Frames of posts and beams hold up the narrow galleries. */
function timber({ plan, F, rng, put }: Hall): void {
  const post = beamGeometry(0.3, 3.3, 0.3);
  const brace = beamGeometry(0.14, 0.9, 0.14);
  for (const { i, j, x, z } of plan.cells()) {
    // Frames stand on every other cell, like one colour of a chessboard, and only where
    // corridorWalls names an axis; rooms get none.
    const walls = plan.floor(i, j) && (i + j) % 2 === 0 ? corridorWalls(plan, i, j) : null;
    if (!walls) continue;
    // A unit step across the gallery lets one formula serve both directions: for "x" the posts
    // stand at x - 1.72 and x + 1.72 with z unchanged.
    const [sx, sz] = walls === "x" ? [1, 0] : [0, 1];
    for (const side of [-1, 1]) {
      put(post, "wood", x + 1.72 * side * sx, F + 1.65, z + 1.72 * side * sz, 0.1 * (rng() - 0.5));
      const tilt = walls === "x" ? [0, -0.75 * side] : [0.75 * side, 0];
      put(brace, "wood", x + 1.4 * side * sx, F + 2.95, z + 1.4 * side * sz, 0, 1, 1, 1, tilt[0], tilt[1]);
    }
    put(beamGeometry(CELL, 0.34, 0.34), "wood", x, F + 3.3, z, walls === "x" ? 0 : Math.PI / 2);
  }
}

function torches(hall: Hall): void {
  const kit = kitWith(hall, "crypt", "tocha");
  for (const { dx, dz, ...cell } of torchFaces(hall.plan, 6)) placeMasmorraTorch(hall, kit, cell, [dx, dz]);
}

/**
 * Stolen goods round a fire, each in a sector of its own: none stands in another. They block the way, so they draw
 * numbers of their own, and lie at the same places with and without model files.
 */
function clutter({ plan, F, put, P, world }: Hall, at: GroundPoint, count: number): void {
  // The seed comes from the place alone, so the same fire gets the same goods however many numbers
  // the other steps have drawn. Moving the fire reshuffles them.
  const rng = makeRng(Math.round(71 * at.x + 13 * at.z));
  for (let k = 0; k < count; k++) {
    // Each piece keeps to the first half of its sector. With six pieces a sector is about 1.05
    // rad, so neighbours are at least 0.52 rad apart: some 1.35 m at the nearest distance of 2.6
    // m, just more than two of the largest crates' radii, 0.66 m each.
    const angle = ((k + 0.5 * rng()) / count) * 6.28;
    const far = 2.6 + 2.2 * rng();
    const [x, z] = [at.x + far * Math.cos(angle), at.z + far * Math.sin(angle)];
    // The spot is turned back into a cell, and a piece that would land inside rock is dropped, not
    // moved. A fire near a wall therefore has fewer than count pieces.
    if (!plan.floor(Math.floor((x - plan.orx) / CELL), Math.floor((z - plan.orz) / CELL))) continue;
    if (rng() < 0.55) {
      const size = 0.75 + 0.35 * rng();
      const turn = 6 * rng();
      const crate = P?.wooden_crate_01;
      if (crate) put(crate.geo, "crate", x, F, z, turn, 1.1 * size);
      else plainCrate(put, x, F, z, turn, size);
      // The collider follows the drawn size, 0.45 to 0.66 m, and is the same for model and plain
      // crate, so the way round the fire does not depend on loaded files.
      world.grid.add(x, z, 0.6 * size, "wall");
    } else {
      const turn = 6 * rng();
      const barrel = P?.wine_barrel_01;
      if (barrel) put(barrel.geo, "barrel", x, F, z, turn);
      else plainBarrel(put, x, F, z, turn);
      world.grid.add(x, z, 0.45, "wall");
    }
  }
}

function plainCrate(put: Hall["put"], x: number, F: number, z: number, turn: number, size: number): void {
  put(boxGeometry(0.94, 0.94, 0.94, 1), "plank", x, F + 0.5 * size, z, turn, size);
  for (const y of [0.06, 0.94]) put(boxGeometry(1.02, 0.12, 1.02, 1), "wood", x, F + y * size, z, turn, size);
}

/**
 * Two cones meet with their wide ends at half height and make the belly. At 0.22 m the wood is
 * about 0.375 m in radius, so a hoop of 0.415 m stands out by 4 cm.
 */
function plainBarrel(put: Hall["put"], x: number, F: number, z: number, turn: number): void {
  put(cylinder(0.42, 0.34, 0.5, 12), "plank", x, F + 0.25, z, turn);
  put(cylinder(0.34, 0.42, 0.5, 12), "plank", x, F + 0.75, z, turn);
  for (const y of [0.22, 0.78]) put(cylinder(0.415, 0.415, 0.06, 12), "iron", x, F + y, z, turn);
}

function campfires(hall: Hall): void {
  for (const cell of hall.plan.cells("f")) {
    placeMasmorraCampfire(hall, cell);
    clutter(hall, cell, 6);
  }
}

/** Grakk at home: his seat looks south, to whoever comes in. */
function bossRoom(hall: Hall): void {
  const { F, put, world } = hall;
  const { x, z } = hall.plan.only("B");
  placeMasmorraCampfire(hall, { x: x - 6, z: z - 2.5 }, 1);
  clutter(hall, { x: x - 8, z: z + 2 }, 5);
  // Seat, hide and back lie south of the B cell's centre, the back at the smaller z. That is what
  // turns the seat to the south.
  put(boxGeometry(2.2, 0.8, 1.4, 1), "plank", x, F + 0.4, z + 2.8);
  put(boxGeometry(2.4, 0.1, 1.5, 1), "hide", x, F + 0.84, z + 2.8);
  put(boxGeometry(2.2, 1.6, 0.3, 1), "plank", x, F + 1.6, z + 2.2);
  // Here side is an offset in metres, not a sign: the horns stand 1.14 * 1.25 = 1.425 m out, and
  // Math.sign is needed to mirror their tilt.
  for (const side of [-1.25, 1.25]) {
    put(beamGeometry(0.26, 2.9, 0.26), "wood", x + side, F + 1.45, z + 2.2);
    put(
      cylinder(0.02, 0.11, 0.7, 6),
      "bone",
      x + 1.14 * side,
      F + 3.1,
      z + 2.2,
      0,
      1,
      1,
      1,
      0,
      -0.35 * Math.sign(side),
    );
  }
  world.grid.add(x, z + 2.8, 1.1, "wall");
}

/** Webs and bones: more of them the nearer the spiders live. */
function lair(hall: Hall): void {
  const { plan, rng } = hall;
  const kit = kitWith(hall, "crypt", "tocha");
  const nests = plan.cells("a");
  // Without the kit there are neither hanging webs nor bones from this step, only threads shaped
  // round each nest.
  if (!kit) {
    for (const nest of nests) webs(hall, nest);
    return;
  }
  const place = tilePlacer(hall, kit, kitTint(0xffffff));
  for (const { i, j } of plan.cells()) {
    if (!plan.floor(i, j)) continue;
    // A square of seven by seven cells round a nest: with a nest at (10, 10), cell (13, 7) counts
    // and (14, 10) does not.
    const spiders = nests.some((nest) => Math.abs(nest.i - i) <= 3 && Math.abs(nest.j - j) <= 3);
    if (spiders) hangWebs(hall, i, j, place, 0.7, 0.4);
    // A "." cell near a nest has two chances, since the second draw happens when the first fails:
    // 0.3 + 0.7 * 0.06, about 34 in 100. Elsewhere it is 6 in 100.
    if ((spiders && rng() < 0.3) || (plan.at(i, j) === "." && rng() < 0.06))
      place("ossos", i, j, Math.floor(4 * rng()));
  }
}

/** Threads from wall to floor, where no model has them. */
function webs({ plan, F, put, own }: Hall, { i, j, x, z }: GroundPoint & { i: number; j: number }): void {
  for (let dj = -2; dj <= 2; dj++)
    for (let di = -2; di <= 2; di++) {
      // Threads need floor with rock directly north of it, for they lean against that wall; the
      // other three sides get none.
      if (!plan.floor(i + di, j + dj) || plan.at(i + di, j + dj - 1) !== "#") continue;
      const wall = z + CELL * dj - CELL / 2;
      for (let k = 0; k < 5; k++) {
        const px = x + CELL * di + (own() - 0.5) * 3.6;
        const long = 1.6 + 1.4 * own();
        const lean = 0.5 + 0.4 * own();
        // The middle lies half the lean out from the wall, which brings the upper end to it. With
        // long 2 and lean 0.7 the middle is 0.7 m out and the top about 6 cm.
        put(
          cylinder(0.012, 0.018, long, 4),
          "bone",
          px,
          F + 0.45 * long,
          wall + 0.5 * lean * long,
          0,
          1,
          1,
          1,
          -lean,
          (own() - 0.5) * 0.5,
        );
      }
    }
}

/**
 * The track is laid from the E cell and is not checked against the plan. Rails run from z to z +
 * 12, and nine sleepers from z + 0.5 to z + 11.3 fit beneath them. No collider is added, so one
 * walks across.
 */
function rails({ plan, F, put }: Hall): void {
  const { x, z } = plan.only("E");
  for (const side of [-0.55, 0.55]) put(boxGeometry(0.07, 0.07, 12), "iron", x + 4 + side, F + 0.09, z + 6);
  for (let k = 0; k < 9; k++) put(boxGeometry(1.5, 0.08, 0.22, 1), "wood", x + 4, F + 0.03, z + 0.5 + 1.35 * k);
}

/** What the band threw down: sacks of loot, bones of its meals. */
function thieves(hall: Hall): void {
  const { plan, F, put, own } = hall;
  for (const cell of plan.cells(".gb")) {
    // About 18 cells in 100 get something, split evenly between sack and bones. Neither blocks the
    // way, so these may use own draws without touching the paths.
    if (own() < 0.82) continue;
    const [x, z] = [cell.x + (own() - 0.5) * 2.8, cell.z + (own() - 0.5) * 2.8];
    if (own() < 0.5) {
      put(
        turned(9, 0.8, [0.02, 0], [0.3, 0.04], [0.34, 0.22], [0.2, 0.42], [0.07, 0.5], [0.12, 0.6]),
        "clothTan",
        x,
        F,
        z,
        6 * own(),
      );
    } else strewBones(hall, { x, z }, 4, 0.7, [0.04, 0.25]);
  }
}
