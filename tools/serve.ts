import { createReadStream, statSync } from "node:fs";
import { createServer as createHttpServer } from "node:http";
import { type AddressInfo, createServer as createSocket } from "node:net";
import { extname, join, normalize, sep } from "node:path";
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

/** Serves dist/ as any plain web server would, from a sub-folder: what the page asks for by an absolute path is missed. */
export async function serveBuilt(): Promise<Served> {
  const prefix = "/jogo/";
  const root = join(process.cwd(), "dist");
  const server = createHttpServer((request, response) => {
    const path = decodeURIComponent(new URL(request.url ?? "/", "http://x").pathname);
    const file = normalize(join(root, path.slice(prefix.length) || "index.html"));
    const inside = path.startsWith(prefix) && file.startsWith(root + sep);
    const found = inside && statSync(file, { throwIfNoEntry: false })?.isFile();
    response.writeHead(found ? 200 : 404, { "Content-Type": TYPES[extname(file)] ?? "application/octet-stream" });
    if (found && request.method !== "HEAD") createReadStream(file).pipe(response);
    else response.end();
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  const close = () => {
    server.closeAllConnections();
    return new Promise((resolve) => server.close(resolve));
  };
  return { url: `http://127.0.0.1:${(server.address() as AddressInfo).port}${prefix}`, close };
}

/** Vite cannot be asked for "any port", so a free one is found first. */
function freePort(): Promise<number> {
  return new Promise((resolve, reject) => {
    const probe = createSocket();
    probe.once("error", reject);
    probe.listen(0, "127.0.0.1", () => {
      const { port } = probe.address() as AddressInfo;
      probe.close(() => resolve(port));
    });
  });
}

/** Serves the sources as they are now, for tools that look at work in progress. */
export async function serveSources(): Promise<Served> {
  const port = await freePort();
  const server = await createServer({
    logLevel: "error",
    // A cache of its own: several tools may look at the sources at once.
    cacheDir: `node_modules/.cache/tessmar/vite-${process.pid}`,
    server: { port, host: "127.0.0.1", strictPort: true, hmr: false, watch: null },
  });
  await server.listen();
  return { url: `http://127.0.0.1:${port}/`, close: () => server.close() };
}

export const buildGame = (): Promise<unknown> => build({ logLevel: "warn" });
