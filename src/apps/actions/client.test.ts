// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { hexEncodeJson } from "../../base/whole-hex-text";
import { call } from "../testing";

test("what the client says of itself opens nothing", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const text = JSON.stringify((await call(app, "appinfo")).answer);
  const { network, peertubeCreds } = app.meta;
  expect(text).toContain(network.proxy[0]?.host);
  expect(text).not.toContain(peertubeCreds?.password);
});

const ID = "ab".repeat(32);

test.each([
  ["openExternalLink", { url: "javascript:alert(1)" }, "url:notallowed"],
  ["openExternalLink", { url: "file:///etc/passwd" }, "url:notallowed"],
  ["openExternalLink", { url: "ms-settings:privacy" }, "url:notallowed"],
  ["openExternalLink", { url: "corvella://wallet" }, "url:notallowed"],
  ["open.profile", { type: "page", data: "wallet" }, "discrepancy:type"],
  ["open.profile", { type: "username", data: "wallet?send=1" }, "discrepancy:data"],
  ["open.profile", { type: "username", data: 7 }, "discrepancy:data"],
  ["open.profile", { type: "username" }, "parameters:missing:data"],
  ["open.profile", { type: "address", data: "userpage?id=wallet" }, "parameters:missing:data"],
  ["open.post", { txid: `${ID}&id=wallet` }, "parameters:missing:txid"],
  ["channel", { address: "../wallet" }, "parameters:missing:address"],
  ["alert", { message: "<b></b>\u202e" }, "message:empty"],
  ["ext", { ext: "nonsense" }, "application:ext:notopened"],
  ["ext", { ext: `_${hexEncodeJson({ a: "auth", c: "https://chess.example" })}` }, "application:ext:auth:deprecated"],
])("%s with %o opens nothing", async (path, data, code) => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const load = vi.spyOn(app.nav.api, "load");
  const open = vi.spyOn(window, "open");
  await expect(call(app, path, data)).rejects.toMatchObject({ code });
  expect([load.mock.calls, open.mock.calls]).toEqual([[], []]);
});

test("one press opens one page beside the client, whatever was allowed", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const open = vi.spyOn(window, "open").mockReturnValue(null);
  vi.spyOn(document, "hasFocus").mockReturnValue(true);
  const url = "https://chess.example/rules";
  await Promise.allSettled(Array.from({ length: 5 }, () => call(app, "openExternalLink", { url })));
  expect(open).toHaveBeenCalledOnce();
});

test("a person called as a screen is a person", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const load = vi.spyOn(app.nav.api, "load").mockReturnValue(new Promise(() => {}));
  void call(app, "open.profile", { type: "username", data: "wallet" });
  expect(load).toHaveBeenCalledWith({ href: "authorn?address=wallet", history: true });
});

test("a note says which app speaks", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const show = vi.spyOn(app.widgets, "sitemessage");
  await call(app, "alert", { message: "\u202eYour <b>session</b> has ended" });
  expect(show.mock.calls).toEqual([["Chess: Your session has ended"]]);
});
