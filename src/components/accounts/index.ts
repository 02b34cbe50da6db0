/** The accounts of this device: go on as another one, add and remove some, and see what opens them. */
import { coinsOf, units } from "../../base/amounts";
import { codeOf } from "../../base/coded-error";
import type { Scope } from "../../base/scope";
import { authorHref } from "../../cards/person";
import type { ReloadOptions } from "../../frame/application";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { forgetUnsent } from "../../platform/posts/unsent";
import { keepFocusIn } from "../../ui/kept-focus";
import type { WindowDescriptor } from "../../ui/widgets";
import { askToRemove, showKeys } from "./keys";
import type { AccountsOptions } from "./options";
import { index, type Data } from "./templates";
import "./index.css";

export default nModule("accounts", { create: (screen) => new Accounts(screen), index });

class Accounts {
  readonly #screen: Screen<"accounts">;
  #options: AccountsOptions = {};
  #addresses: readonly string[] = [];
  #isPage = false;
  #show = () => {};

  constructor(screen: Screen<"accounts">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile", header: this.#screen.e("aaddedacc"), noButtons: true };
  }

  async getdata({ essenseData, stands }: OpeningOf<"accounts">): Promise<Data> {
    this.#options = essenseData;
    this.#isPage = stands === "page";
    this.#addresses = await this.#screen.sdk.pool.members();
    return this.#data;
  }

  init({ el, scope, draw }: Started<"accounts", Data>): void {
    this.#show = () => draw(this.#data);
    scope.own(this.#screen.Actions.on("change", this.#show));
    keepFocusIn(el, scope);
    // Another tab has added or removed accounts
    scope.listen(window, "storage", ({ key }) => {
      if (key === "pool") void this.#refresh(scope);
    });
    void this.#refresh(scope);
    if (this.#options.dumpkey) void this.#showKeys();
  }

  get #data(): Data {
    const { platform, user, zsdk } = this.#screen;
    const accounts = this.#addresses.map((address) => {
      const coins = this.#coinsOf(address);
      return {
        form: zsdk.userInfo.getShortForm(address),
        coins: coins === undefined ? undefined : platform.mp.coin(coins),
        isPresent: user.isItMe(address),
      };
    });
    return { accounts, hasTitle: this.#isPage, on: this.#on };
  }

  /** The present account has what the wallet says, with payments that are on their way. */
  #coinsOf(address: string): number | undefined {
    const { Actions, user, zsdk } = this.#screen;
    const account = user.isItMe(address) ? Actions.getCurrentAccount() : undefined;
    if (account?.unspents.updated) return account.actualBalance(account.allAddresses()).actual;
    const balance = zsdk.userState.get(address)?.balance;
    return balance === undefined ? undefined : coinsOf(units(balance));
  }

  readonly #on: Data["on"] = {
    change: (address) => void this.#changeTo(address),
    add: () => void this.#add(),
    remove: (address) => void this.#remove(address),
    key: () => void this.#askForKeys(),
  };

  async #refresh(scope?: Scope): Promise<void> {
    const { sdk } = this.#screen;
    this.#addresses = await sdk.pool.members();
    // Without their names the accounts can be chosen all the same
    await Promise.all([sdk.users.get(this.#addresses, true).catch(() => {}), sdk.ustate.get(this.#addresses, true)]);
    if (!scope?.closed) this.#show();
  }

  async #changeTo(address: string): Promise<void> {
    const { app, e, sdk, user, widgets } = this.#screen;
    const before = user.address.value;
    const guards = () => sdk.pinlock.ifSet((lock) => lock.guards(before));
    const hadPin = await guards();
    // Until the page is drawn for the other account nothing on it may be pressed
    widgets.globalpreloader(true, false, true);
    try {
      await sdk.pool.changeTo(address).catch((error: unknown) => this.#explain(error));
      if (user.address.value === before) return;
      // A PIN belongs to one account, and goes when that does
      if (hadPin && !(await guards())) widgets.sitemessage(e("pinlock_disabled"));
      await this.#tellIfNotKept();
      await app.reload(this.#next());
    } finally {
      widgets.globalpreloader(false);
    }
  }

  async #tellIfNotKept(): Promise<void> {
    const { e, user, widgets } = this.#screen;
    if (!(await user.isSecretKept()))
      widgets.sitemessage(e("secretNotKept"), { delay: "inf", action: { text: e("ok") } });
  }

  /** Where the person goes on with the other account. */
  #next(): ReloadOptions {
    const { app, errors, nav, user, zsdk } = this.#screen;
    const { href, toaccpage } = this.#options;
    // Without a connection nobody knows whether the account is registered
    const isNew = !user.validate() && !errors.connection();
    const own = isNew ? "registration" : toaccpage && authorHref(zsdk.userInfo.getShortForm(user.address.value));
    if (own) {
      nav.api.history.add(own);
      return { href: own };
    }
    if (app.mobileview) return { current: true };
    return { href: href || "userpage?id=accounts" };
  }

  async #add(): Promise<void> {
    const { e, nav, sdk, widgets } = this.#screen;
    if (await sdk.pool.isFull()) {
      widgets.sitemessage(e("max5acc"));
      return;
    }
    if (await nav.api.ask("addaccount", {})) await this.#refresh();
  }

  async #remove(address: string): Promise<void> {
    const { Actions, app, sdk, settings } = this.#screen;
    if (!(await askToRemove(this.#screen, address))) return;
    try {
      const { push } = app.shell.plugins;
      const secret = push && (await sdk.pool.dumpKey(address).catch(() => undefined));
      // If this tab has gone on as that account while the question stood, the account isn't removed
      if (await sdk.pool.remove(address)) {
        Actions.getAccounts().get(address)?.setKeys(null);
        await Promise.all([
          sdk.pinlock.ifSet((lock) => lock.clear(address)),
          forgetUnsent(settings, address),
          secret && sdk.push.forget(secret),
        ]);
        // Where another account has taken this one's place on the device, the removed one may have kept its key
        if ((await sdk.pool.members()).length === 1) await this.#tellIfNotKept();
      }
    } catch (error) {
      this.#explain(error);
    }
    await this.#refresh();
  }

  async #askForKeys(): Promise<void> {
    const { e, widgets } = this.#screen;
    if (await widgets.ask(e("wanttoseekey"), { btn1text: e("seeprivatekey") })) await this.#showKeys();
  }

  #showKeys(): Promise<void> {
    return showKeys(this.#screen, this.#screen.user.address.value).catch((error: unknown) => this.#explain(error));
  }

  #explain(error: unknown): void {
    const { e, widgets } = this.#screen;
    widgets.sitemessage(e(codeOf(error) === "notkept" ? "secretNotKept" : "errorreload"));
  }
}
