/** Serves `tests/pages/` while browser tests run: small pages that put one part of the product on a bare page. */
import { createServer } from "vite";
import type { TestProject } from "vitest/node";

declare module "vitest" {
  interface ProvidedContext {
    pages: string;
  }
}

export default async function serve(project: TestProject): Promise<() => Promise<void>> {
  const server = await createServer({
    configFile: "vite.config.ts",
    base: "/",
    cacheDir: ".cache/pages",
    logLevel: "error",
    optimizeDeps: { entries: ["tests/pages/*.html"] },
    server: { port: 0, host: "127.0.0.1", hmr: false, watch: null },
  });
  await server.listen();
  const address = server.httpServer?.address();
  if (typeof address !== "object" || address === null) throw new Error("The pages have no address");
  project.provide("pages", `http://127.0.0.1:${address.port}/tests/pages/`);
  return () => server.close();
}
