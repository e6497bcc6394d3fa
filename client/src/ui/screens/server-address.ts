import { readStored, writeStored } from "../../base/storage";

/** Which multiplayer server the address field starts with. Both addresses belong to whoever publishes the game. */
const ENDPOINT: string = import.meta.env.VITE_SERVER ?? "";
const RETIRED: string = import.meta.env.VITE_RETIRED_SERVER ?? "";

export const SERVER_KEY = "tessmar_server";
const MIGRATION_KEY = "tessmar_srv_mig";

export type PageAddress = Pick<Location, "protocol" | "host" | "hostname" | "port" | "search">;

/** Empty means: play offline. */
export function serverForPage(page: PageAddress, endpoint: string): string {
  if (/[?&]debug\b/.test(page.search)) return "";
  const web = page.protocol === "http:" || page.protocol === "https:";
  // A phone shell serves the page from no port of the device itself.
  if (!web || (!page.port && /^(localhost|127\.)/.test(page.hostname))) return endpoint;
  if (page.port === "5173") return "";
  return `${page.protocol === "https:" ? "wss" : "ws"}://${page.host}`;
}

export function defaultServerUrl(): string {
  try {
    return serverForPage(location, ENDPOINT);
  } catch {
    return "";
  }
}

const LOCAL_SERVER = /^(wss?:\/\/)?(192\.168\.|10\.|172\.(1[6-9]|2\d|3[01])\.|127\.|localhost)/i;

/** An address of a home network or of the former server is out of date; any other was the player's choice. */
export function migratedServer(stored: string, endpoint: string, retired: string): string {
  const old = retired !== "" && (stored === retired || stored === `${retired}/`);
  return old || LOCAL_SERVER.test(stored) ? endpoint : stored;
}

/** Runs once for each new endpoint, so that an address typed again afterwards stays. */
export function migrateServerUrl(endpoint = ENDPOINT, retired = RETIRED): void {
  if (!endpoint || readStored(MIGRATION_KEY) === endpoint) return;
  const stored = readStored(SERVER_KEY) ?? "";
  const wanted = migratedServer(stored, endpoint, retired);
  if (wanted !== stored) writeStored(SERVER_KEY, wanted);
  writeStored(MIGRATION_KEY, endpoint);
}
