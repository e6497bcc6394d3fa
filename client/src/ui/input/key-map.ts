import type { ItemType } from "../../data/types";
import type { PanelMode } from "../types";

/** What every key does, as plain rules. `keyboard.ts` carries them out. */

/** Labels of the hotbar's slots; the hotbar has as many slots as there are labels. */
export const HOTBAR_KEYS = ["1", "2", "3", "4", "5", "6", "7", "8", "9", "0", "-", "="] as const;

/** Key code to hotbar slot. */
export const HOTBAR_KEY_CODES: ReadonlyMap<string, number> = new Map([
  ...[1, 2, 3, 4, 5, 6, 7, 8, 9].map((digit) => [`Digit${digit}`, digit - 1] as const),
  ["Digit0", 9],
  ["Minus", 10],
  ["Equal", 11],
]);

/** Item types that a hotbar slot can hold. */
export const HOTBAR_ITEM_TYPES: readonly ItemType[] = ["food", "potion", "bandage", "throw", "scroll", "pet"];

const MOVE_KEYS = {
  left: ["KeyA", "ArrowLeft"],
  right: ["KeyD", "ArrowRight"],
  up: ["KeyW", "ArrowUp"],
  down: ["KeyS", "ArrowDown"],
};

/** Keys that still act while a panel other than the chat is open. */
export const PANEL_PASS_KEYS: ReadonlySet<string> = new Set([
  ...Object.values(MOVE_KEYS).flat(),
  ...["Space", "KeyQ", "ShiftLeft", "ShiftRight", "Tab", "KeyR", "KeyX", "KeyC", "KeyV", "KeyH"],
  ...HOTBAR_KEY_CODES.keys(),
]);

const PANEL_KEYS: ReadonlyMap<string, PanelMode> = new Map([
  ["KeyB", "book"],
  ["KeyP", "pets"],
  ["KeyI", "inv"],
  ["KeyK", "skills"],
  ["KeyM", "mundi"],
]);

/** Keys that call one operation of the game at each press. */
const ACTION_KEYS = {
  KeyR: "toggleMount",
  KeyX: "swapWeapon",
  KeyC: "eatBest",
  KeyV: "bandageKey",
  KeyF: "skinNearest",
  KeyH: "tryHide",
  KeyE: "interact",
  KeyQ: "quickPotion",
  ShiftLeft: "dodge",
  ShiftRight: "dodge",
} as const;

export type KeyAct =
  | { do: "close" | "dropTarget" | "lootAll" | "skinOpen" | "war" | "nextTarget" | "previousTarget" }
  | { do: (typeof ACTION_KEYS)[keyof typeof ACTION_KEYS] }
  | { do: "open"; mode: PanelMode }
  | { do: "slot"; slot: number };

export interface KeyPress {
  code: string;
  repeat: boolean;
  shift: boolean;
  /** Ctrl, Alt or Meta is held: the key belongs to the browser. */
  command: boolean;
  /** The key is typed into a field. */
  typing: boolean;
}

export interface KeyState {
  /** Whether a game runs. */
  game: boolean;
  panel: PanelMode | null;
  hasTarget: boolean;
  /** The option that makes Space a switch. */
  warMode: boolean;
}

export interface KeyResult {
  act: KeyAct | null;
  /** The key counts as held from now on. */
  hold: boolean;
  /** The page must not see it: no scrolling, no change of focus. */
  keep: boolean;
}

const IGNORED: KeyResult = { act: null, hold: false, keep: false };
const once = (act: KeyAct | null, keep = false): KeyResult => ({ act, hold: false, keep });

function pressAct({ code, shift }: KeyPress, { warMode }: KeyState): KeyAct | null {
  const slot = HOTBAR_KEY_CODES.get(code);
  if (slot !== undefined) return { do: "slot", slot };
  if (code === "Space") return warMode ? { do: "war" } : null;
  if (code === "Tab") return { do: shift ? "previousTarget" : "nextTarget" };
  const mode = PANEL_KEYS.get(code);
  if (mode) return { do: "open", mode };
  return Object.hasOwn(ACTION_KEYS, code) ? { do: ACTION_KEYS[code as keyof typeof ACTION_KEYS] } : null;
}

/** What a key that goes down does now. */
export function keyDown(press: KeyPress, state: KeyState): KeyResult {
  const { code, repeat } = press;
  const { panel } = state;
  if (!state.game) return IGNORED;
  if (panel === "chat") return code === "Escape" ? once({ do: "close" }) : IGNORED;
  if (press.typing || press.command) return IGNORED;
  if (code === "Enter" || code === "NumpadEnter") return once({ do: "open", mode: "chat" }, true);
  if (code === "Escape") {
    if (panel) return once({ do: "close" });
    return state.hasTarget ? once({ do: "dropTarget" }) : IGNORED;
  }
  const keep = code === "Tab" || code === "Space";
  if (panel) {
    if (PANEL_KEYS.has(code)) return once(repeat ? null : { do: "close" });
    if (code === "KeyE") return once(panel === "loot" && !repeat ? { do: "lootAll" } : null);
    if (code === "KeyF") return once(repeat ? null : { do: "skinOpen" });
    if (!PANEL_PASS_KEYS.has(code)) return IGNORED;
  }
  return { act: repeat ? null : pressAct(press, state), hold: true, keep };
}

/** Direction of the held movement keys, of length 1 or 0. +x is right, +z down the screen. */
function heldDirection(keys: ReadonlySet<string>): { x: number; z: number } {
  const held = (codes: readonly string[]): number => (codes.some((code) => keys.has(code)) ? 1 : 0);
  const x = held(MOVE_KEYS.right) - held(MOVE_KEYS.left);
  const z = held(MOVE_KEYS.down) - held(MOVE_KEYS.up);
  const length = Math.hypot(x, z) || 1;
  return { x: x / length, z: z / length };
}

export interface Held {
  keys: ReadonlySet<string>;
  /** The running drag on the joystick. */
  stick: { x: number; z: number } | null;
  /** The attack button is held. */
  attack: boolean;
}

/** Movement and attack that all held controls ask for together: keys before the joystick, any of them attacks. */
export function heldInput(
  held: Held,
  war: { option: boolean; on: boolean },
): { jx: number; jz: number; attack: boolean } {
  const keys = heldDirection(held.keys);
  const { x, z } = keys.x || keys.z || !held.stick ? keys : held.stick;
  return { jx: x, jz: z, attack: war.on || asksAttack(held, war.option) };
}

/** With the war-mode option the same controls are a switch, and nothing is held. */
export const asksAttack = ({ keys, attack }: Held, warOption: boolean): boolean =>
  !warOption && (attack || keys.has("Space"));
