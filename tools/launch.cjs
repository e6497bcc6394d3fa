const { execFileSync } = require("node:child_process");
const { createHash } = require("node:crypto");
const fs = require("node:fs");
const path = require("node:path");

const STAMP = "node_modules/.tessmar-lock";

/** Installs the packages when the lock file changed since the last time. A mere node_modules folder proves nothing. */
function installPackages() {
  const wanted = createHash("sha256").update(fs.readFileSync("package-lock.json")).digest("hex");
  if (fs.existsSync(STAMP) && fs.readFileSync(STAMP, "utf8") === wanted) return;
  console.log("Installing packages …");
  try {
    // "ci" starts from nothing; "install" adds what is missing and leaves the rest in place for whoever is running.
    execFileSync(
      "npm",
      [fs.existsSync("node_modules") ? "install" : "ci", "--no-audit", "--no-fund", "--loglevel=error"],
      {
        stdio: ["ignore", "inherit", "inherit"],
        shell: process.platform === "win32",
      },
    );
  } catch {
    console.error("The packages could not be installed (npm failed, see above).");
    process.exit(1);
  }
  fs.writeFileSync(STAMP, wanted);
}

process.chdir(path.join(__dirname, ".."));
installPackages();
import("./run-tool.mjs").then((launcher) => launcher.runTool(process.argv[2], process.argv.slice(3)));
