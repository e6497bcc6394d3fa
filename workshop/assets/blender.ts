/*
 * Runs Blender as a child process and gathers both of its output streams in one string, which is
 * used to explain a failed run.
 */
import { spawn } from "node:child_process";
import { UsageError } from "../../tools/lib/options";

const NOISE = /^(Fra:|Blender |Read |Saved|Info: |\s*$)/;

/** Runs a script of `blender/` without a window. Its prints are shown; an error of the script ends the command. */
export function runBlender(script: string, ...args: string[]): Promise<void> {
  // Without the exit code, Blender would end with 0 even after a Python exception, and the failure
  // would pass for success.
  const command = ["--background", "--factory-startup", "--python-exit-code", "1"];
  return new Promise((resolve, reject) => {
    const blender = spawn("blender", [...command, "--python", "workshop/assets/blender/run.py", "--", script, ...args]);
    let said = "";
    const hear = (chunk: Buffer): void => {
      said += String(chunk);
    };
    blender.stdout.on("data", hear);
    blender.stderr.on("data", hear);
    blender.on("error", () =>
      reject(new UsageError('The workshop needs Blender 3.4 or newer on the PATH ("blender").')),
    );
    // Unlike "exit", "close" waits until both streams have ended, so no last words are missing.
    blender.on("close", (code) => {
      const lines = said.split("\n").filter((line) => !NOISE.test(line));
      if (code) reject(new UsageError(`${script} failed:\n${lines.join("\n")}`));
      else resolve();
    });
  });
}
