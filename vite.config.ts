/// <reference types="vitest/config" />
import { readFileSync } from "node:fs";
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

export default defineConfig({
  root: "client",
  base: "./", // dist/ works from any sub-folder
  appType: "mpa", // a missing file answers 404 and never the start page: the game asks for optional files
  plugins: [fontLicences],
  build: { outDir: "../dist", emptyOutDir: true, target: "es2022", chunkSizeWarningLimit: 4000 },
  worker: { format: "es" },
  test: { root: "." },
});
