// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from "vitest";
import { FakePhone } from "../../tests/fake-phone";
import type { Translate } from "../localization/texts";
import { Mobile } from "./mobile";
import { Keyboard } from "./phone/keyboard";
import { ScreenOrientationLock } from "./phone/orientation";
import { SystemPictureInPicture } from "./phone/picture-in-picture";
import { SafeArea } from "./phone/safe-area";
import { detectShell, type Shell } from "./shell";

const root = document.documentElement;
const host = {
  e: ((key: string) => key) as Translate,
  theme: () => "white",
  keyboardChanged: vi.fn<(height: number) => void>(),
  scrolling: () => scrolling,
};
const scrolling = { fullscreenmode: false, backupscroll: vi.fn<() => void>() };
const changePip = vi.fn<() => void>();

beforeEach(() => {
  vi.useFakeTimers();
  root.removeAttribute("style");
  root.className = "";
  return () => {
    vi.useRealTimers();
    vi.clearAllMocks();
  };
});

function start(ios = false): { phone: FakePhone; mobile: Mobile } {
  const phone = new FakePhone(ios);
  return { phone, mobile: new Mobile(phone, host) };
}

/** As the phone's start brings it. */
const pictureInPicture = (shell: Shell, { statusbar }: Mobile) =>
  new SystemPictureInPicture(shell, { changePip, restoreBars: () => statusbar.restore() });

const margin = (side: "top" | "bottom") => root.style.getPropertyValue(`--app-margin-${side}-default`);

test.each([
  { ios: false, inner: 900, reported: 200, height: 303 },
  { ios: false, inner: 500, reported: 200, height: 250 },
  { ios: false, inner: 900, reported: 320, height: 320 },
  { ios: true, inner: 900, reported: 200, height: 200 },
])("the keyboard's height: $height from $reported, iOS $ios", ({ ios, inner, reported, height }) => {
  const { phone } = start(ios);
  const keyboard = new Keyboard(phone, host);
  vi.stubGlobal("innerHeight", inner);
  keyboard.init();
  phone.say("keyboard.onShow", reported);
  vi.runAllTimers();
  expect([keyboard.height, root.style.getPropertyValue("--keyboardheight")]).toEqual([height, `${height}px`]);
  phone.say("keyboard.onHide");
  vi.runAllTimers();
  expect([keyboard.height, keyboard.lastheight]).toEqual([0, height]);
  expect(root.style.getPropertyValue("--keyboardheight")).toBe("0px");
  expect(host.keyboardChanged.mock.calls).toEqual([[height], [0]]);
  vi.unstubAllGlobals();
});

test("the system's bars make room for themselves", () => {
  const { phone, mobile } = start();
  mobile.safeArea = new SafeArea(phone);
  mobile.safeArea.init();
  expect([mobile.margintop, margin("top"), margin("bottom")]).toEqual([25, "25px", ""]);
  phone.say("statusBar.insets", "nothing useful");
  phone.say("statusBar.insets", { top: 0, bottom: 0 });
  expect([mobile.margintop, margin("top"), margin("bottom")]).toEqual([25, "25px", "0px"]);
  phone.say("statusBar.insets", { top: 48, bottom: "?" });
  expect([mobile.margintop, margin("top"), mobile.barinsets]).toEqual([48, "48px", { top: 48, bottom: 0 }]);
});

test("picture in picture is asked for once and shows the element's shape", async () => {
  const { phone, mobile } = start();
  const pip = pictureInPicture(phone, mobile);
  const call = document.createElement("div");
  Object.defineProperties(call, { offsetWidth: { value: 300 }, offsetHeight: { value: 600 } });
  const first = pip.enable(call);
  expect(await pip.enable(call)).toBeUndefined();
  expect(await first).toBe("entered");
  expect(phone.calls()).toEqual(["pictureInPicture.enter(400, 800)"]);
  await pip.enable();
  expect(phone.calls()).toEqual(["pictureInPicture.enter(400, 400)"]);

  phone.answers["pictureInPicture.enter"] = new Error("Refused");
  await expect(pip.enable(call)).rejects.toThrow("Refused");
  phone.answers["pictureInPicture.enter"] = "again";
  expect(await pip.enable(call)).toBe("again");
  vi.runAllTimers();
  expect(call.className).toBe("pipped");
});

test("the end of picture in picture restores the page and the bars", async () => {
  const { phone, mobile } = start();
  await mobile.statusbar.initial();
  phone.calls();
  const pip = pictureInPicture(phone, mobile);
  const video = document.createElement("div");
  phone.answers["pictureInPicture.isHere"] = "true";
  pip.init();
  await vi.runAllTimersAsync();
  expect(phone.calls()).toEqual(["pictureInPicture.isHere()", "pictureInPicture.leave()"]);
  await pip.enable(video);
  phone.say("pictureInPicture.onChange", "true");
  vi.runAllTimers();
  expect([pip.enabled, root.className, video.className]).toEqual([true, "pipmode", "pipped"]);
  phone.calls();
  phone.say("pictureInPicture.onChange", "false");
  vi.runAllTimers();
  expect([pip.enabled, pip.element, root.className, video.className]).toEqual([false, undefined, "", ""]);
  expect(phone.calls()).toContain('statusBar.icons("dark")');
  expect(changePip).toHaveBeenCalledTimes(2);
});

test.each([
  { ios: false, asked: false, calls: [] },
  { ios: false, asked: true, calls: ["vibrate(50)"] },
  { ios: true, asked: false, calls: ['haptics.impact("medium")'] },
  { ios: true, asked: true, calls: ['haptics.impact("medium")'] },
])("a tick: iOS $ios, asked for $asked", ({ ios, asked, calls }) => {
  const { phone, mobile } = start(ios);
  const { vibration } = mobile;
  vibration.small(asked);
  expect(phone.calls()).toEqual(calls);
});

test("the phone's sheet answers the index of the choice", async () => {
  const { phone, mobile } = start();
  const labels = ["One", "Two", "Three"];
  phone.answers["actionSheet.show"] = 2;
  expect(await mobile.menu(labels)).toBe(1);
  expect(phone.calls()).toEqual([`actionSheet.show(${JSON.stringify({ labels, cancel: "ucancel", theme: "light" })})`]);
  for (const position of [4, 0]) {
    phone.answers["actionSheet.show"] = position;
    await expect(mobile.menu(labels)).rejects.toThrow("cancel");
  }
});

test("the app goes on behind others while somebody needs it", () => {
  const { phone, mobile } = start();
  mobile.backgroundMode("mediaUploading");
  mobile.backgroundMode(false);
  mobile.backgroundMode(true);
  const service = "foreground_service_mediaUploading";
  const notice = { type: "mediaUploading", title: `${service}_title`, text: `${service}_text` };
  expect(phone.calls()).toEqual([
    `background.defaults(${JSON.stringify(notice)})`,
    "background.enable()",
    "background.disable()",
    'background.defaults({"type":"mediaPlayback"})',
    "background.enable()",
  ]);
});

test("a video in full screen turns with the phone and hides the bars", async () => {
  const { phone, mobile } = start();
  mobile.screen = new ScreenOrientationLock(phone, () => "portrait");
  await mobile.statusbar.initial();
  phone.calls();
  mobile.fullscreenmode(true);
  vi.runAllTimers();
  expect(phone.calls()).toEqual(["keepAwake.on()", "orientation.unlock()", "statusBar.hide()", "navigationBar.hide()"]);
  expect(scrolling.fullscreenmode).toBe(true);

  // Out and in again at once: the late end of the first must not touch the second
  mobile.fullscreenmode(false);
  mobile.fullscreenmode(true);
  vi.runAllTimers();
  expect(scrolling.fullscreenmode).toBe(true);
  phone.calls();
  mobile.fullscreenmode(false);
  expect([scrolling.fullscreenmode, scrolling.backupscroll.mock.calls.length]).toEqual([true, 0]);
  vi.runAllTimers();
  expect([scrolling.fullscreenmode, scrolling.backupscroll.mock.calls.length]).toEqual([false, 1]);
  expect(phone.calls().slice(0, 3)).toEqual(["keepAwake.off()", 'orientation.lock("portrait")', "statusBar.show()"]);
});

test("in a browser nothing happens and nothing fails", async () => {
  const web = detectShell({});
  const mobile = new Mobile(web, host);
  const keyboard = new Keyboard(web, host);
  keyboard.init();
  keyboard.style();
  const pip = pictureInPicture(web, mobile);
  pip.init();
  const screen = new ScreenOrientationLock(web, () => "portrait");
  screen.init();
  screen.lock();
  mobile.vibration.small(true);
  mobile.unsleep(true);
  mobile.backgroundMode("mediaPlayback");
  mobile.fullscreenmode(true);
  mobile.audiotoggle();
  mobile.memory();
  await mobile.webviewchecker();
  vi.runAllTimers();
  expect([mobile.margintop, mobile.supportimagegallery()]).toEqual([0, false]);
  expect([await pip.supported(), await pip.enable()]).toEqual([false, undefined]);
  await expect(mobile.menu(["One"])).rejects.toThrow("notsupported");
});
