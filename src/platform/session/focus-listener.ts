/** Notices when the application is left and when the person comes back, in each shell in its own way, and refreshes what has aged. */
import type { Scope } from "../../base/scope";
import type { Application } from "../../frame/application";
import { isInStandaloneMode } from "../../page/device";
import { tell } from "../../page/listeners";

declare module "../../page/desktop-channels" {
  interface Channels {
    /** The window has left the screen, or the computer rests. */
    "win-hide": { heard: undefined };
    "win-minimize": { heard: undefined };
    "pause-message": { heard: undefined };
    "win-restore": { heard: undefined };
    "resume-message": { heard: undefined };
    /** Somebody closes the window; the application may go on in the tray. */
    "win-cross": { heard: undefined };
  }
}

type App = Pick<Application, "Actions" | "mobile" | "platform" | "shell" | "user">;

/** Seconds after which feeds and coins are worth asking for again. */
const LONG = 120;
/** A window that is closed loses the focus a little later. */
const CLOSING = 200;
/** Milliseconds between two looks at the clock, which tells who has slept. */
const LOOK = 10_000;

export interface FocusHost {
  readonly app: App;
  /** The node's time in seconds. */
  now(): number;
  /** Covers the page if it was left for too long. */
  readonly pinlock: { check(): void; flush(): void } | undefined;
  /** What goes on beside the page in a small window: an active call, else a video that plays. */
  smallWindow(): HTMLElement | undefined;
  /** Pauses the video that plays in the page itself. */
  pauseVideo(): void;
  /** Opens a new line for notices, which brings what has come meanwhile. */
  reconnect(): void;
  clearStorageLight(): void;
  /** The chat has to catch up. */
  resynchronizeChat(): void;
  update(): Promise<void>;
  clearTitle(): void;
}

export class FocusListener {
  readonly #host: FocusHost;
  /** The application has the person's attention. */
  focus = true;
  #left: number | undefined;
  /** When the clock was last looked at, in milliseconds. */
  #looked = Date.now();
  #scope: Scope | undefined;
  /** Told how many seconds the person was away. */
  readonly clbks = {
    _focus: new Map<string, (seconds: number) => void>(),
    _unfocus: new Map<string, () => void>(),
  };

  constructor(host: FocusHost) {
    this.#host = host;
  }

  get inited(): boolean {
    return this.#scope !== undefined && !this.#scope.closed;
  }

  init(parent: Scope): void {
    this.destroy();
    const scope = parent.child();
    this.#scope = scope;
    const { shell } = this.#host.app;
    const away = () => this.#away();
    if (shell.kind === "phone") {
      scope.listen(document, "pause" as keyof DocumentEventMap, away);
      scope.listen(document, "resume" as keyof DocumentEventMap, () => void this.#back());
      return;
    }
    // Looks at the clock here, too: otherwise its next look would have the person come back a second time
    const back = () => void this.#back(this.#secondsOfSleep() > 0);
    scope.listen(window, "blur", away);
    scope.listen(window, "focus", back);
    this.#looked = Date.now();
    scope.interval(() => {
      const slept = this.#secondsOfSleep();
      if (slept > 0 && this.focus) void this.#back(true, slept);
    }, LOOK);
    const { channels } = shell;
    if (!channels) return;
    for (const name of ["win-hide", "win-minimize", "pause-message"] as const) scope.own(channels.listen(name, away));
    for (const name of ["win-restore", "resume-message"] as const) scope.own(channels.listen(name, back));
    const closing = () =>
      scope.timeout(() => {
        if (!this.focus && !this.#host.smallWindow()) this.#host.pauseVideo();
      }, CLOSING);
    scope.own(channels.listen("win-cross", closing));
  }

  destroy(): void {
    this.#scope?.close();
  }

  /**
   * Seconds that the computer has slept, if they were many. No event tells of that: whoever closes a computer doesn't
   * leave the page on it, nor come back to it in the morning, and connections end without a word.
   */
  #secondsOfSleep(): number {
    const slept = (Date.now() - this.#looked) / 1000;
    this.#looked = Date.now();
    if (slept <= LONG) return 0;
    this.#host.reconnect();
    return slept;
  }

  async #back(hasNewLine = false, seconds = this.#secondsAway()): Promise<void> {
    const { app, pinlock, clearStorageLight, resynchronizeChat, update, clearTitle } = this.#host;
    this.focus = true;
    pinlock?.check();
    const isApp = app.shell.kind !== "web" || isInStandaloneMode();
    if (seconds > LONG && isApp) {
      clearStorageLight();
      void app.Actions.getCurrentAccount()
        ?.updateUnspents()
        .catch(() => {});
    }
    app.shell.channels?.send("electron-notification-close", "all");
    if (seconds > LONG && app.shell.kind === "phone") resynchronizeChat();
    // A new line asks by itself, once there is a network
    if (!hasNewLine) void app.platform.ws.getMissed().catch(() => {});
    clearTitle();
    if (await app.user.isState()) void update();
    tell(this.clbks._focus, seconds);
  }

  #secondsAway(): number {
    return this.#left === undefined ? 0 : this.#host.now() - this.#left;
  }

  #away(): void {
    const { app, now, pinlock, smallWindow } = this.#host;
    this.focus = false;
    this.#left = now();
    pinlock?.flush();
    tell(this.clbks._unfocus);
    const shown = smallWindow();
    if (shown) void app.mobile.pip?.enable(shown);
  }
}
