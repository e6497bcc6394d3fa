import { existsSync, readdirSync } from "node:fs";
import { join } from "node:path";
import { type Browser, chromium, type Page } from "playwright-core";
import { UsageError } from "./options";
import { findProgram, installPackages, mayInstall, run, runnable } from "./programs";
import type { Served } from "./serve";

/** How long a page may keep us waiting. A busy machine needs minutes for what a quiet one does in seconds. */
export const PATIENCE_MS = 360_000;

const NAMES = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable", "chrome", "microsoft-edge"];

function installBrowser(): string | null {
  if (mayInstall()) {
    console.log("Installing Chromium …");
    installPackages("chromium", "mesa-vulkan-drivers");
    return findProgram(...NAMES);
  }
  console.log("Installing a Chromium of our own …");
  run(process.execPath, ["node_modules/playwright-core/cli.js", "install", "chromium"]);
  const file = chromium.executablePath();
  return file && existsSync(file) ? file : null;
}

/** The browser of `TESSMAR_BROWSER`, else one on the PATH, else one that is installed now. */
function findBrowser(): string {
  const named = process.env.TESSMAR_BROWSER;
  if (named) {
    if (runnable(named)) return named;
    throw new UsageError(`TESSMAR_BROWSER names "${named}", which cannot be run.`);
  }
  const found = findProgram(...NAMES) ?? installBrowser();
  if (!found)
    throw new UsageError('No Chromium found: install the package "chromium", or name a browser in TESSMAR_BROWSER.');
  return found;
}

export interface PageOptions {
  width?: number;
  height?: number;
  touch?: boolean;
  /** What the page's storage holds before its first script runs. */
  storage?: Record<string, string>;
}

/**
 * Where Debian keeps its own software drawing, which takes a third of the time that the browser's does. Without it the
 * browser draws by itself.
 */
const FAST_DRAWING = "/usr/share/vulkan/icd.d";

function drawingDriver(): Record<string, string> {
  if (!existsSync(FAST_DRAWING)) return {};
  const driver = readdirSync(FAST_DRAWING).find((file) => file.startsWith("lvp_icd"));
  const file = driver && join(FAST_DRAWING, driver);
  return file ? { VK_DRIVER_FILES: file, VK_ICD_FILENAMES: file } : {};
}

/** How a browser is started that draws WebGL in software, lets sound start and does not slow hidden pages. */
export const browserCommand = () => ({
  executablePath: findBrowser(),
  env: { ...(process.env as Record<string, string>), ...drawingDriver() },
  args: [
    "--enable-unsafe-swiftshader",
    "--use-angle=swiftshader",
    "--ignore-gpu-blocklist",
    "--autoplay-policy=no-user-gesture-required",
    "--disable-background-timer-throttling",
    "--disable-renderer-backgrounding",
    "--disable-backgrounding-occluded-windows",
    "--disable-background-networking",
    "--disable-component-update",
    "--disable-sync",
  ],
});

/** A headless browser. Like a player's, it keeps a page that was left for the Back button. */
export const launchBrowser = (): Promise<Browser> =>
  chromium.launch({ ...browserCommand(), ignoreDefaultArgs: ["--disable-back-forward-cache"] });

/** Lets something run with a server and a browser, and closes both, whatever happens. */
export async function withBrowser<T>(
  serving: Promise<Served>,
  run: (browser: Browser, site: Served) => Promise<T>,
): Promise<T> {
  const site = await serving;
  try {
    const browser = await launchBrowser();
    try {
      return await run(browser, site);
    } finally {
      await browser.close();
    }
  } finally {
    await site.close();
  }
}

export async function openPage(browser: Browser, options: PageOptions = {}): Promise<Page> {
  const { width = 1280, height = 720, touch = false, storage = {} } = options;
  const context = await browser.newContext({
    viewport: { width, height },
    hasTouch: touch,
    isMobile: touch,
    locale: "pt-BR",
  });
  await context.addInitScript((entries) => {
    for (const [key, value] of Object.entries(entries)) {
      if (localStorage.getItem(key) === null) localStorage.setItem(key, value);
    }
  }, storage);
  context.setDefaultTimeout(PATIENCE_MS);
  return context.newPage();
}

/** Tells everything a page complains about: its own errors, console errors and missing files but the optional ones. */
export function watchForTrouble(page: Page, tell: (trouble: string) => void, ...optionalFiles: string[]): void {
  const optional = (url: string) => optionalFiles.some((end) => new URL(url).pathname.endsWith(end));
  page.on("pageerror", (error) => tell(`page error: ${error.stack ?? error.message}`));
  page.on("console", (message) => {
    // The browser reports a missing file as a line of its own; the response says which one it was.
    if (message.type() === "error" && !message.text().startsWith("Failed to load resource"))
      tell(`console: ${message.text()}`);
  });
  page.on("response", (response) => {
    if (response.status() >= 400 && !optional(response.url())) tell(`${response.status()} ${response.url()}`);
  });
  page.on("requestfailed", (request) => {
    if (!optional(request.url()) && request.failure()?.errorText !== "net::ERR_ABORTED")
      tell(`failed: ${request.url()}`);
  });
}
