/** What people do rarely with their own account: change its settings, follow who invited them, delete it. */
import { CodedError, codeOf } from "../../base/coded-error";
import { waitPromise } from "../../base/wait";
import type { Application } from "../../frame/application";
import { DeleteAccount, Settings } from "../../payloads/account";
import { exclusively } from "../../page/taking-turns";
import { SubscribePrivate } from "../../payloads/relations";
import type { ShownAct } from "../../queue/action";
import { html } from "../../ui/html";
import { referrerOf, type OwnSettings, type Step } from "./account";

type App = Pick<
  Application,
  "Actions" | "deviceStorage" | "localization" | "platform" | "sdk" | "user" | "widgets" | "zsdk"
>;

/** Milliseconds for the chat's server to end the person's account there. */
const PATIENCE = 30_000;

export class AccountActs {
  readonly #app: App;
  readonly #me: string;

  constructor(app: App, me = app.user.address.value) {
    this.#app = app;
    this.#me = me;
  }

  /** Sends settings as they are. */
  async accSet(settings: Settings): Promise<ShownAct> {
    const action = await this.#app.Actions.addActionAndSendIfCan(settings, undefined, this.#me);
    const act = action.get();
    // An act that still waits in the queue is no success yet
    if (!act.relay) this.#app.widgets.successCheck();
    return act;
  }

  /** Changes some of the own settings and keeps the others. */
  accSetMy(changes: OwnSettings = {}): Promise<ShownAct> {
    return exclusively(`settings ${this.#me}`, () => this.#change(changes));
  }

  async #change(changes: OwnSettings): Promise<ShownAct> {
    const { accSet } = this.#app.zsdk;
    // Another device may have changed the other settings
    await accSet.load(this.#me, true);
    const settings = (await accSet.get(this.#me)?.alias()) ?? new Settings();
    if ("pin" in changes) settings.pin.set(changes.pin as string);
    if ("monetization" in changes) settings.monetization.set(changes.monetization);
    if ("paidsubscription" in changes) settings.paidsubscription.set(changes.paidsubscription);
    if ("cover" in changes) settings.cover.set(changes.cover as string);
    try {
      await settings.uploadImages(this.#app.sdk.imageUploader.upload);
    } catch (cause) {
      throw new CodedError("imageerror", { cause });
    }
    return this.accSet(settings);
  }

  /** Offers once to follow who brought this person here, as soon as there are coins for it. */
  async subscribeRef(): Promise<void> {
    const { deviceStorage, zsdk, Actions, localization, widgets } = this.#app;
    const key = referrerOf(this.#me);
    const referrer = deviceStorage.getItem(key);
    if (!referrer) return;
    deviceStorage.removeItem("ref");
    await zsdk.userInfo.load([referrer], true).catch(() => {});
    const account = Actions.getCurrentAccount();
    if (!zsdk.userInfo.get(referrer) || !account) return;
    if (!(await account.updateUnspents().catch(() => undefined)) || account.actualBalance().actual <= 0) return;
    // The question's words come after the start. If they don't, the next block leads here again
    if ((await localization.more("interface").catch(() => "late")) === "late") return;
    // Another call may have asked meanwhile. The note goes before the question stands, as each block leads here again
    if (deviceStorage.getItem(key) !== referrer || this.#app.user.address.value !== this.#me) return;
    deviceStorage.removeItem(key);
    const { name, image, letter } = zsdk.userInfo.getShortForm(referrer);
    const { e } = localization;
    const wants = await widgets.ask(
      html`
        <div class="row">
          <span class="avatar" image="${image || "*"}">${image ? "" : letter}</span>
          <strong>${name || referrer}</strong>
        </div>
      `,
      { header: e("e13290"), btn1text: e("dyes"), btn2text: e("dno") },
    );
    if (!wants) return;
    const follow = new SubscribePrivate();
    follow.address.set(referrer);
    await Actions.addActionAndSendIfCan(follow, undefined, this.#me).catch((error: unknown) =>
      this.#app.platform.errorHandler(error),
    );
  }

  /**
   * Deletes the account everywhere. Fails with "notprepared", "balance" or why the chain refuses it. Answers which servers still
   * keep something.
   */
  async deleteaccount(progress: (step?: Step) => void = () => {}): Promise<readonly string[]> {
    const { sdk, zsdk, Actions, platform, user } = this.#app;
    // Another tab may change the account meanwhile, and each step deletes what belongs to whoever is signed in
    const begin = (step: Step) => {
      if (user.address.value !== this.#me) throw new CodedError("notprepared");
      progress(step);
    };
    try {
      begin("prepare");
      const state = await sdk.ustate.me(true);
      const account = Actions.getCurrentAccount();
      if (!state || !account) throw new CodedError("notprepared");
      const coins = await account.updateUnspents(0).catch(() => undefined);
      if (!coins || account.actualBalance().actual <= 0) throw new CodedError("balance");
      // A trial before anything is deleted: coins that have just arrived can't be spent yet, and the account would stay
      await account
        .prepareAction(new DeleteAccount())
        .prepareTransaction()
        .catch((cause: unknown) => {
          throw new CodedError("balance", { cause });
        });

      const left: string[] = [];
      for (const step of ["removePeertube", "removeMatrix"] as const) {
        begin(step);
        left.push(...(await this.#leave[step]().catch((error: unknown) => [String(codeOf(error, step))])));
      }

      begin("removeBB");
      await Actions.addActionAndSendIfCan(new DeleteAccount(), undefined, this.#me);
      for (const type of ["userInfo", "userState"] as const) zsdk.clear.all(type, this.#me);
      platform.deletedtest.add(this.#me);
      platform.matrixchat.destroy();
      // These only read the account's state again. If that fails, it is deleted all the same
      await Promise.allSettled([sdk.ustate.me(true), sdk.user.get(true)]);
      return left;
    } finally {
      progress();
    }
  }

  /** Servers outside the chain that keep something of the person's. Each step answers where something is left. */
  readonly #leave = {
    removePeertube: async (): Promise<readonly string[]> => {
      const { peertubeHandler } = this.#app.sdk;
      const leave = (host: string) =>
        peertubeHandler.removeAccount(this.#me, { host }).then(
          () => [],
          () => [host],
        );
      return (await Promise.all((await peertubeHandler.allServers()).map(leave))).flat();
    },
    removeMatrix: async (): Promise<readonly string[]> => {
      const { matrixchat } = this.#app.platform;
      try {
        const late = waitPromise(PATIENCE).then(() => Promise.reject(new CodedError("timeout")));
        await Promise.race([matrixchat.deactivateAccount(), late]);
        return [];
      } finally {
        matrixchat.destroy();
        void matrixchat.init().catch(reportError);
      }
    },
  };
}
