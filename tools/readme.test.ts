/*
 * Holds the READMEs, one source file's comments and the style sheets to what lies on disk. Names
 * are drawn from the texts with regular expressions and looked up among files or package.json's
 * scripts. All paths are relative, so the tests must run from the repository's root. The first two
 * tests also demand a least number of finds, since a pattern that matches nothing would otherwise
 * pass.
 */
import { existsSync, readdirSync, readFileSync } from "node:fs";
import { basename, dirname, join } from "node:path";
import { expect, test } from "vitest";

const read = (file: string): string => readFileSync(file, "utf8");

/** Every text in backticks that is the way to a file or a folder. A folder's mere name may stand for many. */
const pathsIn = (text: string): string[] =>
  [...text.matchAll(/`([\w.-]+\/[\w./-]+)`/g)].map(([, path = ""]) => path).filter((path) => !path.includes("NAME"));

// A path counts as there when it exists below at least one root of its row.
test.each([
  ["README.md", [".", "client/src"]],
  ["client/README.md", [".", "client/src", "client/src/debug/validation/checks"]],
  ["client/src/world/regions/site.ts", [".", "client/src/world", "client/src", "client/src/world/regions"]],
  ["server/README.md", [".", "server"]],
  ["workshop/assets/README.md", [".", "workshop/assets", "client/public/assets", "client/src"]],
])("what %s names is there", (file, roots) => {
  const paths = pathsIn(read(file));
  expect(paths.length).toBeGreaterThan(0);
  expect(paths.filter((path) => !roots.some((root) => existsSync(join(root, path))))).toEqual([]);
});

test("every command that a README names can be run", () => {
  const { scripts } = JSON.parse(read("package.json")) as { scripts: Record<string, string> };
  // `npm run build` gives "build", and so does `npm build`; a bare `bench:` name is caught by the
  // second group.
  const named = ["README.md", "client/README.md", "server/README.md", "workshop/assets/README.md"].flatMap((file) =>
    [...read(file).matchAll(/\bnpm (?:run )?([\w:]+)|\b(bench:\w+)/g)].map(([, name, bench]) => name ?? bench ?? ""),
  );
  expect(named.length).toBeGreaterThan(10);
  expect(named.filter((name) => !scripts[name])).toEqual([]);
  // The last word of a script names its tool: `node tools/run.cjs bench` gives `tools/bench.ts`. A
  // script that ended in an option would give a wrong path.
  const tools = Object.values(scripts).map((line) => `tools/${line.split(" ").at(-1)}.ts`);
  const there = readdirSync("tools").filter((name) => name.endsWith(".ts") && !name.endsWith(".test.ts"));
  // Duplicates stay in both lists, so two scripts for one tool fail too.
  expect(there.map((name) => `tools/${name}`).sort()).toEqual(tools.sort());
  // Without its own help a tool would set to work when asked for it.
  expect(tools.filter((file) => !existsSync(file) || !read(file).includes("export const HELP"))).toEqual([]);
});

test("every style sheet is loaded", () => {
  const main = "client/src/ui/styles/main.css";
  const named = [...read(main).matchAll(/@import "\.\/(.+?)"/g)].map(([, name]) => name);
  const there = readdirSync(dirname(main), { recursive: true, encoding: "utf8" }).filter((name) =>
    name.endsWith(".css"),
  );
  // Only direct imports of the main sheet count, with folders written as in `sub/name.css`.
  expect(named.sort()).toEqual(there.filter((name) => name !== basename(main)).sort());
});
