import { isOwnText, readStored, removeStored, storedKeys, writeStored } from "../../base/storage";
import { EventCore } from "../../combat/rules/events/core";
import { saveKey } from "../../game/rules/saves";
import type { CharacterState, Game } from "../../game/types";
import type {
  DebugApi,
  ValidationCheck,
  ValidationFilter,
  ValidationOptions,
  ValidationReport,
  ValidationResult,
} from "../types";
import { makeAssert, ValidationFailure } from "./assert";
import { selects } from "./filter";
import { whileDrawing } from "./fixtures/wait";
import { validations } from "./registry";
import { undoAll } from "./undo";

const KEY_PREFIX = "tessmar_";

/** One run at a time: a second would take the first one's test character for the player's. */
let running = false;

function failureText(error: unknown): string {
  if (error instanceof ValidationFailure) return error.message;
  if (!(error instanceof Error)) return `EXCEÇÃO ${String(error)}`;
  const call = error.stack?.split("\n").find((line) => /^\s*at |@/.test(line)) ?? "";
  return `EXCEÇÃO ${error.message} ${call.trim()}`;
}

/** The stored settings as they are now; calling the answer puts them back. */
function keepStorage(): () => void {
  const kept = new Map(storedKeys(KEY_PREFIX).map((key) => [key, readStored(key)]));
  // A character that another tab has played on with meanwhile is left alone.
  const foreign = (key: string) => key.startsWith(saveKey(0)) && !isOwnText(key, readStored(key));
  return () => {
    for (const key of storedKeys(KEY_PREFIX)) if (!kept.has(key) && !foreign(key)) removeStored(key);
    for (const [key, value] of kept)
      if (value !== null && readStored(key) !== value && !foreign(key)) writeStored(key, value);
  };
}

/** The same object, which tells of every use. */
const heard = <T extends object>(object: T, tell: (name: string) => void): T =>
  new Proxy(object, {
    get(target, name) {
      tell(String(name));
      return Reflect.get(target, name);
    },
  });

async function runCheck(
  dbg: DebugApi,
  check: ValidationCheck,
  onUse: (name: string) => void,
): Promise<ValidationResult> {
  const assert = makeAssert();
  const start = performance.now();
  let error: string | null = null;
  try {
    dbg.cleanup();
    dbg.rng("off");
    dbg.god(false);
    dbg.newChar("guerreiro");
    dbg.clearLogs();
    dbg.g.ui.closePanel();
    const play = async () => check.f(heard(assert, onUse), heard(dbg, onUse));
    if (check.draws) await whileDrawing(play);
    else await play();
  } catch (caught) {
    error = `${failureText(caught)}  [log: ${dbg.lastLogs(4).join(" | ")}]`;
  }
  const ms = Math.round(performance.now() - start);
  undoAll();
  dbg.restoreArea();
  dbg.rng("off");
  dbg.god(false);
  Object.assign(dbg.g.input, { attack: false, jx: 0, jz: 0 });
  return { group: check.group, name: check.name, ok: error === null, checks: assert.n, ms, error };
}

/** Steps that put the player's world back. Each runs, whatever the one before it did. */
type Restore = (() => void | Promise<void>)[];

/** Writes the live pets into the record and keeps a copy of it; own corpses leave the world until the end. */
function putCharacterAside(dbg: DebugApi, restore: Restore): void {
  const { g: game } = dbg;
  if (game.mount) game.toggleMount();
  game.state.pets = game.petRecords();
  const record = JSON.stringify(game.state);
  const { x, z } = game.pos;
  for (const corpse of game.corpses.filter((other) => other.own)) game.removeCorpse(corpse);
  game.clearChests();
  restore.push(
    () => dbg.cleanup(),
    () => dbg.restoreArea(),
    () => void dbg.newChar("guerreiro"),
    () => {
      for (const pet of [...game.pets]) dbg.remove(pet);
      game.pets = [];
      game.state = JSON.parse(record) as CharacterState;
    },
    () => void dbg.tp(x, z),
    () => game.restoreCorpse(),
    () => game.restorePets(),
    () => game.restoreChests(),
    () => game.refreshEquipVisual(),
    () => {
      if (game.state.ghost || !(game.state.hp > 0)) game.setGhost(true, true);
    },
  );
}

/** Until the end nothing of the run reaches the slot, the account or the training rate. */
function cutOff(game: Game, restore: Restore): void {
  const { net, netFeat, localCfg, markChance } = game;
  const ownSave = Object.getOwnPropertyDescriptor(game, "save");
  const online = !!net?.connected;
  if (net) {
    game.save();
    game.netSave(true);
    net.close?.(true);
    game.netOffline();
  }
  game.net = null;
  game.netFeat = new Set();
  game.localCfg = { skillRate: 1, statRate: 1 };
  game.markChance = 0;
  game.save = () => false;
  restore.push(() => {
    if (ownSave) Object.defineProperty(game, "save", ownSave);
    else delete (game as Partial<Game>).save;
    Object.assign(game, { net, netFeat, localCfg, markChance });
    if (online && net?.url) game.ui.onConnect?.(net.url);
  });
}

/** Stepped time must not march an invasion on: the world's events wait, and take up the player's record again. */
function holdEvents({ events, state }: Game, restore: Restore): void {
  const { ev } = state;
  events.dropLocal();
  events.local = new EventCore(events.adapter(), { firstIn: 1e9 });
  restore.push(() => {
    events.dropLocal();
    events.local = new EventCore(events.adapter());
    events.local.load(ev);
  });
}

/** Every area can be mounted at once while the checks jump about. */
async function mountAtOnce(game: Game, restore: Restore): Promise<void> {
  const { areas } = game.world;
  if (!areas) return;
  const { instant, keepKits } = areas;
  restore.push(() => {
    Object.assign(areas, { instant, keepKits });
    if (!keepKits) areas.purgeKits();
  });
  await game.crossing;
  Object.assign(areas, { instant: true, keepKits: true });
  await areas.preload();
}

function report(results: ValidationResult[], start: number): ValidationReport {
  const failures = results.filter((result) => !result.ok);
  return {
    total: results.length,
    passed: results.length - failures.length,
    failed: failures.length,
    checks: results.reduce((sum, result) => sum + result.checks, 0),
    ms: performance.now() - start,
    failures,
    results,
  };
}

/**
 * Plays the selected checks against the live game, each from a fresh test character. The player's own character,
 * animals, place and settings are back afterwards, also when something broke on the way.
 */
export async function runValidations(
  dbg: DebugApi,
  filter?: ValidationFilter,
  { onResult, onUse = () => {}, names }: ValidationOptions = {},
): Promise<ValidationReport> {
  const { g: game } = dbg;
  if (running) throw new Error("uma validação já está em andamento");
  running = true;
  const start = performance.now();
  const results: ValidationResult[] = [];
  const restore: Restore = [];
  let told = false;
  try {
    putCharacterAside(dbg, restore);
    cutOff(game, restore);
    holdEvents(game, restore);
    await mountAtOnce(game, restore);
    for (const check of validations) {
      if (!selects(filter, check) || names?.includes(check.name) === false) continue;
      const restoreStorage = keepStorage();
      const result = await runCheck(dbg, check, onUse);
      restoreStorage();
      results.push(result);
      try {
        onResult?.(result);
      } catch (error) {
        if (!told) console.warn("validação: onResult", error);
        told = true;
      }
      await new Promise((resolve) => setTimeout(resolve));
    }
  } finally {
    restore.push(
      () => game.ui.refresh(),
      () => game.ui.closePanel(),
    );
    for (const step of restore) {
      try {
        await step();
      } catch (error) {
        console.warn("validação: restauração", error);
      }
    }
    running = false;
  }
  return report(results, start);
}
