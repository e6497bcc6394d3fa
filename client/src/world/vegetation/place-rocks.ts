import { type BufferGeometry, Color, type InstancedMesh, MeshStandardMaterial, type Object3D } from "three";
import { makeRng, type Rng } from "../../base/random";
import { MATS } from "../../data/index";
import type { MaterialSet, PropModels } from "../../render/types";
import type { BoulderRecord, ResourceNode } from "../types";
import { placeBoulders } from "./fieldstones";
import { finishInstanced, groupByCell, makeInstanced, setInstance, VEG_CELL } from "./instancing";
import { oreVein } from "./ore-vein";
import { outdoors } from "./outdoors";
import { makeOreShell, oreRock } from "./rocks";

const _color = new Color();
const CRYSTAL_SEED = 4109;

/** One material for the crystals of each metal. Iron is dull and brown; precious metals glow. */
function crystalMaterials(): { [metal: string]: MeshStandardMaterial } {
  const made: { [metal: string]: MeshStandardMaterial } = Object.create(null);
  for (const [metal, { color, emis }] of Object.entries(MATS)) {
    const iron = metal === "ferro";
    made[metal] = new MeshStandardMaterial({
      name: `ore ${metal}`,
      color: iron ? 0x5a4a42 : color,
      metalness: 0.95,
      // Smoother ones throw the noon sun back as a blaze that hides the rock.
      roughness: 0.45,
      emissive: color,
      emissiveIntensity: 3 * emis,
    });
  }
  return made;
}

/** Rocks to mine, each with the crystals of its metal, and boulders that only stand there. */
export function placeOreRocks(
  parent: Object3D,
  materials: MaterialSet,
  rocks: readonly ResourceNode[],
  boulders: readonly BoulderRecord[],
  rng: Rng,
  props: PropModels | null = null,
  cell = VEG_CELL,
): void {
  const kit = props?.rocks[0] ? props : null;
  const stone = kit?.rockMat ?? outdoors(materials, "stone");
  const plain = oreRock();
  const shape = kit?.rocks[0] ?? plain;
  const tint = (p: number): Color =>
    kit ? _color.setHSL(0.08, 0.04, Math.min(1, 0.82 + 0.6 * p)) : _color.setHSL(0.08, 0.08, p);
  // These crystals are never seen: their draws on the common source must go on as ever, or whatever is placed later would
  // stand elsewhere.
  makeOreShell(plain, rng, 0.05).dispose();
  const shell = oreVein(shape, makeRng(CRYSTAL_SEED));
  // A model stands on its foot, which is narrower than its waist: that lies in the ground.
  const sunkBy = (rock: BufferGeometry): number => (kit ? 0.36 * (rock.boundingBox?.max.y ?? 0) : 0);
  const crystals = crystalMaterials();

  for (const group of groupByCell(rocks, cell)) {
    const mesh = makeInstanced(shape, stone, group.length);
    const ores = new Map<string, InstancedMesh>();
    for (const rock of group) {
      const metal = rock.mat ?? "ferro";
      const size = 0.9 + 0.5 * rng();
      const yaw = 6.28 * rng();
      const wide = size * (1 + 0.3 * rng());
      const high = size * (0.8 + 0.4 * rng());
      const light = metal === "ferro" ? 0.55 + 0.15 * rng() : 0.45;
      const { m } = setInstance(
        mesh,
        rock.x,
        rock.y - sunkBy(shape) * high,
        rock.z,
        yaw,
        wide,
        high,
        tint(light),
        size,
      );
      rock.matrix = m;
      rock.rockGeo = shape;
      let ore = ores.get(metal);
      if (!ore) {
        const material = crystals[metal];
        if (!material) throw new Error(`No metal is called "${metal}"`);
        ore = makeInstanced(shell, material, group.length);
        ores.set(metal, ore);
      }
      rock.ore = ore;
      rock.oreI = ore.count++;
      ore.setMatrixAt(rock.oreI, m);
    }
    finishInstanced(parent, mesh);
    for (const ore of ores.values()) finishInstanced(parent, ore);
  }

  placeBoulders(parent, materials, boulders, rng, cell);
}
