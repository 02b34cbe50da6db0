// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";

const MODERATOR = "Tilda Brimm";

async function open(as = MODERATOR) {
  const opened = await testApplication({ as });
  const { app, network } = opened;
  await app.localization.more("interface");
  await app.sdk.ustate.me();
  const account = await app.Actions.addAccount(app.user.address.value);
  // A verdict that is given before would wait in the queue
  await expect.poll(() => account.checkAccountReadySend()).toBe(true);
  // Its animation would outlive the page
  vi.spyOn(app.widgets, "successCheck").mockReturnValue();
  const said = vi.spyOn(app.widgets, "sitemessage");
  return {
    ...opened,
    account,
    said: () => said.mock.calls.map(([words]) => String(words)),
    cases: async () => (await app.sdk.node.shares.jury()).posts,
    /** Verdicts that the chain has taken. */
    votes: () => network.world.records.since(0).filter(([{ tag }]) => tag === "modVote"),
  };
}

test("each case gets one verdict, however often it is given", async () => {
  const { app, network, cases, votes } = await open();
  const before = await app.sdk.jury.getcountforme();
  const [first] = await cases();
  expect(before).toBeGreaterThan(6);
  const given = await Promise.allSettled([1, 0].map((verdict) => app.sdk.jury.sendverdict(first, verdict as 0 | 1)));
  expect(given.map(({ status }) => status)).toEqual(["fulfilled", "rejected"]);
  await expect(app.sdk.jury.sendverdict(first, 0)).rejects.toMatchObject({ code: "actions_alreadySending" });
  await app.sdk.jury.updatejurycount();
  expect(app.sdk.newmaterials.storage.jury).toBe(before - 1);
  expect(await cases()).not.toContainEqual(first);
  network.world.chain.mine();
  expect(votes().map(([{ record }]) => record)).toMatchObject([{ s2: first?.id, i1: 1 }]);
});

test("a refused verdict says so, and its case stays", async () => {
  const { account, app, network, cases, said } = await open();
  const [first] = await cases();
  // What goes over a limit stays in the queue's list, for people to read why
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 15 });
  await expect(app.sdk.jury.sendverdict(first, 0)).rejects.toMatchObject({ code: 15 });
  await expect.poll(said).toHaveLength(1);
  expect(await cases()).toContainEqual(first);
  await expect(app.sdk.jury.sendverdict(undefined, 0)).rejects.toMatchObject({ code: "network" });
  await expect(app.sdk.jury.sendverdict(first, 2 as 1)).rejects.toMatchObject({ code: "verdict" });

  // One that had to wait is refused when nobody waits for it any more
  const ready = vi.spyOn(account, "checkAccountReadySend").mockReturnValue(false);
  // Else the queue's next pass may send it before its refusal is ordered
  vi.spyOn(account, "processing").mockResolvedValue();
  const action = await app.sdk.jury.sendverdict(first, 0);
  expect(await cases()).not.toContainEqual(first);
  ready.mockRestore();
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 64 });
  await action.processingWithIteractions().catch(() => {});
  await expect.poll(() => said().filter((words) => words.startsWith("Jury vote: "))).toHaveLength(1);
  expect(await cases()).toContainEqual(first);
});

test("verified people with the badge are no jury; without a network nobody knows of any cases", async () => {
  const { app, cases } = await open("Nora Vance");
  expect(app.zsdk.userState.getmy()?.badges).toContain("moderator");
  expect(await app.sdk.jury.getcountforme()).toBe(0);
  vi.spyOn(app.api, "rpc").mockRejectedValue(new Error("Gone"));
  await expect(cases()).rejects.toThrow("Gone");
  expect(await app.sdk.jury.getjuryassigned("anybody")).toEqual([]);
});
