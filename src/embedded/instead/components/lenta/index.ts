/** Exactly the posts that the frame was asked for, each with its conversation where that is wanted, and no others. */
import { postCard } from "../../../../cards/post-card";
import { PostHost } from "../../../../cards/post-host";
import { openThread } from "../../../../components/lenta/threads";
import type { FeedOptions } from "../../../../components/lenta/options";
import { nModule } from "../../../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../../../frame/screen";
import { rifticker } from "../../../../page/ticker";
import { html, nothing, type Template } from "../../../../ui/html";
import "../../../../components/lenta/index.css";

interface Data {
  readonly ids: readonly string[];
  readonly posts: PostHost;
}

export default nModule("lenta", { create: (screen) => new Posts(screen), index });

class Posts {
  readonly #screen: Screen<"lenta">;
  #options: FeedOptions = {};
  #data: Data;

  constructor(screen: Screen<"lenta">) {
    this.#screen = screen;
    this.#data = { ids: [], posts: new PostHost(screen) };
  }

  async getdata({ essenseData }: OpeningOf<"lenta">): Promise<Data> {
    const { txids = [], enterFullScreenVideo: fillsScreen = false } = essenseData;
    this.#options = essenseData;
    const posts = new PostHost(this.#screen, { fillsScreen });
    await posts.loadWhole(txids);
    return (this.#data = { ids: txids, posts });
  }

  init({ el, scope, draw }: Started<"lenta", Data>): void {
    const { ids, posts } = this.#data;
    const show = () => {
      draw(this.#data);
      rifticker.add(() => rifticker.add(() => scope.closed || this.#drawn(el, scope)));
    };
    scope.listen(el, "click", ({ target }) => {
      const button = target instanceof Element ? target.closest<HTMLElement>("button") : undefined;
      if (button && posts.show(button)) show();
    });
    posts.follow(scope, show);
    const complete = () => posts.complete(ids, scope, show);
    complete();
    // Links in texts, and what the pages behind them say
    void posts.loadLinks().then(
      () => {
        show();
        complete();
      },
      () => {},
    );
    this.#drawn(el, scope);
    this.#options.renderClbk?.();
  }

  #drawn(el: HTMLElement, scope: Started["scope"]): void {
    const { posts } = this.#data;
    posts.bind(el, scope);
    for (const place of el.querySelectorAll<HTMLElement>("[data-thread]"))
      void openThread(place, this.#screen, this.#options, posts);
  }
}

function index({ ids, posts, app, e, essenseData }: TemplateData<Data, "lenta">): Template {
  const { comments } = essenseData;
  const thread = (txid: string, count: number) =>
    (comments === "last" || comments === "all") && count > 0
      ? html`<div class="feed-thread" data-thread="${txid}"></div>`
      : nothing;
  return html`<div class="feed-posts">
    ${ids.map((id) => {
      const post = app.zsdk.share.get(id);
      if (!post) return html`<div class="card post"><p class="note">${e("postNotFound")}</p></div>`;
      return postCard(post, posts, {}, thread(id, post.deleted ? 0 : post.comments));
    })}
  </div>`;
}
