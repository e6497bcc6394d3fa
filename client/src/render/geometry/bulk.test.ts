/*
 * Builds simple solids with their feet near the ground and checks two decisions about cover:
 * whether a thing is thick and full enough to hide somebody, and which building a loose piece
 * belongs to. The first is read from the returned measures, the second from the attributes written
 * onto the pieces.
 */
import { BoxGeometry, type BufferGeometry, ConeGeometry, CylinderGeometry, PlaneGeometry } from "three";
import { expect, it } from "vitest";
import { noteBodies } from "./bodies";
import { bulkOf, FLATTENED } from "./bulk";
import { plainPart } from "./merge";

const pole = (r: number, high: number, x = 0): BufferGeometry =>
  new CylinderGeometry(r, r, high, 10, 4).translate(x, high / 2, 0);

it.each<[string, BufferGeometry[], boolean, number]>([
  ["a post", [pole(0.12, 3)], false, 1],
  ["a rack of posts", [-1.5, -0.5, 0.5, 1.5].map((x) => pole(0.08, 2.4, x)), false, 1],
  ["an old trunk", [pole(0.5, 9)], true, 1],
  ["a tree's crown", [pole(0.2, 3), new ConeGeometry(2, 4, 12, 4).translate(0, 5, 0)], true, 1],
  ["a haystack", [new ConeGeometry(1.6, 3.2, 12, 6).translate(0, 1.6, 0)], true, FLATTENED],
  ["a rug", [new PlaneGeometry(3, 3).rotateX(-Math.PI / 2)], false, 1],
])("knows whether somebody can hide behind %s", (_, shapes, hides, rest) => {
  const bulk = bulkOf(
    shapes.map((shape) => [shape]),
    1,
  );
  // A width of 0 is how a thing says that it hides nobody.
  expect(bulk.wide > 0).toBe(hides);
  expect(bulk.rest).toBe(rest);
});

it("tells a house's roof, sign and beams from the neighbour's, and from the yard", () => {
  const box = (w: number, h: number, d: number, x: number, y: number): BufferGeometry =>
    plainPart(new BoxGeometry(w, h, d).translate(x, y, 0));
  const yard = box(20, 0.1, 20, 5, 0);
  // The roof, 3.8 by 3.3 in half measures, is the largest piece, so each house is gathered round
  // it. The sign is 3.6 / 4.2 = 0.86 from its own roof, under the limit of 1.35, and the other
  // house's is 7.4 / 4.2 = 1.76 away.
  const houses = [0, 11].map((x) => [
    box(7, 3, 6, x, 1.5),
    box(7.6, 2, 6.6, x, 4),
    box(0.6, 0.6, 0.1, x + 3.6, 2.5),
    box(0.2, 3, 0.2, x - 3.4, 1.5),
  ]);
  noteBodies([yard, ...houses.flat()]);
  const footOf = (piece: BufferGeometry): number => piece.getAttribute("foot").getX(0);
  expect(houses.map((pieces) => pieces.map((piece) => Math.round(footOf(piece))))).toEqual([
    [0, 0, 0, 0],
    [11, 11, 11, 11],
  ]);
  expect(yard.getAttribute("bulk").getY(0)).toBe(0);
  expect(houses[0]![2]!.getAttribute("bulk").getY(0)).toBeCloseTo(5 / 25.5, 2);
});
