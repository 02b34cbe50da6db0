/** A video post that is open beside the feed of videos, with others that its reader may like. The address names it. */
import { Scope } from "../../../base/scope";
import type { Screen } from "../../../frame/screen";
import { otherVideos } from "../../../platform/posts/other-videos";
import { html, icon } from "../../../ui/html";
import { clear, draw } from "../../../ui/insert";
import { focused } from "../../../ui/focus";

export class Film {
  readonly #screen: Screen<"main">;
  readonly #el: HTMLElement;
  readonly #within: Scope;
  #txid: string | undefined;
  #scope = new Scope();
  /** Leads back to where the reader was in the feed. */
  #back = () => {};

  constructor(screen: Screen<"main">, el: HTMLElement, scope: Scope) {
    this.#screen = screen;
    this.#el = el;
    this.#within = scope;
  }

  get isOpen(): boolean {
    return this.#txid !== undefined;
  }

  show(txid: string | undefined, back?: () => void): void {
    if (txid === this.#txid) return;
    const { actions } = this.#screen;
    const place = this.#el.querySelector<HTMLElement>(".home-film");
    if (!place) return;
    const last = this.#txid ?? "";
    if (!this.isOpen) {
      const before = actions.getScroll();
      this.#back = back ?? (() => actions.scroll(before));
    }
    this.#scope.close();
    this.#scope = this.#within.child();
    this.#txid = txid;
    this.#el.querySelector(".home")?.toggleAttribute("data-film", txid !== undefined);
    if (txid === undefined) {
      clear(place);
      this.#back();
      // Whoever uses the keyboard goes on from the video that was open
      if (!focused())
        document.getElementById(last)?.querySelector<HTMLElement>(".video")?.focus({ preventScroll: true });
      return;
    }
    actions.scroll(0);
    void this.#open(txid, place, this.#scope).catch(() => {});
  }

  async #open(txid: string, place: HTMLElement, scope: Scope): Promise<void> {
    const { app, e, nav, platform, zsdk } = this.#screen;
    const [post, others] = [document.createElement("div"), document.createElement("div")];
    const back = () => {
      nav.api.history.removeParameters("v");
      this.show(undefined);
    };
    const next = (v: string) => {
      nav.api.history.addParameters({ v });
      this.show(v);
    };
    draw(
      place,
      html`
        <div><button class="button button-small" @click=${back}>${icon("arrow-left")}${e("back")}</button></div>
        ${post}${others}
      `,
    );
    const options = { video: true, autoplay: true, openapi: false, opensvi: next } as const;
    await platform.papi.post(txid, post, options);
    const record = zsdk.share.get(txid);
    if (!record || scope.closed) return;
    // Tabs and bookmarks of films are told apart by their names
    const name = post.querySelector(".post-title")?.textContent.trim();
    if (name) scope.own(platform.titleManager.window(name));
    const data = otherVideos(app, record, { open: next, startload: true });
    await this.#screen.embed("recommendations", others, data);
  }
}
