import { isRecord, type Loose } from "../../base/loose";
import { finite } from "../../base/numbers";
import type { GroundPoint } from "../../base/points";
import { cleanEvents, cleanHonor } from "../../combat/rules/events/record";
import { knownPosts } from "../../data/caravan-posts";
import { MONSTERS, mealOf, SKILLS, SPELLS } from "../../data/index";
import { cleanIlha, ilhaFromHouse } from "../../island/rules/record";
import { VALLEY_HALF } from "../../world/terrain/bands";
import { regionAt } from "../../world/terrain/frames";
import { cleanQuests } from "./aims/contract-record";
import { cleanDiario, cleanTut } from "./aims/guide-record";
import { cleanChains } from "./aims/story-record";
import { isHexColor, normalizeSkin, sanitizeLook } from "./appearance";
import { cleanBank, cleanChests, cleanCorpse, cleanEquip, cleanPets, cleanStacks } from "./belongings-record";
import { cleanHotbars } from "./hotbar-record";
import { knownAreas } from "./known-areas";
import type { CharacterState } from "./types";

/** A record on its way into the game, with the fields that only old ones have. */
type StoredRecord = CharacterState & { house?: unknown; hotbar?: unknown };

/** Makes one field of a record sound. `undefined` removes it. */
type Cleaner<Field extends keyof CharacterState> = (value: unknown, record: StoredRecord) => CharacterState[Field];

const isText = (v: unknown): v is string => typeof v === "string";
const text = (v: unknown): string | undefined => (isText(v) ? v : undefined);
const number = (v: unknown): number | undefined => (Number.isFinite(v) ? (v as number) : undefined);
/** What play adds to. A text here would grow with every frame. */
const counter = (v: unknown): number => finite(v, 0);
const record = (v: unknown): Loose => (isRecord(v) ? v : {});

/** A value for every skill there is. */
const bySkill = <T>(value: (id: string) => T): Record<string, T> =>
  Object.fromEntries(Object.keys(SKILLS).map((id) => [id, value(id)]));

/** The numbers of a stored table, under the keys that may have one. */
function numbersOf(v: unknown, allowed: (key: string, n: number) => boolean = () => true): Record<string, number> {
  const numbers: Record<string, number> = {};
  for (const [key, n] of Object.entries(record(v))) if (typeof n === "number" && allowed(key, n)) numbers[key] = n;
  return numbers;
}

/**
 * JSON reads 1e999 as infinite, and play with such a number never ends: it counts as missing, wherever it stands.
 * However deep a damaged record is nested, the walk has a list of its own and no stack to exhaust.
 */
function dropInfinite(stored: Loose): void {
  const open: object[] = [stored];
  for (let held = open.pop(); held; held = open.pop()) {
    for (const [key, value] of Object.entries(held)) {
      if (typeof value === "number" && !Number.isFinite(value)) (held as Loose)[key] = undefined;
      else if (typeof value === "object" && value !== null) open.push(value);
    }
  }
}

const START = { x: 0, z: 6 };
/** Metres round an area in which somebody may still stand. */
const OUTSKIRTS = 60;

/** A place in one of the areas: from anywhere else nobody would find back. */
function cleanPlace(v: unknown): GroundPoint {
  const { x, z } = record(v);
  if (typeof x !== "number" || typeof z !== "number") return { ...START };
  const { cx, cz, half } = regionAt(x) ?? { cx: 0, cz: 0, half: VALLEY_HALF };
  const inside = Math.max(Math.abs(x - cx), Math.abs(z - cz)) <= half + OUTSKIRTS;
  return inside ? { x, z } : { ...START };
}

/**
 * Every field of a character, and what it must be. A cleaner may read the fields above its own: they are clean already.
 * What belongs to a feature is cleaned beside the feature's rules.
 */
const CLEANERS: { readonly [Field in keyof Required<CharacterState>]: Cleaner<Field> } = {
  v: number,
  name: (v) => text(v) || "Viajante",
  color: (v) => (isHexColor(v) ? v : "#2f6fd6"),
  skin: normalizeSkin,
  look: sanitizeLook,
  template: text,
  created: number,
  conta: text,
  srvRev: number,
  srvDe: text,
  srvRevs: (v) => (isRecord(v) ? numbersOf(v) : undefined),
  stage: (v) => (v ? true : undefined),
  opts: (v) => Object.fromEntries(Object.entries(record(v)).map(([option, on]) => [option, on === true])),

  skills: (v) => bySkill((id) => Math.max(0, finite(record(v)[id], 0))),
  locks: (v) => bySkill((id) => (record(v)[id] === "lock" ? "lock" : "up")),
  skillMax: (v) => numbersOf(v, (id, cap) => !!SKILLS[id] && cap > 0),
  stats(v) {
    const { str, dex, int } = record(v);
    return { str: finite(str, 30), dex: finite(dex, 30), int: finite(int, 30) };
  },
  hp: (v) => Math.max(0, finite(v, 30)),
  mana: (v) => finite(v, 30),
  stam: (v) => finite(v, 30),
  // Whoever closed the page while falling is dead all the same.
  ghost: (v, { hp }) => hp <= 0 || (v === undefined ? undefined : !!v),
  pos: cleanPlace,
  dayTime: (v) => finite(v, 0.32),

  gold: counter,
  inv: cleanStacks,
  equip: cleanEquip,
  lastWeapon: (v) => (v === null ? null : text(v)),
  bank: cleanBank,
  corpse: cleanCorpse,
  tesouros: cleanChests,
  chefes: (v) => (isRecord(v) ? numbersOf(v, (type) => !!MONSTERS[type]) : undefined),
  consign: (v) => (Array.isArray(v) ? v.filter(isRecord) : undefined),
  spells: (v) => (Array.isArray(v) ? v.filter((id) => isText(id) && SPELLS[id]) : []),
  pets: cleanPets,
  hotbars: (v, { hotbar, equip }) => cleanHotbars(v, hotbar, equip.weapon),
  refeicao(v) {
    const { id, t } = record(v);
    return isText(id) ? mealOf(id, finite(t, 0)) : null;
  },

  playT: counter,
  kills: counter,
  fame: counter,
  karma: counter,
  murders: counter,
  murderDecay: counter,
  honor: cleanHonor,
  ev: cleanEvents,
  quests: cleanQuests,
  // An old house in the village still counts as experience, so the guide comes before the island.
  tut: cleanTut,
  dicaMago: (v) => (isRecord(v) ? numbersOf(v) : undefined),
  cadeias: cleanChains,
  viagem: knownPosts,
  mundi: (v) => (Array.isArray(v) ? knownAreas(v) : undefined),
  diario: cleanDiario,
  ilha(v, { house }) {
    const ilha = cleanIlha(isRecord(house) && !v ? ilhaFromHouse(house) : v);
    if (!ilha) return undefined;
    ilha.bau = cleanStacks(ilha.bau);
    return ilha;
  },
  bauCosta: number,
  bauBrenhas: number,
  bauDesf: number,
  bauVarga: number,
  bauErmo: number,
};

/**
 * Makes any record a playable one, in place: fills what is missing, drops what the catalogues do not hold (any more),
 * turns old forms into today's. Every record that enters the game passes through here.
 */
export function normalizeState(stored: unknown): CharacterState {
  const state = record(stored);
  dropInfinite(state);
  for (const [field, clean] of Object.entries(CLEANERS)) {
    const value = clean(state[field], state as unknown as StoredRecord);
    if (value === undefined) delete state[field];
    else state[field] = value;
  }
  delete state.house;
  delete state.hotbar;
  return state as unknown as CharacterState;
}
