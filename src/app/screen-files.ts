/** Every screen's code, by its path. A file of its own: the names of all those pieces are more than the first screen should wait for. */
import type { ScreenModule } from "../frame/module";
import { bringErrorTable } from "../platform/session/errors";

bringErrorTable();

export const screenFiles = import.meta.glob<{ default: ScreenModule }>([
  "../components/*/index.ts",
  // Parts of the start
  "!../components/{lenta,main,menu}/index.ts",
]);
