/**
 * The pure half runs on a server, too, and is checked without a page's names: whoever writes `document` in a rule hears
 * of it. Four modules of `base/` may ask the page for these, if there is one; `client/src/floors.test.ts` holds all
 * others off them.
 */
declare const localStorage: {
  readonly length: number;
  key(index: number): string | null;
  getItem(key: string): string | null;
  setItem(key: string, value: string): void;
  removeItem(key: string): void;
};
declare const navigator: {
  readonly maxTouchPoints?: number;
  readonly userAgent: string;
  readonly storage?: { persist?(): Promise<boolean> };
};
declare function matchMedia(query: string): { readonly matches: boolean };
declare function requestAnimationFrame(next: (time: number) => void): number;

type BlobPart = string | ArrayBuffer | Uint8Array | Blob;

interface IDBRequest<T = unknown> {
  readonly result: T;
  readonly error: Error | null;
  onsuccess: (() => void) | null;
  onerror: (() => void) | null;
}
interface IDBOpenDBRequest extends IDBRequest<IDBDatabase> {
  onupgradeneeded: (() => void) | null;
}
interface IDBObjectStore {
  put(value: unknown): IDBRequest;
  getAll<T>(): IDBRequest<T[]>;
}
type IDBTransactionMode = "readonly" | "readwrite";
interface IDBTransaction {
  objectStore(name: string): IDBObjectStore;
  commit?(): void;
  abort(): void;
  oncomplete: (() => void) | null;
  onerror: (() => void) | null;
  onabort: (() => void) | null;
}
interface IDBDatabase {
  createObjectStore(name: string, options: { keyPath: string }): IDBObjectStore;
  transaction(store: string, mode: IDBTransactionMode): IDBTransaction;
  close(): void;
  onversionchange: (() => void) | null;
  onclose: (() => void) | null;
}
declare const indexedDB: { open(name: string, version: number): IDBOpenDBRequest };
