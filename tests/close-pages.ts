/** Runs anew for each file of browser tests, while everything else that they import stays for the next file. */
import { afterEach } from "vitest";
import { closePages, whatStands } from "./browser";

afterEach(async ({ task }) => {
  const shown = task.result?.state === "fail" ? await whatStands() : "";
  await closePages();
  if (shown) throw new Error(`When it failed, there stood:\n${shown}`);
});
