import { BOSS_CHESTS } from "../../combat/rules/boss-chests";
import type { Creature } from "../../combat/types";
import { ITEMS } from "../../data/index";
import type { Corpse, Game } from "../../game/types";
import { MASMORRA_FLOOR_Y } from "../terrain/bands";
import { CRYPT, CRYPT_POINTS } from "../terrain/dungeons/crypt";
import { MASMORRA_POINTS, MASMORRAS, type MasmorraKey } from "../terrain/dungeons/levels";
import { regionAt } from "../terrain/frames";
import type { GroundPoint, World } from "../types";

/** The chest that opens where a dungeon's boss fell. One stands at a time. */

function openChest(game: Game, boss: string, lair: string, { x, z }: GroundPoint): void {
  const chest = BOSS_CHESTS[boss];
  if (!chest) return;
  const { items, gold } = chest.roll();
  const exp = Date.now() + 1000 * chest.ttl;
  game.keepChest({ x, z, rot: Math.PI, name: chest.name, items, gold, exp, guards: [], lair });
  const sparks = { speed: 2, up: 4, gravity: -1, life: 1.2, hdr: 3 };
  game.fx.emit(x, MASMORRA_FLOOR_Y + 0.8, z, 50, 0xffd76a, sparks);
  game.sound.play("coin");
  game.ui.toast(`O ${chest.name.charAt(0).toLowerCase()}${chest.name.slice(1)} se abriu!`);
}

type KillHook = NonNullable<World["onKill"]>;

/** A boss who falls elsewhere opens nothing. */
const fellIn = ({ pos }: Creature, area: string): boolean => regionAt(pos?.x ?? 0)?.key === area;

/** Whether a place's chest still holds something. An emptied one makes room. */
function stands(game: Game, isIts: (corpse: Corpse) => boolean): boolean {
  const chest = game.corpses.find(isIts);
  if (!chest) return false;
  if (chest.gold > 0 || chest.items.length) return true;
  game.removeCorpse(chest);
  return false;
}

/** The crypts' own: their keeper hands over her key, and Vel'Morath's chest opens. */
function cryptKill(creature: Creature, game: Game): void {
  const { type, def } = creature;
  if (def.key && ITEMS[def.key]) game.boneKeyGet();
  if (type !== "velmorath" || !fellIn(creature, CRYPT.key) || stands(game, ({ crypt }) => !!crypt)) return;
  openChest(game, type, "crypt", CRYPT_POINTS.chest);
}

/** Runs for every kill that counts for the player and that no server decides. */
export const bossKillHook: KillHook = (creature, game) => {
  cryptKill(creature, game);
  const level = Object.values(MASMORRAS).find(({ boss }) => boss === creature.type);
  if (!level || !fellIn(creature, level.key) || stands(game, ({ masm }) => masm === level.key)) return;
  const chest = MASMORRA_POINTS[level.key as MasmorraKey].chest;
  openChest(game, creature.type, level.key, chest);
};
