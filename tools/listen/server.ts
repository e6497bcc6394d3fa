import { resolve } from "node:path";
import { createServer, type ViteDevServer } from "vite";

/** Serves the listening page from the sources, at this port or the next free one. */
export async function serveListening(port = 5180): Promise<{ url: string; server: ViteDevServer }> {
  const server = await createServer({
    configFile: false,
    logLevel: "error",
    root: resolve("tools/listen"),
    cacheDir: resolve(`node_modules/.cache/tessmar/vite-${process.pid}`),
    server: { port, host: "127.0.0.1", hmr: false, watch: null, fs: { allow: [resolve(".")] } },
    worker: { format: "es" },
  });
  await server.listen();
  const url = server.resolvedUrls?.local[0];
  if (!url) throw new Error("The listening page has no address.");
  return { url, server };
}
