// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from "vitest";
import { deviceClass, isInStandaloneMode, isMobile, isTablet, os } from "./device";
import { connectionSpeed, isios, istelevision } from "./system";
import { getbaseorientation } from "./phone/orientation";

afterEach(() => vi.unstubAllGlobals());

const ANDROID = "Mozilla/5.0 (Linux; Android 10; K) AppleWebKit/537.36 Chrome/140.0.0.0 Safari/537.36";
const ANDROID_PHONE = ANDROID.replace("Safari", "Mobile Safari");
const IPHONE = "Mozilla/5.0 (iPhone; CPU iPhone OS 18_5 like Mac OS X) AppleWebKit/605.1.15 Version/18.5 Mobile/15E148";
const MAC = "Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 Version/18.5 Safari/605.1.15";
const WINDOWS = "Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 Chrome/140.0.0.0 Safari/537.36";
const LINUX = "Mozilla/5.0 (X11; Linux x86_64; rv:140.0) Gecko/20100101 Firefox/140.0";

test.each([
  ["Android phone", ANDROID_PHONE, 5, [412, 915], "mobile"],
  ["Android phone held sideways", ANDROID_PHONE, 5, [915, 412], "mobile"],
  ["Android phone that asks for the desktop site", LINUX, 5, [412, 915], "mobile"],
  ["iPhone", IPHONE, 5, [393, 852], "mobile"],
  ["Android tablet", ANDROID, 5, [800, 1280], "tablet"],
  ["iPad", MAC, 5, [820, 1180], "tablet"],
  ["Mac", MAC, 0, [1440, 900], undefined],
  ["small laptop with a touch screen", WINDOWS, 10, [911, 512], undefined],
  ["Linux laptop with a touch screen", LINUX, 10, [1920, 1080], undefined],
  ["television", ANDROID, 0, [960, 540], undefined],
] as const)("%s", (_, userAgent, maxTouchPoints, [width, height], expected) => {
  expect(deviceClass({ userAgent, maxTouchPoints }, { width, height })).toBe(expected);
});

test("a site that was started from its icon is told from one in a tab", () => {
  expect(isInStandaloneMode()).toBe(false);
  vi.stubGlobal("matchMedia", (query: string) => ({ matches: query === "(display-mode: standalone)" }));
  expect(isInStandaloneMode()).toBe(true);
});

test("the device keeps its first answer", () => {
  document.documentElement.className = "tablet";
  expect([isMobile(), isTablet()]).toEqual([false, true]);
  document.documentElement.className = "mobile";
  expect([isMobile(), isTablet()]).toEqual([false, true]);
});

test("the shell around the page tells what the browser can't", () => {
  expect([isios(), istelevision()]).toEqual([false, false]);
  vi.stubGlobal("corvellaShell", { kind: "phone", ios: true, television: true });
  expect([isios(), istelevision()]).toEqual([true, true]);
});

test.each([
  [ANDROID, "android"],
  [IPHONE, "ios"],
  [MAC, "macos"],
  [WINDOWS, "windows"],
  [LINUX, "linux"],
  ["", undefined],
])("%s", (text, expected) => expect(os(text)).toBe(expected));

test.each([
  [90, "portrait-primary", "landscape"],
  [270, "landscape-primary", "portrait"],
  [180, "landscape-secondary", "landscape"],
  [90, "natural", "portrait"],
])("a screen turned by %i degrees to %s is held in %s", (angle, type, expected) =>
  expect(getbaseorientation({ angle, type })).toBe(expected),
);

test.each([
  [undefined, false],
  [{ downlinkMax: Infinity, type: "wifi" }, false],
  [{ downlinkMax: 42, type: "wifi" }, 42],
  [{ bandwidth: 1.5 }, 12],
  [{ type: "4g" }, 100],
  [{ type: "none" }, 0],
  [{ type: "pigeon" }, false],
])("speed of %o", (network, expected) => expect(connectionSpeed(network)).toBe(expected));
