/*
 * Plays touches with chosen positions and times against the two rules that decide what a touch
 * means: whether it falls on a place just left, and whether two fingers zoom. Nothing is drawn; a
 * stored callback stands for the picture, and numbers stand for fingers.
 */
import { expect, test } from "vitest";
import { isTooSoon, leavePlace } from "./gone-places";
import { type Finger, Pinch } from "./pinch";

test("the place of a closed window takes no touch until its successor was seen, however late that is drawn", () => {
  let shown = (): void => {};
  // Keeps the callback, so that the test itself decides when the successor is seen.
  leavePlace({ left: 100, right: 300, top: 0, bottom: 200 }, (action) => {
    shown = action;
  });
  const at = (x: number, later: number): boolean =>
    isTooSoon({ clientX: x, clientY: 50, timeStamp: performance.now() + later });
  // A phone that draws one picture a second.
  expect([at(150, 0), at(150, 900), at(400, 0)]).toEqual([true, true, false]);
  shown();
  // Order counts here. The wait still holds 100 ms after the showing and is over at 500; from then
  // on even an earlier time gets through.
  expect([at(150, 100), at(150, 500), at(150, 0)]).toEqual([true, false, false]);
});

/**
 * One height for all fingers, so distances are plain differences in x.
 */
const finger = (x: number, time: number, on: Finger["on"] = "picture"): Finger => ({ x, y: 100, time, on });

test("two fingers zoom: on the picture always, with a thumb or a button only when both come at once", () => {
  const cases: [what: string, first: Finger, second: Finger, walking: boolean, zooms: boolean][] = [
    ["both on the picture, one late", finger(400, 0), finger(600, 900), false, true],
    ["the thumb and a finger at once", finger(50, 0, "stick"), finger(600, 100), false, true],
    ["a tap while a thumb rests there", finger(50, 0, "stick"), finger(600, 400), false, false],
    ["a tap while he walks", finger(50, 0, "stick"), finger(600, 100), true, false],
    ["over the whole page, from a button", finger(50, 0, "stick"), finger(600, 100, "button"), false, true],
    ["a blow as he walks off", finger(50, 0, "stick"), finger(600, 300, "button"), false, false],
  ];
  for (const [what, first, second, walking, zooms] of cases) {
    const pinch = new Pinch();
    pinch.down(1, first, false);
    pinch.down(2, second, walking);
    // With a button this first move is not enough: both fingers must be drawn more than 12 px
    // before the pair begins, so the answer is taken from the second.
    pinch.move(1, first.x + 60, 100);
    // The title stands on both sides to name the case that fails.
    expect([what, pinch.move(2, second.x - 60, 100) !== null]).toEqual([what, zooms]);
  }
});

test("fingers drawn together to half their distance show twice as much; trembling ones and a held button do not", () => {
  const pinch = new Pinch();
  pinch.down(1, finger(100, 0, "stick"), false);
  pinch.down(2, finger(500, 50), false);
  // From 400 px to 395 is within the 12 px of trembling; 200 px then gives 400 / 200 = 2.
  expect(pinch.move(2, 495, 100)).toBeNull();
  expect(pinch.zoomed).toBe(false);
  expect(pinch.move(2, 300, 100)).toBe(2);
  // The first finger to leave ends the pinch, so the second ends nothing. `zoomed` outlasts both,
  // until another pair begins.
  expect([pinch.up(1), pinch.up(2), pinch.zoomed]).toEqual([true, false, true]);

  pinch.down(1, finger(100, 0, "stick"), false);
  pinch.down(2, finger(500, 50, "button"), false);
  // The thumb went 50 px, the finger on the button only 2, so no pair begins.
  expect([pinch.move(1, 150, 100), pinch.move(2, 502, 100), pinch.on]).toEqual([null, null, false]);
  // Now 20 px would do, but 4950 ms after the press is past the 600 allowed.
  expect(pinch.move(2, 520, 100, 5000)).toBeNull();
});
