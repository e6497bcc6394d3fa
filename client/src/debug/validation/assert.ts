/*
 * Gives a check its assertions and counts them in n. Every failure goes through fail, which
 * throws, so a check that does not catch it ends at its first failed assertion, with that one
 * counted.
 */
import type { ValidationAssert } from "../types";

/** Thrown by assertions only: its message is reported as it stands. */
export class ValidationFailure extends Error {}

/** Makes the assertions of one check. Each counts itself before it tests. */
export function makeAssert(): ValidationAssert {
  const fail = (message: string): never => {
    throw new ValidationFailure(message);
  };
  const assert: ValidationAssert = {
    n: 0,
    ok(condition, label = "esperado verdadeiro") {
      assert.n++;
      if (!condition) fail(label);
    },
    eq(got, wanted, label = "") {
      assert.n++;
      // Compares by identity: two arrays with equal contents fail, so join or stringify them
      // first.
      if (got !== wanted) fail(`${label} — esperado ${JSON.stringify(wanted)}, obtido ${JSON.stringify(got)}`);
    },
    near(got, wanted, tolerance, label = "") {
      assert.n++;
      // Negated so that NaN fails too: NaN <= tolerance is false.
      if (!(Math.abs(got - wanted) <= tolerance)) fail(`${label} — esperado ${wanted}±${tolerance}, obtido ${got}`);
    },
    gt(got, bound, label = "") {
      assert.n++;
      if (!(got > bound)) fail(`${label} — esperado > ${bound}, obtido ${got}`);
    },
    lt(got, bound, label = "") {
      assert.n++;
      if (!(got < bound)) fail(`${label} — esperado < ${bound}, obtido ${got}`);
    },
    finite(value, label = "") {
      assert.n++;
      if (!Number.isFinite(value)) fail(`${label} — não é número finito: ${value}`);
    },
  };
  return assert;
}
