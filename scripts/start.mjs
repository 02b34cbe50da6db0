/** Builds the application and serves it together with the local network: a newcomer needs nothing else. */
import { join } from "node:path";
import { root } from "./setup.mjs";
import "./build.mjs";

const { runnerImport } = await import("vite");
const { module } = await runnerImport(join(root, "localnet/network.ts"), { root, logLevel: "error" });
const port = Number(process.env.PORT || 8080);
try {
  const { address, world } = await module.startNetwork({
    folder: join(root, "dist"),
    port,
    captchas: "text",
    blockEvery: 10,
    // Addresses of pictures hold the port
    memory: join(root, `.cache/network/${port}`),
  });
  console.log(`Corvella is ready at ${address}`);
  const known = world.people.filter(({ phrase }) => phrase);
  const width = Math.max(...known.map(({ name }) => name.length));
  console.log("\nTo sign in as somebody who lives here, take one of these phrases:");
  for (const { name, phrase } of known) console.log(`  ${name.padEnd(width)}  ${phrase}`);
} catch (error) {
  if (error.code !== "EADDRINUSE") throw error;
  console.error(`Port ${error.port} is taken. The network needs three in a row: PORT=${port + 10} npm start`);
  process.exit(1);
}
