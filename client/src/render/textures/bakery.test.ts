/*
 * Checks how orders travel between the page and its workers when a worker fails or falls silent.
 * The fake Worker records what it is asked in `asked` and answers a job with its name in a
 * microtask, so a test can read from `made` which worker got which order.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Bakery } from "./bakery";

const made: FakeWorker[] = [];

class FakeWorker {
  onmessage: (event: { data: unknown }) => void = () => {};
  onerror = () => {};
  silent = false;
  readonly asked: unknown[] = [];
  constructor() {
    made.push(this);
  }
  postMessage(job: { name: string } | null): void {
    this.asked.push(job?.name ?? null);
    if (job && !this.silent) queueMicrotask(() => this.onmessage({ data: job.name }));
  }
  terminate(): void {
    throw new Error("it may be writing");
  }
}

beforeEach(() => {
  made.length = 0;
  vi.stubGlobal("Worker", FakeWorker);
  // Three processors less one for the page make two workers.
  vi.stubGlobal("navigator", { hardwareConcurrency: 3 });
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test("a worker that fails after its answer gets no further work, and all end themselves", async () => {
  const bakery = new Bakery();
  expect(await bakery.bake("bone", 8)).toBe("bone");
  expect(made).toHaveLength(2);
  // Failing twice must still post only one null.
  made[0]?.onerror();
  made[0]?.onerror();
  expect(await Promise.all([bakery.bake("iron", 8), bakery.bake("wood", 8)])).toEqual(["iron", "wood"]);
  bakery.close();
  expect(made.map(({ asked }) => asked)).toEqual([
    ["bone", null],
    ["iron", "wood", null],
  ]);
});

test("what no worker answers, the page bakes itself", async () => {
  vi.useFakeTimers();
  const bakery = new Bakery();
  for (const worker of made) worker.silent = true;
  const baked = Promise.all(["bone", "sand", "bark"].map((name) => bakery.bake(name, 8)));
  // Bone and sand time out, both workers are dismissed, and the three orders fall to the page.
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await baked).toMatchObject([{ size: 8 }, { size: 8 }, { size: 8 }]);
});
