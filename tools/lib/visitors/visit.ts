/*
 * Waits for conditions in a visitor's page by asking again and again, and builds a safe moment for
 * a click from that.
 */
import { sleep } from "../../../client/src/base/clock";
import { PATIENCE_MS } from "../browser";
import type { Visitor } from "./types";

/** Waits until something holds in the page. */
export async function until<A extends unknown[]>(
  visitor: Visitor,
  what: string,
  holds: (...args: A) => unknown,
  ...args: A
): Promise<void> {
  const late = performance.now() + PATIENCE_MS;
  // The condition is asked before the clock, so an answer that is true counts even when it comes
  // late.
  while (!(await visitor.run(holds, ...args))) {
    if (performance.now() > late) throw new Error(`${what}: not after ${PATIENCE_MS / 60_000} minutes`);
    await sleep(100);
  }
}

/** Presses the middle of an element once it is there and nothing covers it. */
export async function clickOn(visitor: Visitor, selector: string): Promise<void> {
  const middle = (wanted: string) => {
    const element = document.querySelector(wanted);
    element?.scrollIntoView({ block: "nearest" });
    const box = element?.getBoundingClientRect();
    if (!element || !box) return null;
    const x = box.left + box.width / 2;
    const y = box.top + box.height / 2;
    const top = document.elementFromPoint(x, y);
    // The topmost element may be a child, such as an icon in a button. Anything else on top gives
    // null, which keeps the caller waiting.
    return top && element.contains(top) ? { x, y } : null;
  };
  await until(visitor, `"${selector}" can be pressed`, middle, selector);
  // The wait hands back no position, so it is measured once more, right before the click.
  const at = await visitor.run(middle, selector);
  if (at) await visitor.click(at.x, at.y);
}
