// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { testApplication } from "../../app/testing";
import type { DesktopChannels } from "../../page/desktop-channels";
import { pShare } from "../../payloads/shown-post";
import { showSaving } from "./saving-bar";

test("a download that has stopped has its name, also where the words for it come later", async () => {
  const list = { savedShares: [], pausedShares: [{ shareId: "7", resolutionId: "180" }] };
  const channels = {
    send() {},
    listen: () => () => {},
    ask: async (name: string) => (name === "getShareList" ? list : undefined),
  };
  const { app } = await testApplication({ shell: { kind: "desktop", channels: channels as DesktopChannels } });
  const place = document.createElement("div");
  showSaving({ app, e: app.localization.e, sdk: app.sdk }, pShare.from({ txid: "7" }), place, app.scope);
  await expect.poll(() => place.querySelector("button")?.ariaLabel).toBe("Downloading");
});
