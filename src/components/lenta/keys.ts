/**
 * What the keyboard does in a feed: Page Up and Down go from post to post, Control with Home or End leaves the list.
 */
import type { Scope } from "../../base/scope";
import { FOCUSABLE } from "../../ui/layers";
import type { LongList } from "../../ui/long-list";
import type { FeedEntry } from "./entries";

const FIELDS = "input, textarea, select, [contenteditable]";

/** `line`: where the reader's eyes begin, in pixels from the upper edge. A post that is gone to begins there. */
export function followKeys(feed: HTMLElement, list: LongList<FeedEntry>, line: () => number, scope: Scope): void {
  scope.listen(feed, "keydown", (event) => {
    const { key, target, ctrlKey, altKey, metaKey, shiftKey } = event;
    if (event.defaultPrevented || altKey || metaKey || shiftKey) return;
    if (!(target instanceof Element) || target.closest(FIELDS)) return;
    const isDone =
      ctrlKey && (key === "Home" || key === "End")
        ? leave(feed, key === "End")
        : !ctrlKey && (key === "PageUp" || key === "PageDown") && step(list, target, key === "PageDown", line());
    if (isDone) event.preventDefault();
  });
}

function step(list: LongList<FeedEntry>, from: Element, isDown: boolean, line: number): boolean {
  const { entries } = list;
  const here = list.entryAt(from);
  const present = here ? entries.indexOf(here) : -1;
  const isPost = ({ kind }: FeedEntry) => kind === "post";
  const next = isDown
    ? entries.slice(present + 1).find(isPost)
    : entries.slice(0, Math.max(present, 0)).findLast(isPost);
  if (!next || !list.goTo({ key: next.id, top: line })) return false;
  (list.elementOf(next.id) as HTMLElement | undefined)?.focus({ preventScroll: true });
  return true;
}

/** Moves the focus to the nearest element behind the feed, or before it. */
function leave(feed: Element, isForward: boolean): boolean {
  const side = isForward ? Node.DOCUMENT_POSITION_FOLLOWING : Node.DOCUMENT_POSITION_PRECEDING;
  const stops = [...document.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
    (stop) => !feed.contains(stop) && feed.compareDocumentPosition(stop) & side && stop.checkVisibility(),
  );
  const stop = stops.at(isForward ? 0 : -1);
  stop?.focus();
  return stop !== undefined;
}
