import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { createServer, request } from "node:http";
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
  const ask = (path: string): Promise<number | undefined> =>
    new Promise((resolve, reject) => {
      const asking = request({ port, path }, (answer) => resolve(answer.resume().statusCode));
      asking.on("error", reject).end();
    });
  try {
    const found = ["/jogo/", "/jogo/index.html?x=1"];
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
  } finally {
    server.close();
    rmSync(folder, { recursive: true });
  }
});
