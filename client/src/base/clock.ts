/** The page's steady clock, in seconds. It runs on while the game stands still. */
export const nowSeconds = (): number => performance.now() / 1000;

export const sleep = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));
