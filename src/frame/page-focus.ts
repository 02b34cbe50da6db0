/**
 * Where keyboards and screen readers go on when the page changes: at the heading of a new page, and after a way back at
 * the link by which the person had left. A focus that is beside the page, as in the list of feeds, stays there, and
 * only the page's name is read out.
 */
import { Scope } from "../base/scope";
import { focused, takeFocus } from "../ui/focus";
import { untilTheyMove } from "./reader-place";

interface Way {
  /** Id of the element around the link. `index` counts the links there that lead to the same page. */
  readonly within: string;
  readonly href: string;
  readonly index: number;
}

/** Milliseconds in which a link or a heading may still come. */
const PATIENCE = 5000;
/** Milliseconds after which the page's name goes again. Else it would be read once more whenever a window closes. */
const HEARD = 1000;

export class PageFocus {
  readonly #content: HTMLElement;
  /** The link that led on from each page. */
  readonly #ways = new Map<string, Way>();
  readonly #voice = document.createElement("p");
  #arriving = new Scope();

  constructor(content: HTMLElement) {
    this.#content = content;
    this.#voice.className = "visually-hidden";
    this.#voice.role = "status";
    content.before(this.#voice);
  }

  /** Notes by which link the person leaves this page. */
  leave(page: string): void {
    const link = this.#content.contains(document.activeElement) && document.activeElement?.closest("a[href]");
    const within = link && link.closest("[id]")?.id;
    const href = link && link.getAttribute("href");
    if (!within || !href) return void this.#ways.delete(page);
    this.#ways.set(page, { within, href, index: linksTo(href, within).indexOf(link) });
  }

  /** The new page stands, though its heading may come later. Moves the focus there, or reads out its name. */
  arrive(page: string, isReturn: boolean): void {
    this.#arriving.close();
    this.#arriving = new Scope();
    this.#voice.textContent = "";
    const isBeside = isElsewhere();
    const way = isReturn && !isBeside ? this.#ways.get(page) : undefined;
    // People who come back to a place further down would lose it if the focus went to the heading
    if (isReturn && !isBeside && !way) return;
    const find = () => (way ? linksTo(way.href, way.within)[way.index] : this.#content.querySelector("h1"));
    const life = untilTheyMove(this.#arriving);
    const look = () => {
      const found = find();
      if (!found) return;
      life.close();
      if (isBeside || found === focused()) this.#say(found.textContent.trim());
      else if (!isElsewhere() && found instanceof HTMLElement) takeFocus(found);
    };
    const news = new MutationObserver(look);
    life.own(() => news.disconnect());
    life.timeout(() => life.close(), PATIENCE);
    // To move the focus browsers lay the page out. It is still being drawn right now, so they would do that twice
    life.timeout(() => {
      news.observe(this.#content, { childList: true, subtree: true });
      look();
    }, 0);
  }

  #say(name: string): void {
    this.#voice.textContent = name;
    this.#arriving.timeout(() => (this.#voice.textContent = ""), HEARD);
  }
}

function linksTo(href: string, within: string): readonly Element[] {
  const links = document.getElementById(within)?.getElementsByTagName("a") ?? [];
  return [...links].filter((link) => link.getAttribute("href") === href);
}

/**
 * Whether the focus is on something else than a heading. A heading may still have it from the page before, when both
 * pages are of the same screen.
 */
function isElsewhere(): boolean {
  return focused()?.matches(":not(h1)") ?? false;
}
