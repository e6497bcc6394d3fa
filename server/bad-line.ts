/** What a line may suffer on purpose. Milliseconds, percent, seconds. */
export interface Trouble {
  lag: number;
  loss: number;
  cut: number;
}

const HELD_MS = 250;

/** Passes messages on late but in order: whatever follows one that was held back waits behind it. */
export function delayed<T>(
  pass: (message: T) => void,
  { lag, loss }: Trouble,
  rnd = Math.random,
): (message: T) => void {
  if (!lag && !loss) return pass;
  let last = 0;
  const held: T[] = [];
  return (message) => {
    const now = performance.now();
    last = Math.max(last, now + lag + (rnd() * 100 < loss ? HELD_MS : 0));
    held.push(message);
    // Clocks are set in whole milliseconds, and the later one may ring first: each lets out whoever has waited longest.
    setTimeout(() => pass(held.shift() as T), last - now);
  };
}
