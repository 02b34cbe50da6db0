/** Builds the application into `dist/`. */
import { ensurePackages, root } from "./setup.mjs";

ensurePackages();
const { build } = await import("vite");
await build({ root, logLevel: "error" });
