/*
 * Plays the game headless in a list of places and prints what a frame costs there: mean time, 99th
 * percentile and heap growth. A scene is built once and handed back as a closure that plays one
 * frame; the same closure is timed first, which also warms it up, and then watched for heap
 * growth, so the game runs on from one measurement into the next. With --steps the shared FRAME
 * entries are wrapped before any scene exists, and their sums are read and cleared after each
 * place. Work done for the pretended server is subtracted from the frame times through a module
 * variable. The fullest record and a door's light are timed last.
 */
import { ITEMS, SKILLS, SPELLS, STYLE_NAMES } from "../client/src/data/index";
import { FRAME } from "../client/src/game/frame/update";
import { newCharacter } from "../client/src/game/rules/creation";
import type { CharacterState, Game } from "../client/src/game/types";
import { ISLAND } from "../client/src/island/rules/layout";
import { cleanIlha } from "../client/src/island/rules/record";
import { startHeadless } from "../client/src/start/headless/start-headless";
import { regionSpawnZones } from "../client/src/world/rules/zones";
import { MASMORRA_POINTS } from "../client/src/world/terrain/dungeons/levels";
import { regionAt } from "../client/src/world/terrain/frames";
import { ERMO_POINTS } from "../client/src/world/terrain/regions/ermo";
import { VARGA_POINTS } from "../client/src/world/terrain/regions/varga";
import { heightAt } from "../client/src/world/terrain/space";
import { type Connection, GameServer } from "../server/world";
import { paintingOfDoors } from "./lib/bench-door";
import { readOnlyOptions } from "./lib/options";

export const HELP = `npm run bench:game                what one frame of play costs, and how big the fullest character is
npm run bench:game -- --steps     the same, split into the steps of the frame`;

const FRAMES = 20_000;
const WARM_UP = 4_000;
/**
 * Keep this a multiple of 100: bytesPerFrame plays it in runs of 100 frames, and main counts it in
 * the divisor of the step times.
 */
const BYTE_FRAMES = 20_000;
const DT = 1 / 60;

type Happening = "nothing" | "fight" | "invasion" | "ride" | "magic" | "errands";

/** Whoever casts without end, beside two fires and with a move armed. */
function castOn(game: Game): void {
  // An empty list of fields marks the first call. Once the two fires burn, the skills, items and
  // armed move are not set up again.
  if (!game.fields.length) {
    game.state.skills.magia = 100;
    game.state.spells = ["curar"];
    for (const id of ["grimorio_5", "alho", "ginseng", "seda_aranha"]) game.addItem(id, 1);
    for (let i = 0; i < 2; i++) game.applySpell("campo_de_fogo", null);
    for (const field of game.fields) field.t = 1e9;
    game.armed = "concussao";
  }
  game.state.mana = game.maxMana;
  // Every stack goes back to 9 before each frame, so what the casting uses up does not run out.
  // Mana is refilled for the same reason.
  for (const stack of game.state.inv) stack.qty = 9;
  // A new cast waits until none is under way and the cooldown is over, so that whole casts follow
  // one another.
  if (!game.cast && game.castCD <= 0) game.castSpell("curar");
}

/** Everybody goes to live where another lived. */
function sendAbout({ creatures }: Game): void {
  const wild = creatures.filter((one) => !one.isPet && one.alive);
  // The homes are cloned because the loop below overwrites them in place. With ten creatures,
  // number 5 takes home 2, which by then already holds the home of number 9.
  const homes = wild.map(({ home }) => home.clone());
  wild.forEach((one, i) => {
    // The index wraps round the list. With exactly seven creatures, or with one, each gets its own
    // home back and only its state changes.
    one.home.copy(homes[(i + 7) % homes.length] ?? one.home);
    one.state = "return";
  });
}

/** All that lives in the area of a point, people too, on its real ground. The player cannot die and his foes do not. */
function scene(x: number, z: number, what: Happening): () => void {
  // The region is found from x alone. Where there is none, the valley's creatures are spawned and
  // no region's people are added.
  const region = regionAt(x)?.key;
  const zones = region ? regionSpawnZones().filter((zone) => zone.region === region) : "valley";
  const { game, fx } = startHeadless({ ground: heightAt, zones, ...(region === "ilha" && { state: fullRecord() }) });
  game.__god = true;
  if (region) game.spawnAreaNPCs(region);
  game.placePlayer(x, z);
  if (what === "invasion") {
    const { local } = game.events;
    local.startInvasion(game.clock);
    // Each round clears the wave that stands before it calls the next, so only the third is left
    // to march.
    for (let wave = 2; wave <= 3; wave++) {
      for (const id of local.inv.mobs) local.host.remove(id);
      local.nextInvaders();
    }
    // No clock reaches infinity, so the invasion does not run out of time while thousands of
    // frames are measured.
    local.inv.until = Number.POSITIVE_INFINITY;
  }
  if (what === "ride") {
    // Five animals are made and the first of the pets is mounted, which leaves four to follow.
    for (const type of ["cavalo", "lobo", "urso_pardo", "bufalo", "lhama"])
      game.addPet(game.newCreature(type, { owner: "me", pos: { x: x + 2, z } }));
    const [horse] = game.pets;
    if (horse) game.mountPet(horse);
  }
  if (what === "errands")
    for (const type of ["lobo", "urso_pardo"])
      game.addPet(game.newCreature(type, { owner: "me", pos: { x: x + 2, z } }));
  // Counts frames for whichever branch uses it. A scene has one happening for its whole life, so
  // the branches never advance it together.
  let n = 0;
  return () => {
    // True on the first frame and then every 600 frames, which is ten seconds of game time at 60
    // frames a second.
    if (what === "errands" && n++ % 600 === 0) sendAbout(game);
    if (what === "fight" && n++ % 60 === 0) {
      game.input.attack = true;
      // A target that is still set is kept; only without one is the nearest enemy within 30 looked
      // for, once in 60 frames.
      game.target ??= game.nearestEnemy(30);
      game.state.stam = game.maxStam;
      for (const creature of game.creatures) if (creature.alive) creature.hp = creature.maxHp;
    }
    if (what === "ride") {
      // Round the square, for ever.
      game.input.jx = Math.cos(n / 60);
      // The counter moves on only here, after both axes have read it, so the stick stays at full
      // length. It turns once in about 377 frames (2π × 60).
      game.input.jz = Math.sin(n++ / 60);
    }
    if (what === "magic") castOn(game);
    game.update(DT);
    fx.update(DT);
  };
}

/** The same place with 20 other players and 30 creatures of a server in view, all of them on the move. */
function company(): () => void {
  // No zones are asked for here, since the creatures in view are to come from the server below.
  const { game, fx } = startHeadless({ ground: heightAt });
  const server = new GameServer({ zones: [{ type: "coelho", x: 60, z: 60, r: 14, count: 30 }] });
  game.__god = true;
  game.placePlayer(60, 60);
  // What the server says waits here until the frame takes it. The server's step is thus left out
  // of the time, while parsing and applying its messages is counted.
  const arrived: string[] = [];
  const line = server.connect(
    (text) => arrived.push(text),
    () => {},
  );
  game.net = { connected: true, id: 1, send: (message) => line.receive(JSON.stringify(message)) };
  line.receive('{"t":"hello","x":60,"z":60}');
  line.receive('{"t":"pleave"}');
  const others = Array.from({ length: 20 }, (_, i) => {
    const other = server.connect(
      () => {},
      () => {},
    );
    other.receive(JSON.stringify({ t: "hello", name: `Bot ${i}`, x: 60, z: 60 }));
    other.receive('{"t":"pleave"}');
    return other;
  });
  let n = 0;
  return () => {
    // The server's own work is not the game's.
    if (n++ % 6 === 0) paused(() => tellOthers(server, others, n / 60));
    for (const text of arrived.splice(0)) game.onNet(JSON.parse(text));
    // Reached within the warm-up of 4,000 frames, so a scene that failed to fill stops the bench
    // before any figure is taken from it.
    if (n === 600 && (game.remotes.size !== 20 || game.creatures.length < 30))
      throw new Error(`only ${game.remotes.size} players and ${game.creatures.length} creatures are in view`);
    game.update(DT);
    fx.update(DT);
  };
}

function tellOthers(server: GameServer, others: readonly Connection[], seconds: number): void {
  others.forEach((other, i) => {
    // The players stand one radian apart on a circle of radius 9. Between two calls each turns
    // 0.04 radians, which moves it about 0.36 units.
    const angle = seconds * 0.4 + i;
    const state = { t: "state", x: 60 + 9 * Math.cos(angle), z: 60 + 9 * Math.sin(angle), r: angle, hp: 50, mhp: 60 };
    other.receive(JSON.stringify(state));
  });
  server.tick(0.1);
}

/** Milliseconds that do not count. */
let elsewhere = 0;

/**
 * Adds the time of the run to a sum that time() sets to zero before each frame and subtracts after
 * it. Whatever runs in here is missing from the frame's figure.
 */
function paused(run: () => void): void {
  const from = performance.now();
  run();
  elsewhere += performance.now() - from;
}

function time(frame: () => void): { mean: number; p99: number } {
  for (let i = 0; i < WARM_UP; i++) frame();
  const took = new Float64Array(FRAMES);
  for (let i = 0; i < FRAMES; i++) {
    const from = performance.now();
    elsewhere = 0;
    frame();
    took[i] = performance.now() - from - elsewhere;
  }
  const mean = took.reduce((sum, ms) => sum + ms, 0) / FRAMES;
  // A typed array sorts by number without a comparator. Of 20,000 sorted frames it takes number
  // 19,800, counted from zero, so 199 lie above it. The sort reorders the array in place, after
  // the mean is taken.
  return { mean, p99: took.sort()[Math.floor(FRAMES * 0.99)] ?? 0 };
}

/** Growth of the heap over short runs, without those in which it was swept. */
function bytesPerFrame(frame: () => void): number {
  // Plays 200 runs of 100 frames and keeps the growth per frame of each. A negative growth means
  // that the collector ran in between, so that run is dropped. If no run is left, the answer is 0.
  const growth: number[] = [];
  for (let run = 0; run < BYTE_FRAMES / 100; run++) {
    const before = process.memoryUsage().heapUsed;
    for (let i = 0; i < 100; i++) frame();
    const grown = process.memoryUsage().heapUsed - before;
    if (grown >= 0) growth.push(grown / 100);
  }
  // The median is taken, so a few runs with an unusual burst of allocation do not move the figure.
  return growth.sort((a, b) => a - b)[growth.length >> 1] ?? 0;
}

/**
 * All functions wrapped by one set of clocks add to the same sums, and two wrapped under one name
 * share a row. Reading also resets, so each reading covers only the time since the one before.
 */
interface Clocks {
  /** Times what a function does under a name. */
  wrap<A extends unknown[], R>(name: string, run: (...args: A) => R): (...args: A) => R;
  /** Microseconds a frame since the last reading, the dearest first. */
  read(frames: number): [name: string, us: number][];
}

function makeClocks(): Clocks {
  const sums = new Map<string, number>();
  return {
    wrap(name, run) {
      return (...args) => {
        // Time spent in a wrapped function that is called by another wrapped one counts for both.
        // If the function throws, nothing is added.
        const from = performance.now();
        const answer = run(...args);
        sums.set(name, (sums.get(name) ?? 0) + performance.now() - from);
        return answer;
      };
    },
    read(frames) {
      const rows = [...sums].map(([name, ms]): [string, number] => [name, (ms * 1000) / frames]);
      // The rows are already copied out, so clearing here lets the next place start from nothing.
      sums.clear();
      return rows.sort((x, y) => y[1] - x[1]);
    },
  };
}

/** A character who owns everything that a record can hold. */
function fullRecord(): CharacterState {
  const ids = Object.keys(ITEMS);
  // The ids go round the catalogue, so a pile longer than the list of items starts again from its
  // first.
  const stacks = (n: number) =>
    Array.from({ length: n }, (_, i) => ({
      id: ids[i % ids.length] ?? "tora",
      qty: 1,
      mat: "valorita",
      exc: true,
      by: "Ana das Montanhas",
      bl: true,
      dur: 123.4,
      durMax: 150,
    }));
  const state = newCharacter("Ana das Montanhas", "#2f6fd6", "#cfa386", "guerreiro");
  state.inv = stacks(48);
  state.bank = { items: stacks(120), gold: 1_234_567 };
  const bar = Array.from({ length: 12 }, () => ({ t: "item" as const, id: "pocao_vida_maior" }));
  // Every style points to the same bar. JSON writes it out once for each style, so the text has
  // its full size, but a change to one bar would show in all of them.
  for (const style of Object.keys(STYLE_NAMES)) state.hotbars[style] = bar;
  for (const skill of Object.keys(SKILLS)) {
    state.skills[skill] = 119.9;
    state.skillMax[skill] = 120;
  }
  state.spells = Object.keys(SPELLS);
  state.pets = Array.from({ length: 5 }, () => ({
    type: "cavalo",
    name: "Relâmpago Negro",
    hp: 110,
    command: "seguir",
  }));
  const plot = { c: "trigo", t: Date.now(), a: 1 };
  const hen = { sp: "galinha", g: 1, f: 0, p: { ovo: 4 }, mg: 1 };
  const pen = { t: Date.now(), cocho: 60, est: 9.5, cn: { galinha: 2 }, an: [hen, hen, hen, hen] };
  // The keys are all different, as the record needs for 60 entries: number 3, for one, becomes
  // "-15003:30".
  const nos = Object.fromEntries(
    Array.from({ length: 60 }, (_, i) => [`${-15_000 - i}:${i * 10}`, { c: 0, t: Date.now() }]),
  );
  const lots = (each: unknown) => ({ 0: each, 1: each, 2: each });
  const lotes = { plant: lots(Array(9).fill(plot)), curral: lots(pen), est: { 0: "forja", 1: "mo", 2: "tear" } };
  // A null from the cleaning becomes undefined, and JSON leaves such a field out.
  state.ilha = cleanIlha({ nivel: 3, porto: "vila", bau: stacks(125), nos, lotes }) ?? undefined;
  return state;
}

export default async function main(args: string[]): Promise<void> {
  const clocks = readOnlyOptions(args, { steps: false }).steps ? makeClocks() : null;
  // FRAME is shared by every game in this process, so one replacement before the first scene
  // reaches them all. The bind keeps each step's own "this".
  if (clocks) for (const step of FRAME) step.run = clocks.wrap(step.name, step.run.bind(step));
  console.log("game.update                mean ms    99 % ms   bytes a frame");
  for (const [name, x, z, what] of [
    ["standing in town", 0, 6, "nothing"],
    ["riding, four followers", 0, 6, "ride"],
    ["fighting in the orc camp", 165, 150, "fight"],
    ["casting there, by fires", 165, 150, "magic"],
    ["far from everybody", -170, -170, "nothing"],
    ["the last wave marches", -170, -170, "invasion"],
    ["in the square of Varga", VARGA_POINTS.praca.x, VARGA_POINTS.praca.z + 9, "nothing"],
    ["in the Ermo's storm", ERMO_POINTS.throne.x, ERMO_POINTS.throne.z, "nothing"],
    ["fighting in the Covas", MASMORRA_POINTS.covas.boss.x, MASMORRA_POINTS.covas.boss.z, "fight"],
    ["Covas, all on the move", MASMORRA_POINTS.covas.shrine.x, MASMORRA_POINTS.covas.shrine.z + 3, "errands"],
    ["a full farm at home", ISLAND.x, ISLAND.z + 9, "nothing"],
  ] as const) {
    const frame = scene(x, z, what);
    const { mean, p99 } = time(frame);
    const bytes = bytesPerFrame(frame).toFixed(0);
    console.log(name.padEnd(24), mean.toFixed(4).padStart(9), p99.toFixed(4).padStart(10), bytes.padStart(15));
    // The clocks ran through the warm-up, the timed frames and the heap runs, 44,000 frames in
    // all, so the sum is divided by all three.
    for (const [step, us] of clocks?.read(WARM_UP + FRAMES + BYTE_FRAMES) ?? [])
      console.log("  ", step.padEnd(24), us.toFixed(2).padStart(6), "µs");
  }

  // The baseline stands at the same spot as the player in company(), so the difference printed
  // below is the price of the company.
  const alone = time(scene(60, 60, "nothing")).mean;
  const { mean, p99 } = time(company());
  console.log("among 20 players, online".padEnd(24), mean.toFixed(4).padStart(9), p99.toFixed(4).padStart(10));
  console.log(`  ${(mean - alone).toFixed(4)} ms more than offline at the same place (at most 0.15)`);

  const record = fullRecord();
  let text = "";
  let best = Number.POSITIVE_INFINITY;
  for (let i = 0; i < 50; i++) {
    const from = performance.now();
    text = JSON.stringify(record);
    // The fastest of fifty is kept, as the one least disturbed by other work. The length printed
    // with it counts UTF-16 units, not bytes.
    best = Math.min(best, performance.now() - from);
  }
  console.log(`the fullest character: ${text.length} characters, written in ${best.toFixed(2)} ms`);
  console.log(`a door's light painted anew: ${paintingOfDoors().toFixed(1)} ms (at most 16)`);
}
