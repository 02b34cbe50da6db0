/** The other shell: the same process in Electron, with the computer's own notices, badge and start at login. */
import { mkdirSync } from "node:fs";
import { join } from "node:path";
import {
  app,
  BrowserWindow,
  dialog,
  ipcMain,
  Menu,
  nativeImage,
  Notification,
  powerMonitor,
  session,
  shell,
  type ContextMenuParams,
  type IpcMainEvent,
  type IpcMainInvokeEvent,
  type MenuItemConstructorOptions,
  type WebContents,
} from "electron";
import { codeOf } from "../src/base/coded-error";
import type { Heard, PageChannels } from "../src/page/desktop-channels";
import { servePage, type DesktopHost } from "./index";
import { isTest, serveApplication } from "./shell";
import { processEnd, type Line } from "./shell-line";

/** Browsers keep keys and drafts for one address with its port, so it has to stay the same. */
const PORT = 7080;
/** Of links that the web site hands over. */
const SCHEME = "corvella:";
/** What may leave for the computer's other programs. */
const OUTSIDE = ["http:", "https:", "mailto:", "skype:"];

/** Messages to pages that carry no data. */
type Signal = Extract<Heard, `win-${string}` | "pause-message" | "resume-message" | "pinlock-lock">;

interface Page {
  readonly channels: PageChannels;
  readonly leave: () => void;
}

const pages = new Map<WebContents, Page>();
const chosen = new Set<string>();
const notices = new Set<Notification>();
/** For the first page: a link may have started the application. */
let waitingLink = linkIn(process.argv);

if (isTest) {
  // The lock for a single instance belongs to this folder. With a folder of its own the test network's application can
  // run beside the usual one
  const folder = `${app.getPath("userData")}-test`;
  mkdirSync(folder, { recursive: true });
  app.setPath("userData", folder);
}
// Electron may hand over a link before the application is ready
app.on("open-url", (event, link) => {
  event.preventDefault();
  openLink(link);
});
if (app.requestSingleInstanceLock())
  app
    .whenReady()
    .then(start)
    .catch((error: unknown) => {
      const taken = `Port ${PORT + Number(isTest)} is taken. Accounts and drafts belong to it: close what else uses it.`;
      dialog.showErrorBox("Corvella can't start", codeOf(error) === "EADDRINUSE" ? taken : String(error));
      app.exit(1);
    });
else app.quit();

async function start(): Promise<void> {
  const site = import.meta.dirname.replace(/-desktop$/, "");
  const { origin, address, folder, configuration } = await serveApplication({
    site,
    port: PORT,
    folder: join(app.getPath("userData"), "process"),
  });
  const isOurs = (url: string) => URL.canParse(url) && new URL(url).origin === origin;
  const host = { ...hostIn(folder.path), configuration };

  // Only the page itself may use the process: frames of mini-apps and other sites live in the same window
  const isPage = ({ sender, senderFrame }: IpcMainEvent | IpcMainInvokeEvent) =>
    senderFrame !== null && senderFrame === sender.mainFrame && isOurs(senderFrame.url);
  ipcMain.on("join", (event) => {
    if (isPage(event)) joinPage(event.sender, host, isPage);
  });
  ipcMain.handle("chosen", (event, path: unknown) => {
    if (isPage(event) && typeof path === "string") chosen.add(path);
  });
  session.defaultSession.setPermissionRequestHandler((_, __, answer, { requestingUrl }) =>
    answer(isOurs(requestingUrl)),
  );

  app.on("web-contents-created", (_, contents) => {
    contents.on("context-menu", (__, place) => offerEditing(contents, place));
    contents.on("will-attach-webview", (event) => event.preventDefault());
    contents.on("will-navigate", (event) => {
      if (isOurs(event.url)) return;
      event.preventDefault();
      openOutside(event.url);
    });
    contents.setWindowOpenHandler(({ url }) => {
      if (isOurs(url)) openWindow(url);
      else openOutside(url);
      return { action: "deny" };
    });
  });
  app.on("window-all-closed", () => app.quit());
  app.on("second-instance", (_, words) => {
    showWindow();
    openLink(linkIn(words));
  });
  app.setAsDefaultProtocolClient(SCHEME.slice(0, -1));
  powerMonitor.on("suspend", () => signal("pause-message"));
  powerMonitor.on("resume", () => signal("resume-message"));
  powerMonitor.on("lock-screen", () => signal("pinlock-lock"));
  // Linux never tells of a locked screen. There the computer's sleep is the sign
  powerMonitor.on("suspend", () => signal("pinlock-lock"));
  openWindow(address);
}

function openWindow(address: string): void {
  const window = new BrowserWindow({
    width: 1280,
    height: 900,
    autoHideMenuBar: true,
    webPreferences: { preload: join(import.meta.dirname, "preload.cjs"), sandbox: true, contextIsolation: true },
  });
  const { webContents } = window;
  const tell = (name: Signal) => pages.get(webContents)?.channels.send(name, undefined);
  window.on("hide", () => tell("win-hide"));
  window.on("minimize", () => tell("win-minimize"));
  window.on("restore", () => tell("win-restore"));
  window.on("close", () => tell("win-cross"));
  void window.loadURL(address);
}

/** A page that was loaded anew takes the place of the one before. */
function joinPage(contents: WebContents, host: DesktopHost, isPage: (event: IpcMainEvent) => boolean): void {
  pages.get(contents)?.leave();
  const line: Line = {
    send: (frame) => {
      if (!contents.isDestroyed()) contents.send("frame", frame);
    },
    onFrame(listener) {
      contents.ipc.on("frame", (event, frame: unknown) => {
        if (isPage(event)) listener(frame);
      });
    },
  };
  const channels = processEnd(line, console.error);
  const end = servePage(channels, host);
  const leave = () => {
    pages.delete(contents);
    if (!contents.isDestroyed()) contents.ipc.removeAllListeners("frame");
    contents.off("destroyed", leave).off("render-process-gone", leave);
    end();
  };
  pages.set(contents, { channels, leave });
  contents.on("destroyed", leave).on("render-process-gone", leave);
  openLink(waitingLink);
  waitingLink = undefined;
}

function signal(name: Signal): void {
  for (const { channels } of pages.values()) channels.send(name, undefined);
}

function linkIn(words: readonly string[]): string | undefined {
  return words.find((word) => word.startsWith(SCHEME));
}

function openLink(link: string | undefined): void {
  if (!link) return;
  const window = BrowserWindow.getFocusedWindow();
  const [first] = pages.values();
  const page = (window && pages.get(window.webContents)) ?? first;
  if (page) page.channels.send("nav-message", { type: "action", msg: link });
  else waitingLink = link;
}

/** The menu for cutting, copying and pasting. Browsers have one, Electron's windows don't. */
function offerEditing(contents: WebContents, place: ContextMenuParams): void {
  const { canCut, canCopy, canPaste, canSelectAll } = place.editFlags;
  const words = place.dictionarySuggestions.map((word) => ({
    label: word,
    click: () => contents.replaceMisspelling(word),
  }));
  const editing: MenuItemConstructorOptions[] = [
    { role: "cut", enabled: canCut },
    { role: "copy", enabled: canCopy },
    { role: "paste", enabled: canPaste },
    { role: "selectAll", enabled: canSelectAll },
  ];
  if (place.isEditable) Menu.buildFromTemplate([...words, ...editing]).popup();
  else if (place.selectionText.trim()) Menu.buildFromTemplate([{ role: "copy" }]).popup();
}

function openOutside(url: string): void {
  if (URL.canParse(url) && OUTSIDE.includes(new URL(url).protocol)) void shell.openExternal(url);
}

function showWindow(): void {
  const [window] = BrowserWindow.getAllWindows();
  if (window?.isMinimized()) window.restore();
  window?.focus();
}

function hostIn(folder: string): Omit<DesktopHost, "configuration"> {
  return {
    folder,
    isChosen: (path) => chosen.has(path),
    // Linux has no such list: there it stays off
    startsAtLogin: async () => app.getLoginItemSettings().openAtLogin,
    startAtLogin: (enable) => app.setLoginItemSettings({ openAtLogin: enable }),
    showNotice({ title, body, image }, open) {
      const notice = new Notification({ title, body, ...(image && { icon: nativeImage.createFromDataURL(image) }) });
      // The notice has to be held on to: otherwise a press on it finds nobody
      notices.add(notice);
      notice.on("close", () => notices.delete(notice));
      notice.on("click", () => {
        showWindow();
        open?.();
      });
      notice.show();
    },
    closeNotices() {
      for (const notice of notices) notice.close();
      notices.clear();
    },
    setBadge: (count) => void app.setBadgeCount(count),
  };
}
