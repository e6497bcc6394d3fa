import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { sleep } from "../../client/src/base/clock";

/** How long a program may take to end by itself. */
const GRACE_MS = 5000;

const running = new Set<ChildProcess>();

function signal(program: ChildProcess, name: NodeJS.Signals): void {
  try {
    // The whole group: browsers start helpers of their own.
    if (program.pid) process.kill(-program.pid, name);
  } catch {
    // It has gone already.
  }
}

const endAll = () => {
  for (const program of running) signal(program, "SIGKILL");
};
process.once("exit", endAll);
for (const name of ["SIGINT", "SIGTERM", "SIGHUP"] as const)
  process.once(name, () => {
    endAll();
    process.kill(process.pid, name); // as if nobody had listened
  });

/** Starts a program that ends with ours at the latest. On its fourth channel some tell where they listen. */
export function startProgram(file: string, args: string[], env: Record<string, string> = {}): ChildProcess {
  const program = spawn(file, args, {
    detached: true,
    stdio: ["ignore", "ignore", "pipe", "pipe"],
    env: { ...process.env, ...env },
  });
  running.add(program);
  program.once("exit", () => running.delete(program));
  program.once("error", () => running.delete(program));
  return program;
}

export async function endProgram(program: ChildProcess): Promise<void> {
  if (program.exitCode === null && program.signalCode === null && program.pid) {
    const gone = once(program, "exit");
    signal(program, "SIGTERM");
    await Promise.race([gone, sleep(GRACE_MS)]);
  }
  signal(program, "SIGKILL"); // helpers may have stayed
}

/** Waits until a program has said something on one of its channels, and answers the first group of the pattern. */
export function toldBy(program: ChildProcess, channel: 2 | 3, pattern: RegExp, ms = 60_000): Promise<string> {
  return new Promise((resolve, reject) => {
    let text = "";
    const fail = (why: string) => reject(new Error(`${program.spawnfile} ${why}${text && `: ${text.trim()}`}`));
    const late = setTimeout(() => fail("did not get ready"), ms);
    const end = (run: () => void) => {
      clearTimeout(late);
      run();
    };
    program.once("error", (error) => end(() => reject(error)));
    program.once("exit", () => end(() => fail("ended at once")));
    program.stdio[channel]?.on("data", (piece) => {
      if (text.length < 10_000) text += piece;
      const found = pattern.exec(text);
      if (found) end(() => resolve(found[1] ?? ""));
    });
  });
}
