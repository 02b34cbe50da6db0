/** The bar under the thumb: a way home or back, to the top, the one thing everybody came for, and the person's own menu. */
import type { Scope } from "../../base/scope";
import { splitHref } from "../../frame/href";
import { nModule } from "../../frame/module";
import type { Screen, Started, TemplateData } from "../../frame/screen";
import { rifticker } from "../../page/ticker";
import { feedHref, lastFeed } from "../../platform/feeds/last-feed";
import { html, icon, nothing, type Template } from "../../ui/html";
import { firstWay, type Way } from "./slots";

export default nModule("bnavigation", { create: (screen) => new BottomBar(screen), index: () => html`` });

interface Data {
  readonly way: Way;
  /** The chat stands in the middle, for those who want it there. */
  readonly hasChat: boolean;
}

class BottomBar {
  readonly #screen: Screen<"bnavigation">;
  #scope: Scope | undefined;

  constructor(screen: Screen<"bnavigation">) {
    this.#screen = screen;
  }

  getdata(): object {
    return {};
  }

  init({ el, scope }: Started<"bnavigation">): void {
    const { nav, sdk, platform } = this.#screen;
    this.#scope = scope;
    const render = () => void this.#render(el).catch(() => {});
    render();
    scope.hear(nav.clbks.history, render);
    scope.hear(sdk.registrations.clbks, render);
    scope.hear(platform.matrixchat.unread.clbks, () => this.#showUnread(el));
    scope.listen(el, "click", ({ target }) => {
      const button = target instanceof Element ? target.closest<HTMLElement>("[data-do]") : null;
      if (button) this.#press(button.dataset["do"]);
    });
  }

  #press(what: string | undefined): void {
    const { mobile, actions, sdk, nav, platform } = this.#screen;
    mobile.vibration.small();
    const over = { inWnd: true, history: true };
    if (what === "tothetop") actions.scrollToTop();
    if (what === "bars") mobile.removescrollmodedown();
    if (what === "enter") {
      sdk.registrations.getredirectFromCurrentPage();
      void nav.api.load({ href: "authorization", history: true }).catch(() => {});
    }
    if (what === "write") void nav.api.load({ id: "share", ...over }).catch(() => {});
    if (what === "menu")
      void nav.api.load({ id: "userpage", ...over, essenseData: { rmhistory: true } }).catch(() => {});
    if (what === "chat") platform.matrixchat.apptochat?.();
  }

  async #render(el: HTMLElement): Promise<void> {
    const { nav, user, app, sdk, platform } = this.#screen;
    const { path, parameters } = splitHref(nav.get.href());
    const { interfacemobilelayoutmenu, chatenabled } = sdk.usersettings.meta;
    const hasChat =
      interfacemobilelayoutmenu.value === true &&
      chatenabled.value !== false &&
      platform.matrixchat.apptochat !== undefined;
    const way: Way = hasChat
      ? { href: "index", label: "e13136", icon: "house" }
      : firstWay({
          back: nav.api.backChainGet()?.full,
          path,
          parameters,
          isMember: (await user.isState()) === 1,
          feed: feedHref(lastFeed(app.deviceStorage)),
        });
    if (this.#scope?.closed) return;
    await this.#screen.shell(bar, { way, hasChat }, { el });
    this.#showUnread(el);
  }

  #showUnread(el: HTMLElement): void {
    const count = this.#screen.platform.matrixchat.unread.count();
    const mark = el.querySelector<HTMLElement>(".count");
    if (!mark) return;
    rifticker.add(() => {
      mark.textContent = String(count);
      mark.hidden = count === 0;
    });
  }
}

function bar({ app, e, state, user, way, hasChat }: TemplateData<Data, "bnavigation">): Template {
  const { map, sdk } = app;
  const button = (act: string, sign: Parameters<typeof icon>[0], label: string) => html`
    <button class="bottom-link" data-do="${act}">${icon(sign)}<span>${label}</span></button>
  `;
  // That page has its own
  const canEnter = app.nav.get.pathname() !== "authorization";
  return html`
    <nav class="bottom-bar" aria-label="${e("menu")}">
      <a class="bottom-link" href="${way.href}" ?replace=${way.replace} handler>
        ${icon(way.icon)}<span>${e(way.label)}</span>
      </a>
      ${button("tothetop", "caret-up", e("tothetop"))}
      ${
        state === 0
          ? canEnter
            ? button("enter", "user-circle", e("signinmenu"))
            : nothing
          : hasChat
            ? html`<button class="bottom-link" data-do="chat">
                ${icon("chats-circle")}<span>${e("startchat")}</span><span class="count" hidden></span>
              </button>`
            : map.share.missing
              ? nothing
              : html`<button
                  class="bottom-link bottom-write"
                  data-do="write"
                  aria-label="${e("e13133")}"
                  ?disabled=${!user.validate() || sdk.user.myaccauntdeleted() !== undefined}
                >
                  ${icon("plus")}
                </button>`
      }
      ${map.userpage.missing ? nothing : button("menu", "list", e("menu"))}
    </nav>
    <button class="bars-back icon-button" data-do="bars" aria-label="${e("menu")}">${icon("list")}</button>
  `;
}
