// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { UiScale } from "./ui-scale";

test.each([
  ["an American keyboard", "Equal", "=", "Minus"],
  ["a German keyboard", "BracketRight", "+", "Slash"],
  ["a number pad", "NumpadAdd", "+", "NumpadSubtract"],
])("%s makes all larger and smaller with its own keys", async (_, larger, key, smaller) => {
  const zoom = vi.fn<(factor: number) => void>();
  const { app } = await testApplication({ shell: { plugins: { zoom } } });
  const scale = new UiScale(app);
  scale.listenScalingEvents(app.scope);
  const press = (given: object) => window.dispatchEvent(new KeyboardEvent("keydown", { ctrlKey: true, ...given }));
  press({ code: larger, key });
  press({ code: smaller, key: "-" });
  press({ code: smaller, key: "-" });
  expect(zoom.mock.calls.flat()).toEqual([1.25, 1, 0.75]);
});
