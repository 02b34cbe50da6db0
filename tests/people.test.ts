/** Lists of people, and following them: long lists stay short, and what somebody wants shows at once and is taken back when the chain says no. */
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import type { UsersListOptions } from "../src/components/userslist/options";
import { expectAccessible } from "./accessible";
import { holdRequests, openPage, type PageOptions } from "./browser";
import { openNetwork } from "./network";

const SENDING = /sendrawtransactionwithmessage/;

let network: Network;
let everybody: readonly string[];

beforeEach(async () => {
  network = await openNetwork("samples");
  everybody = network.world.people.map(({ address }) => address);
  // After the pages: one that still stands would report the end of its connection
  return () => network.close();
});

async function open(look?: PageOptions): Promise<Page> {
  const page = await openPage(network.address, look);
  await page.getByRole("heading", { name: "Feed" }).waitFor();
  return page;
}

async function openAsNora(look?: PageOptions): Promise<Page> {
  const page = await open(look);
  const phrase = network.world.people.find(({ name }) => name === "Nora Vance")?.phrase ?? "";
  await page.evaluate(async (secret) => {
    window.app.user.setstay(true);
    await window.app.user.signin(secret);
    await window.app.user.isSecretKept();
  }, phrase);
  await page.reload();
  await page.getByRole("heading", { name: "Feed" }).waitFor();
  await page.evaluate((theme) => window.app.sdk.theme.set(theme), look?.theme || ("white" as const));
  await expect.poll(() => page.evaluate(() => window.app.zsdk.userInfo.getmy()?.subscribes_loaded)).toBe(true);
  return page;
}

async function list(page: Page, options: UsersListOptions): Promise<void> {
  await page.evaluate(async (json) => {
    const essenseData = JSON.parse(json) as UsersListOptions;
    await window.app.nav.api.load({ id: "userslist", essenseData, inWnd: true });
  }, JSON.stringify(options));
  await page.getByRole("listitem").first().waitFor();
}

/** Two people whom the reader doesn't follow. */
const strangers = (page: Page) =>
  page.evaluate(
    (addresses) => addresses.filter((address) => !window.app.platform.api.relation(address)).slice(-2),
    everybody.filter((address) => address !== network.world.people.find(({ phrase }) => phrase)?.address),
  );

test.each([{}, { touch: true, theme: "black" }, { theme: "gray", viewport: { width: 320, height: 600 } }] as const)(
  "fit for all: %o",
  async (look) => {
    const page = await openAsNora(look);
    await list(page, { addresses: everybody, caption: "Followers", count: 200, sort: "commonuserrelation" });
    await expectAccessible(page);
  },
);

test("a list of 100,000 asks for 50 people and has no more rows than a short one; the keyboard goes on to the next", async () => {
  const page = await open();
  const asked: number[] = [];
  page.on("request", (request) => {
    // Reports of use are no JSON, and may come now
    if (!request.url().includes("getuserprofile")) return;
    const { parameters } = request.postDataJSON() as { readonly parameters: readonly [readonly string[]] };
    asked.push(parameters[0].length);
  });
  const many = Array.from({ length: 100_000 }, (_, index) => everybody[index] ?? `P${index}`);
  await list(page, { addresses: many, caption: "Followers", sort: "commonuserrelation" });
  // The feed behind it may ask for its authors, too
  expect(asked.length).toBeLessThan(5);
  expect(Math.max(...asked)).toBeLessThanOrEqual(50);
  const rows = page.getByRole("listitem");
  expect(await rows.count()).toBeLessThan(60);
  expect(await rows.first().getAttribute("aria-setsize")).toBe("100000");

  // Two stops in each row: the name and the button
  await rows.first().getByRole("button").focus();
  for (let step = 0; step < 120; step++) {
    await page.keyboard.press("Tab");
    await page.evaluate(async () => {
      const isAtEnd = () =>
        [...document.querySelectorAll("[role=listitem]")].at(-1)?.contains(document.activeElement) === true;
      // Nobody goes on where nothing stands yet
      do await new Promise(requestAnimationFrame);
      while (isAtEnd());
    });
  }
  const number = () =>
    page.evaluate(() => Number(document.activeElement?.closest("[role=listitem]")?.getAttribute("aria-posinset")));
  expect(await number()).toBe(61);
  expect(await rows.count()).toBeLessThan(80);
});

test("what somebody wants shows at once, only the last wish is sent, and a refusal takes it back", async () => {
  const page = await openAsNora();
  const [first = "", second = ""] = await strangers(page);
  await list(page, { addresses: [first, second] });
  const row = page.getByRole("listitem").first();
  const button = row.locator(".relation .button");
  const sent: string[] = [];
  page.on("request", (request) => {
    if (SENDING.test(request.url())) sent.push(request.url());
  });

  const release = await holdRequests(page, SENDING);
  await button.click();
  await page.getByRole("menuitem", { name: "Follow without notifications" }).click();
  await expect.poll(() => button.textContent()).toBe("Following");
  // A wish that hasn't left the device yet would be taken back
  await expect.poll(() => sent.length).toBe(1);
  const bell = row.getByRole("button", { name: /^Notifications/ });
  await bell.click();
  await bell.click();
  await bell.click();
  expect(await bell.getAttribute("aria-pressed")).toBe("true");
  release();
  await expect.poll(() => sent.length).toBe(2);
  await page.waitForTimeout(500);
  expect([sent.length, await bell.getAttribute("aria-pressed")]).toEqual([2, "true"]);

  await page.unroute(SENDING);
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 8 });
  const other = page.getByRole("listitem").nth(1).locator(".relation .button");
  await other.click();
  await page.getByRole("menuitem", { name: "Follow without notifications" }).click();
  await page.getByText("You already follow this user").waitFor();
  expect(await other.textContent()).toBe("Follow");
});

test("what one account still wanted is not done in the name of the next", async () => {
  const page = await openAsNora();
  const [address = ""] = await strangers(page);
  const sent: string[] = [];
  page.on("request", (request) => {
    if (SENDING.test(request.url())) sent.push(request.url());
  });
  const release = await holdRequests(page, SENDING);
  await page.evaluate((whom) => void window.app.platform.api.actions.subscribe(whom), address);
  await expect.poll(() => sent.length).toBe(1);
  const next = network.world.people.find(({ name, phrase }) => phrase && name !== "Nora Vance")?.phrase ?? "";
  await page.evaluate(
    async ([whom, secret]) => {
      const { platform, user } = window.app;
      void platform.api.actions.notificationsTurnOn(whom);
      await user.signout();
      await user.signin(secret);
    },
    [address, next] as const,
  );
  const follows = () => page.evaluate((whom) => window.app.platform.api.bond(whom).follows, address);
  expect(await follows()).toBe(false);
  release();
  await page.waitForTimeout(1000);
  expect([sent.length, await follows()]).toEqual([1, false]);
});

test("visitors are led to sign up; a preview shows ten and the way to all", async () => {
  const page = await open();
  await list(page, { addresses: everybody, sort: "random", preview: true });
  expect(await page.getByRole("listitem").count()).toBe(10);
  await page.getByRole("button", { name: "Show more people" }).click();
  await expect.poll(() => page.getByRole("listitem").count()).toBeGreaterThan(20);
  await page
    .getByRole("dialog")
    .last()
    .getByRole("button", { name: /^Follow/ })
    .first()
    .click();
  await page.getByText("What shall we call you?").first().waitFor();
});
