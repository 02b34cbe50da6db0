/** Who sees the post that somebody writes, and when it appears. Newcomers can't choose that. */
import type { Scope } from "../../base/scope";
import type { PostContent } from "./content";
import { earliestTime } from "./time";

export class Audience {
  readonly #content: PostContent;
  canChoose = false;
  /** The writer has set a price: followers can pay to read what is written for them alone. */
  hasPrice = false;

  constructor(content: PostContent) {
    this.#content = content;
  }

  /** Finds out what the writer may choose. They can write before that is known. */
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

  /** Until a time is chosen the post's setting is "1". */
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

  /** Takes the chosen time away if it has gone by since the draft was written. */
  forgetPast(): void {
    const { settings } = this.#content.post;
    const time = Number(settings.t);
    if (time > 1 && time * 1000 < Date.now()) settings.t = "0";
  }
}
