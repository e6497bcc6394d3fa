/** What burns and smokes on the heath: pools of lava, and vents in the ground. */
import { Mesh } from "three";
import { TAU } from "../../../base/numbers";
import { cylinder } from "../../../render/geometry/round-shapes";
import { namedWorldPos, placeClone } from "../../areas/kits";
import { fireLight, groundGlow } from "../../fire-light";
import { ASH, ASH_LAYOUT, ashHeight } from "../../terrain/regions/ash";
import type { Circle } from "../../types";
import { rockGeometry } from "../../vegetation/rocks";
import { lavaGeometry, lavaMaterial, lavaReach, scorchMaterial, ventCone } from "../lava";
import type { Site } from "../site";

/** Local points that smoke. */
const FUMAROLES = [
  [10, 40],
  [-40, -60],
  [80, 20],
  [20, -90],
  [-70, 50],
  [110, -70],
] as const;

/**
 * Turns each pool's local place into world metres, then lays its surface, scorched ground, crust,
 * glow, light, smoke and obstacle there; the vents come last. `lx` goes both to the lava's
 * geometry and to `shore`, which asks `lavaReach` for the edge with it: keep the two equal, or the
 * crust may leave the edge.
 */
export function buildAshFires(heath: Site): void {
  const { world, grp, batcher, drawn } = heath;
  const material = lavaMaterial(world);
  const scorched = scorchMaterial();
  for (const [lx, lz, r] of ASH_LAYOUT.pools) {
    const [x, z, y] = [ASH.cx + lx, ASH.cz + lz, ashHeight(lx, lz)];
    const pool = { x, z, r };
    grp.add(new Mesh(lavaGeometry(pool, lx, drawn, { lift: 0.13 }), material));
    // It begins inside the lava's edge and lies 0.03 lower, so the lava covers the overlap. With r
    // = 4, `to` is 2.
    grp.add(new Mesh(lavaGeometry(pool, lx, drawn, { from: 0.92, to: 1.5 + 2 / r, lift: 0.1 }), scorched));
    shore(heath, pool, lx);
    batcher.add(groundGlow(x, z, 2 * r + 1.5, drawn), "pool");
    fireLight(world, { x, y: y + 1.4, z }, 0xff5a1a, 2 + r, 8 + 2 * r);
    world.lava?.push(pool);
    world.fires.push({ x, y: y + 0.2, z, flame: null, smoke: true, big: false });
    // Smaller than the pool: with r = 5 the obstacle ends at 3.5, and the rim stays outside it.
    world.grid.add(x, z, 0.7 * r, "lava");
  }
  fumaroles(heath);
}

/** Broken crust that the lava pushed ashore: it shows where the ground begins to burn. */
function shore({ batcher, drawn, kits, copies }: Site, pool: Circle, phase: number): void {
  const basalt = kits["ash"]?.["rocha_basalto_a"];
  const cinder = rockGeometry(6.3, 1);
  const count = Math.round(7 * pool.r);
  for (let k = 0; k < count; k++) {
    // Sines of `k` stand in for chance, so the shore takes nothing from the area's source. A shift
    // of at most 0.4 of a step can't make two neighbours change places.
    const a = (TAU * (k + 0.4 * Math.sin(5 * k + phase))) / count;
    const reach = lavaReach(pool.r, a, phase) * (0.99 + 0.09 * Math.sin(7 * k + phase));
    const x = pool.x + reach * Math.cos(a);
    const z = pool.z + reach * Math.sin(a);
    const size = 0.2 + 0.12 * (k % 4) + 0.08 * Math.sin(3 * k);
    // Every fourth piece comes from the kit; without the model, cinder fills its place.
    if (basalt && k % 4 === 3) copies.push(placeClone(basalt, x, drawn(x, z) - 0.1, z, 2.4 * k, 0.6 * size));
    else batcher.put(cinder, "cinder", x, drawn(x, z) + 0.03, z, 2.4 * k, 1.3 * size, 0.8 * size, size);
  }
}

function fumaroles({ world, kits, copies, rng, batcher }: Site): void {
  const model = kits["ash"]?.["fumarola"];
  for (const [lx, lz] of FUMAROLES) {
    const [x, z, y] = [ASH.cx + lx, ASH.cz + lz, ashHeight(lx, lz)];
    // Drawn before asking for the model, so the source moves on equally with the kit and without.
    const yaw = 6.28 * rng();
    let smoke = y + 1;
    let vent = { x, z };
    if (model) {
      const cone = placeClone(model, x, y - 0.1, z, yaw);
      copies.push(cone);
      const mouth = namedWorldPos(cone, "fumaca");
      // A model without a "fumaca" point smokes from its middle, at y + 1.1.
      vent = mouth ?? vent;
      smoke = (mouth?.y ?? y + 1) + 0.1;
      // One doesn't see through it to the ground.
      batcher.put(cylinder(0.7, 0.7, 0.1, 9), "cinder", vent.x, y + 0.35, vent.z);
    } else batcher.put(ventCone(), "cinder", x, y, z, yaw);
    // The obstacle stays round the cone's own middle, even where the mouth lies aside from it.
    world.grid.add(x, z, 1.3, "rock");
    world.fires.push({ x: vent.x, y: smoke, z: vent.z, flame: null, smoke: true, big: false });
  }
}
