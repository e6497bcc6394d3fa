/*
 * Checks each shape of a blow with bodies placed just inside and just outside its edges. Each row
 * builds or reuses an area, asks it about one body and compares the answer.
 */
import { expect, test } from "vitest";
import { type Area, type Body, circle, cone, line, ring } from "./areas";

/** Looking south (+z) from the origin, unless said otherwise. */
const O = { x: 0, z: 0 };
/**
 * Without a radius the body counts as 0.5 m, so the sweep of 3.5 m ends at 4 m and the thrust of
 * 5.5 m at 6 m.
 */
const at = (x: number, z: number, radius?: number): Body => ({ pos: { x, z }, radius });

/**
 * A cosine of 0.5 means 60° to either side: (2, 1.2) gives about 0.51 and is struck, (2, 1.1)
 * gives about 0.48 and is not.
 */
const FAN = cone(O, 0, 3.5, 0.5, 0.9);
const THRUST = line(O, 0, { from: -0.3, to: 5.5, width: 0.75 });
const QUAKE = circle({ x: 0, z: 0.9 }, 3.8);
/**
 * A blunt end leaves out the body's radius, so 16 m is the limit for its middle.
 */
const ARROW = line(O, 0, { from: 0.5, to: 16, width: 0.8, blunt: true });

test.each<[string, Area, Body, boolean]>([
  ["a sweep reaches a body's edge", FAN, at(0, 3.9), true],
  ["and no farther", FAN, at(0, 4.1), false],
  ["60° to the side", FAN, at(2, 1.2), true],
  ["beyond", FAN, at(2, 1.1), false],
  ["not behind", FAN, at(0, -2), false],
  ["unless it is upon him", FAN, at(0, -0.8), true],
  ["or on the same point", FAN, at(0, 0), true],
  ["a sweep turns with whoever strikes", cone(O, Math.PI / 2, 3.5, 0.5, 0.9), at(3, 0), true],
  ["a thrust runs through the far one", THRUST, at(0, 5.9), true],
  ["but ends", THRUST, at(0, 6.1), false],
  ["a bear beside the line is wide", THRUST, at(1.4, 3, 0.7), true],
  ["a wolf is not", THRUST, at(1.4, 3), false],
  ["a thrust to the east", line(O, Math.PI / 2, { from: -0.3, to: 5.5, width: 0.75 }), at(4, 0.2), true],
  ["the ground shakes before the hammer", QUAKE, at(0, 5.1), true],
  ["less behind it", QUAKE, at(0, -3.5), false],
  ["an arrow flies on", ARROW, at(0, 15.9), true],
  ["and comes to rest", ARROW, at(0, 16.1), false],
  ["an arrow does not touch whoever holds the bow", ARROW, at(0, 0.4), false],
  ["a ring on the ground counts feet, not shoulders", ring(O, 5.5), at(0, 5.5, 3), true],
  ["one step outside is safe", ring(O, 5.5), at(0, 5.51, 3), false],
])("%s", (_, area, body, struck) => {
  expect(area(body)).toBe(struck);
});
