/** What the page tells the computer around it: notices, the number on the icon, the start at login. */
import type { DesktopNotice } from "../src/notify/presenter";
import type { PageChannels } from "../src/page/desktop-channels";
import { choiceOf } from "./notices";

/** What a shell does on this computer, each in its own way. */
export interface ComputerHost {
  /** The application starts when somebody logs in. */
  startsAtLogin(): Promise<boolean>;
  startAtLogin(enable: boolean): void;
  /** A press on the notice of a chat calls `open`. */
  showNotice(notice: Omit<DesktopNotice, "roomid">, open: (() => void) | undefined): void;
  closeNotices(): void;
  /** The number on the application's icon; 0 takes it away. */
  setBadge(count: number): void;
}

/** Longer words of a notice are cut: no system shows more. */
const LONGEST = 1000;

export function obeyPage(channels: PageChannels, host: ComputerHost): () => void {
  const choice = choiceOf(host);
  const ends = [
    channels.listen("electron-focus", (message) => choice.isRead(channels, message === true)),
    channels.listen("electron-autoLaunchManage", (message) => {
      const { enable } = recordOf(message);
      if (typeof enable === "boolean") host.startAtLogin(enable);
    }),
    channels.listen("electron-notification-show", (message) => {
      const { title, body, image, roomid } = recordOf(message);
      const notice = { title: wordsOf(title), body: wordsOf(body), image: pictureOf(image) };
      const open = typeof roomid === "string" && roomid ? () => channels.send("open-chat", { roomid }) : undefined;
      const words = JSON.stringify([notice.title, notice.body, roomid]);
      if ((notice.title || notice.body) && choice.isWanted(channels, words)) host.showNotice(notice, open);
    }),
    channels.listen("electron-notification-close", (message) => {
      if (message === "all") host.closeNotices();
    }),
    // The page tells the same number to the tray's icon, too
    channels.listen("update-badge", (count) => {
      if (count === null) host.setBadge(0);
      else if (typeof count === "number" && Number.isSafeInteger(count) && count >= 0) host.setBadge(count);
    }),
  ];
  return () => {
    for (const end of ends) end();
    choice.isRead(channels, false);
  };
}

function recordOf(value: unknown): Readonly<Record<string, unknown>> {
  return typeof value === "object" && value !== null ? (value as Readonly<Record<string, unknown>>) : {};
}

function wordsOf(value: unknown): string {
  return typeof value === "string" ? value.slice(0, LONGEST) : "";
}

/** Only what the page has drawn itself: an address would be asked by the system, past all rules of the page. */
function pictureOf(value: unknown): string {
  return typeof value === "string" && /^data:image\/(?:png|jpeg|webp);base64,[\w+/=]+$/.test(value) ? value : "";
}
