/** How the product is built. What it consists of stands in three tables. */
import { execFileSync } from "node:child_process";
import { appendFileSync, cpSync, existsSync, readdirSync, readFileSync } from "node:fs";
import { basename, dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import MagicString from "magic-string";
import { build, defineConfig, normalizePath, type InlineConfig, type Plugin } from "vite";

/** The file of the page's entry. */
const START = "start";
/** Each page is a build of its own: two in one would share their code, and each would begin with a second file. */
const PAGES = { [START]: "index.html", embed: "openapi.html" };
/** The worker. Browsers run it before each page, so it is built for the same ones as the page itself. */
const WORKER = "worker.js";
/** One plain file each, under a name that never changes: other sites and the browser know them by it. */
const FILES = {
  "js/lib/external/index.js": "src/outside/index.ts",
  // Shops that were there before load it under this name
  "js/lib/external/index.min.js": "src/outside/index.ts",
  "js/widgets.js": "src/outside/widgets.ts",
  [WORKER]: "src/net/worker/index.ts",
};
/** Plugins with which the other pages are built, too. */
const PAGE_PLUGINS = ["tight-templates", "blocking-last", "plain-imports"];
/** In the page for frames these files take the place of those with the same path in `src/`. */
const INSTEAD = normalizePath(fileURLToPath(new URL("src/embedded/instead/", import.meta.url)));
/** Nothing there may sign, pay, or open an account; then no page around it can make it do so. */
const NOT_IN_FRAMES =
  /^(?:apps|identity|notify\/(?!bell)|queue\/(?:account|actions|building|making|orders)|chain\/(?:ecpair|signing|transaction-builder))/;
/** The desktop's, in a folder beside the built site: sites serve all that lies in theirs. */
const DESKTOP = {
  "chromium.js": { entry: "desktop/chromium.ts", format: "es" },
  "electron.js": { entry: "desktop/electron.ts", format: "es" },
  "preload.cjs": { entry: "desktop/preload.ts", format: "cjs" },
  "page.js": { entry: "desktop/shell-page.ts", format: "iife" },
} as const;

const { version } = JSON.parse(readFileSync(new URL("package.json", import.meta.url), "utf8")) as { version: string };

/** What the page's packages ask of whoever gives them out. */
const LICENCES = "licences.txt";
/** Folders of the packages in the page's workers. */
const workerPackages = new Set<string>();

/** Name of a small file that the page runs as soon as that is there. */
const FIRST = "first";

/** How a page's files are called. Briefly: the start lists all those that it fetches later. */
const namesOf = (entry: string) =>
  ({
    hashCharacters: "base36",
    entryFileNames: `assets/${entry}-[hash:7].js`,
    chunkFileNames: "assets/[name]-[hash:7].js",
    assetFileNames: "assets/[name]-[hash:7][extname]",
  }) as const;

const define = { __VERSION__: JSON.stringify(version), __BUILD__: JSON.stringify(commit()) };

export default defineConfig({
  // Relative, so that one build serves a site's sub-folder, the phone's shell and the desktop's
  base: "./",
  define,
  plugins: [
    tightTemplates(),
    firstQuestions(),
    blockingLast(),
    plainImports(),
    emojiPictures(),
    workerLicences(),
    everythingElse(),
  ],
  worker: { plugins: () => [noteWorkerPackages()] },
  build: {
    target: "es2023",
    assetsInlineLimit: 0,
    // Whoever gives out the application gives out its packages, too, and owes their authors this
    license: { fileName: LICENCES },
    modulePreload: {
      polyfill: false,
      // The start doesn't name the files that it fetches later: their names would come before the first post. It only
      // names those of the way to nodes, because people who read without proxies wait for them
      resolveDependencies: (file, files, { hostId }) =>
        hostId.startsWith(`assets/${START}-`) && !file.includes("gateway-of-page") ? [] : files,
    },
    reportCompressedSize: false,
    rolldownOptions: {
      output: {
        ...namesOf(START),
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
 * beside its neighbours, in the same line. Stack traces and breakpoints still name the lines that people have written.
 */
function tightTemplates(): Plugin {
  const ends = /(?<=[>}])[ \t]*\n\s*(?=<)|(?<=>)[ \t]*\n\s*(?=\$\{)|(?<=html`)[ \t]*\n\s*(?=<|\$\{)|(?<=>)\s+(?=`)/g;
  return {
    name: "tight-templates",
    enforce: "pre",
    transform(code, id) {
      if (!/\/(?:src|tests)\/.*\.ts$/.test(id) || !code.includes("html`")) return undefined;
      const tight = new MagicString(code).replace(ends, "");
      return { code: tight.toString(), map: tight.generateMap({ hires: "boundary" }) };
    },
  };
}

/**
 * What asks for the first posts becomes a script of its own. So it doesn't wait for the start's script, which is a
 * hundred times as long and comes with it.
 */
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
  let isMinified = false;
  return {
    name: "plain-imports",
    apply: "build",
    configResolved: ({ build: { minify } }) => void (isMinified = minify !== false),
    generateBundle: {
      order: "post",
      handler(_, bundle) {
        for (const file of Object.values(bundle)) {
          if (file.type !== "chunk" || !file.isEntry) continue;
          const before = file.code;
          file.code = before.replace(wrapped, "$1");
          // If the bundler ever wrapped them in another way, they would all be back in silence
          if (isMinified && file.name === START && file.code === before) this.error("The start has no such imports");
        }
      },
    },
  };
}

/**
 * For the page that other sites show in frames: puts the files of `INSTEAD` in their places, and lets the build fail if
 * code gets in that signs or pays.
 */
function withoutActs(): Plugin {
  const source = normalizePath(fileURLToPath(new URL("src/", import.meta.url)));
  return {
    name: "without-acts",
    enforce: "pre",
    async resolveId(name, importer, options) {
      // What stands in for a file may still use it
      if (!importer || !name.startsWith(".") || importer.startsWith(INSTEAD)) return undefined;
      const found = await this.resolve(name, importer, { ...options, skipSelf: true });
      const other = found?.id.startsWith(source) ? found.id.replace(source, INSTEAD) : "";
      return other && existsSync(other) ? other : found;
    },
    generateBundle(_, bundle) {
      const paths = Object.values(bundle).flatMap((file) => (file.type === "chunk" ? file.moduleIds : []));
      // Otherwise this would find nothing wrong, whatever got in
      if (!paths.some((path) => path.startsWith(source))) this.error(`The page for frames has no code of ${source}`);
      const wrong = paths.filter((path) => path.startsWith(source) && NOT_IN_FRAMES.test(path.slice(source.length)));
      const usedBy = (path: string) => this.getModuleInfo(path)?.importers.join(", ") || "a late import";
      const list = wrong.map((path) => `${path}, used by ${usedBy(path)}`).join("\n");
      if (list) this.error(`Frames may not have this code:\n${list}`);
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

function noteWorkerPackages(): Plugin {
  return {
    name: "note-worker-packages",
    generateBundle(_, bundle) {
      for (const file of Object.values(bundle))
        for (const path of file.type === "chunk" ? file.moduleIds : []) {
          const [folder] = /^.*\/node_modules\/(?:@[^/]+\/)?[^/]+/.exec(path) ?? [];
          if (folder) workerPackages.add(folder);
        }
    },
  };
}

/** The bundler lists the licences of the page's own packages only. */
function workerLicences(): Plugin {
  return {
    name: "worker-licences",
    apply: "build",
    writeBundle({ dir = "" }) {
      const list = join(dir, LICENCES);
      const listed = readFileSync(list, "utf8");
      for (const folder of [...workerPackages].toSorted()) {
        const written = readFileSync(join(folder, "package.json"), "utf8");
        const about = JSON.parse(written) as Readonly<Record<string, string>>;
        const title = `## ${about["name"]} - ${about["version"]} (${about["license"]})`;
        if (listed.includes(title)) continue;
        const text = readdirSync(folder).find((file) => /^licen[cs]e/i.test(file));
        if (!text) this.error(`No licence in ${folder} can be given out`);
        appendFileSync(list, `\n${title}\n\n${readFileSync(join(folder, text), "utf8").trim()}\n`);
      }
    },
  };
}

/** The other rows of the tables, once the page itself is built. */
function everythingElse(): Plugin {
  let page: InlineConfig = {};
  return {
    name: "everything-else",
    apply: "build",
    configResolved: ({ build: { minify }, plugins }) => {
      const own = plugins.filter(({ name }) => PAGE_PLUGINS.includes(name));
      page = { plugins: own, build: { minify } };
    },
    writeBundle: async ({ dir = "" }) => {
      const [, ...pages] = Object.entries(PAGES);
      const common = { configFile: false, logLevel: "error", publicDir: false, define } as const;
      for (const [name, file] of pages)
        await build({
          ...common,
          ...page,
          plugins: [...(page.plugins ?? []), withoutActs()],
          base: "./",
          build: {
            ...page.build,
            target: "es2023",
            assetsInlineLimit: 0,
            modulePreload: { polyfill: false },
            outDir: dir,
            emptyOutDir: false,
            rolldownOptions: { input: file, output: namesOf(name) },
          },
        });
      for (const [name, file] of Object.entries(FILES))
        await build({
          ...common,
          build: {
            target: name === WORKER ? "es2023" : "es2020",
            outDir: join(dir, dirname(name)),
            emptyOutDir: false,
            lib: { entry: file, formats: ["iife"], name: "corvellaOutside", fileName: () => basename(name) },
          },
        });
      for (const [name, { entry, format }] of Object.entries(DESKTOP))
        await build({
          ...common,
          // These files run where no packages are installed, so they contain them. Only Electron is there, with its
          // shell
          ssr: { noExternal: true, external: ["electron"] },
          build: {
            ssr: entry,
            target: "node20",
            outDir: `${dir}-desktop`,
            emptyOutDir: false,
            rolldownOptions: { output: { entryFileNames: name, format } },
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
