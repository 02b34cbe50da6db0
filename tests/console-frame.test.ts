/** The console of proxies between two states: another server is watched while one still answers, one falls silent and comes back. */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { needNodes } from "../localnet/nodes/testing";
import { expectAccessible } from "./accessible";
import { holdRequests, openPage, started, takeProblems } from "./browser";
import { openNetwork } from "./network";
import { openAs } from "./signed-in";

let network: Network;
beforeAll(async () => {
  network = await openNetwork("samples", { proxies: 2, unlisted: true });
});
afterAll(() => network.close());

const nameOfUsed = (page: Page) => page.evaluate(() => window.app.api.get.current()?.get.name() ?? "");
const nameOfOther = (page: Page) =>
  page.evaluate(() => {
    const { current, proxies } = window.app.api.get;
    return (
      proxies()
        .find((proxy) => proxy !== current())
        ?.get.name() ?? ""
    );
  });
const choose = async (page: Page, server: string) => {
  await page.getByRole("dialog").getByRole("button", { name: server }).first().click();
  await page.getByRole("dialog").waitFor({ state: "detached" });
};

test("an answer that comes when another server is watched changes nothing", async () => {
  const page = await openAs("Nora Vance", network, "page404");
  await started(page);
  const [used, other] = [await nameOfUsed(page), await nameOfOther(page)];
  const release = await holdRequests(page, `${used}/info`);
  await page.evaluate(() => void window.app.nav.api.load({ href: "system16", history: true }));
  await page.getByRole("heading", { name: used, exact: true }).waitFor();
  await page.getByRole("button", { name: "Watch another" }).click();
  await choose(page, other);
  await page.getByText(`Settings of ${other}`).waitFor();
  const late = page.waitForResponse(`${used}/info`);
  const asked: string[] = [];
  page.on("request", (request) => asked.push(request.url()));
  release();
  await (await late).finished();
  // A record that was taken over would be followed by questions for the rest
  const chain = page.waitForResponse(`${other}/nodes/chain`);
  await page.getByRole("button", { name: "Refresh", exact: true }).click();
  await chain;
  expect(asked.filter((url) => url.startsWith(used) && /stats|chain|manage/.test(url))).toEqual([]);
  await page.getByRole("heading", { name: other, exact: true }).waitFor();
  expect(await nameOfUsed(page)).toBe(used);
});

test("a silent server says so, and fills the console when it is back; visitors administer nothing", async () => {
  const page = await openPage(`${network.address}system16`);
  await started(page);
  const other = await nameOfOther(page);
  // No server tells visitors by itself how it does
  await page.getByRole("button", { name: "Refresh", exact: true }).waitFor();
  const commands: string[] = [];
  page.on("request", (request) => request.url().endsWith("/manage") && commands.push(request.url()));
  await page.route(`${other}/**`, (route) => route.abort());
  await page.getByRole("button", { name: "Watch another" }).click();
  await choose(page, other);
  await page.getByText("Unable to Connect to Proxy").waitFor();
  await page.unroute(`${other}/**`);
  await page.getByRole("table", { name: "Nodes" }).waitFor();
  await page.getByRole("heading", { name: other, exact: true }).waitFor();
  await page.getByRole("heading", { name: "Fork" }).waitFor();
  expect(commands).toEqual([]);
});

test("a server that ends while it is watched says so, though nobody presses anything", async () => {
  const page = await openPage(`${network.address}system16`);
  await started(page);
  const other = await nameOfOther(page);
  await page.getByRole("button", { name: "Watch another" }).click();
  await choose(page, other);
  await page.getByRole("heading", { name: other, exact: true }).waitFor();
  await page.getByRole("heading", { name: "Fork" }).waitFor();
  await page.route(`${other}/**`, (route) => route.abort());
  // Half a minute without a word
  await page.evaluate(() => {
    const { now } = Date;
    Date.now = () => now() + 30_000;
  });
  await page.getByText(`${other} doesn't answer any more.`).waitFor();
  takeProblems(page);
});

test("a proxy joins the list, is watched and used only once it answers", async () => {
  const page = await openPage(`${network.address}system16`);
  await started(page);
  const { port = 0, wss = 0 } = network.unlisted?.record() ?? {};
  const kept = () => page.evaluate(() => [localStorage.getItem("listofproxies"), localStorage.getItem("currentproxy")]);
  const before = await kept();
  await page.getByRole("button", { name: "Use another" }).click();
  await page.getByRole("button", { name: "Add Proxy" }).click();
  const form = page.getByRole("dialog", { name: "Add Proxy" });
  const add = async (host: string, https: number | string) => {
    await form.getByLabel("Node Host").fill(host);
    await form.getByLabel("RPC Port").fill(String(https));
    await form.getByLabel("WS Port").fill(String(wss));
    await form.getByLabel("WS Port").press("Enter");
  };
  await add("localhost", "");
  await page.getByText("Please fill all fields").waitFor();
  await add("good.org@localhost", port);
  await page.getByText("This is no name or address of a server").waitFor();
  await add("localhost", 1);
  await page.getByText("Unable to connect").waitFor();
  expect(await kept()).toEqual(before);
  await add("localhost", port);
  await form.waitFor({ state: "detached" });
  const id = `localhost:${port}:${wss}`;
  const address = `http://localhost:${port}`;
  // The list asks it as soon as it is there; who presses meanwhile would share that answer
  await page.getByRole("dialog").getByRole("button", { name: address }).first().getByText("Answers").waitFor();
  // It dies before somebody wants to use it
  await page.route(`${address}/ping`, (route) => route.abort());
  await page.getByRole("dialog").getByRole("button", { name: address }).first().click();
  await page.getByText("Unable to connect").last().waitFor();
  await page.getByRole("dialog").getByText("No answer").waitFor();
  expect((await kept())[1]).toBe(before[1]);
  await page.unroute(`${address}/ping`);
  await choose(page, address);
  await page.getByRole("heading", { name: address, exact: true }).waitFor();
  expect(await kept()).toEqual([expect.stringContaining(`"port":"${port}"`), id]);

  await page.getByRole("button", { name: "Watch another" }).click();
  await page.getByRole("button", { name: `Delete ${address}` }).click();
  await page.getByRole("button", { name: "Yes" }).click();
  await page.getByRole("heading", { name: await nameOfUsed(page), exact: true }).waitFor();
  expect((await kept())[0]).toBe("[]");
});

test("the page's own nodes have no statistics and nobody administers them", async (context) => {
  needNodes(context);
  const open = await openNetwork("samples", { openNodes: true });
  const page = await openAs("Nora Vance", open, "system16");
  await page.getByText(/^Settings of/).waitFor();
  await page.getByRole("button", { name: "Watch another" }).click();
  await choose(page, "Local Node Proxy");
  const asked: string[] = [];
  page.on("request", (request) => asked.push(new URL(request.url()).pathname));
  await page.getByRole("table", { name: "Nodes" }).waitFor();
  await page.getByRole("heading", { name: "Local Node Proxy", exact: true }).waitFor();
  await page.getByRole("heading", { name: "Video servers" }).waitFor();
  for (const name of [/^Settings of/, "Fork", "Upkeep"])
    expect(await page.getByRole("heading", { name }).count()).toBe(0);
  expect(await page.locator("figure").count()).toBe(0);
  await expectAccessible(page);
  expect(asked.filter((path) => /(?:stats|chain|manage)$/.test(path))).toEqual([]);
  // Browsers tell of each dead node that they were sent to
  await page.goto("about:blank");
  expect(takeProblems(page).filter((problem) => !problem.startsWith("WebSocket connection"))).toEqual([]);
  await open.close();
});
