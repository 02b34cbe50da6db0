/**
 * Stands in for services and screens that are not built yet, behind the interfaces that the frame asks of them. Each does
 * nothing and says so; whoever builds the real one removes it here. Two do a little more: the client for proxies really asks
 * them, and the platform takes the start through its states.
 */
import { CodedError } from "../base/coded-error";
import { Shared } from "../base/async";
import { waitPromise } from "../base/wait";
import type { Application } from "../frame/application";
import { nModule, type ScreenModule } from "../frame/module";
import type { ScreenId } from "../frame/screen-ids";
import type {
  ApiService,
  MiniAppsService,
  PlatformSdk,
  PlatformService,
  ProxyInfo,
  QueueService,
  RecordStoreService,
  UserService,
} from "../frame/services";
import type { NodeMethods, ProxyAnswer, ProxyPaths } from "../net/wire";
import type { ProxyAddress } from "../page/configuration";
import type { Connection } from "../page/connection";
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

/** Asks the configured proxies in turn and keeps the first that answers. */
export class LaterApi implements ApiService {
  readonly #proxies: readonly ProxyAddress[];
  readonly #handlers: () => Connection["apiHandlers"];
  readonly #asking = new Shared<number>();
  #current: ProxyAddress | undefined;
  #asked = false;

  constructor(proxies: readonly ProxyAddress[], handlers: () => Connection["apiHandlers"]) {
    this.#proxies = proxies;
    this.#handlers = handlers;
  }

  async initIf(firstRound: () => void = nothing): Promise<void> {
    void this.changeProxyIfNeed().then(firstRound);
  }

  readonly ready = { use: () => this.#current !== undefined || this.#proxies.length === 0 };

  readonly wait = {
    ready: async (_: "use", milliseconds: number) => {
      const end = Date.now() + milliseconds;
      // Once all have refused, waiting longer brings nothing
      while (!this.ready.use() && !this.#asked && Date.now() < end) await waitPromise(20);
    },
  };

  readonly get = { current: (): ProxyInfo | undefined => this.#current, direct: () => undefined };

  async getPeertubeserversList(): Promise<void> {
    await this.#fetch("peertubeserversList", {}).catch(nothing);
  }

  changeProxyIfNeed(): Promise<number> {
    return this.#asking.run("", async () => {
      for (const proxy of this.#proxies) {
        if (!(await this.#fetch("ping", {}, proxy).catch(() => undefined))) continue;
        this.#current = proxy;
        return 1;
      }
      this.#current = undefined;
      this.#asked = true;
      return 0;
    });
  }

  async rpc<Answer>(method: string, parameters: readonly unknown[] = []): Promise<Answer> {
    return (await this.#post(`rpc/${method as keyof NodeMethods}`, { method, parameters, options: {} })) as Answer;
  }

  async #fetch<Path extends keyof ProxyPaths>(path: Path, data: ProxyPaths[Path]["data"], proxy?: ProxyAddress) {
    return (await this.#post(path, data, proxy)) as ProxyPaths[Path]["answer"];
  }

  async #post(path: string, body: unknown, proxy = this.#current): Promise<unknown> {
    const kind = path.startsWith("rpc/") ? { rpc: true } : { api: true };
    try {
      if (!proxy) throw new CodedError("proxy");
      const { host, port, ssl } = proxy;
      const answer = await fetch(`${ssl === false ? "http" : "https"}://${host}:${port}/${path}`, {
        method: "POST",
        headers: { accept: "application/json", "content-type": "application/json" },
        body: JSON.stringify(body),
        signal: AbortSignal.timeout(30_000),
      });
      const read = (await answer.json()) as ProxyAnswer<unknown>;
      if (!("data" in read)) throw new CodedError(typeof read.error === "string" ? read.error : read.error.code);
      this.#handlers().success(kind);
      return read.data;
    } catch (error) {
      this.#handlers().error(kind);
      throw error;
    }
  }
}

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
    await api.wait.ready("use", 6000);
    this.#state("finding");
    const working = api.ready.use() || (await api.changeProxyIfNeed()) > 0;
    if (working) await sdk.node.get.time().catch(nothing);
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
