/** The desktop's shell as `npm run desktop` starts it, with the whole Chromium but without a window, and its page for tests. */
import { mkdtemp, readFile, rm } from "node:fs/promises";
import { createServer } from "node:http";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium, type Page } from "playwright-core";
import { expect, inject, onTestFinished } from "vitest";
import { startShell, type RunningShell } from "../desktop/chromium";
import { close, listenAtBoth } from "../desktop/listening";
import { findChromium } from "../scripts/setup.mjs";
import type { Network } from "../localnet/network";

export interface Desktop extends RunningShell {
  readonly page: Page;
  /** What it says where it was started. */
  readonly log: readonly string[];
}

/** Starts with the same folder and the same port each time, as on one person's computer. Everything ends with the test. */
export async function ownComputer(network: Pick<Network, "address">): Promise<() => Promise<Desktop>> {
  const place = await mkdtemp(join(tmpdir(), "desktop-"));
  const folder = join(place, "data");
  // Besides the shell's pipe, a port for the test. A sandbox can't be built everywhere
  const flags = ["--remote-debugging-port=0", "--no-sandbox"];
  const started = { program: findChromium() ?? "", headless: true, flags };
  const shells: RunningShell[] = [];
  onTestFinished(async () => {
    for (const shell of shells) await shell.close();
    await rm(place, { recursive: true, force: true, maxRetries: 5 });
  });
  const port = await findPort();
  return async () => {
    const log: string[] = [];
    const options = { site: inject("product"), port, folder, network: network.address, ...started };
    const shell = await startShell({ ...options, log: (line) => log.push(line) });
    shells.push(shell);
    // If the test's driver joins while the first page is still on its way, it waits for that page in vain
    const titles = async () => {
      const { targetInfos } = await shell.chromium.ask<{ targetInfos: readonly { title: string }[] }>(
        "Target.getTargets",
      );
      return targetInfos.map(({ title }) => title).join();
    };
    await expect.poll(titles).toContain("Corvella");
    const [debugging] = (await readFile(join(folder, "profile/DevToolsActivePort"), "utf8")).split("\n");
    const browser = await chromium.connectOverCDP(`http://127.0.0.1:${debugging}`);
    const page = browser.contexts()[0]?.pages()[0];
    if (!page) throw new Error("The shell has no page");
    page.context().setDefaultTimeout(60_000);
    return { ...shell, page, log };
  };
}

/** Systems don't give these ports to whoever takes any. So the port is still free at the next start. */
async function findPort(): Promise<number> {
  const port = 20_000 + Math.floor(Math.random() * 10_000);
  const server = createServer();
  try {
    await listenAtBoth(server, port);
  } catch {
    return findPort();
  }
  await close(server);
  return port;
}
