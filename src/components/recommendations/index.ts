/**
 * Other videos beside the one that somebody watches, those that promise most first. More come as the reader scrolls.
 */
import { shortened } from "../../base/text";
import { wordsOf } from "../../payloads/article-text";
import { nameOf } from "../../cards/person";
import { postHref } from "../../cards/post-body";
import { lengthOf, videoPicture } from "../../cards/post-link";
import { pressedPost } from "../../cards/post-opening";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { Scope } from "../../base/scope";
import type { pShare } from "../../payloads/shown-post";
import { promiseOf } from "../../platform/feeds/promise";
import { html, icon, nothing, type Template } from "../../ui/html";
import { pictureAddress } from "../../ui/pictures";
import type { RecommendationsOptions } from "./options";
import "../../ui/kit/side-blocks.css";
import "../../ui/kit/video-rows.css";

type Step = RecommendationsOptions["loaders"][number];

interface Data {
  readonly caption: RecommendationsOptions["caption"];
  readonly posts: readonly pShare[];
  readonly isLoading: boolean;
  /** There are no videos, and none will come. */
  readonly isEmpty: boolean;
  readonly open: (event: MouseEvent, txid: string) => void;
}

/** With fewer videos than this the next step follows at once. */
const FEW = 6;
/** Pixels before the end at which more are asked for. */
const AHEAD = 700;
const TITLE = 80;

export default nModule("recommendations", { create: (screen) => new OtherVideos(screen), index });

class OtherVideos {
  readonly #screen: Screen<"recommendations">;
  #options: Partial<RecommendationsOptions> = {};
  #steps: readonly Step[] = [];
  #posts: readonly pShare[] = [];
  /** Ids of posts that were found before, also of those that turned out to have no video. */
  readonly #shown = new Set<string>();
  #isLoading = false;
  #watched = "";
  #started: Started<"recommendations", Data> | undefined;

  constructor(screen: Screen<"recommendations">) {
    this.#screen = screen;
  }

  getdata({ essenseData, parameters }: OpeningOf<"recommendations">): Data {
    this.#options = essenseData;
    this.#steps = essenseData.loaders ?? [];
    this.#posts = [];
    this.#shown.clear();
    this.#isLoading = false;
    this.#watched = parameters["v"] ?? "";
    return this.#data;
  }

  init(started: Started<"recommendations", Data>): void {
    const { events } = this.#screen;
    const { container, startload } = this.#options;
    const { scope } = started;
    this.#started = started;
    const more = (end: number) => {
      if (end < AHEAD && this.#steps.length > 0) void this.#run(scope);
    };
    if (container)
      scope.listen(container, "scroll", () =>
        more(container.scrollHeight - container.scrollTop - container.clientHeight),
      );
    else scope.hear(events.scroll, (top) => more(document.documentElement.scrollHeight - top - innerHeight));
    if (startload) void this.#run(scope);
  }

  get #data(): Data {
    return {
      caption: this.#options.caption,
      posts: this.#posts,
      isLoading: this.#isLoading,
      isEmpty: this.#posts.length === 0 && this.#steps.length === 0 && !this.#isLoading,
      open: this.#open,
    };
  }

  #draw(): void {
    this.#started?.draw(this.#data);
  }

  /** Takes one step after the other, until there are some videos. */
  async #run(scope: Scope): Promise<void> {
    if (this.#isLoading) return;
    this.#isLoading = true;
    this.#draw();
    while (!scope.closed) {
      const [step, ...rest] = this.#steps;
      if (!step) break;
      const found = await this.#load(step).catch(() => []);
      this.#steps = rest;
      if (scope.closed) return;
      this.#add(found);
      if (this.#shown.size >= FEW) break;
    }
    this.#isLoading = false;
    this.#draw();
  }

  async #load({ loader, parameters }: Step): Promise<readonly pShare[]> {
    const { shares } = this.#screen.sdk.node;
    const { sorting = same, filter = same } = this.#options;
    const { posts } = await shares[loader](parameters);
    await Promise.all([shares.users(posts, true).catch(() => {}), shares.askIfPaid(posts)]);
    const places = new Map(posts.map(({ txid }, place) => [txid, place + 1]));
    const me = this.#screen.zsdk.userInfo.getmy();
    const watched = await this.#screen.sdk.videos.percents(posts);
    return filter(sorting(posts))
      .filter((post) => !this.#shown.has(post.txid) && me?.relation(post.address, "blocking") === undefined)
      .filter((post) => shares.checkvisibility(post) === false)
      .map((post) => ({ post, points: this.#points(post, places.get(post.txid) ?? 1, watched.get(post.txid)) }))
      .toSorted((one, other) => other.points - one.points)
      .map(({ post }) => post);
  }

  #points(post: pShare, place: number, watched = 0): number {
    const promise = promiseOf(post, this.#screen.sdk.activity.points(post.address), watched);
    const points = (5 * promise) / place;
    const own = this.#options.points?.(post, points) ?? points;
    return post.myVal ? own / 10 : own;
  }

  #add(found: readonly pShare[]): void {
    const { Logger, sdk, zsdk } = this.#screen;
    if (found.length === 0) return;
    Logger.info({ actionId: "VIDEO_LOADED_WITH_RECOMMENDATIONS", actionValue: this.#watched });
    for (const { txid } of found) this.#shown.add(txid);
    this.#posts = [...this.#posts, ...found];
    this.#draw();
    const complete = () => {
      // A video that its server doesn't know can't be watched
      this.#posts = this.#posts.filter((post) => !found.includes(post) || zsdk.share.videos.has(post.url));
      this.#draw();
    };
    void sdk.videos.infoshares(found).then(complete, complete);
  }

  readonly #open = (event: MouseEvent, txid: string): void => {
    const { Logger, nav } = this.#screen;
    if (!pressedPost(event, nav)) return;
    Logger.info({ actionId: "RECOMMENDATION_SELECTED", actionValue: txid });
    if (this.#options.open) return this.#options.open(txid);
    const href = `index?video=1&v=${encodeURIComponent(txid)}`;
    void nav.api.load({ href, history: true, handler: true }).catch(() => {});
  };
}

const same = (posts: readonly pShare[]) => posts;

function index({ e, app, zsdk, caption, posts, isLoading, isEmpty, open }: TemplateData<Data, "recommendations">) {
  const one = (post: pShare): Template => {
    const video = zsdk.share.videos.get(post.url);
    const picture = pictureAddress(videoPicture(post.url, video) || post.images[0] || "");
    return html`
      <a class="small-video" href="${postHref(post)}" @click=${(event: MouseEvent) => open(event, post.txid)}>
        <span class="video">
          ${picture ? html`<img src="${picture}" alt="" loading="lazy" decoding="async" />` : nothing}
          ${video && !video.isLive ? html`<span class="video-time">${withZero(lengthOf(video.duration))}</span>` : nothing}
        </span>
        <span>
          <strong class="clamp" style="--lines: 2" dir="auto"
            >${post.caption || shortened(wordsOf(post.message), TITLE)}</strong
          >
          <span class="note">${nameOf(zsdk.userInfo.getShortForm(post.address))}</span><br />
          <span class="note"
            >${video ? html`${e("countviews", video.views)} · ` : nothing}<span class="number"
              >${app.reltime(post.time)}</span
            ></span
          >
        </span>
      </a>
    `;
  };
  const shape = html`
    <div class="small-video" aria-hidden="true">
      <span class="video skeleton"></span>
      <span class="stack" style="--gap: var(--space-2)"
        ><span class="skeleton" style="width: 90%"></span><span class="skeleton" style="width: 64%"></span
      ></span>
    </div>
  `;
  return html`
    <section class="stack" style="--gap: var(--space-3)" aria-busy="${isLoading}">
      ${caption ? html`<h2 class="section-title">${e(caption)}</h2>` : nothing}${posts.map(one)}
      ${isLoading ? html`${shape}${shape}` : nothing}
      ${
        isEmpty
          ? html`<div class="side-empty">
              ${icon("video-camera")}
              <p>${e("norecommendedvideos")}</p>
            </div>`
          : nothing
      }
    </section>
  `;
}

/** Minutes have two digits here, and hours too. */
function withZero(length: string): string {
  return /^\d:/.test(length) ? `0${length}` : length;
}
