/** What `npm start` and `npm test` do first in a fresh clone: packages, and for tests a browser. */
import { spawnSync } from "node:child_process";
import { accessSync, constants, existsSync, readFileSync, realpathSync, statSync, writeFileSync } from "node:fs";
import { createRequire } from "node:module";
import { delimiter, join, relative } from "node:path";

const [major, minor] = process.versions.node.split(".").map(Number);
// The packages leave out their programs for versions between these
if (major < 20 || major === 21 || (major === 20 && minor < 19) || (major === 22 && minor < 12)) {
  console.error(`This needs Node 20.19, 22.12 or newer, and finds ${process.version}.`);
  process.exit(1);
}

export const root = join(import.meta.dirname, "..");

if (/[#?]/.test(root)) {
  console.error(`The packages can't work in a folder with "#" or "?" in its path: ${root}`);
  process.exit(1);
}

const SMALL = "chromium-headless-shell";
/** Where macOS and Windows have browsers, which are on no path there. Each Windows has Edge. */
const APPLICATIONS = [
  "/Applications/Google Chrome.app/Contents/MacOS/Google Chrome",
  "/Applications/Chromium.app/Contents/MacOS/Chromium",
  "/Applications/Microsoft Edge.app/Contents/MacOS/Microsoft Edge",
  ...["Google/Chrome/Application/chrome.exe", "Microsoft/Edge/Application/msedge.exe"].flatMap((program) =>
    ["ProgramFiles", "ProgramFiles(x86)", "LocalAppData"].map((folder) => join(`${process.env[folder]}`, program)),
  ),
];

/** Installs the packages of the lock file, unless they are there already. */
export function ensurePackages() {
  if (process.platform === "win32") spellFolder();
  const wanted = readFileSync(join(root, "package-lock.json"), "utf8");
  const mark = join(root, "node_modules/.installed-lock");
  if (existsSync(mark) && readFileSync(mark, "utf8") === wanted) return;
  console.log("Installing packages …");
  runNpm("ci --ignore-scripts --no-audit --no-fund --loglevel=error");
  writeFileSync(mark, wanted);
}

/**
 * Windows also opens `C:\Corvella` for who types `c:\corvella`, but the tools then load their own files twice and fail.
 * So what was started there starts again, by the folder's true name.
 */
function spellFolder() {
  let spelled;
  try {
    spelled = realpathSync.native(root);
  } catch {
    return; // Disks in memory tell no true names
  }
  // Any other difference is a link or a disk with a second letter, and works
  if (spelled === root || spelled.toLowerCase() !== root.toLowerCase()) return;
  const [script, ...words] = process.argv.slice(1);
  // Who comes by a link has typed another path than `root`
  run(process.execPath, [join(spelled, relative(root, realpathSync(script))), ...words], { cwd: spelled });
  process.exit();
}

/**
 * The benchmark needs Chromium, and so do tests. Debian's package is installed where we may; elsewhere Playwright loads
 * one for this user alone.
 */
export function ensureChromium() {
  if (!findChromium()) installPackage("chromium");
  const download = ["node_modules/playwright-core/cli.js", "install", "--no-shell", "chromium"];
  if (!findChromium()) spawnSync(process.execPath, download, { cwd: root, stdio: "inherit" });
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
  const known =
    process.env.CHROMIUM || findOnPath("chromium", "chromium-browser", "google-chrome", "google-chrome-stable");
  if (known) return known;
  // A package, so it isn't there yet when this file begins
  const { chromium } = createRequire(import.meta.url)("playwright-core");
  return [...APPLICATIONS, chromium.executablePath()].find((path) => existsSync(path));
}

function installPackage(name) {
  if (process.getuid?.() !== 0 || !findOnPath("apt-get")) return;
  console.log(`Installing ${name} …`);
  const quiet = { stdio: ["ignore", "ignore", "inherit"], env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" } };
  spawnSync("apt-get", ["update", "-qq"], quiet);
  spawnSync("apt-get", ["install", "-y", "-qq", name], quiet);
}

/** By a shell, since on Windows npm is no program. */
export function runNpm(words) {
  run(`npm ${words}`, [], { shell: true });
}

/** Runs a command in the project and ends with its code if it fails. */
export function run(command, args, options = {}) {
  const { status, error } = spawnSync(command, args, { cwd: root, stdio: "inherit", ...options });
  if (error) throw error;
  if (status !== 0) process.exit(status ?? 1);
}

function findOnPath(...names) {
  const folders = (process.env.PATH ?? "").split(delimiter);
  const ending = process.platform === "win32" ? ".exe" : "";
  return names.flatMap((name) => folders.map((folder) => join(folder, name + ending))).find(isProgram);
}

function isProgram(path) {
  try {
    accessSync(path, constants.X_OK);
    return statSync(path).isFile();
  } catch {
    return false;
  }
}
