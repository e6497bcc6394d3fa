import { Color, type InstancedMesh, MeshStandardMaterial, type Object3D } from "three";
import { makeRng, type Rng } from "../../base/random";
import { MATS } from "../../data/index";
import { addPatch, afterStep } from "../../render/materials/patch";
import type { MaterialSet } from "../../render/types";
import type { BoulderRecord, ResourceNode } from "../types";
import { fieldstone, finishStones, paintedStone, placeBoulders } from "./fieldstones";
import { groupByCell, makeInstanced, setInstance, VEG_CELL } from "./instancing";
import { oreVein } from "./ore-vein";
import { makeOreShell, oreRock } from "./rocks";

const _color = new Color();
const CRYSTAL_SEED = 4109;
const ROCK_SEED = 22;

/** One material for the crystals of each metal. Iron is dull and brown; precious metals glow. */
function crystalMaterials(): { [metal: string]: MeshStandardMaterial } {
  const made: { [metal: string]: MeshStandardMaterial } = Object.create(null);
  for (const [metal, { color, emis }] of Object.entries(MATS)) {
    const iron = metal === "ferro";
    made[metal] = litFromWithin(
      new MeshStandardMaterial({
        name: `ore ${metal}`,
        color: iron ? 0x7a5a4a : color,
        // A metal would show the sky alone, and have no side in the shade.
        metalness: 0.2,
        roughness: 0.38,
        emissive: color,
        emissiveIntensity: 0.06 + 1.1 * emis,
        vertexColors: true,
      }),
    );
  }
  return made;
}

/** They glow toward their tips, which are pale, and not where they grow out of the stone. */
const litFromWithin = (material: MeshStandardMaterial): MeshStandardMaterial =>
  addPatch(material, {
    kind: "ore",
    key: "ore",
    apply(shader) {
      shader.fragmentShader = afterStep(
        shader.fragmentShader,
        "emissivemap_fragment",
        /* glsl */ `
float pale = 0.7 * smoothstep( 0.7, 1.7, vColor.g );
diffuseColor.rgb = mix( diffuseColor.rgb, vec3( 0.8 ), pale );
totalEmissiveRadiance *= 0.6 * vColor.rgb * vColor.rgb * ( 1.0 - pale );`,
      );
    },
  });

/** Rocks to mine, each with the crystals of its metal, and boulders that only stand there. */
export function placeOreRocks(
  parent: Object3D,
  materials: MaterialSet,
  rocks: readonly ResourceNode[],
  boulders: readonly BoulderRecord[],
  rng: Rng,
  cell = VEG_CELL,
): void {
  const stone = paintedStone(materials);
  const shape = fieldstone(ROCK_SEED, true);
  // These crystals are never seen: their draws on the common source must go on as ever, or whatever is placed later would
  // stand elsewhere.
  makeOreShell(oreRock(), rng, 0.05).dispose();
  const shell = oreVein(shape, makeRng(CRYSTAL_SEED));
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
        rock.y - 0.15,
        rock.z,
        yaw,
        wide,
        high,
        _color.setHSL(0.08, 0.06, 0.3 + 0.36 * light),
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
    for (const one of [mesh, ...ores.values()]) finishStones(parent, one);
  }

  placeBoulders(parent, materials, boulders, rng, cell);
}
