/** What happens when somebody presses a button of `cards/relation.ts`: visitors sign in first, and before something ends there is a question. */
import type { OnDemand } from "../../base/on-demand";
import { nameOf } from "../../cards/person";
import type { Application } from "../../frame/application";
import type { LabelKey, Translate } from "../../localization/texts";
import type { AccountActions } from "./account-actions";

type App = Pick<Application, "localization" | "mobile" | "platform" | "sdk" | "user" | "widgets" | "zsdk">;

export class RelationPresses {
  readonly #app: App;
  readonly #actions: OnDemand<AccountActions>;

  constructor(app: App, actions: OnDemand<AccountActions>) {
    this.#app = app;
    this.#actions = actions;
  }

  follow = (address: string, anchor?: Element): Promise<void> =>
    this.#signedIn(async () => {
      const { platform, user } = this.#app;
      // Visitors may turn out to follow them already, or to be them
      if (user.isItMe(address) || platform.api.bond(address).follows) return;
      await this.#actions.subscribeWithDialog(address, anchor);
    });

  unfollow = (address: string): Promise<void> =>
    this.#signedIn(async () => {
      if (await this.#ask((e) => e("e13022", this.#nameOf(address)), "unsub", "ucancel"))
        await this.#actions.unsubscribe(address);
    });

  setNotices = (address: string, wanted: boolean, asks: boolean): Promise<void> =>
    this.#signedIn(async () => {
      if (wanted) return this.#actions.notificationsTurnOn(address);
      if (!asks || (await this.#ask((e) => e("notificationsTurnOffQ"), "dyes", "dno")))
        await this.#actions.notificationsTurnOff(address);
    });

  block = (address: string): Promise<void> =>
    this.#signedIn(async () => {
      if (await this.#ask((e) => e("blockUserQ", this.#nameOf(address)), "dyes", "dno"))
        await this.#actions.blocking(address);
    });

  unblock = (address: string): Promise<void> =>
    this.#signedIn(async () => {
      if (await this.#ask((e) => e("e13023", this.#nameOf(address)), "unblock", "ucancel"))
        await this.#actions.unblocking(address);
    });

  #nameOf(address: string): string {
    return nameOf(this.#app.zsdk.userInfo.getShortForm(address));
  }

  async #signedIn(act: () => Promise<void>): Promise<void> {
    this.#app.mobile.vibration.small();
    let work: Promise<void> | undefined;
    await this.#app.sdk.user.stateAction(() => {
      work = act();
    });
    await work;
  }

  async #ask(question: (e: Translate) => string, yes: LabelKey, no: LabelKey): Promise<boolean> {
    const { localization, user, widgets } = this.#app;
    const me = user.address.value;
    await localization.more("interface").catch(() => {});
    const { e } = localization;
    const isSure = await widgets.ask(question(e), { btn1text: e(yes), btn2text: e(no) });
    // Another account may have signed in while the question stood
    return isSure && me === user.address.value;
  }
}
