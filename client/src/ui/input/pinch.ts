/** Fingers on the picture and on the joystick's ground, and whether two of them zoom. Page px, ms of the event clock. */

export interface Finger {
  x: number;
  y: number;
  time: number;
  /** It came down where a thumb steers. */
  steers: boolean;
}

/** A thumb that steers and a finger that comes down so soon after it belong together, ms. */
const TOGETHER = 150;
/** Two fingers that came no more than this nearer or farther, px, did not zoom. */
const TREMBLE = 12;

export class Pinch {
  private fingers = new Map<number, Finger>();
  private pair: readonly [a: Finger, b: Finger] | null = null;
  private first = 1;
  /** Whether the two fingers have zoomed. */
  zoomed = false;

  /** Whether a finger is one of the two. */
  holds(id: number): boolean {
    const finger = this.fingers.get(id);
    return !!finger && !!this.pair?.includes(finger);
  }

  /**
   * A finger comes down. Answers whether a pinch begins: of two fingers on the picture always; with a thumb that may be
   * about to steer only when both come at once, for the other hand takes aim while it walks.
   */
  down(id: number, finger: Finger, walking: boolean): boolean {
    const others = [...this.fingers.values()];
    this.fingers.set(id, { ...finger });
    const other = others.at(-1);
    if (this.pair || !other) return false;
    const apart = finger.steers || other.steers;
    if (apart && (walking || finger.time - other.time > TOGETHER)) return false;
    this.pair = [other, this.fingers.get(id)!];
    this.first = this.distance();
    this.zoomed = false;
    return true;
  }

  /** A finger moves. Answers by what the distance at the start is larger than now; null when nobody zooms. */
  move(id: number, x: number, y: number): number | null {
    const finger = this.fingers.get(id);
    if (finger) Object.assign(finger, { x, y });
    if (!finger || !this.pair?.includes(finger)) return null;
    const distance = this.distance();
    this.zoomed ||= Math.abs(distance - this.first) > TREMBLE;
    return this.zoomed ? this.first / distance : null;
  }

  /** A finger leaves. Answers whether the pinch ends with it. */
  up(id: number): boolean {
    const finger = this.fingers.get(id);
    this.fingers.delete(id);
    const ends = !!finger && !!this.pair?.includes(finger);
    if (ends) this.pair = null;
    return ends;
  }

  private distance(): number {
    const [a, b] = this.pair!;
    return Math.max(1, Math.hypot(a.x - b.x, a.y - b.y));
  }
}
