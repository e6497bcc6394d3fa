import { groundDist } from "../base/distance";
import type { GroundPoint } from "../base/points";
import { FAILURE } from "../base/text-colors";
import { some } from "../data/grammar";
import { personOf } from "../game/rules/aims/nearest";
import type { Game } from "../game/types";
import { ServerClient } from "../net/client";
import type { NetClient, NetStatus } from "../net/types";
import type { AppContext } from "./context";

/** The page's connection to a game server. It stays idle until somebody gives an address. */
export function createNetClient(app: AppContext): NetClient {
  const client = new ServerClient(
    (message) => {
      app.game?.onNet(message);
      const here = message.t === "states" ? wholeNumber(message.on) : 0;
      if (here) showCount(here);
    },
    (status, detail) => onNetStatus(app, status, detail),
  );
  addEventListener("online", () => client.wake());
  document.addEventListener("visibilitychange", () => {
    if (document.visibilityState === "visible") client.wake();
  });
  return client;
}

/** A line that is back so soon is not worth a word, milliseconds. */
const SHORT_MS = 6000;

/** The word that waits for it. */
let lost: ReturnType<typeof setTimeout> | undefined;

/** Seconds of play after which somebody has left the place where all begin. */
const NEW_S = 1;

/** Where a hero began who waits for a server's answer. */
let newcomer: GroundPoint | null = null;

/** Newcomers to a server do not stand inside each other: they go a step or two towards her who greets them. */
function stepAside(game: Game, from: GroundPoint): void {
  // Whoever has set out by himself is out of the way.
  if (groundDist(game.pos, from) > 0.5) return;
  const { x, z } = personOf(game, "quests") ?? from;
  const angle = Math.atan2(z - from.z, x - from.x) + 1.6 * (Math.random() - 0.5);
  const far = 1 + 1.2 * Math.random();
  game.placePlayer(from.x + far * Math.cos(angle), from.z + far * Math.sin(angle));
}

/** Connects the running character to a server. Without an address, a client or a game nothing happens. */
export function connectServer({ net, game }: AppContext, url: string): void {
  if (!url || !net?.connect || !game) return;
  const { name, color, skin, look, playT = 0 } = game.state;
  newcomer = playT < NEW_S ? { x: game.pos.x, z: game.pos.z } : null;
  net.connect(url, { name, color, skin, lk: look, x: game.pos.x, z: game.pos.z });
}

/** A whole number from a message, or 0. */
const wholeNumber = (value: unknown): number => (Number.isInteger(value) && Number(value) > 0 ? Number(value) : 0);

function showStatus(element: HTMLElement | null, dot: string, text: string): void {
  if (!element) return;
  element.textContent = text;
  if (!text) return;
  const mark = document.createElement("i");
  mark.className = dot;
  element.prepend(mark);
}

function showCount(count: number): void {
  const element = document.getElementById("netstat");
  const text = `online · ${some(count, "jogador", "jogadores")}`;
  if (element?.textContent !== text) showStatus(element, "on", text);
}

/** Shows the state of the connection beside the minimap, and says in the log when it changes. */
function onNetStatus(app: AppContext, status: NetStatus, detail: unknown): void {
  const element = document.getElementById("netstat");
  if (status === "conectado") {
    if (newcomer && app.game) stepAside(app.game, newcomer);
    newcomer = null;
    showCount(wholeNumber((detail as { count?: unknown } | null)?.count));
    if (lost === undefined) app.ui.log("Conectado ao servidor!", "#9fe7ff");
    clearTimeout(lost);
    lost = undefined;
  } else if (status === "conectando") showStatus(element, "wait", "conectando…");
  else {
    showStatus(element, "", "");
    if (detail) {
      clearTimeout(lost);
      const say = (): void => {
        lost = undefined;
        app.ui.log("Desconectado do servidor.", FAILURE);
      };
      if (app.net?.returning?.()) lost = setTimeout(say, SHORT_MS);
      else say();
    }
    if (status === "offline") app.game?.netOffline();
  }
}
