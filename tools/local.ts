import { spawnSync } from "node:child_process";
import { join } from "node:path";

/** Runs a command that a package brought, and shows what it prints unless told to keep it. */
export function runLocal(name: string, args: string[], keep = false): { code: number; output: string } {
  const result = spawnSync(join("node_modules", ".bin", name), args, {
    stdio: keep ? ["ignore", "pipe", "pipe"] : ["ignore", "inherit", "inherit"],
    encoding: "utf8",
    maxBuffer: 1 << 28,
    shell: process.platform === "win32",
  });
  return { code: result.status ?? 1, output: `${result.stdout ?? ""}${result.stderr ?? ""}` };
}
