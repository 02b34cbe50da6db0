/**
 * Ratings and reviews of an app that the chain knows. Stars are scores of its registration, reviews are comments there.
 */
import type { NodeOptions } from "../../net/wire/node";
import { parsed, record, text } from "../../payloads/reading";
import type { pComment } from "../../payloads/shown-comment";
import { holdPresses } from "../../ui/deliberate";
import type { Template } from "../../ui/html";
import type { ReviewedPage, ReviewsOfApp } from "./parts";
import { RatingPrompt, starsOf, statsOf, type Given } from "./reviews-figures";
import { OwnRating } from "./reviews-own";
import { preview, reviews, type Review, type View } from "./reviews-templates";

export class Reviews implements ReviewsOfApp {
  readonly #page: ReviewedPage;
  readonly #support: Promise<string>;
  /** The id of the app's registration on the chain; empty while it isn't known. */
  #hash = "";
  #scores: readonly Given[] = [];
  #comments: readonly pComment[] = [];
  readonly #translated = new Map<string, string>();
  readonly #translating = new Set<string>();
  /** Stars and review of the person; nothing for those who may not give any. */
  #own: OwnRating | undefined;

  constructor(page: ReviewedPage) {
    this.#page = page;
    this.#support = this.#findRegistration().catch(() => "");
  }

  async hasReviewsSupport(): Promise<boolean> {
    this.#hash = await this.#support;
    return this.#hash !== "";
  }

  /**
   * Apps that come with the configuration don't name their registration. Anybody can register the same id, so it only
   * counts if it is the author's.
   */
  async #findRegistration(): Promise<string> {
    const { application, author, screen } = this.#page;
    if (application.hash) return application.hash;
    const found = await screen.sdk.miniapps.getbyid(application.id);
    return found && found.address === author ? found.hash : "";
  }

  // ---------- Reading ----------

  async load(): Promise<void> {
    if (!(await this.hasReviewsSupport())) return;
    await Promise.all([this.#loadScores(), this.#loadComments(), this.#begin()]);
  }

  async #loadScores(): Promise<void> {
    const { sdk, zsdk } = this.#page.screen;
    await sdk.postscores.get(this.#hash).catch(() => {});
    this.#scores = zsdk.postScores.get(this.#hash) ?? [];
  }

  async #loadComments(): Promise<void> {
    const { app, sdk } = this.#page.screen;
    const { reviewNodes = [] } = app.meta;
    const fnode = reviewNodes[Math.floor(Math.random() * reviewNodes.length)];
    const options: NodeOptions = fnode ? { fnode } : {};
    try {
      this.#comments = await sdk.comments.getclear(this.#hash, "", options);
      await sdk.comments.users(this.#comments).catch(() => {});
    } catch {
      this.#comments = [];
    }
  }

  async #begin(): Promise<void> {
    if (this.#own || !this.#canRate) return;
    const score = () => this.#scoreOf(this.#page.screen.user.address.value);
    this.#own = new OwnRating(this.#page, {
      hash: this.#hash,
      get score() {
        return score();
      },
      load: () => this.load(),
    });
    await this.#own.begin();
  }

  #scoreOf(person: string): number | undefined {
    const score = this.#scores.find(({ address }) => address === person);
    return score && starsOf(score);
  }

  get #canRate(): boolean {
    const { application, author, screen } = this.#page;
    return application.installed && screen.user.address.value !== "" && !screen.user.isItMe(author);
  }

  get #view(): View {
    const { e, app, localization, zsdk } = this.#page.screen;
    const { value: me } = this.#page.screen.user.address;
    const own = this.#scoreOf(me) ?? this.#own?.stars;
    const isNew = own !== undefined && this.#scoreOf(me) === undefined;
    const scores = isNew ? [...this.#scores, { address: me, value: String(own) }] : this.#scores;
    const day = new Intl.DateTimeFormat(localization.tag, { day: "numeric", month: "short", year: "numeric" });
    return {
      e,
      me: zsdk.userInfo.getShortForm(me),
      stats: statsOf(scores),
      own,
      canRate: this.#canRate,
      hasWords: this.#own?.hasWords === true,
      canTranslate: app.meta.network.translateProxy !== undefined,
      sending: this.#own?.sending,
      reviews: this.#comments
        .filter(({ deleted }) => !deleted)
        .map((comment) => this.#reviewOf(comment, day))
        // What is on its way stands first
        .toSorted((one, other) => Number(other.isWaiting) - Number(one.isWaiting)),
      on: {
        all: () => this.#page.show("reviews"),
        rate: () => this.#open(),
        cancel: () => void this.#own?.cancel(),
        translate: (id) => void this.#translate(id),
        remove: (id) => void this.#remove(id),
      },
    };
  }

  #reviewOf(comment: pComment, day: Intl.DateTimeFormat): Review {
    const { id, address, relay, temp, time } = comment;
    const { user, zsdk } = this.#page.screen;
    return {
      id,
      person: zsdk.userInfo.getShortForm(address),
      words: this.#translated.get(id) ?? comment.renders.text(),
      date: day.format(time),
      stars: this.#scoreOf(address) ?? (comment.my(user) ? this.#own?.stars : undefined),
      isMine: comment.my(user),
      isWaiting: Boolean(relay || temp),
      translation: this.#translated.has(id) ? "done" : this.#translating.has(id) ? "loading" : undefined,
    };
  }

  preview(): Template {
    return preview(this.#view);
  }

  reviews(): Template {
    return reviews(this.#view);
  }

  rating(): Template {
    return this.#own?.draw() ?? this.reviews();
  }

  #open(): void {
    const { application, screen } = this.#page;
    if (application.installed) this.#page.show("rating");
    else screen.widgets.sitemessage(screen.e("mustInstallToRate"));
  }

  // ---------- Around reviews ----------

  async #translate(id: string): Promise<void> {
    const { e, localization, sdk, widgets } = this.#page.screen;
    const comment = this.#comments.find((one) => one.id === id);
    if (!comment || this.#translating.has(id)) return;
    this.#translating.add(id);
    this.#page.draw();
    try {
      const { message, msgparsed, m } = await sdk.translate.comment.request(id, localization.key);
      const words = [message, record(msgparsed)["message"], record(parsed(m))["message"]].map(text).find(Boolean);
      this.#translated.set(id, words ?? comment.renders.text());
    } catch {
      widgets.sitemessage(e("unabletotranslate"));
    }
    this.#translating.delete(id);
    this.#page.draw();
  }

  async #remove(id: string): Promise<void> {
    const { e, platform, sdk, user, widgets } = this.#page.screen;
    const comment = this.#comments.find((one) => one.id === id);
    const { value: me } = user.address;
    const isSure = await widgets.ask(e("e13032"), { btn1text: e("e13034"), btn2text: e("e13035"), btn1kind: "danger" });
    // Another account may have signed in while the question stood
    if (!comment || !isSure || !user.isItMe(me)) return;
    try {
      await sdk.comments.delete(await comment.delete());
      widgets.sitemessage(e("e13033"));
      await this.#loadComments();
      this.#page.draw();
    } catch (error) {
      platform.errorHandler(error);
    }
  }

  async prompt(): Promise<void> {
    const { application, scope, screen } = this.#page;
    const { app, e, widgets } = screen;
    // Whoever reads the reviews has found the way already
    if (!this.#canRate || this.#page.view !== "app" || !(await this.hasReviewsSupport())) return;
    await this.#begin();
    if (this.#own?.stars !== undefined) return;
    const prompt = new RatingPrompt(app.deviceStorage, application.id);
    if (!prompt.isDue()) return;
    await this.#loadScores();
    if (this.#own?.stars !== undefined || scope.closed) return;
    if (this.#page.isCovered) return prompt.postpone();
    // Somebody may be playing: the keys that they press mustn't answer the question
    holdPresses();
    const isWanted = await widgets.ask(e("rateAppPromptMessage"), {
      btn1text: e("rateAppButton"),
      btn2text: e("dcancel"),
    });
    if (!isWanted) return prompt.refuse();
    prompt.accept();
    if (scope.closed) return;
    this.#page.show("rating");
    await this.#loadComments();
    this.#page.draw();
  }
}
