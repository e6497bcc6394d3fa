import type { Game } from "../game";

/** What the steps of one frame tell each other. One record serves all frames. */
export interface Frame {
  /** Seconds since the last frame. */
  dt: number;
  /** Page-clock seconds, read once. */
  T: number;
  /** The stick as it counts in this frame, and its length. */
  jx: number;
  jz: number;
  stick: number;
  /** Metres a second that the player may walk now. */
  speed: number;
  /** Weight above the limit; 0 or less when all is well, and for ghosts. */
  excess: number;
  moved: boolean;
}

/** A step that answers true ends the frame. */
type Run = (game: Game, frame: Frame) => unknown;

/** One named piece of a frame. */
export interface FrameStep {
  name: string;
  run: Run;
}

/** Steps by their names. `update.ts` says when each has its turn. */
export interface FrameSteps {
  readonly [name: string]: Run;
}

export const frame: Frame = { dt: 0, T: 0, jx: 0, jz: 0, stick: 0, speed: 0, excess: 0, moved: false };
