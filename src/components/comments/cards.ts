/** What a thread's comments are drawn with: how the reader stands to each of them, and the people that cards name. */
import { commentCard, type CommentHost, type CommentMarks } from "../../cards/comment-card";
import { commentWords } from "../../cards/comment-words";
import type { Screen } from "../../frame/screen";
import type { SafeHtml } from "../../base/safe-html";
import type { pComment } from "../../payloads/shown-comment";
import { hiddenComment } from "../../platform/people/hidden-comment";
import { html, nothing, type Template } from "../../ui/html";
import type { ThreadEntry } from "./entries";
import type { Levels } from "./levels";
import type { CommentsOptions } from "./options";
import { failed, loading, more } from "./templates";
import type { Writing } from "./writing";

const LEAST_REPUTATION = -50;

export class Cards {
  readonly #screen: Screen<"comments">;
  readonly #options: Partial<CommentsOptions>;
  readonly #levels: Levels;
  readonly #writing: () => Writing | undefined;
  readonly #author: () => string;
  /** Finding links and emoji takes longer than all else, and cards are drawn again and again. */
  readonly #words = new Map<string, SafeHtml>();
  /** People who are being looked for, or have been: whom nobody knows is shown by the address. */
  readonly #asked = new Map<string, Promise<void> | undefined>();
  /** Hidden comments that the reader wants to see. */
  readonly uncovered = new Set<string>();
  /** The comment to which somebody was led; marked for a moment. */
  marked: string | undefined;
  readonly #host: CommentHost;

  constructor(
    screen: Screen<"comments">,
    options: Partial<CommentsOptions>,
    levels: Levels,
    writing: () => Writing | undefined,
    author: () => string,
  ) {
    this.#screen = screen;
    this.#options = options;
    this.#levels = levels;
    this.#writing = writing;
    this.#author = author;
    this.#host = { e: screen.e, app: screen.app, words: (comment) => this.#wordsOf(comment) };
  }

  readonly draw = (entry: ThreadEntry): Template => {
    const { e } = this.#screen;
    const { parent } = entry;
    switch (entry.kind) {
      case "comment": {
        const comment = this.#levels.get(entry.key);
        return comment ? commentCard(comment, this.#host, this.#marks(entry, comment)) : html`<div></div>`;
      }
      case "answer":
        return html`<div class="comment-answer">${this.#writing()?.answerTo(parent)?.draw() ?? nothing}</div>`;
      case "loading":
        return loading(parent !== "");
      case "failed":
        return failed(e, parent);
      case "more":
        return more(e, parent, this.#levels.left(parent));
    }
  };

  /** Loads the authors' names before their comments are drawn. Otherwise an address would stand there for a moment. */
  prepare = (entries: readonly ThreadEntry[]): Promise<void> | undefined => {
    const { userInfo } = this.#screen.zsdk;
    const authors = entries.flatMap(({ kind, key }) =>
      kind === "comment" ? (this.#levels.get(key)?.address ?? []) : [],
    );
    const missing = [...new Set(authors)].filter((address) => !userInfo.get(address));
    const unasked = missing.filter((address) => !this.#asked.has(address));
    if (unasked.length > 0) {
      const settled = () => {
        for (const address of unasked) this.#asked.set(address, undefined);
      };
      const asking = this.#screen.sdk.users.get(unasked, true).then(settled, settled);
      for (const address of unasked) this.#asked.set(address, asking);
    }
    const running = [...new Set(missing.flatMap((address) => this.#asked.get(address) ?? []))];
    return running.length > 0 ? Promise.all(running).then(() => {}) : undefined;
  };

  #marks({ key, parent }: Pick<ThreadEntry, "key" | "parent">, comment: pComment): CommentMarks {
    const { platform, sdk, user, zsdk, e } = this.#screen;
    const { jury, cantsend, commentPs } = this.#options;
    const { address } = comment;
    const isOwn = comment.my(user);
    const isLocked = !jury && sdk.user.reputationBlockedNotMe(address);
    const isBlocked = !jury && platform.api.bond(address).blocked;
    const isShown = jury || isOwn || this.uncovered.has(key);
    const reason = isShown ? false : hiddenComment(sdk.user, comment);
    const isVisitor = !user.getstate();
    const reputation = zsdk.userState.getmy()?.reputation ?? 0;
    const isHere = sdk.user.myaccauntdeleted() === undefined;
    return {
      key,
      isAuthors: address === this.#author(),
      isAnswer: parent !== "",
      isLocked,
      isBlocked,
      covered: reason ? e(reason) : isBlocked && !isShown ? e("blockedbymeHiddenCommentLabel") : undefined,
      hasThumbs: isHere,
      canRate: !cantsend && !isOwn,
      canReply: !cantsend && !jury && isHere && (isVisitor || reputation >= LEAST_REPUTATION),
      answers: parent ? 0 : this.answers(comment.id),
      showsAnswers: this.#levels.isOpen(comment.id),
      // The jury tells the answer that it judges from what is around it
      isMarked: key === this.marked || (jury === true && parent !== "" && comment.id === commentPs?.commentid),
      editor: this.#writing()?.changeOf(key)?.draw(),
    };
  }

  /** As many as there are, with the reader's own that the chain doesn't count yet. */
  answers(id: string): number {
    return Math.max(this.#levels.get(this.#levels.keyOf(id))?.children ?? 0, this.#levels.count(id));
  }

  #wordsOf({ message, answerid }: pComment): SafeHtml {
    const { nav, zsdk } = this.#screen;
    const answered = answerid && this.#levels.get(this.#levels.keyOf(answerid));
    const name = answered ? zsdk.userInfo.getShortForm(answered.address).name : answerid ? "" : undefined;
    const index = `${name} ${message}`;
    const known = this.#words.get(index) ?? commentWords(message, nav.ownLinks, name);
    this.#words.set(index, known);
    return known;
  }
}
