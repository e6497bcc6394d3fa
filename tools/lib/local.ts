import { spawnSync } from "node:child_process";
import { join } from "node:path";

/** Runs a command that a package brought, and answers its exit code. */
export const runLocal = (name: string, args: string[]): number =>
  spawnSync(join("node_modules", ".bin", name), args, {
    stdio: ["ignore", "inherit", "inherit"],
    shell: process.platform === "win32",
  }).status ?? 1;

/** The type checks: everything, then server and rules alone, which know no page. */
export const TYPES: readonly string[][] = [["--noEmit"], ["--noEmit", "-p", "server"]];
