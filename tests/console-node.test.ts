/** Whoever keeps a node: its installation, its wallet under accidents, and the way of requests through Tor. */
import { readFile } from "node:fs/promises";
import type { Page } from "playwright-core";
import { expect, onTestFinished, test } from "vitest";
import { transformWithOxc } from "vite";
import type { Network } from "../localnet/network";
import type { Shell } from "../src/page/shell";
import { openPage, started, takeProblems } from "./browser";
import { ownComputer } from "./desktop";
import type { FakePhone } from "./fake-phone";
import { openNetwork, personCalled, signInByForm } from "./network";
import { openAs } from "./signed-in";

declare const phone: FakePhone;
declare const corvellaShell: Required<Pick<Shell, "channels">>;

async function openAt(build: "samples" | "product", options = {}): Promise<Network> {
  const network = await openNetwork(build, options);
  onTestFinished(() => network.close());
  return network;
}

/** The node of the server that the application uses. */
const openNode = (page: Page) =>
  page.evaluate(async () => {
    const { app } = window;
    const proxy = app.api.get.current();
    if (proxy) await app.nav.api.load({ id: "nodecontrol", inWnd: true, essenseData: { proxy } });
  });

async function openNodeOf(network: Network): Promise<Page> {
  const page = await openAs("Nora Vance", network, "page404");
  await started(page);
  await openNode(page);
  return page;
}

const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).last().click();

/** Settles when the server has begun: the page says so before it has even asked. */
async function install(page: Page, { proxy }: Network): Promise<void> {
  await press(page, "Download and install node");
  await press(page, "Yes");
  await expect.poll(() => proxy.ownNode.report()).toMatchObject({ hold: "install" });
}

test("an installation can be broken off, and one that can't be switched on locks nothing", async () => {
  const network = await openAt("samples");
  const { faults, ownNode } = network.proxy;
  const page = await openNodeOf(network);
  await install(page, network);
  await press(page, "Stop the installation");
  await page.getByText("System Requirements").waitFor();
  // Whoever has stopped it needs no word about that
  expect(await page.locator(".toast").count()).toBe(0);

  faults.next("set.node.enabled", { refuse: "disk" });
  await install(page, network);
  await page.getByText("Node Installing").waitFor();
  ownNode.hurry();
  await page.locator(".toast").getByText("Something went wrong").waitFor();
  await page.getByText("Off", { exact: true }).waitFor();
  await press(page, "No");
  await page.getByRole("menuitem", { name: "Enable Node" }).click();
  await page.getByText("Active", { exact: true }).first().waitFor();
  expect(network.proxy.memory.now.node.isOn).toBe(true);
});

test("a node is switched on although the page was loaded anew while it was installed", async () => {
  const network = await openAt("samples");
  const { memory, ownNode } = network.proxy;
  const page = await openNodeOf(network);
  await install(page, network);
  await page.getByText("Node Installing").waitFor();
  await page.reload();
  await started(page);
  await openNode(page);
  await page.getByText("Node Installing").waitFor();
  ownNode.hurry();
  await page.getByText("Active", { exact: true }).first().waitFor();
  expect(memory.now.node.isOn).toBe(true);
});

test("a withdrawal without an answer is sent again only by who has read of it", async () => {
  const network = await openAt("samples");
  const { proxy, payments, world } = network;
  const { address } = personCalled("Wren Okafor", network);
  void proxy.ownNode.install();
  proxy.ownNode.hurry();
  await expect.poll(() => proxy.memory.now.node.version).not.toBe("");
  proxy.ownNode.enable(true);
  world.chain.give(proxy.ownNode.newAddress(), 20 * 100_000_000);
  world.chain.mine(2);
  const page = await openAs("Nora Vance", network, "page404");
  // Nobody tells this page what others do
  await page.routeWebSocket(/./, () => {});
  await page.reload();
  await started(page);
  const before = payments.get(address) ?? 0;
  const paid = () => (payments.get(address) ?? 0) - before;
  const fill = async (one: Page) => {
    await one.getByLabel("Destination Address").fill(address);
    await one.getByLabel("Amount (ZELT)").fill("5");
    await one.getByRole("alertdialog").getByRole("button", { name: "Withdraw", exact: true }).dblclick();
  };
  await openNode(page);
  await press(page, "Withdraw");
  await page.getByLabel("Destination Address").fill("R".repeat(34));
  await page.getByLabel("Amount (ZELT)").fill("0");
  await press(page, "Withdraw");
  await page.getByText("Invalid destination address").waitFor();
  await page.getByLabel("Destination Address").fill(address);
  await page.getByLabel("Amount (ZELT)").fill("500");
  await press(page, "Withdraw");
  await page.getByText("Insufficient funds").waitFor();
  // Whoever was refused goes on with what they have written
  await page.locator(".dialog.leaving").waitFor({ state: "detached" });
  expect(await page.getByLabel("Destination Address").inputValue()).toBe(address);
  proxy.ownNode.send(personCalled("Tilda Brimm", network).address, 3);
  proxy.faults.next("set.node.wallet.sendtoaddress", { accept: true, lose: true });
  await fill(page);
  await page.locator(".toast").getByText("hasn't answered").waitFor();
  expect(paid()).toBe(1);
  // Up to version 156 at least, Chromium's console names the lost answer
  takeProblems(page);

  // In another window, and after a reload
  const other = await page.context().newPage();
  await other.goto(`${network.address}page404`);
  for (const one of [other, page]) {
    await one.reload();
    await started(one);
    await openNode(one);
    await press(one, "Withdraw");
    const question = one.getByRole("alertdialog");
    for (const fact of [address, "5.00 ZELT", "Balance before", "17.00 ZELT", "Balance now"])
      await question.getByText(fact).first().waitFor();
  }
  await press(other, "Cancel");
  await press(page, "Withdraw again");
  // Whoever had to wait for the server's state would take it for lost
  const held: (() => void)[] = [];
  const info = /\/info$/;
  await page.route(info, (route) =>
    paid() > 1 ? void held.push(() => void route.continue().catch(() => {})) : route.continue(),
  );
  await fill(page);
  await page.getByText("Created transaction").waitFor({ timeout: 20_000 });
  await page.unroute(info);
  for (const release of held) release();
  expect(paid()).toBe(2);
  await press(page, "Cancel");
  // The next one waits for the server's state
  await page.locator("button[aria-busy='true']").waitFor({ state: "detached" });
  await press(page, "Withdraw");
  // By its role, since the last window may still be on its way out
  await page.getByRole("textbox", { name: "Destination Address" }).waitFor();
  expect(paid()).toBe(2);
});

test("on the desktop Tor is set at this computer's proxy, and ends when a server takes its place", async () => {
  const network = await openAt("product", { ownProxy: true });
  const start = await ownComputer(network);
  const { page, address } = await start();
  await page.goto(`${address}authorization`);
  await signInByForm(page, "Nora Vance", { ...network, address });
  await page.evaluate(() => {
    const { channels } = corvellaShell;
    const send = channels.send.bind(channels);
    channels.send = (channel, message) => {
      if (channel === "electron-toggle-proxy") Object.assign(globalThis, { told: message });
      send(channel, message);
    };
  });
  /** What the shell has heard last. With the first report of its proxy it may hear the same once more. */
  const told = () => page.evaluate(() => (globalThis as { told?: unknown }).told);
  const own = network.ownProxy;
  const change = async (to: string) => {
    await press(page, `Change to ${to} proxy`);
    await press(page, "Yes");
  };
  await page.locator(".tor-state").click();
  // Its first answer is no use, so it is asked again
  own?.faults.next("get.settings", { refuse: "busy" });
  await change("Built-in");
  await page.getByText("Auto", { exact: true }).waitFor();
  const off = { torMode: "neveruse", direct: true };
  await expect.poll(told).toEqual(off);
  own?.faults.next("set.server.settings", { refuse: "busy" });
  await page.getByText("Auto", { exact: true }).click();
  await press(page, "Save");
  await page.locator(".toast").getByText("Something went wrong").waitFor();
  expect([own?.memory.now.tor.mode, await told()]).toEqual(["neveruse", off]);
  await press(page, "Save");
  await expect.poll(told).toEqual({ torMode: "auto", direct: true });
  expect(own?.memory.now.tor.mode).toBe("auto");

  // Only servers that answer are drawn, and without one all stays as it was
  await change("External");
  await page.getByText("External proxy", { exact: true }).waitFor();
  await expect.poll(told).toEqual({ torMode: "neveruse", direct: false });
  await page.getByText("This function only works when using the built-in proxy.").waitFor();
});

test("the phone's own Tor takes what has changed, and nothing else", async () => {
  const network = await openAt("samples");
  const { code } = await transformWithOxc(await readFile("tests/fake-phone.ts", "utf8"), "fake-phone.ts");
  const page = await openPage("about:blank", { touch: true });
  const begin = `const phone = new FakePhone(); Object.assign(globalThis, { phone, corvellaShell: phone, hasRealScreens: true });`;
  await page.addInitScript(`{ ${code.replaceAll(/^export /gm, "")}; ${begin} }`);
  await page.goto(network.address);
  await started(page);
  await page.evaluate(() => window.app.nav.api.load({ id: "transportsmanagement", inWnd: true }).then(() => {}));
  await page.getByText("Auto", { exact: true }).click();
  await page.getByRole("switch", { name: "Use SnowFlake" }).check();
  await press(page, "Discard changes: Use SnowFlake");
  await press(page, "Save");
  const calls = () => page.evaluate(() => phone.calls().filter((call) => call.startsWith("tor.")));
  await expect.poll(calls).toEqual(['tor.configure({"torMode":"AUTO"})']);
  await expect.poll(() => page.getByRole("button", { name: "Save" }).count()).toBe(0);
  expect(await page.getByLabel("Auto", { exact: true }).isChecked()).toBe(true);
});
