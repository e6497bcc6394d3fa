/** Boulders that nobody gathers: half sunk, dark with earth at their feet, and overgrown on their backs. */
import {
  BufferAttribute,
  type BufferGeometry,
  Color,
  type InstancedMesh,
  type MeshStandardMaterial,
  type Object3D,
  Vector3,
} from "three";
import { fbm } from "../../base/noise";
import { lerp, smoothstep } from "../../base/numbers";
import type { Rng } from "../../base/random";
import { flagsOf } from "../../render/flags";
import { type Cut, hewn } from "../../render/geometry/hewn";
import { finelyCut } from "../../render/geometry/overgrown";
import type { MaterialSet } from "../../render/types";
import type { Placed, Upright } from "../regions/near-things";
import { boulderCuts } from "../regions/set-shapes";
import type { BoulderRecord } from "../types";
import { finishInstanced, groupByCell, makeInstanced, setInstance } from "./instancing";
import { outdoors } from "./outdoors";

/** Factors on the stone's colour. */
const MOSS = [0.56, 0.68, 0.34] as const;
const LICHEN = [1.22, 1.14, 0.84] as const;
const EARTH = [0.52, 0.46, 0.38] as const;

/** How often the picture repeats on a stone of size 1: most are larger, and their grain grows with them. */
const GRAIN = 1.2;

const _facing = new Vector3();

/** One form, painted: earth at its foot; moss in patches on what looks up, and lichen at its shoulders, unless it is bare. */
export function fieldstone(seed: number, bare = false, plain = false): BufferGeometry {
  // Something has broken off it.
  const broken: Cut = [Math.cos(seed), 0.7, Math.sin(seed), 0.86];
  const whole = hewn([...boulderCuts(seed, 7, 0.55), broken], { edge: 0.06, seed, buried: -0.5, plain });
  const stone = (bare || plain ? whole : finelyCut(whole)).scale(1, 0.9, 0.92);
  const { position, normal, uv, color: light } = stone.attributes;
  const color = new Float32Array(3 * position!.count);
  for (let i = 0; i < position!.count; i++) {
    uv!.setXY(i, GRAIN * uv!.getX(i), GRAIN * uv!.getY(i));
    const [x, y, z] = [position!.getX(i), position!.getY(i), position!.getZ(i)];
    const up = _facing.fromBufferAttribute(normal!, i).y;
    const patch = fbm(2.6 * x + seed, 2.6 * z + y, 2);
    const moss = bare ? 0 : smoothstep(0.25, 0.8, up) * smoothstep(0.5, 0.6, patch);
    const lichen = bare ? 0 : smoothstep(0.55, 0.66, fbm(4.1 * x, 4.1 * z + 3 * y + seed, 2)) * (1 - moss);
    const earth = smoothstep(0.24, 0, y);
    for (let k = 0; k < 3; k++) {
      const dry = light!.getX(i) * lerp(0.94 + 0.14 * up, LICHEN[k]!, lichen);
      color[3 * i + k] = lerp(lerp(dry, MOSS[k]!, 0.85 * moss), EARTH[k]!, earth);
    }
  }
  return stone.setAttribute("color", new BufferAttribute(color, 3));
}

/** The stone of a land, for shapes that bring their own shades. */
export function paintedStone(materials: MaterialSet): MeshStandardMaterial {
  const stone = outdoors(materials, "stone").clone();
  stone.name = "fieldstone";
  stone.vertexColors = true;
  return stone;
}

/** Neighbours differ, and each of these is a call wherever one sees stones. */
const SEEDS = [4, 9];

/** Smaller ones would be dark spots on the ground. */
const SMALLEST = 0.7;

/** The same as things that are drawn near the hero alone. `rng` gives as many numbers as `placeBoulders` takes. */
export function strewBoulders(boulders: readonly BoulderRecord[], rng: Rng): Placed[] {
  const forms = [...SEEDS, 13, 17, 24, 32].map(
    (seed): Upright => ({
      pieces: [[fieldstone(seed), "stone"]],
      far: [[fieldstone(seed, false, true), "stone"]],
      ...{ reach: 0, sunk: 0.06, faceless: true },
    }),
  );
  return boulders.flatMap(({ x, z, r, s }, k) => {
    rng();
    rng();
    return s > SMALLEST ? [{ x, z, r, s, form: forms[k % forms.length]! }] : [];
  });
}

const _tint = new Color();

/** Adds stones whose feet are painted dark already: no hollow is left to be darkened. */
export function finishStones(parent: Object3D, mesh: InstancedMesh): void {
  finishInstanced(parent, mesh);
  flagsOf(mesh).noAO = true;
}

export function placeBoulders(
  parent: Object3D,
  materials: MaterialSet,
  boulders: readonly BoulderRecord[],
  rng: Rng,
  cell: number,
): void {
  if (!boulders.length) return;
  const stone = paintedStone(materials);
  const forms = SEEDS.map((seed) => fieldstone(seed));
  for (const group of groupByCell(boulders, cell)) {
    const meshes = forms.map((form) => makeInstanced(form, stone, group.length));
    for (const [i, { x, y, z, r, s }] of group.entries()) {
      const high = s * (0.75 + 0.45 * rng());
      const tint = _tint.setHSL(0.09, 0.06, 0.5 + 0.2 * rng());
      const deep = s * (0.66 + 0.34 * Math.abs(Math.sin(7.3 * x + 3.1 * z)));
      setInstance(meshes[i % meshes.length]!, x, y - 0.06 * high, z, r, s, high, tint, deep);
    }
    for (const mesh of meshes) {
      if (!mesh.count) continue;
      mesh.name = "boulder";
      finishStones(parent, mesh);
    }
  }
}
