import { isRecord, type Loose } from "../../base/loose";
import { finite } from "../../base/numbers";
import { cleanEvents, cleanHonor } from "../../combat/rules/events/record";
import { knownPosts } from "../../data/caravan-posts";
import { mealOf, SKILLS, SPELLS } from "../../data/index";
import { cleanIlha, ilhaFromHouse } from "../../island/rules/record";
import type { CharacterState } from "../types";
import { cleanQuests } from "./aims/contract-record";
import { cleanDiario, cleanTut } from "./aims/guide-record";
import { cleanChains } from "./aims/story-record";
import { isHexColor, normalizeSkin, sanitizeLook } from "./appearance";
import { cleanBank, cleanCorpse, cleanEquip, cleanPets, cleanStacks } from "./belongings-record";
import { cleanHotbars } from "./hotbar-record";
import { knownAreas } from "./known-areas";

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

/** JSON reads 1e999 as infinite, and play with such a number never ends: it counts as missing, wherever it stands. */
function dropInfinite(held: Loose | unknown[]): void {
  for (const [key, value] of Object.entries(held)) {
    if (typeof value === "number" && !Number.isFinite(value)) (held as Loose)[key] = undefined;
    else if (typeof value === "object" && value !== null) dropInfinite(value as Loose);
  }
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
  pos(v) {
    const { x, z } = record(v);
    return Number.isFinite(x) && Number.isFinite(z) ? { x: x as number, z: z as number } : { x: 0, z: 6 };
  },
  dayTime: (v) => finite(v, 0.32),

  gold: counter,
  inv: cleanStacks,
  equip: cleanEquip,
  lastWeapon: (v) => (v === null ? null : text(v)),
  bank: cleanBank,
  corpse: cleanCorpse,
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
