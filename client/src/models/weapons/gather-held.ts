import { DynamicDrawUsage, InstancedMesh, type Material, Mesh, type Object3D, type Scene } from "three";
import { flagsOf } from "../../render/flags";
import { leaveToOthers } from "../../render/skinned/light-bones";
import { makeWeapon } from "./make-weapon";

/** More weapons of one kind than these are drawn one by one. */
const MOST = 48;

const twins = new WeakMap<Material, Material>();

/** The same look for many at once: a material that is worn both ways would need two programs in turn. */
function twinOf(material: Material): Material {
  let twin = twins.get(material);
  if (!twin) {
    twin = material.clone();
    twins.set(material, twin);
  }
  return twin;
}

function makePool({ geometry, material, name }: Mesh): InstancedMesh {
  const pool = new InstancedMesh(geometry, twinOf(material as Material), MOST);
  pool.name = `held ${name}`;
  pool.instanceMatrix.setUsage(DynamicDrawUsage);
  pool.count = 0;
  pool.frustumCulled = false;
  Object.assign(flagsOf(pool), { moves: true, small: true, noAO: true });
  return pool;
}

/** For whoever compiles programs ahead: a weapon as it is drawn in a crowd. */
export function heldSample(): Object3D {
  const weapon = makeWeapon("sword");
  return weapon instanceof Mesh ? makePool(weapon) : weapon;
}

/** Bows bend, and the hero's own blade throws a shadow: those are drawn by themselves. */
const isPlain = (item: Object3D): item is Mesh =>
  item instanceof Mesh &&
  item.visible &&
  !item.castShadow &&
  !item.geometry.morphAttributes.position &&
  !Array.isArray(item.material) &&
  !item.material.transparent;

/**
 * Draws equal weapons and shields in one call, whoever holds them. The answer gathers them: call it in every frame when
 * bodies have their places. A gathered weapon stays visible for the game, on no layer that a camera sees; what hangs on
 * it, a flame or an outline, is drawn as ever.
 */
export function gatherHeld(scene: Scene): () => void {
  const pools = new Map<Mesh["geometry"], InstancedMesh[]>();
  const poolFor = (item: Mesh): InstancedMesh => {
    let alike = pools.get(item.geometry);
    if (!alike) {
      alike = [];
      pools.set(item.geometry, alike);
    }
    const twin = twinOf(item.material as Material);
    for (const pool of alike) if (pool.material === twin) return pool;
    const pool = makePool(item);
    alike.push(pool);
    return pool;
  };
  return () => {
    for (const alike of pools.values()) for (const pool of alike) pool.count = 0;
    for (const body of scene.children) {
      const held: readonly Object3D[] | undefined = body.userData["held"];
      if (!held || !body.visible) continue;
      for (const item of held) {
        const pool = isPlain(item) ? poolFor(item) : null;
        const gathered = pool !== null && pool.count < MOST;
        item.layers.mask = gathered ? 0 : 1;
        leaveToOthers(item, gathered && item.children.length === 0);
        if (gathered) item.matrixWorld.toArray(pool.instanceMatrix.array, 16 * pool.count++);
      }
    }
    for (const alike of pools.values())
      for (const pool of alike) {
        // A weapon that nobody here holds leaves nothing in the scene.
        if (pool.count > 0) {
          pool.instanceMatrix.needsUpdate = true;
          if (!pool.parent) scene.add(pool);
        } else if (pool.parent) scene.remove(pool);
      }
  };
}
