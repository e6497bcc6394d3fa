/** Barrels and crates: scanned ones when they are installed, else our own. One draw each, so the valley never moves. */
import { type BufferGeometry, CylinderGeometry, TorusGeometry } from "three";
import { assemble, setDown } from "../../render/geometry/assembly";
import { type Box, boxes, cylinder } from "../../render/geometry/round-shapes";
import { boxGeometry } from "../../render/geometry/shapes";
import type { PropModel } from "../../render/types";
import type { PutProp, TownGround, TownSite } from "./site";

/** Widens a cylinder toward its middle. */
export function bulge(geometry: BufferGeometry, amount: number, height: number): BufferGeometry {
  const position = geometry.getAttribute("position");
  for (let i = 0; i < position.count; i++) {
    const t = position.getY(i) / height;
    const k = 1 + (0.25 - t * t) * amount;
    position.setX(i, position.getX(i) * k);
    position.setZ(i, position.getZ(i) * k);
  }
  geometry.computeVertexNormals();
  return geometry;
}

/** Boards in a frame of battens: posts at the corners, rails that stand back a little from them. */
export function crate(side: number): BufferGeometry {
  const batten = 0.1 * side;
  const edge = (side - batten) / 2;
  const rail = side - 2 * batten;
  const inset = edge - 0.012;
  const list: Box[] = [[side - 0.06, side - 0.02, side - 0.06, 0, 0, 0]];
  for (const a of [-1, 1]) {
    for (const b of [-1, 1]) {
      list.push([batten, side, batten, a * edge, 0, b * edge]);
      list.push([rail, batten, batten, 0, a * edge, b * inset]);
      list.push([batten, batten, rail, a * inset, b * edge, 0]);
    }
  }
  return boxes(0.9, ...list);
}

/** A simple body in the size of a scanned barrel, for shadows. */
function barrelShadow({ geo }: PropModel): BufferGeometry {
  if (!geo.boundingBox) geo.computeBoundingBox();
  const { min, max } = geo.boundingBox!;
  const height = max.y - min.y;
  const radius = (0.86 * Math.max(max.x - min.x, max.z - min.z)) / 2;
  const body = bulge(new CylinderGeometry(radius, radius, height, 10, 2), 0.6, height);
  return body.translate((min.x + max.x) / 2, (min.y + max.y) / 2, (min.z + max.z) / 2);
}

/** Staves in two hoops. */
const BARREL = assemble((parts) => {
  parts.put(bulge(cylinder(0.42, 0.42, 1, 12, { rings: 4, tile: 1.3 }), 0.4, 1), "wood", 0, 0.5, 0);
  const hoop = new TorusGeometry(0.47, 0.03, 4, 14).rotateX(Math.PI / 2);
  for (const h of [0.2, 0.8]) parts.put(hoop, "iron", 0, h, 0);
});

/** By how much larger they are than the smallest, in tenths of a metre. */
const CRATES = [0, 1, 2].map((larger) =>
  assemble((parts) => {
    const side = 0.8 + 0.1 * larger;
    parts.put(crate(side), "wood", 0, side / 2, 0);
  }),
);

/** At once, or when the models are there. */
function putProp({ batcher, options: { P, lateProps } }: TownSite<TownGround>, put: PutProp): void {
  if (lateProps) lateProps.push(put);
  else put(batcher, P ?? {});
}

export function townBarrel(site: TownSite<TownGround>, x: number, z: number): void {
  const y = site.ground(x, z);
  const turn = 6 * site.rng();
  putProp(site, (batcher, { wine_barrel_01: scanned }) => {
    if (scanned) {
      const proxy = barrelShadow(scanned);
      batcher.put(scanned.geo, "propBarrel", x, y, z, turn, 1.15, 1.15, 1.15, 0, 0, { proxy });
    } else setDown(batcher, BARREL, { x, y, z }, turn);
  });
  site.collide(x, z, 0.45, "prop");
}

export function townCrates(site: TownSite<TownGround>, x: number, z: number, variant: number): void {
  const y = site.ground(x, z);
  const turn = site.rng();
  putProp(site, (batcher, { wooden_crate_01: scanned }) => {
    if (!scanned) {
      setDown(batcher, CRATES[variant % 3]!, { x, y, z }, turn);
      return;
    }
    const s = 1.2 + (variant % 3) * 0.1;
    if (!scanned.geo.boundingBox) scanned.geo.computeBoundingBox();
    const { min, max } = scanned.geo.boundingBox!;
    const proxy = boxGeometry(max.x - min.x, max.y - min.y, max.z - min.z).translate(
      (min.x + max.x) / 2,
      (min.y + max.y) / 2,
      (min.z + max.z) / 2,
    );
    batcher.put(scanned.geo, "propCrate", x, y, z, 6 * turn, s, s, s, 0, 0, { proxy });
    batcher.put(scanned.geo, "propCrate", x, y + max.y * s, z, 6 * turn + 0.3, s, s, s, 0, 0, { proxy });
  });
  site.collide(x, z, 0.5, "prop");
}
