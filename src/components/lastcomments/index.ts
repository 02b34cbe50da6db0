/**
 * What people are talking about right now, in the reader's language: the last comment of each, under the same post
 * together.
 */
import { latestOnly, type LatestOnly } from "../../base/latest";
import { face, nameOf } from "../../cards/person";
import { openPost, pressedPost } from "../../cards/post-opening";
import { postHref } from "../../cards/post-body";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { pComment } from "../../payloads/shown-comment";
import { emoji } from "../../ui/emoji";
import { html, type Template } from "../../ui/html";
import type { LatestCommentsOptions } from "./options";
import "./index.css";

interface Data {
  /** The comments by their posts' ids. */
  readonly comments: ReadonlyMap<string, readonly pComment[]>;
  readonly open: (event: MouseEvent, comment: pComment) => void;
}

export default nModule("lastcomments", { create: (screen) => new LatestComments(screen), index });

class LatestComments {
  readonly #screen: Screen<"lastcomments">;
  #options: LatestCommentsOptions = {};
  #comments: Data["comments"] = new Map();
  #loading: LatestOnly<readonly pComment[]> | undefined;
  #started: Started<"lastcomments", Data> | undefined;

  constructor(screen: Screen<"lastcomments">) {
    this.#screen = screen;
  }

  getdata({ essenseData, scope }: OpeningOf<"lastcomments">): Data {
    this.#options = essenseData;
    this.#comments = new Map();
    this.#loading = latestOnly(scope);
    return this.#data;
  }

  async init(started: Started<"lastcomments", Data>): Promise<void> {
    const { platform, sdk, iclbks } = this.#screen;
    const { scope } = started;
    this.#started = started;
    scope.register(iclbks, "main", () => void this.#load());
    let height = platform.currentBlock;
    // This map is also told of other things than new blocks
    scope.hear(sdk.newmaterials.clbks.update, () => {
      if (height === platform.currentBlock || !platform.focus) return;
      height = platform.currentBlock;
      void this.#load();
    });
    await this.#load();
  }

  get #data(): Data {
    return { comments: this.#comments, open: this.#open };
  }

  /** Loads the latest comments. If that fails nothing is said; it is tried again once the connection is back. */
  async #load(): Promise<void> {
    const show = (comments: readonly pComment[]) => {
      const posts = [...new Set(comments.map(({ postid }) => postid))];
      this.#comments = new Map(posts.map((txid) => [txid, comments.filter(({ postid }) => postid === txid)]));
      this.#started?.draw(this.#data);
      this.#options.renderclbk?.();
    };
    await this.#loading?.(() => this.#latest(), show).catch(() => show([]));
  }

  async #latest(): Promise<readonly pComment[]> {
    const { app, sdk, zsdk } = this.#screen;
    const me = zsdk.userInfo.getmy();
    const isWelcome = (address: string) =>
      address !== app.meta.unlistedCommentator && me?.relation(address, "blocking") === undefined;
    const authors = new Set<string>();
    const first = (await sdk.comments.last()).filter(
      ({ deleted, message, address, commentTo }) =>
        !deleted &&
        message &&
        commentTo &&
        isWelcome(address) &&
        isWelcome(commentTo) &&
        !authors.has(address) &&
        authors.add(address),
    );
    const peopleOf = ({ address, commentTo }: pComment) => [address, commentTo ?? ""];
    await sdk.users.get([...new Set(first.flatMap(peopleOf))], true);
    const isSomebody = (address: string) => {
      const profile = zsdk.userInfo.get(address);
      return profile !== undefined && !profile.deleted && !sdk.user.reputationBlocked(address);
    };
    return first.filter((comment) => peopleOf(comment).every(isSomebody));
  }

  readonly #open = (event: MouseEvent, { id, postid, parentid }: pComment): void => {
    const { nav } = this.#screen;
    if (!pressedPost(event, nav)) return;
    const reply = { answerid: id, parentid, noaction: true };
    void openPost(nav, postHref({ txid: postid }), { hr: "index?", reply });
  };
}

function index({ e, comments, open, zsdk }: TemplateData<Data, "lastcomments">): Template {
  if (comments.size === 0) return html``;
  const one = (comment: pComment) => {
    const { id, postid, parentid } = comment;
    // In another tab it leads to the comment as well
    const parameters = new URLSearchParams({ s: postid, commentid: id, ...(parentid && { parentid }) });
    const author = zsdk.userInfo.getShortForm(comment.address);
    const addressee = zsdk.userInfo.getShortForm(comment.commentTo ?? "");
    return html`
      <a class="side-comment" href="post?${parameters}" @click=${(event: MouseEvent) => open(event, comment)}>
        <span class="avatar avatar-small">${face(author)}</span>
        <span>
          <strong><bdi>${nameOf(author)}</bdi></strong> <bdi class="note">${e("commentFor", nameOf(addressee))}</bdi>
          <span class="clamp" style="--lines: 2" dir="auto">${comment.renders.preview(emoji)}</span>
        </span>
      </a>
    `;
  };
  return html`
    <section class="stack" style="--gap: var(--space-3)" aria-label="${e("e13122")}">
      <h2 class="section-title">${e("e13122")}</h2>
      ${[...comments.values()].map((talk) => html`<div class="side-talk">${talk.map(one)}</div>`)}
    </section>
  `;
}
