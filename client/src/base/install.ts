/**
 * Copies operation sets onto a class: the game and the HUD are built this way.
 * Property descriptors are copied, so getters stay getters; a name taken twice is an error.
 */
export function installOperations(target: { prototype: object; name: string }, sets: readonly object[]): void {
  const taken = new Set(Object.getOwnPropertyNames(target.prototype));
  for (const set of sets) {
    for (const [name, descriptor] of Object.entries(Object.getOwnPropertyDescriptors(set))) {
      if (taken.has(name)) throw new Error(`${target.name}: the operation "${name}" is defined twice`);
      taken.add(name);
      Object.defineProperty(target.prototype, name, { ...descriptor, enumerable: false, configurable: true });
    }
  }
}

/** Several sets as one type: give it the union of their types. */
export type Joined<Sets> = (Sets extends unknown ? (set: Sets) => void : never) extends (all: infer All) => void
  ? All
  : never;
