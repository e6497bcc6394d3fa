import { inTime } from "../../base/in-time";
import type { BakeJob } from "./baking-list";
import type { Baked } from "./foliage-sheets";

/**
 * Keeps what was baked for the next visit, in the browser's own store. Recipes change with the program: the first
 * worker of another build throws away what the one before had made. A browser without such a store bakes each time, and
 * so does one that loses it: phones take it from a page that they put to sleep.
 */

const DATABASE = "tessmar_texturas";
const STORE = "baked";
const BUILD = "build";

/**
 * Milliseconds for an answer. Some browsers leave a store locked, until they are closed themselves, when a page or
 * worker ended while it wrote: baking anew takes less time than this.
 */
const PATIENCE = 1500;
/** Milliseconds for all that is still being written. */
const WRITING = 20_000;

const answerOf = <T>(request: IDBRequest<T>): Promise<T> =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

const written = (change: IDBTransaction): Promise<void> =>
  new Promise((resolve) => {
    change.oncomplete = change.onabort = change.onerror = () => resolve();
  });

async function open(build: string): Promise<IDBDatabase> {
  const request = indexedDB.open(DATABASE, 1);
  request.onupgradeneeded = () => request.result.createObjectStore(STORE);
  const database = await answerOf(request);
  const store = database.transaction(STORE, "readwrite").objectStore(STORE);
  if ((await answerOf(store.get(BUILD))) !== build) {
    store.clear();
    store.put(build, BUILD);
  }
  return database;
}

export interface BakedStore {
  /** Null for what was never kept. */
  find(job: BakeJob): Promise<Baked>;
  keep(job: BakeJob, baked: Baked): void;
  /** Settles when all is written and the database let go: only then may its thread end. */
  close(): Promise<void>;
}

const keyOf = ({ name, size }: BakeJob): string => `${name}:${size}`;

/** The store for one build of the program; null where there is none, or where it does not answer. */
export async function openBakedStore(build: string): Promise<BakedStore | null> {
  try {
    const database = await inTime(open(build), PATIENCE);
    const writing: Promise<void>[] = [];
    let lost = false;
    return {
      async find(job) {
        if (lost) return null;
        try {
          const request = database.transaction(STORE).objectStore(STORE).get(keyOf(job));
          return (await inTime(answerOf(request), PATIENCE)) ?? null;
        } catch {
          lost = true; // nobody waits for it a second time
          return null;
        }
      },
      keep(job, baked) {
        if (lost) return;
        try {
          const change = database.transaction(STORE, "readwrite");
          writing.push(written(change));
          change.objectStore(STORE).put(baked, keyOf(job));
        } catch {
          // The next visit bakes it again.
        }
      },
      async close() {
        await inTime(Promise.all(writing), WRITING).catch(() => {});
        database.close();
      },
    };
  } catch {
    return null;
  }
}
