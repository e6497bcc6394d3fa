import { createServer } from "vite";
import { readOnlyOptions, UsageError } from "./options";
import { untilStopped } from "./serve";

/** Serves the game for playing and building, until it is stopped. */
export default async function main(args: string[]): Promise<number> {
  const { port } = readOnlyOptions(args, { port: 5173 });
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
  return untilStopped(server);
}
