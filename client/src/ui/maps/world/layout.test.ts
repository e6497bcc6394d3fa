import { expect, test } from "vitest";
import { GATES } from "../../../world/rules/gate-table";
import { worldGraph } from "../../../world/rules/world-graph";
import { besideSign, furniture, type TextBox } from "./labels";
import { hitArea, layoutWorld, playerSpot } from "./layout";

/** Letters of one width are enough to see whether texts meet. */
const measure = (text: string, font: string): number => text.length * 0.5 * Number(/(\d+(?:\.\d+)?)px/.exec(font)?.[1]);

/**
 * Strict comparisons let boxes that merely share an edge pass as apart.
 */
const meet = (a: TextBox, b: TextBox): boolean =>
  a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;

/**
 * Only the first size is at most 260 high, so it alone gets the layout's smaller top margin of 16
 * instead of 30.
 */
const SIZES = [
  [480, 250],
  [610, 298],
  [683, 331],
  [760, 608],
  [1100, 640],
] as const;

test.each(SIZES)("at %i × %i nothing covers a text, and taps find their area", (W, H) => {
  const graph = worldGraph();
  // Both states are laid out anew, since what is known is passed into the text placement.
  for (const all of [false, true]) {
    const layout = layoutWorld(graph, (id) => all || id === "vale", W, H, measure);
    const clashes: string[] = [];
    layout.nodes.forEach(({ node, label }, i) => {
      for (const other of layout.nodes.slice(i + 1))
        if (meet(label, other.label)) clashes.push(`${node.id}/${other.node.id}`);
      for (const box of furniture(layout.scale)) if (meet(label, box)) clashes.push(`${node.id}/sheet`);
    });
    expect(clashes, all ? "all known" : "new player").toEqual([]);
    // A tap in the corner must find nothing, not even through the wider reach of doors.
    expect(hitArea(layout.hits, 3, 3)).toBeNull();
    for (const { node, x, y } of layout.nodes) expect(hitArea(layout.hits, x, y)?.id).toBe(node.id);
    for (const { a, b, A, B } of layout.roads) {
      const [from, to] = [layout.by.get(a)!, layout.by.get(b)!];
      const far = Math.hypot(to.x - from.x, to.y - from.y);
      // Cosine between the road's line and the way its end leaves; the sign turns B round, as it
      // leaves against the line. With `to` straight right of `from`, A = (1, 0) and B = (-1, 0)
      // both give 1. Above 0.3 means within about 72 degrees.
      const cos = (end: typeof A, sign: number) => (sign * ((to.x - from.x) * end.dx + (to.y - from.y) * end.dy)) / far;
      if (!from.node.masm) expect([A.gate, cos(A, 1) > 0.3], `${a}–${b}`).toEqual([true, true]);
      if (!to.node.masm) expect([B.gate, cos(B, -1) > 0.3], `${b}–${a}`).toEqual([true, true]);
    }
  }
  expect(Object.keys(GATES)).toHaveLength(graph.nodes.length);
});

test.each(SIZES)("at %i × %i the player's sign leaves the name and the tier of his land readable", (W, H) => {
  const layout = layoutWorld(worldGraph(), () => true, W, H, measure);
  const { label } = layout.by.get("vale")!;
  for (const z of [-150, -60, 0, 6, 60, 150]) {
    const sign = playerSpot(layout, "vale", { x: 2, z })!;
    for (const { text, font, x, y } of besideSign(label, sign, 8, measure).lines) {
      const aside = Math.abs(x - sign.x) - measure(text, font) / 2;
      // One way of being clear is enough: more than 5 px aside, or wholly above or below. With the
      // sign at y 100, a line at y 92 or less, or 115 or more, passes.
      expect(aside > 5 || y <= sign.y - 8 || y - 7 >= sign.y + 8, `${text}, z ${z}`).toBe(true);
    }
  }
});
