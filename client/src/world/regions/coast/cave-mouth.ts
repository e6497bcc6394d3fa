/** The way down to the Grutas da Maré: a black hole between rocks, seen from above. */

import { BufferAttribute, BufferGeometry, Mesh, MeshBasicMaterial } from "three";
import { grutas } from "../../../data/lands/grutas";
import { flagsOf } from "../../../render/flags";
import { gateway } from "../../gates";
import { COAST_PLACES, COAST_TEXTS } from "../../terrain/regions/coast";
import { basalt } from "../basalt";
import type { Site } from "../site";

const { cave } = COAST_PLACES;

/** Metres from the cave's place, height of the foot, size and turn. The last three lie over the hole. */
const ROCKS = [
  [-5, 0.5, -0.3, 1.5, 0.3],
  [5, 0.5, -0.3, 1.6, 2.1],
  [-3.6, -2.2, -0.3, 1.25, 1.2],
  [3.7, -2.2, -0.3, 1.2, 4],
  [-2.1, -3.1, 1.3, 0.85, 0.8],
  [0.2, -3.3, 2.1, 0.95, 2.4],
  [2.2, -3, 1.4, 0.8, 3.2],
] as const;

/**
 * The dark itself: one surface that lies on the ground before the rocks and rises under them. The camera looks down, and
 * would see an upright one from its edge. Metres to the north, above the ground, half its width, and how dark it is.
 */
const THROAT = [
  [-2.9, 0.05, 1.5, 0],
  [-1.7, 0.05, 1.9, 0.45],
  [-0.7, 0.05, 2.2, 0.85],
  [0.1, 0.1, 2.4, 1],
  [0.8, 1, 2.6, 1],
  [1.5, 2.1, 2.4, 1],
  [2.3, 3, 1.8, 1],
] as const;
/** Across it, and how much of the dark is left there where it lies on the ground. */
const ACROSS = [
  [-1, 0],
  [-0.6, 0.85],
  [0, 1],
  [0.6, 0.85],
  [1, 0],
] as const;

function throat(x: number, z: number, ground: (x: number, z: number) => number): BufferGeometry {
  const position: number[] = [];
  const color: number[] = [];
  const index: number[] = [];
  const floor = ground(x, z);
  THROAT.forEach(([north, up, half, dark], row) => {
    ACROSS.forEach(([side, left], k) => {
      const [px, pz] = [x + side * half, z - north];
      const y = up < 0.5 ? ground(px, pz) : floor;
      position.push(px, y + up, pz);
      color.push(1, 1, 1, up < 0.5 ? dark * left : dark);
      if (!row || !k) return;
      const at = row * ACROSS.length + k;
      const before = at - ACROSS.length;
      index.push(before - 1, before, at, before - 1, at, at - 1);
    });
  });
  const geometry = new BufferGeometry();
  geometry.setAttribute("position", new BufferAttribute(new Float32Array(position), 3));
  geometry.setAttribute("color", new BufferAttribute(new Float32Array(color), 4));
  return geometry.setIndex(index);
}

export function buildCaveMouth(region: Site): void {
  const { x, z, world, group, batcher, heightAt } = region.post(cave, "", region.sight());
  const y = heightAt(x, z + 4);
  for (const [dx, dz, up, scale, yaw] of ROCKS) basalt(batcher, "a", [x + dx, y + up, z + dz], yaw, scale);
  const material = new MeshBasicMaterial({
    ...{ name: "cave mouth", color: 0x020303, vertexColors: true, transparent: true },
    ...{ depthWrite: false, polygonOffset: true, polygonOffsetFactor: -1 },
  });
  flagsOf(material).noShadow = true;
  group.add(new Mesh(throat(x, z, region.drawn), material));
  for (const side of [-4.6, 4.6]) world.grid.add(x + side, z, 1.8, "wall");
  world.grid.add(x, z - 3, 2.4, "wall");
  const circle = { x, z: z + 2.4, r: 3.4 };
  world.interactables.push(gateway("grutas", circle, `Entrar nas Grutas da Maré (T${grutas.tier})`, COAST_TEXTS.cave));
}
