/** How the product is built: one entry for the page, one piece for each screen. */
import { execFileSync } from "node:child_process";
import { cpSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { build, defineConfig, type Plugin } from "vite";

const { version } = JSON.parse(readFileSync(new URL("package.json", import.meta.url), "utf8")) as { version: string };

/** The file of the page's entry. */
const START = "start";
/** A small one that the page runs as soon as it is there. */
const FIRST = "first";

export default defineConfig({
  // Relative, so that one build serves a site's sub-folder, the phone's shell and the desktop's
  base: "./",
  define: { __VERSION__: JSON.stringify(version), __BUILD__: JSON.stringify(commit()) },
  plugins: [tightTemplates(), firstQuestions(), blockingLast(), plainImports(), emojiPictures(), outsideLibrary()],
  build: {
    target: "es2023",
    assetsInlineLimit: 0,
    modulePreload: {
      polyfill: false,
      // What the start fetches later comes when the page has time; its files' names would come before the first post
      resolveDependencies: (_, files, { hostId }) => (hostId.startsWith(`assets/${START}-`) ? [] : files),
    },
    reportCompressedSize: false,
    rolldownOptions: {
      output: {
        entryFileNames: `assets/${START}-[hash].js`,
        codeSplitting: {
          groups: [
            { name: FIRST, test: /\/src\/app\/first-questions\.ts$/, priority: 1 },
            // As without groups: one file for all that the page begins with
            { name: START, tags: ["$initial"] },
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
      return { code: tight.replace(/html`[ \t]*\n\s*(?=<|\$\{)/g, "html`").replace(/>\s+`/g, ">`"), map: null };
    },
  };
}

/** What asks for the first posts doesn't wait for the start's script, which is a hundred times as long and comes with it. */
function firstQuestions(): Plugin {
  return {
    name: "first-questions",
    apply: "build",
    transformIndexHtml: {
      order: "post",
      handler: (page) =>
        page.replace(
          new RegExp(
            `( *<script type="module".*\\n)( *)<link rel="modulepreload" crossorigin href="(.*/${FIRST}-.*)">\\n`,
          ),
          '$2<script type="module" crossorigin src="$3"></script>\n$1',
        ),
    },
  };
}

/**
 * The small script that holds up the reading of the page stands behind all other files, since browsers look for none beyond it. Ends of lines
 * go, as in templates.
 */
function blockingLast(): Plugin {
  return {
    name: "blocking-last",
    apply: "build",
    transformIndexHtml: {
      order: "post",
      handler(page) {
        const [blocking = ""] = /^ *<script src="[^"]*"><\/script>\n/m.exec(page) ?? [];
        const ordered = page.replace(blocking, "").replace("  </head>", `${blocking}  </head>`);
        return ordered.replace(/>\s*\n\s*</g, "><");
      },
    },
  };
}

/**
 * The bundler wraps each `import()` in code that fetches styles first. Where there are none, the start does without: it has more than a
 * hundred.
 */
function plainImports(): Plugin {
  const wrapped =
    /(?<![\w$])[\w$]+\((?:\(\)=>|async\(\)=>\{let\{[^}]*\}=await )(import\(`[^`]*`\)(?:\.then\(e=>e\.\w+\))?)(?:;return\{[^}]*\}\})?,\[\],import\.meta\.url\)/g;
  return {
    name: "plain-imports",
    apply: "build",
    generateBundle: {
      order: "post",
      handler: (_, bundle) => {
        for (const file of Object.values(bundle))
          if (file.type === "chunk" && file.isEntry) file.code = file.code.replace(wrapped, "$1");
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
