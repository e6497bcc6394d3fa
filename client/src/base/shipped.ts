/**
 * The pictures and models that this copy of the game brings along: whatever lies in `public/assets/`, as paths that
 * begin with "assets/". The build writes the list (vite.config.ts). What is not in it is never asked for: builders,
 * bodies and icons then make do with shapes of their own.
 */
declare const SHIPPED_FILES: readonly string[];

/** Writable for tests, and empty where nothing was built, as in the tools' own programs. */
export const shipped = new Set<string>(typeof SHIPPED_FILES === "undefined" ? [] : SHIPPED_FILES);
