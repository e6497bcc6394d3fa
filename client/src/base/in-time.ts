const STEPS = 10;

/**
 * Settles as the answer does, or fails when that takes longer. What a browser owes us may never come: a store that is
 * locked, a worker whose file hangs, a download without an end. The time is counted in steps, so that a page that was
 * busy itself does not blame the answer for it.
 */
export function inTime<T>(answer: Promise<T>, ms: number): Promise<T> {
  return new Promise((resolve, reject) => {
    let left = STEPS;
    let timer: ReturnType<typeof setTimeout>;
    const step = (): void => {
      if (left-- > 0) timer = setTimeout(step, ms / STEPS);
      else reject(new Error(`no answer within ${ms / 1000} s`));
    };
    step();
    answer.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}
