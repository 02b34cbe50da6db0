// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { testApplication } from "../app/testing";
import type { AppRecord } from "./host-contract";
import { Publishing } from "./publishing";

const ID = "post.weekletter";
const MINUTE = 60_000;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() });
  onTestFinished(() => void vi.useRealTimers());
});

/** An app that its author has added on this device. Each call opens one more tab. */
async function open() {
  const { app, close, network, person } = await testApplication({ as: "Nora Vance" });
  await app.Actions.prepare();
  const { address } = person("Nora Vance");
  const words = { name: "Weekletter", description: "Letters, once a week", tags: ["news", "letters"] };
  const record: AppRecord = { ...words, id: ID, scope: network.hosts.apps.scopeOf("weekletter"), tscope: "", address };
  const publishing = new Publishing(app, await app.apps.host());
  const confirm = async () => {
    network.world.chain.mine(2);
    vi.setSystemTime(Date.now() + 2 * MINUTE);
    return (await publishing.look(record)).state;
  };
  return { app, close, confirm, network, record, publish: () => publishing.publish(record) };
}

/** Answers for each registration that the chain takes what it has burnt, in coins. */
function countPaid({ world }: Awaited<ReturnType<typeof open>>["network"]): readonly number[] {
  const paid: number[] = [];
  world.chain.listeners.act.add(({ tag, burnt }, height) => {
    if (tag === "miniapp" && height === undefined) paid.push(Math.floor(burnt / 1e8));
  });
  return paid;
}

test("pressed twice, with a lost answer, in two windows and after a reload it is paid once", async () => {
  const first = await open();
  localStorage.setItem(`app_${ID}`, JSON.stringify(first.record));
  const paid = countPaid(first.network);
  first.network.proxy.faults.next("sendrawtransactionwithmessage", { accept: true, lose: true });
  // Only blocks bring registrations there
  first.network.proxy.faults.next("getapps", { data: [] }, 7);
  const other = await open();
  await Promise.all([first.publish(), first.publish(), other.publish()]);
  first.close();
  const next = await open();
  expect((await next.publish()).state).toBe("waiting");
  await expect.poll(next.confirm).toBe("done");
  expect((await next.publish()).state).toBe("done");
  expect(paid).toEqual([50]);
  expect(Object.keys(localStorage).filter((key) => key.includes(ID))).toEqual([]);
});

test("a refused one stays here, says why, and can be published again", async () => {
  const window = await open();
  localStorage.setItem(`app_${ID}`, JSON.stringify(window.record));
  const paid = countPaid(window.network);
  window.network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 29 });
  expect(await window.publish()).toMatchObject({ state: "none", refusal: { code: 29 } });
  expect(paid).toEqual([]);
  expect((await window.publish()).state).toBe("waiting");
  await expect.poll(window.confirm).toBe("done");
  expect(paid).toEqual([50]);
});
