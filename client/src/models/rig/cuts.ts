import {
  type BufferAttribute,
  BufferGeometry,
  type Color,
  Float32BufferAttribute,
  type SkinnedMesh,
  Vector3,
} from "three";
import { lerp, smoothstep, turnBetween } from "../../base/numbers";

/**
 * Skin under clothes and armour is cut away when a body is dressed. Each cut is kept with the shape that it was made
 * from: whoever dresses alike shares it, and merged meshes and silhouettes are found again.
 */

const cuts = new WeakMap<BufferGeometry, Map<string, BufferGeometry>>();

function cutOf(source: BufferGeometry, key: string, make: () => BufferGeometry): BufferGeometry {
  let known = cuts.get(source);
  if (!known) {
    known = new Map();
    cuts.set(source, known);
  }
  let cut = known.get(key);
  if (!cut) {
    cut = make();
    cut.userData["shared"] = true;
    known.set(key, cut);
  }
  return cut;
}

/** The same corners, with the triangles that pass. */
function withTriangles(source: BufferGeometry, keep: (a: number, b: number, c: number) => boolean): BufferGeometry {
  const { index } = source;
  const count = index?.count ?? source.getAttribute("position").count;
  const at = (i: number): number => index?.getX(i) ?? i;
  const kept: number[] = [];
  for (let i = 0; i < count; i += 3) {
    const [a, b, c] = [at(i), at(i + 1), at(i + 2)];
    if (keep(a, b, c)) kept.push(a, b, c);
  }
  const cut = new BufferGeometry();
  for (const [name, attribute] of Object.entries(source.attributes)) cut.setAttribute(name, attribute);
  cut.setIndex(kept);
  return cut;
}

/** The axis on which a body stands, and the height of a share of it. */
function heightCut(source: BufferGeometry, share: number): { axis: 1 | 2; cut: number } {
  source.computeBoundingBox();
  const { min, max } = source.boundingBox!;
  const [high, deep] = [max.y - min.y, max.z - min.z];
  const axis = high >= deep ? 1 : 2;
  return { axis, cut: min.getComponent(axis) + Math.max(high, deep) * share };
}

/** Leaves what stands above a share of the height. */
export function keepAbove(mesh: SkinnedMesh, share = 0.845): void {
  const source = mesh.geometry;
  mesh.geometry = cutOf(source, `above ${share}`, () => {
    const { axis, cut } = heightCut(source, share);
    const position = source.getAttribute("position");
    const high = (i: number): boolean => position.getComponent(i, axis) >= cut;
    return withTriangles(source, (a, b, c) => high(a) || high(b) || high(c));
  });
}

/** Gives a mesh its colour at its corners, so that it can merge with one of another colour. */
export function paintCorners(mesh: SkinnedMesh, colour: Color): void {
  const source = mesh.geometry;
  mesh.geometry = cutOf(source, `colour ${colour.getHex()}`, () => {
    const painted = new BufferGeometry();
    for (const [name, attribute] of Object.entries(source.attributes)) painted.setAttribute(name, attribute);
    const colours = Array.from({ length: source.getAttribute("position").count }, () => colour.toArray()).flat();
    return painted.setAttribute("color", new Float32BufferAttribute(colours, 3)).setIndex(source.index);
  });
}

/** Regions of a hero's skin. */
export const REGION = { helm: 0, chest: 1, hands: 2, legs: 3, feet: 4 } as const;

/** Clothes that hide the skin under them, as bits. */
export const CLOTHES = { camisa: 1, camisa_barra: 2, calca: 4, calca_cano: 8, sapatos: 16 } as const;

/** Boots reach this high. */
const BOOT = 0.28;

/** Cuts away the skin under armour, and under clothes that are shown. Answers whether the body knows its regions. */
export function cullBodyRegions(mesh: SkinnedMesh, covered: ReadonlySet<number>, clothes = 0): boolean {
  const source = mesh.geometry;
  const regions = source.getAttribute("_casa") as BufferAttribute | undefined;
  const under = clothes ? (source.getAttribute("_roupa") as BufferAttribute | undefined) : undefined;
  if (!regions || (!covered.size && !under)) return false;
  const key = `regions ${[...covered].sort().join()} ${under ? clothes : 0}`;
  mesh.geometry = cutOf(source, key, () => {
    const position = source.getAttribute("position");
    const hidden = (i: number): boolean => {
      const region = Math.round(regions.getX(i));
      if (covered.has(region) || (under && Math.round(under.getX(i)) & clothes)) return true;
      return covered.has(REGION.feet) && region === REGION.legs && position.getY(i) < BOOT;
    };
    return withTriangles(source, (a, b, c) => !(hidden(a) && hidden(b) && hidden(c)));
  });
  return true;
}

/** Cuts away what hangs on some bones, above a share of the height. */
export function cullByBones(mesh: SkinnedMesh, bones: readonly string[], share = 0): void {
  const source = mesh.geometry;
  mesh.geometry = cutOf(source, `bones ${bones.join()} ${share}`, () => {
    const { axis, cut } = heightCut(source, share);
    const { position, skinIndex, skinWeight } = source.attributes as Record<string, BufferAttribute>;
    const marked = (i: number): boolean => {
      let best = 0;
      for (let k = 1; k < 4; k++) if (skinWeight!.getComponent(i, k) > skinWeight!.getComponent(i, best)) best = k;
      const bone = mesh.skeleton.bones[skinIndex!.getComponent(i, best)];
      return !!bone && bones.includes(bone.name) && position!.getComponent(i, axis) >= cut;
    };
    return withTriangles(source, (a, b, c) => !(marked(a) && marked(b) && marked(c)));
  });
}

interface Corner {
  i: number;
  place: Vector3;
}

const cornersOf = ({ attributes }: BufferGeometry): Corner[] => {
  const position = attributes["position"] as BufferAttribute;
  return Array.from({ length: position.count }, (_, i) => ({
    i,
    place: new Vector3().fromBufferAttribute(position, i),
  }));
};

const apart = (a: number, b: number): number => Math.abs(turnBetween(a, b));

/** How far around a point of the trouser the leg's corners are looked for, in metres up and down and in radians. */
const NEAR = [
  [0.012, 0.35],
  // Light copies have few.
  [0.06, 0.8],
] as const;

/** Where the leg's surface lies around a point of the trouser, or null. */
function legRadius(ring: readonly Vector3[], x: number, z: number, angle: number, reach: number): number | null {
  let [sum, weight] = [0, 0];
  for (const point of ring) {
    const near = reach - apart(Math.atan2(point.x - x, point.z - z), angle);
    if (near <= 0) continue;
    sum += near * Math.hypot(point.x - x, point.z - z);
    weight += near;
  }
  return weight > 0 ? sum / weight : null;
}

/** A trouser leg that ends inside a boot: it tightens to the leg, and goes no further than 12 cm below its top. */
export function tuckTrouserCuff(cuff: SkinnedMesh, body: SkinnedMesh): BufferGeometry {
  const source = cuff.geometry;
  return cutOf(source, `cuff ${body.geometry.id}`, () => {
    const tucked = source.clone();
    const corners = cornersOf(tucked);
    const position = tucked.getAttribute("position");
    const sideOf = ({ x }: Vector3): 0 | 1 => (x > 0 ? 1 : 0);
    const tops = [0, 1].map((side) =>
      Math.max(...corners.filter(({ place }) => sideOf(place) === side).map(({ place }) => place.y)),
    );
    const low = Math.min(...corners.map(({ place }) => place.y));
    const legs = [0, 1].map((side) =>
      cornersOf(body.geometry)
        .map(({ place }) => place)
        .filter((place) => Math.abs(place.x) > 0.02 && sideOf(place) === side)
        .filter(({ y }) => y > low - 0.02 && y < tops[side]! + 0.02),
    );
    for (const { i, place } of corners) {
      const side = sideOf(place);
      const weight = smoothstep(0.003, 0.053, tops[side]! - place.y);
      for (const [high, round] of weight > 0 ? NEAR : []) {
        const ring = legs[side]!.filter(({ y }) => Math.abs(y - place.y) < high);
        if (!ring.length) continue;
        const x = ring.reduce((sum, point) => sum + point.x, 0) / ring.length;
        const z = ring.reduce((sum, point) => sum + point.z, 0) / ring.length;
        const radius = Math.hypot(place.x - x, place.z - z);
        const leg = legRadius(ring, x, z, Math.atan2(place.x - x, place.z - z), round);
        if (leg === null || radius < 0.0001) continue;
        const by = lerp(radius, Math.min(radius, leg - 0.001), weight) / radius;
        position.setXYZ(i, x + (place.x - x) * by, place.y, z + (place.z - z) * by);
        break;
      }
    }
    const high = (i: number): boolean => {
      const { place } = corners[i]!;
      return place.y > tops[sideOf(place)]! - 0.12;
    };
    const cut = withTriangles(tucked, (a, b, c) => high(a) || high(b) || high(c));
    cut.computeVertexNormals();
    cut.computeBoundingBox();
    cut.computeBoundingSphere();
    return cut;
  });
}
