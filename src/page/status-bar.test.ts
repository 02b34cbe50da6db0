import { beforeEach, expect, test } from "vitest";
import { FakePhone } from "../../tests/fake-phone";
import { StatusBar, type BarMode } from "./status-bar";

let phone: FakePhone;
let theme: string | undefined;
let bars: StatusBar;

beforeEach(() => {
  phone = new FakePhone();
  theme = "white";
  bars = new StatusBar(phone, () => theme);
  bars.initial();
  phone.calls();
});

const HIDDEN = ["statusBar.hide()", "navigationBar.hide()"];
const SHOWN = ["statusBar.show()", "navigationBar.show()"];
const drawn = (icons: string, navbar: string, light = false) => [
  'statusBar.overlay("#00000000")',
  `statusBar.icons("${icons}")`,
  `navigationBar.background("${navbar}", ${light})`,
];

test.each([
  ["white", drawn("dark", "#FFF", true)],
  ["black", drawn("light", "#121621")],
  ["gray", drawn("light", "#1e1d1a")],
  ["rainbow", drawn("dark", "#FFF", true)],
  [undefined, drawn("dark", "#FFF", true)],
])("without layers the bars follow the theme %s", (name, calls) => {
  theme = name;
  bars.restore();
  expect(phone.calls()).toEqual(calls);
});

test("the bars show what the open layers make together", () => {
  const steps: readonly (readonly [layer: string, mode: BarMode | undefined, calls: readonly string[]])[] = [
    ["page", "topfade", drawn("light", "#FFF", true)],
    ["sheet:7", "sheet", []],
    ["video", "fullscreen", HIDDEN],
    ["pinlock", "theme", [...SHOWN, ...drawn("dark", "#FFF", true)]],
    ["pinlock", undefined, HIDDEN],
    ["video", undefined, [...SHOWN, ...drawn("light", "#FFF", true)]],
    ["sheet:7", undefined, []],
    ["unknown", undefined, []],
    ["page", undefined, drawn("dark", "#FFF", true)],
  ];
  const seen = steps.map(([layer, mode]) => {
    bars.set(layer, mode);
    return [layer, mode, phone.calls()];
  });
  expect(seen).toEqual(steps);
});

test("among layers of one priority the last change decides", () => {
  bars.push("dialog:1", "gallery");
  bars.push("camerapreview", "theme");
  bars.push("something else", "topfade");
  expect(bars.sorted().map(({ id }) => id)).toEqual(["something else", "camerapreview", "dialog:1"]);
  phone.calls();
  bars.push("dialog:1", "gallery");
  expect(phone.calls()).toEqual(drawn("light", "#030F1B"));
  bars.push("page", "theme");
  bars.push("dialog:2", "no such mode" as BarMode);
  expect(bars.sorted().map(({ id }) => id)).toEqual(["dialog:1", "something else", "camerapreview", "page"]);
  expect(phone.calls()).toEqual([]);
});

test("bars that the system has brought back are hidden again", () => {
  phone.say("onResume");
  expect(phone.calls()).toEqual([]);
  bars.push("call", "fullscreen");
  phone.calls();
  phone.say("onResume");
  expect(phone.calls()).toEqual(HIDDEN);
});

test("without plugins nothing is drawn", () => {
  phone = new FakePhone(false, ["statusBar", "navigationBar", "onResume"]);
  const none = new StatusBar(phone, () => theme);
  none.initial();
  none.push("call", "fullscreen");
  expect(phone.calls()).toEqual([]);
});
