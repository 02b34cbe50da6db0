// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { testApplication } from "../../app/testing";
import { Scope } from "../../base/scope";
import { pShare } from "../../payloads/shown-post";
import { Chat } from "../../platform/chat/chat";
import { showChat } from "./around-film";

test("the chat of a video stands with it for members, however late it comes, and ends with it", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  // Its package isn't there to be loaded
  const withChat = Object.create(app, { meta: { value: { ...app.meta, chat: true } } }) as typeof app;
  const { localization, platform, user } = app;
  const post = pShare.from({ txid: "7", address: "PkR", u: "peertube://localhost/1", s: { c: "!tide" } });
  const scope = new Scope();
  const place = document.createElement("div");
  showChat({ app: withChat, e: localization.e, platform, user }, post, place, scope);
  expect(place.childElementCount).toBe(0);
  const seen: unknown[] = [];
  const renderChatToElement = async (el: HTMLElement, room: string, options: object) => {
    el.textContent = room;
    seen.push(options);
    return { destroy: () => seen.push("gone") };
  };
  const chat = new Chat(app, scope, new Map());
  Object.assign(chat, { core: { renderChatToElement, destroyExternalLink() {} } });
  Object.assign(platform.matrixchat, { stream: chat.stream });
  await expect.poll(() => place.textContent).toContain("!tide");
  scope.close();
  expect(seen).toEqual([{ style: "stream", videoUrl: post.url, authorId: "PkR" }, "gone"]);
});
