/** Fingers on the picture, on the joystick's ground and on the buttons, and whether two of them zoom. Page px, event ms. */

export interface Finger {
  x: number;
  y: number;
  time: number;
  /** What it came down on. */
  on: "picture" | "stick" | "button";
}

interface Down extends Finger {
  /** Where it came down. */
  x0: number;
  y0: number;
}

/** A thumb that steers and a finger that comes down so soon after it belong together, ms. */
const TOGETHER = 150;
/** Whoever means to zoom draws his fingers so soon, ms; one who fights may slide on his button later. */
const SOON = 600;
/** Two fingers that came no more than this nearer or farther, px, did not zoom. */
const TREMBLE = 12;

const apart = (a: number, b: number): number => Math.max(1, Math.hypot(a, b));
const hasMoved = ({ x, y, x0, y0 }: Down): boolean => Math.hypot(x - x0, y - y0) > TREMBLE;

export class Pinch {
  private fingers = new Map<number, Down>();
  private pair: readonly [a: Down, b: Down] | null = null;
  /** A thumb and a finger on a button: both may mean what they press, until both are drawn away. */
  private maybe: readonly [a: Down, b: Down] | null = null;
  /** Whether the two fingers have zoomed. */
  zoomed = false;

  get on(): boolean {
    return this.pair !== null;
  }

  /** Whether a finger is one of the two. */
  holds(id: number): boolean {
    const finger = this.fingers.get(id);
    return !!finger && !!this.pair?.includes(finger);
  }

  /**
   * A finger comes down. Two on the picture begin a pinch at any time; with a thumb that may be about to steer, or with a
   * button, only when both come at once, for the other hand takes aim and strikes while it walks.
   */
  down(id: number, { x, y, time, on }: Finger, walking: boolean): void {
    const other = [...this.fingers.values()].at(-1);
    const finger: Down = { x, y, time, on, x0: x, y0: y };
    this.fingers.set(id, finger);
    if (this.pair || !other) return;
    const kinds = [other.on, on];
    if (kinds.some((kind) => kind !== "picture") && (walking || time - other.time > TOGETHER)) return;
    const button = kinds.includes("button");
    this.maybe = button && other.on !== on ? [other, finger] : null;
    if (!button) this.begin([other, finger]);
  }

  /** A finger moves. Answers by what the distance at the start is larger than now; null when nobody zooms. */
  move(id: number, x: number, y: number, time = 0): number | null {
    const finger = this.fingers.get(id);
    if (finger) Object.assign(finger, { x, y });
    if (this.maybe && time - this.maybe[1].time > SOON) this.maybe = null;
    if (this.maybe?.every(hasMoved)) this.begin(this.maybe);
    if (!finger || !this.pair?.includes(finger)) return null;
    const [a, b] = this.pair;
    const first = apart(a.x0 - b.x0, a.y0 - b.y0);
    const now = apart(a.x - b.x, a.y - b.y);
    this.zoomed ||= Math.abs(now - first) > TREMBLE;
    return this.zoomed ? first / now : null;
  }

  /** A finger leaves. Answers whether the pinch ends with it. */
  up(id: number): boolean {
    const ends = this.holds(id);
    this.fingers.delete(id);
    this.maybe = null;
    if (ends) this.pair = null;
    return ends;
  }

  private begin(pair: readonly [a: Down, b: Down]): void {
    this.pair = pair;
    this.maybe = null;
    this.zoomed = false;
    // Since the first finger rested, it may have wandered.
    for (const finger of pair) if (finger.on === "picture") Object.assign(finger, { x0: finger.x, y0: finger.y });
  }
}
