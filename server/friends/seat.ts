import { vi } from "vitest";
import { BANK_NPC } from "../../client/src/data/bankers";
import { newCharacter } from "../../client/src/game/rules/creation";
import type { Game } from "../../client/src/game/types";
import { ServerClient, type Socket } from "../../client/src/net/client";
import type { NetMessage } from "../../client/src/net/types";
import { startHeadless } from "../../client/src/start/headless/start-headless";
import { settle } from "../fixtures";
import type { GameServer } from "../world";

/** A real game with the real network client at a server of this process, in the same process. The server may change. */
export class Seat {
  readonly name: string;
  server: GameServer;
  readonly game: Game;
  readonly client: ServerClient;
  readonly play: (seconds: number) => void;
  /** Frames on their way, in the order in which they were sent. */
  wire: (() => void)[] = [];
  breakLine: () => void = () => {};
  /** Frames until it breaks by itself. */
  fuse = Number.POSITIVE_INFINITY;
  heard: NetMessage[] = [];
  logs: string[] = [];

  /** Two devices of one player are two seats of one name. */
  constructor(server: GameServer, name: string) {
    this.server = server;
    this.name = name;
    const started = startHeadless({ state: newCharacter(name, "#2f6fd6", "#cfa386", "guerreiro") });
    this.game = started.game;
    this.play = started.play;
    // All live in one process, and would take each other's slot for one that another tab had written.
    this.game.keepsSlot = () => true;
    this.game.ui.log = (text) => void this.logs.push(String(text));
    const kept = new Map<string, string>();
    this.client = new ServerClient(
      (message) => {
        this.heard.push(message);
        this.game.onNet(message);
      },
      (status) => status === "offline" && this.game.netOffline(),
      {
        open: () => this.openSocket(),
        read: (key) => kept.get(key) ?? null,
        write: (key, text) => kept.set(key, text),
        secure: false,
      },
    );
    this.game.net = this.client;
    this.game.placePlayer(BANK_NPC.x + 1, BANK_NPC.z + 1);
  }

  /** Goes to a server: with a new account, with his password, or as somebody whom it knows. */
  join(url = this.client.url || "servidor", kind?: "register" | "login"): void {
    const { name, color, skin, look } = this.game.state;
    this.client.close(true);
    if (kind) this.enter(kind, url);
    this.client.connect(url, { name, color, skin, lk: look, x: this.game.pos.x, z: this.game.pos.z });
  }

  enter(kind: "register" | "login", url = this.client.url): void {
    this.client.auth(kind, `conta_${this.name}`, "pavio718", url);
  }

  openSocket(): Socket {
    const socket: Socket = {
      readyState: 1,
      send: (text) => void this.wire.push(() => line.receive(text)),
      close: () => this.breakLine(),
      onopen: null,
      onmessage: null,
      onclose: null,
    };
    const line = this.server.connect(
      (text) => void this.wire.push(() => socket.onmessage?.({ data: text })),
      () => this.breakLine(),
    );
    this.breakLine = () => {
      this.breakLine = () => {};
      this.wire = [];
      socket.readyState = 3;
      line.gone(false);
      socket.onclose?.();
    };
    this.wire.push(() => socket.onopen?.());
    return socket;
  }

  /** Passes on what is on its way; false when there was nothing. */
  pump(): boolean {
    const frame = this.wire.shift();
    if (!frame) return false;
    frame();
    if (--this.fuse === 0) this.breakLine();
    return true;
  }

  /** The server hears what was said; then the line breaks, before anything that `done` waits for is answered. */
  breakAfter(done: () => boolean): void {
    while (!done() && this.pump());
    this.breakLine();
  }
}

/** Some seconds of the world, with these games running. Timers must be the test's own. */
export async function live(clock: { t: number }, seats: readonly Seat[], seconds: number): Promise<void> {
  for (let t = 0; t < seconds - 1e-9; t += 0.1) {
    clock.t += 0.1;
    vi.advanceTimersByTime(100);
    for (const seat of seats) seat.play(0.1);
    for (const server of new Set(seats.map((seat) => seat.server))) server.tick(0.1);
    for (let busy = true; busy; ) {
      busy = false;
      for (const seat of seats) while (seat.pump()) busy = true;
      await settle();
    }
  }
}
