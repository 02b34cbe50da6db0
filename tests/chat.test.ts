/** The chat's package isn't part of the application. A small element in its place shows that the two understand each other. */
import { expect, test } from "vitest";
import { newPage } from "./browser";
import { Finger } from "./finger";
import { openNetwork } from "./network";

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
      window.chatCore = core;
      window.chatElement = this;
      window.chatKey = this.privatekey.length;
      this.link(core);
    }
  });
`;

test.each([{}, { touch: true }])("a chat that is there comes over the application and goes: %o", async (look) => {
  const network = await openNetwork("product");
  const { page, problems } = await newPage(look);
  await page.addInitScript(() => {
    let config = {};
    // The deployment says so
    Object.defineProperty(globalThis, "project_config", {
      get: () => ({ ...config, chat: true }),
      set(value: object) {
        config = value;
      },
      configurable: true,
    });
  });
  await page.route(/chat\/zudoro-zazerev/, (route) => route.fulfill({ contentType: "text/javascript", body: ELEMENT }));
  await page.goto(`${network.address}authorization`);
  const phrase = network.world.people.find(({ name }) => name === "Nora Vance")?.phrase ?? "";
  await page.getByLabel("Your Private Login Key").fill(phrase);
  await page.getByRole("button", { name: "Sign In", exact: true }).click();
  const chat = page.locator("zudoro-zazerev");
  await chat.waitFor({ state: "attached" });
  const { core, key } = await page.evaluate(() => {
    const { chatKey, chatCore } = window as unknown as { chatKey: number; chatCore: { apptochat(link: string): void } };
    chatCore.apptochat("/rooms");
    return { key: chatKey, core: typeof chatCore.apptochat };
  });
  expect([core, key]).toEqual(["function", 64]);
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
