/** The crystals that show which metal lies in a rock: they fan out of one dark crack, each with its root in the stone. */
import { BufferGeometry, Float32BufferAttribute, Ray, Vector3 } from "three";
import { lerp, TAU } from "../../base/numbers";
import type { Rng } from "../../base/random";

const SIDES = 5;

/** Cracks in the back of a rock: where their middle lies, how they run, half their length, and what grows in them. */
const CRACKS = [
  { middle: [0.1, 0.16], run: 0.5, reach: 0.62, crystals: 7, size: 1 },
  { middle: [-0.42, -0.34], run: 1.9, reach: 0.34, crystals: 3, size: 0.62 },
] as const;

/** Where a rock's surface lies above a point of its foot. */
function backOf(rock: BufferGeometry, x: number, z: number): Vector3 {
  const position = rock.getAttribute("position");
  const ray = new Ray(new Vector3(x, 9, z), new Vector3(0, -1, 0));
  const [a, b, c, hit] = [new Vector3(), new Vector3(), new Vector3(), new Vector3()];
  const back = new Vector3(x, 0, z);
  const corner = (i: number): number => (rock.index ? rock.index.getX(i) : i);
  for (let i = 0; i < (rock.index ?? position).count; i += 3) {
    for (const [k, one] of [a, b, c].entries()) one.fromBufferAttribute(position, corner(i + k));
    if (ray.intersectTriangle(a, b, c, false, hit) && hit.y > back.y) back.copy(hit);
  }
  return back;
}

export function oreVein(rock: BufferGeometry, rng: Rng): BufferGeometry {
  const position: number[] = [];
  const color: number[] = [];
  const face = (light: readonly number[], ...corners: readonly Vector3[]): void => {
    for (const i of corners.length > 3 ? [0, 1, 2, 0, 2, 3] : [0, 1, 2]) {
      position.push(...corners[i]!.toArray());
      color.push(light[i]!, light[i]!, light[i]!);
    }
  };

  /** A column whose point is cut slantwise. Its sides differ, and light gathers in its tip. */
  const crystal = (root: Vector3, lean: Vector3, r: number, high: number): void => {
    const u = new Vector3(-lean.y, lean.x, 0.3).cross(lean).normalize();
    const v = lean.clone().cross(u);
    const at = (k: number, up: number, wide: number): Vector3 => {
      const a = (TAU * k) / SIDES;
      return root
        .clone()
        .addScaledVector(lean, up * high)
        .addScaledVector(u, wide * r * Math.cos(a))
        .addScaledVector(v, wide * r * Math.sin(a));
    };
    const tip = at(5 * rng(), 1, 0.45);
    const [ring, shoulder] = [0.72, 1].map((wide, i) =>
      Array.from({ length: SIDES }, (_, k) => at(k, i ? 0.62 + 0.12 * rng() : -0.45, wide)),
    ) as [Vector3[], Vector3[]];
    for (let k = 0; k < SIDES; k++) {
      const next = (k + 1) % SIDES;
      const tone = 0.62 + 0.5 * rng();
      face([0.12, 0.12, tone, tone], ring[next]!, ring[k]!, shoulder[k]!, shoulder[next]!);
      face([tone, 1.5, tone], shoulder[k]!, tip, shoulder[next]!);
    }
  };

  for (const { middle, run, reach, crystals, size } of CRACKS) {
    const [c, s] = [Math.cos(run), Math.sin(run)];
    const along = (t: number, aside = 0): Vector3 =>
      backOf(rock, middle[0] + reach * t * c - aside * s, middle[1] + reach * t * s + aside * c);
    const lips = Array.from({ length: 7 }, (_, i) => {
      const t = i / 3 - 1;
      const open = size * 0.2 * (1 - t * t) * (0.7 + 0.6 * rng()) + 0.01;
      return [along(t, -open), along(t, open)].map((lip) => lip.setY(lip.y + 0.015)) as [Vector3, Vector3];
    });
    for (let i = 0; i < 6; i++) {
      const [[a, b], [d, e]] = [lips[i]!, lips[i + 1]!];
      face([0.04, 0.04, 0.04, 0.04], a, b, e, d);
    }
    for (let k = 0; k < crystals; k++) {
      const t = (2 * (k + 0.2 + 0.6 * rng())) / crystals - 1;
      const aside = 0.5 * (rng() - 0.5);
      const lean = new Vector3(0.85 * t * c - aside * s, 1, 0.85 * t * s + aside * c).normalize();
      const large = size * lerp(1.15, 0.35, Math.abs(t)) * (0.65 + 0.7 * rng());
      crystal(along(0.72 * t, 0.22 * size * aside), lean, 0.1 * large + 0.035, 0.82 * large + 0.1);
    }
  }
  const vein = new BufferGeometry();
  vein.setAttribute("position", new Float32BufferAttribute(position, 3));
  vein.setAttribute("color", new Float32BufferAttribute(color, 3));
  vein.computeVertexNormals();
  return vein;
}
