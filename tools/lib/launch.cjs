const { execFileSync } = require("node:child_process");
const { createHash } = require("node:crypto");
const fs = require("node:fs");
const path = require("node:path");
const { pathToFileURL } = require("node:url");

const STAMP = "node_modules/.tessmar-lock";

/** Installs the packages when the lock file changed since the last time. A mere node_modules folder proves nothing. */
function installPackages() {
  const wanted = createHash("sha256").update(fs.readFileSync("package-lock.json")).digest("hex");
  if (fs.existsSync(STAMP) && fs.readFileSync(STAMP, "utf8") === wanted) return;
  console.log("Installing packages …");
  // "ci" starts from nothing; "install" adds what is missing and leaves the rest in place for whoever is running.
  const command = fs.existsSync("node_modules") ? "install" : "ci";
  try {
    execFileSync("npm", [command, "--loglevel=error"], {
      stdio: ["ignore", "inherit", "inherit"],
      shell: process.platform === "win32",
    });
  } catch {
    console.error("The packages could not be installed (npm failed, see above).");
    process.exit(1);
  }
  fs.writeFileSync(STAMP, wanted);
}

/**
 * Bundles tools/NAME.ts (with whatever game modules it imports) into one plain module and runs its default export with
 * the arguments; what that returns becomes the exit code. For "--help" the tool's `HELP` is printed instead.
 */
async function runTool(name, args) {
  const entry = path.resolve("tools", `${name}.ts`);
  if (!fs.existsSync(entry)) {
    console.error(`There is no tool "${name}" in tools/.`);
    return 1;
  }
  const outDir = path.resolve("node_modules/.cache/tessmar", `${name}-${process.pid}`);
  try {
    const { build } = await import("vite");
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
    if (tool.HELP && args.includes("--help")) {
      console.log(tool.HELP);
      return 0;
    }
    return (await tool.default(args)) ?? 0;
  } catch (error) {
    console.error(error?.plain ? error.message : error);
    return 1;
  } finally {
    fs.rmSync(outDir, { recursive: true, force: true });
  }
}

process.chdir(path.join(__dirname, "../.."));
installPackages();
const [name = "", ...args] = process.argv.slice(2);
runTool(name, args).then((code) => process.exit(code));
