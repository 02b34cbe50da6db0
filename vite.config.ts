/** How the product is built: one entry for the page, one piece for each screen. */
import { execFileSync } from "node:child_process";
import { cpSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { build, defineConfig, type Plugin } from "vite";

const { version } = JSON.parse(readFileSync(new URL("package.json", import.meta.url), "utf8")) as { version: string };

/** The file with the code of the first screen, and its styles. */
const FIRST = "first";

export default defineConfig({
  // Relative, so that one build serves a site's sub-folder, the phone's shell and the desktop's
  base: "./",
  define: { __VERSION__: JSON.stringify(version), __BUILD__: JSON.stringify(commit()) },
  plugins: [tightTemplates(), firstScreen(), emojiPictures(), outsideLibrary()],
  build: {
    target: "es2023",
    assetsInlineLimit: 0,
    modulePreload: { polyfill: false },
    reportCompressedSize: false,
    rolldownOptions: {
      output: {
        codeSplitting: {
          groups: [
            { name: "start", tags: ["$initial"], priority: 2 },
            // What nearly everybody sees first; what lies in folders of its own there comes later
            { name: FIRST, test: /\/components\/(?:menu|main|lenta)\/[^/]+$/, priority: 1 },
          ],
        },
      },
    },
  },
});

/**
 * Templates are written over several lines; the page shall not hold a node for each line's end. A space that has to stay is written
 * beside its neighbours, in the same line.
 */
function tightTemplates(): Plugin {
  return {
    name: "tight-templates",
    enforce: "pre",
    transform(code, id) {
      if (!/\/(?:src|tests)\/.*\.ts$/.test(id) || !code.includes("html`")) return undefined;
      const tight = code.replace(/(>|\})[ \t]*\n\s*(?=<)/g, "$1").replace(/>[ \t]*\n\s*(?=\$\{)/g, ">");
      return { code: tight.replace(/html`\s+</g, "html`<").replace(/>\s+`/g, ">`"), map: null };
    },
  };
}

/**
 * The page asks for all that its first screen is made of with its first breath, not when the first script has run. The small script
 * that holds up the reading of the page stands behind that, since browsers look for nothing beyond it.
 */
function firstScreen(): Plugin {
  return {
    name: "first-screen",
    apply: "build",
    transformIndexHtml: {
      order: "post",
      handler(page, { bundle = {} }) {
        const first = Object.values(bundle).find((file) => file.type === "chunk" && file.name === FIRST);
        if (first?.type !== "chunk") throw new Error("The first screen has no file of its own");
        const own = first.imports.filter((name) => bundle[name]?.type === "chunk" && !bundle[name].isEntry);
        const links = [
          ...[...(first.viteMetadata?.importedCss ?? [])].map(
            (name) => `rel="stylesheet" crossorigin href="./${name}"`,
          ),
          ...[first.fileName, ...own].map((name) => `rel="modulepreload" crossorigin href="./${name}"`),
        ].map((link) => `    <link ${link}>\n`);
        const [blocking = ""] = /^ *<script src="[^"]*"><\/script>\n/m.exec(page) ?? [];
        return page.replace(blocking, "").replace("  </head>", `${links.join("")}${blocking}  </head>`);
      },
    },
  };
}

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

/** The script for other sites: one plain file under an address that never changes, since their pages name it. */
function outsideLibrary(): Plugin {
  return {
    name: "outside-library",
    apply: "build",
    writeBundle: async ({ dir = "" }) => {
      await build({
        configFile: false,
        logLevel: "error",
        publicDir: false,
        build: {
          target: "es2020",
          outDir: join(dir, "js/lib/external"),
          lib: {
            entry: fileURLToPath(new URL("src/outside/index.ts", import.meta.url)),
            formats: ["iife"],
            name: "corvellaOutside",
            fileName: () => "index.js",
          },
        },
      });
    },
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
