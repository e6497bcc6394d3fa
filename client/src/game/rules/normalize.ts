import { above0, isRecord, type Loose, wholeFrom } from "../../base/loose";
import { finite } from "../../base/numbers";
import type { PetRecord } from "../../combat/types";
import { knownPosts } from "../../data/caravan-posts";
import {
  cleanFilhote,
  cleanPetStack,
  GEAR_TYPES,
  ITEMS,
  MATS,
  MONSTERS,
  mealOf,
  QUESTS,
  SKILLS,
  SPELLS,
  STYLE_NAMES,
} from "../../data/index";
import type { Equipment, ItemPiece, ItemStack } from "../../data/types";
import { cleanIlha, ilhaFromHouse } from "../../island/rules/record";
import type { CharacterState, Hotbar, HotbarEntry } from "../types";
import { isHexColor, normalizeSkin, sanitizeLook } from "./appearance";
import { combatStyle } from "./gear";
import { cleanDiario, cleanTut } from "./guide-record";
import { cleanChains } from "./story-record";

/** What play adds to. A text here would grow with every frame. */
const COUNTERS = ["fame", "karma", "murders", "murderDecay", "kills", "playT"] as const;

/**
 * Makes any record a playable one, in place: fills what is missing, drops what the catalogues do not hold (any more),
 * turns old forms into today's. Every record that enters the game passes through here.
 */
export function normalizeState(record: unknown): CharacterState {
  const raw: Loose = isRecord(record) ? record : {};
  const state = raw as unknown as CharacterState & { house?: unknown; hotbar?: unknown };

  body(raw, state);
  belongings(raw, state);
  state.quests = cleanQuests(raw.quests);
  // An old house in the village still counts as experience, so the guide comes before the island.
  state.tut = cleanTut(raw.tut, state);
  state.cadeias = cleanChains(raw.cadeias);
  state.viagem = knownPosts(raw.viagem);
  state.diario = cleanDiario(raw.diario);
  if (!isRecord(raw.dicaMago)) delete state.dicaMago;
  for (const key of COUNTERS) state[key] = finite(raw[key], 0);
  const meal = isRecord(raw.refeicao) ? raw.refeicao : null;
  state.refeicao = typeof meal?.id === "string" ? mealOf(meal.id, finite(meal.t, 0)) : null;
  island(raw, state);

  const style = combatStyle(state.equip.weapon);
  if (Array.isArray(raw.hotbar) && !state.hotbars[style]) state.hotbars[style] = cleanHotbar(raw.hotbar);
  delete state.hotbar;
  return state;
}

function body(raw: Loose, state: CharacterState): void {
  const skills: Loose = isRecord(raw.skills) ? raw.skills : {};
  const locks: Loose = isRecord(raw.locks) ? raw.locks : {};
  const caps: Loose = isRecord(raw.skillMax) ? raw.skillMax : {};
  state.skills = {};
  state.locks = {};
  state.skillMax = {};
  for (const id of Object.keys(SKILLS)) {
    state.skills[id] = Math.max(0, finite(skills[id], 0));
    state.locks[id] = locks[id] === "lock" ? "lock" : "up";
    const cap = caps[id];
    if (above0(cap)) state.skillMax[id] = cap;
  }
  const stats: Loose = isRecord(raw.stats) ? raw.stats : {};
  state.stats = { str: finite(stats.str, 30), dex: finite(stats.dex, 30), int: finite(stats.int, 30) };
  state.hp = finite(raw.hp, 30);
  state.mana = finite(raw.mana, 30);
  state.stam = finite(raw.stam, 30);
  // Whoever closed the page while falling is dead all the same.
  if (state.hp <= 0) {
    state.hp = 0;
    state.ghost = true;
  }
  const pos: Loose = isRecord(raw.pos) ? raw.pos : {};
  const placed = Number.isFinite(pos.x) && Number.isFinite(pos.z);
  state.pos = placed ? { x: pos.x as number, z: pos.z as number } : { x: 0, z: 6 };
  state.name = typeof raw.name === "string" && raw.name ? raw.name : "Viajante";
  state.color = isHexColor(raw.color) ? raw.color : "#2f6fd6";
  state.skin = normalizeSkin(raw.skin);
  state.look = sanitizeLook(raw.look);
  state.dayTime = finite(raw.dayTime, 0.32);
  if (!isRecord(raw.opts)) state.opts = {};
}

function belongings(raw: Loose, state: CharacterState): void {
  state.gold = finite(raw.gold, 0);
  state.inv = cleanStacks(raw.inv);
  state.equip = cleanEquip(raw.equip);
  const bank: Loose = isRecord(raw.bank) ? raw.bank : {};
  state.bank = { items: cleanStacks(bank.items), gold: finite(bank.gold, 0) };
  state.spells = textList(raw.spells).filter((id) => SPELLS[id]);
  state.pets = Array.isArray(raw.pets) ? raw.pets.map(cleanPet).filter((pet) => pet !== null) : [];
  const bars: Loose = isRecord(raw.hotbars) ? raw.hotbars : {};
  state.hotbars = {};
  for (const style of Object.keys(STYLE_NAMES)) {
    const bar = bars[style];
    if (Array.isArray(bar)) state.hotbars[style] = cleanHotbar(bar);
  }
  const corpse = raw.corpse;
  if (isRecord(corpse) && [corpse.x, corpse.z, corpse.exp].every(Number.isFinite)) {
    corpse.rot = finite(corpse.rot, 0);
    corpse.gold = finite(corpse.gold, 0);
    corpse.items = cleanStacks(corpse.items);
  } else delete state.corpse;
}

const textList = (v: unknown): string[] => (Array.isArray(v) ? v.filter((id) => typeof id === "string") : []);

/** The entries of a stored list that can be kept, each made sound. */
export function cleanStacks(list: unknown): ItemStack[] {
  if (!Array.isArray(list)) return [];
  return list.map(cleanStack).filter((stack) => stack !== null);
}

/** One stored or received entry, or null when there is no such thing. */
export function cleanStack(raw: unknown): ItemStack | null {
  if (!isRecord(raw) || typeof raw.id !== "string") return null;
  const item = ITEMS[raw.id];
  if (!item) return null;
  if (raw.id === "animal") return cleanPetStack(raw);
  if (raw.id === "filhote") return cleanFilhote(raw);
  const stack = cleanPiece(raw) as ItemStack;
  stack.qty = item.stack ? wholeFrom(raw.qty, 1) : 1;
  return stack;
}

/** The marks of a piece that are numbers must be finite; its material must exist. */
function cleanPiece(raw: Loose): ItemPiece {
  for (const key of ["dur", "durMax", "burn", "x", "z"] as const)
    if (key in raw && !Number.isFinite(raw[key])) delete raw[key];
  if ("mat" in raw && !(typeof raw.mat === "string" && MATS[raw.mat])) delete raw.mat;
  return raw as unknown as ItemPiece;
}

function cleanEquip(raw: unknown): Equipment {
  const stored: Loose = isRecord(raw) ? raw : {};
  const equip: Equipment = { weapon: null, shield: null, helm: null, chest: null };
  for (const slot of GEAR_TYPES) {
    const piece = stored[slot];
    if (!isRecord(piece) || typeof piece.id !== "string" || !ITEMS[piece.id]) continue;
    equip[slot] = cleanPiece(piece);
  }
  return equip;
}

function cleanPet(raw: unknown): PetRecord | null {
  if (!isRecord(raw) || typeof raw.type !== "string") return null;
  const def = MONSTERS[raw.type];
  if (!def) return null;
  raw.name = typeof raw.name === "string" && raw.name ? raw.name : null;
  raw.hp = finite(raw.hp, def.hp);
  if (raw.command !== "ficar" && raw.command !== "atacar") raw.command = "seguir";
  return raw as unknown as PetRecord;
}

function cleanHotbar(list: readonly unknown[]): Hotbar {
  return list.slice(0, 12).map(cleanSlot);
}

function cleanSlot(raw: unknown): HotbarEntry | null {
  if (!isRecord(raw)) return null;
  if (raw.t === "special") return raw.i === 0 || raw.i === 1 || raw.i === 2 ? { t: "special", i: raw.i } : null;
  if (raw.t === "pets") return { t: "pets" };
  const id = typeof raw.id === "string" ? raw.id : "";
  if (raw.t === "spell") return SPELLS[id] ? { t: "spell", id } : null;
  if (raw.t === "item") return ITEMS[id] ? { t: "item", id } : null;
  if (raw.t === "skill") return SKILLS[id] ? { t: "skill", id } : null;
  return null;
}

function cleanQuests(raw: unknown): CharacterState["quests"] {
  const stored: Loose = isRecord(raw) ? raw : {};
  const active = Array.isArray(stored.active) ? stored.active : [];
  return {
    active: active
      .filter((entry) => isRecord(entry) && typeof entry.id === "string" && !!QUESTS[entry.id])
      .map((entry) => ({ ...entry, got: wholeFrom(entry.got, 0) })),
    offers: textList(stored.offers).filter((id) => QUESTS[id]),
    refreshT: finite(stored.refreshT, 0),
    done: wholeFrom(stored.done, 0),
  };
}

function island(raw: Loose, state: CharacterState & { house?: unknown }): void {
  if (isRecord(raw.house) && !raw.ilha) raw.ilha = ilhaFromHouse(raw.house);
  delete state.house;
  const ilha = cleanIlha(raw.ilha);
  if (!ilha) {
    delete state.ilha;
    return;
  }
  ilha.bau = cleanStacks(ilha.bau);
  state.ilha = ilha;
}
