import { groundDist } from "../../../base/distance";
import { isRecord } from "../../../base/loose";
import { clamp, finite } from "../../../base/numbers";
import { tableOf } from "../../../base/table";
import { bodyFront, RED_GOLD } from "../../../data/index";
import { riskAtPoint } from "../../../world/rules/law";
import { BOSS_CHESTS } from "../boss-chests";
import { FLEE_S, respawnDelay } from "../creature-rules";
import { rollLoot } from "../loot";
import { TAME_MARGIN } from "../taming";
import type { HitFx, Killer, Mob, MobCorpse, MobPlayer, Refusal } from "./types";
import type { MobWorld } from "./world";

/** What players do to creatures: blows with their effects, deaths, tamings. A refused request changes nothing. */

/** Metres, by kind of hit. A melee hit also reaches over the creature's own body. */
export const HIT_REACH = tableOf<number>()({ melee: 4.5, ranged: 22, spell: 22, aoe: 22 });
/** Largest damage, and accepted hits in any second: of single and of area hits. */
export const HIT_CAP = 180;
export const HITS_PER_S = 6;
export const AOE_CAP = 120;
export const AOE_PER_S = 14;
export const DOT_DPS_MAX = 15;
export const DOT_MAX_S = 10;
/** Longest stun or paralysis; a boss is paralysed for half of it. */
export const HOLD_MAX_S = 3;
export const DISARM_MAX_S = 6;
const MORTAL_MAX_S = 8;

export const LOOT_RIGHTS_S = 120;
export const MOB_CORPSE_S = 300;
const TAME_REACH = 8;
/** Seconds "dead" of a tamed one: no view shows it any more. */
const TAMED_AWAY = 99;

export function damage(
  world: MobWorld,
  id: number,
  player: MobPlayer,
  dmg: number,
  kind: string,
  fx?: HitFx | null,
): Refusal | { ok: true; dmg: number; killed?: MobCorpse } {
  const mob = world.mobs.get(id);
  if (!mob || mob.st === "dead") return { err: "alvo inválido" };
  const reach = (HIT_REACH[kind] ?? HIT_REACH.melee) + (kind === "melee" ? bodyFront(mob.def) : 0);
  if (!(groundDist(mob, player) <= reach)) return { err: "longe demais" };

  const area = kind === "aoe";
  const now = world.now();
  const recent = (area ? player.aoeWin : player.hitWin)?.filter((time) => now - time < 1) ?? [];
  if (area) player.aoeWin = recent;
  else player.hitWin = recent;
  if (recent.length >= (area ? AOE_PER_S : HITS_PER_S)) return { err: "rápido demais" };
  const wanted = Math.round(finite(dmg, 0));
  if (wanted < 1) return { err: "dano inválido" };

  recent.push(now);
  const done = Math.min(wanted, area ? AOE_CAP : HIT_CAP);
  mob.hp -= done;
  mob.hits.set(player.id, (mob.hits.get(player.id) ?? 0) + done);
  if (isRecord(fx)) applyFx(mob, player, fx);
  react(mob, player);
  if (mob.hp > 0) return { ok: true, dmg: done };
  return { ok: true, dmg: done, killed: kill(world, mob, player) };
}

function react(mob: Mob, player: MobPlayer): void {
  if (mob.def.flee) {
    mob.st = "flee";
    mob.fleeT = FLEE_S;
    mob.fleeFrom = player.id;
    return;
  }
  mob.aggressive = true;
  mob.tgt = player.id;
  mob.st = "chase";
}

const upTo = (value: unknown, max: number): number => clamp(finite(value, 0), 0, max);

export function applyFx(mob: Pick<Mob, "def" | "status">, player: Killer, fx: HitFx): void {
  const { status, def } = mob;
  for (const kind of ["bleed", "poison"] as const) {
    const dot = fx[kind];
    if (!isRecord(dot)) continue;
    status[kind] = {
      t: upTo(dot["t"], DOT_MAX_S),
      dps: clamp(Math.round(finite(dot["dps"], 1)), 1, DOT_DPS_MAX),
      src: player.id,
      party: player.party ?? null,
      acc: 0,
    };
  }
  const running = (left: number | undefined): left is number => (left ?? 0) > 0;
  if (fx.stun && !running(status.stunImm)) status.stun = Math.max(status.stun ?? 0, upTo(fx.stun, HOLD_MAX_S));
  if (fx.para && !running(status.paraImm) && !running(status.para))
    status.para = upTo(fx.para, def.boss ? HOLD_MAX_S / 2 : HOLD_MAX_S);
  if (fx.disarm) status.disarm = Math.max(status.disarm ?? 0, upTo(fx.disarm, DISARM_MAX_S));
  if (fx.mortal) status.mortal = Math.max(status.mortal ?? 0, upTo(fx.mortal, MORTAL_MAX_S));
}

const isRed = ({ zone, x, z }: Mob): boolean => zone.red ?? riskAtPoint(x, z) === "semlei";

/** The creature's end: it leaves its loot in a corpse, and a boss may open his chest. */
export function kill(world: MobWorld, mob: Mob, killer: Killer): MobCorpse {
  const now = world.now();
  lose(world, mob, 0);
  const { items, gold } = rollLoot(mob.def, world.rnd);
  const rights = { killer: killer.id, party: killer.party ?? null, rightsUntil: now + LOOT_RIGHTS_S };
  const corpse: MobCorpse = {
    id: world.nextCorpse++,
    mob: mob.id,
    type: mob.type,
    x: mob.x,
    z: mob.z,
    items,
    gold: isRed(mob) ? Math.round(gold * RED_GOLD) : gold,
    ...rights,
    until: now + MOB_CORPSE_S,
    skinned: false,
  };
  world.corpses.set(corpse.id, corpse);
  mob.corpse = corpse.id;
  const { id, type } = mob;
  world.events.push({ t: "mdead", id, by: killer.id, party: rights.party, type, corpse: corpse.id });

  const chest = BOSS_CHESTS[type];
  const place = world.chests[type];
  if (!chest || !place || [...world.corpses.values()].some(({ boss }) => boss === type)) return corpse;
  const { x, z } = place;
  const { name } = chest;
  const opened = world.nextCorpse++;
  const found = chest.roll(world.rnd);
  world.corpses.set(opened, {
    id: opened,
    mob: null,
    type: "chest",
    boss: type,
    name,
    x,
    z,
    ...found,
    ...rights,
    until: now + chest.ttl,
    skinned: true,
  });
  world.events.push({ t: "mchest", id, corpse: opened, name, x, z });
  return corpse;
}

/** Takes a creature out of play until its time comes again. */
function lose(world: MobWorld, mob: Mob, dead: number): void {
  mob.st = "dead";
  mob.hp = 0;
  mob.dead = dead;
  mob.status = {};
  mob.tgt = null;
  mob.moving = false;
  mob.respawnAt = world.now() + respawnDelay(mob.zone, mob.def);
}

const round2 = (value: number): number => Math.round(value * 100) / 100;

/** The player's client has rolled his luck already: this says whether it can be true. */
export function tame(
  world: MobWorld,
  id: number,
  player: MobPlayer,
  skill?: number,
): Refusal | { ok: true; type: string; x: number; z: number; hp: number } {
  const mob = world.mobs.get(id);
  if (!mob || mob.st === "dead") return { err: "O animal não está mais aí." };
  const { type, x, z, def } = mob;
  if (!def.tame || def.boss) return { err: "Essa criatura não pode ser domada." };
  if (!(groundDist(mob, player) <= TAME_REACH)) return { err: "Aproxime-se do animal." };
  if (skill !== undefined && skill < def.tame.min - TAME_MARGIN)
    return { err: "Você não tem chance de domar essa criatura." };
  const hp = Math.max(1, Math.round(mob.hp));
  lose(world, mob, TAMED_AWAY);
  world.events.push({ t: "mtamed", id, by: player.id, ty: type, x: round2(x), z: round2(z), hp });
  return { ok: true, type, x, z, hp };
}
