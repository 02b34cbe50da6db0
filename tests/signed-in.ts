/** Pages that somebody has signed in to, for tests of something else. */
import type { Page } from "playwright-core";
import type { Network } from "../localnet/network";
import { openPage, started, type PageOptions } from "./browser";
import { personCalled } from "./network";

/**
 * Opens `href` of a network that serves `samples`, with the real screens. Whoever is signed in stays so, also in other
 * tabs and after a reload.
 */
export async function openAs(name: string, network: Network, href = "", options?: PageOptions): Promise<Page> {
  const page = await openPage("about:blank", options);
  await page.context().addInitScript(() => (window.hasRealScreens = true));
  // A page without posts: those would only be drawn for a visitor first
  await page.goto(`${network.address}page404`);
  await started(page);
  await page.evaluate(
    async (secret) => {
      window.app.user.setstay(true);
      await window.app.user.signin(secret);
      await window.app.user.isSecretKept();
    },
    Buffer.from(personCalled(name, network).privateKey).toString("hex"),
  );
  await page.goto(network.address + href);
  return page;
}
