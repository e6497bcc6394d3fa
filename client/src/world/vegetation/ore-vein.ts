/** The crystals that show which metal lies in a rock: they fan out of one dark crack, each with its root in the stone. */
import { BufferGeometry, Float32BufferAttribute, Ray, Vector3 } from "three";
import { TAU } from "../../base/numbers";
import type { Rng } from "../../base/random";

const SIDES = 5;

/** The crack in the back of a rock: where its middle lies, how it runs, and half its length. */
const CRACK = { middle: [0.06, 0.06], run: 0.5, reach: 0.6 } as const;

/** Crystals from one end of the crack to the other: how far they lean, to its side as well, and their height. */
const FAN = [
  [-1.05, 0.35, 0.5],
  [-0.6, -0.55, 0.72],
  [-0.25, 0.4, 1],
  [0.08, -0.1, 1.35],
  [0.2, 0.95, 0.6],
  [0.55, -0.5, 0.9],
  [0.95, 0.3, 0.62],
  [0, -1, 0.5],
] as const;

/** Light and dark planes take turns round a crystal. */
const PLANES = [1.2, 0.5, 0.9, 0.36, 0.7] as const;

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

  /** A column with a point, whose planes differ. Light gathers in its tip. */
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
    const tip = at(5 * rng(), 1, 0.3);
    const [ring, shoulder] = [0.85, 1].map((wide, i) =>
      Array.from({ length: SIDES }, (_, k) => at(k, i ? 0.66 + 0.1 * rng() : -0.3, wide)),
    ) as [Vector3[], Vector3[]];
    PLANES.forEach((tone, k) => {
      const next = (k + 1) % SIDES;
      face([0.3 * tone, 0.3 * tone, tone, tone], ring[next]!, ring[k]!, shoulder[k]!, shoulder[next]!);
      face([tone + 0.2, 1.8, tone + 0.2], shoulder[k]!, tip, shoulder[next]!);
    });
  };

  const { middle, run, reach } = CRACK;
  const [c, s] = [Math.cos(run), Math.sin(run)];
  const along = (t: number, aside = 0): Vector3 =>
    backOf(rock, middle[0] + reach * t * c - aside * s, middle[1] + reach * t * s + aside * c);
  const lips = Array.from({ length: 7 }, (_, i) => {
    const t = i / 3 - 1;
    const open = 0.2 * (1 - t * t) * (0.7 + 0.6 * rng()) + 0.01;
    return [along(t, -open), along(t, open)].map((lip) => lip.setY(lip.y + 0.015)) as [Vector3, Vector3];
  });
  for (let i = 0; i < 6; i++) {
    const [[a, b], [d, e]] = [lips[i]!, lips[i + 1]!];
    face([0.04, 0.04, 0.04, 0.04], a, b, e, d);
  }
  for (const [t, aside, high] of FAN) {
    const lean = new Vector3(0.8 * t * c - 0.8 * aside * s, 1, 0.8 * t * s + 0.8 * aside * c).normalize();
    crystal(along(0.4 * t, 0.2 * aside), lean, 0.05 + 0.075 * high, 0.8 * high);
  }
  const vein = new BufferGeometry();
  vein.setAttribute("position", new Float32BufferAttribute(position, 3));
  vein.setAttribute("color", new Float32BufferAttribute(color, 3));
  vein.computeVertexNormals();
  return vein;
}
