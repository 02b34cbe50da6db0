/** What a moderator has to judge, as it stands in the jury's feed: a post, a comment, a collection or an account. */
import { person } from "../../cards/person";
import { postCard } from "../../cards/post-card";
import type { PostHost } from "../../cards/post-host";
import type { Application } from "../../frame/application";
import type { JuryItem } from "../../records/requests";
import { html, type Template } from "../../ui/html";

export class JuryCases {
  readonly #app: Pick<Application, "zsdk">;
  readonly #posts: PostHost;
  /** Cases that have been loaded. */
  readonly #known = new Set<string>();

  constructor(app: Pick<Application, "zsdk">, posts: PostHost) {
    this.#app = app;
    this.#posts = posts;
  }

  draw({ id, type, key }: JuryItem): Template {
    const { share, comment, collection, userInfo } = this.#app.zsdk;
    if (type === "share") {
      const post = share.get(key);
      if (post) return postCard(post, this.#posts);
    }
    const record = type === "comment" ? comment.get(key) : type === "collection" ? collection.get(key) : undefined;
    const words = record && ("message" in record ? record.message : record.caption);
    const form = userInfo.getShortForm(record?.address ?? (type === "channel" ? key : ""));
    return html`
      <article class="card post" id="${id}">
        ${person(form, userInfo.get(form.address)?.about ?? "")}
        <p class="post-text" dir="auto">${words ?? ""}</p>
      </article>
    `;
  }

  /** Answers whether there is something new to draw. */
  async load({ type, key }: JuryItem): Promise<boolean> {
    if (this.#known.has(key)) return false;
    this.#known.add(key);
    this.#posts.showWhole(key);
    const { share, comment, collection, userInfo } = this.#app.zsdk;
    const kinds = { share, comment, collection };
    if (type !== "channel") await kinds[type].load(key);
    const author = type === "channel" ? key : kinds[type].get(key)?.address;
    if (author) await userInfo.load(author, true);
    return true;
  }
}
