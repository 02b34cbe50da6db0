/** What the page tells everybody about its one scroll and its one size, and the actions on them that screens share. */

/** Plain maps from a key to a listener. A screen adds its own with `scope.hear`, so it goes with the screen. */
export interface PageEvents {
  readonly scroll: Map<string, (position: number, byProgram: boolean) => void>;
  /** Once scrolling has settled. */
  readonly delayedscroll: Map<string, (position: number, byProgram: boolean) => void>;
  readonly resize: Map<string, (page: { scrollTop: number; height: number; width: number }) => void>;
}

export interface PageActions {
  scroll(position: number): void;
  getScroll(): number;
  scrollToTop(): void;
  wscroll(): void;
  backupscroll(): void;
  up(position: number, element?: HTMLElement, milliseconds?: number): void;
  /** Takes a lock on the page's scrolling; true when it was the first. Every lock is given back with `onScroll`. */
  offScroll(): boolean;
  onScroll(): void;
}
