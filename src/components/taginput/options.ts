/**
 * The tags of whatever a screen lets people write, with a field that adds more. The screen keeps the list and hands
 * over how to read and change it:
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
  /** Gets a tag in its normal form. Limits are up to the screen: it refuses a tag by not taking it into its list. */
  readonly addTag?: (tag: string) => unknown;
  /** Gets all tags of a topic. */
  readonly addTags?: (tags: readonly string[]) => unknown;
  readonly removeTag?: (tag: string) => unknown;
  readonly removeTags?: (tags: readonly string[]) => unknown;
  /** Never offers topics. */
  readonly addonlytags?: boolean;
  /** Offers no topics while the field is empty; they can still be searched. */
  readonly addonlytagsFk?: boolean | (() => boolean);
  /** Which results of a search may be offered. */
  readonly filter?: (entry: TagEntry) => boolean;
  /** The language whose topics and tags are offered; that of the interface, if it is missing. */
  readonly language?: () => string;
  readonly placeholder?: string;
  /** An element below that has to stay free while tags are offered, such as the button that sends. */
  readonly next?: () => Element | null | undefined;
}

/** One line of what is offered: a topic, or a tag. */
export type TagEntry =
  | { readonly id: string; readonly name: string; readonly tag?: undefined }
  | { readonly tag: string; readonly name: string; readonly id?: undefined };

export interface TagInputHandle {
  /** Moves the focus to the field. No offers open: they would cover what is said of a missing tag. */
  focus(): void;
  /**
   * Takes what was typed and has no blank behind it yet. If the screen refuses it, it stays there, and the answer is
   * false.
   */
  finish(): boolean;
  /** The screen has changed its list. */
  refresh(): void;
}
