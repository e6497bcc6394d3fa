import { Mesh } from "three";
import type { GroundPoint, ResourceNode, TreeRecord } from "../../world/types";
import type { Game } from "../game";
import { lay, standsFirm, widthAt } from "./rock-spot";

/** Where the axe bites: metres before the feet and above them. */
const AXE = { far: 1.06, up: 1.07 } as const;
/** Whoever stands so well does not move. */
const NEAR = 0.12;
/** A trunk of scale 1 is no thicker; what reaches further out are twigs. */
const THICK = 0.5;

/** Lays the tree's wood where it stands; a tree of the far lands is one mesh with its crown. */
function layTree({ solo, wood, woodI }: TreeRecord): boolean {
  return solo instanceof Mesh ? lay(solo.geometry, solo.matrixWorld) : lay(wood?.geometry, woodI?.m);
}

/** Where to stand so that the axe meets the trunk; null when the player stands well, or nothing is known of it. */
export function trunkSpot({ model, pos, world }: Game, { x, z, t }: ResourceNode): GroundPoint | null {
  if (!model.rig || !t || !layTree(t)) return null;
  const far = Math.hypot(x - pos.x, z - pos.z);
  if (far < 0.2) return null;
  const [ux, uz] = [(x - pos.x) / far, (z - pos.z) / far];
  const width = Math.min(widthAt({ x, z }, ux, uz, pos.y + AXE.up), THICK * t.s);
  const stands = width + AXE.far;
  const spot = { x: x - ux * stands, z: z - uz * stands };
  return width && Math.abs(far - stands) >= NEAR && standsFirm(world, spot) ? spot : null;
}
