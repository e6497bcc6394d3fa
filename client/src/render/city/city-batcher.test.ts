/*
 * Checks what `CityBatcher` makes of many small parts: `put` gathers them by material key, and
 * `flush` turns them into merged meshes for each zone. A zone may also get silhouettes that cast
 * the shadows and a far view, both registered in the shared `cityLod`. `build` sets up one fixed
 * zone for most of the tests, and each expected number can be counted from its parts.
 */
import { DoubleSide, Frustum, Group, Matrix4, type Mesh, MeshStandardMaterial } from "three";
import { afterEach, expect, it } from "vitest";
import { flagsOf } from "../flags";
import { boxGeometry } from "../geometry/shapes";
import { occlusionCutout } from "../materials/occlusion-cutout";
import { cityLod } from "../perf-state";
import { CityBatcher, unregisterCityParts } from "./city-batcher";

const cloth = (color: number) => new MeshStandardMaterial({ color, side: DoubleSide });
const materials = {
  red: occlusionCutout(cloth(0x7a1c16), "red"),
  blue: cloth(0x1c3a6a),
  glass: new MeshStandardMaterial({ transparent: true }),
  stone: new MeshStandardMaterial({ color: 0x888888 }),
};

function build(options?: ConstructorParameters<typeof CityBatcher>[0]) {
  const parent = new Group();
  const city = new CityBatcher(options).zone("praça");
  // Six small boxes of one key, so that merging shows: they end up in a single mesh.
  for (let i = 0; i < 6; i++) city.put(boxGeometry(0.5, 0.5, 0.5), "red", i, 0, 0);
  city.put(boxGeometry(2, 2, 2), "blue", 0, 0, 5, 0, 1, 1, 1, 0, 0, { proxy: boxGeometry(1, 1, 1) });
  city.put(boxGeometry(3, 3, 0.1), "stone", 0, 0, 9, 0, 1, 1, 1, 0, 0, { proxy: false });
  city.put(boxGeometry(3, 3, 3), "glass", 0, 0, 20);
  // No material has this key. The part yields no mesh and no error.
  city.put(boxGeometry(1, 1, 1), "missing", 0, 0, 0);
  return { parent, city, made: city.flush(parent, materials, { name: "vila" }) };
}

// `cityLod` is shared by the whole module, and `flush` adds to it. Without this, one test's
// silhouettes and far views would be counted in the next.
afterEach(() => {
  cityLod.on = true;
  cityLod.proxies.clear();
  cityLod.lods = [];
});

it("draws cloths of all colours at once, with one silhouette and one far view a side", () => {
  const { parent, city, made } = build();
  const zone = made.zones[0]!;
  expect(zone.near.map((mesh) => mesh.name)).toEqual(["vila:praça:red+blue", "vila:praça:stone", "vila:praça:glass"]);
  const cloths = made.meshes["red"]!;
  expect(made.meshes["blue"]).toBe(cloths);
  const colors = cloths.geometry.getAttribute("color");
  // One material serves both cloths, so each colour moves into the vertices: the first vertex is
  // from a red box, the last from the blue one.
  expect(colors.getX(0)).toBeCloseTo(materials.red.color.r, 4);
  expect(colors.getZ(colors.count - 1)).toBeCloseTo(materials.blue.color.b, 4);

  expect(zone.near.some((mesh) => mesh.castShadow)).toBe(false);
  expect(zone.near.map((mesh) => flagsOf(mesh).aoSkip ?? false)).toEqual([true, false, false]);
  expect(zone.proxies).toHaveLength(1);
  const silhouette = zone.proxies[0]!;
  expect([silhouette.visible, silhouette.castShadow, cityLod.proxies.has(silhouette)]).toEqual([false, true, true]);
  // Six red boxes and the smaller box given as the blue one's `proxy`, at 12 triangles or 36
  // indices each. The stone, with `proxy: false`, and the glass add nothing.
  expect(silhouette.geometry.index!.count).toBe(7 * 36);

  expect(zone.lod!.map((mesh) => mesh.geometry.index!.count)).toEqual([36, 36]); // the blue box and the stone wall
  expect(cityLod.lods).toHaveLength(1);
  expect(zone.sphere!.center.z).toBeGreaterThan(5);
  // The first flush has used up the parts, so a second one finds nothing to build.
  expect(city.flush(parent, materials)).toEqual({ meshes: {}, zones: [] });

  unregisterCityParts(parent);
  expect([cityLod.proxies.size, cityLod.lods.length]).toEqual([0, 0]);
});

it("makes one mesh per key that casts its own shadow when the city switch is off", () => {
  cityLod.on = false;
  const { made } = build();
  const near = made.zones[0]!.near as Mesh[];
  // Red, blue, stone and glass: with the switch off, even the cloths stay apart.
  expect(near).toHaveLength(4);
  expect(near.every((mesh) => mesh.castShadow)).toBe(true);
  expect(made.zones[0]!.proxies).toHaveLength(0);
  expect(cityLod.lods).toHaveLength(0);
});

it("registers no far view for a small thing", () => {
  const { made } = build({ lod: false });
  expect(made.zones[0]!.lod).toBeNull();
  expect(cityLod.lods).toHaveLength(0);
});

it("draws a wide district only where one of its parts is seen, walls and silhouettes alike", () => {
  const parent = new Group();
  const city = new CityBatcher();
  // Each box reaches from 58 to 62 m on its side, which leaves the middle empty.
  for (const x of [-60, 60]) city.put(boxGeometry(4, 4, 4), "stone", x, 0, 0);
  const [zone] = city.flush(parent, materials).zones;
  parent.updateMatrixWorld(true);
  // Ten metres to each side of a point.
  const seenAt = (x: number) =>
    new Frustum().setFromProjectionMatrix(
      new Matrix4().makeScale(0.1, 0.1, 0.1).multiply(new Matrix4().makeTranslation(-x, 0, 0)),
    );
  // One sphere around the whole mesh would also be hit at 0. The false there shows that the boxes
  // are tested one by one.
  for (const mesh of [...zone!.near, ...zone!.proxies])
    expect([-60, 0, 60].map((x) => mesh.intersectsFrustum(seenAt(x)))).toEqual([true, false, true]);
});
