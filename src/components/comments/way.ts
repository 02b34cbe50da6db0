/** Leads somebody to a comment, wherever in the conversation it stands. */
import type { Scope } from "../../base/scope";
import { rifticker } from "../../page/ticker";
import type { LongList } from "../../ui/long-list";
import { _scrollTo } from "../../ui/scrolling";
import type { Cards } from "./cards";
import type { ThreadEntry } from "./entries";
import type { Levels } from "./levels";

export interface WayHost {
  readonly list: LongList<ThreadEntry>;
  readonly levels: Levels;
  readonly cards: Cards;
  readonly scroller: Element | undefined;
  readonly scope: Scope;
  show(): void;
  redraw(key: string): void;
}

/** Milliseconds for which it is marked. */
const MARKED = 2500;
/** Comments that are drawn with it. */
const AROUND = 20;

export class Way {
  readonly #host: WayHost;

  constructor(host: WayHost) {
    this.#host = host;
  }

  /** Opens what is around the comment. With `isStill` nothing moves. */
  async to(parent: string, id: string, isStill: boolean): Promise<void> {
    const { levels, list, cards, scope, show, redraw } = this.#host;
    if (parent) {
      levels.reach("", levels.keyOf(parent));
      if (!levels.isOpen(parent)) await levels.load(parent, show);
    }
    const key = levels.keyOf(id);
    levels.reach(parent, key);
    show();
    if (scope.closed || isStill || !list.has(key)) return;
    await this.look(key);
    cards.marked = key;
    redraw(key);
    const unmark = () => {
      cards.marked = undefined;
      redraw(key);
    };
    // A tab that was opened behind others has its next frame when somebody looks at it
    rifticker.add(() => scope.timeout(unmark, MARKED));
  }

  /** Brings an entry into the middle, unless all of it can be seen. */
  async look(key: string): Promise<void> {
    const { list, cards, scroller, scope } = this.#host;
    const el = list.elementOf(key);
    if (el && isWhole(el)) return;
    if (el) return _scrollTo(el, scroller);
    const { entries } = list;
    const place = entries.findIndex((entry) => entry.key === key);
    // A place is known only once it is drawn, with the names around it
    await cards.prepare(entries.slice(Math.max(0, place - AROUND), place + AROUND));
    if (!scope.closed) list.goTo({ key, top: innerHeight / 3 });
  }
}

function isWhole(el: Element): boolean {
  const { top, bottom } = el.getBoundingClientRect();
  return top > 0 && bottom < innerHeight;
}
