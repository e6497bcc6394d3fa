/*
 * Runs the registered checks without a page and prints failures and totals; a failed check alone
 * does not fail this test.
 */
import { expect, test } from "vitest";
import { startHeadless } from "../../start/headless/start-headless";
import { createDebugApi } from "../api";

const files = import.meta.glob("./checks/**/*.ts", { eager: true });
test("headless", async () => {
  const { registerChecks } = await import("./registry");
  // Loading the files only queued their checks; the runner reads the list filled here.
  registerChecks();
  const { runValidations } = await import("./runner");
  const scene = startHeadless();
  const dbg = createDebugApi(scene.game);
  // `G=a,b` limits the run to groups a and b.
  const filter = process.env.G ? { grupos: process.env.G.split(",") } : null;
  const r = await runValidations(dbg, filter);
  for (const f of r.failures) console.log(`✗ ${f.group} › ${f.name}: ${f.error?.slice(0, 400)}`);
  console.log(`${r.passed}/${r.total} ${r.checks} ${Math.round(r.ms)} ms`, Object.keys(files).length);
  expect(r.total).toBeGreaterThan(0);
}, 120000);
