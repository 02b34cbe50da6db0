/** What happens when somebody presses a button of `cards/relation.ts`: visitors sign in first, and before something ends there is a question. */
import type { OnDemand } from "../../base/on-demand";
import { nameOf } from "../../cards/person";
import type { Application } from "../../frame/application";
import type { LabelKey } from "../../localization/texts";
import type { AccountActions } from "./account-actions";

type App = Pick<Application, "localization" | "mobile" | "sdk" | "user" | "widgets" | "zsdk">;

export class RelationPresses {
  readonly #app: App;
  readonly #actions: OnDemand<AccountActions>;

  constructor(app: App, actions: OnDemand<AccountActions>) {
    this.#app = app;
    this.#actions = actions;
  }

  follow = (address: string, anchor?: Element): Promise<void> =>
    this.#signedIn(() => this.#actions.subscribeWithDialog(address, anchor));

  unfollow = (address: string): Promise<void> =>
    this.#signedIn(async () => {
      if (await this.#ask(address, "e13022", "unsub", "ucancel")) await this.#actions.unsubscribe(address);
    });

  setNotices = (address: string, wanted: boolean, asks: boolean): Promise<void> =>
    this.#signedIn(async () => {
      if (wanted) return this.#actions.notificationsTurnOn(address);
      if (!asks || (await this.#ask(address, "notificationsTurnOffQ", "dyes", "dno")))
        await this.#actions.notificationsTurnOff(address);
    });

  block = (address: string): Promise<void> =>
    this.#signedIn(async () => {
      if (await this.#ask(address, "blockUserQ", "dyes", "dno")) await this.#actions.blocking(address);
    });

  unblock = (address: string): Promise<void> =>
    this.#signedIn(async () => {
      if (await this.#ask(address, "e13023", "unblock", "ucancel")) await this.#actions.unblocking(address);
    });

  async #signedIn(act: () => Promise<void>): Promise<void> {
    this.#app.mobile.vibration.small();
    let work: Promise<void> | undefined;
    await this.#app.sdk.user.stateAction(() => {
      work = act();
    });
    await work;
  }

  /** Above the question stands whom it is about. */
  async #ask(address: string, question: LabelKey, yes: LabelKey, no: LabelKey): Promise<boolean> {
    const { localization, user, widgets, zsdk } = this.#app;
    const me = user.address.value;
    await localization.more("interface").catch(() => {});
    const { e } = localization;
    const header = nameOf(zsdk.userInfo.getShortForm(address));
    const isSure = await widgets.ask(e(question), { header, btn1text: e(yes), btn2text: e(no) });
    // The question was for who was signed in then
    return isSure && me === user.address.value;
  }
}
