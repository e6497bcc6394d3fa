/*
 * Gathers the people and shrines in view, projects them onto a map canvas, parts those that
 * overlap and paints their tiles from the icon atlas. The collected signs hold world positions
 * only; drawing copies each into a DrawnSign whose px and py stay at the true place while sx and
 * sy are moved in place. The array handed back therefore tells where each sign was really painted.
 */
import { TAU } from "../../base/numbers";
import type { GroundPoint } from "../../base/points";
import type { Game } from "../../game/game";
import type { Project } from "../maps/projection";
import { npcIconAtlas, PER_ROW, SMALL_TILE } from "./atlas";
import { hasRole } from "./roles";

/** The signs of people and shrines on the maps. */

export interface MapSign extends GroundPoint {
  role: string;
  lit: boolean;
  name: string;
}

/** With its true place on the canvas, and where it was drawn so that none covers another. */
export interface DrawnSign extends MapSign {
  px: number;
  py: number;
  sx: number;
  sy: number;
}

export function npcMapMarkers(game: Game, inView: (x: number, z: number) => boolean): MapSign[] {
  const signs: MapSign[] = [];
  for (const { id, x, z } of game.world.stations)
    if (id === "santuario" && inView(x, z)) signs.push({ role: "santuario", x, z, lit: false, name: "Santuário" });
  for (const { name, role, pos } of game.npcs)
    if (hasRole(role) && inView(pos.x, pos.z))
      signs.push({ role, x: pos.x, z: pos.z, lit: !!game.npcIcons?.lit[role], name });
  return signs;
}

/** Pushes signs apart that are nearer than `least` px. */
export function declutterMarkers(signs: readonly DrawnSign[], least: number, passes = 10): void {
  // Parting one pair may push a sign onto a third, so the passes repeat; a dense crowd can still
  // overlap when they run out.
  for (let pass = 0; pass < passes; pass++) {
    let moved = false;
    for (let i = 0; i < signs.length; i++)
      for (let j = i + 1; j < signs.length; j++) {
        const a = signs[i]!;
        const b = signs[j]!;
        let dx = b.sx - a.sx;
        let dy = b.sy - a.sy;
        let d = Math.sqrt(dx * dx + dy * dy);
        if (d >= least) continue;
        // Signs on one spot give no direction to push in. The angle comes from the indices, so the
        // same list parts the same way in every frame: i = 0 and j = 1 give 1 radian.
        if (d < 0.01) {
          const angle = (2.4 * i + j) % TAU;
          dx = Math.cos(angle);
          dy = Math.sin(angle);
          d = 0;
        } else {
          dx /= d;
          dy /= d;
        }
        // Half the gap each, and a hair more against rounding: with least 20 and d 12 both move
        // 4.01 and end 20.02 apart.
        const step = (least - d) / 2 + 0.01;
        a.sx -= dx * step;
        a.sy -= dy * step;
        b.sx += dx * step;
        b.sy += dy * step;
        moved = true;
      }
    if (!moved) return;
  }
}

/** Draws signs of `size` px; answers where each of them stands. */
export function drawNpcMapMarkers(
  ctx: CanvasRenderingContext2D,
  signs: readonly MapSign[],
  project: Project,
  size: number,
): DrawnSign[] {
  const { painted, tiles, small } = npcIconAtlas();
  if (!painted || !signs.length) return [];
  const drawn = signs.map((sign): DrawnSign => {
    const [px, py] = project(sign.x, sign.z);
    return { ...sign, px, py, sx: px, sy: py };
  });
  declutterMarkers(drawn, size - 1);
  ctx.save();
  ctx.imageSmoothingEnabled = true;
  ctx.imageSmoothingQuality = "high";
  for (const { role, lit, sx, sy } of drawn) {
    // A role without a lit tile shows its plain one, and a role without either shows tile 0.
    const tile = (lit ? tiles[`${role}_lit`] : undefined) ?? tiles[role] ?? 0;
    const left = (tile % PER_ROW) * SMALL_TILE;
    const top = Math.floor(tile / PER_ROW) * SMALL_TILE;
    ctx.drawImage(small, left, top, SMALL_TILE, SMALL_TILE, sx - size / 2, sy - size / 2, size, size);
  }
  ctx.restore();
  return drawn;
}
