import type { Game } from "../game/types";
import type { Point } from "../render/types";

/** A blow that announces itself: a ring fills on the ground, and whoever is out of it by then is safe. */
export interface Telegraph {
  /** The place. With `follow` the ring goes wherever this point goes. */
  at: Point;
  follow?: boolean;
  /** Metres. */
  radius: number;
  color: number;
  seconds: number;
  /** Called when the ring is full. */
  land(): void;
}

export function announce({ fx }: Game, { at, follow, radius, color, seconds, land }: Telegraph): void {
  fx.groundRing(at.x, at.y, at.z, radius, color, seconds, land, follow ? { pos: at } : undefined);
}
