/*
 * Tests the loading of photographs over baked surfaces without a network or an image decoder:
 * `fetch` answers from the `files` table, and `createImageBitmap` returns a bare object with a
 * width. The loader tests fill `files`, run `loadPhotoTextures` on a fresh `set`, then look at
 * what was replaced, requested and logged. The hooks rebuild this shared state before each test
 * and remove the stubs afterwards. The last test runs `greyDetail` alone on two pixels.
 */
import { DataTexture, type Texture } from "three";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { shipped } from "../../base/shipped";
import type { Quality, TextureSet } from "../types";
import { greyDetail, loadPhotoTextures } from "./photo";

/**
 * One object stands for all five surfaces, so `toBe(baked)` proves by identity that an entry was
 * kept.
 */
const baked = { map: new DataTexture(), normalMap: new DataTexture() };
const files: Record<string, string> = {};
let set: TextureSet;
let asked: string[];

beforeEach(() => {
  for (const name of Object.keys(files)) delete files[name];
  asked = [];
  shipped.add("assets/polyhaven/manifest.json");
  set = { grass: baked, dirt: baked, rock: baked, plank: baked, atlas: baked } as unknown as TextureSet;
  vi.stubGlobal("fetch", async (url: string) => {
    asked.push(url);
    const text = files[url.replace("assets/polyhaven/", "")];
    return text === undefined ? new Response("<!doctype html>", { status: 404 }) : new Response(text);
  });
  // Width 7 marks a picture decoded without a requested size, so the widths expected below also
  // show that the resizing call succeeded.
  vi.stubGlobal("createImageBitmap", async (blob: Blob, { resizeWidth = 7 }: ImageBitmapOptions) => {
    if ((await blob.text()).startsWith("<")) throw new Error("no picture");
    return { width: resizeWidth };
  });
});

afterEach(() => {
  shipped.clear();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const widthOf = (texture: Texture | null | undefined) => (texture?.image as ImageBitmap | undefined)?.width;

// The last column is `set.hdri`: the first three cases return before it is assigned, while an
// empty list runs to the end and sets null.
it.each<[string, Quality, string | undefined, unknown]>([
  ["on weak devices", "baixo", '{"hdri":"sky.hdr"}', undefined],
  ["without a list", "alto", undefined, undefined],
  ["with a web page in its place", "alto", "<!doctype html>", undefined],
  ["with an empty list", "alto", "{}", null],
])("keeps the baked surfaces %s, without a word", async (_, quality, manifest, sky) => {
  const warn = vi.spyOn(console, "warn");
  if (manifest !== undefined) files["manifest.json"] = manifest;
  expect(await loadPhotoTextures(set, quality)).toBe(0);
  expect([set.grass, set.atlas, set.hdri]).toEqual([baked, baked, sky]);
  expect(asked).toHaveLength(quality === "baixo" ? 0 : 1);
  expect(warn).not.toHaveBeenCalled();
});

it("replaces what loads, keeps what fails, and counts both", async () => {
  const photo = { diff: "d.jpg", nor: "n.jpg", rough: "r.jpg" };
  const textures = {
    dirt: { ...photo, id: "earth" },
    rock: { ...photo, id: "cliff" },
    plank: { ...photo, id: "oak" },
    grass: { ...photo, diff: "gone.jpg", id: "lawn" },
  };
  // One failed picture rejects the whole atlas before any canvas is made, so this test needs no
  // DOM.
  const char = { cloth: photo, leather: photo, metal: { ...photo, diff: "gone.jpg" } };
  Object.assign(files, { "d.jpg": "1", "n.jpg": "2", "r.jpg": "3" });
  files["manifest.json"] = JSON.stringify({ textures, char, hdri: "sky.hdr" });
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  const told: string[] = [];
  // Four entries are listed, and the failed grass counts too.
  expect(await loadPhotoTextures(set, "medio", (text) => told.push(text))).toBe(4);

  expect(set.grass).toBe(baked);
  expect(set.atlas).toBe(baked);
  expect(warn.mock.calls.map(([text]) => text)).toEqual([
    "textura fotográfica indisponível:",
    "atlas fotográfico indisponível",
  ]);
  expect(set.hdri).toBe("assets/polyhaven/sky.hdr");
  expect(told.at(-1)).toBe("Carregando texturas realistas… 100%");
  // Ground is sharper, and only rock among it has a gloss of its own.
  const shown = (["dirt", "rock", "plank"] as const).map((key) => {
    const { map, roughnessMap, photo: id } = set[key];
    return [id, widthOf(map), widthOf(roughnessMap)];
  });
  expect(shown).toEqual([
    ["earth", 1024, undefined],
    ["cliff", 1024, 1024],
    ["oak", 512, 512],
  ]);
});

it("turns a photo into grey detail of a fixed brightness", () => {
  const pixels = new Uint8ClampedArray([200, 40, 40, 255, 40, 200, 40, 255]);
  // The lights are about 0.29 and 0.61, with mean 0.45; moved to 0.8 they become 0.64 and 0.96, so
  // nothing is clamped and the mean holds.
  greyDetail(pixels, 0.8, 1);
  expect(pixels[0]).toBe(pixels[1]);
  expect(pixels[4]).toBeGreaterThan(pixels[0]!);
  expect((pixels[0]! + pixels[4]!) / 2 / 255).toBeCloseTo(0.8, 1);
});
