/** Forja Afundada: dwarven halls that the mountain takes back. Black stone, iron, and light from below. */
import { type BufferGeometry, Float32BufferAttribute, Mesh, MeshStandardMaterial } from "three";
import { cylinder } from "../../render/geometry/round-shapes";
import { boxGeometry } from "../../render/geometry/shapes";
import { surface } from "../../render/geometry/surface";
import type { MaterialSet } from "../../render/types";
import { namedWorldPos, placeClone } from "../areas/kits";
import { lavaMaterial, ventCone } from "../regions/lava";
import { CELL, EAST, type HallPlan, NORTH, pillarCells, SOUTH, TURNS, WEST } from "../terrain/dungeons/hall-plan";
import type { GroundPoint } from "../types";
import { rockGeometry } from "../vegetation/rocks";
import { buildMasmorraShrineExit, slabFloor, tilePlacer, tileRock } from "./fittings";
import { addMasmorraLight, glow, type Hall, hewn, kitTint, kitWith } from "./hall";
import { defineLevel } from "./level";
import { rockColliders, rockSkin, seenRock } from "./rock";

/**
 * The order of the steps matters twice. Walls, lava and bones draw from the shared `hall.rng`, so
 * moving one changes what the others get. Furnaces finds dark cells by the glows that lava, smithy
 * and shrine have left, so it follows them; heat comes after it, because a glow on each burning
 * cell would otherwise count as light there.
 */
export const forja = defineLevel("forja", "#4a4442", {
  gloom: [0.04, 0.015, 0.01],
  // `cavernSet` clones what it takes from the shared set but uses a dungeon's own materials as
  // they are, so shared stone and wood are cloned here first.
  materials: (context) => {
    const { T, M } = context;
    return {
      wall: hewn(context, "wall", T.bedrock, 0.9, 0x384048),
      floor: basalt(M),
      bed: new MeshStandardMaterial({ name: "bed", color: 0x0c0806, roughness: 1 }),
      stone: basalt(M),
      rock: basalt(M),
      wood: M.darkwood.clone(),
    };
  },
  steps: [
    walls,
    lava,
    pillars,
    smithy,
    boulders,
    bones,
    (hall) => buildMasmorraShrineExit(hall, "forja", "stone"),
    furnaces,
    heat,
  ],
  // Runs once batches and kit copies have been merged into the group, so the walk meets those
  // meshes too. Objects without a material, or with a list of them, have no name to match and are
  // passed over.
  finish({ grp }) {
    grp.traverse((object) => {
      const { material } = object as { material?: MeshStandardMaterial };
      if (material?.name?.startsWith("cinzaterra")) material.emissiveIntensity = 2.2;
    });
  },
});

/**
 * Null unless the kit holds its straight wall. That says nothing of its other pieces, so pillars
 * and bones test for theirs separately.
 */
const cryptKit = (hall: Hall) => kitWith(hall, "crypt", "parede_reta");
const basaltKit = (hall: Hall) => kitWith(hall, "ash", "rocha_basalto_c");
/** Tints of the kit's stone and bones. All light down here is orange: only cold stone stays black in it. */
const STONE = 0x757d86;
const BONE = 0xb09484;

/**
 * Each call makes a fresh clone: floor, stone and rock stay separate materials, and the shared one
 * keeps its colour.
 */
function basalt({ darkstone }: MaterialSet): MeshStandardMaterial {
  const own = darkstone.clone();
  own.color.set(0x616881);
  return own;
}

/**
 * Colliders are laid before the looks are chosen, so they are there with or without the kit. The
 * early return keeps the kit's tiles and the plain skin, trims and slabs from being built over
 * each other.
 */
function walls(hall: Hall): void {
  const { plan, rng } = hall;
  const kit = cryptKit(hall);
  rockColliders(hall);
  if (kit) {
    const place = tilePlacer(hall, kit, kitTint(STONE));
    for (const { i, j } of seenRock(plan)) tileRock(hall, i, j, place);
    // Bridge cells get no floor tile, since lava runs beneath them. One number is drawn for each
    // tile laid.
    for (const { i, j } of plan.cells())
      if (plan.floor(i, j) && plan.at(i, j) !== "=") place(rng() < 0.6 ? "piso_a" : "piso_b", i, j);
    return;
  }
  rockSkin(hall, { high: 3.6, rough: 0, tile: 3 });
  trims(hall);
  slabFloor(hall, "=");
}

/** Hewn walls stand on a plinth, and a band of iron holds them. */
function trims({ plan, F, put }: Hall): void {
  const plinth = boxGeometry(CELL, 0.5, 0.22, 1.5);
  const band = boxGeometry(CELL, 0.16, 0.08, 1.5);
  const buttress = boxGeometry(0.5, 3.5, 0.34, 1.5);
  for (const { i, j, x, z } of seenRock(plan))
    for (const [dx, dz] of TURNS) {
      if (!plan.open(i + dx, j + dz)) continue;
      // The pieces are modelled long on x; a face to the east or west runs along z and needs the
      // quarter turn.
      const turn = dx ? Math.PI / 2 : 0;
      // Half a cell is 2, so `out` is the distance from the rock's face to the middle of a piece.
      // The plinth, 0.22 thick and 0.1 out, reaches from 0.01 inside the rock to 0.21 before it,
      // which leaves no gap behind.
      const at = (out: number): [number, number] => [x + (2 + out) * dx, z + (2 + out) * dz];
      put(plinth, "stone", at(0.1)[0], F + 0.25, at(0.1)[1], turn);
      put(band, "iron", at(0.03)[0], F + 2.1, at(0.03)[1], turn);
      if ((i + j) % 2 === 0) put(buttress, "stone", at(0.14)[0], F + 1.75, at(0.14)[1], turn);
    }
}

const RIM = rockGeometry(3.7, 1);

/**
 * One mesh carries the melt under burning and bridged cells alike, a little below the floor. Then
 * each cell is treated by itself: a bridge gets its stonework and skips the rest, so it is never
 * entered in `world.lava`. A burning cell is entered with a radius of 2.5 from its centre, half a
 * metre past the middle of each side.
 */
function lava(hall: Hall): void {
  const { plan, F, put, rng, world, shady, grp } = hall;
  const melt = lavaMaterial(world);
  // Between black walls the strength of the open heath would drown the whole picture in its haze.
  melt.emissiveIntensity = 1.6;
  grp.add(new Mesh(lavaSurface(plan, F - 0.18), melt));
  const ash = basaltKit(hall);
  const tint = kitTint(0x9a8a84);
  let count = 0;
  for (const { i, j, x, z } of plan.cells("~=")) {
    if (plan.at(i, j) === "=") {
      bridge(hall, i, j, { x, z });
      continue;
    }
    // It burns whoever stands as near as its wall lets him.
    world.lava?.push({ x, z, r: 2.5 });
    // Bridges have already left the loop, so only burning cells move the counter.
    if (count++ % 3 === 0) {
      world.fires.push({ x, y: F + 0.1, z, flame: null, smoke: true, big: false });
      addMasmorraLight(hall, "lava", { x, y: F + 1.4, z }, 0xff5a1a, 14, 16, 1.6);
    }
    for (const [dx, dz] of TURNS) {
      if (!plan.floor(i + dx, j + dz) || plan.at(i + dx, j + dz) === "=") continue;
      for (let k = 0; k < 2; k++) {
        if (rng() > 0.5) continue;
        // The shift runs along the bank, at most 1.6 either way, so a stone's middle stays within
        // the cell's side. Its 1.85 outward puts it just on the lava's side of the edge at 2.
        const aside = (rng() - 0.5) * 3.2;
        const px = x + 1.85 * dx + aside * dz;
        const pz = z + 1.85 * dz + aside * dx;
        if (ash) {
          const turn = 6.28 * rng();
          shady.push(tint(placeClone(ash["rocha_basalto_c"]!, px, F - 0.3, pz, turn, 0.22 + 0.22 * rng())));
        } else put(RIM, "rock", px, F - 0.05, pz, 6 * rng(), 0.5, 0.26, 0.5);
      }
    }
  }
}

/** Pieces along the side of a cell of lava. */
const FINE = 5;

/** One surface over all cells of lava, which cools where it meets the floor. */
function lavaSurface(plan: HallPlan, y: number): BufferGeometry {
  const position: number[] = [];
  const uv: number[] = [];
  const shore: number[] = [];
  const index: number[] = [];
  for (const { i, j, x, z } of plan.cells("~=")) {
    // Cells share no vertices: each adds its own 36, and its triangles count from this first one.
    const first = position.length / 3;
    for (let row = 0; row <= FINE; row++)
      for (let column = 0; column <= FINE; column++) {
        const [u, v] = [column / FINE, row / FINE];
        const [px, pz] = [x + (u - 0.5) * CELL, z + (v - 0.5) * CELL];
        position.push(px, y, pz);
        // Taken from world position, so the picture runs on across the seams between cells.
        uv.push(px / CELL, pz / CELL);
        const rims = [
          [EAST, 1 - u],
          [WEST, u],
          [SOUTH, 1 - v],
          [NORTH, v],
        ] as const;
        // A side that meets more lava or a bridge counts as 1, as far off as can be, so no crust
        // forms along inner seams.
        const near = rims.map(([[dx, dz], far]) => ("~=".includes(plan.at(i + dx, j + dz)) ? 1 : far));
        // 1 at the bank, falling inward: one step in (0.2) gives 0.56, two steps 0.12, and from
        // the third on it is held at 0.
        shore.push(Math.max(0, 1 - 2.2 * Math.min(...near)));
        if (row === FINE || column === FINE) continue;
        const at = first + row * (FINE + 1) + column;
        // This order of corners turns both triangles upward.
        index.push(at, at + FINE + 1, at + 1, at + 1, at + FINE + 1, at + FINE + 2);
      }
  }
  const lava = surface(position, uv, index);
  lava.setAttribute("shore", new Float32BufferAttribute(shore, 1));
  return lava;
}

/** It runs from floor to floor, with a parapet to either side. */
function bridge({ plan, F, put }: Hall, i: number, j: number, { x, z }: GroundPoint): void {
  // A bridge runs along z only when both its north and south neighbours are floor; in every other
  // case it runs along x.
  const alongZ = plan.floor(i, j - 1) && plan.floor(i, j + 1);
  const turn = alongZ ? 0 : Math.PI / 2;
  // (sx, sz) points across the bridge, and swapped, (sz, sx), along it; parapets and end posts are
  // placed by these two.
  const [sx, sz] = alongZ ? [1, 0] : [0, 1];
  // At 4.4 long the deck laps 0.2 over the floor at each end, and its top stands 0.05 above it.
  put(boxGeometry(2.6, 0.5, 4.4, 1.5), "stone", x, F - 0.2, z, turn);
  for (const side of [-1.35, 1.35]) {
    put(boxGeometry(0.3, 0.45, 4, 1.5), "stone", x + side * sx, F + 0.25, z + side * sz, turn);
    for (const end of [-1.9, 1.9])
      put(boxGeometry(0.46, 0.9, 0.46, 1), "stone", x + side * sx + end * sz, F + 0.4, z + side * sz + end * sx);
  }
}

function pillars(hall: Hall): void {
  const kit = cryptKit(hall);
  const place = kit?.["pilar"] && tilePlacer(hall, kit, kitTint(STONE));
  for (const { i, j, x, z } of pillarCells(hall.plan, "BKE=odel")) {
    if (place) place("pilar", i, j);
    else {
      hall.put(cylinder(0.6, 0.7, 4, 10), "stone", x, hall.F + 1.8, z);
      hall.put(cylinder(0.95, 1, 0.5, 10), "stone", x, hall.F + 0.25, z);
      hall.put(cylinder(0.72, 0.72, 0.14, 10), "iron", x, hall.F + 2, z);
    }
    // Same radius for either form, so the pillar blocks alike whichever is drawn.
    hall.world.grid.add(x, z, 0.8, "wall");
  }
}

const SMITHY = [
  ["forja", 16, 5, Math.PI],
  ["bigorna", 14, 5, 0.4],
  ["forja", 22, 11, -Math.PI / 2],
  ["bigorna", 20, 9, 1.2],
  ["bigorna", 5, 9, -0.6],
  ["bigorna", 6, 22, 0.2],
] as const;

/**
 * Anvils for giants. Nobody works here any more: they are no stations. The anvils are always the game's own, whose bare
 * steel stands out in this light.
 */
function smithy(hall: Hall): void {
  const { plan, F, put, world, shady } = hall;
  const kit = kitWith(hall, "post", "forja");
  const tint = kitTint(0x7a6a62);
  for (const [piece, i, j, turn] of SMITHY) {
    if (!plan.floor(i, j)) continue;
    const { x, z } = plan.centre(i, j);
    const forge = piece === "forja";
    world.grid.add(x, z, forge ? 1.2 : 0.7, "station");
    if (forge && kit) {
      const copy = tint(placeClone(kit["forja"]!, x, F - 0.05, z, turn));
      shady.push(copy);
      // The fire burns at the model's marker, or at a fixed height over the cell when the marker
      // is not found.
      const fire = namedWorldPos(copy, "fogo") ?? { x, y: F + 1.3, z };
      world.fires.push({ x: fire.x, y: fire.y, z: fire.z, flame: null, big: false, smoke: true });
      addMasmorraLight(hall, "forja", { x: fire.x, y: fire.y + 0.6, z: fire.z }, 0xff7a30, 8, 10);
    } else if (forge) {
      put(boxGeometry(2, 1.1, 2, 3), "stone", x, F + 0.55, z, turn);
      // Four slabs form a rim up to 1.5 above the floor, round embers whose top is at 1.25. They
      // are not turned: the forges stand at quarter turns, where a square rim looks the same.
      for (const [w, d, px, pz] of [
        [2.1, 0.3, 0, 0.9],
        [2.1, 0.3, 0, -0.9],
        [0.3, 1.6, 0.9, 0],
        [0.3, 1.6, -0.9, 0],
      ] as const)
        put(boxGeometry(w, 0.4, d, 1.5), "stone", x + px, F + 1.3, z + pz);
      put(boxGeometry(1.5, 0.1, 1.5, 1), "ember", x, F + 1.2, z);
      put(cylinder(0.4, 0.6, 1.6, 8), "stone", x, F + 2.6, z + 0.9);
      world.fires.push({ x, y: F + 1.4, z, flame: null, big: false, smoke: true });
      // Close to what the kit's forge adds to the picture (reach 8.5, strength 0.96), but without
      // a lamp from the pool.
      glow(hall, { x, z }, 0xff7a30, 8);
    } else {
      put(cylinder(0.34, 0.46, 0.7, 8), "stone", x, F + 0.35, z, turn);
      put(boxGeometry(0.9, 0.3, 0.35, 1), "iron", x, F + 0.85, z, turn);
      // The horn is a cone laid on its side. Its offset follows the anvil's own x axis after the
      // turn; from 0.41 to 0.91 along it, the horn starts just inside the body, which ends at
      // 0.45.
      put(
        cylinder(0.02, 0.17, 0.5, 6),
        "iron",
        x + 0.66 * Math.cos(turn),
        F + 0.9,
        z - 0.66 * Math.sin(turn),
        turn,
        1,
        1,
        1,
        0,
        -Math.PI / 2,
      );
    }
  }
}

const BOULDERS = [
  [1, 3, 1.1],
  [17, 2, 0.9],
  [2, 11, 1.2],
  [22, 9, 1],
  [21, 16, 1.1],
  [4, 20, 0.9],
  [20, 23, 1],
  [8, 5, 0.8],
] as const;

const BOULDER = rockGeometry(5.1, 2);

/** Rocks that came down, and the one vent: where they lie, nobody walks. */
function boulders(hall: Hall): void {
  const { plan, F, own, put, shady, world } = hall;
  // Rock and vent fall back separately, so a kit without one of them still gives the other.
  const { rocha_basalto_b: rock, fumarola: vent } = basaltKit(hall) ?? {};
  const tint = kitTint(0x9a8a84);
  for (const [i, j, scale] of BOULDERS) {
    if (!plan.floor(i, j)) continue;
    const { x, z } = plan.centre(i, j);
    const turn = 6.28 * own();
    if (rock) shady.push(tint(placeClone(rock, x, F - 0.2, z, turn, scale)));
    else put(BOULDER, "rock", x, F + 0.1, z, turn, 1.1 * scale, 1.2 * scale, scale);
    world.grid.add(x, z, 1.1 * scale, "rock");
  }
  const { x, z } = plan.centre(10, 16);
  // Only the height comes from the model's marker; the smoke stays over the centre of the cell.
  let smoke = F + 1;
  if (vent) {
    const copy = placeClone(vent, x, F - 0.1, z, 6.28 * own(), 0.8);
    shady.push(copy);
    smoke = namedWorldPos(copy, "fumaca")?.y ?? smoke;
  } else put(ventCone(), "rock", x, F, z, 0, 0.8);
  world.fires.push({ x, y: smoke + 0.1, z, flame: null, smoke: true, big: false });
  world.grid.add(x, z, 1, "rock");
}

function bones(hall: Hall): void {
  const kit = cryptKit(hall);
  if (!kit?.["ossos"]) return;
  const place = tilePlacer(hall, kit, kitTint(BONE));
  hall.plan.cells(".").forEach(({ i, j }, n) => {
    // Takes the cells numbered 4, 13, 22 and so on. The turn must be a whole number from 0 to 3,
    // since the placer picks a corner by it.
    if (n % 9 === 4) place("ossos", i, j, Math.floor(4 * hall.rng()));
  });
}

/** Furnace mouths in the north walls, and embers in the cracks, where no lava is near. */
function furnaces(hall: Hall): void {
  const { plan, F, put, own } = hall;
  // A copy, so that the marks added below steer only this search and never reach the picture of
  // light.
  const sources = [...hall.glows];
  for (const cell of plan.cells()) {
    const { i, j, x, z } = cell;
    const lit = sources.some((one) => Math.hypot(one.x - x, one.z - z) < 8);
    if (!plan.floor(i, j) || lit || plan.at(i, j - 1) !== "#") continue;
    const wall = z - CELL / 2;
    put(boxGeometry(1.7, 1.7, 0.5, 1.5), "stone", x, F + 0.85, wall + 0.2);
    // The layers step outward: the stone ends 0.45 from the wall, the embers at 0.49, and the bars
    // begin at 0.51, so none is hidden.
    put(boxGeometry(1.1, 0.8, 0.14, 1), "ember", x, F + 0.7, wall + 0.42);
    for (const side of [-0.3, 0, 0.3]) put(boxGeometry(0.06, 0.9, 0.06, 1), "iron", x + side, F + 0.7, wall + 0.54);
    glow(hall, { x, z: wall + 1.2 }, 0xff8a38, 7, 3);
    // Only the position of a mark is read, hence the black light. Along a straight wall the next
    // cell, 4 away, now counts as lit, while the one 8 away may have a furnace again.
    sources.push({ x, z, rgb: [0, 0, 0], reach: 0 });
  }
  for (const { i, j, x, z } of plan.cells()) {
    const dark = plan.floor(i, j) && !sources.some((one) => Math.hypot(one.x - x, one.z - z) < 7.5);
    if (!dark) continue;
    // In a cell that touches no rock the heap lies to the north.
    const side = [NORTH, WEST, EAST, SOUTH].find(([dx, dz]) => plan.at(i + dx, j + dz) === "#") ?? NORTH;
    const heap = { x: x + 1.5 * side[0], z: z + 1.5 * side[1] };
    for (let k = 0; k < 9; k++) {
      // The square root spreads the stones evenly over the disc instead of crowding its middle,
      // and steps of 2.4 radians, near the golden angle, keep them from lining up. Every third is
      // an ember.
      const far = 0.5 * Math.sqrt(own());
      const [px, pz] = [heap.x + far * Math.cos(2.4 * k), heap.z + far * Math.sin(2.4 * k)];
      put(RIM, k % 3 ? "rock" : "ember", px, F + 0.05, pz, 6 * own(), 0.13, 0.1, 0.13);
    }
    glow(hall, { x, z }, 0xff5a1a, 6, 0.6);
    sources.push({ x, z, rgb: [0, 0, 0], reach: 0 });
  }
}

/** Whatever lies beside the lava shines in its light; a few paces on, the stone is black again. */
function heat(hall: Hall): void {
  // Bridges are left out. These glows enter only the picture and ask for no lamp.
  for (const cell of hall.plan.cells("~")) glow(hall, cell, 0xff9444, 6, 1.7);
}
