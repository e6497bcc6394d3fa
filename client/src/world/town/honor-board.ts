/** The board of honour: five sheets under a small roof, read from the square. */
import { HONOR_BOARD } from "../../combat/rules/events/honor";
import { type Box, boxes, cone } from "../../render/geometry/round-shapes";
import type { TownSite } from "./site";

/** Half the way between its posts, m. */
const HALF = 1.1;

export function honorBoard(site: TownSite): void {
  const { x, z } = HONOR_BOARD;
  const y = site.ground(x, z);
  const { batcher } = site;
  const posts = [-HALF, HALF].map((dx): Box => [0.16, 2.6, 0.16, dx, 1.3, 0]);
  const rails = [2.5, 1].map((height): Box => [2.6, 0.12, 0.16, 0, height, 0]);
  batcher.put(boxes(1, ...posts, ...rails), "darkwood", x, y, z);
  batcher.put(boxes(1, [2.4, 1.4, 0.1, 0, 1.75, 0]), "wood", x, y, z);
  batcher.put(cone(1.7, 0.5, 4).rotateY(Math.PI / 4), "roofSlate", x, y + 2.8, z, 0, 1, 1, 0.25);
  const sheets = [0, 1, 2, 3, 4].map((n): Box => [0.36, 0.48, 0.02, -0.9 + 0.45 * n, 1.78 + 0.08 * (n % 2), 0.07]);
  batcher.put(boxes(1, ...sheets), "clothTan", x, y, z);
  for (const side of [-HALF, HALF]) site.collide(x + side, z, 0.2, "wall");
}
