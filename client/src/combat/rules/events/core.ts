/*
 * Runs two events as small state machines over a host that supplies the time, the creatures and
 * the players. Each tick first reads the damage dealt so far, then decides whether an event waits,
 * sends its next wave or ends. The damage gathered in the event's state later decides who is
 * rewarded, so it must be read before close wipes it. Changes are told to the outside through
 * host.emit. Times are kept as absolute seconds of the host's clock, while save and load deal in
 * seconds remaining.
 */
import { groundDist, within } from "../../../base/distance";
import { clamp, finite, TAU } from "../../../base/numbers";
import type { GroundPoint } from "../../../base/points";
import type { Rng } from "../../../base/random";
import { ITEMS, MONSTERS } from "../../../data/index";
import { powerScrollIds } from "../loot";
import type { EventSave, EventView } from "../types";
import { INVASION, RITUAL } from "./settings";
import type {
  DamageMap,
  EventHost,
  EventOptions,
  EventPlayer,
  EventState,
  Invasion,
  MobId,
  PlayerKey,
  Ritual,
  SpawnOptions,
  Wave,
} from "./types";

/** The champion rises this near the altar; whoever offers stands at most this far outside the altar's own reach. */
const CHAMPION_SPREAD = 2;
const OFFER_REACH = 3;

/**
 * A square around the origin, its edges included.
 */
export const inValley = (x: number, z: number): boolean => Math.abs(x) <= 250 && Math.abs(z) <= 250;

/**
 * A player whose `alive` is absent counts as living.
 */
const living = ({ alive }: EventPlayer): boolean => alive !== false;
const inTheValley = (player: EventPlayer): boolean => living(player) && inValley(player.x, player.z);
const atTheAltar = (player: EventPlayer): boolean => living(player) && groundDist(player, RITUAL.altar) <= RITUAL.area;

const inParty = ({ party }: EventPlayer): boolean => party != null;

/** Draws `n` players, each by his share of the damage. One may be drawn several times. */
export function pickShares(dmg: DamageMap, n: number, minShare: number, rnd: Rng): PlayerKey[] {
  const total = sum([...dmg.values()]);
  // Written this way round, the test also stops a total that is not a number.
  if (!(total > 0)) return [];
  const eligible = [...dmg].filter(([, dealt]) => dealt / total >= minShare);
  // The draw runs over the eligible alone, so their shares fill the whole range. With damage 60,
  // 35 and 5 and a least share of 0.1, the third drops out and the weight is 95.
  const weight = sum(eligible.map(([, dealt]) => dealt));
  const picks: PlayerKey[] = [];
  for (let i = 0; i < n && eligible.length; i++) {
    // Walks down the list until the drawn amount is used up. With 60 and 35 a draw of 0.7 gives
    // 66.5: the first leaves 6.5, the second goes below 0 and is picked.
    let left = rnd() * weight;
    const picked = eligible.find(([, dealt]) => {
      left -= dealt;
      return left < 0;
    });
    // Rounding can leave a remainder at the end of the list; the last eligible player then gets
    // the pick.
    picks.push((picked ?? eligible.at(-1)!)[0]);
  }
  return picks;
}

const sum = (list: readonly number[]): number => list.reduce((all, n) => all + n, 0);

/** Seconds from now to a time, whole and not below 0. */
const span = (until: number, now: number): number => Math.max(0, Math.round(until - now));

/**
 * The orc invasion and the altar's ritual, for whoever gives it creatures and players. It keeps no clock of its own,
 * draws each chance once, and goes at most one step further in each event with every `tick`.
 */
export class EventCore {
  host: EventHost;
  rnd: Rng | undefined;
  inv: Invasion;
  rit: Ritual;
  /** Damage to the champion, from his death to the end of the ritual. */
  championDmg: DamageMap | null = null;

  constructor(host: EventHost, { rnd, firstIn = INVASION.every }: EventOptions = {}) {
    this.host = host;
    this.rnd = rnd;
    const rest = { st: "idle", wave: 0, mobs: [], dmg: null } as const;
    const next = host.now() + firstIn;
    // Each event needs a mobs array of its own, since waves are pushed into it; the one in `rest`
    // would be shared by both.
    this.inv = { ...rest, mobs: [], next, parts: new Set(), until: 0, penaltyUntil: 0 };
    this.rit = { ...rest, mobs: [], cdUntil: 0, by: null, lastNear: 0 };
  }

  random(): number {
    return this.rnd ? this.rnd() : Math.random();
  }

  tick(players: readonly EventPlayer[] = this.host.players()): void {
    const now = this.host.now();
    this.tickInvasion(now, players);
    this.tickRitual(now, players);
  }

  // ---- what both events share ----

  spawnWave(wave: Wave, centre: GroundPoint, radius: number, options: SpawnOptions): MobId[] {
    const ids: MobId[] = [];
    for (const [type, count, own] of wave) {
      // A type that MONSTERS does not know is passed over without using up draws.
      if (!MONSTERS[type]) continue;
      for (let i = 0; i < count; i++) {
        const angle = this.random() * TAU;
        // The root spreads the creatures evenly over the circle's area: a draw of 0.25 lands at
        // half the radius, which encloses a quarter of the area.
        const far = Math.sqrt(this.random()) * radius;
        const [x, z] = [centre.x + Math.cos(angle) * far, centre.z + Math.sin(angle) * far];
        // What the wave's entry sets for itself wins over the options of the whole wave.
        ids.push(this.host.spawn(type, x, z, { ...options, ...own }));
      }
    }
    return ids;
  }

  /** Notes what the players have dealt so far. */
  collect(event: EventState): void {
    event.dmg ??= new Map();
    // One entry for each pair of creature and player is overwritten, not added to, so collecting
    // again at every tick counts nothing twice. When the host has no hits for a creature, what was
    // noted earlier stays.
    for (const mob of event.mobs)
      for (const [by, n] of this.host.hits(mob) ?? []) event.dmg.set(`${mob}:${by}`, { by, n });
  }

  damageBy(event: EventState): Map<PlayerKey, number> {
    const total = new Map<PlayerKey, number>();
    // Adds up one player's damage over all creatures of the event.
    for (const { by, n } of event.dmg?.values() ?? []) total.set(by, (total.get(by) ?? 0) + n);
    return total;
  }

  anyAlive(event: EventState): boolean {
    return event.mobs.some((mob) => this.host.alive(mob));
  }

  /** The event rests, and its living creatures are gone. */
  close(event: Invasion | Ritual): void {
    // Creatures already dead are left to the host.
    for (const mob of event.mobs) if (this.host.alive(mob)) this.host.remove(mob);
    event.st = "idle";
    event.wave = 0;
    event.mobs = [];
    event.dmg = null;
  }

  // ---- the invasion ----

  tickInvasion(now: number, players: readonly EventPlayer[]): void {
    const { inv } = this;
    if (inv.st === "on") this.fightInvasion(now, players);
    else if (inv.st === "warn") {
      if (now < inv.next) return;
      // The valley is looked at again when the warning runs out: if everyone has left or died
      // meanwhile, the invasion is called off and a full interval begins.
      if (players.some(inTheValley)) this.startInvasion(now);
      else {
        inv.st = "idle";
        inv.next = now + INVASION.every;
        this.host.emit({ t: "evcancel", k: "inv" });
      }
    } else if (now >= inv.next - INVASION.warn) {
      if (players.some(inTheValley)) {
        inv.st = "warn";
        // A late warning, as after a load with no time left, still gives at least one second
        // before the start.
        inv.next = Math.max(inv.next, now + 1);
        // While warning, `next` is the moment of the start, and players are told the seconds until
        // then.
        this.host.emit({ t: "evwarn", k: "inv", in: Math.round(inv.next - now) });
      } else inv.next = now + INVASION.warn + INVASION.retry;
    }
  }

  startInvasion(now: number): void {
    const { inv } = this;
    inv.st = "on";
    inv.until = now + INVASION.limit;
    inv.parts = new Set();
    inv.dmg = null;
    inv.mobs = [];
    inv.wave = 0;
    this.nextInvaders();
    this.host.emit({ t: "evstart", k: "inv", wave: 1, of: INVASION.waves.length, limit: INVASION.limit });
  }

  nextInvaders(): void {
    const { inv } = this;
    // `wave` counts the waves begun, so it is also the index of the next one: 0 before the first,
    // 1 once that has been sent.
    const wave = INVASION.waves[inv.wave++];
    const { camp, path } = INVASION;
    // The fallen of earlier waves stay in the list, so collect goes on asking for their hits.
    if (wave) inv.mobs.push(...this.spawnWave(wave, camp, camp.r, { march: path, ev: "inv" }));
  }

  fightInvasion(now: number, players: readonly EventPlayer[]): void {
    const { inv } = this;
    // Comes before the end is decided, and before gatherParties, which needs the damage to know
    // who fights.
    this.collect(inv);
    this.gatherParties(players);
    // The time comes first: a last wave that falls as it runs out comes too late.
    if (now >= inv.until) this.endInvasion(false, now);
    else if (this.anyAlive(inv)) return;
    else if (inv.wave >= INVASION.waves.length) this.endInvasion(true, now);
    else {
      this.nextInvaders();
      const of = INVASION.waves.length;
      this.host.emit({ t: "evwave", k: "inv", wave: inv.wave, of, endsIn: Math.round(inv.until - now) });
    }
  }

  /** Friends of those who fight take part by standing near an invader. */
  gatherParties(players: readonly EventPlayer[]): void {
    const { inv, host } = this;
    // Where the host cannot tell positions, or nobody is in a party, being near counts for
    // nothing.
    if (!host.pos || !players.some(inParty)) return;
    const fighters = this.damageBy(inv);
    // A party qualifies as soon as one of its present members has dealt damage.
    const parties = new Set(players.filter(({ id, party }) => party != null && fighters.has(id)).map((p) => p.party));
    if (!parties.size) return;
    const places = inv.mobs.filter((mob) => host.alive(mob)).map((mob) => host.pos?.(mob));
    for (const player of players) {
      if (player.party == null || !parties.has(player.party)) continue;
      // Once added, a friend remains a participant even if he walks away; the set is replaced when
      // the next invasion starts.
      if (places.some((place) => place && within(player, place, INVASION.near))) inv.parts.add(player.id);
    }
  }

  endInvasion(win: boolean, now: number): void {
    const { inv } = this;
    this.collect(inv);
    // The set joins fighters and helpers, so somebody who is both is rewarded once.
    const defenders = new Set([...this.damageBy(inv).keys(), ...inv.parts]);
    const { item, chance, ...pay } = INVASION.reward;
    const rewards = [...(win ? defenders : [])].map((id) => {
      // The draw stands first in the condition, so each defender uses up one even if the item is
      // unknown.
      const lucky = this.random() < chance && !!ITEMS[item];
      return { to: String(id), ...pay, items: lucky ? [{ id: item, qty: 1 }] : [] };
    });
    if (!win) inv.penaltyUntil = now + INVASION.penalty.dur;
    this.close(inv);
    // The interval runs from the end of the fight, not from its start.
    inv.next = now + INVASION.every;
    this.host.emit({ t: "evend", k: "inv", win, rewards, penalty: win ? 0 : INVASION.penalty.dur });
  }

  // ---- the ritual ----

  startRitual(player: EventPlayer | null | undefined, now = this.host.now()): { ok: true } | { err: string } {
    const { rit } = this;
    const { altar } = RITUAL;
    if (rit.st === "on") return { err: "O ritual já está acontecendo." };
    if (now < rit.cdUntil)
      return { err: `O altar ainda está adormecido (${Math.ceil((rit.cdUntil - now) / 60)} min).` };
    // The player must be alive and within the altar's radius plus 3 m.
    if (!player || !living(player) || groundDist(player, altar) > altar.r + OFFER_REACH)
      return { err: "Aproxime-se do altar." };
    const by = player.id;
    // The cooldown begins with the offering, so a ritual that fails uses it up as well. Setting
    // lastNear to now gives the full time of grace before the ritual counts as abandoned.
    Object.assign(rit, { st: "on", wave: 1, by, dmg: null, lastNear: now, cdUntil: now + RITUAL.cd });
    rit.mobs = this.spawnWave(RITUAL.waves[0]!, altar, RITUAL.spread, { ev: "rit" });
    this.host.emit({ t: "evstart", k: "rit", wave: 1, of: RITUAL.waves.length, by: String(by) });
    return { ok: true };
  }

  tickRitual(now: number, players: readonly EventPlayer[]): void {
    const { rit, host } = this;
    if (rit.st !== "on") return;
    // Collected before either ending, so the last blows count.
    this.collect(rit);
    const near = players.filter(atTheAltar).length;
    // One living player near the altar is enough to start the time of abandonment afresh.
    if (near) rit.lastNear = now;
    else if (now - rit.lastNear > RITUAL.abandon) {
      this.endRitual(false, now);
      return;
    }
    if (this.anyAlive(rit)) return;
    const of = RITUAL.waves.length;
    if (rit.wave >= of) {
      // The last creature spawned is taken for the champion, so he must be the last entry of the
      // last wave.
      const champion = rit.mobs.at(-1);
      // Without hits for him this is null, and endRitual shares the loot by the damage of the
      // whole ritual instead.
      this.championDmg = champion === undefined ? null : host.hits(champion);
      this.endRitual(true, now);
      return;
    }
    const wave = RITUAL.waves[rit.wave++]!;
    const champion = rit.wave === of;
    // The champion grows with those near the altar as he rises: one player, or none, gives 1,
    // three give 1 + 2 * groupHp, and beyond groupMax he grows no more.
    const hpMult = champion ? 1 + RITUAL.groupHp * (clamp(near, 1, RITUAL.groupMax) - 1) : 1;
    const spread = champion ? CHAMPION_SPREAD : RITUAL.spread;
    rit.mobs.push(...this.spawnWave(wave, RITUAL.altar, spread, { ev: "rit", hpMult }));
    host.emit({ t: "evwave", k: "rit", wave: rit.wave, of, champion, hpMult });
  }

  endRitual(win: boolean, _now?: number): void {
    const { rit } = this;
    this.collect(rit);
    const fighters = this.damageBy(rit);
    // Loot goes by damage to the champion, while `champs` names everyone who dealt damage in any
    // wave.
    const loot = win ? this.shareLoot(this.championDmg ?? fighters) : [];
    const champs = win ? [...fighters.keys()].map(String) : [];
    this.close(rit);
    rit.by = null;
    this.championDmg = null;
    this.host.emit({ t: "evend", k: "rit", win, loot, champs });
  }

  shareLoot(dmg: DamageMap): { to: string; items: { id: string; qty: number }[] }[] {
    const rnd = () => this.random();
    const scrolls = powerScrollIds();
    const prize = (to: PlayerKey, id: string) => ({ to: String(to), items: [{ id, qty: 1 }] });
    // All winners are drawn before the first scroll is, and one player may win several times. The
    // draws are made even when there are no scrolls to give.
    const picks = pickShares(dmg, RITUAL.power, RITUAL.minShare, rnd);
    const loot = scrolls.length
      ? picks.map((to) => prize(to, scrolls[Math.floor(this.random() * scrolls.length)]!))
      : [];
    // A separate draw, so a winner of scrolls can get this prize too.
    for (const to of pickShares(dmg, 1, RITUAL.minShare, rnd)) loot.push(prize(to, RITUAL.amago));
    return loot;
  }

  // ---- what others ask ----

  view(now = this.host.now()): EventView {
    const { inv, rit } = this;
    const left = (event: EventState): number => event.mobs.filter((mob) => this.host.alive(mob)).length;
    return {
      inv: {
        st: inv.st,
        wave: inv.wave,
        of: INVASION.waves.length,
        left: left(inv),
        endsIn: inv.st === "on" ? span(inv.until, now) : 0,
        startsIn: inv.st === "warn" ? span(inv.next, now) : 0,
        penaltyIn: span(inv.penaltyUntil, now),
      },
      rit: { st: rit.st, wave: rit.wave, of: RITUAL.waves.length, left: left(rit), cdIn: span(rit.cdUntil, now) },
    };
  }

  /** Factor on the prices of the town's vendors. */
  priceMult(now = this.host.now()): number {
    return now < this.inv.penaltyUntil ? INVASION.penalty.mult : 1;
  }

  /** The timers alone: a running event is not kept. */
  save(now = this.host.now(), out: EventSave = { invIn: 0, penIn: 0, ritCd: 0 }): EventSave {
    // Once tickInvasion has begun an invasion, `next` is past and 0 is written; after loading, the
    // next one is then due at once.
    out.invIn = span(this.inv.next, now);
    out.penIn = span(this.inv.penaltyUntil, now);
    out.ritCd = span(this.rit.cdUntil, now);
    return out;
  }

  /** The timers of another character, or those of somebody new. Both events rest. */
  restart(saved: Partial<EventSave> | null | undefined, now = this.host.now()): void {
    // The defaults come first, because load leaves a timer as it is when its saved value is absent
    // or not finite.
    this.inv.next = now + INVASION.every;
    this.inv.penaltyUntil = 0;
    this.rit.cdUntil = 0;
    this.load(saved, now);
  }

  load(saved: Partial<EventSave> | null | undefined, now = this.host.now()): void {
    if (!saved) return;
    const { inv, rit } = this;
    // Seconds left become a time on the present clock. A negative value is due now, and one that
    // is too large is cut to the timer's full length.
    const due = (seconds: unknown, most: number, otherwise: number): number =>
      Number.isFinite(seconds) ? now + clamp(finite(seconds, 0), 0, most) : otherwise;
    inv.next = due(saved.invIn, INVASION.every, inv.next);
    inv.penaltyUntil = due(saved.penIn, INVASION.penalty.dur, inv.penaltyUntil);
    rit.cdUntil = due(saved.ritCd, RITUAL.cd, rit.cdUntil);
  }
}
