/** The bar above every screen: the way home, what waits for the person, and their account. */
import { nModule, type ScreenHooks } from "../../frame/module";
import type { Scope } from "../../base/scope";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { splitHref } from "../../frame/href";
import type { ScreenId } from "../../frame/screen-ids";
import { feedHref, lastFeed } from "../../platform/feeds/last-feed";
import type * as badgeModule from "../../platform/people/registration-badge";
import type { Account } from "../../queue/account";
import type { SearchBox } from "../../ui/search-box";
import { CountedSum } from "./balance";
import { index, type Data } from "./templates";
import type { Presses } from "./late/presses";
import type { TorSign } from "./late/tor";

declare module "../../page/desktop-channels" {
  interface Channels {
    "electron-refresh": { told: undefined };
  }
}

/** The search whose results the page shows. The search box may come later than they do. */
let searched = "";
const menus = new Set<TopMenu>();

const hooks: ScreenHooks["menu"] = {
  blursearch: () => document.querySelector<HTMLElement>(".bar-search :focus")?.blur(),
  showsearch: (words) => {
    const before = searched;
    searched = words.replace(/^tag:/, "#");
    for (const menu of menus) menu.showSearched(before);
  },
  closesearch: () => {
    hooks.blursearch();
    hooks.showsearch("");
  },
};

export default nModule("menu", { create: (screen) => new TopMenu(screen), index, hooks });

/**
 * Screens that show the product's name in the bar and not their own: where people begin, and where an address leads
 * nowhere.
 */
const WITHOUT_TITLE: readonly ScreenId[] = ["main", "welcome", "authorization", "registration", "page404"];

class TopMenu {
  readonly #screen: Screen<"menu">;
  #coins: CountedSum | undefined;
  #balance: ReturnType<Account["actualBalance"]> | undefined;
  #tor: TorSign = {};
  /** Draws how far signing up has come. Its code is loaded only for people who aren't registered yet. */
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
        acts: Actions.getCurrentAccount()?.waiting.length ?? 0,
      },
      coins: {
        sum: this.#balance && platform.mp.coin(this.#coins?.shown ?? 0),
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

  /**
   * Whether the person is still signing up, or is locked out. False while the account is being prepared, since nobody
   * knows then.
   */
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
          // If its code can't be loaded, the next change tries again
          .catch(() => {});
      this.#search?.refresh();
      draw(this.#data);
    };
    this.#show = show;
    menus.add(this);
    scope.own(() => menus.delete(this));
    // The bar doesn't wait for the person's record, which brings their picture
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

    const showCoins = () => {
      this.#followCoins();
      show();
    };
    Actions.clbk("change", "menu", showCoins);
    scope.own(() => Actions.clbk("change", "menu"));
    // Coins may have come while the bar was being drawn, and nobody tells of them again
    showCoins();
    const showTor = (sign: TorSign) => {
      this.#tor = sign;
      show();
    };
    const openSearch = () => {
      // The code of the search box may not have come while there was no connection
      if (!this.#search) void this.#openSearch(scope).catch(() => {});
    };
    openSearch();
    scope.hear(this.#screen.iclbks, openSearch);
    // The list of notices is loaded ahead, so that a press on the bell answers at once, also without a connection
    if (state === 1) void app.appfilled.then(() => nav.api.load({ id: "notifications", open: false })).catch(() => {});
    if (app.hasTor)
      void import("./late/tor").then(({ followTor }) => followTor(this.#screen, scope, showTor)).catch(reportError);
  }

  /** Opens the search box, after the first posts. Phones have it in a window of its own. */
  async #openSearch(scope: Scope): Promise<void> {
    const { app, e, localization } = this.#screen;
    if (app.mobileview) return;
    await app.appfilled;
    const [searching, { siteSearch }, { holdPage }] = await Promise.all([
      import("../../ui/search-box"),
      import("../../platform/feeds/site-search"),
      import("./late/presses"),
      localization.more("interface"),
    ]);
    if (scope.closed || this.#search) return;
    this.#search = new searching.SearchBox(e, siteSearch(app, e), scope);
    holdPage(this.#search.el, scope);
    this.showSearched();
    this.#show();
  }

  /**
   * Puts the search whose results are shown into the box, so that people can change it. What somebody is writing just
   * now stays.
   */
  showSearched(before = ""): void {
    const box = this.#search;
    if (box && (box.words === "" || box.words === before)) box.words = searched;
  }

  /** Does what a button is for. The code for that comes after the first posts; an earlier press waits for it. */
  #press(act: (presses: Presses) => void): void {
    void import("./late/presses").then(
      ({ Presses: Late }) => act(new Late(this.#screen)),
      (error: unknown) => this.#screen.platform.errorHandler(error),
    );
  }

  readonly #on: Data["on"] = {
    search: () => this.#press((on) => on.openWindow("mobilesearch")),
    skip: () => this.#press((on) => on.skip()),
    home: (event) => {
      // With these keys the browser opens the link beside this page
      if (event.ctrlKey || event.metaKey || event.shiftKey) return;
      event.preventDefault();
      event.stopPropagation();
      this.#press((on) => void on.goHome());
    },
    notifications: ({ currentTarget }) => this.#press((on) => on.openNotices(currentTarget as HTMLElement)),
    chats: () => this.#screen.platform.matrixchat.apptochat?.(),
    activities: () => this.#press((on) => on.openActivities()),
    wallet: () => this.#press((on) => on.openPage("wallet", "userpage?id=wallet")),
    registration: () => this.#badge?.goOnWithRegistration(this.#screen),
    saveKey: () => this.#screen.platform.ui.showmykey({ showsavelabel: true }),
    trouble: () => this.#press((on) => on.explainTrouble()),
    applications: () => this.#press((on) => on.openPage("applications", "applications")),
    signIn: () => this.#press((on) => on.enter("authorization")),
    signUp: () => this.#press((on) => on.enter("registration")),
    account: ({ currentTarget }) => this.#press((on) => on.openAccount(currentTarget as HTMLElement)),
    language: () => this.#screen.platform.ui.changeloc(),
    back: () => history.back(),
    next: () => history.forward(),
    refresh: () => this.#screen.app.shell.channels?.send("electron-refresh", undefined),
    tor: () => this.#press((on) => on.openWindow("transportsmanagement")),
  };

  // ---------- What the bar shows ----------

  #followCoins(): void {
    const account = this.#screen.Actions.getCurrentAccount();
    // Before the coins have been looked at nobody knows the sum
    this.#balance = account?.unspents.updated ? account.actualBalance(account.allAddresses()) : undefined;
    if (this.#balance) this.#coins?.follow(this.#balance.actual);
  }

  /** The shells show on the application's icon how much waits in all. */
  #showOnIcon(total: number): void {
    const { app, platform } = this.#screen;
    app.shell.plugins.badge?.set(total);
    platform.api.desktopbadge.notifications(total, "notifications");
  }
}
