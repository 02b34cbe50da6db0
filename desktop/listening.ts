/** Opens and closes servers that only this machine reaches. */
import type { Server as WebServer } from "node:http";
import { createServer, type Server } from "node:net";
import { codeOf } from "../src/base/coded-error";

/** How a computer says that it has no such address. */
const ABSENT: readonly unknown[] = ["EADDRNOTAVAIL", "EAFNOSUPPORT"];

/** Only for this machine, at one of its own addresses. Answers the port; 0 takes a free one. */
export async function listen(server: Server, port: number, host = "127.0.0.1"): Promise<number> {
  await new Promise<void>((resolve, reject) => {
    server.once("error", reject).listen(port, host, () => {
      server.off("error", reject);
      resolve();
    });
  });
  const address = server.address();
  return typeof address === "object" && address ? address.port : port;
}

/**
 * Takes the port at both of this machine's own addresses. Browsers know them by one name and ask the newer one first, where any other program
 * could answer in the server's place.
 */
export async function listenAtBoth(server: WebServer, port: number): Promise<number> {
  const taken = await listen(server, port);
  const other = createServer(
    { allowHalfOpen: true, noDelay: true },
    (connection) => void server.emit("connection", connection),
  );
  server.once("close", () => other.close());
  try {
    await listen(other, taken, "::1");
  } catch (error) {
    if (ABSENT.includes(codeOf(error))) return taken;
    await close(server);
    throw error;
  }
  return taken;
}

export async function close(server: WebServer): Promise<void> {
  server.closeAllConnections();
  await new Promise((resolve) => server.close(resolve));
}
