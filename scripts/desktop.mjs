/** Opens the application in a window of its own, as on somebody's desktop. Its network is that of `npm start`, now or as it was last. */
import { once } from "node:events";
import { createServer } from "node:net";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { ensureChromium, ensurePackages, findChromium, root } from "./setup.mjs";

ensurePackages();
ensureChromium();
const { build } = await import("vite");
const start = Number(process.env.PORT || 8080);
const port = start - 1000;
// The test network may be open beside the other one
const own = port + Number(process.argv.includes("--test"));
// Not the folder of `npm start`, which may be building, too
const site = join(root, `.cache/desktop-site/${own}`);
try {
  // If the port is taken, a window is open already, and still reads from there
  const probe = createServer().listen(own, "127.0.0.1");
  await once(probe, "listening");
  probe.close();
  await build({ root, logLevel: "error", build: { outDir: site, emptyOutDir: true } });
  const { startShell } = await import(pathToFileURL(`${site}-desktop/chromium.js`).href);
  const shell = await startShell({
    program: findChromium(),
    headless: process.argv.includes("--headless"),
    site,
    port,
    folder: join(root, `.cache/desktop/${port}`),
    network: `http://localhost:${start}/tessarine/`,
    log: (line) => console.log(line),
  });
  console.log(`Corvella has opened its window. Close it to end.`);
  for (const signal of ["SIGINT", "SIGTERM"]) process.once(signal, () => void shell.chromium.close());
  await shell.chromium.ended;
  await shell.close();
  // A download may still wait for its server, and the next start takes the same folder
  process.exit();
} catch (error) {
  if (error.code !== "EADDRINUSE") throw error;
  console.error(
    `Port ${own} is taken. Accounts and drafts belong to it: close the window that is open already, or what else uses it.`,
  );
  process.exit(1);
}
