/*
 * Measures in a browser what a drawn frame costs at a list of places, and prints a line for each.
 * For a place, `settle` moves the player there and warms the game up, `play` records draw calls,
 * triangles and times, and a second run of frames weighs the garbage. With `--who` a third run
 * samples the running functions. As the runs are separate, heap and profiler work does not weigh
 * on the timings. They share one page and one DevTools session, so the state of the game carries
 * over from place to place.
 */
import type { CDPSession, Page } from "playwright-core";
import { ISLAND } from "../client/src/island/rules/layout";
import { openPage, withBrowser } from "./lib/browser";
import { setAside } from "./lib/heap";
import { readOnlyOptions } from "./lib/options";
import { enterGame, frames, ownIsland } from "./lib/play";
import { serveBuilt, serveSources } from "./lib/serve";

export const HELP = `npm run bench:frame -- [options]    what a drawn frame costs the page's own thread, in town and in a fight of twenty
  --quality NAME   baixo, medio or alto       (medio)
  --desktop        1280 × 720 with a mouse; otherwise a phone lying down
  --lands          one spot in each land instead
  --who            names the functions that leave garbage, and those that take time`;

interface Place {
  x: number;
  z: number;
  /** How many are called there to fight. */
  foes?: number;
}

const PLACES: { readonly [name: string]: Place } = {
  town: { x: 0, z: 6 },
  fight: { x: 58, z: -85, foes: 20 },
};

/** Where much stands or lives. */
const LANDS: { readonly [name: string]: Place } = {
  valley: { x: 0, z: 6 },
  cinzaterra: { x: 882, z: 10 },
  swamp: { x: 1886, z: -2 },
  peaks: { x: 2879, z: -1 },
  varga: { x: -2610, z: 9 },
  woods: { x: -3972, z: 134 },
  canyon: { x: 5352, z: 8 },
  coast: { x: -6012, z: 44 },
  ermo: { x: 6364, z: 20 },
  caves: { x: -6966, z: -26 },
  crypt: { x: -1020, z: -2 },
  covas: { x: 3874, z: -6 },
  forja: { x: 4412, z: -27 },
  sepulcro: { x: 7500, z: -18 },
  island: { x: ISLAND.x, z: ISLAND.z + 9 },
};

/** Frames that count, and those before them, drawn and undrawn: what has not run often yet is slow, and leaves more garbage. */
const FRAMES = 240;
const DRAWN = 150;
const UNDRAWN = 2500;
/** So few points that software drawing keeps up, and none is painted. What is asked of the card stays the same. */
const SHARE = 0.12;

/** Stands somewhere at noon, and fights whoever is called there; nobody falls. */
async function settle(page: Page, { x, z, foes = 0 }: Place): Promise<void> {
  // The function runs inside the page and cannot see this module's constants, so they are handed
  // over as arguments.
  await page.evaluate(
    async ([px, pz, count, share, undrawn]) => {
      const { game, dbg, renderer, post, camera, skipRender } = window.__tessmar;
      if (!game || !dbg) throw new Error("no game runs");
      skipRender(true);
      dbg.god();
      await dbg.tpWait(px, pz);
      dbg.time(0.5);
      if (count) dbg.clearArea(60);
      for (let i = 0; i < count; i++) {
        // Twenty foes make five of each type. Their angles run from 0 to 0.33 × 19 = 6.27, just
        // short of a full turn in radians.
        const type = ["goblin", "lobo", "orc", "esqueleto"][i % 4] ?? "lobo";
        const foe = dbg.spawn(type, 3 + (i % 5), { angle: 0.33 * i });
        foe.hp = foe.maxHp = 1e6;
      }
      // Also lets go of the attack at places without foes.
      game.input.attack = count > 0;
      // 2500 fixed steps are about 42 seconds of game time.
      for (let i = 0; i < undrawn; i++) {
        game.update(1 / 60);
        game.world.update(1 / 60, i / 60);
        game.fx.update(1 / 60);
        game.ui.update(1 / 60, camera);
      }
      renderer.setPixelRatio(share);
      post.resize();
      const gl = renderer.getContext() as WebGL2RenderingContext;
      // The card still gets the draw calls and works out the corners, but drops the triangles
      // before they become pixels.
      gl.enable(gl.RASTERIZER_DISCARD);
      skipRender(false);
    },
    [x, z, foes, SHARE, UNDRAWN] as const,
  );
  await frames(page, DRAWN);
}

type Stages = { readonly [stage: string]: number };

interface Cost {
  calls: number[];
  triangles: number[];
  /** Milliseconds of each stage, frame by frame, by the frame loop's own clock. */
  stages: Stages[];
  /** Milliseconds of processor time of the page's thread, all frames together. */
  busy: number;
}

async function play(page: Page, session: CDPSession): Promise<Cost> {
  const cpu = async () => {
    const { metrics } = await session.send("Performance.getMetrics");
    // `TaskDuration` is a running sum in seconds, so `play` takes the difference of two readings.
    return 1000 * (metrics.find(({ name }) => name === "TaskDuration")?.value ?? 0);
  };
  const before = await cpu();
  const counted = await page.evaluate(async (count) => {
    const handle = window.__tessmar;
    const { render } = handle.renderer.info;
    const calls: number[] = [];
    const triangles: number[] = [];
    // The frame loop adds its entries while this is an array, and null ends the recording.
    handle.rec = [];
    for (let i = 0; i < count; i++) {
      await new Promise(requestAnimationFrame);
      calls.push(render.calls);
      triangles.push(render.triangles);
    }
    // `dt` is no stage and would be added to the script time by `total`.
    const stages = handle.rec.map(({ dt, ...stage }) => stage);
    handle.rec = null;
    return { calls, triangles, stages };
  }, FRAMES);
  return { ...counted, busy: (await cpu()) - before };
}

/** Microseconds of the frames by function, without what it calls. */
async function profile(page: Page, session: CDPSession): Promise<Map<string, number>> {
  await session.send("Profiler.enable");
  await session.send("Profiler.setSamplingInterval", { interval: 200 });
  await session.send("Profiler.start");
  await frames(page, FRAMES);
  const { nodes, samples = [], timeDeltas = [] } = (await session.send("Profiler.stop")).profile;
  // Functions without a name go by their line, which the profiler counts from 0.
  const names = new Map(nodes.map(({ id, callFrame }) => [id, callFrame.functionName || `:${callFrame.lineNumber}`]));
  const took = new Map<string, number>();
  samples.forEach((id, i) => {
    const name = names.get(id) ?? "?";
    // Functions that share a name are added up in one entry.
    if (name !== "(idle)") took.set(name, (took.get(name) ?? 0) + (timeDeltas[i] ?? 0));
  });
  return took;
}

/**
 * Of an even number it takes the upper middle one: the 121st of 240. An empty list gives 0.
 */
const median = (values: readonly number[]): number => values.toSorted((a, b) => a - b)[values.length >> 1] ?? 0;

const total = (stages: Stages): number => Object.values(stages).reduce((sum, ms) => sum + ms, 0);

/**
 * What each stage takes when nothing else runs: the mean of the quickest tenth of the frames. The others waited for a busy
 * machine.
 */
function undisturbed(frames: readonly Stages[]): Stages {
  // Of 240 frames these are the 24 with the smallest sum of stages. The stages are averaged over
  // the same frames, so their means add up to the mean total of those frames.
  const quick = frames.toSorted((a, b) => total(a) - total(b)).slice(0, Math.ceil(frames.length / 10));
  const mean = (stage: string) => quick.reduce((sum, each) => sum + (each[stage] ?? 0), 0) / quick.length;
  return Object.fromEntries(Object.keys(quick[0] ?? {}).map((stage) => [stage, mean(stage)]));
}

function tell(title: string, shares: Map<string, number>, unit: number): void {
  const rows = [...shares].sort((a, b) => b[1] - a[1]).slice(0, 40);
  console.log(`  ${title}`);
  // Of 480,000 microseconds with a unit of 1000, 480 milliseconds are left, or 2.00 for each of
  // 240 frames.
  for (const [name, value] of rows) console.log(`   ${(value / unit / FRAMES).toFixed(2).padStart(8)}  ${name}`);
}

export default async function main(args: string[]): Promise<void> {
  const defaults = { quality: "medio", desktop: false, lands: false, who: false };
  const { quality, desktop, lands, who } = readOnlyOptions(args, defaults);
  const screen = desktop ? { width: 1280, height: 720 } : { width: 800, height: 360, touch: true };
  // With `--who` the sources are served and not the build, so its timings should not be compared
  // with those of a plain run.
  await withBrowser(who ? serveSources() : serveBuilt(), async (browser, site) => {
    const page = await openPage(browser, { ...screen, storage: { tessmar_quality: quality } });
    await enterGame(page, site.url);
    if (lands) await page.evaluate(ownIsland, 3);
    const session = await page.context().newCDPSession(page);
    // Makes `TaskDuration` count processor time of the thread, not time on the clock.
    await session.send("Performance.enable", { timeDomain: "threadTicks" });
    await page.waitForTimeout(5000); // the warm-up compiles what may come
    for (const [name, place] of Object.entries(lands ? LANDS : PLACES)) {
      await settle(page, place);
      const { calls, triangles, stages, busy } = await play(page, session);
      const bytes = await setAside(session, () => frames(page, FRAMES));
      const left = [...bytes.values()].reduce((sum, each) => sum + each, 0);
      const script = undisturbed(stages);
      const parts = Object.entries(script).map(([stage, ms]) => `${stage} ${ms.toFixed(2)}`);
      console.log(
        `${name.padEnd(10)} ${median(calls)} draw calls, ${Math.max(...calls)} at most;`,
        `${Math.round(median(triangles) / 1000)} thousand triangles; ${(left / 1024 / FRAMES).toFixed(0)} KB of garbage;`,
        `script ${total(script).toFixed(2)} ms (${parts.join(", ")}); ${(busy / FRAMES).toFixed(2)} ms of the page's thread`,
      );
      if (!who) continue;
      tell("KB of garbage a frame", bytes, 1024);
      tell("milliseconds a frame", await profile(page, session), 1000);
    }
  });
}
