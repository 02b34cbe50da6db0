/**
 * Before browser tests: serves `tests/pages/`, small pages that put one part of the product on a bare page, and builds the
 * application twice, as it is and with the sample screens of `tests/samples/`.
 */
import { join } from "node:path";
import { build, createServer, type Plugin } from "vite";
import type { TestProject } from "vitest/node";

declare module "vitest" {
  interface ProvidedContext {
    pages: string;
    /** Folders with the built application. */
    product: string;
    samples: string;
  }
}

const root = join(import.meta.dirname, "..");

export default async function serve(project: TestProject): Promise<() => Promise<void>> {
  const server = await createServer({
    root,
    configFile: join(root, "vite.config.ts"),
    base: "/",
    cacheDir: ".cache/pages",
    logLevel: "error",
    optimizeDeps: { entries: ["tests/pages/*.html"] },
    server: { port: 0, host: "127.0.0.1", hmr: false, watch: null },
  });
  const [product, samples] = await Promise.all([
    buildInto(".cache/product"),
    buildInto(".cache/samples", withEntry("./tests/samples/main.ts")),
    server.listen(),
  ]);
  const address = server.httpServer?.address();
  if (typeof address !== "object" || address === null) throw new Error("The pages have no address");
  project.provide("pages", `http://127.0.0.1:${address.port}/tests/pages/`);
  project.provide("product", product);
  project.provide("samples", samples);
  return () => server.close();
}

async function buildInto(folder: string, ...plugins: Plugin[]): Promise<string> {
  const outDir = join(root, folder);
  await build({
    root,
    configFile: join(root, "vite.config.ts"),
    logLevel: "error",
    plugins,
    build: { outDir, emptyOutDir: true, minify: false },
  });
  return outDir;
}

/** The same page with another script behind it. */
function withEntry(entry: string): Plugin {
  return {
    name: "entry",
    transformIndexHtml: { order: "pre", handler: (html) => html.replace("./src/main.ts", entry) },
  };
}
