import { afterEach, expect, test, vi } from "vitest";

afterEach(() => {
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});

/** A browser's store that opens, and is lost after the first transaction: phones do that to pages that they put to sleep. */
function lostStore() {
  const later = (result: unknown) => {
    const request = { result, onsuccess: () => {} };
    queueMicrotask(() => request.onsuccess());
    return request;
  };
  let asked = 0;
  const transaction = () => {
    if (asked++) throw new Error("The database connection is closing.");
    return { objectStore: () => ({ get: () => later(undefined), clear() {}, put() {} }) };
  };
  return { open: () => later({ transaction }) };
}

test("a browser that loses its store still gets its textures, and hears when one cannot be made", async () => {
  const postMessage = vi.fn();
  const worker = { location: { pathname: "/bake.js" }, postMessage, onmessage: async (_: unknown) => {} };
  vi.stubEnv("DEV", false);
  vi.stubGlobal("self", worker);
  vi.stubGlobal("indexedDB", lostStore());
  await import("./bake-worker");
  await worker.onmessage({ data: { name: "bone", size: 8 } });
  expect(postMessage.mock.lastCall?.[0]).toMatchObject({ size: 8 });
  await worker.onmessage({ data: { name: "unknown", size: 8 } });
  expect(postMessage.mock.lastCall?.[0]).toBeNull();
});
