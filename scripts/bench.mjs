/** Measures the built application against its budgets and fails when one is broken. */
import { join } from "node:path";
import "./build.mjs";
import { measureHome } from "./bench-home.mjs";
import { measurePlayer } from "./bench-player.mjs";
import { measureThread } from "./bench-thread.mjs";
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
const network = await startNetwork({ folder });
const browser = await chromium.launch({ executablePath: findChromium(), args: ["--disable-background-networking"] });
const home = await measureHome(browser, network, folder);
await network.close();
const samples = await startNetwork({ folder: await buildSamples(join(root, ".cache/bench")) });
const thread = await measureThread(browser, samples);
const films = await measurePlayer(browser, samples);
// Last: its owner is richer than anybody else in that world
const wallet = await measureWallet(browser, samples);
await browser.close();
await samples.close();

const rows = [...home, ...thread, ...films, ...wallet, ...benchmarkFeed(), ...benchmarkSigning()];
for (const { what, measured, budget } of rows)
  console.log(`${what}: ${measured.toFixed(1)}${budget ? ` (budget ${budget})` : ""}`);
if (rows.some(({ measured, budget }) => budget && measured > budget)) process.exitCode = 1;
