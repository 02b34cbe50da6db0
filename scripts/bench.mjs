/** Measures the built application against its budgets and fails when one is broken. */
import { join } from "node:path";
import "./build.mjs";
import { measureConsole } from "./bench-console.mjs";
import { measureEarnings } from "./bench-earnings.mjs";
import { measureFrame } from "./bench-frame.mjs";
import { measureHome, takePhotographs } from "./bench-home.mjs";
import { measureLine } from "./bench-line.mjs";
import { measureLogs } from "./bench-logs.mjs";
import { measureNodes } from "./bench-nodes.mjs";
import { measurePlayer } from "./bench-player.mjs";
import { measureSaved } from "./bench-saved.mjs";
import { measureThread } from "./bench-thread.mjs";
import { isOver } from "./bench-tries.mjs";
import { measureWallet } from "./bench-wallet.mjs";
import { ensureChromium, findChromium, root } from "./setup.mjs";

ensureChromium();
const { runnerImport } = await import("vite");
const { chromium } = await import("playwright-core");
const load = async (file) => (await runnerImport(join(root, file), { root, logLevel: "error" })).module;
const { startNetwork } = await load("localnet/network.ts");
const { buildSamples } = await load("tests/serve-pages.ts");
const { benchmarkFeed } = await load("tests/feed-benchmark.ts");
const { benchmarkSigning } = await load("tests/signing-benchmark.ts");

const folder = join(root, "dist");
const browser = await chromium.launch({ executablePath: findChromium(), args: ["--disable-background-networking"] });
const network = await startNetwork({ folder });
await takePhotographs(browser, network.hosts.pictures);
const home = await measureHome(browser, network, folder);
const line = await measureLine(browser, network);
const frame = await measureFrame(browser, network, folder);
const open = await startNetwork({ folder, openNodes: true, beside: network });
const nodes = await measureNodes(browser, open, network);
await open.close();
const built = await buildSamples(join(root, ".cache/bench"));
const samples = await startNetwork({ folder: built, beside: network });
const thread = await measureThread(browser, samples);
const earnings = await measureEarnings(browser, samples);
const servers = await measureConsole(browser, samples);
const films = await measurePlayer(browser, samples);
const saved = await measureSaved(built, samples);
// Last: these make people who have done more than anybody else, and richer
const logs = await measureLogs(browser, samples);
const wallet = await measureWallet(browser, samples);
await browser.close();
await samples.close();
await network.close();

const rows = [
  ...home,
  ...line,
  ...frame,
  ...nodes,
  ...thread,
  ...earnings,
  ...servers,
  ...films,
  ...saved,
  ...logs,
  ...wallet,
  ...benchmarkFeed(),
  ...benchmarkSigning(),
];
for (const { what, measured, budget } of rows)
  console.log(`${what}: ${measured.toFixed(1)}${budget ? ` (budget ${budget})` : ""}`);
if (rows.some(isOver)) process.exitCode = 1;
