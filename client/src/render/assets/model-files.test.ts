import { expect, test } from "vitest";
import { isCutOff } from "./model-files";

/** A binary model file's header, and as many bytes as given. */
function file(told: number, there: number): ArrayBuffer {
  const bytes = new ArrayBuffer(there);
  const header = new DataView(bytes);
  const numbers = there < 12 ? [] : [0x46546c67, 2, told];
  numbers.forEach((value, i) => {
    header.setUint32(4 * i, value, true);
  });
  return bytes;
}

test("a model file that ends before its time is no model", () => {
  expect([file(100, 100), file(100, 50), file(100, 5), file(100, 0)].map(isCutOff)).toEqual([false, true, true, true]);
});
