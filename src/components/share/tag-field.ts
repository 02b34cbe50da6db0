/**
 * The tags of the post that somebody writes. They stand in an input of their own and come from the words, too; reposts
 * have none.
 */
import type { Opened } from "../../frame/load-record";
import type { PostContent } from "./content";
import { hashtagsIn, withoutHashtag } from "./found-in-text";

export class TagField {
  readonly #content: PostContent;
  #input: Opened<"taginput"> | undefined;
  #place: Element | undefined;

  constructor(content: PostContent) {
    this.#content = content;
  }

  takeFrom(words: string): void {
    const { tags } = this.#content.post;
    const before = tags.v;
    // The post refuses tags over its limit: those stay plain words
    for (const tag of hashtagsIn(words)) if (!tags.v.includes(tag)) tags.set([...tags.v, tag]);
    if (tags.v !== before) this.refresh();
  }

  /** Called after each drawing: the place for the field may be there for the first time, or be another one. */
  drawn(el: HTMLElement | undefined): void {
    const place = el?.querySelector<HTMLElement>("[data-tags]");
    if (!place || place === this.#place) return;
    this.#place = place;
    const content = this.#content;
    const { categories } = content.screen.sdk;
    const remove = (tags: readonly string[]) => {
      this.#change(content.post.tags.v.filter((tag) => !tags.includes(tag)));
      content.words = tags.reduce(withoutHashtag, content.words);
    };
    const tags = {
      tags: () => content.post.tags.v,
      language: () => content.post.language.v,
      addTag: (tag: string) => this.#add(tag),
      addTags: (more: readonly string[]) => more.every((tag) => this.#add(tag)),
      next: () => el?.querySelector(".write-bar"),
      removeTag: (tag: string) => remove([tag]),
      removeTags: remove,
      addonlytagsFk: () => categories.countcompleted(content.post.tags.v, content.post.language.v) >= 2,
    };
    void content.screen.embed("taginput", place, tags).then(
      (opened) => {
        this.#input = opened;
        // Tags may have come from the words meanwhile
        opened?.handle.refresh();
      },
      // The next drawing tries again
      () => (this.#place = undefined),
    );
  }

  #add(tag: string): boolean {
    return this.#change([...this.#content.post.tags.v, tag]);
  }

  #change(tags: readonly string[]): boolean {
    const content = this.#content;
    const isTaken = content.post.tags.set([...tags]);
    content.changed();
    if (!isTaken) content.problem = content.screen.e("e13162");
    return isTaken;
  }

  /**
   * Asks for the language whose topics are offered, and found in the tags. The post itself goes out in the interface's
   * language.
   */
  chooseLanguage(anchor: HTMLElement): void {
    const content = this.#content;
    const { e, localization, widgets } = content.screen;
    widgets.menuDialog({
      header: e("e14001"),
      anchor,
      items: Object.values(localization.available).map(({ key, name }) => ({
        text: name,
        present: key === content.post.language.v,
        action: (done) => {
          done();
          content.post.language.set(key);
          this.refresh();
          content.draw();
        },
      })),
    });
  }

  refresh(): void {
    this.#input?.handle.refresh();
  }

  /** Takes the tag that is still being typed. Answers false if it isn't one. */
  finish(): boolean {
    return this.#input?.handle.finish() !== false;
  }

  focus(): void {
    this.#input?.handle.focus();
  }
}
