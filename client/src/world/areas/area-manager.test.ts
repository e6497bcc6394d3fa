/*
 * Runs AreaManager on a small world with a real scene, collision grid and light pool. A made-up
 * area is mounted and taken down, and counts of lists, fields, colliders, lights, scene children
 * and cells are compared with those from before. Spies on dispose tell when graphics resources are
 * let go. The area definitions are shared by the module, so the made-up one is deleted after each
 * test.
 */
import { BoxGeometry, Mesh, MeshBasicMaterial, Scene, Texture } from "three";
import { afterEach, expect, test, vi } from "vitest";
import { LightPool, virtualLight } from "../../render/light-pool";
import { cells } from "../../render/perf-state";
import { AREA_DEFS, defineArea } from "../rules/areas";
import { CollisionGrid } from "../rules/collision";
import type { ResourceNode, World } from "../types";
import { AREA_LISTS, type AreaEnvironment, AreaManager } from "./area-manager";
import type { AreaBuildContext } from "./types";

const node = (): ResourceNode => ({ kind: "rock", x: 5, y: 0, z: 5, charges: 5, max: 5, respawn: 0 });

/**
 * Leaves one trace of each kind: a list entry, a collider, a light and a plain field. The three
 * meshes share a texture but own their geometry and material, hence the three dispose calls
 * expected below.
 */
function build({ world, grp }: AreaBuildContext): void {
  world.nodes.push(node());
  world.grid.add(5, 5, 1, "rock");
  world.lightPool?.add(virtualLight(0xffffff, 1, 8));
  world.cryptGate = { x: 1, z: 2 };
  const texture = new Texture();
  for (let i = 0; i < 3; i++) grp.add(new Mesh(new BoxGeometry(), new MeshBasicMaterial({ map: texture })));
}

function smallWorld() {
  const scene = new Scene();
  const world = {
    grid: new CollisionGrid(),
    lightPool: new LightPool(scene, 2),
    setNodeState: vi.fn(),
  } as unknown as World;
  for (const name of AREA_LISTS) (world as unknown as Record<string, unknown[]>)[name] = [];
  const areas = new AreaManager(world, scene, {
    M: {},
    T: {},
    P: null,
    quality: "baixo",
  } as unknown as AreaEnvironment);
  areas.sealBase();
  // nodeMem and nodeMap are left out of the fields because the manager itself writes them and they
  // outlast an area. The cell list belongs to the module, so tests compare it with an earlier
  // count and not with zero.
  const count = () => ({
    lists: AREA_LISTS.map((name) => (world as unknown as Record<string, unknown[]>)[name]?.length),
    fields: Object.keys(world).filter((key) => !["nodeMem", "nodeMap"].includes(key)).length,
    colliders: [...world.grid.map.values()].flat().length,
    lights: world.lightPool?.sources.length,
    children: scene.children.length,
    cells: cells.list.length,
  });
  return { scene, world, areas, count };
}

afterEach(() => {
  delete AREA_DEFS.prova;
  vi.restoreAllMocks();
});

test("an area leaves the world as it found it, and its used nodes are remembered", async () => {
  defineArea({ id: "prova", name: "Prova", sub: "", seed: 1, build });
  const { world, areas, count } = smallWorld();
  const before = count();
  const first = areas.mount("prova");
  // The first mount is still pending here, so the second call must get the very same promise.
  expect(areas.mount("prova")).toBe(first);
  expect(await first).toBe(true);
  expect(areas.list()).toEqual(["prova"]);
  expect(world.nodes).toHaveLength(1);
  expect(world.cryptGate).toEqual({ x: 1, z: 2 });
  expect(count().colliders).toBeGreaterThan(before.colliders);
  expect(cells.list).toHaveLength(before.cells + 1);

  const used = world.nodes[0] as ResourceNode;
  // Below its max of 5, so the node is remembered by position; the new node object built at the
  // same spot must take over the 2.
  used.charges = 2;
  const freed = vi.spyOn(BoxGeometry.prototype, "dispose");
  expect(areas.unmount("prova")).toBe(true);
  expect(freed).toHaveBeenCalledTimes(3);
  expect(count()).toEqual(before);
  expect(areas.unmount("prova")).toBe(false);

  expect(areas.mountSync("prova")).toBe(true);
  expect(world.nodes[0]?.charges).toBe(2);
  // No mounted area has this id, so every one goes.
  areas.keepOnly("vale");
  expect(count()).toEqual(before);
});

test("an area that is built anew keeps the old one's programs and pictures until it stands", async () => {
  defineArea({ id: "prova", name: "Prova", sub: "", seed: 1, build });
  const { areas, count } = smallWorld();
  const before = count();
  areas.mountSync("prova");
  const freed = vi.spyOn(MeshBasicMaterial.prototype, "dispose");
  areas.unmount("prova", true);
  expect(count()).toEqual(before);
  expect(await areas.mount("prova")).toBe(true);
  expect(freed).not.toHaveBeenCalled();
  // The mounted area stays; only the three materials of the replaced one are freed.
  areas.keepOnly("prova");
  expect(freed).toHaveBeenCalledTimes(3);
});

test("a builder that fails half-way leaves nothing behind", async () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  defineArea({
    id: "prova",
    name: "Prova",
    sub: "",
    seed: 1,
    build(context) {
      // A shorthand method's name is not bound inside its body, so this calls the module's build
      // and not itself.
      build(context);
      throw new Error("half-way");
    },
  });
  const { areas, count } = smallWorld();
  const before = count();
  expect(await areas.mount("prova")).toBe(false);
  expect(count()).toEqual(before);
  expect(warn).toHaveBeenCalled();
});

// Plain objects inherit "constructor", so a lookup by that id can find something that is no area.
test.each(["constructor", "lugar nenhum", "ermo"])("%s cannot be mounted", async (id) => {
  const { areas } = smallWorld();
  expect(await areas.mount(id)).toBe(false);
  expect(areas.mountSync(id)).toBe(false);
});
