/** Our own shell: serves the application on this computer, opens Chromium with it, and says in its log what it would show around the window. */
import { join } from "node:path";
import { waitPromise } from "../src/base/wait";
import { Chromium, type ChromiumOptions } from "./chromium-pipe";
import type { DataFolder } from "./data-folder";
import { servePage, type DesktopHost } from "./index";
import { processEnd } from "./shell-line";
import { serveApplication, type ApplicationOptions } from "./shell";
import { PageSockets, SOCKET_PATH } from "./socket";

declare module "../src/page/desktop-channels" {
  interface Channels {
    /** `id`: the name under which the page shows the file to the process that has started the browser. */
    pathOfFile: { ask: (id: string) => string };
  }
}

export interface ShellOptions extends ApplicationOptions, Pick<ChromiumOptions, "program" | "headless" | "flags"> {
  readonly log: (line: string) => void;
}

export interface RunningShell {
  readonly address: string;
  readonly chromium: Chromium;
  close(): Promise<void>;
}

/** Milliseconds for which the browser of a killed process may hold on to the profile. */
const PATIENCE = 10_000;

export async function startShell(options: ShellOptions): Promise<RunningShell> {
  const { program, headless, flags } = options;
  // These lines contain names that strangers have chosen, and a terminal takes some characters for commands
  const log = (line: string) => options.log(line.replace(/[\p{C}\p{Zl}\p{Zp}]+/gu, " "));
  let admit = () => {};
  // The page's scripts wait until its browser has the cookie that shows that it is ours
  const admitted = new Promise<void>((resolve) => (admit = resolve));
  const { origin, address, site, folder, configuration } = await serveApplication(options, admitted);

  const chosen = new Set<string>();
  const { network } = options;
  const ownProxy = network && new URL("/own-proxy", network).href.replace(/^http/, "ws");
  const host = { ...hostWithLog(folder, chosen, log), ownProxy, configuration };
  const sockets = new PageSockets(origin, (line) => {
    const channels = processEnd(line, (error) => log(`Failed: ${String(error)}`));
    channels.answer("pathOfFile", async (id) => {
      const path = typeof id === "string" ? await chromium.pathOf(id, address) : "";
      if (path) chosen.add(path);
      return path;
    });
    return servePage(channels, host);
  });
  site.sockets(SOCKET_PATH, (...asked) => sockets.accept(...asked));

  const profile = join(folder.path, "profile");
  const chromium = await openChromium({ program, headless, flags, profile, address }, sockets.cookie);
  admit();
  return {
    address,
    chromium,
    async close() {
      await chromium.close();
      sockets.close();
      await site.close();
    },
  };
}

async function openChromium(options: ChromiumOptions, cookie: object): Promise<Chromium> {
  for (const until = Date.now() + PATIENCE; ; await waitPromise(PATIENCE / 40)) {
    // The last try says why it fails. No pipe: what people open from the window would end at its next word after us
    const speaks = Date.now() > until;
    const chromium = new Chromium({ ...options, speaks });
    try {
      await chromium.ask("Storage.setCookies", { cookies: [cookie] });
      return chromium;
    } catch {
      if (speaks) throw new Error(`${options.program} can't open its window`);
    }
  }
}

/** Writes to the log what other shells show around the window. */
function hostWithLog(
  folder: DataFolder,
  chosen: ReadonlySet<string>,
  log: (line: string) => void,
): Omit<DesktopHost, "configuration"> {
  let startsAtLogin = folder.startsAtLogin();
  let [badge, notices] = [0, 0];
  return {
    folder: folder.path,
    isChosen: (path) => chosen.has(path),
    startsAtLogin: () => startsAtLogin,
    startAtLogin(enable) {
      log(`Start at login: ${enable ? "on" : "off"} (noted, nothing is registered)`);
      startsAtLogin = folder.noteStartAtLogin(enable).then(() => enable);
      // Whoever asks `startsAtLogin` hears of a failure
      startsAtLogin.catch(() => {});
    },
    showNotice({ title, body }) {
      notices += 1;
      log(`Notice: ${[title, body].filter(Boolean).join(": ")}`);
    },
    closeNotices() {
      if (notices > 0) log("Notices closed");
      notices = 0;
    },
    setBadge(count) {
      if (count !== badge) log(`Badge: ${count || "none"}`);
      badge = count;
    },
  };
}
