/** The chat's package isn't part of the application. A small element in its place shows that the two understand each other. */
import { expect, onTestFinished, test } from "vitest";
import type { Network } from "../localnet/network";
import type { Chat } from "../src/platform/chat/chat";
import { holdRequests, newPage } from "./browser";
import { Finger } from "./finger";
import { openNetwork, personCalled } from "./network";

/** A page that can't be scrolled. */
const HELD = ':root[style*="overflow: hidden"]';

/** Does what the package does first: it says that it is ready. */
const ELEMENT = `
  customElements.define("zudoro-zazerev", class extends HTMLElement {
    connectedCallback() {
      const calls = (window.chatCalls = []);
      const note = (name) => (...values) => void calls.push([name, ...values]);
      const names = ["update", "hideInParent", "hideOptimization", "externalLink", "gotoRoute", "gopage", "connect", "destroyExternalLink"];
      const core = Object.fromEntries(names.map((name) => [name, note(name)]));
      core.externalLink = (bridge) => (window.chatBridge = bridge);
      core.connect = async (address) => note("connect")(address);
      core.getNotificationsCount = () => 3;
      core.isactive = () => true;
      // Settles when the person has chosen a room
      core.share = () => new Promise((resolve) => this.parentElement.addEventListener("click", resolve, { once: true }));
      core.mtrx = { shareInChat: async (room, { urls }) => note("shareInChat")(room, ...urls) };
      window.startCalls?.(this.getCallsOptions());
      window.chatCore = core;
      window.chatElement = this;
      window.chatKey = this.privatekey.length;
      this.link(core);
    }
  });
`;

interface ChatWindow {
  readonly chatBridge: Chat;
  readonly chatCalls: readonly (readonly unknown[])[];
}

/** Nora, signed in on a site that has the chat. Without `callsFile` the package for calls is missing there. */
async function openChat(network: Network, { look = {}, calls = false, callsFile = "" }) {
  const { page, problems } = await newPage(look);
  // A page that stands on would go on asking its network's ports, which a later test's servers may have
  onTestFinished(() => page.context().close());
  await page.addInitScript((hasCalls) => {
    let config = {};
    // The deployment says so
    Object.defineProperty(globalThis, "project_config", {
      get: () => ({ ...config, chat: true, calls: hasCalls }),
      set(value: object) {
        config = value;
      },
      configurable: true,
    });
  }, calls);
  const contentType = "text/javascript";
  await page.route(/chat\/zudoro-zazerev/, (route) => route.fulfill({ contentType, body: ELEMENT }));
  await page.route(/chat\/corvellaCalls/, (route) =>
    route.fulfill(callsFile ? { contentType, body: callsFile } : { status: 404 }),
  );
  await page.goto(`${network.address}authorization`);
  await page.getByLabel("Your Private Login Key").fill(personCalled("Nora Vance", network).phrase ?? "");
  await page.getByRole("button", { name: "Sign In", exact: true }).click();
  await page.locator("zudoro-zazerev").waitFor({ state: "attached" });
  // Windows close when the page changes after the sign-in, and on phones the chat does, too
  await page.locator(".feed .share_common").first().waitFor();
  return { page, problems };
}

test.each([{}, { touch: true }])("a chat that is there comes over the application and goes: %o", async (look) => {
  const network = await openNetwork("product");
  const { page, problems } = await openChat(network, { look });
  const { core, key } = await page.evaluate(() => {
    const { chatKey, chatCore } = window as unknown as { chatKey: number; chatCore: { apptochat(link: string): void } };
    chatCore.apptochat("/rooms");
    return { key: chatKey, core: typeof chatCore.apptochat };
  });
  expect([core, key]).toEqual(["function", 64]);
  expect(await page.locator("zudoro-zazerev").getAttribute("device")).toMatch(/^[\da-f]{32}$/);
  await page.locator(".chat.active").waitFor({ state: "attached" });
  expect(await page.content()).not.toMatch(/privatekey/);
  // Whoever makes the window wider meanwhile finds a page that scrolls
  const { height = 0 } = page.viewportSize() ?? {};
  const call = (name: "apptochat" | "backtoapp") =>
    page.evaluate((one) => (window as unknown as { chatCore: Record<string, () => void> }).chatCore[one]?.(), name);
  if (!("touch" in look)) {
    await call("backtoapp");
    await page.setViewportSize({ width: 390, height });
    await page.locator(":root:not(.wide)").waitFor();
    await call("apptochat");
    await page.locator(HELD).waitFor();
    await page.setViewportSize({ width: 1280, height });
    await page.locator(":root.wide").waitFor();
    await call("backtoapp");
    await page.locator(HELD).waitFor({ state: "detached" });
    await call("apptochat");
  }
  if ("touch" in look) {
    const finger = new Finger(page);
    await finger.press(".chat");
    await finger.move(-200, 0);
    await finger.lift();
    await page.locator(".chat.active").waitFor({ state: "detached" });
  }
  await page.evaluate(() => {
    const { chatCore } = window as unknown as { chatCore: { backtoapp(link: string): void } };
    chatCore.backtoapp("index?s=abc");
  });
  await page.waitForURL(/post\?s=abc/);
  expect(await page.locator(".chat.active").count()).toBe(0);
  // Whoever has left is not followed by a chat that was slower
  const left = await page.evaluate(() => {
    const { chatBridge, chatCore, chatElement } = window as unknown as {
      chatBridge: { core?: object; destroy(): void };
      chatCore: object;
      chatElement: { link(core: object): void };
    };
    chatBridge.destroy();
    chatElement.link(chatCore);
    return chatBridge.core === undefined;
  });
  expect(left).toBe(true);
  expect(problems).toEqual([]);
  await network.close();
});

test.each([{}, { touch: true }])("the chat comes above the window in which it was asked for: %o", async (look) => {
  const network = await openNetwork("product");
  const { page, problems } = await openChat(network, { look });
  await page.locator(".feed .share_common").first().getByRole("button", { name: "Share" }).click();
  const send = () => page.getByRole("button", { name: "Send in the chat" }).click();
  await send();
  if ("touch" in look) {
    // A step back leads to that window
    await page.locator(".chat.active").waitFor();
    await page.goBack();
    await send();
  }
  await page.locator(".chat").click();
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await page.evaluate(() => {
    const { chatBridge } = window as unknown as ChatWindow;
    chatBridge.core?.backtoapp?.();
    void chatBridge.startchat?.("PNora");
  });
  await page.locator(".chat").click();
  expect(problems).toEqual([]);
  await network.close();
});

/** Draws who calls. */
const CALLS = `
  window.startCalls = async ({ el, parameters }) => {
    const address = document.querySelector("zudoro-zazerev").getAttribute("address");
    const hex = [...address].map((letter) => letter.charCodeAt(0).toString(16)).join("");
    const { name } = await parameters.getUserInfo("@" + hex + ":chat.example");
    el.textContent = name + " calls";
  };
`;

test.each([
  ["on where the site has them", true, CALLS, "true"],
  ["off where it doesn't say so", false, CALLS, ""],
  ["off where their file is missing", true, "", ""],
])("calls are %s", async (_, calls, callsFile, told) => {
  const network = await openNetwork("product");
  const { page, problems } = await openChat(network, { calls, callsFile });
  const chat = page.locator("zudoro-zazerev");
  expect(await chat.getAttribute("iscallsenabled")).toBe(told);
  const found = await chat.evaluate((element) => ["getCallsOptions" in element, "startCalls" in window]);
  expect(found).toEqual([told !== "", told !== ""]);
  if (told) await page.locator("#corvellaCalls", { hasText: "Nora Vance calls" }).waitFor({ state: "attached" });
  expect(problems).toEqual([]);
  await network.close();
});

test.each([{}, { touch: true }])("what is paid from a room is posted there, once it is sent: %o", async (look) => {
  const network = await openNetwork("product");
  const { page, problems } = await openChat(network, { look });
  const marta = personCalled("Marta Lindqvist", network).address;
  const dialog = page.getByRole("dialog");
  const send = dialog.getByRole("button", { name: /^Send/ });
  const posted = () =>
    page.evaluate(() =>
      (window as unknown as ChatWindow).chatCalls.filter(([name]) => name === "shareInChat").map(([, ...rest]) => rest),
    );
  const open = (name: "donate" | "send", room: { roomid: string; share?: boolean; receiver?: string }) =>
    page.evaluate(
      ([opener, wish]) => {
        const { chatBridge } = window as unknown as ChatWindow;
        chatBridge.apptochat?.();
        void chatBridge.wallet[opener](wish);
      },
      [name, { receiver: marta, address: personCalled("Wren Okafor", network).address, amount: 2, ...room }] as const,
    );
  // On phones its screen ends only when it has slid away
  const gone = () => page.locator(".wnd").waitFor({ state: "detached" });
  const workedOut = () => expect.poll(() => dialog.textContent()).toMatch(/Fee0\.00\d+ ZELTArrives0\.99/);

  // A "no" is posted nowhere, and a double press once
  await open("donate", { roomid: "!gift" });
  await workedOut();
  network.proxy.faults.next("sendrawtransaction", { refuse: 29 });
  await send.click();
  await page.getByText("You have reached your limit").waitFor();
  expect(await posted()).toEqual([]);
  await send.dblclick();
  await gone();
  const gift = ["!gift", expect.stringMatching(/^corvella:\/\/i\?stx=[\da-f]{64}&node=[\w.]+:\d+/)];
  expect(await posted()).toEqual([gift]);

  // The coins go though the window was closed before the answer
  await open("send", { roomid: "!bill" });
  await dialog.getByRole("button", { name: "Next", exact: true }).click();
  const answer = await holdRequests(page, /sendrawtransaction/);
  const sending = page.waitForRequest(/sendrawtransaction/);
  await send.click();
  await sending;
  await dialog.getByRole("button", { name: "Close" }).click();
  await gone();
  answer();
  const bill = ["!bill", expect.stringMatching(/^corvella:\/\/i\?stx=[\da-f]{64}$/)];
  await expect.poll(posted).toEqual([gift, bill]);

  // The next window tells of that payment, which is none of its room's
  await open("send", { roomid: "!other" });
  await dialog.getByText("Transaction sent successfully").waitFor();
  await dialog.getByRole("button", { name: "Close" }).click();
  await gone();

  await open("donate", { roomid: "!quiet", share: false, receiver: personCalled("Priya Raman", network).address });
  await workedOut();
  await send.click();
  await gone();
  expect(await posted()).toEqual([gift, bill]);

  // And though it was closed during a break of the line
  await open("donate", { roomid: "!late", receiver: personCalled("Tilda Brimm", network).address });
  await workedOut();
  const line = /sendrawtransaction/;
  await page.route(line, (route) => route.abort());
  await send.click();
  await dialog.getByText("may have arrived").waitFor();
  await dialog.getByRole("button", { name: "Close" }).first().click();
  await gone();
  await page.evaluate(() => (window as unknown as ChatWindow).chatBridge.core?.backtoapp?.());
  await page.unroute(line);
  await page.evaluate(() => dispatchEvent(new Event("online")));
  await expect.poll(posted).toEqual([gift, bill, ["!late", gift[1]]]);
  // Whoever has left the chat isn't fetched back
  expect(await page.locator(".chat.active").count()).toBe(0);

  const link = String((await posted())[0]?.[1]);
  await page.evaluate((href) => (window as unknown as ChatWindow).chatBridge.core?.backtoapp?.(href), link);
  await page.waitForURL(/stx=/);
  await expect
    .poll(() => page.getByRole("main").textContent())
    .toMatch(/1\.00 ZELT\s*From\s*Nora Vance\s*To\s*Marta Lindqvist/);
  expect(problems).toEqual([]);
  await network.close();
});
