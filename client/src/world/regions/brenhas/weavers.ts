/** The Ninho das Tecelãs. */
import { BufferGeometry, DoubleSide, Float32BufferAttribute, MeshBasicMaterial, Vector3 } from "three";
import { TAU } from "../../../base/numbers";
import { makeRng } from "../../../base/random";
import { flagsOf } from "../../../render/flags";
import { mergeGeos } from "../../../render/geometry/merge";
import { cylinder, sphere } from "../../../render/geometry/round-shapes";
import { tubeGeometry } from "../../../render/geometry/shapes";
import { placeClone } from "../../areas/kits";
import { BRENHAS_PLACES } from "../../terrain/regions/brenhas";
import type { Site } from "../site";

const { nest } = BRENHAS_PLACES;
const { PI } = Math;

/**
 * Built once when the module loads and shared by all trees that stand in for the kit's model. Both
 * branches start inside the trunk, so no open end shows.
 */
const DEAD_TRUNK = mergeGeos([
  tubeGeometry([new Vector3(0, -0.3, 0), new Vector3(0.3, 3, 0.1), new Vector3(-0.1, 7, 0.4)], 0.42, 0.14, 7, 0.5),
  tubeGeometry([new Vector3(0.2, 3, 0.1), new Vector3(1.4, 4.6, 0.6), new Vector3(2, 5.4, 0.2)], 0.16, 0.03, 5, 0.5),
  tubeGeometry(
    [new Vector3(0.1, 4.2, 0.2), new Vector3(-1.2, 5.2, -0.5), new Vector3(-2, 5, -1.2)],
    0.14,
    0.03,
    5,
    0.5,
  ),
])!;

/** Threads of a web between `from` and its far corners: spokes and rings, 4 cm wide, to be seen from both sides. */
function webGeometry(size: number, seed: number): BufferGeometry {
  const rng = makeRng(seed);
  const position: number[] = [];
  // Adds one flat ribbon. `wide` is half the width, so 0.02 gives 4 cm. The sideways direction is
  // found in x and y only, and `|| 1` avoids a division by zero when both ends share the same x
  // and y.
  const thread = (a: readonly number[], b: readonly number[], wide: number): void => {
    const [dx, dy] = [b[0]! - a[0]!, b[1]! - a[1]!];
    const length = Math.hypot(dx, dy) || 1;
    const [nx, ny] = [(-dy / length) * wide, (dx / length) * wide];
    const quad = [
      [a[0]! - nx, a[1]! - ny, a[2]!],
      [a[0]! + nx, a[1]! + ny, a[2]!],
      [b[0]! + nx, b[1]! + ny, b[2]!],
      [b[0]! - nx, b[1]! - ny, b[2]!],
    ];
    // Two triangles over the diagonal from corner 0 to corner 2, written out as six points because
    // the geometry has no index.
    for (const i of [0, 1, 2, 0, 2, 3]) position.push(...quad[i]!);
  };
  const spokes = 9;
  // The far ends are fixed first, since each is used by its own spoke and by the rings on both
  // sides. For size 3.4 they lie 2.55 to 3.91 out and up to 0.51 before or behind the plane.
  const ends = Array.from({ length: spokes }, (_, k) => {
    const a = (TAU * k) / spokes + 0.2 * rng();
    const r = size * (0.75 + 0.4 * rng());
    return [r * Math.cos(a), r * Math.sin(a), 0.3 * size * (rng() - 0.5)];
  });
  // A point at share t of a spoke. The remainder makes spoke 9 the first one again, which closes
  // the rings.
  const along = (k: number, t: number): number[] => ends[k % spokes]!.map((v) => v * t);
  for (let k = 0; k < spokes; k++) {
    thread([0, 0, 0], ends[k]!, 0.02);
    for (let ring = 1; ring <= 5; ring++) {
      // Sagging between two spokes.
      const t = ring / 5.6;
      const [a, b] = [along(k, t), along(k + 1, t)];
      // The midpoint of the two ends is drawn 8% toward the hub, so each ring is made of two
      // threads with a bend between the spokes.
      const middle = a.map((v, i) => (0.92 * (v + b[i]!)) / 2);
      thread(a, middle, 0.014);
      thread(middle, b, 0.014);
    }
  }
  const out = new BufferGeometry();
  out.setAttribute("position", new Float32BufferAttribute(position, 3));
  // All normals point straight up, whichever way a thread runs.
  out.setAttribute(
    "normal",
    new Float32BufferAttribute(
      new Float32Array(position.length).fill(0).map((_, i) => (i % 3 === 1 ? 1 : 0)),
      3,
    ),
  );
  return out;
}

export function threadMaterial(): MeshBasicMaterial {
  // Without depth writing, a half-transparent thread does not blot out the silk drawn behind it.
  // Both sides are drawn because the ribbons have no thickness.
  const silk = new MeshBasicMaterial({
    name: "silk",
    color: 0xa8aca4,
    transparent: true,
    opacity: 0.5,
    side: DoubleSide,
    depthWrite: false,
  });
  flagsOf(silk).noShadow = true;
  return silk;
}

/** Ninho das Tecelãs: sacs, webs from trunk to trunk, and those who came too near. */
export function buildWeavers(region: Site): void {
  const { rng, world, kits, copies } = region;
  const site = region.post(nest, "forest", region.sight());
  const { x, z, batcher, heightAt } = site;
  for (let k = 0; k < 12; k++) {
    const a = 6.28 * rng();
    const d = 2 + 8 * rng();
    const [px, pz] = [x + d * Math.cos(a), z + d * Math.sin(a)];
    const foot = heightAt(px, pz);
    // The stretched sac is 0.56 from middle to end and sits 0.36 up, so its lowest 0.2 is in the
    // ground.
    batcher.put(sphere(0.35, 10, 8), "sac", px, foot + 0.36, pz, 6 * rng(), 1, 1.6, 1);
  }
  for (let k = 0; k < 16; k++) {
    const a = 6.28 * rng();
    const d = 9 * rng();
    const [px, pz] = [x + d * Math.cos(a), z + d * Math.sin(a)];
    const bone = cylinder(0.045, 0.06, 0.45 + 0.4 * rng(), 6).rotateX(PI / 2);
    batcher.put(bone, "bone", px, heightAt(px, pz) + 0.06, pz, 6 * rng());
  }
  const kit = kits["forest"];
  for (let k = 0; k < 4; k++) {
    // Steps of 1.6 rad put the four trees nearly at right angles, and `b` below lies halfway to
    // the next one.
    const a = 1.6 * k + 0.3;
    const [px, pz] = [x + 10 * Math.cos(a), z + 10 * Math.sin(a)];
    const foot = heightAt(px, pz);
    // Only the kit's tree draws from the region's generator, so what is drawn after it differs
    // between a world with the kit and one without.
    if (kit?.["arvore_pantano_b"])
      copies.push(placeClone(kit["arvore_pantano_b"], px, foot - 0.1, pz, 6.28 * rng(), 1.3));
    else batcher.put(DEAD_TRUNK, "trunk", px, foot, pz, 2 * k);
    world.grid.add(px, pz, 0.6, "tree");
    // Webs hang between the four, slanted to the sky: that is where one looks at them from.
    const b = a + 0.8;
    const [wx, wz] = [x + 8.4 * Math.cos(b), z + 8.4 * Math.sin(b)];
    // Seeds 40 to 43 give four different webs that stay the same at each build.
    batcher.put(webGeometry(3.4, 40 + k), "silk", wx, heightAt(wx, wz) + 2.6, wz, PI / 2 - b, 1, 1, 1, -0.7);
    batcher.put(sphere(0.3, 9, 7), "sac", wx, heightAt(wx, wz) + 2.2, wz, k, 1, 2.3, 1, 0.5);
  }
  // The larder: a great cocoon in the middle.
  batcher.put(sphere(0.8, 14, 10), "sac", x, heightAt(x, z) + 0.75, z, 0.5, 1, 1, 1.9);
}
