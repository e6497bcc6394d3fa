import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Browser, chromium, type Page } from "playwright-core";
import { sleep } from "../../client/src/base/clock";
import { browserCommand, PATIENCE_MS } from "../lib/browser";
import { createHero, openTitle } from "../lib/play";
import type { Served } from "../lib/serve";

/** A browser of its own with a profile that lasts, as a player's does. */
async function startOn(profile: string): Promise<{ own: ChildProcess; page: Page }> {
  const port = join(profile, "DevToolsActivePort");
  rmSync(port, { force: true });
  const { executablePath, env, args } = browserCommand();
  const more = ["--headless=new", "--no-sandbox", "--no-first-run", "--remote-debugging-port=0", "--mute-audio"];
  const own = spawn(executablePath, [...args, ...more, `--user-data-dir=${profile}`, "about:blank"], {
    env,
    stdio: "ignore",
  });
  const late = Date.now() + PATIENCE_MS;
  while (!existsSync(port) || !readFileSync(port, "utf8").includes("\n")) {
    if (own.exitCode !== null || Date.now() > late) throw new Error("The browser did not start.");
    await sleep(100);
  }
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${readFileSync(port, "utf8").split("\n")[0]}`);
  const page = await browser.contexts()[0]!.newPage();
  page.setDefaultTimeout(PATIENCE_MS);
  return { own, page };
}

async function kill(own: ChildProcess | undefined): Promise<void> {
  if (!own || own.exitCode !== null || own.signalCode !== null) return;
  const gone = once(own, "exit");
  own.kill("SIGKILL");
  await gone;
}

/** A killed browser's helpers go on writing for a moment. */
async function clear(profile: string): Promise<void> {
  for (let tries = 0; existsSync(profile); tries++) {
    try {
      rmSync(profile, { recursive: true, force: true });
    } catch (error) {
      if (tries > 60) throw error;
      await sleep(500);
    }
  }
}

/** Whether the hero lies in the database that is safe at once; the page's other storage is written up to a minute late. */
const isCopied = (): Promise<boolean> =>
  new Promise((resolve) => {
    const opening = indexedDB.open("tessmar");
    opening.onerror = () => resolve(false);
    opening.onsuccess = () => {
      const db = opening.result;
      if (!db.objectStoreNames.contains("copias")) return resolve(false);
      const all = db.transaction("copias").objectStore("copias").getAll();
      all.onsuccess = () => {
        db.close();
        resolve(JSON.stringify(all.result).includes("Aurora"));
      };
    };
  });

/** A phone runs out of memory right after a new character has entered: the next start offers him all the same. */
export async function killedBrowser(_: Browser, site: Served): Promise<string[]> {
  const profile = mkdtempSync(join(tmpdir(), "tessmar-"));
  let own: ChildProcess | undefined;
  try {
    const first = await startOn(profile);
    own = first.own;
    await openTitle(first.page, site.url);
    await createHero(first.page);
    await first.page.evaluate(() => window.__tessmar.skipRender(true));
    for (let i = 0; !(await first.page.evaluate(isCopied)); i++) {
      if (i > 100) return ["the new hero was not copied"];
      await sleep(100);
    }
    await kill(own);
    const second = await startOn(profile);
    own = second.own;
    await openTitle(second.page, site.url);
    const offered = await second.page.locator("#title .tplay b").allTextContents();
    return offered.join() === "Aurora" ? [] : [`the title offers "${offered}"`];
  } finally {
    await kill(own);
    await clear(profile);
  }
}
