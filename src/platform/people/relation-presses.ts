/** What happens when somebody presses a button of `cards/relation.ts`: visitors sign in first, and before something ends there is a question. */
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import type { LabelKey } from "../../localization/texts";
import type { AccountActions } from "./account-actions";

type App = Pick<Application, "localization" | "mobile" | "sdk" | "user" | "widgets">;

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
      if (await this.#ask("e13022", "unsub", "ucancel")) await this.#actions.unsubscribe(address);
    });

  setNotices = (address: string, wanted: boolean, asks: boolean): Promise<void> =>
    this.#signedIn(async () => {
      if (wanted) return this.#actions.notificationsTurnOn(address);
      if (!asks || (await this.#ask("notificationsTurnOffQ", "dyes", "dno")))
        await this.#actions.notificationsTurnOff(address);
    });

  block = (address: string): Promise<void> =>
    this.#signedIn(async () => {
      if (await this.#ask("blockUserQ", "dyes", "dno")) await this.#actions.blocking(address);
    });

  unblock = (address: string): Promise<void> =>
    this.#signedIn(async () => {
      if (await this.#ask("e13023", "unblock", "ucancel")) await this.#actions.unblocking(address);
    });

  async #signedIn(act: () => Promise<void>): Promise<void> {
    this.#app.mobile.vibration.small();
    let work: Promise<void> | undefined;
    await this.#app.sdk.user.stateAction(() => {
      work = act();
    });
    await work;
  }

  async #ask(question: LabelKey, yes: LabelKey, no: LabelKey): Promise<boolean> {
    const { localization, user, widgets } = this.#app;
    const me = user.address.value;
    await localization.more("interface").catch(() => {});
    const { e } = localization;
    const isSure = await widgets.ask(e(question), { btn1text: e(yes), btn2text: e(no) });
    // The question was for who was signed in then
    return isSure && me === user.address.value;
  }
}
