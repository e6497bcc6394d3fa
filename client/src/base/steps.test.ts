/*
 * Runs small generators through `BackgroundWork` on real timers and records what they did, so that
 * order and repetition show. The first two tests start `begin` without waiting, then let `finish`
 * take over the same generator. The last lets the work fail in its first step.
 */
import { expect, it } from "vitest";
import { BackgroundWork, Needed, type Steps } from "./steps";

it("goes on behind something else, and is hurried to its end without doing anything twice", async () => {
  const did: number[] = [];
  function* work(): Steps {
    for (let i = 0; i < 5; i++) {
      did.push(i);
      yield i === 1 ? new Promise(() => {}) : undefined; // nobody must wait for this one once there is haste
    }
  }
  const background = new BackgroundWork(work);
  // Not awaited, as it never resolves: it hangs on the promise of step 1, while `finish` drops
  // yielded values that are no `Needed`.
  void background.begin();
  await new Promise((next) => setTimeout(next, 20));
  expect(did).toEqual([0, 1]);
  await background.finish();
  await background.finish();
  expect(did).toEqual([0, 1, 2, 3, 4]);
});

it("waits for what it needs, however great the haste", async () => {
  const did: string[] = [];
  const background = new BackgroundWork(function* (): Steps {
    const stones = new Promise((next) => setTimeout(next, 30)).then(() => did.push("stones"));
    did.push("lake");
    yield new Needed(stones);
    did.push("forest");
  });
  void background.begin();
  await new Promise((next) => setTimeout(next, 10));
  await background.finish();
  expect(did).toEqual(["lake", "stones", "forest"]);
});

it("tells whoever waits what went wrong", async () => {
  const background = new BackgroundWork(
    // biome-ignore lint/correctness/useYield: it breaks in its first step
    function* (): Steps {
      throw new Error("no wood");
    },
  );
  // Resolves in spite of the error, which only `done` carries.
  await background.begin();
  await expect(background.finish()).rejects.toThrow("no wood");
});
