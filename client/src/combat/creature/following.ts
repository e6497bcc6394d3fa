import { within } from "../../base/distance";
import { clamp, lerp } from "../../base/numbers";
import { PET_LEASH } from "../../data/pets";
import type { Game } from "../../game/types";
import { freeWay } from "../../world/terrain/dungeons/free-way";
import type { GroundPoint } from "../../world/types";
import { nextFootprint } from "../rules/footprints";
import type { Creature } from "../types";
import { headFor, intent } from "./walking";

/** What pets do: as they are told, never far behind, and never in the way. */

/** A pet does as it is told, and helps its master in a fight. */
export function obey(creature: Creature): void {
  const { game, pos } = creature;
  // What its master talks to is to become a friend.
  if (creature.target && creature.target === game.status.taming?.c) creature.target = null;
  const target = creature.target?.alive ? creature.target : null;
  if (creature.command === "atacar" && !target) creature.command = "seguir";
  if (creature.command === "ficar") creature.state = "stay";
  else if (target && within(pos, game.pos, PET_LEASH)) creature.state = "chase";
  else {
    if (target) {
      creature.target = null;
      if (creature.command === "atacar") creature.command = "seguir";
    }
    creature.state = "follow";
    follow(creature);
  }
}

/** A pet sets out when its master is farther away than this, and walks until it is so near. Metres. */
const FOLLOWS = 3.2;
const RESTS = 2.2;
/** A long animal stays out of its master's back, and near enough to be mounted. */
const ELBOW_ROOM = 1.4;
const RESTS_FARTHEST = 2.8;
/** It hurries more and more up to here, and from there on to its master's own pace. */
const HURRIES = 8;
const KEEPS_UP = 12;
/** Something went wrong: it is fetched. */
const LOST = 45;
/** The player's pace on foot, m/s; a mount multiplies it. */
const ON_FOOT = 6.2;

function follow(creature: Creature): void {
  const { game, anim, pos, def } = creature;
  const { far } = intent;
  const rests = clamp(creature.body + ELBOW_ROOM, RESTS, RESTS_FARTHEST);
  if (far > LOST) fetch(creature);
  else if (far > FOLLOWS) {
    headFor(creature, wayTo(game, pos));
    intent.speed *= lerp(1.1, 1.6, Math.min(1, (far - FOLLOWS) / (HURRIES - FOLLOWS)));
    if (far > HURRIES) {
      const masters = ON_FOOT * (game.mount?.def.mount ?? 1);
      const most = Math.max(masters, 1.6 * def.speed);
      intent.speed = lerp(intent.speed, most, Math.min(1, (far - HURRIES) / (KEEPS_UP - HURRIES)));
    }
  }
  // Ever slower on the last metre: behind a walker it would stop and go in every other frame.
  else if (anim.moving && far > rests) {
    headFor(creature, game.pos);
    intent.speed *= 0.2 + (0.9 * (far - rests)) / (FOLLOWS - rests);
  }
  const foe = game.target;
  if (creature.offDuty) return;
  if (game.inCombatT > 0 && foe?.alive && foe !== creature && !foe.isPet && foe !== game.status.taming?.c)
    creature.target = foe;
}

function fetch(creature: Creature): void {
  const { pos, radius, game } = creature;
  const { x, z } = game.petSpot({ x: game.pos.x - 2, z: game.pos.z - 2 }, radius, creature);
  pos.x = x;
  pos.z = z;
}

/** Straight to the master, or along his footprints when rock lies between. */
function wayTo({ pos: master, floor, footprints, world }: Game, from: GroundPoint): GroundPoint {
  return !floor || freeWay(floor, world.grid, from, master) ? master : (nextFootprint(footprints, from) ?? master);
}
