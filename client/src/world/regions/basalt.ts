/** Black rock of the coast and its caves: the heath's models without their embers, or plain rocks worn by the sea. */
import type { MeshStandardMaterial, Object3D } from "three";
import { addPatch, afterStep } from "../../render/materials/patch";
import type { MeshBatcher } from "../../render/types";
import { placeClone } from "../areas/kits";
import { wearTwins } from "../areas/twins";
import { rockGeometry } from "../vegetation/rocks";
import type { Site } from "./site";

/**
 * The three sizes of basalt: the kit's model, and the radius of the plain rock that takes its place. The largest are
 * always plain: the sea has worn them round, and they lie in rows along the cliff's foot.
 */
const BASALT = {
  a: { model: null, radius: 1.75 },
  b: { model: "rocha_basalto_b", radius: 1.25 },
  c: { model: "rocha_basalto_c", radius: 0.8 },
} as const;

type BasaltSize = keyof typeof BASALT;

const shapes = new Map<string, ReturnType<typeof rockGeometry>>();

/** One black rock. `y` is where its foot stands. */
export function basalt(
  { kits, copies, batcher }: Pick<Site, "kits" | "copies"> & { batcher: Pick<MeshBatcher, "put"> },
  size: BasaltSize,
  [x, y, z]: readonly [x: number, y: number, z: number],
  yaw: number,
  scale: number,
): void {
  const { model, radius } = BASALT[size];
  const piece: Object3D | undefined = model ? kits["basalt"]?.[model] : undefined;
  if (piece) {
    copies.push(placeClone(piece, x, y, z, yaw, scale));
    return;
  }
  // Worn round by the sea: a few forms, each turned and stretched.
  const form = Math.floor(Math.abs(7.3 * x + 3.1 * z)) % 4;
  const detail = size === "c" ? 1 : 2;
  const key = `${form} ${detail}`;
  const shape = shapes.get(key) ?? rockGeometry(11.3 + 2.7 * form, detail);
  shapes.set(key, shape);
  const r = radius * scale;
  batcher.put(shape, "basalt", x, y + 0.25 * r, z, yaw, r, r * (0.95 + 0.12 * form), 0.9 * r);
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
