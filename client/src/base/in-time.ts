const STEPS = 10;

/** What was asked has not answered, and may never do so. */
export class NoAnswer extends Error {}

/**
 * Settles as the answer does, or fails with `NoAnswer` when that takes longer. What a browser owes us may never come: a
 * store that is locked, a worker whose file hangs, a download without an end. The time is counted in steps, so that a
 * page that was busy itself does not blame the answer for it.
 */
export function inTime<T>(answer: PromiseLike<T>, ms: number): Promise<T> {
  return new Promise((resolve, reject) => {
    let left = STEPS;
    let timer: ReturnType<typeof setTimeout>;
    const step = (): void => {
      if (left-- > 0) timer = setTimeout(step, ms / STEPS);
      else reject(new NoAnswer(`no answer within ${ms / 1000} s`));
    };
    step();
    const end =
      <A>(settle: (value: A) => void) =>
      (value: A): void => {
        clearTimeout(timer);
        settle(value);
      };
    answer.then(end(resolve), end(reject));
  });
}
