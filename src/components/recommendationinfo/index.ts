/**
 * Says why a post was recommended: the tags that led to it, how much the reader likes each, and what else was found
 * with them.
 */
import { pretry } from "../../base/polling";
import { shownTag } from "../../base/tag-text";
import { shortened } from "../../base/text";
import { nameOf } from "../../cards/person";
import { postHref } from "../../cards/post-body";
import { averageOf } from "../../cards/post-figures";
import { openPost, pressedPost } from "../../cards/post-opening";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { tenths } from "../../page/tenths";
import { wordsOf } from "../../payloads/article-text";
import type { pShare } from "../../payloads/shown-post";
import { html, icon, nothing, type Template } from "../../ui/html";
import { pictureAddress } from "../../ui/pictures";
import type { WindowDescriptor } from "../../ui/widgets";
import "../../ui/kit/progress.css";
import "../../ui/kit/side-blocks.css";
import "./index.css";

interface LikedTag {
  readonly tag: string;
  /** Its part of all that the reader likes, from 0 to 1. */
  readonly part: number;
  readonly points: number;
  /** When the reader last liked something with it. */
  readonly date: Date | undefined;
}

interface Data {
  /** What was searched for; missing if this device has forgotten the reason. */
  readonly searched: readonly string[] | undefined;
  /** Missing until it is known how common each tag is. */
  readonly liked: readonly LikedTag[] | undefined;
  readonly isWhole: boolean;
  readonly others: readonly pShare[];
  readonly showAll: () => void;
  readonly open: (event: MouseEvent) => void;
}

const SEEN = 5;
const SEARCHES = 30;
const OTHERS = 14;
const TITLE = 70;
/** Milliseconds: the most used tags are on their way. */
const PATIENCE = 15_000;
const PAUSE = 100;

export default nModule("recommendationinfo", { create: (screen) => new Reason(screen), index });

class Reason {
  readonly #screen: Screen<"recommendationinfo">;
  #searched: readonly string[] | undefined;
  #task = "";
  #share = "";
  #liked: readonly LikedTag[] | undefined;
  #others: readonly pShare[] = [];
  #isWhole = false;
  #draw = () => {};

  constructor(screen: Screen<"recommendationinfo">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const header = this.#screen.e("recommendations_menu_caption");
    return { class: "normalizedmobile maxheight", header, noButtons: true };
  }

  getdata({ essenseData: { key, info, share = "" } }: OpeningOf<"recommendationinfo">): Data {
    this.#searched = key === "tags" ? info?.tags : undefined;
    this.#task = info?.task ?? "";
    this.#share = share;
    return this.#data;
  }

  async init({ draw, scope }: Started<"recommendationinfo", Data>): Promise<void> {
    this.#draw = () => draw(this.#data);
    if (!this.#searched) return;
    const finding = this.#findOthers().catch(() => {});
    let isKnown = false;
    const look = async () => {
      isKnown = (await this.#screen.sdk.tags.maxs()).max > 0;
    };
    await pretry(
      () => {
        if (!isKnown) void look().catch(() => {});
        return isKnown || scope.closed;
      },
      PAUSE,
      PATIENCE,
    );
    if (scope.closed) return;
    this.#liked = await this.#likedTags();
    this.#draw();
    await finding;
  }

  async #likedTags(): Promise<readonly LikedTag[]> {
    const { memtags } = this.#screen.sdk;
    const [tags, known] = await Promise.all([memtags.gettags(), memtags.interests()]);
    const all = tags.reduce((sum, { probability }) => sum + probability, 0) || 1;
    return tags
      .toSorted((one, other) => other.probability - one.probability)
      .map(({ tag, probability }) => {
        const { c = 0, date } = known[tag] ?? {};
        return { tag, part: probability / all, points: c, date: date ? new Date(date * 1000) : undefined };
      });
  }

  async #findOthers(): Promise<void> {
    const { sdk } = this.#screen;
    const searches = (await sdk.recommendations.getcompleted("tags")).slice(0, SEARCHES);
    const found = searches.find(({ id }) => id === this.#task)?.shares ?? [];
    const posts = await sdk.node.shares.getbyid(found.filter((txid) => txid !== this.#share).slice(0, OTHERS));
    await sdk.node.shares.users(posts, true).catch(() => {});
    this.#others = await sdk.node.shares.readable(posts);
    this.#draw();
  }

  get #data(): Data {
    return {
      searched: this.#searched,
      liked: this.#liked,
      isWhole: this.#isWhole,
      others: this.#others,
      showAll: () => {
        this.#isWhole = true;
        this.#draw();
      },
      open: (event) => {
        const { nav } = this.#screen;
        const href = pressedPost(event, nav);
        if (href) void openPost(nav, href);
      },
    };
  }
}

function index(data: TemplateData<Data, "recommendationinfo">): Template {
  const { e, searched, others, open } = data;
  if (!searched)
    return html`<div class="side-empty">
      ${icon("question")}
      <p>${e("whyGone")}</p>
    </div>`;
  return html`
    <div class="stack" style="--gap: var(--space-5)">
      <div class="stack" style="--gap: var(--space-2)">
        <p>${e("whyTags")}</p>
        <p class="row" style="--gap: var(--space-2)">
          ${searched.map((tag) => html`<a class="tag" href="index?sst=${encodeURIComponent(tag)}"><bdi>${shownTag(tag)}</bdi></a>`)}
        </p>
      </div>
      ${interests(data)}
      ${
        others.length > 0
          ? html`<section class="stack" style="--gap: var(--space-2)">
              <h3>${e("recommendations_tags_anotherShares")}</h3>
              <div class="list" @click=${open}>${others.map((post) => otherPost(post, data))}</div>
            </section>`
          : nothing
      }
      <p class="notice">${icon("device-mobile")}<span>${e("recommendations_caption_disclamer")}</span></p>
    </div>
  `;
}

function interests({ e, app, searched = [], liked, isWhole, showAll }: TemplateData<Data, "recommendationinfo">) {
  if (liked?.length === 0) return nothing;
  const most = Math.max(...(liked?.map(({ part }) => part) ?? [1]));
  const row = ({ tag, part, points, date }: LikedTag) => html`
    <li class="interest">
      <span>
        <strong><bdi>${shownTag(tag)}</bdi>${searched.includes(tag) ? icon("check", "small") : nothing}</strong>
        <span class="note"
          >${[e("interestPoints", Math.round(points * 10) / 10), date && app.reltime(date)].filter(Boolean).join(" · ")}</span
        >
      </span>
      <span class="progress" style="--done: ${(part / most).toFixed(2)}"></span>
      <span class="number">${Math.round(part * 100)} %</span>
    </li>
  `;
  const shape = html`
    <li class="interest" aria-hidden="true">
      <span class="skeleton" style="width: 64%"></span><span class="progress"></span><span class="skeleton"></span>
    </li>
  `;
  return html`
    <section class="stack" style="--gap: var(--space-2)" aria-busy="${liked === undefined}">
      <h3>${e("recommendations_caption_tags")}</h3>
      <ul>
        ${liked ? liked.slice(0, isWhole ? liked.length : SEEN).map(row) : [shape, shape, shape]}
      </ul>
      ${
        liked && !isWhole && liked.length > SEEN
          ? html`<div>
              <button class="button button-small" @click=${showAll}>${e("showall")} (${liked.length})</button>
            </div>`
          : nothing
      }
    </section>
  `;
}

function otherPost(post: pShare, { zsdk }: TemplateData<Data, "recommendationinfo">): Template {
  const picture = pictureAddress(post.images[0] ?? "");
  const author = nameOf(zsdk.userInfo.getShortForm(post.address));
  return html`
    <a class="list-row" href="${postHref(post)}">
      ${picture ? html`<img class="list-picture" src="${picture}" alt="" loading="lazy" decoding="async" />` : nothing}
      <span class="person-text">
        <span class="person-name"
          ><span dir="auto">${post.caption || shortened(wordsOf(post.message), TITLE)}</span></span
        >
        <span class="person-note"
          >${[author, post.scnt > 0 && tenths(averageOf(post))].filter(Boolean).join(" · ")}</span
        >
      </span>
    </a>
  `;
}
