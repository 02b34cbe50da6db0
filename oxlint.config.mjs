/** Code rules. The important one: a folder imports only from the rows above its own, types included. */
import { defineConfig } from "oxlint";

const ROWS = [
  ["base"],
  ["chain", "localization", "player"],
  ["page"],
  ["ui", "net", "payloads", "identity"],
  ["frame", "queue"],
  ["records"],
  ["cards"],
  ["video", "notify"],
  ["platform"],
  ["apps"],
  ["components"],
  ["app", "outside"],
  ["embedded"],
];
/** Imports less than its row allows, to stay small. */
const NARROWER = { player: ["base"], chain: ["base"] };
/** The rooms of platform/ have rows, too. The files beside them use all. */
const ROOMS = [["settings", "money", "chat"], ["session"], ["people", "feeds"], ["posts"]];

const everywhere = [
  {
    regex: "^lit-html(/directives/unsafe-.*)?$",
    message: "Templates come from src/ui/html.ts, which escapes and checks what enters the page.",
  },
  {
    regex: "/safe-html$",
    importNames: ["assumeSafe"],
    message: "Our own markup is made with markup``, that of strangers by src/ui/sanitise.ts.",
  },
];

const OTHER_SCREENS = "^\\.\\./[^.]";

function patternsOf(folder, index) {
  const allowed = NARROWER[folder] ?? ROWS.slice(0, index).flat();
  const forbidden = ROWS.flat().filter((other) => other !== folder && !allowed.includes(other));
  const patterns = [
    ...everywhere,
    { regex: "^(\\.\\./)+desktop/", message: "The page talks to the desktop by channels." },
  ];
  if (forbidden.length > 0)
    patterns.push({
      regex: `^(\\.\\./)+(${forbidden.join("|")})(/|$)`,
      message: `${folder}/ imports only from: ${allowed.join(", ") || "nowhere"}.`,
    });
  if (folder === "components")
    patterns.push({ regex: OTHER_SCREENS, message: "Screens know each other only through navigation and hooks." });
  return patterns;
}

const rulesFor = (folder, patterns) => ({
  files: [`src/${folder}/**/*.ts`],
  excludeFiles: ["src/ui/html.ts", "src/ui/sanitise.ts", "src/base/markup-*.ts", "src/**/*.test.ts"],
  rules: { "no-restricted-imports": ["error", { patterns }] },
});

/** A screen's own folders lie a step deeper. */
const insideScreens = patternsOf(
  "components",
  ROWS.findIndex((row) => row.includes("components")),
).map(({ regex, ...pattern }) => ({
  ...pattern,
  regex: regex === OTHER_SCREENS ? `^\\.\\./${regex.slice(1)}` : regex,
}));

const direction = ROWS.flatMap((row, index) => row.map((folder) => rulesFor(folder, patternsOf(folder, index))));

const platform = patternsOf(
  "platform",
  ROWS.findIndex((row) => row.includes("platform")),
);
const rooms = ROOMS.flatMap((row, index) =>
  row.map((room) => {
    const allowed = ROOMS.slice(0, index).flat();
    const others = ROOMS.flat().filter((other) => other !== room && !allowed.includes(other));
    const message = `platform/${room}/ imports of the other rooms only: ${allowed.join(", ") || "none"}.`;
    const regex = `^(\\.\\./)+((${others.join("|")})/|(platform|leaving)$)`;
    return rulesFor(`platform/${room}`, [...platform, { regex, message }]);
  }),
);

export default defineConfig({
  plugins: ["typescript", "unicorn", "oxc", "import", "promise", "vitest"],
  categories: { correctness: "error", suspicious: "error" },
  env: { browser: true, node: true, es2024: true },
  ignorePatterns: ["dist", "dist-desktop", ".cache"],
  rules: {
    "typescript/no-explicit-any": "error",
    "typescript/no-floating-promises": "error",
    "typescript/no-misused-promises": "error",
    "typescript/consistent-type-imports": "error",
    "import/no-unassigned-import": ["error", { allow: ["**/*.css", "./build.mjs", "./components/*/index"] }],
    "no-console": "error",
    "no-underscore-dangle": "off",
    // Waiting for something to appear is an expectation too
    "vitest/expect-expect": "off",
    "vitest/no-standalone-expect": "off",
    "vitest/require-mock-type-parameters": "off",
    "promise/always-return": "off",
    "unicorn/consistent-function-scoping": "off",
    // People fill forms, too
    "unicorn/no-array-fill-with-reference-type": "off",
    // Callbacks of an options record are handed on as they are
    "typescript/unbound-method": "off",
    "no-control-regex": "off",
    // The compiler finds what is not used, without mistakes
    "no-unused-private-class-members": "off",
    "no-unused-vars": "off",
    // The compiler sees that every case answers
    "typescript/consistent-return": "off",
    // Stored and sent values are checked where they are read, not by the linter
    "typescript/no-unsafe-type-assertion": "off",
    "typescript/no-unnecessary-type-parameters": "off",
    "typescript/no-generated-empty-object-type": "off",
  },
  overrides: [
    ...direction,
    ...rooms,
    rulesFor("components/*/*", insideScreens),
    {
      files: ["desktop/**/*.ts"],
      excludeFiles: ["desktop/**/*.test.ts"],
      rules: {
        "no-restricted-imports": [
          "error",
          {
            patterns: [
              {
                regex: `^(\\.\\./)+src/(${ROWS.flat().slice(1).join("|")})/`,
                message: "desktop/ is plain Node: code comes only from src/base/, types from anywhere.",
                allowTypeImports: true,
              },
            ],
          },
        ],
      },
    },
    { files: ["scripts/**", "localnet/**", "tests/**", "desktop/**"], rules: { "no-console": "off" } },
  ],
});
