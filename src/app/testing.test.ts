// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from "vitest";
import { Refusal } from "../../localnet/contract";
import { ask } from "../../localnet/proxy/ask";
import { unitsOf } from "../base/amounts";
import { makeid } from "../base/ids";
import type { DesktopChannels } from "../page/desktop-channels";
import { Comment } from "../payloads/comment";
import { Transaction } from "../payloads/transfer";
import { testApplication } from "./testing";

test("all windows of a test have one device and one world, whose time is the test's", async () => {
  vi.useFakeTimers({ toFake: ["Date"], now: new Date(2030, 0, 1) });
  const { app, network, person, close } = await testApplication({ as: "Nora Vance", stored: { usertheme: "gray" } });
  expect([app.user.address.value, app.zsdk.userInfo.getmy()?.name]).toEqual([
    person("Nora Vance").address,
    "Nora Vance",
  ]);
  expect([app.sdk.theme.current, network.world.clock()]).toEqual(["gray", Date.now() / 1000]);
  network.world.chain.mine();
  close();
  const next = await testApplication();
  expect([next.network, next.app.options.device]).toEqual([network, app.options.device]);
  vi.useRealTimers();
});

test("the next test finds nothing of it", async () => {
  const { app } = await testApplication();
  expect([await app.user.isState(), app.sdk.theme.current]).toEqual([0, "white"]);
});

test("a message that is too long for the chain is refused at once, with the node's own words", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  await app.Actions.getCurrentAccount()?.updateUnspents(0);
  const receivers = [{ address: person("Wren Okafor").address, amount: unitsOf(1) }];
  const payload = Transaction.to(receivers, [app.user.address.value], { message: "ж".repeat(80) });
  const outcome = await app.sdk.orders.pay({ id: makeid(), payload });
  expect(outcome).toMatchObject({ status: "refused", code: -26 });
  await app.localization.more("interface");
  expect(app.platform.errorHandlerSimple("error" in outcome ? outcome.error : outcome)).toContain("scriptpubkey");
});

test("too small an amount is refused, and waits for nothing", async () => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  await app.Actions.getCurrentAccount()?.updateUnspents(0);
  const send = vi.spyOn(network.world.chain, "send").mockImplementation(() => {
    throw new Refusal(-26, "dust (code 64)");
  });
  onTestFinished(() => send.mockRestore());
  const receivers = [{ address: person("Wren Okafor").address, amount: unitsOf(1) }];
  const payload = Transaction.to(receivers, [app.user.address.value]);
  expect(await app.sdk.orders.pay({ id: makeid(), payload })).toMatchObject({ status: "refused", code: -26 });
});

test("what a node refuses reaches the person in words", async () => {
  const { app, network, person } = await testApplication({ as: "Wren Okafor" });
  const [post] = ask(network.world, "getcontents", person("Priya Raman").address);
  const comment = new Comment(post?.txid);
  comment.message.set("Lovely");
  await app.Actions.getCurrentAccount()?.updateUnspents(0);
  const refusal: unknown = await app.Actions.addActionAndSendIfCan(comment).catch((error: unknown) => error);
  expect(refusal).toMatchObject({ code: 32 });
  await app.localization.more("interface");
  expect(app.platform.errorHandlerSimple(refusal)).toContain("has blocked you");
});

test.each([
  [{ current: true }, "post?s=7"],
  [{ href: "authorization" }, "index"],
])("the desktop starts over with %o at %s", async (options, opened) => {
  const { app } = await testApplication({ shell: { kind: "desktop" } });
  history.replaceState(null, "", "post?s=7");
  const start = vi.spyOn(app.nav, "start").mockResolvedValue();
  await app.reload(options);
  expect(start).toHaveBeenCalledWith(opened);
});

test("the desktop finds its own proxy before anybody can sign", async () => {
  let hear: (answer: object) => void = () => {};
  const channels = {
    send(_: string, asked: { readonly id: string; readonly action?: string } | null) {
      if (asked?.action === "get.settings")
        hear({ id: asked.id, data: { server: { ports: { https: 8899, wss: 8099 } } } });
    },
    listen(channel: string, listener: typeof hear) {
      if (channel === "proxy-message") hear = listener;
      return () => {};
    },
  };
  const shell = { kind: "desktop", channels: channels as unknown as DesktopChannels } as const;
  const { app } = await testApplication({ shell });
  vi.spyOn(app.user, "getstate").mockReturnValue(1);
  vi.spyOn(app.user, "signature").mockReturnValue(new Promise(() => {}));
  app.api.destroy();
  await app.api.initIf();
  expect(app.api.get.direct()?.id).toBe("localhost:8899:8099");
});
