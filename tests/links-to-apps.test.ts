/** Posts that lead to the site of a mini-app, or into one. */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { compact } from "../localnet/people/writing";
import { openNetwork, personCalled } from "./network";
import { openAs } from "./signed-in";

const TOOLBOX = "learn.toolbox";
const opened = (page: Page) => page.locator(".app-place > iframe").getAttribute("src");

test("an installed app is offered for links to its site, which the answer settles, and shows itself in cards of links into it", async () => {
  const network = await openNetwork("samples");
  const { hosts, world } = network;
  const site = hosts.apps.scopeOf("toolbox");
  const txid = "a".repeat(64);
  const into = `${network.address}application?id=${TOOLBOX}&p=${Buffer.from("shelf/top").toString("hex")}`;
  const record = compact("en", { m: `Look at http://${site}/drawer?b=%C3%A9#a`, u: into });
  const author = personCalled("Priya Raman", network).address;
  world.records.file({ txid, tag: "share", record, author, time: world.clock(), burnt: 0, payments: new Map() }, 1);
  world.chain.mine();

  const page = await openAs("Wren Okafor", network, `post?s=${txid}`);
  const link = page.getByRole("link", { name: `${site}/drawer` });
  await link.click();
  // Nobody has installed it yet
  const warning = page.getByRole("dialog").filter({ hasText: site });
  await warning.waitFor();
  await page.evaluate(async (id) => {
    const host = await window.app.apps.host();
    const { application } = await host.get.application(id);
    await host.install(application);
  }, TOOLBOX);
  await page.reload();
  await page.getByText("A button for everything that a mini-app may ask for").first().waitFor();
  await link.click();
  await page.getByRole("button", { name: "Yes" }).click();
  await expect.poll(() => opened(page)).toBe(`http://${site}/drawer?b=%C3%A9#a`);
  await page.goBack();
  await link.click();
  await expect.poll(() => opened(page)).toBe(`http://${site}/drawer?b=%C3%A9#a`);
}, 120_000);
