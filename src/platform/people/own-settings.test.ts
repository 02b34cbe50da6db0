// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from "vitest";
import { testApplication } from "../../app/testing";

test.each([
  ["{}", false],
  ['{"cover":"","monetization":""}', true],
  ['{"monetization":false}', false],
  ['{"monetization":true}', true],
])("whether an author with the settings %s takes part in the program", async (settings, takesPart) => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const { address } = person("Nora Vance");
  await app.sdk.users.get(address);
  network.proxy.faults.next("getaccountsetting", { data: settings }, 3);
  await app.zsdk.accSet.load(address, true);
  expect(await app.sdk.users.checkMonetization(address)).toBe(takesPart);
});

test("who changes one setting keeps what another device has set since", async () => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  await app.zsdk.accSet.load(person("Nora Vance").address);
  network.proxy.faults.next("getaccountsetting", { data: '{"paidsubscription":7,"cover":""}' }, 3);
  const act = await app.sdk.users.setMonetization(false);
  expect(act).toMatchObject({ monetization: false, paidsubscription: 7 });
});

test("what a proxy in trouble doesn't tell of the other settings isn't lost with a change", async () => {
  const { app, network } = await testApplication({ as: "Nora Vance" });
  network.proxy.faults.next("getaccountsetting", { data: null });
  const { cover } = (await app.sdk.user.accSetMy({ paidsubscription: 7 })) as { readonly cover?: string };
  expect(cover).toMatch(/^http/);
  network.proxy.faults.next(["getaccountsetting", "getnodeinfo"], { data: null }, 100);
  await expect(app.sdk.user.accSetMy({ paidsubscription: 8 })).rejects.toThrow("network");
});

test("a change that waits after a refusal doesn't undo the next one, which has it, too", async () => {
  onTestFinished(() => void vi.useRealTimers());
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const account = app.Actions.getCurrentAccount();
  await account?.updateUnspents(0);
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 28 });
  await app.sdk.user.accSetMy({ monetization: false });
  await app.sdk.user.accSetMy({ paidsubscription: 9 });
  network.world.chain.mine();
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 3 * 60_000 });
  await account?.processing();
  network.world.chain.mine();
  const { data } = network.world.records.answer("getaccountsetting", [person("Nora Vance").address]) ?? {};
  expect(JSON.parse(String(data))).toMatchObject({ monetization: false, paidsubscription: 9 });
});
