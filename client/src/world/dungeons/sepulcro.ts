/** Sepulcro de Geada: burial halls in the ice. Nothing is warm here but the hero's torch. */
import { type BufferGeometry, type Mesh, MeshStandardMaterial } from "three";
import { flagsOf } from "../../render/flags";
import { mergeGeos } from "../../render/geometry/merge";
import { eachMesh } from "../../render/geometry/meshes";
import { cylinder } from "../../render/geometry/round-shapes";
import { boxGeometry } from "../../render/geometry/shapes";
import { placeClone } from "../areas/kits";
import { iceMaterial, makeBlizzard, placeTileCentred, recentreFarMeshes, tickErmoSnow } from "../frost";
import { crystalGeometry, iceTeeth } from "../regions/ice/crystals";
import { EAST, NORTH, pillarCells, SOUTH, WEST, wallFaces } from "../terrain/dungeons/hall-plan";
import type { GroundPoint } from "../types";
import { buildMasmorraShrineExit, flatFloor, tilePlacer, tileRock } from "./fittings";
import { addMasmorraLight, glow, type Hall, hewn, kitTint, kitWith } from "./hall";
import { defineLevel } from "./level";
import { rockColliders, rockSkin, seenRock } from "./rock";

const { PI } = Math;

/** All light down here is blue: only pale, warm stone and bone let ice and crystals be the bluest things in sight. */
const PALE_STONE = 0xbcb6ac;
const PALE_BONE = 0xf0e6d6;
/** Nothing lies in the cells of these letters. */
const KEPT_FREE = "BKEweit";

/**
 * The steps depend on their order. `crystals` reads `hall.glows`, so it has to follow the steps
 * that light the halls, and steps that draw from `hall.rng` share one sequence: moving one changes
 * the picks of those after it.
 */
export const sepulcro = defineLevel("sepulcro", "#56646e", {
  gloom: [0.05, 0.08, 0.13],
  // Steps name a material by its key here, but `finish` looks at the material's `name`. The
  // crystal therefore carries the name "cristal", without which it would be passed over there.
  materials: (context) => {
    const { T, M } = context;
    return {
      wall: hewn(context, "wall", T.bedrock, 0.7, 0xa6a098),
      floor: new MeshStandardMaterial({ name: "floor", map: T.bedrock.map, roughness: 0.35, color: 0xb4aea6 }),
      stone: M.stone.clone(),
      gelo: iceMaterial(0.5),
      snow: new MeshStandardMaterial({ name: "snow", roughness: 1, color: 0xb8c6d6 }),
      crystal: new MeshStandardMaterial({
        ...{ name: "cristal", color: 0x1a3050, roughness: 0.3, emissive: 0x3a7acc, emissiveIntensity: 1.4 },
      }),
    };
  },
  steps: [
    walls,
    dressing,
    drifts,
    pillars,
    bossHall,
    (hall) => buildMasmorraShrineExit(hall, "sepulcro", "stone"),
    crystals,
    blizzard,
  ],
  finish({ grp }) {
    eachMesh(grp, (mesh: Mesh<never, MeshStandardMaterial>) => {
      // Black emissive has the hex value 0 and is skipped. Ice from `iceMaterial` passes with
      // 0x10283c and rises from intensity 0.6 to 1.2, while the crystal above keeps its 1.4. Each
      // mesh gets a clone, so other users of the same material keep their look.
      if (!/cristal|gelo/i.test(mesh.material?.name ?? "") || !mesh.material.emissive?.getHex()) return;
      mesh.material = mesh.material.clone();
      mesh.material.emissive.set(0x3a7acc);
      mesh.material.emissiveIntensity = Math.max(1.2, mesh.material.emissiveIntensity);
      // What shines neither throws shadows nor shows them.
      mesh.castShadow = false;
      flagsOf(mesh.material).noShadow = true;
    });
    // Needs the finished meshes: each plain one centred 1000 m or more from x = 0, and still
    // without a position, takes its centre as position while its vertices shift back by as much,
    // so it stays where it was.
    recentreFarMeshes(grp);
  },
});

/**
 * These constants are set after `defineLevel` has been called above, so the steps may only run
 * once this module has loaded.
 */
const cryptKit = (hall: Hall) => kitWith(hall, "crypt", "parede_reta");
const iceKit = (hall: Hall) => kitWith(hall, "ice", "cristais_gelo");

function walls(hall: Hall): void {
  const { plan, rng } = hall;
  const kit = cryptKit(hall);
  // Colliders come from the plan, not from the models, so both ways of drawing the walls block the
  // same cells.
  rockColliders(hall);
  if (!kit) {
    rockSkin(hall, { high: 3.6, rough: 0.4, tile: 3 });
    flatFloor(hall);
    return;
  }
  const place = tilePlacer(hall, kit, kitTint(PALE_STONE));
  for (const { i, j } of seenRock(plan)) tileRock(hall, i, j, place);
  // One draw from `rng` for each floor cell, made only with the kit. Without it the later steps
  // start at another point of the sequence.
  for (const { i, j } of plan.cells()) if (plan.floor(i, j)) place(rng() < 0.6 ? "piso_a" : "piso_b", i, j);
}

/** Water that froze as it ran down a wall: shafts of uneven height, side by side. */
function frozenFall(wide: number, high: number, seed: number): BufferGeometry {
  // One shaft for about every 0.3 m: a width of 2.4 gives 8, with centres from -1.05 to 1.05. The
  // unevenness comes from sine and cosine of the seed, so the same arguments give the same fall
  // and no random source advances.
  const count = Math.round(wide / 0.3);
  const shafts = Array.from({ length: count }, (_, k) => {
    const [u, v] = [Math.sin(3.7 * k + seed), Math.cos(5.3 * k + 2 * seed)];
    // `u` lies between -1 and 1, so a shaft is 0.36 to 1 times `high`. Raising it by half its own
    // height sets all feet on one level.
    const tall = high * (0.68 + 0.32 * u);
    return cylinder(0.05, 0.24 + 0.07 * v, tall, 6)
      .rotateY(u)
      .translate(((k + 0.5) / count - 0.5) * wide, tall / 2, 0.1 * v);
  });
  return mergeGeos(shafts)!;
}

/** Frozen falls, crystals and icicles along the walls. */
function dressing(hall: Hall): void {
  const { plan, F, rng, own, put, copies, world } = hall;
  const kit = iceKit(hall);
  // Plain shapes draw for themselves: the slabs keep their places in the source of chance.
  const chance = kit ? rng : own;
  let clusters = 0;
  for (const { n, x, z, dx, dz } of wallFaces(plan, [SOUTH, EAST, NORTH, WEST])) {
    // The three remainders are tested independently, so one face can carry several things: face 3
    // gets both a fall and a cluster, face 5 only icicles. The five draws for a fall are made from
    // `rng` with or without the kit.
    if (n % 3 === 0) {
      const aside = (rng() - 0.5) * 1.6;
      const wide = 1.6 + 1.6 * rng();
      const high = 2.2 + 1.4 * rng();
      const tilt = [(rng() - 0.5) * 0.12, (rng() - 0.5) * 0.12] as const;
      // Swapping `dx` and `dz` slides the fall along the wall, by up to 0.8 m either way. Its
      // shafts are laid out along x, so a face that looks along x needs the quarter turn below.
      const at = { x: x + 1.6 * dx + aside * dz, z: z + 1.6 * dz + aside * dx };
      put(frozenFall(wide, high, n), "gelo", at.x, F - 0.1, at.z, dx ? PI / 2 : 0, 1, 1, 1, ...tilt);
    }
    if (n % 7 === 3) {
      const at = { x: x + 1.5 * dx, y: F - 0.25, z: z + 1.5 * dz };
      const [turn, scale] = [6.28 * chance(), 0.7 + 0.4 * chance()];
      // Counts clusters, not faces: the first, third and fifth shine. The light stands 0.8 m back
      // from the cluster, away from the wall.
      const shines = clusters++ % 2 === 0;
      world.grid.add(at.x, at.z, 0.6, "rock");
      if (kit) {
        copies.push(placeClone(kit["cristais_gelo"]!, at.x, at.y, at.z, turn, scale));
        if (shines)
          addMasmorraLight(hall, "poco", { x: at.x - 0.8 * dx, y: F + 1.6, z: at.z - 0.8 * dz }, 0x6aa8ff, 6, 12, 1.6);
      } else {
        put(CLUSTERS[n % CLUSTERS.length]!, "crystal", at.x, F, at.z, turn, scale);
        if (shines) glow(hall, { x: at.x - 0.8 * dx, z: at.z - 0.8 * dz }, 0x6aa8ff, 10, 0.7);
      }
    }
    if (n % 11 === 5) teeth(hall, { x: x + 1.4 * dx, z: z + 1.4 * dz }, 0.7, 0.6 + 0.3 * chance());
  }
}

const CLUSTERS = [1, 2, 3].map((seed) => crystalGeometry(seed, 7));

/** Icicles that grew up from the floor. */
function teeth(hall: Hall, { x, z }: GroundPoint, reach: number, scale: number): void {
  const { F, shady, world } = hall;
  const model = iceKit(hall)?.["estalagmites"];
  // The choice hangs on this one model, not on the whole kit as in `dressing`. Without it the turn
  // comes from `own`, and `rng` stays where it was.
  const turn = 6.28 * (model ? hall.rng : hall.own)();
  if (model) shady.push(placeClone(model, x, F - 0.12, z, turn, scale));
  else iceTeeth(hall, { x, y: F - 0.12, z }, turn, scale);
  world.grid.add(x, z, reach, "rock");
}

function drifts(hall: Hall): void {
  const { plan, F, rng, shady } = hall;
  const snow = iceKit(hall)?.["monte_neve"];
  const kit = cryptKit(hall);
  const bones = kit?.["ossos"] && tilePlacer(hall, kit, kitTint(PALE_BONE));
  for (const { i, j, x, z } of plan.cells()) {
    if (!plan.floor(i, j) || KEPT_FREE.includes(plan.at(i, j))) continue;
    // Each cell that gets this far draws once, and the bands cannot overlap: low values give snow,
    // those above 0.93 bones. Rows up to 7 get more snow, so a draw of 0.15 means a drift in row 5
    // and nothing in row 9.
    const u = rng();
    if (snow && u < (j <= 7 ? 0.22 : 0.08)) {
      const [px, pz, turn] = [x + (rng() - 0.5) * 2, z + (rng() - 0.5) * 2, 6.28 * rng()];
      shady.push(placeClone(snow, px, F - 0.35, pz, turn, 0.35 + 0.3 * rng()));
    } else if (bones && u > 0.93) bones("ossos", i, j, Math.floor(4 * rng()));
    else if (!snow && u < (j <= 7 ? 0.22 : 0.08)) driftOf(hall, { x, z });
  }
}

/** Snow that blew in, where no model has it. */
function driftOf({ F, put, own }: Hall, { x, z }: GroundPoint): void {
  for (let k = 0; k < 3; k++) {
    // Each heap is 0.7 to 1.5 times the base shape, flattened to 0.7 of that in depth, and lies up
    // to 1 m off the middle along each axis, so the three run together. All draws come from `own`,
    // leaving `rng` untouched.
    const size = 0.7 + 0.8 * own();
    put(
      cylinder(0.25, 1, 0.26, 9),
      "snow",
      x + (own() - 0.5) * 2,
      F + 0.1,
      z + (own() - 0.5) * 2,
      6 * own(),
      size,
      1,
      0.7 * size,
    );
  }
}

function pillars(hall: Hall): void {
  const { plan, F, put, copies, world } = hall;
  const model = cryptKit(hall)?.["pilar"];
  const tint = kitTint(PALE_STONE);
  for (const { x, z } of pillarCells(plan, KEPT_FREE)) {
    if (model) copies.push(tint(placeTileCentred(model, x, F, z)));
    else {
      put(cylinder(0.6, 0.7, 4, 10), "stone", x, F + 2, z);
      put(cylinder(0.85, 0.9, 0.35, 10), "stone", x, F + 0.17, z);
    }
    // The collar of ice goes round the foot of either kind of pillar. At 0.7 high and centred on F
    // + 0.3, it reaches 0.05 below the floor and leaves no gap.
    put(cylinder(0.72, 1.2, 0.7, 9), "gelo", x, F + 0.3, z);
    world.grid.add(x, z, 0.8, "wall");
  }
}

/** Graves in cases of ice round the sleeper. */
function bossHall(hall: Hall): void {
  const { plan, F, put, copies, rng, world } = hall;
  const { x, z } = plan.only("B");
  const kit = cryptKit(hall);
  const tint = kitTint(PALE_BONE);
  for (const [dx, turn] of [
    [-26, 0],
    [26, PI],
  ] as const)
    for (const dz of [-4, 4]) {
      const at = { x: x + dx, z: z + dz };
      if (kit?.["sarcofago"]) copies.push(tint(placeTileCentred(kit["sarcofago"], at.x, F, at.z, turn)));
      else {
        put(boxGeometry(2.2, 0.75, 1.1, 1.5), "stone", at.x, F + 0.37, at.z);
        put(boxGeometry(2.34, 0.16, 1.24, 1.5), "stone", at.x, F + 0.82, at.z);
      }
      // The case encloses the plain grave: it reaches F + 1.25 where the lid ends at F + 0.9, and
      // stands out 0.13 m beyond the lid on each side.
      put(boxGeometry(2.6, 1.3, 1.5, 2), "gelo", at.x, F + 0.6, at.z);
      world.grid.add(at.x, at.z, 1.2, "wall");
    }
  for (const [dx, dz] of [
    [-16, -6],
    [16, -6],
    [-12, 7],
    [12, 7],
  ] as const)
    teeth(hall, { x: x + dx, z: z + dz }, 1.2, 1.2);
  if (kit?.["ossos"])
    for (let k = 0; k < 8; k++) {
      const angle = 6.28 * rng();
      // Piles keep 4 to 14 m from the middle before the depth is squeezed: at 10 m and a quarter
      // turn, a pile lies only 5.5 m away along z.
      const far = 4 + 10 * rng();
      const turn = 6.28 * rng();
      // The hall is wider than it is deep.
      const at = { x: x + far * Math.cos(angle), z: z + 0.55 * far * Math.sin(angle) };
      copies.push(tint(placeTileCentred(kit["ossos"], at.x, F, at.z, turn, 1.1)));
    }
  addMasmorraLight(hall, "poco", { x, y: F + 6, z }, 0x8ab4ff, 9, 26, 1.4);
}

/** Small crystals shine wherever the way would lie in the dark. */
function crystals(hall: Hall): void {
  const { plan, F, put, own } = hall;
  // A copy of the places, which grows as crystals are set, so each new group also counts as light
  // for the cells after it. A cell 7 m from a light is skipped, one 8 m away can get its own.
  const lit = hall.glows.map(({ x, z }) => ({ x, z }));
  for (const { i, j, x, z } of plan.cells()) {
    if (!plan.floor(i, j) || lit.some((one) => Math.hypot(one.x - x, one.z - z) < 7.5)) continue;
    // The first rock in this order wins, so a corner gets crystals on one side only. A cell with
    // no rock beside it is left dark and not marked as lit, so its neighbours can still qualify.
    const side = [NORTH, WEST, EAST, SOUTH].find(([dx, dz]) => plan.at(i + dx, j + dz) === "#");
    if (!side) continue;
    const at = { x: x + 1.75 * side[0], z: z + 1.75 * side[1] };
    for (let k = 0; k < 6; k++) {
      // The middle sits at 0.4 of the height instead of half, which sinks a tenth of the shaft
      // into the floor and hides its foot when it leans.
      const high = 0.4 + 0.9 * own();
      const tilt = [(own() - 0.5) * 0.9 - 0.3 * side[1], (own() - 0.5) * 0.9 + 0.3 * side[0]] as const;
      put(
        cylinder(0.01, 0.12 + 0.06 * own(), high, 5),
        "crystal",
        at.x + (own() - 0.5) * 0.7,
        F + 0.4 * high,
        at.z + (own() - 0.5) * 0.7,
        6 * own(),
        1,
        1,
        1,
        ...tilt,
      );
    }
    glow(hall, { x: at.x - 0.8 * side[0], z: at.z - 0.8 * side[1] }, 0x6aa8ff, 9, 0.9);
    lit.push({ x, z });
  }
}

function blizzard({ world, grp, frame, quality }: Hall): void {
  // Low quality halves the number of flakes and makes each half as large again, 0.12 against 0.08,
  // so the thinner cloud still shows.
  const low = quality === "baixo";
  world.ermoSnow = makeBlizzard(grp, low ? 350 : 700, 46, low ? 0.12 : 0.08, 0xdce8f4, frame);
  // `tickErmoSnow` finds the cloud through `world.ermoSnow` at every tick and moves it to the
  // player. The frame passed above only gives it a place until then.
  world.ticks?.push((dt, time) => tickErmoSnow(world, dt, time));
}
