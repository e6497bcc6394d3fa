import { DynamicDrawUsage, InstancedMesh, type Mesh, type Object3D, type Scene, type Vector3 } from "three";
import { flagsOf } from "../../render/flags";
import { modelKit } from "../shared";

/** More bodies than these keep a disc of their own. */
const MOST = 96;
/** Metres after which a body's ground is asked anew. */
const MOVED = 0.1;
/** Metres above or below the ground: who stands higher is on a floor of its own. */
const AFOOT = 0.4;

/** The ground's height. */
type Ground = (x: number, z: number) => number;

/** How steeply the ground rises under a disc, eastward and southward, and where that was taken. */
interface Lie {
  x: number;
  z: number;
  east: number;
  south: number;
}

const lies = new WeakMap<Mesh, Lie>();

function lieOf(disc: Mesh, body: Object3D, ground: Ground): Lie {
  let lie = lies.get(disc);
  if (!lie) {
    lie = { x: Number.NaN, z: Number.NaN, east: 0, south: 0 };
    lies.set(disc, lie);
  }
  const { x, y, z } = body.position;
  if (Math.abs(x - lie.x) + Math.abs(z - lie.z) < MOVED) return lie;
  const r = 0.7 * disc.scale.x * body.scale.x;
  const east = ground(x + r, z);
  const west = ground(x - r, z);
  const south = ground(x, z + r);
  const north = ground(x, z - r);
  const afoot = Math.abs((east + west + south + north) / 4 - y) < AFOOT;
  lie.x = x;
  lie.z = z;
  lie.east = afoot ? (east - west) / (2 * r) : 0;
  lie.south = afoot ? (south - north) / (2 * r) : 0;
  return lie;
}

/** Leans a disc's matrix against the slope; seen from above it stays round. */
function lean(
  matrices: InstancedMesh["instanceMatrix"]["array"],
  at: number,
  { east, south }: Lie,
  { x, z }: Vector3,
): void {
  for (let column = at; column < at + 12; column += 4)
    matrices[column + 1]! += east * matrices[column]! + south * matrices[column + 2]!;
  matrices[at + 13]! += east * (matrices[at + 12]! - x) + south * (matrices[at + 14]! - z);
}

/**
 * Draws the soft patches under all bodies of a scene in one call. The answer gathers them: call it in every frame when
 * bodies have their places.
 */
export function gatherDiscs(scene: Scene, ground: Ground): () => void {
  const { shadowPlane, shadowMaterial } = modelKit();
  const field = new InstancedMesh(shadowPlane, shadowMaterial, MOST);
  field.name = "shadows";
  field.instanceMatrix.setUsage(DynamicDrawUsage);
  field.count = 0;
  field.frustumCulled = false;
  field.renderOrder = 1;
  Object.assign(flagsOf(field), { moves: true, small: true, noAO: true });
  scene.add(field);
  const matrices = field.instanceMatrix.array;
  return () => {
    let n = 0;
    for (const body of scene.children) {
      const disc: Mesh | undefined = body.userData["disc"];
      if (!disc) continue;
      disc.visible = n >= MOST;
      if (!body.visible || disc.visible) continue;
      // Nobody else works out the matrix of what is not drawn.
      disc.matrixWorld.multiplyMatrices(body.matrixWorld, disc.matrix).toArray(matrices, 16 * n);
      lean(matrices, 16 * n, lieOf(disc, body, ground), body.position);
      n++;
    }
    field.count = n;
    field.visible = n > 0;
    field.instanceMatrix.needsUpdate = n > 0;
  };
}

/** Lets a body's disc be found by whoever draws them all. */
export function tellDisc(disc: Mesh): Mesh {
  disc.updateMatrix();
  disc.addEventListener("added", ({ target }) => {
    const body: Object3D | null = target.parent;
    if (body) body.userData["disc"] = disc;
  });
  return disc;
}
