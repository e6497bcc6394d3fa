import { isRecord } from "../base/loose";
import { finite } from "../base/numbers";
import { readStored, writeStored } from "../base/storage";
import { currentSaveSlot, deletedSlots } from "../game/rules/saves";
import type { CharacterState } from "../game/types";
import { DEAD_LINE, PROTOCOL } from "./rules/messages";
import type { HelloPayload, NetClient, NetMessage, NetStatus, SentCopy } from "./types";

const TOKENS = "tessmar_tokens";
/** The last copy of each character that went to a server: address, then slot. */
const COPIES = "tessmar_copias";

const RETRIES = 5;
const RETRY_MS = 2000;
/** A socket that opens and says nothing is no server. */
const WELCOME_MS = 10_000;
/** Servers that tell the time do so every ten seconds: a longer silence is a dead line. */
const SILENCE_MS = 25_000;
const OPEN = 1;

/** The part of a WebSocket that is used here. */
export interface Socket {
  readyState: number;
  send(text: string): void;
  close(code?: number): void;
  onopen: (() => void) | null;
  onmessage: ((event: { data: unknown }) => void) | null;
  onclose: (() => void) | null;
}

/** What a client stands on. A page gives its own; tests connect a game straight to a server. */
export interface NetGround {
  open(url: string): Socket;
  read(key: string): string | null;
  write(key: string, text: string): unknown;
  /** The page was served securely: nothing else can be reached from it. */
  secure: boolean;
}

const pageGround = (): NetGround => ({
  open: (url) => new WebSocket(url) as unknown as Socket,
  read: readStored,
  write: writeStored,
  secure: typeof location !== "undefined" && location.protocol === "https:",
});

/**
 * The one connection to a game server. It opens each line with "hello", logs in or resumes an account, and comes back by
 * itself after a drop. Every message goes to `onMessage`, every change of state to `onStatus`.
 */
export class ServerClient implements NetClient {
  ws: Socket | null = null;
  /** From the "welcome" of the running socket to its end. */
  connected = false;
  id: number | null = null;
  url = "";
  hello: HelloPayload | null = null;
  /** Closed by hand, or pushed out by another device: it does not come back by itself. */
  manualClose = false;
  /** Attempts since the last "welcome". */
  retry = 0;
  account: string | null = null;
  /** A login that waits for its server's socket, or for its answer: the line may break between. */
  pendingAuth: (NetMessage & { url?: string }) | null = null;

  onMessage: (message: NetMessage) => void;
  onStatus: (status: NetStatus, detail?: unknown) => void;
  ground: NetGround;
  waiting: ReturnType<typeof setTimeout> | undefined;
  watch: ReturnType<typeof setTimeout> | undefined;
  /** The server tells the time on this line. */
  ticks = false;

  constructor(onMessage: ServerClient["onMessage"], onStatus: ServerClient["onStatus"], ground = pageGround()) {
    this.onMessage = onMessage;
    this.onStatus = onStatus;
    this.ground = ground;
  }

  /** An address as it is stored and connected to. */
  address(url: string): string {
    return /^wss?:\/\//.test(url) ? url : `${this.ground.secure ? "wss" : "ws"}://${url}`;
  }

  connect(url: string, hello: HelloPayload): void {
    if (!url) return;
    this.close(true);
    this.url = this.address(url);
    this.hello = hello;
    this.manualClose = false;
    this.retry = 0;
    if (this.pendingAuth?.url && this.pendingAuth.url !== this.url) this.pendingAuth = null;
    this.openSocket();
  }

  openSocket(): void {
    let socket: Socket;
    try {
      socket = this.ground.open(this.url);
    } catch (error) {
      this.onStatus("erro", error instanceof Error ? error.message : String(error));
      return;
    }
    this.ws = socket;
    this.ticks = false;
    this.onStatus("conectando");
    // Only the current socket counts: one that was replaced reports nothing any more.
    const current = (): boolean => this.ws === socket;
    socket.onopen = () => current() && this.greet();
    socket.onmessage = ({ data }) => current() && this.hear(data);
    socket.onclose = () => current() && this.ended();
    this.expect(WELCOME_MS);
  }

  /** Without a word for so long, the line counts as ended. */
  expect(ms: number): void {
    clearTimeout(this.watch);
    this.watch = setTimeout(() => {
      const { ws } = this;
      if (!ws) return;
      this.ended();
      ws.close(DEAD_LINE);
    }, ms);
  }

  greet(): void {
    const { pendingAuth, token } = this;
    // A server that keeps places waits for the account before it gives a new one away.
    this.send({ t: "hello", nv: PROTOCOL, calls: 1, ...this.hello, ...(!pendingAuth && token && { back: 1 }) });
    if (pendingAuth) {
      const { url: _, ...message } = pendingAuth;
      this.send(message);
    } else if (token) {
      this.send({ t: "resume", token, ...this.slotInfo(token.split(".", 1)[0] ?? "") });
    }
  }

  hear(data: unknown): void {
    let message: unknown;
    try {
      message = JSON.parse(String(data));
    } catch {
      return;
    }
    if (!isRecord(message) || typeof message.t !== "string") return;
    const told = message as NetMessage;
    if (told.t === "time") this.ticks = true;
    if (this.ticks) this.expect(SILENCE_MS);
    if (told.t === "welcome") {
      clearTimeout(this.watch);
      this.id = finite(told.id, -1);
      this.connected = true;
      this.retry = 0;
      this.onStatus("conectado", told);
    } else if (told.t === "auth") this.noteAccount(told);
    else if (told.t === "kicked") {
      this.account = null;
      this.manualClose = true;
    }
    this.onMessage(told);
  }

  noteAccount({ ok, user, token, expired, out }: NetMessage): void {
    this.pendingAuth = null;
    if (ok) {
      this.account = String(user);
      this.token = typeof token === "string" ? token : null;
      return;
    }
    if (expired || out) this.token = null;
    if (out) this.account = null;
  }

  ended(): void {
    const was = this.connected;
    clearTimeout(this.watch);
    this.connected = false;
    this.ws = null;
    this.account = null;
    if (!this.manualClose && this.retry < RETRIES) {
      this.retry++;
      this.comeBack(RETRY_MS * this.retry);
    }
    this.onStatus("offline", was);
  }

  comeBack(ms: number): void {
    clearTimeout(this.waiting);
    this.waiting = setTimeout(() => {
      this.waiting = undefined;
      if (!this.manualClose && !this.ws && this.hello) this.openSocket();
    }, ms);
  }

  returning(): boolean {
    if (this.account !== null || this.manualClose) return false;
    return this.connected ? this.token !== null : this.ws !== null || this.waiting !== undefined;
  }

  /** The network is back, or the player looks at the page again: the attempts begin anew. */
  wake(): void {
    if (this.ws || this.manualClose || !this.hello) return;
    this.retry = 0;
    this.comeBack(0);
  }

  send(message: NetMessage): void {
    if (this.ws?.readyState === OPEN) this.ws.send(JSON.stringify(message));
  }

  close(silent = false): void {
    const { ws } = this;
    this.manualClose = true;
    this.ws = null;
    this.connected = false;
    this.account = null;
    clearTimeout(this.waiting);
    this.waiting = undefined;
    clearTimeout(this.watch);
    try {
      ws?.close();
    } catch {
      // It was closed already.
    }
    if (!silent) this.onStatus("offline", false);
  }

  // Accounts. The password is never kept.

  readTokens(): { [url: string]: string } {
    return this.stored(TOKENS) as { [url: string]: string };
  }

  stored(key: string): { [field: string]: unknown } {
    try {
      const value: unknown = JSON.parse(this.ground.read(key) ?? "");
      return isRecord(value) ? value : {};
    } catch {
      return {};
    }
  }

  get token(): string | null {
    const token = this.url ? this.readTokens()[this.url] : null;
    return typeof token === "string" ? token : null;
  }

  set token(token: string | null) {
    if (!this.url) return;
    const { [this.url]: _, ...tokens } = this.readTokens();
    this.ground.write(TOKENS, JSON.stringify(token ? { ...tokens, [this.url]: token } : tokens));
  }

  slotInfo(user: string): { slot: number; del?: number[] } {
    const del = deletedSlots(user.trim().toLowerCase());
    return { slot: currentSaveSlot(), ...(del.length && { del }) };
  }

  /** Logs in or makes an account; without an open socket as soon as one to this address is there. */
  auth(kind: "login" | "register", user: string, pass: string, url?: string): void {
    const t = kind === "register" ? "register" : "login";
    const message = { t, user: user.trim(), pass, ...this.slotInfo(user) };
    const open = this.ws?.readyState === OPEN;
    this.pendingAuth = { ...message, ...(open ? { url: this.url } : url && { url: this.address(url) }) };
    if (open) this.send(message);
  }

  logout(): void {
    this.pendingAuth = null;
    this.send({ t: "logout" });
    this.token = null;
    this.account = null;
  }

  saveChar(state: CharacterState, force = false): void {
    if (!this.account) return;
    this.send({ t: "save", state, now: force });
    this.noteCopy(state, this.account);
  }

  noteCopy({ playT, gold }: Pick<CharacterState, "playT" | "gold">, account: string, slot = currentSaveSlot()): void {
    const copies = this.stored(COPIES);
    const here = isRecord(copies[this.url]) ? (copies[this.url] as object) : {};
    const copy: SentCopy = { user: account.toLowerCase(), playT: finite(playT, 0), gold };
    this.ground.write(COPIES, JSON.stringify({ ...copies, [this.url]: { ...here, [slot]: copy } }));
  }

  sentCopy(): SentCopy | null {
    const here = this.stored(COPIES)[this.url];
    const copy = isRecord(here) ? here[currentSaveSlot()] : null;
    return isRecord(copy) ? (copy as unknown as SentCopy) : null;
  }
}
