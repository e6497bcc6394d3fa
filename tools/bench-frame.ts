import type { CDPSession, Page } from "playwright-core";
import { openPage, withBrowser } from "./browser";
import { setAside } from "./heap";
import { readOnlyOptions } from "./options";
import { enterGame, frames } from "./play";
import { serveBuilt, serveSources } from "./serve";

export const HELP = `npm run bench:frame -- [options]    what a drawn frame costs the page's own thread, in town and in a fight of twenty
  --quality NAME   baixo, medio or alto       (medio)
  --desktop        1280 × 720 with a mouse; otherwise a phone lying down
  --who            names the functions that leave garbage, and those that take time`;

const PLACES = {
  town: { x: 0, z: 6, foes: 0 },
  fight: { x: 58, z: -85, foes: 20 },
};

/** Frames that count, and those before them, drawn and undrawn: what has not run often yet is slow, and leaves more garbage. */
const FRAMES = 240;
const DRAWN = 150;
const UNDRAWN = 2500;
/** So few points that software drawing keeps up. What is asked of the card stays the same. */
const SHARE = 0.12;

/** Stands somewhere at noon, and fights whoever is called there; nobody falls. */
async function settle(page: Page, place: { x: number; z: number; foes: number }): Promise<void> {
  await page.evaluate(
    async ([{ x, z, foes }, share, undrawn]) => {
      const { game, dbg, renderer, post, camera, skipRender } = window.__tessmar;
      if (!game || !dbg) throw new Error("no game runs");
      skipRender(true);
      dbg.god();
      await dbg.tpWait(x, z);
      dbg.time(0.5);
      if (foes) dbg.clearArea(60);
      for (let i = 0; i < foes; i++) {
        const type = ["goblin", "lobo", "orc", "esqueleto"][i % 4] ?? "lobo";
        const foe = dbg.spawn(type, 3 + (i % 5), { angle: 0.33 * i });
        foe.hp = foe.maxHp = 1e6;
      }
      game.input.attack = foes > 0;
      for (let i = 0; i < undrawn; i++) {
        game.update(1 / 60);
        game.world.update(1 / 60, i / 60);
        game.fx.update(1 / 60);
        game.ui.update(1 / 60, camera);
      }
      renderer.setPixelRatio(share);
      post.resize();
      skipRender(false);
    },
    [place, SHARE, UNDRAWN] as const,
  );
  await frames(page, DRAWN);
}

interface Cost {
  calls: number[];
  triangles: number[];
  /** Milliseconds of processor time of the page's thread, all frames together; and those in scripts. */
  busy: number;
  script: number;
}

async function play(page: Page, session: CDPSession): Promise<Cost> {
  const cpu = async () => {
    const { metrics } = await session.send("Performance.getMetrics");
    const ms = (wanted: string) => 1000 * (metrics.find(({ name }) => name === wanted)?.value ?? 0);
    return { busy: ms("TaskDuration"), script: ms("ScriptDuration") };
  };
  const before = await cpu();
  const counted = await page.evaluate(async (count) => {
    const { render } = window.__tessmar.renderer.info;
    const calls: number[] = [];
    const triangles: number[] = [];
    for (let i = 0; i < count; i++) {
      await new Promise(requestAnimationFrame);
      calls.push(render.calls);
      triangles.push(render.triangles);
    }
    return { calls, triangles };
  }, FRAMES);
  const after = await cpu();
  return { ...counted, busy: after.busy - before.busy, script: after.script - before.script };
}

/** Microseconds of the frames by function, without what it calls. */
async function profile(page: Page, session: CDPSession): Promise<Map<string, number>> {
  await session.send("Profiler.enable");
  await session.send("Profiler.setSamplingInterval", { interval: 200 });
  await session.send("Profiler.start");
  await frames(page, FRAMES);
  const { nodes, samples = [], timeDeltas = [] } = (await session.send("Profiler.stop")).profile;
  const names = new Map(nodes.map(({ id, callFrame }) => [id, callFrame.functionName || `:${callFrame.lineNumber}`]));
  const took = new Map<string, number>();
  samples.forEach((id, i) => {
    const name = names.get(id) ?? "?";
    if (name !== "(idle)") took.set(name, (took.get(name) ?? 0) + (timeDeltas[i] ?? 0));
  });
  return took;
}

const median = (values: number[]): number => values.slice().sort((a, b) => a - b)[values.length >> 1] ?? 0;

function tell(title: string, shares: Map<string, number>, unit: number): void {
  const rows = [...shares].sort((a, b) => b[1] - a[1]).slice(0, 40);
  console.log(`  ${title}`);
  for (const [name, value] of rows) console.log(`   ${(value / unit / FRAMES).toFixed(2).padStart(8)}  ${name}`);
}

export default async function main(args: string[]): Promise<void> {
  const { quality, desktop, who } = readOnlyOptions(args, { quality: "medio", desktop: false, who: false });
  const screen = desktop ? { width: 1280, height: 720 } : { width: 800, height: 360, touch: true };
  await withBrowser(who ? serveSources() : serveBuilt(), async (browser, site) => {
    const page = await openPage(browser, { ...screen, storage: { tessmar_quality: quality } });
    await enterGame(page, site.url);
    const session = await page.context().newCDPSession(page);
    await session.send("Performance.enable", { timeDomain: "threadTicks" });
    await page.waitForTimeout(5000); // the warm-up compiles what may come
    for (const [name, place] of Object.entries(PLACES)) {
      await settle(page, place);
      const { calls, triangles, busy, script } = await play(page, session);
      const bytes = await setAside(session, () => frames(page, FRAMES));
      const left = [...bytes.values()].reduce((sum, each) => sum + each, 0);
      console.log(
        `${name.padEnd(6)} ${median(calls)} draw calls, ${Math.max(...calls)} at most;`,
        `${Math.round(median(triangles) / 1000)} thousand triangles;`,
        `${(busy / FRAMES).toFixed(2)} ms of the page's thread, ${(script / FRAMES).toFixed(2)} in scripts; ${(left / 1024 / FRAMES).toFixed(0)} KB of garbage`,
      );
      if (!who) continue;
      tell("KB of garbage a frame", bytes, 1024);
      tell("milliseconds a frame", await profile(page, session), 1000);
    }
  });
}
