import { afterEach, beforeEach, expect, test, vi } from "vitest";

beforeEach(() => void vi.resetModules());

afterEach(() => {
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
  vi.useRealTimers();
});

const answer = (result: unknown) => {
  const request = { result, onsuccess: () => {} };
  queueMicrotask(() => request.onsuccess());
  return request;
};

/** A browser's store that opens, answers so many transactions, and then does as it is told. */
function faultyStore(answered: number, then: () => unknown) {
  let asked = 0;
  const transaction = () => {
    const get = asked++ < answered ? () => answer(undefined) : then;
    return { objectStore: () => ({ get, clear() {}, put() {} }) };
  };
  return { open: () => answer({ transaction, close() {} }) };
}

const FAULTS: Record<string, ReturnType<typeof faultyStore> | { open(): unknown }> = {
  "is lost, as phones do to pages that they put to sleep": faultyStore(1, () => {
    throw new Error("The database connection is closing.");
  }),
  "never answers a reader": faultyStore(1, () => ({})),
  "never answers at all": faultyStore(0, () => ({})),
  "never opens": { open: () => ({}) },
};

test.each(Object.keys(FAULTS))("a browser whose store %s still gets its textures", async (fault) => {
  vi.useFakeTimers();
  const postMessage = vi.fn();
  const worker = { location: { pathname: "/bake.js" }, postMessage, onmessage: async (_: unknown) => {} };
  vi.stubEnv("DEV", false);
  vi.stubGlobal("self", worker);
  vi.stubGlobal("indexedDB", FAULTS[fault]);
  await import("./bake-worker");
  // The page waits for every single answer, also for that to a job that cannot be done.
  for (const name of ["bone", "sand", "unknown"]) void worker.onmessage({ data: { name, size: 8 } });
  await vi.advanceTimersByTimeAsync(2000);
  expect(postMessage.mock.calls.map(([baked]) => baked)).toMatchObject([{ size: 8 }, { size: 8 }, null]);
});
