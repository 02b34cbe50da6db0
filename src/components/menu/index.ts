/** The bar above every screen: the way home, what waits for the person, and their account. */
import { splitHref } from "../../frame/href";
import { nModule } from "../../frame/module";
import type { Screen, Started } from "../../frame/screen";
import type { Counter } from "../../frame/services";
import { copycleartext } from "../../page/clipboard";
import { rifticker } from "../../page/ticker";
import { feedHref, lastFeed } from "../../platform/feeds/last-feed";
import { html } from "../../ui/html";
import type { MenuItem } from "../../ui/widgets";
import { followBalance } from "./balance";
import { account, index, type Data } from "./templates";

export default nModule("menu", {
  create: (screen) => new TopMenu(screen),
  index,
  hooks: {
    // The search box comes with the search
    blursearch: () => {},
  },
});

/** What a press on an item does, by the item's name. */
type Item =
  | ("sitename" | "notifications" | "chats" | "activities" | "wallets" | "keyexport" | "state" | "application")
  | ("signin" | "signup" | "account" | "localization" | "back" | "next" | "refresh" | "tor" | "skip");

const SETTLED = 50;

class TopMenu {
  readonly #screen: Screen<"menu">;
  #el: HTMLElement | undefined;
  /** What waits, by kind; the shells show the sum on the application's icon. */
  readonly #badges = new Map<string, number>();

  constructor(screen: Screen<"menu">) {
    this.#screen = screen;
  }

  getdata(): Data {
    const { sdk } = this.#screen;
    return {
      lkey: this.#screen.localization.current()?.name ?? "",
      theme: sdk.theme.current === "white" ? "white" : "black",
      haschat:
        sdk.usersettings.meta.chatenabled.value !== false && this.#screen.platform.matrixchat.apptochat !== undefined,
    };
  }

  init({ el, scope, state }: Started<"menu">): void {
    const { app, platform, sdk, errors, Actions, nav } = this.#screen;
    this.#el = el;
    // The bar doesn't wait for it; the picture comes when it is there
    if (state === 1) void sdk.users.getone(app.user.address.value, true).then(() => this.#drawAccount());
    this.#badges.clear();
    this.#showTotal();
    scope.own(() => {
      this.#badges.clear();
      this.#showTotal();
    });
    const press = (event: MouseEvent) => {
      const item = event.target instanceof Element ? event.target.closest<HTMLElement>("[data-item]") : null;
      if (!item || event.ctrlKey || event.metaKey || event.shiftKey) return;
      // The name is also a link, for those who open it beside this page
      event.preventDefault();
      event.stopPropagation();
      this.#press[item.dataset["item"] as Item](item);
    };
    scope.listen(el, "click", press, { capture: true });
    const follow = (kind: string, counter: Counter) => {
      const show = () => this.#setBadge(kind, counter.count());
      show();
      scope.hear(counter.clbks, show);
    };
    follow("notifications", platform.notices);
    follow("chats", platform.matrixchat.unread);

    const showActs = () => this.#show("activities", Actions.getCurrentAccount()?.getTempActions().length ?? 0);
    showActs();
    scope.hear(platform.actionListeners, ({ type }) => {
      showActs();
      if (type === "userInfo" || type === "accDel") this.#drawAccount();
    });
    scope.hear(this.#screen.zsdk.changelisteners, ({ kind, ids }) => {
      if (kind === "userInfo" && ids.has(app.user.address.value)) this.#drawAccount();
    });
    const line = el.querySelector<HTMLElement>('[data-item="wallets"]');
    if (line) followBalance(this.#screen, line, scope);

    const showTrouble = () => this.#toggle("state", Object.keys(errors.state).length > 0);
    showTrouble();
    scope.hear(errors.clbks, showTrouble);
    // That page has its own
    const showEntrance = () => this.#toggle("signin", nav.get.pathname() !== "authorization");
    showEntrance();
    scope.hear(nav.clbks.history, showEntrance);
    const showReminder = () => this.#toggle("keyexport", state === 1 && sdk.registrations.showprivate());
    showReminder();
    scope.hear(sdk.registrations.clbks, showReminder);
    if (app.hasTor) void import("./tor").then(({ followTor }) => followTor(this.#screen, el, scope)).catch(reportError);
  }

  readonly #press: Readonly<Record<Item, (item: HTMLElement) => void>> = {
    skip: () => {
      const { content } = this.#screen.app.el;
      const start = content.querySelector<HTMLElement>(".column-main") ?? content;
      start.tabIndex = -1;
      start.focus();
    },
    sitename: () => void this.#goHome(),
    notifications: (item) => this.#openNotices(item),
    chats: () => this.#screen.platform.matrixchat.apptochat?.(),
    activities: () => this.#openWindow("activities"),
    wallets: () => {
      if (this.#screen.app.mobileview) this.#openWindow("wallet");
      else this.#go("userpage?id=wallet");
    },
    keyexport: () => this.#screen.platform.ui.showmykey({ showsavelabel: true }),
    state: () => {
      const { platform, user, app } = this.#screen;
      const href = user.getstate() === 1 && !app.mobileview ? "userpage?id=system16" : "system16";
      void platform.appstateclbk(() => this.#go(href));
    },
    application: () => {
      if (this.#screen.app.mobileview) this.#openWindow("applications");
      else this.#go("applications");
    },
    signin: () => this.#enter("authorization"),
    signup: () => this.#enter("registration"),
    account: (item) => this.#openAccount(item),
    localization: () => this.#screen.platform.ui.changeloc(),
    back: () => history.back(),
    next: () => history.forward(),
    refresh: () => this.#screen.app.shell.channels?.send("electron-refresh", undefined),
    tor: () => this.#openWindow("transportsmanagement"),
  };

  // ---------- Where items lead ----------

  /** To the feed that was read last, or to the first one from there. */
  async #goHome(): Promise<void> {
    const { user, app, nav, actions } = this.#screen;
    const { r, video, v } = splitHref(nav.get.href()).parameters;
    const last = lastFeed(app.deviceStorage);
    const wanted = (await user.isState()) && last !== r ? feedHref(last) : "index";
    const href = wanted === nav.current?.completeHref ? "index" : wanted;
    actions.scroll(0);
    await new Promise((resolve) => setTimeout(resolve, SETTLED));
    const handler = Boolean(video && v);
    void nav.api.load({ href, history: true, handler, fade: app.el.content }).catch(() => {});
  }

  #openNotices(bell: HTMLElement): void {
    const { nav, app, mobile } = this.#screen;
    mobile.vibration.small();
    if (app.mobileview) void nav.api.load({ id: "notifications", inWnd: true, history: true });
    else if (app.television) this.#go("notifications");
    else void nav.api.load({ id: "notifications", inTooltip: true, el: bell, eid: "menu" });
  }

  #openWindow(id: "activities" | "wallet" | "applications" | "transportsmanagement"): void {
    this.#screen.mobile.vibration.small();
    void this.#screen.nav.api.load({ id, inWnd: true, history: id !== "applications" }).catch(() => {});
  }

  #go(href: string): void {
    void this.#screen.nav.api.load({ href, history: true }).catch(() => {});
  }

  /** They come back to this page afterwards. */
  #enter(href: string): void {
    this.#screen.mobile.vibration.small();
    this.#screen.sdk.registrations.getredirectFromCurrentPage();
    this.#go(href);
  }

  #openAccount(anchor: HTMLElement): void {
    const { widgets, e, app, nav, platform } = this.#screen;
    const item = (text: string, icon: MenuItem["icon"], act: () => void): MenuItem => ({
      text,
      icon,
      action: (close) => {
        close();
        act();
      },
    });
    const accounts = () =>
      void nav.api.load({ id: "accounts", inWnd: true, essenseData: { href: nav.get.href() } }).catch(() => {});
    widgets.menuDialog({
      anchor,
      items: [
        ...(app.map.accounts.missing ? [] : [item(e("raccounts"), "users", accounts)]),
        item(e("footerLanguage"), "translate", () => platform.ui.changeloc()),
        item(e("signout"), "sign-out", () => this.#askToLeave()),
      ],
    });
  }

  /** Who has never seen their key would lose the account with this step. */
  #askToLeave(): void {
    const { sdk, widgets, e, user } = this.#screen;
    if (!sdk.registrations.showprivate()) return void this.#leave();
    const copy = async () => {
      const secret = await user.secret();
      const isCopied = secret !== undefined && (await copycleartext(secret));
      widgets.sitemessage(e(isCopied ? "successfullycopied" : "secretLocked"));
    };
    widgets.dialog({
      header: e("rtip1"),
      html: html`
        <p>${e("signoutKey")}</p>
        <button class="button" @click=${() => void copy()}>${e("copyprivkey")}</button>
      `,
      btn1text: e("signout"),
      btn1kind: "danger",
      btn2text: e("dcancel"),
      success: () => void this.#leave(),
    });
  }

  async #leave(): Promise<void> {
    const { user, app } = this.#screen;
    try {
      await user.signout();
    } finally {
      await app.reload({ href: "authorization" });
    }
  }

  // ---------- What items show ----------

  #drawAccount(): void {
    const place = this.#el?.querySelector<HTMLElement>(".userinfoWrapper");
    if (place) void this.#screen.shell(account, {}, { el: place }).catch(() => {});
  }

  #setBadge(kind: string, count: number): void {
    this.#badges.set(kind, count);
    this.#show(kind, count);
    this.#showTotal();
  }

  #showTotal(): void {
    const total = [...this.#badges.values()].reduce((sum, count) => sum + count, 0);
    const { channels, plugins } = this.#screen.app.shell;
    plugins.badge?.set(total);
    for (const channel of ["update-badge", "update-badge-tray"]) channels?.send(channel, total || null);
  }

  /** The number on an item; none while nothing waits. */
  #show(name: string, count: number): void {
    const amount = this.#el?.querySelector<HTMLElement>(`[data-item="${name}"] .count`);
    if (!amount) return;
    rifticker.add(() => {
      amount.textContent = String(count);
      amount.hidden = count === 0;
    });
  }

  #toggle(name: string, shown: boolean): void {
    const item = this.#el?.querySelector<HTMLElement>(`[data-item="${name}"]`);
    if (item) rifticker.add(() => (item.hidden = !shown));
  }
}
