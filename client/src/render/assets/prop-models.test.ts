/*
 * Runs the loading of props, rocks and weapons from bytes to finished geometry, with small models
 * built in memory. A test puts paths into `shipped`, which decides what may be asked for, and
 * bytes into `files`, which decides what is answered; `asked` keeps the requests. A path in the
 * first but not in the second therefore acts as a file that fails to arrive. The module state that
 * the loaders read is set back after each test, except `weaponModels`, which keeps what it was
 * given.
 */
import type { MeshStandardMaterial } from "three";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { shipped } from "../../base/shipped";
import { assetPackage, decideLightModels, lightAssetPath, lightModels } from "../asset-package";
import { loadPropModels, loadTownProps, loadWeapons, weaponModels } from "./prop-models";

/** A binary model of one tetrahedron, `width` wide and 2 m high, lifted and turned by its node. */
function tinyModel(width: number): ArrayBuffer {
  // The colour's red is a tenth of the width, so a material tells which file it came from: width 1
  // gives 0.1, width 4 gives 0.4.
  const w = width / 2;
  const points = new Float32Array([-w, 0, -w, w, 0, -w, 0, 0, w, 0, 2, 0]);
  const faces = new Uint16Array([0, 1, 2, 0, 3, 1, 1, 3, 2, 2, 3, 0]);
  const json = JSON.stringify({
    asset: { version: "2.0" },
    scene: 0,
    scenes: [{ nodes: [0] }],
    nodes: [{ mesh: 0, translation: [5, 1, 0], rotation: [0, 1, 0, 0] }],
    materials: [{ pbrMetallicRoughness: { baseColorFactor: [width / 10, 0, 0, 1] } }],
    meshes: [{ primitives: [{ attributes: { POSITION: 0 }, indices: 1, material: 0 }] }],
    accessors: [
      { bufferView: 0, componentType: 5126, count: 4, type: "VEC3", min: [-w, 0, -w], max: [w, 2, w] },
      { bufferView: 1, componentType: 5123, count: 12, type: "SCALAR" },
    ],
    bufferViews: [
      { buffer: 0, byteOffset: 0, byteLength: 48 },
      { buffer: 0, byteOffset: 48, byteLength: 24 },
    ],
    buffers: [{ byteLength: 72 }],
  });
  // Chunks of a binary glTF must be a multiple of four bytes long, and the JSON one is filled up
  // with spaces. All of it is ASCII, so characters and bytes count alike.
  const text = new TextEncoder().encode(json.padEnd(Math.ceil(json.length / 4) * 4));
  // File header 12, chunk header 8, the text, chunk header 8, then 72 bytes of data: four points
  // of 12 bytes and twelve indices of 2.
  const out = new ArrayBuffer(12 + 8 + text.length + 8 + 72);
  const view = new DataView(out);
  const words: [number, number][] = [
    [0, 0x46546c67],
    [4, 2],
    [8, out.byteLength],
    [12, text.length],
    [16, 0x4e4f534a],
    [20 + text.length, 72],
    [24 + text.length, 0x004e4942],
  ];
  for (const [at, word] of words) view.setUint32(at, word, true);
  new Uint8Array(out).set(text, 20);
  new Uint8Array(out).set(new Uint8Array(points.buffer), 28 + text.length);
  new Uint8Array(out).set(new Uint8Array(faces.buffer), 28 + text.length + 48);
  return out;
}

let files: Record<string, ArrayBuffer>;
let asked: string[];
/**
 * Taken while the module loads, before `beforeEach` empties the set, so that `afterEach` can put
 * the real list back.
 */
const really = [...shipped];

beforeEach(() => {
  files = {};
  asked = [];
  shipped.clear();
  vi.stubGlobal(
    "Request",
    class {
      /**
       * Node's own `Request` throws on a relative path such as `assets/models/…`; this one just
       * keeps the string.
       */
      url: string;
      constructor(url: string) {
        this.url = url;
      }
    },
  );
  vi.stubGlobal("ProgressEvent", class {});
  vi.stubGlobal("self", globalThis);
  vi.stubGlobal("fetch", async (request: string | { url: string }) => {
    const url = typeof request === "string" ? request : request.url;
    asked.push(url);
    const file = files[url];
    return file ? new Response(file) : new Response(null, { status: 404 });
  });
  vi.spyOn(console, "warn").mockImplementation(() => {});
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  lightModels.on = false;
  assetPackage.tipo = "ambos";
  shipped.clear();
  for (const path of really) shipped.add(path);
});

// Follows one load with gaps in it: a light copy that fails, a weapon that fails, and props that
// were never shipped. The town's props go into `loadPropModels`, as they do when both are loaded
// for one world.
it("takes rocks in the order of the files and weapons by their grip, whatever is missing", async () => {
  lightModels.on = true;
  for (const path of ["models/rock_moss_set_01", "leve/models/rock_moss_set_01", "leve/models/rock_moss_set_02"])
    shipped.add(`assets/${path}.glb`);
  for (const path of ["leve/models/hatchet", "weapons/adaga", "leve/models/wine_barrel_01"])
    shipped.add(`assets/${path}.glb`);
  files["assets/models/rock_moss_set_01.glb"] = tinyModel(1); // only its light copy is missing
  files["assets/leve/models/rock_moss_set_02.glb"] = tinyModel(4);
  files["assets/leve/models/wine_barrel_01.glb"] = tinyModel(2);
  files["assets/leve/models/hatchet.glb"] = tinyModel(1);
  const steps: string[] = [];
  const town = await loadTownProps("medio", (text) => steps.push(text));
  const props = (await loadPropModels("medio", town))!;
  // The weapons are loaded after `props` was made and still show up in it, because `props.weapons`
  // is the `weaponModels` table itself.
  await loadWeapons("medio");

  // The crate has no file but counts as done all the same; otherwise the progress would stop at
  // 50%.
  expect(steps.at(-1)).toBe("Carregando modelos… 100%");
  expect((props.rockMat as MeshStandardMaterial).color.r).toBeCloseTo(0.1);
  // Rocks are scaled until half their larger side is 1, then sunk by 0.12. Width 1 doubles the
  // height of 2 to 4, which leaves 3.88; width 4 halves it to 1, which leaves 0.88. The taller
  // comes first.
  expect(props.rocks.map((rock) => rock.boundingBox!.max.y)).toEqual([expect.closeTo(3.88), expect.closeTo(0.88)]);
  expect(props.rocks[0]!.boundingBox!.max.x).toBeCloseTo(1);
  expect(props.wine_barrel_01!.geo.boundingBox!.min.y).toBeCloseTo(0);
  expect(props.wooden_crate_01).toBeUndefined();
  // The table is not emptied between tests, so this must run before the test that adds the spear.
  expect(Object.keys(props.weapons)).toEqual(["axe"]);
  const axe = props.weapons["axe"]!.geo;
  axe.computeBoundingBox();
  expect(axe.boundingBox!.min.y).toBeCloseTo((1 + 0.04) * 1.6); // the node's own place counts
  // Two for the first rock, whose light copy fails, and one each for the second rock, the barrel,
  // the hatchet and the dagger.
  expect(asked).toHaveLength(6); // what the game does not bring along is never asked for
  expect(console.warn).toHaveBeenCalledExactlyOnceWith(
    "modelo indisponível:",
    "assets/weapons/adaga.glb",
    expect.anything(),
  );
});

it("brings weapons where no rock could be loaded", async () => {
  for (const path of ["models/rock_moss_set_01", "weapons/lanca"]) shipped.add(`assets/${path}.glb`);
  files["assets/weapons/lanca.glb"] = tinyModel(1);
  expect(await loadPropModels("medio")).toBeNull();
  await loadWeapons("medio");
  expect(weaponModels["spear"]).toBeDefined();
});

it("asks for nothing on a weak device, nor where no models are installed", async () => {
  // Nothing is shipped yet, so even the best quality finds no copy to ask for. The calls below
  // have files but stop at the quality.
  expect(await loadPropModels("alto")).toBeNull();
  for (const name of ["rock_moss_set_01", "wine_barrel_01"]) shipped.add(`assets/models/${name}.glb`);
  expect(await loadPropModels("baixo")).toBeNull();
  expect(await loadTownProps("baixo")).toEqual({});
  await loadWeapons("baixo");
  expect(asked).toEqual([]);
});

it("decides for light models by package, then by choice, then by device", () => {
  const stored = (value: string | null) => vi.stubGlobal("localStorage", { getItem: () => value });
  // Package, stored choice, quality, touch, expected answer. The first two rows set the choice
  // against the package, the next two set the device against the choice, and the last two differ
  // in touch alone.
  const cases: [string, string | null, "baixo" | "medio" | "alto", boolean, boolean][] = [
    ["leve", "0", "alto", false, true],
    ["completo", "1", "baixo", true, false],
    ["ambos", "1", "alto", false, true],
    ["ambos", "0", "baixo", true, false],
    ["ambos", null, "medio", true, true],
    ["ambos", null, "medio", false, false],
  ];
  for (const [tipo, choice, quality, touch, wanted] of cases) {
    assetPackage.tipo = tipo;
    stored(choice);
    expect(decideLightModels(quality, touch)).toBe(wanted);
  }
  lightModels.on = true;
  expect(lightAssetPath("assets/models/hatchet.glb")).toBe("assets/leve/models/hatchet.glb");
  // Animation clips keep their path even while the light copies are in use.
  expect(lightAssetPath("assets/rig/anims_ride.glb")).toBe("assets/rig/anims_ride.glb");
});
