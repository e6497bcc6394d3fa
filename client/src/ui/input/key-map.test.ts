/*
 * Checks the key rules as plain functions, without a page or a game. The first table sends single
 * key presses through `keyDown` and compares the act that comes back; the test after it looks at
 * the hold and keep flags, which that table leaves out. The last table gives `heldInput` sets of
 * held keys, a joystick drag, the button and the war settings, and compares direction and attack.
 */
import { expect, test } from "vitest";
import { heldInput, type KeyAct, type KeyPress, type KeyState, keyDown } from "./key-map";

/**
 * The ground state: a game runs, nothing is open or targeted, Space is no switch. A case names
 * only the fields in which it differs.
 */
const STATE: KeyState = { game: true, panel: null, hasTarget: false, warMode: false };

/**
 * An act of null says only that nothing happens at the press. The key may still count as held:
 * Space without war mode gives null here, yet it attacks through `heldInput`.
 */
const CASES: [what: string, code: string, state: Partial<KeyState>, press: Partial<KeyPress>, act: KeyAct | null][] = [
  ["nothing before a game", "KeyI", { game: false }, {}, null],
  ["the chat keeps its letters", "KeyI", { panel: "chat" }, {}, null],
  ["and closes with Escape", "Escape", { panel: "chat" }, { typing: true }, { do: "close" }],
  ["a field keeps its letters", "KeyI", { panel: "mail" }, { typing: true }, null],
  ["the browser keeps its commands", "KeyR", {}, { command: true }, null],
  ["Enter opens the chat, over a panel too", "Enter", { panel: "inv" }, {}, { do: "open", mode: "chat" }],
  ["Escape closes a panel before it drops a target", "Escape", { panel: "inv", hasTarget: true }, {}, { do: "close" }],
  ["Escape drops the target", "Escape", { hasTarget: true }, {}, { do: "dropTarget" }],
  ["Escape with neither", "Escape", {}, {}, null],
  ["a panel's key opens it", "KeyM", {}, {}, { do: "open", mode: "mundi" }],
  ["any panel's key closes the open one", "KeyK", { panel: "inv" }, {}, { do: "close" }],
  ["a held key does not close what it opened", "KeyI", { panel: "inv" }, { repeat: true }, null],
  ["E interacts", "KeyE", {}, {}, { do: "interact" }],
  ["E loots", "KeyE", { panel: "loot" }, {}, { do: "lootAll" }],
  ["E does nothing under other panels", "KeyE", { panel: "inv" }, {}, null],
  ["F skins the open corpse", "KeyF", { panel: "loot" }, {}, { do: "skinOpen" }],
  ["Q drinks under a panel", "KeyQ", { panel: "inv" }, {}, { do: "quickPotion" }],
  ["an unknown key under a panel", "KeyZ", { panel: "inv" }, {}, null],
  ["7 is slot 6", "Digit7", {}, {}, { do: "slot", slot: 6 }],
  ["0 is slot 9", "Digit0", {}, {}, { do: "slot", slot: 9 }],
  ["minus is slot 10", "Minus", { panel: "inv" }, {}, { do: "slot", slot: 10 }],
  ["a held key acts once", "Digit7", {}, { repeat: true }, null],
  ["Tab", "Tab", {}, {}, { do: "nextTarget" }],
  ["Tab with Shift", "Tab", {}, { shift: true }, { do: "previousTarget" }],
  ["Space is held", "Space", {}, {}, null],
  ["Space is a switch in war mode", "Space", { warMode: true }, {}, { do: "war" }],
];

test.each(CASES)("keys: %s", (_, code, state, press, act) => {
  // The spread comes last, so that what a case names wins over these defaults.
  const full = { code, repeat: false, shift: false, command: false, typing: false, ...press };
  expect(keyDown(full, { ...STATE, ...state }).act).toEqual(act);
});

// W gets past an open panel because it stands in `PANEL_PASS_KEYS`. A key typed into a field
// returns before that, so writing a W does not start a walk.
test("movement keys and Space are held, under a panel too, and Space never scrolls the page", () => {
  const press = { code: "KeyW", repeat: false, shift: false, command: false, typing: false };
  expect(keyDown(press, { ...STATE, panel: "inv" })).toMatchObject({ hold: true, keep: false });
  expect(keyDown({ ...press, code: "Space" }, STATE)).toMatchObject({ hold: true, keep: true });
  expect(keyDown({ ...press, typing: true }, STATE).hold).toBe(false);
});

/**
 * D and W together give x = 1 and z = -1, of length √2; divided by it, each part is 0.707 in size.
 */
const D = Math.SQRT1_2;
/**
 * Two different sizes and signs, so that swapped axes or a lost sign would show.
 */
const stick = { x: 0.5, z: -0.25 };

// After the title come the held keys, the drag, the attack button, the war settings that differ
// from off, and the wanted input.
test.each([
  ["a diagonal has length 1", ["KeyD", "KeyW"], null, false, {}, { jx: D, jz: -D, attack: false }],
  ["opposite keys cancel", ["KeyA", "ArrowRight"], null, false, {}, { jx: 0, jz: 0, attack: false }],
  ["the joystick goes on under another key", ["KeyQ"], stick, false, {}, { jx: 0.5, jz: -0.25, attack: false }],
  ["a movement key comes first", ["KeyA"], stick, false, {}, { jx: -1, jz: 0, attack: false }],
  ["the button attacks while a key moves", ["KeyA"], null, true, {}, { jx: -1, jz: 0, attack: true }],
  ["Space attacks after the button was let go", ["Space"], null, false, {}, { jx: 0, jz: 0, attack: true }],
  ["with the option nothing is held", ["Space"], null, true, { option: true }, { jx: 0, jz: 0, attack: false }],
  ["war mode attacks by itself", [], null, false, { option: true, on: true }, { jx: 0, jz: 0, attack: true }],
] as const)("held: %s", (_, keys, drag, attack, war, wanted) => {
  const got = heldInput({ keys: new Set(keys), stick: drag, attack }, { option: false, on: false, ...war });
  expect(got.attack).toBe(wanted.attack);
  // Close, not equal: 1 divided by a computed √2 need not match the constant to the last digit.
  expect(got.jx).toBeCloseTo(wanted.jx);
  expect(got.jz).toBeCloseTo(wanted.jz);
});
