import { isRecord } from "../../base/loose";
import { type Rng, randInt } from "../../base/random";

/**
 * Kinds of values that cross the line. A kind reads a value of unknown origin, or answers undefined when it is wrong;
 * and it can make a value of its own, from which tests build messages.
 */
export interface Kind<T> {
  read(value: unknown): T | undefined;
  sample(rnd: Rng): T;
  /** Without it, or with a wrong one, there is no message. */
  needed?: true;
  /** A wrong one counts as absent. Of numbers it spoils the whole record: half a position is none. */
  soft?: true;
}

export type Needed<T> = Kind<T> & { needed: true };
// biome-ignore lint/suspicious/noExplicitAny: a list of fields holds kinds of everything
export type Fields = { readonly [name: string]: Kind<any> };

type NeededKeys<F> = { [K in keyof F]: F[K] extends { needed: true } ? K : never }[keyof F];
type Read<K> = K extends Kind<infer T> ? T : never;
/** The record that a list of fields describes. */
export type RecordOf<F> = { [K in NeededKeys<F>]: Read<F[K]> } & {
  [K in Exclude<keyof F, NeededKeys<F>>]?: Read<F[K]>;
};

const LETTERS = "aeiou çãé<b>'\"&/nrst";

export const need = <T>(kind: Kind<T>): Needed<T> => ({ ...kind, needed: true });

export const orNull = <T>(kind: Kind<T>): Kind<T | null> => ({
  ...kind,
  read: (value) => (value === null ? null : kind.read(value)),
  sample: (rnd) => (rnd() < 0.2 ? null : kind.sample(rnd)),
});

/** A number with bounds. Whatever lies outside is wrong. */
export const num = (min = -1e9, max = 1e9): Kind<number> => ({
  read: (value) => (typeof value === "number" && value >= min && value <= max ? value : undefined),
  sample: (rnd) => Math.max(min, Math.min(max, Math.round((rnd() - 0.3) * 1000) / 10)),
});

export const whole = (min = 0, max = 1e9): Kind<number> => ({
  read: (value) =>
    Number.isInteger(value) && Number(value) >= min && Number(value) <= max ? Number(value) : undefined,
  sample: (rnd) => randInt(min, Math.min(max, min + 50), rnd),
});

/** Text, cut to its longest. */
export const text = (max = 200): Kind<string> => ({
  soft: true,
  read: (value) => (typeof value === "string" ? value.slice(0, max) : undefined),
  sample: (rnd) =>
    Array.from({ length: randInt(1, 12, rnd) }, () => LETTERS[randInt(0, LETTERS.length - 1, rnd)]).join(""),
});

export const oneOf = <T extends string>(...values: T[]): Kind<T> => ({
  soft: true,
  read: (value) => values.find((known) => known === value),
  sample: (rnd) => values[randInt(0, values.length - 1, rnd)] as T,
});

/** 0 or 1; true and false count as such. */
export const flag: Kind<0 | 1> = {
  soft: true,
  read: (value) => (value === undefined ? undefined : value ? 1 : 0),
  sample: (rnd) => (rnd() < 0.5 ? 1 : 0),
};

export const yes: Kind<boolean> = {
  soft: true,
  read: (value) => (value === undefined ? undefined : !!value),
  sample: (rnd) => rnd() < 0.5,
};

/** Whom or what a message is about: servers number their players and creatures, companies have names. */
export const id: Kind<number | string> = {
  read: (value) =>
    Number.isSafeInteger(value) || (typeof value === "string" && value.length <= 40) ? (value as number) : undefined,
  sample: (rnd) => randInt(-1, 40, rnd),
};

/** A value whose reader knows more about it than this file. */
export const anything: Kind<unknown> = {
  read: (value) => value,
  sample: (rnd) => [null, 3, "texto", [1], { name: "Ana", gold: 5 }][randInt(0, 4, rnd)],
};

/** A record of one shape. */
export const rec = <F extends Fields>(fields: F): Kind<RecordOf<F>> => ({
  read: (value) => (isRecord(value) ? readFields(fields, value) : undefined),
  sample: (rnd) => sampleFields(fields, rnd),
});

/** Wrong entries are left out. */
export const list = <T>(kind: Kind<T>, max = 500): Kind<T[]> => ({
  soft: true,
  read(value) {
    if (!Array.isArray(value)) return undefined;
    const out: T[] = [];
    for (const entry of value) {
      const read = kind.read(entry);
      if (read !== undefined) out.push(read);
      if (out.length >= max) break;
    }
    return out;
  },
  sample: (rnd) => Array.from({ length: randInt(0, 3, rnd) }, () => kind.sample(rnd)),
});

/** The known fields of a value from outside; undefined when one is missing or wrong that it cannot do without. */
export function readFields<F extends Fields>(
  fields: F,
  value: { readonly [name: string]: unknown },
): RecordOf<F> | undefined {
  const out: { [name: string]: unknown } = {};
  for (const name in fields) {
    const kind = fields[name]!;
    const given = Object.hasOwn(value, name) ? value[name] : undefined;
    const read = given === undefined ? undefined : kind.read(given);
    if (read !== undefined) out[name] = read;
    else if (kind.needed || (given !== undefined && !kind.soft)) return undefined;
  }
  return out as RecordOf<F>;
}

export function sampleFields<F extends Fields>(fields: F, rnd: Rng): RecordOf<F> {
  const out: { [name: string]: unknown } = {};
  for (const name in fields) {
    const kind = fields[name]!;
    if (kind.needed || rnd() < 0.7) out[name] = kind.sample(rnd);
  }
  return out as RecordOf<F>;
}
