/** Boulders that nobody gathers: half sunk, dark with earth at their feet, and overgrown on their backs. */
import { BufferAttribute, type BufferGeometry, Color, type MeshStandardMaterial, type Object3D, Vector3 } from "three";
import { fbm } from "../../base/noise";
import { lerp, smoothstep } from "../../base/numbers";
import type { Rng } from "../../base/random";
import { flagsOf } from "../../render/flags";
import type { MaterialSet } from "../../render/types";
import type { BoulderRecord } from "../types";
import { finishInstanced, groupByCell, makeInstanced, setInstance } from "./instancing";
import { outdoors } from "./outdoors";
import { rockGeometry } from "./rocks";

/** Factors on the stone's colour. */
const MOSS = [0.5, 0.72, 0.26] as const;
const LICHEN = [1.22, 1.14, 0.84] as const;
const EARTH = [0.52, 0.46, 0.38] as const;

const _facing = new Vector3();

/** One form, painted: moss in patches on what looks up, lichen at its shoulders. */
function fieldstone(seed: number): BufferGeometry {
  const stone = rockGeometry(seed, 2, 13);
  const [position, normal] = [stone.getAttribute("position"), stone.getAttribute("normal")];
  const color = new Float32Array(3 * position.count);
  for (let i = 0; i < position.count; i++) {
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    const up = _facing.fromBufferAttribute(normal, i).y;
    const patch = fbm(1.9 * x + seed, 1.9 * z + y, 2);
    const moss = smoothstep(0.25, 0.8, up) * smoothstep(0.4, 0.56, patch);
    const lichen = smoothstep(0.55, 0.66, fbm(4.1 * x, 4.1 * z + 3 * y + seed, 2)) * (1 - moss);
    const earth = smoothstep(0.22, -0.02, y);
    for (let k = 0; k < 3; k++) {
      const bare = lerp(0.94 + 0.14 * up, LICHEN[k]!, lichen);
      color[3 * i + k] = lerp(lerp(bare, MOSS[k]!, 0.85 * moss), EARTH[k]!, earth);
    }
  }
  return stone.setAttribute("color", new BufferAttribute(color, 3));
}

/** Each piece of land shows one of these, turned and stretched: another one there would be another call. */
const SEEDS = [4.2, 7.9, 12.6, 17.1, 23.4, 31.8];

const _tint = new Color();

export function placeBoulders(
  parent: Object3D,
  materials: MaterialSet,
  boulders: readonly BoulderRecord[],
  rng: Rng,
  cell: number,
): void {
  if (!boulders.length) return;
  const stone: MeshStandardMaterial = outdoors(materials, "stone").clone();
  stone.name = "fieldstone";
  stone.vertexColors = true;
  const forms = SEEDS.map(fieldstone);
  for (const group of groupByCell(boulders, cell)) {
    const { x: someX, z: someZ } = group[0]!;
    const mesh = makeInstanced(
      forms[Math.floor(Math.abs(someX + 3 * someZ) / cell) % forms.length]!,
      stone,
      group.length,
    );
    for (const { x, y, z, r, s } of group) {
      const high = s * (0.75 + 0.45 * rng());
      const tint = _tint.setHSL(0.09, 0.06, 0.5 + 0.2 * rng());
      const deep = s * (0.66 + 0.34 * Math.abs(Math.sin(7.3 * x + 3.1 * z)));
      setInstance(mesh, x, y - 0.06 * high, z, r, s, high, tint, deep);
    }
    // Their feet are painted dark already.
    flagsOf(mesh).noAO = true;
    finishInstanced(parent, mesh);
  }
}
