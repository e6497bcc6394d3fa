import { afterEach, expect, test, vi } from "vitest";
import { Bakery } from "./bakery";

afterEach(() => vi.unstubAllGlobals());

test("a worker that fails after its answer gets no further work", async () => {
  const made: FakeWorker[] = [];
  class FakeWorker {
    onmessage: (event: { data: unknown }) => void = () => {};
    onerror = () => {};
    terminated = false;
    constructor() {
      made.push(this);
    }
    postMessage({ name }: { name: string }): void {
      if (!this.terminated) queueMicrotask(() => this.onmessage({ data: name }));
    }
    terminate(): void {
      this.terminated = true;
    }
  }
  vi.stubGlobal("Worker", FakeWorker);
  vi.stubGlobal("navigator", { hardwareConcurrency: 3 });
  const bakery = new Bakery();
  expect(await bakery.bake("bone", 8)).toBe("bone");
  expect(made).toHaveLength(2);
  made[0]?.onerror();
  made[0]?.onerror();
  expect(await Promise.all([bakery.bake("iron", 8), bakery.bake("wood", 8)])).toEqual(["iron", "wood"]);
});
