import { inTime, NoAnswer } from "./in-time";

/**
 * A second home for texts that must not be lost. Browsers write local storage to the disk up to a minute late; what
 * lies here is safe within a second. Nothing throws: where the database is blocked, missing or locked, there are no
 * copies.
 */

export interface SecondCopy {
  key: string;
  /** Rises with each copy of a key. */
  n: number;
  /** Wall-clock milliseconds. */
  time: number;
  /** Null: what stood under the key was deleted on purpose. */
  text: string | null;
}

const STORE = "copias";

/**
 * Milliseconds for an answer. Some browsers never answer their database's first question, and some leave it locked,
 * until they are closed themselves, when a page ended while it wrote.
 */
const PATIENCE = 10_000;

let opening: Promise<IDBDatabase> | undefined;

/** Whoever has waited in vain for it asks again later: it may still open. */
function database(): Promise<IDBDatabase> {
  opening ??= new Promise((resolve, reject) => {
    const request = indexedDB.open("tessmar", 1);
    request.onupgradeneeded = () => void request.result.createObjectStore(STORE, { keyPath: "key" });
    request.onerror = () => reject(request.error);
    request.onsuccess = () => {
      const db = request.result;
      const forget = () => {
        opening = undefined;
      };
      db.onversionchange = () => {
        db.close();
        forget();
      };
      db.onclose = forget;
      resolve(db);
    };
  });
  return opening;
}

/** Does one thing with the copies, wholly or not at all: what gets no answer is taken back. */
async function transact<T>(mode: IDBTransactionMode, ask: (copies: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  const db = await inTime(database(), PATIENCE);
  const change = db.transaction(STORE, mode);
  const request = ask(change.objectStore(STORE));
  const done = new Promise<T>((resolve, reject) => {
    change.oncomplete = () => resolve(request.result);
    change.onerror = change.onabort = () => reject(request.error);
  });
  change.commit?.();
  try {
    return await inTime(done, PATIENCE);
  } catch (error) {
    if (error instanceof NoAnswer) change.abort();
    throw error;
  }
}

/** Puts a copy in the place of the one before. Answers whether it is safe; nobody has to wait for that. */
export const putCopy = (copy: SecondCopy): Promise<boolean> =>
  transact("readwrite", (copies) => copies.put(copy)).then(
    () => true,
    () => false,
  );

/** All copies of this device; none when they cannot be read. */
export const readCopies = (): Promise<SecondCopy[]> =>
  transact<SecondCopy[]>("readonly", (copies) => copies.getAll()).catch(() => []);
