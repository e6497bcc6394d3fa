import { sleep } from "../../../client/src/base/clock";
import type { Visitor } from "./types";

/** Sends what one device does, step by step. Both WebDriver protocols write it alike. */
type Act = (source: { type: "key" | "pointer"; id: string; actions: object[] }) => Promise<unknown>;

/** A hand on the mouse and one on the keys. */
export function handsOf(act: Act): Pick<Visitor, "click" | "hold" | "type"> {
  const press = async (actions: object[]) => void (await act({ type: "key", id: "keys", actions }));
  return {
    async click(x, y) {
      const actions = [
        { type: "pointerMove", x: Math.round(x), y: Math.round(y) },
        { type: "pointerDown", button: 0 },
        { type: "pause", duration: 50 },
        { type: "pointerUp", button: 0 },
      ];
      await act({ type: "pointer", id: "mouse", actions });
    },
    hold: (value, ms) =>
      press([
        { type: "keyDown", value },
        { type: "pause", duration: ms },
        { type: "keyUp", value },
      ]),
    type: (text) =>
      press(
        [...text].flatMap((value) => [
          { type: "keyDown", value },
          { type: "keyUp", value },
        ]),
      ),
  };
}

/** Lets the page be left, and waits until its successor answers. */
export async function leavePage(run: Visitor["run"], leave: () => Promise<unknown>): Promise<void> {
  await run(() => void Object.assign(window, { leaving: true }));
  await leave();
  for (let gone = false; !gone; ) {
    await sleep(50);
    gone = await run(() => !("leaving" in window)).catch(() => false);
  }
}
