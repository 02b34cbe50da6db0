/**
 * Where keyboards and screen readers go on when the page changes: at the heading of a new one, and after a way back at the link that had led
 * on. Who stands beside the page, as at the list of feeds, stays there and hears the page's name.
 */
import { Scope } from "../base/scope";
import { focused, takeFocus } from "../ui/focus";
import { untilTheyMove } from "./reader-place";

interface Way {
  /** Id of what the link stands in, and which it is of those there that lead to the same page. */
  readonly within: string;
  readonly href: string;
  readonly index: number;
}

/** Milliseconds in which a link or a heading may still come. */
const PATIENCE = 5000;
/** And until everybody has heard the page's name. When a window closes, whatever still stands there is read once more. */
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

  /** Somebody goes on from this page. */
  leave(page: string): void {
    const link = this.#content.contains(document.activeElement) && document.activeElement?.closest("a[href]");
    const within = link && link.closest("[id]")?.id;
    const href = link && link.getAttribute("href");
    if (!within || !href) return void this.#ways.delete(page);
    this.#ways.set(page, { within, href, index: linksTo(href, within).indexOf(link) });
  }

  /** The page stands. What it shows may come later. */
  arrive(page: string, isReturn: boolean): void {
    this.#arriving.close();
    this.#arriving = new Scope();
    this.#voice.textContent = "";
    const isBeside = isElsewhere();
    const way = isReturn && !isBeside ? this.#ways.get(page) : undefined;
    // Whoever comes back would lose their place at the heading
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
    // Browsers lay out the page before they move the focus. Here it is still being drawn, and they would do so twice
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

/** A heading that has the focus has it from the page before, where the two have one screen. */
function isElsewhere(): boolean {
  return focused()?.matches(":not(h1)") ?? false;
}
