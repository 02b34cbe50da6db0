/**
 * Stands in for the chat until its code is loaded, which happens for the first account that may have one. What screens
 * have told it by then is handed on.
 */
import { onDemand } from "../../base/on-demand";
import type { Scope } from "../../base/scope";
import type { Application } from "../../frame/application";
import type { ChatBridge } from "../../frame/services";
import type { Chat } from "./chat";

type Waiting = Pick<Chat, "deactivateAccount" | "gopage" | "init" | "openRoom" | "waitFor">;

export function chatDoor(app: Application, scope: Scope): ChatBridge {
  const clbks = new Map<string, () => void>();
  let chat: Chat | undefined;
  let pushToken: string | undefined;
  const late = onDemand<Waiting>(async () => {
    const { Chat: Late } = await import("./chat");
    const { connectWith, joinRoom } = first;
    chat = Object.assign(new Late(app, scope, clbks), { connectWith, joinRoom });
    if (pushToken !== undefined) chat.changeFcm(pushToken);
    return chat;
  });
  const nothing = () => {};
  const { deactivateAccount, gopage, openRoom, waitFor } = late;
  const first: ChatBridge = {
    unread: { count: () => 0, clbks },
    connectWith: undefined,
    joinRoom: undefined,
    init: async () => {
      if (app.meta.chat) await late.init();
    },
    newBlock: () => void first.init().catch(reportError),
    connect: async () => {},
    backtoapp: () => false,
    changeFcm: (token) => (pushToken = token),
    deactivateAccount,
    gopage,
    openRoom,
    waitFor,
    changeMobile: nothing,
    initevents: nothing,
    changePip: nothing,
    changeLocalization: nothing,
    changeTheme: nothing,
    destroy: nothing,
    turnOff: nothing,
  };
  return new Proxy(first, {
    get(_, name) {
      const owner = chat ?? first;
      const value: unknown = Reflect.get(owner, name);
      return typeof value === "function" ? (value.bind(owner) as unknown) : value;
    },
    set: (_, name, value) => Reflect.set(chat ?? first, name, value),
  });
}
