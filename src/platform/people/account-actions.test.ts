// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from "vitest";
import { testApplication } from "../../app/testing";

test("what an earlier page has pressed and nobody took in time is told once, in whatever window and visit", async () => {
  onTestFinished(() => void vi.useRealTimers());
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() - 13 * 3_600_000 });
  const first = await testApplication({ as: "Nora Vance" });
  const { address } = first.person("Priya Raman");
  first.network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 28 });
  await first.app.platform.api.actions.blocking(address).catch(() => {});
  first.close();
  const open = async () => {
    const { app } = await testApplication({ as: "Nora Vance" });
    await app.Actions.prepare();
    const queue = app.Actions.getCurrentAccount()?.parent;
    onTestFinished(() => queue?.destroy());
    return app;
  };
  const windows = [await open(), await open()];
  const act = windows[0]?.Actions.getCurrentAccount()?.getActions("blocking")[0];
  expect([act?.isLive || act?.rejected === 28, act?.mayBeOut]).toEqual([true, false]);

  vi.useRealTimers();
  const notes = () => [...document.querySelectorAll(".toast")].map(({ textContent }) => textContent.trim());
  for (const { Actions } of windows) Actions.wake();
  const told = "Priya Raman: This couldn't be sent in time. Please try again";
  await expect.poll(notes).toContain(told);
  for (const { platform } of [...windows, await open()]) await platform.api.actions.attend();
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(notes().filter((note) => note === told)).toHaveLength(1);
});
