import { createServer } from "vite";
import { readOptions, UsageError } from "./options";

/** Serves the game for playing and building, until it is stopped. */
export default async function main(args: string[]): Promise<number | undefined> {
  const port = Number(readOptions(args, { port: "5173" }).options.port);
  if (!Number.isInteger(port) || port < 1 || port > 65535)
    throw new UsageError("The port is a number from 1 to 65535.");
  const server = await createServer({ server: { port, strictPort: true, host: true }, clearScreen: false });
  try {
    await server.listen();
  } catch (error) {
    await server.close();
    if (!/in use|EADDRINUSE/i.test(String(error))) throw error;
    throw new UsageError(`Port ${port} is taken. Choose another: npm start -- --port ${port + 1}`);
  }
  console.log("\n  Tessmar is ready:");
  server.printUrls();
  return new Promise((resolve) => {
    const stop = () => void server.close().finally(() => resolve(0));
    process.once("SIGINT", stop);
    process.once("SIGTERM", stop);
    // A signal to npm ends npm and the shell between, and never gets here.
    const parent = process.ppid;
    if (process.env.npm_lifecycle_event) setInterval(() => process.ppid !== parent && stop(), 500).unref();
  });
}
