/** Every screen that is built, in the states that its `looks.ts` names: no script errors, nothing that shuts anybody out. */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import type { LoadRecord } from "../src/frame/load-record";
import type { LocalWorld, Look, Looks } from "../src/frame/looks";
import type { ScreenId } from "../src/frame/screen-ids";
import { expectAccessible, expectStillAccessible } from "./accessible";
import { newPage, openPage, started } from "./browser";
import { openNetwork } from "./network";

let network: Network;

beforeAll(async () => {
  network = await openNetwork("samples");
});
afterAll(() => network.close());

const load = (page: Page, record: LoadRecord) =>
  page.evaluate(async (json) => {
    await window.app.nav.api.load(JSON.parse(json)).catch(() => {});
  }, JSON.stringify(record));

const screens = Object.keys(import.meta.glob("../src/components/*/index.ts"));
const looks = import.meta.glob<Looks<ScreenId>>("../src/components/*/looks.ts", { eager: true, import: "default" });
const STATES = Object.entries(looks).flatMap(([path, states]) =>
  Object.entries(states).map(([name, look]) => ({ screen: path.split("/").at(-2), name, look })),
);

test("each screen names its looks", () => {
  expect(screens.filter((path) => !looks[path.replace("index.ts", "looks.ts")])).toEqual([]);
});

describe.each(["wide", "touch"] as const)("%s", (layout) => {
  const states = STATES.filter(({ look }) => (look.on ?? layout) === layout);
  test.concurrent.each(states)("$screen: $name", async ({ look }) => {
    const { page, problems } = await newPage({ touch: layout === "touch" });
    // Side by side each takes longer
    page.setDefaultTimeout(60_000);
    try {
      await openLook(page, look);
      await expectAccessible(page);
      for (const theme of ["black", "gray"] as const) {
        await page.evaluate((name) => window.app.sdk.theme.set(name), theme);
        // The smallest phone
        if (layout === "touch") await page.setViewportSize({ width: 320, height: 600 });
        await expectStillAccessible(page);
      }
    } finally {
      await page.context().close();
    }
    expect(problems, "script errors on the page").toEqual([]);
  });
});

async function openLook(page: Page, { as, open, steps, shows }: Look): Promise<void> {
  await page.addInitScript(() => (window.hasRealScreens = true));
  // Where another screen opens, the home page's posts would only be checked over and over
  await page.goto(network.address + (open ? "page404" : ""));
  await started(page);
  if (as !== undefined) await signIn(page, as);
  if (open) await load(page, typeof open === "function" ? open(world) : open);
  await steps?.(page);
  await page.getByText(shows).filter({ visible: true }).first().waitFor();
}

const signIn = (page: Page, name: string) =>
  page.evaluate(
    async (secret) => {
      await window.app.user.signin(secret);
      await window.app.reload({ current: true });
    },
    Buffer.from(personCalled(name).privateKey).toString("hex"),
  );

const madeBy = (name: string, method: string): readonly string[] => {
  const asked = [0, "", 100, "", [], [], [], [], [], "", personCalled(name).address, ""];
  const { data } = network.world.records.answer(method, asked) ?? {};
  const { contents } = data as { readonly contents: readonly { readonly txid: string }[] };
  return contents.map(({ txid }) => txid);
};
const world: LocalWorld = {
  address: (name) => personCalled(name).address,
  posts: (name) => madeBy(name, "getprofilefeed"),
  collections: (name) => madeBy(name, "getprofilecollections"),
};

function personCalled(name: string) {
  const person = network.world.people.find((one) => one.name === name);
  if (!person) throw new Error(`Nobody here is called ${name}`);
  return person;
}

test("a repost shows its post, also when the answer comes while the window is opening", async () => {
  const page = await openPage(`${network.address}page404`);
  await started(page);
  await signIn(page, "Nora Vance");
  await page.evaluate((repost) => {
    const nextFrame = window.requestAnimationFrame.bind(window);
    window.requestAnimationFrame = (run) => Number(setTimeout(() => nextFrame(run), 1000));
    void window.app.nav.api.load({ id: "share", inWnd: true, essenseData: { repost } });
  }, world.posts("Wren Okafor")[0]);
  await page.getByRole("dialog").getByText("Wren Okafor").first().waitFor({ timeout: 15_000 });
});

test("the invitation to the desktop application comes every ten days, until it is declined", async () => {
  const page = await openPage(network.address);
  await page.getByRole("heading", { name: "Feed" }).waitFor();
  const invite = () => load(page, { id: "popup", essenseData: { key: "application" }, inWnd: true });
  const window = page.getByRole("dialog", { name: "Corvella" });
  await invite();
  await window.getByRole("button", { name: "Close" }).last().click();
  await window.waitFor({ state: "detached" });
  await invite();
  expect(await window.count()).toBe(0);

  const days = (count: number) => new Date(Date.now() - count * 24 * 60 * 60 * 1000).toString();
  await page.evaluate((date) => localStorage.setItem("popup_showed_application", date), days(10));
  await invite();
  await window.getByRole("button", { name: "Download Corvella" }).click();
  await page.getByRole("heading", { name: "This isn't built yet" }).waitFor();
  expect(await page.evaluate(() => localStorage.getItem("popup_application"))).toBe("true");
});

test("colours and settings survive a reload and reach other windows; dark pages are dark from the first moment", async () => {
  const page = await openPage(network.address);
  await page.getByRole("heading", { name: "Feed" }).waitFor();
  const other = await page.context().newPage();
  await other.goto(network.address);
  await other.getByRole("heading", { name: "Feed" }).waitFor();
  await page.evaluate(() => {
    window.app.sdk.theme.set("black");
    window.app.sdk.usersettings.set("preview", true);
  });
  await other.locator("html[theme=black]").waitFor();

  await other.addInitScript(() => {
    const seen: (string | null)[] = [];
    Object.assign(window, { seen });
    const look = () => {
      if (document.body) seen.push(getComputedStyle(document.documentElement).colorScheme);
      requestAnimationFrame(look);
    };
    look();
  });
  await other.reload();
  await other.getByRole("heading", { name: "Feed" }).waitFor();
  const schemes = await other.evaluate(() => new Set((window as unknown as { seen: string[] }).seen).size);
  expect(schemes).toBe(1);
  const preview = await other.evaluate(async () => {
    await window.app.sdk.usersettings.init();
    return window.app.sdk.usersettings.meta.preview.value;
  });
  expect(preview).toBe(true);
});
