/** Whether the primary pointer is a finger. False when the page cannot tell, and in Node. */
export function coarsePointer(): boolean {
  try {
    return matchMedia("(pointer: coarse)").matches;
  } catch {
    return false;
  }
}

export const finePointer = (): boolean => !coarsePointer();

/** What to tell a player: nobody who plays with a finger reads of keys. */
export const byPointer = (keys: string, finger: string): string => (coarsePointer() ? finger : keys);

/** Whether the device has any touch screen at all. */
export const touchDevice = (): boolean => typeof navigator !== "undefined" && (navigator.maxTouchPoints ?? 0) > 0;
