// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { testApplication } from "../../app/testing";
import { Share } from "../../payloads/share";
import { sendPost } from "./sending";

test("a live stream gets a room for its viewers, once, and goes without one where there is no chat", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const { localization, platform, sdk, widgets, zsdk, Logger } = app;
  const screen = { app, e: localization.e, localization, platform, sdk, widgets, zsdk, Logger };
  const rooms: string[] = [];
  const createStreamRoom = async (name: string) => `!${rooms.push(name)}`;
  const send = async (words: string) => {
    const post = new Share("en");
    post.import({ message: words, caption: "Fog", tags: ["river"], url: "peertube://video.example/1/stream" });
    await sendPost(screen, post, { order: words, author: app.user.address.value });
    return post.settings.c;
  };
  expect(await send("Without")).toBe("");
  Object.defineProperty(platform.matrixchat, "createStreamRoom", { value: createStreamRoom, writable: true });
  expect(await send("With")).toBe("!1");
  expect(rooms).toEqual([expect.stringMatching(/^[a-z]{32}$/i)]);
});
