/**
 * A small panel above a post's comments: an invitation to comment, to follow the author, or to block them after a
 * single star.
 */
import { face, authorHref, markUser, nameOf } from "../../cards/person";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import type { BannerOptions } from "./options";
import "./index.css";

interface Data {
  readonly offer: BannerOptions;
  readonly follows: boolean;
  readonly isLeaving: boolean;
  readonly on: { press(event: Event): void; hide(): void; close(): void };
}

/** Milliseconds that the banner takes to go. */
const LEAVING = 1000;

export default nModule("commentBanner", { create: (screen) => new CommentBanner(screen), index });

class CommentBanner {
  readonly #screen: Screen<"commentBanner">;
  #offer: BannerOptions = {};
  #isLeaving = false;
  #show = () => {};
  #leave = (): void => {};

  constructor(screen: Screen<"commentBanner">) {
    this.#screen = screen;
  }

  /** For a banner that stands in a window, without the post around it. */
  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile", label: this.#screen.e("commentBannerTitle"), noButtons: true };
  }

  async getdata({ essenseData, hear }: OpeningOf<"commentBanner">): Promise<Data> {
    const { address } = essenseData;
    const { platform, sdk } = this.#screen;
    hear(platform.api.changed, () => this.#show());
    if (address) await sdk.users.getone(address, true);
    this.#offer = essenseData;
    this.#isLeaving = false;
    return this.#data;
  }

  init({ draw, scope, el }: Started<"commentBanner", Data>): void {
    const post = this.#offer.block ? el.closest<HTMLElement>(".post") : null;
    post?.classList.add("post-unwanted");
    scope.own(() => post?.classList.remove("post-unwanted"));
    this.#show = () => draw(this.#data);
    this.#leave = () => {
      post?.classList.remove("post-unwanted");
      this.#isLeaving = true;
      this.#show();
      scope.timeout(() => this.#screen.close(), LEAVING);
    };
  }

  get #data(): Data {
    const { address = "" } = this.#offer;
    const { follows } = this.#screen.platform.api.bond(address);
    return { offer: this.#offer, follows, isLeaving: this.#isLeaving, on: this.#on };
  }

  readonly #on: Data["on"] = {
    press: () => void this.#press(),
    hide: () => {
      this.#offer.dontShowAgain?.();
      this.#leave();
    },
    close: () => this.#leave(),
  };

  /** Follows or blocks the author. If the chain refuses, the banner stays and can be pressed again. */
  async #press(): Promise<void> {
    const { platform, widgets, e, zsdk } = this.#screen;
    const { address = "", block } = this.#offer;
    const { actions } = platform.api;
    const question = e("e13022", nameOf(zsdk.userInfo.getShortForm(address)));
    try {
      if (block) await actions.blocking(address);
      else if (platform.api.bond(address).follows) {
        if (!(await widgets.ask(question, { btn1text: e("unsub"), btn2text: e("ucancel") }))) return;
        await actions.unsubscribe(address);
      } else await actions.notificationsTurnOn(address);
      this.#leave();
    } catch (error) {
      platform.errorHandler(error);
    }
  }
}

function index({ offer, follows, isLeaving, on, app, e, zsdk }: TemplateData<Data, "commentBanner">): Template {
  const { address, block } = offer;
  const form = address ? zsdk.userInfo.getShortForm(address) : undefined;
  const name = form ? nameOf(form) : "";
  const title = block ? e("blockuser") : form ? e("commentBannerTitle2", name) : e("commentBannerTitle");
  const text = block
    ? e("blockUserQ", name)
    : form
      ? e("commentBannerDescription2", name)
      : e("commentBannerDescription");
  return html`
    <aside class="comment-banner notice ${block ? "" : "notice-accent"}" aria-label="${title}" ?inert=${isLeaving}>
      ${
        form
          ? html`<a class="avatar" href="${authorHref(form)}"
              >${face(form)}<span class="visually-hidden">${name}</span>${markUser(form, { app, e })}</a
            >`
          : icon("chat-circle")
      }
      <p><strong>${title}</strong><br />${text}</p>
      ${
        form
          ? html`
              <button
                type="button"
                class="button button-small ${block ? "button-danger" : "button-strong"}"
                @click=${on.press}
              >
                ${e(block ? "blockuser" : follows ? "unfollow" : "follow")}
              </button>
              <button type="button" class="button button-plain button-small" @click=${on.hide}>
                ${e("dontShowAgain")}
              </button>
            `
          : nothing
      }
      <button type="button" class="icon-button" aria-label="${e("close")}" @click=${on.close}>${icon("x")}</button>
    </aside>
  `;
}
