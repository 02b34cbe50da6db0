/**
 * The tags of whatever a screen lets people write, with a field that adds more. The screen keeps the list and hands over how to read and
 * change it:
 *
 *     const input = await screen.embed("taginput", el, {
 *       tags: () => post.tags,
 *       addTag: (tag) => post.add(tag),
 *       removeTag: (tag) => post.remove(tag),
 *     });
 *     // After the screen itself has changed the list; what somebody is typing stays
 *     input.handle.refresh();
 */
declare module "../../frame/load-record" {
  interface ScreenData {
    taginput: TagInputOptions;
  }
  interface ScreenHandles {
    taginput: TagInputHandle;
  }
}

export interface TagInputOptions {
  readonly tags?: () => readonly string[];
  /** Gets tags in their normal form. Limits are the screen's: it refuses a tag by not taking it into its list. */
  readonly addTag?: (tag: string) => unknown;
  /** All tags of a topic. */
  readonly addTags?: (tags: readonly string[]) => unknown;
  readonly removeTag?: (tag: string) => unknown;
  readonly removeTags?: (tags: readonly string[]) => unknown;
  /** No topics at all. */
  readonly addonlytags?: boolean;
  /** No topics while the field is empty; they can still be searched. */
  readonly addonlytagsFk?: boolean | (() => boolean);
  /** Which results of a search may be offered. */
  readonly filter?: (entry: TagEntry) => boolean;
  /** Whose topics and tags are offered; else those of the interface. */
  readonly language?: () => string;
  readonly placeholder?: string;
  /** Stands below and has to stay free while tags are offered, as the button that sends. */
  readonly next?: () => Element | null | undefined;
}

/** One line of what is offered: a topic, or a tag. */
export type TagEntry =
  | { readonly id: string; readonly name: string; readonly tag?: undefined }
  | { readonly tag: string; readonly name: string; readonly id?: undefined };

export interface TagInputHandle {
  /** To where tags are added. Nothing opens: what is said of a missing tag stands beside it. */
  focus(): void;
  /** Takes what was typed and has no blank behind it yet. Answers false, and leaves it there, when the screen refuses it. */
  finish(): boolean;
  /** The list has changed. */
  refresh(): void;
}
