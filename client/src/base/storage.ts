/**
 * The device's key-value storage, which may be blocked, full or missing (as in Node).
 * Nothing here throws: a failed read is an absent key, a failed write answers false.
 */

/** What this page itself last left under each key; null where it took the key away. */
const leftHere = new Map<string, string | null>();

/** Whether a text found under a key is this page's own work, and not that of another tab. */
export const isOwnText = (key: string, text: string | null): boolean => leftHere.has(key) && leftHere.get(key) === text;

export function readStored(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

export function writeStored(key: string, value: string): boolean {
  try {
    localStorage.setItem(key, value);
    leftHere.set(key, value);
    return true;
  } catch {
    return false;
  }
}

export function removeStored(key: string): boolean {
  try {
    localStorage.removeItem(key);
    leftHere.set(key, null);
    return true;
  } catch {
    return false;
  }
}

/**
 * Asks the browser to keep what the game has stored: some sweep it away when a player stays away for a week. Only where
 * the browser decides by itself; Firefox would ask the player.
 */
export function keepForGood(): void {
  if (/Firefox\//.test(navigator.userAgent)) return;
  navigator.storage?.persist?.().catch(() => {});
}

/** All stored keys that begin with a prefix; none when storage cannot be read. */
export function storedKeys(prefix: string): string[] {
  const keys: string[] = [];
  try {
    for (let i = 0; i < localStorage.length; i++) {
      const key = localStorage.key(i);
      if (key?.startsWith(prefix)) keys.push(key);
    }
  } catch {
    return [];
  }
  return keys;
}
