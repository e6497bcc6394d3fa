import { type GroundOrder, reckonGround } from "./terrain/grid";

/** Reckons one square of ground on a thread of its own. Its lists are handed over, not copied. */
self.onmessage = ({ data: order }: MessageEvent<GroundOrder>) => {
  const ground = reckonGround(order);
  const { position, normal, splatA, splatS, color } = ground.grid;
  const lists = [position, normal, splatA, splatS, color, ...ground.pieces.map(({ index }) => index)];
  self.postMessage(ground, { transfer: lists.map(({ buffer }) => buffer) });
};
