/**
 * Whether requests go through Tor, how much has gone which way, and whether a server or this computer's own proxy
 * carries them. Phones have a Tor of their own; on the desktop it belongs to the proxy of that computer.
 */
import { shuffled } from "../../base/random";
import type { Scope } from "../../base/scope";
import { waitPromise } from "../../base/wait";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { Administration, type ServerReport, type ServerSettings } from "../../net/administration";
import type { Proxy16 } from "../../net/proxy";
import type { ShellPlugins } from "../../page/shell";
import type { NetworkStats } from "../../platform/session/broadcaster";
import { isBlockedByTor, tellTorMode, useProxy } from "../../platform/settings/proxy-choice";
import { ServerOrders } from "../../platform/settings/server-orders";
import { keepFocusIn } from "../../ui/kept-focus";
import type { WindowDescriptor } from "../../ui/widgets";
import { fromRunner, toRunner, withChange, type TorSettings } from "./tor-settings";
import { index, type Data } from "./templates";
import "../../ui/kit/choices.css";
import "../../ui/kit/fields.css";
import "../../ui/kit/figures.css";
import "../../ui/kit/settings.css";
import "../../ui/kit/tabs.css";
import "../../ui/kit/tag-fields.css";
import "./index.css";

export default nModule("transportsmanagement", { create: (screen) => new Transports(screen), index });

/** Milliseconds until the last request isn't "now" any more. */
const NOW = 2000;
/** Milliseconds for the phone's Tor to take new settings: it doesn't say when it has. */
const SETTLING = 500;
/** Milliseconds until this computer's proxy is asked once more, if it hasn't told its state. */
const AGAIN = 2000;

class Transports {
  readonly #screen: Screen<"transportsmanagement">;
  #scope: Scope | undefined;
  /** Ends when another proxy becomes the current one. */
  #visit: Scope | undefined;
  #stands: OpeningOf["stands"] = "page";
  #orders: ServerOrders | undefined;
  #report: ServerReport | undefined;
  #settings: TorSettings | undefined;
  #changes: Partial<TorSettings> = {};
  #last: NetworkStats | undefined;
  #isNow = false;
  /** The person is being asked whether to change the proxy, or it is being changed. */
  #isChanging = false;
  #endNow = () => {};
  #show = () => {};

  constructor(screen: Screen<"transportsmanagement">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile", header: this.#screen.e("torusing_Networking"), noButtons: true };
  }

  async getdata({ hear, scope, stands }: OpeningOf<"transportsmanagement">): Promise<Data> {
    const { api, sdk } = this.#screen;
    this.#scope = scope;
    this.#stands = stands;
    this.#changes = {};
    this.#show = () => {};
    if (!this.#isPhone) await api.initIf();
    this.#last = this.#runner || api.get.current()?.direct ? sdk.broadcaster.history.at(-1) : undefined;
    this.#isNow = this.#last !== undefined;
    hear(sdk.broadcaster.clbks, (stats) => this.#hear(stats));
    return this.#data;
  }

  init({ draw, el, scope }: Started<"transportsmanagement", Data>): void {
    keepFocusIn(el, scope);
    this.#show = () => {
      if (scope.closed) return;
      // When a proxy falls silent the application goes on with another one by itself
      if (this.#proxy === this.#orders?.server.proxy) draw(this.#data);
      else this.#begin();
    };
    this.#waitForEnd();
    scope.hear(this.#screen.iclbks, () => void this.#read().catch(() => {}));
    this.#begin();
  }

  /** The proxy that the application uses. Phones reach the network by themselves. */
  get #proxy(): Proxy16 | undefined {
    return this.#isPhone ? undefined : this.#screen.api.get.current();
  }

  get #isPhone(): boolean {
    return this.#screen.app.shell.kind === "phone";
  }

  /** The phone's own Tor. */
  get #runner(): ShellPlugins["tor"] {
    const { hasTor, shell } = this.#screen.app;
    return this.#isPhone && hasTor ? shell.plugins.tor : undefined;
  }

  // What is so now

  /** Begins anew with the proxy that the application uses now. */
  #begin(): void {
    const { e, widgets } = this.#screen;
    this.#visit?.close();
    const visit = (this.#visit = this.#scope?.child());
    this.#report = this.#settings = this.#orders = undefined;
    const proxy = this.#proxy;
    if (proxy && visit) {
      const server = new Administration(proxy);
      this.#orders = new ServerOrders(server, { e, widgets, refresh: () => this.#read() });
      server.follow(visit, {
        report: (report) => {
          this.#report = report;
          this.#show();
        },
        settings: (settings) => this.#take(settings),
      });
    }
    this.#look();
    this.#show();
  }

  /** By itself the proxy tells its settings only when they change, so it is asked until it has answered. */
  #look(): void {
    const visit = this.#visit;
    this.#read().catch(() => visit?.timeout(() => this.#look(), AGAIN));
  }

  async #read(): Promise<void> {
    const [visit, server] = [this.#visit, this.#orders?.server];
    const runner = this.#runner;
    if (runner) this.#put(fromRunner(runner.settings()));
    // Other proxies have no Tor that this application could use
    if (server?.kind !== "computer" || !visit) return;
    const report = await server.report();
    if (visit.closed) return;
    this.#report = report;
    const settings = await server.settings();
    if (!visit.closed) this.#take(settings);
  }

  #take({ tor, useSnowFlake2 }: ServerSettings): void {
    if (this.#orders?.server.kind === "computer") this.#put({ torenabled3: tor || "neveruse", useSnowFlake2 });
  }

  #put(settings: TorSettings): void {
    this.#settings = settings;
    this.#changes = withChange(settings, this.#changes);
    this.#show();
  }

  #hear(stats: NetworkStats): void {
    this.#last = stats;
    this.#isNow = true;
    this.#waitForEnd();
    this.#show();
  }

  #waitForEnd(): void {
    this.#endNow();
    const end = () => {
      this.#isNow = false;
      this.#show();
    };
    this.#endNow = this.#scope?.timeout(end, NOW) ?? (() => {});
  }

  // What people do

  #change(change: Partial<TorSettings>): void {
    if (this.#settings) this.#changes = withChange(this.#settings, { ...this.#changes, ...change });
    this.#show();
  }

  #drop(key: keyof TorSettings): void {
    const { [key]: _, ...left } = this.#changes;
    this.#changes = left;
    this.#show();
  }

  async #save(): Promise<void> {
    const changes = this.#changes;
    const runner = this.#runner;
    if (runner) return this.#saveOnPhone(runner, changes);
    const orders = this.#orders;
    if (orders?.server.kind !== "computer") return;
    const command = () => orders.server.command("set.server.settings", { settings: changes });
    const isDone = (await orders.run(command, { isLong: true })) !== undefined;
    if (isDone && this.#settings && this.#orders === orders) this.#put({ ...this.#settings, ...changes });
    // If the answer was lost, the proxy's state has told by now whether it has changed
    const { torenabled3 } = changes;
    if (torenabled3 && (isDone || this.#settings?.torenabled3 === torenabled3))
      tellTorMode(this.#screen.app, orders.server.proxy, torenabled3);
  }

  async #saveOnPhone(runner: NonNullable<ShellPlugins["tor"]>, changes: Partial<TorSettings>): Promise<void> {
    const { e, widgets } = this.#screen;
    widgets.globalpreloader(true, false, true);
    try {
      await Promise.all([runner.configure?.(toRunner(changes)), waitPromise(SETTLING)]);
    } catch {
      widgets.sitemessage(e("e13293"));
    } finally {
      widgets.globalpreloader(false);
    }
    await this.#read();
  }

  async #changeProxy(): Promise<void> {
    const { api, app, e, widgets } = this.#screen;
    if (this.#isChanging) return;
    // Remembered from the press: by the time of the answer another proxy may be the current one
    const isToServer = this.#proxy?.direct === true;
    const answers = { btn1text: e("dyes"), btn2text: e("dno") };
    this.#isChanging = true;
    const isWanted = await widgets
      .ask(e("torusing_proxychangequestion"), answers)
      .finally(() => (this.#isChanging = false));
    if (!isWanted) return;
    widgets.globalpreloader(true, false, true);
    const direct = api.get.direct();
    const servers = api.get.proxies().filter((proxy) => !proxy.direct);
    // Earlier answers may have come through a Tor that is off by now, so all servers are asked again
    if (isToServer) await Promise.allSettled(servers.map((proxy) => proxy.api.ping()));
    const candidates = isToServer ? shuffled(await api.get.working()) : direct ? [direct] : [];
    const isChanged = await this.#useFirst(app, candidates);
    const isBlocked = !isChanged && isToServer && (await isBlockedByTor(app));
    widgets.globalpreloader(false);
    if (!isChanged) widgets.sitemessage(isBlocked ? e("torusing_blocked", e("torusing_neveruse")) : e("error"));
    else if (!this.#scope?.closed) this.#begin();
  }

  /** Uses the first proxy that answers: one may have fallen silent since it was last heard of. */
  async #useFirst(app: Screen["app"], candidates: readonly Proxy16[]): Promise<boolean> {
    for (const proxy of candidates) if (await useProxy(app, proxy)) return true;
    return false;
  }

  get #data(): Data {
    const { api, app } = this.#screen;
    const proxy = this.#proxy;
    const server = proxy && (this.#orders?.server ?? new Administration(proxy));
    return {
      stands: this.#stands,
      proxy: server && { kind: server.kind, name: server.name },
      mayChange: proxy !== undefined && (proxy.direct || api.get.direct() !== undefined),
      isDesktop: app.shell.kind === "desktop",
      torInfo: server?.kind === "computer" ? (this.#report?.tor.info ?? "") : "",
      settings: this.#settings,
      changes: this.#changes,
      stats: this.#last,
      isNow: this.#isNow,
      on: {
        changeProxy: () => void this.#changeProxy().catch(reportError),
        change: (change) => this.#change(change),
        drop: (key) => this.#drop(key),
        discard: () => {
          this.#changes = {};
          this.#show();
        },
        save: () => void this.#save().catch(reportError),
      },
    };
  }
}
