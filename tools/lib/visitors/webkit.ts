/*
 * Starts a WebDriver server on a free local port, has it open a WebKit window and drives that
 * window with one HTTP request for each command. The order matters: the driver must answer before
 * a session can be made, and the session's path must join the base address before any command goes
 * to the window. At the end the window is sized twice, because the wanted size is that of the page
 * inside it.
 */
import { once } from "node:events";
import { type AddressInfo, createServer } from "node:net";
import { sleep } from "../../../client/src/base/clock";
import { PATIENCE_MS } from "../browser";
import { endProgram, startProgram } from "../processes";
import { handsOf, leavePage } from "./actions";
import type { Visitor, WindowSize } from "./types";

/** The programs that it takes. */
export interface WebKitPrograms {
  driver: string;
  browser: string;
}

/**
 * Listening on port 0 makes the system pick a port. It is given up again before the number is
 * returned, so that the driver can take it.
 */
async function freePort(): Promise<number> {
  const server = createServer().listen(0, "127.0.0.1");
  await once(server, "listening");
  const { port } = server.address() as AddressInfo;
  server.close();
  await once(server, "close");
  return port;
}

/** Runs the page's function and hands its answer back as JSON. */
const SCRIPT = `const [task, args, done] = arguments;
new Promise((resolve) => resolve((0, eval)("(" + task + ")")(...JSON.parse(args)))).then(
  (value) => done({ value: JSON.stringify(value) }),
  (error) => done({ error: String(error) + "\\n" + (error && error.stack) }),
);`;

/** WebKit with its plain window. It speaks WebDriver. */
export async function openWebKit(
  programs: WebKitPrograms,
  env: Record<string, string>,
  { width, height }: WindowSize,
): Promise<Visitor> {
  const port = await freePort();
  const driver = startProgram(programs.driver, [`--port=${port}`], env);
  // A pipe that nobody reads fills up, and the driver would then block on its next message.
  driver.stderr?.resume();
  let base = `http://127.0.0.1:${port}`;

  // biome-ignore lint/suspicious/noExplicitAny: each command answers something else
  async function ask(method: "GET" | "POST" | "DELETE", path: string, body: object = {}): Promise<any> {
    // Only POST carries a body; fetch throws when a GET has one.
    const answer = await fetch(base + path, { method, ...(method === "POST" && { body: JSON.stringify(body) }) });
    const { value } = (await answer.json()) as { value: { message?: string } };
    if (!answer.ok) throw new Error(`${path}: ${value?.message}`);
    return value;
  }

  const close = async () => {
    // A failure is ignored here, since the driver must be ended whether or not a session was ever
    // made.
    await ask("DELETE", "").catch(() => {});
    await endProgram(driver);
  };

  try {
    // The driver needs a moment before it listens. With pauses of 100 ms it gets about ten
    // seconds, then the opening fails.
    for (let tries = 0; ; tries++) {
      const ready = await ask("GET", "/status").catch(() => null);
      if (ready) break;
      if (tries > 100) throw new Error(`${programs.driver} does not answer.`);
      await sleep(100);
    }
    const { sessionId, capabilities } = await ask("POST", "/session", {
      capabilities: {
        alwaysMatch: {
          pageLoadStrategy: "none",
          "webkitgtk:browserOptions": { binary: programs.browser, args: ["--automation"] },
        },
      },
    });
    // From here on paths are relative to the session, and the empty path in close means the
    // session itself.
    base += `/session/${sessionId}`;
    await ask("POST", "/timeouts", { script: PATIENCE_MS, pageLoad: PATIENCE_MS });
    const visitor: Visitor = {
      ...handsOf((source) => ask("POST", "/actions", { actions: [source] })),
      name: `WebKit ${capabilities.browserVersion}`,
      goTo: (url) => leavePage(visitor.run, () => ask("POST", "/url", { url })),
      async run(task, ...args) {
        const told = await ask("POST", "/execute/async", {
          script: SCRIPT,
          args: [String(task), JSON.stringify(args)],
        });
        if (told?.error) throw new Error(told.error);
        return told?.value && JSON.parse(told.value);
      },
      picture: async () => Buffer.from(await ask("GET", "/screenshot"), "base64"),
      close,
    };
    // Its frame and bar take something away.
    await ask("POST", "/window/rect", { x: 0, y: 0, width, height });
    await sleep(300);
    const [w, h] = await visitor.run(() => [innerWidth, innerHeight] as const);
    // Adds what the frame took. If 1280 by 720 left 1280 by 650 inside, this asks for a height of
    // 2 * 720 - 650 = 790, of which 720 remain.
    await ask("POST", "/window/rect", { x: 0, y: 0, width: 2 * width - w, height: 2 * height - h });
    return visitor;
  } catch (error) {
    await close();
    throw error;
  }
}
