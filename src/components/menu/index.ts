/** The bar above every screen: the way home, what waits for the person, and their account. */
import { splitHref } from "../../frame/href";
import { nModule } from "../../frame/module";
import type { Scope } from "../../base/scope";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import type { ScreenId } from "../../frame/screen-ids";
import { feedHref, lastFeed } from "../../platform/feeds/last-feed";
import type * as badgeModule from "../../platform/people/registration-badge";
import type { Account } from "../../queue/account";
import type { SearchBox } from "../../ui/search-box";
import type { MenuItem } from "../../ui/widgets";
import { CountedSum } from "./balance";
import { index, type Data } from "./templates";
import type { TorSign } from "./late/tor";

export default nModule("menu", {
  create: (screen) => new TopMenu(screen),
  index,
  hooks: {
    blursearch: () => document.querySelector<HTMLElement>(".bar-search :focus")?.blur(),
  },
});

const SETTLED = 50;
/** Where people begin, and where an address leads nowhere, stands whose house this is. */
const WITHOUT_TITLE: readonly ScreenId[] = ["main", "welcome", "authorization", "registration", "page404"];

class TopMenu {
  readonly #screen: Screen<"menu">;
  #coins: CountedSum | undefined;
  #balance: ReturnType<Account["actualBalance"]> | undefined;
  #tor: TorSign = {};
  /** Only who isn't registered yet needs its code. */
  #badge: typeof badgeModule | undefined;
  #show = () => {};
  #search: SearchBox | undefined;

  constructor(screen: Screen<"menu">) {
    this.#screen = screen;
  }

  getdata({ scope }: OpeningOf<"menu">): Data {
    this.#tor = {};
    this.#search = undefined;
    this.#coins = new CountedSum(scope, () => this.#show());
    this.#followCoins();
    return this.#data;
  }

  get #data(): Data {
    const { sdk, platform, localization, zsdk, user, errors, nav, Actions } = this.#screen;
    return {
      place: this.#place,
      language: localization.current()?.name ?? "",
      counts: {
        notices: platform.notices.count(),
        chats: platform.matrixchat.unread.count(),
        acts: Actions.getCurrentAccount()?.getTempActions().length ?? 0,
      },
      coins: {
        sum: platform.mp.coin(this.#coins?.shown ?? 0),
        spent: sdk.wallet.drawSpendLineActions(this.#balance),
      },
      account: zsdk.userInfo.getShortForm(user.address.value),
      hasChat: sdk.usersettings.meta.chatenabled.value !== false && platform.matrixchat.apptochat !== undefined,
      hasTrouble: Object.keys(errors.state).length > 0,
      mustSaveKey: sdk.registrations.showprivate(),
      registration: this.#isNewcomer ? this.#badge?.registrationProgressIcon(this.#screen) || undefined : undefined,
      hasEntrance: nav.get.pathname() !== "authorization",
      tor: this.#tor,
      search: this.#search?.el,
      on: this.#on,
    };
  }

  get #place(): Data["place"] {
    const { app, nav, platform } = this.#screen;
    const { ss, sst } = splitHref(nav.get.href()).parameters;
    const title = platform.titleManager.heading;
    const id = nav.current?.map.id;
    const isSearch = id === "main" && Boolean(ss || sst);
    if (!id || !title || (WITHOUT_TITLE.includes(id) && !isSearch)) return undefined;
    // A search belongs to the feed in which it was made
    const before = isSearch ? undefined : nav.api.backChainGet()?.full;
    return {
      title,
      back: before ?? feedHref(lastFeed(app.deviceStorage)),
      returns: before !== undefined,
      isSearch,
    };
  }

  /** Or locked out. While somebody is only just being prepared nobody knows. */
  get #isNewcomer(): boolean {
    const { platform, sdk, user } = this.#screen;
    if (user.getstate() === 0 || platform.preparingUser) return false;
    return user.userRegistrationStatus().includes("in_progress") || sdk.user.reputationBlockedMe();
  }

  init({ scope, state, draw }: Started<"menu", Data>): void {
    const { app, localization, platform, sdk, errors, Actions, nav, zsdk } = this.#screen;
    const show = () => {
      if (this.#isNewcomer && !this.#badge)
        void Promise.all([import("../../platform/people/registration-badge"), localization.more("interface")])
          .then(([badge]) => {
            this.#badge = badge;
            draw(this.#data);
          })
          // The next change tries again
          .catch(() => {});
      this.#search?.refresh();
      draw(this.#data);
    };
    this.#show = show;
    // The bar doesn't wait for it; the picture comes when it is there
    if (state === 1) void sdk.users.getone(app.user.address.value, true).then(show);
    scope.hear(errors.clbks, show);
    scope.hear(nav.clbks.history, show);
    scope.hear(platform.titleManager.clbks, show);
    scope.hear(sdk.registrations.clbks, show);
    scope.hear(platform.actionListeners, show);
    scope.hear(zsdk.changelisteners, ({ kind, ids }) => {
      if (kind === "userInfo" && ids.has(app.user.address.value)) show();
    });

    const { notices, matrixchat } = platform;
    const countAll = () => {
      show();
      this.#showOnIcon(notices.count() + matrixchat.unread.count());
    };
    countAll();
    scope.hear(notices.clbks, countAll);
    scope.hear(matrixchat.unread.clbks, countAll);
    scope.own(() => this.#showOnIcon(0));

    Actions.clbk("change", "menu", () => {
      this.#followCoins();
      show();
    });
    scope.own(() => Actions.clbk("change", "menu"));
    const showTor = (sign: TorSign) => {
      this.#tor = sign;
      show();
    };
    const openSearch = () => {
      // Its code may not have come while there was no connection
      if (!this.#search) void this.#openSearch(scope).catch(() => {});
    };
    openSearch();
    scope.hear(this.#screen.iclbks, openSearch);
    // A press on the bell answers at once, also without a connection
    if (state === 1) void app.appready.then(() => nav.api.load({ id: "notifications", open: false })).catch(() => {});
    if (app.hasTor)
      void import("./late/tor").then(({ followTor }) => followTor(this.#screen, scope, showTor)).catch(reportError);
  }

  /** After the first posts; phones have it in a window of its own. */
  async #openSearch(scope: Scope): Promise<void> {
    const { app, e, localization } = this.#screen;
    if (app.mobileview) return;
    await app.appfilled;
    const [searching, { siteSearch }] = await Promise.all([
      import("../../ui/search-box"),
      import("../../platform/feeds/site-search"),
      localization.more("interface"),
    ]);
    if (scope.closed || this.#search) return;
    this.#search = new searching.SearchBox(e, siteSearch(app, e), scope);
    this.#show();
  }

  readonly #on: Data["on"] = {
    search: () => this.#openWindow("mobilesearch"),
    skip: () => {
      const { content } = this.#screen.app.el;
      const start = content.querySelector<HTMLElement>(".column-main") ?? content;
      start.tabIndex = -1;
      start.focus();
    },
    home: (event) => {
      // Also a link, for those who open it beside this page
      if (event.ctrlKey || event.metaKey || event.shiftKey) return;
      event.preventDefault();
      event.stopPropagation();
      void this.#goHome();
    },
    notifications: ({ currentTarget }) => this.#openNotices(currentTarget as HTMLElement),
    chats: () => this.#screen.platform.matrixchat.apptochat?.(),
    activities: () => this.#openWindow("activities"),
    wallet: () => {
      if (this.#screen.app.mobileview) this.#openWindow("wallet");
      else this.#go("userpage?id=wallet");
    },
    registration: () => this.#badge?.goOnWithRegistration(this.#screen),
    saveKey: () => this.#screen.platform.ui.showmykey({ showsavelabel: true }),
    trouble: () => {
      const { platform, user, app } = this.#screen;
      const href = user.getstate() === 1 && !app.mobileview ? "userpage?id=system16" : "system16";
      void platform.appstateclbk(() => this.#go(href));
    },
    applications: () => {
      if (this.#screen.app.mobileview) this.#openWindow("applications");
      else this.#go("applications");
    },
    signIn: () => this.#enter("authorization"),
    signUp: () => this.#enter("registration"),
    account: ({ currentTarget }) => this.#openAccount(currentTarget as HTMLElement),
    language: () => this.#screen.platform.ui.changeloc(),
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

  #openWindow(id: "mobilesearch" | "activities" | "wallet" | "applications" | "transportsmanagement"): void {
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
        // Phones find it in their main menu
        ...(app.mobileview || app.map.userpage.missing
          ? []
          : [item(e("rsettings"), "gear-six", () => this.#go("userpage?id=usersettings"))]),
        item(e("footerLanguage"), "translate", () => platform.ui.changeloc()),
        item(e("signout"), "sign-out", () => void this.#askToLeave().catch(reportError)),
      ],
    });
  }

  async #askToLeave(): Promise<void> {
    (await import("../../platform/session/leaving")).signOut(this.#screen.app).catch(reportError);
  }

  // ---------- What the bar shows ----------

  #followCoins(): void {
    const account = this.#screen.Actions.getCurrentAccount();
    this.#balance = account?.actualBalance(account.allAddresses());
    if (this.#balance) this.#coins?.follow(this.#balance.actual);
  }

  /** The shells show on the application's icon how much waits in all. */
  #showOnIcon(total: number): void {
    const { app, platform } = this.#screen;
    app.shell.plugins.badge?.set(total);
    platform.api.desktopbadge.notifications(total, "notifications");
  }
}
