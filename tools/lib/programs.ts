import { spawnSync } from "node:child_process";
import { accessSync, constants, existsSync } from "node:fs";
import { delimiter, join } from "node:path";

export const runnable = (file: string): boolean => {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
};

/** The first program on the PATH that has one of these names. */
export function findProgram(...names: string[]): string | null {
  for (const folder of (process.env.PATH ?? "").split(delimiter)) {
    for (const name of names) {
      const file = join(folder, process.platform === "win32" ? `${name}.exe` : name);
      if (runnable(file)) return file;
    }
  }
  return null;
}

export const run = (command: string, args: string[]): boolean =>
  spawnSync(command, args, {
    stdio: ["ignore", "ignore", "inherit"],
    env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" },
  }).status === 0;

/** Whether this user may install what Debian brings. */
export const mayInstall = (): boolean => existsSync("/etc/debian_version") && process.getuid?.() === 0;

/** Installs packages of Debian, with options if need be; false where that cannot be done. */
export const installPackages = (...names: string[]): boolean =>
  mayInstall() && run("apt-get", ["-qq", "update"]) && run("apt-get", ["-qq", "install", "-y", ...names]);
