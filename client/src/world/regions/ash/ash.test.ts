/** The whole heath as the area manager builds it, without a page. */
import { BoxGeometry, Group, Mesh, MeshStandardMaterial } from "three";
import { afterAll, describe, expect, it } from "vitest";
import { groundDist } from "../../../base/distance";
import type { Game } from "../../../game/game";
import { movementOps } from "../../../game/places/movement";
import { destination } from "../../../game/rules/destinations";
import { AREA_LISTS } from "../../areas/area-manager";
import { forgetTowns, gap, mountArea } from "../../testing";

afterAll(forgetTowns);

// The area is mounted once for each quality, and the tests below share that world. The one that
// unmounts it has to stay last.
describe.each(["baixo", "medio", "alto"] as const)("Cinzaterra at quality %s", (quality) => {
  const { world, areas, colliders } = mountArea("ash", quality);

  it.each([
    ["ash", null],
    ["ash_east", null],
    ["ash_sul", null],
    ["ash", "forja"],
  ])("keeps the arrival %s %s open", (key, arg) => {
    const at = destination(key, arg);
    // Comparing the colliders themselves, not their number, makes a failure name what stands in
    // the way.
    expect(colliders.filter((c) => gap(c, at) < 1).map(({ tag, x, z }) => ({ tag, x, z }))).toEqual([]);
  });

  it("leads from the valley's gate through the post into the heath", () => {
    const game = {
      ...{ pos: { x: 840, y: 0, z: 0 }, world, mount: null, creatures: [], state: {} },
      ...movementOps,
    } as unknown as Game;
    // At 0.3 m a step the 70 m to x = 910 take about 234 steps. The limit of 300 leaves some slack
    // and ends the loop if the walker gets stuck.
    for (let step = 0; step < 300 && game.pos.x < 910; step++) {
      // The post's middle lies at z = 6, the start at z = 0. The sideways step is capped at 0.2 m,
      // so the shift takes 30 steps, or 9 m of the way east.
      const aim = game.pos.x < 855 ? 0 : 6;
      game.tryMove(0.3, Math.max(-0.2, Math.min(0.2, aim - game.pos.z)));
    }
    // The post reaches to 882 + 24 = 906, so 910 is beyond its east side.
    expect(game.pos.x).toBeGreaterThanOrEqual(910);
  });

  it("has work for gatherers, away from the lava", () => {
    const herbs = world.nodes.filter(({ kind }) => kind.startsWith("herb"));
    const ores = world.nodes.filter(({ kind }) => kind === "rock");
    const wood = world.nodes.filter(({ kind }) => kind === "tree");
    expect([herbs.length, new Set(herbs.map(({ kind }) => kind)).size]).toEqual([25, 2]);
    expect(world.lava).toHaveLength(6);
    // The count of six above keeps this loop from passing with no pools to check.
    for (const pool of world.lava ?? [])
      for (const herb of herbs) expect(groundDist(herb, pool)).toBeGreaterThan(pool.r + 2);
    expect(ores).toHaveLength(60);
    const deep = ores.filter(({ x, z }) => Math.hypot(x - 1045, z + 25) < 67);
    // Comparing sets also fails when no ore lies within the 67 m, since an empty set is not equal
    // to one with bronze.
    expect(new Set(deep.map(({ mat }) => mat))).toEqual(new Set(["bronze"]));
    expect(wood).toHaveLength(quality === "baixo" ? 18 : 20);
    expect(new Set(wood.map((node) => node.wood))).toEqual(new Set(["freixo"]));
  });

  it("has its stations and its four ways on", () => {
    expect(world.stations.map(({ id }) => id).sort()).toEqual(["bigorna", "fogueira", "forja", "santuario"]);
    expect(world.interactables.map(({ gate }) => gate).sort()).toEqual(["forja", "swamp", "vale", "varga"]);
    expect(world.posts).toMatchObject([{ region: "ash", x: 882, z: 6, r: 24 }]);
  });

  it("goes without a trace", () => {
    areas.unmount("ash");
    expect(AREA_LISTS.filter((name) => world[name]?.length)).toEqual([]);
    // Cells may stay in the map as long as they are empty: flattening drops them and leaves just
    // forgotten colliders.
    expect([...world.grid.map.values()].flat()).toEqual([]);
    expect(world.lightPool?.sources).toEqual([]);
  });
});

it("has the same rocks and trees in the way with and without models", () => {
  const piece = () => new Group().add(new Mesh(new BoxGeometry(), new MeshStandardMaterial())) as Group;
  const names = ["fumarola", "arvore_carbonizada_a", "rocha_basalto_c", "urze_a"];
  const kit = Object.fromEntries(names.map((name) => [name, piece()]));
  // The first run has no kit and the second has the models. Obstacles are compared as text, so
  // their order, position and radius must match exactly.
  const [plain, modelled] = [null, kit].map((pieces) =>
    mountArea("ash", "medio", pieces)
      .colliders.filter(({ tag }) => tag === "rock" || tag === "tree")
      .map(({ tag, x, z, r }) => `${tag} ${x} ${z} ${r}`),
  );
  // Without this, two empty lists would count as equal.
  expect(plain!.length).toBeGreaterThan(200);
  expect(modelled).toEqual(plain);
});

it("builds from models where there are any: a felled tree leaves its stump", () => {
  // The name matters: the region's finishing step looks for it and raises the glow on this very
  // object, which is why 2.2 can be read from it below.
  const glowing = new MeshStandardMaterial({ name: "cinzaterra" });
  const piece = () => new Group().add(new Mesh(new BoxGeometry(), glowing)) as Group;
  const names = ["fumarola", "arvore_carbonizada_a", "rocha_basalto_c", "urze_a", "palicada", "torre_vigia", "tenda"];
  const { scene, world } = mountArea("ash", "medio", Object.fromEntries(names.map((name) => [name, piece()])));
  const tree = world.nodes.find(({ kind }) => kind === "tree")!;
  // The height is read before felling, because felling changes this same scale.
  const full = tree.t!.solo!.scale.y;
  world.setNodeState(tree, false);
  expect(tree.t!.solo!.scale.y).toBeCloseTo(0.14 * full);
  expect(glowing.emissiveIntensity).toBe(2.2);
  const worn = new Set<string>();
  scene.traverse((object) => {
    const { material } = object as Mesh<BoxGeometry, MeshStandardMaterial>;
    if (material) worn.add(material.name);
  });
  // Bark made without a kit must not appear beside the models.
  expect([worn.has("cinzaterra"), worn.has("bark ash")]).toEqual([true, false]);
});
