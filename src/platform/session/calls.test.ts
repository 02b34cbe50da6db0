// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { hexEncode } from "../../base/hex-text";
import { FakePhone } from "../../../tests/fake-phone";
import { SystemPictureInPicture } from "../../page/phone/picture-in-picture";
import type { Calls } from "./calls";

async function withCalls(phone = new FakePhone()) {
  const { app, person } = await testApplication({ as: "Nora Vance", shell: phone });
  app.mobile.pip = new SystemPictureInPicture(phone, { changePip: () => {}, restoreBars: () => {} });
  const { parameters } = app.platform.getCallsOptions() as {
    parameters: Calls & { getWithLocale: (key: string) => string };
  };
  const ui = { view: "full", root: document.createElement("div"), toMini: vi.fn() };
  phone.calls();
  return { app, person, parameters, phone, ui };
}

test.each([
  ["shrinks where the phone can show it in a small picture", "true"],
  ["goes on behind the application elsewhere", "false"],
])("a call keeps the phone awake, fills the screen, and %s", async (_, supported) => {
  const { app, parameters, phone, ui } = await withCalls();
  phone.answers["pictureInPicture.supported"] = supported;
  const pause = vi.fn();
  const bars = vi.spyOn(app.mobile.statusbar, "set");
  app.playing.playingvideo({ playing: true, pause });
  await parameters.onConnected({}, ui);
  expect([app.platform.activecall?.ui, pause.mock.calls.length]).toEqual([ui, 1]);
  await vi.waitFor(() => expect(bars).toHaveBeenLastCalledWith("call", "fullscreen"), 30_000);
  app.platform.clbks._unfocus.get("call")?.();
  await vi.waitFor(() => expect(ui.toMini).toHaveBeenCalledTimes(supported === "true" ? 1 : 0), 30_000);

  await parameters.onEnded();
  expect([app.platform.activecall, app.platform.clbks._unfocus.has("call")]).toEqual([undefined, false]);
  await vi.waitFor(() => expect(bars).toHaveBeenLastCalledWith("call", undefined), 30_000);
  const done = phone.calls().join();
  expect(done).toMatch(/audioRoute.set\("SPEAKER"\).*keepAwake.on.*keepAwake.off/);
  const goesOn = /background.enable.*background.disable/.test(done);
  expect([ui.toMini.mock.calls.length, goesOn]).toEqual(supported === "true" ? [1, false] : [0, true]);
});

test("it is told who calls, also when nobody can say", async () => {
  const { person, parameters } = await withCalls();
  const { address } = person("Wren Okafor");
  const known = await parameters.getUserInfo(`@${hexEncode(address)}:chat.example`);
  expect(known).toMatchObject({ address, name: "Wren Okafor" });
  for (const id of ["@zz:chat.example", "", "@6161"])
    expect(await parameters.getUserInfo(id)).toMatchObject({ name: "", image: "" });
  expect(parameters.getWithLocale("back")).toBe("Back");
});
