import { createServer } from "node:http";
import type { AddressInfo, Socket } from "node:net";
import { WebSocket, WebSocketServer } from "ws";
import { DEAD_LINE } from "../client/src/net/rules/messages";
import { builtFiles, type Served } from "../tools/lib/serve";
import { UsageError } from "../tools/lib/usage-error";
import { delayed, type Trouble } from "./bad-line";
import type { GameServer } from "./world";

/** The server's sockets: the built game, its status and the players' lines on one port. */

const FRAME_MAX = 1024 * 1024;
const STEP_MS = 100;
const PING_MS = 10_000;
/** The line broke without a word, or fell silent, or its page goes, and may only be loading anew. */
const COMES_BACK = new Set([1006, DEAD_LINE, 1001]);

export interface LineOptions extends Partial<Trouble> {
  port: number;
  /** Serves other machines too. */
  lan?: boolean;
}

export async function serveWorld(world: GameServer, options: LineOptions): Promise<Served> {
  const { port, lan, lag = 0, loss = 0, cut = 0 } = options;
  const trouble: Trouble = { lag, loss, cut };
  const files = await builtFiles("/");
  const http = createServer((request, response) => {
    if (request.url?.split("?")[0] !== "/status") {
      files(request, response);
      return;
    }
    response.writeHead(200, { "Content-Type": "application/json", "Cache-Control": "no-store" });
    response.end(JSON.stringify({ players: world.players.size }));
  });
  const sockets = new WebSocketServer({ server: http, maxPayload: FRAME_MAX });
  sockets.on("connection", (socket, request) => open(world, socket, request.socket, trouble));

  await new Promise<void>((resolve, reject) => {
    http.once("error", (error: NodeJS.ErrnoException) =>
      reject(
        error.code === "EADDRINUSE"
          ? new UsageError(`Port ${port} is taken. Choose another: npm run server -- --port ${port + 1}`)
          : error,
      ),
    );
    http.listen(port, lan ? undefined : "127.0.0.1", resolve);
  });

  let last = performance.now();
  const stepping = setInterval(() => {
    // A machine that slept does not play through the night at once.
    const now = performance.now();
    const steps = Math.min(5, Math.floor((now - last) / STEP_MS));
    last = steps === 5 ? now : last + steps * STEP_MS;
    for (let i = 0; i < steps; i++) world.tick(STEP_MS / 1000);
  }, STEP_MS / 4);

  return {
    url: `http://localhost:${(http.address() as AddressInfo).port}/`,
    async close() {
      clearInterval(stepping);
      await world.rest();
      for (const socket of sockets.clients) socket.terminate();
      sockets.close();
      http.closeAllConnections();
      await new Promise((resolve) => http.close(resolve));
    },
  };
}

function open(world: GameServer, socket: WebSocket, wire: Socket, trouble: Trouble): void {
  const write = delayed((text: string) => {
    if (socket.readyState !== WebSocket.OPEN) return;
    // What is said in one breath leaves in one piece: to the system, every piece costs more than writing its text.
    if (!wire.writableCorked) {
      wire.cork();
      process.nextTick(() => wire.uncork());
    }
    socket.send(text);
  }, trouble);
  const line = world.connect(
    write,
    () => socket.close(),
    () => socket.bufferedAmount,
  );
  const receive = delayed(line.receive, trouble);
  socket.on("message", (data, binary) => {
    if (!binary) receive(String(data));
  });

  let answered = true;
  let silent = 0;
  socket.on("pong", () => {
    answered = true;
  });
  const pinging = setInterval(() => {
    silent = answered ? 0 : silent + 1;
    if (silent >= 2) socket.terminate();
    answered = false;
    socket.ping();
  }, PING_MS);
  const cutting = trouble.cut
    ? setTimeout(() => socket.terminate(), trouble.cut * 1000 * (0.5 + Math.random()))
    : undefined;

  socket.on("error", () => socket.terminate());
  socket.on("close", (code) => {
    clearInterval(pinging);
    clearTimeout(cutting);
    line.gone(!COMES_BACK.has(code));
  });
}
