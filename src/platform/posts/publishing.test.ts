// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { Refusal } from "../../../localnet/contract";
import { testApplication } from "../../app/testing";
import { Share } from "../../payloads/share";
import { publish, publishChange } from "./publishing";

const post = (message: string) => {
  const payload = new Share("en");
  payload.import({ message, tags: ["river"] });
  return payload;
};

test("what nodes have lost long ago can be published again, also with other words", async () => {
  const first = await testApplication({ as: "Nora Vance" });
  const old = await publish(first.app, { id: "old-1", payload: post("old-1") });
  const gone = await publish(first.app, { id: "gone-1", payload: post("gone-1") });
  for (const { act } of [old, gone]) {
    // Of a transaction that no node knows
    const transaction = act?.transaction?.replaceAll(/./g, "0");
    Object.assign(act ?? {}, { transaction, rejected: "actions_rejectedFromNodes", until: new Date(0) });
    act?.report();
  }
  first.close();
  first.network.world.chain.mine();
  const { app } = await testApplication({ as: "Nora Vance" });
  // Hours later nobody takes the coins for unspent that those have spent
  await app.Actions.getCurrentAccount()?.updateUnspents(0);
  for (const id of ["old-1", "gone-2"])
    expect((await publish(app, { id, payload: post(id) })).outcome.status).toBe("sent");
});

test("who writes on after a torn sending never publishes both versions unasked", async () => {
  const { app, network } = await testApplication({ as: "Nora Vance" });
  const send = (id: string) => publish(app, { id, payload: post(id) }).then(({ outcome }) => outcome.status);

  // It was noted down, and the page went before it could be sent
  const account = app.Actions.getCurrentAccount();
  const torn = account?.addAction(post("torn-1"));
  Object.assign(torn ?? {}, { id: "torn-1.1-first" });
  torn?.report();
  expect(await send("torn-2")).toBe("sent");
  expect(torn?.rejected).toBe("actions_rejectedByUser");

  // Another window has sent it, and this one has gone on writing
  await send("out-1");
  await expect(send("out-2")).rejects.toMatchObject({ code: "earlierPublished" });
  expect(await send("out-2")).toBe("sent");
  expect(await send("other-1")).toBe("sent");

  // It may have arrived: nobody knows. Clients ask more than once
  network.proxy.faults.next("sendrawtransactionwithmessage", { lose: true }, 100);
  expect(await send("lost-1")).toBe("unclear");
  await expect(send("lost-2")).rejects.toMatchObject({ code: "earlierUnclear" });
});

test("a refused post that arrives all the same gets the tags that its writer has chosen since", async () => {
  const { app, network } = await testApplication({ as: "Nora Vance" });
  const { chain } = network.world;
  const refusing = vi.spyOn(chain, "send").mockImplementationOnce(() => {
    throw new Refusal(17, "");
  });
  await expect(publish(app, { id: "late-1", payload: post("late") })).rejects.toMatchObject({ code: 17 });
  const [given] = refusing.mock.calls;
  refusing.mockRestore();
  const txid = given && chain.send(...given);
  const again = post("late");
  again.tags.set(["lake"]);
  expect((await publish(app, { id: "late-1", payload: again })).outcome).toMatchObject({ status: "sent", txid });
  const isChanged = () => {
    chain.mine();
    return app.sdk.node.shares.getbyid(txid ?? "", true).then(([shown]) => shown?.tags);
  };
  await expect.poll(isChanged).toEqual(["lake"]);
});

test("nobody who publishes something hears of ratings", async () => {
  const { app, network } = await testApplication({ as: "Nora Vance" });
  const change = post("changed");
  change.aliasid = "1".repeat(64);
  for (const [code, told] of [
    [4, "actions_rejected"],
    [17, 17],
  ])
    for (const send of [
      () => publish(app, { id: `refused-${code}`, payload: post("new") }),
      () => publishChange(app, change, app.user.address.value),
    ]) {
      network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: Number(code) });
      await expect(send()).rejects.toMatchObject({ code: told });
    }
});

test("nobody waits for a silent node with a change, also when another window has written on its act", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const nora = app.user.address.value;
  const account = await app.Actions.addAccount(nora);
  const send = app.Actions.addActionAndSendIfCan.bind(app.Actions);
  const silence = vi.spyOn(app.Actions, "addActionAndSendIfCan").mockImplementation(async (...given) => {
    await send(...given);
    return new Promise(() => {});
  });
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  const change = post("changed");
  change.aliasid = "1".repeat(64);
  const publishing = publishChange(app, change, nora);
  await expect.poll(() => account.getActions("share")).toHaveLength(1);
  const [act] = account.getActions("share");
  act?.import({ ...act.export(), updated: new Date(Date.now() + 1000) });
  expect(act?.object).not.toBe(change);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await publishing).toBe(act?.id);
  vi.useRealTimers();
  silence.mockRestore();
});
