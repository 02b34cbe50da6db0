/** `unit` tests stand beside the code they test; `browser` tests drive Chromium against the built page. */
import { availableParallelism } from "node:os";
import { defineConfig, mergeConfig } from "vitest/config";
import LongestFirst from "./tests/longest-first.ts";
import vite from "./vite.config.ts";

// With "production", which some have in their shell, pages in Node would lack its own modules
process.env["NODE_ENV"] = "test";

export default mergeConfig(
  vite,
  defineConfig({
    test: {
      sequence: { sequencer: LongestFirst },
      reporters: ["default", "./tests/closing-line.ts"],
      silent: "passed-only",
      // All that tests ask is on this computer, whatever proxy it has for others
      env: { no_proxy: "*" },
      projects: [
        {
          extends: true,
          test: {
            name: "unit",
            include: ["{src,desktop,localnet}/**/*.test.ts"],
            setupFiles: ["tests/unit-files.ts"],
            env: { TZ: "Europe/Berlin" },
            // Newer versions of Node have a `localStorage` of their own, which would stand in the way of the page's
            execArgv: "localStorage" in globalThis ? ["--no-experimental-webstorage"] : [],
            testTimeout: 120_000,
            hookTimeout: 120_000,
            expect: { poll: { timeout: 30_000 } },
          },
        },
        {
          extends: true,
          test: {
            name: "browser",
            include: ["tests/**/*.test.ts"],
            globalSetup: ["tests/serve-pages.ts"],
            setupFiles: ["tests/close-pages.ts"],
            // Each worker keeps its browser and its world; another one would slow all of them down
            isolate: false,
            // Where nobody waits for it, fewer get in each other's way
            maxWorkers: process.env["CI"] ? 2 : Math.max(1, Math.min(6, Math.floor(availableParallelism() * 0.75))),
            // Pages side by side in one file. Two files do so at once
            maxConcurrency: 3,
            // After the unit tests, which take all there is
            sequence: { groupOrder: 1 },
            testTimeout: 300_000,
            hookTimeout: 300_000,
            // As patient as the locators. Who waits this long has a slow machine; a quick one loses nothing
            expect: { poll: { timeout: 60_000 } },
          },
        },
      ],
    },
  }),
);
