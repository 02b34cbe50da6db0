/** Builds the application and serves it together with the local network: a newcomer needs nothing else. */
import { join } from "node:path";
import { root } from "./setup.mjs";
import "./build.mjs";

const { runnerImport } = await import("vite");
const { module } = await runnerImport(join(root, "localnet/network.ts"), { root, logLevel: "error" });
const port = Number(process.env.PORT || 8080);
try {
  const network = await module.startNetwork({ folder: join(root, "dist"), port });
  console.log(`Corvella is ready at ${network.address}`);
} catch (error) {
  if (error.code !== "EADDRINUSE") throw error;
  console.error(`Port ${port} is taken. Choose another one: PORT=8081 npm start`);
  process.exit(1);
}
