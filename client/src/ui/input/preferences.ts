import { coarsePointer } from "../../base/pointer";
import { readStored, writeStored } from "../../base/storage";

/** Choices of this device about joystick and vibration. */

const JOYSTICK_KEY = "tessmar_joy";
const VIBRATION_KEY = "tessmar_vibra";

/** Holds for this page also where nothing can be stored. */
let joystick: boolean | null = null;

/** Until the player chooses, the joystick is for fingers. */
export function joystickOn(): boolean {
  const stored = readStored(JOYSTICK_KEY);
  return stored === null ? (joystick ?? coarsePointer()) : stored === "1";
}

export function setJoystick(on: boolean): void {
  joystick = writeStored(JOYSTICK_KEY, on ? "1" : "0") ? null : on;
}

/** The phone shell around the page, when there is one. It vibrates on a long touch by itself. */
interface PhoneShell {
  vibracaoLigada?(): boolean;
  vibracao?(on: boolean): void;
}

const shell = (): PhoneShell | undefined =>
  typeof window === "undefined" ? undefined : (window as { TessmarNativo?: PhoneShell }).TessmarNativo;

export function vibrationOn(): boolean {
  try {
    const answer = shell()?.vibracaoLigada?.();
    if (answer !== undefined) return answer;
  } catch {
    return true;
  }
  return readStored(VIBRATION_KEY) !== "0";
}

/** Takes the page's vibration away, or gives it back. */
export function applyVibration(on: boolean): void {
  if (typeof navigator === "undefined" || !("vibrate" in navigator)) return;
  try {
    // The own property hides the browser's function, which stays on the prototype.
    if (on) delete (navigator as Partial<Navigator>).vibrate;
    else Object.defineProperty(navigator, "vibrate", { value: () => false, configurable: true, writable: true });
  } catch {
    // Such a browser keeps its vibration.
  }
}

export function setVibration(on: boolean): void {
  writeStored(VIBRATION_KEY, on ? "1" : "0");
  try {
    shell()?.vibracao?.(on);
  } catch {
    // The shell keeps its own setting.
  }
  applyVibration(on);
}

applyVibration(vibrationOn());
