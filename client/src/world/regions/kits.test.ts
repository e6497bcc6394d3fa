/** Regions with model files, with a file that lacks pieces, and with none: players find the same things everywhere. */
import { BoxGeometry, Group, Mesh, MeshStandardMaterial, type Object3D } from "three";
import { afterAll, expect, it } from "vitest";
import { destination } from "../../game/rules/destinations";
import { AREA_LISTS } from "../areas/area-manager";
import { forgetTowns, gap, mountArea } from "../testing";

afterAll(forgetTowns);

const MATERIAL = new MeshStandardMaterial({ name: "modelo", emissive: 0xff4000 });
const pieces = new Map<string, Object3D>();

/** A model of any name, with the fire that some of them mark. */
function piece(name: string): Object3D {
  let made = pieces.get(name);
  if (!made) {
    const fire = new Group();
    fire.name = "fogo";
    made = new Group().add(new Mesh(new BoxGeometry(), MATERIAL), fire);
    made.name = name;
    pieces.set(name, made);
  }
  return made;
}

const kitOf = (has: (name: string) => boolean): { [name: string]: Object3D } =>
  new Proxy({}, { get: (_, name) => (typeof name === "string" && has(name) ? piece(name) : undefined) });

it.each(["coast", "grutas", "brenhas", "varga", "swamp", "ice", "desfiladeiro", "ermo"])(
  "%s offers the same with and without models",
  (area) => {
    const offers = (kit: { [name: string]: Object3D } | null) => {
      const { world, areas, colliders, scene } = mountArea(area, "medio", kit);
      let models = 0;
      scene.traverse((object) => {
        const { material } = object as Mesh<BoxGeometry, MeshStandardMaterial>;
        if (/modelo|varga_madeira|desf_/.test(material?.name ?? "")) models++;
      });
      const at = ({ x, z }: { x: number; z: number }) => `${x.toFixed(1)} ${z.toFixed(1)}`;
      const found = {
        uses: world.interactables.map((one) => `${one.label} ${at(one)}`).sort(),
        stations: world.stations.map((one) => `${one.id} ${at(one)}`).sort(),
        // A pine with a model of its own is dear: fewer of the peaks' can then be felled.
        nodes: world.nodes
          .filter(({ kind }) => area !== "ice" || kind !== "tree")
          .map((one) => `${one.kind} ${at(one)}`)
          .sort(),
        blocked: colliders.filter((c) => gap(c, destination(area)) < 0.5).length,
      };
      areas.unmount(area);
      expect(AREA_LISTS.filter((name) => world[name]?.length)).toEqual([]);
      return { found, models };
    };
    const plain = offers(null);
    const whole = offers(kitOf(() => true));
    const torn = offers(kitOf((name) => name.length % 2 === 0));
    expect(whole.found).toEqual(plain.found);
    expect(torn.found).toEqual(plain.found);
    expect([plain.models, whole.models > 0]).toEqual([0, true]);
  },
);
