import { expect, test, vi } from "vitest";
import { reportPushers } from "./pushers";

test("tells which devices get push messages, and no device's whole address", async () => {
  const [own, other] = ["own-device-0123456789-secret", "other-device-9876543210-secret"];
  const error = vi.fn<(report: object) => void>();
  const pushers = [{ app_id: "corvella", kind: "http", pushkey: own }, { pushkey: other }];
  const client = { credentials: { userId: "@nora" }, getPushers: async () => ({ pushers }) };
  await reportPushers({ client }, own, { error, info: () => {} });
  expect(error.mock.lastCall?.[0]).toMatchObject({
    payload: {
      device: "own-devi...secret (len 28)",
      pushers: [{ isThisOne: true }, { isThisOne: false, device: "other-de...secret (len 30)" }],
    },
  });
  expect(JSON.stringify(error.mock.calls)).not.toMatch(/0123456789|9876543210/);
});
