/** The water of the Lago Espelhado. */
import { type BufferGeometry, Mesh, PlaneGeometry, type Scene } from "three";
import { bakeWaterDepth } from "../../render/materials/water";
import type { WaterMaterial } from "../../render/types";
import { type LakeThings, lakeThings } from "../regions/lake-things";
import { SEA_LEVEL } from "../terrain/bands";
import { heightAt } from "../terrain/space";
import { lakeLife, surfaceOf, type WaterMark } from "../water";

/** Metres a side, and squares a side. */
const TILE = 50;
const SEGMENTS = 20;
/** Middle of the first tile, and how many there are along each axis. */
const FIRST = { x: -205, z: -40 };
const TILES = { x: 4, z: 3 };

/** One tile in world metres: the waves read a vertex's own place, so a tile moved by its matrix would gape at the edges. */
function waterTile(x: number, z: number, life: readonly WaterMark[]): { geometry: BufferGeometry; wet: boolean } {
  const geometry = new PlaneGeometry(TILE, TILE, SEGMENTS, SEGMENTS);
  geometry.rotateX(-Math.PI / 2);
  geometry.translate(x, 0, z);
  const position = geometry.getAttribute("position");
  let wet = false;
  for (let i = 0; i < position.count; i++) wet ||= heightAt(position.getX(i), position.getZ(i)) < 0.15;
  const here = life.filter((one) => Math.max(Math.abs(one.x - x), Math.abs(one.z - z)) <= TILE / 2);
  return { geometry: surfaceOf(geometry, here, 0, 0), wet };
}

const MIDDLE = { x: FIRST.x + 1.5 * TILE, z: FIRST.z + TILE };

/** The quay, its boats and the way out from them. */
const atQuay = (x: number, z: number): boolean => x > -104 && Math.abs(z - 6) < 14;

let things: LakeThings | null = null;

/** What can be seen in the lake from where people come. */
export function inLake(): LakeThings {
  things ??= lakeThings(
    (x, z) => heightAt(x, z) - SEA_LEVEL,
    MIDDLE,
    TILES.x * TILE,
    (x, z) => x > -165 && !atQuay(x, z),
  );
  return things;
}

/** Adds the lake to the scene. All tiles share one material, which knows the ground below them. */
export function buildLake(scene: Scene, water: WaterMaterial): Mesh[] {
  const [x0, z0] = [FIRST.x - TILE / 2, FIRST.z - TILE / 2];
  bakeWaterDepth(water, heightAt, x0, z0, TILES.x * TILE, TILES.z * TILE, SEA_LEVEL);
  const waters: Mesh[] = [];
  const life = [...lakeLife((x, z) => heightAt(x, z) - SEA_LEVEL, MIDDLE, TILES.x * TILE), ...inLake().marks];
  for (let i = 0; i < TILES.x; i++) {
    for (let j = 0; j < TILES.z; j++) {
      const { geometry, wet } = waterTile(FIRST.x + i * TILE, FIRST.z + j * TILE, life);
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
