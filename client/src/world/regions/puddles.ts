/** Sheets that lie on the ground and fade where they end: straw, scorched ice. */
import { BufferAttribute, BufferGeometry, Mesh, MeshStandardMaterial } from "three";
import { fbm } from "../../base/noise";
import { TAU } from "../../base/numbers";
import { flagsOf } from "../../render/flags";
import { mergeGeos } from "../../render/geometry/merge";
import type { Circle } from "../types";
import { groupByCell } from "../vegetation/instancing";
import type { Site } from "./site";

const ROUND = 20;
/** Shares of the radius at which its rings lie, and how thick it is there. */
const RINGS = [
  [0.5, 0.94],
  [0.8, 0.9],
  [1, 0],
] as const;

/** A sheet over the drawn ground, with a ragged edge. */
function sheet({ x, z, r }: Circle, { frame, drawn }: Site): BufferGeometry {
  const [wx, wz] = [frame.cx + x, frame.cz + z];
  const position: number[] = [];
  const color: number[] = [];
  const uv: number[] = [];
  const put = (px: number, pz: number, alpha: number): void => {
    position.push(px, drawn(px, pz) + 0.035, pz);
    color.push(1, 1, 1, alpha);
    uv.push(0.22 * px, 0.22 * pz);
  };
  put(wx, wz, 0.95);
  for (const [share, alpha] of RINGS)
    for (let k = 0; k < ROUND; k++) {
      const a = (k / ROUND) * TAU;
      const [c, s] = [Math.cos(a), Math.sin(a)];
      const reach = share * r * (0.72 + 0.56 * fbm(1.3 * c + 0.31 * x, 1.3 * s + 0.31 * z, 2));
      put(wx + reach * c, wz + reach * s, alpha);
    }
  const index: number[] = [];
  for (let k = 0; k < ROUND; k++) {
    const next = (k + 1) % ROUND;
    index.push(0, 1 + next, 1 + k);
    for (let ring = 0; ring < RINGS.length - 1; ring++) {
      const [a, b] = [1 + ring * ROUND, 1 + (ring + 1) * ROUND];
      index.push(a + k, a + next, b + next, a + k, b + next, b + k);
    }
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute("position", new BufferAttribute(new Float32Array(position), 3));
  geometry.setAttribute("uv", new BufferAttribute(new Float32Array(uv), 2));
  geometry.setAttribute("color", new BufferAttribute(new Float32Array(color), 4));
  geometry.setAttribute(
    "normal",
    new BufferAttribute(new Float32Array(position.map((_, i) => (i % 3 === 1 ? 1 : 0))), 3),
  );
  return geometry.setIndex(index);
}

/** Lays sheets of one colour over the ground; circles in local metres. Nobody is stopped by them. */
export function layPuddles(
  site: Site,
  circles: readonly Circle[],
  { name, color, roughness, opacity = 1 }: { name: string; color: number; roughness: number; opacity?: number },
): void {
  const material = new MeshStandardMaterial({
    ...{ name, color, roughness, opacity, metalness: 0.1 },
    ...{ vertexColors: true, transparent: true, depthWrite: false, polygonOffset: true, polygonOffsetFactor: -1 },
  });
  flagsOf(material).noShadow = true;
  for (const group of groupByCell(circles, 60)) {
    const mesh = new Mesh(mergeGeos(group.map((circle) => sheet(circle, site)))!, material);
    mesh.receiveShadow = true;
    mesh.renderOrder = 1;
    site.grp.add(mesh);
  }
}
