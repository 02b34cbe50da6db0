/** Everything a change must pass. Words after `npm test --` go to the test runner and skip the other checks. */
import { ensureEncoder, ensurePackages, ensureTestBrowser, run, runNpm } from "./setup.mjs";

ensurePackages();
ensureTestBrowser();
ensureEncoder();
const wanted = process.argv.slice(2);
if (wanted.length === 0) runNpm("run --silent check");
run(process.execPath, ["node_modules/vitest/vitest.mjs", "run", ...wanted]);
