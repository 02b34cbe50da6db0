// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "./testing";

test("all windows of a test have one device and one world, whose time is the test's", async () => {
  vi.useFakeTimers({ toFake: ["Date"], now: new Date(2030, 0, 1) });
  const { app, network, person, close } = await testApplication({ as: "Nora Vance", stored: { usertheme: "gray" } });
  expect([app.user.address.value, app.zsdk.userInfo.getmy()?.name]).toEqual([
    person("Nora Vance").address,
    "Nora Vance",
  ]);
  expect([app.sdk.theme.current, network.world.clock()]).toEqual(["gray", Date.now() / 1000]);
  network.world.chain.mine();
  close();
  const next = await testApplication();
  expect([next.network, next.app.options.device]).toEqual([network, app.options.device]);
  vi.useRealTimers();
});

test("the next test finds nothing of it", async () => {
  const { app } = await testApplication();
  expect([await app.user.isState(), app.sdk.theme.current]).toEqual([0, "white"]);
});
