/** Measures the built application against its budgets and fails when one is broken. */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { gzipSync } from "node:zlib";
import "./build.mjs";
import { ensureChromium, findChromium, root } from "./setup.mjs";

ensureChromium();
const { runnerImport } = await import("vite");
const { chromium } = await import("playwright-core");
const { module } = await runnerImport(join(root, "localnet/network.ts"), { root, logLevel: "error" });
const network = await module.startNetwork({ folder: join(root, "dist") });
const browser = await chromium.launch({ executablePath: findChromium(), args: ["--disable-background-networking"] });

const visits = [];
let files = [];
for (let visit = 0; visit < 7; visit++) {
  const page = await (await browser.newContext()).newPage();
  await page.goto(network.address, { waitUntil: "commit" });
  await page.locator("h1").waitFor();
  visits.push(await page.evaluate(() => performance.now()));
  files = await page.evaluate(() => performance.getEntriesByType("resource").map(({ name }) => new URL(name).pathname));
  await page.context().close();
}
await browser.close();
await network.close();

const kilobytes = (ending) =>
  files
    .filter((path) => path.endsWith(ending) && path.includes("/assets/"))
    .map((path) => gzipSync(readFileSync(join(root, "dist/assets", path.split("/").at(-1)))).length / 1000)
    .reduce((sum, size) => sum + size, 0);

const load = async (file) => (await runnerImport(join(root, "tests", file), { root, logLevel: "error" })).module;
const { benchmarkFeed } = await load("feed-benchmark.ts");
const { benchmarkSigning } = await load("signing-benchmark.ts");

const rows = [
  { what: "JavaScript before the first page, KB gzipped", measured: kilobytes(".js"), budget: 60 },
  { what: "styles before the first page, KB gzipped", measured: kilobytes(".css") },
  { what: "page opened to first page, ms (median of 7)", measured: visits.toSorted((a, b) => a - b)[3] },
  ...benchmarkFeed(),
  ...benchmarkSigning(),
];
for (const { what, measured, budget } of rows)
  console.log(`${what}: ${measured.toFixed(1)}${budget ? ` (budget ${budget})` : ""}`);
if (rows.some(({ measured, budget }) => budget && measured > budget)) process.exitCode = 1;
