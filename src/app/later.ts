/**
 * Stands in for services and screens that are not built yet, behind the interfaces that the frame asks of them. Each does
 * nothing and says so; whoever builds the real one removes it here. The platform does a little more: it takes the start
 * through its states.
 */
import { CodedError } from "../base/coded-error";
import type { Application } from "../frame/application";
import { nModule, type ScreenModule } from "../frame/module";
import type { ScreenId } from "../frame/screen-ids";
import type {
  MiniAppsService,
  PlatformSdk,
  PlatformService,
  QueueService,
  RecordStoreService,
  UserService,
} from "../frame/services";
import type { System16 } from "../net/bridges";
import type { Signer } from "../net/proxy-request";
import { tell } from "../page/listeners";
import { changeloc } from "../platform/change-language";
import { html, icon } from "../ui/html";

const nothing = () => {};
const settled = () => Promise.resolve();

/** Ids of the screens that were asked for and are not built; a test lists them. */
export const unbuilt = new Set<ScreenId>();

/** The screens that the table names and nobody has built. The always-present ones among them leave their places empty. */
export async function notBuilt(id: ScreenId): Promise<{ default: ScreenModule }> {
  unbuilt.add(id);
  return {
    default: nModule(id, {
      create: () => ({ getdata: () => ({}), wnd: { class: "normalizedmobile", label: id } }),
      index: ({ app, e, module }) =>
        module.now
          ? html``
          : html`
              <div class="columns">
                <section class="column-main">
                  <div class="empty">
                    ${icon("hourglass-medium")}
                    <h1>${e("notBuiltTitle")}</h1>
                    <p>${e("notBuiltText", module.href)}</p>
                    ${
                      app.errors.connection()
                        ? html`<p class="notice notice-bad" role="status">
                            ${icon("warning-circle")}<span>${e("e13230")}</span>
                          </p>`
                        : ""
                    }
                  </div>
                </section>
              </div>
            `,
    }),
  };
}

/** A visitor signs nothing. */
export const laterSigner: Signer = {
  signedIn: () => false,
  signature: () => Promise.reject(new CodedError("notbuilt")),
};

/** Passes on what proxies report; their administration and the desktop's own proxy are missing. */
export function laterSystem16(): System16 {
  const tick: System16["clbks"]["tick"] = new Map();
  const missing = () => Promise.reject(new CodedError("notbuilt"));
  return {
    request: missing,
    rpc: missing,
    fetch: missing,
    listen: nothing,
    stop: nothing,
    tick(report) {
      const { settings, state } = report as { readonly settings?: unknown; readonly state?: unknown };
      tell(tick, settings, state, true);
    },
    clbks: { tick },
    wssdummy: { send: nothing, close: nothing, listen: nothing },
  };
}

/** What the notification socket tells; the list of notifications and the queue will hear it. */
export const laterNotices = {
  queue: { transaction: nothing, block: nothing },
  wsBlock: nothing,
  newBlock: nothing,
  known: () => false,
  present: nothing,
};

export const laterQueue: QueueService = { clbk: nothing, on: nothing, getCurrentAccount: () => undefined };

export const laterRecords: RecordStoreService = {
  share: { load: settled },
  userState: { load: settled },
  userInfo: { load: settled },
  clearStorageAndObjects: nothing,
  clearIdCacheAll: nothing,
};

/** Everybody is a visitor. */
export const laterUser: UserService = {
  isState: () => Promise.resolve(0),
  validate: () => false,
  address: { value: "" },
  signout: settled,
  usePeertube: false,
};

export const laterApps: MiniAppsService = {
  init: nothing,
  destroy: nothing,
  emit: nothing,
  get: { applicationsSearchOld: () => Promise.resolve([]), applicationExternalLink: () => undefined },
  set: { applicationExternalLink: nothing },
};

/** Nothing plays their videos or shows their pictures yet. */
export const laterVideos = { setArchivedVideoServers: nothing };

export const laterPinlock = { init: nothing, ready: nothing };

/** Whether a newer release of the phone's application exists. */
export const laterUpdateCheck = (): Promise<{ version: string } | undefined> => Promise.resolve(undefined);

export class LaterPlatform implements PlatformService {
  readonly #app: Application;
  readonly #state: (state: "connecting" | "finding" | "connected" | "failed") => void;
  readonly preparingUser = false;
  loadingWithErrors = false;
  readonly actionListeners: PlatformService["actionListeners"] = new Map();
  readonly ws = { getMissed: settled };
  readonly matrixchat: PlatformService["matrixchat"] = {
    changeMobile: nothing,
    initevents: nothing,
    changePip: nothing,
    changeLocalization: nothing,
    backtoapp: () => false,
    connectWith: undefined,
    joinRoom: undefined,
    connect: settled,
  };
  readonly ui: PlatformService["ui"];
  readonly external = {
    getFromHash: (): never => {
      throw new CodedError("notbuilt");
    },
  };

  constructor(app: Application, state: (state: "connecting" | "finding" | "connected" | "failed") => void) {
    this.#app = app;
    this.#state = state;
    const say = () => void app.widgets.sitemessage(app.localization.e("notBuiltTitle"));
    this.ui = { changeloc: (changed) => changeloc(app, changed), external: say, showmykey: say, pipvideo: say };
  }

  get focus(): boolean {
    return document.hasFocus();
  }

  async prepare(): Promise<void> {
    const { api, errors, sdk } = this.#app;
    this.#state("connecting");
    // Once all have refused, waiting longer brings nothing
    await Promise.race([api.wait.ready("use", 6000), api.changeProxyIfNeed()]);
    this.#state("finding");
    const working = api.ready.use() || (await api.changeProxyIfNeed()) > 0;
    // Without a proxy it fails, and the connection's state says so
    await sdk.node.get.time().catch(nothing);
    this.#state(working ? "connected" : "failed");
    this.loadingWithErrors = errors.connection();
  }

  errorHandler(_code: string | number, show = false): string {
    const text = this.#app.localization.e("e13230");
    if (show) this.#app.widgets.sitemessage(text);
    return text;
  }

  appstate = (): Promise<void> => this.#app.reload();
  clearlocal = nothing;
  convertUTCSSrel = (date: string): string => this.#app.reltime(date);
}

export function laterSdk(app: Pick<Application, "api">): PlatformSdk {
  const on = { value: true };
  const off = { value: false };
  return {
    users: { addressByName: () => Promise.resolve(undefined) },
    registrations: { showprivate: () => false },
    usersettings: {
      meta: { enablePeertube: off, openlinksinelectron: off, sendUserStatistics: on },
      init: settled,
    },
    ustate: { me: settled },
    user: { get: settled },
    node: {
      get: {
        time: async () => {
          await app.api.rpc("getnodeinfo");
        },
      },
    },
    recommendations: { init: settled },
    videos: { volume: 1 },
    theme: {
      get current() {
        const theme = document.documentElement.getAttribute("theme");
        return theme === "black" || theme === "gray" ? theme : "white";
      },
    },
  };
}
