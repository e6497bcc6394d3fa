import { coarsePointer } from "../../base/pointer";
import { readStored, writeStored } from "../../base/storage";

/** Choices of this device about joystick and vibration. */

const JOYSTICK_KEY = "tessmar_joy";
const VIBRATION_KEY = "tessmar_vibra";

/** A choice that holds for this page also where nothing can be stored. */
function deviceChoice(key: string, usual: () => boolean): { on: boolean } {
  let here: boolean | null = null;
  return {
    get on() {
      const stored = readStored(key);
      return stored === null ? (here ?? usual()) : stored !== "0";
    },
    set on(on) {
      here = writeStored(key, on ? "1" : "0") ? null : on;
    },
  };
}

/** Until the player chooses, the joystick is for fingers. */
const joystick = deviceChoice(JOYSTICK_KEY, coarsePointer);
const vibration = deviceChoice(VIBRATION_KEY, () => true);

export const joystickOn = (): boolean => joystick.on;

export function setJoystick(on: boolean): void {
  joystick.on = on;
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
  return vibration.on;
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
  vibration.on = on;
  try {
    shell()?.vibracao?.(on);
  } catch {
    // The shell keeps its own setting.
  }
  applyVibration(on);
}

applyVibration(vibrationOn());
