import { feature, fresh } from "../../base/feature";

/** What must happen a moment later, in seconds of play: slow motion slows it, an area crossing holds it. */
export const delayOps = feature({
  /** Delayed calls. */
  timers: fresh(() => [] as { t: number; fn: () => void }[]),

  later(seconds: number, action: () => void): void {
    this.timers.push({ t: seconds, fn: action });
  },

  timersTick(dt: number): void {
    const { timers } = this;
    if (!timers.length) return;
    let due = false;
    for (const timer of timers) {
      timer.t -= dt;
      if (timer.t <= 0) due = true;
    }
    if (!due) return;
    // What an action schedules goes into the new list, and waits for the next frame at least.
    this.timers = timers.filter((timer) => timer.t > 0);
    for (const timer of timers) {
      if (timer.t > 0) continue;
      try {
        timer.fn();
      } catch (error) {
        console.error(error);
      }
    }
  },
});
