import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Scope } from "../../base/scope";
import { DonationAlerts } from "./donation-alerts";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test("alerts come one after another, each for two seconds and a moment to go", () => {
  const seen: string[] = [];
  const alerts: DonationAlerts = new DonationAlerts(new Scope(), () =>
    seen.push(`${alerts.present?.senderName ?? "nobody"}${alerts.isFading ? " goes" : ""}`),
  );
  const add = (senderName: string) => alerts.inqueue({ senderName, senderMessage: "", value: 1 });
  expect([add("Ann"), add("Bob"), add("Cleo")]).toEqual([0, 0, 1]);
  vi.advanceTimersByTime(1999);
  expect(seen).toEqual(["Ann"]);
  vi.advanceTimersByTime(2);
  add("Dan");
  vi.advanceTimersByTime(3 * 2250 - 100);
  expect(seen).toEqual(["Ann", "Ann goes", "Bob", "Bob goes", "Cleo", "Cleo goes", "Dan"]);
  alerts.destroy();
  vi.advanceTimersByTime(5000);
  expect(seen).toHaveLength(7);
});
