/*
 * Runs Vite's development server on a fixed port until it is stopped, and turns a bad or taken
 * port into a usage error.
 */
import { createServer } from "vite";
import { readOnlyOptions, UsageError } from "./lib/options";
import { untilStopped } from "./lib/serve";

export const HELP = `npm start -- [--port 5173] [--lan]
  --lan   also for other devices of your network, such as a phone; without it only this machine can play`;

/** Serves the game for playing and building, until it is stopped. */
export default async function main(args: string[]): Promise<number> {
  const { port, lan } = readOnlyOptions(args, { port: 5173, lan: false });
  if (!Number.isInteger(port) || port < 1 || port > 65535)
    throw new UsageError("The port is a number from 1 to 65535.");
  // With strictPort Vite fails on a taken port instead of moving to the next one. A host of `true`
  // listens on all network interfaces.
  const server = await createServer({
    server: { port, strictPort: true, host: lan || "127.0.0.1" },
    clearScreen: false,
  });
  try {
    await server.listen();
  } catch (error) {
    // The server already exists when listening fails, so it is closed before either error leaves.
    await server.close();
    if (!/in use|EADDRINUSE/i.test(String(error))) throw error;
    throw new UsageError(`Port ${port} is taken. Choose another: npm start -- --port ${port + 1}`);
  }
  console.log("\n  Tessmar is ready:");
  server.printUrls();
  return untilStopped(server);
}
