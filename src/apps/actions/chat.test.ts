// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import type { ChatCore } from "../../platform/chat/core";
import { call } from "../testing";

test("an app finds its rooms in the person's chat, and hears where there is none", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  const users = [person("Wren Okafor").address];
  await expect(call(app, "chat.getOrCreateRoom", { users })).rejects.toThrow("matrixchat.core");
  const core = { gopagev2: vi.fn(), getOrCreateRoom: vi.fn().mockResolvedValue("!7:chat"), sendMessage: vi.fn() };
  app.platform.matrixchat.waitFor = () => Promise.resolve(core as unknown as ChatCore);
  const { answer: roomid } = await call(app, "chat.getOrCreateRoom", { users });
  expect(core.getOrCreateRoom).toHaveBeenCalledWith({ users, parameters: {}, alliasSuffix: "chess.example" });
  await call(app, "chat.send", { roomid, content: { body: "e4" }, alliasSuffix: "other.example" });
  expect(core.sendMessage).toHaveBeenCalledWith({ roomid, content: { body: "e4" }, alliasSuffix: "chess.example" });
  await call(app, "chat.openRoom", { roomid: "!7:chat&page=settings" });
  expect(core.gopagev2).toHaveBeenCalledWith("/chat?id=!7%3Achat%26page%3Dsettings");
});
