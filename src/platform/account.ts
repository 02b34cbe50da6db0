/** The signed-in person's own account: its profile, what it shows to everybody, whom it was invited by, and its end. */
import { CodedError, codeOf } from "../base/coded-error";
import type { Application } from "../frame/application";
import { DeleteAccount, Settings } from "../payloads/account";
import type { Upload } from "../payloads/payload";
import { SubscribePrivate } from "../payloads/relations";
import type { pUserInfo, Relation, RelationKey } from "../payloads/shown-profile";
import type { ShownAct } from "../queue/action";
import { html } from "../ui/html";
import { retry } from "../base/polling";
import { Trust, type AccountLists } from "./trust";
import type { OwnLinks } from "../base/own-links";

export interface AccountHost {
  readonly lists: AccountLists;
  readonly links: Pick<OwnLinks, "thislink">;
  readonly upload: Upload;
  /** Servers outside the chain that keep something of the person's. Each answers what it could not remove. */
  readonly keepers: Readonly<Record<"removePeertube" | "removeMatrix", () => Promise<readonly string[]>>>;
}

type Step = "prepare" | "removePeertube" | "removeMatrix" | "removeQX";
type OwnSettings = Partial<Record<"pin" | "monetization" | "paidsubscription" | "cover", unknown>>;

export interface SignUpQuestion {
  readonly text?: "stateactionDefault";
  readonly success?: "rcontinue";
  readonly cancel?: "dcancel";
}

/** An account with more relations than this keeps to the lists that are needed. */
const MANY_RELATIONS = 2000;
const COIN = 100_000_000;
/** How long ago counting began, in blocks. */
const COUNTED_SINCE = { main: 1_420_300, test: 302_900 };

export class OwnAccount extends Trust {
  readonly #host: AccountHost;

  constructor(app: Application, host: AccountHost) {
    super(app, host.lists, host.links);
    this.#host = host;
  }

  /** Loads the profile with the accounts that it follows and blocks. */
  get = async (update = false): Promise<pUserInfo | undefined> => {
    const { userInfo } = this.app.zsdk;
    await userInfo.load([this.myAddress], true, update).catch(() => {});
    const profile = userInfo.getmyoriginal();
    if (!profile) return undefined;
    const { subscribers_count, subscribes_count, blockings_count } = profile;
    if (subscribers_count + subscribes_count + blockings_count < MANY_RELATIONS) return this.getfullfb(update);
    await profile.loadRelations(["subscribes", "blocking"], this.loadRelation);
    return userInfo.getmy();
  };

  meUpdate(): Promise<pUserInfo | undefined> {
    return this.get(true);
  }

  async getfullfb(update = false): Promise<pUserInfo | undefined> {
    await this.app.zsdk.userInfo.load([this.myAddress], false, update).catch(() => {});
    return this.app.zsdk.userInfo.getmy();
  }

  loadRelation = (address: string, key: RelationKey, reload = false): Promise<readonly Relation[]> =>
    this.app.zsdk[key].load(address, reload);

  /** The own profile; nothing before there is one. */
  me(): pUserInfo | undefined {
    return this.app.zsdk.userInfo.getmy();
  }

  deletedaccount(address: string): "deleted" | undefined {
    return this.app.zsdk.userInfo.getShortForm(address).deleted ? "deleted" : undefined;
  }

  myaccauntdeleted(): "deleted" | undefined {
    return this.myAddress ? this.deletedaccount(this.myAddress) : undefined;
  }

  /** Runs at once for who is signed in; others are led to sign up first, after a question if one is given. */
  async stateAction(action: () => void, question?: SignUpQuestion, postId?: string): Promise<void> {
    const { app } = this;
    const { e } = app.localization;
    if (await app.user.isState()) return action();
    if (app.meta.embedded) {
      const page = postId ? "post" : "index";
      const parameters = new URLSearchParams({
        openapi: "true",
        ...(postId && { s: postId }),
        ...(app.ref && { ref: app.ref }),
      });
      window.open(`https://${app.options.url}/${page}?${parameters.toString()}`, "_blank", "noopener");
      return;
    }
    if (question) {
      const { text = "stateactionDefault", success = "rcontinue", cancel = "dcancel" } = question;
      if (!(await app.widgets.ask(e(text), { btn1text: e(success), btn2text: e(cancel) }))) return;
    }
    const signInClbk = () => {
      if (!this.myaccauntdeleted()) action();
    };
    await app.nav.api
      .load({ id: "registration", inWnd: true, essenseData: { successHref: "_this", signInClbk } })
      .catch(() => {});
  }

  /** Sends settings as they are. */
  async accSet(settings: Settings): Promise<ShownAct> {
    const action = await this.app.Actions.addActionAndSendIfCan(settings);
    this.app.widgets.successCheck();
    return action.get();
  }

  /** Changes some of the own settings and keeps the others. */
  async accSetMy(changes: OwnSettings = {}): Promise<ShownAct> {
    const { accSet } = this.app.zsdk;
    await accSet.load(this.myAddress);
    const settings = accSet.get(this.myAddress)?.alias() ?? new Settings();
    if ("pin" in changes) settings.pin.set(changes.pin as string);
    if ("monetization" in changes) settings.monetization.set(changes.monetization);
    if ("paidsubscription" in changes) settings.paidsubscription.set(changes.paidsubscription);
    if ("cover" in changes) settings.cover.set(changes.cover as string);
    try {
      await settings.uploadImages(this.#host.upload);
    } catch (cause) {
      throw new CodedError("imageerror", { cause });
    }
    return this.accSet(settings);
  }

  /** What posts and comments have brought, in coins. */
  async getaccountearning(address: string): Promise<Readonly<Record<string, number>>> {
    const ask = () => this.app.api.rpc("getaccountearning", [address, 0, 1_627_534]);
    const [record] = await this.app.zsdk.monetization.request(ask, address);
    const figures = Object.entries(record ?? {}).filter(([name]) => name !== "address");
    return Object.fromEntries(figures.map(([name, units]) => [name, Number(units) / COIN]));
  }

  async statistic(address: string, blocks: number): Promise<Readonly<Record<string, unknown>> | undefined> {
    const records = await this.app.api.rpc("getuserstatistic", [[address], 0, blocks]);
    return records.find((record) => record["address"] === address);
  }

  async mystatisticnov(): Promise<Readonly<Record<string, unknown>> | undefined> {
    await retry(() => this.app.platform.currentBlock > 0);
    const since = COUNTED_SINCE[this.app.test ? "test" : "main"];
    return this.statistic(this.myAddress, this.app.platform.currentBlock - since);
  }

  /** Offers once to follow who brought this person here, as soon as there are coins for it. */
  async subscribeRef(): Promise<void> {
    const { deviceStorage, zsdk, Actions, localization, widgets } = this.app;
    const key = `${this.myAddress}subscribeRef`;
    const referrer = this.myAddress && deviceStorage.getItem(key);
    if (!referrer) return;
    deviceStorage.removeItem("ref");
    await zsdk.userInfo.load([referrer], true).catch(() => {});
    const account = Actions.getCurrentAccount();
    if (!zsdk.userInfo.get(referrer) || !account) return;
    if (!(await account.updateUnspents().catch(() => undefined)) || account.actualBalance().actual <= 0) return;
    // The next block must not ask again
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
      { header: `${e("e13290")} ${name || referrer}?`, btn1text: e("dyes"), btn2text: e("dno") },
    );
    if (!wants) return;
    const follow = new SubscribePrivate();
    follow.address.set(referrer);
    await Actions.addActionAndSendIfCan(follow).catch((error: unknown) => this.app.platform.errorHandler(error));
  }

  /**
   * Deletes the account everywhere. Fails with "notprepared", "balance" or why the chain refuses it. Answers which servers still
   * keep something.
   */
  async deleteaccount(progress: (step?: Step) => void = () => {}): Promise<readonly string[]> {
    const { sdk, zsdk, Actions } = this.app;
    const me = this.myAddress;
    try {
      progress("prepare");
      const state = await sdk.ustate.me(true);
      const account = Actions.getCurrentAccount();
      if (!state || !account) throw new CodedError("notprepared");
      const coins = await account.updateUnspents().catch(() => undefined);
      if (!coins || account.actualBalance().actual <= 0) throw new CodedError("balance");

      const left: string[] = [];
      for (const step of ["removePeertube", "removeMatrix"] as const) {
        progress(step);
        left.push(...(await this.#host.keepers[step]().catch((error: unknown) => [String(codeOf(error, step))])));
      }

      progress("removeQX");
      await Actions.addActionAndSendIfCan(new DeleteAccount());
      for (const type of ["userInfo", "userState"] as const) zsdk.clear.all(type, me);
      this.app.platform.deletedtest.add(me);
      await sdk.ustate.me(true);
      await this.get(true);
      return left;
    } finally {
      progress();
    }
  }
}
