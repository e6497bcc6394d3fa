/** Black rock of the coast and its caves: boulders that the sea has worn, and the heath's models without their embers. */
import type { MeshStandardMaterial, Object3D } from "three";
import { hewn } from "../../render/geometry/hewn";
import { addPatch, afterStep } from "../../render/materials/patch";
import type { MeshBatcher } from "../../render/types";
import { wearTwins } from "../areas/twins";
import { boulderCuts } from "./set-shapes";

/** Half the width of one of size 1: those that lie in rows along the cliff's foot, and those of a nest. */
const BASALT = { a: 1.75, b: 1.25 } as const;

/** A few forms, each turned and stretched. The sea has worn their edges round. */
const FORMS = [5, 12, 19, 26].map((seed) => {
  const rock = hewn(boulderCuts(seed, 7, 0.6), { edge: 0.13, seed, buried: -0.5 });
  rock.deleteAttribute("color");
  return rock;
});

/** One black rock. `y` is where its foot stands. */
export function basalt(
  batcher: Pick<MeshBatcher, "put">,
  size: keyof typeof BASALT,
  [x, y, z]: readonly [x: number, y: number, z: number],
  yaw: number,
  scale: number,
): void {
  const form = Math.floor(Math.abs(7.3 * x + 3.1 * z)) % FORMS.length;
  const r = BASALT[size] * scale;
  batcher.put(FORMS[form]!, "basalt", x, y, z, yaw, r, r * (1.05 + 0.12 * form), 0.9 * r);
}

/** What is orange in the rock's picture is black where no fire is: embers become cracks. */
const coldRock = <M extends MeshStandardMaterial>(material: M): M =>
  addPatch(material, {
    kind: "cold",
    key: "cold",
    apply(shader) {
      shader.fragmentShader = afterStep(
        shader.fragmentShader,
        "map_fragment",
        "diffuseColor.rgb = vec3( 0.97, 1.0, 1.04 ) * min( diffuseColor.r, min( diffuseColor.g, diffuseColor.b ) );",
      );
    },
  });

/** Cools the kit's rocks below an object: dark, smooth and without a glow. Their own materials stay as they are. */
export function recolourBasalt(group: Object3D, roughnessMax = 0.6): void {
  wearTwins([group], (rock) => {
    if (rock.name !== "cinzaterra") return rock;
    const twin = coldRock(rock.clone());
    twin.name = "costa_basalto";
    twin.emissiveIntensity = 0;
    twin.emissive?.setHex(0);
    twin.color.multiplyScalar(0.66);
    twin.roughness = Math.min(twin.roughness, roughnessMax);
    return twin;
  });
}
