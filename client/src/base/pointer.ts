/** Whether the primary pointer is a finger. False when the page cannot tell, and in Node. */
export function coarsePointer(): boolean {
  try {
    return matchMedia("(pointer: coarse)").matches;
  } catch {
    return false;
  }
}

export const finePointer = (): boolean => !coarsePointer();

/** Whether the device has any touch screen at all. */
export const touchDevice = (): boolean => typeof navigator !== "undefined" && (navigator.maxTouchPoints ?? 0) > 0;
