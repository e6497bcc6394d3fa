/*
 * node tools/run.cjs TOOL [options]: the one door to every command of package.json.
 * This file must load on any Node.js, so it keeps to old syntax; launch.cjs need not.
 */
var problem = require("./node-version.cjs").nodeProblem(process.version);
if (problem) {
  console.error(problem);
  process.exit(1);
}
require("./launch.cjs");
