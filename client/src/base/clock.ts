/** The page's steady clock, in seconds. It runs on while the game stands still. */
export const nowSeconds = (): number => performance.now() / 1000;

export const sleep = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

/** Longest wait for a frame, ms: a page that nobody looks at draws none. A slow phone may need half a second for one. */
const NO_FRAME = 1000;

/** Settles when what stands on the page now has been drawn. Whoever keeps the page busy afterwards hides nothing. */
export const drawn = (): Promise<void> =>
  new Promise((resolve) => {
    if (typeof requestAnimationFrame === "undefined") return resolve();
    const late = setTimeout(resolve, NO_FRAME);
    const seen = (): void => {
      clearTimeout(late);
      resolve();
    };
    // The first call comes right before the drawing, the second one after it.
    requestAnimationFrame(() => requestAnimationFrame(seen));
  });
