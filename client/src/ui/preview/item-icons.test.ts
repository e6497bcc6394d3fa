/*
 * Checks how items come by their pictures: the list of painted files, the variants that recolour a
 * base model, the models themselves and the background loop that draws what is missing. The model
 * tests run on the real ITEMS table, so a new item is covered as soon as it has an entry. The loop
 * is tested with a stand-alone icon record and a fake `build`, so nothing is rendered there.
 */
import { Box3, MeshStandardMaterial } from "three";
import { beforeAll, describe, expect, it, vi } from "vitest";
import { ITEMS, TIERS } from "../../data";
import { initBareModels } from "../../models/testing";
import { itemPictures, PICTURE_FAMILIES, readPictureList } from "../icons/picture-set";
import { drawMissingIcons } from "./icon-maker";
import { type IconVariant, iconVariant } from "./icon-variants";
import { itemObject } from "./item-models";

describe("the list of pictures", () => {
  it.each([
    [{ ids: ["pao", 7, "mel"] }, ["pao", "mel"]],
    [{ ids: "pao" }, null],
    [null, null],
    ["", null],
  ])("reads %o", (told, ids) => expect(readPictureList(told) && [...readPictureList(told)!]).toEqual(ids));

  it("gives an item its own picture before a borrowed one", () => {
    // Here carta_regiao has no file of its own and borrows that of mapa_2, while carta_local is in
    // the set and keeps its own.
    const borrowed = itemPictures(new Set(["mapa_2", "carta_local"]));
    expect(borrowed["carta_regiao"]).toBe("assets/icones/mapa_2.webp");
    expect(borrowed["carta_local"]).toBe("assets/icones/carta_local.webp");
    expect(borrowed["pao"]).toBeUndefined();
  });

  it("knows every picture of a whole set, each once", () => {
    const keys = Object.values(PICTURE_FAMILIES).flatMap((family) => family());
    expect(new Set(keys).size).toBe(keys.length);
    expect(PICTURE_FAMILIES.animals()).toHaveLength(25);
  });
});

// An id without a tier suffix, such as picareta, is no variant. The constructor row guards against
// a name inherited from Object.prototype passing for an item.
it.each<[string, IconVariant | null]>([
  ["picareta_3", { base: "picareta", color: null, k: 0.45 }],
  ["grimorio_3", { base: "grimorio", color: TIERS[3]!.color, k: 0.45 }],
  ["serrote_2", { base: "serrote", color: null, k: 0.45 }],
  ["tabua_ebano", { base: "tabua", color: 0x3a2a26, k: 0.75 }],
  ["truta", { base: "peixe", color: 0xc0a8b8, k: 0.8 }],
  ["esturjao", { base: "peixe_grande", color: 0x5a6470, k: 0.8 }],
  ["picareta", null],
  ["constructor", null],
])("%s is drawn as a variant of %o", (id, variant) => expect(iconVariant(id)).toEqual(variant));

describe("item models", () => {
  beforeAll(initBareModels);

  it("have a body, and only things without a form of their own have none", () => {
    const material = new MeshStandardMaterial();
    const without: string[] = [];
    for (const id of Object.keys(ITEMS)) {
      const object = itemObject(id, material);
      if (!object) {
        without.push(id);
        continue;
      }
      // A Box3 around nothing keeps infinite corners, so the finite check fails for a group
      // without geometry as well as for broken vertices.
      const { min, max } = new Box3().setFromObject(object);
      expect(Number.isFinite(min.x + min.y + min.z) && max.y > min.y, id).toBe(true);
    }
    expect(without).toEqual(expect.arrayContaining(["punhos", "farinha", "semente_trigo", "carta_local"]));
    expect(without).not.toEqual(expect.arrayContaining(["serrote_2"]));
    expect(without.length).toBeLessThan(70);
  });
});

// The sequence is osso, which throws, then pao, then the remaining ids in ITEMS order. The doubled
// osso and the unknown nada drop out of the wanted list. Four builds stay below the six after
// which `wanted` is asked again.
it("draws what is missing, the wanted first, goes on after a broken one and shares a circle's scroll", async () => {
  vi.useFakeTimers();
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  const icons: Record<string, string> = Object.fromEntries(Object.keys(ITEMS).map((id) => [id, "ready"]));
  for (const id of ["pao", "osso", "perg_curar", "perg_desajeitar", "tora"]) delete icons[id];
  const built: string[] = [];
  const build = (id: string): void => {
    built.push(id);
    if (id === "osso") throw new Error("broken");
    icons[id] = `drawn ${id}`;
  };
  const told: string[] = [];
  // Fake timers must be in place before this call, because the loop sets its first pause while
  // still running synchronously after the first build.
  const done = drawMissingIcons(
    () => icons,
    build,
    (id) => told.push(id),
    () => ["osso", "nada", "osso", "pao"],
  );
  await vi.runAllTimersAsync();
  await done;
  vi.useRealTimers();
  expect(built.slice(0, 2)).toEqual(["osso", "pao"]);
  expect(built.filter((id) => id.startsWith("perg_"))).toHaveLength(1);
  expect(told.toSorted()).toEqual(["osso", "pao", "perg_curar", "perg_desajeitar", "tora"]);
  expect(icons["perg_curar"]).toBe(icons["perg_desajeitar"]);
  expect(warn).toHaveBeenCalledWith("ícone", "osso", expect.any(Error));
  warn.mockRestore();
});
