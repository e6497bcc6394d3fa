/*
 * Puts `filesOf` behind a real HTTP server over a temporary folder with one page, and checks the
 * status codes for found, missing and unchanged files.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { createServer, type IncomingMessage, request } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { filesOf } from "./serve";

test("the server gives away its files, and bears whatever else is asked for", async () => {
  const folder = mkdtempSync(join(tmpdir(), "tessmar-"));
  writeFileSync(join(folder, "index.html"), "Tessmar");
  const server = createServer(filesOf(folder, "/jogo/"));
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  const { port } = server.address() as AddressInfo;
  // A browser would tidy these paths up before it asks.
  const answerTo = (path: string, headers = {}): Promise<IncomingMessage> =>
    new Promise((resolve, reject) => {
      // The body is not read, but it must be drained for the answer to end.
      const asking = request({ port, path, headers }, (answer) => resolve(answer.resume()));
      asking.on("error", reject).end();
    });
  const ask = async (path: string) => (await answerTo(path)).statusCode;
  try {
    const found = ["/jogo/", "/jogo/index.html?x=1"];
    // These fail at different steps: "/" lacks the prefix, "%zz" cannot be decoded, and `statSync`
    // throws for the null byte and the overlong name. The URL parser resolves "%2e%2e" like "..",
    // which leaves "/etc/passwd", again without the prefix.
    const missing = [
      "/",
      "/jogo/x.js",
      "/jogo/%00",
      `/jogo/${"a".repeat(300)}`,
      "/jogo/%zz",
      "/jogo/%2e%2e/%2e%2e/etc/passwd",
    ];
    expect(await Promise.all(found.map(ask))).toEqual([200, 200]);
    expect(await Promise.all(missing.map(ask))).toEqual(missing.map(() => 404));

    // Who has the page already gets it again only when it is another one.
    const { etag } = (await answerTo("/jogo/")).headers;
    const again = async () => (await answerTo("/jogo/", { "If-None-Match": etag })).statusCode;
    expect(await again()).toBe(304);
    // The size goes from 7 to 14 bytes, so `markOf` computes a new mark even if both writes share
    // a timestamp.
    writeFileSync(join(folder, "index.html"), "Vale de Aurora");
    expect(await again()).toBe(200);
  } finally {
    server.close();
    rmSync(folder, { recursive: true });
  }
});
