/**
 * A second home for texts that must not be lost. Browsers write local storage to the disk up to a minute late; what
 * lies here is safe within a second. Nothing throws: where the database is blocked or missing, there are no copies.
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

let opening: Promise<IDBDatabase | null> | undefined;

function database(): Promise<IDBDatabase | null> {
  opening ??= new Promise((resolve) => {
    try {
      const request = indexedDB.open("tessmar", 1);
      request.onupgradeneeded = () => void request.result.createObjectStore(STORE, { keyPath: "key" });
      request.onerror = () => resolve(null);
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
    } catch {
      resolve(null);
    }
  });
  return opening;
}

/** Puts a copy in the place of the one before. Answers whether it is safe; nobody has to wait for that. */
export async function putCopy(copy: SecondCopy): Promise<boolean> {
  const db = await database();
  if (!db) return false;
  return new Promise((resolve) => {
    try {
      const change = db.transaction(STORE, "readwrite");
      change.oncomplete = () => resolve(true);
      change.onerror = change.onabort = () => resolve(false);
      change.objectStore(STORE).put(copy);
      change.commit?.();
    } catch {
      resolve(false);
    }
  });
}

/** All copies of this device; none when they cannot be read. */
export async function readCopies(): Promise<SecondCopy[]> {
  const db = await database();
  return new Promise((resolve) => {
    try {
      const request = db?.transaction(STORE).objectStore(STORE).getAll();
      if (!request) return resolve([]);
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => resolve([]);
    } catch {
      resolve([]);
    }
  });
}
