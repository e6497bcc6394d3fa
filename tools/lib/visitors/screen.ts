import { endProgram, startProgram, toldBy } from "../processes";

export interface Screen {
  /** What a program's environment must say to open its window there. */
  env: Record<string, string>;
  close(): Promise<void>;
}

/** A screen that nobody sees, for browsers that draw no WebGL without one. `xvfb` is the program. */
export async function openScreen(xvfb: string): Promise<Screen> {
  const program = startProgram(xvfb, ["-displayfd", "3", "-screen", "0", "1600x1000x24", "-nolisten", "tcp"]);
  const close = () => endProgram(program);
  try {
    const display = `:${await toldBy(program, 3, /(\d+)\n/)}`;
    return { env: { DISPLAY: display, GDK_BACKEND: "x11" }, close };
  } catch (error) {
    await close();
    throw error;
  }
}
