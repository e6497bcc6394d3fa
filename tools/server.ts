/*
 * Builds a game server from command-line options and keeps it up until it is stopped. The file
 * store goes into the world and the world into serveWorld, which also takes the port and the lag,
 * loss and cut settings.
 */
import { mkdirSync } from "node:fs";
import { dirname } from "node:path";
import { MARKED } from "../client/src/combat/rules/marked";
import { serveWorld } from "../server/lines";
import { FileStore } from "../server/store";
import { GameServer } from "../server/world";
import { readOnlyOptions, UsageError } from "./lib/options";
import { untilStopped } from "./lib/serve";

export const HELP = `npm run server: a game server for building and trying, with the built game on the same port.
  --port 7777       where it listens
  --lan             other machines may join too; without it only this one is served
  --data FILE       where accounts and characters are kept (server-data/world.json)
  --rate 1          how many times as fast skills rise
  --lag 0           delays every message by so many milliseconds each way
  --loss 0          percent of messages that are held back by another 250 ms, with all that follow
  --cut 0           breaks each line after about so many seconds`;

export default async function main(args: string[]): Promise<number> {
  const { port, lan, data, rate, lag, loss, cut } = readOnlyOptions(args, {
    port: 7777,
    lan: false,
    data: "server-data/world.json",
    rate: 1,
    lag: 0,
    loss: 0,
    cut: 0,
  });
  // Written as a negated range so that NaN is refused too: it fails both comparisons, while a test
  // for "too small or too large" would let it through.
  if (!(rate >= 0.1 && rate <= 100)) throw new UsageError("The rate is a number from 0.1 to 100.");
  // Missing parent folders are made as well, and an existing folder is no error. The mode counts
  // only for folders made here; one that exists keeps its permissions.
  mkdirSync(dirname(data), { recursive: true, mode: 0o700 });
  const store = new FileStore(data);
  const world = new GameServer({ store, rate, mark: MARKED.chance });
  const served = await serveWorld(world, { port, lan, lag, loss, cut });
  console.log(`\n  Tessmar for several players: ${served.url}`);
  if (!lan) console.log(`  A second player on this machine: http://127.0.0.1:${port} (to a browser, another device)`);
  return untilStopped(served);
}
