/** Every screen that is built, in the states that its `looks.ts` names: no script errors, nothing that shuts anybody out. */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import type { LoadRecord } from "../src/frame/load-record";
import type { LocalWorld, Look, Looks } from "../src/frame/looks";
import type { ScreenId } from "../src/frame/screen-ids";
import { expectAccessible, expectStillAccessible } from "./accessible";
import { newPage, started } from "./browser";
import { openNetwork } from "./network";

const found = import.meta.glob<Looks<ScreenId>>("../src/components/*/looks.ts", { eager: true, import: "default" });
const STATES = Object.entries(found).flatMap(([path, states]) =>
  Object.entries(states).map(([name, look]) => ({ screen: path.split("/").at(-2), name, look })),
);
/** Screens that name none. */
export const WITHOUT_LOOKS = Object.keys(import.meta.glob("../src/components/*/index.ts")).filter(
  (path) => !found[path.replace("index.ts", "looks.ts")],
);

/** Each layout has a file of its own, so that both are looked at side by side. */
export function checkLooks(layout: "wide" | "touch"): void {
  let network: Network;
  beforeAll(async () => {
    network = await openNetwork("samples");
  });
  afterAll(() => network.close());

  const states = STATES.filter(({ look }) => (look.on ?? layout) === layout);
  test.concurrent.each(states)("$screen: $name", async ({ look }) => {
    const { page, problems } = await newPage({ touch: layout === "touch", reducedMotion: "reduce" });
    // Side by side each takes longer
    page.setDefaultTimeout(60_000);
    try {
      await openLook(page, look, network);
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
}

async function openLook(page: Page, { as, open, steps, shows }: Look, network: Network): Promise<void> {
  await page.addInitScript(() => (window.hasRealScreens = true));
  // Where another screen opens, the home page's posts would only be checked over and over
  await page.goto(network.address + (open ? "page404" : ""));
  await started(page);
  if (as !== undefined) await signIn(page, as, network);
  if (open) await load(page, typeof open === "function" ? open(worldOf(network)) : open);
  await steps?.(page);
  await page.getByText(shows).filter({ visible: true }).first().waitFor();
}

export const load = (page: Page, record: LoadRecord) =>
  page.evaluate(async (json) => {
    await window.app.nav.api.load(JSON.parse(json)).catch(() => {});
  }, JSON.stringify(record));

export const signIn = (page: Page, name: string, network: Network) =>
  page.evaluate(
    async (secret) => {
      await window.app.user.signin(secret);
      await window.app.reload({ current: true });
    },
    Buffer.from(personCalled(name, network).privateKey).toString("hex"),
  );

export function worldOf(network: Network): LocalWorld {
  const madeBy = (name: string, method: string): readonly string[] => {
    const asked = [0, "", 100, "", [], [], [], [], [], "", personCalled(name, network).address, ""];
    const { data } = network.world.records.answer(method, asked) ?? {};
    const { contents } = data as { readonly contents: readonly { readonly txid: string }[] };
    return contents.map(({ txid }) => txid);
  };
  return {
    address: (name) => personCalled(name, network).address,
    posts: (name) => madeBy(name, "getprofilefeed"),
    collections: (name) => madeBy(name, "getprofilecollections"),
  };
}

function personCalled(name: string, { world }: Network) {
  const person = world.people.find((one) => one.name === name);
  if (!person) throw new Error(`Nobody here is called ${name}`);
  return person;
}
