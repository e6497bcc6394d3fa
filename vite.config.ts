import { defineConfig } from "vite";

export default defineConfig({
  root: "client",
  base: "./", // dist/ works from any sub-folder
  appType: "mpa", // a missing file answers 404 and never the start page: the game asks for optional files
  build: { outDir: "../dist", emptyOutDir: true, target: "es2022", chunkSizeWarningLimit: 4000 },
  server: { strictPort: true },
  preview: { strictPort: true },
  worker: { format: "es" },
  test: { root: ".", include: ["client/src/**/*.test.ts", "tools/**/*.test.ts"], environment: "node" },
} as Parameters<typeof defineConfig>[0]);
