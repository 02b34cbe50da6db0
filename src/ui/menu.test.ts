// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { WidgetMenu } from "./menu";
import type { WidgetHost } from "./widgets";

test("an item that left the menu open can be pressed again", () => {
  const host = { e: (key: string) => key, scroll: { offScroll() {}, onScroll() {} } } as unknown as WidgetHost;
  const action = vi.fn();
  const menu = new WidgetMenu(host, { items: [{ text: "Ask first", action }] });
  const item = menu.el?.querySelector<HTMLElement>(".menu-item");
  item?.click();
  item?.click();
  expect(action).toHaveBeenCalledTimes(2);
  menu.destroy();
});
