/** Becoming somebody: from an empty browser to the first own post. Nobody gets a second account, and nobody loses the words that open theirs. */
import type { Page } from "playwright-core";
import { expect, onTestFinished, test, vi } from "vitest";
import type { Act } from "../localnet/contract";
import type { Network } from "../localnet/network";
import { Chance } from "../localnet/people/chance";
import { addressOf, keysOf } from "../src/identity/keys";
import { holdRequests, openPage } from "./browser";
import { openNetwork } from "./network";

/** The button that each step goes on with. */
const WAYS_ON: Readonly<Record<string, string>> = {
  settings: "Continue",
  phrase: "I have written them down",
  bloggers: "Next",
  welcome: "Continue",
};

/** So many come at once: what a first act leaves of its coin rests for fifteen of them. */
const BLOCKS = 5;
/** Milliseconds. */
const DAY = 86_400_000;

/** Ends after the pages: one that still stands would report the end of its connection. */
async function openSite(options?: Parameters<typeof openNetwork>[1]): Promise<Network> {
  const network = await openNetwork("product", options);
  onTestFinished(() => network.close());
  return network;
}

/** What happens on the chain from now on. */
function listenTo({ world }: Network): Act[] {
  const acts: Act[] = [];
  world.chain.listeners.act.add((act, height) => {
    if (height === undefined) acts.push(act);
  });
  return acts;
}

async function beCalled(page: Page, name: string): Promise<void> {
  await page.getByRole("textbox", { name: "Nickname" }).fill(name);
  await page.getByRole("button", { name: "Continue" }).click();
}

async function readWords(page: Page): Promise<string> {
  const words = await page.locator(".phrase li").allTextContents();
  return words.map((word) => word.trim()).join(" ");
}

/** Blocks come, and the page looks for them sooner than by itself, until it is so. */
async function passTime(page: Page, { world }: Network, isSo: () => boolean | Promise<boolean>): Promise<void> {
  await expect
    .poll(
      async () => {
        world.chain.mine(BLOCKS);
        await page.clock.fastForward(20_000);
        return isSo();
      },
      { interval: 500, timeout: 60_000 },
    )
    .toBe(true);
}

/** The local proxy's pictures carry their word as text, and tiles how far they were turned. */
async function solve(page: Page, kind: "text" | "hexagons"): Promise<void> {
  const field = page.getByRole("textbox", { name: "Enter words" });
  if (kind === "text") {
    await field.fill("nonsense");
    await field.press("Enter");
    await page.getByText("The words don't match").waitFor();
    await field.fill((await page.locator(".captcha-word text").allTextContents()).join(""));
    return field.press("Enter");
  }
  const tiles = page.getByRole("button", { name: /Turn piece/ });
  const drawings = await tiles.evaluateAll((all) =>
    all.map((tile) =>
      atob(/base64,([^"]+)/.exec((tile as HTMLElement).style.getPropertyValue("--data-image"))?.[1] ?? ""),
    ),
  );
  await field.fill(/>(\w+)<\/text>/.exec(drawings[0] ?? "")?.[1] ?? "");
  await page.getByRole("button", { name: "Next" }).last().tap();
  await page.getByText("Captcha segments must be rotated").waitFor();
  for (const [place, drawing] of drawings.entries())
    for (let turns = Number(/rotate\(-(\d+)/.exec(drawing)?.[1]) / 90; turns > 0; turns -= 1)
      await tiles.nth(place).tap();
  await page.getByRole("button", { name: "Next" }).last().tap();
}

test.each([
  { captchas: "text", touch: false },
  { captchas: "hexagons", touch: true },
] as const)("a visitor's stars are given once they are somebody: $captchas", async ({ captchas, touch }) => {
  const network = await openSite({ captchas });
  const acts = listenTo(network);
  const page = await openPage("about:blank", { touch });
  await page.clock.install();
  await page.goto(network.address);
  await page.locator(".feed article").first().getByRole("button", { name: "5 stars" }).click();
  await page.getByText("To perform the action you must register or log in").waitFor();
  await beCalled(page, "Nora Vance");
  await page.getByText("Only the letters a to z").waitFor();
  const { records } = network.world;
  const answer = records.answer.bind(records);
  const spy = vi.spyOn(records, "answer");
  spy.mockImplementation((method, [first, ...more]) =>
    answer(method, [method === "getuseraddress" && first === "pebble" ? "Nora Vance" : first, ...more]),
  );
  await beCalled(page, "pebble");
  const isTaken = page.getByText("This username is taken");
  await isTaken.first().waitFor();
  await page.waitForFunction(() => document.activeElement?.id.endsWith("-name"));
  spy.mockRestore();
  await beCalled(page, `pebble_${captchas}`);

  await page.locator(".phrase").waitFor();
  expect(await isTaken.count()).toBe(0);
  const phrase = await readWords(page);
  expect(await page.content()).not.toContain(phrase);
  // A browser that translates the page would change them
  expect(await page.locator(".phrase").getAttribute("translate")).toBe("no");
  // Nothing covers them while they are written down, also when it takes long to find out who gives coins
  const release = await holdRequests(page, /\/info\b/);
  const asked = page.waitForRequest(/\/info\b/);
  await page.clock.runFor(8000);
  await asked;
  expect(await page.locator("#globalpreloader").isVisible()).toBe(false);
  release();
  expect(await page.getByText("Are you a person?").count()).toBe(0);
  // The next step may take long: until then nothing may look as if the words were lost
  const goOn = await holdRequests(page, /getuserprofile/);
  await page.getByRole("button", { name: "I have written them down" }).click();
  await page.getByRole("button", { name: "I have written them down", disabled: true }).waitFor();
  expect(await readWords(page)).toBe(phrase);
  goOn();
  await page.getByText("Are you a person?").waitFor();
  await solve(page, captchas);
  await page.getByRole("button", { name: "Follow: Tilda Brimm" }).click();
  await page.getByRole("button", { name: "Next" }).click();
  await page.getByRole("button", { name: "Continue" }).click();

  if (!touch) {
    await page.getByRole("button", { name: "What's new?" }).click();
    await page.getByRole("textbox", { name: "What's new?" }).fill("Ink on my first page #river");
    await page.getByRole("button", { name: "Post", exact: true }).click();
    await page.locator(".feed article").filter({ hasText: "Ink on my first page" }).waitFor();
  }
  const pair = await keysOf(phrase);
  const me = pair && addressOf(pair.publicKey);
  const wanted = ["userInfo", "upvoteShare", "subscribePrivate", ...(touch ? [] : ["share"])].toSorted();
  const done = () => acts.flatMap(({ author, tag }) => (author === me ? tag : [])).toSorted();
  await passTime(page, network, () => done().length >= wanted.length);
  expect([done(), network.payments.get(me ?? "")]).toEqual([wanted, 1]);
});

test("who closes whatever asks can go on later, and a name that somebody else got costs only the name", async () => {
  const network = await openSite({ captchas: "text" });
  const acts = listenTo(network);
  const page = await openPage("about:blank");
  await page.clock.install();
  await page.goto(network.address);
  await page.locator(".feed article").first().getByRole("button", { name: "5 stars" }).click();
  await page.getByRole("textbox", { name: "About myself" }).fill("Small stones");
  await beCalled(page, "pebble_taken");
  await page.locator(".phrase").waitFor();
  const phrase = await readWords(page);
  await page.getByRole("button", { name: "Close" }).click();

  await page.getByRole("button", { name: "Save the key" }).click();
  await expect.poll(() => readWords(page)).toBe(phrase);
  // Nobody can have read them sooner
  await page.clock.fastForward(2000);
  await page.getByRole("button", { name: "I saved my key" }).click();
  const captcha = page.getByRole("dialog", { name: "Are you a person?" });
  await captcha.getByRole("button", { name: "Close" }).click();
  await page.clock.runFor(10_000);
  expect(await captcha.count()).toBe(0);
  await page.getByRole("button", { name: /registration process has not started/ }).click();
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 18 });
  await solve(page, "text");

  const other = page.getByRole("dialog", { name: "Edit profile" });
  await passTime(page, network, () => other.isVisible());
  expect(await other.getByRole("textbox", { name: "About myself" }).inputValue()).toBe("Small stones");
  await other.getByRole("textbox", { name: "Nickname" }).fill("pebble_free");
  await other.getByRole("button", { name: "Save" }).click();
  await passTime(page, network, () => acts.some(({ tag }) => tag === "userInfo"));
  expect(acts.find(({ tag }) => tag === "userInfo")?.record).toMatchObject({ n: "pebble_free" });
});

test("on a full device nobody goes on without their words, and each start tries to keep them", async () => {
  const network = await openSite();
  const page = await openPage("about:blank");
  await page.addInitScript(() => {
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = function (key, value) {
      const room = sessionStorage.getItem("room");
      const fits = value.length < 100 || room === "enough" || (room === "some" && key !== "mnemonic");
      if (this === localStorage && !fits) throw new DOMException("Full", "QuotaExceededError");
      setItem.call(this, key, value);
    };
  });
  const leave = (room: string) => page.evaluate((value) => sessionStorage.setItem("room", value), room);
  const isKept = () => page.evaluate(() => Boolean(localStorage.getItem("mnemonic")));
  const later = page.getByRole("button", { name: "Later" });
  await page.goto(`${network.address}registration`);
  await beCalled(page, "pebble_full");
  const note = page.getByText("This device can't keep your key");
  await note.waitFor();
  // Else the name still finds room
  await page.getByText("this device has no room left").first().waitFor();
  await leave("some");
  await page.getByRole("button", { name: "Continue" }).click();
  await page.locator(".phrase").waitFor();
  expect([await isKept(), await later.count(), await note.count()]).toEqual([false, 0, 1]);
  await leave("enough");
  await page.reload();
  await later.waitFor();
  expect(await isKept()).toBe(true);

  // Whoever sends them a link to this page learns nothing from what it shows
  await page.goto(`${network.address}page404`);
  await page.goto(`${network.address}registration`);
  await page.getByRole("button", { name: "Yes" }).waitFor();
  expect(await page.locator(".phrase").count()).toBe(0);
  await page.getByRole("button", { name: "Yes" }).click();
  await page.locator(".phrase").waitFor();
});

test("who signs in while the new name is still being looked up keeps the old one", async () => {
  const network = await openSite();
  const acts = listenTo(network);
  const nora = network.world.people.find(({ name }) => name === "Nora Vance");
  const page = await openPage(`${network.address}registration`);
  const release = await holdRequests(page, /getuseraddress/);
  await beCalled(page, "pebble_hurry");
  await page.getByRole("button", { name: "Already a Member? Sign In" }).click();
  await page.getByLabel("Your Private Login Key").fill(nora?.phrase ?? "");
  await page.getByRole("button", { name: "Sign In", exact: true }).click();
  await page.getByRole("button", { name: "Profile: Nora Vance" }).waitFor();
  const answered = page.waitForResponse(/getuseraddress/);
  release();
  await answered;
  await page.waitForTimeout(2000);
  expect(acts).toEqual([]);
});

test("whoever loads the page again at any moment has one account in the end, and always the same words", async () => {
  const chance = new Chance(process.env["SEED"] ?? "raven");
  const network = await openSite();
  const acts = listenTo(network);
  const page = await openPage("about:blank");
  await page.clock.install();
  await page.goto(`${network.address}registration`);
  const about = page.getByRole("textbox", { name: "About myself" });
  await about.fill("Small stones");
  await page.reload();
  await expect.poll(() => about.inputValue()).toBe("Small stones");
  const phrases = new Set<string>();
  const wizard = page.locator(".sign-up");
  const feed = page.locator(".feed article").first();
  for (let loads = 0; ;) {
    await wizard.or(feed).first().waitFor();
    if (await feed.isVisible()) break;
    // It may have made way for the feed since
    const [step] = await wizard.evaluateAll((all) => all.map((one) => one.getAttribute("step")));
    if (step === undefined) continue;
    const words = step === "phrase" ? await readWords(page) : "";
    // They may not stand there yet
    if (words) phrases.add(words);
    // What stands there may go at any moment
    const hurry = { timeout: 2000 };
    const name = page.getByRole("textbox", { name: "Nickname" });
    if (step === "settings") await name.fill("pebble_again", hurry).catch(() => {});
    await page
      .getByRole("button", { name: WAYS_ON[step ?? ""], exact: true })
      .click(hurry)
      .catch(() => {});
    const isLoadedAgain = loads < 6 && chance.number() < 0.7;
    await page.waitForTimeout(isLoadedAgain ? chance.between(0, 900) : 300);
    if (!isLoadedAgain) continue;
    loads += 1;
    await page.reload();
  }
  // Coins and name arrive while nobody looks
  const { address } = network;
  await page.goto("about:blank");
  network.world.chain.mine();
  await page.goto(address);
  await passTime(page, network, () => acts.some(({ tag }) => tag === "userInfo"));
  const pair = await keysOf([...phrases].join(" or "));
  const names = acts.filter(({ tag }) => tag === "userInfo").map(({ author }) => author);
  expect(names).toEqual([pair && addressOf(pair.publicKey)]);
  expect(new Set(acts.flatMap(({ payments }) => [...payments.keys()]))).toEqual(new Set(names));
});

test("two windows that sign up at once make one account, however slowly the device keeps its words", async () => {
  const network = await openSite();
  const page = await openPage("about:blank");
  await page.context().addInitScript(() => {
    const { encrypt } = SubtleCrypto.prototype;
    SubtleCrypto.prototype.encrypt = async function (...given) {
      await new Promise((resolve) => setTimeout(resolve, 1000));
      return encrypt.apply(this, given);
    };
  });
  const windows = [page, await page.context().newPage()];
  for (const one of windows) {
    await one.goto(`${network.address}registration`);
    await one.getByRole("textbox", { name: "Nickname" }).fill("pebble_twice");
  }
  const goOn = async (one: Page) => {
    // Without waiting for the button: who comes late is the other window's account already
    await one
      .getByRole("button", { name: "Continue" })
      .evaluateAll((all) => all.forEach((button) => (button as HTMLElement).click()));
    await one.getByRole("button", { name: "Wallet" }).waitFor();
  };
  await Promise.all(windows.map(goOn));
  const made = await page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith("needshowkey_")));
  expect(made).toHaveLength(1);
});

test.each([-1, 1])(
  "who has a clock that is %i day off becomes somebody, and hears at once what comes",
  async (days) => {
    const network = await openSite({ captchas: "text" });
    const acts = listenTo(network);
    const page = await openPage("about:blank");
    await page.clock.install({ time: Date.now() + days * DAY });
    await page.goto(`${network.address}registration`);
    await beCalled(page, "pebble_late");
    await page.getByRole("button", { name: "I have written them down" }).click();
    const captcha = page.getByRole("dialog", { name: "Are you a person?" });
    await captcha.getByRole("button", { name: "Close" }).click();
    await page.getByRole("button", { name: "Next" }).click();
    await page.getByText("you need to either solve the captcha").waitFor();
    await page.getByRole("button", { name: "Solve the captcha", exact: true }).click();
    await solve(page, "text");
    await page.getByText("Your name is on its way").waitFor();
    await page.getByRole("button", { name: "Continue" }).click();
    await passTime(page, network, () => acts.some(({ tag }) => tag === "userInfo"));

    await page.getByRole("button", { name: "What's new?" }).click();
    await page.getByRole("textbox", { name: "What's new?" }).fill("Ink on my first page #river");
    await page.getByRole("button", { name: "Post", exact: true }).click();
    await page.locator(".feed article").filter({ hasText: "Ink on my first page" }).waitFor();
    await page.getByRole("button", { name: /^My activity/ }).click();
    const waiting = page.getByRole("listitem").filter({ hasText: "Ink on my first page" });
    network.world.chain.mine();
    await waiting.getByText(/Goes out by itself in about \d+ minutes/).waitFor();
    await page.getByRole("button", { name: "Close" }).first().click();

    const me = acts.find(({ tag }) => tag === "userInfo")?.author ?? "";
    const wallet = page.getByRole("button", { name: "Wallet" });
    // Before a block has them only the notification socket tells of coins
    network.world.chain.give(me, 500_000_000);
    await expect.poll(() => wallet.textContent()).toContain("6.00");
  },
);
