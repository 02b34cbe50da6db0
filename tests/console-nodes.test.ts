/** The console's nodes and services, as people who keep servers use them; and the tester of requests. */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { changeAnswers, started, takeProblems } from "./browser";
import { ownComputer } from "./desktop";
import { openNetwork, signInByForm } from "./network";
import { openAs } from "./signed-in";

const press = (page: Page, name: string | RegExp) => page.getByRole("button", { name, exact: true }).click();
const answer = (page: Page, word: "Yes" | "No") => press(page, word);
const rowsOf = (page: Page, table: string) => page.getByRole("table", { name: table }).getByRole("row");

async function openConsole(nodes = 1) {
  const network = await openNetwork("samples", { nodes });
  const page = await openAs("Nora Vance", network, "system16");
  await page.getByRole("heading", { name: "Nodes" }).waitFor();
  return { network, page };
}

test("a node is used, kept over a reload, and let go; the question names it", async () => {
  const { network, page } = await openConsole(3);
  const used = () => page.evaluate(() => window.app.api.get.current()?.current?.key);
  const use = page.getByRole("button", { name: /^Use: / }).first();
  const name = ((await use.getAttribute("aria-label")) ?? "").replace("Use: ", "");
  const before = await used();
  await use.click();
  await page.getByText(`Do you want to connect to the node ${name}?`).waitFor();
  await answer(page, "Yes");
  await press(page, `Keep: ${name}`);
  expect(await used()).not.toBe(before);
  await answer(page, "Yes");
  await page.reload();
  await page.getByText(`This application always uses the node ${name}`).waitFor();
  await press(page, "Release");
  await page.getByRole("button", { name: `Keep: ${name}` }).waitFor();
  expect(await page.evaluate(() => window.app.api.get.fixednode())).toBeUndefined();
  await network.close();
});

test("somebody's node is added once, although the answer was lost, and then let in", async () => {
  const { network, page } = await openConsole();
  const { faults } = network.proxy;
  const add = async () => {
    // The form before may still be going
    await expect.poll(() => page.getByLabel("Node Host").count()).toBe(0);
    await press(page, "Add node");
    await page.getByText(/^It joins the candidates of localhost:\d+,/).waitFor();
    await page.getByLabel("Node Host").fill("127.20.9.9");
    await page.getByLabel("Name Of Node").fill("<b>Attic</b>");
    await press(page, "Add");
  };
  faults.next("nodes.create", { accept: true, lose: true });
  await add();
  await page.getByText(/hasn't answered/).waitFor();
  const row = rowsOf(page, "Nodes").filter({ hasText: "<b>Attic</b>" });
  await row.getByText("Candidate").waitFor();
  await add();
  await page.getByText(/has this node already/).waitFor();
  expect(network.proxy.registry.nodes.size).toBe(1);

  faults.next("nodes/addfromtemp", { refuse: "It has left the chain" });
  await press(page, "Let in: <b>Attic</b>");
  await answer(page, "Yes");
  await page.getByText("It has left the chain").waitFor();
  await press(page, "Let in: <b>Attic</b>");
  await answer(page, "Yes");
  await row.getByText("Candidate").waitFor({ state: "detached" });
  await page.getByRole("button", { name: "Use: <b>Attic</b>" }).waitFor();
  takeProblems(page);
  await network.close();
});

test("an opened video server stays open while figures change; a key for translations goes into one request", async () => {
  const { network, page } = await openConsole();
  const sent: string[] = [];
  page.on("request", (request) => sent.push(request.url() + (request.postData() ?? "")));
  const server = rowsOf(page, "Video servers").nth(1);
  await server.getByRole("button").click();
  await server.getByText("Transcoding").waitFor();
  network.proxy.faults.next("set.translateapi.settings", { refuse: "No such service: tide-and-moon" });
  const change = async () => {
    // The form before may still be going
    await expect.poll(() => page.getByLabel("Api service").count()).toBe(0);
    await page.getByRole("region", { name: "Translation" }).getByRole("button", { name: "Settings" }).click();
    await page.getByLabel("Api service").fill("quickwords");
    await page.getByLabel("Api key").fill("tide-and-moon");
    await press(page, "Accept and continue");
  };
  await change();
  await page.getByText("Something went wrong").waitFor();
  expect(await page.getByText("tide-and-moon").count()).toBe(0);
  expect(sent.filter((one) => one.includes("tide-and-moon"))).toHaveLength(1);
  await change();
  await page.getByRole("region", { name: "Translation" }).getByText("quickwords").waitFor();
  await server.getByText("Transcoding").waitFor();
  const kept = await page.evaluate(() => JSON.stringify([localStorage, sessionStorage, location.href]));
  expect(kept).not.toContain("tide-and-moon");
  await network.close();
});

test("a server that names 100,000 nodes, some alike, shows the first ones", async () => {
  const network = await openNetwork("samples");
  const page = await openAs("Nora Vance", network);
  // The true state would come over it, too
  await page.routeWebSocket(/./, () => {});
  await page.reload();
  await started(page);
  await changeAnswers(page, /\/info$/, (words) => {
    const body = JSON.parse(words) as { data: { info: { nodeManager: { nodes: object } } } };
    const node = (place: number) => [`n${place}`, { node: { key: `key ${place % 7}`, name: `Node ${place}` } }];
    body.data.info.nodeManager.nodes = Object.fromEntries(Array.from({ length: 100_000 }, (_, place) => node(place)));
    return JSON.stringify(body);
  });
  await page.evaluate(() => window.app.nav.api.load({ href: "system16", history: true }));
  await page.getByText("20 of more than 1,000").waitFor();
  const rows = rowsOf(page, "Nodes").filter({ hasText: /^\s*Node \d/ });
  expect(await rows.count()).toBe(20);
  await press(page, "Show more");
  await expect.poll(() => rows.count()).toBe(220);
  await network.close();
});

test("on the desktop a server's node and that of this computer stand under the names of their proxies", async () => {
  const network = await openNetwork("product", { ownProxy: true });
  const start = await ownComputer(network);
  const { page, address } = await start();
  await page.goto(`${address}authorization`);
  await signInByForm(page, "Nora Vance", { ...network, address });
  await page.goto(`${address}system16`);
  const server = /^Own node of http/;
  const computer = "Own node of Desktop proxy";
  await page.getByText(server).click();
  await page.getByText(computer).click();
  const part = page.locator("details").filter({ hasText: computer });
  await part.getByRole("button", { name: "Download and install node" }).click();
  await page.getByRole("alertdialog").getByText("Desktop proxy").waitFor();
  await answer(page, "Yes");
  await part.getByText("Node Installing").waitFor();
  // The page says so before it has even asked
  const doing = () => [network.ownProxy, network.proxy].map((proxy) => proxy?.ownNode.report());
  await expect.poll(doing).toMatchObject([{ hold: "install" }, { hold: "" }]);
  await page.locator("details").filter({ hasText: server }).getByText("System Requirements").waitFor();
  await network.close();
});

test("a request is sent without cookies; after a failure no earlier answer stands there", async () => {
  const network = await openNetwork("samples");
  const page = await openAs("Nora Vance", network, "testApi");
  await page.context().addCookies([{ name: "who", value: "nora", url: "http://localhost" }]);
  const headers: Record<string, string>[] = [];
  const answers = [{ json: { a: "<img src=x>" } }, { status: 503, body: "" }, undefined];
  await page.route("http://localhost:9/tides", async (route) => {
    headers.push(await route.request().allHeaders());
    const next = answers.shift();
    if (!next) return route.abort();
    return route.fulfill({ ...next, headers: { "access-control-allow-origin": "*" } });
  });
  const output = page.locator(".responseOutput");
  const send = () => press(page, "Send");
  await send();
  await expect.poll(() => page.locator(":focus").getAttribute("aria-label")).toBe("Address");
  await page.getByLabel("Address").fill("http://localhost:9/tides");
  for (const [place, value] of ["text/plain", "application/json"].entries()) {
    await press(page, "Add header");
    await page.locator(".headerInput").nth(place).fill("Accept");
    await page.locator(".headerValueInput").nth(place).fill(value);
  }
  await press(page, "Add header");
  await send();
  await output.getByText('"<img src=x>"').waitFor();
  expect(headers[0]).toMatchObject({ accept: "application/json" });
  expect(headers[0]).not.toHaveProperty("cookie");
  await send();
  await output.getByText("503").waitFor();
  expect(await output.textContent()).not.toContain("img");
  await send();
  await output.getByText("There is no answer").waitFor();
  expect(await output.textContent()).not.toContain("503");
  takeProblems(page);
  await network.close();
});
