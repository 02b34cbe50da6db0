/** Hears of links and things that come from outside the application, from its first moment on. What happens with them is loaded then. */
import type { Application } from "../../../frame/application";
import { splitHref } from "../../../frame/href";
import type * as opening from "./opening";

declare module "../../../page/desktop-channels" {
  interface Channels {
    "nav-message": { heard: { readonly type?: string; readonly msg?: string } };
    "open-chat": { heard: { readonly roomid?: string } };
  }
}

export function hearOutside(app: Application): void {
  const { matrixchat } = app.platform;
  // Once there is a chat it begins with whom the page's address names
  const { connect, publicroom } = splitHref(location.search).parameters;
  matrixchat.connectWith = connect;
  matrixchat.joinRoom = connect ? undefined : publicroom;

  const open = (what: keyof typeof opening) => (message: unknown) =>
    void import("./opening").then((openers) => openers[what](app, message as never)).catch(reportError);
  const { channels, plugins } = app.shell;
  channels?.listen("nav-message", open("navigate"));
  channels?.listen("open-chat", open("openRoom"));
  plugins.ownLinks?.onOpen(open("openLink"));
  plugins.sharedIn?.onIntent(open("receive"));
}
