/**
 * One browser with one page, as a player has it. Each kind of browser speaks a protocol of its own; what every one of
 * them can do stands here.
 */
export interface Visitor {
  /** The browser with its version. */
  readonly name: string;
  /** Settles when the old page has gone; the new one is still loading. */
  goTo(url: string): Promise<void>;
  /** Runs a function in the page, and waits for what it promises. Arguments and answer travel as JSON. */
  run<A extends unknown[], T>(task: (...args: A) => T, ...args: A): Promise<Awaited<T>>;
  click(x: number, y: number): Promise<void>;
  /** Holds a key down: a character, as it stands on the key. */
  hold(key: string, ms: number): Promise<void>;
  type(text: string): Promise<void>;
  /** The window's inside as a PNG. */
  picture(): Promise<Buffer>;
  close(): Promise<void>;
}

export interface WindowSize {
  width: number;
  height: number;
}
