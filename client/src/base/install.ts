/** How an object is built from sets, one file each: the game, the HUD and the effects are. */

/** How a field begins, and whether it outlives the character. */
class Start {
  readonly make: () => unknown;
  readonly lasts: boolean;
  constructor(make: () => unknown, lasts: boolean) {
    this.make = make;
    this.lasts = lasts;
  }
}

/** A field of a set that begins as a list, a map or a record: each object, and each character, gets its own. */
export const fresh = <T>(make: () => T): T => new Start(make, false) as T;

/** A field of a set that `startFields` leaves alone when only the character changes. */
export const lasting = <T>(make: () => T): T => new Start(make, true) as T;

/** The fields that the sets of a class declare, by the class's prototype. */
const fieldsOf = new WeakMap<object, Map<string, Start>>();

/**
 * Puts sets onto a class. Operations and getters go to its prototype; plain fields are the object's own, so the
 * constructor calls `startFields`. A name taken twice is an error.
 */
export function installOperations(target: { prototype: object; name: string }, sets: readonly object[]): void {
  const { prototype } = target;
  const fields = fieldsOf.get(prototype) ?? new Map<string, Start>();
  fieldsOf.set(prototype, fields);
  for (const set of sets) {
    for (const [name, descriptor] of Object.entries(Object.getOwnPropertyDescriptors(set))) {
      if (fields.has(name) || Object.hasOwn(prototype, name))
        throw new Error(`${target.name}: "${name}" is declared twice`);
      const { value } = descriptor;
      if (descriptor.get || descriptor.set || typeof value === "function")
        Object.defineProperty(prototype, name, { ...descriptor, enumerable: false, configurable: true });
      else if (value instanceof Start) fields.set(name, value);
      else if (typeof value === "object" && value !== null)
        throw new Error(`${target.name}: all would share the "${name}" of one; declare it as fresh(() => …)`);
      else fields.set(name, new Start(() => value, false));
    }
  }
}

/** Gives an object the fields of its sets, as they begin; for a new character of a running game all but the lasting. */
export function startFields(object: object, newCharacter = false): void {
  const fields = fieldsOf.get(Object.getPrototypeOf(object));
  if (!fields) return;
  for (const [name, start] of fields)
    if (!newCharacter || !start.lasts) (object as Record<string, unknown>)[name] = start.make();
}

/**
 * All sets of a module as one type. A set that does not compile is left out, so that the compiler's list of errors
 * names it, and not everybody who uses the others.
 */
export type Joined<Sets> = {
  [Name in keyof Sets]: 0 extends 1 & Sets[Name] ? never : (set: Sets[Name]) => void;
}[keyof Sets] extends (all: infer All) => void
  ? All
  : never;
