/*
 * Turns loosely typed saved data into an `IslandRecord`. `cleanIlha` builds a new record field by
 * field, so unknown fields vanish, and hands the farm to `cleanLotes`, which works down through
 * plots and pens to each animal and its kept mount. The same `now` is passed all the way down, so
 * one clock bounds the stored times. `ilhaFromHouse` starts a fresh record from an old house,
 * while `ilhaLotes` repairs a record already in use, in place.
 */
import { isRecord, type Loose, numberFrom } from "../../base/loose";
import { clamp } from "../../base/numbers";
import { bardaStats, CROPS, FARM, FARM_RULE, ISLAND_STATIONS, MATS, MONSTERS } from "../../data/index";
import { cleanCoat, cleanPetName } from "../../data/pets";
import type { ItemStack } from "../../data/types";
import { FARM_CYCLE, PEN_MAX, PLOTS_PER_SITE, SITE_COUNT, TROUGH_MAX } from "./farm-numbers";
import { ISLAND, ISLAND_MAX_LEVEL, ISLAND_QUAYS, islandLevel } from "./layout";
import type { IslandPlot, IslandRecord, IslandSites, KeptMount, Pen, PenAnimal } from "./types";

/**
 * Rebuilds the island of a stored character. Nothing stored is taken on trust: what is malformed gets its default or
 * is dropped, and nothing here ever fails. `now` is the wall clock in milliseconds.
 */

const entriesOf = (v: unknown): [string, unknown][] => (isRecord(v) ? Object.entries(v) : []);

const within = (v: unknown, lo: number, hi: number, otherwise = lo): number => clamp(numberFrom(v, otherwise), lo, hi);
/**
 * Clamps first and cuts the fraction afterwards, so with whole bounds the result stays in range:
 * 7.9 within 0 to 12 gives 7, and 99 gives 12.
 */
const whole = (v: unknown, lo: number, hi: number, otherwise = lo): number => Math.trunc(within(v, lo, hi, otherwise));

/** The form of `posKey`. */
const POS_KEY = /^-?\d+:-?\d+$/;

export function cleanIlha(raw: unknown, now = Date.now()): IslandRecord | null {
  if (!isRecord(raw)) return null;
  // For the level, `|| 1` turns 0 into 1 before the clamp; 9 ends as 3.
  const record: IslandRecord = {
    nivel: clamp(Math.trunc(numberFrom(raw.nivel, 1)) || 1, 1, ISLAND_MAX_LEVEL),
    porto: typeof raw.porto === "string" && ISLAND_QUAYS[raw.porto] ? raw.porto : "vila",
    bau: Array.isArray(raw.bau) ? raw.bau.filter((stack) => isRecord(stack) && typeof stack.id === "string") : [],
    criada: numberFrom(raw.criada, now) || now,
    nos: {},
    peixe: { n: 0, t: 0 },
    lotes: cleanLotes(raw.lotes, now),
  };
  // Zero or a negative value leaves `regT` unset instead of storing 0.
  const changed = numberFrom(raw.regT, 0);
  // A device whose clock was wrong once must not bind the island for ever.
  if (changed > 0) record.regT = Math.min(changed, now);
  // Shared by nodes and pond: a time may lie at most one full rest, six hours, ahead of `now`, so
  // a bad value cannot keep a node empty for longer.
  const rest = (t: unknown): number => clamp(numberFrom(t, 0), 0, now + ISLAND.noRespawnH * 3_600_000);
  if (raw.migrada) record.migrada = true;
  if (raw.aviso) record.aviso = typeof raw.aviso === "string" ? raw.aviso : true;
  for (const [key, node] of entriesOf(raw.nos))
    if (POS_KEY.test(key) && isRecord(node)) record.nos[key] = { c: whole(node.c, 0, 12), t: rest(node.t) };
  if (isRecord(raw.peixe)) record.peixe = { n: whole(raw.peixe.n, 0, ISLAND.peixeMax), t: rest(raw.peixe.t) };
  return record;
}

/**
 * The single-digit test comes first because `Number` alone would also accept forms such as "01" or
 * an empty key, giving one site several names.
 */
const siteKey = (key: string, kind: keyof typeof SITE_COUNT): boolean =>
  /^\d$/.test(key) && Number(key) < SITE_COUNT[kind];

export function cleanLotes(raw: unknown, now = Date.now()): IslandSites {
  const sites: IslandSites = { plant: {}, curral: {}, est: {} };
  if (!isRecord(raw)) return sites;
  // Each list is rebuilt to exactly `PLOTS_PER_SITE` places, since a plot's index is its position
  // in the field. Longer lists are cut and gaps become null.
  for (const [key, plots] of entriesOf(raw.plant))
    if (siteKey(key, "plant") && Array.isArray(plots))
      sites.plant[key] = Array.from({ length: PLOTS_PER_SITE }, (_, i) => cleanPlot(plots[i], now));
  for (const [key, pen] of entriesOf(raw.curral))
    if (siteKey(key, "curral") && isRecord(pen)) sites.curral[key] = cleanPen(pen, now);
  // A kind of station stands only once. Single-digit keys are visited in ascending order, so with
  // "forja" at sites 0 and 1, site 0 keeps it.
  const standing = new Set<string>();
  for (const [key, station] of entriesOf(raw.est)) {
    if (!siteKey(key, "est") || typeof station !== "string" || !ISLAND_STATIONS[station]) continue;
    if (standing.has(station)) continue;
    standing.add(station);
    sites.est[key] = station;
  }
  return sites;
}

function cleanPlot(raw: unknown, now: number): IslandPlot | null {
  if (!isRecord(raw) || typeof raw.c !== "string" || !CROPS[raw.c]) return null;
  // With the planting time held to one cycle ahead, `plantTimeLeft` can never exceed two cycles.
  const plot: IslandPlot = { c: raw.c, t: Math.min(numberFrom(raw.t, now), now + FARM_CYCLE) };
  if (raw.a) plot.a = 1;
  return plot;
}

function cleanPen(raw: Loose, now: number): Pen {
  const stored = Array.isArray(raw.an) ? raw.an : [];
  // Cutting to `PEN_MAX` comes after filtering, so malformed entries do not use up places.
  const an = stored
    .map((animal) => cleanPenAnimal(animal, now))
    .filter((animal) => animal !== null)
    .slice(0, PEN_MAX);
  const taken = new Set<number>();
  // The first holder of an id keeps it; a zero or repeated id is replaced. Four animals that all
  // carry 1 become 1, 2, 3 and 4.
  for (const animal of an) {
    while (!animal.id || taken.has(animal.id)) animal.id = freeId(taken);
    taken.add(animal.id);
  }
  const cn: Pen["cn"] = {};
  for (const [species, days] of entriesOf(raw.cn)) {
    const def = FARM[species];
    if (def) cn[species] = whole(days, 0, def.cria);
  }
  // A pen time ahead of `now` would stop `advancePenDays` from counting days until the clock
  // caught up. `uid` is raised to the highest id in use because `addPenAnimal` increments it
  // before handing it out: with ids up to 4, the next animal gets 5.
  return {
    t: Math.min(numberFrom(raw.t, now), now),
    cocho: whole(raw.cocho, 0, TROUGH_MAX),
    est: within(raw.est, 0, 99),
    cn,
    an,
    uid: Math.max(whole(raw.uid, 0, 1_000_000), ...taken, 0),
  };
}

/** Counted, not drawn: the source of chance may be a constant while the game is tried. */
function freeId(taken: ReadonlySet<number>): number {
  // The count is only a starting guess: if just id 2 is taken, the search starts at 2 and answers
  // 3.
  let id = taken.size + 1;
  while (taken.has(id)) id++;
  return id;
}

export function cleanPenAnimal(raw: unknown, now: number): PenAnimal | null {
  if (!isRecord(raw) || typeof raw.sp !== "string") return null;
  const def = FARM[raw.sp];
  if (!def) return null;
  const animal: PenAnimal = {
    id: whole(raw.id, 0, 1_000_000),
    sp: raw.sp,
    g: whole(raw.g, 0, def.cresce),
    f: whole(raw.f, 0, 999),
    p: {},
  };
  if (raw.mg) animal.mg = 1;
  if (isRecord(raw.p))
    for (const [product, daily] of Object.entries(def.prod ?? {})) {
      // The same ceiling that `feed` applies: `acumula` days of the daily amount. Products the
      // species does not give are never looked up.
      const n = whole(raw.p[product], 0, daily * FARM_RULE.acumula);
      if (n) animal.p[product] = n;
    }
  if (!def.montaria) return animal;
  const pet = cleanKeptMount(raw.pet, raw.sp);
  if (pet) {
    animal.pet = pet;
    // A kept mount counts as grown whatever was stored; a mount animal without a valid one is
    // marked as born in the pen.
    animal.g = def.cresce;
  } else animal.cria = 1;
  const retry = numberFrom(raw.am, 0);
  if (retry > 0) animal.am = Math.min(retry, now + FARM_RULE.amansarRetryH * 3_600_000);
  return animal;
}

function cleanKeptMount(raw: unknown, species: string): KeptMount | null {
  const def = MONSTERS[species];
  if (!isRecord(raw) || !def?.tame) return null;
  const { barda } = raw;
  const worn: KeptMount["barda"] =
    def.barding && isRecord(barda) && typeof barda.mat === "string" && MATS[barda.mat]?.fam === "metal"
      ? { mat: barda.mat, exc: !!barda.exc, dura: whole(barda.dura, 0, 999) }
      : undefined;
  // Barding changes the upper limit of hit points, so it must be settled first. Missing hit points
  // mean full, and the least is 1.
  const most = worn ? bardaStats(worn).hp : def.hp;
  const pet: KeptMount = { name: cleanPetName(raw.name), hp: whole(raw.hp, 1, most, most) };
  const coat = cleanCoat(raw.coat);
  if (worn) pet.barda = worn;
  // Compared with undefined so that a falsy coat value is still kept.
  if (coat !== undefined) pet.coat = coat;
  return pet;
}

const HOUSE_LEVEL: { readonly [type: string]: number | undefined } = { cabana: 1, casa: 2, torre: 3 };

/** The island that takes the place of a house which once stood in the village. */
export function ilhaFromHouse(house: { type?: unknown; chest?: unknown }, now = Date.now()): IslandRecord {
  // `Object.hasOwn` keeps inherited names such as "constructor" from matching; they fall back to
  // "cabana", level 1.
  const type = typeof house.type === "string" && Object.hasOwn(HOUSE_LEVEL, house.type) ? house.type : "cabana";
  const nivel = HOUSE_LEVEL[type] ?? 1;
  return {
    nivel,
    porto: "vila",
    bau: Array.isArray(house.chest) ? (house.chest as ItemStack[]) : [],
    criada: now,
    migrada: true,
    aviso: islandLevel(nivel).nome,
    nos: {},
    peixe: { n: 0, t: 0 },
    lotes: cleanLotes(null, now),
  };
}

/** The farm of an island, made whole when a part of it is missing. */
export function ilhaLotes(record: IslandRecord): IslandSites {
  // Fills only what is null or undefined and returns the record's own object, so changes made to
  // the result land in the record.
  record.lotes ??= { plant: {}, curral: {}, est: {} };
  record.lotes.plant ??= {};
  record.lotes.curral ??= {};
  record.lotes.est ??= {};
  return record.lotes;
}
