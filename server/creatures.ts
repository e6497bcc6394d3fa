import { isRecord } from "../client/src/base/loose";
import { finite } from "../client/src/base/numbers";
import { wadesTo } from "../client/src/combat/rules/creature-rules";
import type { Mob, MobEvent, MobSnapshot } from "../client/src/combat/rules/mobs/types";
import { MobWorld } from "../client/src/combat/rules/mobs/world";
import { havenAt } from "../client/src/world/rules/law";
import type { SpawnZone } from "../client/src/world/rules/types";
import { allSpawnZones } from "../client/src/world/rules/zones";
import { MAX_SLOPE, SEA_LEVEL } from "../client/src/world/terrain/bands";
import { CRYPT_POINTS } from "../client/src/world/terrain/dungeons/crypt";
import { MASMORRA_POINTS } from "../client/src/world/terrain/dungeons/levels";
import { heightAt, wallAt } from "../client/src/world/terrain/space";
import { AREAS } from "../client/src/world/terrain/valley";
import { countBoss } from "./events";
import { heroOf } from "./lookups";
import { shareKill } from "./party";
import { atArmsLength } from "./players";
import { truth } from "./records";
import { handKey } from "./roads";
import type { Handlers, Line, Message, Player } from "./types";
import type { GameServer } from "./world";

/** The creatures of the shared world, and who hears what of them. */

/** Metres within which their doings are told. */
const SEEN = 60;
/** Refusals that only mean that the blow came a moment too late. */
const SILENT = new Set(["alvo inválido", "dano inválido"]);

/** Water and rock stop them. */
const walkable = (x: number, z: number, type: string): boolean =>
  heightAt(x, z) > SEA_LEVEL - wadesTo(type) && !wallAt(x, z);

const CHESTS = {
  grakk: MASMORRA_POINTS.covas.chest,
  golem_anciao: MASMORRA_POINTS.forja.chest,
  wyrm_geada: MASMORRA_POINTS.sepulcro.chest,
  velmorath: CRYPT_POINTS.chest,
};

export interface CreatureOptions {
  /** They come before all others. */
  extra?: readonly SpawnZone[];
  zones?: readonly SpawnZone[];
  mark?: number;
}

export const makeCreatures = (world: GameServer, { extra = [], zones, mark = 0 }: CreatureOptions): MobWorld =>
  new MobWorld([...extra, ...(zones ?? allSpawnZones())], {
    mark,
    rnd: world.rnd,
    now: world.now,
    heightAt,
    maxClimb: MAX_SLOPE,
    walk: walkable,
    ...world.ways,
    town: AREAS.town,
    haven: (x, z) => havenAt(x, z) !== null,
    chests: CHESTS,
    isNight: () => world.data.day < 0.22 || world.data.day > 0.78,
  });

const mobErr = (world: GameServer, line: Line, err: string): void => {
  if (!SILENT.has(err)) world.say(line, { t: "mob_err", err });
};

const isUp = (player: Player | null): player is Player => player !== null && player.mob.alive !== false;

export const creatureHandlers: Handlers = {
  matk(world, line, { id, dmg, k, crit, fx }) {
    const { player } = line;
    const mob = world.creatures.mobs.get(Number(id));
    if (!isUp(player) || !mob) return;
    const effects = isRecord(fx) ? fx : null;
    const result = atArmsLength(player, mob, (me) => world.creatures.damage(mob.id, me, dmg, k, effects));
    if ("err" in result) return mobErr(world, line, result.err);
    const hp = Math.max(0, Math.round(mob.hp));
    world.tellNear(mob, SEEN, { t: "mdmg", id: mob.id, hp, dmg: result.dmg, crit, by: player.id });
  },

  mtame(world, line, { id }) {
    const { player } = line;
    if (!isUp(player)) return;
    const hero = heroOf(line);
    const skills = hero ? truth(hero).skills : null;
    const skill = isRecord(skills) ? finite(skills.domar, 0) : undefined;
    const result = world.creatures.tame(Number(id), player.mob, skill);
    if ("err" in result) mobErr(world, line, result.err);
  },

  mskin(world, line, { c }) {
    if (!isUp(line.player)) return;
    const result = world.creatures.skin(Number(c), line.player.mob);
    if ("err" in result) return mobErr(world, line, result.err);
    world.say(line, { t: "mskinned", c, items: result.items });
  },

  mloot(world, line, { c, w }) {
    if (!isUp(line.player)) return;
    const result = world.creatures.loot(Number(c), line.player.mob, w);
    if ("err" in result) return mobErr(world, line, result.err);
    world.hand(line.player, { t: "mlooted", c, ...result });
  },
};

type Teller<T extends MobEvent["t"]> = (world: GameServer, event: Extract<MobEvent, { t: T }>) => void;

const near = (world: GameServer, id: number, message: Message): void => {
  const mob = world.creatures.mobs.get(id);
  if (mob) world.tellNear(mob, SEEN, message);
};

const EVENTS: { readonly [T in MobEvent["t"]]: Teller<T> } = {
  mdead(world, { id, by, type }) {
    near(world, id, { t: "mdead", id });
    const killer = world.players.get(Number(by));
    if (!killer) return;
    world.tell(killer, { t: "mkill", id, ty: type });
    shareKill(world, killer, type);
    countBoss(world, killer, type);
    handKey(world, killer, type);
  },
  mchest: (world, { name, x, z }) => world.tellNear({ x, z }, SEEN, { t: "mchest", name, x, z }),
  mtamed(world, event) {
    const tamer = world.players.get(Number(event.by));
    const mob = world.creatures.mobs.get(event.id);
    if (mob) world.tellNear(mob, SEEN, event, tamer);
    if (tamer) world.hand(tamer, event);
  },
  mspawn: () => {},
  mdot(world, { id, dmg, k, by }) {
    const hp = Math.max(0, Math.round(world.creatures.mobs.get(id)?.hp ?? 0));
    near(world, id, { t: "mdmg", id, hp, dmg, dot: k, by });
  },
  mslam: (world, event) => near(world, event.id, event),
  mbreath: (world, event) => near(world, event.id, event),
  mcast: (world, event) => near(world, event.id, event),
  mstrike(world, { to, ...strike }) {
    const player = world.players.get(Number(to));
    if (player) world.tell(player, strike);
  },
};

export function stepCreatures(world: GameServer, dt: number): void {
  world.creatures.tick(
    dt,
    [...world.players.values()].map((player) => player.mob),
  );
  for (const event of world.creatures.drain()) (EVENTS[event.t] as Teller<typeof event.t>)(world, event);
}

/** A creature as it was last written down: whole for whoever has not seen it, and what is new for all others. */
export interface Written {
  step: number;
  entry: MobSnapshot;
  /** Null until somebody asks. */
  whole: string | null;
  changes: string | null;
}

function write(world: GameServer, mob: Mob, known: boolean): string {
  const old = world.written.get(mob.id);
  const now = old?.step === world.steps ? old : writeAnew(world, mob, old);
  if (known && now.changes !== null) return now.changes;
  now.whole ??= JSON.stringify(now.entry);
  return now.whole;
}

function writeAnew(world: GameServer, mob: Mob, old?: Written): Written {
  const now: Written = { step: world.steps, entry: world.creatures.netEntry(mob), whole: null, changes: null };
  if (old?.step === world.steps - 1) now.changes = changesOf(old.entry, now.entry);
  world.written.set(mob.id, now);
  return now;
}

/** What is new; null where something is no longer there. */
function changesOf(old: MobSnapshot, entry: MobSnapshot): string {
  const now = entry as unknown as { [field: string]: unknown };
  const before = old as unknown as { [field: string]: unknown };
  let text = `{"id":${entry.id}`;
  for (const field in now)
    if (now[field] !== before[field]) text += `,"${field}":${JSON.stringify(now[field] ?? null)}`;
  for (const field in before) if (!(field in now)) text += `,"${field}":null`;
  return `${text}}`;
}

export function tellCreatures(world: GameServer): void {
  world.steps++;
  for (const player of world.players.values()) {
    if (!player.line || world.isBehind(player.line)) {
      player.knowsMobs.clear();
      continue;
    }
    const texts: string[] = [];
    const seen = new Set<number>();
    for (const mob of world.creatures.nearMobs(player.mob)) {
      seen.add(mob.id);
      texts.push(write(world, mob, player.knowsMobs.has(mob.id)));
    }
    const corpses = JSON.stringify(world.creatures.view(player.mob, undefined, true).corpses);
    const news = corpses !== player.corpses;
    player.corpses = corpses;
    player.knowsMobs = seen;
    player.line.write(`{"t":"mobs","l":[${texts.join(",")}]${news ? `,"c":${corpses}` : ""}}`);
  }
  if (world.steps % 500 === 0)
    for (const [id, { step }] of world.written) if (step < world.steps - 1) world.written.delete(id);
}
