/** What a check changed is put back after it, failed or not, in reverse order. */
const undos: (() => void)[] = [];

/** Runs when the current check is over. */
export function onEnd(undo: () => void): void {
  undos.push(undo);
}

/** Replaces a field until the check is over. What was inherited before is inherited again. */
export function swap<T extends object, K extends keyof T>(object: T, key: K, value: unknown): void {
  const own = Object.getOwnPropertyDescriptor(object, key);
  object[key] = value as T[K];
  onEnd(() => {
    if (own) Object.defineProperty(object, key, own);
    else delete object[key];
  });
}

/** Empties the list. One undo that throws does not keep the others from running. */
export function undoAll(): void {
  for (let undo = undos.pop(); undo; undo = undos.pop()) {
    try {
      undo();
    } catch (error) {
      console.warn("validação: restauração", error);
    }
  }
}
