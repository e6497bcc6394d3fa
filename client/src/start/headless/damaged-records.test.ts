/*
 * Writes 4000 broken saves one after another and checks that each is either refused or starts a
 * game that runs. The damage comes from a seeded generator, so a failure can be repeated, and the
 * broken text is shown as the message of a failed check.
 */
import { expect, test } from "vitest";
import { makeRng } from "../../base/random";
import { readStored, writeStored } from "../../base/storage";
import { newCharacter } from "../../game/rules/creation";
import { currentSaveKey, loadSave, unreadableSlots } from "../../game/rules/saves";
import { startHeadless } from "./start-headless";

/** Records as a failing disk, an old version or a curious player may leave them. */

const INFINITE = "@";
const ODD: readonly unknown[] = [
  ...[null, true, 0, -1, 0.5, 1e23, -1e23, 1e9, INFINITE, "", "x", "7", "constructor", "__proto__", "lobo", "animal"],
  ...["<img src=x onerror=alert(1)>", "'\"><b>", [], {}, [null], [[]], { id: "animal", pet: {} }, { x: 1e23, z: 1e23 }],
];

/**
 * Filled with a dead pet, a stowed horse, a corpse and more, so that damage can strike nested
 * records too.
 */
function wholeRecord(): object {
  const state = newCharacter("Aurora", "#2f6fd6", "#cfa386", "domador");
  const horse = {
    type: "cavalo",
    name: "Trovão",
    hp: 50,
    dono: "Aurora",
    barda: { mat: "ferro", exc: false, dura: 9 },
  };
  return {
    ...state,
    pets: [...state.pets, { type: "lobo", name: "Bruma", hp: 5, command: "ficar", dead: true }],
    bank: { gold: 5, items: [{ id: "animal", qty: 1, pet: horse }] },
    corpse: { x: 3, z: 3, rot: 0, gold: 1, items: [{ id: "tora", qty: 2 }], exp: 4e12 },
    ilha: { nivel: 2, bau: [{ id: "tora", qty: 3 }] },
    honor: { total: 5 },
    mundi: ["ash"],
  };
}

/** A text in which some values, at any depth, were replaced; a few are cut off. */
function damaged(whole: object, rng: () => number): string {
  const record = structuredClone(whole);
  const pick = <T>(list: readonly T[]): T => list[Math.floor(rng() * list.length)] as T;
  for (let n = 1 + Math.floor(rng() * 6); n > 0; n--) {
    let at = record as Record<string, unknown>;
    for (;;) {
      const key = pick(Object.keys(at));
      const value = at[key];
      const deeper = typeof value === "object" && value !== null && Object.keys(value).length > 0 && rng() < 0.7;
      if (!deeper) {
        // Cloned, because a later round may descend into this value and would otherwise change the
        // shared list.
        at[key] = structuredClone(pick(ODD));
        break;
      }
      at = value as Record<string, unknown>;
    }
  }
  // JSON has no infinity, but 1e999 is valid in it and is parsed as Infinity.
  const text = JSON.stringify(record).replaceAll(`"${INFINITE}"`, "1e999");
  return rng() < 0.03 ? text.slice(0, 1 + Math.floor(rng() * (text.length - 1))) : text;
}

test("a damaged record starts a game or is refused, at once, and stays as it was until somebody plays", () => {
  const rng = makeRng(26);
  const whole = wholeRecord();
  const count = 4000;
  startHeadless();
  const key = currentSaveKey();
  for (let i = 0; i < count; i++) {
    // The first record is sound JSON nested 50,000 deep, which a reader that calls itself for each
    // level may not survive.
    const text = i === 0 ? `{"honor":${"[".repeat(50_000)}${"]".repeat(50_000)}}` : damaged(whole, rng);
    const begun = process.cpuUsage();
    writeStored(key, text);
    const save = loadSave(key);
    // A save is null exactly when a slot is reported unreadable, and reading must leave the stored
    // text untouched.
    expect([save === null, readStored(key)], text).toEqual([unreadableSlots().length > 0, text]);
    if (!save) continue;
    const { game, play, stop } = startHeadless({ state: save });
    play(0.3);
    stop();
    expect([game.pos.x, game.pos.z, game.state.hp, game.weight()].every(Number.isFinite), text).toBe(true);
    // cpuUsage counts microseconds, so each record gets one second.
    expect(process.cpuUsage(begun).user, text).toBeLessThan(1e6);
  }
}, 120_000);
