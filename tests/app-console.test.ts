/** Authors of mini-apps in the store and its console, with their own hands. */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { takeProblems } from "./browser";
import { openNetwork, personCalled } from "./network";
import { openAs } from "./signed-in";

const NAMES = { name: "Weekletter", id: "post.weekletter" };

/** Puts an app of hers on a site of its own. */
function addSite(network: Network): string {
  const { apps } = network.hosts;
  const author = personCalled("Nora Vance", network).address;
  const manifest = { ...NAMES, author, description: "Letters, once a week", permissions: ["account"] };
  const icon = apps.sites.get("toolbox")?.get("b_icon.png") ?? "";
  const files = { "b_manifest.json": JSON.stringify(manifest), "b_icon.png": icon, "index.html": "Letters" };
  apps.sites.set("weekletter", new Map(Object.entries(files)));
  return apps.scopeOf("weekletter");
}

const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).click();
const write = (page: Page, name: string, words: string) => page.getByRole("textbox", { name, exact: true }).fill(words);

test("an author adds an app and publishes it; with a double press, no answer and a reload it is paid once", async () => {
  const network = await openNetwork("samples");
  const scope = addSite(network);
  const paid: number[] = [];
  network.world.chain.listeners.act.add(({ tag, burnt }, height) => {
    if (tag === "miniapp" && height === undefined) paid.push(Math.floor(burnt / 1e8));
  });
  const page = await openAs("Nora Vance", network, "devapplication");
  await write(page, "Name", "Week");
  const other = await page.context().newPage();
  await other.goto(`${network.address}devapplication`);
  await other.getByRole("textbox", { name: "Name", exact: true }).waitFor();
  await write(page, "ID", NAMES.id);
  await write(page, "Name", NAMES.name);
  await write(page, "Domain", `https://${scope}`);
  await press(page, "Save");
  await page.getByText("Please enter a domain such as").waitFor();
  await write(page, "Domain", scope);
  // Takes nothing away that was written in the first window
  await write(other, "ID", NAMES.id);
  await other.close();
  await page.reload();
  expect(await page.getByRole("textbox", { name: "Name", exact: true }).inputValue()).toBe(NAMES.name);
  await page.getByRole("searchbox", { name: "Add tags" }).pressSequentially("news,letters");
  await press(page, "Save");
  await press(page, "Publish");
  network.proxy.faults.next("sendrawtransactionwithmessage", { accept: true, lose: true });
  await page.getByRole("button", { name: "Yes" }).dblclick();
  await expect.poll(() => paid).toEqual([50]);
  await page.reload();
  await page.getByText("Your app is being published").waitFor();
  expect(await page.getByRole("button", { name: "Publish" }).count()).toBe(0);
  expect(paid).toEqual([50]);
  // The answer that was lost
  takeProblems(page);
  await network.close();
});

test("a refused change stays in the form; what was accepted, and a deletion, hold for everybody", async () => {
  const network = await openNetwork("samples");
  const page = await openAs("Nora Vance", network, "devapplication?id=learn.toolbox");
  const focused = () => page.locator(":focus").textContent();
  await press(page, "Edit");
  await expect.poll(focused).toBe("Edit the app");
  await write(page, "Name", "Tool chest");
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 29 });
  await press(page, "Save");
  await page.getByText("Failed to edit the application").waitFor();
  expect(await page.getByRole("textbox", { name: "Name", exact: true }).inputValue()).toBe("Tool chest");
  await expect.poll(focused).toBe("Save");
  await press(page, "Save");
  await page.getByText("Your changes are saved").waitFor();
  expect(await focused()).toBe("Tool chest");
  const registered = () => JSON.stringify(network.world.records.answer("getapps", [{ id: "learn.toolbox" }]));
  expect(registered()).toContain("Tool chest");
  await press(page, "Delete");
  await press(page, "Yes");
  await page.getByText("successfully deleted").waitFor();
  expect(registered()).not.toContain("Tool chest");
  await network.close();
});

test("a link to the console installs nobody else's app", async () => {
  const network = await openNetwork("samples");
  const page = await openAs("Priya Raman", network, "devapplication?id=learn.toolbox");
  await page.getByText("Only the author of this app can open it").waitFor();
  const kept = `apps_${personCalled("Priya Raman", network).address}`;
  expect(await page.evaluate((key) => localStorage.getItem(key), kept)).not.toContain("learn.toolbox");
  await network.close();
});

test("among 500 apps one is found by name or tag while somebody types, and authors see all of their own", async () => {
  const network = await openNetwork("samples");
  network.hosts.apps.fill(500);
  const page = await openAs("Nora Vance", network, "home");
  const box = page.getByRole("searchbox", { name: "Search apps" });
  for (const words of ["ugh clo", "owbread"]) {
    await box.fill("");
    await box.pressSequentially(words);
    await page.locator(".search-panel").getByRole("link", { name: "Dough clock" }).waitFor();
  }
  await page.getByRole("link", { name: "My apps" }).click();
  await page.getByRole("main").getByRole("link", { name: "Dough clock" }).waitFor();
  const own = JSON.stringify(network.world.records.answer("getapps", [{ pageSize: 1000 }])).split(
    `"s1":"${personCalled("Nora Vance", network).address}"`,
  ).length;
  // The apps of the search before stand there until these are found
  await expect.poll(() => page.locator(".app-link").count()).toBe(own - 1);

  await page.goto(`${network.address}home`);
  const topic = page.getByRole("button", { name: "Installed apps" });
  await topic.click();
  await page.getByRole("main").getByRole("link", { name: "Blocks" }).click();
  await page.getByRole("button", { name: "Close" }).click();
  await expect.poll(() => topic.getAttribute("aria-pressed")).toBe("true");
  await network.close();
});
