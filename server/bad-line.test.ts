import { afterEach, expect, test, vi } from "vitest";
import { delayed } from "./bad-line";

afterEach(() => void vi.restoreAllMocks());

test("a bad line is late, but never out of order", async () => {
  // Said within one millisecond, while the first word is held back.
  const said = [0, 0.4, 0.8];
  const clock = vi.spyOn(performance, "now");
  const heard: string[] = [];
  let words = 0;
  const line = delayed<string>(
    (word) => void heard.push(word),
    { lag: 5, loss: 50, cut: 0 },
    () => (words++ ? 1 : 0),
  );
  for (const at of said) {
    clock.mockReturnValueOnce(1000 + at);
    line(`${at}`);
  }
  await vi.waitFor(() => expect(heard).toHaveLength(3));
  expect(heard).toEqual(["0", "0.4", "0.8"]);
});
