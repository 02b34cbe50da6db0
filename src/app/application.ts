/**
 * The application object: makes every long-lived service and owns them until the page closes. Making touches no network;
 * `start.ts` takes it from there.
 */
import { makeid } from "../base/ids";
import { OwnLinks } from "../base/own-links";
import { Scope } from "../base/scope";
import type { Application, Options, ReloadOptions } from "../frame/application";
import { decodePath } from "../frame/address-bar";
import { splitHref } from "../frame/href";
import type { ScreenModule } from "../frame/module";
import type { ModuleMap } from "../frame/module-map";
import { ModuleSettings } from "../frame/module-settings";
import { Navigation } from "../frame/navigation";
import { findPageElements, type PageElements } from "../frame/page-elements";
import type { SmallVideoWindow } from "../frame/picture-in-picture";
import type { ScreenId } from "../frame/screen-ids";
import type { Services } from "../frame/services";
import { Localization } from "../localization/localization";
import { Api } from "../net/api";
import { isUnanswered } from "../net/failures";
import { createSystem16 } from "../net/system16";
import type { User } from "../identity/user";
import { isonline, savesupported, savesupportedForBrowser, secure } from "../page/capabilities";
import type { Configuration } from "../page/configuration";
import { Connection } from "../page/connection";
import { isInStandaloneMode } from "../page/device";
import { openDeviceStorage, type DeviceStorage } from "../page/device-storage";
import type { Layout } from "../page/layout";
import { tell } from "../page/listeners";
import type { Logger } from "../page/logger";
import type { PageScroll } from "../page/page-scroll";
import type { PageSize } from "../page/page-size";
import type { PlayingVideo } from "../page/playing-video";
import { RelativeTimes } from "../page/relative-time";
import type { Shell } from "../page/shell";
import { readAccountLists, type AccountLists } from "../platform/people/trust";
import { surroundings } from "../payloads/surroundings";
import { Queue } from "../queue/queue";
import { zSDK } from "../records/record-store";
import { archivePictures, forgetFailedPictures, pictureHosts } from "../ui/pictures";
import { fetchOnce, luck } from "./first-questions";
import { createLogger } from "./logger";
import { MiniApps } from "./mini-apps";
import { createPage, createPullToRefresh } from "./page";
import { createPlatform } from "./platform";
import type { Notifications } from "./notifications";
import { openRecordCache } from "./record-cache";
import { Referrers } from "./referrers";
import { createSdk } from "./sdk";
import { createUser, proxySigner } from "./sign-in";
import type { NetworkState } from "./splash";

/** Services are plain members, because screens inherit them. */
export class CorvellaApplication implements Application {
  /** Lives as long as the page. */
  readonly scope = new Scope();
  readonly meta: Configuration;
  readonly shell: Shell;
  readonly map: ModuleMap;
  readonly modules = new Map<ScreenId, ScreenModule>();
  readonly el: PageElements = findPageElements(document);
  readonly deviceStorage: DeviceStorage = openDeviceStorage(() => localStorage);
  /** A device without a name is here for the first time. `readOptions` gives it one. */
  readonly #isFirstVisit = this.deviceStorage.getItem("device") === null;
  /** The number with which `first-questions.ts` has drawn a proxy and asked it. So `api` begins with the same proxy. */
  readonly #luck = [luck];
  readonly options: Options;
  readonly referrers: Referrers;
  readonly accountLists: AccountLists;
  readonly ownLinks: OwnLinks;
  /** Open while somebody is signed in. */
  notifications: Notifications | undefined;
  splashNetState: NetworkState | undefined;
  /** Called by `start.ts`. */
  isReady = () => {};
  readonly appready = new Promise<void>((resolve) => (this.isReady = resolve));
  isFilled = () => {};
  readonly appfilled = new Promise<void>((resolve) => (this.isFilled = resolve));
  /** Takes over what other tabs have done to the account. Settles when the page shows it. Replaced by `sign-in.ts`. */
  followOthers = (): Promise<void> => Promise.resolve();

  readonly layout: Layout;
  readonly pageScroll: PageScroll;
  readonly pageSize: PageSize;
  readonly relativeTimes: RelativeTimes;
  readonly playing: PlayingVideo;
  readonly smallVideo: SmallVideoWindow;

  readonly localization: Localization;
  readonly errors: Connection;
  readonly Logger: Logger;
  readonly api: Services["api"];
  readonly Actions: Queue;
  readonly zsdk: Services["zsdk"];
  readonly mobile: Services["mobile"];
  readonly actions: Services["actions"];
  readonly events: Services["events"];
  readonly widgets: Services["widgets"];
  readonly settings: ModuleSettings;
  readonly nav: Navigation;
  readonly user: User;
  readonly platform: Services["platform"];
  readonly sdk: Services["sdk"];
  readonly apps: Services["apps"] = new MiniApps(this);

  constructor(meta: Configuration, shell: Shell, map: ModuleMap) {
    this.meta = meta;
    this.shell = shell;
    this.map = map;
    this.accountLists = readAccountLists(meta);
    this.options = readOptions(meta, shell, this.deviceStorage);
    for (const [old, present] of Object.entries(meta.movedPictureHosts ?? {})) pictureHosts.moved.set(old, present);
    this.referrers = new Referrers(this.deviceStorage, splitHref(location.search).parameters);

    this.errors = new Connection(
      {
        isonline: () => this.isonline(),
        platform: () => this.platform,
        nodeTime: () => this.sdk.node.get.refresh(),
        changeProxyIfNeed: () => this.api.changeProxyIfNeed(),
        reconnected: (state) => {
          forgetFailedPictures();
          for (const module of this.modules.values()) tell(module.iclbks, state);
        },
      },
      this.scope,
    );
    // If only pictures failed, `errors` hasn't noticed that the network was gone. They may be asked for again, also a
    // little later, as it can fail once more just after its return
    this.scope.listen(window, "online", () => {
      for (const pause of [0, 2000, 15_000]) this.scope.timeout(forgetFailedPictures, pause);
    });
    // What was written without a network goes out at once
    this.scope.listen(window, "online", () => this.Actions.wake());
    const signer = proxySigner(() => this.user);
    this.api = new Api({
      proxies: meta.network.proxy,
      translateProxy: meta.network.translateProxy,
      fetch: fetchOnce,
      plugins: shell.plugins,
      mobile: shell.kind === "phone" || isInStandaloneMode(),
      desktop: shell.kind === "desktop" && shell.channels !== undefined,
      signer,
      system16: (proxy, direct) => {
        // Without a `proxy` the page looks for the desktop's own one. That isn't signed: a signature has a node's time
        // in it, and no node can be asked yet
        const signs = proxy ? signer : { ...signer, signedIn: () => false };
        return createSystem16(proxy, direct ? shell.channels : undefined, signs);
      },
      localNodeProxy: mayAskNodes(meta, shell)
        ? async () => (await import("../net/localnode/gateway-of-page")).gatewayOfPage(this)
        : undefined,
      reconnect: () => this.notifications?.reconnect(),
      storage: this.deviceStorage,
      connection: this.errors.apiHandlers,
      random: () => this.#luck.pop() ?? Math.random(),
      busy: (on) => this.widgets.globalpreloader(on),
      e: (key) => this.localization.e(key),
      setArchivedVideoServers: (hosts) => {
        this.sdk.videos.setArchivedVideoServers(hosts);
        if (meta.archiveHost) archivePictures(hosts, meta.archiveHost);
      },
    });
    this.scope.own(() => this.api.destroy());
    this.localization = new Localization(meta.displayName, this.deviceStorage, {
      // In the same entry of the history: a step back to the old address would undo the choice
      removeParameters: (name) => this.nav.api.history.removeParameters(name, { replaceState: true }),
      emit: (event, key) => this.apps.emit(event, key),
      reload: () => this.reload({ current: true }),
      clearlocal: () => this.platform.clearlocal(),
      changeLocalization: () => this.platform.matrixchat.changeLocalization(),
    });
    this.relativeTimes = new RelativeTimes(this.localization);
    this.Logger = createLogger(this);

    const page = createPage(this);
    this.layout = page.layout;
    this.pageScroll = page.pageScroll;
    this.pageSize = page.pageSize;
    this.playing = page.playing;
    this.smallVideo = page.smallVideo;
    this.widgets = page.widgets;
    this.actions = { ...page.pageScroll.actions, ...page.smallVideo.actions };
    this.events = page.pageScroll.events;

    this.settings = new ModuleSettings(meta.protocol, this.deviceStorage);
    this.ownLinks = new OwnLinks({
      protocol: meta.protocol,
      host: (meta.test ? meta.turl : meta.url) ?? "",
      publicPath: meta.publicPath,
      page: location,
      shell: shell.kind !== "web",
    });
    const { named, verified } = this.accountLists;
    const paths = new Set(Object.values(this.map).map(({ href }) => href));
    // Pictures are shown from where people's are uploaded to, and from hosts that have moved since
    const moved = [...Object.keys(meta.movedPictureHosts ?? {}), meta.archiveHost ?? ""].map(
      (host) => `https://${host}`,
    );
    const trusted = [meta.pictureHosts?.own?.pictures ?? "", ...moved].filter((address) => URL.canParse(address));
    pictureHosts.own = [...(meta.pictureDomains ?? []), ...trusted.map((address) => new URL(address).hostname)];
    Object.assign(surroundings, {
      test: meta.test,
      address: () => this.user.address.value,
      mayUseReservedNames: () => named.has(this.user.address.value),
      completedTopics: (tags: readonly string[]) => this.sdk.categories.countcompleted(tags),
      preferredTopics: meta.preferredtags?.length ?? 0,
      pictureDomains: pictureHosts.own,
    });
    this.user = createUser(this);
    this.sdk = createSdk(this);
    this.Actions = new Queue(
      () => this.user.address.value,
      async () => {
        const [{ openQueue }] = await Promise.all([import("./open-queue"), this.user.opened()]);
        return openQueue(this);
      },
    );
    this.zsdk = new zSDK({
      api: this.api,
      queue: this.Actions,
      cache: openRecordCache(shell, this.#isFirstVisit),
      address: () => this.user.address.value,
      isReal: (address) => verified.has(address),
      isPath: (name) => paths.has(name),
    });
    this.platform = createPlatform(this);
    this.nav = new Navigation({
      app: this,
      page: window,
      storage: this.deviceStorage,
      links: {
        own: this.ownLinks,
        shell,
        embedded: meta.embedded,
        content: this.el.content,
        services: this,
        touch: () => this.mobileview,
        tick: () => page.mobile.vibration.small(),
      },
      dynamic: async (path) => {
        const name = decodePath(path);
        const address = await this.sdk.users.addressByName(name).catch((error: unknown) => {
          // Without an answer somebody may have this name: the author's page opens, and asks again
          if (isUnanswered(error)) return name;
          throw error;
        });
        return address ? { id: "authorn", essenseData: { address } } : undefined;
      },
      loaded: (module) => this.modules.set(module.id, module),
      windowsChanged: () => this.mobile.reload.initdestroyparallaxAuto(),
    });
    this.mobile = Object.assign(page.mobile, { reload: createPullToRefresh(this) });
  }

  get mobileview(): boolean {
    return this.layout.mobileview;
  }

  get width(): number {
    return this.pageSize.width;
  }

  get height(): number {
    return this.pageSize.height;
  }

  get test(): boolean {
    return this.meta.test;
  }

  get television(): boolean {
    return this.shell.television;
  }

  get electronview(): boolean {
    return this.shell.kind === "desktop";
  }

  get hasTor(): boolean {
    return this.shell.kind === "desktop" || (this.shell.kind === "phone" && !this.shell.ios);
  }

  /** On iPhones the store forbids to offer some things. */
  get #iosPhone(): boolean {
    return this.shell.kind === "phone" && this.shell.ios;
  }

  get boost(): boolean {
    return !this.#iosPhone;
  }

  get zeltdisable(): boolean {
    return this.television || this.#iosPhone;
  }

  get paidsubscriptiondisable(): boolean {
    return this.#iosPhone;
  }

  get ref(): string | undefined {
    return this.referrers.ref;
  }

  get dsubref(): string | undefined {
    return this.referrers.dsubref;
  }

  setref(address: string, onlyIfNone?: boolean): void {
    this.referrers.setref(address, onlyIfNone);
  }

  module<Id extends ScreenId>(id: Id): ScreenModule<Id> | undefined {
    return this.modules.get(id) as ScreenModule<Id> | undefined;
  }

  isonline(): boolean {
    return isonline(this.shell);
  }

  secure(): boolean {
    return secure();
  }

  savesupported(): boolean {
    return savesupported(this.shell);
  }

  savesupportedForBrowser(): boolean {
    return savesupportedForBrowser(this.shell);
  }

  reltime(date?: Date | string): string {
    return this.relativeTimes.reltime(date);
  }

  async reload({ href, current = false }: ReloadOptions = {}): Promise<void> {
    const present = this.nav.get.href();
    this.nav.closeAll();
    await this.user.isState();
    const wanted = typeof href === "function" ? href() : href;
    await this.nav.start(current ? present : this.electronview ? "index" : wanted);
    await this.nav.windowsBack();
  }

  async reloadModules(): Promise<void> {
    this.nav.closeWindows();
    await this.user.isState();
    const loaded = Object.values(this.map).flatMap(({ id }) => this.module(id) ?? []);
    for (const module of loaded) {
      if (!module.inited) continue;
      module.authclbk();
      if (module.map.reload && !module.map.now) void module.restart();
    }
    await this.nav.openAlwaysPresent(loaded.map(({ map }) => map));
  }
}

/**
 * Whether the page may ask nodes itself when no proxy answers. Desktops have a proxy of their own, and pages elsewhere
 * can't reach nodes.
 */
function mayAskNodes({ localNodeProxy, network, test }: Configuration, { kind }: Shell): boolean {
  if (!network.nodes?.length) return false;
  const isNear = test || ["localhost", "127.0.0.1"].includes(location.hostname);
  return localNodeProxy ?? (kind === "phone" || (kind === "web" && isNear));
}

function readOptions(meta: Configuration, shell: Shell, storage: DeviceStorage): Options {
  const device = storage.getItem("device") ?? makeid();
  storage.setItem("device", device);
  return {
    url: shell.kind === "web" ? location.hostname + meta.publicPath.replace(/\/$/, "") : meta.domain,
    address: location.origin,
    localStoragePrefix: meta.protocol,
    device,
    matrix: meta.network.matrix,
    matrixMirrors: meta.network.matrixMirrors,
    peertubeCreds: meta.peertubeCreds ?? { username: "", password: "" },
    peertubeServer: "",
  };
}
