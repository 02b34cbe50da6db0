/** For tests of nodes that answer by themselves. */
import type { TestContext } from "vitest";

/** Each node needs a loopback address of its own. */
export function needNodes(context: TestContext): void {
  context.skip(process.platform === "darwin", "macOS has one loopback address");
}
