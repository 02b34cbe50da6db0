/**
 * Brings the platform to life: finds a proxy, then prepares everything for who is signed in. The first screen waits for it, so nothing
 * here waits longer than it has to, and whatever fails is no reason to show nothing.
 */
import { codeOf } from "../../base/coded-error";
import type { Scope } from "../../base/scope";
import { waitPromise } from "../../base/wait";
import type { Application } from "../../frame/application";
import { isUnanswered } from "../../net/failures";
import { ricfbl } from "../../page/idle";

/** Something that begins anew for each account, once the page has nothing better to do. */
export interface LaterService {
  readonly name: string;
  start(app: Application): unknown;
}

/** The same for what can't wait: it begins before the first screen, or with the keys and the queue. */
export interface AccountService extends LaterService {
  readonly when: "first" | "signing";
}

export interface StartUpHost {
  readonly app: Application;
  readonly scope: Scope;
  readonly accountServices: readonly AccountService[];
  readonly laterServices: () => Promise<readonly LaterService[]>;
  /** The first screen can be drawn before anything can be signed or sent. */
  mayReadFirst(address: string): boolean;
  /** What the splash says. */
  networkState(state: "connecting" | "finding" | "connected" | "failed"): void;
  openNotifications(): Promise<void>;
  /** Hands the session's coins and keys to the mini-apps. */
  initApplications(): void;
  updateTags(): void;
  showkeyafterregistration(): void;
}

interface AccountPreparation {
  /** Settles when the first screen has what it needs of the account. */
  readonly first: Promise<unknown>;
  begin(when: AccountService["when"]): Promise<unknown>;
  hasLeft(): boolean;
}

/** Milliseconds. */
const NETWORK_PATIENCE = 6000;
/** After that, for the last proxies whose answer is still awaited. */
const LAST_CHANCE = 2000;
/** One service that hangs must not keep everything from the person. */
const SERVICE_PATIENCE = 8000;
/** Until a service is started again whose code or answer didn't come. Each further time it takes twice as long. */
const AGAIN = 5000;
const SOON = 1000;
const REMINDERS = 3000;
const TERMS = 5000;
const ACCEPTED = "acceptterms";

export class StartUp {
  readonly #host: StartUpHost;
  preparing = false;
  preparingUser = false;
  loadingWithErrors = false;
  /** Empty for a visitor, also when somebody has just left. */
  preparedFor: string | undefined;
  /** For whom records were kept the last time. */
  #address: string | undefined;
  /** Closes when somebody is prepared anew. */
  #preparation: Scope | undefined;

  constructor(host: StartUpHost) {
    this.#host = host;
  }

  /**
   * Settles when the first screen can be seen; `drawable` hears already when it can be drawn. Never fails: screens say by themselves
   * what is missing.
   */
  async prepare(drawable = () => {}): Promise<void> {
    const { app, scope, networkState, updateTags } = this.#host;
    const { sdk, api } = app;
    this.preparing = true;
    sdk.registrations.load();
    sdk.captcha.load();
    networkState("connecting");
    const network = this.#findNetwork();
    if (app.shell.channels)
      void Promise.all([import("./node-updates"), network]).then(([updates]) => updates.offerNodeUpdates(app, scope));
    scope.timeout(() => {
      updateTags();
      void sdk.node.get.time().catch(() => {});
    }, SOON);
    void network
      .then(() => api.getPeertubeserversList())
      .catch((error: unknown) => app.Logger.error({ err: "PEERTUBE", code: codeOf(error), level: "diagnostics" }));
    await this.prepareUser();
    sdk.theme.load();
    drawable();
    // Only visitors wait for the network: members find their records on the device
    if (!(await app.user.isState())) {
      await network;
      this.loadingWithErrors = app.errors.connection();
    }
    this.preparing = false;
  }

  async prepareUser(): Promise<void> {
    const { app, scope, initApplications } = this.#host;
    this.preparingUser = true;
    this.#preparation?.close();
    this.#preparation = scope.child();
    app.platform.matrixchat.destroy();
    const isSignedIn = (await app.user.isState()) === 1;
    const address = app.user.address.value;
    // What somebody else was shown, or a visitor, is not for this person
    if (this.#address !== undefined && this.#address !== address) {
      app.zsdk.clearStorageAndObjects();
      app.zsdk.clearIdCacheAll();
    }
    this.#address = this.preparedFor = address;
    if (isSignedIn) await this.#prepareAccount();
    app.Logger.info({
      actionId: "SESSION_STARTED",
      actionSubType: isSignedIn ? "AUTHORIZED_SESSION" : "UNAUTHORIZED_SESSION",
    });
    initApplications();
    this.loadingWithErrors = app.errors.connection();
    this.preparingUser = false;
    if (isSignedIn) scope.timeout(() => void this.acceptterms().catch(reportError), TERMS);
  }

  /** The phone's store asks that people agree to the terms first. Answers whether they have. */
  async acceptterms(): Promise<boolean> {
    const { nav, meta, shell, deviceStorage } = this.#host.app;
    if (shell.kind !== "phone" || !meta.fromStore || deviceStorage.getItem(ACCEPTED)) return true;
    if (!(await nav.api.ask("terms", {}))) return false;
    deviceStorage.setItem(ACCEPTED, new Date().toISOString());
    return true;
  }

  async #findNetwork(): Promise<void> {
    const { app, networkState } = this.#host;
    const { api } = app;
    let working = 0;
    const look = async () => (working = await api.changeProxyIfNeed().catch(() => 0));
    // The gateway to nodes may answer, too, but nobody has chosen it yet
    const isWorking = () => working > 0 || api.ready.useexternal();
    // Once all have refused, waiting longer brings nothing
    await Promise.race([api.wait.ready("useexternal", NETWORK_PATIENCE), look()]);
    networkState("finding");
    if (!isWorking()) await Promise.race([look(), waitPromise(LAST_CHANCE)]);
    networkState(isWorking() ? "connected" : "failed");
    if (isWorking()) return;
    const direct = api.get.direct();
    // Somebody's question may have gone there by itself meanwhile
    if (direct && direct !== api.get.current()) await (await import("./direct-dialog")).directdialog(app, direct.id);
    // The first screen says so at once. Asking a silent proxy for it would keep that screen from everybody
    if (api.ready.useexternal() || api.get.current()?.direct) networkState("connected");
    else app.errors.apiHandlers.error({ rpc: true });
  }

  async #prepareAccount(): Promise<void> {
    const { app, accountServices, mayReadFirst } = this.#host;
    const address = app.user.address.value;
    const preparation = this.#preparation;
    // After a sign-out or a change of account somebody else is being prepared, and a closed page prepares nobody
    const hasLeft = () => app.user.address.value !== address || preparation?.closed === true;
    const begin = (when: AccountService["when"]) => {
      const services = accountServices.filter((service) => service.when === when);
      return Promise.all(services.map((service) => this.#start(service, hasLeft)));
    };
    const first = begin("first");
    const prepareSigning = () => this.#prepareSigning({ first, begin, hasLeft });
    if (!this.preparing || !mayReadFirst(address)) return prepareSigning();
    await first;
    // If no node knows the account it may just be registering, which only the queue can tell
    if (!app.zsdk.userState.getmy()) return prepareSigning();
    void app.appfilled.then(() => (hasLeft() ? undefined : prepareSigning())).catch(reportError);
  }

  /** The keys, the queue, and all that needs them. */
  async #prepareSigning(preparation: AccountPreparation): Promise<void> {
    const { app, scope, openNotifications, showkeyafterregistration } = this.#host;
    const { first, begin, hasLeft } = preparation;
    const { Actions, user, sdk } = app;
    const address = user.address.value;
    const keys = user.opened().then(() => begin("signing"));
    await Promise.all([Actions.prepare(), keys]).catch((error: unknown) => {
      if (hasLeft()) return;
      reportError(error);
      // Their code may not have come
      this.#preparation?.timeout(() => hasLeft() || void this.#prepareSigning(preparation), AGAIN);
    });
    await first;
    if (hasLeft()) return;
    // Other sites show the page to people who came for one post
    if (!app.meta.embedded) void openNotifications().catch(reportError);
    scope.timeout(() => {
      showkeyafterregistration();
      if (sdk.user.isjury()) void sdk.jury.updatejurycount().catch(() => {});
    }, REMINDERS);
    const account = await Actions.addAccount(address).catch(() => undefined);
    if (hasLeft()) return;
    if (app.zsdk.userState.getmy()) account?.setStatus(true);
    account?.setKeys(user.keys() ?? null);
    void account?.updateUnspents().catch(() => {});
    ricfbl(() => void this.#beginLater(hasLeft));
    document.documentElement.classList.toggle("testaddress", app.platform.istest());
  }

  /** Begins the services that can wait. If their code doesn't come, it is asked for again. */
  async #beginLater(hasLeft: () => boolean): Promise<void> {
    if (hasLeft()) return;
    const services = await this.#host.laterServices().catch(() => undefined);
    if (hasLeft()) return;
    if (services) for (const service of services) void this.#start(service, hasLeft);
    else this.#preparation?.timeout(() => void this.#beginLater(hasLeft), AGAIN);
  }

  /** Settles when the service has reported, and in any case after a while. */
  async #start({ name, start }: LaterService, hasLeft: () => boolean): Promise<void> {
    const { app } = this.#host;
    const preparation = this.#preparation;
    const work = async (pause: number): Promise<void> => {
      try {
        await start(app);
      } catch (error) {
        // What belongs to somebody who has gone is missed by nobody
        if (hasLeft()) return;
        // A short break, or the page is just being left
        if (codeOf(error) === "notloaded" || isUnanswered(error))
          preparation?.timeout(() => hasLeft() || void work(2 * pause), pause);
        else reportError(new Error(`${name} could not start`, { cause: error }));
      }
    };
    await Promise.race([work(AGAIN), waitPromise(SERVICE_PATIENCE)]);
  }
}
