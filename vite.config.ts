/// <reference types="vitest/config" />
import { existsSync, readdirSync, readFileSync, statSync } from "node:fs";
import { join, sep } from "node:path";
import { defineConfig, type Plugin } from "vite";

/** The faces may be given away with the text of their licence. */
const fontLicences: Plugin = {
  name: "font-licences",
  apply: "build",
  generateBundle() {
    for (const face of ["alegreya", "cinzel"]) {
      const source = readFileSync(new URL(`node_modules/@fontsource/${face}/LICENSE`, import.meta.url), "utf8");
      this.emitFile({ type: "asset", fileName: `assets/${face}-licence.txt`, source });
    }
  },
};

const ASSETS = join("client", "public", "assets");

/** Every picture and model that the game brings along, for `base/shipped.ts`. */
const listShipped = (): string[] =>
  (existsSync(ASSETS) ? readdirSync(ASSETS, { recursive: true, encoding: "utf8" }) : [])
    .filter((file) => statSync(join(ASSETS, file)).isFile())
    .map((file) => `assets/${file.split(sep).join("/")}`)
    .sort();

const shippedFiles: Plugin = {
  name: "shipped-files",
  config: () => ({ define: { SHIPPED_FILES: JSON.stringify(listShipped()) } }),
  configureServer(server) {
    const listAnew = (file: string) => file.includes(ASSETS) && void server.restart();
    server.watcher.on("add", listAnew).on("unlink", listAnew);
  },
};

export default defineConfig({
  root: "client",
  base: "./", // dist/ works from any sub-folder
  appType: "mpa", // a missing file answers 404 and never the start page: the game asks for optional files
  plugins: [fontLicences, shippedFiles],
  build: {
    outDir: "../dist",
    emptyOutDir: true,
    target: "es2022",
    chunkSizeWarningLimit: 4000,
    // Short names, but no rewriting: it turns every `const` into a `let`, which the browser cannot rely on. That saves
    // 2 % of the download and costs a third more garbage in every frame.
    rolldownOptions: { output: { minify: { compress: false, mangle: true, codegen: true } } },
  },
  worker: { format: "es" },
  // A busy machine may take long: only what hangs is stopped.
  test: { root: ".", pool: "threads", testTimeout: 60_000, hookTimeout: 60_000 },
});
