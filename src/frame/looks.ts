/**
 * What a screen's `looks.ts` says: the states in which `tests/looks.ts` opens it, in both layouts and all themes, to see that
 * no script fails, that nobody is shut out and that nothing scrolls sideways.
 */
import type { Page } from "playwright-core";
import type { LoadRecord } from "./load-record";
import type { ScreenId } from "./screen-ids";

/** The states by their names. */
export type Looks<Id extends ScreenId> = Readonly<Record<string, Look<Id>>>;

export interface Look<Id extends ScreenId = ScreenId> {
  /** Only there: on wide pages with a mouse, or on phones. */
  readonly on?: "wide" | "touch";
  /** Somebody who lives on the local network; without a name a visitor. */
  readonly as?: string;
  /**
   * What to open; it travels to the page as JSON. Without it the home screen stands, to look at what is part of every
   * page.
   */
  readonly open?: LoadRecord<Id> | ((world: LocalWorld) => LoadRecord<Id>);
  /** As it stood a day before: in a month's first hours nothing of it is there yet. */
  readonly isYesterday?: true;
  /** What a person does then. Waits by itself for what it presses. */
  readonly steps?: (page: Page) => Promise<void>;
  /** Words that can be read once the state is reached. */
  readonly shows: string;
}

/** Who lives on the local network, and what there is to open. */
export interface LocalWorld {
  address(name: string): string;
  /** Ids of somebody's posts, the newest first. */
  posts(name: string): readonly string[];
  /** Ids of somebody's collections. */
  collections(name: string): readonly string[];
}
