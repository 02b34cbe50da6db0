// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { Scope } from "../base/scope";
import { LoadingBar, type BarState } from "./loading-bar";

test("clicks pause and resume until the listener is taken away", () => {
  const bar = new LoadingBar(document.createElement("button"), new Scope(), { barColor: "red" });
  const states: (BarState & { loading: string | undefined })[] = [];
  bar.listenStateChange((state) => states.push({ ...state, loading: bar.elem.dataset["loading"] }));
  bar.setValue(40);
  bar.elem.click();
  bar.elem.click();
  bar.clearListenStateChange();
  bar.elem.click();
  expect(states).toEqual([
    { stopped: true, value: 40, loading: "false" },
    { stopped: false, value: 40, loading: "true" },
  ]);
  expect(bar.elem.style.getPropertyValue("--barColor")).toBe("red");
});

test("values that cannot be right are taken with a warning", () => {
  const bar = new LoadingBar(document.createElement("button"), new Scope());
  bar.setValue(150);
  const warnings: string[] = [];
  bar.listenErrors(({ type }) => warnings.push(type));
  bar.setValue(150);
  bar.setPaused();
  bar.setValue(30);
  expect(warnings).toEqual(["warning", "warning"]);
  expect([bar.value, bar.elem.style.getPropertyValue("--percent")]).toEqual([30, "30"]);
});
