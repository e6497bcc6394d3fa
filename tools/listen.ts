import { serveListening } from "./listen/server";

/** Serves a page on which every sound and all music can be heard without a game, until it is stopped. */
export default async function main(): Promise<number> {
  const { url, server } = await serveListening();
  console.log(`\n  All sounds and music: ${url}\n`);
  return new Promise((resolve) => {
    const stop = () => void server.close().finally(() => resolve(0));
    process.once("SIGINT", stop);
    process.once("SIGTERM", stop);
  });
}
