import { randomUUID } from "node:crypto";
import { existsSync, mkdirSync, readFileSync } from "node:fs";
import { copyFile, open, rename } from "node:fs/promises";
import { dirname } from "node:path";
import { isRecord } from "../client/src/base/loose";
import { UsageError } from "../tools/lib/usage-error";
import type { Account, Hero, ServerData } from "./types";

/** Where the server's memory lies between two runs. */
export interface Store {
  /** Null when there is nothing yet. */
  load(): ServerData | null;
  /** Settles when the data is safe; answers nothing when it is so at once. */
  write(data: ServerData): Promise<void> | undefined;
}

export const emptyData = (): ServerData => ({
  next: 1,
  log: randomUUID(),
  day: 0.4,
  accounts: new Map(),
  listings: [],
  companies: [],
});

function heroText({ text, known: _, ...hero }: Hero): string {
  return `{"record":${text},${JSON.stringify(hero).slice(1)}`;
}

/** The characters' texts are joined as they are: nobody parses them for this. */
function dataText({ accounts, ...rest }: ServerData): string {
  const people = [...accounts].map(([key, { heroes, ...account }]) => {
    const texts = heroes.map((hero) => (hero ? heroText(hero) : "null"));
    return `${JSON.stringify(key)}:{"heroes":[${texts}],${JSON.stringify(account).slice(1)}`;
  });
  return `{"accounts":{${people.join(",\n")}},${JSON.stringify(rest).slice(1)}\n`;
}

function readData(text: string): ServerData {
  const raw: unknown = JSON.parse(text);
  if (!isRecord(raw) || !isRecord(raw.accounts) || !Array.isArray(raw.listings) || !Array.isArray(raw.companies))
    throw new Error("it holds something else");
  const accounts = new Map<string, Account>();
  for (const [key, account] of Object.entries(raw.accounts as { [key: string]: Account })) {
    const heroes = account.heroes.map((hero) => {
      if (!hero) return null;
      const { record, ...rest } = hero as Hero & { record: unknown };
      return { ...rest, text: JSON.stringify(record) };
    });
    // Files from before devices were told apart.
    const { tokens = [], ...rest } = account as Account & { tokens?: string[] };
    accounts.set(key, { ...rest, devices: rest.devices ?? tokens.map((token) => [token]), heroes });
  }
  return { log: randomUUID(), ...(raw as unknown as Omit<ServerData, "log">), accounts };
}

/** For tests and for worlds that nobody needs again. It keeps the text, so that a restart finds what a file would hold. */
export class MemoryStore implements Store {
  text = "";

  load(): ServerData | null {
    return this.text ? readData(this.text) : null;
  }

  write(data: ServerData): undefined {
    this.text = dataText(data);
  }
}

/** One file, readable by its owner alone, with the last good copy beside it. */
export class FileStore implements Store {
  readonly file: string;

  constructor(file: string) {
    this.file = file;
  }

  load(): ServerData | null {
    if (!existsSync(this.file)) return null;
    try {
      return readData(readFileSync(this.file, "utf8"));
    } catch (error) {
      const why = error instanceof Error ? error.message : error;
      const way = existsSync(this.copy)
        ? `The last good copy is ${this.copy}: put it in its place to go on from there.`
        : "There is no copy of it. Move it away to begin anew.";
      throw new UsageError(`The server's data file ${this.file} cannot be read (${why}). ${way}`);
    }
  }

  get copy(): string {
    return `${this.file}.bak`;
  }

  async write(data: ServerData): Promise<void> {
    mkdirSync(dirname(this.file), { recursive: true, mode: 0o700 });
    const beside = `${this.file}.new`;
    const handle = await open(beside, "w", 0o600);
    try {
      await handle.writeFile(dataText(data));
      await handle.sync();
    } finally {
      await handle.close();
    }
    if (existsSync(this.file)) await copyFile(this.file, this.copy);
    await rename(beside, this.file);
  }
}
