/**
 * The bar under the thumb: a way home or back, to the top, the one thing everybody came for, and the person's own menu.
 */
import { splitHref } from "../../frame/href";
import { nModule } from "../../frame/module";
import type { Screen, Started, TemplateData } from "../../frame/screen";
import { feedHref, lastFeed } from "../../platform/feeds/last-feed";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import { firstWay, type Way } from "./slots";
import "../../ui/kit/bottom-bar.css";

export default nModule("bnavigation", { create: (screen) => new BottomBar(screen), index });

interface Data {
  readonly way: Way;
  /** The chat stands in the middle of the bar, for those who want it there. */
  readonly hasChat: boolean;
  readonly unread: number;
  readonly canWrite: boolean;
  /** Visitors find the way in here, except on the page that is the way in. */
  readonly hasEntrance: boolean;
  readonly on: Readonly<Record<"top" | "enter" | "chat" | "write" | "menu" | "bars", () => void>>;
}

class BottomBar {
  readonly #screen: Screen<"bnavigation">;

  constructor(screen: Screen<"bnavigation">) {
    this.#screen = screen;
  }

  getdata(): Data {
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
          isMember: user.getstate() === 1,
          feed: feedHref(lastFeed(app.deviceStorage)),
        });
    return {
      way,
      hasChat,
      unread: platform.matrixchat.unread.count(),
      canWrite: user.validate() && sdk.user.myaccauntdeleted() === undefined,
      hasEntrance: nav.get.pathname() !== "authorization",
      on: this.#on,
    };
  }

  init({ scope, draw }: Started<"bnavigation", Data>): void {
    const { nav, sdk, platform } = this.#screen;
    const show = () => draw(this.getdata());
    scope.hear(nav.clbks.history, show);
    scope.hear(sdk.registrations.clbks, show);
    scope.hear(platform.matrixchat.unread.clbks, show);
    // Takes over what came while the bar was opening
    show();
  }

  readonly #on: Data["on"] = {
    top: () => {
      this.#screen.mobile.vibration.small();
      this.#screen.actions.scrollToTop();
    },
    enter: () => {
      const { mobile, sdk, nav } = this.#screen;
      mobile.vibration.small();
      sdk.registrations.getredirectFromCurrentPage();
      void nav.api.load({ href: "authorization", history: true }).catch(() => {});
    },
    chat: () => {
      this.#screen.mobile.vibration.small();
      this.#screen.platform.matrixchat.apptochat?.();
    },
    write: () => {
      this.#screen.mobile.vibration.small();
      void this.#screen.nav.api.load({ id: "share", inWnd: true, history: true }).catch(() => {});
    },
    menu: () => {
      const { mobile, nav } = this.#screen;
      mobile.vibration.small();
      const essenseData = { rmhistory: true };
      void nav.api.load({ id: "userpage", inWnd: true, history: true, essenseData }).catch(() => {});
    },
    bars: () => {
      this.#screen.mobile.vibration.small();
      this.#screen.mobile.removescrollmodedown();
    },
  };
}

function index(data: TemplateData<Data, "bnavigation">): Template {
  const { e, way, on } = data;
  return html`
    <nav class="bottom-bar" aria-label="${e("menu")}">
      <a class="bottom-link" href="${way.href}" ?back=${way.label === "back"} ?replace=${way.replace} handler>
        ${icon(way.icon)}<span>${e(way.label)}</span>
      </a>
      ${item("caret-up", e("tothetop"), on.top)} ${middle(data)} ${item("list", e("menu"), on.menu)}
    </nav>
    <button class="bars-back icon-button" aria-label="${e("menu")}" @click=${on.bars}>${icon("list")}</button>
  `;
}

/** The button in the middle: the way in, the chat, or a new post. */
function middle({ e, state, on, ...shown }: TemplateData<Data, "bnavigation">): Template | typeof nothing {
  if (state === 0) return shown.hasEntrance ? item("user-circle", e("signinmenu"), on.enter) : nothing;
  if (shown.hasChat) return item("chats-circle", e("startchat"), on.chat, shown.unread);
  return html`
    <button
      class="bottom-link bottom-write"
      aria-label="${e("newShare")}"
      ?disabled=${!shown.canWrite}
      @click=${on.write}
    >
      ${icon("plus")}
    </button>
  `;
}

function item(sign: IconName, label: string, press: () => void, count = 0): Template {
  return html`
    <button class="bottom-link" @click=${press}>
      ${icon(sign)}<span>${label}</span>${count > 0 ? html`<span class="count">${count}</span>` : nothing}
    </button>
  `;
}
