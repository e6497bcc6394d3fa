/** Seconds that one frame advances the game, from the browser's time stamps or else from the page's clock. */
export function frameStep(stamp: number, lastStamp: number, clockDelta: number): number {
  let dt = stamp && lastStamp ? (stamp - lastStamp) / 1000 : clockDelta;
  dt = Math.min(dt, 0.1);
  if (dt > 0) return dt;
  return clockDelta > 0 ? Math.min(clockDelta, 0.1) : 1 / 60;
}

/** The pixel ratio that suits a measured frame rate. */
export function adaptedRatio(
  ratio: number,
  rate: number,
  { direct, minRatio, maxRatio }: { direct: boolean; minRatio: number; maxRatio: number },
  deviceRatio: number,
): number {
  const highest = Math.min(deviceRatio, maxRatio);
  if (rate < (direct ? 24 : 27) && ratio > minRatio) return Math.max(minRatio, ratio - (direct ? 0.1 : 0.15));
  if (rate > (direct ? 45 : 52) && ratio < highest) return Math.min(highest, ratio + 0.1);
  return ratio;
}

/** Counts frames over a stretch of time. A gap between two frames longer than `longestGap` milliseconds starts it anew. */
export class FrameWindow {
  frames = 0;
  cpu = 0;
  private start = 0;
  private last = 0;
  private readonly longestGap: number;

  constructor(longestGap = Number.POSITIVE_INFINITY) {
    this.longestGap = longestGap;
  }

  restart(now: number): void {
    this.frames = 0;
    this.cpu = 0;
    this.start = this.last = now;
  }

  /** Counts a frame at `now` milliseconds. Answers the seconds passed when they exceed `length`, else 0. */
  add(now: number, length: number, cpu = 0): number {
    if (now - this.last > this.longestGap) this.restart(now);
    this.last = now;
    this.frames++;
    this.cpu += cpu;
    const seconds = (now - this.start) / 1000;
    return seconds > length ? seconds : 0;
  }
}
