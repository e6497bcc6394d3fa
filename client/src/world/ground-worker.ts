import { type GroundSquare, reckonGrid } from "./terrain/grid";

/** Reckons one piece of ground on a thread of its own. Its lists are handed over, not copied. */
self.onmessage = ({ data: square }: MessageEvent<GroundSquare>) => {
  const grid = reckonGrid(...square);
  const { position, normal, splatA, splatS, color } = grid;
  self.postMessage(grid, { transfer: [position, normal, splatA, splatS, color].map(({ buffer }) => buffer) });
};
