/** The signed-in person's own account: its profile, what it shows to everybody, whom it was invited by, and its end. */
import type { OwnLinks } from "../../base/own-links";
import type { Application } from "../../frame/application";
import type { Settings } from "../../payloads/account";
import type { pUserInfo, Relation, RelationKey } from "../../payloads/shown-profile";
import type { ShownAct } from "../../queue/action";
import type { AccountActs } from "./account-acts";
import type { AccountQuestions } from "./account-questions";
import { hasManyRelations } from "./many-relations";
import { Trust, type AccountLists } from "./trust";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly user: OwnAccount;
  }
}

type App = Pick<
  Application,
  | "Actions"
  | "api"
  | "deviceStorage"
  | "localization"
  | "meta"
  | "nav"
  | "options"
  | "platform"
  | "ref"
  | "sdk"
  | "shell"
  | "test"
  | "user"
  | "widgets"
  | "zsdk"
>;

export interface AccountHost {
  readonly lists: AccountLists;
  readonly links: Pick<OwnLinks, "thislink">;
}

export type Step = "prepare" | "removePeertube" | "removeMatrix" | "removeBB";
export type OwnSettings = Partial<Record<"pin" | "monetization" | "paidsubscription" | "cover", unknown>>;

export interface SignUpQuestion {
  readonly text?: "stateactionDefault" | "external_paylink_reg" | "external_authlink_reg" | "external_sharelink_reg";
  readonly success?: "rcontinue";
  readonly cancel?: "dcancel";
}

/** Which of the two ways to an account stands open first. Each leads to the other. */
export type Entrance = "registration" | "authorization";

export class OwnAccount extends Trust {
  readonly #app: App;

  constructor(app: App, host: AccountHost) {
    super(app, host.lists, host.links);
    this.#app = app;
  }

  /** Loads the profile with the accounts that it follows and blocks. */
  get = async (update = false): Promise<pUserInfo | undefined> => {
    const { userInfo } = this.#app.zsdk;
    await userInfo.load([this.myAddress], true, update).catch(() => {});
    const profile = userInfo.getmyoriginal();
    if (!profile) return undefined;
    if (!hasManyRelations(profile)) return this.getfullfb(update);
    await profile.loadRelations(["subscribes", "blocking"], this.loadRelation);
    return userInfo.getmy();
  };

  meUpdate(): Promise<pUserInfo | undefined> {
    return this.get(true);
  }

  async getfullfb(update = false): Promise<pUserInfo | undefined> {
    await this.#app.zsdk.userInfo.load([this.myAddress], false, update).catch(() => {});
    return this.#app.zsdk.userInfo.getmy();
  }

  loadRelation = (address: string, key: RelationKey, reload = false): Promise<readonly Relation[]> =>
    this.#app.zsdk[key].load(address, reload);

  /** The own profile; nothing before there is one. */
  me(): pUserInfo | undefined {
    return this.#app.zsdk.userInfo.getmy();
  }

  deletedaccount(address: string): "deleted" | undefined {
    return this.#app.zsdk.userInfo.getShortForm(address).deleted ? "deleted" : undefined;
  }

  myaccauntdeleted(): "deleted" | undefined {
    return this.myAddress ? this.deletedaccount(this.myAddress) : undefined;
  }

  /** Runs at once for who is signed in; others are led to an account first, after a question if one is given. */
  async stateAction(
    action: () => void,
    question?: SignUpQuestion,
    postId?: string,
    entrance?: Entrance,
  ): Promise<void> {
    if (await this.#app.user.isState()) return action();
    if ((await (await this.#questions()).signUp(question, postId, entrance)) && !this.myaccauntdeleted()) action();
  }

  // The code for what people do rarely is loaded when they do it

  /** Sends settings as they are. */
  accSet = async (settings: Settings): Promise<ShownAct> => (await this.#acts()).accSet(settings);
  /** Changes some of the own settings and keeps the others. */
  accSetMy = async (changes?: OwnSettings): Promise<ShownAct> => (await this.#acts()).accSetMy(changes);

  /** Offers once to follow who brought this person here, as soon as there are coins for it. */
  async subscribeRef(): Promise<void> {
    if (this.myAddress && this.#app.deviceStorage.getItem(referrerOf(this.myAddress)))
      await (await this.#acts()).subscribeRef();
  }

  /**
   * Deletes the account everywhere. Fails with "notprepared", "balance" or why the chain refuses it. Answers which servers still
   * keep something.
   */
  deleteaccount = async (progress?: (step?: Step) => void): Promise<readonly string[]> =>
    (await this.#acts()).deleteaccount(progress);

  /** What posts and comments have brought, in coins. */
  getaccountearning = async (address: string): Promise<Readonly<Record<string, number>>> =>
    (await this.#questions()).getaccountearning(address);
  statistic = async (...asked: Parameters<AccountQuestions["statistic"]>): ReturnType<AccountQuestions["statistic"]> =>
    (await this.#questions()).statistic(...asked);
  mystatisticnov = async (): Promise<Readonly<Record<string, unknown>> | undefined> =>
    (await this.#questions()).mystatisticnov(this.myAddress);

  async #questions(): Promise<AccountQuestions> {
    const { AccountQuestions: Questions } = await import("./account-questions");
    return new Questions(this.#app);
  }

  async #acts(): Promise<AccountActs> {
    const me = this.myAddress;
    const { AccountActs: Acts } = await import("./account-acts");
    return new Acts(this.#app, me);
  }
}

/** Names the note on the device of who has brought this account here. */
export function referrerOf(address: string): string {
  return `${address}subscribeRef`;
}
