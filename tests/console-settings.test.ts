/** A server's settings under accidents: nothing reaches another server, and what nobody has answered is neither done nor forgotten. */
import { createServer } from "node:net";
import type { Page, Request } from "playwright-core";
import { expect, test } from "vitest";
import type { ProxyServer } from "../localnet/proxy/server";
import { ECPair } from "../src/chain/ecpair";
import { takeProblems, type PageOptions } from "./browser";
import { ownComputer } from "./desktop";
import { openNetwork, personCalled, signInByForm } from "./network";
import { openAs } from "./signed-in";

const press = (page: Page, name: string | RegExp) => page.getByRole("button", { name }).first().click();
const field = (page: Page, name: string) => page.getByRole("textbox", { name: new RegExp(`^${name}`) });
const settingsOf = (page: Page, proxy: ProxyServer) =>
  page.getByRole("heading", { name: new RegExp(`^Settings of .*:${proxy.port}$`) }).waitFor();

async function openConsole(proxies = 1, options: PageOptions = {}) {
  const network = await openNetwork("samples", { proxies });
  const page = await openAs("Nora Vance", network, "system16", options);
  await page.getByRole("heading", { name: /^Settings of/ }).waitFor();
  const port = await page.evaluate(() => window.app.api.get.current()?.port);
  const [first = network.proxy, second = network.proxy] = network.proxies.toSorted(
    (one, other) => Number(other.port === port) - Number(one.port === port),
  );
  const sent: { readonly port: number; readonly words: string }[] = [];
  page.on("request", (request) => {
    sent.push({ port: Number(new URL(request.url()).port), words: `${request.url()} ${request.postData() ?? ""}` });
  });
  /** The ports of the servers that got these words, once for each request. */
  const receivers = (words: string) => sent.filter((one) => one.words.includes(words)).map((one) => one.port);
  return { network, page, first, second, receivers };
}

test("changes wait for their own server, whichever is watched meanwhile", async () => {
  const { network, page, first, second } = await openConsole(2);
  const watch = async (proxy: ProxyServer) => {
    await press(page, "Watch another");
    await press(page, new RegExp(`:${proxy.port}`));
    await settingsOf(page, proxy);
  };
  await field(page, "Domain").fill("pearl.example");
  await page.getByLabel("Captcha with hexagons").click();
  await watch(second);
  expect(await field(page, "Domain").inputValue()).toBe("");
  await field(page, "Domain").fill("reef.example");
  await press(page, /^Save on/);
  await expect.poll(() => second.memory.now.domain).toBe("reef.example");
  expect(first.memory.now.domain).toBe("");
  await watch(first);
  await page.getByText("2 changes wait").waitFor();
  await press(page, /^Save on/);
  await page.getByText("2 changes wait").waitFor({ state: "detached" });
  expect([first, second].map(({ memory }) => memory.now.domain)).toEqual(["pearl.example", "reef.example"]);
  await network.close();
});

test("whoever hears no answer sees what was saved, and nothing is sent again by itself", async () => {
  const { network, page, first, receivers } = await openConsole();
  const save = async (fault: Parameters<typeof first.faults.next>[1], news: RegExp) => {
    first.faults.next("set.server.settings", fault);
    await press(page, /^Save on/);
    await page.getByText(news).last().waitFor();
    await expect.poll(() => page.getByRole("button", { name: /^Save on/, disabled: true }).count()).toBe(0);
  };
  await field(page, "Domain").fill("pearl.example");
  await save({ accept: true, lose: true }, /hasn't answered/);
  await page.getByText("1 change waits").waitFor({ state: "detached" });
  expect(await field(page, "Domain").inputValue()).toBe("pearl.example");

  await field(page, "Domain").fill("reef.example");
  await save({ lose: true }, /hasn't answered/);
  await page.getByText("1 change waits").waitFor();
  await save({ refuse: "error" }, /Something went wrong/);
  await page.getByText("1 change waits").waitFor();
  expect(first.memory.now.domain).toBe("pearl.example");
  expect(receivers("set.server.settings")).toHaveLength(3);
  takeProblems(page);
  await network.close();
});

test("a server that moves to another port is found there by all who watch it, whether its answer comes or not", async () => {
  const { network, page, first, receivers } = await openConsole();
  const other = await openAs("Wren Okafor", network, "system16");
  await settingsOf(other, first);
  await field(page, "HTTPS port").fill("0");
  await press(page, /^Save on/);
  await page.getByText("A port is a whole number").waitFor();
  expect(receivers("set.server.settings")).toEqual([]);
  for (const fault of [{}, { accept: true, lose: true }]) {
    const port = await freePort();
    await field(page, "HTTPS port").fill(String(port));
    first.faults.next("set.server.settings", fault);
    await press(page, /^Save on/);
    await press(page, "Yes");
    await expect.poll(() => first.port).toBe(port);
    for (const one of [page, other]) await settingsOf(one, first);
    await page.getByText("1 change waits").waitFor({ state: "detached" });
  }
  await field(page, "Domain").fill("pearl.example");
  await press(page, /^Save on/);
  await expect.poll(() => first.memory.now.domain).toBe("pearl.example");
  expect(receivers("pearl.example")).toEqual([first.port]);
  takeProblems(page);
  await network.close();
});

test("keys and passwords stand in one request each, and nowhere else", async () => {
  const { network, page, first, receivers } = await openConsole();
  const logged: string[] = [];
  page.on("console", (message) => logged.push(message.text()));
  const pem = (name: string, words: string) => ({ name, mimeType: "text/plain", buffer: Buffer.from(words) });
  const [key, password] = ["certificate-key-of-nobody", "certificate password"];
  await press(page, "Certificate: Replace");
  await page.getByLabel("Certificate", { exact: true }).setInputFiles(pem("reef.pem", "reef"));
  await page.getByLabel("Certificate Key").setInputFiles(pem("key.pem", key));
  await page.getByLabel("Password", { exact: true }).fill(password);
  await press(page, "Accept");
  await press(page, /^Save on/);
  await press(page, "Yes");
  await expect.poll(() => first.memory.now.certificate).toBe("reef.pem");

  const setKey = async (words: string) => {
    await field(page, "Private Key").fill(words);
    await press(page, "Accept");
  };
  const { phrase = "", privateKey } = personCalled("Nora Vance", network);
  await press(page, "Set key: registration");
  await setKey(phrase);
  await page.getByText("This is no key in WIF format").waitFor();
  // Some servers repeat in an error what they got
  const wif = ECPair.fromPrivateKey(Uint8Array.from(privateKey)).toWIF();
  first.faults.next("set.wallet.setkey", { refuse: `Invalid key: ${wif}` });
  await setKey(wif);
  await page.getByText("Something went wrong").waitFor();

  const { port } = first;
  expect([key, password, wif, phrase].map((words) => receivers(words).length)).toEqual([0, 1, 1, 0]);
  expect(receivers(Buffer.from(key).toString("base64"))).toEqual([port]);
  const left = await page.evaluate(() => {
    const stored = [localStorage, sessionStorage].map((storage) => JSON.stringify(storage));
    return [document.documentElement.outerHTML, location.href, ...stored].join("\n");
  });
  for (const secret of [Buffer.from(key).toString("base64"), password, wif])
    expect([left, ...logged].filter((words) => words.includes(secret))).toEqual([]);
  takeProblems(page);
  await network.close();
});

test("a double press on a gift to the server's wallet gives 1 ZELT, to the address that the question names", async () => {
  const { network, page } = await openConsole(1, { heeds: true });
  const { address } = personCalled("Nora Vance", network);
  const wallet = network.proxy.memory.now.wallet.addresses.at(-1) ?? "";
  await page.getByRole("button", { name: "Send 1 ZELT: registration" }).dblclick();
  await page.getByRole("alertdialog").getByText(wallet).waitFor();
  const yes = page.getByRole("button", { name: "Yes" });
  await expect.poll(() => yes.getAttribute("aria-disabled")).toBeNull();
  await yes.dblclick();
  await page.getByText("Zeltcoins sent to address").waitFor();
  network.world.chain.mine();
  expect(network.world.chain.transfers(address, wallet, 0)).toMatchObject([{ amount: 100_000_000 }]);
  await network.close();
});

test("what somebody adds or removes stands there at once, and all of a long list can be copied", async () => {
  const { network, page, first } = await openConsole(1, { permissions: ["clipboard-read", "clipboard-write"] });
  const [marta, edda] = ["Marta Lindqvist", "Edda Holm"].map((name) => personCalled(name, network).address);
  const admins = page.getByRole("list", { name: "Administrators" });
  await press(page, "Add Admin to Proxy");
  await field(page, "Admin address").fill("bread");
  await press(page, "Accept");
  await page.getByText("Address is not valid").waitFor();
  await field(page, "Admin address").fill(marta ?? "");
  await press(page, "Accept");
  await admins.getByText("Marta Lindqvist").waitFor();
  await press(page, "Remove Marta Lindqvist");
  await press(page, "Yes");
  await admins.getByText("Marta Lindqvist").waitFor({ state: "detached" });

  // More than anybody sees of them
  const many = network.world.people.map(({ address }) => address);
  await page.locator("summary", { hasText: "Bots" }).click();
  await press(page, "Add many");
  await field(page, "Bots addresses").fill(`${many.join("\n")}\nbread ${marta}\n`);
  await press(page, "Accept");
  const bots = page.getByRole("list", { name: "Bots" });
  await bots.getByText("Edda Holm").waitFor();
  expect(await bots.getByRole("listitem").count()).toBeLessThan(60);
  await press(page, "Remove Edda Holm");
  await press(page, "Yes");
  await bots.getByText("Edda Holm").waitFor({ state: "detached" });
  await press(page, "Copy all");
  const left = [...many, marta].filter((address) => address !== edda);
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe(left.join("\r\n"));
  expect(first.memory.now.bots).toEqual(left);
  await network.close();
});

test("a list shows what the server has, whether its answer was lost or came while another one was watched", async () => {
  const { network, page, first, second } = await openConsole(2);
  const [marta, edda] = ["Marta Lindqvist", "Edda Holm"].map((name) => personCalled(name, network).address);
  const bots = page.locator("details", { hasText: "Bots" });
  const isCounted = (count: number) => expect.poll(() => bots.locator("summary .note").textContent()).toBe(`${count}`);
  const add = async (address = "") => {
    await bots.getByRole("button", { name: "Add", exact: true }).click();
    await field(page, "Bot address").fill(address);
    await press(page, "Accept");
  };
  await bots.locator("summary").click();
  first.faults.next("bots.add", { accept: true, lose: true });
  await add(marta);
  await isCounted(1);

  let release = () => {};
  const released = new Promise<void>((resolve) => (release = resolve));
  const adds = (request: Request) => request.postData()?.includes("bots.add") === true;
  await page.route("**/manage", async (route) => {
    if (adds(route.request())) await released;
    await route.continue();
  });
  // It is signed first, and leaves a while after the press
  const sent = page.waitForRequest(adds);
  await add(edda);
  await sent;
  for (const proxy of [second, first]) {
    await press(page, "Watch another");
    await press(page, new RegExp(`:${proxy.port}`));
    await settingsOf(page, proxy);
  }
  await isCounted(1);
  release();
  await isCounted(2);
  takeProblems(page);
  await network.close();
});

test("a double press gives a command once, and the keyboard goes on where a change was taken back or saved", async () => {
  const { network, page, receivers } = await openConsole();
  await page.getByRole("button", { name: "Apply key: registration" }).dblclick();
  await field(page, "Domain").fill("pearl.example");
  const settings = page.getByRole("region", { name: /^Settings of/ });
  const isThere = () => settings.evaluate((el) => el === document.activeElement);
  await page.getByRole("button", { name: "Drop the change: Domain" }).press("Enter");
  await expect.poll(isThere).toBe(true);
  await field(page, "Domain").fill("pearl.example");
  await page.getByRole("button", { name: /^Save on/ }).press("Enter");
  await expect.poll(isThere).toBe(true);
  expect(receivers("set.wallet.apply")).toHaveLength(1);
  await network.close();
});

test("the desktop's shell hears only of its own proxy's Tor, and once that has accepted", async () => {
  const network = await openNetwork("product", { ownProxy: true });
  const { address, page } = await (await ownComputer(network))();
  await page.goto(`${address}authorization`);
  await signInByForm(page, "Nora Vance", { ...network, address });
  const told: string[] = [];
  page.on("websocket", (line) =>
    line.on("framesent", ({ payload }) => {
      // At its start the application tells what holds for the server that it uses
      if (/electron-toggle-proxy.*"direct":true/.test(String(payload))) told.push(String(payload));
    }),
  );
  await page.goto(`${address}system16`);
  const save = async (server: RegExp, mode: string) => {
    await press(page, "Watch another");
    await page.getByRole("dialog").getByRole("button", { name: server }).first().click();
    await page.getByRole("heading", { name: new RegExp(`^Settings of ${server.source}`) }).waitFor();
    told.length = 0;
    await page.getByText(mode, { exact: true }).click();
    await press(page, /^Save on/);
    await press(page, "Yes");
  };
  const isSaved = () => page.getByText("1 change waits").waitFor({ state: "detached" });
  await save(/Desktop proxy/, "Always");
  await isSaved();
  expect(network.ownProxy?.memory.now.tor.mode).toBe("always");
  expect(told).toEqual([expect.stringContaining("always")]);
  await save(/http:/, "If needed");
  await isSaved();
  expect(network.proxy.memory.now.tor.mode).toBe("auto");
  expect(told).toEqual([]);
  network.ownProxy?.faults.next("set.server.settings", { refuse: "error" });
  await save(/Desktop proxy/, "Never");
  await page.getByText("Something went wrong").waitFor();
  expect(told).toEqual([]);
  await network.close();
});

/** Low enough to be written into the field. Browsers refuse to call some ports below these, such as 5060 and 6000. */
async function freePort(): Promise<number> {
  for (;;) {
    const port = 9000 + Math.floor(Math.random() * 1000);
    const server = createServer();
    const isFree = await new Promise<boolean>((resolve) => {
      server.once("error", () => resolve(false));
      server.listen(port, "127.0.0.1", () => resolve(true));
    });
    if (!isFree) continue;
    await new Promise((resolve) => server.close(resolve));
    return port;
  }
}
