/*
 * Holds the graph built from the area registry against fixed facts, and its edges against the gate
 * table, which is kept apart from it. The last test changes the shared registry and has to restore
 * it.
 */
import { expect, test } from "vitest";
import { AREA_DEFS, defineArea } from "./areas";
import { GATES, gateTo } from "./gate-table";
import { worldGraph } from "./world-graph";

test("each area has its tier, its law and its kind", () => {
  const { by } = worldGraph();
  const facts = Object.values(by).map(
    ({ id, tier, red, masm }) => `${id} ${tier}${red ? " red" : ""}${masm ? " masm" : ""}`,
  );
  // Sorted, so the order of registration does not matter; a new area on the map needs its line
  // here.
  expect(facts.sort()).toEqual([
    "ash 3",
    "brenhas 2–3",
    "coast 2",
    "covas 1 masm",
    "desfiladeiro 4 red",
    "dungeon 4–5 red masm",
    "ermo 5 red",
    "forja 3 masm",
    "grutas 2 masm",
    "ice 5 red",
    "sepulcro 5 red masm",
    "swamp 4 red",
    "vale 1–2",
    "varga 3",
  ]);
  expect(Object.values(by).flatMap(({ posts }) => posts)).toHaveLength(9);
  expect(by["vale"]!.posts).toEqual([
    { key: "vila", name: "Vila de Aurora", city: true, mestre: "Caravaneiro Anselmo" },
  ]);
});

test("roads join regions by their gates, trails lead to dungeons", () => {
  const { edges, by } = worldGraph();
  expect(edges).toHaveLength(13);
  for (const { a, b, gate } of edges) {
    expect(gate, `${a}–${b}`).toBe(!by[a]!.masm && !by[b]!.masm);
    // A road listed on the map must have a gate in both directions; gateTo passes over portals, so
    // a portal alone does not satisfy this.
    expect([gateTo(a, b), gateTo(b, a)], `${a}–${b}`).not.toContain(undefined);
  }
  // The 13 edges account for 26 spots, one at each end; the total also counts spots that gateTo
  // would skip.
  expect(Object.values(GATES).flat()).toHaveLength(30);
});

test("an area registered later is on the map; one without a place is not", () => {
  // No area has the id "nada", so that link must be dropped and only the one to ice remain.
  const mundi = { x: 6, y: 2, liga: ["ice", "nada"], recursos: "", perigos: "" };
  defineArea({ id: "mundi_teste", name: "Teste", sub: "Tier 5 · área vermelha", seed: 1, mundi });
  // A position that is not finite keeps an area off the map.
  defineArea({ id: "mundi_nada", name: "Nada", sub: "", seed: 1, mundi: { ...mundi, x: Number.NaN } });
  try {
    const { by, edges } = worldGraph();
    expect(by["mundi_teste"]).toMatchObject({ tier: "5", red: true, masm: false });
    expect(edges.filter(({ a }) => a === "mundi_teste")).toEqual([{ a: "mundi_teste", b: "ice", gate: true }]);
    expect(by["mundi_nada"]).toBeUndefined();
  } finally {
    // The registry outlives the test; entries left in it would show up in every later graph.
    delete AREA_DEFS["mundi_teste"];
    delete AREA_DEFS["mundi_nada"];
  }
});
