/*
 * node tools/run.cjs TOOL [options]: the one door to every command of package.json.
 * This file must load on any Node.js, however old, to say which one is needed: it keeps to old syntax.
 */
var parts = process.versions.node.split(".");
var major = Number(parts[0]);
var minor = Number(parts[1]);
if ((major === 20 && minor >= 19) || (major === 22 && minor >= 12) || major > 22) {
  require("./lib/launch.cjs");
} else {
  console.error("Tessmar needs Node.js 20.19 or newer (of version 22: 22.12). This is", process.version);
  process.exit(1);
}
