/** Valorita grows as crystals of ice. What is mined goes dark, and a rock remains. */
import { type BufferGeometry, Group, Mesh, Vector3 } from "three";
import { makeRng } from "../../../base/random";
import { flagsOf } from "../../../render/flags";
import { mergeGeos } from "../../../render/geometry/merge";
import { cylinder } from "../../../render/geometry/round-shapes";
import type { MeshBatcher } from "../../../render/types";
import { placeClone } from "../../areas/kits";
import type { Kit } from "../../areas/types";
import type { ResourceNode, WorldPoint } from "../../types";
import { rockGeometry } from "../../vegetation/rocks";
import type { Site } from "../site";

/** Six-sided points that lean apart over one rock. */
export function crystalGeometry(seed: number, count = 9): BufferGeometry {
  const rng = makeRng(seed);
  const points = Array.from({ length: count }, (_, k) => {
    const high = (k ? 0.5 + 0.8 * rng() : 1.7) * 0.9;
    const wide = 0.09 + 0.1 * rng();
    const a = 2.4 * k;
    const lean = k ? 0.25 + 0.5 * rng() : 0.08;
    const shaft = cylinder(0.8 * wide, wide, high, 6).translate(0, high / 2, 0);
    const tip = cylinder(0.004, 0.8 * wide, 0.3 * high, 6).translate(0, 1.15 * high, 0);
    const far = k ? 0.2 + 0.22 * rng() : 0;
    return mergeGeos([shaft, tip])!
      .rotateZ(-lean)
      .rotateY(a)
      .translate(far * Math.cos(a), 0.05, -far * Math.sin(a));
  });
  return mergeGeos(points)!;
}

/** Teeth of ice without a model: four round a tall one. */
export function iceTeeth(
  batcher: Pick<MeshBatcher, "put">,
  { x, y, z }: WorldPoint,
  turn: number,
  scale: number,
): void {
  for (let i = 0; i < 5; i++) {
    const a = 1.3 * i + turn;
    const high = (i ? 1.3 : 2.6) * scale * (0.8 + 0.1 * i);
    const [c, s, out] = [Math.cos(a), Math.sin(a), i ? 0.55 : 0];
    const tooth = cylinder(0.02, 0.32, high, 6);
    batcher.put(tooth, "gelo", x + out * c, y + 0.45 * high, z + out * s, a, 1, 1, 1, 0.1 * s, 0.1 * c);
  }
}

/** Metres that the model's rock lies in the snow: the crystals burst out of the ground, and stand on no pedestal. */
const SUNK = 0.72;
const CLOSE = new Vector3(0.72, 1.2, 0.72);

const FOOT = rockGeometry(5, 1);
const SHAPES = [1, 2, 3].map((seed) => crystalGeometry(seed));

/** Sets crystals over their nodes. Each stands by itself, since each goes dark alone. */
export function growCrystals(
  { grp, M }: Site,
  kit: Kit | null,
  nodes: readonly ResourceNode[],
  rng: () => number,
): void {
  nodes.forEach((node, k) => {
    const turn = 6.28 * rng();
    const model = kit?.["cristais_gelo"];
    if (model) {
      const size = node.rich ? 1.5 : 1.25;
      const copy = placeClone(model, node.x, node.y - SUNK * size, node.z, turn, size);
      // Close together and steep, as one cluster.
      copy.scale.multiply(CLOSE);
      copy.updateMatrixWorld(true);
      node.crys = copy.getObjectByName("cristais") ?? copy;
      grp.add(copy);
      return;
    }
    const rock = new Mesh(FOOT, M["snow rock"]);
    rock.scale.set(0.9, 0.5, 0.85);
    const crystals = new Mesh(SHAPES[k % SHAPES.length], M["crystal"]);
    flagsOf(crystals).noShadow = true;
    const vein = new Group();
    vein.position.set(node.x, node.y - 0.1, node.z);
    vein.rotation.y = turn;
    vein.scale.setScalar(node.rich ? 1.35 : 1);
    vein.add(rock, crystals);
    grp.add(vein);
    node.crys = crystals;
  });
}
