/** Builds the application into `dist/`. */
import { ensurePackages, root } from "./setup.mjs";

ensurePackages();
// Who has another word in their shell would get the packages' forms for developers
process.env.NODE_ENV = "production";
const { build } = await import("vite");
await build({ root, logLevel: "error" });
