import { createHash } from "node:crypto";
import { createReadStream, readFileSync, rmSync, type Stats, statSync } from "node:fs";
import { createServer as createHttpServer, type RequestListener } from "node:http";
import type { AddressInfo } from "node:net";
import { extname, join, normalize, resolve, sep } from "node:path";
import { pipeline } from "node:stream";
import { build, createServer } from "vite";

export interface Served {
  url: string;
  close(): Promise<unknown>;
}

const TYPES: Record<string, string> = {
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript",
  ".css": "text/css",
  ".json": "application/json",
  ".webmanifest": "application/manifest+json",
  ".svg": "image/svg+xml",
  ".png": "image/png",
  ".woff2": "font/woff2",
  ".wasm": "application/wasm",
};

/** Makes dist/, or the game in another folder. */
export const buildGame = (outDir?: string): Promise<unknown> =>
  build({ logLevel: "warn", ...(outDir && { build: { outDir } }) });

let built: Promise<string> | undefined;

/** The game as built for this command alone: several commands may run at once. Gone when the command ends. */
function ownBuild(): Promise<string> {
  if (!built) {
    const folder = resolve(`node_modules/.cache/tessmar/built-${process.pid}`);
    process.once("exit", () => rmSync(folder, { recursive: true, force: true }));
    built = buildGame(folder).then(() => folder);
  }
  return built;
}

/** The path that a request asks for; "" for one that is none. */
function pathOf(url = "/"): string {
  try {
    return decodeURIComponent(new URL(url, "http://x").pathname);
  } catch {
    return "";
  }
}

/** Null also for what no file can be called: anybody may ask for anything. */
function fileAt(path: string): Stats | null {
  try {
    const stats = statSync(path);
    return stats.isFile() ? stats : null;
  } catch {
    return null;
  }
}

const marks = new Map<string, string>();

/** Tells what a file holds. Every build writes all files anew, and most hold the same as before. */
function markOf(file: string, { mtimeMs, size }: Stats): string {
  const key = `${file} ${mtimeMs} ${size}`;
  const known = marks.get(key);
  if (known) return known;
  const mark = `"${createHash("sha256").update(readFileSync(file)).digest("base64url").slice(0, 22)}"`;
  marks.set(key, mark);
  return mark;
}

/** Files that have the mark of their content in their name are never asked for again. */
const NAMED = /^assets\/[^/]+-[\w-]{8}\.\w+$/;

/** Answers requests with the files of a folder. They lie under a path that ends with "/". */
export function filesOf(root: string, prefix: string): RequestListener {
  return (request, response) => {
    const path = pathOf(request.url);
    const file = normalize(join(root, path.slice(prefix.length) || "index.html"));
    const found = path.startsWith(prefix) && file.startsWith(root + sep) ? fileAt(file) : null;
    if (!found) {
      response.writeHead(404).end();
      return;
    }
    const mark = markOf(file, found);
    const kept = NAMED.test(path.slice(prefix.length)) ? "max-age=31536000, immutable" : "no-cache";
    const headers = { ETag: mark, "Cache-Control": kept };
    if (request.headers["if-none-match"] === mark) {
      response.writeHead(304, headers).end();
      return;
    }
    const type = TYPES[extname(file)] ?? "application/octet-stream";
    response.writeHead(200, { ...headers, "Content-Type": type, "Content-Length": found.size });
    if (request.method === "HEAD") response.end();
    // Whoever leaves in the middle of a download closes the file, too.
    else pipeline(createReadStream(file), response, () => {});
  };
}

export const builtFiles = async (prefix: string): Promise<RequestListener> => filesOf(await ownBuild(), prefix);

/** Builds the game and serves it from a sub-folder, so that nothing is found by a path from the root. */
export async function serveBuilt(): Promise<Served> {
  const prefix = "/jogo/";
  const server = createHttpServer(await builtFiles(prefix));
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  const close = () => {
    server.closeAllConnections();
    return new Promise((resolve) => server.close(resolve));
  };
  return { url: `http://127.0.0.1:${(server.address() as AddressInfo).port}${prefix}`, close };
}

/**
 * Serves the sources as they are now, for tools that look at work in progress. `page` is a file of `workshop/`; without it
 * the address is the game's.
 */
export async function serveSources(page?: string): Promise<Served> {
  // A cache of its own: several tools may look at the sources at once.
  const cacheDir = resolve(`node_modules/.cache/tessmar/vite-${process.pid}`);
  const server = await createServer({
    logLevel: "error",
    cacheDir,
    server: { port: 0, host: "127.0.0.1", hmr: false, watch: null },
  });
  await server.listen();
  // Tools stand outside the game's folder; the server reaches them all the same.
  const path = page ? `@fs/${resolve("workshop", page).replace(/^\//, "")}` : "";
  const close = async () => {
    await server.close();
    rmSync(cacheDir, { recursive: true, force: true });
  };
  return { url: `${server.resolvedUrls?.local[0]}${path}`, close };
}

/** Keeps a server running until its command is stopped. Answers the exit code. */
export function untilStopped(server: Pick<Served, "close">): Promise<number> {
  return new Promise((resolve) => {
    const failed = (error: unknown) => {
      console.error(error instanceof Error ? error.message : error);
      resolve(1);
    };
    const stop = () => void server.close().then(() => resolve(0), failed);
    process.once("SIGINT", stop);
    process.once("SIGTERM", stop);
    // A signal to npm ends npm and the shell between, and never gets here.
    const parent = process.ppid;
    if (process.env.npm_lifecycle_event) setInterval(() => process.ppid !== parent && stop(), 500).unref();
  });
}
