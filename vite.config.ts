/** How the product is built: one entry for the page, one piece for each screen. */
import { execFileSync } from "node:child_process";
import { cpSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { defineConfig, type Plugin } from "vite";

const { version } = JSON.parse(readFileSync(new URL("package.json", import.meta.url), "utf8")) as { version: string };

export default defineConfig({
  // Relative, so that one build serves a site's sub-folder, the phone's shell and the desktop's
  base: "./",
  define: { __VERSION__: JSON.stringify(version), __BUILD__: JSON.stringify(commit()) },
  plugins: [emojiPictures()],
  build: { target: "es2023", assetsInlineLimit: 0, modulePreload: { polyfill: false }, reportCompressedSize: false },
});

/** Puts one picture for each emoji beside the page. */
function emojiPictures(): Plugin {
  return {
    name: "emoji-pictures",
    apply: "build",
    writeBundle: ({ dir = "" }) =>
      cpSync(new URL("node_modules/@twemoji/svg", import.meta.url), join(dir, "emoji"), {
        recursive: true,
        filter: (path) => !/\.(?:json|md)$/.test(path),
      }),
  };
}

function commit(): string {
  try {
    return execFileSync("git", ["rev-parse", "--short", "HEAD"], {
      encoding: "utf8",
      stdio: ["ignore", "pipe", "ignore"],
    }).trim();
  } catch {
    return "unknown";
  }
}
