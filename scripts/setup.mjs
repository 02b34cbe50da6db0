/** What `npm start` and `npm test` do first in a fresh clone: packages, and for tests a browser. */
import { spawnSync } from "node:child_process";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";

export const root = join(import.meta.dirname, "..");

const SMALL = "chromium-headless-shell";

/** Installs the packages of the lock file, unless they are there already. */
export function ensurePackages() {
  const wanted = readFileSync(join(root, "package-lock.json"), "utf8");
  const mark = join(root, "node_modules/.installed-lock");
  if (existsSync(mark) && readFileSync(mark, "utf8") === wanted) return;
  console.log("Installing packages …");
  run("npm", ["ci", "--ignore-scripts", "--no-audit", "--no-fund", "--loglevel=error"]);
  writeFileSync(mark, wanted);
}

/** The benchmark needs Chromium, and so do tests. Debian's package is installed where we may; elsewhere a person has to. */
export function ensureChromium() {
  if (!findChromium()) installPackage("chromium");
  if (findChromium()) return;
  console.error(
    "The browser tests and the desktop's window need Chromium. Please install it, or name its path in the variable CHROMIUM.",
  );
  process.exit(1);
}

/**
 * Tests take a third less of the processor with Chromium's small form for machines without a screen. The whole one does
 * as well, and what happens between tabs shows only there.
 */
export function ensureTestBrowser() {
  ensureChromium();
  if (process.env.CHROMIUM || findOnPath(SMALL)) return;
  // Not every system has this package. The mark keeps later runs from looking for it again, which takes long
  const mark = join(root, "node_modules/.looked-for-small-browser");
  if (!existsSync(mark)) installPackage(SMALL);
  writeFileSync(mark, "");
}

/** The tests of the desktop's encoder need the real one. */
export function ensureEncoder() {
  if (!findOnPath("ffmpeg")) installPackage("ffmpeg");
  if (findOnPath("ffmpeg") && findOnPath("ffprobe")) return;
  console.error("The tests of the desktop's encoder need ffmpeg and ffprobe. Please install them.");
  process.exit(1);
}

/** The path of the browser that tests run in, if the machine has one. */
export function findTestBrowser() {
  return process.env.CHROMIUM || findOnPath(SMALL) || findChromium();
}

/** The path of the whole Chromium, if the machine has it. */
export function findChromium() {
  return process.env.CHROMIUM || findOnPath("chromium", "chromium-browser", "google-chrome", "google-chrome-stable");
}

function installPackage(name) {
  if (process.getuid?.() !== 0 || !findOnPath("apt-get")) return;
  console.log(`Installing ${name} …`);
  const quiet = { stdio: ["ignore", "ignore", "inherit"], env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" } };
  spawnSync("apt-get", ["update", "-qq"], quiet);
  spawnSync("apt-get", ["install", "-y", "-qq", name], quiet);
}

/** Runs a command in the project and ends with its code if it fails. */
export function run(command, args, options = {}) {
  const { status, error } = spawnSync(command, args, { cwd: root, stdio: "inherit", ...options });
  if (error) throw error;
  if (status !== 0) process.exit(status ?? 1);
}

function findOnPath(...names) {
  for (const name of names) {
    const { status, stdout } = spawnSync("sh", ["-c", `command -v ${name}`], { encoding: "utf8" });
    if (status === 0) return stdout.trim();
  }
  return undefined;
}
