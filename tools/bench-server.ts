/** npm run bench:server: what a hundred players cost the server, all over the map and then in the town square. */
import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";
import { WebSocket } from "ws";
import { sleep } from "../client/src/base/clock";
import { makeRng, randBetween } from "../client/src/base/random";
import { allSpawnZones } from "../client/src/world/rules/zones";
import { serveWorld } from "../server/lines";
import { GameServer } from "../server/world";
import { readOnlyOptions, UsageError } from "./lib/options";

export const HELP = `npm run bench:server: scripted players on a server of their own, on this machine alone.
  --players 100     at most 200
  --seconds 60      at most 300; the first half all over the map, the second in the town square`;

const STATE_MS = 100;
/**
 * The seed is fixed, so the starting angles and the places in the square are the same in every
 * run.
 */
const rnd = makeRng(8);

/** Walks round a point, strikes what is near, and talks now and then. */
class Walker {
  readonly ws: WebSocket;
  id = -1;
  bytes = 0;
  home: { x: number; z: number };
  angle = rnd() * 6;
  /**
   * The creature ids from the last list that was read; step() strikes the first two.
   */
  mobs = new Set<number>();
  beat = 0;
  /** The account stands: checking a password is work beside the steps. */
  known = false;

  constructor(url: string, n: number, home: { x: number; z: number }) {
    this.home = home;
    this.ws = new WebSocket(url);
    this.ws.on("open", () => {
      this.say({ t: "hello", nv: 2, name: `Bot ${n}`, color: "#3366cc", skin: "#e0ac7e", ...home });
      this.say({ t: "register", user: `bot_${n}`, pass: "pavio718" });
    });
    this.ws.on("message", (data) => {
      const text = String(data);
      // Counts every message, also those that are not looked into. measure() sets it back to zero
      // for each place.
      this.bytes += text.length;
      // Only what is looked for is parsed: the players must not be slower than the server.
      if (text.startsWith('{"t":"welcome"')) this.id = JSON.parse(text).id;
      else if (text.startsWith('{"t":"auth"')) {
        this.known = true;
        this.say({ t: "save", state: { name: `Bot ${n}`, gold: 500, inv: [{ id: "tora", qty: 50 }] } });
      } else if (text.startsWith('{"t":"mobs"') && this.beat % 10 === 0)
        this.mobs = new Set([...text.matchAll(/"id":(\d+)/g)].map(([, id]) => Number(id)));
      else if (text.startsWith('{"t":"tinvited"')) this.say({ t: "tanswer", from: JSON.parse(text).from, yes: true });
    });
  }

  say(message: object): void {
    // What is said while the line is still opening or already closing is dropped, not kept for
    // later.
    if (this.ws.readyState === WebSocket.OPEN) this.ws.send(JSON.stringify(message));
  }

  step(): void {
    this.beat++;
    this.angle += 0.04;
    // A circle of radius 10 at 0.04 radians a step: 0.4 units every 100 ms, or 4 a second.
    const x = this.home.x + 10 * Math.cos(this.angle);
    const z = this.home.z + 10 * Math.sin(this.angle);
    const fast = { x: Number(x.toFixed(2)), z: Number(z.toFixed(2)), r: Number((this.angle % 6.28).toFixed(2)) };
    this.say({ t: "state", ...fast, hp: 90, mhp: 90, g: 0, c: 0, gh: 0, hd: 0, n: "b", rp: 0 });
    if (this.beat % 8 === 0)
      for (const id of [...this.mobs].slice(0, 2)) this.say({ t: "matk", id, dmg: 20, k: "spell" });
    if (this.beat % 300 === 0) this.say({ t: "chat", text: "Alguém viu a minha vaca?" });
    // One trade takes 97 beats: an invitation to the next id at beat 97, an offer two seconds
    // later at 117, and the end of it at 147. The yes is given where messages arrive.
    if (this.beat % 97 === 0) this.say({ t: "tinvite", to: this.id + 1 });
    if (this.beat % 97 === 20) this.say({ t: "toffer", items: [{ i: 0, qty: 1 }], gold: 1 });
    if (this.beat % 97 === 50) this.say({ t: "tcancel" });
  }
}

setFlagsFromString("--expose-gc");
/**
 * The flag must be set first. It works only for contexts made afterwards, so the function is
 * fetched from a new one.
 */
const sweep: () => void = runInNewContext("gc");

/** What is in use: the size of the process tells of its build tools. The scripted players are counted, too. */
function heap(): number {
  sweep();
  const { heapUsed, external } = process.memoryUsage();
  return (heapUsed + external) / 1e6;
}

export default async function main(args: string[]): Promise<number> {
  const { players, seconds } = readOnlyOptions(args, { players: 100, seconds: 60 });
  // Written as a negated whole so that NaN, for which every comparison is false, is turned away
  // too.
  if (!(players >= 1 && players <= 200 && seconds >= 4 && seconds <= 300))
    throw new UsageError("At most 200 players and 300 seconds.");
  const world = new GameServer();
  const steps: number[] = [];
  let worked = 0;
  // The original is bound and kept before it is replaced; otherwise the new tick would call itself
  // without end.
  const tick = world.tick.bind(world);
  world.tick = (dt) => {
    const from = performance.now();
    const before = process.cpuUsage();
    tick(dt);
    // What was said leaves after the step.
    process.nextTick(() => {
      steps.push(performance.now() - from);
      // The difference is in microseconds and covers the whole process. It counts processor time,
      // while the step above is measured by the clock and includes waiting.
      const { user, system } = process.cpuUsage(before);
      worked += (user + system) / 1000;
    });
  };
  // Port 0 lets the system choose a free one, so the address must be read from the answer.
  const served = await serveWorld(world, { port: 0 });
  const before = heap();
  const zones = allSpawnZones();
  const walkers: Walker[] = [];
  for (let n = 0; n < players; n++) {
    const zone = zones[n % zones.length] ?? { x: 0, z: 0 };
    walkers.push(new Walker(served.url.replace("http", "ws"), n, { x: zone.x, z: zone.z }));
  }
  // A hundred players get seven seconds to connect. After that it asks ten times a second whether
  // all accounts stand, for about a minute at most, and then goes on regardless.
  await sleep(3000 + players * 40);
  for (let i = 0; i < 600 && !walkers.every(({ known }) => known); i++) await sleep(100);
  const walking = setInterval(() => {
    for (const walker of walkers) walker.step();
  }, STATE_MS);

  console.log("                     mean step   at work     99 %    KB/s to one   memory MB");
  const measure = async (name: string): Promise<void> => {
    // The first second and a half after a change of place is left out of the figures.
    await sleep(1500);
    // Emptied in place, because the replaced tick keeps pushing into this same array.
    steps.length = 0;
    worked = 0;
    for (const walker of walkers) walker.bytes = 0;
    // Half of the seconds, in milliseconds: 60 gives 30,000 for each of the two places.
    await sleep(seconds * 500);
    const mean = steps.reduce((sum, ms) => sum + ms, 0) / steps.length;
    const late = [...steps].sort((a, b) => a - b)[Math.floor(steps.length * 0.99)] ?? 0;
    // With 100 players and 60 seconds, 90 million characters are 900,000 for each player, 30,000 a
    // second, and so 30 KB/s.
    const bytes = walkers.reduce((sum, walker) => sum + walker.bytes, 0) / players / (seconds / 2) / 1000;
    const cells = [
      `${mean.toFixed(2)} ms`,
      `${(worked / steps.length).toFixed(2)} ms`,
      `${late.toFixed(1)} ms`,
      bytes.toFixed(1),
      heap().toFixed(0),
    ];
    console.log(name.padEnd(20), ...cells.map((cell) => cell.padStart(10)));
  };
  await measure("all over the map");
  // Only the centre of each circle moves. The next step already reports the new place, with the
  // angle going on from where it was.
  for (const walker of walkers) walker.home = { x: randBetween(-8, 8, rnd), z: randBetween(-2, 14, rnd) };
  await measure("in the town square");
  clearInterval(walking);
  for (const { ws } of walkers) ws.close();
  // Gives the server time to notice the closed lines before the players left and the memory are
  // read.
  await sleep(2000);
  console.log(
    `${world.creatures.mobs.size} creatures; ${world.players.size} players left; memory ${before.toFixed(0)} MB before, ${heap().toFixed(0)} MB after`,
  );
  await served.close();
  return 0;
}
