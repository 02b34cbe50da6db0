/**
 * The person's own stars and review of an app: written, kept on the device, sent, and taken back while that is
 * possible.
 */
import { CodedError } from "../../base/coded-error";
import { Comment } from "../../payloads/comment";
import { record, text } from "../../payloads/reading";
import { pMiniapp } from "../../payloads/shown-app";
import { COMMENTS } from "../../platform/posts/comment-drafts";
import { Manuscript } from "../../platform/posts/manuscript";
import type { Outcome } from "../../queue/orders";
import { Form } from "../../ui/forms/form";
import { text as textField } from "../../ui/forms/text-fields";
import type { Template } from "../../ui/html";
import type { ReviewedPage } from "./parts";
import { PendingRating } from "./reviews-figures";
import { rating, type Sending } from "./reviews-templates";

interface Registration {
  /** Its id on the chain. */
  readonly hash: string;
  /** The person's stars as nodes know them. */
  readonly score: number | undefined;
  /** Reads anew what nodes know. */
  load(): Promise<void>;
}

const LONGEST = 500;

export class OwnRating {
  readonly #page: ReviewedPage;
  readonly #registration: Registration;
  readonly #form;
  readonly #pending: PendingRating;
  readonly #author: string;
  readonly #manuscript: Manuscript;
  #stars = 0;
  /** The words as they are kept. */
  #written = "";
  #sending: Sending | undefined;
  /** What has become of the stars. */
  #outcome: Outcome | undefined;
  /** Taken back while it was being sent: that is no failure. */
  #isCancelled = false;

  /** For whoever is signed in now. */
  constructor(page: ReviewedPage, registration: Registration) {
    const { application, scope, screen } = page;
    const { app, e, user } = screen;
    this.#page = page;
    this.#registration = registration;
    this.#author = user.address.value;
    this.#pending = new PendingRating(app.deviceStorage, application.id, this.#author);
    this.#form = new Form(
      e,
      () => ({
        words: textField({
          label: e("writeComment"),
          hint: e("e13178"),
          placeholder: e("tellAboutExperience"),
          most: LONGEST,
        }),
      }),
      { draw: () => this.#changed() },
    );
    this.#manuscript = new Manuscript(
      app,
      // If nodes refuse a comment later, its words come back to this place
      { kind: COMMENTS, name: `${registration.hash} new` },
      {
        read: () => {
          const { words: message } = this.#form.values;
          // Stars alone are chosen quickly; nobody has to be told that they weren't sent
          return { message, ...(message && this.#stars > 0 && { more: { stars: this.#stars } }) };
        },
        show: (draft) => {
          this.#written = text(draft?.["message"]);
          this.#stars = Number(record(draft?.["more"])["stars"]) || 0;
          this.#form.set({ words: this.#written });
        },
        draw: () => page.draw(),
      },
      scope,
    );
  }

  /** Settles when what somebody has written here before is shown. */
  async begin(): Promise<void> {
    const { scope, screen } = this.#page;
    // The queue may refuse the stars long after it has taken them
    const follow = screen.sdk.orders.follow(
      this.#order,
      (outcome) => {
        this.#outcome = outcome;
        if (outcome?.status === "refused") this.#pending.forget();
        this.#page.draw();
      },
      scope,
    );
    await Promise.allSettled([this.#manuscript.open(), follow]);
  }

  /** The person's stars, also while they are still on their way. */
  get stars(): number | undefined {
    const { score } = this.#registration;
    if (score !== undefined) this.#pending.forget();
    return score ?? this.#pending.value;
  }

  /** A review has been begun, and isn't sent. */
  get hasWords(): boolean {
    return this.#manuscript.hasWords;
  }

  get sending(): Sending | undefined {
    const { stars } = this;
    const isWaiting = this.#outcome?.status === "waiting" && stars !== undefined;
    return this.#sending ?? (isWaiting ? { stars, words: "" } : undefined);
  }

  /** Nobody gives an app stars twice, so that person and app name the order. */
  get #order(): string {
    return `stars-${this.#author}-${this.#registration.hash}`;
  }

  #changed(): void {
    const { words } = this.#form.values;
    if (words !== this.#written) {
      this.#written = words;
      this.#manuscript.changed();
    }
    this.#page.draw();
  }

  draw(): Template {
    const { e } = this.#page.screen;
    const { stars } = this;
    return rating({
      e,
      icon: this.#page.application.icon,
      stars: stars ?? this.#stars,
      isGiven: stars !== undefined,
      field: this.#form.draw(),
      // The stars are out and the words are still here: they were refused
      problem: stars !== undefined && this.#written !== "" ? e("reviewStays") : undefined,
      isBusy: this.#manuscript.isBusy,
      on: {
        choose: (chosen) => {
          this.#stars = chosen;
          this.#manuscript.changed();
          this.#page.draw();
        },
        cancel: () => this.#page.show("reviews"),
        send: this.#form.submit(({ words }) => void this.#send(words.trim())),
      },
    });
  }

  async #send(words: string): Promise<void> {
    const { e, platform, widgets } = this.#page.screen;
    const stars = this.stars ?? this.#stars;
    if (!stars) return void widgets.sitemessage(e("pleaseSelectRating"));
    if (this.#manuscript.isBusy) return;
    this.#sending = { stars, words };
    this.#isCancelled = false;
    this.#page.show("reviews");
    try {
      await this.#manuscript.send((order) => this.#publish(order, { stars, words }));
      this.#stars = 0;
      this.#written = "";
      this.#form.clear();
      widgets.sitemessage(e("ratingSent"));
    } catch (error) {
      if (!this.#isCancelled) platform.errorHandler(error);
      this.#page.show("rating", ".rate [deliberate]");
    } finally {
      this.#sending = undefined;
      await this.#registration.load();
      this.#page.draw();
    }
  }

  /** Sends the stars, then the words. Words that fail stay in the form; when they are sent again the stars aren't. */
  async #publish(order: string, { stars, words }: Sending): Promise<void> {
    const { sdk, user } = this.#page.screen;
    if (!user.isItMe(this.#author)) throw new CodedError("actions_address");
    if (this.stars === undefined) await this.#give(stars);
    if (!words) return;
    const review = new Comment(this.#registration.hash);
    review.message.set(words);
    await sdk.comments.send(review, order);
  }

  async #give(stars: number): Promise<void> {
    const { application, author: address, screen } = this.#page;
    const { hash } = this.#registration;
    const payload = await pMiniapp.from({ id: application.id, hash, address }).upvote(stars);
    if (!payload) throw new CodedError(4);
    this.#pending.put(stars);
    try {
      const outcome = await screen.sdk.orders.pay({ id: this.#order, payload, author: this.#author });
      if (outcome.status === "refused") throw new CodedError(outcome.code);
    } catch (error) {
      this.#pending.forget();
      throw error;
    }
  }

  async cancel(): Promise<void> {
    const { e, sdk, widgets } = this.#page.screen;
    try {
      await sdk.orders.cancel(this.#order);
      this.#isCancelled = true;
      this.#pending.forget();
      this.#page.draw();
    } catch {
      widgets.sitemessage(e("ratingTooLate"));
    }
  }
}
