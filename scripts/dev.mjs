/** Gives out the application as it stands in `src/`, beside `npm start`, whose network it uses: what is saved shows at once. */
import { relative } from "node:path";
import { ensurePackages, root } from "./setup.mjs";

ensurePackages();
const { createServer } = await import("vite");
const PATH = "/tessarine/";
const network = `http://localhost:${process.env.PORT || 8080}`;
/** In place of the application's worker, which keeps files: an older one would show instead of what was saved. */
const worker = `addEventListener("activate", (event) => event.waitUntil(clients.claim()));`;
const server = await createServer({
  root,
  base: PATH,
  plugins: [
    {
      name: "light-worker",
      configureServer: ({ middlewares }) =>
        void middlewares.use(`${PATH}worker.js`, (_, answer) =>
          answer.setHeader("content-type", "text/javascript").end(worker),
        ),
    },
  ],
  server: {
    // Windows removes no folder that somebody watches, and the desktop's lies there
    watch: { ignored: (path) => relative(root, path).startsWith(".cache") },
    proxy: {
      // What only a build makes, and what the network says of itself
      [`^${PATH}(config\\.js|embedVideo\\.php|openapi\\.html|assets/|emoji/|js/)`]: network,
      "^/(live-videos|own-proxy)$": { target: network, ws: true },
    },
  },
});
await server.listen();
server.printUrls();
