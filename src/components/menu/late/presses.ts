/** Where the bar's buttons lead. Comes after the first posts, or with the first press. */
import type { Scope } from "../../../base/scope";
import { splitHref } from "../../../frame/href";
import type { Screen } from "../../../frame/screen";
import { feedHref, lastFeed } from "../../../platform/feeds/last-feed";
import type { MenuItem } from "../../../ui/widgets";

const SETTLED = 50;

/**
 * Keeps the page where it is when the Tab key leads into a field of the bar, and while somebody writes there: browsers
 * would scroll for its caret, although that is in sight.
 */
export function holdPage(field: HTMLElement, scope: Scope): void {
  let place: number | undefined;
  const note = ({ key }: KeyboardEvent) => {
    if (key !== "Tab") return;
    place = scrollY;
    // By then the focus has moved
    setTimeout(() => (place = undefined));
  };
  const keepRoom = (room: string) => (document.documentElement.style.scrollPaddingBlockStart = room);
  scope.listen(document, "keydown", note, { capture: true });
  scope.listen(field, "focusin", () => {
    if (place !== undefined) scrollTo({ top: place, behavior: "instant" });
    keepRoom("0");
  });
  scope.listen(field, "focusout", () => keepRoom(""));
  scope.own(() => keepRoom(""));
}

export class Presses {
  readonly #screen: Screen<"menu">;

  constructor(screen: Screen<"menu">) {
    this.#screen = screen;
  }

  /** Leads people who use the keyboard past the bar. */
  skip(): void {
    const { content } = this.#screen.app.el;
    const start = content.querySelector<HTMLElement>(".column-main") ?? content;
    start.tabIndex = -1;
    start.focus();
  }

  /** Leads to the feed that was read last, and from there to the first one. */
  async goHome(): Promise<void> {
    const { user, app, nav, actions } = this.#screen;
    const { r, video, v } = splitHref(nav.get.href()).parameters;
    const last = lastFeed(app.deviceStorage);
    const wanted = (await user.isState()) && last !== r ? feedHref(last) : "index";
    const href = wanted === nav.current?.completeHref ? "index" : wanted;
    // Other pages keep the reader's place for the way back
    if (nav.get.pathname() === "index") actions.scroll(0);
    await new Promise((resolve) => setTimeout(resolve, SETTLED));
    const handler = Boolean(video && v);
    void nav.api.load({ href, history: true, handler, fade: app.el.content }).catch(() => {});
  }

  openNotices(bell: HTMLElement): void {
    const { nav, app, mobile } = this.#screen;
    mobile.vibration.small(true);
    if (app.mobileview) void nav.api.load({ id: "notifications", inWnd: true, history: true });
    else if (app.television) this.#go("notifications");
    else void nav.api.load({ id: "notifications", inTooltip: true, el: bell, eid: "menu" });
  }

  /** Opens the activity log. If a number stands on the button, it begins with what waits. */
  openActivities(): void {
    const { Actions, mobile, nav } = this.#screen;
    const waits = (Actions.getCurrentAccount()?.waiting.length ?? 0) > 0;
    mobile.vibration.small(true);
    const essenseData = waits ? ({ activityFilter: "pending" } as const) : {};
    void nav.api.load({ id: "activities", inWnd: true, history: true, essenseData }).catch(() => {});
  }

  openWindow(id: "mobilesearch" | "wallet" | "applications" | "transportsmanagement"): void {
    this.#screen.mobile.vibration.small();
    void this.#screen.nav.api.load({ id, inWnd: true, history: id !== "applications" }).catch(() => {});
  }

  /** Opens a screen as a page, on phones in a window. */
  openPage(id: "wallet" | "applications", href: string): void {
    if (this.#screen.app.mobileview) this.openWindow(id);
    else this.#go(href);
  }

  explainTrouble(): void {
    const { platform, user, app } = this.#screen;
    const href = user.getstate() === 1 && !app.mobileview ? "userpage?id=system16" : "system16";
    void platform.appstateclbk(() => this.#go(href));
  }

  /** Leads to where people sign in or up. They come back to this page afterwards. */
  enter(href: string): void {
    this.#screen.mobile.vibration.small();
    this.#screen.sdk.registrations.getredirectFromCurrentPage();
    this.#go(href);
  }

  openAccount(anchor: HTMLElement): void {
    const { widgets, e, nav, platform, user } = this.#screen;
    const item = (text: string, icon: MenuItem["icon"], act: () => void): MenuItem => ({
      text,
      icon,
      action: (close) => {
        close();
        act();
      },
    });
    const myPage = () => this.#go(platform.api.authorlink(user.address.value));
    const accounts = () =>
      void nav.api.load({ id: "accounts", inWnd: true, essenseData: { href: nav.get.href() } }).catch(() => {});
    widgets.menuDialog({
      anchor,
      items: [
        ...(user.validate() ? [item(e("mypage"), "user-circle", myPage)] : []),
        item(e("raccounts"), "users", accounts),
        item(e("rsettings"), "gear-six", () => this.#go("userpage?id=usersettings")),
        item(e("footerLanguage"), "translate", () => platform.ui.changeloc()),
        item(e("signout"), "sign-out", () => void this.#askToLeave().catch(reportError)),
      ],
    });
  }

  async #askToLeave(): Promise<void> {
    (await import("../../../platform/leaving")).signOut(this.#screen.app).catch(reportError);
  }

  #go(href: string): void {
    void this.#screen.nav.api.load({ href, history: true }).catch(() => {});
  }
}
