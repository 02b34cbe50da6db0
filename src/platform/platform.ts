/** The hub of everything that concerns the signed-in person: services, errors, time, start and end of a session. */
import { convertDate, dateToStrUTCSS, utcStrToDate } from "../base/dates";
import { onDemand, type OnDemand } from "../base/on-demand";
import type { Scope } from "../base/scope";
import type { PostControls } from "../cards/host";
import type { Application } from "../frame/application";
import type { ActionOutcome, ChatBridge, PlatformUi } from "../frame/services";
import type { Bell } from "../notify/bell";
import type { ActiveCall, Calls } from "./session/calls";
import { Clearings } from "./session/clearing";
import { late } from "./session/late-errors";
import { FocusListener, type FocusHost } from "./session/focus-listener";
import type { DonationAlerts } from "./money/donation-alerts";
import { mp } from "./money/money-texts";
import type { Embedding } from "./posts/embedding";
import type { Effects } from "./session/effects";
import type { Sounds } from "./session/sounds";
import { StartUp, type StartUpHost } from "./session/start-up";
import { TitleManager } from "./session/title-manager";
import { PeopleApi } from "./people/api";
import { postControls } from "./posts/post-controls";
import type { AccountLists } from "./people/trust";

declare module "../frame/services" {
  interface Services {
    readonly platform: Platform;
  }
  interface PlatformUi {
    /** What people can do with the posts of any list. */
    readonly postControls: PostControls;
  }
}

export interface PlatformHost {
  readonly app: Application;
  readonly scope: Scope;
  readonly lists: AccountLists;
  readonly startUp: Omit<StartUpHost, "app" | "scope">;
  readonly focus: Pick<FocusHost, "pinlock" | "smallWindow" | "pauseVideo" | "reconnect" | "resynchronizeChat">;
  readonly matrixchat: ChatBridge;
  readonly notices: Bell;
  readonly ui: Omit<PlatformUi, "changeloc" | "postControls" | "showmykey">;
  /** Loads notices that were missed while the socket was closed. */
  getMissed(initial?: boolean): Promise<void>;
  closeNotifications(): void;
}

/** What the element for calls reports. `Calls` has a method for each. */
const CALLBACKS = [
  "changeTitle",
  "getUserInfo",
  "onError",
  "onInitCall",
  "onIncomingCall",
  "onConnected",
  "onEnded",
  "changeView",
] as const satisfies readonly (keyof Calls)[];

/** Milliseconds until the code for sounds is loaded. Before that notices and gifts are silent. */
const SOUNDS = 35_000;

export class Platform {
  readonly #app: Application;
  readonly #lists: AccountLists;
  readonly #startUp: StartUp;
  readonly #clearings: Clearings;
  readonly #focus: FocusListener;
  readonly titleManager: TitleManager;
  readonly actionListeners = new Map<string, (outcome: ActionOutcome) => void>();
  /** Accounts that were deleted since the page was opened. */
  readonly deletedtest = new Set<string>();
  readonly api: PeopleApi;
  readonly effects: OnDemand<Effects>;
  readonly matrixchat: ChatBridge;
  readonly notices: Bell;
  /** Writes amounts of coins. */
  readonly mp = mp;
  readonly ui: PlatformUi;
  /** Draws posts, accounts, feeds … into any element. */
  readonly papi: OnDemand<Embedding>;
  readonly ws: { getMissed(initial?: boolean): Promise<void> };
  /** The logo and some icons wear something for the season. */
  readonly ischristmastime = isChristmasTime(new Date());
  sounds: Sounds | undefined;
  /** Takes donations to be shown, while the screen for them stands. */
  donateAnimation: DonationAlerts | undefined;

  activecall: ActiveCall | undefined;
  /** What the element for calls starts with. It comes in a package of its own, as `chat/core.ts` says. */
  readonly getCallsOptions: () => object;

  constructor(host: PlatformHost) {
    const { app, scope, lists, matrixchat, ui, getMissed } = host;
    this.#app = app;
    this.#lists = lists;
    this.matrixchat = matrixchat;
    this.notices = host.notices;
    this.api = new PeopleApi(app, this.actionListeners);
    this.effects = onDemand(async () => new (await import("./session/effects")).Effects(app));
    this.ui = {
      ...ui,
      showmykey: (options) =>
        void import("./session/secret-question").then(({ showmykey }) => showmykey(app, options), reportError),
      postControls: postControls(app, this),
      changeloc: (changed) =>
        void import("./settings/change-language").then(({ changeloc }) => changeloc(app, changed), this.errorHandler),
    };
    this.papi = onDemand<Embedding>(async () => new (await import("./posts/embedding")).Embedding(app));
    this.ws = { getMissed };
    this.titleManager = new TitleManager(app.meta.displayName);
    this.getCallsOptions = () => {
      const calls = onDemand<Calls>(
        async () => new (await import("./session/calls")).Calls(app, host.focus.pauseVideo),
      );
      return {
        el: document.getElementById("corvellaCalls") ?? undefined,
        parameters: {
          ...Object.fromEntries(CALLBACKS.map((name) => [name, calls[name]])),
          getWithLocale: app.localization.e,
        },
      };
    };
    this.#startUp = new StartUp({ ...host.startUp, app, scope });
    this.#clearings = new Clearings(app, this.#startUp, host.closeNotifications);
    this.#focus = new FocusListener({
      ...host.focus,
      app,
      now: () => this.currentTime(),
      clearStorageLight: () => this.#clearings.clearStorageLight(),
      update: () => this.#clearings.update(),
      clearTitle: () => this.titleManager.clear(),
    });
    this.#focus.init(scope);
    if (app.shell.channels)
      void import("./session/desktop-updates").then((updates) => updates.offerDesktopUpdates(app, scope));
    if (app.shell.kind !== "phone")
      scope.timeout(
        () =>
          void import("./session/sounds").then(({ Sounds: Player }) => (this.sounds = new Player())).catch(() => {}),
        SOUNDS,
      );
  }

  get focus(): boolean {
    return this.#focus.focus;
  }

  /** Listeners for when the person leaves the page, and for when they come back, with the seconds between. */
  get clbks(): FocusListener["clbks"] {
    return this.#focus.clbks;
  }

  get preparingUser(): boolean {
    return this.#startUp.preparingUser;
  }

  /** The account for which the platform was prepared last: empty for a visitor, nothing before the first time. */
  get preparedFor(): string | undefined {
    return this.#startUp.preparedFor;
  }

  get loadingWithErrors(): boolean {
    return this.#startUp.loadingWithErrors;
  }

  set loadingWithErrors(value: boolean) {
    this.#startUp.loadingWithErrors = value;
  }

  /** How high the chain is; 0 until it is known. */
  get currentBlock(): number {
    return this.#app.sdk.node.get.currentBlock;
  }

  /** Seconds by which the node's clock is ahead of the device's. */
  get timeDifference(): number {
    return this.#app.sdk.node.get.timeDifference;
  }

  prepare = (drawable?: () => void): Promise<void> => this.#startUp.prepare(drawable);
  prepareUser = (): Promise<void> => this.#startUp.prepareUser();
  acceptterms = (): Promise<boolean> => this.#startUp.acceptterms();

  clear = (fast?: boolean): void => this.#clearings.clear(fast);
  clearlocal = (): void => this.#clearings.clearlocal();
  restart = (): Promise<void> => this.#clearings.restart();
  appstate = (): Promise<void> => this.#clearings.appstate();
  recover = (): Promise<boolean> => this.#clearings.recover();
  appstateclbk = (action: () => void): Promise<void> => this.#clearings.appstateclbk(action);

  errorHandler = (failure: unknown, detail?: string): void => {
    const app = this.#app;
    void import("./session/errors").then(
      ({ ErrorTable }) => new ErrorTable(app).errorHandler(failure, detail),
      () => app.widgets.sitemessage(app.localization.e("e13230")),
    );
  };

  /**
   * The text for an error, without waiting. All screens but the first ones load the table of texts. If it is missing it
   * couldn't be loaded, so the answer is that there is no network.
   */
  errorHandlerSimple = (error: unknown, detail?: string): string => {
    const app = this.#app;
    return late.ErrorTable ? new late.ErrorTable(app).errorHandlerSimple(error, detail) : app.localization.e("e13230");
  };

  /** One of the makers' own accounts, on which new things are tried. */
  istest(): boolean {
    return this.#lists.tests.has(this.#app.user.address.value);
  }

  /** The node's time in seconds; everything that is compared with its records is measured with it. */
  currentTime(date = new Date()): number {
    return Math.floor(date.getTime() / 1000) + this.timeDifference;
  }

  currentTimeSS(): string {
    return dateToStrUTCSS(new Date(Date.now() + this.timeDifference * 1000));
  }

  /** A time of the chain in words: the whole date, or how long ago that was. */
  convertUTCSS = (text: string): string => convertDate(dateToStrUTCSS(this.#onDevice(text)));
  convertUTCSSrel = (text: string): string => this.#app.reltime(this.#onDevice(text));

  #onDevice(text: string): Date {
    return new Date(utcStrToDate(text).getTime() - this.timeDifference * 1000);
  }
}

export function isChristmasTime(date: Date): boolean {
  const [month, day] = [date.getMonth(), date.getDate()];
  return (month === 11 && day >= 15) || (month === 0 && day <= 15);
}
