/** The crystals that show which metal lies in a rock: a seam of dark ore runs over its back, and they burst out of it. */
import { BufferGeometry, Float32BufferAttribute, Ray, Triangle, Vector3 } from "three";
import { lerp, TAU } from "../../base/numbers";
import type { Rng } from "../../base/random";

const SIDES = 5;

/** Where on the back of a rock they grow, in which direction the cleft runs that they fill, and half its length and width. */
const CLEFT = { x: 0.02, z: 0.06, run: 0.5, long: 0.82, wide: 0.2 } as const;

/** Their heights, from the middle outward. */
const HIGH = [1, 0.66, 0.8, 0.44, 0.56, 0.3, 0.36, 0.24, 0.3, 0.2, 0.24, 0.2, 0.17, 0.2, 0.16] as const;

/** Light and dark planes take turns round a crystal. */
const PLANES = [1.2, 0.5, 0.9, 0.36, 0.7] as const;

/** Where a rock's surface lies above a point of its foot, and where it looks to. */
function backOf(rock: BufferGeometry, x: number, z: number): { at: Vector3; looks: Vector3 } {
  const position = rock.getAttribute("position");
  const ray = new Ray(new Vector3(x, 9, z), new Vector3(0, -1, 0));
  const [face, hit] = [new Triangle(), new Vector3()];
  const back = { at: new Vector3(x, 0, z), looks: new Vector3(0, 1, 0) };
  const corner = (i: number): number => (rock.index ? rock.index.getX(i) : i);
  for (let i = 0; i < (rock.index ?? position).count; i += 3) {
    face.setFromAttributeAndIndices(position, corner(i), corner(i + 1), corner(i + 2));
    if (!ray.intersectTriangle(face.a, face.b, face.c, false, hit) || hit.y <= back.at.y) continue;
    back.at.copy(hit);
    face.getNormal(back.looks);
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
      Array.from({ length: SIDES }, (_, k) => at(k, i ? 0.66 + 0.1 * rng() : -0.2 / high, wide)),
    ) as [Vector3[], Vector3[]];
    PLANES.forEach((tone, k) => {
      const next = (k + 1) % SIDES;
      face([0.3 * tone, 0.3 * tone, tone, tone], ring[next]!, ring[k]!, shoulder[k]!, shoulder[next]!);
      face([tone + 0.2, 1.8, tone + 0.2], shoulder[k]!, tip, shoulder[next]!);
    });
  };

  const { x, z, run, long, wide } = CLEFT;
  const [c, s] = [Math.cos(run), Math.sin(run)];
  /** A point of the rock's back: metres along the cleft and aside of it. */
  const spot = (along: number, aside: number) => backOf(rock, x + along * c - aside * s, z + along * s + aside * c);

  // The ore between the crystals: a ragged strip that follows the stone.
  const STEPS = 12;
  let last: readonly Vector3[] = [];
  for (let k = 0; k <= STEPS; k++) {
    const t = (2 * k) / STEPS - 1;
    const half = wide * Math.sqrt(1 - t * t) * (0.65 + 0.7 * rng());
    const line = [-half, 0, half].map((aside) => {
      const { at, looks } = spot(long * t, aside + 0.05 * Math.sin(5 * t));
      return at.addScaledVector(looks, 0.025);
    });
    const tone = 0.2 + 0.22 * rng();
    if (last.length)
      for (const side of [0, 1])
        face([tone, tone, tone, tone], last[side]!, last[side + 1]!, line[side + 1]!, line[side]!);
    last = line;
  }

  HIGH.forEach((high, k) => {
    // To both sides of the tallest in turn.
    const along = (k % 2 ? 1 : -1) * 0.09 * Math.ceil(k / 2) + 0.04 * (rng() - 0.5);
    const { at, looks } = spot(along, 0.16 * (rng() - 0.5));
    const lean = looks.add(new Vector3(1.1 * along * c, 0.5, 1.1 * along * s + 0.3 * (rng() - 0.5))).normalize();
    crystal(at, lean, lerp(0.065, 0.14, high), high);
  });
  const vein = new BufferGeometry();
  vein.setAttribute("position", new Float32BufferAttribute(position, 3));
  vein.setAttribute("color", new Float32BufferAttribute(color, 3));
  vein.computeVertexNormals();
  return vein;
}
