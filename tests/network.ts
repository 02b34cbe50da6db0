/** The local network as browser tests use it: servers of their own for each test, a world that they share while nobody changes it, and its people. */
import type { Page } from "playwright-core";
import { expect, inject } from "vitest";
import { allOf } from "../localnet/hosts";
import { startNetwork, type Network, type NetworkOptions } from "../localnet/network";
import { LocalServer } from "../localnet/server";
import type { FeedRecord } from "../src/net/wire/records";

let ground: Network | undefined;

/** With a build it also serves the application. */
export async function openNetwork(
  build?: "product" | "samples",
  options: Pick<NetworkOptions, "captchas" | "nodes" | "openNodes" | "ownProxy" | "proxies" | "unlisted"> = {},
): Promise<Network> {
  const below = (ground ??= await layGround());
  // What earlier tests have asked of its servers doesn't count, and what they had ordered to go wrong there doesn't either
  for (const host of allOf(below.hosts)) {
    if (!(host instanceof LocalServer)) continue;
    host.requests.clear();
    host.faults.forget();
    host.delay = 0;
  }
  const network = await startNetwork({ ...options, ...(build && { folder: inject(build) }), beside: below });
  const close = async () => {
    await network.close();
    if (ground !== below) await below.close();
  };
  return { ...network, close };
}

/** Makes the network that tests share. Once something has happened on its chain, the next test gets a new one. */
async function layGround(): Promise<Network> {
  const network = await startNetwork();
  const { act, block } = network.world.chain.listeners;
  const leave = () => {
    if (ground === network) ground = undefined;
  };
  act.add(leave);
  block.add(leave);
  return network;
}

/** Brings what somebody has just done into a block. Pages show it a moment before the chain hears of it, and a block in between would miss it. */
export async function confirmSent({ world: { chain } }: Network): Promise<void> {
  let isConfirmed = false;
  const note = (_: unknown, height?: number) => {
    isConfirmed ||= height !== undefined;
  };
  chain.listeners.act.add(note);
  await expect.poll(() => (chain.mine(), isConfirmed)).toBe(true);
  chain.listeners.act.delete(note);
}

export function personCalled(name: string, { world }: Network) {
  const person = world.people.find((one) => one.name === name);
  if (!person) throw new Error(`Nobody here is called ${name}`);
  return person;
}

/** Somebody's posts, the newest first. */
export function postsOf(name: string, network: Network): FeedRecord["contents"] {
  const asked = [0, "", 100, "", [], [], [], [], [], "", personCalled(name, network).address, ""];
  const { data } = network.world.records.answer("getprofilefeed", asked) ?? {};
  return (data as FeedRecord).contents;
}

/** The newest posts with a film that its server streams. */
export function filmsIn({ world }: Network): FeedRecord["contents"] {
  const { data } = world.records.answer("gethistoricalstrip", [0, "", 400, "en", [], [], [], [], [], ""]) ?? {};
  const { contents } = data as FeedRecord;
  return contents.filter(({ type, u }) => type === "video" && decodeURIComponent(u).startsWith("peertube://localhost"));
}

/** Signs in at once, for tests of something else. `stays`: also in other tabs and after a reload. */
export async function signIn(page: Page, name: string, network: Network, stays = false): Promise<void> {
  const secret = Buffer.from(personCalled(name, network).privateKey).toString("hex");
  await page.evaluate(
    async ([key, isKept]) => {
      if (isKept) window.app.user.setstay(1);
      await window.app.user.signin(key);
      await window.app.reload({ current: true });
    },
    [secret, stays] as const,
  );
}

/** With the phrase and the form, as people do it. */
export async function signInByForm(page: Page, name: string, network: Network): Promise<void> {
  await page.goto(`${network.address}authorization`);
  await page.getByLabel("Your Private Login Key").fill(personCalled(name, network).phrase ?? "");
  await page.getByRole("button", { name: "Sign In", exact: true }).click();
  await page.getByRole("button", { name: `Profile: ${name}` }).waitFor();
}
