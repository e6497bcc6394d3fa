import fs from "node:fs";
import path from "node:path";
import { pathToFileURL } from "node:url";
import { build } from "vite";

/**
 * Bundles tools/NAME.ts (with whatever game modules it imports) into one plain module and runs its default
 * export with the arguments. What it returns becomes the exit code.
 */
export async function runTool(name, args) {
  const entry = path.resolve("tools", `${name}.ts`);
  if (!name || !fs.existsSync(entry)) {
    console.error(`There is no tool "${name ?? ""}" in tools/.`);
    process.exit(1);
  }
  const outDir = path.resolve("node_modules/.cache/tessmar", `${name.replaceAll("/", "-")}-${process.pid}`);
  let code = 1;
  try {
    await build({
      configFile: false,
      logLevel: "error",
      root: process.cwd(),
      build: {
        ssr: entry,
        outDir,
        emptyOutDir: true,
        minify: false,
        sourcemap: "inline",
        rolldownOptions: { output: { entryFileNames: "tool.mjs" } },
      },
    });
    process.setSourceMapsEnabled(true);
    const tool = await import(pathToFileURL(path.join(outDir, "tool.mjs")).href);
    code = (await tool.default(args)) ?? 0;
  } catch (error) {
    console.error(error?.plain ? error.message : error);
  } finally {
    fs.rmSync(outDir, { recursive: true, force: true });
  }
  process.exit(code);
}
