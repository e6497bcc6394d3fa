/** Long work in small steps: each `yield` is a place to pause. A promise that is yielded may be waited for. */
export type Steps<T = void> = Generator<unknown, T, void>;

/** Does all of it at once. */
export function runThrough<T>(steps: Steps<T>): T {
  for (;;) {
    const step = steps.next();
    if (step.done) return step.value;
  }
}

/** Yielded where the work cannot go on without something, however great the haste. */
export class Needed {
  readonly promise: Promise<unknown>;

  constructor(promise: Promise<unknown>) {
    this.promise = promise;
  }
}

/**
 * Milliseconds of work at a stretch: a picture behind it goes on moving. Where each picture takes long, half of that
 * time is worked between two: in shorter stretches the work would take minutes.
 */
const STRETCH = { least: 8, most: 50 };

/** Work that goes on behind something else, until somebody needs its end. */
export class BackgroundWork {
  /** Resolves when all is done, and rejects with what went wrong. */
  readonly done: Promise<void>;
  private readonly work: () => Steps;
  /** Resolves when the work may go on. */
  private held: Promise<void> | null = null;
  private steps: Steps | null = null;
  over = false;
  private settle: { resolve(): void; reject(error: unknown): void } = { resolve() {}, reject() {} };

  constructor(work: () => Steps) {
    this.work = work;
    this.done = new Promise((resolve, reject) => {
      this.settle = { resolve, reject };
    });
    this.done.catch(() => {}); // whoever waits for it hears the error
  }

  /** Begins, and pauses whenever a picture may want to be drawn. */
  async begin(): Promise<void> {
    for (let paused = performance.now(); !this.over; paused = performance.now()) {
      await new Promise((next) => setTimeout(next));
      const now = performance.now();
      const until = now + Math.min(STRETCH.most, Math.max(STRETCH.least, (now - paused) / 2));
      do await this.next();
      while (!this.over && performance.now() < until);
    }
  }

  /** Does what is left without a pause. */
  async finish(): Promise<void> {
    while (!this.over) {
      void this.next();
      if (this.held) await this.held;
    }
    return this.done;
  }

  private async hold({ promise }: Needed): Promise<void> {
    try {
      await promise;
    } catch (error) {
      this.fail(error);
    }
    this.held = null;
  }

  private fail(error: unknown): void {
    this.over = true;
    this.settle.reject(error);
  }

  private next(): unknown {
    if (this.over || this.held) return this.held;
    try {
      this.steps ??= this.work();
      const { done, value } = this.steps.next();
      if (value instanceof Needed) this.held = this.hold(value);
      if (!done) return this.held ?? value;
      this.over = true;
      this.settle.resolve();
    } catch (error) {
      this.fail(error);
    }
  }
}
