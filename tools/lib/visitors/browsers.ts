import { readdirSync } from "node:fs";
import { join } from "node:path";
import { findProgram, installPackages, mayInstall, runnable } from "../programs";
import { openChromium } from "./chromium";
import { openFirefox } from "./firefox";
import { openScreen } from "./screen";
import type { Visitor, WindowSize } from "./types";
import { openWebKit } from "./webkit";

/** Where systems put the plain window in which WebKit is tried out. */
const LIBRARIES = ["/usr/lib", "/usr/lib64", "/usr/libexec"];

function foldersOf(folder: string): string[] {
  try {
    return readdirSync(folder, { withFileTypes: true }).flatMap((one) =>
      one.isDirectory() ? [join(folder, one.name)] : [],
    );
  } catch {
    return [];
  }
}

function miniBrowser(): string | null {
  const near = LIBRARIES.flatMap(foldersOf);
  const places = [...near, ...near.filter((folder) => folder.endsWith("-gnu")).flatMap(foldersOf)];
  const files = places.filter((folder) => /webkit\w*gtk/.test(folder)).map((folder) => join(folder, "MiniBrowser"));
  return files.sort().findLast(runnable) ?? null;
}

interface Kind {
  /** What Debian calls it. */
  packages: string[];
  /** How it is opened with the programs that are there now; null when one is missing. */
  find(): ((size: WindowSize) => Promise<Visitor>) | null;
}

/** A browser on a screen of its own, which goes with it. */
async function onScreen(xvfb: string, open: (env: Record<string, string>) => Promise<Visitor>): Promise<Visitor> {
  const screen = await openScreen(xvfb);
  try {
    const visitor = await open(screen.env);
    return { ...visitor, close: () => visitor.close().finally(screen.close) };
  } catch (error) {
    await screen.close();
    throw error;
  }
}

const KINDS = {
  chromium: { packages: [], find: () => openChromium },
  firefox: {
    packages: ["firefox-esr", "xvfb"],
    find() {
      const [file, xvfb] = [findProgram("firefox", "firefox-esr"), findProgram("Xvfb")];
      return file && xvfb ? (size) => onScreen(xvfb, (env) => openFirefox(file, env, size)) : null;
    },
  },
  webkit: {
    packages: ["webkit2gtk-driver", "xvfb"],
    find() {
      const [driver, browser, xvfb] = [findProgram("WebKitWebDriver"), miniBrowser(), findProgram("Xvfb")];
      if (!driver || !browser || !xvfb) return null;
      return (size) => onScreen(xvfb, (env) => openWebKit({ driver, browser }, env, size));
    },
  },
} satisfies Record<string, Kind>;

export type BrowserName = keyof typeof KINDS;

export const BROWSERS = Object.keys(KINDS) as BrowserName[];

/** Opens a browser, and installs it first where that may be done; says why when it is not to be had. */
export async function openBrowser(name: BrowserName, size: WindowSize): Promise<Visitor | string> {
  const { packages, find }: Kind = KINDS[name];
  let open = find();
  if (!open && mayInstall()) {
    console.log(`Installing ${packages.join(" and ")} …`);
    installPackages("--no-install-recommends", ...packages);
    open = find();
  }
  return open
    ? open(size)
    : `not here: on Debian it takes the packages ${packages.join(" and ")}, which root may install`;
}
