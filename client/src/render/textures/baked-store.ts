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

const answerOf = <T>(request: IDBRequest<T>): Promise<T> =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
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
}

const keyOf = ({ name, size }: BakeJob): string => `${name}:${size}`;

/** The store for one build of the program; null where there is none. */
export async function openBakedStore(build: string): Promise<BakedStore | null> {
  try {
    const database = await open(build);
    const store = (mode: IDBTransactionMode) => database.transaction(STORE, mode).objectStore(STORE);
    return {
      async find(job) {
        try {
          return (await answerOf(store("readonly").get(keyOf(job)))) ?? null;
        } catch {
          return null;
        }
      },
      keep(job, baked) {
        try {
          store("readwrite").put(baked, keyOf(job));
        } catch {
          // The next visit bakes it again.
        }
      },
    };
  } catch {
    return null;
  }
}
