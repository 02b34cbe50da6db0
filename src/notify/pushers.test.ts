// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { Scope } from "../base/scope";
import { openDeviceStorage } from "../page/device-storage";
import { FrontendLogger } from "../page/logger";
import { reportPushers } from "./pushers";

test("tells which devices get push messages, and no device's whole address", async () => {
  const sent = vi.fn<(address: string, request: { readonly body: string }) => Promise<Response>>();
  vi.stubGlobal("fetch", sent.mockResolvedValue(new Response("{}")));
  const host = { test: false, sendUserStatistics: () => true, language: () => "en", release: "1" };
  const scope = new Scope();
  const storage = openDeviceStorage(() => localStorage);
  const logger = new FrontendLogger({ ...host, storage, metrics: "https://metrics.example" }, scope);
  const [own, other] = ["own-device-0123456789-secret", "other-device-9876543210-secret"];
  const pushers = [{ app_id: "corvella", kind: "http", pushkey: own }, { pushkey: other }];
  const client = { credentials: { userId: "@nora" }, getPushers: async () => ({ pushers }) };
  await reportPushers({ client }, own, logger);
  dispatchEvent(new Event("pagehide"));
  const words = sent.mock.lastCall?.[1].body.replaceAll(/[\\"]/g, "") ?? "";
  expect(words).toContain("person:@nora,device:own-devi...secret (len 28)");
  expect(words).toContain("application:corvella,kind:http,device:own-devi...secret (len 28),isThisOne:true");
  expect(words).toContain("device:other-de...secret (len 30),isThisOne:false");
  expect(words).not.toMatch(/0123456789|9876543210/);
  scope.close();
});
