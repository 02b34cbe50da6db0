/** What happens when somebody presses something in a thread's list. One listener serves all its comments. */
import type { CommentPress } from "../../cards/comment-card";
import { siteOf } from "../../frame/links";
import type { Screen } from "../../frame/screen";
import type { pComment } from "../../payloads/shown-comment";
import type { LongList } from "../../ui/long-list";
import type { Cards } from "./cards";
import { openMenu, openPicture, rate } from "./comment-acts";
import { keyOf, type ThreadEntry } from "./entries";
import type { Levels } from "./levels";
import type { CommentsOptions } from "./options";
import type { Writing } from "./writing";

export interface PressesHost {
  readonly list: LongList<ThreadEntry>;
  readonly levels: Levels;
  readonly cards: Cards;
  /** The fields; nothing when they can't come. */
  write(): Promise<Writing | undefined>;
  /** The post's. */
  author(): string;
  answer(comment: pComment): Promise<void>;
  /** Opens or closes the answers to a comment. */
  toggle(id: string): Promise<void>;
  goTo(parent: string, id: string): Promise<void>;
  show(): void;
  redraw(key: string): void;
  /** The queue has taken an act. */
  accepted(actionId: string): void;
}

export class Presses {
  readonly #screen: Screen<"comments">;
  readonly #options: Partial<CommentsOptions>;
  readonly #host: PressesHost;
  /** Comments that are being rated: a second press does nothing. */
  readonly #rating = new Set<string>();

  constructor(screen: Screen<"comments">, options: Partial<CommentsOptions>, host: PressesHost) {
    this.#screen = screen;
    this.#options = options;
    this.#host = host;
  }

  press({ target }: Event): void {
    const button = target instanceof Element ? target.closest<HTMLElement>("button") : undefined;
    if (!button) return;
    const { levels, show } = this.#host;
    const { load, more, do: press } = button.dataset;
    if (load !== undefined) return void levels.load(load, show);
    if (more !== undefined) return this.#next(more, button);
    const key = button.closest<HTMLElement>("[data-key]")?.dataset["key"];
    const comment = key === undefined ? undefined : levels.get(key);
    if (press && key !== undefined && comment) void this.#do(press as CommentPress, button, key, comment);
  }

  /** The button moves on; whoever uses the keyboard goes on with the first new comment. */
  #next(parent: string, button: HTMLElement): void {
    const { list, levels, show } = this.#host;
    const before = new Set(list.entries.map(keyOf));
    const isByKey = button.matches(":focus-visible");
    button.blur();
    levels.more(parent);
    show();
    const first = list.entries.find(({ kind, key }) => kind === "comment" && !before.has(key));
    if (first && isByKey)
      list.elementOf(first.key)?.querySelector<HTMLElement>(".comment-name")?.focus({ preventScroll: true });
  }

  async #do(press: CommentPress, button: HTMLElement, key: string, comment: pComment): Promise<void> {
    const { list, levels, cards, write, answer, toggle, goTo, show, redraw } = this.#host;
    switch (press) {
      case "up":
      case "down":
        return this.#rate(button, key, comment, press === "up" ? 1 : -1);
      case "reply":
        return answer(comment);
      case "replies":
        return toggle(comment.id);
      case "answered":
        return goTo(comment.answerid === comment.parentid ? "" : comment.parentid, comment.answerid);
      case "show":
        cards.uncovered.add(key);
        return redraw(key);
      case "again": {
        const writing = await write();
        // A second press comes too late
        if (!writing || !list.has(key)) return;
        levels.remove(key);
        writing.giveBack(comment);
        return show();
      }
      case "picture":
        return openPicture(this.#screen, comment, button.dataset["picture"] ?? "");
      case "menu":
        return this.#openMenu(button, key, comment);
    }
  }

  async #rate(button: HTMLElement, key: string, comment: pComment, value: number): Promise<void> {
    if (button.ariaDisabled === "true" || this.#rating.has(key)) return;
    const { accepted, redraw } = this.#host;
    this.#rating.add(key);
    const actionId = await rate(this.#screen, comment, value).finally(() => this.#rating.delete(key));
    if (actionId !== undefined) accepted(actionId);
    redraw(key);
  }

  #openMenu(anchor: HTMLElement, key: string, comment: pComment): void {
    const { write, redraw, author, accepted } = this.#host;
    const { hr, txid = "" } = this.#options;
    const edit = async () => {
      const editor = (await write())?.change(key, comment);
      redraw(key);
      await editor?.focus();
    };
    openMenu(this.#screen, comment, {
      anchor,
      author: author(),
      hr: hr ?? `${siteOf(this.#screen.app.options)}/post?s=${txid}`,
      edit: () => void edit(),
      removed: accepted,
    });
  }
}
