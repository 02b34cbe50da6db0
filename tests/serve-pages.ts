/**
 * Before browser tests: builds `tests/pages/`, small pages that put one part of the product on a bare page, and serves them; builds
 * the application twice, as it is and with the sample screens of `tests/samples/`.
 */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync } from "node:fs";
import { rm } from "node:fs/promises";
import { createRequire } from "node:module";
import { join } from "node:path";
import { build, preview, type InlineConfig, type PluginOption, type UserConfig } from "vite";
import type { TestProject } from "vitest/node";
import config from "../vite.config.ts";

declare module "vitest" {
  interface ProvidedContext {
    pages: string;
    /** Folders with the built application. */
    product: string;
    samples: string;
  }
}

const root = join(import.meta.dirname, "..");
const common: InlineConfig = { ...config, root, configFile: false, logLevel: "error" };
/** Thousands of pictures take long to copy, and only the product shows them. */
const plain = (config.plugins ?? []).filter((plugin) => !isNamed(plugin, "emoji-pictures"));
const PAGES = join(root, "tests/pages");
/** Each run has a folder of its own there: two at once don't take each other's files. */
const RUNS = join(root, ".cache/test-runs");
const HOUR = 3_600_000;

export default async function serve(project: TestProject): Promise<() => Promise<void>> {
  mkdirSync(RUNS, { recursive: true });
  for (const run of readdirSync(RUNS).map((name) => join(RUNS, name)))
    if (Date.now() - statSync(run).mtimeMs > 12 * HOUR) rmSync(run, { recursive: true, force: true });
  const folder = mkdtempSync(join(RUNS, "run-"));

  const [pages, product, samples] = await Promise.all([
    buildInto(join(folder, "pages"), {
      plugins: [...plain, layersFirst(), withChecker("tests/pages/")],
      build: { rolldownOptions: { input: pageFiles() } },
    }),
    // As small as people get it: some of the build's work is done to that form only
    buildInto(join(folder, "product"), {
      plugins: [...(config.plugins ?? []), withChecker()],
      build: { minify: true },
    }),
    buildInto(join(folder, "samples"), { plugins: [...plain, withEntry("./tests/samples/main.ts"), withChecker()] }),
  ]);
  const server = await preview({ ...common, build: { outDir: pages }, preview: { port: 0, host: "127.0.0.1" } });
  const address = server.httpServer.address();
  if (typeof address !== "object" || address === null) throw new Error("The pages have no address");
  project.provide("pages", `http://127.0.0.1:${address.port}/tests/pages/`);
  project.provide("product", product);
  project.provide("samples", samples);
  return async () => {
    await server.close();
    // Not all at once: meanwhile the workers end, and the runner has to hear of it
    await rm(folder, { recursive: true, force: true });
  };
}

/** The application with sample screens, as small as the product: the benchmark reaches it as `window.app`. */
export function buildSamples(outDir: string): Promise<string> {
  const plugins = [...plain, withEntry("./tests/samples/main.ts")];
  return buildInto(outDir, { plugins, build: { minify: true, emptyOutDir: true } });
}

function pageFiles(): string[] {
  const names = readdirSync(PAGES).filter((name) => name.endsWith(".html"));
  return names.map((name) => join(PAGES, name));
}

async function buildInto(outDir: string, { build: more, ...options }: UserConfig = {}): Promise<string> {
  await build({ ...common, ...options, build: { ...config.build, outDir, minify: false, ...more } });
  return outDir;
}

function isNamed(plugin: PluginOption, name: string): boolean {
  return typeof plugin === "object" && plugin !== null && "name" in plugin && plugin.name === name;
}

/** The product's styles begin with the order of their layers; in a small page a part's own may come before them. */
function layersFirst() {
  const tokens = readFileSync(join(root, "src/ui/tokens.css"), "utf8");
  const children = /@layer [^{;]+;/.exec(tokens)?.[0] ?? "";
  return { name: "layers-first", transformIndexHtml: () => [{ tag: "style", children }] };
}

/** Puts the checker where `accessible.ts` looks for it: in `assets/`, beside the pages of this folder. */
function withChecker(folder = ""): PluginOption {
  const source = readFileSync(createRequire(import.meta.url).resolve("axe-core/axe.min.js"));
  return {
    name: "checker",
    generateBundle() {
      this.emitFile({ type: "asset", fileName: `${folder}assets/axe.js`, source });
    },
  };
}

/** The same page with another script behind it. */
function withEntry(entry: string) {
  return {
    name: "entry",
    transformIndexHtml: {
      order: "pre",
      handler: (html: string) => html.replace("./src/main.ts", entry),
    },
  } as const;
}
