/** The town's wall, and two towers with a torch where each road leaves. */
import { type BufferGeometry, CylinderGeometry } from "three";
import { TAU } from "../../base/numbers";
import { cone, cylinder } from "../../render/geometry/round-shapes";
import { boxGeometry } from "../../render/geometry/shapes";
import type { TownSite } from "./site";

/** Half the width of a gate, in radians of the ring. */
const GATE = 0.11;
const TOWER = 0.15;

/** Difference of two directions, 0 to π. */
export const angleBetween = (a: number, b: number): number => {
  const d = Math.abs(a - b) % TAU;
  return d > Math.PI ? TAU - d : d;
};

/** Metres that one repeat of the picture of stones covers: larger ones than a house has. */
const HEWN = 3;

/** Half of the picture's stones lie along a block, and the other half along the next: no joint is cut off between them. */
const halves = (shape: () => BufferGeometry) =>
  [0, 0.5].map((from) => {
    const half = shape();
    const uv = half.getAttribute("uv");
    const most = Math.max(...Array.from({ length: uv.count }, (_, i) => uv.getX(i)));
    for (let i = 0; i < uv.count; i++) uv.setX(i, from + (0.5 * uv.getX(i)) / most);
    return half;
  });

export function townWall(site: TownSite): void {
  const { AREAS, ROAD_ANGLES } = site.options;
  const { r } = AREAS.town;
  const step = 1.8 / r;
  const blocks = halves(() => boxGeometry(1.85, 3, 0.9, HEWN));
  const copings = halves(() => boxGeometry(1.9, 0.16, 1.1, HEWN));
  const merlon = boxGeometry(0.8, 0.6, 0.9, HEWN);
  const cap = boxGeometry(0.94, 0.12, 1.06, HEWN);
  for (let k = 0; k * step < TAU - 0.001; k++) {
    const a = k * step;
    if (ROAD_ANGLES.some((road) => angleBetween(a, road) < GATE)) continue;
    const { x, y, z } = site.round(AREAS.town, r, a);
    const along = Math.PI / 2 - a;
    site.batcher.put(blocks[k % 2]!, "brick", x, y + 1.2, z, along);
    site.batcher.put(copings[k % 2]!, "brick", x, y + 2.74, z, along);
    if (k % 2 === 0) {
      site.batcher.put(merlon, "brick", x, y + 3.05, z, along);
      site.batcher.put(cap, "brick", x, y + 3.4, z, along);
    }
    site.collide(x, z, 0.95, "wall", true);
  }
  const shapes = towerShapes();
  for (const road of new Set(ROAD_ANGLES)) gate(site, road, shapes);
}

/** With fewer sides the courses of its stones would have corners. */
const ROUND = 24;

/** Made once: a town has a dozen of them. */
const towerShapes = () => ({
  body: cylinder(1.6, 1.7, 5.2, ROUND, { open: true, tile: HEWN }),
  roof: cone(2, 2.4, ROUND),
  eaves: cylinder(1.75, 1.75, 0.3, ROUND),
  // It lies against the round wall.
  banner: new CylinderGeometry(1.68, 1.74, 1.8, 5, 1, true, -0.3, 0.6),
  rod: boxGeometry(1.1, 0.08, 0.08, 1),
});

function gate(site: TownSite, road: number, shapes: ReturnType<typeof towerShapes>): void {
  const { town } = site.options.AREAS;
  const { batcher } = site;
  for (const side of [-1, 1]) {
    const a = road + TOWER * side;
    const [c, s] = [Math.cos(a), Math.sin(a)];
    const { x, y, z } = site.round(town, town.r, a);
    batcher.put(shapes.body, "brick", x, y + 2.3, z);
    batcher.put(shapes.roof, "roofSlate", x, y + 6.1, z);
    batcher.put(shapes.eaves, "darkwood", x, y + 4.9, z);
    batcher.put(shapes.banner, "clothRed", x, y + 3.2, z, -a - Math.PI / 2);
    batcher.put(shapes.rod, "darkwood", x - 1.7 * c, y + 4.12, z - 1.7 * s, -a - Math.PI / 2);
    site.collide(x, z, 1.7, "tower");
    site.addPool(x - 1.9 * c, z - 1.9 * s, 3.2);
    if (side > 0) torch(site, road, x, y, z);
  }
}

/** A fire basket over the way, on an arm that reaches out from the tower. */
function torch(site: TownSite, road: number, towerX: number, y: number, towerZ: number): void {
  const { x: cx, z: cz } = site.options.AREAS.town;
  const x = cx + 33.8 * Math.cos(road) - 2.2 * Math.sin(road);
  const z = cz + 33.8 * Math.sin(road) + 2.2 * Math.cos(road);
  const { batcher } = site;
  const length = Math.hypot(towerX - x, towerZ - z) - 1.4;
  const toTower = Math.atan2(towerX - x, towerZ - z);
  const along = (reach: number): [number, number] => [x + Math.sin(toTower) * reach, z + Math.cos(toTower) * reach];
  const [ax, az] = along(length / 2);
  batcher.put(boxGeometry(0.12, 0.12, length, 1), "darkwood", ax, y + 2.32, az, toTower);
  batcher.put(cylinder(0.2, 0.1, 0.26, 6, { tile: 1 }), "iron", x, y + 2.5, z);
  batcher.put(cylinder(0.16, 0.16, 0.04, 6), "ember", x, y + 2.63, z);
  site.addFire(x, y + 2.6, z, 0.35);
}
