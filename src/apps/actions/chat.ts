/** The person's chat. Rooms that an app makes, and what it says there, carry its id. */
import { CodedError } from "../../base/coded-error";
import type { ChatCore } from "../../platform/chat/core";
import { record } from "../../payloads/reading";
import { action, type Actions, type Caller } from "../action";
import { missing, textIn, textsIn } from "../given";

export const actions: Actions = {
  "chat.openRoom": action({
    needs: ["chat"],
    account: true,
    read: (given) => textIn(given, "roomid"),
    run: async (room, from) => {
      const { app, host } = from;
      const core = await chatOf(from);
      const route = `/chat?id=${encodeURIComponent(room)}`;
      await host.inTurn(async () => {
        if (!app.mobileview) core.gopagev2(route);
        core.apptochat?.(app.mobileview ? route : undefined);
      });
    },
  }),

  "chat.getOrCreateRoom": action({
    needs: ["chat"],
    account: true,
    read: (given) => ({ users: textsIn(given, "users"), parameters: record(given["parameters"]) }),
    run: async (room, from) => (await chatOf(from)).getOrCreateRoom({ ...room, alliasSuffix: from.id }),
  }),

  "chat.send": action({
    needs: ["chat"],
    account: true,
    read: (given) => {
      const { content } = given;
      if (!content) throw missing("content");
      return { roomid: textIn(given, "roomid"), content };
    },
    run: async (message, from) => (await chatOf(from)).sendMessage({ ...message, alliasSuffix: from.id }),
  }),
};

async function chatOf({ app }: Caller): Promise<ChatCore> {
  const core = await app.platform.matrixchat.waitFor();
  if (!core) throw new CodedError("matrixchat.core");
  return core;
}
