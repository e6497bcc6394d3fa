/** Long work in small steps: each `yield` is a place to pause. A promise that is yielded may be waited for. */
export type Steps<T = void> = Generator<unknown, T, void>;

/** Does all of it at once. */
export function runThrough<T>(steps: Steps<T>): T {
  for (;;) {
    const step = steps.next();
    if (step.done) return step.value;
  }
}

/** Milliseconds of work at a stretch: a picture behind it goes on moving. */
const STRETCH = 5;

/** Work that goes on behind something else, until somebody needs its end. */
export class BackgroundWork {
  /** Resolves when all is done, and rejects with what went wrong. */
  readonly done: Promise<void>;
  private readonly work: () => Steps;
  private readonly needs: () => Promise<unknown>;
  private needed: Promise<unknown> | null = null;
  private steps: Steps | null = null;
  over = false;
  private settle: { resolve(): void; reject(error: unknown): void } = { resolve() {}, reject() {} };

  /** `needs` is asked once, when the work begins: no step is taken before it is there. */
  constructor(work: () => Steps, needs: () => Promise<unknown> = async () => {}) {
    this.work = work;
    this.needs = needs;
    this.done = new Promise((resolve, reject) => {
      this.settle = { resolve, reject };
    });
    this.done.catch(() => {}); // whoever waits for it hears the error
  }

  /** Begins, and pauses whenever a picture may want to be drawn. */
  async begin(): Promise<void> {
    await this.ready();
    while (!this.over) {
      await new Promise((next) => setTimeout(next));
      const until = performance.now() + STRETCH;
      do await this.next();
      while (!this.over && performance.now() < until);
    }
  }

  /** Does what is left without a pause. */
  async finish(): Promise<void> {
    await this.ready();
    while (!this.over) void this.next();
    return this.done;
  }

  private async ready(): Promise<void> {
    this.needed ??= this.needs();
    try {
      await this.needed;
    } catch (error) {
      this.fail(error);
    }
  }

  private fail(error: unknown): void {
    this.over = true;
    this.settle.reject(error);
  }

  private next(): unknown {
    if (this.over) return;
    try {
      this.steps ??= this.work();
      const { done, value } = this.steps.next();
      if (!done) return value;
      this.over = true;
      this.settle.resolve();
    } catch (error) {
      this.fail(error);
    }
  }
}
