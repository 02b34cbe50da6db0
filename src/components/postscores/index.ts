/** Who has given a post how many stars. The reader can give some from here, too. */
import { stars } from "../../cards/post-figures";
import { CodedError } from "../../base/coded-error";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { tenths } from "../../page/tenths";
import { rifticker } from "../../page/ticker";
import type { pShare } from "../../payloads/shown-post";
import { newuser } from "../../platform/people/judgements";
import { withChanges } from "../../records/records-of";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import { givenStars, sharesOf } from "./given";
import type { ScoresOptions } from "./options";
import "../../ui/kit/progress.css";
import "../../ui/kit/ratings.css";
import "./index.css";

interface Data {
  readonly stands: OpeningOf["stands"];
  readonly post: pShare | undefined;
  readonly given: ReadonlyMap<string, number>;
  readonly lack: "loading" | "failed" | "unknown" | undefined;
  readonly rate: (value: number) => Promise<boolean>;
  readonly again: () => void;
}

/** Milliseconds between somebody's first five stars and their effect. */
const PRAISE = 300;

export default nModule("postscores", { create: (screen) => new Scores(screen), index });

class Scores {
  readonly #screen: Screen<"postscores">;
  readonly clearparameters = ["p"];
  #options: ScoresOptions = {};
  #txid = "";
  #stands: OpeningOf["stands"] = "window";
  #lack: Data["lack"];
  /** The stars that were pressed, as long as the queue doesn't have them. */
  #pressed: number | undefined;
  #started: Started<"postscores", Data> | undefined;
  /** What the list of people was opened with last. */
  #listed = "";

  constructor(screen: Screen<"postscores">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return {
      class: "postscoreswnd normalizedmobile maxheight",
      header: this.#screen.e("e13149"),
      noButtons: true,
    };
  }

  getdata({ essenseData, parameters, stands }: OpeningOf<"postscores">): Data {
    this.#stands = stands;
    this.#options = essenseData;
    this.#txid = essenseData.share ?? parameters["p"] ?? "";
    this.#lack = "loading";
    this.#listed = "";
    return this.#data;
  }

  async init(started: Started<"postscores", Data>): Promise<void> {
    const { zsdk, platform } = this.#screen;
    const { scope } = started;
    this.#started = started;
    scope.hear(platform.actionListeners, ({ type }) => type === "upvoteShare" && this.#draw());
    scope.hear(zsdk.changelisteners, ({ kind, ids }) => kind === "share" && ids.has(this.#txid) && this.#draw());
    await this.#load();
  }

  async #load(): Promise<void> {
    const { sdk, zsdk } = this.#screen;
    this.#lack = "loading";
    this.#draw();
    try {
      await Promise.all([zsdk.share.load(this.#txid), sdk.postscores.get(this.#txid)]);
    } catch {
      // Stars that were loaded earlier can still be read
    }
    const post = zsdk.share.get(this.#txid);
    const isThere = zsdk.postScores.get(this.#txid) !== undefined;
    this.#lack = post && isThere ? undefined : isThere ? "unknown" : "failed";
    this.#draw();
    if (post && !post.myVal) await sdk.likes.get([post]).catch(() => {});
    this.#draw();
  }

  get #data(): Data {
    const { zsdk, user } = this.#screen;
    const known = zsdk.share.get(this.#txid);
    const post = known && this.#pressed ? withChanges(known, { myVal: this.#pressed }) : known;
    const waiting = zsdk.upvoteShare.expected(({ share }) => share.v === this.#txid).at(-1);
    const own = { address: user.address.value, value: Number(waiting?.value.v) || known?.myVal };
    return {
      stands: this.#stands,
      post,
      given: givenStars(zsdk.postScores.get(this.#txid) ?? [], own),
      lack: this.#lack,
      rate: (value) => this.#rate(value),
      again: () => void this.#load(),
    };
  }

  #draw(): void {
    const { draw, scope } = this.#started ?? {};
    if (!draw || scope?.closed) return;
    draw(this.#data);
    rifticker.add(() => this.#list());
  }

  /** Opens the list of people. It is a screen of its own, which begins anew when somebody is added. */
  #list(): void {
    const place = this.#started?.el.querySelector<HTMLElement>(".postscores-people");
    const { given } = this.#data;
    const listed = JSON.stringify([...given]);
    if (!place || this.#lack || this.#started?.scope.closed || listed === this.#listed) return;
    this.#listed = listed;
    const { e } = this.#screen;
    const extra = (address: string) =>
      html`<span class="userscore" role="img" aria-label="${e("starsCount", given.get(address) ?? 0)}"
        >${given.get(address)}${icon("star-fill", "small")}</span
      >`;
    const addresses = [...given.keys()];
    const options = { addresses, extra, empty: e("e13151"), caption: e("e13152"), sort: "commonuserrelation" } as const;
    void this.#screen.embed("userslist", place, options).catch(() => {});
  }

  // ---------- The reader's own stars ----------

  async #rate(value: number): Promise<boolean> {
    const { nav, platform, user, zsdk } = this.#screen;
    if (!(await user.isState())) {
      void nav.api.load({ href: "authorization", history: true });
      return false;
    }
    const post = zsdk.share.get(this.#txid);
    if (!post || post.myVal || this.#pressed) return false;
    this.#pressed = value;
    this.#draw();
    try {
      const isSent = await this.#send(post, value);
      if (isSent) this.#options.like?.(zsdk.share.get(this.#txid) ?? post);
      return isSent;
    } catch (error) {
      platform.errorHandler(error);
      return false;
    } finally {
      this.#pressed = undefined;
      this.#draw();
    }
  }

  async #send(post: pShare, value: number): Promise<boolean> {
    const { app, e, platform, sdk, user, widgets } = this.#screen;
    const isRare = newuser(sdk.user) || post.scnt === 0;
    const me = user.address.value;
    if (post.address === me) return false;
    if (!app.test && sdk.user.upvotevalueblockcriteria(value)) {
      widgets.sitemessage(e("ratingss3"));
      return false;
    }
    const score = await post.upvote(value);
    // Another tab has given stars already
    if (!score) throw new CodedError(4);
    await app.Actions.addActionAndSendIfCan(score, undefined, me);
    const { el, scope } = this.#started ?? {};
    if (value === 5 && isRare && el) scope?.timeout(() => void platform.effects.commentstars(el, value), PRAISE);
    return true;
  }
}

function index(data: TemplateData<Data, "postscores">): Template {
  if (data.stands !== "page") return scores(data);
  return html`
    <div class="columns">
      <div class="column-main">
        <section class="card stack">
          <h1 class="section-title page-title">${data.e("e13149")}</h1>
          ${scores(data)}
        </section>
      </div>
    </div>
  `;
}

function scores({ e, post, given, lack, rate, again, user }: TemplateData<Data, "postscores">): Template {
  if (lack === "loading")
    return html`<div class="empty"><span class="spinner" role="status" aria-label="${e("loading")}"></span></div>`;
  if (lack || !post)
    return html`
      <div class="empty" role="alert">
        ${icon(lack === "failed" ? "plugs" : "compass")}
        <p>${e(lack === "failed" ? "postNotLoaded" : "postNotFound")}</p>
        ${lack === "failed" ? html`<button class="button" @click=${again}>${e("tryagain")}</button>` : nothing}
      </div>
    `;
  const isMine = post.address === user.address.value;
  const host = {
    e,
    controls: { rate: (_: pShare, value: number) => rate(value) },
    place: (el: EventTarget | null) => ({ el: el as HTMLElement }),
  };
  const own = post.myVal ? e("ownRating", post.myVal) : e("notRated");
  return html`
    <div class="stack postscores">
      ${given.size > 0 ? summary(given, e) : nothing}
      ${isMine ? nothing : html`<div class="row postscores-own"><span class="note">${own}</span>${stars(post, host, isMine)}</div>`}
      <div class="postscores-people"></div>
    </div>
  `;
}

function summary(given: ReadonlyMap<string, number>, e: TemplateData<Data>["e"]): Template {
  const shares = sharesOf(given);
  const sum = [...given.values()].reduce((total, value) => total + value, 0);
  const said = shares
    .map(([value, people]) => e("labelled", { label: e("starsCount", value), value: people }))
    .join(", ");
  return html`
    <div class="rating-sum">
      <p class="rating-average">
        <strong>${tenths(sum / given.size)}</strong><span class="note">${e("ratingsCount", given.size)}</span>
      </p>
      <div class="rating-bars" role="img" aria-label="${said}">
        ${shares.map(
          ([value, people]) => html`
            <span>${value}</span><span class="progress" style="--done: ${people / given.size}"></span
            ><span>${people}</span>
          `,
        )}
      </div>
    </div>
  `;
}
