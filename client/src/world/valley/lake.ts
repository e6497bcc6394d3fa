/** The water of the Lago Espelhado. */
import { BufferAttribute, Mesh, PlaneGeometry, type Scene } from "three";
import { bakeWaterDepth } from "../../render/materials/water";
import type { WaterMaterial } from "../../render/types";
import { SEA_LEVEL } from "../terrain/bands";
import { heightAt } from "../terrain/space";

/** Metres a side, and squares a side. */
const TILE = 50;
const SEGMENTS = 20;
/** Middle of the first tile, and how many there are along each axis. */
const FIRST = { x: -205, z: -40 };
const TILES = { x: 4, z: 3 };

/** One tile in world metres: the waves read a vertex's own place, so a tile moved by its matrix would gape at the edges. */
function waterTile(x: number, z: number): { geometry: PlaneGeometry; wet: boolean } {
  const geometry = new PlaneGeometry(TILE, TILE, SEGMENTS, SEGMENTS);
  geometry.rotateX(-Math.PI / 2);
  geometry.translate(x, 0, z);
  const position = geometry.getAttribute("position");
  const depth = new Float32Array(position.count);
  let wet = false;
  for (let i = 0; i < depth.length; i++) {
    const ground = heightAt(position.getX(i), position.getZ(i));
    depth[i] = Math.max(0, SEA_LEVEL - ground);
    wet ||= ground < 0.15;
  }
  geometry.setAttribute("depth", new BufferAttribute(depth, 1));
  return { geometry, wet };
}

/** Adds the lake to the scene. All tiles share one material, which knows the ground below them. */
export function buildLake(scene: Scene, water: WaterMaterial): Mesh[] {
  bakeWaterDepth(water, heightAt, FIRST.x, FIRST.z, TILES.x * TILE, TILES.z * TILE, SEA_LEVEL);
  const waters: Mesh[] = [];
  for (let i = 0; i < TILES.x; i++) {
    for (let j = 0; j < TILES.z; j++) {
      const { geometry, wet } = waterTile(FIRST.x + i * TILE, FIRST.z + j * TILE);
      if (!wet) {
        geometry.dispose();
        continue;
      }
      const mesh = new Mesh(geometry, water);
      mesh.position.y = SEA_LEVEL;
      mesh.renderOrder = 1; // after the ground that shines through
      scene.add(mesh);
      waters.push(mesh);
    }
  }
  return waters;
}
