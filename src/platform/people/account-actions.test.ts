// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { pendingAct } from "../../cards/pending-act";
import { element, html } from "../../ui/html";

test("what an earlier page has pressed and nobody took in time is told once, in whatever window and visit", async () => {
  onTestFinished(() => void vi.useRealTimers());
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() - 13 * 3_600_000 });
  const first = await testApplication({ as: "Nora Vance" });
  const { address } = first.person("Priya Raman");
  // Coins are loaded first: otherwise the act would wait for them, and the tab that gets them would send it
  await first.app.Actions.getCurrentAccount()?.updateUnspents(0);
  first.network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 28 });
  await first.app.platform.api.actions.blocking(address);
  first.close();
  const open = async () => {
    const { app } = await testApplication({ as: "Nora Vance" });
    await app.Actions.prepare();
    return app;
  };
  const windows = [await open(), await open()];
  const act = windows[0]?.Actions.getCurrentAccount()?.getActions("blocking")[0];
  expect([act?.rejected, act?.mayBeOut]).toEqual([28, false]);

  vi.useRealTimers();
  // Notes are collected here, as they disappear by themselves: on a slow machine before the last tab is open
  const notes: string[] = [];
  const observer = new MutationObserver((changes) => {
    const added = changes.flatMap(({ addedNodes }) => [...addedNodes]);
    for (const node of added)
      if (node instanceof Element && node.matches(".toast")) notes.push(node.textContent.trim());
  });
  observer.observe(document.body, { childList: true, subtree: true });
  onTestFinished(() => observer.disconnect());
  for (const { Actions } of windows) Actions.wake();
  const told = "Priya Raman: This couldn't be sent in time. Please try again";
  await expect.poll(() => notes).toContain(told);
  for (const { platform } of [...windows, await open()]) await platform.api.actions.attend();
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(notes.filter((note) => note === told)).toHaveLength(1);
});

test("what waits after a refusal can be cancelled, and its opposite takes it back", async () => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const account = app.Actions.getCurrentAccount();
  await account?.updateUnspents(0);
  const { address } = person("Priya Raman");
  const { actions } = app.platform.api;
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 28 });
  await actions.blocking(address);
  const cancel = () => {};
  const rows = account?.waiting.map((act) => pendingAct(act, { app, e: app.localization.e, cancel }));
  expect(element(html`<div>${rows}</div>`).querySelectorAll("button")).toHaveLength(1);
  await actions.unblocking(address);
  expect(account?.getActions().map(({ rejected }) => rejected)).toEqual(["actions_rejectedByUser"]);
});
