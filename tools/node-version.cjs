/* Runs on any Node.js, however old: old syntax only, no dependencies. */
/** Answers null when this Node.js will do, else the sentence that says what is needed. */
function nodeProblem(version) {
  var parts = version.replace(/^v/, "").split(".");
  var major = Number(parts[0]);
  var minor = Number(parts[1]);
  var fine = (major === 20 && minor >= 19) || (major === 22 && minor >= 12) || major > 22;
  if (fine) return null;
  return `Tessmar needs Node.js 20.19 or newer (of version 22: 22.12); this is ${version}.`;
}

module.exports = { nodeProblem: nodeProblem };
