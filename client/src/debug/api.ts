/*
 * Builds the object through which scripts and chat commands read and change a running game. Ids
 * and many of the numbers are checked first, then the methods write straight into the live game or
 * its saved state. They call each other through the shared `api` object. A set of spawned
 * creatures and a map of displaced ones live in the closure, so that cleanup and restoreArea can
 * undo what spawn and clearArea did. Creating the object also wraps the log function of the game's
 * UI, which fills the `logs` array that the log queries read.
 */
import { groundDist } from "../base/distance";
import type { Creature } from "../combat/types";
import { GEAR_TYPES, ITEMS, MONSTERS, REAGENTS, SKILLS, SPELLS, STAT_MAX } from "../data/index";
import type { ItemPiece } from "../data/types";
import type { Game, StatKey } from "../game/types";
import { updateCullFrustum } from "../render/culling";
import { areaKeyAt } from "../world/rules/areas";
import { AREAS } from "../world/terrain/valley";
import type { ResourceNode } from "../world/types";
import { HELP, runCommand } from "./commands";
import { freshCharacter } from "./fresh-character";
import { setRandom, withRandom } from "./random";
import { stageRecord } from "./stage";
import type { DebugApi, DebugSnapshot } from "./types";

const KEPT_LINES = 400;
const STATS: readonly StatKey[] = ["str", "dex", "int"];

/** Refuses an id that a catalogue lacks, before anything is changed. */
function known(table: { readonly [id: string]: unknown }, id: string, what: string): void {
  if (!table[id]) throw new Error(`${what}: ${id}`);
}

/** A number that may be written into the game. Typed text and NaN are refused before anything changes. */
function realNumber(value: unknown): number {
  // Infinite values are refused as well, and a numeric string such as "5" is not converted.
  if (typeof value !== "number" || !Number.isFinite(value)) throw new Error("número inválido");
  return value;
}

/** From now on every line of the message log is kept for scripts too. */
function captureLog(game: Game, logs: string[]): void {
  const { ui } = game;
  const log = ui.log;
  // The first function still runs with the caller's `this`, and its result is passed on. A second
  // debug object for the same game wraps this wrapper, so both collect lines.
  ui.log = function (text, ...how) {
    logs.push(String(text));
    // Drops the oldest lines in place. `api.logs` is this same array, so assigning a shortened
    // copy here would cut the two apart.
    if (logs.length > KEPT_LINES) logs.splice(0, logs.length - KEPT_LINES);
    return log.call(this, text, ...how);
  };
}

/** Makes the scripting interface of a running game. It changes the live game directly. */
export function createDebugApi(game: Game): DebugApi {
  // Creatures that spawn made and remove has not taken away yet. cleanup empties it, and clearArea
  // spares its members.
  const spawned = new Set<Creature>();
  /** Creatures that were sent away, and where they lived. */
  const moved = new Map<Creature, { x: number; z: number }>();
  const refresh = () => game.ui.refresh();

  function teleport(x: number, z: number): { x: number; z: number } {
    // Both numbers are checked before the position is set, so a bad z cannot leave the player half
    // moved.
    realNumber(x);
    realNumber(z);
    const { world } = game;
    game.pos.set(x, world.heightAt(x, z), z);
    game.camTarget.copy(game.pos);
    game.autoMove = null;
    game.mount?.pos.copy(game.pos);
    const { areas } = world;
    // Switching areas is left alone while a crossing is under way; tpWait waits for that to end
    // and then does it.
    if (areas && !game.crossing) {
      const area = areaKeyAt(x);
      // The other areas are dropped only once the destination is mounted. If mountSync reports
      // failure, what is mounted stays, and tpWait mounts the destination asynchronously.
      if (areas.isMounted(area) || areas.mountSync(area)) areas.keepOnly(area);
    }
    return { x, z };
  }

  function placeNamed(name: string): { x: number; z: number } {
    // Area names win over station ids. The own-property test keeps inherited names such as
    // "toString" from passing as an area.
    const place =
      (Object.hasOwn(AREAS, name) && AREAS[name as keyof typeof AREAS]) ||
      game.world.stations.find((station) => station.id === name);
    if (!place) throw new Error(`local desconhecido: ${name}`);
    // The target is one unit off the place on both axes: an area at 0, 0 gives 1, 1.
    return { x: place.x + 1, z: place.z + 1 };
  }

  const api: DebugApi = {
    get g() {
      return game;
    },
    logs: [],
    lastLogs: (count = 10) => api.logs.slice(-count),
    logHas: (pattern, count = 30) =>
      api.logs
        .slice(-count)
        .some((line) => (typeof pattern === "string" ? line.includes(pattern) : pattern.test(line))),
    clearLogs() {
      // Emptied in place, because the log wrapper keeps pushing to this array.
      api.logs.length = 0;
    },

    skill(id, value) {
      known(SKILLS, id, "skill desconhecida");
      game.state.skills[id] = realNumber(value);
      game.skillCD = {};
      refresh();
      return value;
    },
    skills(value) {
      // A single number is spread over every id in SKILLS, while an object changes just the skills
      // it names.
      const values =
        typeof value === "object" ? value : Object.fromEntries(Object.keys(SKILLS).map((id) => [id, value]));
      // Every entry is checked before the assignment below, so one bad level leaves all skills
      // untouched.
      for (const [id, level] of Object.entries(values)) {
        known(SKILLS, id, "skill desconhecida");
        realNumber(level);
      }
      game.skillCD = {};
      Object.assign(game.state.skills, values);
      refresh();
    },
    lock: (id, lock) => game.setLock(id, lock),
    stat(name, value) {
      if (!STATS.includes(name as StatKey)) throw new Error(`atributo desconhecido: ${name}`);
      // Larger values are cut to ten times STAT_MAX, yet the method returns the number that was
      // asked for.
      game.state.stats[name as StatKey] = Math.min(realNumber(value), STAT_MAX * 10);
      refresh();
      return value;
    },
    stats(values) {
      for (const value of Object.values(values)) realNumber(value);
      Object.assign(game.state.stats, values);
      refresh();
    },
    full() {
      game.state.hp = game.maxHp;
      game.state.mana = game.maxMana;
      game.state.stam = game.maxStam;
    },
    heal() {
      api.full();
      game.status.poison = null;
      game.status.para = 0;
    },
    god(on = true) {
      game.__god = on;
    },
    gold(amount) {
      game.state.gold = realNumber(amount);
      refresh();
    },
    give(id, qty = 1, props = null) {
      known(ITEMS, id, "item desconhecido");
      return game.addItem(id, realNumber(qty), props);
    },
    clearInv() {
      game.state.inv = [];
      refresh();
    },
    equip(id, props = null) {
      known(ITEMS, id, "item desconhecido");
      if (game.addItem(id, 1, props)) {
        // Searches from the end of the bag, so of two equal pieces at 0 and 3 the one at 3 is
        // worn. Without props the id alone decides.
        const fits = (piece: ItemPiece) =>
          piece.id === id &&
          Object.entries(props ?? {}).every(([key, value]) => piece[key as keyof ItemPiece] === value);
        game.equipItem(game.state.inv.findLastIndex(fits), true);
      }
      return game.state.equip;
    },
    unequipAll() {
      for (const slot of GEAR_TYPES) game.unequip(slot);
    },
    learn(spells = "all") {
      const ids = spells === "all" ? Object.keys(SPELLS) : Array.isArray(spells) ? spells : [spells];
      // The whole list is checked first, so one unknown id means that none of the others is
      // learnt.
      for (const id of ids) known(SPELLS, id, "magia desconhecida");
      // The set drops duplicates, so learning a spell again does not lengthen the list.
      game.state.spells = [...new Set([...game.state.spells, ...ids])];
      if (game.bookTier() < 5) game.addItem("grimorio_5", 1);
    },
    reagents(count = 50) {
      realNumber(count);
      for (const id of Object.keys(REAGENTS)) game.addItem(id, count);
    },
    stage(value = 99) {
      realNumber(value);
      // stageRecord receives the state and not the live pets, so their records must be in the
      // state before it runs.
      game.state.pets = game.petRecords();
      const summary = stageRecord(game.state, value, {
        equipItem: (index) => game.equipItem(index),
        learnAll: () => api.learn("all"),
      });
      game.skillCD = {};
      // full copies the maxima as they are at this moment, so it has to follow the changes above,
      // and the save has to follow full.
      api.full();
      refresh();
      game.save();
      return summary;
    },
    newChar: (template = "guerreiro", name = "Debug") => freshCharacter(api, template, name),
    snapshot: () => snapshot(game),

    tp(where: string | number, z?: number) {
      // A number means coordinates. If z is missing, teleport refuses it as an invalid number.
      if (typeof where === "number") return teleport(where, z as number);
      const place = placeNamed(where);
      return teleport(place.x, place.z);
    },
    async tpWait(where: string | number, z?: number) {
      const place = typeof where === "number" ? api.tp(where, z as number) : api.tp(where);
      const { areas } = game.world;
      if (areas) {
        // teleport skips the area switch during a crossing, so that must end first. The area is
        // then taken from where the player really stands.
        await game.crossing;
        const area = areaKeyAt(game.pos.x);
        if (!areas.isMounted(area)) await areas.mount(area);
        areas.keepOnly(area);
      }
      return place;
    },
    areas: () => game.world.areas?.list() ?? [],
    time(t) {
      game.state.dayTime = realNumber(t);
    },

    spawn(type, distance = 4, { angle = game.rotY, passive, ...options } = {}) {
      known(MONSTERS, type, "criatura desconhecida");
      // Angle 0 points along +z: from 10, 20 a distance of 4 gives 10, 24. The distance is checked
      // here, so the next line can use it as it is.
      const x = game.pos.x + Math.sin(angle) * realNumber(distance);
      const z = game.pos.z + Math.cos(angle) * distance;
      const creature = game.newCreature(type, { pos: { x, z }, ...options } as Parameters<Game["newCreature"]>[1]);
      if (passive) {
        creature.aggressive = false;
        // Changes a copy, so that any other holder of the same definition keeps its `aggro`.
        creature.def = { ...creature.def, aggro: 0 };
      }
      game.creatures.push(creature);
      spawned.add(creature);
      return creature;
    },
    // Detaches a creature from the mount, both lists, its corpse and the target before disposing
    // of it, so that none of these still points to a disposed object. Accepts a missing creature
    // and then does nothing.
    remove(creature) {
      if (!creature) return;
      if (game.mount === creature) game.toggleMount();
      game.pets = game.pets.filter((other) => other !== creature);
      game.creatures = game.creatures.filter((other) => other !== creature);
      if (creature.corpse) game.removeCorpse(creature.corpse);
      if (game.target === creature) game.target = null;
      spawned.delete(creature);
      creature.dispose();
    },
    cleanup() {
      // Walks a copy, since remove deletes from the set.
      for (const creature of [...spawned]) api.remove(creature);
    },
    clearArea(radius = 30) {
      for (const creature of game.creatures) {
        // Pets, decor, the dead and creatures made by spawn stay where they are.
        if (creature.isPet || creature.decor || spawned.has(creature) || !creature.alive) continue;
        if (groundDist(creature.pos, game.pos) >= radius) continue;
        // Only the first home is recorded. A second call before restoreArea must not overwrite it
        // with a later one.
        if (!moved.has(creature)) moved.set(creature, { x: creature.home.x, z: creature.home.z });
        // Picks the corner opposite to the player's quadrant: a player at -40, 60 sends them to
        // 235, -235.
        creature.place(game.pos.x > 0 ? -235 : 235, game.pos.z > 0 ? -235 : 235);
        creature.state = "idle";
        creature.target = null;
      }
    },
    restoreArea() {
      // Creatures go back to their recorded home, not to where they stood. Those that died or
      // became pets meanwhile are skipped, and then forgotten with the rest.
      for (const [creature, home] of moved) if (creature.alive && !creature.isPet) creature.place(home.x, home.z);
      moved.clear();
    },
    killAll(radius = 30) {
      // Walks a copy, so changes to the list while creatures die cannot upset the loop. Unlike
      // clearArea, this includes spawned creatures.
      for (const creature of [...game.creatures])
        if (!creature.isPet && creature.alive && groundDist(creature.pos, game.pos) < radius) creature.die(game.me);
    },
    target(creature) {
      game.target = creature;
      return creature;
    },
    clearCD() {
      game.spCD = {};
      game.instGCD = 0;
    },

    nearestNode(choice) {
      // Nodes without charges never match. A string is compared with the kind, a function decides
      // for itself, and no choice accepts any kind.
      const wanted = (node: ResourceNode) =>
        node.charges > 0 && (!choice || (typeof choice === "string" ? node.kind === choice : choice(node)));
      let nearest: ResourceNode | null = null;
      for (const node of game.world.nodes)
        if (wanted(node) && (!nearest || groundDist(node, game.pos) < groundDist(nearest, game.pos))) nearest = node;
      return nearest;
    },
    goToNode(node) {
      // Direction from the node to the player, who lands 1.6 away on the side already faced: node
      // at 0, 0 and player at 0, 10 give 0, 1.6.
      const angle = Math.atan2(game.pos.x - node.x, game.pos.z - node.z);
      teleport(node.x + Math.sin(angle) * 1.6, node.z + Math.cos(angle) * 1.6);
      game.faceTo(node);
    },
    interact() {
      // Looked up afresh, because a teleport may have moved the player since the last update.
      game.interactable = game.findInteract();
      game.interact();
      return game.interactable;
    },

    step(seconds = 1, dt = 0.05) {
      // Ticks are whole and rounded up: 0.12 s at 0.05 runs 3 ticks, which is 0.15 s of game time.
      for (let ticks = Math.ceil(seconds / dt); ticks > 0; ticks--) {
        game.update(dt);
        game.fx.update(dt);
        if (game.camera) updateCullFrustum(game.camera);
      }
    },
    async stepUntil(holds, limit = 20, dt = 0.05) {
      let ticks = 0;
      // A running sum, as the checks count on it: 3 s take 61 ticks.
      for (let elapsed = 0; elapsed < limit; elapsed += dt) {
        if (holds()) return true;
        api.step(dt, dt);
        // Yields to the event loop after tick 1, 201, 401 and so on, so that timers and loading
        // can proceed during a long wait.
        if (ticks++ % 200 === 0) await new Promise((resolve) => setTimeout(resolve));
      }
      // The last tick may have met the condition, so it is tested once more.
      return Boolean(holds());
    },
    rng: setRandom,
    withRng: withRandom,

    // The suite is loaded on first use, not together with this interface.
    validate: async (filter, options) => (await import("./validation/index")).runValidations(api, filter, options),
    checks: async () => (await import("./validation/index")).validations.map(({ f, ...told }) => told),
    help: () => [...HELP],
    command: (line) => runCommand(api, line),
  };
  captureLog(game, api.logs);
  return api;
}

/**
 * Summarises the character as plain values. Skills at zero are left out, and positions keep one
 * decimal, so 1.26 becomes 1.3.
 */
function snapshot(game: Game): DebugSnapshot {
  const { state, pos } = game;
  const tenth = (value: number) => Math.round(value * 10) / 10;
  return {
    name: state.name,
    hp: Math.round(state.hp),
    mana: Math.round(state.mana),
    stam: Math.round(state.stam),
    gold: state.gold,
    pos: { x: tenth(pos.x), z: tenth(pos.z) },
    style: game.styleKey(),
    weapon: state.equip.weapon?.id ?? "punhos",
    skills: Object.fromEntries(Object.entries(state.skills).filter(([, value]) => value > 0)),
    stats: { ...state.stats },
    inv: state.inv.length,
    pets: game.pets.map((pet) => pet.type),
    spells: state.spells.length,
    ghost: state.ghost === true,
    notoriety: game.notoriety(),
    weight: game.weight(),
    maxWeight: game.maxWeight(),
  };
}
