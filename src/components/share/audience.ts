/** Who sees the post that somebody writes, and when. Newcomers can't choose. */
import type { Scope } from "../../base/scope";
import type { PostContent } from "./content";
import { earliestTime } from "./time";

export class Audience {
  readonly #content: PostContent;
  canChoose = false;
  /** Followers can pay to read what is written for them alone. */
  hasPrice = false;

  constructor(content: PostContent) {
    this.#content = content;
  }

  /** Nobody has to wait for it before they can write. */
  async load(scope: Scope): Promise<void> {
    const { sdk, user } = this.#content.screen;
    const takePrice = (price: number) => {
      this.hasPrice = price > 0;
      if (!scope.closed) this.#content.draw();
    };
    scope.hear(sdk.paidsubscription.pricechanged, takePrice);
    if (user.getstate() === 1) void sdk.paidsubscription.getcondition(user.address.value).then(takePrice, () => {});
    const state = user.getstate() === 1 ? await sdk.ustate.me().catch(() => undefined) : undefined;
    this.canChoose = state !== undefined && (state.reputation > 50 || !state.trial);
    if (!scope.closed) this.#content.draw();
  }

  setVisibility(f: string): void {
    this.#content.post.settings.f = f;
    this.#content.changed();
  }

  /** "1" while no time is chosen. */
  setLater(isLater: boolean): void {
    this.#content.post.settings.t = isLater ? "1" : "0";
    this.#content.changed();
  }

  setTime(date: Date | undefined): void {
    const { post, screen } = this.#content;
    if (date && date < earliestTime()) screen.widgets.sitemessage(screen.e("pastdate"));
    post.settings.t = date && date >= earliestTime() ? String(Math.round(date.getTime() / 1000)) : "1";
    this.#content.changed();
  }

  /** The time of a draft may have gone by. */
  forgetPast(): void {
    const { settings } = this.#content.post;
    const time = Number(settings.t);
    if (time > 1 && time * 1000 < Date.now()) settings.t = "0";
  }
}
