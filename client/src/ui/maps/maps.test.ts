import { expect, test } from "vitest";
import { GATES } from "../../world/rules/gate-table";
import { REGIONS } from "../../world/terrain/frames";
import { drawGateMarkers, type GateInteractable, placeGate } from "./gate-marks";
import { insideSquare, projection, VALLEY_SQUARE } from "./projection";
import { gatesTaken, nameLandmarks } from "./region-map";

const RIM = { cx: 75, cy: 75, r: 60 };

test.each([
  ["inside the rim", [100, 75], { x: 100, y: 75, angle: null }],
  ["on the rim", [135, 75], { x: 135, y: 75, angle: null }],
  ["beyond it", [75, 500], { x: 75, y: 135, angle: Math.PI / 2 }],
  ["at the player's feet", [75, 75], { x: 75, y: 75, angle: null }],
] as const)("a gate %s", (_, point, wanted) => {
  // The point exactly on the rim, 60 px from the middle, still counts as inside and gets no angle.
  // The far one lies straight below, so it keeps x = 75 and lands at y = 75 + 60 = 135.
  const got = placeGate(point, RIM);
  expect(got.x).toBeCloseTo(wanted.x);
  expect(got.y).toBeCloseTo(wanted.y);
  expect(got.angle).toBe(wanted.angle);
});

test("maps have north up, and their middle in the middle", () => {
  const square = { cx: 2000, cz: 0, half: 240 };
  const project = projection(square, 512);
  expect(project(2000, 0)).toEqual([256, 256]);
  expect(project(1760, 240)).toEqual([0, 512]);
  // The border itself is outside: 2240 - 2000 equals the half side of 240, and the comparison is
  // strict.
  expect([insideSquare(square, 2239, 0), insideSquare(square, 2240, 0)]).toEqual([true, false]);
});

test("on every region's map each gate and its name are seen whole", () => {
  const size = 512;
  const font = 21; // as large as a phone needs it
  for (const [area, gates] of Object.entries(GATES)) {
    const frame = REGIONS[area];
    if (!frame) continue;
    const names: { text: string; x: number; y: number; half: number }[] = [];
    const measureText = (text: string) => ({ width: 0.5 * font * text.length });
    // The extra 6 px are half of the plate's margin, so `half` reaches to the edge of the plate
    // and not of the letters.
    const fillText = (text: string, x: number, y: number) =>
      names.push({ text, x, y, half: measureText(text).width / 2 + 6 });
    const known: Record<string, unknown> = { measureText, fillText, font: "" };
    // Settings such as `font` land in `known` and can be read back, which the plate's height
    // relies on. Anything unknown answers with a function that does nothing.
    const ctx = new Proxy(known, { get: (target, key) => target[String(key)] ?? (() => {}) });
    // The table's places are relative to the region's middle, while the projection expects world
    // coordinates.
    const things = gates.map(({ to, x, z, portal }) => ({ gate: to, x: frame.cx + x, z: frame.cz + z, portal }));
    const marks = drawGateMarkers(
      ctx as unknown as CanvasRenderingContext2D,
      things as unknown as GateInteractable[],
      projection(frame, size),
      { size: 13, full: true, above: true, plate: true, W: size, H: size, font: `700 ${font}px serif` },
    );
    expect(names).toHaveLength(gates.length);
    for (const { text, x, y, half } of names)
      for (const mark of marks) {
        // A plate is 21 + 8 = 29 px high, so it reaches font / 2 + 4 = 14.5 px up and down. A
        // gate's own arch is left out.
        const hidden = mark.name !== text && Math.abs(mark.x - x) < half && Math.abs(mark.y - y) < font / 2 + 4;
        expect(hidden, `${area}: ${text} lies over the gate ${mark.name}`).toBe(false);
      }
    for (const [i, a] of names.entries())
      for (const b of names.slice(i + 1)) {
        const apart = Math.abs(a.x - b.x) >= a.half + b.half || Math.abs(a.y - b.y) >= font + 8;
        expect(apart, `${area}: ${a.text}, ${b.text}`).toBe(true);
      }
  }
});

test.each([
  ["a phone", 245, 21],
  ["a desktop", 512, 18],
])("on %s every place of the valley has its name, and no gate or pin lies on it", (_, shown, font) => {
  const names: { text: string; x: number; y: number; half: number; size: number }[] = [];
  const known: Record<string, unknown> = { font: "", canvas: { width: 512, clientWidth: shown } };
  // Read at each call, because the gates and the landmarks set different fonts on the same
  // context.
  const size = () => Number(/(\d+)px/.exec(String(known["font"]))?.[1]);
  const measureText = (text: string) => ({ width: 0.46 * size() * text.length });
  const fillText = (text: string, x: number, y: number) =>
    names.push({ text, x, y, half: measureText(text).width / 2, size: size() });
  const ctx = new Proxy(known, {
    get: (target, key) => ({ measureText, fillText })[String(key)] ?? target[String(key)] ?? (() => {}),
    set: (target, key, value) => Reflect.set(target, key, value),
  }) as unknown as CanvasRenderingContext2D;
  const project = projection(VALLEY_SQUARE, 512);
  const gates = GATES["vale"]!.map(({ to, x, z, portal }) => ({ gate: to, x, z, portal }));
  const options = { size: 13, full: true, above: true, plate: true, W: 512, H: 512, font: `700 ${font}px serif` };
  const marks = drawGateMarkers(ctx, gates as unknown as GateInteractable[], project, options);
  // Drops the gates' names, so that only those of the landmarks are judged. The array is emptied
  // in place, since `fillText` keeps adding to it.
  names.length = 0;
  const [x, y] = project(60, 125);
  // The second box is a pin as `drawPins` reports it, 20 px wide and from 26 px above its tip to 2
  // px below.
  const taken = [...gatesTaken(marks, font + 10), { left: x - 10, right: x + 10, top: y - 26, bottom: y + 2 }];
  nameLandmarks(ctx, project, taken);
  expect(names.map(({ text }) => text)).toContain("Montes de Ferro");
  // Six landmarks and the fields.
  expect(names).toHaveLength(7);
  // The text stands on its baseline: letters rise about 0.7 of the size above it and hang 0.2
  // below.
  const boxes = names.map((name) => ({ ...name, top: name.y - 0.7 * name.size, bottom: name.y + 0.2 * name.size }));
  for (const [i, name] of boxes.entries()) {
    const others = boxes
      .slice(i + 1)
      .map(({ x: at, half, top, bottom }) => ({ left: at - half, right: at + half, top, bottom }));
    for (const { left, right, top, bottom } of [...taken, ...others])
      expect(
        name.x + name.half > left && name.x - name.half < right && name.bottom > top && name.top < bottom,
        name.text,
      ).toBe(false);
  }
});
