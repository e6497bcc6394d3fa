/*
 * Starts Firefox with a throwaway profile and drives its first page over one WebSocket. The
 * program prints the address of its socket, a session is opened there, and from then on every
 * command is a numbered message whose answer settles the promise waiting under the same number.
 * Whatever fails after the program has started runs the same close that the visitor later offers,
 * so neither process nor profile depends on the opening having succeeded.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import WebSocket from "ws";
import { sleep } from "../../../client/src/base/clock";
import { endProgram, startProgram, toldBy } from "../processes";
import { handsOf, leavePage } from "./actions";
import type { Visitor, WindowSize } from "./types";

/** No first pages, no questions, no calls home; graphics in software, which it would else refuse. */
const PREFERENCES = {
  "app.normandy.enabled": false,
  "app.update.enabled": false,
  "browser.aboutwelcome.enabled": false,
  "browser.shell.checkDefaultBrowser": false,
  "datareporting.policy.dataSubmissionEnabled": false,
  "media.autoplay.default": 0,
  "network.captive-portal-service.enabled": false,
  "network.connectivity-service.enabled": false,
  "services.settings.server": "data:,#remote-settings-dummy/v1",
  "toolkit.telemetry.enabled": false,
  "webgl.force-enabled": true,
};

/** Firefox, which needs a screen to draw WebGL. It speaks WebDriver BiDi, one JSON message after the other. */
export async function openFirefox(
  file: string,
  env: Record<string, string>,
  { width, height }: WindowSize,
): Promise<Visitor> {
  const profile = mkdtempSync(join(tmpdir(), "tessmar-"));
  const lines = Object.entries(PREFERENCES).map(([name, value]) => `user_pref("${name}", ${JSON.stringify(value)});`);
  writeFileSync(join(profile, "user.js"), lines.join("\n"));
  // Port 0 lets the system choose, which is why the address has to be read from what the program
  // prints.
  const program = startProgram(file, ["--no-remote", "--profile", profile, "--remote-debugging-port=0"], env);
  // Stays undefined until the address is known; close allows for that, as it may run before.
  let socket: WebSocket | undefined;
  const close = async () => {
    socket?.close();
    await endProgram(program);
    // A browser's helpers go on writing for a moment.
    await sleep(200);
    rmSync(profile, { recursive: true, force: true, maxRetries: 10, retryDelay: 300 });
  };
  try {
    const address = await toldBy(program, 2, /WebDriver BiDi listening on (ws:\S+)/);
    const line = new WebSocket(`${address}/session`);
    socket = line;
    await new Promise((resolve, reject) => line.once("open", resolve).once("error", reject));
    const waiting = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>();
    line.on("message", (data) => {
      const { id, type, result, message } = JSON.parse(String(data));
      // A message whose id nobody waits for finds no asker and is dropped.
      const asker = waiting.get(id);
      waiting.delete(id);
      if (type === "error") asker?.reject(new Error(message));
      else asker?.resolve(result);
    });
    line.on("close", () => {
      // Without this, a command still under way when the connection ends would wait for ever.
      for (const { reject } of waiting.values()) reject(new Error("Firefox has gone."));
    });
    let last = 0;
    // biome-ignore lint/suspicious/noExplicitAny: each command answers something else
    const ask = (method: string, params: object = {}): Promise<any> =>
      new Promise((resolve, reject) => {
        // The number is raised here and used again in the next line: the first command waits under
        // 1 and is sent with id 1.
        waiting.set(++last, { resolve, reject });
        line.send(JSON.stringify({ id: last, method, params }));
      });

    const { capabilities } = await ask("session.new", { capabilities: {} });
    const { contexts } = await ask("browsingContext.getTree");
    const context: string = contexts[0].context;
    await ask("browsingContext.setViewport", { context, viewport: { width, height } });
    const visitor: Visitor = {
      ...handsOf((source) => ask("input.performActions", { context, actions: [source] })),
      name: `Firefox ${capabilities.browserVersion}`,
      // The constant is read only when goTo is called, and by then it has been set.
      goTo: (url) => leavePage(visitor.run, () => ask("browsingContext.navigate", { context, url, wait: "none" })),
      async run(task, ...args) {
        // Arguments and answer cross as JSON inside plain strings, so the protocol's own value
        // types never matter. A task that returns { a: 1 } arrives as the text {"a":1}.
        const { result, exceptionDetails } = await ask("script.callFunction", {
          functionDeclaration: `async (args) => JSON.stringify(await (${task})(...JSON.parse(args)))`,
          arguments: [{ type: "string", value: JSON.stringify(args) }],
          target: { context },
          awaitPromise: true,
        });
        if (exceptionDetails) throw new Error(exceptionDetails.text);
        // A task that returns nothing leaves no value, and parsing undefined would throw.
        return result.value && JSON.parse(result.value);
      },
      async picture() {
        const { data } = await ask("browsingContext.captureScreenshot", { context });
        return Buffer.from(data, "base64");
      },
      close,
    };
    return visitor;
  } catch (error) {
    await close();
    throw error;
  }
}
